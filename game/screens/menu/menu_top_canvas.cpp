/*
 * Wires a copied menu template. The scroll view is joined to its content, the entries' buttons get
 * the content that their names map to, and the banners take their room above the list. Nodes are
 * looked up by part at each use, so the component keeps no fields of its own. The scroll position
 * can be read and later put back.
 */
#include "game/screens/menu/menu_top_canvas.h"

#include <stdexcept>

#include "engine/base/text.h"
#include "engine/canvas/canvas_rect.h"
#include "engine/canvas/controls.h"
#include "engine/canvas/layout.h"
#include "engine/canvas/scroll_rect.h"
#include "engine/canvas/ui_container.h"
#include "game/ui/chrome/banner_view.h"
#include "game/ui/widgets/canvas/template_nodes.h"

namespace game {

template <class T>
T& MenuTopCanvas::Get(Part part) const {
  return Object().GetComponent<UIContainer>()->Slot<T>(part);
}

void MenuTopCanvas::Initialize(const std::vector<MenuTopBannerModel>& banners, const ContentMap& contentMap,
                               const std::function<void(Content::Name)>& menuCallback,
                               const std::function<void(const MenuTopBannerModel&)>& bannerCallback) {
  ScrollOver(Get<ScrollRect>(Part::SCROLL_VIEW).Object(), Get<CanvasRect>(Part::CONTENT).Object());

  for (const auto& [name, entry] : Get<UIContainer>(Part::CONTENT).ObjectMap()) {
    // The map's keys are in lower case, so an entry named "Help" is sought as "help".
    const auto known = contentMap.find(ToLower(name));
    if (known == contentMap.end()) throw std::runtime_error("The menu's entry " + name + " leads nowhere.");
    // The closure holds copies, because the tap comes long after the arguments of this call are
    // gone.
    entry->GetComponent<Button>()->onClick = [menuCallback, content = known->second] { menuCallback(content); };
  }
  AddBanners(banners, bannerCallback);
}

void MenuTopCanvas::AddBanners(const std::vector<MenuTopBannerModel>& banners,
                               const std::function<void(const MenuTopBannerModel&)>& bannerCallback) {
  CanvasRect& place = Get<CanvasRect>(Part::BANNER_VIEW);
  // Without banners the list gives up no height; otherwise it gives up the height of the banner
  // place.
  Get<CanvasRect>(Part::SCROLL_VIEW).Fill(0, 0, 0, banners.empty() ? 0 : place.sizeDelta.y);
  // The view reports only an index, so the closure keeps its own copy of the banners to turn it
  // back into a model.
  place.Object().AddComponent<UIBannerView>().Show(
      {banners.begin(), banners.end()},
      [banners, bannerCallback](int index) { bannerCallback(banners.at(static_cast<std::size_t>(index))); });
}

float MenuTopCanvas::ScrollY() const {
  return Get<ScrollRect>(Part::SCROLL_VIEW).NormalizedPosition().y;
}

void MenuTopCanvas::ScrollTo(std::optional<float> scrollHistory) {
  // Without a remembered position the list stays where it is.
  if (scrollHistory) Get<ScrollRect>(Part::SCROLL_VIEW).SetNormalizedPosition({0, *scrollHistory});
}

}  // namespace game

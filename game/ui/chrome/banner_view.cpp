#include "game/ui/chrome/banner_view.h"

#include <utility>

#include "engine/canvas/controls.h"
#include "engine/canvas/scroll_rect.h"
#include "game/ui/widgets/canvas/material_image.h"
#include "game/ui/widgets/lists/canvas_paging.h"

namespace game {
namespace {

class UIBannerItemView : public Component {
 public:
  int Index = -1;

  void UpdateBanner(int index, const UIBannerModel& banner) {
    if (std::exchange(Index, index) == index) return;
    Object().GetComponent<Button>()->interactable = banner.ButtonEnabled;
    MaterialImage& image = *Object().GetComponentInChildren<MaterialImage>(true);
    if (banner.IsMovie)
      image.StopLoad();
    else if (banner.BannerBundleName.empty())
      image.Load(banner.BannerUrl);
    else
      image.Load("eventbanner/" + banner.BannerAssetName, banner.BannerAssetName);
  }
};

}  // namespace

void UIBannerView::Show(std::vector<UIBannerModel> banners, std::function<void(int)> selectCallback) {
  const int count = static_cast<int>(banners.size());
  Object().SetActive(count > 0);
  if (count == 0) return;

  const auto setUp = [selectCallback = std::move(selectCallback)](UIBannerItemView& item) {
    item.Object().GetComponent<Button>()->onClick = [&item, selectCallback] { selectCallback(item.Index); };
  };
  const auto update = [banners = std::move(banners), count](int page, UIBannerItemView& item) {
    const int index = ScrollRectSnap::GetLoopIndex(page, count);
    item.Object().SetActive(count > 1 || page == 0);
    item.UpdateBanner(index, banners[static_cast<std::size_t>(index)]);
  };
  Object().GetComponentInChildren<InfiniteScroll>(true)->Setup<UIBannerItemView>(setUp, update);

  ScrollRectSnap& pages = *Object().GetComponentInChildren<ScrollRectSnap>(true);
  pages.limited = count < 2;
  pages.length = count;
  pages.Setup();
  pages.Object().GetComponent<ScrollRect>()->SetEnabled(!pages.limited);
}

void UIBannerView::SetTurning(bool isTurning) {
  Object().GetComponentInChildren<ScrollRectSnap>(true)->SetEnabled(isTurning);
}

}  // namespace game

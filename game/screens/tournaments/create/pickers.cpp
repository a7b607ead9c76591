/*
 * Shows a picker as a modal of its own, and works out where its bottom panel and its list go. The
 * maker gets the modal's content view and a function that closes the modal. The panel must be
 * placed first, because the list's rectangle is measured from it.
 */
#include "game/screens/tournaments/create/pickers.h"

#include "game/base/view/layout_utils.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/navigation_controller.h"

namespace game {
namespace {

class PickerModal : public ModalNavigationController {
 public:
  explicit PickerModal(PickerMaker make)
      : ModalNavigationController(*CameraHelper::ModalLayer(), true), make_(std::move(make)) {}

 private:
  ScreenPtr CreateTopViewController(game::Content::Name) override {
    // WhileAlive guards the closing function, which the picker may call late.
    return make_(ContentView(), WhileAlive([this] { Dismiss(); }));
  }

  void Dismiss() override {
    Disappear(true);
    Destroy();
  }

  PickerMaker make_;
};

}  // namespace

void PresentPicker(PickerMaker make) {
  const auto modal = std::make_shared<PickerModal>(std::move(make));
  modal->AddCloseButton(nullptr);
  AppViewController::Present(modal);
}

void PlaceAboveCloseButton(AppDisplayObjectContainer& panel) {
  using namespace LayoutUtils;
  // Must come before the height is read, which the scale changes.
  const float scale = panel.ToContentScale();
  panel.x = (STAGE_W - PSD_W * scale) / 2;
  panel.y = STAGE_H - SAFE_AREA_BOTTOM_HEIGHT - FOOTER_CLOSE_H - panel.height();
}

Rectangle RectAbovePanel(const AppDisplayObjectContainer& panel) {
  using namespace LayoutUtils;
  // Scaled with the panel: at a scale of 0.5 the list reaches 1.5 under its upper edge.
  constexpr float OVERLAP = 3;
  return CalculateContentRect(NAV_BAR_H, STAGE_H - SAFE_AREA_BOTTOM_HEIGHT - panel.y - OVERLAP * panel.scaleY, true,
                              true);
}

}  // namespace game

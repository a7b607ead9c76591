#include "game/screens/tournaments/create/pickers.h"

#include "game/base/view/layout_utils.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/navigation_controller.h"

namespace game {
namespace {

class PickerModal : public ModalNavigationController {
 public:
  PickerModal(PickerMaker make, std::function<void()> left)
      : ModalNavigationController(*CameraHelper::ModalLayer(), true), make_(std::move(make)), left_(std::move(left)) {}

 private:
  ScreenPtr CreateTopViewController(game::Content) override {
    return make_(ContentView(), WhileAlive([this] {
                   left_ = nullptr;
                   Dismiss();
                 }));
  }

  void Dismiss() override {
    Disappear(true);
    Destroy();
    if (const auto left = std::exchange(left_, nullptr)) left();
  }

  PickerMaker make_;
  std::function<void()> left_;
};

}  // namespace

void PresentPicker(PickerMaker make, std::function<void()> left) {
  const auto modal = std::make_shared<PickerModal>(std::move(make), std::move(left));
  modal->AddCloseButton(nullptr);
  AppViewController::Present(modal);
}

void PlaceAboveCloseButton(AppDisplayObjectContainer& panel) {
  using namespace LayoutUtils;
  const float scale = panel.ToContentScale();
  panel.x = (STAGE_W - PSD_W * scale) / 2;
  panel.y = STAGE_H - SAFE_AREA_BOTTOM_HEIGHT - FOOTER_CLOSE_H - panel.height();
}

Rectangle RectAbovePanel(const AppDisplayObjectContainer& panel) {
  using namespace LayoutUtils;
  constexpr float OVERLAP = 3;
  return CalculateContentRect(NAV_BAR_H, STAGE_H - SAFE_AREA_BOTTOM_HEIGHT - panel.y - OVERLAP * panel.scaleY, true,
                              true);
}

}  // namespace game

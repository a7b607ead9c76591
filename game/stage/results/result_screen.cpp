/*
 * Fades a result screen in, fits its navigation bar to the stage and takes both down together with
 * the panels of the result canvas. Steps made by Lazy and Func test a weak reference before they
 * read a member, so they may outlive the screen. Destroy ends it all: once its flag is set, those
 * steps, the fade and OnButton do nothing.
 */
#include "game/stage/results/result_screen.h"

#include "game/base/view/layout_utils.h"
#include "game/stage/results/result_panels.h"

namespace game {

std::string_view ToDisplayName(BackButtonEventType type) {
  constexpr std::string_view NAMES[] = {"", "button", "btn_giveup", "btn_retry", "btn_retry", "search", "video"};
  return NAMES[static_cast<int>(type)];
}

ResultScreen::ResultScreen(ResultActions actions) : actions_(std::move(actions)) {
  visible = false;
}

void ResultScreen::AddNavigationBar() {
  if (!actions_.createNavigationBar) return;
  AddChildAt(nav_ = actions_.createNavigationBar("対戦結果"), 0);
  // The bar is made in pixels but inherits the screen's offset and scale, so both are undone: with
  // x = 100 and scaleX = 2 it gets x = -50, which lands at 100 - 2 * 50 = 0.
  nav_->scaleX /= scaleX;
  nav_->scaleY /= scaleY;
  nav_->x = -x / scaleX;
  nav_->y = (LayoutUtils::SAFE_AREA_TOP_HEIGHT - y) / scaleY;
}

Routine2Ptr ResultScreen::ShowContainer() {
  return Tween::Create(0, 1, 0.4f, 0, Easing::easeInOutExpo)
      ->OnUpdate([this, alive = shared_from_this()](float value) {
        if (isDestroyed_) return;
        visible = true;
        alpha = value;
        if (auto* header = CanvasBackgroundDisplay::HeaderInstance()) header->SetAlpha(value);
      })
      ->ToRoutine();
}

Routine2Ptr ResultScreen::ShowBackBtn() {
  return Func([] {
    if (auto* bar = BackButtonView::Instance()) bar->Show();
  });
}

Routine2Ptr ResultScreen::Lazy(std::function<Steps()> factory) {
  return Routine2::Lazy([this, self = weak_from_this(), factory = std::move(factory)] {
    return self.expired() || isDestroyed_ ? Steps(Routine2::Empty()) : factory();
  });
}

Routine2Ptr ResultScreen::Func(std::function<void()> action) {
  return Routine2::Func([this, self = weak_from_this(), action = std::move(action)] {
    if (!self.expired() && !isDestroyed_) action();
  });
}

void ResultScreen::OnButton(std::function<void(BackButtonEventType)> listener) {
  if (auto* bar = BackButtonView::Instance(); bar && !isDestroyed_) bar->Listen(std::move(listener));
}

// The flag goes first, so a second call returns at once. `alive` holds the screen, since leaving
// the parent may drop the last other reference.
void ResultScreen::Destroy() {
  if (std::exchange(isDestroyed_, true)) return;
  const auto alive = shared_from_this();
  if (nav_ && actions_.destroy) actions_.destroy(nav_);
  nav_ = nullptr;
  actions_ = {};
  RemoveFromParent();
  DestroyResultPanels();
}

}  // namespace game

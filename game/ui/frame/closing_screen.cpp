/*
 * Ties the back key, a failure of Show and the subclass's own call to one Close, which destroys
 * the screen and then tells whoever opened it.
 */
#include "game/ui/frame/closing_screen.h"

#include <utility>

#include "game/services/app/hard_key_input_service.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/notices.h"

namespace game {

ClosingViewController::ClosingViewController(std::function<void()> closed)
    : AppViewController(*CameraHelper::ModalLayer()), closed_(std::move(closed)) {}

void ClosingViewController::Appear(bool animated, game::Content::Name destination, const NavigationOptions& options) {
  AppViewController::Appear(animated, destination, options);
  backKey_ = HardKeyInputService::RegisterClosing([this] { Close(); });
}

Task<> ClosingViewController::Enter() {
  return ShowFailureOf(Show(), WhileAlive([this] { Close(); }));
}

void ClosingViewController::Close() {
  // Moved to a local first, since the member may not outlive Destroy. It also leaves closed_
  // empty, so the callback runs at most once.
  const auto closed = std::exchange(closed_, nullptr);
  Destroy();
  if (closed) closed();
}

}  // namespace game

/*
 * Captures an area of the screen for sharing while the controls are hidden and the input lock is
 * held, then tells the player where the picture went.
 */
#include "game/ui/frame/share_screen.h"

#include "game/base/view/share.h"
#include "game/services/app/application_lock.h"
#include "game/ui/frame/notices.h"

namespace game {
namespace {

class CaptureScope {
 public:
  explicit CaptureScope(std::function<void(bool)> showControls) : showControls_(std::move(showControls)) {
    if (showControls_) showControls_(false);
  }
  CaptureScope(const CaptureScope&) = delete;
  ~CaptureScope() {
    if (showControls_) showControls_(true);
  }

 private:
  // Declared first, so it is taken before the controls vanish and let go after the destructor has
  // brought them back.
  const InputLock lock_{false, false};
  std::function<void(bool)> showControls_;
};

}  // namespace

Task<> ShareScreen(Rectangle area, std::string text, std::function<void(bool isVisible)> showControls) {
  std::optional<std::string> picture;
  {
    const CaptureScope capture(std::move(showControls));
    picture = co_await Share::ShareCapture(area, std::move(text), "");
  }
  if (!picture) co_return;
  co_await Tell("シェア", "シェアする文章をコピーしました。\n画像の保存先：\n" + *picture);
}

}  // namespace game

#include "game/ui/frame/share_screen.h"

#include "game/base/view/share.h"
#include "game/services/app/application_lock.h"

namespace game {
namespace {

class CaptureScope {
 public:
  explicit CaptureScope(std::function<void(bool)> showControls) : showControls_(std::move(showControls)) {
    ApplicationLock::Lock(false, false);
    if (showControls_) showControls_(false);
  }
  CaptureScope(const CaptureScope&) = delete;
  ~CaptureScope() {
    ApplicationLock::Unlock();
    if (showControls_) showControls_(true);
  }

 private:
  std::function<void(bool)> showControls_;
};

}  // namespace

Task<> ShareScreen(Rectangle area, std::string text, std::function<void(bool isVisible)> showControls) {
  const CaptureScope capture(std::move(showControls));
  Task<> sharing = Share::ShareCapture(area, std::move(text), "");
  co_await sharing;
}

}  // namespace game

#include "game/base/view/share.h"

#include <utility>

#include "engine/base/files.h"
#include "engine/device/platform.h"
#include "engine/draw/window.h"
#include "game/base/crash_report.h"

namespace game::Share {
namespace {

Steps CaptureAndShare(Rectangle area, std::string text, std::string url) {
  co_yield NEXT_FRAME;
  co_yield END_OF_FRAME;  // by then the frame is drawn
  int width = static_cast<int>(area.width), height = static_cast<int>(area.height);
  int lowerEdge = static_cast<int>(static_cast<float>(GameScreen().Height()) - (area.y + area.height));
  auto picture = GameScreen().Capture()->Copy(static_cast<int>(area.x), lowerEdge, width, height);
  std::string path = DataDirectory() + "/shared/capture.png";
  try {
    std::vector<std::uint8_t> png = picture->EncodePng();
    WriteFile(path, {reinterpret_cast<const char*>(png.data()), png.size()});
  } catch (const std::runtime_error& error) {
    CrashReportHelper::LogException(error);
    co_return;
  }
  GamePlatform().device->Share(text, url, path);
}

}  // namespace

Task<> ShareCapture(const Rectangle& area, std::string text, std::string url) {
  return WaitFor(CaptureAndShare(area, std::move(text), std::move(url)));
}

}  // namespace game::Share

/*
 * Waits until a frame is drawn, writes the requested area of the screen to a PNG and offers it to
 * the device's sharing.
 */
#include "game/base/view/share.h"

#include <memory>
#include <utility>

#include "engine/base/files.h"
#include "engine/device/platform.h"
#include "engine/draw/window.h"
#include "game/base/crash_report.h"

namespace game::Share {
namespace {

using Place = std::optional<std::string>;

Steps CaptureAndShare(Rectangle area, std::string text, std::string url, std::shared_ptr<Place> leftAt) {
  co_yield NEXT_FRAME;
  co_yield END_OF_FRAME;  // by then the frame is drawn
  int width = static_cast<int>(area.width), height = static_cast<int>(area.height);
  // The copy takes a lower edge measured from the bottom, while the area counts from the top: on a
  // screen 1000 high, y 100 and height 200 give 700.
  int lowerEdge = static_cast<int>(static_cast<float>(GameScreen().Height()) - (area.y + area.height));
  auto picture = GameScreen().Capture()->Copy(static_cast<int>(area.x), lowerEdge, width, height);
  std::string path = DataDirectory() + "/shared/capture.png";
  try {
    WriteFile(path, picture->EncodePng());
  } catch (const std::runtime_error& error) {
    CrashReportHelper::LogException(error);
    co_return;
  }
  if (!GamePlatform().device->Share(text, url, path)) *leftAt = path;
}

}  // namespace

Task<Place> ShareCapture(Rectangle area, std::string text, std::string url) {
  // The steps yield no value, so they report through this shared place. It stays empty after a
  // write failure too.
  const auto leftAt = std::make_shared<Place>();
  co_await CaptureAndShare(area, std::move(text), std::move(url), leftAt);
  co_return *leftAt;
}

}  // namespace game::Share

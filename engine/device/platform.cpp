#include "engine/device/platform.h"

#include <stdlib.h>

#include <stdexcept>

#include "engine/base/files.h"
#include "engine/base/preferences.h"
#include "engine/net/fake_http.h"
#include "engine/net/websocket.h"
#include "engine/run/frame_loop.h"

namespace engine {
namespace {

Platform* running = nullptr;

std::string NewFolder() {
  std::string path = "/tmp/platform-XXXXXX";
  // mkdtemp writes the new name over the X's in place.
  if (!mkdtemp(path.data())) throw std::runtime_error("There is no place for the platform's files.");
  return path;
}

}  // namespace

Platform::Platform(PlatformOptions options) {
  if (running) throw std::logic_error("There is a platform already.");
  // ownFolder_ is set for a new folder alone, so the destructor leaves a folder named by the
  // caller untouched.
  if (options.folder.empty()) options.folder = ownFolder_ = NewFolder();
  if (options.hasNetwork) {
    http = MakeHttpTransport();
  } else {
    http = std::make_unique<FakeHttpTransport>();
  }
  device = std::make_unique<DesktopDevice>(options.hasDesktop);
  preferences = std::make_unique<Preferences>(options.folder + "/preferences.json");
  push = std::make_unique<DesktopPushService>(options.folder + "/push_messages.txt");
  localNotifications = std::make_unique<DesktopLocalNotifications>();
  attribution = std::make_unique<DesktopAttribution>();
  signIns = std::make_unique<DesktopSignIns>();
  games = std::make_unique<DesktopGamesService>(options.folder + "/achievements.json");
  serverSdk = std::make_unique<DesktopServerSdk>(options.folder + "/server_platform.json");
  // Reads `http` when a view is made, so a transport put in its place is used from then on.
  makeWebView = [this, page = options.webPage](bool isTransparent, NativeWebView::Events events) {
    HttpTransport* network = page.contents.empty() ? http.get() : nullptr;
    return std::make_unique<WebViewPanel>(page, network, isTransparent, std::move(events));
  };
  frames_ = GameLoop().On(FrameLoop::Stage::INPUT, [this] { http->Poll(); });
  // Comes last, so a constructor that throws leaves no platform registered.
  running = this;
}

Platform::~Platform() {
  running = nullptr;
  if (!ownFolder_.empty()) DeleteDirectory(ownFolder_);
}

WebSocketClient& Platform::WebSockets() {
  if (!webSockets_) webSockets_ = std::make_unique<WebSocketClient>();
  return *webSockets_;
}

Platform& GamePlatform() {
  if (!running) throw std::logic_error("There is no platform.");
  return *running;
}

}  // namespace engine

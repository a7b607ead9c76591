// Everything outside the program, in one place. One exists at a time, within a running frame loop.
//
//   Platform platform;                                  // a test: nothing leaves the process, and http is a
//   FakeHttpTransport Platform platform({.reachesOut = true, .folder = DataDirectory()});  // a player's desk computer
//
// Each member can be replaced by another implementation before the program uses it.
#pragma once

#include <memory>
#include <string>

#include "engine/device/attribution.h"
#include "engine/device/device.h"
#include "engine/device/notifications.h"
#include "engine/device/server_sdk.h"
#include "engine/device/sign_in.h"
#include "engine/device/web_view.h"
#include "engine/net/http.h"
#include "engine/run/signal.h"

namespace engine {

class Preferences;
class WebSocketClient;

struct PlatformOptions {
  bool hasNetwork = false;  // real servers
  bool hasDesktop = false;  // the real browser and clipboard
  std::string folder = {};  // where the stand-ins keep what outlives the program; empty: a new one, gone at the end
  WebViewPanel::Page webPage = {};  // with contents, every address shows these
};

class Platform {
 public:
  explicit Platform(PlatformOptions options = {});
  ~Platform();
  Platform(const Platform&) = delete;

  std::unique_ptr<HttpTransport> http;
  std::unique_ptr<Device> device;
  std::unique_ptr<Preferences> preferences;
  std::unique_ptr<PushService> push;
  std::unique_ptr<LocalNotifications> localNotifications;
  std::unique_ptr<AttributionService> attribution;
  std::unique_ptr<SignIns> signIns;
  std::unique_ptr<GamesService> games;
  std::unique_ptr<ServerSdk> serverSdk;
  WebViewMaker makeWebView;
  WebSocketClient& WebSockets();  // started when first asked for

 private:
  std::string ownFolder_;
  std::unique_ptr<WebSocketClient> webSockets_;
  Subscription frames_;
};

Platform& GamePlatform();  // throws when there is none

// How tests steer a stand-in: StandIn<DesktopDevice>(platform.device).isOnline = false;
template <class T, class Interface>
T& StandIn(const std::unique_ptr<Interface>& member) {
  return dynamic_cast<T&>(*member);
}

}  // namespace engine

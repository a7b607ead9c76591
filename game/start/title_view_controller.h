// The title: it waits for a tap, logs the player in and fetches his data. It also offers the support, and the move of
// an account to this device.
#pragma once

#include <functional>
#include <optional>

#include "engine/run/component.h"
#include "engine/run/task.h"
#include "game/services/data/auth_service.h"
#include "game/start/title_view.h"
#include "game/ui/frame/shared_screens.h"

namespace game {

class TitleViewController : public Component {
 public:
  // Web pages open in the container. The callback comes when the session and the player's data are there.
  TitleViewController(DisplayObjectContainer& container, bool autoStart, std::function<void()> loginCallback);

  // Asks the player to try again until all is there. Raises an AssetBundleUnauthlizedAccessException.
  Task<> DownloadAssetBundles(bool isIntro);

 private:
  using Outcome = std::optional<APIError>;

  void OnCreate() override;
  void OnUpdate() override;
  void OnDestroy() override;
  Task<> Load();
  Task<> LoadSeasonLogo();
  // The callback, for as long as the title is there.
  template <class Callback>
  auto WhileAlive(Callback callback);

  void SelectStart();
  Task<> LogIn();
  Task<bool> ObtainSession();  // false when he has to do something else first
  Task<Outcome> Authenticate(std::function<void(AuthService::Success, APIFailure)> ask);
  Task<Outcome> RetrieveSession(bool forceCreate);
  Task<bool> RetrieveUserData(bool mayRenew);

  void OnChangeDevicePageClosed(const WebViewResult& result);
  Task<> AddDeviceWithChangeDeviceType(ChangeDeviceType type, std::optional<std::string> token);
  Task<> StartChangeDeviceLink();

  void OnSupport(int button);
  Task<> ClearAllCaches();
  void OpenPage(Content::Name content, std::string url, std::function<void(const WebViewResult&)> closed = nullptr);

  Handle<DisplayObjectContainer> container_;
  bool autoStart_;
  std::function<void()> loginCallback_;
  Handle<TitleView> view_;
  std::shared_ptr<DisplayObjectContainer> safeAreaFooter_;
  AuthService authService_;
  Task<> login_;
};

}  // namespace game

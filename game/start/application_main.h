// The application object. It outlives all scenes, and carries the program from its start to the title, from the login
// to the main scene, back to the title, and to its end.
#pragma once

#include <exception>
#include <string>

#include "engine/run/component.h"
#include "engine/run/task.h"
#include "game/services/app/tab_content.h"
#include "game/services/assets/assets_initializer.h"
#include "game/services/server/server_settings.h"

namespace engine {
class Camera;
}

namespace game {

class TitleViewController;

class ApplicationMain : public Component {
 public:
  // Needs a frame loop with a screen, input, a platform and a data directory. The rest happens in the frames.
  static ApplicationMain& Create(std::string shippedFolder, const ServerSettings& servers);
  explicit ApplicationMain(std::string shippedFolder) : shippedFolder_(std::move(shippedFolder)) {}

  // What has ended the program before it could show anything, such as missing artwork.
  const std::exception_ptr& Failure() const { return failure_; }

 private:
  enum class From { SETTINGS, BUNDLES, EMPTY_CACHE };  // where a set-up begins

  void OnCreate() override;
  void OnStart() override;
  void OnPause(bool isPaused) override;
  void OnFocus(bool hasFocus) override;
  void OnQuit() override;

  Task<> Start();
  void ShowLockFooter();
  void Setup(From from) { work_ = SetUpOrExplain(from); }
  Task<> SetUpOrExplain(From from);
  static Task<> RunSetup(From from);
  void ExplainSetupFailure(const std::exception_ptr& failure);
  void OnAssetBundleUnauthrizedAccess(const std::exception& error);

  void ShowTitleView();
  void OnHardKeyBackEvent();
  Task<> OnStartTap();
  void DestroyTitleView();

  Task<> Restart(TabContent tab, bool autoStart);
  Task<> Quit();
  static void Save();

  std::string shippedFolder_;
  std::exception_ptr failure_;
  AssetBundleUnauthlizedAccessHandler unauthlizedAccessHandler_;
  bool autoStart_ = false;
  Handle<Camera> overlay_;  // for the web pages of the title
  Handle<TitleViewController> title_;
  Task<> work_;  // one thing at a time: a later one takes its place
  Subscription backKey_, titleBackKey_;
};

}  // namespace game

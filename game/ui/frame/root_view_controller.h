// The one screen that the main scene makes. It leads a new player through his first steps, and gives all others the
// tabs, the header and the layer on which online battles begin.
#pragma once

#include "game/ui/frame/tab_bar_controller.h"

namespace game {

class RootViewController : public AppViewController {
 public:
  RootViewController(DisplayObjectContainer& container, bool refreshUserData);

  void Appear(bool animated, game::Content::Name destinationContent,
              const NavigationOptions& navigationOptions) override;
  void Destroy() override;

  bool Inited() const { return isInited_; }  // the tabs are there
  AppViewController* PvPReadyNavigationController() const { return readyLayer_.get(); }

 private:
  Task<> Start();
  Task<> RefreshUserData();
  Task<bool> TakeFirstSteps();
  Task<> MoveToHowToBattle();
  Task<> LoadSharedViews();
  Task<> CheckRecoveryIfRequired();
  Task<> CreateViewControllers();

  NavigationEventBroker navigationBroker_;
  ScreenShotModeEventBroker screenShotModeBroker_;
  bool refreshUserData_, isInited_ = false;
  std::shared_ptr<MainTabBarController> tabs_;
  ScreenPtr readyLayer_;
  std::unique_ptr<ProfileHeaderController> profileHeader_;
};

}  // namespace game

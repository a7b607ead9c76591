// The tabs of the main scene, and the header above them.
#pragma once

#include <memory>

#include "game/services/assets/asset_bundle_manager.h"
#include "game/ui/frame/app_events.h"
#include "game/ui/frame/navigation_controller.h"

namespace game {

class MainTabBar;
class ProfileHeaderView;

// Owns the tab bar and the stack of the open tab; the stack of a tab that is left is destroyed.
class MainTabBarController : public AppViewController {
 public:
  MainTabBarController(NavigationEventBroker& navigationEvents, ScreenShotModeEventBroker& screenShotMode,
                       DisplayObjectContainer& container, TabContent startTab);

  NavigationEventBroker& NavigationEvents;
  ScreenShotModeEventBroker& ScreenShotMode;

  Task<> LoadTabBar();  // once, before it appears
  MainTabBar* TabBar() const { return tabBar_.Get(); }
  bool IsAvailable() const { return TabBar() != nullptr; }

  void Appear(bool animated, game::Content::Name destinationContent,
              const NavigationOptions& navigationOptions) override;
  void Disappear(bool animated) override;
  void Destroy() override;

  // Another tab takes the lock, which its first screen ends. The open one goes back to its root.
  void Select(TabContent newTabContent, game::Content::Name destinationContent = {},
              const NavigationOptions& navigationOptions = {});
  void LeaveFailedTab();  // for the home, or from there to the title
  TabContent SelectedTabContent() const { return selectedTab_; }
  bool IsTop() const { return stack_ && stack_->IsTop(); }
  void CheckBackable();

  bool HiddenHeaderFooter() const;
  void SetHiddenHeaderFooter(bool isHidden);

 private:
  void ReturnToRoot(game::Content::Name destination, const NavigationOptions& options);
  Task<> OpenTab(TabContent tab, game::Content::Name destination, NavigationOptions options);
  void DestroyStack();
  void OnNavigation(const NavigationEventArgs& event);

  TabContent startTab_, selectedTab_ = TabContent::UNKNOWN;
  Handle<MainTabBar> tabBar_;
  std::shared_ptr<AppNavigationController> stack_;
  Task<> opening_;
  Subscription navigation_, screenShots_, ticks_;
};

// The stack of a tab: it answers the back key and begins with its root screen. A feature registers one for its tab.
class TabNavigationController : public AppNavigationController {
 public:
  using RootMaker = std::function<ScreenPtr(DisplayObjectContainer&)>;
  TabNavigationController(MainTabBarController& tabs, NavigationBarKind bar, RootMaker makeRoot);

  void Appear(bool animated, game::Content::Name destinationContent,
              const NavigationOptions& navigationOptions) override;

 private:
  RootMaker makeRoot_;
};

// Keeps the header with the player's name, stamina and coins up to date, and shows it as the top screen wants.
class ProfileHeaderController {
 public:
  explicit ProfileHeaderController(NavigationEventBroker& navigationEvents);
  ~ProfileHeaderController();

 private:
  Task<> InitializeAsync(NavigationEventBroker& navigationEvents);

  BundleReference bundle_;
  Handle<ProfileHeaderView> profileHeader_;
  Subscription userUpdates_, ticks_, navigation_;
  Task<> loading_;
};

}  // namespace game

// Stacks of screens: one for the open tab, and one for each modal.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "game/ui/frame/app_view_controller.h"

namespace game {

class ModalCloseButton;
class NavigationEventBroker;
enum class NavigationBarKind;

// Shows its top screen below a navigation bar. Covered screens stay alive; popped ones are destroyed.
class AppNavigationController : public AppViewController {
 public:
  struct Setup {
    std::optional<NavigationBarKind> bar = NavigationBarKind{};  // none: it has no bar
    MainTabBarController* tabBarController = nullptr;
    NavigationEventBroker* publisher = nullptr;  // hears of every change of the top; it outlives the stack
    ScreenLook look{};
  };
  explicit AppNavigationController(DisplayObjectContainer& container) : AppNavigationController(container, Setup()) {}
  AppNavigationController(DisplayObjectContainer& container, const Setup& setup);
  ~AppNavigationController() override;

  void Appear(bool animated, game::Content::Name destinationContent,
              const NavigationOptions& navigationOptions) override;
  void Disappear(bool animated) override;
  void Destroy() override;
  bool BackableByAndroidBackButton() const override;

  DisplayObjectContainer& ContentView() const { return *contentView_; }  // the container of its screens
  game::NavigationBar* NavigationBar() const { return navigationBar_.get(); }
  virtual void SetTitle(const std::optional<std::string>& title);  // of the bar

  AppViewController* CurrentViewController() const { return stack_.empty() ? nullptr : stack_.back().get(); }
  template <class T>
  T* TopViewController() const {
    return dynamic_cast<T*>(CurrentViewController());
  }
  AppViewController* PreviousViewController(const AppViewController& viewController) const;  // the one below it
  bool IsTop() const { return stack_.size() <= 1; }
  bool IsEmptyViewController() const { return stack_.empty(); }
  bool Contains(game::Content::Name content) const;

  void PushViewController(ScreenPtr newViewController, game::Content::Name destinationContent = {},
                          const NavigationOptions& navigationOptions = {});
  // These four do nothing while the root is alone; the first three never remove it.
  ScreenPtr PopViewController();  // what was popped, destroyed already
  void PopToViewController(game::Content::Name toContent, game::Content::Name destinationContent = {},
                           const NavigationOptions& navigationOptions = {});
  void RenewOutdatedTop();  // unless the player is busy with it, and not before the servers answer
  virtual void PopToTopViewController(game::Content::Name destinationContent,
                                      const NavigationOptions& navigationOptions);
  // Pops down to and including the screen of that content.
  void PopAndPushViewController(game::Content::Name popContent, ScreenPtr newViewController,
                                game::Content::Name destinationContent = {},
                                const NavigationOptions& navigationOptions = {});
  void SwapNavigationController(ScreenPtr newViewController, const NavigationOptions& options = {});  // for the top
  void ChangeTopViewController(ScreenPtr newViewController, const NavigationOptions& options = {});   // for all
  void LeaveFailedTop();  // which shows nothing. In place of a tab's root comes the home

 protected:
  void EnabledBackHardKey(bool enabled);
  virtual void OnBackHardKeyEvent();

 private:
  void PushAndShow(ScreenPtr screen, game::Content::Name destinationContent,
                   const NavigationOptions& navigationOptions);
  void ShowTop(bool animated, game::Content::Name destinationContent, const NavigationOptions& navigationOptions);
  ScreenPtr RemoveTop();
  bool IsTopOutdated() const;
  Task<> RenewTop();
  void PublishEvent() const;

  NavigationEventBroker* publisher_;
  std::vector<ScreenPtr> stack_;
  std::shared_ptr<AppDisplayObjectContainer> contentView_;
  std::shared_ptr<game::NavigationBar> navigationBar_;
  Subscription backKey_;
  double renewsFrom_ = 0;  // real time
};

// A screen that wants to know when its modal is closed.
struct IModalDismissable {
  virtual ~IModalDismissable() = default;
  virtual void DismissModal() = 0;
};

// Covers the main scene, on CameraHelper::ModalLayer. No invitation arrives while it is there, and only the newest one
// answers the back key. Who made it destroys it, usually from the callback of its close button.
class ModalNavigationController : public AppNavigationController, public IModalDismissable {
 public:
  ModalNavigationController(DisplayObjectContainer& container, bool connectLiveServerOnDestroy,
                            std::optional<NavigationBarKind> bar = NavigationBarKind{});
  ~ModalNavigationController() override;

  void Appear(bool animated, game::Content::Name destinationContent,
              const NavigationOptions& navigationOptions) override;
  void Disappear(bool animated) override;
  void Destroy() override;
  bool BackableByAndroidBackButton() const override;
  void SetTitle(const std::optional<std::string>& title) override;

  void AddCloseButton(std::function<void()> callback);
  void DismissModal() override { Dismiss(); }

 protected:
  virtual ScreenPtr CreateTopViewController(game::Content::Name /*destinationContent*/) { return nullptr; }
  virtual void Dismiss();
  void OnBackHardKeyEvent() override;

 private:
  void RemoveCloseButton();

  bool connectLiveServerOnDestroy_;
  std::shared_ptr<void> placeAmongModals_;
  std::function<void()> closeButtonCallback_;
  std::shared_ptr<ModalCloseButton> closeButton_;
};

}  // namespace game

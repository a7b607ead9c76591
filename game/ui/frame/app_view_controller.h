// The base of every screen of the main scene. game/screens/menu/message_history.cpp is the one to copy from.
//
// A screen is made with std::make_shared and owned by its stack. Its life: Appear with Enter, and Disappear, in turns;
// then Destroy.
// It may end itself from any callback, for a destroyed screen stays in memory until the frame is over.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/draw/color.h"
#include "engine/run/object.h"
#include "engine/run/task.h"
#include "game/definitions/app/navigation_styles.h"
#include "game/services/assets/asset_name.h"
#include "game/services/data/navigation_link.h"
#include "game/ui/widgets/views/backgrounds.h"

namespace game {

class AppNavigationController;
class MainTabBarController;
class NavigationBar;
struct APIError;
struct ImmutableBonusModel;
namespace LinkageSWF {
struct Entry;
}

// What a screen wants of the bars around it. Its stack reads it after each Appear.
struct ScreenLook {
  NavigationBarStyle PreferredNavigationBarStyle = NavigationBarStyle::BROWN;
  NavigationBarTitleIcon PreferredNavigationBarTitleIcon = NavigationBarTitleIcon::UNKNOWN;
  std::optional<std::string> PreferredNavigationBarSubTitle{};
  Color PreferredNavigationBarTitleColor = Color::FromHex(0xC5B593);
  bool PreferredNavigationBarShadowHidden = false;
  BackgroundStyle PreferredMainSceneBackgroundStyle = BackgroundStyle::PATTERN_BROWN;
  bool ProfileHeaderHidden = true;
  bool ProfileHeaderShadowHidden = true;
  // These count when the screen is made.
  bool ContentNavigationBarShadowRequired = false;  // the hidden shadow of the bar is drawn behind the screen's views
  bool SafeAreaFillersRequired = false;             // the bands of a notch and a home bar are covered
};

class AppViewController : public std::enable_shared_from_this<AppViewController> {
 public:
  // Without a title the navigation bar is hidden; with an empty one it is not.
  AppViewController(DisplayObjectContainer& container, game::Content::Name content = {},
                    std::optional<std::string> title = std::nullopt, ScreenLook look = {});
  AppViewController(const AppViewController&) = delete;
  virtual ~AppViewController();

  game::Content::Name Content;
  std::optional<std::string> Title;
  ScreenLook Look;

  // --- Life. Overrides call Appear first, Destroy last, and Disappear where they like.

  // Appear, and then Enter, unless the screen has led elsewhere by then. So it is shown, and so it comes back.
  void AppearAndEnter(bool animated, game::Content::Name destinationContent,
                      const NavigationOptions& navigationOptions);
  virtual void Appear(bool animated, game::Content::Name destinationContent,
                      const NavigationOptions& navigationOptions);
  virtual void Disappear(bool animated);
  // For another screen: when it comes back, its lists stand where the player has left them.
  void GiveWay(bool animated);
  virtual void Destroy();
  bool IsAppeared() const;
  // It has entered, and time has made what it shows untrue since then. Its stack lets it enter anew.
  bool IsOutdated() const;
  bool IsDestroyed() const { return life_ == nullptr; }
  virtual bool BackableByAndroidBackButton() const { return true; }

  // For a screen that no stack owns, such as a modal: it appears, and lives until it or the main scene is destroyed.
  static void Present(std::shared_ptr<AppViewController> screen, game::Content::Name destinationContent = {},
                      const NavigationOptions& navigationOptions = {});
  static void DestroyPresented();

  static AppViewController* LastAppeared();  // null: none is appeared
  [[nodiscard]] static Subscription AppearEvent(std::function<void(AppViewController&, bool isAppear)> handler);

  // --- Surroundings

  AppDisplayObjectContainer& View() const { return *view_; }         // the screen's vector views go here
  DisplayObjectContainer& Container() const { return *container_; }  // in which screens that follow it are made
  void SendViewToBack();
  void SafeAeraHeaderFooterHidden(bool hiddenHeader, bool hiddenFooter);

  void SetUpNavigationController(AppNavigationController* navController);
  // A page of another screen, such as behind one of its tabs, stands on no stack, but pushes and pops on its owner's.
  // The owner makes it appear and disappear, and must outlive it.
  void BePageOf(AppViewController& owner);
  AppNavigationController* NavigationController() const { return navigationController_; }  // null: on no stack
  MainTabBarController* TabBarController() const { return tabBarController_; }
  game::NavigationBar* GetNavigationBar() const;  // of its stack; null without
  bool HasNavigationBar() const { return GetNavigationBar() != nullptr; }
  bool IsModal() const;
  // In place of an earlier one, until the screen disappears; none for no bonuses.
  void AddBonusPlateToNavigationBar(std::vector<std::shared_ptr<const ImmutableBonusModel>> bonuses);
  void RemoveBonusPlateFromNavigationBar();

  // Of this appearance. A screen that passes them on resets them itself.
  game::Content::Name DestinationContent{};
  NavigationOptions CurrentNavigationOptions;

  // --- Errors: each ends the lock and shows the alert. Nothing follows for a screen that is destroyed by then.

  void ShowAPIError(const APIError& error, bool isPop, std::function<void()> closeCallback = nullptr);
  Task<> ShowAPIErrorAsync(const APIError& error);  // ends when the alert is closed

  // The callback, but doing nothing once the screen is destroyed: for whatever may call later, such as an alert.
  template <class Callback>
  auto WhileAlive(Callback callback) const {
    return [life = std::weak_ptr(life_), callback = std::move(callback)](auto&&... arguments) {
      if (!life.expired()) callback(std::forward<decltype(arguments)>(arguments)...);
    };
  }

 protected:
  // --- Work

  // Lets the task run until the screen disappears or is destroyed. When it fails the lock ends, the player is told, and
  // the screen is popped or stays.
  enum class OnFailure { POP, STAY };
  void Run(Task<> task, OnFailure onFailure);

  // What follows each Appear, run like that and under an InputLock: ask, load, build. Where the player is asked or
  // shown something in the midst, it unlocks.
  virtual Task<> Enter();
  virtual OnFailure WhenEnterFails() const { return OnFailure::POP; }
  void EnterAnew(OnFailure onFailure);

  // Whether the next day has something else to show here: for a page that may lie open past midnight.
  virtual bool IsOfItsDay() const { return false; }

  // The same for steps, one after another, in place of earlier ones. They go on when the screen disappears unless it
  // stops them; one that fails pops it.
  void RunAppearTask(std::vector<Steps> tasks);
  virtual void StopAppearTask();
  CancellationToken GetCancellationTokenOnDisappear();

  // Loaded at the first call alone, and held until Destroy.
  Steps LoadSwfBundles(std::vector<LinkageSWF::Entry> swfBundles);
  template <class... Entry>
  Steps LoadSwfBundles(const LinkageSWF::Entry& first, const Entry&... others) {
    return LoadSwfBundles(std::vector<LinkageSWF::Entry>{first, others...});
  }
  Steps LoadCanvasBundles(std::vector<std::string> canvasBundles);  // folders below "canvas/"
  // A copy of the template below the main scene, hidden until it is given a camera with ShowCanvas. It goes when
  // the screen disappears; its bundle is held until Destroy.
  Task<ObjectRef> LoadTemplate(AssetName name);
  Task<ObjectRef> LoadTemplate(std::string bundle, std::string asset);

  // --- Screens of other features, from the table of screens. Those that do not exist end the lock and say so.

  bool Push(game::Content::Name content, game::Content::Name destinationContent = {},
            const NavigationOptions& navigationOptions = {});
  bool Push(std::shared_ptr<AppViewController> screen, game::Content::Name destinationContent = {},
            const NavigationOptions& navigationOptions = {});  // nothing for null
  void Pop();                                                  // the top of its stack

  void SetContainer(DisplayObjectContainer& container) { container_ = &container; }
  MainTabBarController* tabBarController_ = nullptr;

 private:
  struct Held;  // its tasks, bundles and fillers

  void LoadView();
  Task<> EnterAndNoteTime();
  void StopWork();
  void Leave();
  Task<> Guard(Task<> task, OnFailure onFailure);

  std::shared_ptr<void> life_;
  std::unique_ptr<Held> held_;
  Handle<DisplayObjectContainer> container_;
  std::shared_ptr<AppDisplayObjectContainer> view_;
  AppNavigationController* navigationController_ = nullptr;
  AppViewController* owner_ = nullptr;
};

using ScreenPtr = std::shared_ptr<AppViewController>;

}  // namespace game

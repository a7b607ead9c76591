/*
 * Keeps screens in a vector, the root first and the visible one last, and moves between them by
 * taking screens off the back and putting new ones there. RemoveTop ends a screen, PushAndShow
 * adds one, and ShowTop makes the last one appear and dresses the bar in its look. After a change
 * of the top, PublishEvent tells the broker what the main scene should show around it. The modal
 * kind adds a close button and a place in a list shared by the modals, which decides whose turn it
 * is when the back key is pressed.
 */
#include "game/ui/frame/navigation_controller.h"

#include <algorithm>
#include <utility>

#include "engine/run/loop_state.h"
#include "engine/run/time.h"
#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens.h"
#include "game/services/app/application_lock.h"
#include "game/services/app/hard_key_input_service.h"
#include "game/services/data/start_checks.h"
#include "game/ui/chrome/navigation_bar.h"
#include "game/ui/frame/app_events.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/pvp_ready_helper.h"
#include "game/ui/frame/screen_operations.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/frame/tab_bar_controller.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {

AppNavigationController::AppNavigationController(DisplayObjectContainer& container, const Setup& setup)
    : AppViewController(container, game::Content::UNKNOWN, std::nullopt, setup.look),
      publisher_(setup.publisher),
      contentView_(View().AddChild(std::make_shared<AppDisplayObjectContainer>())) {
  tabBarController_ = setup.tabBarController;
  // Without a bar navigationBar_ stays null, which SetTitle and ShowTop check for.
  if (!setup.bar) return;
  navigationBar_ =
      View().AddChild(std::make_shared<game::NavigationBar>(*setup.bar, WhileAlive([this] { PopViewController(); })));
  navigationBar_->SetHidden(true);
}

AppNavigationController::~AppNavigationController() = default;

// The stack itself appears without animation; the animation is left to its top screen. An empty
// stack shows nothing more until a screen is pushed.
void AppNavigationController::Appear(bool animated, game::Content::Name destinationContent,
                                     const NavigationOptions& navigationOptions) {
  AppViewController::Appear(false, destinationContent, navigationOptions);
  if (!stack_.empty()) ShowTop(animated, destinationContent, navigationOptions);
}

// The top gives way but stays in the stack, so that Appear can bring it back.
void AppNavigationController::Disappear(bool animated) {
  AppViewController::Disappear(false);
  if (!stack_.empty()) stack_.back()->GiveWay(animated);
}

void AppNavigationController::Destroy() {
  // The back key goes first, so that it cannot reach a stack that is being taken apart. The
  // screens then end from the top down to the root.
  backKey_ = nullptr;
  while (!stack_.empty()) RemoveTop();
  EndView(navigationBar_);
  AppViewController::Destroy();
}

// Whether one can go back depends on the depth of the stack, so it is worked out anew with each
// title. Change the stack before calling this.
void AppNavigationController::SetTitle(const std::optional<std::string>& title) {
  if (navigationBar_) {
    navigationBar_->SetTitle(title);
    navigationBar_->SetIsBackable(!IsTop());
  }
  if (tabBarController_) tabBarController_->CheckBackable();
}

// Null for the root and also for a screen that is not in this stack.
AppViewController* AppNavigationController::PreviousViewController(const AppViewController& viewController) const {
  const auto found = std::ranges::find(stack_, &viewController, &ScreenPtr::get);
  return found == stack_.end() || found == stack_.begin() ? nullptr : std::prev(found)->get();
}

bool AppNavigationController::Contains(game::Content::Name content) const {
  return std::ranges::find(stack_, content, &AppViewController::Content) != stack_.end();
}

// Screens pass on their own options, which they lose when they disappear: hence the copies below.

void AppNavigationController::PushViewController(ScreenPtr newViewController, game::Content::Name destinationContent,
                                                 const NavigationOptions& navigationOptions) {
  const NavigationOptions options = navigationOptions;
  // The covered screen gives way while it is still the top; it stays in the stack below the new
  // one.
  if (!stack_.empty()) stack_.back()->GiveWay(false);
  PushAndShow(std::move(newViewController), destinationContent, options);
}

// From A, B, C it removes C and shows B again, without a destination or options. Null means that
// nothing was popped.
ScreenPtr AppNavigationController::PopViewController() {
  if (IsTop()) return nullptr;
  ScreenPtr popped = RemoveTop();
  ShowTop(true, game::Content::UNKNOWN, {});
  PublishEvent();
  return popped;
}

// A root without a tab bar has nowhere to go: PopViewController then does nothing.
void AppNavigationController::LeaveFailedTop() {
  if (IsTop() && tabBarController_)
    tabBarController_->LeaveFailedTab();
  else
    PopViewController();
}

// From A, B, C, D to B it removes D and C. A content that is not in the stack leads down to the
// root A. If the top has that content already, nothing is removed, but it is shown again.
void AppNavigationController::PopToViewController(game::Content::Name toContent, game::Content::Name destinationContent,
                                                  const NavigationOptions& navigationOptions) {
  if (IsTop()) return;
  const NavigationOptions options = navigationOptions;
  while (!IsTop() && stack_.back()->Content != toContent) RemoveTop();
  // At the root the virtual Appear runs, so the whole stack appears anew along with what a
  // subclass adds to it.
  if (IsTop())
    Appear(false, destinationContent, options);
  else
    ShowTop(false, destinationContent, options);
  PublishEvent();
}

void AppNavigationController::PopToTopViewController(game::Content::Name destinationContent,
                                                     const NavigationOptions& navigationOptions) {
  if (IsTop()) return;
  const NavigationOptions options = navigationOptions;
  while (!IsTop()) RemoveTop();
  Appear(false, destinationContent, options);
  PublishEvent();
}

void AppNavigationController::PopAndPushViewController(game::Content::Name popContent, ScreenPtr newViewController,
                                                       game::Content::Name destinationContent,
                                                       const NavigationOptions& navigationOptions) {
  // The new screen was handed over for good, so it is destroyed here when it cannot be used.
  if (IsTop()) return newViewController->Destroy();
  const NavigationOptions options = navigationOptions;
  while (!stack_.empty()) {
    // From A, B, C with the content of B, the stack is A when the loop ends. If no screen has that
    // content, the stack runs empty and the new screen becomes the root. The returned pointer
    // keeps the removed screen alive for the comparison.
    if (RemoveTop()->Content == popContent) break;
  }
  PushAndShow(std::move(newViewController), destinationContent, options);
}

void AppNavigationController::SwapNavigationController(ScreenPtr newViewController, const NavigationOptions& options) {
  const NavigationOptions kept = options;
  // Removing first gives the new screen the same depth: A, B becomes A, New, and a lone root is
  // replaced.
  if (!stack_.empty()) RemoveTop();
  PushViewController(std::move(newViewController), game::Content::UNKNOWN, kept);
}

void AppNavigationController::ChangeTopViewController(ScreenPtr newViewController, const NavigationOptions& options) {
  const NavigationOptions kept = options;
  while (!stack_.empty()) RemoveTop();
  // Nothing is left that could give way, so this skips PushViewController. The new screen becomes
  // the root.
  PushAndShow(std::move(newViewController), game::Content::UNKNOWN, kept);
}

void AppNavigationController::PushAndShow(ScreenPtr screen, game::Content::Name destinationContent,
                                          const NavigationOptions& navigationOptions) {
  // The screen must know its stack before it appears, as it may push another from there.
  screen->SetUpNavigationController(this);
  stack_.push_back(std::move(screen));
  // IsTop is asked after the push: a root appears at once, a screen above it with animation.
  ShowTop(!IsTop(), destinationContent, navigationOptions);
  PublishEvent();
}

// The stack must not be empty; callers check that or have just pushed.
void AppNavigationController::ShowTop(bool animated, game::Content::Name destinationContent,
                                      const NavigationOptions& navigationOptions) {
  // A copy of the pointer, as the screen may be removed from the stack while it appears.
  const ScreenPtr screen = stack_.back();
  SetTitle(screen->Title);
  screen->AppearAndEnter(animated, destinationContent, navigationOptions);
  // The nested ShowTop has dressed the bar for the new top already; going on would put the covered
  // screen's look over it.
  if (!navigationBar_ || CurrentViewController() != screen.get()) return;  // it has pushed another
  const ScreenLook& look = screen->Look;
  navigationBar_->SetStyle(look.PreferredNavigationBarStyle);
  navigationBar_->SetShadowHidden(look.PreferredNavigationBarShadowHidden);
  navigationBar_->SetTitleIcon(look.PreferredNavigationBarTitleIcon);
  navigationBar_->SetSubTitle(look.PreferredNavigationBarSubTitle);
  navigationBar_->SetTitleColor(look.PreferredNavigationBarTitleColor);
}

bool AppNavigationController::IsTopOutdated() const {
  const AppViewController *top = CurrentViewController(), *last = LastAppeared();  // a page of the top, or itself
  const bool isBusy =
      ApplicationLock::IsLocked() || MainSceneHelper::ExistedAlert() || MainSceneHelper::ExistedWebView();
  // The last screen to appear must belong to this stack. Otherwise something with a stack of its
  // own, such as a modal, may lie over it.
  return !isBusy && top && last && last->NavigationController() == this && top->IsOutdated();
}

void AppNavigationController::RenewOutdatedTop() {
  constexpr double SECONDS_BETWEEN_TRIES = 60;
  const double now = GameTime().RealtimeSinceStartup();
  if (now < renewsFrom_ || !IsTopOutdated()) return;
  // Set before the request starts, so that calls made meanwhile do not start a second one. After a
  // try at 100 seconds the next comes at 160 at the earliest.
  renewsFrom_ = now + SECONDS_BETWEEN_TRIES;
  Run(RenewTop(), OnFailure::STAY);
}

// Yesterday's page is better than none. With the new one come the settings of its day.
Task<> AppNavigationController::RenewTop() {
  // Without an answer renewsFrom_ stays as it is, and the rest of the minute must pass before the
  // next try.
  if (const bool doServersAnswer = co_await RenewStaticData(); !doServersAnswer) co_return;
  renewsFrom_ = 0;
  // Asked again because the player may have moved on or opened something during the wait.
  if (!IsTopOutdated()) co_return;
  // The same screen leaves and appears again; the stack does not change, so no event is published.
  stack_.back()->GiveWay(false);
  ShowTop(false, game::Content::UNKNOWN, {});
}

// Needs a stack that is not empty. The screen leaves the stack before it ends, so whatever runs in
// its Disappear or Destroy sees the stack without it. Showing the next one is left to the caller.
ScreenPtr AppNavigationController::RemoveTop() {
  ScreenPtr top = std::move(stack_.back());
  stack_.pop_back();
  top->Disappear(false);
  top->Destroy();
  return top;
}

void AppNavigationController::PublishEvent() const {
  const AppViewController* top = CurrentViewController();
  if (!publisher_ || !top) return;
  const ScreenLook& look = top->Look;
  // The look says what is hidden, the event what is visible: hence the negations.
  publisher_->Publish({top->Content, !look.ProfileHeaderHidden, !look.ProfileHeaderShadowHidden,
                       look.PreferredMainSceneBackgroundStyle});
}

// --- the back key

void AppNavigationController::EnabledBackHardKey(bool enabled) {
  // Enabling twice keeps the first registration, which matters because a modal enables it at each
  // Appear.
  if (enabled == (backKey_ != nullptr)) return;
  backKey_ = enabled ? HardKeyInputService::RegisterBackEvent([this] { OnBackHardKeyEvent(); }) : nullptr;
}

bool AppNavigationController::BackableByAndroidBackButton() const {
  const AppViewController* top = CurrentViewController();
  return (!top || top->BackableByAndroidBackButton()) && HardKeyBackable::BackableMainSceneNavigation(this);
}

// Back at the root of a tab leads to the PVP_BATTLE tab instead of popping.
void AppNavigationController::OnBackHardKeyEvent() {
  if (!BackableByAndroidBackButton()) return;
  if (!IsTop() || !tabBarController_)
    PopViewController();
  else
    tabBarController_->Select(TabContent::PVP_BATTLE);
}

// --- modals

namespace {

struct Modals {
  std::vector<std::weak_ptr<void>> places;  // the newest last
};

// The list holds weak pointers, so a modal drops out when it gives up its place, in whatever order
// they close. With A and B open, B is the newest; once B is destroyed, A is.
std::shared_ptr<void> NewestModal() {
  auto& places = LoopState<Modals>().places;
  std::erase_if(places, [](const auto& place) { return place.expired(); });
  return places.empty() ? nullptr : places.back().lock();
}

}  // namespace

// One registration serves twice: its function refuses invitations while it is held, and its
// address identifies this modal in the list.
ModalNavigationController::ModalNavigationController(DisplayObjectContainer& container, bool connectLiveServerOnDestroy,
                                                     std::optional<NavigationBarKind> bar)
    : AppNavigationController(container, {.bar = bar, .look = {.SafeAreaFillersRequired = true}}),
      connectLiveServerOnDestroy_(connectLiveServerOnDestroy),
      placeAmongModals_(PvPReadyHelper::RegisterConnectableFunc([] { return false; })) {
  LoopState<Modals>().places.push_back(placeAmongModals_);
  // Index 0 puts the background beneath the content and the bar, which the base constructor has
  // added already.
  View().AddChildAt(std::make_shared<BackgroundView>(), 0);
}

ModalNavigationController::~ModalNavigationController() = default;

void ModalNavigationController::Appear(bool animated, game::Content::Name destinationContent,
                                       const NavigationOptions& navigationOptions) {
  AppNavigationController::Appear(animated, destinationContent, navigationOptions);
  DisconnectPvP();
  if (auto* bar = NavigationBar()) bar->y = LayoutUtils::SAFE_AREA_TOP_HEIGHT;
  EnabledBackHardKey(true);
  // The base has already shown a stack that has screens. Only an empty one gets its first screen
  // here; if that is null, the maker has to push one.
  if (ScreenPtr first = IsEmptyViewController() ? CreateTopViewController(destinationContent) : nullptr) {
    PushViewController(std::move(first), destinationContent, navigationOptions);
  }
}

void ModalNavigationController::Disappear(bool animated) {
  // Appear does not bring the button back: it has to be added again, with its callback.
  RemoveCloseButton();
  AppNavigationController::Disappear(animated);
}

void ModalNavigationController::Destroy() {
  // A second call must not connect again.
  if (IsDestroyed()) return;
  // Given up before ConnectPvP below, because its function refuses as long as the place is held.
  placeAmongModals_ = nullptr;
  RemoveCloseButton();
  AppNavigationController::Destroy();
  if (connectLiveServerOnDestroy_) ConnectPvP();
}

void ModalNavigationController::SetTitle(const std::optional<std::string>& title) {
  AppNavigationController::SetTitle(title);
  if (closeButton_) closeButton_->SetBackable(!IsTop());
}

void ModalNavigationController::AddCloseButton(std::function<void()> callback) {
  // Comes before the assignment, since it clears the callback. It also keeps a second call from
  // leaving two buttons.
  RemoveCloseButton();
  closeButtonCallback_ = std::move(callback);
  closeButton_ = View().AddChild(std::make_shared<ModalCloseButton>(WhileAlive([this] { Dismiss(); }),
                                                                    WhileAlive([this] { PopViewController(); })));
  closeButton_->SetBackable(!IsTop());
}

void ModalNavigationController::RemoveCloseButton() {
  closeButtonCallback_ = nullptr;
  EndView(closeButton_);
}

void ModalNavigationController::Dismiss() {
  if (auto* top = TopViewController<IModalDismissable>()) top->DismissModal();
  // Called through a copy: the callback may destroy this modal, and that clears
  // closeButtonCallback_ while it is still running.
  if (const auto callback = closeButtonCallback_) callback();
}

// Takes the place of the base's check and does not call it: the modal must be the newest, with no
// lock, alert or web view in the way.
bool ModalNavigationController::BackableByAndroidBackButton() const {
  const AppViewController* top = CurrentViewController();
  return (!top || top->BackableByAndroidBackButton()) && NewestModal() == placeAmongModals_ &&
         !ApplicationLock::IsLocked() && !MainSceneHelper::ExistedAlert() && !MainSceneHelper::ExistedWebView();
}

void ModalNavigationController::OnBackHardKeyEvent() {
  if (!BackableByAndroidBackButton()) return;
  // At the root the back key does the same as the close button.
  if (IsTop())
    Dismiss();
  else
    PopViewController();
}

}  // namespace game

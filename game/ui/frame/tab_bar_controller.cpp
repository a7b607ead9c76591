/*
 * Runs the tabs of the main scene, the stack of screens in the open tab, and the profile header. A
 * choice in the tab bar comes to Select, which either sends the open stack back to its root or
 * starts OpenTab, where the old stack is destroyed before the new one is made. The screens publish
 * navigation events, by which the tab controller places the navigation bar and changes the
 * background, while the header shows or hides itself. LoadTabBar has to finish before there is a
 * bar; until then the code that touches the bar passes over it.
 */
#include "game/ui/frame/tab_bar_controller.h"

#include <algorithm>
#include <string_view>
#include <utility>

#include "engine/canvas/ui_container.h"
#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens.h"
#include "game/models/decks/mode_rules.h"
#include "game/services/app/application_lock.h"
#include "game/services/assets/kw_resources.h"
#include "game/services/assets/material_manager.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/api_clock.h"
#include "game/ui/chrome/main_tab_bar.h"
#include "game/ui/chrome/navigation_bar.h"
#include "game/ui/chrome/profile_header.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/notices.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/frame/template_copy.h"

namespace game {
namespace {

// What lies behind a screen, by how its name begins.
std::string_view PlaceOf(Content::Name screen) {
  // The first match wins, so a longer name stands before the shorter one it begins with:
  // BATTLE_STAGE gives "road" although BATTLE further down gives "arena", and TAG_COLOSSEUM must
  // precede TAG. A new entry has to be placed with this in mind.
  static constexpr std::pair<std::string_view, std::string_view> PLACES[] = {
      {"TOWER", "tower"},     {"BATTLE_CATEGORY_TOWER", "tower"},
      {"VS_CPU", "road"},     {"BATTLE_CATEGORY_DECISIVE", "road"},
      {"QUEST", "road"},      {"BATTLE_STAGE", "road"},
      {"SELECT", "road"},     {"VS_PLAYER", "arena"},
      {"BATTLE", "arena"},    {"PVP", "arena"},
      {"PRACTICE", "arena"},  {"CLASS_MATCH", "arena"},
      {"GLORY", "arena"},     {"ROYAL", "arena"},
      {"CUSTOM", "arena"},    {"VIEWING", "arena"},
      {"SKARVEL", "arena"},   {"TAG_COLOSSEUM", "arena"},
      {"SHOP", "market"},     {"SKIN_COIN_SHOP", "market"},
      {"PURCHASE", "market"}, {"GACHA", "sky"},
      {"CARD", "hall"},       {"DECK", "hall"},
      {"STOCK_DECK", "hall"}, {"STAMP", "hall"},
      {"EVOLUTION", "hall"},  {"PROFILE", "hall"},
      {"TAG", "hall"},        {"TITLE_EDIT", "hall"},
      {"FRIEND", "hall"},     {"MISSION", "road"},
      {"PANEL", "road"},      {"GUIDE", "road"},
      {"GIFTBOX", "market"},
  };
  const std::string_view name = EnumName(screen);
  const auto* place = std::ranges::find_if(PLACES, [&](const auto& each) { return name.starts_with(each.first); });
  return place == std::end(PLACES) ? "" : place->second;
}

}  // namespace

MainTabBarController::MainTabBarController(NavigationEventBroker& navigationEvents,
                                           ScreenShotModeEventBroker& screenShotMode, DisplayObjectContainer& container,
                                           TabContent startTab)
    : AppViewController(container, game::Content::UNKNOWN, std::nullopt, {.SafeAreaFillersRequired = true}),
      NavigationEvents(navigationEvents),
      ScreenShotMode(screenShotMode),
      startTab_(startTab) {
  // The tabs' screens go into a container of their own at index 0, below whatever else is added to
  // the view.
  SetContainer(*View().AddChildAt(std::make_shared<DisplayObjectContainer>(), 0));
}

Task<> MainTabBarController::LoadTabBar() {
  const ObjectRef view = co_await LoadTemplate("canvas/main_tab", "MainTabBar");
  ShowCanvas(*view, CameraHelper::Canvas_Camera_14());
  tabBar_ = &view->GetOrAddComponent<MainTabBar>();
  tabBar_->Construct(WhileAlive([this](TabContent tab) { Select(tab); }));
}

void MainTabBarController::Appear(bool animated, game::Content::Name destinationContent,
                                  const NavigationOptions& navigationOptions) {
  AppViewController::Appear(animated, destinationContent, navigationOptions);
  // Without a start tab the controller neither subscribes to anything nor opens a stack here.
  if (startTab_ == TabContent::UNKNOWN) return;
  navigation_ = NavigationEvents.Subscribe([this](const NavigationEventArgs& event) { OnNavigation(event); }, true);
  screenShots_ = ScreenShotMode.Subscribe([this](bool isHideUi) {
    if (tabBar_) tabBar_->Hide(isHideUi);
  });
  ticks_ = APIClock::RegisterTickEvent([this](double) {
    if (stack_) stack_->RenewOutdatedTop();
  });
  // After a mere Disappear the stack is still there and is entered again; the start tab is opened
  // when there is none.
  if (stack_) return stack_->AppearAndEnter(animated, destinationContent, navigationOptions);
  Select(startTab_, destinationContent, navigationOptions);
}

void MainTabBarController::Disappear(bool animated) {
  AppViewController::Disappear(animated);
  // The subscriptions end, so a hidden controller no longer reacts to events or ticks, but the
  // stack is kept for the next Appear.
  navigation_ = screenShots_ = ticks_ = nullptr;
  if (stack_) stack_->Disappear(animated);
}

void MainTabBarController::Destroy() {
  navigation_ = screenShots_ = ticks_ = nullptr;
  opening_ = {};
  DestroyStack();
  tabBar_ = nullptr;
  // Comes after DestroyStack, when the screens that used the materials are gone.
  MaterialManager::UnloadAllMaterials();
  AppViewController::Destroy();
}

void MainTabBarController::Select(TabContent newTabContent, game::Content::Name destinationContent,
                                  const NavigationOptions& navigationOptions) {
  // UNKNOWN is no tab but a step back: it pops the top screen of the open stack.
  if (newTabContent == TabContent::UNKNOWN) {
    if (stack_) stack_->PopViewController();
    return;
  }
  if (tabBar_) tabBar_->Select(newTabContent, false);
  ModeRules::Update(APIClock::Now());
  // The stack is asked for too, because selectedTab_ outlasts it: after a failed opening the same
  // tab can be chosen again and is then built anew.
  if (stack_ && newTabContent == selectedTab_)
    ReturnToRoot(destinationContent, NavigationOptions(navigationOptions));
  else
    opening_ = OpenTab(newTabContent, destinationContent, navigationOptions);
}

void MainTabBarController::LeaveFailedTab() {
  // When PVP_BATTLE itself has failed, choosing it again would lead back to the same failure, so
  // the way out is the title.
  if (selectedTab_ != TabContent::PVP_BATTLE)
    Select(TabContent::PVP_BATTLE);
  else if (MainScene* scene = MainScene::Instance())
    scene->BackToTitle(TabContent::UNKNOWN, false);
}

// From a deeper screen the stack pops to its root and hands the destination on. At the root there
// is nothing to do without a destination; with one, the root disappears and appears again, so that
// it takes the destination as at a first entry.
void MainTabBarController::ReturnToRoot(game::Content::Name destination, const NavigationOptions& options) {
  if (!stack_->IsTop()) return stack_->PopToTopViewController(destination, options);
  if (destination == game::Content::UNKNOWN) return;
  stack_->Disappear(false);
  stack_->AppearAndEnter(true, destination, options);
}

// The destination and the options are taken by value, because the coroutine still needs them after
// its wait, when the caller's references may be gone.
Task<> MainTabBarController::OpenTab(TabContent tab, game::Content::Name destination, NavigationOptions options) {
  const InputLock lock;
  NavigationEvents.Publish(true, true);
  if (tabBar_) tabBar_->ActiveBackButton(false);
  // The old stack goes before the unloading, so that what it alone had in use can be unloaded with
  // it.
  DestroyStack();
  co_await KWResources::UnloadUnusedAssets();
  try {
    // Set before the stack is made, so that LeaveFailedTab knows which tab failed if the next
    // lines throw.
    selectedTab_ = tab;
    stack_ = Screens::TabOf(tab)(*this);
    stack_->AppearAndEnter(true, destination, options);
  } catch (...) {
    // A stack that failed halfway is not kept; stack_ is null again when the failure is shown.
    DestroyStack();
    ShowFailure(std::current_exception());
  }
}

void MainTabBarController::DestroyStack() {
  // stack_ is emptied first, so a call that comes back here while the screens are being destroyed
  // finds no stack instead of a dying one.
  if (const auto stack = std::exchange(stack_, nullptr)) stack->Destroy();
}

void MainTabBarController::CheckBackable() {
  if (tabBar_) tabBar_->ActiveBackButton(!IsTop());
}

bool MainTabBarController::HiddenHeaderFooter() const {
  return tabBar_ && tabBar_->Hidden();
}

void MainTabBarController::SetHiddenHeaderFooter(bool isHidden) {
  SafeAeraHeaderFooterHidden(isHidden, isHidden);
  if (tabBar_) tabBar_->Hide(isHidden);
}

void MainTabBarController::OnNavigation(const NavigationEventArgs& event) {
  // The bar sits right below the safe area, or lower by the height of the profile header when the
  // event asks for that header.
  if (NavigationBar* bar = stack_ ? stack_->NavigationBar() : nullptr) {
    bar->y = LayoutUtils::SAFE_AREA_TOP_HEIGHT + (event.Header ? LayoutUtils::PROFILE_HEADER_H : 0);
  }
  if (MainScene* scene = MainScene::Instance()) scene->ChangeBackground(event.BackgroundStyle, PlaceOf(event.Content));
}

TabNavigationController::TabNavigationController(MainTabBarController& tabs, NavigationBarKind bar, RootMaker makeRoot)
    : AppNavigationController(tabs.Container(),
                              {.bar = bar, .tabBarController = &tabs, .publisher = &tabs.NavigationEvents}),
      makeRoot_(std::move(makeRoot)) {}

void TabNavigationController::Appear(bool animated, game::Content::Name destinationContent,
                                     const NavigationOptions& navigationOptions) {
  EnabledBackHardKey(true);
  // Asked before the base class appears and used after it: the root is pushed at the first
  // appearance, onto a stack that has already appeared, and later appearances keep the screens
  // that are there.
  const bool needsRoot = IsEmptyViewController();
  AppNavigationController::Appear(animated, destinationContent, navigationOptions);
  if (needsRoot) PushViewController(makeRoot_(ContentView()), destinationContent, navigationOptions);
}

// loading_ is the last member, so the coroutine starts when the members it fills are constructed,
// and it is destroyed before them.
ProfileHeaderController::ProfileHeaderController(NavigationEventBroker& navigationEvents)
    : loading_(InitializeAsync(navigationEvents)) {}

ProfileHeaderController::~ProfileHeaderController() {
  // The view may not have been loaded yet. It is destroyed here in the body, before the members go
  // and with them the bundle it was made from.
  if (profileHeader_) profileHeader_->Object().Destroy();
}

Task<> ProfileHeaderController::InitializeAsync(NavigationEventBroker& navigationEvents) {
  TemplateCopy copy = co_await LoadTemplateCopy("canvas/main_header", "ProfileHeader");
  bundle_ = std::move(copy.bundle);
  ShowCanvas(*copy.view, CameraHelper::Canvas_Camera_14());
  profileHeader_ = &copy.view->GetOrAddComponent<ProfileHeaderView>();

  // Takes any arguments and ignores them, so that it serves both the direct call and the event.
  const auto showUser = [this](auto&&...) {
    const UserManager& users = UserManager::Instance();
    profileHeader_->OnUserDataUpdated(users.User(), APIClock::Now(), users.NextStaminaRecoveryTime());
  };
  // The first filling is done by hand, so the header need not wait for the next update of the
  // user.
  showUser();
  userUpdates_ = UserManager::Instance().UpdateUserDataEvent.Subscribe(showUser);
  ticks_ = APIClock::RegisterTickEvent([this](double now) {
    const UserManager& users = UserManager::Instance();
    profileHeader_->OnTick(users.User(), now, users.NextStaminaRecoveryTime());
  });
  const auto follow = [this](const NavigationEventArgs& event) {
    profileHeader_->SetVisible(event.Header);
    profileHeader_->SetShadow(event.Shadow);
  };
  navigation_ = navigationEvents.Subscribe(follow, false);
}

}  // namespace game

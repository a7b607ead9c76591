/*
 * Leads a screen through appearing, entering, disappearing and its end, and looks after its tasks,
 * bundles and copies on the way. Appear shows the view and notes it in a list shared by the loop's
 * screens. Enter then runs as a guarded task, and its success sets enteredAt, on which GiveWay and
 * IsOutdated depend. Disappear stops that work; Destroy also ends the appear task and lets go of
 * the bundles. A failed task goes through Guard to a notice, and closing that may take the screen
 * off the stack.
 */
#include "game/ui/frame/app_view_controller.h"

#include <algorithm>
#include <utility>

#include "engine/draw/scene_template.h"
#include "engine/run/loop_state.h"
#include "game/base/crash_report.h"
#include "game/base/signal_of.h"
#include "game/base/time/date_time_utils.h"
#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens.h"
#include "game/definitions/rewards/bonuses.h"
#include "game/services/app/application_lock.h"
#include "game/services/assets/asset_bundle_manager.h"
#include "game/services/assets/kw_resources.h"
#include "game/services/assets/linkage_swf.h"
#include "game/services/server/api_clock.h"
#include "game/ui/alerts/alerts_factory.h"
#include "game/ui/chrome/navigation_bar.h"
#include "game/ui/chrome/rotating_messages.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/navigation_controller.h"
#include "game/ui/frame/notices.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/frame/template_copy.h"
#include "game/ui/widgets/input/pointer_events.h"
#include "game/ui/widgets/lists/list_places.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

struct AllScreens {
  std::vector<std::weak_ptr<AppViewController>> appeared;  // in that order; one may be there twice
  std::vector<ScreenPtr> presented;
  SignalOf<AppViewController&, bool> appearEvent;
};

// The parameter lives in the coroutine's frame, so the screen lasts until the next frame even if
// its last owner lets go of it.
Task<> KeepUntilNextFrame([[maybe_unused]] ScreenPtr screen) {
  co_await NextFrame();
}

Steps InOrder(std::vector<Steps> tasks) {
  // An unloading that is under way gets a frame before the first step, which may want to load
  // again.
  if (KWResources::IsUnloading()) co_yield NEXT_FRAME;
  for (const Steps& task : tasks) co_yield task;
}

Steps Hold(std::shared_ptr<AssetBundleSearchAssetsOperation>& held,
           std::function<std::shared_ptr<AssetBundleSearchAssetsOperation>()> load) {
  // Loads just when nothing is held. A later call waits for the operation that is there already,
  // even if it was given other names. The reference leads into the screen's Held, which must
  // outlive these steps.
  if (!held) held = load();
  // A copy of its own keeps the operation alive when Destroy empties the field during the wait.
  const auto loading = held;
  if (loading->keepWaiting()) co_yield loading;
  if (!loading->HasError()) co_return;
  // Emptied before the throw, so the next attempt loads again and does not meet the same error.
  held = nullptr;
  throw DownloadException(loading->error());
}

}  // namespace

struct AppViewController::Held {
  std::vector<Task<>> tasks;
  Task<> appearTask;
  std::optional<CancellationSource> appearance;
  ListPlaces lists;
  double enteredAt = 0;  // by the servers' clock; 0: not yet
  int appearTasksStopped = 0;

  std::shared_ptr<AssetBundleSearchAssetsOperation> swfBundles, canvasBundles;
  // By the bundle's name, so several assets from one bundle keep a single reference.
  std::map<std::string, BundleReference> templateBundles;
  std::vector<ObjectRef> templateCopies;

  std::shared_ptr<DisplayObjectContainer> front, safeAreaHeader, safeAreaFooter;
  std::shared_ptr<BonusPlateView> bonusPlate;
  std::optional<LockPause> lockPause;
};

AppViewController::AppViewController(DisplayObjectContainer& container, game::Content::Name content,
                                     std::optional<std::string> title, ScreenLook look)
    : Content(content),
      Title(std::move(title)),
      Look(std::move(look)),
      life_(std::make_shared<bool>()),
      held_(std::make_unique<Held>()),
      container_(&container) {
  LoadView();
}

// Defined here because the unique_ptr needs the complete Held to delete it.
AppViewController::~AppViewController() = default;

void AppViewController::LoadView() {
  using namespace LayoutUtils;
  view_ = container_->AddChild(std::make_shared<AppDisplayObjectContainer>());
  if (Look.PreferredNavigationBarShadowHidden && Look.ContentNavigationBarShadowRequired) {
    const auto shadow =
        view_->AddChild(LinkageSWF::CreateMovieClip(LinkageSWF::EMBED_ASSETS, "NavigationBarBase_Shadow"));
    shadow->y = SAFE_AREA_TOP_HEIGHT + NAV_BAR_H + (Look.ProfileHeaderHidden ? 0 : PROFILE_HEADER_H);
    // Three stages wide and starting one to the left, it covers from -STAGE_W to 2 * STAGE_W, so
    // its ends stay out of sight when the view is moved sideways by up to a stage.
    shadow->SetWidth(3 * STAGE_W);
    shadow->x = -STAGE_W;
  }
  if (!Look.SafeAreaFillersRequired) return;
  // A sibling added after the view, so it is drawn above whatever the screen puts into that view.
  held_->front = container_->AddChild(std::make_shared<DisplayObjectContainer>());
  held_->safeAreaHeader = AddSafeAreaHeaderAt(held_->front.get());
  held_->safeAreaFooter = AddSafeAreaFooterAt(held_->front.get());
}

// --- life

void AppViewController::AppearAndEnter(bool animated, game::Content::Name destinationContent,
                                       const NavigationOptions& navigationOptions) {
  Appear(animated, destinationContent, navigationOptions);
  // A handler of the appear event may have led away from this screen already, and then it must not
  // enter.
  if (IsAppeared()) Run(EnterAndNoteTime(), WhenEnterFails());
}

void AppViewController::EnterAnew(OnFailure onFailure) {
  Run(EnterAndNoteTime(), onFailure);
}

Task<> AppViewController::EnterAndNoteTime() {
  // Lives in the coroutine's frame: input stays locked until entering ends, and is freed as well
  // when it fails or the task is dropped.
  const InputLock lock;
  // Taken before Enter, because the content belongs to the day on which it was asked for. Asked at
  // 23:59 and finished at 00:01, the screen counts as outdated at once.
  const double asked = APIClock::Now();  // he may read a notice until the next day
  co_await Enter();
  // Not reached when Enter throws, so a failed screen keeps 0 and counts as not entered.
  held_->enteredAt = asked;
  held_->lists.PutBack(*view_);
}

void AppViewController::GiveWay(bool animated) {
  // Noted before Disappear, which sets enteredAt back to 0 and hides the view.
  if (held_->enteredAt > 0) held_->lists.Note(*view_);  // else he has not seen them yet
  Disappear(animated);
}

bool AppViewController::IsOutdated() const {
  // A screen that has not finished entering has no day to compare and is not outdated.
  return held_->enteredAt > 0 && IsOfItsDay() && !DateTimeUtils::IsSameLocalDate(held_->enteredAt, APIClock::Now());
}

void AppViewController::Appear(bool, game::Content::Name destinationContent,
                               const NavigationOptions& navigationOptions) {
  CrashReportHelper::SetCustomKey("Main Content", EnumName(Content));
  view_->visible = true;
  if (held_->front) held_->front->visible = true;
  if (auto* bar = GetNavigationBar()) bar->SetHiddenRightItemContainer(!Title);
  // Options and destination are set before the event is raised, so its handlers can read them.
  CurrentNavigationOptions = navigationOptions;
  DestinationContent = destinationContent;
  AllScreens& screens = LoopState<AllScreens>();
  screens.appeared.push_back(weak_from_this());
  screens.appearEvent.Raise(*this, true);
  UniqueEventSystem::NoteNewScreen();
}

void AppViewController::Disappear(bool) {
  StopWork();
  view_->visible = false;
  if (held_->front) held_->front->visible = false;
  Leave();
}

void AppViewController::Destroy() {
  if (IsDestroyed()) return;
  // Destroy may be called from the screen's own code, and the erase at the end may drop the last
  // owner. This keeps the object until the running calls have returned.
  if (ScreenPtr self = weak_from_this().lock()) Forget(KeepUntilNextFrame(std::move(self)));
  life_ = nullptr;
  StopWork();
  StopAppearTask();

  view_->RemoveTweens();
  view_->Destroy();
  view_->RemoveFromParent();
  if (held_->front) held_->front->RemoveFromParent();
  held_->swfBundles = held_->canvasBundles = nullptr;
  held_->templateBundles.clear();

  // Comes before the controllers are let go, so handlers of the event can still reach them through
  // the screen.
  Leave();
  navigationController_ = nullptr;
  tabBarController_ = nullptr;
  held_->lockPause.reset();
  // Takes away the ownership that Present gave to the list, after the screen's members have been
  // dealt with.
  std::erase_if(LoopState<AllScreens>().presented, [this](const ScreenPtr& screen) { return screen.get() == this; });
}

void AppViewController::StopWork() {
  held_->enteredAt = 0;
  // The list is moved out before it is cleared, so code that runs while a task ends finds an empty
  // list and not a half cleared one. The appear task is kept apart and goes on after Disappear.
  std::exchange(held_->tasks, {}).clear();
  if (auto appearance = std::exchange(held_->appearance, std::nullopt)) appearance->Cancel();
}

void AppViewController::Leave() {
  RemoveBonusPlateFromNavigationBar();
  // Taken out first for the same reason. A copy may have been destroyed elsewhere, and its
  // reference is then null.
  for (const ObjectRef& copy : std::exchange(held_->templateCopies, {})) {
    if (!copy) continue;
    copy->SetActive(false);
    copy->Destroy();
  }
  CurrentNavigationOptions = {};
  DestinationContent = game::Content::UNKNOWN;
  AllScreens& screens = LoopState<AllScreens>();
  // Asked before the erase, which would make it false. Disappear and Destroy both come through
  // here, and this way the second one raises no further event.
  const bool wasAppeared = IsAppeared();
  // Removes double entries of this screen together with those whose screens are gone.
  std::erase_if(screens.appeared,
                [this](const auto& screen) { return screen.expired() || screen.lock().get() == this; });
  // Raised after the erase, so a handler that asks for LastAppeared gets the screen that remains.
  if (wasAppeared) screens.appearEvent.Raise(*this, false);
}

bool AppViewController::IsAppeared() const {
  return std::ranges::any_of(LoopState<AllScreens>().appeared,
                             [this](const auto& screen) { return screen.lock().get() == this; });
}

void AppViewController::Present(ScreenPtr screen, game::Content::Name destinationContent,
                                const NavigationOptions& navigationOptions) {
  // This list owns the screen until Destroy takes it out.
  LoopState<AllScreens>().presented.push_back(screen);
  // The pause belongs to the screen and ends in its Destroy.
  screen->held_->lockPause.emplace();
  ApplicationLock::EndLock();
  screen->AppearAndEnter(true, destinationContent, navigationOptions);
}

void AppViewController::DestroyPresented() {
  // Each Destroy erases from the shared list, so the screens are moved out before the loop. They
  // end in reverse order, the one presented last first.
  std::vector<ScreenPtr> screens = std::exchange(LoopState<AllScreens>().presented, {});
  for (; !screens.empty(); screens.pop_back()) screens.back()->Destroy();
}

AppViewController* AppViewController::LastAppeared() {
  const auto& appeared = LoopState<AllScreens>().appeared;
  // Null also when the last entry's screen is gone, even if others are still listed before it.
  return appeared.empty() ? nullptr : appeared.back().lock().get();
}

Subscription AppViewController::AppearEvent(std::function<void(AppViewController&, bool)> handler) {
  return LoopState<AllScreens>().appearEvent.Subscribe(std::move(handler));
}

// --- surroundings

void AppViewController::SendViewToBack() {
  if (auto* parent = view_->parent()) parent->AddChildAt(view_, 0);
}

void AppViewController::SafeAeraHeaderFooterHidden(bool hiddenHeader, bool hiddenFooter) {
  if (held_->safeAreaHeader) held_->safeAreaHeader->visible = !hiddenHeader;
  if (held_->safeAreaFooter) held_->safeAreaFooter->visible = !hiddenFooter;
}

void AppViewController::SetUpNavigationController(AppNavigationController* navController) {
  navigationController_ = navController;
  if (navController) tabBarController_ = navController->TabBarController();
}

void AppViewController::BePageOf(AppViewController& owner) {
  // Guard then looks for the owner at the top of the stack in place of this page.
  owner_ = &owner;
  SetUpNavigationController(owner.NavigationController());
}

NavigationBar* AppViewController::GetNavigationBar() const {
  return navigationController_ ? navigationController_->NavigationBar() : nullptr;
}

bool AppViewController::IsModal() const {
  return dynamic_cast<ModalNavigationController*>(navigationController_) != nullptr;
}

void AppViewController::AddBonusPlateToNavigationBar(std::vector<std::shared_ptr<const ImmutableBonusModel>> bonuses) {
  RemoveBonusPlateFromNavigationBar();
  NavigationBar* bar = GetNavigationBar();
  // Without a bar or without bonuses the old plate is still gone and no new one comes.
  if (bar && !bonuses.empty()) held_->bonusPlate = bar->AddChild(std::make_shared<BonusPlateView>(std::move(bonuses)));
}

void AppViewController::RemoveBonusPlateFromNavigationBar() {
  EndView(held_->bonusPlate);
}

// --- errors

void AppViewController::ShowAPIError(const APIError& error, bool isPop, std::function<void()> closeCallback) {
  // Wrapped as an exception, the error takes the same way as one thrown by a task.
  ShowFailure(std::make_exception_ptr(APIErrorException(error)),
              WhileAlive([this, isPop, closeCallback = std::move(closeCallback)] {
                // Popping goes first: with isPop the callback is not run.
                if (isPop) return Pop();
                if (closeCallback) closeCallback();
              }));
}

Task<> AppViewController::ShowAPIErrorAsync(const APIError& error) {
  // The callback holds a copy that shares its state with this one, so the returned task ends when
  // the notice is closed. No pop is asked for, since that would leave the callback out.
  const CompletionSource<> closed;
  ShowAPIError(error, false, [closed] { closed.SetResult(); });
  return closed.GetTask();
}

// --- work

Task<> AppViewController::Guard(Task<> task, OnFailure onFailure) {
  try {
    co_await task;
  } catch (const Cancelled&) {
    // Whoever has cancelled it looks after the lock.
  } catch (...) {
    ShowFailure(std::current_exception(), WhileAlive([this, onFailure] {
                  const AppViewController* shown = owner_ ? owner_ : this;
                  // Asked when the notice is closed, not when the task failed. By then another
                  // screen may be on top, and that one must not be popped.
                  const bool isTop = navigationController_ && navigationController_->CurrentViewController() == shown;
                  if (onFailure == OnFailure::POP && isTop) navigationController_->LeaveFailedTop();
                }));
  }
}

void AppViewController::Run(Task<> task, OnFailure onFailure) {
  // A task that has finished goes on even if the screen has left, so that Guard can still report
  // its error. An unfinished one is dropped here, which ends it.
  if (!task.IsDone() && !IsAppeared()) return;  // its first steps have led elsewhere
  // Finished tasks are swept out with each new one, so the list does not grow while a screen
  // stays.
  std::erase_if(held_->tasks, [](const Task<>& known) { return known.IsDone(); });
  // Made before it is stored, because its first steps run at once and may already change the list.
  Task<> guarded = Guard(std::move(task), onFailure);
  held_->tasks.push_back(std::move(guarded));
}

Task<> AppViewController::Enter() {
  co_return;
}

void AppViewController::RunAppearTask(std::vector<Steps> tasks) {
  StopAppearTask();
  // Read after the stop above, which counts as well. From 3 the count goes to 4 and run is 4; if
  // the first steps stop the task, the count is 5 and the new task is let go.
  const int run = held_->appearTasksStopped;
  Task<> task = Guard(InOrder(std::move(tasks)), OnFailure::POP);
  if (run == held_->appearTasksStopped) held_->appearTask = std::move(task);  // else its first steps have stopped it
}

void AppViewController::StopAppearTask() {
  ++held_->appearTasksStopped;
  // The field is empty before the old task ends, at the close of this statement.
  static_cast<void>(std::exchange(held_->appearTask, {}));
}

CancellationToken AppViewController::GetCancellationTokenOnDisappear() {
  // Made when first asked for and shared until the screen leaves. StopWork cancels and drops it,
  // so the next appearance gets a fresh token.
  if (!held_->appearance) held_->appearance.emplace();
  return held_->appearance->Token();
}

Steps AppViewController::LoadSwfBundles(std::vector<LinkageSWF::Entry> swfBundles) {
  // The names are moved into the closure, because the loading may start after this call has
  // returned.
  return Hold(held_->swfBundles, [bundles = std::move(swfBundles)] { return LinkageSWF::HoldSwfs(bundles); });
}

Steps AppViewController::LoadCanvasBundles(std::vector<std::string> canvasBundles) {
  // "shop" becomes "canvas/shop".
  for (std::string& folder : canvasBundles) folder.insert(0, "canvas/");
  return Hold(held_->canvasBundles,
              [bundles = std::move(canvasBundles)] { return AssetBundleManager::HoldAll(bundles); });
}

Task<ObjectRef> AppViewController::LoadTemplate(AssetName name) {
  TemplateCopy copy = co_await LoadTemplateCopy(name.Bundle, name.Asset);
  // The bundle is held until Destroy, while the copy goes whenever the screen leaves. A screen
  // that comes back needs a new copy but has the bundle still.
  held_->templateBundles[name.Bundle] = std::move(copy.bundle);
  // References to copies that have been destroyed meanwhile are dropped here.
  std::erase(held_->templateCopies, nullptr);
  held_->templateCopies.push_back(copy.view);
  co_return copy.view;
}

Task<ObjectRef> AppViewController::LoadTemplate(std::string bundle, std::string asset) {
  return LoadTemplate(AssetName{std::move(bundle), std::move(asset)});
}

// --- other screens

bool AppViewController::Push(game::Content::Name content, game::Content::Name destinationContent,
                             const NavigationOptions& navigationOptions) {
  // Tested before the screen is made, so that none is built without a stack to take it.
  return navigationController_ && Push(Screens::Make(Container(), content), destinationContent, navigationOptions);
}

bool AppViewController::Push(ScreenPtr screen, game::Content::Name destinationContent,
                             const NavigationOptions& navigationOptions) {
  if (!screen) return false;
  if (!navigationController_) {
    // Push takes over the screen in either case, so one that finds no stack is ended here; its
    // constructor has already added its view to the container.
    screen->Destroy();
    return false;
  }
  navigationController_->PushViewController(std::move(screen), destinationContent, navigationOptions);
  return true;
}

void AppViewController::Pop() {
  if (navigationController_) navigationController_->PopViewController();
}

}  // namespace game

/*
 * Leads the preparation of an online battle through a layer that can be hidden, and gives its
 * screens a common base. Events of Ready, subscribed to in the constructor, are turned into
 * screens, alerts or calls back to Ready. StartReady or an accepted invitation fills ReadyInfo,
 * OnSetDeck answers the room, and OnReadyComplete leads on to BattleNavigator. CancelPvPReady and
 * PushReadyFailure are the ways out: both pop to the root screen, which replaces ReadyInfo and
 * drops SelectedDeck, so a step must read what it needs from them before.
 */
#include "game/screens/versus/ready_layer.h"

#include "engine/device/platform.h"
#include "game/base/crash_report.h"
#include "game/base/view/layout_utils.h"
#include "game/definitions/app/screens/versus.h"
#include "game/definitions/battles/versus_boards.h"
#include "game/models/decks/deck.h"
#include "game/models/modes/royal_battle.h"
#include "game/models/modes/skarvel.h"
#include "game/screens/versus/invite_alert.h"
#include "game/screens/versus/versus.h"
#include "game/services/app/application_lock.h"
#include "game/services/app/hard_key_input_service.h"
#include "game/services/data/start_checks.h"
#include "game/services/data/static_data.h"
#include "game/services/online/pvp_live.h"
#include "game/services/server/api_clock.h"
#include "game/ui/alerts/alerts_factory.h"
#include "game/ui/chrome/navigation_bar.h"
#include "game/ui/frame/bridge/battle_navigator.h"
#include "game/ui/frame/bridge/online_bridge.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/pvp_ready_helper.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {
namespace {

namespace ReadyRules = PvPReadyDefinitionExtentions;

constexpr int TIMEOUT_SECONDS_INVITE_CONFIRM = 15;
constexpr const char* PREPARATION_TITLE = "バトル準備";

// Starts from the logged-in client and replaces three of its checks with those of PvPReadyHelper.
OnlineClient ClientOfMainScene() {
  OnlineClient client = OnlineClient::LoggedIn();
  client.ConnectableLive = PvPReadyHelper::ConnectableLive;
  client.ConnectablePlay = PvPReadyHelper::ConnectablePlay;
  client.ValidConfirmInvitationState = PvPReadyHelper::ValidConfirmInvitationState;
  return client;
}

// Empty when the battle has no target area; the callers then pass on a null pointer.
std::optional<BattleAreaFacts> AreaFactsOf(const AbstractPvPReadyInfoModel& info) {
  return info.TargetBattleArea ? std::optional(info.TargetBattleArea->Facts()) : std::nullopt;
}

ScreenLook ReadyLook(PvPReadyType type, const AbstractPvPReadyInfoModel& info) {
  // The optional must stay in scope as long as area points into it.
  const std::optional<BattleAreaFacts> facts = AreaFactsOf(info);
  const BattleAreaFacts* area = facts ? &*facts : nullptr;
  ScreenLook look{ReadyRules::NavBarStyle(type), ReadyRules::NavBarTitleIcon(type, area)};
  // An empty subtitle is not assigned, so the look keeps its default.
  if (const std::string_view subTitle = ReadyRules::NavBarSubTitle(type, area); !subTitle.empty())
    look.PreferredNavigationBarSubTitle = subTitle;
  return look;
}

}  // namespace

void RegisterVersusScreens() {
  Screens::Register<ReadyLayerScreen>(Screens::Maker<PvPReadyNavigationController, ReadyLayerScreen>);
}

// --- The layer

PvPReadyNavigationController::PvPReadyNavigationController(DisplayObjectContainer& container,
                                                           const ReadyLayerScreen& layer)
    : AppNavigationController(container, {.bar = NavigationBarKind::PVP_READY,
                                          .tabBarController = &layer.tabBarController,
                                          .look = {.SafeAreaFillersRequired = true}}),
      Ready(ClientOfMainScene()),
      ReadyInfo(std::make_shared<AbstractPvPReadyInfoModel>()) {
  View().AddChildAt(std::make_shared<BackgroundView>(), 0)->ShowPlace("arena");
  Subscribe();
}

void PvPReadyNavigationController::Subscribe() {
  using Layer = PvPReadyNavigationController;
  // Going inactive leaves the room. Coming back authenticates again, unless a preparation is
  // already running, which is left to go on.
  const auto followLive = [this](bool isActive) {
    if (!isActive) return Ready.Leave(false);
    if (!Ready.RunningReadyProccess()) Ready.AuthLive();
  };
  // The event is copied into the callback, because the screen calls it after this handler has
  // returned.
  const auto onRoyalComplete = [this](const RoyalBattleReadyCompleteEventArgs& room) {
    PushViewController(MakeReadyCompleted(*this, room.ReadyType, [this, room] { MoveToRoyalBattle(room); }));
  };
  // The top screen is asked first, and the failure is pushed if it declines or is not a ready
  // screen.
  const auto onLeave = [this](const auto&) {
    auto* top = TopViewController<AbstractPvPReadyViewController>();
    if (!top || !top->OnOpponentLeave()) PushReadyFailure(PvPFailureReason::EXIT_OPPONENT);
  };
  const auto onReject = [this](const auto&) {  // whom the server has named has been invited by nobody
    const bool isNamed = ReadyRules::IsAutoMatchingReadyType(CurrentDisplayReadyType());
    PushReadyFailure(isNamed ? PvPFailureReason::EXIT_OPPONENT : PvPFailureReason::REJECTED);
  };
  const auto onAPIError = [this](const PvPReadyAPIErrorEventArgs& failure) {
    AlertsFactory::CreateAPIError(failure.APIError, nullptr);
    PushReadyFailure(PvPFailureReason::API_ERROR);
    Ready.Leave(false);
  };
  const auto onActionError = [this](const PvPReadyActionErrorEventArgs& failure) {
    ShowPvPFailureReasonAlert(EnumName(failure.Status), failure.Message);
    Ready.Leave(false);
  };
  // The handlers capture this, so the subscriptions are kept in the layer and cleared in Destroy.
  events_ = {PvPReadyHelper::OnActivatePvPLive(followLive),
             Ready.InviteEvent.Subscribe(std::bind_front(&Layer::OnInvite, this)),
             Ready.SetDeckEvent.Subscribe(std::bind_front(&Layer::OnSetDeck, this)),
             Ready.ReadyCompleteEvent.Subscribe(std::bind_front(&Layer::OnReadyComplete, this)),
             Ready.RoyalBattleReadyCompleteEvent.Subscribe(onRoyalComplete),
             Ready.OpponentLeaveEvent.Subscribe(onLeave),
             Ready.OpponentRejectEvent.Subscribe(onReject),
             Ready.APIErrorEvent.Subscribe(onAPIError),
             Ready.ActionErrorEvent.Subscribe(onActionError)};
}

void PvPReadyNavigationController::Appear(bool animated, game::Content::Name destination,
                                          const NavigationOptions& options) {
  // Show is called from several steps, also while the layer is visible. The flag lets one call
  // through until Disappear or Destroy resets it.
  if (std::exchange(appeared_, true)) return;
  AppNavigationController::Appear(animated, destination, options);
  // The SLEEPING screen is the root to which later pops return, so it has to lie below the first
  // real screen.
  if (IsEmptyViewController()) {
    PushViewController(std::make_shared<AbstractPvPReadyViewController>(*this, PvPReadyType::SLEEPING,
                                                                        game::Content::PVP_READY_TOP, std::nullopt));
  }
  NavigationBar()->y = LayoutUtils::SAFE_AREA_TOP_HEIGHT;
  PvPReadyHelper::RaisePvPReadyEvent(true);
}

// The pop comes first, so that the screens end and the prepared data is reset before the layer
// itself goes. Resetting the flag lets the next Show work again.
void PvPReadyNavigationController::Disappear(bool animated) {
  PopToTopViewController(game::Content::UNKNOWN, {});
  AppNavigationController::Disappear(animated);
  appeared_ = false;
  PvPReadyHelper::RaisePvPReadyEvent(false);
}

// Events are cut off before Ready is destroyed, so nothing it raises while closing reaches this
// layer. The invitation's task goes too, since it would use the layer on resuming.
void PvPReadyNavigationController::Destroy() {
  appeared_ = false;
  events_.clear();
  Ready.Destroy();
  HideInviteAlert();
  AppNavigationController::Destroy();
}

// The screens go first: they read the information until their end.
void PvPReadyNavigationController::PopToTopViewController(game::Content::Name destination,
                                                          const NavigationOptions& options) {
  AppNavigationController::PopToTopViewController(destination, options);
  // A fresh object and not null, because screens and handlers dereference ReadyInfo without a
  // check.
  ReadyInfo = std::make_shared<AbstractPvPReadyInfoModel>();
  SelectedDeck = nullptr;
}

// UNKNOWN when the top is missing or is not a ready screen. The answer changes with pushes and
// pops.
PvPReadyType PvPReadyNavigationController::CurrentDisplayReadyType() const {
  const auto* top = TopViewController<AbstractPvPReadyViewController>();
  return top ? top->ReadyType : PvPReadyType::UNKNOWN;
}

void PvPReadyNavigationController::StartReady(PvPReadyType type, std::shared_ptr<AbstractPvPReadyInfoModel> info) {
  Show();
  // Popping replaces ReadyInfo, so the new information may be stored only afterwards. With a null
  // info the fresh, empty object stays.
  PopToTopViewController(game::Content::UNKNOWN, {});
  if (info) ReadyInfo = std::move(info);
  // A Skarvel round carries its own ready type, which overrides the caller's.
  if (const auto* round = dynamic_cast<const SkarvelRoundReadyInfoModel*>(ReadyInfo.get()))
    type = round->SkarvelRound->TargetPvPReadyType;
  // Auto-matched types choose their decks first, since OnSetDeck later sends the choice on without
  // asking. The others begin with the search.
  PushViewController(ReadyRules::IsAutoMatchingReadyType(type) ? MakeSelectDeck(*this, type) : MakeSearch(*this, type));
}

// With forcePlay the room is left first, as Validate wants when a completed room cannot be played.
// Disappear then discards the screens and their data before AuthLive is called.
void PvPReadyNavigationController::CancelPvPReady(bool forcePlay) {
  if (forcePlay) Ready.Leave(true);
  Disappear(true);
  Ready.AuthLive();
}

// Show comes first, so that a hidden layer is visible and has its root. The type is read before
// the pop, because afterwards the root is on top and would give SLEEPING.
void PvPReadyNavigationController::PushReadyFailure(PvPFailureReason reason) {
  Show();
  ApplicationLock::Unlock();
  HideInviteAlert();
  const PvPReadyType type = CurrentDisplayReadyType();
  PopToTopViewController(game::Content::UNKNOWN, {});
  PushViewController(MakeReadyFailure(*this, type, reason));
  Ready.AuthLive();
}

// The failure screen lies behind the alert, and answering the alert cancels the preparation. In
// debug mode the status follows on a line of its own: status "B" is added as "[B]".
void PvPReadyNavigationController::ShowPvPFailureReasonAlert(std::string_view status, std::string description) {
  PushReadyFailure(PvPFailureReason::UNKNOWN);
  if (StaticData::Instance().DebugModeEnabled) description += "\n[" + std::string(status) + "]";
  Alert::Create(PREPARATION_TITLE, description, WhileAlive([this](auto&&...) { CancelPvPReady(); }));
}

// --- An invitation

void PvPReadyNavigationController::OnInvite(const PvPReadyInviteEventArgs& invitation) {
  // A practice battle that is not auto-matched comes from a player's invitation, so the answer is
  // left to the user.
  if (ReadyRules::IsPracticeBattle(invitation.PvPType) && !ReadyRules::IsAutoMatchingReadyType(invitation.PvPType)) {
    confirming_ = ConfirmInvitation(invitation);
    return;
  }
  auto* top = TopViewController<AbstractPvPReadyViewController>();
  // Other invitations are accepted without asking, but only if the top screen has the same type
  // and agrees to be the guest.
  const bool isSearchedFor = top && top->ReadyType == invitation.PvPType && top->AcceptInviteAsGuest();
  isSearchedFor ? Ready.Accept(true, ReadyInfo->AcceptInfo) : Ready.AuthLive();
}

// The invitation is taken by value, as the caller's reference may be gone when the coroutine
// resumes.
Task<> PvPReadyNavigationController::ConfirmInvitation(PvPReadyInviteEventArgs invitation) {
  // Starting from CLOSE makes an exception below count as a refusal.
  int answer = AlertIndex::CLOSE;
  try {
    inviteAlert_ = co_await PvPInviteConfirmAlert::CreateAsync(invitation.Opponent, TIMEOUT_SECONDS_INVITE_CONFIRM,
                                                               invitation.TargetDeckKind);
    answer = co_await inviteAlert_->WaitUntilSelected();
  } catch (const std::exception& error) {
    CrashReportHelper::LogException(error);
  }
  // The alert is over, so HideInviteAlert must not dismiss it later.
  inviteAlert_ = nullptr;
  if (answer != AlertIndex::POSITIVE) {
    Ready.Accept(false);
    co_return CancelPvPReady();
  }
  // The information must be in place before the screen is built, whose look is read from it, and
  // before Accept, which sends its AcceptInfo.
  ReadyInfo = std::make_shared<PracticeBattleReadyInfoModel>(invitation.TargetDeckKind, invitation.PvPGroup);
  Show();
  PushViewController(MakeInviteAccept(*this, invitation.PvPType));
  Ready.Accept(true, ReadyInfo->AcceptInfo);
}

// The task is dropped before the alert is dismissed, so that the dismissal cannot resume
// ConfirmInvitation and pass for a refusal.
void PvPReadyNavigationController::HideInviteAlert() {
  confirming_ = {};
  if (const Handle<Alert> alert = std::exchange(inviteAlert_, nullptr)) alert->Dismiss();
}

// --- The decks, and on to the battle

void PvPReadyNavigationController::OnSetDeck(const PvPReadyConfirmDeckEventArgs& room) {
  // Null unless the information also implements IPvPGameReadyInfo; a royal battle without it falls
  // through to the cases below.
  const auto* game = dynamic_cast<const IPvPGameReadyInfo*>(ReadyInfo.get());
  // The order of the cases matters. A royal battle answers with its deck group, a battle that is
  // not auto-matched opens the preview, and an auto-matched one sends the deck chosen earlier or,
  // lacking one, fails with an alert.
  if (ReadyRules::IsRoyalBattle(room.PvPType) && game)
    Ready.SetOwnDeckGroupNo(game->DeckGroupNo);
  else if (!ReadyRules::IsAutoMatchingReadyType(room.PvPType))
    PushViewController(MakePracticeBattlePreview(*this, room));
  else if (SelectedDeck)
    Ready.SetOwnDeck(SelectedDeck, ReadyInfo->TargetBattleArea);
  else
    ShowPvPFailureReasonAlert(EnumName(CurrentDisplayReadyType()), "デッキが未決定のためバトルを開始できません。");
}

void PvPReadyNavigationController::OnReadyComplete(const PvPReadyCompleteEventArgs& room) {
  // Types without a completion screen go straight to the battle. For the others the room is
  // checked before that screen and again after it, in MoveToPvPBattle.
  if (!ReadyRules::ReadyCompleteDisplayRequired(CurrentDisplayReadyType())) return MoveToPvPBattle(room);
  if (Validate(room.ErrorMessage(CurrentDisplayReadyType(), ReadyInfo.get())))
    PushViewController(MakeReadyCompleted(*this, room.ReadyType, [this, room] { MoveToPvPBattle(room); }));
}

// An empty message means that the room is valid. When false comes back the preparation is already
// cancelled and ReadyInfo replaced, so the caller must stop at once.
bool PvPReadyNavigationController::Validate(const std::string& errorMessage) {
  if (errorMessage.empty()) return true;
  ApplicationLock::Unlock();
  Alert::Create(PREPARATION_TITLE, errorMessage);
  CrashReportHelper::Log(errorMessage);
  CancelPvPReady(true);
  return false;
}

void PvPReadyNavigationController::MoveToPvPBattle(const PvPReadyCompleteEventArgs& room) {
  if (!Validate(room.ErrorMessage(CurrentDisplayReadyType(), ReadyInfo.get()))) return;
  // The callback captures by reference, so it has to run before this method returns.
  BattleNavigator::MoveToPvPBattle(room.ReadyType, *ReadyInfo, *room.OwnDeck, *room.OpponentDeck,
                                   [&] { MainBattleBridge::SetBattleInfo(room, *ReadyInfo); });
}

void PvPReadyNavigationController::MoveToRoyalBattle(const RoyalBattleReadyCompleteEventArgs& room) {
  if (!Validate(room.ErrorMessage(CurrentDisplayReadyType(), ReadyInfo.get()))) return;
  BattleNavigator::MoveToRoyalBattle(room.ReadyType, [&] { MainBattleBridge::SetRoyalBattleInfo(room, *ReadyInfo); });
}

// --- Its screens

AbstractPvPReadyViewController::AbstractPvPReadyViewController(PvPReadyNavigationController& layer,
                                                               PvPReadyType readyType, game::Content::Name content,
                                                               std::optional<std::string> title,
                                                               DisplayObjectContainer* container)
    : AppViewController(container ? *container : layer.ContentView(), content, std::move(title),
                        ReadyLook(readyType, *layer.ReadyInfo)),
      ReadyType(readyType),
      layer_(layer) {}

void AbstractPvPReadyViewController::Disappear(bool animated) {
  AppViewController::Disappear(animated);
  Release();
}

// The view is released before the base is destroyed, while its container still exists; Disappear
// goes the other way round.
void AbstractPvPReadyViewController::Destroy() {
  Release();
  AppViewController::Destroy();
}

// May run twice, at Disappear and at Destroy. The exchanged flag restores the sleep timeout once,
// and only for a screen that called KeepAwake.
void AbstractPvPReadyViewController::Release() {
  constexpr int AS_THE_DEVICE_IS_SET = -2;
  RemoveView();
  backKey_ = nullptr;
  if (std::exchange(keepsAwake_, false)) GamePlatform().device->SetSleepTimeout(AS_THE_DEVICE_IS_SET);
}

void AbstractPvPReadyViewController::RemoveView() {
  EndView(shown_);
}

void AbstractPvPReadyViewController::KeepAwake() {
  constexpr int NEVER = -1;
  keepsAwake_ = true;
  GamePlatform().device->SetSleepTimeout(NEVER);
}

// Whether the back key may act is asked at the press, not at registration. A second call replaces
// the first action, as backKey_ holds a single subscription.
void AbstractPvPReadyViewController::OnBackKey(std::function<void()> action) {
  backKey_ = HardKeyInputService::RegisterBackEvent([action = std::move(action)] {
    if (HardKeyBackable::BackablePvPReadyNavigation()) action();
  });
}

// The current API time goes into the choice, so two calls need not give the same board.
std::string AbstractPvPReadyViewController::GetBoaradId() const {
  const std::optional<BattleAreaFacts> facts = AreaFactsOf(Info());
  return ReadyRules::BoaradId({ReadyType, facts ? &*facts : nullptr, Info().BoardId, Info().BoardIdList},
                              VersusBoards(), StaticData::Instance().PracticeBattle, APIClock::Now());
}

// WhileAlive guards the captured this, as a button or an alert may call back after the screen has
// gone.
std::function<void()> AbstractPvPReadyViewController::Cancelling() {
  return WhileAlive([this] { layer_.CancelPvPReady(); });
}

std::function<void()> AbstractPvPReadyViewController::Failing(PvPFailureReason reason) {
  return WhileAlive([this, reason] { layer_.PushReadyFailure(reason); });
}

// The callback ignores which button was pressed: every answer cancels.
void AbstractPvPReadyViewController::TellAndCancel(const std::optional<std::string>& title, std::string_view message) {
  Alert::Create(title, message, [cancel = Cancelling()](auto&&...) { cancel(); });
}

}  // namespace game

/*
 * Connects the battle scene to an online session: the scene registers itself there and answers its
 * requests for the game, the board, the server and the HUD. A lost connection passes through one
 * optional message. Disconnect fills it, the coroutine begun by WatchConnection finds it and
 * changes the state, StartTurn holds a turn back while it is set, and StopWatching empties it. For
 * the player's own turn a protocol task runs beside the state and shares one command with it. The
 * last functions fill the title look and the versus screen from session, user and opponent.
 */
#include "game/screens/battle/online_scene.h"

#include "engine/run/loop_state.h"
#include "engine/run/time.h"
#include "game/battle/record/battle_records.h"
#include "game/battle/setup/battle_context.h"
#include "game/definitions/app/screens/home.h"
#include "game/definitions/cards/card.h"
#include "game/definitions/skills/skill_badges.h"
#include "game/screens/battle/online_views.h"
#include "game/services/app/device_setting.h"
#include "game/services/data/user_manager.h"
#include "game/services/online/own_move.h"
#include "game/services/online/royal_battle_state.h"
#include "game/services/online/selection_signals.h"
#include "game/services/server/app_api.h"
#include "game/stage/hud/battle_menu.h"
#include "game/stage/hud/enemy_hud.h"
#include "game/stage/hud/notices.h"
#include "game/stage/sequence/stage_scene.h"
#include "game/stage/sequence/stage_setup.h"
#include "game/stage/sequence/thinking_time.h"
#include "game/ui/frame/bridge/battle_errors.h"
#include "game/ui/frame/bridge/battle_transition.h"
#include "game/ui/frame/bridge/main_battle_bridge.h"
#include "game/ui/frame/bridge/online_bridge.h"

namespace game {

OnlineScene::OnlineScene(BattleMain& main) : main_(main) {
  // A result left waiting would make the end state take it over instead of ending the game that is
  // now to be played.
  if (session_.PlayServer) SettledPvPBattle::Waiting().reset();  // the player has not come to see that
  session_.SetScene(this);
  CurrentScene().IsPvPHost = session_.IsHost;
  // Captures nothing, so it does not depend on this scene; the session is looked up at each
  // choice.
  CurrentScene().Announce = [](const HandChoice& choice) {
    SelectionSignal{static_cast<CommandType>(choice.Command), choice.Id, choice.Value, static_cast<int>(choice.Time)}
        .Send(PvP::Instance());
  };
  ListenToConnection();
}

void OnlineScene::ListenToConnection() {
  // Against the computer nothing is subscribed here; OnPause takes a subscription of its own for
  // that case.
  if (!session_.PlayServer || session_.IsOpponentNPC()) return;
  PvPPlayConnection& play = *session_.PlayServer;
  // The assignment replaces the whole list, whereas StartReceiving appends to it and so has to
  // come later.
  subscriptions_ = {play.DisconnectPlayerHandler.Subscribe([this](const std::string& message) { Disconnect(message); }),
                    play.NoticesChanged.Subscribe([this] { ShowNotices(); })};
}

OnlineScene::~OnlineScene() {
  // First, while the session still stands, because it stops the status check there and drops the
  // watch that refers to this scene.
  StopWatching();
  ChatPresentation::Destroy();
  PvPVSPresentation::Destroy();
  PvPLoadingView::Destroy();
  session_.Destroy();
  // After Destroy, so that the session still has its scene while it is taken down.
  session_.SetScene(nullptr);
  RoyalBattleState::Destroy();
  network_->IsBackgroundApp = false;
  MainBattleBridge::PvPOpponent() = nullptr;
  SettledPvPBattle::Waiting().reset();
}

// --- the connection

void OnlineScene::WatchConnection() {
  // Keeper and watch are both replaced, so a further game in the same scene inherits neither from
  // the one before.
  resumeKeeper_ = {};
  watching_ = EndWhenDisconnected();
}

void OnlineScene::StartReceiving() {
  for (Subscription& receiver : StartSelectionReceivers(session_)) subscriptions_.push_back(std::move(receiver));
  session_.StartPvPStatusCheck([this](PvP::StatusFailure failure) {
    const std::string code = std::visit([](auto status) { return GetRegisterFailedReason(status); }, failure);
    // The failure is a variant: if it holds a PvPCheckStatus, the message speaks of the player's
    // lost connection, otherwise of a failed check. The code within it comes from
    // GetRegisterFailedReason both times.
    const bool isSettled = std::holds_alternative<PvPCheckStatus>(failure);
    Disconnect(ToMessage(
        isSettled ? BattleMessage::DetectedPlayerNetworkDisconnection : BattleMessage::PvPStatusCheckFailed, {code}));
  });
}

void OnlineScene::StopWatching() {
  // PvPEndState calls this as it is built. With the watch gone, a loss during the ending can no
  // longer change the state, and with the message gone a later watch does not end at once.
  watching_ = {};
  disconnection_.reset();
  subscriptions_.clear();
  session_.StopPvPStatusCheck();
  HideRemainTime();
  ShowThinking(false);
  CommunicationNoticeView::PlayerDisconnected() = CommunicationNoticeView::OpponentDisconnected() = false;
  ShowWaitingOpponent(false);
}

void OnlineScene::Disconnect(std::string message) {
  // The first message is kept until StopWatching; a second loss, or the same one heard twice,
  // changes nothing.
  if (!disconnection_) disconnection_ = message.empty() ? ToMessage(BattleMessage::NetworkDisconnection) : message;
}

// The notice comes from within the running state as often as not, which must not be ended from there. A device that has
// slept tells of no pause; but meanwhile the opponent has given it up.
Task<> OnlineScene::EndWhenDisconnected() {
  do {
    const double before = GameTime().RealtimeSinceStartup();
    co_await NextFrame();
    // Measured around a single frame: a gap longer than the grace period means that the
    // application stood still in between.
    const bool hasSlept = GameTime().RealtimeSinceStartup() - before > PvPPlayConnection::GRACE_SECONDS;
    if (hasSlept && session_.PlayServer && session_.OpponentState() == PvPOpponentState::ONLINE)
      session_.PlayServer->InvokeDisconnectPlayerCallBack();
  } while (!disconnection_);
  // Destination and error are set before the change of state, because the end state asks in its
  // constructor whether the battle is invalid.
  MainBattleBridge::SetBattleToMain(Content::BATTLE_TOP);
  BattleErrorRegistory::RegisterError(std::runtime_error(*disconnection_));
  main_.ChangeState(State::END);
}

void OnlineScene::OnPause(bool isPaused) {
  network_->IsBackgroundApp = isPaused;
  if (isPaused) return resumeKeeper_.Pause();
  // Without a connection, or between two games of a series, the absence is excused and Resume has
  // nothing to examine.
  if (!session_.PlayServer || session_.IsBetweenGames) return resumeKeeper_.Excuse();
  // The connection of a battle against the computer has nobody else listening.
  const Subscription notice =
      session_.PlayServer->DisconnectPlayerHandler.Subscribe([this](const std::string&) { Disconnect(); });
  // The subscription above is local: it hears what is reported before Resume returns, and ends
  // with this function.
  resumeKeeper_.Resume(session_.PlayServer.get());
}

void OnlineScene::ShowNotices() const {
  const PvPPlayConnection* play = session_.PlayServer.get();
  CommunicationNoticeView::PlayerDisconnected() = play && play->IsPlayerDisconnected();
  // An opponent whose state is no longer ONLINE is not shown as disconnected, whatever the
  // connection says.
  CommunicationNoticeView::OpponentDisconnected() =
      play && play->IsOpponentDisconnected() && session_.OpponentState() == PvPOpponentState::ONLINE;
}

Steps OnlineScene::StartTurn(bool isPlayers) {
  // ListenToConnection skips a battle against the computer, so the network is looked at here, when
  // the player's turn begins. The loop below then holds the turn until the watch has changed the
  // state.
  if (isPlayers && session_.IsOpponentNPC() && !session_.IsNetworkOnline()) Disconnect();
  while (disconnection_) co_yield NEXT_FRAME;
  if (!ChatPresentation::IsChatOpened()) ChatPresentation::SetStampEnable(DeviceSetting::StampEnabled());
}

// --- what the session asks for

BattleContext& OnlineScene::Context() {
  return BattleContext::Instance();
}

GameMaster& OnlineScene::Game() {
  if (!main_.GameMaster) throw std::logic_error("No battle has started.");
  return *main_.GameMaster;
}

// A start that has been cancelled is not repeated behind the player's back.
Task<JsonNode> OnlineScene::Ask(const APIRequest& request) {
  // Lies in the coroutine's frame: if the returned task is dropped, the destructor aborts a
  // request that has no answer yet.
  struct UnderWay {
    CompletionSource<JsonNode> answer;
    std::shared_ptr<AppAPI> api;
    ~UnderWay() {
      if (api && !answer.IsDone()) api->Abort();
    }
  } sent;
  Task<JsonNode> asking = sent.answer.GetTask();
  // The callback has its own copy of the completion source, so an answer does not reach into a
  // frame that may be gone.
  sent.api = request.Send([answer = sent.answer](const JsonNode& data) { answer.SetResult(data); },
                          APIRequest::FailureOf(asking.Operation()));
  co_return co_await asking;
}

Task<std::string> OnlineScene::LoadBoard(const std::string& boardId) {
  return MainBattleBridge::InitializePvPBoard(boardId);
}

Task<PlaceCommand> OnlineScene::AskAdvancedAI() {
  return AskMoveScoringService(Game(), false);
}

void OnlineScene::ConvertSkillBadges() {
  LoopState<SkillBadgeRegistry>().ConvertUqId(
      [this](const std::string& uqId) { return Context().MasterUqidRegistry.ToGenaratedUqid(uqId); });
}

void OnlineScene::SavePvPHistory() {
  // The snapshot names the turn of the side that has the initiative now.
  main_.RecordSnapshoot(Game().HasPlayerInitiative ? State::PLAYERS_TURN : State::OPPONENT_TURN,
                        RecoveryState::NORMAL_RECOVERING, false);
}

void OnlineScene::DeletePvPHistory() {
  main_.Snapshot().AbandonRecovery();
}

void OnlineScene::ShowWaitingOpponent(bool isShown) {
  CommunicationNoticeView::Communicating() = isShown;
}

void OnlineScene::ShowThinking(bool isShown) {
  if (EnemyUIView* hud = EnemyUIView::Instance()) isShown ? hud->ShowThinking() : hud->HideThinking();
}

void OnlineScene::ShowRemainTime(std::function<void()> expired) {
  RemainTimeView::Show(std::move(expired));
}

void OnlineScene::HideRemainTime() {
  RemainTimeView::Hide();
}

double OnlineScene::ThinkingTime() {
  return static_cast<double>(NPCThinkingTime::GetThinkingTime());
}

// --- the player's turn

OnlineTurn::OnlineTurn(std::function<void()> timeout)
    : protocol_(PvP::Instance().Game_TurnOwner(
          command_, [this] { canInteract_ = true; }, std::move(timeout))) {}

// The flag is set by a callback that the protocol got in the constructor and that holds this
// object's address, so a turn must stay where it is while the protocol runs.
Steps OnlineTurn::WaitStartPvPInteraction() const {
  return Communicate([this] { return canInteract_; });
}

Steps OnlineTurn::WaitAllowNextState() const {
  return Communicate([this] { return protocol_.IsDone(); });
}

Steps OnlineTurn::Communicate(std::function<bool()> isOver) const {
  // A protocol that ends early ends the wait too, and its failure is thrown into the waiting
  // state. Steps dropped half way leave the notice on until StopWatching turns it off.
  CommunicationNoticeView::Communicating() = true;
  while (!isOver() && !protocol_.IsDone()) co_yield NEXT_FRAME;
  CommunicationNoticeView::Communicating() = false;
  ThrowIfFailed();
}

void OnlineTurn::ThrowIfFailed() const {
  if (protocol_.IsDone()) protocol_.Operation()->ThrowIfFailed();
}

void OnlineTurn::Place(GameMaster& game, const BattleCard& card, Location cell) {
  // Writes into the command that was handed to the protocol at the start; this is how the
  // placement gets there.
  command_.Place(cell.Col, cell.Row, PieceIdOf(game, card), game.services().Records->GetTurnStartTime());
}

// --- the set-up

void DressForVersus(StageLook& look) {
  const PvP& session = PvP::Instance();
  const PvPOpponentPtr& opponent = MainBattleBridge::PvPOpponent();
  look.StageName = session.Opponent.Name;
  look.OpponentDeckKind = session.Opponent.DeckKind;
  look.IsOfficial = opponent && opponent->IsOfficial;
  // Official outranks ambassador: an opponent who is both is marked only as official here, while
  // RevealVersus passes both on.
  look.IsAmbassador = opponent && opponent->IsAmbassador && !opponent->IsOfficial;
}

Steps RevealVersus(GameMaster& game) {
  const PvP& session = PvP::Instance();
  const LoginUserModel& user = UserManager::Instance().User();
  const PvPOpponentPtr opponent = MainBattleBridge::PvPOpponent();
  PvPVSPresentation::Player player{game.PlayersDeck->Leader, session.Player.Name, user.IsOfficial, user.IsAmbassador};
  PvPVSPresentation::Player enemy{game.OpponentsDeck->Leader, session.Opponent.Name, opponent && opponent->IsOfficial,
                                  opponent && opponent->IsAmbassador};
  // Ratings exist only in a series whose situation is known; otherwise both players keep the
  // default.
  if (const RoyalBattleState* series = RoyalBattleState::Instance(); series && series->Series.Situation) {
    player.Rating = series->Series.Situation->BattlePrepare.PlayerInfo.RoyalEloRating;
    enemy.Rating = series->Series.Situation->BattlePrepare.OpponentInfo.RoyalEloRating;
  }
  if (BattleMenuView* menu = BattleMenuView::Instance()) {
    const std::string& stageName = BattleContext::Instance().BattleEnvironment.StageName;
    menu->SetVersus(BattleMenuView::PvPTypeToString(session.PvPType, session.IsSkarvel(), stageName), enemy.Name);
  }
  // Handed over, not called: RevealFaceToFace brings in the stage at its own moment, and the chat
  // begins with it.
  const std::function<void()> showWorld = [&game] {
    StageSetup::ShowWorld();
    ChatPresentation::Initialize(game);
  };
  co_yield RevealFaceToFace(player, enemy, showWorld);
}

}  // namespace game

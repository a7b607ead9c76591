// How an online battle begins and ends; and how one that was left unfinished is settled from the main scene.

#include "engine/run/loop_state.h"
#include "game/base/crash_report.h"
#include "game/base/device/native_indicator.h"
#include "game/base/view/device_type.h"
#include "game/base/view/swf_utils.h"
#include "game/battle/guide/tutorial_panels.h"
#include "game/battle/opponent/battle_simulator.h"
#include "game/battle/opponent/game_ai.h"
#include "game/battle/record/battle_challenges.h"
#include "game/battle/record/battle_kpi_dto.h"
#include "game/battle/record/battle_records.h"
#include "game/battle/setup/battle_context.h"
#include "game/battle/setup/battle_deck.h"
#include "game/battle/setup/battle_music.h"
#include "game/battle/setup/pvp_battle_start.h"
#include "game/battle/setup/skill_group_recovery.h"
#include "game/definitions/app/screens/home.h"
#include "game/definitions/battles/battle_campaign.h"
#include "game/screens/battle/online_end_state.h"
#include "game/screens/battle/online_scene.h"
#include "game/screens/battle/online_views.h"
#include "game/screens/battle/opening.h"
#include "game/screens/battle/versus_values.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/static_data.h"
#include "game/services/data/tutorial_flags.h"
#include "game/services/data/user_manager.h"
#include "game/services/online/pvp_handshake.h"
#include "game/services/online/pvp_ready_log.h"
#include "game/services/online/royal_battle_state.h"
#include "game/stage/hud/battle_menu.h"
#include "game/stage/pools/battle_audio.h"
#include "game/stage/results/versus_panels.h"
#include "game/stage/results/versus_view.h"
#include "game/stage/sequence/bundle_groups.h"
#include "game/stage/sequence/overlay_stage.h"
#include "game/stage/sequence/routines.h"
#include "game/ui/frame/bridge/battle_calls.h"
#include "game/ui/frame/bridge/battle_errors.h"
#include "game/ui/frame/bridge/battle_rewards.h"
#include "game/ui/frame/bridge/battle_services.h"
#include "game/ui/frame/bridge/battle_transition.h"
#include "game/ui/frame/bridge/main_battle_bridge.h"
#include "game/ui/frame/bridge/online_bridge.h"
#include "game/ui/frame/notices.h"
#include "game/ui/frame/screen_table.h"
#include "game/ui/widgets/overlays/tutorial_overlays.h"

namespace game {
namespace {

// --- the start

class PvPState final : public BattleState {
 public:
  using BattleState::BattleState;
  // Also covers a state that is ended in the middle of the handshake, when the Disappear in Start
  // is not reached.
  ~PvPState() override { NativeIndicatorUtils::Disappear(); }

  Steps Start() override {
    EngineUtils::ScreenSleepTimeOut(-1);
    // Before the handshake, so that a connection lost during it, or already before, ends this
    // state as well.
    main_.Online()->WatchConnection();
    PvPHandshake handshake(PvP::Instance(), Terms());
    NativeIndicatorUtils::Appear();
    co_yield handshake.LoadBoard();
    // A board that could not be loaded starts no game; the steps below still run, to take the
    // indicator away and cancel.
    if (!handshake.Failure()) {
      main_.GameStart();
      PlayBattleBGM();
      co_yield handshake.Run();
    }
    NativeIndicatorUtils::Disappear();
    co_yield handshake.Unless(ShowPvPStartView());
    // Asked a second time, since the failure may have come in Run or later, when the game has
    // already started.
    if (handshake.Failure()) co_return CancelBattle(*handshake.Failure());

    const ClassMatchId playersClass = PvP::Instance().Player.ClassMatchId;
    handshake.StartRecording(BattleBGM::GetForPvP(PvP::Instance().PvPTypeDetail, playersClass));
    if (!handshake.IsContinued()) main_.Online()->StartReceiving();
    ChangeState(State::SETUP);
  }

 private:
  static PvPHandshake::Terms Terms() {
    return {ToMessage(BattleMessage::PvPDataSyncFailure, {"5023"}), ToMessage(BattleMessage::OpponentLeave),
            StaticData::Instance().ExtraHP, StaticData::Instance().Asset.AssetLastModified, [](int deckNo) {
              PvPReadyLog::Instance().CheckPvPBattleStartOpponentDeckNo(PvP::Instance().PvPTypeDetail, deckNo);
            }};
  }

  static Steps ShowPvPStartView() {
    // Bundles and opening are made ready before the lock is released and anything is shown.
    co_yield BattleWarmup::InitializeSwfBundles_PvPCommon();
    co_yield OpeningFacade::Initialize();
    ApplicationLock::Unlock();
    Overlay2DCamera::ActivateSafeArea(true);
    PvPLoadingView::SetStyle();
    PvPLoadingView::SetNavLabel("対戦準備");
    // The opening and the loading view run side by side under one routine, which is then waited
    // for.
    const Routine2Ptr all = Routine2::Parallel(Hosted(OpeningFacade::PlayOpening()), Hosted(PvPLoadingView::Show()));
    co_yield all;
  }

  // The server decides what becomes of a series whose game has not begun, and that at once: he reads why afterwards.
  void CloseSeries(const PvPStartFailure& failure) {
    // CancelBattle comes here only while IsAvairable holds, hence no check for null.
    RoyalBattleState& state = *RoyalBattleState::Instance();
    if (!failure.Message.empty())
      state.Series.RegisterError(std::make_shared<RoyalBattleNoGameException>(failure.Message));
    const bool isOpponentGone = failure.What == PvPStartFailure::DISCONNECTED;
    // Only DISCONNECTED gives the player a bye; a refusal or an error makes the game a no-game.
    state.EndBattle(isOpponentGone ? BattleResult::BYE_PLAYER : BattleResult::NOGAME);
    ChangeState(State::END);
  }

  void CancelBattle(const PvPStartFailure& failure) {
    // A refusal's status is registered before the series branches off, so it is kept for both
    // kinds of battle. What follows the branch, destination and general error, is only for a
    // battle outside a series.
    if (failure.What == PvPStartFailure::REFUSED)
      BattleErrorRegistory::RegisterAPIErrorStatus(failure.Status, failure.Link);
    if (RoyalBattleState::IsAvairable()) return CloseSeries(failure);
    if (failure.What != PvPStartFailure::ERROR) MainBattleBridge::SetBattleToMain(Content::BATTLE_TOP);
    BattleErrorRegistory::RegisterError(
        std::runtime_error(failure.Message.empty() ? ToMessage(BattleMessage::NetworkDisconnection) : failure.Message));
    ChangeState(State::END);
  }
};

// --- the registration

// `game` may be null: then nothing is known of the battle but its result.
Task<MainBattleBridge::PvPRegistration> RegisterPvPResult(Endpoints::PvPResult result, const GameMaster* game) {
  // The caller fills in the number and the result of the battle; what the session knows is added
  // here to the copy.
  const PvP& session = PvP::Instance();
  result.IsHost = session.IsHost;
  result.OpponentDisconnect = session.EnemyConnectionResult();
  if (!game) return MainBattleBridge::CallPvPRegistAPI(result, {BattleKPIDTO(), ExtraHP()});
  MainBattleBridge::SetRemainingHP(result, game->PlayersDeck.get(), game->OpponentsDeck.get());
  // Challenges are judged from the records of a game that was really played. OnlineSettlement sets
  // UseAuto, so a battle settled from the main scene clears none.
  if (const auto& record = game->services().Records; record && !result.UseAuto)
    result.ClearedChallengeIds = JudgeChallenges(session.ChallengeList, *record, game->HasPlayerInitiative);
  AllBattleKPIs ofThisGame;
  return MainBattleBridge::CallPvPRegistAPI(
      result, {BattleKPIDTO(*game, ofThisGame), game->GetDeckByRegion(Region::WHITE).ExtraHp.value_or(ExtraHP()),
               BattleCampaign::RegisterParameters()});
}

Task<> TellRegisterFailed(APIStatus status) {
  // The lock is released before the message appears. The returned task ends with the message, so a
  // caller can wait for the reader, as Regist does, or let it go, as Run does.
  ApplicationLock::Unlock();
  return Tell(std::nullopt, ToMessage(BattleMessage::RegisterFailed, {GetRegisterFailedReason(status)}));
}

// --- a battle that was left unfinished

class OnlineSettlement {
 public:
  using Outcome = SettleOnlineGameFlow::Outcome;
  using Step = SettleOnlineGameFlow::Step;

  // The flow is taken by value and lies in this coroutine's frame, because the settlement keeps a
  // reference to it. The handler in RegisterOnlineSettlement returns without waiting, so a
  // reference to its argument would dangle.
  static Task<> Run(SettleOnlineGameFlow flow) {
    OnlineSettlement settlement(flow);
    Task<Outcome> settling = settlement.Settle();
    Outcome outcome{TransitionStatus::NORMAL};
    try {
      outcome = co_await settling;
    } catch (const std::exception& error) {
      CrashReportHelper::LogException(error);
      // A handler cannot co_await, so the message is let go and the flow goes on with the NORMAL
      // set above, without waiting for the reader.
      Forget(TellRegisterFailed(APIStatus::SUCCESS));
    }
    // TO_PVP alone keeps context, session and series, since the battle scene goes on with them.
    // Any other outcome leaves nothing behind for the next battle.
    if (outcome.status != TransitionStatus::TO_PVP) {
      BattleContext::Instance().Destroy();
      PvP::Instance().Destroy();
      RoyalBattleState::Destroy();
    }
    // Last, so that whoever is called finds the state already taken down or ready for the battle
    // scene.
    flow.done(std::move(outcome));
  }

 private:
  // Result and answer are copied because the steps replace them; the flow itself stays as it was
  // given.
  explicit OnlineSettlement(const SettleOnlineGameFlow& flow)
      : flow_(flow), result_(flow.result), answer_(flow.answer) {}

  // PLAY_OUT simulates, registers and leaves for the battle scene; SHOW goes there at once with
  // the result and answer from the flow; any other step registers first. For example, a PLAY_OUT
  // without a snapshot keeps the flow's result, and if that is UNKNOWN it stops before anything is
  // registered.
  Task<Outcome> Settle() {
    RecoveryPvP();
    if (flow_.step == Step::PLAY_OUT) {
      co_await Simulate();
      if (result_ == BattleResult::UNKNOWN) co_return Outcome{TransitionStatus::UNKNOWN};
    }
    if (flow_.step != Step::SHOW) {
      const bool isRegistered = co_await Regist();
      if (!isRegistered) co_return Outcome{TransitionStatus::NORMAL};
      // A penalty is not shown in the battle scene; the answer goes back to the caller instead.
      if (answer_ && answer_->Penalty) co_return Outcome{TransitionStatus::UNKNOWN, answer_};
    }
    co_await LeaveForBattleScene();
    co_return Outcome{TransitionStatus::TO_PVP, answer_};
  }

  // The snapshot of another battle says nothing of this one.
  void RecoveryPvP() {
    const std::optional<std::string> text = snapshots_.Files.Load(GameMode::PVP);
    if (text)
      snapshot_ = BattleSnapShoot::DeserializeSnapshoot(*text, snapshots_.Surroundings, BattleMain::NewServices());
    // Compared by battle number; a snapshot without a game is dropped in the same way, together
    // with its file.
    if (snapshot_ && (!snapshot_->GameMaster || snapshot_->GameMaster->Battle->BattleNO != flow_.game.BattleNo)) {
      snapshots_.Files.Delete(GameMode::PVP);
      snapshot_ = nullptr;
    }
    // Emptied even without a snapshot, so that nothing of an earlier battle remains under the
    // restored values.
    BattleContext::Instance().Destroy();
    if (snapshot_) snapshot_->Restore(BattleContext::Instance());

    PvP& session = PvP::Instance();
    // The session always starts from a record, if need be an empty one. The flow's type then
    // replaces the recorded one, but only if it is a value that PvPReadyType names.
    session.Initialize(snapshot_ ? snapshot_->PvP.value_or(PvPRecord()) : PvPRecord());
    if (EnumNamed<PvPReadyType>(flow_.game.PvPType)) session.SetPvPType(flow_.game.PvPType);
    // Either source is enough: the flow can mark the opponent as the computer but not take the
    // mark away.
    session.Opponent.IsNPC |= flow_.game.IsOpponentNPC;
  }

  Task<> Simulate() {
    if (!snapshot_) co_return;
    GameMaster& game = *snapshot_->GameMaster;
    SkillGroupIdRegistry::Recovery(game, BattleContext::Instance().DeckRegistry.EnemysDecks);
    // The restored game may carry a result, which must not stand in for the one about to be played
    // out.
    game.Battle->ResetResult();
    // Declared before the simulator, whose callback holds it by reference, and so destroyed after
    // it.
    const GameAI computer(GameMode::PVP, false, nullptr);
    BattleSimulator simulator(game, true, [&computer](const GameMaster& battle) { return computer.PutPiece(battle); });
    // Simulate is called once, in the loop's initialiser; after that only the status is asked,
    // once in each frame, until it is no longer WORKING.
    for (simulator.Simulate(); simulator.Status() == SimulatorState::WORKING;) {
      co_await NextFrame();
    }
    // If the simulation stops in any other way, the result from the flow stays.
    if (simulator.Status() == SimulatorState::FINISH) result_ = simulator.Result();
  }

  // False: it was refused, and the player has read why.
  Task<bool> Regist() {
    Endpoints::PvPResult result;
    result.BattleNo = flow_.game.BattleNo;
    result.Result = result_;
    result.UseAuto = true;
    result.IsNPCPenalty = flow_.game.IsPenalty && PvP::Instance().IsOpponentNPC();
    // Carried out of the handler, in which the message could not be awaited.
    APIStatus refusal;
    try {
      // Without a snapshot the null game makes the registration send the bare result.
      auto asking = RegisterPvPResult(result, snapshot_ ? snapshot_->GameMaster.get() : nullptr);
      const MainBattleBridge::PvPRegistration registration = co_await asking;
      // The server's result replaces the one that was sent, and is the one shown later.
      result_ = registration.Result;
      answer_ = registration.Answer;
      co_return true;
    } catch (const APIErrorException& exception) {
      refusal = exception.APIError.Status;
    }
    result_ = BattleResult::NOGAME;
    // A battle already closed as a no-game counts as settled. Say a win was sent: the refusal
    // turns it into NOGAME, true is returned, and the player goes on to the battle scene to see
    // that, with no message here.
    if (refusal == APIStatus::ERRORS_PVPBATTLE_ALREADYNOGAME) co_return true;
    co_await TellRegisterFailed(refusal);
    co_return false;
  }

  Task<> LeaveForBattleScene() const {
    PvPOpponentPtr opponent;
    // An id of 0 stands for no opponent to look up; the environment then gets no extra player.
    if (flow_.game.OpponentId != 0) {
      opponent = co_await MainBattleBridge::GetOpponentInfo(flow_.game.OpponentId, flow_.game.IsOpponentNPC);
    }
    BattleEnvironment& environment = BattleContext::Instance().BattleEnvironment;
    std::optional<ExtraPlayer> extraPlayer;
    if (opponent) extraPlayer = MainBattleBridge::CreateHelperAsOpponent(opponent.get());
    if (opponent)
      extraPlayer->IsFriend = opponent->IsFriend || (answer_ ? answer_->IsFriend : !RoyalBattleState::IsAvairable());
    const BattleCategory ofType = PvPReadyDefinitionExtentions::ToBattleCategory(PvP::Instance().PvPTypeDetail);
    // A category restored from the snapshot is kept; only UNKNOWN is replaced by the one that
    // follows from the session's type.
    environment.Initialize(UserManager::Instance().User().UserId, extraPlayer,
                           environment.Category == BattleCategory::UNKNOWN ? ofType : environment.Category);
    if (answer_) MainBattleBridge::ConvertAndRegisterRewardModel(*answer_);
    // Filled at the very end, when the environment and rewards are ready: PvPEndState takes over
    // as soon as it finds something here.
    SettledPvPBattle::Waiting() = {flow_.game.BattleNo, result_,
                                   answer_ ? std::make_shared<ImmutableBattleResultModel>(*answer_) : nullptr};
  }

  const SettleOnlineGameFlow& flow_;
  BattleResult result_;
  std::optional<ImmutableBattleResultModel> answer_;
  // Declared before the snapshot, which was deserialised with its surroundings, and therefore
  // destroyed after it.
  QuestSnapshots snapshots_;
  std::unique_ptr<BattleSnapShoot> snapshot_;
};

}  // namespace

// --- the end

PvPEndState::PvPEndState(BattleMain& main) : BattleEndState(main) {
  main_.Online()->StopWatching();
  PvPLoadingView::Destroy();
  if (BattleMenuView::IsShow()) BattleMenuView::Instance()->Close(false);
  if (!BattleErrorRegistory::IsInvalidBattle()) return;
  ChatPresentation::HideStampView();
  SwfUtils::StartInteraction();
  PvP::Instance().Destroy();  // the opponent need not wait until the error has been read
}

Steps PvPEndState::EndingTask() {
  const std::optional<SettledPvPBattle> settled = SettledPvPBattle::Waiting();
  // A settled battle has no board to end on and no room to leave, so it only takes over the
  // result; a played one goes through the whole ending.
  const Steps ending = settled ? TakeOver(*settled) : EndOnBoard();
  co_yield ending;
  if (!settled) {
    co_yield PvP::Instance().Leave();
    PvP::Instance().StopHeartBeat();
  }
  // Nothing to show after a penalty or a refused registration. The stored history is then not
  // deleted either.
  if (!hasResult_) co_return;

  // Result is asked anew, since the registration may have replaced what the board said.
  if (Result() == BattleResult::NOGAME) NoGameDisplayRecord::SaveLastNoGameNo(main_.Battle->BattleNO);
  main_.Online()->DeletePvPHistory();
  co_yield ShowResult(Result());
  co_yield ShowCampaignAlerts(true);
  co_yield WaitTapClearView(Pressed::Back);
  co_yield ShowCampaignAlerts(false);
  co_yield ShowUnlockContentsPanel();
  // For a settled no-game no request is made; a no-game that ended on the board still gets one.
  if (!settled || Result() != BattleResult::NOGAME) co_yield ApplyHelperAsFriend();
}

Steps PvPEndState::TakeOver(SettledPvPBattle settled) {
  // This scene has played nothing, so number and result are put into its empty battle for the
  // steps that follow to read.
  main_.Battle->BattleNO = settled.BattleNo;
  main_.Battle->SetResult(settled.Result);
  answer_ = settled.Answer;
  hasResult_ = true;
  co_yield BattleAudioBank::LoadBasicBank();
}

Steps PvPEndState::EndOnBoard() {
  // The result has to stand before anything else: the hook, the advice and the registration all
  // read it.
  Settle();
  OnGameDecided();
  co_yield AdviseLoser();
  // Started before the ending and awaited after it, so the stamps go away while the ending runs,
  // and SendRecord finds them finished.
  const Task<> chatting = Routine2::Then(3, Routine2::Func(ChatPresentation::HideStampView));
  co_yield ShowEnding();
  co_yield chatting.Operation();
  SendRecord();
  ApplicationLock::ShowIndicator();
  co_yield CallRegist();
}

// Only when the stamps are over, which are written into it, too. Those of the royal battle are not kept. The
// registration hears of an expiry as well.
void PvPEndState::SendRecord() const {
  // Taken before Destroy, which removes the chat; that happens for a royal battle too, although
  // its record is not sent.
  const JsonNode stampLog = ChatPresentation::StampLog();
  ChatPresentation::Destroy();
  if (RoyalBattleState::IsAvairable() && !PvP::Instance().IsSkarvel()) return;
  const std::shared_ptr<BattleRecords>& record = Game().services().Records;
  record->SetGameResult(Game());
  MainBattleBridge::SendBattleRecords(record, Game().HasPlayerInitiative, nullptr, stampLog);
}

// Only in the lower classes. The registration tells the server which advice it was.
Steps PvPEndState::AdviseLoser() {
  const TutorialFlag& firstLoss = TutorialFlagList::SEASONMATCH_LOSE;
  if (Result() != BattleResult::LOSE || PvP::Instance().PvPTypeDetail != PvPReadyType::CM) co_return;
  const ClassMatchId classId = UserManager::Instance().User().ClassMatch.CurrentClass.Id;
  std::optional<SeasonMatchTutorialVO> advice;
  // With the first-loss panel already completed, the advice is chosen by class and deck. Otherwise
  // a lower class sees that panel, and a higher one sees nothing. Example: the first loss in a
  // lower class shows the panel, the second the advice for his cards.
  if (firstLoss.IsCompleted())
    advice = GetSeasonMatchTutorial(classId, Game().PlayersDeck->Cards);
  else if (IsLowerClass(classId))
    advice = SeasonMatchTutorialVO{firstLoss.TutorialId, firstLoss.PanelTitle};
  if (advice) {
    const UIAnchor middle = UIAnchor::CenterMiddle({});
    co_yield HintPanel::ShowAndClose(middle, advice->PanelTitle, advice->TutorialId);
    // Kept for CallRegist; without advice the node stays missing.
    adviceIds_ = advice->DisplayedId();
  }
  if (firstLoss.IsRequired()) MainBattleBridge::SetFlagOfSeasonMatchTutorial();
}

Steps PvPEndState::CallRegist() {
  Endpoints::PvPResult result;
  result.BattleNo = main_.Battle->BattleNO;
  result.Result = Result();
  result.ReversalCount = Game().ReversalCountModel.Count;
  result.TutorialPanelIds = adviceIds_;
  const auto asking = RegisterPvPResult(result, &Game());
  co_yield WaitForServer(asking.Operation());
  // Stays empty when there is nothing to read, which ends the steps below early; whether a result
  // follows is told by hasResult_ alone.
  Task<> reading;
  try {
    reading = TakeRegistration(ResultOf(asking));
  } catch (const APIErrorException& refusal) {
    // This one refusal still gives a result: the battle is shown as a no-game, without an answer
    // and without a message. Other refusals leave only the message.
    hasResult_ = refusal.APIError.Status == APIStatus::ERRORS_PVPBATTLE_ALREADYNOGAME;
    if (hasResult_) co_return main_.Battle->SetResult(BattleResult::NOGAME);
    reading = TellRegisterFailed(refusal.APIError.Status);
  } catch (const std::exception& error) {
    // Reached when taking in the registration throws, for example while the rewards are converted;
    // hasResult_ is still false then.
    CrashReportHelper::LogException(PvPRegisterException("registには成功したが、コールバックでエラーが起きた", error));
    reading = TellRegisterFailed(APIStatus::EXCEPTION);
  }
  if (!reading) co_return;
  if (const auto play = PvP::Instance().PlayServer) play->LeaveThenDestroy();  // nobody waits for us meanwhile
  co_yield reading.Operation();
}

// Gives what the player has to read instead of his result, if anything.
Task<> PvPEndState::TakeRegistration(const MainBattleBridge::PvPRegistration& registration) {
  // Neither result nor answer is taken over, so the ending stops once the message has been read.
  if (registration.Answer.Penalty) {
    ApplicationLock::Unlock();
    return Tell(std::nullopt, ToMessage(BattleMessage::NetworkDisconnection));
  }
  main_.Battle->SetResult(registration.Result);
  answer_ = std::make_shared<ImmutableBattleResultModel>(registration.Answer);
  MainBattleBridge::ConvertAndRegisterRewardModel(*answer_);
  // Can only add the friendship: an answer without it does not undo what the environment already
  // says.
  if (auto& opponent = Environment().ExtraPlayer; opponent && answer_->IsFriend) opponent->IsFriend = true;
  // Set last, so that an exception in the lines above leaves no half-taken result to be shown.
  hasResult_ = true;
  return {};
}

Steps PvPEndState::ShowResult(BattleResult result) const {
  Overlay2DCamera::ActivateSafeArea(true);
  // Refers to the raw answer, which is null for a no-game; answer_ keeps it alive meanwhile.
  const VersusEnding ending{PvP::Instance(), BattleNo(), result, answer_.get(), MainBattleBridge::PvPOpponent()};
  co_yield BattleWarmup::InitializeBundles_PvPEnd(ending.Kind(), result, InitializeResultPanel);
  co_yield InitializeVersusPanels();
  VersusResult values = ending.Values();
  ResultActions actions = ending.Actions();
  // Before either view is built, so that a derived end state can still add to values and actions.
  Complete(values, actions);
  // A campaign may supply a screen of its own and only reads the values. They are moved into the
  // usual view only if it gives none.
  std::shared_ptr<ResultScreen> view = BattleCampaign::Ask(&CampaignModule::BuildCampaignResultView, values);
  if (!view) view = ResultView::Create(std::move(values), BattleContext::Instance().RewardRegistry, std::move(actions));
  co_yield ShowClearView(view);
  RemoveBattleView();
}

Steps PvPEndState::ApplyHelperAsFriend() const {
  const std::optional<ExtraPlayer>& opponent = Environment().ExtraPlayer;
  // No request without an opponent, nor to one who is a friend already, be it from before or by
  // the registration.
  if (!opponent || opponent->IsFriend) co_return;
  const Task<bool> asking = MainBattleBridge::ApplyFriend(BattleNo(), true, PvP::Instance().IsOpponentNPC());
  co_yield asking.Operation();
}

// --- for the scene

std::optional<SettledPvPBattle>& SettledPvPBattle::Waiting() {
  // One slot shared by both scenes: LeaveForBattleScene fills it, PvPEndState reads it, and
  // OnlineScene empties it when a live battle begins and when the scene ends.
  return LoopState<std::optional<SettledPvPBattle>>();
}

void RegisterOnlineSettlement() {
  // Nobody waits for the run; its end is reported through the flow's done.
  Flows::Register<SettleOnlineGameFlow>([](const auto& flow) { Forget(OnlineSettlement::Run(flow)); });
}

std::unique_ptr<BattleState> MakePvPState(BattleMain& main) {
  return std::make_unique<PvPState>(main);
}

std::unique_ptr<BattleState> MakePvPEndState(BattleMain& main) {
  // Decided when the ending begins, so the series must still exist at that point.
  if (RoyalBattleState::IsAvairable()) return MakeRoyalBattleEndState(main);
  return std::make_unique<PvPEndState>(main);
}

}  // namespace game

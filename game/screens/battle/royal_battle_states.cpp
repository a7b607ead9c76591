// The games of a series of the royal battle: the half time before each, and the way from its end to the next.

#include "game/base/view/device_type.h"
#include "game/battle/setup/battle_context.h"
#include "game/screens/battle/half_time.h"
#include "game/screens/battle/online_end_state.h"
#include "game/services/online/battle_guards.h"
#include "game/services/online/royal_battle_state.h"
#include "game/stage/pools/battle_audio.h"
#include "game/stage/results/versus_result.h"
#include "game/stage/sequence/piece_motions.h"
#include "game/stage/sequence/warmup.h"
#include "game/ui/frame/bridge/battle_rewards.h"
#include "game/ui/frame/notices.h"

namespace game {
namespace {

// In the championship's last round, points come for the series and not for its games.
BattlePoints PointsOf(const ImmutableSkarvelRound3GameResultModel& round) {
  using enum BattlePoints::Kind;
  // An absent bonus counts as 0, so a win bonus of 30 without a lose bonus gives 30 under BATTLE.
  // The streak's bonus stays a detail of its own, and the count shown beside it is the one after
  // this round.
  const int points = round.BattleWinBonus().value_or(0) + round.BattleLoseBonus().value_or(0);
  return {.details = {{BATTLE, points}, {CONTINUOUS_WIN, round.ContinuousWinCountBonus().value_or(0)}},
          .continuousWinCount = round.GameContinuousWinCount.After,
          .unit = "cp"};
}

// Runs the half time on the online scene and then asks the series whether there is still a game to
// play; if not, the end state takes over without a battle.
class RoyalBattleIntegrationState final : public BattleState {
 public:
  using BattleState::BattleState;

  Steps Start() override {
    EngineUtils::ScreenSleepTimeOut(-1);
    PlayBattleBGM();
    RoyalBattleState& state = *RoyalBattleState::Instance();
    state.PrepareBattle();
    main_.Online()->StopWatching();  // a line that breaks now is mended, or costs the series
    HalfTimeScene scene(*main_.Online());
    RoyalBattleHalfTime halfTime(state, PvP::Instance(), scene);
    // The scene, the half time and the task are locals of this routine, so they live until the
    // wait is over. If the task has failed, ResultOf raises its error here, and neither the
    // listening nor the change of state below takes place.
    const Task<> running = halfTime.Run();
    co_yield running.Operation();
    ResultOf(running);
    main_.Online()->ListenToConnection();
    ChangeState(state.IsBattling() ? State::START_PvP : State::END);
  }
};

// Takes one game from its end to the result, and from there to the next game or out of the series.
// EndingTask picks one of three endings by what is already settled; they report through hasResult_
// and series_, from which the result view is then filled.
class RoyalBattleEndState final : public PvPEndState {
 public:
  using PvPEndState::PvPEndState;

 private:
  static constexpr float SECONDS_BETWEEN_GAMES = 1.5f;

  Steps EndingTask() override {
    const std::optional<SettledPvPBattle> settled = SettledPvPBattle::Waiting();
    // A finished series goes first, even if a settled battle is waiting; a game on the board is
    // ended only when neither holds. The settled battle is passed by value, so its routine has a
    // copy of its own.
    const Steps ending = state_.IsFinishBattle() ? RoyalBattleEndFromOutBattleTask()
                         : settled               ? EndRestoredGame(*settled)
                                                 : RoyalBattleEndTask();
    co_yield ending;
    // Without a result no next state is named here, and neither the result view nor
    // RoyalBattleNext is reached.
    if (!hasResult_) co_return;

    // Kept in a local, so that the heartbeat, the wait and the offer to the helper act on one
    // answer. With a game to come the heartbeat goes on.
    const bool hasNextRound = series_.HasNextRound();
    if (!hasNextRound) PvP::Instance().StopHeartBeat();
    if (const ImmutableExpModel* exp = series_.ExpModel()) MainBattleBridge::SetRankUpInfo(*exp);
    main_.Online()->DeletePvPHistory();
    if (series_.IsClosed()) main_.Battle->SetResult(series_.FinalResult());
    co_yield ShowResult(series_.ShownResult());
    // Between games the result goes on by itself after 1.5 seconds; after the last one it waits
    // for the player.
    const Steps reading = hasNextRound ? Steps(Routine2::Wait(SECONDS_BETWEEN_GAMES)) : WaitTapClearView(Pressed::Back);
    co_yield reading;
    if (!hasNextRound && series_.GameResult() != BattleResult::NOGAME) co_yield ApplyHelperAsFriend();
    RoyalBattleNext();
  }

  // --- the three ways to a game's end. Each leaves hasResult_ false when the series is to be left without a result.

  Steps RoyalBattleEndTask() {
    co_yield EndOnBoard();
    if (!hasResult_) co_return;
    // Taken before the server is asked: a LOSE here in a series that comes back as won is the case
    // AutoWinAlert explains.
    const BattleResult onBoard = Result();
    co_yield Call(AskProgress());
    co_yield StopTaskIfRoyalBattleError();
    if (hasResult_ && onBoard == BattleResult::LOSE) co_yield AutoWinAlert();
  }

  void OnGameDecided() override {
    series_.LastBattleNo = main_.Battle->BattleNO;
    // When the connection result equals true, BYE_PLAYER is reported whatever the board says;
    // otherwise the board's own result counts.
    state_.EndBattle(PvP::Instance().EnemyConnectionResult() == true ? BattleResult::BYE_PLAYER : Result());
  }

  Steps EndRestoredGame(SettledPvPBattle settled) {
    co_yield TakeOver(settled);
    series_.LastBattleNo = settled.BattleNo;
    const bool isNoGame = Result() == BattleResult::NOGAME;
    // NOGAME stays as it is, and any other result, a LOSE as much as a WIN, is reported as
    // BYE_OPPONENT.
    state_.EndBattle(isNoGame ? BattleResult::NOGAME : BattleResult::BYE_OPPONENT);
    co_yield Call(AskProgress());
    co_yield StopTaskIfRoyalBattleError();
    // The server goes on naming a no-game as open.
    if (hasResult_ && (isNoGame || series_.GameResult() == BattleResult::NOGAME))
      NoGameDisplayRecord::SaveLastNoGameNo(settled.BattleNo.empty() ? series_.GameNo : settled.BattleNo);
    if (!series_.Situation || !series_.Situation->SkarvelRoun3Result) co_return;
    // A result of this round marks the series as L3. PvP takes the type by its name and the
    // environment as a battle category, so both have to be set together.
    PvP::Instance().SetPvPType(EnumName(PvPReadyType::L3));
    Environment().Category = PvPReadyDefinitionExtentions::ToBattleCategory(PvPReadyType::L3);
  }

  Steps RoyalBattleEndFromOutBattleTask() {
    if (series_.HasFailed()) co_return;
    co_yield BattleAudioBank::LoadBasicBank();
    co_yield Call(RoyalBattleAPIHelper::CloseSeries(scene_, series_, PvP::Instance().PlayServer));
    co_yield PvP::Instance().Leave();
    co_yield StopTaskIfRoyalBattleError();
  }

  Task<> AskProgress() { return RoyalBattleAPIHelper::CallGameAPI(scene_, series_, PvP::Instance().PlayServer); }

  // Takes the task by value, so that the routine owns it while it waits, and raises the task's
  // error afterwards.
  static Steps Call(Task<> request) {
    co_yield request.Operation();
    ResultOf(request);
  }

  Steps StopTaskIfRoyalBattleError() {
    // A failure withholds the result; an error without failure is told to the player, and the
    // result is still shown.
    hasResult_ = !series_.HasFailed();
    if (hasResult_ && series_.HasError()) co_yield Call(Tell(std::nullopt, series_.Error()->what()));
  }

  // After a game that the player has lost on the board.
  Steps AutoWinAlert() const {
    const RoyalBattleGameMode mode = series_.GameMode();
    if (!series_.IsClosed() || mode == RoyalBattleGameMode::BO1 || series_.GameResult() != BattleResult::WIN) co_return;
    const std::string message =
        "対戦相手の通信が切れたため、この" + std::string(EnumName(mode)) + "はあなたの勝利です。";
    co_yield Call(Tell(std::nullopt, message));
  }

  // --- the result, and what follows it

  std::string BattleNo() const override { return series_.LastBattleNo; }

  void Complete(VersusResult& values, ResultActions& actions) const override {
    values.series = {.result = series_.ShownResult(),
                     .finalResult = series_.FinalResult(),
                     .last = series_.LastResult(),
                     .gameProgress = series_.GameProgress(),
                     .hasNextRound = series_.HasNextRound(),
                     .isBestOfThree = series_.GameMode() == RoyalBattleGameMode::BO3};
    // While the series is open its progress is enough. Ratings and points belong to a closed one,
    // which is taken to have its Situation.
    if (!series_.IsClosed()) return;
    if (const auto& royal = series_.Situation->RoyalBattleResult) {
      values.series->ratingBefore = royal->RoyalEloRating.Before;
      values.series->ratingAfter = royal->RoyalEloRating.After;
    }
    if (const auto& round = series_.Situation->SkarvelRoun3Result) values.points = PointsOf(*round);
    // Whoever stayed away has read of it; and a first game that is drawn explains itself.
    const std::vector<BattleResult> games = series_.GameProgress();
    // With a WIN in the first game and a shown NOGAME the explanation is offered; with NOGAME in
    // the first game, or no games at all, it is not.
    const bool hasBegun = !games.empty() && HasValue(games.front()) && games.front() != BattleResult::NOGAME;
    if (series_.ShownResult() == BattleResult::NOGAME && hasBegun && !series_.HasError())
      actions.explainSeries = std::bind_front(ExplainSeries, series_.FinalResult());
  }

  static Steps ExplainSeries(BattleResult result) {
    const char* message = "このバトルの前も引き分けのため、このBO3は無効試合となりました。";
    if (result == BattleResult::WIN) message = "１試合目に勝利しているため、このBO3はあなたの勝利となりました。";
    if (result == BattleResult::LOSE) message = "１試合目に敗北しているため、このBO3はあなたの敗北となりました。";
    co_yield Call(Tell(std::nullopt, message));
  }

  // The next game takes fresh copies of its decks, and with them full HP.
  void RoyalBattleNext() {
    BattleWarmup::DestroyContainer();
    BattleWarmup::UnloadCharaAssets();
    // The state has to move on before it is asked for the end. At the end no state is named, so
    // Next() stays UNKNOWN and the scene is left; otherwise START_UP leads back to the half time
    // as long as the royal battle is available.
    state_.PrepareBattle();
    if (state_.IsEndRoyalBattle()) return PvP::Instance().Destroy();

    main_.Battle = std::make_shared<Battle>();
    UIPresentation::Reset();
    ChangeState(State::START_UP);
  }

  HalfTimeScene scene_{*main_.Online()};
  RoyalBattleState& state_ = *RoyalBattleState::Instance();
  // Refers into state_, so it has to stay declared after it: members are initialised in the order
  // of their declaration.
  RoyalBattleModel& series_ = state_.Series;
};

}  // namespace

std::unique_ptr<BattleState> MakeRoyalBattleIntegrationState(BattleMain& main) {
  return std::make_unique<RoyalBattleIntegrationState>(main);
}

std::unique_ptr<BattleState> MakeRoyalBattleEndState(BattleMain& main) {
  return std::make_unique<RoyalBattleEndState>(main);
}

}  // namespace game

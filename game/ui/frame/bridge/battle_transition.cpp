/*
 * Finds out whether an online game or a quest still holds the player back, and reports to the
 * callback that started the check. One Transition in the LoopState holds the status, the game and
 * the running coroutine. Run takes one step after another: a step asks the server, waits or hands
 * the game to a flow, then names its successor, while AfterRefusal chooses it when the server
 * refuses. The chain ends in NORMAL, which still asks for an open quest, or in END, when a result
 * is ready to be shown. An unsettled game answers with a restriction first and is checked again
 * after 15 seconds.
 */
#include "game/ui/frame/bridge/battle_transition.h"

#include <stdexcept>
#include <utility>

#include "engine/run/loop_state.h"
#include "game/base/crash_report.h"
#include "game/models/online/pvp_battle_check.h"
#include "game/services/data/user_manager.h"
#include "game/services/online/battle_guards.h"
#include "game/services/online/royal_battle_calls.h"
#include "game/services/online/royal_battle_state.h"
#include "game/services/server/api_clock.h"
#include "game/services/server/endpoints.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/notices.h"
#include "game/ui/frame/screen_table.h"

namespace game {
namespace {

using enum APIStatus;
using SettlingStep = SettleOnlineGameFlow::Step;

// A series as the main scene asks about it.
struct SettledSeriesScene final : ISeriesScene {
  // The user's data is brought up to date before the caller sees the answer.
  Task<JsonNode> Ask(const APIRequest& request) override {
    const JsonNode answer = co_await request.SendAsync();
    UserManager::Instance().TakeOver(answer);
    co_return answer;
  }
  Task<> Tell(std::optional<std::string> title, std::string message) override {
    return game::Tell(std::move(title), message);
  }
};

// One check, from the server's open game to an answer. Each step says which one comes next.
class Transition {
 public:
  // UNKNOWN is what lets GetStatus start a check; with another value it only repeats that value.
  TransitionStatus status = TransitionStatus::UNKNOWN;
  TransitionTemporary game;
  bool isVoid = false;

  void Start(BattleTransition::Callback callback) {
    const LoginUserModel& user = UserManager::Instance().User();
    callback_ = std::move(callback);
    status = TransitionStatus::PROCCESING;
    game = {.BattleNo = user.PvPBattleNo.value_or(""), .GameNo = user.GameNo.value_or(""), .PvPType = {}};
    // A game recorded as shown counts as closed even if the user's data still names it, so that it
    // is not settled again.
    const bool wasShown = NoGameDisplayRecord::IsMatchLastNoGameNo(game.BattleNo) ||
                          NoGameDisplayRecord::IsMatchLastNoGameNo(game.GameNo);
    const bool isOpen = !wasShown && !(game.BattleNo.empty() && game.GameNo.empty());
    // A GameNo decides for the royal battle even when there is a BattleNo too; CheckRoyalBattle
    // tells these two cases apart. The assignment also lets go of the task of an earlier check.
    running_ = Run(!isOpen ? Next::NORMAL : game.GameNo.empty() ? Next::CHECK_PENALTY : Next::ROYAL_BATTLE);
  }

 private:
  enum class Next { CHECK_PENALTY, CHECK_GAME, SIT_OUT, EXPIATE, ROYAL_BATTLE, NORMAL, END };
  static constexpr float POLLING_SECONDS = 15;

  Task<> Run(Next next) {
    while (next != Next::NORMAL && next != Next::END) {
      next = co_await Take(next);
      // A step may have waited for a long time, and the main scene can be gone by then. END is
      // exempt, so that its answer stays for GetStatus to repeat.
      if (next != Next::END && !MainScene::Instance()) {
        status = TransitionStatus::UNKNOWN;  // the next main scene checks anew
        co_return;
      }
    }
    if (next == Next::END) co_return;
    // Next::NORMAL only says that no online game is in the way. The status becomes NORMAL or
    // TO_QUEST once the battle scene has said whether a quest can be resumed.
    Flows::Start(QuestRecoveryFlow{
        [this](bool isRequired) { Answer(isRequired ? TransitionStatus::TO_QUEST : TransitionStatus::NORMAL); }});
  }

  Task<Next> Take(Next step) {
    Task<Next> taking = step == Next::CHECK_PENALTY ? CheckPenalty()
                        : step == Next::CHECK_GAME  ? CheckGame()
                        : step == Next::SIT_OUT     ? SitOutPenalty()
                        : step == Next::EXPIATE     ? Expiate()
                                                    : CheckRoyalBattle();
    // A coroutine cannot await inside a catch handler, so the refusal is carried out of it and
    // dealt with below.
    APIStatus refusal = SUCCESS;
    try {
      co_return co_await taking;
    } catch (const APIErrorException& failure) {
      refusal = failure.APIError.Status;
    }
    co_return co_await AfterRefusal(step, refusal);
  }

  // The same refusal leads to different steps: NOPENALTY ends the check at CHECK_PENALTY, but at
  // EXPIATE the game itself still has to be looked at. What is not listed here repeats the same
  // step after the polling interval, with no limit on the number of tries.
  Task<Next> AfterRefusal(Next step, APIStatus refusal) {
    if (refusal == ERRORS_PVPBATTLE_EXPIRED) return Go(Next::NORMAL);
    if (step == Next::CHECK_PENALTY && refusal == ERRORS_PVPBATTLE_ALREADYNOGAME) return Go(Next::CHECK_GAME);
    if (step == Next::CHECK_PENALTY && refusal == ERRORS_PVPBATTLE_NOPENALTY) return Go(Next::NORMAL);
    if (step == Next::CHECK_GAME && refusal == ERRORS_PVPBATTLENO_INVALIDFORMAT) return GiveUp(refusal);
    if (step == Next::EXPIATE && refusal == ERRORS_PVPBATTLE_NOPENALTY) return Go(Next::CHECK_GAME);
    if (step == Next::EXPIATE && refusal == ERRORS_PVPBATTLE_ALREADYNOGAME) {
      return Settle({SettlingStep::SHOW, game, BattleResult::NOGAME});
    }
    return Later(step);
  }

  // The answer, read by a function whose errors make it a failure of the request.
  template <class Read>
  static auto Ask(const APIRequest& request, Read read) {
    const CompletionSource<std::invoke_result_t<Read, const JsonNode&>> answered;
    request.Send([answered, read](const JsonNode& data) { answered.SetResult(read(data)); },
                 APIRequest::FailureOf(answered.GetTask().Operation()));
    return answered.GetTask();
  }

  Task<Next> CheckPenalty() {
    return Ask(Endpoints::PvPBattlePenaltyCheckAPI(), [this](const JsonNode& data) {
      game.PvPType = data["pvp_type"].Value();
      game.PenaltyEndTime = AppModel::ParseJSONValue(data, "to_time", 0.0);
      // Only the duration is scaled: a penalty_time of 90 becomes 90000. The end time stays as
      // sent, because it is compared with APIClock::Now().
      game.PenaltyTime = AppModel::ParseJSONValue(data, "penalty_time", 0.0) * 1000;
      game.IsPenalty = data["status"].Value() == "penalty";
      game.OpponentId = AppModel::ParseJSONValue(data, "opponent_user_id", game.OpponentId);
      const std::string battleNo(data["pvp_battle_no"].Value());
      // Stores the server's number and compares it with the one held before. If "A" was held and
      // "B" comes, the next step is SIT_OUT even without a penalty; with no to_time the end is 0,
      // so that step passes on to EXPIATE without waiting.
      const bool isAnother = std::exchange(game.BattleNo, battleNo) != battleNo;
      return isAnother || game.IsPenalty ? Next::SIT_OUT : Next::CHECK_GAME;
    });
  }

  Task<Next> CheckGame() {
    const JsonNode answer = co_await Endpoints::PvPBattleCheckAPI(game.BattleNo).SendAsync();
    const ImmutablePvPBattleCheckModel check(game.BattleNo, answer);
    const std::uint64_t me = UserManager::Instance().User().UserId;
    game.PvPType = check.PvPType;
    game.BattleStartTime = check.StartTime;
    // The player may be on either side of the game, so the opponent is whichever of the two is not
    // him.
    game.OpponentId = check.OpponentUserId == me ? check.OwnerUserId : check.OpponentUserId;
    game.IsOpponentNPC = check.IsNPC;
    game.IsPenalty = check.Result == PvPCheckStatus::NOPLAYER_PENALTY;
    co_return co_await ActOn(check.Result, check.IsWin(me));
  }

  Task<Next> ActOn(PvPCheckStatus result, bool isWin) {
    switch (result) {
      case PvPCheckStatus::OWNER_WIN:
      case PvPCheckStatus::OPPONENT_WIN:
      case PvPCheckStatus::DRAW:
        return Settle({SettlingStep::REGISTER, game, isWin ? BattleResult::WIN : BattleResult::LOSE});
      case PvPCheckStatus::NOPLAYER_NOGAME:
        return Settle({SettlingStep::SHOW, game, BattleResult::NOGAME});
      case PvPCheckStatus::NOPLAYER_NOPENALTY:
      case PvPCheckStatus::NOPLAYER_PENALTY:
        return Settle({SettlingStep::PLAY_OUT, game});
      case PvPCheckStatus::UNSETTLED:
        // The answer goes out before the delay, so that the screens know of the restriction while
        // the check goes on.
        Answer(Restriction());
        return Later(Next::CHECK_GAME);
      default:
        return Go(Next::NORMAL);
    }
  }

  // Without a BattleNo the series has no single game to ask about, so the series itself is
  // checked.
  Task<Next> CheckRoyalBattle() { return game.BattleNo.empty() ? CheckHalfTime() : CheckGameOfSeries(); }

  Task<Next> CheckGameOfSeries() {
    using enum PvPCheckStatus;
    const JsonNode answer = co_await Endpoints::PvPBattleCheckAPI(game.BattleNo).SendAsync();
    const ImmutablePvPBattleCheckModel check(game.BattleNo, answer);
    const bool isDecided = check.Result == OWNER_WIN || check.Result == OPPONENT_WIN;
    // In a series a draw counts as a game without a winner and is shown as NOGAME.
    const bool isNoGame = check.Result == DRAW || check.Result == NOPLAYER_NOGAME;
    if (!isDecided && !isNoGame && check.Result != UNSETTLED) co_return Next::NORMAL;

    const std::uint64_t me = UserManager::Instance().User().UserId;
    game.BattleStartTime = check.StartTime;
    game.OpponentId = check.OwnerUserId == me ? check.OpponentUserId : check.OwnerUserId;
    const BattleResult result = isNoGame          ? BattleResult::NOGAME
                                : check.IsWin(me) ? BattleResult::WIN
                                                  : BattleResult::LOSE;
    Task<Next> next =
        check.Result == UNSETTLED ? WaitForSeries() : RegisterAndShowRoyalBattleResult({game.GameNo, true}, result);
    co_return co_await next;
  }

  Task<Next> CheckHalfTime() {
    RoyalBattleModel series(game.GameNo, false);
    RoyalBattleGameStatus standing;
    try {
      const JsonNode answer = co_await Endpoints::RoyalBattleCheckAPI(game.GameNo).SendAsync();
      const ImmutableRoyalBattleCheckModel check(game.GameNo, answer);
      const bool isOwner = check.OwnerUserId == UserManager::Instance().User().UserId;
      game.OpponentId = isOwner ? check.OpponentUserId : check.OwnerUserId;
      standing = check.GameStatus;
    } catch (const APIErrorException&) {
      // Caught here, the error does not reach Take, which would try again after the polling
      // interval.
      co_return Next::NORMAL;  // a series that the server does not know restricts nobody
    }
    // Gives BattleEndTimeEstimate a start to count from, and keeps one that an earlier round has
    // set.
    if (game.BattleStartTime == 0) game.BattleStartTime = APIClock::Now();
    if (IsBattleEnd(standing)) {
      SettledSeriesScene scene;
      co_await RoyalBattleAPIHelper::CallGameAPI(scene, series, nullptr);
    }
    const BattleResult result = series.GameResult();
    // A series that has ended but has no result yet is still open. Ended with a WIN it is shown;
    // ended without a value it waits for the next round like one in preparation.
    const bool isOpen = IsPrepare(standing) || (IsBattleEnd(standing) && !HasValue(result));
    Task<Next> next = isOpen ? WaitForSeries() : RegisterAndShowRoyalBattleResult(std::move(series), result);
    co_return co_await next;
  }

  Task<Next> WaitForSeries() {
    Answer(TransitionStatus::RESTRICTION_ROYALBATTLE);
    return Later(Next::ROYAL_BATTLE);
  }

  Task<Next> RegisterAndShowRoyalBattleResult(RoyalBattleModel series, BattleResult result) {
    RoyalBattleState::Initialize(std::move(series));
    game.PvPType = EnumName(PvPReadyType::RB);
    // Without a BattleNo there is no game to register, and NOGAME has no winner to register; both
    // are only shown.
    const bool isRegistered = game.BattleNo.empty() || result == BattleResult::NOGAME;
    return Settle({isRegistered ? SettlingStep::SHOW : SettlingStep::REGISTER, game, result});
  }

  Task<Next> SitOutPenalty() {
    Answer(Restriction());
    // An end time of 0 or in the past ends the step at once. The clock is read in each frame, so
    // EXPIATE follows as soon as the time is reached.
    while (APIClock::Now() < game.PenaltyEndTime) {
      co_await NextFrame();
    }
    co_return Next::EXPIATE;
  }

  Task<Next> Expiate() {
    auto asking = Ask(Endpoints::PvPBattlePenaltyExpiateAPI(), [](const JsonNode& data) {
      UserManager::Instance().TakeOver(data);
      return ImmutableBattleResultModel(data, CurrentRewardReader());
    });
    const ImmutableBattleResultModel answer = co_await asking;
    // Whatever is not "win" counts as lost.
    const BattleResult result = answer.RowData["result"].Value() == "win" ? BattleResult::WIN : BattleResult::LOSE;
    Task<Next> showing = Settle({SettlingStep::SHOW, game, result, answer});
    co_return co_await showing;
  }

  // Hands the game to the online battles and turns their outcome into the next step. The `done`
  // callback is set before the flow starts, so an outcome given within that call is kept for the
  // await below.
  Task<Next> Settle(SettleOnlineGameFlow flow) {
    isVoid = flow.result == BattleResult::NOGAME;
    const CompletionSource<SettleOnlineGameFlow::Outcome> ended;
    flow.done = [ended](SettleOnlineGameFlow::Outcome outcome) { ended.SetResult(std::move(outcome)); };
    Flows::Start(flow);
    const SettleOnlineGameFlow::Outcome outcome = co_await ended.GetTask();
    if (outcome.answer && outcome.answer->Penalty) {
      game.IsPenalty = true;
      // SIT_OUT waits for this time, so it is replaced before that step begins.
      game.PenaltyEndTime = outcome.answer->Penalty->EndTime;
      co_return Next::SIT_OUT;
    }
    if (outcome.status == TransitionStatus::NORMAL) co_return Next::NORMAL;
    if (outcome.status == TransitionStatus::TO_PVP) {
      Answer(outcome.status);
      // END skips the question about a quest, which would replace TO_PVP with another answer.
      co_return Next::END;
    }
    const bool isSeries = !game.GameNo.empty();
    Answer(isSeries ? TransitionStatus::RESTRICTION_ROYALBATTLE : Restriction());
    Task<Next> again = Later(isSeries ? Next::ROYAL_BATTLE : Next::CHECK_GAME);
    co_return co_await again;
  }

  // The refused number would be sent again unchanged, so the check ends here instead of repeating.
  // A refusal without a contact code of its own is shown as "5006".
  static Task<Next> GiveUp(APIStatus refusal) {
    CrashReportHelper::LogException(std::runtime_error(std::string(EnumName(refusal))));
    co_await Tell(
        std::nullopt,
        "エラーが発生しました。\n画面を撮影するか、お問い合わせコードをメモし、詳細をそえてお問い合わせください。"
        "\n\nお問い合わせコード：" +
            ToContactCode(refusal).value_or("5006"));
    co_return Next::NORMAL;
  }

  // Wraps a known step in a task, so that plain functions can return it beside steps that wait.
  static Task<Next> Go(Next next) { co_return next; }

  static Task<Next> Later(Next next) {
    co_await Delay(POLLING_SECONDS);
    co_return next;
  }

  // An empty or unlisted type gives RESTRICTION_FRIENDS. That includes "RB", which is why Settle
  // and WaitForSeries name the royal battle themselves.
  TransitionStatus Restriction() const {
    if (game.PvPType == "CS") return TransitionStatus::RESTRICTION_COLOSSEUM;
    if (game.PvPType == "CM") return TransitionStatus::RESTRICTION_CLASSMATCH;
    return game.PvPType == "CP" ? TransitionStatus::RESTRICTION_PVPCUP : TransitionStatus::RESTRICTION_FRIENDS;
  }

  void Answer(TransitionStatus answer) {
    // Set before the call, so that a GetStatus from within the callback repeats this answer.
    status = answer;
    const BattleTransition::Callback callback = callback_;  // it may end this check
    callback(answer);
  }

  BattleTransition::Callback callback_;
  // Declared last and therefore destroyed first, while the members that the coroutine uses still
  // exist.
  Task<> running_;
};

}  // namespace

// Only the callback that starts a check is kept for later answers. During a check or after one,
// the callback is called once within this call and then forgotten.
void BattleTransition::GetStatus(Callback callback) {
  if (!callback) throw std::invalid_argument("callback's required.");
  Transition& transition = LoopState<Transition>();
  if (transition.status == TransitionStatus::UNKNOWN) return transition.Start(std::move(callback));
  callback(transition.status);
}

void BattleTransition::ResetStatus() {
  // The running task and the game stay as they are until the next GetStatus starts a new check.
  LoopState<Transition>().status = TransitionStatus::UNKNOWN;
}

double BattleTransition::BattleEndTimeEstimate() {
  constexpr double NO_GAME_TIME = 15 * 60'000;
  // A reference, so the first call without a known start fixes it, and later calls give the same
  // end instead of one that moves on. A start of 1,000,000 gives 1,900,000.
  double& start = LoopState<Transition>().game.BattleStartTime;
  if (start == 0) start = APIClock::Now();
  return start + NO_GAME_TIME;
}

bool BattleTransition::IsVoid() {
  return LoopState<Transition>().isVoid;
}

}  // namespace game

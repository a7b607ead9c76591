/*
 * Reports to the server how a game or a whole series has ended, and stores its judgement in the
 * series. CloseSeries reports a surrender first, then lets CallGameAPI ask for the standing, and
 * declares void only what is still open after that.
 */
#include "game/services/online/royal_battle_calls.h"

#include "game/services/online/play_connection.h"
#include "game/services/server/api_request.h"
#include "game/services/server/endpoints.h"

namespace game::RoyalBattleAPIHelper {
namespace {

using Refusal = std::shared_ptr<const APIErrorException>;

// Not a coroutine: the error is registered and the room left during the call itself, and only the
// telling remains in the returned task.
Task<> Fail(ISeriesScene& scene, RoyalBattleModel& series, const PlayConnection& play, const Refusal& refusal) {
  series.RegisterError(refusal);
  if (play) play->LeaveThenDestroy();
  return scene.Tell(std::nullopt, refusal->APIError.Message);
}

// An opponent who cannot be reached hears of it from the server. Null after a success, or when he was quicker.
Task<Refusal> ReportSurrender(ISeriesScene& scene, const RoyalBattleModel& series, PlayConnection play) {
  // C++ allows no co_await in a catch block, so the message is begun there and awaited after it.
  Task<> reading;
  try {
    co_await scene.Ask(Endpoints::RoyalBattleSurrenderAPI(series.GameNo));
    // The opponent is told only when the server has taken the surrender, so a refused one is not
    // announced to him.
    if (play) play->Game(CommandType::SURRENDER, JsonNode::Object({{"surrender", true}}));
    co_return nullptr;
  } catch (const APIErrorException& refusal) {
    if (refusal.APIError.Status != APIStatus::ERRORS_PVPGAME_ALREADYSURRENDER)
      co_return std::make_shared<APIErrorException>(refusal);
    reading = scene.Tell("降参", "対戦相手が降参しました。");
  }
  co_await reading;
  co_return nullptr;
}

}  // namespace

Task<> CallGameAPI(ISeriesScene& scene, RoyalBattleModel& series, PlayConnection play) {
  if (series.IsClosed()) co_return;
  Task<> reading;
  try {
    const JsonNode answer = co_await scene.Ask(series.ProgressRequest());
    series.SetBattleSituation(answer);
    co_return;
  } catch (const APIErrorException& refusal) {
    reading = Fail(scene, series, play, std::make_shared<APIErrorException>(refusal));
  }
  co_await reading;
}

Task<> CloseSeries(ISeriesScene& scene, RoyalBattleModel& series, PlayConnection play) {
  series.IsRecovery = RecoveryStatus::RecoveryFromOutBattle;
  Refusal refusal;
  if (series.LastResult() == BattleResult::GIVEUP_PLAYER) {
    refusal = co_await ReportSurrender(scene, series, play);
  }
  co_await CallGameAPI(scene, series, play);
  // What the server has not heard of must not turn into a no-game.
  if (series.IsClosed() || series.HasFailed()) co_return;
  // Without a refusal the void result is registered first, for the second CallGameAPI to report.
  // With one, the refusal becomes the error of the series and no result is registered.
  if (!refusal) series.RegisterBattleResult(BattleResult::NOGAME);
  Task<> ending = refusal ? Fail(scene, series, play, refusal) : CallGameAPI(scene, series, play);
  co_await ending;
}

}  // namespace game::RoyalBattleAPIHelper

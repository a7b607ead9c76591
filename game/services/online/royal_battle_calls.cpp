#include "game/services/online/royal_battle_calls.h"

#include "game/services/online/play_connection.h"
#include "game/services/server/api_request.h"
#include "game/services/server/endpoints.h"

namespace game::RoyalBattleAPIHelper {
namespace {

using Refusal = std::shared_ptr<const APIErrorException>;

Task<> Fail(ISeriesScene& scene, RoyalBattleModel& series, const PlayConnection& play, const Refusal& refusal) {
  series.RegisterError(refusal);
  if (play) play->LeaveThenDestroy();
  return scene.Tell(std::nullopt, refusal->APIError.Message);
}

// An opponent who cannot be reached hears of it from the server. Null after a success, or when he was quicker.
Task<Refusal> ReportSurrender(ISeriesScene& scene, const RoyalBattleModel& series, PlayConnection play) {
  Task<> reading;
  try {
    Task<JsonNode> asking = scene.Ask(Endpoints::RoyalBattleSurrenderAPI(series.GameNo));
    co_await asking;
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
    Task<JsonNode> asking = scene.Ask(series.ProgressRequest());
    const JsonNode answer = co_await asking;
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
    Task<Refusal> reporting = ReportSurrender(scene, series, play);
    refusal = co_await reporting;
  }
  Task<> asking = CallGameAPI(scene, series, play);
  co_await asking;
  // What the server has not heard of must not turn into a no-game.
  if (series.IsClosed() || series.HasFailed()) co_return;
  if (!refusal) series.RegisterBattleResult(BattleResult::NOGAME);
  Task<> ending = refusal ? Fail(scene, series, play, refusal) : CallGameAPI(scene, series, play);
  co_await ending;
}

}  // namespace game::RoyalBattleAPIHelper

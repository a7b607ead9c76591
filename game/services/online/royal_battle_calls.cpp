#include "game/services/online/royal_battle_calls.h"

#include "game/services/online/play_connection.h"
#include "game/services/server/api_request.h"
#include "game/services/server/endpoints.h"

namespace game::RoyalBattleAPIHelper {
namespace {

// An opponent who cannot be reached hears of it from the server.
Task<> ReportSurrender(ISeriesScene& scene, RoyalBattleModel& series, std::shared_ptr<PvPPlayConnection> play) {
  Task<> reading;
  try {
    Task<JsonNode> asking = scene.Ask(Endpoints::RoyalBattleSurrenderAPI(series.GameNo));
    co_await asking;
    if (play) play->Game(CommandType::SURRENDER, JsonNode::Object({{"surrender", true}}));
    co_return;
  } catch (const APIErrorException& refusal) {
    if (refusal.APIError.Status != APIStatus::ERRORS_PVPGAME_ALREADYSURRENDER)
      co_return series.RegisterError(std::make_shared<APIErrorException>(refusal));
    reading = scene.Tell("降参", "対戦相手が降参しました。");
  }
  co_await reading;
}

}  // namespace

Task<> CallGameAPI(ISeriesScene& scene, RoyalBattleModel& series) {
  if (series.IsClosed()) co_return;
  Task<> reading;
  try {
    Task<JsonNode> asking = scene.Ask(series.ProgressRequest());
    const JsonNode answer = co_await asking;
    series.SetBattleSituation(answer);
    co_return;
  } catch (const APIErrorException& refusal) {
    series.RegisterError(std::make_shared<APIErrorException>(refusal));
    reading = scene.Tell(std::nullopt, refusal.APIError.Message);
  }
  co_await reading;
}

Task<> CloseSeries(ISeriesScene& scene, RoyalBattleModel& series, std::shared_ptr<PvPPlayConnection> play) {
  series.IsRecovery = RecoveryStatus::RecoveryFromOutBattle;
  if (series.LastResult() == BattleResult::GIVEUP_PLAYER) {
    Task<> reporting = ReportSurrender(scene, series, play);
    co_await reporting;
  }
  Task<> asking = CallGameAPI(scene, series);
  co_await asking;
  // What the server has not heard of must not turn into a no-game.
  if (series.IsClosed() || series.HasFailed()) co_return;
  series.RegisterBattleResult(BattleResult::NOGAME);
  Task<> reporting = CallGameAPI(scene, series);
  co_await reporting;
}

}  // namespace game::RoyalBattleAPIHelper

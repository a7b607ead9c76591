/*
 * Reports a series of the royal battle to the server and keeps the answer, or the refusal, in the
 * series. NoGame only prepares the series and leaves the request to CallGameAPI. A surrender goes
 * to the server first and then, over the play server, to the opponent.
 */
#include "game/ui/frame/bridge/royal_battle_calls.h"

#include "game/services/online/pvp.h"
#include "game/services/server/api_request.h"
#include "game/services/server/endpoints.h"
#include "game/ui/frame/notices.h"

namespace game::RoyalBattleAPIHelper {
namespace {

// The server knows it already: an opponent who cannot be reached hears of it there.
Task<> TellOpponentOfSurrender() {
  // Both callbacks hold a copy and complete it, so a failed sending ends the wait just as a
  // successful one does.
  const CompletionSource<bool> sent;
  const PvP& session = PvP::Instance();
  if (!session.PlayServer || !session.PlayServer->IsConnectionAvailable()) co_return;
  session.PlayServer->Game(
      CommandType::SURRENDER, JsonNode::Object({{"surrender", true}}), [sent] { sent.SetResult(true); },
      [sent](const std::string&) { sent.SetResult(false); });
  Task<bool> sending = sent.GetTask();
  co_await sending;
}

}  // namespace

Task<> CallGameAPI(RoyalBattleModel& series) {
  if (IsEnd(series.RoyalBattleStatus) || series.IsClosed()) co_return;
  // C++ allows no co_await inside a handler, so the message is started there and awaited after it.
  Task<> reading;
  try {
    auto asking =
        Endpoints::RoyalBattleGameAPI(series.GameNo, series.AbendStatus(), series.ProgressToken()).SendAsync();
    const JsonNode answer = co_await asking;
    series.Situation = ImmutableRoyalBattleGameModel(series.GameNo, answer);
    co_return;
  } catch (const APIErrorException& refusal) {
    series.RegisterError(std::make_shared<APIErrorException>(refusal));
    reading = Tell(std::nullopt, refusal.APIError.Message);
  }
  co_await reading;
}

Task<> CallGiveUpAPI(RoyalBattleModel& series) {
  Task<> ending;
  try {
    auto asking = Endpoints::RoyalBattleSurrenderAPI(series.GameNo).SendAsync();
    co_await asking;
    ending = TellOpponentOfSurrender();
  } catch (const APIErrorException& refusal) {
    // This refusal means that the opponent was quicker: the player is told so, and the series gets
    // no error.
    if (refusal.APIError.Status != APIStatus::ERRORS_PVPGAME_ALREADYSURRENDER)
      co_return series.RegisterError(std::make_shared<APIErrorException>(refusal));
    ending = Tell("降参", "対戦相手が降参しました。");
  }
  co_await ending;
}

Task<> NoGame(RoyalBattleModel& series, RecoveryStatus status) {
  if (series.IsClosed()) co_return;
  // The result and the recovery status are set first, because CallGameAPI builds its request from
  // the series.
  series.RegisterBattleResult(BattleResult::NOGAME);
  series.IsRecovery = status;
  Task<> reporting = CallGameAPI(series);
  co_await reporting;
}

}  // namespace game::RoyalBattleAPIHelper

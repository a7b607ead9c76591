// What a battle tells the server, with the patience that each request needs: a result must not be lost to a bad
// connection. Dropping a task ends its repeats. What a request sends is read within the call.
#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "game/definitions/rewards/rank_up.h"
#include "game/models/selection/battle_answers.h"
#include "game/services/data/requests/battle_requests.h"

namespace game {

class BattleRecords;
enum class FirstPlayLogId;

namespace MainBattleBridge {

inline constexpr float RETRY_SECONDS = 3;

// Repeats the request until `take` has had an answer, or it fails with one of the final statuses: that error is the
// result. So is an answer for which `take` throws, also with the newest master.
Task<std::optional<APIError>> SendUntilAnswered(APIRequest request, APISuccess take, std::vector<APIStatus> final = {});

// --- Against the computer

// Starts the battle under the server's number, and gives the stage its options and music. Asked once. After an error
// the main scene follows that error's link.
Task<std::optional<APIError>> CallBattleStartAPI(std::shared_ptr<Battle> battle);

// These two are empty when the server has refused for good and the player has read why: the battle is over then.
struct WaveRewards {
  std::vector<Reward> Rewards;
  std::vector<std::shared_ptr<MetaCardModel>> Cards;
  ExtraBattleNotification ExtraBattle;
};
Task<std::optional<WaveRewards>> CallBattleProgressAPI(const Battle& battle, int reversalCount,
                                                       const BattleKPIDTO& statistics);  // online it sends nothing
// The player has his rewards when it ends. Giving up counts as a defeat.
Task<std::optional<ImmutableBattleResultModel>> CallBattleRegistAPI(const Battle& battle, int diffEnemyHP,
                                                                    const Endpoints::ResultExtras& extras);

// --- Online

struct PvPRegistration {
  BattleResult Result;  // as the server has taken it: the other one when it knew better
  ImmutableBattleResultModel Answer;
};
// Fills in what the result says of the two sides' HP.
void SetRemainingHP(Endpoints::PvPResult& result, const BattleDeck* player, const BattleDeck* opponent);
// For WIN and LOSE. Raises an APIErrorException when the server has refused for good.
Task<PvPRegistration> CallPvPRegistAPI(Endpoints::PvPResult result, const Endpoints::ResultExtras& extras);

// --- All battles

// Uploads the record by itself, beyond the end of the scene. Nobody may change it any more. `expired` hears when the
// server has forgotten the battle.
void SendBattleRecords(std::shared_ptr<BattleRecords> records, bool hasPlayerInitiative, std::function<void()> expired,
                       JsonNode stampLog = JsonNode::Array());

Task<> CallFirstPlayLogAPI(FirstPlayLogId logId, bool required);  // a required one is sent until it has arrived

}  // namespace MainBattleBridge
}  // namespace game

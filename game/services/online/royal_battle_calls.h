// What a series of the royal battle tells the server between its games. The series outlives each of these tasks.
#pragma once

#include "engine/run/task.h"
#include "game/services/online/royal_battle_model.h"

namespace game {

class APIRequest;
class PvPPlayConnection;

// How a series reaches the server and its player.
class ISeriesScene {
 public:
  virtual ~ISeriesScene() = default;
  // Fails with an APIErrorException. What the answer gives is the player's before anybody reads it.
  virtual Task<JsonNode> Ask(const APIRequest& request) = 0;
  virtual Task<> Tell(std::optional<std::string> title, std::string message) = 0;  // ends when he has read it
};

// A failure becomes the series' error, and is told when the room has been left: the opponent need not wait for that.
namespace RoyalBattleAPIHelper {

using PlayConnection = std::shared_ptr<PvPPlayConnection>;  // null: there is no room

// How the last game ended; renews the Situation.
Task<> CallGameAPI(ISeriesScene& scene, RoyalBattleModel& series, PlayConnection play);
// For a series that has ended without another game: reports a surrender, also to the opponent, and asks how the server
// has judged it. One that is still open becomes void, unless the server knows better.
Task<> CloseSeries(ISeriesScene& scene, RoyalBattleModel& series, PlayConnection play);

}  // namespace RoyalBattleAPIHelper
}  // namespace game

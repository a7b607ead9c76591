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
  virtual Task<JsonNode> Ask(const APIRequest& request) = 0;                       // fails with an APIErrorException
  virtual Task<> Tell(std::optional<std::string> title, std::string message) = 0;  // ends when he has read it
};

// A failure is told, and becomes the series' error.
namespace RoyalBattleAPIHelper {

Task<> CallGameAPI(ISeriesScene& scene, RoyalBattleModel& series);  // how the last game ended; renews the Situation
// For a series that has ended without another game: reports a surrender, also to the opponent, and asks how the server
// has judged it. One that is still open becomes void, unless the server knows better.
Task<> CloseSeries(ISeriesScene& scene, RoyalBattleModel& series, std::shared_ptr<PvPPlayConnection> play);

}  // namespace RoyalBattleAPIHelper
}  // namespace game

// What a series of the royal battle tells the server, and its half time. The series outlives each of these tasks.
#pragma once

#include <functional>

#include "engine/run/task.h"
#include "game/services/online/royal_battle_model.h"

namespace game {

// Before each game: opens the series if that is still to do, lets the players choose their decks and registers these.
// It leaves RoyalBattleState battling, or at its result after a surrender or an interruption.
struct RoyalBattleHalfTimeFlow {
  std::function<void()> done;
};

// A failure becomes the series' error.
namespace RoyalBattleAPIHelper {

Task<> CallGameAPI(RoyalBattleModel& series);  // reports how the last game ended, and renews the Situation
Task<> CallGiveUpAPI(RoyalBattleModel& series);
Task<> NoGame(RoyalBattleModel& series, RecoveryStatus status);  // nothing when the series is closed

}  // namespace RoyalBattleAPIHelper
}  // namespace game

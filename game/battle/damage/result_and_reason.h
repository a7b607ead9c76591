// How a battle ended.
#pragma once

#include "engine/base/describe.h"
#include "game/definitions/match_results.h"

namespace game {

enum class BattleEndReason {
  UNKNOWN = 0,
  EMPTY_HP = 1,
  COMPLETE_OCCUPATION = 2,
  HP_DIFF = 3,
  PIECES_DIFF = 4,
  HAS_INITIATIVE = 5,
  GIVEUP = 6,
};
// Repeats the list above, so a new reason goes into both.
ENUM_NAMES(BattleEndReason, UNKNOWN, EMPTY_HP, COMPLETE_OCCUPATION, HP_DIFF, PIECES_DIFF, HAS_INITIATIVE, GIVEUP)

struct ResultAndReason {
  BattleResult Result = BattleResult::UNKNOWN;  // for the local player
  BattleEndReason Reason = BattleEndReason::UNKNOWN;

  // Reason isn't consulted: as long as Result is UNKNOWN, the battle counts as undecided, whatever
  // reason is set.
  bool HasResult() const { return Result != BattleResult::UNKNOWN; }
};

}  // namespace game

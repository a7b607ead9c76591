// What the screens for choosing a battle say of areas and events: terms of a schedule, marks, kinds of areas.
#pragma once

#include <string_view>

#include "engine/base/enum_names.h"
#include "engine/base/json.h"
#include "game/base/names.h"

namespace game {

// Where an event stands in its schedule.
enum class BattleScheduleTerm {
  UNKNOWN = 0,
  RESERVATION = 1,
  PREPARATION = 2,
  ENTRY = 3,
  BATTLE = 4,
  TRUCE = 5,
  TOTALIZATION = 6,
  RESULT = 7,
  QUALIFYING = 8,
  EVENT = 9,
};
ENUM_NAMES(BattleScheduleTerm, UNKNOWN, RESERVATION, PREPARATION, ENTRY, BATTLE, TRUCE, TOTALIZATION, RESULT,
           QUALIFYING, EVENT)

// The mark of an area or stage.
enum class BattleFlag { UNKNOWN = 0, NEW = 1, CLEARED = 2, YOU = 3, LOCKED = 4, LOCKED_GUIDE = 5, SKIPPED = 6 };
ENUM_NAMES(BattleFlag, UNKNOWN, NEW, CLEARED, YOU, LOCKED, LOCKED_GUIDE, SKIPPED)

enum class BattleCategoryStatus { NORMAL = 0, MAINTENANCE = 1, EMPTY = 2 };
ENUM_NAMES(BattleCategoryStatus, NORMAL, MAINTENANCE, EMPTY)

// As players read them; "" where a kind of event does not name the term.
namespace BattleDefinition {
std::string_view GetSkarvelScheduleTermName(BattleScheduleTerm term);
std::string_view GetSkarvelTermName(BattleScheduleTerm term, bool isRound);
std::string_view GetRoyalBattleTermName(BattleScheduleTerm term);
std::string_view GetCustomBattleEventScheduleTermName(BattleScheduleTerm term);
}  // namespace BattleDefinition

// What an area's JSON describes, told by the members that it has.
enum class BattleAreaKind { NONE, WORLD, TOWER, CPU_EVENT, CUP, COLOSSEUM };
BattleAreaKind BattleAreaKindOf(const JsonNode& area);

}  // namespace game

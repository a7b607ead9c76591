// What the screens for choosing a battle say of areas and events: terms of a schedule, marks, kinds of areas.
#pragma once

#include <string_view>

#include "engine/base/enum_names.h"
#include "engine/base/json.h"
#include "game/base/names.h"

namespace game {

// Where an event stands in its schedule.
NAMED_ENUM(BattleScheduleTerm, UNKNOWN = 0, RESERVATION = 1, PREPARATION = 2, ENTRY = 3, BATTLE = 4, TRUCE = 5,
           TOTALIZATION = 6, RESULT = 7, QUALIFYING = 8, EVENT = 9);

// The mark of an area or stage.
NAMED_ENUM(BattleFlag, UNKNOWN = 0, NEW = 1, CLEARED = 2, YOU = 3, LOCKED = 4, LOCKED_GUIDE = 5, SKIPPED = 6);

NAMED_ENUM(BattleCategoryStatus, NORMAL = 0, MAINTENANCE = 1, EMPTY = 2);

// The worlds of quests.
NAMED_ENUM(QuestType, UNKNOWN = 0, INTRODUCTION = 1, BASIC = 2, GOD = 3, EVIL = 4, DRAGON = 5, TACTICS = 6);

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

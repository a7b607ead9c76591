// The words in which the battle's presentations speak to the HUDs.
#pragma once

#include <string>

#include "game/base/names.h"

namespace game {

// How an amount was changed: by a factor above 1, by one below 1, by a fixed amount, by a conversion, or by souls.
enum class ExpressionType {
  BONUS = 0,
  PENALTY = 1,
  FIXED_PENALTY = 2,
  CONVERT_DAMAGE = 3,
  CONVERT_DRAIN,
  CONVERT_POISON,
  CONVERT_FIREWALL,
  CONVERT_HEAL,
  CONVERT_THUNDERBOLT,
  SP_DAMAGE,
  SP_THUNDERBOLT,
  SP_POISON,
  ANY = 12
};

// What a side's counters make room for.
enum class TokenLocation { None = 0, COUNTER = 1, STATUSICON = 2 };

enum class ClockViewType { UNKNOWN = 0, LIFETIME = 1, CLOCK_BOMB = 2, ICE = 3 };

// The last change of a hand piece's curse.
enum class CurseDisplayStatus { NONE = 0, NEW = 1, STAY = 2, MORE = 3, SHIFT = 4 };

}  // namespace game

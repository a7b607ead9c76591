// Sides and tribes: the words in which every rule of a battle speaks.
#pragma once

#include "engine/base/enum_names.h"

namespace game {

// The side of a player, of a piece or of a cell.
NAMED_ENUM(Region, UNKNOWN = 0, BLACK = 1, WHITE = 2, BOTH = 3);

// Whose player or whose part of the screen.
enum class PlayerType { UNKNOWN = 0, PLAYER = 1, OPPONENT = 2, AI = 3, PLAYER_AND_OPPONENT = 4 };

// Whom a skill aims at, seen from the side that owns it.
NAMED_ENUM(SkillTarget, UNKNOWN = 0, SELF = 1, ENEMY = 2, BOTH = 3);

NAMED_ENUM(Tribe, UNKNOWN = 0, GOD = 1, DEMON = 2, DRAGON = 3, GIANT = 4, ALL = 5);

}  // namespace game

// Sides and tribes: the words in which every rule of a battle speaks.
#pragma once

namespace game {

// The side of a player, of a piece or of a cell.
enum class Region { UNKNOWN = 0, BLACK = 1, WHITE = 2, BOTH = 3 };

// Whom a skill aims at, seen from the side that owns it.
enum class SkillTarget { UNKNOWN = 0, SELF = 1, ENEMY = 2, BOTH = 3 };

enum class Tribe { UNKNOWN = 0, GOD = 1, DEMON = 2, DRAGON = 3, GIANT = 4, ALL = 5 };

}  // namespace game

// Sides and tribes: the words in which every rule of a battle speaks.
#pragma once

#include <string_view>

#include "engine/base/enum_names.h"

namespace game {

// The side of a player, of a piece or of a cell.
NAMED_ENUM(Region, UNKNOWN = 0, BLACK = 1, WHITE = 2, BOTH = 3);

// Whose player or whose part of the screen.
enum class PlayerType { UNKNOWN = 0, PLAYER = 1, OPPONENT = 2, AI = 3, PLAYER_AND_OPPONENT = 4 };

// Whom a skill aims at, seen from the side that owns it.
NAMED_ENUM(SkillTarget, UNKNOWN = 0, SELF = 1, ENEMY = 2, BOTH = 3);

NAMED_ENUM(Tribe, UNKNOWN = 0, GOD = 1, DEMON = 2, DRAGON = 3, GIANT = 4, ALL = 5);

namespace BattleUtils {

// BOTH stays BOTH; every side but BLACK, UNKNOWN included, gives BLACK.
constexpr Region Invert(Region region) {
  return region == Region::BLACK ? Region::WHITE : region == Region::BOTH ? Region::BOTH : Region::BLACK;
}

// The side that a skill of `skillRegion` aims at.
Region GetUndeadRegion(Region skillRegion, SkillTarget skillTarget);

std::string_view RegionToSymbol(Region region);
std::string_view TribeToSymbol(Tribe tribe);

}  // namespace BattleUtils

}  // namespace game

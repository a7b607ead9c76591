// The halves and rings of the board that skills speak of.
#pragma once

#include "game/battle/skills/skill_words.h"
#include "game/definitions/battles/board_location.h"

namespace game {

// The part of the pair that has its turn.
constexpr CellPattern SingleByOddEven(CellPatternPair pair, bool isEven) {
  switch (pair) {
    case CellPatternPair::NOTEDGE_EDGE:
      return isEven ? CellPattern::EDGE : CellPattern::NOTEDGE;
    case CellPatternPair::RIGHT_LEFT:
      return isEven ? CellPattern::LEFT : CellPattern::RIGHT;
    case CellPatternPair::BOTTOM_TOP:
      return isEven ? CellPattern::TOP : CellPattern::BOTTOM;
    default:
      return CellPattern::NONE;
  }
}

// Whether the place lies in that part of the board; never for patterns that have a centre.
constexpr bool IsInArea(Location at, CellPattern area) {
  const bool isEdge = at.Col == 0 || at.Col == Location::Width - 1 || at.Row == 0 || at.Row == Location::Height - 1;
  switch (area) {
    case CellPattern::ALL:
      return true;
    case CellPattern::TOP:
      return at.Row < Location::Height / 2;
    case CellPattern::BOTTOM:
      return at.Row >= Location::Height / 2;
    case CellPattern::LEFT:
      return at.Col < Location::Width / 2;
    case CellPattern::RIGHT:
      return at.Col >= Location::Width / 2;
    case CellPattern::EDGE:
      return isEdge;
    case CellPattern::NOTEDGE:
      return !isEdge;
    default:
      return false;
  }
}

}  // namespace game

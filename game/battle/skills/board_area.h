// The halves and rings of the board that skills speak of.
#pragma once

#include "game/battle/board/cell_filter.h"
#include "game/definitions/board_location.h"

namespace game {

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

#include "game/battle/board/flip_lines.h"

#include <algorithm>
#include <stdexcept>

#include "game/battle/board/cell.h"

namespace game {

void FlipLineList::RegisterHead(GameBoardCellModel& head) {
  if (head.IsEmpty()) throw std::logic_error("can't register the head since the region is unknown.");
  head_ = &head;
}

bool FlipLineList::Flipped(Location location) const {
  return std::ranges::any_of(Flips(), [&](CellPtr cell) { return cell->Location() == location; });
}

void FlipLineList::AddLine(int dx, int dy, CellPtr tail) {
  FlipLine& line = lines_.at(lineCount_++);
  line.Dx = dx;
  line.Dy = dy;
  line.Tail = tail;
}

void FlipLineList::AddCell(CellPtr cell) {
  FlipLine& line = lines_.at(lineCount_ - 1);
  line.cells_.at(line.count_++) = cell;
  flips_.at(flipCount_++) = cell;
}

}  // namespace game

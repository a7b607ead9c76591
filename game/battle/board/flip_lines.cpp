/*
 * Stores what one placement encloses in arrays of fixed size. AddLine opens a line, and AddCell
 * puts a cell both there and in the flat list that Flips shows. The at() calls throw
 * std::out_of_range past 8 lines, 4 cells in a line or 32 flips.
 */
#include "game/battle/board/flip_lines.h"

#include <algorithm>
#include <array>
#include <stdexcept>

#include "engine/base/decimal.h"
#include "game/battle/board/cell.h"

namespace game {

bool FlipLine::Contains(Location location) const {
  return std::ranges::any_of(Cells(), [&](CellPtr cell) { return cell->Location() == location; });
}

std::vector<CellPtr> FlipLineList::AllCells() const {
  std::vector<CellPtr> cells;
  if (head_) cells.push_back(head_);
  for (const FlipLine& line : Lines()) {
    cells.insert(cells.end(), line.Cells().begin(), line.Cells().end());
    if (line.Tail) cells.push_back(line.Tail);
  }
  return cells;
}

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
  // Without an earlier AddLine the index wraps round to a huge value and at() throws.
  FlipLine& line = lines_.at(lineCount_ - 1);
  line.cells_.at(line.count_++) = cell;
  flips_.at(flipCount_++) = cell;
}

const Decimal& FlipBonusOf(std::size_t flips) {
  static const std::array<Decimal, 13> Bonus = {
      0.833333333333333_d, 1_d,         1.2_d,        1.44_d,        1.728_d,        2.0736_d,        2.48832_d,
      2.985984_d,          3.5831808_d, 4.29981696_d, 5.159780352_d, 6.1917364224_d, 7.43008370688_d,
  };
  // The index is the number of flips: 0 gives 1 / 1.2, 1 gives 1, 3 gives 1.44. More than 12
  // throws std::out_of_range.
  return Bonus.at(flips);
}

}  // namespace game

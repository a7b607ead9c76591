// What a placement encloses: the placed cell, and a line of opposing pieces for each direction that encloses some.
#pragma once

#include <array>
#include <cstddef>
#include <span>
#include <vector>

#include "game/battle/fwd.h"
#include "game/definitions/battles/board_location.h"

namespace game {

using CellPtr = GameBoardCellModel*;  // a cell of the board, which outlives the action

struct FlipLine {
  int Dx = 0;
  int Dy = 0;
  CellPtr Tail = nullptr;  // the piece of the placing side that closes the line

  std::span<const CellPtr> Cells() const { return {cells_.data(), count_}; }  // nearest to the placed piece first
  bool Contains(Location location) const;                                     // among the enclosed pieces

 private:
  friend class FlipLineList;
  std::array<CellPtr, 4> cells_{};
  std::size_t count_ = 0;
};

class FlipLineList {
 public:
  CellPtr Head() const { return head_; }  // null in a mere test
  void RegisterHead(GameBoardCellModel& head);
  std::span<const FlipLine> Lines() const { return {lines_.data(), lineCount_}; }
  std::span<const CellPtr> Flips() const { return {flips_.data(), flipCount_}; }  // the enclosed pieces, line by line
  std::vector<CellPtr> AllCells() const;  // the placed cell, then each line with the piece that closes it
  bool IsEmpty() const { return lineCount_ == 0; }
  bool Flipped(Location location) const;

  // Starts a line; its cells follow, nearest first.
  void AddLine(int dx, int dy, CellPtr tail);
  void AddCell(CellPtr cell);

 private:
  CellPtr head_ = nullptr;
  std::array<FlipLine, 8> lines_{};
  std::size_t lineCount_ = 0;
  std::array<CellPtr, 32> flips_{};
  std::size_t flipCount_ = 0;
};

// What enclosing so many pieces multiplies the attack by: 1.2 to the power of one less.
const Decimal& FlipBonusOf(std::size_t flips);

}  // namespace game

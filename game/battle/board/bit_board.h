// The pieces on the 6 x 6 board as bits: which cells can be placed on, and what a placement encloses. A row takes eight
// bits, two of them always empty, so that a shift never leads into the next row.
#pragma once

#include <bit>
#include <cstdint>

#include "game/definitions/battles/board_location.h"

namespace game {

using CellBits = std::uint64_t;

constexpr int BitIndex(int col, int row) {
  return col + row * 8;
}
constexpr CellBits BitOf(Location location) {
  return CellBits{1} << BitIndex(location.Col, location.Row);
}

inline constexpr CellBits AllCellBits = 0x00003F3F3F3F3F3F;

// The eight directions in which a placement looks, as bit distances: the order decides that of the flip lines.
struct FlipDirection {
  int Dx, Dy;
  constexpr int Distance() const { return Dx + Dy * 8; }
};
inline constexpr FlipDirection FlipDirections[8] = {{-1, -1}, {0, -1}, {1, -1}, {-1, 0},
                                                    {1, 0},   {-1, 1}, {0, 1},  {1, 1}};

constexpr CellBits Shifted(CellBits bits, int distance) {
  return (distance > 0 ? bits << distance : bits >> -distance) & AllCellBits;
}

// The pieces of `opponent` that a piece of `own` at `cell` would enclose in one direction.
constexpr CellBits EnclosedInDirection(CellBits own, CellBits opponent, CellBits cell, int distance) {
  CellBits line = Shifted(cell, distance) & opponent;
  for (int i = 0; i < 3; ++i) line |= Shifted(line, distance) & opponent;  // a line encloses four pieces at the most
  return Shifted(line, distance) & own ? line : 0;
}

// The cells of `empty` on which a piece of `own` encloses something.
constexpr CellBits Puttable(CellBits own, CellBits opponent, CellBits empty) {
  CellBits cells = 0;
  for (const FlipDirection& direction : FlipDirections) {
    const int distance = direction.Distance();
    CellBits line = Shifted(own, distance) & opponent;
    for (int i = 0; i < 3; ++i) line |= Shifted(line, distance) & opponent;
    cells |= Shifted(line, distance) & empty;
  }
  return cells;
}

// Calls `act` with the location of each bit, row by row.
template <class Act>
constexpr void ForEachCell(CellBits bits, Act&& act) {
  for (; bits; bits &= bits - 1) {
    const int index = std::countr_zero(bits);
    act(Location{index % 8, index / 8});
  }
}

}  // namespace game

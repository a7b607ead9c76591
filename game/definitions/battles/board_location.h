// Places on the board of 6 x 6 cells.
#pragma once

#include <array>
#include <optional>
#include <string>
#include <string_view>

#include "engine/base/describe.h"
#include "game/base/names.h"

namespace game {

struct Location {
  static constexpr int Width = 6;
  static constexpr int Height = 6;
  static constexpr int Cells = Width * Height;

  int Col = 0;
  int Row = 0;

  static constexpr Location At(int index) { return {index % Width, index / Width}; }

  constexpr bool IsOnBoard() const { return Col >= 0 && Col < Width && Row >= 0 && Row < Height; }
  constexpr int Index() const { return Col + Row * Width; }  // of a place on the board
  constexpr bool operator==(const Location&) const = default;

  std::string ToString() const;  // "[2,5]"

  // The eight neighbours, row by row, those off the board included.
  constexpr std::array<Location, 8> GetAround() const {
    return {{{Col - 1, Row - 1},
             {Col, Row - 1},
             {Col + 1, Row - 1},
             {Col - 1, Row},
             {Col + 1, Row},
             {Col - 1, Row + 1},
             {Col, Row + 1},
             {Col + 1, Row + 1}}};
  }

  void Describe(Members& m) { m("Col", Col)("Row", Row); }
};

// "A1" is column 0, row 0, "D3" column 3, row 2. Nothing for any other text.
std::optional<Location> ToBoardLocation(std::string_view s);

}  // namespace game

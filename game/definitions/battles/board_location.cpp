/*
 * Converts board places to text and reads them from text, in two different notations: column 2,
 * row 5 is written "[2,5]" but read from "C6".
 */
#include "game/definitions/battles/board_location.h"

#include "engine/base/number_text.h"

namespace game {

std::string Location::ToString() const {
  return "[" + NumberText(Col) + "," + NumberText(Row) + "]";
}

std::optional<Location> ToBoardLocation(std::string_view s) {
  if (s.size() != 2) return std::nullopt;
  // Characters outside A to F and 1 to 6 give numbers off the board and are refused below; lower
  // case is among them, as 'a' gives column 32.
  const Location location{s[0] - 'A', s[1] - '1'};
  return location.IsOnBoard() ? std::optional(location) : std::nullopt;
}

}  // namespace game

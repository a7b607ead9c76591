// Where a cell stands in a table.
#pragma once

#include <compare>

namespace game {

struct IndexPath {
  int Section = 0, Index = 0;
  friend auto operator<=>(const IndexPath&, const IndexPath&) = default;
};

}  // namespace game

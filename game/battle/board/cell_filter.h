// Which cells a skill may pick: those in a part of the board or in a pattern around a centre, and of a kind.
#pragma once

#include <optional>
#include <vector>

#include "game/battle/fwd.h"
#include "game/battle/skills/skill_words.h"
#include "game/definitions/battles/board_location.h"
#include "game/definitions/battles/cell_kind.h"

namespace game {

// Keeps cells in their order.
class CellFilter {
 public:
  explicit CellFilter(const JsonNode& param);  // "pick" or "pic_pattern", and "cell_from"
  CellFilter(CellPattern pattern, CellKind kind) : pattern_(pattern), kind_(std::move(kind)) {}

  std::vector<const GameBoardCellModel*> Filter(std::vector<const GameBoardCellModel*> cells, Region skillRegion,
                                                std::optional<Location> center, const GameBoardModel& board) const;

  CellPattern Pattern() const { return pattern_; }

  // The cells of `board` that lie in the pattern; ring and rest of the board as much as halves of it.
  static bool IsInPattern(CellPattern pattern, Location cell, Region skillRegion, std::optional<Location> center,
                          const GameBoardModel& board);

 private:
  CellPattern pattern_;
  CellKind kind_;
};

}  // namespace game

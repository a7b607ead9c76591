/*
 * Narrows a list of cells to those a skill may pick. The constructor reads a pattern and a kind
 * from the skill's JSON, and Filter drops each cell that fails either test. IsInPattern is static,
 * so a pattern can be tested without building a filter.
 */
#include "game/battle/board/cell_filter.h"

#include <algorithm>
#include <cstdlib>
#include <string>

#include "game/battle/board/board.h"
#include "game/battle/skills/board_area.h"
#include "game/definitions/battles/battle_campaign.h"
#include "game/definitions/skills/skill_param.h"

namespace game {
namespace {

CellPattern PatternOf(const JsonNode& param) {
  // "pick" wins when both keys are given; with neither, the pattern is ALL.
  if (const auto pick = SkillParamParser::Parse<CellPattern>("pick", param)) return *pick;
  return SkillParamParser::Parse<CellPattern>("pic_pattern", param, CellPattern::ALL);
}

bool IsNeighbor(Location a, Location b) {
  return a != b && std::abs(a.Col - b.Col) <= 1 && std::abs(a.Row - b.Row) <= 1;
}

}  // namespace

CellFilter::CellFilter(const JsonNode& param)
    : pattern_(PatternOf(param)),
      kind_(BattleCampaign::CellKindOf(SkillParamParser::Parse<std::string>("cell_from", param, "all"))) {}

// Patterns around a centre match nothing without one. The centre itself belongs to CROSS and X but
// not to AROUND. For X both distances must be equal: from (3, 3), the cell (5, 1) matches as 2 ==
// 2, while (5, 2) does not as 2 != 1.
bool CellFilter::IsInPattern(CellPattern pattern, Location cell, Region skillRegion, std::optional<Location> center,
                             const GameBoardModel& board) {
  switch (pattern) {
    case CellPattern::VERTICAL:
      return center && cell.Col == center->Col;
    case CellPattern::HORIZONTAL:
      return center && cell.Row == center->Row;
    case CellPattern::AROUND:
      return center && IsNeighbor(cell, *center);
    case CellPattern::CROSS:
      return center && (cell.Col == center->Col || cell.Row == center->Row);
    case CellPattern::X:
      return center && std::abs(cell.Col - center->Col) == std::abs(cell.Row - center->Row);
    case CellPattern::NEIGHBOR: {
      const auto around = cell.GetAround();
      // The board test comes first, so BitOf is not asked for a place off the board.
      return std::ranges::any_of(
          around, [&](Location other) { return other.IsOnBoard() && (board.Pieces(skillRegion) & BitOf(other)); });
    }
    default:
      return IsInArea(cell, pattern);
  }
}

std::vector<const GameBoardCellModel*> CellFilter::Filter(std::vector<const GameBoardCellModel*> cells,
                                                          Region skillRegion, std::optional<Location> center,
                                                          const GameBoardModel& board) const {
  std::erase_if(cells, [&](const GameBoardCellModel* cell) {
    return !IsInPattern(pattern_, cell->Location(), skillRegion, center, board) ||
           !kind_.IsMatch(cell->Facts(), skillRegion);
  });
  return cells;
}

}  // namespace game

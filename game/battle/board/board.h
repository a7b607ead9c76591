// The battle board: 36 cells, the rule of placing and flipping, and what the rules ask about the pieces.
#pragma once

#include <array>
#include <optional>
#include <vector>

#include "game/battle/board/bit_board.h"
#include "game/battle/board/cell.h"
#include "game/battle/board/flip_lines.h"

namespace game {

class GameBoardModel {
 public:
  static constexpr int COLS = Location::Width;
  static constexpr int ROWS = Location::Height;

  GameBoardModel();                                // empty cells
  explicit GameBoardModel(const JsonNode& board);  // {"b":[36 cells]}; the standard board for a null node
  GameBoardModel(const GameBoardModel& other);
  GameBoardModel& operator=(const GameBoardModel& other);

  // Row by row.
  std::array<GameBoardCellModel, Location::Cells>& AllCells() { return cells_; }
  const std::array<GameBoardCellModel, Location::Cells>& AllCells() const { return cells_; }

  // Throws for a place that is not on the board.
  GameBoardCellModel& GetCellByLocation(Location location);
  const GameBoardCellModel& GetCellByLocation(Location location) const;

  // --- placing
  FlipLineList TestPuttingPiece(Region region, Location location);  // what a piece would enclose
  CellBits PuttableBits(Region region) const { return Puttable(Pieces(region), Pieces(Other(region)), EmptyBits()); }
  std::vector<Location> PuttableCells(Region region) const;
  bool HasPuttableCell(Region region) const { return PuttableBits(region) != 0; }

  // Places the piece and flips what it encloses; throws InvalidPlaceException and changes nothing when it may not.
  FlipLineList PutPiece(Region region, const BattleCardPtr& card, Location location);
  void Undo(const FlipLineList& fList);  // turns the enclosed pieces back; the placed piece stays

  // --- pieces
  CellBits Pieces(Region region) const {
    return region == Region::BLACK   ? black_
           : region == Region::WHITE ? white_
           : region == Region::BOTH  ? black_ | white_
                                     : 0;
  }
  CellBits EmptyBits() const { return AllCellBits & ~(black_ | white_ | holes_); }
  int CountPieces(Region region) const { return std::popcount(Pieces(region)); }
  bool CompleteOccupation(Region region) const { return Pieces(Other(region)) == 0; }
  std::vector<const GameBoardCellModel*> FilledCells() const;
  std::vector<const GameBoardCellModel*> GetRegionCells(Region region) const;  // UNKNOWN: empty cells and holes
  std::vector<const GameBoardCellModel*> EmptyCells() const;                   // without holes
  int DetectAroundCellWithCondition(Location location, Region targetRegion, Tribe targetTribe) const;

  // Copies of the cells that held a piece when the current action began.
  std::vector<GameBoardCellModel> FilledCells_AtTurnStart;
  std::vector<GameBoardCellModel> CopyFilledCells() const;

  std::vector<GameBoardCellModel*> GimmicCells();
  void RemoveHeat(std::string_view uqId);

  friend bool operator==(const GameBoardModel& a, const GameBoardModel& b) { return a.cells_ == b.cells_; }

  void Describe(Members& m);

 private:
  friend class GameBoardCellModel;

  static Region Other(Region region) { return region == Region::BLACK ? Region::WHITE : Region::BLACK; }
  void Moved(Location location, Region region);  // a cell's piece has come, gone or changed sides
  void Attach();                                 // makes the cells this board's, and counts their pieces

  std::array<GameBoardCellModel, Location::Cells> cells_;
  CellBits black_ = 0;
  CellBits white_ = 0;
  CellBits holes_ = 0;
};

// Places by their geometry alone.
namespace GameBoardUtils {
bool IsCorner(Location location);
bool IsEdge(Location location);  // not a corner
bool IsEmptyEdge(const GameBoardModel& gameBoard, Location location);
bool IsCornerAround(Location location);
}  // namespace GameBoardUtils

}  // namespace game

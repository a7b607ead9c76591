// The board's rule of enclosing pieces, and the ids in which placements travel.
#include "game/battle/board/board.h"

#include <gtest/gtest.h>

#include <random>
#include <string>

#include "game/battle/board/invalid_place_exception.h"
#include "game/battle/board/place_command.h"
#include "game/battle/states/elemental_zone.h"
#include "game/battle/states/horoscope_service.h"
#include "tests/support/battle_fixture.h"

namespace game {
namespace {

// Pieces and holes at random.
GameBoardModel RandomBoard(std::mt19937& random) {
  GameBoardModel board;
  for (GameBoardCellModel& cell : board.AllCells()) {
    // 0 makes a hole, 1 and 3 a black piece, 2 and 4 a white one, and 5 to 7 leave the cell empty.
    const unsigned kind = random() % 8;
    if (kind == 0) cell = GameBoardCellModel(cell.Location(), true);
    if (kind >= 5) continue;
    if (kind > 0) cell.SetRegion(kind % 2 ? Region::BLACK : Region::WHITE);
  }
  return GameBoardModel(board);
}

// The rule as one would play it with a finger on the board.
std::vector<Location> EnclosedOneByOne(const GameBoardModel& board, Region side, Location placed) {
  const Region opponent = side == Region::BLACK ? Region::WHITE : Region::BLACK;
  std::vector<Location> all;
  for (const FlipDirection& direction : FlipDirections) {
    std::vector<Location> line;
    for (Location at{placed.Col + direction.Dx, placed.Row + direction.Dy};
         at.Col >= 0 && at.Row >= 0 && at.Col < GameBoardModel::COLS && at.Row < GameBoardModel::ROWS;
         at = {at.Col + direction.Dx, at.Row + direction.Dy}) {
      const Region found = board.GetCellByLocation(at).Region();
      // An own piece takes the line into the result and then, not being the opponent's, also ends
      // the walk. An empty cell, a hole or the edge ends it too, but the line gathered so far is
      // dropped.
      if (found == side) all.insert(all.end(), line.begin(), line.end());
      if (found != opponent) break;
      line.push_back(at);
    }
  }
  return all;
}

TEST(Board, EnclosesWhatStepwiseSearchFinds) {
  // The standard fixes the numbers of mt19937 for a seed, so each run sees the same 300 boards.
  std::mt19937 random(20);
  int placements = 0;
  for (int i = 0; i < 300; ++i) {
    GameBoardModel board = RandomBoard(random);
    for (Region side : {Region::BLACK, Region::WHITE}) {
      std::vector<Location> puttable;
      for (const GameBoardCellModel& cell : board.AllCells()) {
        if (cell.IsHole()) continue;
        const std::vector<Location> expected = EnclosedOneByOne(board, side, cell.Location());
        std::vector<Location> flips;
        // Taken cells are asked about as well: the lines depend only on the neighbours, and
        // whether the cell is free is a separate condition for PuttableCells.
        const FlipLineList lines = board.TestPuttingPiece(side, cell.Location());
        for (const CellPtr flip : lines.Flips()) flips.push_back(flip->Location());
        // Compares the order too: direction by direction, and outwards from the placed piece
        // within each.
        ASSERT_EQ(flips, expected);
        if (cell.IsEmpty() && !expected.empty()) puttable.push_back(cell.Location());
      }
      ASSERT_EQ(board.PuttableCells(side), puttable);
      placements += static_cast<int>(puttable.size());
    }
  }
  // Guards against boards so poor in placements that the comparisons above would mean little.
  EXPECT_GT(placements, 1000);
}

TEST(Board, RefusedPlacementChangesNothing) {
  // An empty node gives the board with its opening pieces, one of them on {2, 2}.
  GameBoardModel board{JsonNode()};
  const GameBoardModel before = board;
  const BattleCardPtr card = TestBattle().Player().AllCards.front();
  for (Location cell : {Location{2, 2}, Location{0, 0}}) {  // taken; encloses nothing
    EXPECT_THROW(board.PutPiece(Region::BLACK, card, cell), InvalidPlaceException);
  }
  // Column 6 is off the board. Here another exception than InvalidPlaceException will do, but the
  // board must stay unchanged as well.
  EXPECT_THROW(board.PutPiece(Region::BLACK, card, {6, 0}), std::exception);
  EXPECT_EQ(board, before);
}

TEST(Board, UndoTurnsBackAllButThePlacedPiece) {
  GameBoardModel board{JsonNode()};
  const Location cell = board.PuttableCells(Region::BLACK).front();
  const int white = board.CountPieces(Region::WHITE);
  const FlipLineList lines = board.PutPiece(Region::BLACK, TestBattle().Player().AllCards.front(), cell);
  // An opening placement encloses just one piece.
  EXPECT_EQ(board.CountPieces(Region::WHITE), white - 1);
  // Turns back the enclosed pieces only. Whoever wants the earlier board must also empty the
  // placed cell.
  board.Undo(lines);
  EXPECT_EQ(board.CountPieces(Region::WHITE), white);
  EXPECT_EQ(board.GetCellByLocation(cell).Region(), Region::BLACK);
}

TEST(PieceId, KeepsTheChoicesMadeForACard) {
  PlaceCommandUqIdCreator id("c0012");
  id.AddSoul(false);
  id.AddTwin("c0013");
  id.AddRedraw({0, 2});
  id.AddElementTranfer(ElementalZoneType::Midori);
  id.AddHoroscopeStatus(HoroscopeStatus::NOCTURNAL);
  id.AddSoul(true);  // another choice takes the first one's place
  // The new soul choice stands where the first one stood, not at the end where it was added last.
  // Lists such as the redraw slots repeat the # before each value.
  EXPECT_EQ(id.UqId, "c0012@soul#3@twin#c0013@redraw#0#2@element#3@horoscope#n");

  const PlaceCommandUqIdParser read(id.UqId);
  EXPECT_EQ(read.UqId, "c0012");
  EXPECT_EQ(read.TwinChildId, "c0013");
  EXPECT_TRUE(read.IsSoul3);
  EXPECT_EQ(read.RedrawTargetSlots, (std::vector{0, 2}));
  EXPECT_EQ(read.Element, ElementalZoneType::Midori);
  EXPECT_EQ(read.HoroscopeStatus, HoroscopeStatus::NOCTURNAL);

  // A choice without its value and a slot that is not a number are refused rather than skipped.
  for (const char* broken : {"c0012@soul", "c0012@redraw#x"})
    EXPECT_THROW(PlaceCommandUqIdParser{broken}, std::exception);
}

}  // namespace
}  // namespace game

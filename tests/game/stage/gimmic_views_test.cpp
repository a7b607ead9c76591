// Pieces that stand on the board before the first turn.
#include "game/stage/board/gimmic_views.h"

#include <gtest/gtest.h>

#include "engine/base/crash_report.h"
#include "game/stage/board/board_view.h"
#include "game/stage/board/game_piece.h"
#include "game/stage/pools/battle_pools.h"
#include "tests/game/stage/stage_harness.h"
#include "tests/support/battle_fixture.h"

namespace game {
namespace {

TEST(GimmicViews, StandWithTheirCardsOnce) {
  constexpr Location PLAYERS{0, 0}, OPPONENTS{5, 5};
  GameBoardModel board = TestBattle::Flat();
  board.GetCellByLocation(PLAYERS).GimmicIndex = 115;
  board.GetCellByLocation(OPPONENTS).GimmicIndex = 15;
  TestBattle battle(TestBattle::CardIds(16, "c21"), TestBattle::CardIds(16, "c07"), board);
  StageHarness harness;
  // Reports are cleared before the models are set up and read after the harness has closed, so
  // trouble in setting up, playing or closing fails the test.
  ClearCrashReports();
  // The models come before the stage is built: the loop below expects the pieces and characters to
  // stand there before the views routine has played.
  Gimmic::SetupGimmicModels(battle.Game, &Gimmic::Presentation());
  ASSERT_TRUE(harness.Build(battle.Game));

  for (Location location : {PLAYERS, OPPONENTS}) {
    const GameBoardCellView& cell = *GameBoardView::CellAt(location);
    // The lines below follow the piece's pointer, so a missing one has to end the test.
    ASSERT_TRUE(cell.HasPiece());
    EXPECT_TRUE(cell.Piece()->Object().ActiveInHierarchy());
    EXPECT_EQ(cell.Piece()->CardUqId, battle.Board().GetCellByLocation(location).CardUqID());
    EXPECT_EQ(cell.Piece()->Region(), battle.Board().GetCellByLocation(location).Region());
    EXPECT_NE(cell.Chara(), nullptr);
  }
  // Counted once the pieces stand. Playing the views afterwards must end within 0.1 seconds and
  // borrow nothing more, or the pieces would be there twice.
  const int borrowed = BattleObjectPool::ObjectsInUse();
  EXPECT_TRUE(harness.Play(Gimmic::SetupGimmicViews(battle.Game), 0.1f));
  EXPECT_EQ(BattleObjectPool::ObjectsInUse(), borrowed);
  harness.Close();
  for (const CrashReport& report : CrashReports()) ADD_FAILURE() << report.message;
}

}  // namespace
}  // namespace game

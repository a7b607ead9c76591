/*
 * Lets the computer play a battle to its end for both sides and checks the outcome. The simulator
 * asks a search function for each move, places it in the battle it was given and goes on until it
 * reports FINISH or ERROR. Searches may finish at once or over several frames; in the second case
 * Simulate returns early and the frame loop carries the work on. The final result is kept in the
 * simulator, not in the battle.
 */
#include "game/battle/opponent/battle_simulator.h"

#include <gtest/gtest.h>

#include "engine/base/crash_report.h"
#include "engine/run/frame_loop.h"
#include "game/battle/board/battle.h"
#include "game/battle/opponent/game_ai.h"
#include "game/battle/opponent/legacy_ai_worker.h"
#include "game/battle/setup/game_initiative.h"
#include "tests/support/battle_fixture.h"

namespace game {
namespace {

// Runs the whole search before it completes, so Simulate can finish within one call. Seeding with
// the turn count makes a battle repeatable.
Task<PlaceCommand> Search(const GameMaster& battle) {
  co_return LegacyAIWorker(battle, false, LegacyRandom(battle.TurnCount)).DoWork();
}

TEST(BattleSimulator, PlaysToTheEndAndLeavesTheBattlesOwnResult) {
  ClearCrashReports();
  int won = 0;
  for (int seed = 1; seed <= 20; ++seed) {
    TestBattle battle(TestBattle::SampleDecks{seed});
    BattleSimulator simulator(battle.Game, true, Search);
    simulator.Simulate();
    ASSERT_EQ(simulator.Status(), SimulatorState::FINISH) << "seed " << seed;
    EXPECT_EQ(battle.Game.Battle->Result, BattleResult::UNKNOWN);
    // The pieces were placed in this very battle, so judging its last position now must give the
    // simulator's own result.
    EXPECT_TRUE(battle.Game.UpdateBattleResult(false));
    EXPECT_EQ(simulator.Result(), battle.Game.Battle->Result);
    won += simulator.Result() == BattleResult::WIN;
  }
  // Of 20 battles the player must win 3 to 17, so neither side may be favoured by the simulation
  // as such.
  EXPECT_GT(won, 2);
  EXPECT_LT(won, 18);
  EXPECT_TRUE(CrashReports().empty()) << CrashReports().front().message;
}

TEST(BattleSimulator, WaitsForSearchesOnOtherThreads) {
  FrameLoop loop(2);
  TestBattle battle(TestBattle::SampleDecks{3});
  const GameAI ai(GameMode::QUEST, false, nullptr);
  // The search refers to ai, which is declared first and therefore outlives the simulator.
  BattleSimulator simulator(battle.Game, true, [&](const GameMaster& game) { return ai.PutPiece(game); });
  simulator.Simulate();
  EXPECT_EQ(simulator.Status(), SimulatorState::WORKING);
  while (simulator.Status() == SimulatorState::WORKING) loop.Frame();
  EXPECT_EQ(simulator.Status(), SimulatorState::FINISH);
}

TEST(BattleSimulator, PassesWithoutACellOrACard) {
  TestBattle battle;
  // On the emptied board WHITE at A1 and BLACK at B1 leave one move: WHITE on C1 takes B1. The
  // player, who is BLACK, must pass in turn 1, so the search is first asked in turn 2, and no card
  // is drawn before that.
  for (GameBoardCellModel& cell : battle.Board().AllCells()) cell.SetRegion(Region::UNKNOWN);
  battle.Board().GetCellByLocation({0, 0}).SetRegion(Region::WHITE);  // only WHITE can place, on C1
  battle.Board().GetCellByLocation({1, 0}).SetRegion(Region::BLACK);
  int askedAt = 0;
  BattleSimulator simulator(battle.Game, true, [&](const GameMaster& game) {
    if (!askedAt) askedAt = game.TurnCount;
    return Search(game);
  });
  simulator.Simulate();
  EXPECT_EQ(askedAt, 2);
  EXPECT_EQ(battle.Game.DrawnTurn.front(), 2);
  EXPECT_EQ(simulator.Status(), SimulatorState::FINISH);
  EXPECT_EQ(simulator.Result(), BattleResult::LOSE);  // no black piece is left

  TestBattle empty;  // nobody has a card
  for (BattleDeck* deck : {&empty.Player(), &empty.Opponent()}) {
    deck->BackStage.RemoveAll();
    deck->RestCards.clear();
  }
  // Cells are free but neither side can ever play a card, so the simulator has to give up with an
  // error instead of passing forever.
  BattleSimulator endless(empty.Game, true, Search);
  endless.Simulate();
  EXPECT_EQ(endless.Status(), SimulatorState::ERROR);
}

TEST(BattleSimulator, StopsAtAFailure) {
  ClearCrashReports();
  TestBattle battle;
  BattleSimulator cheated(battle.Game, true, [](const GameMaster&) -> Task<PlaceCommand> {
    PlaceCommand command;
    // The opponent's card in the player's turn: the battle refuses it, and the report names the
    // card.
    command.Place(0, 0, "e01", 0);
    co_return command;
  });
  cheated.Simulate();
  EXPECT_EQ(cheated.Status(), SimulatorState::ERROR);
  ASSERT_EQ(CrashReports().size(), 1u);
  EXPECT_EQ(CrashReports().front().keys.at("PutPiece"), "e01");

  BattleSimulator failing(battle.Game, true, [](const GameMaster&) -> Task<PlaceCommand> {
    throw std::runtime_error("no idea");
    // Never reached, yet needed: it makes the lambda a coroutine, so the exception ends up in the
    // task instead of leaving the call.
    co_return PlaceCommand();
  });
  failing.Simulate();
  EXPECT_EQ(failing.Status(), SimulatorState::ERROR);
}

}  // namespace
}  // namespace game

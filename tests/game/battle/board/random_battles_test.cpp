// Whole battles of the sample cards, played at random: what must hold whatever the cards do.
#include <gtest/gtest.h>

#include <string>

#include "engine/base/crash_report.h"
#include "engine/base/snapshot.h"
#include "game/base/numbers/legacy_random.h"
#include "game/battle/board/board.h"
#include "game/definitions/cards/card.h"
#include "tests/support/battle_fixture.h"

namespace game {
namespace {

// The cast is needed because WriteSnapshot takes the battle by non-const reference. ReadSnapshot
// has to be given the same StoredTypes to read the text back.
std::string Snapshot(const GameMaster& battle) {
  return WriteSnapshot(const_cast<GameMaster&>(battle), GameMaster::StoredTypes());
}

// Holds the turn, the HP, the hands in order and the board. A difference elsewhere in the state
// shows only once it affects one of these.
std::string Summary(const GameMaster& battle) {
  std::string text = std::to_string(battle.TurnCount);
  for (const BattleDeck* deck : {battle.PlayersDeck.get(), battle.OpponentsDeck.get()}) {
    text += " HP " + std::to_string(deck->CurrentHP) + "/" + std::to_string(deck->TotalHP) + ":";
    for (const BattleCardPtr& card : deck->BackStage.AllEntries()) text += " " + card->UqId;
  }
  for (const GameBoardCellModel& cell : battle.Board().AllCells()) {
    if (cell.Col() == 0) text += "\n";
    text += cell.ToDebugString() + std::string(cell.HasCard() ? cell.CardUqID() : "") + " ";
  }
  return text;
}

// All turns of a random battle.
std::string Play(GameMaster& battle, int seed) {
  LegacyRandom random(seed);
  std::string turns = Summary(battle);
  while (PlayRandomTurn(battle, random)) {
    // Turns a battle that goes on forever into a failed test instead of a hanging one.
    if (battle.TurnCount > 200) throw std::logic_error("the battle does not end");
    turns += "\n" + Summary(battle);
  }
  // The call that returned false may still have changed the battle, so its final state is added as
  // well.
  return turns + "\n" + Summary(battle);
}

// Tries every card of the hand on every cell.
int SimulateAll(const GameMaster& battle) {
  int tried = 0;
  const Region side = battle.CurrentRegion();
  for (const BattleCardPtr& card : battle.GetBackStage(side).AllEntries()) {
    for (Location cell : battle.Board().PuttableCells(side)) {
      // Gets a copy of the card, so that what the trial does to it does not reach the one in the
      // hand.
      battle.PutPiece_Simulation(side, card->Clone(), cell);
      ++tried;
    }
  }
  return tried;
}

// Each of the sample decks against each other one.
TestBattle::SampleDecks DecksFor(int seed) {
  constexpr std::string_view Names[] = {"player", "enemy", "fighters", "tricksters", "keepers", "seasons", "stars"};
  // The second deck is 1 to 6 places further on, so no deck meets itself, and 42 seeds in a row
  // give each ordered pair once. Seed 15 gives 15 % 7 = 1, enemy, against (15 + 1 + 2) % 7 = 4,
  // keepers.
  return {seed, Names[seed % std::size(Names)], Names[(seed + 1 + seed / 7 % 6) % std::size(Names)]};
}

// A thousand battles, in parts that run side by side.
class ManyBattles : public testing::TestWithParam<int> {};
// Offsets of the seeds: 1 to 125, 126 to 250 and so on up to 500, each played twice. They must
// stay as far apart as the loop below is long, or seeds would be repeated or left out.
INSTANTIATE_TEST_SUITE_P(Hundreds, ManyBattles, testing::Values(0, 125, 250, 375));

TEST_P(ManyBattles, EndWithoutErrorsAndAlikeForOneSeed) {
  ClearCrashReports();
  for (int seed = GetParam() + 1; seed <= GetParam() + 125; ++seed) {
    TestBattle first(DecksFor(seed)), second(DecksFor(seed));
    ASSERT_EQ(Play(first.Game, seed), Play(second.Game, seed)) << "seed " << seed;
  }
  // The message is put together only if the check fails, so front() is not called on an empty
  // list.
  EXPECT_TRUE(CrashReports().empty()) << CrashReports().front().message;
}

TEST(RandomBattles, TrialPlacementsLeaveTheBattleAsItWas) {
  int tried = 0;
  for (int seed = 1; seed <= 10; ++seed) {
    TestBattle battle(DecksFor(seed));
    LegacyRandom random(seed);
    do {
      // Drawn before the snapshot is taken, so that the trials have a full hand and the draw
      // itself does not count as a change.
      if (!battle.Game.IsAlreadyDrawnThisTurn()) battle.Draw();
      const std::string before = Snapshot(battle.Game);
      tried += SimulateAll(battle.Game);
      ASSERT_EQ(before, Snapshot(battle.Game)) << "seed " << seed << ", turn " << battle.Game.TurnCount;
    } while (battle.PlayRandomTurn(random));
  }
  EXPECT_GT(tried, 1000);
}

TEST(RandomBattles, AStoredBattleGoesOnAlike) {
  for (int seed = 1; seed <= 20; ++seed) {
    TestBattle battle(DecksFor(seed));
    LegacyRandom random(seed);
    // Stores the battle after 0 to 11 turns, depending on the seed; seed 12 stores it before its
    // first turn.
    for (int turn = 0; turn < seed % 12; ++turn) battle.PlayRandomTurn(random);
    TestBattle resumed(DecksFor(seed));
    ReadSnapshot(Snapshot(battle.Game), resumed.Game, GameMaster::StoredTypes());
    // Play starts a new random sequence from the seed for both, so the choices agree although the
    // one used above has already moved on.
    EXPECT_EQ(Play(battle.Game, seed), Play(resumed.Game, seed)) << "seed " << seed;
  }
}

}  // namespace
}  // namespace game

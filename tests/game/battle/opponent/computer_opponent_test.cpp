/*
 * Checks how the computer picks a card and a cell, from the bare search up to the choice between
 * script, book and search. LegacyAIWorker weighs the moves of the side on turn, and GameAI puts
 * guided moves before it where the mode has them. Most tests build a small position, draw, and
 * then compare the chosen piece's id, since the hand must be filled before a choice is asked for.
 * The last one reads choices that are written into such an id.
 */
#include <gtest/gtest.h>

#include <stdexcept>

#include "engine/base/crash_report.h"
#include "engine/base/snapshot.h"
#include "engine/run/frame_loop.h"
#include "game/base/numbers/legacy_random.h"
#include "game/battle/board/battle_model.h"
#include "game/battle/board/invalid_place_exception.h"
#include "game/battle/opponent/game_ai.h"
#include "game/battle/opponent/legacy_ai_worker.h"
#include "game/battle/setup/game_initiative.h"
#include "game/definitions/cards/card.h"
#include "tests/support/battle_fixture.h"

namespace game {
namespace {

// A new worker with a fixed seed each time, so the same position gives the same choice.
PlaceCommand Choice(const TestBattle& battle, bool hasCustomOrder = false, int seed = 1) {
  return LegacyAIWorker(battle.Game, hasCustomOrder, LegacyRandom(seed)).DoWork();
}

std::string ChosenCard(const TestBattle& battle, bool hasCustomOrder = false) {
  return Choice(battle, hasCustomOrder).UqId;
}

TEST(ComputerOpponent, ChoosesWhatHelpsNow) {
  TestBattle battle({"c01", "c02"});  // a buff, a heal, and two cards without skills
  battle.Draw();
  EXPECT_EQ(ChosenCard(battle), "p03");  // nothing to heal; of equals the first
  // At a fifth of the full HP the heal in p02 gains worth and beats the plain cards.
  battle.Player().CurrentHP = battle.Player().TotalHP / 5;
  EXPECT_EQ(ChosenCard(battle), "p02");
}

TEST(ComputerOpponent, KeepsToACustomOrderAndToALockedHand) {
  TestBattle battle;
  battle.Draw();
  const BattleCardList& hand = battle.Player().BackStage.AllEntries();
  // With -1 a card has no place in the order. Of the others the lowest number goes first, so p03
  // with 0 comes before p02 with 3. The cards are shared with the battle, so changing them here is
  // enough.
  for (const BattleCardPtr& card : hand) card->PutIndex = -1;
  hand[1]->PutIndex = 3;
  hand[2]->PutIndex = 0;
  EXPECT_EQ(ChosenCard(battle), "p01");
  EXPECT_EQ(ChosenCard(battle, true), "p03");
  // The lock leaves p04 as the one playable card, and it outweighs the order, in which p04 has no
  // place at all.
  battle.Game.Model().SkillActivityRegistry.LockBackStage(battle.Player(), hand[3]);
  EXPECT_EQ(ChosenCard(battle, true), "p04");
}

TEST(ComputerOpponent, TakesCornersWithKeptSkillsAndAvoidsHarmWhenWeak) {
  TestBattle battle({"c03"});  // poisons as long as it lies there
  battle.Draw();
  GameBoardModel& board = battle.Board();
  board.GetCellByLocation({1, 1}).SetRegion(Region::WHITE);  // opens the corner A1
  board.GetCellByLocation({4, 4}).SetRegion(Region::BLACK);
  const std::vector<Location> cells = board.PuttableCells(Region::BLACK);
  // The corner must be a real choice among several cells, not the only one left.
  ASSERT_GT(cells.size(), 3u);
  for (const BattleCardPtr& card : battle.Player().BackStage.AllEntries())
    card->PutIndex = card->UqId == "p01" ? 0 : -1;
  // Many seeds, because the choice must follow from the position and not from a lucky draw.
  for (int seed = 1; seed <= 20; ++seed) {
    const PlaceCommand choice = Choice(battle, true, seed);
    EXPECT_EQ(choice.UqId, "p01");
    EXPECT_EQ(Location(choice.Col, choice.Row), Location(0, 0));
  }

  // Only one cell does no harm, and it is no corner.
  for (Location cell : cells) {
    const auto harm = cell == Location{0, 0} ? SpecialCell::Kind::DMG_B : SpecialCell::Kind::DMG_C;
    if (cell != cells.back()) board.GetCellByLocation(cell).ChangeSpecialCellType(SpecialCell::Of(harm), Region::BOTH);
  }
  // At a tenth of the HP, avoiding harm must weigh more than the corner that was chosen above.
  battle.Player().CurrentHP = battle.Player().TotalHP / 10;
  for (int seed = 1; seed <= 20; ++seed) {
    const PlaceCommand choice = Choice(battle, true, seed);
    EXPECT_EQ(Location(choice.Col, choice.Row), cells.back());
  }
}

TEST(ComputerOpponent, SearchesWithoutATraceAndWithoutErrors) {
  ClearCrashReports();
  for (int seed = 1; seed <= 5; ++seed) {
    TestBattle battle(TestBattle::SampleDecks{seed});
    LegacyRandom random(seed);
    do {
      const Region side = battle.Game.CurrentRegion();
      if (battle.Board().HasPuttableCell(side)) battle.Draw();
      // In a do loop, continue jumps to the condition, so a turn without a cell or a card skips
      // the search but is still played by PlayRandomTurn.
      if (!battle.Board().HasPuttableCell(side) || battle.Game.GetBackStage(side).AllEntries().empty()) continue;
      const auto snapshot = [&] { return WriteSnapshot(battle.Game, GameMaster::StoredTypes()); };
      const std::string before = snapshot();
      Choice(battle, false, seed);
      // The search tries moves on the battle's state and has to undo them all. Equal snapshots
      // before and after show that nothing stored was left changed.
      ASSERT_EQ(before, snapshot()) << "seed " << seed << ", turn " << battle.Game.TurnCount;
    } while (battle.PlayRandomTurn(random));
  }
  // The message after the arrows is evaluated only when the check fails, so front() is not called
  // on an empty list.
  EXPECT_TRUE(CrashReports().empty()) << CrashReports().front().message;
}

struct Guide : IGuidedMoves {
  // Gives the same move at every call, or throws like a script that has run out.
  PlaceCommand GetScenario(const GameMaster&) override {
    if (isBroken) throw std::out_of_range("the script ends here");
    PlaceCommand command;
    command.Place(5, 5, "scripted", 0);
    return command;
  }
  std::optional<ScenarioLocationInfo> GetBookMove(int) override { return book; }

  bool isBroken = false;
  std::optional<ScenarioLocationInfo> book;
};

TEST(ComputerOpponent, FollowsGuidedBattles) {
  FrameLoop loop;
  TestBattle battle;
  // One piece of the player's makes it the opponent's turn, so the search answers with cards named
  // e01 to e04.
  battle.Put("plain");
  battle.Draw();
  Guide guide;
  const auto move = [&](GameMode mode) {
    Task<PlaceCommand> choice = GameAI(mode, false, &guide).PutPiece(battle.Game);
    loop.Frame();
    EXPECT_TRUE(choice.IsDone());
    return choice.Operation()->value->UqId;
  };

  EXPECT_EQ(move(GameMode::FIRST_PLAY), "scripted");
  EXPECT_EQ(move(GameMode::HOW_TO_BATTLE), "scripted");
  EXPECT_EQ(move(GameMode::QUEST), "e01");
  guide.isBroken = true;
  // A failing script must not stop the battle; the search takes over.
  EXPECT_EQ(move(GameMode::FIRST_PLAY), "e01");
  guide.isBroken = false;
  battle.Game.TurnCount = 6;  // the lesson is over
  EXPECT_EQ(move(GameMode::HOW_TO_BATTLE), "e01");

  battle.Opponent().BackStage.AllEntries()[2]->Id = "wanted";
  // The book names a card by its Id, but the answer carries the UqId of the card in the hand, here
  // the third, e03.
  guide.book = {{2, 1}, "wanted"};
  EXPECT_EQ(move(GameMode::QUEST), "e03");
  guide.book->CardId = "absent";
  // Without the book's card in the hand some other card of the hand is played.
  EXPECT_TRUE(move(GameMode::QUEST).starts_with("e0"));
}

TEST(ComputerOpponent, ChoicesOfAPieceIdReachTheBattle) {
  TestBattle battle({"c01", "c16"});
  battle.Draw();
  // The numbers behind the mark are places in the hand, 0 to 3. The card p02 lies at place 1
  // itself and may redraw one other card.
  for (const char* slots : {"#3#0", "#1", "#4", "#-1"}) {  // too many, its own, none
    EXPECT_THROW(RegisterChoices(battle.Game, Region::BLACK, std::string("p02@redraw") + slots), InvalidPlaceException);
  }
  // The place is valid, but p01 has no skill that redraws.
  EXPECT_THROW(RegisterChoices(battle.Game, Region::BLACK, "p01@redraw#3"), InvalidPlaceException);
  EXPECT_EQ(RegisterChoices(battle.Game, Region::BLACK, "p02@redraw#3")->UqId, "p02");
  const auto slots = battle.Game.Model().Registries.RedrawTargetRegistry.GetRedrawTargetSlots("p02");
  ASSERT_TRUE(slots);
  EXPECT_EQ(*slots, (std::vector{3}));
}

}  // namespace
}  // namespace game

/*
 * Plays 60 random battles to their end, each from a seed that decides both decks and each move, so
 * a failing seed can be repeated. Now and then it tries each card of the side in turn on each open
 * cell and compares snapshots of the game from before and after. Crash reports gathered on the way
 * count as failures at the end.
 */
#include <gtest/gtest.h>

#include "engine/base/crash_report.h"
#include "engine/base/snapshot.h"
#include "game/base/numbers/legacy_random.h"
#include "game/battle/board/battle.h"
#include "tests/game/battle/steps/rare_skills.h"

namespace game {
namespace {

// Rare skills and sample cards, half and half.
RareSkillBattle::Ids RandomCards(LegacyRandom& random) {
  static const RareSkillBattle::Ids rare = RareSkillBattle::AllCards();
  RareSkillBattle::Ids cards;
  while (cards.size() < 16) {
    if (cards.size() % 2 == 0) {
      cards.push_back(rare[random.Next(static_cast<int>(rare.size()))]);
    } else {
      cards.push_back("c" + std::to_string(random.Next(10, 76)));
    }
  }
  return cards;
}

std::string Snapshot(const GameMaster& game) {
  return WriteSnapshot(game, GameMaster::StoredTypes());
}

TEST(Pipeline, WalksThroughBattlesOfAllSkillsAndTrialsChangeNothing) {
  ClearCrashReports();
  for (int seed = 0; seed < 60; ++seed) {
    LegacyRandom random(seed);
    const RareSkillBattle::Ids player = RandomCards(random), opponent = RandomCards(random);
    RareSkillBattle battle(player, opponent);
    int turns = 0;
    do {
      // A battle that never ends fails here instead of hanging the test.
      ASSERT_LT(++turns, 100);
      // In a do-while loop, continue jumps to the condition, so the random turn is still played;
      // only the costly trials are left out.
      if (turns % 8 != 0) continue;
      battle.Draw();
      const std::string before = Snapshot(battle.Game);
      const Region side = battle.Game.CurrentRegion();
      for (const BattleCardPtr& card : battle.Game.GetBackStage(side).AllEntries()) {
        for (Location cell : battle.Board().PuttableCells(side)) battle.Game.PutPiece_Simulation(side, card, cell);
      }
      ASSERT_EQ(Snapshot(battle.Game), before) << "seed " << seed;
    } while (battle.PlayRandomTurn(random));
    EXPECT_TRUE(battle.Game.Battle->HasResult());
  }
  for (const CrashReport& report : CrashReports()) {
    ADD_FAILURE() << report.count << " x " << report.type << ": " << report.message;
  }
}

}  // namespace
}  // namespace game

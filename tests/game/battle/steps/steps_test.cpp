/*
 * Plays short battles with fixed cards and checks the HP, the board and the hands after single
 * placements. Both sides start with 8000 HP, and a plain placement costs the other side 300, so
 * whatever differs from that comes from the skill under test. Placements alternate between the
 * sides, beginning with the player.
 */
#include <gtest/gtest.h>

#include "engine/base/crash_report.h"
#include "game/definitions/cards/card.h"
#include "tests/game/battle/steps/rare_skills.h"

namespace game {
namespace {

bool IsInHand(const BattleDeck& deck, std::string_view uqId) {
  return deck.BackStage.GetCardByUqId(uqId) != nullptr;
}

// The fourth placement flips the first one.
void FlipFirstCard(RareSkillBattle& battle) {
  // The fixture numbers cards from 11 in deck order, so the front card is the one given to the
  // test, with the id p11.
  battle.Put(battle.Player().AllCards.front()->Id, Location{2, 1});
  battle.Put("plain", Location{1, 1});
  battle.Put("plain", Location{0, 1});
  battle.Put("plain", Location{2, 0});
}

TEST(Placement, IsTakenBackWhenItBeatsItsOwnSide) {
  RareSkillBattle battle({"DMG_S4"}, {});
  battle.Put("DMG_S4", Location{2, 1});
  EXPECT_EQ(battle.Player().CurrentHP, 0);
  EXPECT_EQ(battle.Opponent().CurrentHP, 8000);
  // The placed piece is Black's, but its neighbour still belongs to White and White has lost no
  // HP.
  EXPECT_EQ(battle.Board().GetCellByLocation({2, 1}).Region(), Region::BLACK);
  EXPECT_EQ(battle.Board().GetCellByLocation({2, 2}).Region(), Region::WHITE);
}

TEST(FlippedPiece, ProtectsItsSide) {
  RareSkillBattle battle({"PR_S3"}, {});
  FlipFirstCard(battle);
  EXPECT_EQ(battle.Player().CurrentHP, 7550);  // 8000 - 300 - 150
}

TEST(FlippedPiece, HealsItsSideByItsTrap) {
  RareSkillBattle battle({"HL_T1"}, {});
  FlipFirstCard(battle);
  EXPECT_EQ(battle.Player().CurrentHP, 7490);  // 8000 - 300 - 300 + 90
}

TEST(FlippedPiece, TurnsItsSkillAgainstTheOtherSide) {
  RareSkillBattle battle({"REHL_S1"}, {});
  FlipFirstCard(battle);
  EXPECT_EQ(battle.Opponent().CurrentHP, 7300);  // 8000 - 300 - 300 - 100
}

TEST(Clock, BouncesThePieceAtItsEnd) {
  RareSkillBattle battle({"TBBOC_S1"}, {});
  battle.Put("TBBOC_S1", Location{2, 1});
  // The placement deals 300 and the thunderbolt another 100.
  EXPECT_EQ(battle.Opponent().CurrentHP, 7600);
  battle.Put("plain", Location{1, 1});
  EXPECT_TRUE(IsInHand(battle.Player(), "p11"));
  battle.Put("TBBOC_S1");
  EXPECT_EQ(battle.Opponent().CurrentHP, 7200);  // its thunderbolt strikes as before
}

TEST(OpeningHands, EnterTheBattleInItsFirstActionAlone) {
  RareSkillBattle battle({"DMG_A1"}, {"DMG_A1"});
  battle.Draw();
  battle.Pass();
  // The player passed, so these 100 come from the card in the hand alone. The opponent's own card
  // then adds 100 to the 300 of its placement.
  EXPECT_EQ(battle.Opponent().CurrentHP, 7900);
  battle.Put("plain");
  EXPECT_EQ(battle.Player().CurrentHP, 7600);
}

TEST(OpeningHands, LoseOnlyTheCardWhoseSkillIsBroken) {
  ClearCrashReports();
  RareSkillBattle battle({"HL_S1", "DMG_S1"}, {"DMG_S1"});
  // Without a beginning of its lifetime the first card fails as the hands enter, which must give a
  // single report. DMG_S1 still deals 300 beyond the usual 300 for both sides.
  battle.Player().AllCards.front()->Skill_Primary->LifeTime_Begin.clear();
  battle.Put("DMG_S1");
  battle.Put("DMG_S1");
  EXPECT_EQ(battle.Opponent().CurrentHP, 7400);
  EXPECT_EQ(battle.Player().CurrentHP, 7400);
  EXPECT_EQ(CrashReports().size(), 1u);
}

// The third placement encloses a piece between itself and the first one.
TEST(Combo, ThatCannotChangeItsHalfFiresNothingAndEnds) {
  RareSkillBattle battle({"broken_combo", "HL_S1"}, {});
  ClearCrashReports();
  battle.Put("broken_combo", Location{2, 1});
  battle.Put("plain", Location{1, 1});
  battle.Put("HL_S1", Location{0, 1});
  EXPECT_FALSE(CrashReports().empty());
  // Just the two placements of the player count: 8000 - 2 x 300.
  EXPECT_EQ(battle.Opponent().CurrentHP, 7400);
}

TEST(ClockBomb, ThatFailsGoesOffOnceAndLeavesTheDrawInOrder) {
  RareSkillBattle battle({"broken_bomb", "c08"}, {});
  battle.Put("broken_bomb");
  battle.Put("plain");
  ClearCrashReports();
  battle.Put("c08");
  EXPECT_EQ(CrashReports().size(), 1u);
  // The player puts two of these four cards and so four of the seven in all, hence 4 * 300. The
  // count of reports shows that the broken bomb does not go off again.
  for (int i = 0; i < 4; ++i) battle.Put("plain");
  EXPECT_EQ(CrashReports().size(), 1u);
  EXPECT_EQ(battle.Opponent().CurrentHP, 8000 - 4 * 300 - 800);  // the other bomb goes off
}

}  // namespace
}  // namespace game

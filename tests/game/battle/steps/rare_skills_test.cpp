#include "tests/game/battle/steps/rare_skills.h"

#include <gtest/gtest.h>

#include "engine/base/crash_report.h"

namespace game {
namespace {

struct HP {
  int Player, Opponent;
  bool operator==(const HP&) const = default;
};
void PrintTo(const HP& hp, std::ostream* out) {
  *out << "{" << hp.Player << ", " << hp.Opponent << "}";
}

// What a card does over the next placements, in which all other cards are plain. Without skills the HP would be
// {8000, 7700}, {7700, 7700}, {7700, 7400}, {7400, 7400}, {7400, 7100}.
struct Course {
  std::string card;
  std::vector<HP> hp;  // after each placement
};
void PrintTo(const Course& course, std::ostream* out) {
  *out << course.card;
}

std::vector<HP> Play(RareSkillBattle& battle, const std::string& firstCard, std::size_t placements) {
  std::vector<HP> hp;
  while (hp.size() < placements) {
    battle.Put(hp.empty() ? firstCard : "plain");
    hp.push_back({battle.Player().CurrentHP, battle.Opponent().CurrentHP});
  }
  return hp;
}

class PlacedCard : public testing::TestWithParam<Course> {};

TEST_P(PlacedCard, ActsInItsTurns) {
  RareSkillBattle battle({GetParam().card}, {});
  EXPECT_EQ(Play(battle, GetParam().card, GetParam().hp.size()), GetParam().hp);
}

INSTANTIATE_TEST_SUITE_P(
    Skills, PlacedCard,
    testing::Values(Course{"WAV_S2", {{8000, 7600}, {7700, 7600}, {7700, 7200}}},  // in each of its turns
                    Course{"HL_S2", {{8000, 7700}, {7700, 7700}, {7800, 7400}}},
                    Course{"PS_S3", {{8000, 7700}, {7700, 7700}, {7700, 7350}, {7400, 7350}, {7400, 6950}}},  // grows
                    Course{"BF_S2", {{8000, 7640}, {7700, 7640}, {7700, 7280}}},  // for the hand, too
                    Course{"BF_S3", {{8000, 7670}}},                              // has been charged for one turn
                    Course{"CNVDR_S1", {{8000, 7850}, {7700, 7850}, {7700, 7550}}},
                    Course{"DMG_S3", {{7600, 7100}, {7300, 7100}}},                 // has a price
                    Course{"CTR_S2", {{8000, 7700}, {7700, 7610}, {7700, 7310}}},   // answers two kinds of damage
                    Course{"HL_S5", {{8000, 7700}, {7790, 7700}, {7790, 7400}}},    // a chakra
                    Course{"CLPS_S1", {{8000, 7500}, {7700, 7500}, {7700, 7200}}},  // wave and damage
                    Course{"ALT_S1", {{8000, 7400}, {7700, 7400}}},                 // the half for this turn
                    Course{"DMG_S7", {{8000, 7700}, {7700, 7700}, {7700, 6600}, {7400, 6600}, {7400, 6300}}},  // a bomb
                    // One that is summoned, and one into which a piece changes after the second placement.
                    Course{"SMN_S1", {{8000, 7700}, {7700, 7700}, {7700, 6600}, {7400, 6600}, {7400, 6300}}},
                    Course{"HL_S8", {{8000, 7700}, {7700, 7700}, {7700, 7400}, {7400, 7400}, {7400, 6300}}},
                    Course{"PR_S4",
                           {{8000, 7700}, {7700, 7700}, {7700, 7400}, {7550, 7400}}}));  // a timed guard, for one turn

class AuraInHand : public testing::TestWithParam<Course> {};

TEST_P(AuraInHand, ActsFromThere) {
  RareSkillBattle battle({GetParam().card}, {});
  EXPECT_EQ(Play(battle, "plain", GetParam().hp.size()), GetParam().hp);
}

INSTANTIATE_TEST_SUITE_P(  //
    Skills, AuraInHand,
    testing::Values(Course{"DMG_A1", {{8000, 7600}, {7700, 7600}, {7700, 7200}}},
                    Course{"HL_A1", {{8000, 7700}, {7700, 7700}, {7800, 7400}}},
                    Course{"BF_A1", {{8000, 7640}, {7700, 7640}, {7700, 7280}}},
                    Course{"DBF_A1", {{8000, 7700}, {7760, 7700}, {7760, 7400}}},
                    Course{"WDG_A1", {{8000, 7600}, {7700, 7600}, {7700, 7100}}},  // one wedge more in each turn
                    Course{"CRS_A1", {{8000, 7700}, {7700, 7600}, {7700, 7300}, {7400, 7100}}}));  // likewise curses

TEST(AuraInHand, EndsWhenItsCardIsPlaced) {
  RareSkillBattle battle({"DMG_A1"}, {});
  EXPECT_EQ(Play(battle, "DMG_A1", 3), (std::vector<HP>{{8000, 7700}, {7700, 7700}, {7700, 7400}}));
}

TEST(Wishes, MayBeForSkillsOfSeveralEffects) {
  ClearCrashReports();
  RareSkillBattle battle({"HL_S7"}, {});
  Play(battle, "HL_S7", 7);  // weak enough to have it granted
  EXPECT_TRUE(CrashReports().empty()) << CrashReports().front().message;
}

TEST(TimedBounce, TakesItsPieceOffTheBoardInAPass) {
  RareSkillBattle battle({"TBBOC_S1"}, {});
  battle.Put("TBBOC_S1", Location{2, 1});
  battle.Pass();
  EXPECT_FALSE(battle.Board().GetCellByLocation({2, 1}).HasCard());
  EXPECT_EQ(battle.Player().BackStage.AllEntries().size(), 4);
}

}  // namespace
}  // namespace game

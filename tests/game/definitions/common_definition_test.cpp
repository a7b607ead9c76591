/*
 * Checks the lookups that turn ids, numbers and texts into enums, levels, group ids and names for
 * display. Most tests run through a table of inputs and expected values and print the input on
 * failure, which shows the row that broke. Lookups differ in how they treat unknown input: some
 * return UNKNOWN or a fixed text, others throw, and callers depend on which. Registered skill
 * group ids outlive the call that adds them, so an id registered here should not be expected
 * elsewhere to follow the general rule.
 */
#include "game/definitions/app/common_definition.h"

#include <gtest/gtest.h>

#include <stdexcept>

#include "game/definitions/battles/match_results.h"
#include "game/definitions/skills/skill_codes.h"
#include "game/definitions/skills/skill_group_ids.h"

namespace game {
namespace {

TEST(CommonDefinition, TellsTheTypeOfASkillByItsId) {
  // A whole id may be a type's code, but before an underscore a different code can apply: "AVOID"
  // and "AV_S1_3" are known, "AVOID_S1" is not. Case matters, as "dmg_S1" shows.
  const std::pair<const char*, SkillType> cases[] = {
      {"AVOID", SkillType::AVOID},
      {"AVOID_S1", SkillType::UNKNOWN},
      {"AV_S1_3", SkillType::AVOID},
      {"NullSkillDef", SkillType::UNKNOWN},
      {"dmg_S1", SkillType::UNKNOWN},
      {"GOD_S1", SkillType::BUFF},
      {"HAUP", SkillType::STATUSUP},
      {"ALT_SC1", SkillType::TWIN},
      {"WDGTB_S1", SkillType::WEDGE_THUNDERBOLT},
  };
  for (const auto& [id, type] : cases) EXPECT_EQ(CommonDefinition::SkillIdToSkillType(id), type) << id;

  EXPECT_EQ(SkillUtils::ResolveEffect("SKST"), "HuKaSetsuGetsu&ShikiOriori");
  EXPECT_EQ(SkillUtils::ResolveEffect("HEAL"), "NONE");  // a type, but no effect
  EXPECT_EQ(SkillUtils::ResolveEffect("MZ"), "Masochistic");
  EXPECT_EQ(SkillUtils::SkillTypeToGroupId(SkillType::HOLY), "DMGHL");
  EXPECT_EQ(SkillUtils::SkillTypeToGroupId(SkillType::CLOCK), "");
}

TEST(CommonDefinition, ReadsRarities) {
  // Both the enum's name and its number are read, so "60" is RATE_6. A number without a member
  // gives UNKNOWN.
  EXPECT_EQ(CommonDefinition::GetRarityByText("RATE_6_1"), Rarity::RATE_6_1);
  EXPECT_EQ(CommonDefinition::GetRarityByText("60"), Rarity::RATE_6);
  EXPECT_EQ(CommonDefinition::GetRarityByText("55"), Rarity::UNKNOWN);
  EXPECT_EQ(CommonDefinition::GetRarityByText("rate_6_1"), Rarity::UNKNOWN);
  EXPECT_EQ(CommonDefinition::GetRarityTypeName(CommonDefinition::GetRarityType(Rarity::RATE_9_1)), "S+");
}

TEST(CommonDefinition, LevelsGrowWithExperience) {
  // Level 2 begins at exactly 15 and level 70 at 10748. Experience outside the table is held to
  // the first or last level.
  const std::pair<int, int> cases[] = {{-5, 1}, {14, 1}, {15, 2}, {10747, 69}, {10748, 70}, {2000000000, 70}};
  for (const auto& [exp, level] : cases) EXPECT_EQ(CommonDefinition::GetCardLevelByExp(exp), level) << exp;
}

TEST(MatchResults, ReadsGameResultNumbers) {
  EXPECT_EQ(ToBattleResult(GameResultNo::No9, RoyalBattleGameMode::BO1), BattleResult::NOGAME);
  const std::pair<GameResultNo, BattleResult> cases[] = {
      {GameResultNo::No3, BattleResult::LOSE},  {GameResultNo::No16, BattleResult::WIN},
      {GameResultNo::No46, BattleResult::WIN},  {GameResultNo::No48, BattleResult::NOGAME},
      {GameResultNo::No52, BattleResult::LOSE}, {GameResultNo::No64, BattleResult::NOGAME},
  };
  for (const auto& [no, result] : cases) EXPECT_EQ(ToBattleResult(no, RoyalBattleGameMode::BO3), result) << int(no);
  // No46 counts as a win above and as no game here, so IsNoGame can't be replaced by comparing the
  // result with NOGAME.
  EXPECT_TRUE(IsNoGame(GameResultNo::No46, RoyalBattleGameMode::BO3));
  // A number that the mode doesn't know throws, so it can't pass for a real result.
  EXPECT_THROW(ToBattleResult(GameResultNo::No13, RoyalBattleGameMode::BO1), std::invalid_argument);
  EXPECT_THROW(ToBattleResult(GameResultNo::None, RoyalBattleGameMode::BO3), std::invalid_argument);
  EXPECT_THROW(ToBattleResult(GameResultNo::No1, RoyalBattleGameMode::NONE), std::invalid_argument);
}

TEST(MatchResults, MarksResults) {
  const BattleResult results[] = {BattleResult::WIN, BattleResult::LOSE, BattleResult::NOGAME};
  EXPECT_EQ(ToSymbol(results), "◯×△");
  EXPECT_THROW(ToSymbol(BattleResult::CLEAR), std::invalid_argument);
  EXPECT_EQ(ClassMatchDefinition::GetClassName(ClassMatchId::DI_0), "ダイヤモンドマスター");
  EXPECT_EQ(ClassMatchDefinition::GetClassName(static_cast<ClassMatchId>(1)), "Invalid class name.");
  EXPECT_THROW(DisplayTitleDefinition::Length(static_cast<DisplayTitle>(6)), std::out_of_range);
}

TEST(SkillGroupIds, AreRegisteredOrFollowFromTheId) {
  using namespace SkillGroupIdRegistry;
  // The last underscore followed by digits is cut out and the rest is joined again, even in the
  // middle: "X_1_2Y" loses "_2" and becomes "X_1Y". "DMG_S1" stays, since a letter follows its
  // underscore.
  const std::pair<const char*, const char*> cases[] = {
      {"DMG_S1_3", "DMG_S1"},
      {"HL_SC1_10", "HL_SC1"},
      {"DMG_S1", "DMG_S1"},
      {"DMG_S1_3_2", "DMG_S1_3"},
      {"DR_S", "DR_S"},
      {"DMG_S1_3_lifetime_watcher", "DMG_S1_lifetime_watcher"},
      {"X_1_2Y", "X_1Y"},
      {"_", "_"},
      {"", ""},
  };
  for (const auto& [id, group] : cases) EXPECT_EQ(ToSkillGroupID(id), group) << id;

  // The registered group wins over the rule, which would give "GRP_S1". An empty group doesn't
  // clear it, and an empty id is not registered.
  Register("GRP_S1_2", "other");
  Register("GRP_S1_2", "");
  Register("", "other");
  EXPECT_EQ(ToSkillGroupID("GRP_S1_2"), "other");
  EXPECT_EQ(ToSkillGroupID(""), "");
  // For this id the registration has no effect.
  Register("DMG_A_CELL", "other");
  EXPECT_EQ(ToSkillGroupID("DMG_A_CELL"), "DMG_A_CELL");
}

}  // namespace
}  // namespace game

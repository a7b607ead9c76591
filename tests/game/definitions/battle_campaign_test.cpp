/*
 * Checks how campaign modules are asked in turn, and what holds when none is installed. The
 * installed modules are shared by the whole process, so the fixture removes them after each test.
 */
#include "game/definitions/battles/battle_campaign.h"

#include <gtest/gtest.h>

namespace game {
namespace {

struct BattleCampaignTest : testing::Test {
  ~BattleCampaignTest() override { BattleCampaign::Uninstall(); }
};

TEST_F(BattleCampaignTest, EachBattleGoesItsOwnWayWithoutModules) {
  EXPECT_EQ(BattleCampaign::CellKindOf("god_self").InitStr(), "god_self");
  // Without modules the text itself names the cell kind, and parameters and alerts are empty.
  EXPECT_EQ(BattleCampaign::RegisterParameters().Count(), 0u);
  EXPECT_TRUE(BattleCampaign::Ask(&CampaignModule::GetCampaignAlerts).empty());
}

TEST_F(BattleCampaignTest, TheFirstThatCanAnswerDecidesAndAllHear) {
  // The silent module has no functions set and must be skipped. The first declines "god" with
  // nullopt, and the second, which would answer "dmgA", is not asked for it.
  CampaignModule silent, first, second;
  first.CreateCellModifierInfo = [](std::string_view text) -> std::optional<CellKind> {
    if (text != "star") return std::nullopt;
    return CellKind("heal");
  };
  second.CreateCellModifierInfo = [](std::string_view) { return CellKind("dmgA"); };
  first.InjectRegisterParameters = [](JsonNode& keys) { keys.Set("a", 1); };
  second.InjectRegisterParameters = [](JsonNode& keys) { keys.Set("b", 2); };
  BattleCampaign::Install({silent, first, second});

  EXPECT_EQ(BattleCampaign::CellKindOf("star").InitStr(), "heal");
  EXPECT_EQ(BattleCampaign::CellKindOf("god").InitStr(), "god");
  EXPECT_EQ(BattleCampaign::RegisterParameters().Write(JsonScalars::Typed), R"({"a":1,"b":2})");
}

}  // namespace
}  // namespace game

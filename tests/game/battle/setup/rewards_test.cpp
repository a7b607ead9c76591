/*
 * Checks values shown around a battle or sent with its start: rewards, campaigns, the PvP answer
 * and rounded numbers. RewardRegistry gathers rewards over several calls and picks campaigns by
 * type when asked, while the PvP model reads its JSON once, in the constructor.
 */
#include <gtest/gtest.h>

#include "engine/base/snapshot.h"
#include "game/battle/setup/display_values.h"
#include "game/battle/setup/pvp_battle_start.h"
#include "game/battle/setup/reward_registry.h"

namespace game {
namespace {

Reward Of(RewardType type, const char* asset) {
  Reward reward;
  reward.Type = type;
  reward.AssetId = asset;
  return reward;
}

TEST(RewardRegistry, ShowsWhatWasAnnounced) {
  RewardRegistry rewards;
  const std::vector<Reward> all = {Of(RewardType::CARD, "1"), Of(RewardType::GOLD, ""), Of(RewardType::EVOITEM, "2")};
  // Only one of the three counts as a quest reward. The next call gives TotalRewards alone and
  // adds to it, so there are two.
  rewards.SetRewards({.Rewards = all});
  EXPECT_EQ(rewards.QuestRewards().size(), 1u);
  rewards.SetRewards({.TotalRewards = std::vector{all[0]}});
  ASSERT_EQ(rewards.QuestRewards().size(), 2u);
  EXPECT_EQ(rewards.QuestRewards()[0].AssetId, "1");
}

TEST(RewardRegistry, KeepsWhatCampaignsTell) {
  // Without a type there is no record. An unknown type still makes one, or value() below would
  // throw, but it shows up neither as an alert nor as the embedded reward.
  const auto parsed = [](const char* json) { return CampaignRecord::Create(JsonNode::Parse(json)); };
  EXPECT_FALSE(parsed(R"({"title":"no type"})"));
  RewardRegistry rewards;
  for (const char* json : {R"({"type":"kestrovan_pvp_cp","title":"a","point":3,"max_point":10})",
                           R"({"type":"lets_kestrova_cp","banner_url":"b"})", R"({"type":"unknown"})"})
    rewards.CampaignList.push_back(parsed(json).value());
  EXPECT_TRUE(rewards.CampaignAlerts(true).empty());
  ASSERT_EQ(rewards.CampaignAlerts(false).size(), 1u);
  EXPECT_EQ(rewards.CampaignAlerts(false)[0].CampaignPoint, 3);
  ASSERT_TRUE(rewards.EmbedCampaignReward());
  EXPECT_EQ(rewards.EmbedCampaignReward()->BannerUrl, "b");

  RewardRegistry copy;
  ReadSnapshot(WriteSnapshot(rewards, DescribedTypes()), copy, DescribedTypes());
  ASSERT_TRUE(copy.EmbedCampaignReward());
  EXPECT_EQ(copy.CampaignAlerts(false)[0].CampaignTitle, "a");
}

TEST(PvPBattleStart, ReadsTheAnswer) {
  const ImmutablePvPBattleStartModel none(JsonNode::Object());
  EXPECT_EQ(none.OwnerRanking, 0);
  // -1 tells a missing win count from 0 wins; a missing ranking reads as 0.
  EXPECT_EQ(none.OwnerWinCount, -1);
  EXPECT_FALSE(none.ExtraHP || none.ForceInitiative);
  EXPECT_TRUE(none.ChallengeList == nullptr);

  const ImmutablePvPBattleStartModel start(JsonNode::Parse(
      R"({"pvp_battle_no":"77","opponent_zone_ranking":"3","extrahp":"10%","first_turn":"owner","challenge_list":[]})"));
  EXPECT_EQ(start.BattleNo, "77");
  // Rankings arrive as text and are converted, so "x" throws below, while extrahp stays text with
  // its percent sign.
  EXPECT_EQ(start.OpponentZoneRanking, 3);
  EXPECT_EQ(start.ExtraHP, "10%");
  EXPECT_EQ(start.ForceInitiative, "owner");
  // An empty list is not a missing one, which would be null.
  EXPECT_FALSE(start.ChallengeList == nullptr);
  EXPECT_ANY_THROW(ImmutablePvPBattleStartModel(JsonNode::Parse(R"({"owner_ranking":"x"})")));
}

TEST(DisplayValues, RoundAwayFromZero) {
  EXPECT_EQ(DisplayValue(0.5_d), 1);
  EXPECT_EQ(DisplayValue(1.4999_d), 1);
  EXPECT_EQ(DisplayValue(-2.5_d), -3);
  // For HEAL the given side is the one concerned, for DRAIN it is the opposite side.
  const auto concernsPlayer = [](HP_ModifierType type, PlayerType side) {
    return DamagePresentationVO::Create(type, 1, side, false, 1).IsConcernedWithPlayersProtection;
  };
  EXPECT_FALSE(concernsPlayer(HP_ModifierType::DRAIN, PlayerType::PLAYER));
  EXPECT_TRUE(concernsPlayer(HP_ModifierType::DRAIN, PlayerType::OPPONENT));
  EXPECT_TRUE(concernsPlayer(HP_ModifierType::HEAL, PlayerType::PLAYER));
  EXPECT_FALSE(concernsPlayer(HP_ModifierType::HEAL, PlayerType::OPPONENT));
}

}  // namespace
}  // namespace game

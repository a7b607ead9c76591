#include <gtest/gtest.h>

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

struct Campaign : ICampaignModel, ICampaignRewardAlert {
  std::string name;
  std::string& log;
  Campaign(std::string name, std::string& log) : name(std::move(name)), log(log) {}
  bool IsCampaingAlertBefore() const override { return name != "after"; }
  bool IsCampaingAlertAfter() const override { return name == "after"; }
  bool HasCampaignEmbedReward() const override { return false; }
  void SetLastFlag() override { log += "last "; }
  void ShowAlert(std::function<void()> closed) override {
    log += name + " ";
    closed();
  }
  void Describe(Members&) override {}
};

TEST(RewardRegistry, ShowsWhatWasAnnounced) {
  RewardRegistry rewards;
  const std::vector<Reward> all = {Of(RewardType::CARD, "1"), Of(RewardType::GOLD, ""), Of(RewardType::EVOITEM, "2")};
  rewards.SetRewards({.Rewards = all});
  EXPECT_EQ(rewards.QuestRewards().size(), 1u);
  rewards.SetRewards({.TotalRewards = std::vector{all[0]}});
  ASSERT_EQ(rewards.QuestRewards().size(), 2u);
  EXPECT_EQ(rewards.QuestRewards()[0].AssetId, "1");
}

TEST(RewardRegistry, ShowsAlertsOneAfterAnother) {
  std::string log;
  RewardRegistry rewards;
  for (const char* name : {"a", "after", "b"}) rewards.AddCampaign(std::make_shared<Campaign>(name, log));
  rewards.AddCampaign(nullptr);
  const auto show = [](ICampaignRewardAlert& alert) -> Steps {
    co_yield NEXT_FRAME;
    alert.ShowAlert([] {});
  };
  const auto run = [](const Steps& steps) {
    while (steps->MoveNext()) {
      if (const Steps nested = steps->Current().Nested()) {
        while (nested->MoveNext()) {
        }
      }
    }
  };
  run(rewards.ShowCampaignListBefore(show));
  EXPECT_EQ(log, "a b ");
  log.clear();
  run(rewards.ShowCampaignListAfter(show));
  EXPECT_EQ(log, "last after ");
}

TEST(PvPBattleStart, ReadsTheAnswer) {
  const ImmutablePvPBattleStartModel none(JsonNode::Object());
  EXPECT_EQ(none.OwnerRanking, 0);
  EXPECT_EQ(none.OwnerWinCount, -1);
  EXPECT_FALSE(none.ExtraHP || none.ForceInitiative);
  EXPECT_TRUE(none.ChallengeList == nullptr);

  const ImmutablePvPBattleStartModel start(JsonNode::Parse(
      R"({"pvp_battle_no":"77","opponent_zone_ranking":"3","extrahp":"10%","first_turn":"owner","challenge_list":[]})"));
  EXPECT_EQ(start.BattleNo, "77");
  EXPECT_EQ(start.OpponentZoneRanking, 3);
  EXPECT_EQ(start.ExtraHP, "10%");
  EXPECT_EQ(start.ForceInitiative, "owner");
  EXPECT_FALSE(start.ChallengeList == nullptr);
  EXPECT_ANY_THROW(ImmutablePvPBattleStartModel(JsonNode::Parse(R"({"owner_ranking":"x"})")));
}

TEST(DisplayValues, RoundAwayFromZero) {
  EXPECT_EQ(DisplayValue(0.5_d), 1);
  EXPECT_EQ(DisplayValue(1.4999_d), 1);
  EXPECT_EQ(DisplayValue(-2.5_d), -3);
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

// What a battle has earned, for the screens at its end.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/describe.h"
#include "game/base/names.h"
#include "game/definitions/battles/battle_campaign.h"
#include "game/definitions/rewards/rank_up.h"

namespace game {

class RewardRegistry {
 public:
  std::vector<Reward> Rewards;
  std::vector<std::shared_ptr<MetaCardModel>> RewardCards;
  std::vector<Reward> FstTmRewards;  // for clearing a stage for the first time
  std::optional<game::RankUpInfo> RankUpInfo = game::RankUpInfo();
  std::vector<std::string> RecommendContents;
  std::vector<std::string> UnlockContents;
  std::vector<CampaignRecord> CampaignList;

  // What is absent keeps its value.
  struct Changes {
    std::optional<std::vector<Reward>> Rewards{};
    std::optional<std::vector<std::shared_ptr<MetaCardModel>>> CardRewards{};
    std::optional<std::vector<Reward>> FstTmRewards{};
    std::optional<game::RankUpInfo> RankUpInfo{};
    std::optional<std::vector<std::string>> RecommendContents{};
    std::optional<std::vector<std::string>> UnlockContents{};
    std::optional<std::vector<CampaignRecord>> CampaignList{};
    std::optional<std::vector<Reward>> TotalRewards{};  // announced while a quest went on
  };
  void SetRewards(Changes changes);

  // The rewards that a quest's result shows: cards and items only if they were announced.
  std::vector<Reward> QuestRewards() const;

  std::vector<CampaignRecord> CampaignAlerts(bool beforeResult) const;
  const CampaignRecord* EmbedCampaignReward() const;  // null: none

  void Describe(Members& m);

 private:
  std::vector<Reward> totalRewards_;
};

}  // namespace game

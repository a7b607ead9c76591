#include "game/battle/setup/reward_registry.h"

#include <algorithm>

namespace game {
namespace {

template <class T, class U>
void Take(T& target, std::optional<U>& change) {
  if (change) target = *std::move(change);
}

Steps ShowAlerts(std::vector<std::shared_ptr<ICampaignModel>> campaigns, RewardRegistry::ShowAlert show) {
  for (const std::shared_ptr<ICampaignModel>& campaign : campaigns) {
    if (auto alert = dynamic_cast<ICampaignRewardAlert*>(campaign.get())) {
      const Steps shown = show(*alert);
      co_yield shown;
    }
  }
}

}  // namespace

void RewardRegistry::SetRewards(Changes changes) {
  Take(Rewards, changes.Rewards);
  Take(RewardCards, changes.CardRewards);
  Take(FstTmRewards, changes.FstTmRewards);
  Take(RankUpInfo, changes.RankUpInfo);
  Take(RecommendContents, changes.RecommendContents);
  Take(UnlockContents, changes.UnlockContents);
  Take(CampaignList, changes.CampaignList);
  Take(totalRewards_, changes.TotalRewards);
}

void RewardRegistry::AddCampaign(std::shared_ptr<ICampaignModel> campaign) {
  if (campaign) CampaignList.push_back(std::move(campaign));
}

void RewardRegistry::AddCampaignList(const std::vector<std::shared_ptr<ICampaignModel>>& campaignList) {
  CampaignList.insert(CampaignList.end(), campaignList.begin(), campaignList.end());
}

void RewardRegistry::SetAlertLinkCallback(const std::function<void(const std::string& link)>& callback) {
  for (const std::shared_ptr<ICampaignModel>& campaign : CampaignList) {
    if (auto alert = dynamic_cast<ICampaignRewardAlert*>(campaign.get())) alert->OnLinkCallback = callback;
  }
}

std::vector<Reward> RewardRegistry::QuestRewards() const {
  std::vector<Reward> shown;
  for (const Reward& reward : Rewards) {
    const bool mustBeAnnounced = reward.IsCard() || reward.IsItem();
    const auto isSame = [&](const Reward& announced) { return announced.IsEqual(reward); };
    if (!mustBeAnnounced || std::ranges::any_of(totalRewards_, isSame)) shown.push_back(reward);
  }
  return shown;
}

Steps RewardRegistry::ShowCampaignListBefore(ShowAlert show) const {
  std::vector<std::shared_ptr<ICampaignModel>> campaigns = CampaignList;
  std::erase_if(campaigns, [](const auto& campaign) { return !campaign->IsCampaingAlertBefore(); });
  return ShowAlerts(std::move(campaigns), std::move(show));
}

Steps RewardRegistry::ShowCampaignListAfter(ShowAlert show) const {
  std::vector<std::shared_ptr<ICampaignModel>> campaigns = CampaignList;
  std::erase_if(campaigns, [](const auto& campaign) { return !campaign->IsCampaingAlertAfter(); });
  for (const std::shared_ptr<ICampaignModel>& campaign : campaigns) campaign->SetLastFlag();
  return ShowAlerts(std::move(campaigns), std::move(show));
}

bool RewardRegistry::HasEmbedCampaignReward() const {
  return std::ranges::any_of(CampaignList, [](const auto& campaign) { return campaign->HasCampaignEmbedReward(); });
}

void RewardRegistry::Describe(Members& m) {
  m("Rewards", Rewards)("FstTmRewards", FstTmRewards)("RankUpInfo", RankUpInfo);
  m("RecommendContents", RecommendContents)("UnlockContents", UnlockContents)("CampaignList", CampaignList);
}

}  // namespace game

/*
 * Collects what a battle earned and picks out what the end screens show. SetRewards overlays
 * partial changes, so it can be called several times as results arrive, and the queries filter the
 * lists as they stand at that moment.
 */
#include "game/battle/setup/reward_registry.h"

#include <algorithm>

namespace game {
namespace {

template <class T, class U>
void Take(T& target, std::optional<U>& change) {
  // An empty list that is present still replaces the old value; only an absent one leaves it
  // alone. The content is moved out of the change.
  if (change) target = *std::move(change);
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

std::vector<Reward> RewardRegistry::QuestRewards() const {
  std::vector<Reward> shown;
  for (const Reward& reward : Rewards) {
    const bool mustBeAnnounced = reward.IsCard() || reward.IsItem();
    const auto isSame = [&](const Reward& announced) { return announced.IsEqual(reward); };
    // With a coin-like reward and an item earned but nothing announced, only the first is shown.
    // One announcement covers every equal reward.
    if (!mustBeAnnounced || std::ranges::any_of(totalRewards_, isSame)) shown.push_back(reward);
  }
  return shown;
}

std::vector<CampaignRecord> RewardRegistry::CampaignAlerts(bool beforeResult) const {
  std::vector<CampaignRecord> alerts;
  std::ranges::copy_if(CampaignList, std::back_inserter(alerts), [&](const CampaignRecord& campaign) {
    return campaign.HasAlert() && campaign.IsCampaingAlertBefore == beforeResult;
  });
  return alerts;
}

// Gives the first match in list order. The pointer leads into CampaignList and must not be kept
// across a change to that list.
const CampaignRecord* RewardRegistry::EmbedCampaignReward() const {
  const auto found = std::ranges::find_if(CampaignList, &CampaignRecord::HasCampaignEmbedReward);
  return found == CampaignList.end() ? nullptr : &*found;
}

void RewardRegistry::Describe(Members& m) {
  m("Rewards", Rewards)("FstTmRewards", FstTmRewards)("RankUpInfo", RankUpInfo);
  m("RecommendContents", RecommendContents)("UnlockContents", UnlockContents)("CampaignList", CampaignList);
}

}  // namespace game

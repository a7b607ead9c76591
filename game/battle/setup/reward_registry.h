// What a battle has earned, for the screens at its end.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/describe.h"
#include "engine/run/routine.h"
#include "game/base/names.h"
#include "game/definitions/rewards/rank_up.h"

namespace game {

// A campaign that took part in the battle.
struct ICampaignModel : Described {
  virtual bool IsCampaingAlertBefore() const = 0;  // its alert comes before the result screen
  virtual bool IsCampaingAlertAfter() const = 0;
  virtual bool HasCampaignEmbedReward() const = 0;  // its reward is shown inside the result screen

  // Of several alerts after the result the online campaigns' differ when no other follows.
  virtual void SetLastFlag() {}
};

// A campaign with an alert.
struct ICampaignRewardAlert {
  std::function<void(const std::string& link)> OnLinkCallback;

  virtual ~ICampaignRewardAlert() = default;
  virtual void ShowAlert(std::function<void()> closed) = 0;
};

class RewardRegistry {
 public:
  std::vector<Reward> Rewards;
  std::vector<std::shared_ptr<MetaCardModel>> RewardCards;
  std::vector<Reward> FstTmRewards;  // for clearing a stage for the first time
  std::optional<game::RankUpInfo> RankUpInfo = game::RankUpInfo();
  std::vector<std::string> RecommendContents;
  std::vector<std::string> UnlockContents;
  std::vector<std::shared_ptr<ICampaignModel>> CampaignList;

  // What is absent keeps its value.
  struct Changes {
    std::optional<std::vector<Reward>> Rewards{};
    std::optional<std::vector<std::shared_ptr<MetaCardModel>>> CardRewards{};
    std::optional<std::vector<Reward>> FstTmRewards{};
    std::optional<game::RankUpInfo> RankUpInfo{};
    std::optional<std::vector<std::string>> RecommendContents{};
    std::optional<std::vector<std::string>> UnlockContents{};
    std::optional<std::vector<std::shared_ptr<ICampaignModel>>> CampaignList{};
    std::optional<std::vector<Reward>> TotalRewards{};  // announced while a quest went on
  };
  void SetRewards(Changes changes);

  void AddCampaign(std::shared_ptr<ICampaignModel> campaign);  // null: nothing
  void AddCampaignList(const std::vector<std::shared_ptr<ICampaignModel>>& campaignList);
  void SetAlertLinkCallback(const std::function<void(const std::string& link)>& callback);

  // The rewards that a quest's result shows: cards and items only if they were announced.
  std::vector<Reward> QuestRewards() const;

  // Alerts one after another. `show` opens one and ends when it is closed.
  using ShowAlert = std::function<Steps(ICampaignRewardAlert&)>;
  Steps ShowCampaignListBefore(ShowAlert show) const;
  Steps ShowCampaignListAfter(ShowAlert show) const;

  template <class T>
  std::shared_ptr<T> GetCampaignModel() const {
    for (const std::shared_ptr<ICampaignModel>& campaign : CampaignList) {
      if (auto found = std::dynamic_pointer_cast<T>(campaign)) return found;
    }
    return nullptr;
  }
  bool HasEmbedCampaignReward() const;

  void Describe(Members& m);

 private:
  std::vector<Reward> totalRewards_;
};

}  // namespace game

// What the server says about the versus menu: its eight modes, and the campaigns that run in them.
#pragma once

#include "game/definitions/app/feature_status.h"
#include "game/models/modes/campaigns.h"
#include "game/models/modes/custom_battle.h"
#include "game/models/selection/vs_top.h"

namespace game {

// The answer of "/pvpbattle/status".
struct PvPBattleStatusModel : StatusModel {
  explicit PvPBattleStatusModel(const JsonNode& node)
      : StatusModel("status", "message", node, "＜プレイヤー対戦 メンテナンス＞") {}
};

// The answer of "/battle/vsplayer".
class VsPlayerModel : public AbstractVsModel {
 public:
  VsPlayerModel(const JsonNode& node, const RewardReader& reader);

  // Open ones first, then those that come with a warning, a cup that is not open, and locked ones.
  std::vector<BattleCategory> GetCategoryPriorities() const override;
  bool IsExpired(double now) const;  // the season of the championship that it tells of is over

  // Of one of its eight categories; T is that mode's own record.
  template <class T = BattleCategoryMetaModel>
  T& Meta(BattleCategory category) const {
    return dynamic_cast<T&>(*GetCategoryInfoAt(category)->Meta);
  }

  // Of each banner the description and the period count.
  void SetMissionCampaigns(std::vector<BannerModel> campaigns) { missionCampaigns_ = std::move(campaigns); }
  std::vector<BannerModel> GetPvPCampaignBanners(double now) const;
  std::vector<std::string> GetPvPCampaignMessages(double now) const;
  std::vector<BannerModel> GetCustomBattleBanners(double now) const;
  std::vector<std::string> GetCustomBattleMessages(double now) const;

 private:
  std::vector<BannerModel> GetCustomBattleEvents(double now, BattleScheduleTerm toTerm) const;

  ImmutableKestrovanPvPCampaignListModel kestrovanCampaigns_;
  std::vector<LetsKestrovaCpModel> letsKestrovaCampaigns_;
  std::vector<CustomBattleEventTagModel> customBattleEvents_;
  std::vector<CustomBattleCreateEventModel> customBattleCreateEvents_;
  std::vector<BannerModel> missionCampaigns_;
};

}  // namespace game

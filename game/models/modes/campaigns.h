// Campaigns of the online battles, and the portals of events that the home shows. Times are the server's Unix
// milliseconds.
#pragma once

#include "game/models/profile/user.h"
#include "game/models/shared/shared_records.h"

namespace game {

NAMED_ENUM(PvPCampaignType, UNKNOWN, KESTROVAN, LETS_KESTROVA);

// The common part of the campaign records. The constructor is protected, so a record is made
// through a derived type, which supplies the name of its id field and the prefix of its times.
// With "battle_" these come from "battle_from_time" and "battle_to_time".
struct AbstractPvPCampaignModel {
  PvPCampaignType CampaignType;
  std::string Id, Name, UIFlag, BannerURL, CampaignURL;
  double FromTime = 0, ToTime = 0;

  bool Usable(double now) const;
  BannerModel GetBannerModel() const;

 protected:
  // The times are named `timePrefix` + "from_time" and "to_time".
  AbstractPvPCampaignModel(PvPCampaignType type, const JsonNode& node, std::string_view idKey,
                           const std::string& timePrefix);
};

struct LetsKestrovaCpModel : AbstractPvPCampaignModel {
  explicit LetsKestrovaCpModel(const JsonNode& node)
      : AbstractPvPCampaignModel(PvPCampaignType::LETS_KESTROVA, node, "comeback_event_id", "battle_") {}
};

struct ImmutableKestrovanPvPCampaignModel : AbstractPvPCampaignModel {
  explicit ImmutableKestrovanPvPCampaignModel(const JsonNode& node)
      : AbstractPvPCampaignModel(PvPCampaignType::KESTROVAN, node, "kestrovan_pvp_cp_id", "battle_") {}
};

struct CustomBattleEventTagModel : AbstractPvPCampaignModel {
  explicit CustomBattleEventTagModel(const JsonNode& node)
      : AbstractPvPCampaignModel(PvPCampaignType::UNKNOWN, node, "event_id", "") {}
};

class ImmutableKestrovanPvPCampaignListModel {
 public:
  explicit ImmutableKestrovanPvPCampaignListModel(const JsonNode& array);
  // The result points into campaigns_, so it must not outlive this list.
  const ImmutableKestrovanPvPCampaignModel* GetUsableCampaign(double now) const;  // the first; null: none

 private:
  std::vector<ImmutableKestrovanPvPCampaignModel> campaigns_;
};

// Who has most of a campaign's points, and since when.
struct CpRankingModel : RankingModel {
  double AchieveTime = 0;
  std::string Team;

  explicit CpRankingModel(const JsonNode& node);
};

struct CpRankingListModel {
  // Starts at -1, which can't be mistaken for a place in the ranking.
  int MyRanking = -1;
  std::vector<CpRankingModel> Rankings;

  explicit CpRankingListModel(const JsonNode& node);
};

struct EventPortalModel {
  std::string PortalId;
  double InfoUpdateTime = -1, ToTime = -1;

  explicit EventPortalModel(const JsonNode& node);
};

class CollaboPortalModel {
 public:
  explicit CollaboPortalModel(const JsonNode& node);

  double InfoUpdateTime = -1, LatestPanelTime = -1;

  bool IsPhase1() const { return phase_ == 1; }
  // The end itself still counts as running: with toTime_ at 1000 this is false at 1000 and true at
  // 1001.
  bool IsFinished(double now) const { return toTime_ < now; }
  std::string RemainingDaysText(double now) const;

 private:
  // In milliseconds like the `now` it is compared with; RemainingDaysText divides the difference
  // by 3,600,000 to get hours. The initial -1 counts as finished at any present-day time.
  double toTime_ = -1;
  int phase_ = 0;
};

}  // namespace game

/*
 * Turns server records into campaign, ranking and portal models, whose fields are filled in their
 * constructors. Whether a campaign runs, which one to use and how long a portal stays open are
 * worked out later from a time the caller passes in, so the models keep no clock and can be asked
 * again at another moment.
 */
#include "game/models/modes/campaigns.h"

#include <algorithm>
#include <cmath>

#include "engine/base/text.h"
#include "game/base/time/session_period.h"
#include "game/models/shared/record_reading.h"

namespace game {

AbstractPvPCampaignModel::AbstractPvPCampaignModel(PvPCampaignType type, const JsonNode& node, std::string_view idKey,
                                                   const std::string& timePrefix)
    : CampaignType(type) {
  const ReadFields read(node);
  read(idKey, Id)("name", Name)("ui_flag", UIFlag)("banner_url", BannerURL)("cp_url", CampaignURL);
  read(timePrefix + "from_time", FromTime)(timePrefix + "to_time", ToTime);
}

bool AbstractPvPCampaignModel::Usable(double now) const {
  return IsInSession(FromTime, ToTime, now);
}

BannerModel AbstractPvPCampaignModel::GetBannerModel() const {
  return {.BannerUrl = BannerURL, .Description = Name, .Link = CampaignURL, .FromTime = FromTime, .ToTime = ToTime};
}

ImmutableKestrovanPvPCampaignListModel::ImmutableKestrovanPvPCampaignListModel(const JsonNode& array)
    : campaigns_(ReadRecords<ImmutableKestrovanPvPCampaignModel>(array)) {}

const ImmutableKestrovanPvPCampaignModel* ImmutableKestrovanPvPCampaignListModel::GetUsableCampaign(double now) const {
  // Stops at the first match, so the order of campaigns_ decides between campaigns that run at the
  // same time.
  const auto found = std::ranges::find_if(campaigns_, [now](const auto& campaign) { return campaign.Usable(now); });
  return found == campaigns_.end() ? nullptr : &*found;
}

CpRankingModel::CpRankingModel(const JsonNode& node) : RankingModel(node) {
  ReadFields{node}("achieve_tme", AchieveTime)("team", Team);
}

CpRankingListModel::CpRankingListModel(const JsonNode& node) : Rankings(ReadRecords<CpRankingModel>(node["ranking"])) {
  ReadFields{node}("my_ranking", MyRanking);
}

EventPortalModel::EventPortalModel(const JsonNode& node) {
  ReadFields{node}("portal_id", PortalId)("info_update_time", InfoUpdateTime)("to_time", ToTime);
}

CollaboPortalModel::CollaboPortalModel(const JsonNode& node) {
  const ReadFields read(node);
  read("to_time", toTime_)("phase", phase_)("info_update_time", InfoUpdateTime)("latest_panel_time", LatestPanelTime);
}

std::string CollaboPortalModel::RemainingDaysText(double now) const {
  const double hours = (toTime_ - now) / 3'600'000;
  // A portal that is already over has negative hours and gets this text too.
  if (hours <= 1) return "終了間近";
  if (hours < 12) return "本日終了";
  // Half a day rounds up, so the count starts at 1 here: 12 hours are 0.5 and give 1 day, 36 hours
  // are 1.5 and give 2.
  return Format("あと{0}日", {NumberText(std::round(hours / 24))});
}

}  // namespace game

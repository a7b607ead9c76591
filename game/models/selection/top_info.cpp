/*
 * Turns the home screen's answer into badges, flags, portals and one-time news. The small models
 * read their fields through Read and IsOne, which give a fallback for whatever was not sent, so a
 * missing section still yields a usable record. Sections whose absence matters become optionals or
 * missing nodes instead. Banners are all kept, and GetBannerList picks those in session when
 * asked.
 */
#include "game/models/selection/top_info.h"

namespace game {
namespace {

// In this answer null counts as not sent.
JsonNode Sent(const JsonNode& node, std::string_view key) {
  return node[key].Kind() == JsonKind::Null ? JsonNode() : node[key];
}

template <class T>
T Read(const JsonNode& node, std::string_view key, T absent) {
  // Checking Sent first makes a null field take the fallback without ever reaching the parser.
  return Sent(node, key) ? AppModel::ParseJSONValue(node, key, absent) : absent;
}

bool IsOne(const JsonNode& node, std::string_view key) {
  // Flags come as numbers, and only 1 is true: a missing field, null, 0 or 2 all give false.
  return Read(node, key, 0) == 1;
}

}  // namespace

TopMissionInfoModel::TopMissionInfoModel(const JsonNode& node)
    : IsNew(IsOne(node, "is_new")),
      IsOpen(IsOne(node, "is_open")),
      IsOpenAllMission(IsOne(node, "is_open_all_mission")),
      IsNotification(IsOne(node, "is_notification")),
      Badge(Read(node, "badge", 0)) {}

TopGiftBoxInfoModel::TopGiftBoxInfoModel(const JsonNode& node)
    : IsNew(IsOne(node, "is_new")),
      Badge(Read(node, "badge", 0)),
      ClosestExpireTime(Read(node, "closest_gift_expire_time", -1.0)) {}

TopGuideInfoModel::TopGuideInfoModel(const JsonNode& node)
    : IsOpen(IsOne(node, "is_open")), Badge(Read(node, "badge", 0)) {}

TopTagInfoModel::TopTagInfoModel(const JsonNode& node)
    : Badge(Read(node, "badge", 0)),
      TagLatestTime(Read(node, "tag_latest_time", 0.0)),
      TagDisplayLatestTime(Read(node, "tag_display_latest_time", 0.0)) {}

TopProfileCardInfoModel::TopProfileCardInfoModel(const JsonNode& node)
    : ProfileCardBoxBadge(Read(node, "badge", 0)),
      ProfileCardItemLatestTime(Read(node, "profile_card_item_latest_time", 0.0)),
      LikeReceiveLatestTime(Read(node, "like_receive_latest_time", 0.0)) {}

// IsActive depends on the node being there at all, so the caller passes it through Sent, which
// turns null into a missing node.
PanelMissionInfoModel::PanelMissionInfoModel(const JsonNode& node)
    : IsActive(node != nullptr),
      PanelId(Read(node, "panel_id", std::string())),
      IsNewTab(IsOne(node, "is_new")),
      InfoUpdateTime(Read(node, "info_update_time", 0.0)),
      Badge(Read(node, "badge", 0)) {}

// ResultMessageList is built from the whole answer and holds a value from the start, unlike
// GuideInfo, TutorialStatus and UnlockContents, which are set only when their key was sent.
MutableTopInfoModel::MutableTopInfoModel(const JsonNode& node, const RewardReader& reader)
    : MissionInfo(node["mission"]),
      GiftBoxInfo(node["gift_box"]),
      TagInfo(node["tag_info"]),
      ProfileCardInfo(node["profile_card_info"]),
      PanelMission(Sent(node, "panelmission")),
      ExistsPvPCampaign(Read(node, "exists_pvp_campaign", false)),
      Skarvel(Sent(node, "skarvel")),
      EventPortal(Sent(node, "event_portal")),
      CollaboPortal(Sent(node, "cp_202302_time")),
      ResultMessageList(std::in_place, node, reader) {
  for (const JsonNode& banner : node["bannerlist"].Items()) banners_.emplace_back(banner, reader);
  if (Sent(node, "guide")) GuideInfo.emplace(node["guide"]);
  if (Sent(node, "tutorial_status")) TutorialStatus = node["tutorial_status"].Value();
  // Must come before the loop, which dereferences the optional. A list that was sent but is empty
  // leaves an empty vector, distinct from no value.
  if (Sent(node, "unlock_contents")) UnlockContents.emplace();
  for (const JsonNode& name : node["unlock_contents"].Items()) {
    UnlockContents->push_back(AppModel::ParseEnum(name.Value(), BattleCategory::UNKNOWN));
  }
}

std::vector<TopBannerModel> MutableTopInfoModel::GetBannerList(double time) const {
  // Filters a copy, so banners whose time has not come yet stay in banners_ for a later call.
  std::vector<TopBannerModel> shown = banners_;
  std::erase_if(shown, [time](const TopBannerModel& banner) { return !banner.IsInSession(time); });
  return shown;
}

}  // namespace game

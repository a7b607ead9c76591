// What the home shows beside its picture: badges, banners, portals, and what is to be told once. The screens that the
// home opens change the badges in place, and the home takes out what it has told. Times are the server's.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/definitions/battles/battle_category.h"
#include "game/definitions/rewards/result_messages.h"
#include "game/models/selection/banners.h"

namespace game {

struct TopMissionInfoModel {
  bool IsNew, IsOpen, IsOpenAllMission;
  bool IsNotification;  // a reward waits
  int Badge;

  explicit TopMissionInfoModel(const JsonNode& node);
};

struct TopGiftBoxInfoModel {
  bool IsNew;
  int Badge;
  double ClosestExpireTime;  // -1: no gift expires

  explicit TopGiftBoxInfoModel(const JsonNode& node);
};

struct TopGuideInfoModel {
  bool IsOpen;
  int Badge;

  explicit TopGuideInfoModel(const JsonNode& node);
};

struct TopTagInfoModel {
  int Badge;
  double TagLatestTime, TagDisplayLatestTime;

  explicit TopTagInfoModel(const JsonNode& node);
};

struct TopProfileCardInfoModel {
  int ProfileCardBoxBadge;
  double ProfileCardItemLatestTime, LikeReceiveLatestTime;

  explicit TopProfileCardInfoModel(const JsonNode& node);
};

struct PanelMissionInfoModel {
  bool IsActive;
  std::string PanelId;
  bool IsNewTab;
  double InfoUpdateTime;
  int Badge;

  explicit PanelMissionInfoModel(const JsonNode& node);

  // From the tabs of the board, each with IsNew and Badge.
  template <class Tabs>
  void UpdateTopBadge(const Tabs& tabs) {
    IsNewTab = false;
    Badge = 0;
    for (const auto& tab : tabs) {
      IsNewTab = IsNewTab || tab.IsNew;
      Badge += tab.Badge;
    }
  }
};

// The answer of "/top/info".
class MutableTopInfoModel {
 public:
  MutableTopInfoModel(const JsonNode& node, const RewardReader& reader);

  TopMissionInfoModel MissionInfo;
  TopGiftBoxInfoModel GiftBoxInfo;
  TopTagInfoModel TagInfo;
  TopProfileCardInfoModel ProfileCardInfo;
  PanelMissionInfoModel PanelMission;
  std::optional<TopGuideInfoModel> GuideInfo;
  bool ExistsPvPCampaign;
  JsonNode Skarvel, EventPortal, CollaboPortal;  // for the records of those events; missing while none runs

  // To be applied once, then reset.
  std::optional<ResultMessageListModel> ResultMessageList;
  std::optional<std::string> TutorialStatus;
  std::optional<std::vector<BattleCategory>> UnlockContents;

  std::vector<TopBannerModel> GetBannerList(double time) const;

 private:
  std::vector<TopBannerModel> banners_;
};

}  // namespace game

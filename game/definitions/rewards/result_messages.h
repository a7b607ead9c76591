// Notices that come with many of the server's answers, and that screens show one after the other.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "game/definitions/app/content_links.h"
#include "game/definitions/rewards/rewards.h"

namespace game {

NAMED_ENUM(ResultMessageType, UNKNOWN, CLASS_MATCH, CUP, SNS_LINK, BONUS, PURCHASE, CUSTOM_BATTLE,
           CUSTOM_BATTLE_REWARD_TAG, GOOGLEREWARD, COMEBACK, FRIEND_AGREE, APPLEREWARD, STOCKDECK, SKARVEL,
           SKARVEL_QUALIFYING, SKARVEL_START_ROUND, SKARVEL_START_CHEER, TAG_BATTLE_RECEIVE, TAG_BATTLE_ESTABLISH,
           TAG_BATTLE_REWARD_TAG, TAG_BATTLE_DISBAND, ROYAL_BATTLE, GLORY_MODE, GLORY_MODE_UNLOCK);

NAMED_ENUM(ResultMessageStatus, UNKNOWN = 0, CANCEL = 1, OPEN = 2, ENTRY = 3);

// The room that an alert gives its banner.
NAMED_ENUM(AlertImageSize, UNKNOWN, NORMAL, R, NEWS_S, S, NEWS_L, L, XL);

struct ResultMessageModel {
  ResultMessageType Type = ResultMessageType::UNKNOWN;
  ResultMessageStatus Status = ResultMessageStatus::UNKNOWN;
  std::string Title;
  std::string Text;
  std::string BannerUrl;
  AlertImageSize BannerSize = AlertImageSize::UNKNOWN;
  std::vector<ButtonLinkInfo> ButtonInfos;
  std::vector<ImmutableRewardModel> Rewards;
  std::vector<TagModel> PlayerTags;  // handed over with the message

  ResultMessageModel() = default;
  ResultMessageModel(const JsonNode& node, const RewardReader& reader);

  bool HasButtonInfos() const { return !ButtonInfos.empty(); }
  bool HasRewards() const { return !Rewards.empty(); }
  bool UsableLinksAlert() const { return HasButtonInfos() || !BannerUrl.empty(); }  // the alert with links shows it
};

// The messages of one answer, and the results of a mode's last season where the answer has them. Each result is the
// part of the answer that the mode's own record reads, and missing otherwise.
class ResultMessageListModel {
 public:
  ResultMessageListModel(const JsonNode& node, const RewardReader& reader);

  JsonNode CupResult;
  JsonNode ClassMatchLastSeasonResult;
  JsonNode CustomBattleResultList;
  JsonNode SkarvelResult;
  JsonNode SkarvelQualifyingResult;
  JsonNode RoyalBattleResult;
  JsonNode GloryModeResult;

  const std::vector<ResultMessageModel>& Messages() const { return messages_; }
  std::vector<ResultMessageModel> GetMessageList(ResultMessageType messageType) const;
  bool MessageExists(ResultMessageType messageType) const;
  bool CustomBattleExists() const;
  bool IsEmptyMessage() const;  // nothing to show at all
  void RemoveMessages();

 private:
  std::vector<ResultMessageModel> messages_;
};

// The button that was chosen in a message.
struct ResultMessageCallbackInfo {
  ResultMessageModel Target;
  Content::Name ToContent{};
  std::string Link;

  bool IsInternalLink() const { return !Link.empty() && !Link.starts_with("http"); }
};

// A stamp that a battle brought in.
struct ResultStampModel {
  std::string StampName;
  JsonNode Stamp;  // as StampModel reads it

  explicit ResultStampModel(const JsonNode& node)
      : StampName(AppModel::ParseJSONValue(node, "stamp_name", "")), Stamp(node) {}
};

}  // namespace game

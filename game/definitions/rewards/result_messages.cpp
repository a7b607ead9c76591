/*
 * Reads the notices of an answer and answers questions about them. Each message collects its
 * buttons, tags and rewards from several possible shapes of JSON. Results of the game modes stay
 * beside the messages as plain nodes, so a question about a mode may have to look in both places.
 */
#include "game/definitions/rewards/result_messages.h"

#include <algorithm>

namespace game {

ResultMessageModel::ResultMessageModel(const JsonNode& node, const RewardReader& reader)
    : Type(AppModel::ParseEnum(node, "type", ResultMessageType::UNKNOWN)),
      Status(AppModel::ParseEnum(node, "status", ResultMessageStatus::UNKNOWN)),
      Title(AppModel::ParseJSONValue(node, "title", "")),
      Text(AppModel::ParseJSONValue(node, "text", "")),
      BannerUrl(AppModel::ParseJSONValue(node, "banner_url", "")),
      BannerSize(AppModel::ParseEnum(node, "banner_size", AlertImageSize::UNKNOWN)) {
  // One or several.
  const auto each = [&](std::string_view key, const auto& add) {
    // A lone object is treated as a list of one, and a missing or null value adds nothing.
    const JsonNode& value = node[key];
    if (value.Kind() == JsonKind::Array)
      std::ranges::for_each(value.Items(), add);
    else if (value != nullptr)
      add(value);
  };
  each("button", [this](const JsonNode& item) { ButtonInfos.emplace_back(item); });
  each("tag", [this](const JsonNode& item) { PlayerTags.emplace_back(item); });
  // A reward_type on the message itself makes the whole message node its single reward, and icon
  // is then not read. Otherwise each entry of icon is one reward.
  if (node.Has("reward_type")) {
    Rewards.emplace_back(node, reader);
  } else {
    for (const JsonNode& item : node["icon"].Items()) Rewards.emplace_back(item, reader);
  }
}

ResultMessageListModel::ResultMessageListModel(const JsonNode& node, const RewardReader& reader)
    : CupResult(node["cup_result"]),
      ClassMatchLastSeasonResult(node["class_match_last_season_result"]),
      CustomBattleResultList(node["custom_battle_result"]),
      SkarvelResult(node["skarvel_result"]),
      SkarvelQualifyingResult(node["skarvel_qualifying_result"]),
      RoyalBattleResult(node["royal_battle_result"]),
      GloryModeResult(node["glory_mode_last_season_result"]) {
  for (const JsonNode& item : node["message"].Items()) messages_.emplace_back(item, reader);
}

// Returns copies in the order in which they were sent, so they outlive RemoveMessages.
std::vector<ResultMessageModel> ResultMessageListModel::GetMessageList(ResultMessageType messageType) const {
  std::vector<ResultMessageModel> found;
  std::ranges::copy_if(messages_, std::back_inserter(found),
                       [&](const ResultMessageModel& message) { return message.Type == messageType; });
  return found;
}

// Stops at the first match and copies nothing, which suits a plain yes or no better than
// GetMessageList.
bool ResultMessageListModel::MessageExists(ResultMessageType messageType) const {
  return std::ranges::find(messages_, messageType, &ResultMessageModel::Type) != messages_.end();
}

// Either source is enough: the mode's own result or a message of that type.
bool ResultMessageListModel::CustomBattleExists() const {
  return CustomBattleResultList || MessageExists(ResultMessageType::CUSTOM_BATTLE);
}

bool ResultMessageListModel::IsEmptyMessage() const {
  return messages_.empty() && !CupResult && !ClassMatchLastSeasonResult && !CustomBattleResultList && !SkarvelResult &&
         !SkarvelQualifyingResult && !RoyalBattleResult && !GloryModeResult;
}

// Clears the messages alone. The results of the modes stay, so IsEmptyMessage can still be false
// afterwards.
void ResultMessageListModel::RemoveMessages() {
  messages_.clear();
}

}  // namespace game

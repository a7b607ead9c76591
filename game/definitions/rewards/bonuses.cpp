/*
 * Reads timed bonuses, cleared challenges and lent cards from the server's JSON. The bonus list
 * holds everything it was sent and, beside it, a selection for one moment that Choose derives from
 * TargetUnixtime. Copies made for another time share the same immutable bonus objects.
 */
#include "game/definitions/rewards/bonuses.h"

#include <algorithm>

#include "game/base/time/date_time_utils.h"
#include "game/definitions/cards/card_generator.h"

namespace game {

ImmutableBonusModel::ImmutableBonusModel(const JsonNode& node)
    : Id(AppModel::ParseJSONValue(node, "bonus_id", 0)),
      Type(AppModel::ParseEnum(node, "bonus_type", BonusType::UNKNOWN)),
      Description(AppModel::ParseJSONValue(node, "bonus_desc", "")),
      FromTime(AppModel::ParseJSONValue(node, "from_time", 0.0)),
      ToTime(AppModel::ParseJSONValue(node, "to_time", 0.0)) {}

ImmutableBonusListModel::ImmutableBonusListModel(double targetTime, const JsonNode& array)
    : TargetUnixtime(targetTime) {
  for (const JsonNode& item : array.Items()) all_.push_back(std::make_shared<ImmutableBonusModel>(item));
  Choose();
}

// Starts again from the full list, so a bonus dropped for one time can return for another. Setting
// TargetUnixtime alone changes nothing until this runs.
void ImmutableBonusListModel::Choose() {
  current_ = all_;
  std::erase_if(current_, [this](const auto& bonus) {
    return !DateTimeUtils::IsDuration(TargetUnixtime, bonus->FromTime, bonus->ToTime);
  });
}

ImmutableBonusListModel ImmutableBonusListModel::CreateNewList(double time) const {
  ImmutableBonusListModel list = *this;
  list.TargetUnixtime = time;
  list.Choose();
  return list;
}

// A bonus must pass twice: at TargetUnixtime, to be in the selection, and at now. With a target of
// 1000, a bonus from 2000 to 3000 is not found even when now is 2500.
bool ImmutableBonusListModel::ExistHalfStaminaBonusNow(double now) const {
  return std::ranges::any_of(current_,
                             [now](const auto& bonus) { return bonus->IsHalfStaminaBonus() && bonus->InSession(now); });
}

ImmutableClearChallengeModel::ImmutableClearChallengeModel(const JsonNode& node, const RewardReader& reader)
    : Id(AppModel::ParseJSONValue(node, "id", 0)),
      Text(AppModel::ParseJSONValue(node, "text", "")),
      Exp(AppModel::ParseJSONValue(node, "exp", 0)),
      TagModel(node) {
  // Without the key the optional stays empty, which tells no reward from one with default values.
  if (node.Has("reward")) Reward.emplace(node["reward"], reader);
}

ImmutableChallengeModel::ImmutableChallengeModel(const JsonNode& node, const RewardReader& reader) {
  for (const JsonNode& item : node["clear_list"].Items()) ClearChallenges.emplace_back(item, reader);
  for (const JsonNode& item : node["reward_tag_list"].Items()) RewardTags.emplace_back(item);
}

BattleHelperModel::BattleHelperModel(const JsonNode& node, const RewardReader& reader)
    : User(node),
      HelperToken(AppModel::ParseJSONValue(node, "helper_token", "")),
      Relation(AppModel::ParseEnum(node, "relation", HelperRelation::UNKNOWN)) {
  if (!node.Has("helper_card")) return;
  // The card is cloned before its id is replaced, because User keeps the same node and should
  // still show what the server sent. Without a helper_card, HelperCard stays null.
  JsonNode card = node["helper_card"].Clone();
  HelperCard = reader.Cards.CreateMetaCard(card.Set("card_uqid", "helper"));
}

}  // namespace game

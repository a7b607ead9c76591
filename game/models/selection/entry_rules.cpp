/*
 * Reads the conditions for entering a battle and checks a player or a deck against them. For the
 * entry rule, EntryRule names the kind of bound and Validate decides; the recommendation only
 * carries its bounds and texts. The season's setting builds its deck rule once, when it is read,
 * and later tries decks against it on a copy.
 */
#include "game/models/selection/entry_rules.h"

#include "game/base/time/date_time_utils.h"
#include "game/definitions/app/app_model.h"
#include "game/models/decks/deck.h"
#include "game/models/decks/deck_rule.h"

namespace game {

ImmutableEntryRuleModel::ImmutableEntryRuleModel(const JsonNode& node)
    : NeedClassIdLower(AppModel::ParseEnum(node, "need_class_id_lower", ClassMatchId::UNKNOWN)),
      NeedClassIdUpper(AppModel::ParseEnum(node, "need_class_id_upper", ClassMatchId::UNKNOWN)),
      NeedRankLower(AppModel::ParseJSONValue(node, "need_rank_lower", 0)),
      NeedRankUpper(AppModel::ParseJSONValue(node, "need_rank_upper", 0)) {}

EntryRuleType ImmutableEntryRuleModel::EntryRule() const {
  using enum EntryRuleType;
  const bool hasHighestClass = NeedClassIdUpper != ClassMatchId::UNKNOWN;
  // The class is looked at first: a lower class bound together with a lower rank bound gives
  // CLASS_LOWER.
  if (NeedClassIdLower != ClassMatchId::UNKNOWN) return hasHighestClass ? CLASS_BETWEEN : CLASS_LOWER;
  if (hasHighestClass) return CLASS_UPPER;
  if (NeedRankLower != 0) return NeedRankUpper != 0 ? RANK_BETWEEN : RANK_LOWER;
  return NeedRankUpper != 0 ? RANK_UPPER : NONE;
}

bool ImmutableEntryRuleModel::Validate(int rank, ClassMatchId classId) const {
  // A missing rank bound lets every rank pass. With ranks 10 to 20, both 10 and 20 may enter and
  // 21 may not.
  return ValidateClassIdLower(classId) && ValidateClassIdUpper(classId) && ValidateRankLower(rank) &&
         ValidateRankUpper(rank);
}

ImmutableRecommendEntryRuleModel::ImmutableRecommendEntryRuleModel(const JsonNode& node)
    : RecommendRankLower(AppModel::ParseJSONValue(node, "recommend_rank_lower", 0)),
      RecommendGuideLower(AppModel::ParseJSONValue(node, "recommend_guide_lower", 0)),
      RecommendRankAlert(node["recommend_rank_alert"].Value()),
      RecommendAlert(node["recommend_alert"].Value()) {}

RecommendEntryRuleType ImmutableRecommendEntryRuleModel::RuleType() const {
  // The sum must match the numbers of the enum: guide 2 plus rank 1 is BOTH, 3. Renumbering the
  // enum would break the cast.
  return static_cast<RecommendEntryRuleType>((RecommendGuideLower > 0 ? 2 : 0) + (RecommendRankLower > 0 ? 1 : 0));
}

IkusaSettingModel::IkusaSettingModel(const JsonNode& node) {
  // A clone, so that the changes below do not reach the caller's settings. Without the bans an
  // empty object is used, which also drops the times: both become 0 and the period is empty.
  JsonNode setting = node.Has("ban_card_id") ? node.Clone() : JsonNode::Object();
  // Must come before the rule is built from `setting`. A deck cost sent by the server is
  // overwritten with 180.
  setting.Set("deck_cost", DECK_COST).Set("ikusa_rule", true);
  DeckRule = std::make_shared<DeckRuleModel>(setting, DeckKind::UNKNOWN);
  FromTime = AppModel::ParseJSONValue(setting, "from_time", 0.0);
  ToTime = AppModel::ParseJSONValue(setting, "to_time", 0.0);
}

bool IkusaSettingModel::IsDuration(double now) const {
  return DateTimeUtils::IsDuration(now, FromTime, ToTime);
}

bool IkusaSettingModel::IsDurationAndValidDeck(double now, const CardDeckModel* deck) const {
  if (!deck || !IsDuration(now)) return false;
  // The rule is put into a copy, so the player's own deck keeps the rule it had, and completeness
  // is judged under the season's rule.
  CardDeckModel copy(*deck);
  copy.Inject(*DeckRule, DECK_COST);
  return copy.IsCompletion();
}

}  // namespace game

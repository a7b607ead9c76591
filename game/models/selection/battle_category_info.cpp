/*
 * Builds one menu category from the server's JSON and answers which of its battles are open.
 * ParseMeta picks the class that holds the button's state, and the factory turns each event into a
 * battle. Searches by kind or id first pass through ActiveBattles, so a closed battle is not found
 * even if its id is right. UpdateAll carries a new time to the battles and then to Meta, while the
 * searches take their own `now`. The play counter and the helper lists are separate small records
 * that share no state with the category.
 */
#include "game/models/selection/battle_category_info.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "game/models/modes/class_match.h"
#include "game/models/modes/colosseum.h"
#include "game/models/modes/cup.h"
#include "game/models/modes/custom_battle.h"
#include "game/models/modes/royal_battle.h"
#include "game/models/modes/skarvel.h"
#include "game/models/modes/viewing.h"
#include "game/models/selection/battle_area_helper.h"
#include "game/models/shared/kept_answer.h"

namespace game {
namespace {

// The position in this table is also the index into helpers_, for filling and for reading, so its
// length must match that array's size.
constexpr std::pair<Tribe, std::string_view> HELPER_KEYS[] = {
    {Tribe::GOD, "god"}, {Tribe::DEMON, "evil"}, {Tribe::DRAGON, "dragon"}};

std::shared_ptr<BattleCategoryMetaModel> ParseMeta(BattleCategory category, const JsonNode& node,
                                                   const RewardReader& reader) {
  switch (category) {
    case BattleCategory::CLASS_MATCH:
      return std::make_shared<ClassMatchMetaModel>(node, reader.Now);
    case BattleCategory::COLOSSEUM:
      return std::make_shared<ColosseumMetaModel>(node, reader.Now);
    case BattleCategory::CUP:
      return std::make_shared<CupMetaModel>(node, reader.Now);
    case BattleCategory::CUSTOM_BATTLE:
      return std::make_shared<CustomBattleMetaModel>(node, reader.Now);
    case BattleCategory::SKARVEL:
      return std::make_shared<SkarvelMetaModel>(node, reader.Now);
    case BattleCategory::VIEWING:
      return std::make_shared<ViewingMetaModel>(node, reader.Now);
    case BattleCategory::ROYAL_BATTLE:
      return std::make_shared<RoyalBattleMetaModel>(node, reader.Now);
    default:
      // The base class serves several categories and must be told which one it is; the classes
      // above are not passed it.
      return std::make_shared<BattleCategoryMetaModel>(category, node, reader.Now);
  }
}

}  // namespace

BattleCategoryMetaModel::BattleCategoryMetaModel(BattleCategory category, const JsonNode& node, double now)
    : Category(category),
      Flag(AppModel::ParseEnum(node, "flag", BattleFlag::UNKNOWN)),
      Notification(AppModel::ParseJSONValue(node, "notification", false)),
      RecommendEntryRule(node),
      BonusList(now, node["bonus"]) {}

void BattleCategoryMetaModel::Update(double now) {
  currentTime_ = now;
  // The bonus list is replaced as a whole by one made for the new time.
  BonusList = BonusList.CreateNewList(now);
}

BattleCategoryInfoModel::BattleCategoryInfoModel(BattleCategory category, const JsonNode& node,
                                                 const RewardReader& reader)
    : Meta(ParseMeta(category, node, reader)) {
  for (const JsonNode& event : node["event"].Items()) {
    // An event for which the factory returns null is left out. The loops below rely on this, as
    // they use each battle without a null test.
    if (BattleAreaPtr battle = BattleAreaFactory::Create(event, reader)) battles_.push_back(std::move(battle));
  }
}

void BattleCategoryInfoModel::UpdateAll(double now) {
  for (const BattleAreaPtr& battle : battles_) battle->UpdateAll(now);
  Meta->Update(now);
}

std::vector<BattleAreaPtr> BattleCategoryInfoModel::ActiveBattles(double now) const {
  // Only the pointers are copied: erasing from `active` leaves battles_ whole, and the battles
  // themselves are shared with it.
  std::vector<BattleAreaPtr> active = battles_;
  std::erase_if(active, [now](const auto& battle) { return !BattleAreaHelper::IsInSessionNow(battle.get(), now); });
  return active;
}

BattleAreaPtr BattleCategoryInfoModel::Find(std::string_view battleId, double now) const {
  // The first match in the server's order wins. FindActiveBattle casts only afterwards, so if this
  // battle is of another kind the answer is null, and no later match is tried.
  for (const BattleAreaPtr& battle : ActiveBattles(now)) {
    if (battle->IsEqualOrInclude(battleId)) return battle;
  }
  return nullptr;
}

BattleCountModel::BattleCountModel(const JsonNode& node)
    : Count(AppModel::ParseJSONValue(node, "battle_cnt", 0)),
      CountLimit(AppModel::ParseJSONValue(node, "battle_cnt_limit", 0)) {}

int BattleCountModel::RestCount() const {
  // With a limit of 5, a count of 2 leaves 3 and a count of 7 leaves -2, which IsLimit also takes
  // as used up. A negative count is treated as 0, so it cannot raise the rest above the limit.
  return ExistsLimit() ? CountLimit - std::max(Count, 0) : std::numeric_limits<int>::max();
}

BattleHelperListModel::BattleHelperListModel(const JsonNode& node, const RewardReader& reader) {
  for (std::size_t i = 0; i < helpers_.size(); ++i) {
    for (const JsonNode& helper : SoundPart(node["helper_list"])[HELPER_KEYS[i].second].Items()) {
      helpers_[i].emplace_back(helper, reader);
    }
  }
}

const std::vector<BattleHelperModel>* BattleHelperListModel::operator[](Tribe tribe) const {
  for (std::size_t i = 0; i < helpers_.size(); ++i) {
    // The pointer leads into this object and must not outlive it. A known tribe without helpers
    // gives an empty list, not null.
    if (HELPER_KEYS[i].first == tribe) return &helpers_[i];
  }
  return nullptr;
}

}  // namespace game

/*
 * Keeps the categories of a battle menu, finds the category of a battle, and filters the banners
 * that link to battles. The constructor creates one record per category and then marks the
 * emptiable ones; UpdateAll repeats that marking after the records have been refreshed. Banner
 * checks go through the same battle lookup, so a banner disappears once its battle is no longer
 * active.
 */
#include "game/models/selection/vs_top.h"

#include <algorithm>

#include "engine/base/text.h"
#include "game/models/shared/kept_answer.h"

namespace game {
namespace {

// Empty when the link names no battle.
std::string IncludedBattleId(const std::string& link) {
  // A link such as "vscpu/abc" yields "abc". One with more parts, such as "vscpu/abc/1", names no
  // single battle and yields an empty string.
  if (link.find("vscpu/") == std::string::npos && link.find("vsplayer/") == std::string::npos) return {};
  const std::vector<std::string> parts = Split(link, "/");
  return parts.size() == 2 ? parts[1] : std::string();
}

}  // namespace

AbstractVsModel::AbstractVsModel(const JsonNode& node, const RewardReader& reader,
                                 const std::vector<BattleCategory>& categories, std::vector<BattleCategory> emptiable)
    : emptiable_(std::move(emptiable)), banners_(BannerModel::ReadList(node["bannerlist"])) {
  for (const BattleCategory category : categories) {
    // The key is the category's enum name in lower case, so renaming an enumerator changes what is
    // read. Text in place of the record raises, and the whole model is then not created.
    const JsonNode& info = SoundPart(node[ToLower(EnumName(category))]);
    infos_.push_back(std::make_shared<BattleCategoryInfoModel>(category, info, reader));
  }
  // Has to follow the loop, because it looks the categories up in infos_.
  SetAllBattleCategoryStatus(reader.Now);
}

void AbstractVsModel::UpdateAll(double now) {
  // The records are refreshed first, so that the status is worked out from their new state.
  for (const auto& info : infos_) info->UpdateAll(now);
  SetAllBattleCategoryStatus(now);
}

void AbstractVsModel::SetAllBattleCategoryStatus(double now) {
  for (const BattleCategory category : emptiable_) {
    // The pointer is used unchecked, so each emptiable category must also be among those given to
    // the constructor.
    const auto info = GetCategoryInfoAt(category);
    const bool isEmpty = info->GetActiveBattleList(now).empty();
    info->Meta->BattleCategoryStatus = isEmpty ? BattleCategoryStatus::EMPTY : BattleCategoryStatus::NORMAL;
  }
}

std::shared_ptr<BattleCategoryInfoModel> AbstractVsModel::GetCategoryInfoAt(BattleCategory category) const {
  const auto found = std::ranges::find(infos_, category, [](const auto& info) { return info->Meta->Category; });
  return found == infos_.end() ? nullptr : *found;
}

BattleCategory AbstractVsModel::GetCategoryByBattleId(std::string_view battleId, double now) const {
  for (const auto& info : infos_) {
    // Only battles active at that time count, and the first category in menu order that has the id
    // wins.
    if (info->FindActiveBattle(battleId, now)) return info->Meta->Category;
  }
  return BattleCategory::UNKNOWN;
}

BattleCategory AbstractVsModel::GetCategoryByBattleIds(const std::vector<std::string>& battleIds, double now) const {
  // The order of the ids decides, not that of the categories: the first id that is found anywhere
  // gives the answer.
  for (const std::string& battleId : battleIds) {
    if (const auto category = GetCategoryByBattleId(battleId, now); category != BattleCategory::UNKNOWN)
      return category;
  }
  return BattleCategory::UNKNOWN;
}

std::vector<BannerModel> AbstractVsModel::GetBattleBannerList(double now) const {
  std::vector<BannerModel> list = banners_;
  std::erase_if(list, [&](const BannerModel& banner) {
    return !IsInSession(banner.FromTime, banner.ToTime, now) || !CheckAvailableBannerLink(banner, now);
  });
  return list;
}

bool AbstractVsModel::CheckAvailableBannerLink(const BannerModel& banner, double now) const {
  const std::string battleId = IncludedBattleId(banner.Link);
  // A link that names no battle passes, so plain announcements depend on their period alone.
  return battleId.empty() || GetCategoryByBattleId(battleId, now) != BattleCategory::UNKNOWN;
}

// QUEST is not emptiable, so its BattleCategoryStatus is not touched by the base class.
VsCpuModel::VsCpuModel(const JsonNode& node, const RewardReader& reader)
    : AbstractVsModel(node, reader, {BattleCategory::QUEST, BattleCategory::DECISIVE, BattleCategory::TOWER},
                      {BattleCategory::DECISIVE, BattleCategory::TOWER}) {}

std::vector<BattleCategory> VsCpuModel::GetCategoryPriorities() const {
  std::vector<BattleCategory> order;
  for (const auto& info : infos_) order.push_back(info->Meta->Category);
  std::ranges::stable_sort(order, {}, [this](BattleCategory category) {
    const BattleCategoryMetaModel& meta = *GetCategoryInfoAt(category)->Meta;
    // Lower keys come first, and equal ones keep the menu order. With QUEST locked, DECISIVE under
    // an entry rule and TOWER free, the keys 2, 1 and 0 give TOWER, DECISIVE, QUEST.
    return meta.Flag == BattleFlag::LOCKED ? 2 : int{meta.RecommendEntryRule.HasRule()};
  });
  return order;
}

}  // namespace game

/*
 * Builds the quest areas once from the server's answer and hands them out with the bonuses that
 * hold at a given time. The areas are shared, not copied, between the model and each ActiveQuest
 * it returns.
 */
#include "game/models/selection/quest.h"

#include "game/models/shared/kept_answer.h"

namespace game {
namespace {

QuestType TypeOfWorld(std::string_view worldId) {
  if (worldId == "qw1") return QuestType::INTRODUCTION;
  if (worldId == "qw2") return QuestType::GOD;
  if (worldId == "qw3") return QuestType::EVIL;
  if (worldId == "qw4") return QuestType::DRAGON;
  return worldId == "qw5" ? QuestType::BASIC : QuestType::UNKNOWN;
}

}  // namespace

// TypeOfWorld reads the member WorldId, so WorldId must stay declared before QuestType. An area of
// an unlisted world is kept, with type UNKNOWN.
QuestAreaModel::QuestAreaModel(const JsonNode& node, const RewardReader& reader)
    : AbstractBattleAreaModel(game::BattleType::QUEST, node, reader),
      WorldId(node["world_id"].Value()),
      QuestType(TypeOfWorld(WorldId)),
      BannerInfo{.BannerBundleName = Id, .BannerAssetName = Id, .ButtonEnabled = true} {
  Category = BattleCategory::QUEST;
}

QuestModel::QuestModel(const JsonNode& node, const RewardReader& reader) : bonuses_(0, node["bonus"]) {
  for (const JsonNode& area : SoundPart(node["area"]).Items())
    areas_.push_back(std::make_shared<QuestAreaModel>(area, reader));
}

ActiveQuest QuestModel::GetActiveQuest(double now) {
  ActiveQuest quest{areas_, bonuses_.CreateNewList(now)};
  // This writes into the shared areas, so an ActiveQuest from an earlier call sees the new bonuses
  // in its areas too, while its own Bonuses member stays as it was.
  for (const auto& area : areas_) area->BonusList = quest.Bonuses;
  return quest;
}

}  // namespace game

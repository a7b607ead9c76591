/*
 * Reads the tower's floors and works out from their states which one the player faces next, and
 * reads the result of a tower season with its reward, if there is one.
 */
#include "game/models/selection/tower.h"

#include <algorithm>

namespace game {

TowerAreaModel::TowerAreaModel(const JsonNode& node, const RewardReader& reader)
    : AbstractBattleAreaModel(game::BattleType::TOWER, node, reader),
      TowerSeason(node["tower_season"].Value()),
      ClearedMaxFloor(AppModel::ParseJSONValue(node, "cleared_max_floor", 0)) {
  Category = BattleCategory::TOWER;
  TargetDeckKind = DeckKind::TOWER;
  Num = AppModel::ParseJSONValue(node, "num", 0);
  // Without this return, all_of would report an empty tower as fully cleared.
  if (Stages.empty()) return;
  // Floors run from the top down, so the first match is the highest floor passed.
  const auto passed =
      std::ranges::find_if(Stages, [](const auto& floor) { return floor->IsClear() || floor->IsSkip(); });
  // The next floor to play lies one place before the highest passed one. With 5 floors and index 3
  // passed, the focus is 2; with none passed, the end position 5 gives 4, the bottom floor; with
  // the top passed, -1 is raised to 0.
  CurrentFocusStageIndex = std::max(static_cast<int>(passed - Stages.begin()) - 1, 0);
  IsAllStagesCleared = std::ranges::all_of(Stages, &BattleStageModel::IsClear);
}

ImmutableBattleTowerResultModel::ImmutableBattleTowerResultModel(const JsonNode& node, const RewardReader& reader)
    : TowerSeason(node["tower_season"].Value()) {
  if (node.Has("reward")) Reward.emplace(node["reward"], reader);
}

}  // namespace game

// The tower: an area whose stages are floors. Its list runs from the top floor down.
#pragma once

#include "game/models/selection/battle_area.h"

namespace game {

class TowerAreaModel : public AbstractBattleAreaModel {
 public:
  TowerAreaModel(const JsonNode& node, const RewardReader& reader);

  std::string TowerSeason;
  int ClearedMaxFloor;
  int CurrentFocusStageIndex = 0;   // the only floor that can be played
  bool IsAllStagesCleared = false;  // and none was skipped
  bool IsSkipDone = false;

  bool IsAllTryableStagesCleared() const { return IsCleared(); }
};

struct ImmutableBattleTowerResultModel {
  std::string TowerSeason;
  std::optional<ImmutableRewardModel> Reward;

  ImmutableBattleTowerResultModel(const JsonNode& node, const RewardReader& reader);
  bool HasReward() const { return Reward.has_value(); }
};

// The server's question before a floor is skipped.
struct TowerSkipCheckModel {
  std::string Title, Message;

  explicit TowerSkipCheckModel(const JsonNode& node) : Title(node["title"].Value()), Message(node["message"].Value()) {}
};

}  // namespace game

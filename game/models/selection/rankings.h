// The rankings of events, of the tower and of the missions of all players.
#pragma once

#include <vector>

#include "game/models/profile/user.h"

namespace game {

// Of the cups, the custom battles and the championship.
struct TopRankingModel : RankingModel {
  std::int64_t WinCount = 0, ContinuousWinCount = 0, PlayCount = 0;

  explicit TopRankingModel(const JsonNode& node);
};

struct TowerRankingModel : RankingModel {
  int ClearedFloor;

  explicit TowerRankingModel(const JsonNode& node);
};

struct TowerRankingListModel {
  int MyRanking;  // -1: the player has no place
  std::vector<TowerRankingModel> Rankings;

  explicit TowerRankingListModel(const JsonNode& node);
};

struct VsAllMissionRankingModel : RankingModel {
  using RankingModel::RankingModel;

  bool IsOverMaxValue() const;
  std::vector<int> GetMyBestDigit() const;  // as VsAllMissionModel gives them
};

struct VsAllMissionRankingListModel {
  std::int64_t MyRanking;
  std::vector<VsAllMissionRankingModel> Rankings;

  explicit VsAllMissionRankingListModel(const JsonNode& node);
};

}  // namespace game

/*
 * Reads ranking rows and the player's own place from the server's answers. Each list model keeps
 * its rows in the order sent, and the mission ranking borrows its limit and digit splitting from
 * VsAllMissionModel so that both show points alike.
 */
#include "game/models/selection/rankings.h"

#include "game/models/selection/battle_area.h"
#include "game/models/shared/record_reading.h"

namespace game {

TopRankingModel::TopRankingModel(const JsonNode& node) : RankingModel(node) {
  ReadFields{node}("win_cnt", WinCount)("continuous_win_cnt", ContinuousWinCount)("play_cnt", PlayCount);
}

TowerRankingModel::TowerRankingModel(const JsonNode& node)
    : RankingModel(node), ClearedFloor(AppModel::ParseJSONValue(node, "cleared_floor", 0)) {}

TowerRankingListModel::TowerRankingListModel(const JsonNode& node)
    : MyRanking(AppModel::ParseJSONValue(node, "my_ranking", -1)) {
  for (const JsonNode& row : node["ranking"].Items()) Rankings.emplace_back(row);
}

bool VsAllMissionRankingModel::IsOverMaxValue() const {
  // Points equal to MAX_VALUE are not over it; only a larger number is.
  return Point > VsAllMissionModel::MAX_VALUE;
}

std::vector<int> VsAllMissionRankingModel::GetMyBestDigit() const {
  return VsAllMissionModel::Digits(Point);
}

// A missing place reads as 0 here, whereas TowerRankingListModel uses -1.
VsAllMissionRankingListModel::VsAllMissionRankingListModel(const JsonNode& node)
    : MyRanking(AppModel::ParseJSONValue<std::int64_t>(node, "my_ranking", 0)) {
  for (const JsonNode& row : node["ranking"].Items()) Rankings.emplace_back(row);
}

}  // namespace game

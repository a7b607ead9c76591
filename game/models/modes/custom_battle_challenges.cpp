/*
 * Builds the models of the challenge answers from their JSON, each constructor reading its own
 * node and handing the reward reader on where its parts need one. Only the climax battles are
 * altered on the way: their schedules get a result term in front before the tournament models are
 * made from them.
 */
#include "game/models/modes/custom_battle_challenges.h"

#include "game/models/shared/record_reading.h"

namespace game {

CustomBattleChallengeModel::CustomBattleChallengeModel(const JsonNode& node, const RewardReader& reader)
    : Tags(ReadRecords<CustomBattleTagModel>(node["tag_list"], reader)) {
  ReadFields{node}("balloon_text", BalloonText)("to_datetime", ToDateTime);
}

CustomBattleChallengeDetailModel::CustomBattleChallengeDetailModel(const JsonNode& node, const RewardReader& reader)
    : MonthlyChallenge(node["monthly"], reader), OwnerChallenge(node["owner"], reader) {
  // Without an "event" in the answer the optional stays empty, while the other two challenges are
  // built in any case.
  if (ReadFields::IsSent(node, "event")) EventChallenge.emplace(node["event"], reader);
}

// The player's own fields lie beside "point" in the same node.
CustomBattlePlayerAchievementModel::CustomBattlePlayerAchievementModel(const JsonNode& node) : Player(node) {
  ReadFields{node}("point", Point);
}

CustomBattlePlayerAchievementListModel::CustomBattlePlayerAchievementListModel(const JsonNode& node)
    : TagDisplayPlayers(ReadRecords<CustomBattlePlayerAchievementModel>(node["tag_display_player"])) {}

CustomBattleAchievementClimaxBattleListModel::CustomBattleAchievementClimaxBattleListModel(const JsonNode& node,
                                                                                           const RewardReader& reader) {
  for (const JsonNode& battle : node["custom_battle"].Items()) {
    // Anything but an object is skipped, so the list may be shorter than the answer's.
    if (battle.Kind() != JsonKind::Object) continue;
    // The first term that holds now counts. The others still tell how long the battles were.
    JsonNode schedule = JsonNode::Parse(R"([{"term": "result", "from_time": 0, "to_time": 4071887644000}])");
    for (const JsonNode& term : battle["schedule"].Items()) schedule.Add(term);
    // The schedule is replaced in a copy, so that the answer passed in keeps its own.
    JsonNode ended = battle.Clone();
    ended.Set("schedule", schedule);
    ClimaxBattles.push_back(std::make_shared<CustomBattleAreaModel>(ended, reader));
  }
}

}  // namespace game

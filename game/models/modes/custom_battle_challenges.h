// What players earn with tournaments besides their results: tags that grow with missions, and this month's standing.
#pragma once

#include "game/models/modes/custom_battle.h"

namespace game {

struct CustomBattleChallengeModel {
  std::optional<std::string> BalloonText;
  double ToDateTime = 0;  // 0: it has no end
  std::vector<CustomBattleTagModel> Tags;

  CustomBattleChallengeModel(const JsonNode& node, const RewardReader& reader);
};

// The answer of "/custombattle/challenge".
struct CustomBattleChallengeDetailModel {
  std::optional<CustomBattleChallengeModel> EventChallenge;
  CustomBattleChallengeModel MonthlyChallenge, OwnerChallenge;

  CustomBattleChallengeDetailModel(const JsonNode& node, const RewardReader& reader);
};

struct CustomBattlePlayerAchievementModel {
  UserModel Player;
  std::int64_t Point = 0;

  explicit CustomBattlePlayerAchievementModel(const JsonNode& node);
};

// The answers of "/custombattle/achievementpermanent" and "/custombattle/achievementweekend".
struct CustomBattlePlayerAchievementListModel {
  std::vector<CustomBattlePlayerAchievementModel> TagDisplayPlayers;

  explicit CustomBattlePlayerAchievementListModel(const JsonNode& node);
};

// The answer of "/custombattle/achievementclimaxbattle": they are all over, whatever their schedules say.
struct CustomBattleAchievementClimaxBattleListModel {
  std::vector<std::shared_ptr<CustomBattleAreaModel>> ClimaxBattles;

  CustomBattleAchievementClimaxBattleListModel(const JsonNode& node, const RewardReader& reader);
};

}  // namespace game

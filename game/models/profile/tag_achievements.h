// The records of who has obtained a player tag most often.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "game/definitions/rewards/tag.h"
#include "game/models/profile/user.h"

namespace game {

struct TagAchievementModel {
  int Id = 0;
  std::string Name, Desc;
  double FromTime = 0;
  TagModel Tag;

  explicit TagAchievementModel(const JsonNode& node);
};

struct TagAchievementPlayerModel {
  UserModel User;
  int OrderNo = 0, Count = 0;

  explicit TagAchievementPlayerModel(const JsonNode& node);
  TagAchievementPlayerModel(UserModel user, int count, int orderNo)
      : User(std::move(user)), OrderNo(orderNo), Count(count) {}
};

struct TagAchievementPlayersModel {
  TagAchievementModel Achievement;
  std::vector<TagAchievementPlayerModel> Players;  // all or friends, whichever was asked for
  std::optional<int> OwnCount;
  int AllTotalCount = 0, FriendTotalCount = 0;  // told with all players alone

  explicit TagAchievementPlayersModel(const JsonNode& node);

  // Puts the login user where his own count belongs. The server's lists may lack him.
  void UpdateOwnTagAchievement(const UserModel& loginUser);
};

}  // namespace game

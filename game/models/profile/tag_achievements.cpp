/*
 * Reads the list of players who obtained a tag, with their counts, and then fits the login user
 * into it. UpdateOwnTagAchievement works from the OwnCount that the constructor read, and does
 * nothing if the node had none.
 */
#include "game/models/profile/tag_achievements.h"

#include <algorithm>
#include <tuple>

#include "game/definitions/app/app_model.h"

namespace game {

TagAchievementModel::TagAchievementModel(const JsonNode& node)
    : Id(AppModel::ParseJSONValue(node, "tag_display_id", 0)),
      Name(AppModel::ParseJSONValue(node, "name", "")),
      Desc(AppModel::ParseJSONValue(node, "desc", "")),
      FromTime(AppModel::ParseJSONValue(node, "from_time", 0.0)),
      Tag(node) {}

TagAchievementPlayerModel::TagAchievementPlayerModel(const JsonNode& node)
    : User(node),
      OrderNo(AppModel::ParseJSONValue(node, "order_no", 0)),
      Count(AppModel::ParseJSONValue(node, "count", 0)) {}

TagAchievementPlayersModel::TagAchievementPlayersModel(const JsonNode& node) : Achievement(node) {
  // The presence of "all" decides which list is read; without it the totals stay 0.
  const bool hasAll = node.Has("all");
  for (const JsonNode& player : node[hasAll ? "all" : "friend"]["tag_display_player"].Items())
    Players.emplace_back(player);
  if (hasAll) {
    AllTotalCount = AppModel::ParseJSONValue(node["all"], "total_count", 0);
    FriendTotalCount = AppModel::ParseJSONValue(node["friend"], "total_count", 0);
  }
  if (node.Has("own_count")) OwnCount = AppModel::ParseJSONValue(node, "own_count", 0);
}

void TagAchievementPlayersModel::UpdateOwnTagAchievement(const UserModel& loginUser) {
  if (!OwnCount) return;
  const auto isOwn = [&](const TagAchievementPlayerModel& player) { return player.User.UserId == loginUser.UserId; };
  const auto own = std::ranges::find_if(Players, isOwn);
  if (own != Players.end())
    own->Count = *OwnCount;
  else
    Players.emplace_back(loginUser, *OwnCount, Players.empty() ? 1 : Players.back().OrderNo + 1);
  std::ranges::stable_sort(Players, {}, [&](const TagAchievementPlayerModel& player) {
    // Higher counts come first, and among equal counts the login user leads, then the lower
    // OrderNo. With counts 5, 3, 3 and an own count of 3, he comes second. OrderNo itself is not
    // renumbered.
    return std::tuple(-player.Count, !isOwn(player), player.OrderNo);
  });
}

}  // namespace game

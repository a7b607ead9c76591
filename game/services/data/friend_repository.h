// Asks about the player's friends, and changes who they are. The tasks fail with an APIErrorException.
#pragma once

#include "engine/run/task.h"
#include "game/models/profile/friends.h"

namespace game::FriendRepository {

Task<FriendApplyResultModel> ApplyFriend(std::uint64_t userId);
Task<FriendDeleteResultModel> DeleteFriend(std::uint64_t userId);
Task<FriendListModel> GetFriends();
Task<> ProtectFriend(std::uint64_t userId, bool isSwitch);  // false releases him

}  // namespace game::FriendRepository

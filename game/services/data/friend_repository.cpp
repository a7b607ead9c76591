/*
 * Sends one request for each friend operation and turns the answer into a model where there is
 * one. Nothing is kept between calls.
 */
#include "game/services/data/friend_repository.h"

#include "game/services/server/endpoints.h"

namespace game::FriendRepository {

Task<FriendApplyResultModel> ApplyFriend(std::uint64_t userId) {
  return Endpoints::FriendApplyAPI(userId).SendAsync<FriendApplyResultModel>();
}

Task<FriendDeleteResultModel> DeleteFriend(std::uint64_t userId) {
  return APIRequest("/friend/delete", APIFlags::MASTER_CHECK | APIFlags::TRANSACTION)
      .With("user_id", NumberText(userId))
      .SendAsync<FriendDeleteResultModel>();
}

Task<FriendListModel> GetFriends() {
  // The list lies under "friend" in the answer, so that node is picked out before the model is
  // built from it.
  return APIRequest("/friend/list", APIFlags::MASTER_CHECK | APIFlags::PLAIN_ANSWER)
      .SendAsync([](const JsonNode& data) { return FriendListModel(data["friend"]); });
}

Task<> ProtectFriend(std::uint64_t userId, bool isSwitch) {
  co_await APIRequest("/friend/protect").With("user_id", NumberText(userId)).With("switch", isSwitch).SendAsync();
}

}  // namespace game::FriendRepository

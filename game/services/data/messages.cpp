/*
 * Fetches the list of past messages, or one of them by its id and type, where the type travels as
 * its enumerator's name in lower case.
 */
#include "game/services/data/messages.h"

#include "engine/base/text.h"
#include "game/services/server/api_request.h"

namespace game::MessageAPIRepository {

Task<ImmutableMessageListModel> GetHistories() {
  return APIRequest("/member/messagehistlist").SendAsync<ImmutableMessageListModel>();
}

Task<ImmutableMessageModel> GetHistory(const std::string& messageId, AppMessageType type) {
  return APIRequest("/member/messagehistdesc")
      .With("message_id", messageId)
      .With("type", ToLower(EnumName(type)))
      .SendAsync<ImmutableMessageModel>();
}

}  // namespace game::MessageAPIRepository

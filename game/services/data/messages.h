// The messages that the player has been sent before. Both tasks fail with an APIErrorException.
#pragma once

#include <string>

#include "engine/run/task.h"
#include "game/models/shared/message.h"

namespace game::MessageAPIRepository {

Task<ImmutableMessageListModel> GetHistories();
Task<ImmutableMessageModel> GetHistory(const std::string& messageId, AppMessageType type);  // in full

}  // namespace game::MessageAPIRepository

// Push messages from the operator: whether the player wants them, and those that wait to be told.
#pragma once

#include <deque>
#include <optional>
#include <string>

#include "engine/run/task.h"
#include "game/base/names.h"

namespace game::PushMessages {

struct PushNotificationModel {
  std::string PushId, Description;

  bool IsUserPush() const { return PushId.starts_with('U'); }  // meant for him to read
};

void Listen();  // from now on, once there is a token

// Those that came while the program ran, oldest first. The next call gives the later ones.
std::deque<PushNotificationModel> TakePending();

// Changes the topic, and tells the server. Gives what went wrong, in words for the player.
Task<std::optional<std::string>> UpdateOperatingPushEnabled(bool enabled);

}  // namespace game::PushMessages

// Push messages: the device's token, and the topics that it listens to.
#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/run/task.h"
#include "game/base/names.h"

namespace game::PushNotificationManager {

// Asks for the token, once in a run. False: the service has failed; one that does not answer only gives no token.
Task<bool> TryInitializeAsync();
bool Initialized();
const std::optional<std::string>& PushToken();

// Without a token these do nothing. They end when the service has answered, in whatever way, or after a second.
Task<> SubscribeAll(std::uint64_t userId, bool operatingPush);  // the operator's messages go out in ten groups
Task<> UnsubscribeAllOperatingTopics();

// Whether the operator's messages come, or stay away, from now on. Without a token nobody can switch them on.
Task<bool> SubscribeOperatingTopic(std::uint64_t userId, bool enabled);

}  // namespace game::PushNotificationManager

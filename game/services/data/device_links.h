// Links the player's account with a provider's, by which he can move to another device.
#pragma once

#include <optional>
#include <string>

#include "engine/run/task.h"
#include "game/services/data/auth_service.h"

namespace game::ChangeDeviceLinkService {

// These fail with an APIErrorException. `token` is for Apple, `forceLogout` for LINE; `forceUpdate` takes the link away
// from another account.
Task<DeviceLink> Link(ChangeDeviceType type, std::optional<std::string> token, bool forceLogout, bool forceUpdate);
Task<> Unlink(ChangeDeviceType type);

}  // namespace game::ChangeDeviceLinkService

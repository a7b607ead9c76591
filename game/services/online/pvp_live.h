// Whether the player wants to hear of invitations to online battles just now. Screens switch it; the channel follows.
#pragma once

#include <functional>

#include "engine/run/signal.h"
#include "game/base/names.h"

namespace game::PvPReadyHelper {

void ActivatePvPLive(bool isActive);
[[nodiscard]] Subscription OnActivatePvPLive(std::function<void(bool isActive)> handler);  // at every call

}  // namespace game::PvPReadyHelper

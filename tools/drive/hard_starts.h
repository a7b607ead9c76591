// Each request that a start needs fails for good.
#pragma once

#include <string>

#include "tools/drive/player.h"

namespace drive {

// One after the other fails in that way, an order of the stand-in for the path {0}. Each time the player comes to the
// home or reads what he can do; otherwise it raises a Failure.
void StartAgainst(Player& player, const std::string& fault);

}  // namespace drive

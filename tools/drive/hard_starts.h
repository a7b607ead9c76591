// Starts on which something fails.
#pragma once

#include <string>

#include "tools/drive/player.h"

namespace drive {

// False when he has read of a failure: the program has ended, or asks for the third time whether to try again. Raises a
// Failure when there is nothing to read.
bool ReachHome(Player& player);

// Each request that a start needs fails for good, one after the other, in that way: an order of the stand-in for the
// path {0}. Each time the player comes to the home or reads what he can do, and comes home when it is over; otherwise
// it raises a Failure.
void StartAgainst(Player& player, const std::string& fault);

}  // namespace drive

// The player's gacha tickets: those that can be used, and those whose time is still to come.
#pragma once

#include <functional>
#include <string>

namespace game {

// Above everything. `closed` gets the gacha to which the player wants to go, or nothing.
void PresentGachaTicketList(std::function<void(const std::string& targetGachaId)> closed);

}  // namespace game

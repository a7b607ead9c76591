// Doing random things, as a child with a telephone does.
#pragma once

#include <functional>
#include <string>

#include "tools/drive/player.h"

namespace drive {

// Prints the lines that repeat it, and at the end how often it has opened which screen. While it is shaky, requests
// fail and answers are damaged now and then.
void Wander(Player& player, unsigned seed, int steps, bool isShaky, const std::string& pictures);

std::function<bool()> Wandering(Player& player, unsigned seed, std::string pictures);  // one thing at each call

}  // namespace drive

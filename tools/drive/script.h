// The lines that tools/drive understands.
#pragma once

#include <cstdint>
#include <string>

#include "tools/drive/player.h"

namespace drive {

extern const char* const SCRIPT_HELP;

// Raises a Failure when the program does not do what the line says. Pictures go below that folder.
void RunLine(Player& player, const std::string& line, const std::string& pictures);

// Does random things, and prints each as a line that does it again.
void Wander(Player& player, std::uint32_t seed, int steps);

}  // namespace drive

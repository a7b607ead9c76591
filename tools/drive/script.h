// The lines that tools/drive understands.
#pragma once

#include <cstdint>
#include <string>

#include "tools/drive/player.h"

namespace drive {

extern const char* const SCRIPT_HELP;

// Raises a Failure when the program does not do what the line says. Pictures go below that folder.
void RunLine(Player& player, const std::string& line, const std::string& pictures);

bool IsAboutTheWorld(const std::string& command);  // and so for the program that holds the stand-in

}  // namespace drive

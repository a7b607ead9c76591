// Starts of a program that misses a file, or has a wrong one.
#pragma once

#include <string>

#include "tools/drive/player.h"

namespace drive {

void Shelve(Player& player, const std::string& name);  // keeps a copy of all files, and starts anew
// Starts anew as the player of an earlier program, with copies of the files in that folder of tests/older.
void BecomeOlderPlayer(Player& player, const std::string& name);

// Each file of the device and of its world, one after the other: "deleted", "emptied", "garbled", or that of a copy or
// a device on the shelf. Raises a Failure unless he comes home as himself each time, whatever he reads on the way.
void StartWithSpoiltFiles(Player& player, const std::string& how);

}  // namespace drive

// What the table (screen_table.h) lists, and which of its screens have been asked for.
#pragma once

#include <map>
#include <string>

namespace game::Screens {

// By the name of a screen's Content or of its arguments: how many have been made since the program's start.
std::map<std::string, int> Census();

}  // namespace game::Screens

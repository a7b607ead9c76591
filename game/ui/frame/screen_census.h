// Which screens the table (screen_table.h) lists, and which of them have been asked for.
#pragma once

#include <map>
#include <string>

namespace game::Screens {

// By the name of a screen's Content or of its arguments: whether one has been made since the program's start.
std::map<std::string, bool> Census();

}  // namespace game::Screens

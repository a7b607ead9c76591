// What the table (screen_table.h) lists, and which of its screens have been asked for.
#pragma once

#include <map>
#include <string>
#include <typeindex>

namespace game {

namespace Screens {

// By the name of a screen's Content or of its arguments: how many have been made since the program's start.
std::map<std::string, int> Census();

}  // namespace Screens

namespace Flows {

// For the few that are only offered where a feature brings them.
bool Exists(std::type_index arguments);

}  // namespace Flows
}  // namespace game

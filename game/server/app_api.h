// Requests of the program.
#pragma once

#include <string>

#include "engine/run/task.h"
#include "game/base/names.h"

namespace game::AppAPI {

// A text from the web or, when the path names no protocol, out of a file. What cannot be read raises an error.
Task<std::string> ReadTextAsync(std::string path);

}  // namespace game::AppAPI

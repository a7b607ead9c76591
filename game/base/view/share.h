// Shows others what is on the screen.
#pragma once

#include <string>

#include "engine/draw/rectangle.h"
#include "engine/run/task.h"
#include "game/base/names.h"

namespace game::Share {

// Opens the device's sharing with a picture of that part of the screen, in pixels from its upper left corner. When the
// picture cannot be kept, that is reported and nothing is shared.
Task<> ShareCapture(const Rectangle& area, std::string text, std::string url);

}  // namespace game::Share

// Shows others what is on the screen.
#pragma once

#include <optional>
#include <string>

#include "engine/draw/rectangle.h"
#include "engine/run/task.h"
#include "game/base/names.h"

namespace game::Share {

// Opens the device's sharing with a picture of that part of the screen, in pixels from its upper left corner. When the
// picture cannot be kept, that is reported and nothing is shared. Where the device has no sharing, the words lie on the
// clipboard, and the answer tells where the picture is.
Task<std::optional<std::string>> ShareCapture(Rectangle area, std::string text, std::string url);

}  // namespace game::Share

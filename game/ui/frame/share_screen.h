// Shares what the player sees, without what he can tap.
#pragma once

#include <functional>
#include <string>

#include "engine/draw/rectangle.h"
#include "engine/run/task.h"
#include "game/base/names.h"

namespace game {

// Under the lock. `showControls` hides the controls and shows them again, however the capture ends.
Task<> ShareScreen(Rectangle area, std::string text, std::function<void(bool isVisible)> showControls);

}  // namespace game

// The menu tab and its screens.
#pragma once

#include "game/ui/frame/app_view_controller.h"

namespace game {

void RegisterMenuScreens();  // in the table of screens

ScreenPtr MakeMenuTop(DisplayObjectContainer& container);
ScreenPtr MakeMessageHistory(DisplayObjectContainer& container);

}  // namespace game

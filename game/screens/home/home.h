// The home: the battle tab's root, and the gate through which every way into that tab leads.
#pragma once

#include "game/base/names.h"

namespace game {

void RegisterHomeScreens();

}  // namespace game

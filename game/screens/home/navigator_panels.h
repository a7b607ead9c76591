// The cards on which the game's navigator speaks to the player, over the dimmed home. Each task ends with its card.
#pragma once

#include "engine/run/task.h"
#include "game/base/names.h"

namespace game::NavigatorPanels {

Task<> PresentWelcome();
Task<> PresentChangeDevice();  // asks him to link his account; with the reward, while that is open

}  // namespace game::NavigatorPanels

// The player's missions, and what completing them brings.
#pragma once

namespace game {

void RegisterMissionScreens();

}  // namespace game

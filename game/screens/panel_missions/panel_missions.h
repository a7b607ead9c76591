// Boards of missions that run for a while.
#pragma once

namespace game {

void RegisterPanelMissionScreens();

}  // namespace game

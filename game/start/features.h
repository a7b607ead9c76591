// The list of all that the game consists of: its scenes, the components of its templates, and the table of screens.
#pragma once

namespace game {

void RegisterFeatures();  // once for each frame loop

}  // namespace game

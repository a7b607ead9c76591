// The player's own profile, opened from the home. Its pages are other features' (game/ui/frame/profile_screens.h).
#pragma once

namespace game {

void RegisterProfileScreens();

}  // namespace game

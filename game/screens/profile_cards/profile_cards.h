// The player's profile cards: what they wear and tell, the boxes with more of it, the surplus, and the likes.
#pragma once

namespace game {

void RegisterProfileCardScreens();

}  // namespace game

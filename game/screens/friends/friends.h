// The player's friends: their list, those who ask to be one, and the search for others.
#pragma once

namespace game {

void RegisterFriendScreens();

}  // namespace game

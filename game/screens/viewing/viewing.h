// Recorded games of other players: the list of those that can be watched, and one of them with the vote on its winner.
#pragma once

namespace game {

void RegisterViewingScreens();  // in the table of screens

}  // namespace game

// Tournaments that players run for each other: finding and creating them, their terms, their reports.
#pragma once

namespace game {

void RegisterTournamentScreens();

}  // namespace game

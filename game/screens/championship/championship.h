// The championship: its portal, a screen for each of its terms, its rankings and reports, and how a season has ended.
#pragma once

namespace game {

void RegisterChampionshipScreens();
void RegisterChampionshipPortal();  // these two are parts of them
void RegisterChampionshipResults();

}  // namespace game

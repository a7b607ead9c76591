// The season match: its ranked classes, the glory mode above them, and their rankings and reports.
#pragma once

namespace game {

void RegisterClassMatchScreens();
void RegisterSeasonResults();  // a part of them

}  // namespace game

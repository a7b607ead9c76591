// The cup: one screen for each of its terms, its ranking, and how it has ended; and the ranking of campaigns.
#pragma once

namespace game {

void RegisterCupScreens();

}  // namespace game

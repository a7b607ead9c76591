// Cards grow: others are spent on them, and they evolve. All of it lies in the tab of the card box; from deck building
// the second screen of either road is pushed at once.
#pragma once

namespace game {

void RegisterGrowthScreens();

// Each file's own list.
void RegisterBaseCardScreens();
void RegisterPowerUpScreens();
void RegisterEvolutionScreens();
void RegisterEvolutionItemScreens();

}  // namespace game

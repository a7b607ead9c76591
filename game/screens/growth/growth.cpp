/*
 * Calls the four registration functions of the growth screens in turn.
 */
#include "game/screens/growth/growth.h"

namespace game {

void RegisterGrowthScreens() {
  RegisterBaseCardScreens();
  RegisterPowerUpScreens();
  RegisterEvolutionScreens();
  RegisterEvolutionItemScreens();
}

}  // namespace game

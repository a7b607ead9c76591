/*
 * Puts the registration of the intro and the tribe test behind one call.
 */
#include "game/screens/first_steps/first_steps.h"

#include "game/screens/first_steps/makers.h"

namespace game {

void RegisterFirstSteps() {
  RegisterIntro();
  RegisterTribeTest();
}

}  // namespace game

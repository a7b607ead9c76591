// The film, or the picture with its sound, with which some battles open. It is prepared before the start screen, runs
// below its words while the battle loads, and fades when the board is there. Nothing of it can hold the battle.
#pragma once

#include "engine/run/routine.h"
#include "game/services/app/opening_facade.h"

namespace game::OpeningFacade {

Steps Initialize();  // nothing where there is none, and on a device that plays none
bool IsPlayable();
Steps PlayOpening();
Steps HidePlayerTask();
void Terminate();  // at once

}  // namespace game::OpeningFacade

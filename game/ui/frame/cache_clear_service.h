// Removes what the program keeps on the device. A step that fails is reported, and the others are still taken.
#pragma once

#include "engine/run/routine.h"
#include "game/base/names.h"

namespace game::CacheClearService {

// Whatever can be fetched again. The player stays the device's.
void ClearAll();
Steps ClearAllAsync();  // the same while the program runs: it ends the sounds first

// After the account was deleted: the player and all that is his. The next login makes a new one. The bundles stay.
void ForgetPlayer();

}  // namespace game::CacheClearService

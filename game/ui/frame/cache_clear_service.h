// Removes what the program keeps on the device. A step that fails is reported, and the others are still taken.
#pragma once

#include <cstdint>

#include "engine/run/routine.h"
#include "game/base/names.h"

namespace game::CacheClearService {

// Whatever can be fetched again. The player stays the device's.
void ClearAll(std::uint64_t userId);
Steps ClearAllAsync(std::uint64_t userId);  // the same while the program runs: it ends the sounds first

// After the account was deleted: all that would log the player in again. The bundles stay.
void ClearLoginData(std::uint64_t userId);

}  // namespace game::CacheClearService

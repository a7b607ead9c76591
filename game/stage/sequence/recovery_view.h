// The stage of a resumed battle.
#pragma once

#include <string>
#include <vector>

#include "game/base/waiting/routine2.h"
#include "game/battle/fwd.h"

namespace game::BattleRecovery {

// Hands, figures, marks, counts and icons as the model has them, on a stage that shows the bare discs.
Routine2Ptr RecoveryView(GameMaster& game, std::vector<std::string> introducedAuras);

}  // namespace game::BattleRecovery

// The stage of a resumed battle.
#pragma once

#include "game/base/waiting/routine2.h"
#include "game/battle/fwd.h"

namespace game {
struct StageMemory;
}

namespace game::BattleRecovery {

StageMemory MemoryOfStage();  // also before there is a stage

// Hands, figures, marks, counts and icons as the model has them, on a stage that shows the bare discs.
Routine2Ptr RecoveryView(GameMaster& game, StageMemory memory);

}  // namespace game::BattleRecovery

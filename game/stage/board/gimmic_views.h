// Shows the pieces that stand on the board before the first turn. The game outlives these routines.
#pragma once

#include "game/base/waiting/routine2.h"
#include "game/battle/setup/gimmic.h"

namespace game::Gimmic {

Routine2Ptr RecoveryHpBar(const GameMaster& gameMaster);  // the guards and barriers of both bars, as the model has them
IGimmicPresentation& Presentation();                      // for SetupGimmicModels

// They pop up one after another, with their effects; nothing happens where they stand already.
Routine2Ptr SetupGimmicViews(GameMaster& gameMaster);
Routine2Ptr SetupFirstPlayGimmicViews(GameMaster& gameMaster);  // all at once, and silently

}  // namespace game::Gimmic

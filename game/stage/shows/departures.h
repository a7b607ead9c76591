// Pieces that leave their cell: back into a hand, away to another cell, or in exchange for another piece.
#pragma once

#include <optional>
#include <vector>

#include "game/base/waiting/routine2.h"
#include "game/battle/fwd.h"
#include "game/battle/states/action_infos.h"

namespace game {

namespace BouncePresentation {
// Those of that kind; of flips only the last so far.
Routine2Ptr Presentation(const std::vector<BounceInfo>& infos, BounceType type, ModelVisitor& mVisitor);
Routine2Ptr ShowBounceBoardEffectIfNeed(const TurnStateMachine& stateMachine, const SkillPtr& skill,
                                        std::optional<Location> location);
Routine2Ptr ShowBounceBoardEffect(const SkillPtr& skill, std::optional<Location> location);
}  // namespace BouncePresentation

namespace SwapPiecePresentation {
Routine2Ptr Swap(const SwapInfo& info, float delay, ModelVisitor& mVisitor);
}

}  // namespace game

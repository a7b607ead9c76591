// Combos: a placement wakes the combo skills of the pieces that close its lines.
#pragma once

#include "game/battle/fwd.h"

namespace game {

// The combos that could fire next. Those that were found in this walk are no longer among them.
SkillList GetInvokableCombos(const RoutingVisitor& routing, const ModelVisitor& mVisitor);

}  // namespace game

// What the steps of a turn write into the game record. Steps know nothing of it.
#pragma once

#include "game/battle/fwd.h"

namespace game {

// Runs the step, then writes down what it did.
void RunRecorded(const TurnState& state, RoutingVisitor& routing, ModelVisitor& mVisitor);

}  // namespace game

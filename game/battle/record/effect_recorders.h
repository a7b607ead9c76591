// What effects write into the game record. Effects know nothing of it: while an action is recorded, the recorder of the
// effect's name fires it and writes down what it has changed.
#pragma once

#include "game/battle/fwd.h"

namespace game {

// Fires the effect as SkillEffect::Invoke does. That the record cannot take it is reported and changes nothing else.
void InvokeRecorded(const SkillEffect& effect, const SkillPtr& skill, ModelVisitor& mVisitor,
                    TurnStateMachine& stateMachine, const CalcMethod& method);

}  // namespace game

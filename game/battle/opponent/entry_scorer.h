// What a hand card is worth to the computer opponent, judged by a trial in which the card's skills enter the battle.
#pragma once

#include "game/battle/fwd.h"

namespace game::EntryScorer {

// `skill` is the card's primary skill, `visitor` the walk of the trial, `activity` the activity of skills before it.
// The more, the better.
float Score(const ISkillDef& skill, const RoutingVisitor& visitor, const SkillActivityRegistry& activity);

// Its three parts: does the card bring an aura, does it bring a trap, and what does its skill do at once?
float Aura(const ISkillDef& skill, const RoutingVisitor& visitor, const SkillActivityRegistry& activity);
float Trap(const ISkillDef& skill, const RoutingVisitor& visitor, const SkillActivityRegistry& activity);
float Skill(const ISkillDef& skill, const RoutingVisitor& visitor, const SkillActivityRegistry& activity);

}  // namespace game::EntryScorer

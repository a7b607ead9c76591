// What the effects of senki skills share with their captions.
#pragma once

#include "game/battle/fwd.h"

namespace game {

enum class Senki : int;

// One of those that the skill's side has placed most often, the same whenever it is asked in this turn; or Unknown.
Senki ChooseMaxSenki(const ISkillDef& skill, const ModelVisitor& mVisitor);

}  // namespace game

// The skills into which a composite skill splits when it fires.
#pragma once

#include <vector>

#include "game/battle/fwd.h"

namespace game {

// A definition for each effect of the parent. In the parent's texts, "9A#Poison" is for the child of that type alone;
// in its parameters, "per.Poison" is for the child of that class alone.
SkillDefList CreateCompositeSkillChildren(const ISkillDef& parent, const std::vector<SkillEffectPtr>& effects,
                                          SkillLocationRegistry& locations);

// The same for a definition alone; nothing for one that is no composite.
SkillDefList CreateCompositeSkillChildren(const ISkillDef& parent, SkillLocationRegistry& locations);

}  // namespace game

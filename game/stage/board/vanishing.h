// Numbers that a skill nullifies: beams fly at them from the skill's effect on the board, and they burst.
#pragma once

#include <memory>
#include <vector>

#include "game/stage/board/damage_display.h"

namespace game {

enum class VanishType : int;

namespace DamageVanishingDisplay {

using Targets = std::vector<std::shared_ptr<IDamageVanishingTargetable>>;

Routine2Ptr DamageVanishing(const SkillList& skills, Targets numbers);
// With the effect of a penetrating attack. Null: nothing happens.
Routine2Ptr DamageVanishing(const SkillList& skills, const std::shared_ptr<ATKDisplay>& attack);
template <class Number>
Routine2Ptr DamageVanishing(const SkillList& skills, const std::vector<std::shared_ptr<Number>>& numbers) {
  return DamageVanishing(skills, Targets(numbers.begin(), numbers.end()));
}

Routine2Ptr DamageVanishingExplodingEffect(const std::shared_ptr<DisplayObject>& target, VanishType type);

}  // namespace DamageVanishingDisplay
}  // namespace game

// Stages of an action's calculation: a side's HP at a stage counts everything that is dealt up to it.
#pragma once

#include <optional>

#include "game/battle/damage/dmg_type.h"
#include "game/definitions/battles/sides.h"

namespace game {

enum class DamageCalculationContext : int {
  NO_CALUCULATE,   // as it was before the action
  CALUCULATE_ALL,  // as it will be after it

  // --- among the clock bombs and curses of a draw
  AFTER_PHYSICAL_COUNTER_IN_CLOCKBOMB_TRAVERSE,
  AFTER_SKILL_DAMAGE_IN_CLOCKBOMB_TRAVERSE,
  AFTER_SKILLDMG_CHAKRA_IN_CLOCKBOMB_TRAVERSE,
  AFTER_BURST_BARRIER,
  AFTER_CURSE_COUNTER,
  DRAW,

  // --- of a placement or pass
  AFTER_DRAGONBLOOD,
  AFTER_CELL,
  AFTER_ATK,
  AFTER_PREDATOR,
  AFTER_PHYSICAL_COUNTER,
  AFTER_ATK_CHAKRA,
  AFTER_SKILL_DAMAGE_BY_REVERSAL,
  AFTER_SKILL_COUNTER_BY_REVERSAL,
  AFTER_SKILLDMG_CHAKRA_BY_REVERSAL,
  AFTER_SKILL_DAMAGE,
  AFTER_SKILL_COUNTER,
  AFTER_SKILLDMG_CHAKRA,
  AFTER_WAVE,
  AFTER_THUNDERBOLT,
  AFTER_THUNDERBOLT_COUNTER,
  AFTER_THUNDERBOLT_CHAKRA,
  AFTER_DRAIN,
  AFTER_DRAIN_COUNTER,
  AFTER_HEAL,
  AFTER_POISON,
  AFTER_FW_ENEMY,
  AFTER_FW_COUNTER_ENEMY,
  AFTER_FW_CHAKRA_ENEMY,
  AFTER_FW_SELF,
  AFTER_FW_COUNTER_SELF,
};

// The same stage among the clock bombs that go off in a draw; it has no name. Some stages have none there: asking for
// the HP at such a one raises an error.
DamageCalculationContext ToClockBomb(DamageCalculationContext stage);

// Whose HP at which stage decides something.
struct StageOfSide {
  DamageCalculationContext Stage;
  SkillTarget Side;

  bool operator==(const StageOfSide&) const = default;
};

// Where the owner of a skill that answers this damage must still be alive. Nothing for kinds that nothing answers.
std::optional<StageOfSide> ToDamageCalculationContext(DamageElement key, bool isTurnOwnerSkill);

// Where a side must still be alive for undead to act on this heal or poison.
std::optional<StageOfSide> ToDamageCalculationContextForUndead(DamageElement key);

}  // namespace game

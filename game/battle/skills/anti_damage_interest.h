// How guards (protections, counters, heal traps, chakras, brakes) are told apart: by the damage that they answer, by
// what triggers them, by what they do, and by where they act. Each is a set of flags.
#pragma once

#include <string_view>
#include <vector>

#include "engine/base/enum_names.h"
#include "game/battle/fwd.h"
#include "game/definitions/app/common_definition.h"
#include "game/definitions/skills/skill_codes.h"

namespace game {

NAMED_ENUM(AntiDamageTriggerType, Unknown = 0,
           Whole = 1,  // the whole action
           Piece = 2,  // the flip of the skill's own piece
           Any = 3);

NAMED_ENUM(AntiDamageType, NONE = 0, COUNTER = 1, PROTECTION = 2, COUNTERHEAL = 4, BRAKE = 8, ANY = 7);

NAMED_ENUM(SkillCategory, UNKNOWN = 0, NORMAL = 1, AURA = 2, TRAP = 4, ANY = 7);

// Whether every bit of `target` is set in `flags`.
template <class E>
constexpr bool Flag(E flags, E target) {
  return (static_cast<int>(flags) & static_cast<int>(target)) == static_cast<int>(target);
}

template <class E>
constexpr bool NotFlag(E flags, E target) {
  return !Flag(flags, target);
}

// Calls `use` with each single flag, from the lowest on.
template <class E, class Use>
constexpr void ForEachFlag(E flags, Use use) {
  for (int rest = static_cast<int>(flags); rest > 0; rest &= rest - 1) use(static_cast<E>(rest & -rest));
}

template <class E>
std::vector<E> SplitFlags(E flags) {
  std::vector<E> result;
  ForEachFlag(flags, [&](E flag) { result.push_back(flag); });
  return result;
}

AntiDamageTriggerType ToAntiDamageTriggerType(const Skill& skill);
SkillCategory ToSkillCategory(const Skill& skill);
AntiDamageType ToAntiDamageType(const Skill& skill);
AntiDamageInterest ToAntiDamageInterest(const Skill& skill);

inline bool IsAntiDamageSkill(const Skill& skill) {
  return ToAntiDamageInterest(skill) != AntiDamageInterest::None;
}

// Answers several kinds of damage that are dealt at different steps, so that each needs a skill of its own.
bool IsMultipleAntiDamageInterest(const Skill& skill);

// --- the skill for one interest of such a guard
void OverrideChildMethodByInterest(Skill& targetSkill, AntiDamageInterest interest);
void OverrideChildConditionByInterest(Skill& targetSkill, AntiDamageInterest interest);

// What changes HP, as the presentations group it.
NAMED_ENUM_OF(HP_ModifierType, int, UNKNOWN = 0, STANDARD_ATK = 1, DRAGONBLOOD_DMG = 2, SPECIAL_CELL_DMG = 3,
              SACRIFICE = 4, POISON = 5, DAMAGE = 6, COUNTER = 7, HEAL = 8, DRAIN = 9, CURSE = 10, FIRE_WALL = 11,
              THUNDERBOLT = 12, WAVE = 13, SPIRITUAL_POWER = 14, ANY = 15);

HP_ModifierType ToHpModifierType(std::string_view skillId);
HP_ModifierType ToModifierType(SkillType type);
AntiDamageInterest ToAntiDamageInterest(HP_ModifierType type);

}  // namespace game

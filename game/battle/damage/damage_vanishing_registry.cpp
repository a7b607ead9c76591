/*
 * Decides which damage of an action vanishes because of skills registered for a side. A vanish key
 * is first reduced to a VanishType; the entries of that type, on the given side and not frozen,
 * are then compared with the amount. One shared search serves both the factor and the list of
 * skills, so the two agree for the same arguments and state. Removal has two paths: dead skills go
 * at an update, while marked ones stay until the lazy removal, which drops them dead or not.
 */
#include "game/battle/damage/damage_vanishing_registry.h"

#include <algorithm>
#include <stdexcept>

#include "game/battle/skills/skill.h"
#include "game/battle/states/skill_activity_registry.h"

namespace game {

VanishType ToNormalizedVanishType(DamageElement vanishKey) {
  using enum DamageElement;
  if (!HasAll(vanishKey, Vanish | Coefficient)) return VanishType::UNKNOWN;
  // The anti-heal flags come first because such a key keeps the flag of its origin: Poison |
  // Undead | SkillAntiHeal counts as skill damage, not as poison.
  if (HasAny(vanishKey, SkillAntiHeal)) return VanishType::VANISH_SKILL;
  if (HasAny(vanishKey, PoisonAntiHeal)) return VanishType::VANISH_POISON;
  if (HasAny(vanishKey, SkillDmg)) return VanishType::VANISH_SKILL;
  if (HasAny(vanishKey, Poison)) return VanishType::VANISH_POISON;
  if (HasAny(vanishKey, Drain)) return VanishType::VANISH_DRAIN;
  return HasAny(vanishKey, AtkInit) ? VanishType::VANISH_ATK : VanishType::UNKNOWN;
}

// Compares identity by value, not by pointer, so another object for the same skill still matches.
static bool IsSameSkill(const Skill& a, const Skill& b) {
  return a.IsPrimary() == b.IsPrimary() && a.UqId() == b.UqId();
}

// Both bounds are inclusive: with GreaterThanOrEqualTo and a Value of 1000, damage of 1000 meets
// it and 999 does not.
bool DamageVanishingRegistry::Entry::Meets(const Decimal& damage) const {
  switch (Compare) {
    case CompareType::GreaterThanOrEqualTo:
      return damage >= Value;
    case CompareType::LessThanOrEqualTo:
      return damage <= Value;
    default:
      return damage == Value;
  }
}

void DamageVanishingRegistry::AddDamageVanishing(const SkillPtr& skill, VanishType type, const Decimal& value,
                                                 CompareType compare) {
  if (skill->Type() != SkillType::DAMAGE_VANISHING) return;
  // Runs before the check of the type, so a repeated skill is ignored even with UNKNOWN.
  if (std::ranges::any_of(damageVanishings_, [&](const Entry& entry) { return IsSameSkill(*entry.Skill, *skill); }))
    return;
  if (type == VanishType::UNKNOWN) throw std::invalid_argument("typeがUNKNOWNです");
  damageVanishings_.push_back({skill, type, value, compare});
}

template <class Use>
void DamageVanishingRegistry::ForEachMatch(Region region, DamageElement vanishKey, const Decimal& damage,
                                           const SkillActivityRegistry& activity, Use use) const {
  const VanishType type = ToNormalizedVanishType(vanishKey);
  // For an UNKNOWN type nothing matches, since AddDamageVanishing lets no such entry in; the
  // factor then stays 1 and the list empty.
  for (const Entry& entry : damageVanishings_) {
    if (entry.Type == type && entry.Skill->Region() == region && !activity.IsFrozen(*entry.Skill) &&
        entry.Meets(damage))
      use(entry.Skill);
  }
}

Decimal DamageVanishingRegistry::GetDamageVanishingValue(Region region, DamageElement vanishKey, const Decimal& damage,
                                                         const SkillActivityRegistry& activity) const {
  Decimal coefficient = 1;
  ForEachMatch(region, vanishKey, damage, activity, [&](const SkillPtr&) { coefficient = 0; });
  return coefficient;
}

SkillList DamageVanishingRegistry::GetDamageVanishingSkills(Region region, DamageElement vanishKey,
                                                            const Decimal& damage,
                                                            const SkillActivityRegistry& activity) const {
  SkillList skills;
  ForEachMatch(region, vanishKey, damage, activity, [&](const SkillPtr& skill) { skills.push_back(skill); });
  return skills;
}

bool DamageVanishingRegistry::IsMarked(const Skill& skill) const {
  return std::ranges::any_of(lazyRemoving_, [&](const SkillPtr& marked) { return IsSameSkill(*marked, skill); });
}

void DamageVanishingRegistry::UpdateDamageVanishingValue(const SkillActivityRegistry& activity) {
  std::erase_if(damageVanishings_,
                [&](const Entry& entry) { return activity.IsDead(*entry.Skill) && !IsMarked(*entry.Skill); });
}

void DamageVanishingRegistry::RegistAsLazyRemoving(const SkillPtr& skill) {
  if (skill->Type() == SkillType::DAMAGE_VANISHING) lazyRemoving_.push_back(skill);
}

// The marks are cleared only after the erasure, because IsMarked reads them. A skill marked twice
// does no harm.
void DamageVanishingRegistry::DoLazyRemoving() {
  if (lazyRemoving_.empty()) return;
  std::erase_if(damageVanishings_, [&](const Entry& entry) { return IsMarked(*entry.Skill); });
  lazyRemoving_.clear();
}

void DamageVanishingRegistry::Entry::Describe(Members& m) {
  m("Skill", Skill)("Type", Type)("Value", Value)("Compare", Compare);
}

void DamageVanishingRegistry::Describe(Members& m) {
  m("damageVanishings", damageVanishings_)("lazyRemoving", lazyRemoving_);
}

}  // namespace game

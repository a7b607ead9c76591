// Skills that make a damage to their side vanish when its amount meets their comparison. Lives for the battle; a copy
// of the battle gets a copy.
#pragma once

#include <vector>

#include "engine/base/decimal.h"
#include "engine/base/describe.h"
#include "game/battle/damage/dmg_type.h"
#include "game/definitions/battles/sides.h"

namespace game {

NAMED_ENUM(VanishType, UNKNOWN = 0, VANISH_ATK = 1, VANISH_SKILL = 2, VANISH_DRAIN = 3, VANISH_POISON = 4);

NAMED_ENUM(CompareType, Equals = 0, GreaterThanOrEqualTo = 1, LessThanOrEqualTo = 2);

// What a skill must name to make the damage of this vanish key vanish; UNKNOWN for kinds that nothing does.
VanishType ToNormalizedVanishType(DamageElement vanishKey);

class DamageVanishingRegistry {
 public:
  // The first entry of a skill stays. Raises an error for the type UNKNOWN.
  void AddDamageVanishing(const SkillPtr& skill, VanishType type, const Decimal& value, CompareType compare);

  // 0 when some skill of the side makes this damage vanish, else 1.
  Decimal GetDamageVanishingValue(Region region, DamageElement vanishKey, const Decimal& damage,
                                  const SkillActivityRegistry& activity) const;
  // These skills, in the order of their registration.
  SkillList GetDamageVanishingSkills(Region region, DamageElement vanishKey, const Decimal& damage,
                                     const SkillActivityRegistry& activity) const;

  // Forgets dead skills, but keeps those that are marked until the next DoLazyRemoving.
  void UpdateDamageVanishingValue(const SkillActivityRegistry& activity);
  void RegistAsLazyRemoving(const SkillPtr& skill);
  void DoLazyRemoving();

  void Describe(Members& m);

 private:
  struct Entry {
    SkillPtr Skill;
    VanishType Type = VanishType::UNKNOWN;
    Decimal Value;
    CompareType Compare = CompareType::Equals;

    bool Meets(const Decimal& damage) const;
    void Describe(Members& m);
  };

  template <class Use>
  void ForEachMatch(Region region, DamageElement vanishKey, const Decimal& damage,
                    const SkillActivityRegistry& activity, Use use) const;
  bool IsMarked(const Skill& skill) const;

  std::vector<Entry> damageVanishings_;
  SkillList lazyRemoving_;
};

}  // namespace game

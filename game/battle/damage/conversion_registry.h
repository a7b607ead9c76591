// The conversion of an action: a skill that turns the attack into skill damage, a drain, poison, a fire wall, a heal or
// a thunderbolt. It is registered when the skill fires and dealt at the step of its kind. Lives for one action.
#pragma once

#include "engine/base/decimal.h"
#include "game/battle/fwd.h"
#include "game/definitions/app/common_definition.h"

namespace game {

class ConversionRegistry {
 public:
  SkillPtr Skill;  // null: no conversion
  Decimal ConvertRate;
  Decimal ConvertDamage;

  // What became of it, for the game record.
  Decimal RecordValue;
  Decimal DrainHealToPoison;
  Decimal DrainHealToSkillDamage;

  bool HasConvertInfo() const { return Skill != nullptr; }
  bool IsConvertingTo(SkillType type) const;

  // The first conversion of an action wins; false for a later one.
  bool TryToRegisterConversion(const SkillPtr& skill, const Decimal& rate, const Decimal& damage);

  // Each deals the conversion if it is one of its kind.
  void RegisterConvertToDamage(ModelVisitor& mVisitor);
  void RegisterConvertToDrain(ModelVisitor& mVisitor);
  void RegisterConvertToPoison(ModelVisitor& mVisitor);
  void RegisterConvertToFireWall(ModelVisitor& mVisitor);
  void RegisterConvertToHeal(ModelVisitor& mVisitor);
  void RegisterConvertToThunderbolt(ModelVisitor& mVisitor);

  Decimal GetConvertToHealValue(const ModelVisitor& mVisitor) const;

  // --- conversion types and the ordinary types for which they stand
  static bool IsConvertSkill(SkillType type);
  static SkillType ConvertSkillTypeToSkillType(SkillType type);     // an ordinary type stays
  static SkillType GetSkillTypeToConvertSkillType(SkillType type);  // UNKNOWN for types without one, and for DAMAGE

 private:
  Decimal Enhanced(const ModelVisitor& mVisitor) const;  // the damage, with what strengthens the skill
  Decimal Enhanced(const ModelVisitor& mVisitor, SkillType as) const;
};

}  // namespace game

/*
 * Holds at most one conversion for an action and deals it through the model visitor when the step
 * of its kind comes. Registration stores the skill and its damage; each of the dealing methods
 * then returns at once unless the stored skill has its type, so a step can call its method without
 * asking first. Most amounts for the record are measured as the growth of a damage total around
 * the dealing call, which is why the total has to be read on both sides of it.
 */
#include "game/battle/damage/conversion_registry.h"

#include "game/battle/board/model_visitor.h"
#include "game/battle/damage/damage_registry.h"
#include "game/battle/skills/skill.h"
#include "game/battle/states/enhanced_skill_registry.h"

namespace game {

// Read in both directions. The first match wins, so a type should stand only once in its column.
static constexpr struct {
  SkillType conversion;
  SkillType ordinary;
} TYPES[] = {
    {SkillType::CONVERT_DAMAGE, SkillType::DAMAGE}, {SkillType::CONVERT_DRAIN, SkillType::DRAIN},
    {SkillType::CONVERT_POISON, SkillType::POISON}, {SkillType::CONVERT_FIREWALL, SkillType::FIRE_WALL},
    {SkillType::CONVERT_HEAL, SkillType::HEAL},     {SkillType::CONVERT_THUNDERBOLT, SkillType::THUNDERBOLT},
};

// A type outside the left column comes back from the lookup unchanged and so counts as ordinary.
// This holds as long as no row maps a type to itself.
bool ConversionRegistry::IsConvertSkill(SkillType type) {
  return ConvertSkillTypeToSkillType(type) != type;
}

SkillType ConversionRegistry::ConvertSkillTypeToSkillType(SkillType type) {
  for (const auto& row : TYPES) {
    if (row.conversion == type) return row.ordinary;
  }
  return type;
}

SkillType ConversionRegistry::GetSkillTypeToConvertSkillType(SkillType type) {
  for (const auto& row : TYPES) {
    if (row.ordinary == type && type != SkillType::DAMAGE) return row.conversion;
  }
  return SkillType::UNKNOWN;
}

bool ConversionRegistry::IsConvertingTo(SkillType type) const {
  return Skill && Skill->Type() == type;
}

bool ConversionRegistry::TryToRegisterConversion(const SkillPtr& skill, const Decimal& rate, const Decimal& damage) {
  // A refused call leaves the stored skill, rate and damage as they were.
  if (!skill || Skill) return false;
  Skill = skill;
  ConvertRate = rate;
  ConvertDamage = damage;
  return true;
}

// Dereferences Skill, so a conversion must be registered. The dealing methods make sure of that
// with IsConvertingTo; GetConvertToHealValue does not, and its callers have to.
Decimal ConversionRegistry::Enhanced(const ModelVisitor& mVisitor) const {
  return ConvertDamage * mVisitor.EnhancedSkillRegistry.GetEnhanceTotal(Skill->Type(), *Skill);
}

// Both factors multiply: a damage of 1000 with 1.5 for the conversion type and 1.2 for the type
// `as` gives 1800.
Decimal ConversionRegistry::Enhanced(const ModelVisitor& mVisitor, SkillType as) const {
  return Enhanced(mVisitor) * mVisitor.EnhancedSkillRegistry.GetEnhanceTotal(as, *Skill);
}

Decimal ConversionRegistry::GetConvertToHealValue(const ModelVisitor& mVisitor) const {
  return Enhanced(mVisitor, SkillType::HEAL);
}

void ConversionRegistry::RegisterConvertToDamage(ModelVisitor& mVisitor) {
  if (!IsConvertingTo(SkillType::CONVERT_DAMAGE)) return;
  const Decimal before = mVisitor.DmgRegistry.Value(DmgType::SKILL_DMG);
  mVisitor.AddSkillDamage(Skill, Enhanced(mVisitor));
  // The difference leaves out skill damage from other sources: a total that goes from 300 to 800
  // records 500.
  RecordValue = mVisitor.DmgRegistry.Value(DmgType::SKILL_DMG) - before;
}

void ConversionRegistry::RegisterConvertToDrain(ModelVisitor& mVisitor) {
  if (!IsConvertingTo(SkillType::CONVERT_DRAIN)) return;
  constexpr DamageElement asPoison = WithProtection(ToPoisonAntiHeal(DmgType::DRAINS_HEAL));
  constexpr DamageElement asSkillDamage = WithProtection(ToSkillAntiHeal(DmgType::DRAINS_HEAL));
  // A reference, so the reads after the dealing calls see the new totals.
  const DamageRegistry& registry = mVisitor.DmgRegistry;
  const Decimal drainBefore = registry.Value(DmgType::DRAIN_WITH_DRAGONSCALE);
  const Decimal poisonBefore = registry.Value(asPoison);
  const Decimal skillDamageBefore = registry.Value(asSkillDamage);

  const Decimal drain = Enhanced(mVisitor, SkillType::DRAIN);
  // Both calls get the same amount. What anti-heal makes of the healing half shows up in the two
  // turned totals, which are recorded apart from the drain itself.
  mVisitor.DrainDMGToOpponent(*Skill, drain);
  mVisitor.DrainHealToSelf(Skill, drain);

  RecordValue = registry.Value(DmgType::DRAIN_WITH_DRAGONSCALE) - drainBefore;
  DrainHealToPoison = registry.Value(asPoison) - poisonBefore;
  DrainHealToSkillDamage = registry.Value(asSkillDamage) - skillDamageBefore;
}

void ConversionRegistry::RegisterConvertToPoison(ModelVisitor& mVisitor) {
  if (!IsConvertingTo(SkillType::CONVERT_POISON)) return;
  // Poison that heals because of undead goes to another total. The key is chosen before dealing,
  // so that both reads look at the same one.
  const DamageElement dealt =
      mVisitor.ReqUndeadHealByPoison() ? DmgType::HEAL_BY_UNDEAD_POISON : DmgType::POISON_WITH_DRAGONSCALE;
  // Each total becomes an int before the subtraction, so the recorded poison is a whole number.
  const int before = mVisitor.DmgRegistry.Value(dealt).ToInt();
  mVisitor.PoisonToOpponent(Skill, Enhanced(mVisitor, SkillType::POISON));
  RecordValue = mVisitor.DmgRegistry.Value(dealt).ToInt() - before;
}

void ConversionRegistry::RegisterConvertToFireWall(ModelVisitor& mVisitor) {
  if (!IsConvertingTo(SkillType::CONVERT_FIREWALL)) return;
  // The fire wall factor depends on the side on turn, not on the skill. No record value is set for
  // this kind, nor for the thunderbolt.
  mVisitor.FireWallToEnemy(Enhanced(mVisitor) * mVisitor.EnhancedSkillRegistry.GetFireWallEnhance(mVisitor.TurnRegion));
}

void ConversionRegistry::RegisterConvertToHeal(ModelVisitor& mVisitor) {
  if (!IsConvertingTo(SkillType::CONVERT_HEAL)) return;
  // The record follows the other side's undead, as all who read it expect.
  const DamageElement dealt = mVisitor.ReqUndeadHealByPoison() ? ToPoisonAntiHeal(DmgType::HEAL) : DmgType::HEAL;
  const Decimal before = mVisitor.DmgRegistry.Value(dealt);
  mVisitor.HealToSelf(Skill, GetConvertToHealValue(mVisitor));
  RecordValue = mVisitor.DmgRegistry.Value(dealt) - before;
}

void ConversionRegistry::RegisterConvertToThunderbolt(ModelVisitor& mVisitor) {
  if (IsConvertingTo(SkillType::CONVERT_THUNDERBOLT)) mVisitor.RegisterThunderboltByConvert(Enhanced(mVisitor));
}

}  // namespace game

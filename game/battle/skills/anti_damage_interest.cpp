/*
 * Reads from a skill's effect, type, conditions and calculation methods which damage it answers,
 * and fits a child skill to one such interest. IsMultipleAntiDamageInterest finds the guards that
 * hold several interests; the two override functions then change the method and the condition of
 * the skill they are given, in place, and leave brakes alone. The functions at the end lead from a
 * skill id or type to a kind of HP change, and from there back to an interest.
 */
#include "game/battle/skills/anti_damage_interest.h"

#include <algorithm>

#include "game/battle/effects/skill_effect.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_factory.h"
#include "game/battle/skills/skill_type_extention.h"
#include "game/battle/skills/value_methods.h"

namespace game {

AntiDamageTriggerType ToAntiDamageTriggerType(const Skill& skill) {
  return GetSkillCondition<FlippedSelf>(skill) ? AntiDamageTriggerType::Piece : AntiDamageTriggerType::Whole;
}

// The trap test comes first, so a trap that is also an aura counts as TRAP.
SkillCategory ToSkillCategory(const Skill& skill) {
  return skill.IsTrap() ? SkillCategory::TRAP : skill.IsAura() ? SkillCategory::AURA : SkillCategory::NORMAL;
}

// Yields a single flag or NONE; neither BRAKE nor ANY comes from here.
AntiDamageType ToAntiDamageType(const Skill& skill) {
  switch (skill.Type()) {
    case SkillType::PROTECTION:
      return AntiDamageType::PROTECTION;
    case SkillType::COUNTER:
      return AntiDamageType::COUNTER;
    case SkillType::HEAL:
      return AntiDamageType::COUNTERHEAL;
    default:
      return AntiDamageType::NONE;
  }
}

// The first match wins, so the order is a ranking: what the effect states itself, then the skill's
// type, then its calculation method. A skill that matches nothing has the interest None and so is
// no guard for IsAntiDamageSkill.
AntiDamageInterest ToAntiDamageInterest(const Skill& skill) {
  // Only the presence of a value is tested, so an effect that states None ends the search as well.
  if (const auto interest = skill.Effect()->AntiDamageInterest()) return *interest;
  if (IsChildHealOfReversalHeal(skill)) return AntiDamageInterest::Atk;
  if (skill.Type() == SkillType::DRAGON_SCALE && skill.IsPrimary()) return AntiDamageInterest::DragonScale;
  if (skill.Type() == SkillType::CURSE_SCALE && skill.IsPrimary()) return AntiDamageInterest::Curse;
  if (GetSkillCalcMethod(skill, "ByTotalDamaged")) return AntiDamageInterest::Both;
  if (GetSkillCalcMethod(skill, "BySkillDamaged")) return AntiDamageInterest::Skill;
  if (GetSkillCalcMethod(skill, "ByPhysicalDamaged")) return AntiDamageInterest::Atk;
  if (GetSkillCalcMethod(skill, "ByPoisonDamaged")) return AntiDamageInterest::Poison;
  // ByEffect carries its interest as data, where the methods above imply theirs by name.
  const auto* chakra = GetSkillCalcMethod<ByEffect>(skill);
  return chakra ? chakra->Interest() : AntiDamageInterest::None;
}

bool IsMultipleAntiDamageInterest(const Skill& skill) {
  using enum AntiDamageInterest;
  // Flag asks for every bit of a pair, so an interest that holds just a part of one does not
  // match, while one with further bits still does.
  static constexpr AntiDamageInterest Pairs[] = {Both,        AtkFire, SkillFire, AtkThunderbolt, SkillThunderbolt,
                                                 SkillPoison, AtkWave, SkillWave, AtkDrain,       SkillDrain};
  const AntiDamageInterest interest = ToAntiDamageInterest(skill);
  return std::ranges::any_of(Pairs, [&](AntiDamageInterest pair) { return Flag(interest, pair); });
}

// The new method is built from the parameters of the skill's own definition, so amounts and limits
// given there stay in force.
void OverrideChildMethodByInterest(Skill& targetSkill, AntiDamageInterest interest) {
  if (IsBrakeSkill(targetSkill.Type())) return;
  // Atk is asked before Skill: an interest with both flags gets ByPhysicalDamaged. With neither
  // flag, as for Poison alone, the method is ByEffect.
  const bool isAttack = Flag(interest, AntiDamageInterest::Atk), isSkill = Flag(interest, AntiDamageInterest::Skill);
  const std::string_view method = IsChakra(targetSkill) ? "ByEffect"
                                  : isAttack            ? "ByPhysicalDamaged"
                                  : isSkill             ? "BySkillDamaged"
                                                        : "ByEffect";
  targetSkill.OverrideMethod(SkillFactory::Method(method, targetSkill.SkillDef()->Param));
}

// Attacks, drains and thunderbolts come in the opponent's turn, skill damage and fire in both.
static SkillConditionPtr ConvertChildCondition(AntiDamageInterest interest, const SkillConditionPtr& condition,
                                               bool isChakra) {
  // A chakra counts as having either turn condition, so its condition is replaced whenever the
  // interest matches a line below. Other skills change only from BothTurn to OpponentTurn or back;
  // for example OpponentTurn with Skill becomes BothTurn, while OpponentTurn with Atk stays. The
  // cast of a null condition gives null, so outside chakras it is returned as it came.
  auto answers = [&](AntiDamageInterest kind) { return Flag(interest, kind); };
  const bool isBoth = isChakra || dynamic_cast<const BothTurn*>(condition.get());
  const bool isOpponents = isChakra || dynamic_cast<const OpponentTurn*>(condition.get());
  if (isBoth && answers(AntiDamageInterest::Atk)) return SkillFactory::Condition("OpponentTurn");
  if (isOpponents && answers(AntiDamageInterest::Skill)) return SkillFactory::Condition("BothTurn");
  if (isOpponents && answers(AntiDamageInterest::Fire)) return SkillFactory::Condition("BothTurn");
  if (isBoth && answers(AntiDamageInterest::Drain)) return SkillFactory::Condition("OpponentTurn");
  if (isChakra && answers(AntiDamageInterest::Thunderbolt)) return SkillFactory::Condition("OpponentTurn");
  return condition;
}

void OverrideChildConditionByInterest(Skill& targetSkill, AntiDamageInterest interest) {
  if (IsBrakeSkill(targetSkill.Type())) return;
  const bool isChakra = IsChakra(targetSkill);
  const SkillConditionPtr& condition = targetSkill.Condition();
  auto group = dynamic_cast<const AndCondGroup*>(condition.get());
  // A condition that is no group is converted by itself, and the start condition is not touched.
  if (!group) return targetSkill.OverrideCondition(ConvertChildCondition(interest, condition, isChakra));

  // A copy of the list, because the group may be shared with other skills; the converted children
  // go into a new group.
  std::vector<SkillConditionPtr> children = group->Children();
  // The group may be converted or not depending on its text and on the parameter of its DMGLesser
  // condition; without one an empty node is passed. If it may not, both conditions of the skill
  // stay as they are.
  auto lesser = std::ranges::find(children, "DMGLesser", &SkillCondition::Name);
  if (!IsAllowConvertChildCondition(group->CondsStr(), lesser == children.end() ? JsonNode() : (*lesser)->Param()))
    return;
  for (SkillConditionPtr& child : children) child = ConvertChildCondition(interest, child, isChakra);
  const SkillConditionPtr narrowed = std::make_shared<AndCondGroup>(std::move(children));
  // A definition without a start condition of its own starts by the same group.
  if (targetSkill.Condition_Start() == condition) targetSkill.OverrideCondition_Start(narrowed);
  // Set after the start condition, since the comparison above needs the condition that the skill
  // had before the change.
  targetSkill.OverrideCondition(narrowed);
}

// The three cell ids are caught before the lookup by skill type; any other id gets the group of
// its type.
HP_ModifierType ToHpModifierType(std::string_view skillId) {
  if (skillId == "DMG_A_CELL" || skillId == "DMG_B_CELL" || skillId == "DMG_C_CELL")
    return HP_ModifierType::SPECIAL_CELL_DMG;
  return ToModifierType(CommonDefinition::SkillIdToSkillType(skillId));
}

// Variants of one kind of damage share its group, whatever causes them: REPAIRTRAP_POISON and
// BOUNCE_POISON both give POISON, which ToAntiDamageInterest turns into Poison. A new skill type
// must be added here, or it is grouped as UNKNOWN and ends up with the interest None.
HP_ModifierType ToModifierType(SkillType type) {
  switch (type) {
    case SkillType::COUNTER:
    case SkillType::COUNTER_DRAIN:
      return HP_ModifierType::COUNTER;
    case SkillType::HEAL:
    case SkillType::PENETRATE_PREDATOR:
    case SkillType::PREDATOR:
    case SkillType::REPAIRTRAP_HEAL:
    case SkillType::CONVERT_HEAL:
    case SkillType::MANA_COMSUMER_HL:
      return HP_ModifierType::HEAL;
    case SkillType::DAMAGE:
    case SkillType::CURSE_DAMAGE:
    case SkillType::AVOIDTRAP_DAMAGE:
    case SkillType::REPAIRTRAP_DAMAGE:
    case SkillType::CONVERT_DAMAGE:
    case SkillType::DAMAGE_PROTECTION:
    case SkillType::DEBUFF_DAMAGE:
    case SkillType::IMPACT:
    case SkillType::MANA_COMSUMER_DMG:
    case SkillType::MANALIZE_DAMAGE:
    case SkillType::WEDGE_DAMAGE:
    case SkillType::WEDGE_THUNDERBOLT:
      return HP_ModifierType::DAMAGE;
    case SkillType::POISON:
    case SkillType::REPAIRTRAP_POISON:
    case SkillType::CONVERT_POISON:
    case SkillType::POISON_DRAIN:
    case SkillType::BOUNCE_POISON:
    case SkillType::POISON_DEBUFF:
    case SkillType::MANA_COMSUMER_PS:
    case SkillType::MANALIZE_POISON:
      return HP_ModifierType::POISON;
    case SkillType::DRAIN:
    case SkillType::REPAIRTRAP_DRAIN:
    case SkillType::CONVERT_DRAIN:
    case SkillType::DRAIN_DEBUFF:
      return HP_ModifierType::DRAIN;
    case SkillType::CURSE:
      return HP_ModifierType::CURSE;
    case SkillType::FIRE_WALL:
    case SkillType::BOLIDE:
    case SkillType::CONVERT_FIREWALL:
    case SkillType::BOUNCE_BOLIDE:
    case SkillType::EXTRA_ATK_BOLIDE:
      return HP_ModifierType::FIRE_WALL;
    case SkillType::CONVERT_THUNDERBOLT:
    case SkillType::THUNDERBOLT:
    case SkillType::BOUNCE_THUNDERBOLT:
      return HP_ModifierType::THUNDERBOLT;
    case SkillType::WAVE:
    case SkillType::MANA_COMSUMER_WAV:
    case SkillType::MANALIZE_WAVE:
      return HP_ModifierType::WAVE;
    case SkillType::SOUL_CONSUMER:
    case SkillType::SOUL_LIBERATOR:
      return HP_ModifierType::SPIRITUAL_POWER;
    default:
      return HP_ModifierType::UNKNOWN;
  }
}

// Kinds without an interest of their own, such as HEAL, COUNTER and SPECIAL_CELL_DMG, give None.
AntiDamageInterest ToAntiDamageInterest(HP_ModifierType type) {
  switch (type) {
    case HP_ModifierType::STANDARD_ATK:
      return AntiDamageInterest::Atk;
    case HP_ModifierType::POISON:
      return AntiDamageInterest::Poison;
    case HP_ModifierType::DAMAGE:
      return AntiDamageInterest::Skill;
    case HP_ModifierType::DRAIN:
      return AntiDamageInterest::Drain;
    case HP_ModifierType::CURSE:
      return AntiDamageInterest::Curse;
    case HP_ModifierType::FIRE_WALL:
      return AntiDamageInterest::Fire;
    case HP_ModifierType::THUNDERBOLT:
      return AntiDamageInterest::Thunderbolt;
    case HP_ModifierType::WAVE:
      return AntiDamageInterest::Wave;
    case HP_ModifierType::ANY:
      return AntiDamageInterest::Any;
    default:
      return AntiDamageInterest::None;
  }
}

}  // namespace game

// What kind of skill this is. Questions about a definition take a live skill as well.
#pragma once

#include <string_view>
#include <vector>

#include "game/battle/board/step.h"
#include "game/battle/fwd.h"
#include "game/battle/skills/anti_damage_interest.h"
#include "game/definitions/app/common_definition.h"
#include "game/definitions/battles/sides.h"

namespace game {

enum class DamageElement : std::uint64_t;
enum class Senki : int;

constexpr SkillTarget Invert(SkillTarget target) {
  return target == SkillTarget::SELF ? SkillTarget::ENEMY : target == SkillTarget::ENEMY ? SkillTarget::SELF : target;
}

// --- by the type
bool IsSengeki(SkillType type);  // not HUKASETSUGETSU
bool IsSoul(SkillType type);
bool IsSoulUser(SkillType type);
inline bool CanSelectConsumeSoulAmount(SkillType type) {
  return IsSoulUser(type);
}
bool IsDrain(SkillType type);
bool IsRedraw(SkillType type);  // composite redraw skills; their child is the plain REDRAW
constexpr bool IsChildRedraw(SkillType type) {
  return type == SkillType::REDRAW;
}
constexpr bool IsReversalHeal(SkillType type) {
  return type == SkillType::REVERSAL_HEAL_DAMAGE;
}
constexpr bool IsReversalEnergy(SkillType type) {
  return type == SkillType::REVERSAL_ENERGY_HEAL;
}
constexpr bool IsBrakeSkill(SkillType type) {
  return type == SkillType::BRAKE;
}

// --- by class
bool IsTwinOrAlternaSkill(const ISkillDef& definition);
bool IsTwinSkill(const ISkillDef& definition);
bool IsAlternaSkill(const ISkillDef& definition);

// --- by ids
bool IsChildHealOfReversalHeal(const ISkillDef& definition);
bool IsChildDamageOfReversalEnergy(const ISkillDef& definition);
bool IsChildReversalSkill(const ISkillDef& definition);

// --- by elements
bool IsChakra(const Skill& skill);  // a heal by the damage of one kind
bool IsHealTrap(const Skill& skill);
bool IsRevengeSkill(const ISkillDef& definition);
bool IsKeepProtectionCounterSkill(const Skill& skill);
DamageElement GetSoulConsumerDmgType(const Skill& skill);  // 0 for other skills
Senki GetShisenType(const Skill& skill);                   // 0 for other skills

// Whether a combo skill may fire now: by its condition or, for most, by its start condition.
bool CanStartAsCombo(const Skill& skill, const RoutingVisitor& visitor, const ModelVisitor& mVisitor);

// The steps at which the skill for one interest of a guard waits. Raises an error for a guard that has none there.
std::vector<Step> ToChildInvokingTimings(const Skill& skill, AntiDamageInterest interest,
                                         AntiDamageTriggerType trigger);

enum class PenetrateType { UNKNOWN = 0, NO_BUFF = 1, WITH_BUFF = 2 };

enum class SkillVerificationType {
  UNKNOWN = 0,
  CTR_S = 1,
  CTR_T = 2,
  HL_S = 3,
  PR_A = 4,
  PR_S = 5,
  DSCL_S = 6,
  CSCL_S = 7,
  PS_A = 8,
  PS_S = 9,
  UND_S = 10,
  DMG_S = 11,
  ESC_S = 12,
  SG_S = 13,
  DR_S = 14,
};

namespace SkillUtils {

bool IsPenetrateSkill(SkillType type);
bool IsPredatorSkill(SkillType type);
bool IsCompositeBounce(SkillType type);
bool IsPredatorHealSkill(const ISkillDef& definition);
bool IsDamageFieldSkill(const ISkillDef& definition);
bool IsSelfCursedSkill(const ISkillDef& definition);
bool ShouldRemoveStatusIconAtCountZero(const ISkillDef& definition);
bool IsPieceFlippedTrigger(const ISkillDef& definition);  // fires when its own piece is flipped
PenetrateType GetPenetrateType(const ISkillDef& definition);
bool IsCompositeSkill(const Skill& skill);
bool IsInvokableSummonedTurn(const Skill& skill);

// --- by the value method that the definition names
bool IsCumulativeDamage(const ISkillDef& definition);
bool IsChargeType(const ISkillDef& definition);
bool IsToggleType(const ISkillDef& definition);
bool IsRangeType(const ISkillDef& definition);
bool IsSkillOwnerSacrificeType(const ISkillDef& definition);
bool IsAvoidedTrapCountType(const ISkillDef& definition);
bool IsRepairedTrapCountType(const ISkillDef& definition);
bool IsManaCountType(const ISkillDef& definition);
bool IsBurstBarrierType(const ISkillDef& definition);
bool IsUseManaComsumeCount(const ISkillDef& definition);

bool SkillVerification(const Skill& skill, SkillVerificationType type);
bool IsAnySkillVerification(const SkillList& skills, SkillVerificationType type);

// --- special cells; null: the cell is an ordinary one
bool IsPenetrateCell(const SpecialCell* cell);
bool IsPredetorCell(const SpecialCell* cell);
bool HasCellText(const Skill& skill, const SpecialCell* cell);  // the cell gives the skill something that it lacks

}  // namespace SkillUtils
}  // namespace game

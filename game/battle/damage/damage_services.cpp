/*
 * Sorts what a skill deals into a damage kind, by the type of the skill, the side it lands on and
 * whether the visitor is walking through clock bombs. Heals and poison go on to the undead service
 * with the kind found, while skill damage is registered directly. The walk is read from the
 * visitor at each call, so IsClockBombTraverse must be set before Process.
 */
#include "game/battle/damage/damage_services.h"

#include <stdexcept>

#include "game/battle/board/model_visitor.h"
#include "game/battle/damage/damage_registry.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_type_extention.h"
#include "game/battle/skills/value_methods.h"
#include "game/battle/states/anti_damage_skill_service.h"

namespace game {

static DamageElement ChakraKindOf(AntiDamageInterest answered, bool isToSelf, bool isClockBomb) {
  auto inWalk = [&](DamageElement key) { return isClockBomb ? ToClockBomb(key) : key; };
  // For the attack and the curse neither side nor walk matters. For skill damage SELF is tested
  // first, so a chakra on that side has the same kind inside and outside the walk.
  switch (answered) {
    case AntiDamageInterest::Atk:
      return DmgType::ATK_CHAKRA;
    case AntiDamageInterest::Skill:
      return isToSelf      ? DmgType::SKILLDMG_CHAKRA_SELF
             : isClockBomb ? DmgType::CLOCKBOMB_SKILLDMG_CHAKRA
                           : DmgType::SKILLDMG_CHAKRA;
    case AntiDamageInterest::Curse:
      return DmgType::CURSE_CHAKRA;
    case AntiDamageInterest::Fire:
      return isToSelf ? DmgType::FW_CHAKRA_SELF : inWalk(DmgType::FW_CHAKRA_ENEMY);
    case AntiDamageInterest::Thunderbolt:
      return inWalk(DmgType::THUNDERBOLT_CHAKRA);
    default:
      throw std::invalid_argument(std::string(EnumName(answered)));
  }
}

DamageElement HealService::KindOf(const DamageDTO& heal) const {
  if (!heal.Owner) return DmgType::CELL_HEAL;
  const Skill& owner = *heal.Owner;
  const bool isToSelf = heal.Target == SkillTarget::SELF;
  const bool isClockBomb = mVisitor_.IsClockBombTraverse;

  // The order of these tests decides the kind. A drain's heal stays DRAINS_HEAL even among clock
  // bombs, because the walk by itself is asked about only further down.
  if (IsChakra(owner)) return ChakraKindOf(GetSkillCalcMethod<ByEffect>(owner)->Interest(), isToSelf, isClockBomb);
  if (IsHealTrap(owner)) {
    if (isToSelf) return DmgType::SKILL_HEAL_TRAP_SELF;
    if (ToAntiDamageInterest(owner) == AntiDamageInterest::Atk) return DmgType::PHYSICAL_HEAL_TRAP;
    return isClockBomb ? DmgType::CLOCKBOMB_SKILL_HEAL_TRAP_TO_ENEMY : DmgType::SKILL_HEAL_TRAP_ENEMY;
  }
  if (IsChildHealOfReversalHeal(owner)) return DmgType::PHYSICAL_HEAL_TRAP;
  if (IsDrain(owner.Type())) return DmgType::DRAINS_HEAL;
  if (IsSoul(owner.Type())) return DmgType::HEAL;
  if (isClockBomb) return DmgType::CLOCKBOMB_HEAL;

  // Finds the id anywhere in the parent's id, not just at its start.
  auto isChildOf = [&](std::string_view id) { return owner.ParentSkillId().find(id) != std::string::npos; };
  const bool isPredator = isChildOf("PRE") || isChildOf("PENP") || owner.Id() == "PRE_CELL";
  return isPredator ? DmgType::HEAL_BY_PREDATOR : DmgType::HEAL;
}

void HealService::Process(const DamageDTO& heal) {
  mVisitor_.AntiDamageSkillService.UndeadService.Process(KindOf(heal), heal);
}

void PoisonService::Process(const DamageDTO& poison) {
  mVisitor_.AntiDamageSkillService.UndeadService.Process(
      mVisitor_.IsClockBombTraverse ? DmgType::CLOCKBOMB_POISON : DmgType::POISON, poison);
}

void SkillDamageService::Process(const DamageDTO& damage) {
  // Owner must not be null here, unlike in KindOf. A conversion is SKILL_DMG whatever its target
  // or the walk.
  const bool isConversion = damage.Owner->Type() == SkillType::CONVERT_DAMAGE;
  const DamageElement kind = isConversion                         ? DmgType::SKILL_DMG
                             : damage.Target == SkillTarget::SELF ? DmgType::SKILL_DMG_BY_REVERSAL
                             : mVisitor_.IsClockBombTraverse      ? DmgType::CLOCKBOMB_SKILL_DMG
                                                                  : DmgType::SKILL_DMG;
  // Amounts of one kind add up, and protection works on the sum: 300 and 200 make 500 before any
  // of it is lessened.
  mVisitor_.DmgRegistry.Register(kind, damage.Value);
}

}  // namespace game

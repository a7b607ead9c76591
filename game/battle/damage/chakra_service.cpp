/*
 * Finds the table row for a damage key and lets the chakras that answer this damage fire, provided
 * that the healed side still has HP at the stage of the row. The chakra registry picks the skills
 * that can fire, and they act on the shared model visitor. Only after they have run are the heal
 * and the poison or skill damage that anti-heal makes of it fixed as snapshots, since the skills
 * may change the amounts.
 */
#include "game/battle/damage/chakra_service.h"

#include "game/battle/board/model_visitor.h"
#include "game/battle/board/routing_visitor.h"
#include "game/battle/damage/damage_calculation_context.h"
#include "game/battle/skills/anti_damage_interest.h"
#include "game/battle/skills/skill.h"
#include "game/battle/states/anti_damage_skill_service.h"
#include "game/battle/states/chakra_skill_registry.h"
#include "game/definitions/battles/sides.h"

namespace game {
namespace {

using Stage = DamageCalculationContext;

// Chakras against one kind of damage. The healed side must be alive at that stage.
struct ChakraKind {
  DamageElement key;
  AntiDamageInterest interest;
  StageOfSide alive;
  SkillTarget owners = SkillTarget::BOTH;  // whose chakras answer
  bool inClockBombs = false;               // the damage of clock bombs has a key and stage of its own
};

constexpr SkillTarget OWN = SkillTarget::SELF, FOE = SkillTarget::ENEMY;

constexpr ChakraKind KINDS[] = {
    {DmgType::ATK_CHAKRA, AntiDamageInterest::Atk, {Stage::AFTER_PHYSICAL_COUNTER, FOE}},
    {DmgType::SKILLDMG_CHAKRA, AntiDamageInterest::Skill, {Stage::AFTER_SKILL_COUNTER, FOE}, FOE, true},
    {DmgType::SKILLDMG_CHAKRA_SELF, AntiDamageInterest::Skill, {Stage::AFTER_SKILL_COUNTER_BY_REVERSAL, OWN}, OWN},
    {DmgType::THUNDERBOLT_CHAKRA,
     AntiDamageInterest::Thunderbolt,
     {Stage::AFTER_THUNDERBOLT_COUNTER, FOE},
     SkillTarget::BOTH,
     true},
    {DmgType::CURSE_CHAKRA, AntiDamageInterest::Curse, {Stage::DRAW, OWN}},
    {DmgType::FW_CHAKRA_ENEMY, AntiDamageInterest::Fire, {Stage::AFTER_FW_COUNTER_ENEMY, FOE}, FOE, true},
    {DmgType::FW_CHAKRA_SELF, AntiDamageInterest::Fire, {Stage::CALUCULATE_ALL, OWN}, OWN},
};

}  // namespace

void ChakraService::Process(DamageElement chakraKey) {
  const auto kind = std::ranges::find_if(KINDS, [&](const ChakraKind& kind) {
    return kind.key == chakraKey || (kind.inClockBombs && (kind.key | DamageElement::ClockBomb) == chakraKey);
  });
  if (kind == std::end(KINDS)) return;
  // The walk decides this, not the key: outside a walk over clock bombs even a clock bomb key is
  // handled with the ordinary stage and the ordinary heal.
  const bool isOfClockBomb = kind->inClockBombs && mVisitor_.IsClockBombTraverse;
  const Stage stage = isOfClockBomb ? ToClockBomb(kind->alive.Stage) : kind->alive.Stage;
  if (mVisitor_.CalculateHP(kind->alive.Side, stage) < 1) return;

  // Stays empty for rows with BOTH, which set no condition on the owner. SKILLDMG_CHAKRA has FOE,
  // so there only skills of the side that is not on turn pass.
  AntiDamageSkillRegistry::Condition isOwned;
  if (kind->owners != SkillTarget::BOTH) {
    const Region owner = kind->owners == OWN ? mVisitor_.TurnRegion : BattleUtils::Invert(mVisitor_.TurnRegion);
    isOwned = [owner](const Skill& skill) { return skill.Region() == owner; };
  }
  AntiDamageSkillRegistry& registry = mVisitor_.AntiDamageSkillRegistry;
  if (!registry.TryInvokableRegister(kind->interest, mVisitor_, *mVisitor_.RVisitor, isOwned)) return;

  mVisitor_.RVisitor->SortAsInvokedOrder(registry.InvokedChakra(kind->interest));
  // A copy, taken after the sorting, so that the loop does not depend on the registry's own list
  // while the skills run.
  const SkillList chakras = registry.InvokedChakra(kind->interest);
  for (const SkillPtr& chakra : chakras) chakra->Invoke(mVisitor_, mVisitor_.RVisitor->StateMachine);

  const DamageElement heal = isOfClockBomb ? kind->key | DamageElement::ClockBomb : kind->key;
  const DamageElement poison = ToPoisonAntiHeal(heal), skillDamage = ToSkillAntiHeal(heal);
  // The vanish entries of both turned forms are reset and registered before any of the amounts
  // below is fixed.
  for (DamageElement turned : {poison, skillDamage})
    mVisitor_.AntiDamageSkillService.ResetAndRegisterForDamageVanishing(ToVanishType(turned));
  for (DamageElement final : {heal, poison, WithProtection(poison), skillDamage, WithProtection(skillDamage)})
    mVisitor_.SnapshootDMG(final);
}

}  // namespace game

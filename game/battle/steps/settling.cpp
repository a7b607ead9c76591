/*
 * Short building blocks with which steps settle damage and heals. They hold no state of their own
 * and pass keys, skills or burst types on to the services and registries behind the walk's
 * visitor. Most heal functions apply a damage function twice, once for the heal turned into poison
 * and once for the heal turned into skill damage. The caller keeps the order: vanishing, freezing,
 * barrier, counters.
 */
#include "game/battle/steps/settling.h"

#include "game/battle/damage/damage_registry.h"
#include "game/battle/setup/registry_facade.h"
#include "game/battle/skills/skill_type_extention.h"
#include "game/battle/states/anti_damage_skill_service.h"
#include "game/battle/states/chakra_skill_registry.h"

namespace game {

void RenewVanishing(const Walk& walk, DamageElement key) {
  walk.mVisitor.AntiDamageSkillService.ResetAndRegisterForDamageVanishing(ToVanishType(key));
}

void Freeze(const Walk& walk, std::initializer_list<DamageElement> keys) {
  for (DamageElement key : keys) walk.mVisitor.SnapshootDMG(key);
}

void FreezeAgain(const Walk& walk, DamageElement key) {
  // A key that is still frozen is released first, so that the snapshot takes the present amount in
  // place of the old one.
  if (walk.mVisitor.DmgRegistry.IsFreezed(key)) walk.mVisitor.DmgRegistry.UnFreeze(key);
  walk.mVisitor.SnapshootDMG(key);
}

void ConsumeBarrier(const Walk& walk, Region hurtSide, DamageElement key) {
  walk.mVisitor.Registries.BarrierService.Consume(walk.mVisitor, hurtSide, key);
}

void Counter(const Walk& walk, DamageElement key) {
  walk.mVisitor.AntiDamageSkillService.CounterService.Process(key);
}

void EndBarrierWithBurst(const Walk& walk, BurstType type) {
  if (!walk.mVisitor.IsClockBombTraverse) return;
  walk.mVisitor.Registries.BarrierService.ClearTotalBarrierIfFinalBurst(walk.mVisitor, type);
}

void CountCumulativeDamage(const Walk& walk, const Skill& skill) {
  if (!SkillUtils::IsCumulativeDamage(skill)) return;
  walk.mVisitor.Registries.CumulativeDamageRegistory.AppendCumulativeDamage(skill.UqId());
}

void RenewVanishingOfHeal(const Walk& walk, DamageElement heal) {
  RenewVanishing(walk, ToPoisonAntiHeal(heal));
  RenewVanishing(walk, ToSkillAntiHeal(heal));
}

void FreezeAntiHeal(const Walk& walk, DamageElement heal) {
  const DamageElement asPoison = ToPoisonAntiHeal(heal);
  const DamageElement asSkillDamage = ToSkillAntiHeal(heal);
  // Four keys for one heal, since barriers are charged by the protected ones and counters go by
  // the plain ones.
  Freeze(walk, {asPoison, WithProtection(asPoison), asSkillDamage, WithProtection(asSkillDamage)});
}

void FreezeHeal(const Walk& walk, DamageElement heal) {
  // The heal itself is frozen along with what it was turned into, five keys in all.
  Freeze(walk, {heal});
  FreezeAntiHeal(walk, heal);
}

void ConsumeBarrierAgainstHeal(const Walk& walk, Region hurtSide, DamageElement heal) {
  ConsumeBarrier(walk, hurtSide, WithProtection(ToPoisonAntiHeal(heal)));
  ConsumeBarrier(walk, hurtSide, WithProtection(ToSkillAntiHeal(heal)));
}

void CounterHeal(const Walk& walk, DamageElement heal) {
  Counter(walk, ToPoisonAntiHeal(heal));
  Counter(walk, ToSkillAntiHeal(heal));
}

void Chakra(const Walk& walk, DamageElement chakra) {
  walk.mVisitor.AntiDamageSkillService.ChakraService.Process(chakra);
}

void CounterChakra(const Walk& walk, DamageElement chakra, AntiDamageInterest interest) {
  if (!walk.mVisitor.AntiDamageSkillRegistry.InvokedChakra(interest).empty()) CounterHeal(walk, chakra);
}

void SettleChakra(const Walk& walk, DamageElement chakra, AntiDamageInterest interest, Region hurtSide) {
  Chakra(walk, chakra);
  // The barrier is asked even when no chakra was invoked; only the counters depend on that.
  ConsumeBarrierAgainstHeal(walk, hurtSide, chakra);
  CounterChakra(walk, chakra, interest);
}

}  // namespace game

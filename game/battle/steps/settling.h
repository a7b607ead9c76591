// How steps settle what an action deals. A kind of damage or heal is registered, freed of what vanishes, frozen, taken
// from the barrier of the side that it hurts, and then answered by counters and chakras.
#pragma once

#include "game/battle/damage/dmg_type.h"
#include "game/battle/skills/anti_damage_interest.h"
#include "game/battle/steps/walk.h"

namespace game {

enum class BurstType;

// The key of the same kind in this walk: clock bombs have amounts of their own.
inline DamageElement KeyInWalk(const Walk& walk, DamageElement key) {
  return walk.mVisitor.IsClockBombTraverse ? key | DamageElement::ClockBomb : key;
}

inline DamageCalculationContext StageInWalk(const Walk& walk, DamageCalculationContext stage) {
  return walk.mVisitor.IsClockBombTraverse ? ToClockBomb(stage) : stage;
}

void RenewVanishing(const Walk& walk, DamageElement key);
void Freeze(const Walk& walk, std::initializer_list<DamageElement> keys);
void FreezeAgain(const Walk& walk, DamageElement key);  // with the amount that it has by now
void ConsumeBarrier(const Walk& walk, Region hurtSide, DamageElement key);
void Counter(const Walk& walk, DamageElement key);

// Among clock bombs: a barrier has burst when the last of its bombs has gone off.
void EndBarrierWithBurst(const Walk& walk, BurstType type);

// Some skills deal more each time.
void CountCumulativeDamage(const Walk& walk, const Skill& skill);

// --- Heals. States of the healed side may turn them into poison or into skill damage, which is then settled like any
// other damage.
void RenewVanishingOfHeal(const Walk& walk, DamageElement heal);
void FreezeAntiHeal(const Walk& walk, DamageElement heal);  // only what it was turned into
void FreezeHeal(const Walk& walk, DamageElement heal);
void ConsumeBarrierAgainstHeal(const Walk& walk, Region hurtSide, DamageElement heal);
void CounterHeal(const Walk& walk, DamageElement heal);

// Chakras heal the side that damage has hit. Their heals are countered only when there were any.
void Chakra(const Walk& walk, DamageElement chakra);
void CounterChakra(const Walk& walk, DamageElement chakra, AntiDamageInterest interest);

// Chakras, the barrier against them, and the counters.
void SettleChakra(const Walk& walk, DamageElement chakra, AntiDamageInterest interest, Region hurtSide);

}  // namespace game

/*
 * Takes the key of a damage whose amount has just been fixed and lets the waiting counters and
 * heal traps of the side that was hit answer it. Process picks a routine by the kind of damage;
 * the routine registers the skills that can fire, checks that their side is still alive at the
 * right stage, invokes them and takes a snapshot of what they return. Counters that also answer an
 * earlier kind can change a result that is already fixed, so that result is unfrozen before they
 * run. A heal trap whose heal is turned into damage leads back into Process. Amounts and shares
 * pass through the damage registry of the model visitor, so they must be written there before the
 * skills run or a snapshot is taken.
 */
#include "game/battle/damage/counter_service.h"

#include <algorithm>
#include <span>

#include "game/battle/board/model_visitor.h"
#include "game/battle/board/routing_visitor.h"
#include "game/battle/board/turn_state_machine.h"
#include "game/battle/damage/damage_calculation_context.h"
#include "game/battle/damage/damage_registry.h"
#include "game/battle/setup/registry_facade.h"
#include "game/battle/skills/skill.h"
#include "game/battle/states/anti_damage_skill_service.h"
#include "game/definitions/battles/sides.h"

namespace game {

using Interest = AntiDamageInterest;
using Trigger = AntiDamageTriggerType;
using Stage = DamageCalculationContext;

static constexpr SkillCategory NORMAL_AND_TRAP = GuardFilter::NormalAndTrap;
static constexpr AntiDamageType COUNTER = AntiDamageType::COUNTER;

// Whether the damage lands on the other side, so that its counters answer.
static bool IsCounterReceiverEnemy(DamageElement key) {
  using enum DamageElement;
  // Derived entries, such as amounts with protection or returned damage, are not hits of their own
  // and never count as landing on the other side.
  if (HasAny(key, Protection | DamageElement::Counter | CounterExtra | Now | Vanish)) return false;
  return HasAny(ToFinalDamage(key), SkillDmg | Thunder | Wave | Curse | Fire | Poison) &&
         ToSkillTarget(ToBaseDamage(key) | (key & Self)) == Unknown;
}

// --- small services

Region CounterService::Opponent() const {
  return BattleUtils::Invert(mVisitor_.TurnRegion);
}

// Refers to the state machine's own list. Whoever wants to filter it must copy it first, as
// SkillDmgProcess does.
const SkillList& CounterService::Waiting(Step step) const {
  return mVisitor_.RVisitor->StateMachine.GetSkills(step);
}

bool CounterService::IsAlive(SkillTarget side, Stage stage) const {
  return mVisitor_.CalculateHP(side, stage) > 0;
}

DamageElement CounterService::KeyInWalk(DamageElement key) const {
  return mVisitor_.IsClockBombTraverse ? key | DamageElement::ClockBomb : key;
}

// With no skill waiting the helper is not called at all and the answer is false.
bool CounterService::Register(const GuardFilter& filter, const SkillList& skills, AntiDamageInterest overrideInterest) {
  return !skills.empty() && Helper.RegisterInvokable(filter, skills, *mVisitor_.RVisitor, mVisitor_, overrideInterest);
}

void CounterService::Invoke(const GuardFilter& filter) {
  Helper.Invoke(filter, mVisitor_, mVisitor_.RVisitor->StateMachine);
}

void CounterService::Fire(const SkillList& skills) {
  for (const SkillPtr& skill : skills) skill->Invoke(mVisitor_, mVisitor_.RVisitor->StateMachine);
}

// Traps are used up: each is killed, but only after it was invoked. Skills that go through Fire
// stay.
void CounterService::FireTraps(const SkillList& traps) {
  for (const SkillPtr& trap : traps) {
    trap->Invoke(mVisitor_, mVisitor_.RVisitor->StateMachine);
    mVisitor_.Kill(*trap);
  }
}

bool CounterService::CanInvoke(Region counterSkillRegion, DamageElement key) const {
  const std::optional<StageOfSide> at = ToDamageCalculationContext(key, counterSkillRegion == mVisitor_.TurnRegion);
  // A key without a stage gives false. For SKILL_DMG and a counter of the side that is not on
  // turn, the enemy must have HP left at AFTER_SKILL_DAMAGE.
  return at && IsAlive(at->Side, at->Stage);
}

// --- the kinds of damage

void CounterService::Process(DamageElement key) {
  using enum DamageElement;
  // Heals turned into skill damage are tested first, whatever damage they came from. A heal turned
  // into poison is kept out even if its key has the SkillDmg flag, and goes on to the tests below.
  if (HasAny(key, SkillAntiHeal) || (HasAny(key, SkillDmg) && !HasAny(key, PoisonAntiHeal))) {
    SkillDmgProcess(key);
  } else if (HasAny(key, Thunder)) {
    if (!ThunderBoltProcess()) {
      // No thunderbolt counter has taken effect, so the share is set to 0 before the counter is
      // fixed. Otherwise a share registered earlier could enter the snapshot.
      mVisitor_.DmgRegistry.ResetAndRegister(ToCounterCoefficientType(key), 0);
      mVisitor_.SnapshootDMG(ToCounterType(key));
    }
  } else if (HasAny(key, DamageElement::Fire)) {
    HasAny(key, Self) ? FireWallSelfProcess() : FireWallEnemyProcess();
  } else if (HasAny(key, Curse)) {
    CurseProcess();
  } else if (HasAny(key, Wave)) {
    WaveProcess();
  } else if (HasAny(key, Poison)) {
    PoisonProcess(key);
  }
  // Reached after every kind, also when its routine has returned early.
  ConsumeBarrier(key);
}

void CounterService::SkillDmgProcess(DamageElement key) {
  const Region region = IsCounterReceiverEnemy(key) ? Opponent() : mVisitor_.TurnRegion;
  DamageRegistry& registry = mVisitor_.DmgRegistry;
  const Decimal raw = registry.Value(key), dealt = registry.Value(WithProtection(key));
  // The NOW entries hold the damage being answered at this moment. They are reset, not added to,
  // because Process can run several times in an action. The SELF pair is filled only if the side
  // on turn was hit.
  registry.ResetAndRegister(DmgType::SKILL_DMG_NOW, raw);
  registry.ResetAndRegister(DmgType::SKILL_DMG_WITH_PROTECTION_NOW, dealt);
  if (region == mVisitor_.TurnRegion) {
    registry.ResetAndRegister(DmgType::SKILL_DMG_NOW_SELF, raw);
    registry.ResetAndRegister(DmgType::SKILL_DMG_WITH_PROTECTION_NOW_SELF, dealt);
  }

  // A heal that was turned into damage springs no traps, and a cell's heal not the counter of the piece placed on it.
  const bool wasHeal = HasAny(key, DamageElement::SkillAntiHeal);
  const bool wasCellHeal = key == ToSkillAntiHeal(DmgType::CELL_HEAL);
  // A copy, because skills are erased from it that must stay in the waiting list for other damage.
  SkillList counters = Waiting(Step::S7D);
  std::erase_if(counters, [&](const SkillPtr& skill) {
    return (wasHeal && skill->IsTrap()) ||
           (wasCellHeal && mVisitor_.PlacedSkill && skill->UqId() == mVisitor_.PlacedSkill->UqId());
  });
  // Both registrations come before the first invocation, so the counters that fire below have no
  // influence on which heal traps are registered. The override gives the counters the interest
  // Skill, under which ProcessCounter invokes them.
  const bool hasCounters =
      Register({region, Interest::Any, Trigger::Any, COUNTER, NORMAL_AND_TRAP, key}, counters, Interest::Skill);
  // Leaving out turned heals also ends the recursion: ProcessCounterHeal sends its turned heal
  // through Process, and that pass can spring no further heal trap.
  const bool hasHeals = !wasHeal && Register({region, Interest::Skill, Trigger::Any, AntiDamageType::COUNTERHEAL,
                                              SkillCategory::TRAP, key},
                                             Waiting(Step::S8A));
  if (hasCounters) {
    // Clears what counters of this side have gathered against earlier skill damage, before new
    // ones add their shares.
    mVisitor_.AntiDamageSkillService.ResetSkillCounter(region);
    ProcessCounter(region, key);
  }
  if (hasHeals) ProcessCounterHeal(region, key);
}

void CounterService::ProcessCounter(Region region, DamageElement key) {
  // A counter that also answers other kinds of damage has siblings at the steps of these.
  const SkillList traps = Helper.RegisterSeparatedTrap(region, Interest::Skill, Interest::Atk, Waiting(Step::S5D), key);
  const SkillList normals = Helper.ForceInvokeSeparatedSkill(
      region, Interest::Skill, Trigger::Whole, SkillCategory::NORMAL, Interest::Atk, Waiting(Step::S5D), key);
  Helper.RegisterSeparatedTrap(region, Interest::Skill, Interest::Thunderbolt, Waiting(Step::S7H), key);
  Helper.RegisterSeparatedTrap(region, Interest::Skill, Interest::Poison, Waiting(Step::S9O), key);

  // Only then can a sibling change the counter against the physical attack, COUNTER_ATK.
  const bool answersPlacement = region == Opponent() && !mVisitor_.IsClockBombTraverse;
  // These two arise before the attack, so there is no attack counter to open again yet.
  const bool isBeforeAttack =
      key == ToSkillAntiHeal(DmgType::CURSE_CHAKRA) || key == ToSkillAntiHeal(DmgType::CELL_HEAL);
  if (answersPlacement && !isBeforeAttack) {
    // A side that did not outlive the attack itself has no counters left to fire, siblings
    // included.
    if (!IsAlive(SkillTarget::ENEMY, Stage::AFTER_PREDATOR)) return;
    mVisitor_.DmgRegistry.UnFreeze(DmgType::COUNTER_ATK);

    // Damage by which the side can die while its siblings against the attack still count.
    static constexpr DamageElement deadly[] = {DmgType::SKILL_DMG,
                                               ToSkillAntiHeal(DmgType::PHYSICAL_HEAL_TRAP),
                                               ToSkillAntiHeal(DmgType::ATK_CHAKRA),
                                               ToSkillAntiHeal(DmgType::SKILL_HEAL_TRAP_ENEMY),
                                               ToSkillAntiHeal(DmgType::SKILLDMG_CHAKRA),
                                               ToSkillAntiHeal(DmgType::THUNDERBOLT_CHAKRA),
                                               ToSkillAntiHeal(DmgType::FW_CHAKRA_ENEMY)};
    // Example: the enemy has 100 HP left after the attack and takes 300 skill damage. It passes
    // the check at AFTER_PREDATOR but fails CanInvoke, so only the siblings fire and COUNTER_ATK
    // is fixed anew, while the skill damage itself is not countered.
    if (std::ranges::find(deadly, key) != std::end(deadly) && !CanInvoke(region, key)) {
      // The side dies of this damage before the steps of the siblings.
      FireTraps(traps);
      Fire(normals);
      mVisitor_.SnapshootDMG(DmgType::COUNTER_ATK);
      return;
    }
  }
  if (!CanInvoke(region, key)) return;
  Invoke({region, Interest::Skill, Trigger::Any, COUNTER, NORMAL_AND_TRAP, key});
  // Must follow the invocation, since the snapshot takes the shares that the counters have just
  // registered.
  SnapshootSkillDMG(region, key);
  if (answersPlacement) mVisitor_.SnapshootDMG(DmgType::COUNTER_ATK);
}

void CounterService::ProcessCounterHeal(Region region, DamageElement key) {
  if (!CanInvoke(region, key)) return;
  // Runs before the snapshots below, which fix the heal that these traps bring about.
  Invoke({region, Interest::Skill, Trigger::Any, AntiDamageType::COUNTERHEAL, SkillCategory::TRAP, key});

  // The walk is asked first, so among clock bombs the Self flag of the key makes no difference.
  const DamageElement heal = mVisitor_.IsClockBombTraverse      ? DmgType::CLOCKBOMB_SKILL_HEAL_TRAP_TO_ENEMY
                             : HasAny(key, DamageElement::Self) ? DmgType::SKILL_HEAL_TRAP_SELF
                                                                : DmgType::SKILL_HEAL_TRAP_ENEMY;
  const DamageElement poison = ToPoisonAntiHeal(heal), skillDamage = ToSkillAntiHeal(heal);
  for (DamageElement turned : {poison, skillDamage})
    mVisitor_.AntiDamageSkillService.ResetAndRegisterForDamageVanishing(ToVanishType(turned));
  for (DamageElement final : {heal, poison, WithProtection(poison), skillDamage, WithProtection(skillDamage)})
    mVisitor_.SnapshootDMG(final);
  // The barrier of the healed side is used up for both turned forms before their counters are
  // looked for.
  for (DamageElement turned : {poison, skillDamage})
    mVisitor_.Registries.BarrierService.Consume(mVisitor_, region, WithProtection(turned));
  // The turned heal is a damage of its own that counters may answer. Where nothing was turned,
  // these calls still run with the amounts that the snapshots left.
  Process(poison);
  Process(skillDamage);
}

// True only if the counters have fired and their result is fixed. On false the caller fixes a
// thunderbolt counter with a share of 0, even if siblings fired here.
bool CounterService::ThunderBoltProcess() {
  const Region region = Opponent();
  const GuardFilter counters{region, Interest::Thunderbolt, Trigger::Any, COUNTER, NORMAL_AND_TRAP};
  if (!Register(counters, Waiting(Step::S7H))) return false;
  const SkillList traps = Helper.RegisterSeparatedTrap(region, Interest::Thunderbolt, Interest::Skill,
                                                       Waiting(Step::S7D), DmgType::UNKNOWN);
  const DamageElement skillDamage = KeyInWalk(DmgType::SKILL_DMG);
  // The siblings answer skill damage, so their side must have survived that first.
  if (!CanInvoke(region, skillDamage)) return false;

  // The siblings may change what counters have returned of earlier damage.
  static constexpr DamageElement ofPlacement[] = {
      ToSkillAntiHeal(DmgType::PHYSICAL_HEAL_TRAP), ToSkillAntiHeal(DmgType::ATK_CHAKRA), DmgType::SKILL_DMG,
      ToSkillAntiHeal(DmgType::SKILL_HEAL_TRAP_ENEMY), ToSkillAntiHeal(DmgType::SKILLDMG_CHAKRA)};
  static constexpr DamageElement ofClockBombs[] = {DmgType::CLOCKBOMB_SKILL_DMG,
                                                   ToSkillAntiHeal(DmgType::CLOCKBOMB_SKILL_HEAL_TRAP_TO_ENEMY),
                                                   ToSkillAntiHeal(DmgType::CLOCKBOMB_SKILLDMG_CHAKRA)};
  // The cast is needed because the two arrays have different lengths, 5 and 3, and so no common
  // type for the conditional.
  const std::span<const DamageElement> earlier =
      mVisitor_.IsClockBombTraverse ? std::span<const DamageElement>(ofClockBombs) : ofPlacement;
  // Fixed results would not take in what the siblings add, so the earlier counters are opened
  // before any skill fires.
  for (DamageElement key : earlier) mVisitor_.DmgRegistry.UnFreeze(ToCounterType(key));

  // The thunderbolt kills the side: the counters against it stay silent, but the siblings still
  // raise what is returned for the skill damage that came before.
  if (!CanInvoke(region, KeyInWalk(DmgType::THUNDERBOLT))) {
    FireTraps(traps);
    SnapshootSkillDMG(region, skillDamage);
    return false;
  }
  // Protection has taken the whole thunderbolt, so there is nothing to return.
  if (mVisitor_.DmgRegistry.Value(KeyInWalk(DmgType::THUNDERBOLT_WITH_PROTECTION)) <= 0) return false;
  Invoke(counters);
  mVisitor_.SnapshootDMG(KeyInWalk(DmgType::COUNTER_THUNDERBOLT));
  SnapshootSkillDMG(region, DmgType::SKILL_DMG);
  return true;
}

void CounterService::FireWallSelfProcess() {
  if (mVisitor_.IsClockBombTraverse) return;
  const Region region = mVisitor_.TurnRegion;
  const DamageElement fire = DmgType::FIRE_WALL_TO_SELF;
  const GuardFilter counters{region, Interest::Fire, Trigger::Whole, COUNTER, NORMAL_AND_TRAP, fire};
  // Registration stands first in the condition and so happens even if the side turns out to be
  // dead or the damage is 0. The protected amount counts: a fire wall of 500 that is fully
  // absorbed is not countered.
  if (!Register(counters, Waiting(Step::S9L)) || !IsAlive(SkillTarget::SELF, Stage::CALUCULATE_ALL) ||
      mVisitor_.DmgRegistry.Value(DmgType::FIRE_WALL_TO_SELF_WITH_PROTECTION) <= 0)
    return;
  Invoke(counters);
  // Siblings against the attack fire after the counters proper and are killed, as they are traps.
  FireTraps(Helper.ForceInvokeSeparatedSkill(region, Interest::Fire, Trigger::Whole, SkillCategory::TRAP, Interest::Atk,
                                             Waiting(Step::S5D), fire));
  mVisitor_.SnapshootDMG(DmgType::COUNTER_FIRE_WALL_TO_ENEMY);
}

void CounterService::FireWallEnemyProcess() {
  const Region region = Opponent();
  const DamageElement fire = KeyInWalk(DmgType::FIRE_WALL_TO_ENEMY);
  const GuardFilter counters{region, Interest::Fire, Trigger::Any, COUNTER, NORMAL_AND_TRAP, fire};
  if (!Register(counters, Waiting(Step::S9K))) return;
  // As in ProcessCounter, the siblings against the attack are collected before it is known whether
  // they or the counters proper will fire.
  const SkillList traps = Helper.RegisterSeparatedTrap(region, Interest::Fire, Interest::Atk, Waiting(Step::S5D), fire);
  const SkillList normals = Helper.ForceInvokeSeparatedSkill(
      region, Interest::Fire, Trigger::Whole, SkillCategory::NORMAL, Interest::Atk, Waiting(Step::S5D), fire);

  if (!IsAlive(SkillTarget::ENEMY, Stage::AFTER_PREDATOR)) return;
  mVisitor_.DmgRegistry.UnFreeze(DmgType::COUNTER_ATK);
  // The side burns to death here, but it was alive after the attack, so only its siblings against
  // the attack fire. If it survives, the counters proper fire instead.
  if (!IsAlive(SkillTarget::ENEMY, Stage::AFTER_FW_COUNTER_ENEMY)) {
    FireTraps(traps);
    Fire(normals);
  } else {
    if (!IsAlive(SkillTarget::ENEMY, Stage::CALUCULATE_ALL) || mVisitor_.DmgRegistry.Value(WithProtection(fire)) <= 0)
      return;
    Invoke(counters);
    mVisitor_.SnapshootDMG(KeyInWalk(DmgType::COUNTER_FIRE_WALL_TO_SELF));
  }
  mVisitor_.SnapshootDMG(DmgType::COUNTER_ATK);
}

void CounterService::CurseProcess() {
  // Curse hits the side on turn, so its own skills answer. Only normal skills are asked, no traps.
  const GuardFilter counters{mVisitor_.TurnRegion, Interest::Curse, Trigger::Whole, COUNTER, SkillCategory::NORMAL};
  if (!Register(counters, Waiting(Step::S2Y)) || !IsAlive(SkillTarget::SELF, Stage::DRAW) ||
      mVisitor_.DmgRegistry.Value(DmgType::CURSE_WITH_PROTECTION) <= 0)
    return;
  Invoke(counters);
  mVisitor_.SnapshootDMG(DmgType::COUNTER_CURSE_TO_ENEMY);
}

void CounterService::WaveProcess() {
  if (mVisitor_.IsClockBombTraverse) return;
  const GuardFilter counters{Opponent(), Interest::Wave, Trigger::Whole, COUNTER, SkillCategory::NORMAL};
  // AFTER_WAVE includes the wave itself, so a side that dies of the wave does not counter it.
  if (!Register(counters, Waiting(Step::S7K)) || !IsAlive(SkillTarget::ENEMY, Stage::AFTER_WAVE) ||
      mVisitor_.DmgRegistry.Value(DmgType::WAVE_WITH_PROTECTION) <= 0)
    return;
  Invoke(counters);
  mVisitor_.SnapshootDMG(DmgType::COUNTER_WAVE);
}

void CounterService::PoisonProcess(DamageElement key) {
  const Region region = IsCounterReceiverEnemy(key) ? Opponent() : mVisitor_.TurnRegion;
  DamageRegistry& registry = mVisitor_.DmgRegistry;
  registry.ResetAndRegister(DmgType::POISON_NOW, registry.Value(key));
  registry.ResetAndRegister(DmgType::POISON_WITH_DRAGONSCALE_NOW, registry.Value(WithProtection(key)));
  // Stands before the first return, so that shares against an earlier poison are gone even when no
  // trap waits for this one.
  mVisitor_.AntiDamageSkillService.ResetPoisonCounter(region);

  // Poison is answered by traps only.
  const GuardFilter counters{region, Interest::Poison, Trigger::Any, COUNTER, SkillCategory::TRAP, key};
  if (!Register(counters, Waiting(Step::S9O))) return;
  const SkillList traps =
      Helper.RegisterSeparatedTrap(region, Interest::Poison, Interest::Skill, Waiting(Step::S7D), key);

  auto inWalk = [&](Stage stage) { return mVisitor_.IsClockBombTraverse ? ToClockBomb(stage) : stage; };
  if (!IsAlive(SkillTarget::ENEMY, inWalk(Stage::AFTER_SKILL_DAMAGE))) return;
  // The siblings answer skill damage, whose counter was fixed earlier. It is opened here and fixed
  // again at the end.
  registry.UnFreeze(DmgType::COUNTER_SKILL_DMG);
  // Dead of the poison: the siblings alone fire. Alive: the poison traps fire and their share is
  // fixed.
  if (!IsAlive(SkillTarget::ENEMY, inWalk(Stage::AFTER_POISON))) {
    FireTraps(traps);
  } else {
    if (!CanInvoke(region, key)) return;
    Invoke(counters);
    SnapshootPoisonDMG(region, key);
  }
  mVisitor_.SnapshootDMG(DmgType::COUNTER_SKILL_DMG);
}

// --- what counters return

void CounterService::SnapshootCounter(DamageElement key, DamageElement coefficient, DamageElement extra) {
  // Copies the share and the extra amount of this moment into the entries of the key, then fixes
  // the counter. Both must be in place before the snapshot. The copies keep the result of this key
  // apart from later damage, which overwrites the NOW entries.
  DamageRegistry& registry = mVisitor_.DmgRegistry;
  registry.ResetAndRegister(ToCounterCoefficientType(key), registry.Value(coefficient));
  registry.ResetAndRegister(ToCounterExtraType(key), registry.Value(extra));
  mVisitor_.SnapshootDMG(ToCounterType(key));
}

// `region` owns the counters, so the damage they return goes the other way: counters of the side
// on turn use the TO_ENEMY entries.
void CounterService::SnapshootSkillDMG(Region region, DamageElement key) {
  region == mVisitor_.TurnRegion ? SnapshootCounter(key, DmgType::COUNTER_SKILL_DMG_TO_ENEMY_COEFFICIENT_NOW,
                                                    DmgType::COUNTER_SKILL_DMG_TO_ENEMY_EXTRA_NOW)
                                 : SnapshootCounter(key, DmgType::COUNTER_SKILL_DMG_TO_SELF_COEFFICIENT_NOW,
                                                    DmgType::COUNTER_SKILL_DMG_TO_SELF_EXTRA_NOW);
}

void CounterService::SnapshootPoisonDMG(Region region, DamageElement key) {
  region == mVisitor_.TurnRegion ? SnapshootCounter(key, DmgType::COUNTER_POISON_TO_ENEMY_COEFFICIENT_NOW,
                                                    DmgType::COUNTER_POISON_TO_ENEMY_EXTRA_NOW)
                                 : SnapshootCounter(key, DmgType::COUNTER_POISON_TO_SELF_COEFFICIENT_NOW,
                                                    DmgType::COUNTER_POISON_TO_SELF_EXTRA_NOW);
}

void CounterService::ConsumeBarrier(DamageElement key) {
  if (HasAny(key, DamageElement::CellHeal)) return;
  // The barrier belongs to the side that gets the returned damage. If the damage hit the enemy,
  // the counter comes back to the side on turn, and its barrier is used up.
  mVisitor_.Registries.BarrierService.Consume(
      mVisitor_, IsCounterReceiverEnemy(key) ? mVisitor_.TurnRegion : Opponent(), ToCounterType(key));
}

}  // namespace game

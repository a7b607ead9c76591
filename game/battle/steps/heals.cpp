// Heals: traps that heal their side for an attack, and the skills of the acting side.
#include "game/battle/damage/conversion_registry.h"
#include "game/battle/skills/skill_type_extention.h"
#include "game/battle/states/protection_counter_helper.h"
#include "game/battle/steps/settling.h"
#include "game/battle/steps/walk.h"

namespace game {
namespace {

using TurnState_8A = HolderStep;  // heal traps against skill damage

// Heal traps against the attack, and reversals of flipped pieces.
class TurnState_8B final : public WalkStep {
 public:
  using WalkStep::WalkStep;

 protected:
  // The registration must stand first, because it has an effect: after a reversal found first, the
  // || would skip it and the traps would not be registered. The other way round nothing is lost,
  // since Exec goes through S6O by itself.
  bool HasToBeExec(const Walk& walk) const override {
    return walk.routing.PCHelper().RegisterInvokable(HealTraps(walk), walk.Waiting(step), walk.routing,
                                                     walk.mVisitor) ||
           std::ranges::any_of(walk.Invoked(Step::S6O),
                               [](const SkillPtr& skill) { return IsChildHealOfReversalHeal(*skill); });
  }
  void Exec(const Walk& walk) const override {
    // The step may have been found due and still do nothing: in a pass, or when the enemy is no
    // longer alive after the predator.
    if (walk.mVisitor.IsPassTraverse() || !walk.IsAlive(SkillTarget::ENEMY, DamageCalculationContext::AFTER_PREDATOR)) {
      return;
    }
    // Runs over a copy, so invoking and killing may change the list of S6O without disturbing the
    // loop. Each reversal heals once and is killed right after.
    for (const SkillPtr& skill : SkillList(walk.Invoked(Step::S6O))) {
      if (!IsChildHealOfReversalHeal(*skill)) continue;
      walk.Invoke(skill);
      walk.mVisitor.Kill(*skill);
    }
    walk.routing.PCHelper().Invoke(HealTraps(walk), walk.mVisitor, walk.machine);

    // These work on the heal that the lines above have produced, so they come last. Here the
    // barrier is consumed before the counter; TurnState_8F does it the other way round.
    RenewVanishingOfHeal(walk, DmgType::PHYSICAL_HEAL_TRAP);
    FreezeHeal(walk, DmgType::PHYSICAL_HEAL_TRAP);
    ConsumeBarrierAgainstHeal(walk, walk.OtherSide(), DmgType::PHYSICAL_HEAL_TRAP);
    CounterHeal(walk, DmgType::PHYSICAL_HEAL_TRAP);
  }

 private:
  // Used for registering and for invoking, so both mean the same traps.
  static GuardFilter HealTraps(const Walk& walk) {
    return {walk.OtherSide(), AntiDamageInterest::Atk, AntiDamageTriggerType::Any, AntiDamageType::COUNTERHEAL,
            SkillCategory::TRAP};
  }
};

// Heals of the acting side.
class TurnState_8F final : public SortedSkillStep {
 public:
  using SortedSkillStep::SortedSkillStep;

 protected:
  // There are three grounds for a heal: collected skills, a conversion to heal, or soul damage of
  // the kind HEAL. Collect stands first and therefore runs in any case. Even with a ground, the
  // acting side must still be alive, judged in a clock bomb traverse by the clock bomb's form of
  // an earlier or later context.
  bool HasToBeExec(const Walk& walk) const override {
    const ModelVisitor& mVisitor = walk.mVisitor;
    if (!Collect(walk) && !mVisitor.ConversionRegistry.IsConvertingTo(SkillType::CONVERT_HEAL) &&
        !mVisitor.HasSoulDamage(DmgType::HEAL)) {
      return false;
    }
    return walk.IsAlive(SkillTarget::SELF, mVisitor.IsClockBombTraverse
                                               ? ToClockBomb(DamageCalculationContext::AFTER_SKILL_COUNTER)
                                               : DamageCalculationContext::AFTER_DRAIN_COUNTER);
  }
  // Composite children are let in separately, so a part of an invoked composite heals even if it
  // is not itself kept or invoked.
  bool Fires(const Skill& skill, const Walk& walk) const override {
    return walk.IsOwn(skill) && skill.Type() == SkillType::HEAL &&
           (skill.IsAura() || skill.IsKeep() || walk.WasInvoked(skill) ||
            walk.mVisitor.IsInvokedCompositeChild(skill)) &&
           walk.CanInvoke(skill);
  }
  void After(Skill& skill, const Walk& walk) const override { KillIfSpent(skill, walk, step); }

  // All sources come first: the skills fire, then conversions and reservations are registered.
  // Only then is the heal checked for vanishing, frozen, countered and set against the barrier, so
  // these steps deal with the whole amount. The barrier is that of the acting side, as it is the
  // one being healed.
  void Exec(const Walk& walk) const override {
    Fire(walk);
    walk.mVisitor.ConversionRegistry.RegisterConvertToHeal(walk.mVisitor);
    walk.mVisitor.RegisterDamageByReservation(DmgType::HEAL);

    const DamageElement heal = KeyInWalk(walk, DmgType::HEAL);
    RenewVanishingOfHeal(walk, heal);
    FreezeHeal(walk, heal);
    CounterHeal(walk, heal);
    ConsumeBarrierAgainstHeal(walk, walk.Side(), heal);
  }
};

}  // namespace

void AddHealSteps(StepTable& steps) {
  steps.Add<TurnState_8A>(Step::S8A);
  steps.Add<TurnState_8B>(Step::S8B);
  steps.Add<TurnState_8F>(Step::S8F);
}

}  // namespace game

// Damage kind by kind: what answers the attack, then skill damage, waves, thunderbolts and drains.
#include "game/battle/damage/conversion_registry.h"
#include "game/battle/damage/damage_registry.h"
#include "game/battle/setup/registry_facade.h"
#include "game/battle/skills/skill_type_extention.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/states/protection_counter_helper.h"
#include "game/battle/steps/settling.h"
#include "game/battle/steps/walk.h"

namespace game {
namespace {

// Counters against the attack.
class TurnState_5D final : public WalkStep {
 public:
  using WalkStep::WalkStep;

 protected:
  // A clock bomb walk gets counters here just when 5F has invoked something. The filter from
  // Counters goes to RegisterInvokable here and to Invoke in Exec, so both deal with the same
  // group of guards.
  bool HasToBeExec(const Walk& walk) const override {
    if (walk.mVisitor.IsClockBombTraverse && walk.Invoked(Step::S5F).empty()) return false;
    return walk.routing.PCHelper().RegisterInvokable(Counters(walk), walk.Waiting(step), walk.routing, walk.mVisitor);
  }
  void Exec(const Walk& walk) const override {
    // These tests stand in Exec and not in the check, so the counters are registered even when the
    // walk is a pass or the countering side is already beaten.
    if (walk.mVisitor.IsPassTraverse() || !walk.IsAlive(SkillTarget::ENEMY, DamageCalculationContext::AFTER_PREDATOR)) {
      return;
    }
    ProtectionCounterHelper& helper = walk.routing.PCHelper();
    helper.RegisterSeparatedTrap(walk.OtherSide(), AntiDamageInterest::Atk, AntiDamageInterest::Fire,
                                 walk.Waiting(Step::S9K), DmgType::UNKNOWN);
    helper.Invoke(Counters(walk), walk.mVisitor, walk.machine);
    FreezeAgain(walk, DmgType::COUNTER_ATK);
    // Counter damage falls on the acting side, so it is the barrier of that side that is used up.
    ConsumeBarrier(walk, walk.Side(), DmgType::COUNTER_ATK);
  }

 private:
  // Takes normal guards and traps of the other side with any trigger. 7I is narrower: normal
  // guards with the trigger Whole.
  static GuardFilter Counters(const Walk& walk) {
    return {walk.OtherSide(), AntiDamageInterest::Atk, AntiDamageTriggerType::Any, AntiDamageType::COUNTER,
            GuardFilter::NormalAndTrap};
  }
};

// Chakras against the attack.
class TurnState_5M final : public WalkStep {
 public:
  using WalkStep::WalkStep;

 protected:
  // The last argument names the side that was hurt and whose chakras answer: the other side here,
  // the acting side in 5P.
  void Exec(const Walk& walk) const override {
    SettleChakra(walk, DmgType::ATK_CHAKRA, AntiDamageInterest::Atk, walk.OtherSide());
  }
};

// Reversals of flipped pieces hurt the acting side.
class TurnState_5P final : public SortedSkillStep {
 public:
  using SortedSkillStep::SortedSkillStep;

 protected:
  // Fills the list of this step from what 6O has invoked, so 6O must have run before. The list is
  // written before the test for life, and so may be filled although the step does not run. On a
  // pass or in a clock bomb walk it is left as it was.
  bool HasToBeExec(const Walk& walk) const override {
    if (walk.mVisitor.IsClockBombTraverse || walk.mVisitor.IsPassTraverse()) return false;
    SkillList& skills = walk.Invoked(step);
    skills = Select(walk.Invoked(Step::S6O), [](const Skill& skill) { return IsChildDamageOfReversalEnergy(skill); });
    return !skills.empty() && walk.IsAlive(SkillTarget::ENEMY, DamageCalculationContext::AFTER_ATK_CHAKRA);
  }
  // A reversal acts once and is killed as soon as it has fired.
  void After(Skill& skill, const Walk& walk) const override { walk.mVisitor.Kill(skill); }
  // The damage has to be registered by Fire before it can be frozen. The chakra is settled last,
  // and 5F tests the acting side for life at the stage after that chakra.
  void Exec(const Walk& walk) const override {
    Fire(walk);
    RenewVanishing(walk, DmgType::SKILL_DMG_BY_REVERSAL);
    Freeze(walk, {DmgType::SKILL_DMG_BY_REVERSAL});
    ConsumeBarrier(walk, walk.Side(), WithProtection(DmgType::SKILL_DMG_BY_REVERSAL));
    Counter(walk, DmgType::SKILL_DMG_BY_REVERSAL);
    SettleChakra(walk, DmgType::SKILLDMG_CHAKRA_SELF, AntiDamageInterest::Skill, walk.Side());
  }
};

// Skill damage
class TurnState_5F final : public WalkStep {
 public:
  using WalkStep::WalkStep;

 protected:
  // Builds the list of this step in two selections and then decides whether the step runs. Exec
  // relies on the list made here.
  bool HasToBeExec(const Walk& walk) const override {
    const ModelVisitor& mVisitor = walk.mVisitor;
    SkillList& skills = walk.Invoked(step);
    // Damage auras and keep skills need no invocation by the placement. They come in on a pass
    // too, as long as CanInvoke agrees.
    skills = Select(walk.Waiting(step), [&](const Skill& skill) {
      return skill.Type() == SkillType::DAMAGE && (skill.IsAura() || skill.IsKeep()) && walk.CanInvoke(skill);
    });
    if (!mVisitor.IsPassTraverse() || mVisitor.IsClockBombTraverse) {
      // Skills that the placement brought into play, left out on a pass unless a clock bomb is
      // walking. A keep skill of type DAMAGE has had its chance in the first selection and is
      // excluded here, so that it does not come in twice.
      Append(skills, Select(walk.Waiting(step), [&](const Skill& skill) {
               return (skill.Type() != SkillType::DAMAGE || !skill.IsKeep()) &&
                      (walk.WasInvoked(skill) || mVisitor.IsInvokedCompositeChild(skill)) && walk.CanInvoke(skill);
             }));
    }
    // The answer rests on HasSkillDamage and not on the size of the list, because Exec also
    // registers converted and reserved damage. The acting side must have survived the reversals of
    // 5P; a clock bomb walk asks about a stage of its own.
    return mVisitor.HasSkillDamage() &&
           walk.IsAlive(SkillTarget::SELF, mVisitor.IsClockBombTraverse
                                               ? ToClockBomb(DamageCalculationContext::NO_CALUCULATE)
                                               : DamageCalculationContext::AFTER_SKILLDMG_CHAKRA_BY_REVERSAL);
  }

  // All sources of damage come first: the skills, then conversions, then reservations. What is
  // registered after Freeze would be missing from the frozen value, and barriers, counters and
  // chakras are handled after it.
  void Exec(const Walk& walk) const override {
    ModelVisitor& mVisitor = walk.mVisitor;
    InvokeByType(walk);
    mVisitor.ConversionRegistry.RegisterConvertToDamage(mVisitor);
    mVisitor.RegisterDamageByReservation(DmgType::SKILL_DMG);

    // One key serves all the calls that follow, so they settle the same damage.
    const DamageElement damage = KeyInWalk(walk, DmgType::SKILL_DMG);
    RenewVanishing(walk, damage);
    Freeze(walk, {damage});
    EndBarrierWithBurst(walk, BurstType::SKILL_DMG);
    ConsumeBarrier(walk, walk.OtherSide(), WithProtection(damage));
    Counter(walk, damage);
    SettleChakra(walk, KeyInWalk(walk, DmgType::SKILLDMG_CHAKRA), AntiDamageInterest::Skill, walk.OtherSide());
  }

 private:
  // Skills of one type come together, where the first of them stands.
  void InvokeByType(const Walk& walk) const {
    // A working copy that shrinks, while the list of the step keeps the full sorted order. Sorted
    // as damage A, wave B, damage C, the skills are invoked as A, C, B.
    SkillList rest = walk.Invoked(step);
    walk.routing.SortAsInvokedOrder(rest);
    walk.Invoked(step) = rest;
    while (!rest.empty()) {
      // The type is copied, since the front skill leaves the list at the end of the round. Each
      // round removes at least that skill, so the loop ends.
      const SkillType type = rest.front()->Type();
      for (const SkillPtr& skill : rest) {
        if (skill->Type() != type) continue;
        walk.Invoke(skill);
        CountCumulativeDamage(walk, *skill);
      }
      std::erase_if(rest, [&](const SkillPtr& skill) { return skill->Type() == type; });
    }
  }
};

// The placed piece has no skill that started: the presentation makes a pause.
class TurnState_5G final : public WalkStep {
 public:
  using WalkStep::WalkStep;

 protected:
  // 4E asks for the opposite of the same S4C list: while that list is empty there is a pause and
  // no combo.
  bool HasToBeExec(const Walk& walk) const override {
    return !walk.mVisitor.IsPassTraverse() && walk.Invoked(Step::S4C).empty();
  }
};

using TurnState_7D = HolderStep;  // counters against skill damage
using TurnState_7K = HolderStep;  // against waves
using TurnState_7H = HolderStep;  // against thunderbolts

// Waves
class TurnState_7J final : public SkillStep {
 public:
  using SkillStep::SkillStep;

 protected:
  // Collect stands first, so the waves are gathered before the life of their owner is tested.
  bool HasToBeExec(const Walk& walk) const override {
    return Collect(walk) && IsOwnerAlive(walk, DamageCalculationContext::AFTER_SKILLDMG_CHAKRA);
  }
  // A keep wave fires in later walks without being invoked again. Another one needs the placement
  // to invoke it or the composite it belongs to.
  bool Fires(const Skill& skill, const Walk& walk) const override {
    return (skill.IsKeep() || walk.WasInvoked(skill) || walk.mVisitor.IsInvokedCompositeChild(skill)) &&
           walk.CanInvoke(skill);
  }
  void After(Skill& skill, const Walk& walk) const override { KillIfSpent(skill, walk); }
  // Unlike skill damage and thunderbolts, a wave ends no barrier with a burst and settles no
  // chakra here.
  void Exec(const Walk& walk) const override {
    Fire(walk);
    Freeze(walk, {DmgType::WAVE});
    ConsumeBarrier(walk, walk.OtherSide(), WithProtection(DmgType::WAVE));
    Counter(walk, DmgType::WAVE);
  }
};

// Thunderbolts of skills, and of the wedges on the board.
class TurnState_7F final : public SkillStep {
 public:
  using SkillStep::SkillStep;

 protected:
  bool HasToBeExec(const Walk& walk) const override {
    const ModelVisitor& mVisitor = walk.mVisitor;
    // Collect is the first operand, so it runs in either kind of walk. Without a thunderbolt skill
    // the step can still run for a wedge of the acting side, a conversion or soul damage. In a
    // clock bomb walk skills alone count.
    const bool any = Collect(walk) || (!mVisitor.IsClockBombTraverse &&
                                       (!mVisitor.Registries.WedgeRegistry.GetWedgeInfos(walk.Side()).empty() ||
                                        mVisitor.ConversionRegistry.IsConvertingTo(SkillType::CONVERT_THUNDERBOLT) ||
                                        mVisitor.HasSoulDamage(DmgType::THUNDERBOLT)));
    return any && IsOwnerAlive(walk, StageInWalk(walk, DamageCalculationContext::AFTER_SKILL_COUNTER));
  }
  // Asks WasNearlyInvoked, where waves ask WasInvoked or for a part of an invoked composite.
  bool Fires(const Skill& skill, const Walk& walk) const override {
    return (skill.IsKeep() || walk.WasNearlyInvoked(skill)) && walk.CanInvoke(skill);
  }
  void After(Skill& skill, const Walk& walk) const override { KillIfSpent(skill, walk); }

  void Exec(const Walk& walk) const override {
    ModelVisitor& mVisitor = walk.mVisitor;
    Fire(walk);
    // Wedges and conversions are left out for a clock bomb, in line with the check above. Reserved
    // damage is added in both kinds of walk.
    if (!mVisitor.IsClockBombTraverse) {
      mVisitor.RegisterThunderboltByWedge();
      mVisitor.ConversionRegistry.RegisterConvertToThunderbolt(mVisitor);
    }
    mVisitor.RegisterDamageByReservation(DmgType::THUNDERBOLT);

    const DamageElement damage = KeyInWalk(walk, DmgType::THUNDERBOLT);
    // From here on the total is settled, so every source of thunderbolt damage has to be
    // registered above.
    Freeze(walk, {damage});
    EndBarrierWithBurst(walk, BurstType::THUNDERBOLT);
    ConsumeBarrier(walk, walk.OtherSide(), WithProtection(damage));
    Counter(walk, damage);
    SettleChakra(walk, KeyInWalk(walk, DmgType::THUNDERBOLT_CHAKRA), AntiDamageInterest::Thunderbolt, walk.OtherSide());
  }
};

// Drains hurt the other side and heal the acting one.
class TurnState_7B final : public SortedSkillStep {
 public:
  using SortedSkillStep::SortedSkillStep;

 protected:
  // A conversion to drain is enough to run the step, even if Collect finds no drain skill.
  bool HasToBeExec(const Walk& walk) const override {
    return (Collect(walk) || walk.mVisitor.ConversionRegistry.IsConvertingTo(SkillType::CONVERT_DRAIN)) &&
           IsOwnerAlive(walk, DamageCalculationContext::AFTER_THUNDERBOLT_COUNTER);
  }
  // On a pass just keep skills and auras remain. An aura of either side may drain, while a keep
  // skill of the other side needs to have been invoked in this walk.
  bool Fires(const Skill& skill, const Walk& walk) const override {
    if (walk.mVisitor.IsPassTraverse() && !skill.IsKeep() && !skill.IsAura()) return false;
    return (skill.IsAura() || (skill.IsKeep() && walk.IsOwn(skill)) || walk.WasInvoked(skill) ||
            walk.mVisitor.IsInvokedCompositeChild(skill)) &&
           walk.CanInvoke(skill);
  }

  void Exec(const Walk& walk) const override {
    ModelVisitor& mVisitor = walk.mVisitor;
    Fire(walk);
    // Spent skills are killed after all drains have fired. Auras are spared, as 2A decides when
    // they are in force.
    for (const SkillPtr& skill : walk.Invoked(step)) {
      if (!skill->IsAura()) KillIfSpent(*skill, walk);
    }
    mVisitor.ConversionRegistry.RegisterConvertToDrain(mVisitor);

    RenewVanishing(walk, DmgType::DRAIN);
    RenewVanishingOfHeal(walk, DmgType::DRAINS_HEAL);
    // A drain has two values, the damage and the heal. Both are frozen together, and each is then
    // met by its own barrier: that of the other side against the damage, that of the acting side
    // against the heal.
    Freeze(walk, {DmgType::DRAIN_WITH_DRAGONSCALE, DmgType::DRAINS_HEAL_WITH_DRAGONSCALE});
    FreezeAntiHeal(walk, DmgType::DRAINS_HEAL);
    ConsumeBarrier(walk, walk.OtherSide(), DmgType::DRAIN_WITH_DRAGONSCALE);
    ConsumeBarrierAgainstHeal(walk, walk.Side(), DmgType::DRAINS_HEAL);
    CounterHeal(walk, DmgType::DRAINS_HEAL);
  }
};

// Counters against drains.
class TurnState_7I final : public WalkStep {
 public:
  using WalkStep::WalkStep;

 protected:
  bool HasToBeExec(const Walk& walk) const override {
    return walk.routing.PCHelper().RegisterInvokable(Counters(walk), walk.Waiting(step), walk.routing, walk.mVisitor);
  }
  void Exec(const Walk& walk) const override {
    // Both tests wait until Exec, so the counters have been registered even if none of them
    // strikes.
    if (!walk.IsAlive(SkillTarget::ENEMY, DamageCalculationContext::AFTER_DRAIN_COUNTER)) return;
    // Without drained HP there is nothing to counter: a value of 0 ends the step, a value of 1
    // lets the counters strike.
    if (walk.mVisitor.DmgRegistry.Value(DmgType::DRAIN_WITH_DRAGONSCALE) <= 0) return;
    walk.routing.PCHelper().Invoke(Counters(walk), walk.mVisitor, walk.machine);
    Freeze(walk, {DmgType::COUNTER_DRAIN});
  }

 private:
  static GuardFilter Counters(const Walk& walk) {
    return {walk.OtherSide(), AntiDamageInterest::Drain, AntiDamageTriggerType::Whole, AntiDamageType::COUNTER,
            SkillCategory::NORMAL};
  }
};

// The damage of the turn is complete but for poison and fire.
class TurnState_7E final : public WalkStep {
 public:
  using WalkStep::WalkStep;

 protected:
  // What is listed for killing here dies without exception, unlike in 4G, where started or frozen
  // keep skills may stay. A pass leaves the list alone.
  void Exec(const Walk& walk) const override {
    if (walk.mVisitor.IsPassTraverse()) return;
    for (const SkillPtr& skill : walk.machine.Killing(step)) walk.mVisitor.Kill(*skill);
    // A copy, so that appending the counters of 7H does not change what waits at 7D.
    SkillList counters = walk.Waiting(Step::S7D);
    Append(counters, walk.Waiting(Step::S7H));
    walk.routing.PCHelper().RegisterFailedPieceTrap(walk.OtherSide(), counters, walk.routing, walk.mVisitor);
  }
};

}  // namespace

// S7D, S7H and S7K need an entry although they are plain holders: 7E reads the counters that wait
// at the first two.
void AddDamageSteps(StepTable& steps) {
  steps.Add<TurnState_5D>(Step::S5D);
  steps.Add<TurnState_5F>(Step::S5F);
  steps.Add<TurnState_5G>(Step::S5G);
  steps.Add<TurnState_5M>(Step::S5M);
  steps.Add<TurnState_5P>(Step::S5P);
  steps.Add<TurnState_7B>(Step::S7B);
  steps.Add<TurnState_7D>(Step::S7D);
  steps.Add<TurnState_7E>(Step::S7E);
  steps.Add<TurnState_7F>(Step::S7F);
  steps.Add<TurnState_7H>(Step::S7H);
  steps.Add<TurnState_7I>(Step::S7I);
  steps.Add<TurnState_7J>(Step::S7J);
  steps.Add<TurnState_7K>(Step::S7K);
}

}  // namespace game

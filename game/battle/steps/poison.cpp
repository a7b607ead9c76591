// Poison of the acting side: registered by skills and auras, dealt when both are known.
#include "game/battle/damage/conversion_registry.h"
#include "game/battle/setup/registry_facade.h"
#include "game/battle/skills/skill_type_extention.h"
#include "game/battle/states/barrier_service.h"
#include "game/battle/steps/settling.h"
#include "game/battle/steps/walk.h"

namespace game {
namespace {

// Poison that grows gains a level in each turn of the other side: 9C looks after it.
void LetGrow(Skill& poison, const Walk& walk) {
  // Nothing is planted during clock bombs, since the walk's machine is thrown away after them.
  if (!walk.mVisitor.IsClockBombTraverse && SkillUtils::IsCumulativeDamage(poison)) {
    // A poison that fires in several turns is still listed once at 9C, where a second entry would
    // give it two levels in one turn.
    AddNew(walk.Waiting(Step::S9C), poison.shared_from_this());
  }
}

// Poison can arise with no poison skill firing, from conversion or from souls. 9A and 9O both ask
// this, so that such poison is still registered and dealt.
bool HasOtherPoison(const ModelVisitor& mVisitor) {
  return mVisitor.ConversionRegistry.IsConvertingTo(SkillType::CONVERT_POISON) ||
         mVisitor.HasSoulDamage(DmgType::POISON);
}

// Skills
class TurnState_9A final : public SkillStep {
 public:
  using SkillStep::SkillStep;

 protected:
  bool HasToBeExec(const Walk& walk) const override {
    // Collect stands first because it also fills the list that Fire and 9O read. Were the other
    // test first, poison from souls would skip it and the waiting skills would not be collected.
    return (Collect(walk) || HasOtherPoison(walk.mVisitor)) &&
           walk.IsAlive(SkillTarget::SELF, StageInWalk(walk, DamageCalculationContext::AFTER_HEAL));
  }
  bool Fires(const Skill& skill, const Walk& walk) const override {
    return skill.Type() == SkillType::POISON && !skill.IsAura() && walk.IsOwn(skill) &&
           (skill.IsPrimary() || walk.WasNearlyInvoked(skill)) && walk.CanInvoke(skill);
  }
  void After(Skill& skill, const Walk& walk) const override { LetGrow(skill, walk); }

  // Conversion and reservation follow the firing, so that they come after what the skills have
  // done. In a normal walk the amount stays open here and is frozen by 9O, after the auras; clock
  // bomb poison is settled here at once.
  void Exec(const Walk& walk) const override {
    Fire(walk);
    walk.mVisitor.ConversionRegistry.RegisterConvertToPoison(walk.mVisitor);
    walk.mVisitor.RegisterDamageByReservation(DmgType::POISON);
    RenewVanishing(walk, DmgType::CLOCKBOMB_POISON);
    RenewVanishing(walk, DmgType::POISON);
    if (!walk.mVisitor.IsClockBombTraverse) return;

    Freeze(walk, {DmgType::CLOCKBOMB_POISON, DmgType::HEAL_BY_UNDEAD_CLOCKBOMB_POISON});
    EndBarrierWithBurst(walk, BurstType::POISON);
    ConsumeBarrier(walk, walk.OtherSide(), WithProtection(DmgType::CLOCKBOMB_POISON));
    Counter(walk, DmgType::CLOCKBOMB_POISON);
  }
};

// Auras. That of the placed card itself no longer counts, though the step runs for it.
class TurnState_9B final : public SkillStep {
 public:
  using SkillStep::SkillStep;

 protected:
  // Collect only fills the list here. Whether the step runs depends on the waiting skills without
  // regard to Fires: if the placed card's aura is the only one and can be invoked, the step runs
  // with an empty list and just renews what vanishes.
  bool HasToBeExec(const Walk& walk) const override {
    Collect(walk);
    return WalkStep::HasToBeExec(walk) && walk.IsAlive(SkillTarget::SELF, DamageCalculationContext::AFTER_HEAL);
  }
  bool Fires(const Skill& skill, const Walk& walk) const override {
    const SkillPtr& placed = walk.mVisitor.PlacedSkill;
    return (!placed || placed->UqId() != skill.UqId()) && walk.CanInvoke(skill);
  }
  void After(Skill& skill, const Walk& walk) const override { LetGrow(skill, walk); }
  void Exec(const Walk& walk) const override {
    Fire(walk);
    RenewVanishing(walk, DmgType::POISON);
  }
};

// The poison is dealt.
class TurnState_9O final : public WalkStep {
 public:
  using WalkStep::WalkStep;

 protected:
  bool HasToBeExec(const Walk& walk) const override {
    // Reads the lists that 9A and 9B collected, so both must have been asked earlier in the same
    // walk.
    return (!walk.Invoked(Step::S9A).empty() || !walk.Invoked(Step::S9B).empty() || HasOtherPoison(walk.mVisitor)) &&
           walk.IsAlive(SkillTarget::SELF, DamageCalculationContext::AFTER_HEAL);
  }
  void Exec(const Walk& walk) const override {
    Freeze(walk, {DmgType::POISON, DmgType::HEAL_BY_UNDEAD_POISON});
    ConsumeBarrier(walk, walk.OtherSide(), WithProtection(DmgType::POISON));
    Counter(walk, DmgType::POISON);
  }
};

// Growing poisons of the other side gain a level.
class TurnState_9C final : public SkillStep {
 public:
  using SkillStep::SkillStep;

 protected:
  bool HasToBeExec(const Walk& walk) const override {
    return Collect(walk) && walk.IsAlive(SkillTarget::ENEMY, DamageCalculationContext::CALUCULATE_ALL);
  }
  // The owner of a growing poison is the other side only in the turn after its own: what side A
  // plants in its turn passes here while side B acts, and not while A does.
  bool Fires(const Skill& skill, const Walk& walk) const override {
    return skill.Region() == walk.OtherSide() && walk.mVisitor.IsStarted(skill);
  }
  void Exec(const Walk& walk) const override {
    for (const SkillPtr& skill : walk.Invoked(step)) {
      walk.mVisitor.Registries.CumulativeDamageRegistory.AppendCumulativeDamage(skill->UqId());
    }
  }
};

}  // namespace

void AddPoisonSteps(StepTable& steps) {
  steps.Add<TurnState_9A>(Step::S9A);
  steps.Add<TurnState_9B>(Step::S9B);
  steps.Add<TurnState_9C>(Step::S9C);
  steps.Add<TurnState_9O>(Step::S9O);
}

}  // namespace game

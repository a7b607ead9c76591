// The skill of the placed piece starts. Most effects fire later, at the steps of their kind.
#include "game/battle/effects/skill_effect.h"
#include "game/battle/setup/registry_facade.h"
#include "game/battle/skills/anti_damage_interest.h"
#include "game/battle/skills/skill_type_extention.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/skills/value_methods.h"
#include "game/battle/states/chakra_skill_registry.h"
#include "game/battle/steps/walk.h"

namespace game {
namespace {

using TurnState_4A = ShownStep;
using TurnState_4B = ShownStep;

// Runs also where a placement is only tried out: its place in the path tells that the skill would start.
class TurnState_4C final : public WalkStep {
 public:
  using WalkStep::WalkStep;

 protected:
  // A skill given by the cell at 3H is reason enough, whatever state the placed skill is in.
  // Otherwise PlacedSkill is dereferenced without a test, so 3D must have set it.
  bool HasToBeExec(const Walk& walk) const override {
    if (!walk.mVisitor.IsSimulation() && !walk.Invoked(Step::S3H).empty()) return true;  // the cell has given a skill
    const Skill& skill = *walk.mVisitor.PlacedSkill;
    return !skill.IsAura() && !walk.mVisitor.IsDead(skill) && walk.CanStart(skill);
  }

  void Exec(const Walk& walk) const override {
    ModelVisitor& mVisitor = walk.mVisitor;
    TurnStateMachine& machine = walk.machine;
    const SkillPtr skill = mVisitor.PlacedSkill;
    // HasToBeExec may have said yes only because of the cell's skill, so the placed one is asked
    // again. If it cannot start, nothing is entered for this step.
    if (!walk.CanStart(*skill)) return;

    mVisitor.ForceResetActivity(*skill);
    machine.CreateLifeTimeWatcherIfNeed(*skill, mVisitor, walk.Side());
    machine.CreateClockBombWatcherIfNeed(*skill, mVisitor);
    machine.CreateWedgeConsumerIfNeed(*skill, mVisitor, walk.routing);
    // Assigned, not appended: the list then holds just the placed skill, also where 3D has
    // exchanged it for a twin or alterna child. TurnState_4H takes place only if this list is not
    // empty.
    walk.Invoked(step) = {skill};
    walk.routing.CanInvokePlacedSkill = walk.CanInvoke(*skill);
    walk.routing.Invoked_AllSkills.push_back(skill);
    // A tried-out placement needs only the entries made so far. Effects, registrations and the
    // count of invocations are for real ones.
    if (mVisitor.IsSimulation()) return;

    if (SkillUtils::IsCompositeSkill(*skill)) {
      walk.Invoke(skill);  // brings its parts into play
    } else if (!IsMultipleAntiDamageInterest(*skill)) {
      // A skill without an effect is no guard. The dynamic_cast gives null for another kind of
      // method and for a missing one, so neither needs a test of its own.
      const bool isGuard = skill->Effect() && skill->Effect()->AntiDamageInterest();
      if (isGuard || dynamic_cast<const ByEffect*>(skill->Method().get())) {
        mVisitor.AntiDamageSkillRegistry.Register(skill);
      }
    } else if (!SkillUtils::IsClockBombSkill(*skill)) {
      machine.RegisterMultipleInterest(skill, mVisitor);
    }
    // Reached from every branch above, so a clock bomb with multiple interests is counted although
    // nothing was registered for it.
    mVisitor.AddSkillInvokeTimes(*skill);
  }
};

// What it does for the placement itself: buffs, more HP, penetration. Lasting ones are granted once.
class TurnState_4D final : public SkillStep {
 public:
  using SkillStep::SkillStep;

 protected:
  // Without a placed skill isOfPlaced is false, and only children of an invoked composite can
  // pass. The comparison goes by id, so another object with the same id counts as the placed
  // skill.
  bool Fires(const Skill& skill, const Walk& walk) const override {
    const SkillPtr& placed = walk.mVisitor.PlacedSkill;  // null among clock bombs
    const bool isOfPlaced = placed && skill.UqId() == placed->UqId();
    return IsGranting(skill.Type()) && !skill.IsAura() && walk.mVisitor.IsStarted(skill) &&
           (isOfPlaced || walk.mVisitor.IsInvokedCompositeChild(skill)) && walk.CanInvoke(skill);
  }
  void After(Skill& skill, const Walk& walk) const override {
    // Taking a kept skill off the waiting list is what makes it grant only once; EXPAND_HP stays
    // on the list. A charge skill that is not kept gives up its charged value once it has fired.
    if (skill.IsKeep() && skill.Type() != SkillType::EXPAND_HP) Remove(walk.Waiting(step), skill);
    if (!skill.IsKeep() && SkillUtils::IsChargeType(skill)) {
      walk.mVisitor.Registries.ChargedValueRegistry.RemoveChargeSkill(skill.UqId());
    }
  }

 private:
  static bool IsGranting(SkillType type) {
    return type == SkillType::BUFF || type == SkillType::EXPAND_HP || type == SkillType::PENETRATE;
  }
};

// Only the presentation needs it.
class TurnState_4H final : public WalkStep {
 public:
  using WalkStep::WalkStep;

 protected:
  // Depends on the list that TurnState_4C fills. If that step ended early because the skill could
  // not start, there is nothing to show.
  bool HasToBeExec(const Walk& walk) const override { return !walk.Invoked(Step::S4C).empty(); }
};

// Disarms traps.
class TurnState_4J final : public DisarmingStep {
 public:
  using DisarmingStep::DisarmingStep;

 protected:
  // The pass is tested first, so the base class is not even asked there.
  bool HasToBeExec(const Walk& walk) const override {
    return !walk.mVisitor.IsPassTraverse() && DisarmingStep::HasToBeExec(walk);
  }
};

// Leaves ice for the coming draws.
class TurnState_4K final : public SortedSkillStep {
 public:
  using SortedSkillStep::SortedSkillStep;

 protected:
  // Ownership is required in every case. A summoned skill may pass through CanStart just as a
  // primary one does, without having been invoked.
  bool Fires(const Skill& skill, const Walk& walk) const override {
    return walk.IsOwn(skill) &&
           (walk.WasInvoked(skill) || ((skill.IsPrimary() || skill.IsSummonedSkill) && walk.CanStart(skill)));
  }
  // Does not go through Fire but handles the list itself. What is registered for S2J is a clone
  // with its activity reset, so the original can be killed here as spent while the clone goes on
  // to the later step. A kept original is started before KillIfSpent looks at it.
  void Exec(const Walk& walk) const override {
    Sort(walk.Invoked(step), walk);
    for (const SkillPtr& skill : walk.Invoked(step)) {
      const SkillPtr ice = skill->Clone();
      walk.mVisitor.ForceResetActivity(*ice);
      walk.machine.RegisterInvokingSkill(Step::S2J, ice);
      if (skill->IsKeep()) StartByDefault(*skill);
      KillIfSpent(*skill, walk, step);
    }
  }
};

// Skills that add a blow to the attack. Reached only after the flips.
class TurnState_4L final : public SkillStep {
 public:
  using SkillStep::SkillStep;

 protected:
  // Wider than InvokedSkillStep by the children of an invoked composite.
  bool Fires(const Skill& skill, const Walk& walk) const override {
    return (skill.IsKeep() || walk.WasInvoked(skill) || walk.mVisitor.IsInvokedCompositeChild(skill)) &&
           walk.CanInvoke(skill);
  }
  void After(Skill& skill, const Walk& walk) const override { KillIfSpent(skill, walk, step); }
};

// Consumes mana.
class TurnState_4M final : public SkillStep {
 public:
  using SkillStep::SkillStep;

 protected:
  // Having been invoked is not asked for: whatever waits here, is no aura and can be invoked will
  // fire. Skills that are not kept are then killed.
  bool Fires(const Skill& skill, const Walk& walk) const override { return !skill.IsAura() && walk.CanInvoke(skill); }
  void After(Skill& skill, const Walk& walk) const override { KillUnlessKept(skill, walk); }
};

}  // namespace

// Each step must be entered under the id by which others look it up: TurnState_4H reads the list
// of S4C, and placement reads the skills of S4C as well.
void AddPlacedSkillSteps(StepTable& steps) {
  steps.Add<TurnState_4A>(Step::S4A);
  steps.Add<TurnState_4B>(Step::S4B);
  steps.Add<TurnState_4C>(Step::S4C);
  steps.Add<TurnState_4D>(Step::S4D);
  steps.Add<TurnState_4H>(Step::S4H);
  steps.Add<TurnState_4J>(Step::S4J);
  steps.Add<TurnState_4K>(Step::S4K);
  steps.Add<TurnState_4L>(Step::S4L);
  steps.Add<TurnState_4M>(Step::S4M);
}

}  // namespace game

// The attack is known. Skills that change how the rest of the action is settled; several of them act again in the
// coming draws, and are planted at steps there.
#include "game/battle/setup/registry_facade.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/states/anti_damage_skill_service.h"
#include "game/battle/states/enhanced_skill_registry.h"
#include "game/battle/steps/settling.h"
#include "game/battle/steps/walk.h"

namespace game {
namespace {

// Makes skills of the other side void.
class TurnState_6J final : public DisarmingStep {
 public:
  using DisarmingStep::DisarmingStep;

 protected:
  // The base has by then fired the skills and killed separated counters, so the update comes after
  // both.
  void Exec(const Walk& walk) const override {
    DisarmingStep::Exec(walk);
    walk.mVisitor.AntiDamageSkillService.UpdateProtectionCounterValue();
  }
};

// Undead. Each action begins without it.
class TurnState_6A final : public SkillStep {
 public:
  using SkillStep::SkillStep;

 protected:
  bool HasToBeExec(const Walk& walk) const override {
    // Done when the step is asked, not when it runs, so that old undead status goes even if no
    // skill is collected.
    walk.mVisitor.AntiDamageSkillService.UndeadService.ResetUndeadStatus();
    return Collect(walk);
  }
  void Sort(SkillList& skills, const Walk& walk) const override { walk.routing.SortAsInvokedOrder_6A(skills); }
  void After(Skill& skill, const Walk& walk) const override {
    // END takes the skill out of both lists again once it is dead.
    for (Step planted : {Step::S3F, Step::S1A}) AddNew(walk.Waiting(planted), skill.shared_from_this());
  }
};

// Scales
class TurnState_6B final : public SkillStep {
 public:
  using SkillStep::SkillStep;

 protected:
  bool Fires(const Skill& skill, const Walk& walk) const override {
    return !walk.mVisitor.IsPrevented(skill) && walk.CanInvoke(skill);
  }
  void After(Skill& skill, const Walk& walk) const override {
    // Only whether the skill has a method of this name matters; it is not called here. During
    // clock bombs nothing is planted, since that machine does not last.
    const bool growsWithCurses = SkillUtils::GetMethod(skill, "RangeValueByCursedPieces");
    if (growsWithCurses && !walk.mVisitor.IsClockBombTraverse) {
      AddNew(walk.Waiting(Step::S2S), skill.shared_from_this());
    }
  }
};

// Resists
class TurnState_6F final : public SkillStep {
 public:
  using SkillStep::SkillStep;

 protected:
  void After(Skill& skill, const Walk& walk) const override {
    // A resist that fires in several actions is still listed once.
    AddNew(walk.Waiting(Step::S1B), skill.shared_from_this());
  }
};

// Enhancements, each once in a turn.
class TurnState_5E final : public SkillStep {
 public:
  using SkillStep::SkillStep;

 protected:
  bool HasToBeExec(const Walk& walk) const override {
    return Collect(walk) && walk.IsAlive(SkillTarget::SELF, DamageCalculationContext::AFTER_PREDATOR);
  }
  // Outside clock bombs, an enhancement already recorded in the draw or among clock bombs is
  // turned away. Clock bombs go by the second test alone: a primary skill must be invocable now,
  // while another must have been invoked in this walk.
  bool Fires(const Skill& skill, const Walk& walk) const override {
    const EnhancedSkillRegistry& registry = walk.mVisitor.EnhancedSkillRegistry;
    if (!walk.mVisitor.IsClockBombTraverse && (HasSkill(registry.InvokedEnhanceInDrawTraverse, skill) ||
                                               HasSkill(registry.InvokedEnhanceInClockBombTraverse, skill))) {
      return false;
    }
    return skill.IsPrimary() ? walk.CanInvoke(skill) : walk.WasInvoked(skill);
  }
  void After(Skill& skill, const Walk& walk) const override {
    if (walk.mVisitor.IsClockBombTraverse || skill.IsAura()) return;
    AddNew(walk.Waiting(Step::S2Q), skill.shared_from_this());
  }
  void Exec(const Walk& walk) const override {
    if (walk.mVisitor.IsClockBombTraverse) {
      // Recorded for the walk that comes after, whose Fires reads it. The list is replaced and not
      // added to, so it holds the latest clock bomb walk alone.
      walk.mVisitor.EnhancedSkillRegistry.InvokedEnhanceInClockBombTraverse = walk.Invoked(step);
    }
    Fire(walk);
  }
};

// Souls
class TurnState_6N final : public SkillStep {
 public:
  using SkillStep::SkillStep;

 protected:
  bool HasToBeExec(const Walk& walk) const override { return !walk.mVisitor.IsPassTraverse() && Collect(walk); }
  bool Fires(const Skill& skill, const Walk& walk) const override {
    return (skill.IsKeep() || walk.WasNearlyInvoked(skill)) && walk.CanInvoke(skill);
  }
  void Exec(const Walk& walk) const override {
    Fire(walk);
    // Comes after the firing, and only if a skill was collected, since the step does not run
    // otherwise.
    walk.mVisitor.Registries.SpiritualPower.ClearDamageInfoIfNotLiberated(walk.Side());
  }
};

// The heal of predators.
class TurnState_5J final : public SkillStep {
 public:
  using SkillStep::SkillStep;

 protected:
  bool HasToBeExec(const Walk& walk) const override { return !walk.mVisitor.IsPassTraverse() && Collect(walk); }
  void After(Skill& skill, const Walk& walk) const override {
    // Taking the aura out of the waiting list does not disturb the loop in Fire, which goes over a
    // copy of the invoked ones.
    if (skill.IsAura()) KillIfSpent(skill, walk, step);
  }
  // The healed side is the acting one, so its own barrier is drawn on: a heal turned into poison
  // hurts the side that was to be healed. Vanishing is renewed before freezing, since a frozen key
  // keeps its amount until it is unfrozen.
  void Exec(const Walk& walk) const override {
    Fire(walk);
    RenewVanishingOfHeal(walk, DmgType::HEAL_BY_PREDATOR);
    FreezeHeal(walk, DmgType::HEAL_BY_PREDATOR);
    ConsumeBarrierAgainstHeal(walk, walk.Side(), DmgType::HEAL_BY_PREDATOR);
    CounterHeal(walk, DmgType::HEAL_BY_PREDATOR);
  }
};

}  // namespace

void AddReactionSteps(StepTable& steps) {
  steps.Add<TurnState_5E>(Step::S5E);
  steps.Add<TurnState_5J>(Step::S5J);
  steps.Add<TurnState_6A>(Step::S6A);
  steps.Add<TurnState_6B>(Step::S6B);
  steps.Add<TurnState_6F>(Step::S6F);
  steps.Add<TurnState_6J>(Step::S6J);
  steps.Add<TurnState_6N>(Step::S6N);
}

}  // namespace game

// Before the acting side places: what strengthens, weakens and binds its hand.
#include "game/battle/setup/registry_facade.h"
#include "game/battle/skills/skill_condition.h"
#include "game/battle/skills/skill_type_extention.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/states/anti_damage_skill_service.h"
#include "game/battle/states/enhanced_skill_registry.h"
#include "game/battle/steps/walk.h"

namespace game {
namespace {

// Does nothing in a pass: no card of the hand will be placed.
class HandStep : public SkillStep {
 public:
  using SkillStep::SkillStep;

 protected:
  // The pass test comes first, so Collect is not run in a pass. Otherwise the step runs when
  // Collect reports at least one skill that passes Fires.
  bool HasToBeExec(const Walk& walk) const override { return !walk.mVisitor.IsPassTraverse() && Collect(walk); }
};

// Buffs and debuffs
class BuffStep : public HandStep {
 public:
  using HandStep::HandStep;

 protected:
  void Exec(const Walk& walk) const override {
    // Firing comes first because the info shown for the hand has to be rebuilt from the buffs that
    // are in force afterwards.
    Fire(walk);
    walk.mVisitor.UpdateBackStageBuffInfo();
  }
};

using TurnState_2C = BuffStep;  // auras

// Lasting and timed buffs and penetrations. Those of clock bombs become skills for one turn.
class TurnState_2D final : public BuffStep {
 public:
  using BuffStep::BuffStep;

 protected:
  bool HasToBeExec(const Walk& walk) const override {
    // A clock bomb traverse counts even when it is also a pass, which HandStep would turn away. An
    // ordinary pass still stops here, before Collect.
    return (walk.mVisitor.IsClockBombTraverse || !walk.mVisitor.IsPassTraverse()) && Collect(walk);
  }
  bool Fires(const Skill& skill, const Walk& walk) const override {
    return !walk.mVisitor.IsDead(skill) && walk.CanInvoke(skill);
  }
  void Exec(const Walk& walk) const override {
    // Outside a clock bomb traverse, penetrations are fired like the other skills, and nothing is
    // converted.
    if (!walk.mVisitor.IsClockBombTraverse) return BuffStep::Exec(walk);

    SkillList penetrations;
    // The loop runs over a copy, so a skill that changes the step's list while it is invoked
    // cannot disturb the iteration.
    for (const SkillPtr& skill : SkillList(walk.Invoked(step))) {
      if (skill->Type() == SkillType::PENETRATE) {
        // Penetrations are only set aside here, not invoked. With penetration P1, buff B and
        // penetration P2 in the list, B is invoked now, and P1 and P2 go to the conversion below
        // in that order.
        penetrations.push_back(skill);
      } else {
        walk.Invoke(skill);
      }
    }
    walk.mVisitor.UpdateBackStageBuffInfo();
    SkillUtils::ConvertClockbombToLifetime(penetrations, *walk.routing.StateMachine_Parent, walk.mVisitor, true);
  }
};

// Debuffs that the other side's auras lay on the hand.
class TurnState_2E final : public BuffStep {
 public:
  using BuffStep::BuffStep;

 protected:
  bool Fires(const Skill& skill, const Walk& walk) const override {
    // CanInvoke is asked last, so only for aura debuffs of the other side. Debuffs that are not
    // auras are left to 2F.
    return skill.Type() == SkillType::DEBUFF && skill.IsAura() && skill.Region() == walk.OtherSide() &&
           walk.CanInvoke(skill);
  }
};

// These two run as soon as any skill could fire, and fire those of the other side.
class OtherSideStep : public HandStep {
 public:
  using HandStep::HandStep;

 protected:
  bool HasToBeExec(const Walk& walk) const override {
    // Calls the test of WalkStep and so bypasses the one in HandStep, which would already collect.
    // Collecting waits until Exec, and the step can therefore run and find nothing to fire.
    return !walk.mVisitor.IsPassTraverse() && WalkStep::HasToBeExec(walk);
  }
  void Exec(const Walk& walk) const override {
    // The result of Collect is ignored on purpose of the flow: it has to fill the list before Fire
    // works through it, and an empty list just fires nothing. Which skills get in is decided by
    // Fires in the derived class.
    Collect(walk);
    Fire(walk);
  }
};

// Debuffs by other skills
class TurnState_2F final : public OtherSideStep {
 public:
  using OtherSideStep::OtherSideStep;

 protected:
  bool Fires(const Skill& skill, const Walk& walk) const override {
    // The counterpart of 2E. A debuff aura of the other side belongs there, a kept debuff that is
    // no aura belongs here, and one that is neither aura nor kept passes in neither step.
    return skill.Type() == SkillType::DEBUFF && !skill.IsAura() && skill.IsKeep() &&
           skill.Region() == walk.OtherSide() && walk.CanInvoke(skill);
  }
  void Exec(const Walk& walk) const override {
    OtherSideStep::Exec(walk);
    // Runs after every execution, even if no debuff fired, so the hand's info also reflects that
    // case.
    walk.mVisitor.UpdateBackStageBuffInfo();
  }
};

// Coercion
class TurnState_2T final : public OtherSideStep {
 public:
  using OtherSideStep::OtherSideStep;

 protected:
  bool Fires(const Skill& skill, const Walk& walk) const override {
    // Unlike 2F this does not look at the type, at auras or at Keep. The side and CanInvoke alone
    // decide.
    return skill.Region() == walk.OtherSide() && walk.CanInvoke(skill);
  }
  void Exec(const Walk& walk) const override {
    OtherSideStep::Exec(walk);
    // Coercion has its own info for the hand, so this step refreshes that one and leaves the buff
    // info alone.
    walk.mVisitor.UpdateBackStageCoercionInfo();
  }
};

// Locks hand cards, once.
class TurnState_2G final : public HandStep {
 public:
  using HandStep::HandStep;

 protected:
  bool Fires(const Skill& skill, const Walk& walk) const override {
    // The skill must have started already; being invokable is not enough.
    return walk.mVisitor.IsStarted(skill) && walk.CanInvoke(skill);
  }
  // Killing the skill right after it has fired is what limits the lock to a single use.
  void After(Skill& skill, const Walk& walk) const override { walk.mVisitor.Kill(skill); }
};

// Confusion
class TurnState_2H final : public HandStep {
 public:
  using HandStep::HandStep;

 protected:
  bool Fires(const Skill& skill, const Walk& walk) const override {
    // The same test as in 2G, but without an After that kills the skill, so confusion is not
    // limited to one use here.
    return walk.mVisitor.IsStarted(skill) && walk.CanInvoke(skill);
  }
};

// Ice: what the freeze step of an earlier placement has left here strikes once, in the turn at which it aims.
class TurnState_2J final : public SkillStep {
 public:
  using SkillStep::SkillStep;

 protected:
  bool Fires(const Skill& skill, const Walk& walk) const override {
    // Derives from SkillStep directly, so the pass test of HandStep does not apply. A skill aimed
    // at another turn is not fired and stays in the waiting list.
    return IsAimedAtTurnOf(skill, walk.Side()) && walk.CanInvoke(skill);
  }
  void After(Skill& skill, const Walk& walk) const override {
    // Both are needed to let it strike once: Kill ends the skill, and Remove takes it out of this
    // step's waiting list, so later draws do not come across it again.
    walk.mVisitor.Kill(skill);
    Remove(walk.Waiting(step), skill);
  }
  void Exec(const Walk& walk) const override {
    Fire(walk);
    // The total is taken after firing, so that it includes what the ice has just changed.
    walk.mVisitor.AntiDamageSkillService.UpdateTotalDragonScaleValue();
  }
};

// Dragon scales of auras, and those that curses feed.
class DragonScaleStep final : public SkillStep {
 public:
  using SkillStep::SkillStep;

 protected:
  void Exec(const Walk& walk) const override {
    // 2O and 2S share this code and differ only in the step they are built for, which decides
    // whose skills are fired. The total must follow Fire, or it would lack the scales just added.
    Fire(walk);
    walk.mVisitor.AntiDamageSkillService.UpdateTotalDragonScaleValue();
  }
};
using TurnState_2O = DragonScaleStep;
using TurnState_2S = DragonScaleStep;

// Enhancements. The hand shows the acting side's auras even when they do not fire.
class TurnState_2Q final : public WalkStep {
 public:
  using WalkStep::WalkStep;

 protected:
  // Fills two lists with different rules. Invoked(step) takes the acting side's enhancing auras
  // whether or not they can fire; the registry's list takes those of either side that can. If own
  // aura A cannot fire and the other side's aura B can, Invoked holds A, the registry holds B, and
  // the step runs.
  bool HasToBeExec(const Walk& walk) const override {
    const SkillList& auras = walk.mVisitor.EntriedAura;
    walk.Invoked(step) =
        Select(auras, [&](const Skill& skill) { return skill.Type() == SkillType::PARAM_CHANGE && walk.IsOwn(skill); });

    const auto fires = [&](const Skill& skill) {
      return skill.Type() == SkillType::PARAM_CHANGE && walk.CanInvoke(skill);
    };
    SkillList& firing = walk.mVisitor.EnhancedSkillRegistry.InvokedEnhanceInDrawTraverse;
    // The assignment drops what an earlier draw has left in the registry. Auras come first, and
    // the waiting skills are appended behind them.
    firing = Select(auras, fires);
    Append(firing, Select(walk.Waiting(step), fires));
    // One filled list is enough. With only Invoked filled the step still runs, though Exec then
    // has nothing to invoke.
    return !walk.Invoked(step).empty() || !firing.empty();
  }
  void Exec(const Walk& walk) const override {
    // Takes the registry's list, not Invoked(step), which may hold auras that cannot fire.
    walk.InvokeAll(walk.mVisitor.EnhancedSkillRegistry.InvokedEnhanceInDrawTraverse);
  }
};

// --- auras that act through an ordinary skill of their own in the placement

SkillPtr CopyForOneAction(const Skill& aura) {
  // Keep is cleared on a clone. Changing the aura's own definition would stop the aura itself from
  // being a kept skill.
  const std::shared_ptr<ISkillDef> definition = aura.SkillDef()->Clone();
  definition->Keep = false;
  auto copy = std::make_shared<Skill>(
      definition, SkillElements{aura.Condition_Start(), aura.Condition(), aura.Effect(), aura.Method()});
  // The constructor gets only the definition and the elements, so this flag has to be carried over
  // by hand.
  copy->IsRecorded = aura.IsRecorded;
  return copy;
}

// Heals
class TurnState_2I final : public SortedSkillStep {
 public:
  using SortedSkillStep::SortedSkillStep;

 protected:
  // Does not call Fire. The auras are not invoked here; a copy of each own aura is registered for
  // a later step and acts there.
  void Exec(const Walk& walk) const override {
    // Sorted first, because the copies are registered in the order of this loop.
    Sort(walk.Invoked(step), walk);
    for (const SkillPtr& aura : walk.Invoked(step)) {
      if (!walk.IsOwn(*aura)) continue;
      // The kind of heal picks the step. For an own predator heal, a heal of the other side and
      // another own heal, the first copy goes to S5J, the second aura is skipped, and the third
      // copy goes to S8F.
      walk.machine.RegisterInvokingSkill(SkillUtils::IsPredatorHealSkill(*aura) ? Step::S5J : Step::S8F,
                                         CopyForOneAction(*aura));
    }
  }
};

// Wedges
class TurnState_2X final : public WalkStep {
 public:
  using WalkStep::WalkStep;

 protected:
  bool HasToBeExec(const Walk& walk) const override {
    // Looks at the auras that have entered, not at the waiting list, and does not ask CanInvoke:
    // type and side are enough.
    walk.Invoked(step) = Select(walk.mVisitor.EntriedAura, [&](const Skill& aura) {
      return aura.Type() == SkillType::WEDGE_GENERATOR && walk.IsOwn(aura);
    });
    return !walk.Invoked(step).empty();
  }
  void Exec(const Walk& walk) const override {
    walk.routing.SortAsInvokedOrder(walk.Invoked(step));
    for (const SkillPtr& aura : walk.Invoked(step)) {
      // Each aura is started by hand, since this step never invokes it. Only its copy, registered
      // for S6K, acts in the placement.
      StartByDefault(*aura);
      walk.machine.RegisterInvokingSkill(Step::S6K, CopyForOneAction(*aura));
    }
  }
};

}  // namespace

// Binds each class to its step. S2C uses BuffStep as it stands, and S2O and S2S are two instances
// of the same class.
void AddDrawStatusSteps(StepTable& steps) {
  steps.Add<TurnState_2C>(Step::S2C);
  steps.Add<TurnState_2D>(Step::S2D);
  steps.Add<TurnState_2E>(Step::S2E);
  steps.Add<TurnState_2F>(Step::S2F);
  steps.Add<TurnState_2G>(Step::S2G);
  steps.Add<TurnState_2H>(Step::S2H);
  steps.Add<TurnState_2I>(Step::S2I);
  steps.Add<TurnState_2J>(Step::S2J);
  steps.Add<TurnState_2O>(Step::S2O);
  steps.Add<TurnState_2Q>(Step::S2Q);
  steps.Add<TurnState_2S>(Step::S2S);
  steps.Add<TurnState_2T>(Step::S2T);
  steps.Add<TurnState_2X>(Step::S2X);
}

}  // namespace game

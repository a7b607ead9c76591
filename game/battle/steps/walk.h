// A walk through the turn pipeline as its steps see it, and the steps that most others are made of. For the files that
// define steps.
#pragma once

#include <algorithm>
#include <array>
#include <memory>

#include "game/battle/board/model_visitor.h"
#include "game/battle/board/routing_visitor.h"
#include "game/battle/board/turn_state.h"
#include "game/battle/board/turn_state_machine.h"
#include "game/battle/damage/damage_calculation_context.h"
#include "game/battle/skills/skill.h"
#include "game/definitions/battles/sides.h"

namespace game {

struct Walk {
  Walk(RoutingVisitor& routing, ModelVisitor& mVisitor)
      : routing(routing),
        mVisitor(mVisitor),
        machine(routing.StateMachine),
        battle(routing.StateMachine_Parent ? *routing.StateMachine_Parent : machine) {}

  RoutingVisitor& routing;
  ModelVisitor& mVisitor;
  TurnStateMachine& machine;
  // The battle's own machine, which has all steps. While clock bombs go off, `machine` has few, and is then thrown
  // away.
  TurnStateMachine& battle;

  SkillList& Waiting(Step step) const { return machine.GetSkills(step); }  // to fire there
  SkillList& Invoked(Step step) const { return routing.Invoked(step); }    // those that fire in this walk

  Region Side() const { return mVisitor.TurnRegion; }  // the acting one
  Region OtherSide() const { return BattleUtils::Invert(mVisitor.TurnRegion); }
  bool IsOwn(const Skill& skill) const { return skill.Region() == Side(); }
  bool IsAlive(SkillTarget side, DamageCalculationContext stage) const {
    return mVisitor.CalculateHP(side, stage) >= 1;
  }
  bool AreBothAlive(DamageCalculationContext stage) const {
    return IsAlive(SkillTarget::SELF, stage) && IsAlive(SkillTarget::ENEMY, stage);
  }

  bool CanInvoke(const Skill& skill) const { return skill.CanInvoke(mVisitor, routing); }
  bool CanStart(const Skill& skill) const { return skill.CanStart(mVisitor, routing); }

  // The placed skill and its combos "were invoked" once they have started, long before their effects fire.
  bool WasInvoked(const Skill& skill) const;
  bool WasNearlyInvoked(const Skill& skill) const;  // or the composite skill that it is a part of

  void Invoke(const SkillPtr& skill) const { skill->Invoke(mVisitor, machine); }
  void InvokeAll(const SkillList& skills) const;

  // The acting side has beaten itself: the placement ends here, and its flips are undone.
  void StopIfDefeated(DamageCalculationContext stage) const;
};

// --- lists of skills

inline void AddNew(SkillList& skills, const SkillPtr& skill) {
  if (!HasSkill(skills, *skill)) skills.push_back(skill);
}
inline void Remove(SkillList& skills, const Skill& skill) {
  std::erase_if(skills, [&](const SkillPtr& other) { return *other == skill; });
}
inline void Append(SkillList& skills, const SkillList& more) {
  skills.insert(skills.end(), more.begin(), more.end());
}

// Those that pass, in their order.
template <class Test>
SkillList Select(const SkillList& skills, Test test) {
  SkillList result;
  for (const SkillPtr& skill : skills) {
    if (test(*skill)) result.push_back(skill);
  }
  return result;
}

// --- single skills
bool IsAimedAtTurnOf(const Skill& skill, Region side);  // it names the side in whose turn it strikes
void StartByDefault(Skill& skill);                      // from now on in each turn of its side

// --- skills that are used up
// A card's own skill that does not stay in effect.
inline bool IsSpentOnce(const Skill& skill) {
  return skill.IsPrimary() && !skill.IsKeep();
}
inline void KillIfSpent(const Skill& skill, const Walk& walk) {
  if (IsSpentOnce(skill)) walk.mVisitor.Kill(skill);
}
inline void KillIfSpent(const Skill& skill, const Walk& walk, Step removeFrom) {
  if (!IsSpentOnce(skill)) return;
  walk.mVisitor.Kill(skill);
  Remove(walk.Waiting(removeFrom), skill);
}
inline void KillUnlessKept(const Skill& skill, const Walk& walk) {
  if (!skill.IsKeep()) walk.mVisitor.Kill(skill);
}

// --- steps

class WalkStep : public TurnState {
 public:
  using TurnState::TurnState;

  bool HasToBeExec(RoutingVisitor& routing, ModelVisitor& mVisitor) const final {
    return HasToBeExec(Walk(routing, mVisitor));
  }
  void Exec(RoutingVisitor& routing, ModelVisitor& mVisitor) const final { Exec(Walk(routing, mVisitor)); }

 protected:
  virtual bool HasToBeExec(const Walk& walk) const { return TurnState::HasToBeExec(walk.routing, walk.mVisitor); }
  virtual void Exec(const Walk&) const {}
};

// Fires skills that wait at it: those that pass Fires when the walk asks, one after the other.
class SkillStep : public WalkStep {
 public:
  using WalkStep::WalkStep;

 protected:
  bool HasToBeExec(const Walk& walk) const override { return Collect(walk); }
  void Exec(const Walk& walk) const override { Fire(walk); }

  virtual bool Fires(const Skill& skill, const Walk& walk) const { return walk.CanInvoke(skill); }
  virtual void Sort(SkillList&, const Walk&) const {}
  virtual void After(Skill&, const Walk&) const {}  // each one

  bool Collect(const Walk& walk) const {
    SkillList& skills = walk.Invoked(step);
    skills = Select(walk.Waiting(step), [&](const Skill& skill) { return Fires(skill, walk); });
    return !skills.empty();
  }
  void Fire(const Walk& walk) const;

  // Whether the acting side has come this far. If not, none of its skills fires.
  bool IsOwnerAlive(const Walk& walk, DamageCalculationContext stage) const {
    if (walk.IsAlive(SkillTarget::SELF, stage)) return true;
    walk.Invoked(step).clear();
    return false;
  }
};

// Fires in the order in which the skills started in this walk.
class SortedSkillStep : public SkillStep {
 public:
  using SkillStep::SkillStep;

 protected:
  void Sort(SkillList& skills, const Walk& walk) const override { walk.routing.SortAsInvokedOrder(skills); }
};

// Undoes what the other side holds ready, if the acting side survives its own action.
class DisarmingStep : public SortedSkillStep {
 public:
  using SortedSkillStep::SortedSkillStep;

 protected:
  bool HasToBeExec(const Walk& walk) const override;
  bool Fires(const Skill& skill, const Walk& walk) const override;
  void Exec(const Walk& walk) const override;
};

// Never runs: others read the skills that wait at it.
class HolderStep : public WalkStep {
 public:
  using WalkStep::WalkStep;

 protected:
  bool HasToBeExec(const Walk&) const override { return false; }
};

// Runs, but changes nothing: the presentation alone needs it.
class ShownStep : public WalkStep {
 public:
  using WalkStep::WalkStep;
};

// --- the table of steps

class StepTable {
 public:
  StepTable();
  const TurnState& operator[](Step step) const { return *steps_[static_cast<int>(step)]; }

  template <class State>
  void Add(Step step) {
    steps_[static_cast<int>(step)] = std::make_unique<State>(step);
  }

 private:
  std::array<std::unique_ptr<const TurnState>, StepCount> steps_;
};

// Each file adds its own.
void AddStartAndEndSteps(StepTable& steps);
void AddDrawSteps(StepTable& steps);
void AddClockBombSteps(StepTable& steps);
void AddHandAuraSteps(StepTable& steps);
void AddDrawResourceSteps(StepTable& steps);
void AddDrawStatusSteps(StepTable& steps);
void AddCurseSteps(StepTable& steps);
void AddPlacementSteps(StepTable& steps);
void AddPlacedSkillSteps(StepTable& steps);
void AddComboSteps(StepTable& steps);
void AddFlipSteps(StepTable& steps);
void AddGuardSteps(StepTable& steps);
void AddReactionSteps(StepTable& steps);
void AddDamageSteps(StepTable& steps);
void AddHealSteps(StepTable& steps);
void AddPoisonSteps(StepTable& steps);
void AddFireSteps(StepTable& steps);
void AddEndOfTurnSteps(StepTable& steps);

}  // namespace game

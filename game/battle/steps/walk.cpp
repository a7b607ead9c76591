/*
 * Runs the steps of a turn and holds the code that they share. One table, built on first use, maps
 * each step to a constant object, so what changes during a walk is kept in its visitors and
 * machine. A skill step is first asked whether it has to run, which collects the skills that pass,
 * and is then run, which fires that list. Running it without asking would fire whatever the list
 * held before.
 */
#include "game/battle/steps/walk.h"

#include <stdexcept>
#include <string>
#include <typeinfo>

#include "game/battle/record/step_recorders.h"
#include "game/battle/skills/skill_condition.h"
#include "game/battle/skills/skill_factory.h"
#include "game/battle/skills/skill_utils.h"

namespace game {

bool Walk::WasInvoked(const Skill& skill) const {
  return HasSkill(routing.Invoked_AllSkills, skill);
}

bool Walk::WasNearlyInvoked(const Skill& skill) const {
  return std::ranges::any_of(routing.Invoked_AllSkills,
                             [&](const SkillPtr& other) { return SkillUtils::NearlyEquals(*other, skill); });
}

void Walk::InvokeAll(const SkillList& skills) const {
  // Goes over a copy, since invoking a skill may change the very list that was passed in.
  for (const SkillPtr& skill : SkillList(skills)) Invoke(skill);
}

void Walk::StopIfDefeated(DamageCalculationContext stage) const {
  if (IsAlive(SkillTarget::SELF, stage)) return;
  routing.QuitTraverse = true;
  mVisitor.RegisterFlipBonus(0);
}

bool IsAimedAtTurnOf(const Skill& skill, Region side) {
  const TargetTurn* turn = SkillUtils::GetCondition<TargetTurn>(skill);
  return turn && turn->GetTargetRegion(skill.Region()) == side;
}

void StartByDefault(Skill& skill) {
  static const SkillConditionPtr byDefault = SkillFactory::Condition("DefaultCondition");
  // Compares the exact type, so a condition derived from DefaultCondition is replaced too. The
  // replacement is one object that all these skills share.
  if (typeid(*skill.Condition_Start()) != typeid(DefaultCondition)) skill.OverrideCondition_Start(byDefault);
}

void SkillStep::Fire(const Walk& walk) const {
  Sort(walk.Invoked(step), walk);
  // The sorted list is copied, so that a skill or After may change it during the loop.
  for (const SkillPtr& skill : SkillList(walk.Invoked(step))) {
    walk.Invoke(skill);
    After(*skill, walk);
  }
}

bool DisarmingStep::HasToBeExec(const Walk& walk) const {
  return Collect(walk) && walk.IsAlive(SkillTarget::SELF, DamageCalculationContext::CALUCULATE_ALL);
}

// A skill that has not been invoked, by itself or as a child of a composite, can still pass if it
// could start now, but only when it is primary or summoned.
bool DisarmingStep::Fires(const Skill& skill, const Walk& walk) const {
  return walk.IsOwn(skill) && (walk.WasInvoked(skill) || walk.mVisitor.IsInvokedCompositeChild(skill) ||
                               ((skill.IsPrimary() || skill.IsSummonedSkill) && walk.CanStart(skill)));
}

void DisarmingStep::Exec(const Walk& walk) const {
  Fire(walk);
  SkillUtils::KillSeparatedCounter(walk.machine, walk.mVisitor);
}

StepTable::StepTable() {
  for (auto add : {AddStartAndEndSteps, AddDrawSteps, AddClockBombSteps, AddHandAuraSteps, AddDrawResourceSteps,
                   AddDrawStatusSteps, AddCurseSteps, AddPlacementSteps, AddPlacedSkillSteps, AddComboSteps,
                   AddFlipSteps, AddGuardSteps, AddReactionSteps, AddDamageSteps, AddHealSteps, AddPoisonSteps,
                   AddFireSteps, AddEndOfTurnSteps}) {
    add(*this);
  }
  // A step that nobody added is caught here, so operator[] can follow its pointer unchecked. Two
  // classes added for one step raise no error: the later replaces the earlier.
  for (int i = 0; i < StepCount; ++i) {
    if (!steps_[i]) throw std::logic_error("no class for the step " + std::string(CodeOf(static_cast<Step>(i))));
  }
}

const TurnState& TurnState::Of(Step step) {
  static const StepTable table;
  return table[step];
}

bool TurnState::HasToBeExec(RoutingVisitor& routing, ModelVisitor& mVisitor) const {
  return !InfoOf(step).IsConditional ||
         std::ranges::any_of(routing.StateMachine.GetSkills(step),
                             [&](const SkillPtr& skill) { return skill->CanInvoke(mVisitor, routing); });
}

bool TurnState::WouldExec(RoutingVisitor& routing, ModelVisitor& mVisitor) const {
  // Asking may overwrite the collected list, so it is set aside and put back, and the walk goes on
  // with its own.
  SkillList collected = std::move(routing.Invoked(step));
  const bool would = HasToBeExec(routing, mVisitor);
  routing.Invoked(step) = std::move(collected);
  return would;
}

void TurnState::Exec(RoutingVisitor&, ModelVisitor&) const {}

void TurnState::Run(RoutingVisitor& routing, ModelVisitor& mVisitor) const {
  if (mVisitor.IsRecording())
    RunRecorded(*this, routing, mVisitor);
  else
    Exec(routing, mVisitor);
}

}  // namespace game

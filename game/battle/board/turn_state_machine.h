// The step graph of one battle: which skills wait, fire and die at which step.
#pragma once

#include <array>
#include <string>
#include <string_view>

#include "engine/base/describe.h"
#include "game/battle/board/step.h"
#include "game/battle/fwd.h"

namespace game {

// What skills a step holds.
struct StepSkills {
  SkillDefList CreatingSkill;  // definitions that wait here to become live skills
  SkillList InvokingSkills;    // live skills that fire here
  SkillList KillingSkills;     // live skills whose life ends here

  void Describe(Members& m);
};

class TurnStateMachine {
 public:
  // The main graph, or that of the clock-bomb walk, which lacks most steps.
  enum class Graph { Main, ClockBomb };

  explicit TurnStateMachine(Graph graph = Graph::Main) : graph_(graph) {}

  SkillList AllSkills;  // every live skill made through this machine and not yet removed
  SkillList DeadTraps;  // dead traps that still lie on an unflipped cell

  StepSkills& At(Step step) { return steps_[static_cast<int>(step)]; }
  const StepSkills& At(Step step) const { return steps_[static_cast<int>(step)]; }
  SkillList& GetSkills(Step step) { return At(step).InvokingSkills; }
  const SkillList& GetSkills(Step step) const { return At(step).InvokingSkills; }

  Graph graph() const { return graph_; }

  // Walks from `begin` to `end`: runs each step that is reached, queues its presentation and writes the path into the
  // model context. Begin and end must be unconditional.
  void Traverse(ModelVisitor& mVisitor, RoutingVisitor& routing);

  // A definition begins to wait for its creation, at the step where its life begins, or at END for combo skills.
  void RegisterSkill(const SkillDefPtr& definition, SkillLocationRegistry& locations);

  // The live skill of a definition: equal uqid and slot. Null when there is none.
  SkillPtr GetSkillBySkillDef(const ISkillDef& definition) const;

  // --- skills at one step
  void RegisterCreatingSkill(Step step, const SkillDefPtr& definition);
  void RegisterInvokingSkill(Step step, const SkillPtr& skill, bool forceRegister = false);
  void RegisterKillingSkill(Step step, const SkillPtr& skill);

  // Turns the definitions that wait at `step` into live skills, and returns those. `region`: whose; BOTH for all.
  SkillList CreateSkillThenRegisterInvokeAndRemove(Step step, ModelVisitor& mVisitor, Region region,
                                                   bool registerAt4CIfPrimary);

  // --- skills that others need beside them
  void CreateLifeTimeWatcherIfNeed(const SkillPtr& skill, ModelVisitor& mVisitor, Region region);
  void CreateClockBombWatcherIfNeed(const SkillPtr& skill, ModelVisitor& mVisitor);
  void CreateWedgeConsumerIfNeed(const SkillPtr& skill, ModelVisitor& mVisitor, RoutingVisitor& routing);
  void RegisterMultipleInterest(const SkillPtr& startedSkill, ModelVisitor& mVisitor);
  void KillAura(const SkillPtr& aura, ModelVisitor& mVisitor);

  void Describe(Members& m);

 private:
  Graph graph_;
  std::array<StepSkills, StepCount> steps_;
};

}  // namespace game

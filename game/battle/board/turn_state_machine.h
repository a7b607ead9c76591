// The step graph of one battle: which skills wait, fire and die at which step, and the walk from step to step.
#pragma once

#include <array>

#include "engine/base/describe.h"
#include "game/battle/board/step.h"
#include "game/battle/fwd.h"

namespace game {

enum class AntiDamageInterest : int;

class TurnStateMachine {
 public:
  TurnStateMachine() = default;

  // The reduced graph in which clock bombs go off. Ten of its steps use the skills of the battle's own machine in
  // place.
  static TurnStateMachine ForClockBombs(TurnStateMachine& original);

  SkillList AllSkills;  // every live skill made through this machine and not yet removed
  SkillList DeadTraps;  // dead traps that still lie on an unflipped cell

  // Skills at a step: definitions that wait to become live skills, live skills that fire there, and those that die
  // there.
  SkillDefList& Creating(Step step) { return At(step).creating; }
  SkillList& GetSkills(Step step) { return Invoking(step); }
  SkillList& Killing(Step step) { return At(step).killing; }
  const SkillDefList& Creating(Step step) const { return const_cast<TurnStateMachine*>(this)->Creating(step); }
  const SkillList& GetSkills(Step step) const { return const_cast<TurnStateMachine*>(this)->GetSkills(step); }
  const SkillList& Killing(Step step) const { return const_cast<TurnStateMachine*>(this)->Killing(step); }

  // Walks from the routing context's begin to its end: runs each step that is reached, queues its presentation and adds
  // to the action's path.
  void Traverse(RoutingVisitor& routing);

  // --- definitions become live skills in two stages
  // A definition begins to wait where its life begins, or at END for combo skills.
  void RegisterSkill(const SkillDefPtr& definition, SkillLocationRegistry& locations);
  void RegisterCreatingSkill(Step step, const SkillDefPtr& definition);
  // Makes live skills of the definitions that wait at `step` for `region` (BOTH: for any side) and stand on the board
  // or are auras, and returns them.
  SkillList CreateSkillThenRegisterInvokeAndRemove(Step step, ModelVisitor& mVisitor, Region region,
                                                   bool registerAt4CIfPrimary);

  // Buffs keep to their own step: primary skills to 4D, combo skills to 4F. A timed bounce is counted down by its
  // watcher alone.
  void RegisterInvokingSkill(Step step, const SkillPtr& skill, bool forceRegister = false);
  void RegisterKillingSkill(Step step, const SkillPtr& skill);

  // The live skill of a definition: equal uqid and slot. Null when there is none.
  SkillPtr GetSkillBySkillDef(const ISkillDef& definition) const;

  // --- skills that others need beside them
  void CreateLifeTimeWatcherIfNeed(const Skill& skill, ModelVisitor& mVisitor, Region region);
  void CreateClockBombWatcherIfNeed(const Skill& skill, ModelVisitor& mVisitor);
  void CreateWedgeConsumerIfNeed(const Skill& skill, ModelVisitor& mVisitor, RoutingVisitor& routing);

  // Replaces a guard against several kinds of damage by one skill for each kind.
  void RegisterMultipleInterest(const SkillPtr& startedSkill, ModelVisitor& mVisitor);
  SkillPtr RegisterChildInterest(AntiDamageInterest interest, const Skill& startedSkill, ModelVisitor& mVisitor,
                                 bool isFlipTrigger);

  void KillAura(const SkillPtr& aura, ModelVisitor& mVisitor);

  void Describe(Members& m);

 private:
  struct StepSkills {
    SkillDefList creating;
    SkillList invoking;
    SkillList killing;

    bool IsEmpty() const { return creating.empty() && invoking.empty() && killing.empty(); }
    void Describe(Members& m);
  };

  StepSkills& At(Step step);
  SkillList& Invoking(Step step);
  std::optional<Step> Next(Step step, RoutingVisitor& routing) const;
  SkillPtr CreateLiveSkill(const SkillDefPtr& definition, ModelVisitor& mVisitor, bool registerAt4CIfPrimary);
  void CreateWatcherIfNeed(const Skill& skill, ModelVisitor& mVisitor, Region region);

  std::array<StepSkills, StepCount> steps_;
  TurnStateMachine* original_ = nullptr;  // of a clock-bomb machine
};

}  // namespace game

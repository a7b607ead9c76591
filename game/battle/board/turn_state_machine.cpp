/*
 * Walks the step graph and keeps, for each step, the skills that wait, fire and die there.
 * Traverse runs a step, presents it and asks Next for the following one. Next looks at the skills
 * registered at the candidate steps and at their run tests, so what a step registers while it runs
 * can change where the walk goes. A clock-bomb machine uses the same code on a smaller graph and
 * shares some firing lists with the machine it was made from, which must outlive it and stay at
 * its address.
 */
#include "game/battle/board/turn_state_machine.h"

#include <algorithm>
#include <bitset>
#include <stdexcept>

#include "game/base/crash_report.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/board/presentation.h"
#include "game/battle/board/routing_visitor.h"
#include "game/battle/board/step_graph.h"
#include "game/battle/board/turn_state.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_utils.h"

namespace game {
namespace {

using StepSet = std::bitset<StepCount>;

StepSet SetOf(std::initializer_list<Step> steps) {
  StepSet set;
  for (Step step : steps) set.set(static_cast<int>(step));
  return set;
}

// A clock-bomb walk uses the skills that wait at these steps of the battle's own machine.
// Its skills stand in this order, on which seeded picks depend.
constexpr std::initializer_list<Step> TAKEN_OVER_ORDER = {Step::S3F, Step::S5K, Step::S5D, Step::S8B, Step::S5E,
                                                          Step::S7D, Step::S7H, Step::S8A, Step::S9O, Step::S9K};
// The same steps as a set for quick tests; it is derived from the list so that the two cannot
// drift apart.
const StepSet TAKEN_OVER_STEPS = SetOf(TAKEN_OVER_ORDER);

// The run tests of these steps look at more than the skills that fire there, so they are asked even without any.
const StepSet ASKED_WITHOUT_SKILLS =
    SetOf({Step::S1C, Step::S1D, Step::S1E, Step::S1G, Step::S1H, Step::S1I, Step::S1J, Step::S1L, Step::S1M,
           Step::S1N, Step::S1O, Step::S1P, Step::S2B, Step::S2P, Step::S2Q, Step::S2R, Step::S2U, Step::S2V,
           Step::S2W, Step::S2X, Step::S2Z, Step::S3H, Step::S3I, Step::S3J, Step::S4C, Step::S4H, Step::S5A,
           Step::S5F, Step::S5G, Step::S5P, Step::S6A, Step::S7B, Step::S7F, Step::S8B, Step::S8F, Step::S9A,
           Step::S9E, Step::S9F, Step::S9I, Step::S9O, Step::S10E});

bool Holds(const StepSet& set, Step step) {
  return set[static_cast<int>(step)];
}

// What `step` shows of what it has just done. A step that cannot be shown has happened all the same.
void Present(Step step, RoutingVisitor& routing) {
  ModelVisitor& mVisitor = routing.MVisitor;
  // A walk without a collector or a presentation still runs its steps, but shows nothing.
  if (!routing.Collector || !routing.StepPresentation) return;
  try {
    routing.Collector->AddPresentation(
        step, routing.StepPresentation->Presentation(step, routing, mVisitor, *routing.Collector), mVisitor.TurnCount,
        routing, mVisitor.WaveID(), mVisitor.GetLastCardIndex(PlayerType::OPPONENT));
  } catch (const std::exception& error) {
    CrashReportHelper::LogException(error);
  }
}

template <class List, class Item>
bool Contains(const List& list, const Item& item) {
  return std::ranges::any_of(list, [&](const auto& other) { return other == item; });
}

}  // namespace

// A skill that fires at several of these steps is listed once, at its first place. AllSkills is a
// copy taken now, while the firing lists themselves are read from the original whenever they are
// needed.
TurnStateMachine TurnStateMachine::ForClockBombs(TurnStateMachine& original) {
  TurnStateMachine machine;
  machine.original_ = &original;
  for (Step step : TAKEN_OVER_ORDER) {
    for (const SkillPtr& skill : original.steps_[static_cast<int>(step)].invoking) {
      if (!Contains(machine.AllSkills, skill)) machine.AllSkills.push_back(skill);
    }
  }
  return machine;
}

// On a clock-bomb machine, a step outside its graph throws instead of quietly collecting skills
// that its walk would not reach.
TurnStateMachine::StepSkills& TurnStateMachine::At(Step step) {
  if (original_ && !IsInClockBombGraph(step)) {
    throw std::invalid_argument("the state which name is " + std::string(CodeOf(step)) + " was not found.");
  }
  return steps_[static_cast<int>(step)];
}

// On a clock-bomb machine, a skill registered at a shared step lands in the battle's own list and
// remains there afterwards. Creating and Killing go through At, so those lists stay separate even
// for shared steps.
SkillList& TurnStateMachine::Invoking(Step step) {
  return original_ && Holds(TAKEN_OVER_STEPS, step) ? original_->Invoking(step) : At(step).invoking;
}

// --- the walk

std::optional<Step> TurnStateMachine::Next(Step step, RoutingVisitor& routing) const {
  const StepExits& exits = (original_ ? ClockBombGraph() : MainGraph())[static_cast<int>(step)];
  for (Step child : exits.conditional) {
    // Must come before the run test: a step with no skills is passed over unasked unless it is in
    // the set. A new step whose test looks at other things has to be added there, or it is skipped
    // whenever its list is empty.
    if (GetSkills(child).empty() && !Holds(ASKED_WITHOUT_SKILLS, child)) continue;
    if (TurnState::Of(child).HasToBeExec(routing, routing.MVisitor)) return child;
  }
  // Empty when the step has no unconditional exit; Traverse then leaves its loop.
  return exits.otherwise;
}

void TurnStateMachine::Traverse(RoutingVisitor& routing) {
  ModelVisitor& mVisitor = routing.MVisitor;
  const Step end = routing.End;
  // The main walk could pass by a conditional end whose test fails, and would then run on beyond
  // it.
  if (!original_) {
    for (Step step : {routing.Begin, end}) {
      if (!InfoOf(step).IsConditional) continue;
      throw std::logic_error("a walk must start and end at un-conditional states but " + std::string(CodeOf(step)) +
                             "'s set.");
    }
  }

  const bool isSimulation = mVisitor.IsSimulation();
  StepPath path = mVisitor.Path;  // a walk that a step starts in between keeps a path of its own
  // The end step is not run inside the loop. QuitTraverse is looked at between steps, so the step
  // that sets it is still presented, and Next is asked once more before the walk stops.
  for (std::optional<Step> step = routing.Begin; step && *step != end && !routing.QuitTraverse;
       step = Next(*step, routing)) {
    path.Add(*step);
    // A simulation follows the edges and notes each step in the path, but runs only 3D, 4C and 4E.
    // The continue still goes through Next, so the run tests collect their skills.
    if (isSimulation && !InfoOf(*step).ExecEvenIfSimulation) continue;
    TurnState::Of(*step).Run(routing, mVisitor);
    if (!mVisitor.IsGimicTraverse()) Present(*step, routing);
  }

  // Reached also after a quit or when no exit was left, so the end step still runs then. The test
  // matters when begin equals end: a path that already finishes there does not run it again. A
  // conditional end, possible only for clock bombs, is noted but not run.
  if (!path.EndsWith(end)) {
    path.Add(end);
    if (!InfoOf(end).IsConditional && !isSimulation) {
      TurnState::Of(end).Run(routing, mVisitor);
      Present(end, routing);
    }
  }
  if (isSimulation) mVisitor.ReportSkillsToOrders(routing);
  // Written back only now, over whatever path a walk started by a step has left. Until then the
  // visitor does not show the steps of this walk.
  mVisitor.Path = std::move(path);
}

// --- skills at one step

void TurnStateMachine::RegisterCreatingSkill(Step step, const SkillDefPtr& definition) {
  SkillDefList& waiting = Creating(step);
  // Compares the definitions themselves, not the pointers. Unlike the two methods below, a repeat
  // is an error here and not ignored.
  if (std::ranges::any_of(waiting, [&](const SkillDefPtr& other) { return *other == *definition; })) {
    throw std::logic_error("can't register multiple same skill creation.<<" + definition->ToString() + ">>");
  }
  waiting.push_back(definition);
}

void TurnStateMachine::RegisterInvokingSkill(Step step, const SkillPtr& skill, bool forceRegister) {
  // Fetched before the filters, so a clock-bomb machine throws for a step outside its graph even
  // if the skill would be dropped.
  SkillList& invoking = Invoking(step);
  // A primary skill offered at 4F, or a combo skill at 4D, is dropped without an error, so callers
  // may offer both steps.
  if (step == (skill->IsPrimary() ? Step::S4F : Step::S4D)) return;
  if (step == Step::S10B && skill->Type() == SkillType::BOUNCE && SkillUtils::IsLifeTimeClockSkill(*skill)) return;
  // With forceRegister the same skill can stand in the list more than once.
  if (!forceRegister && Contains(invoking, skill)) return;
  invoking.push_back(skill);
}

void TurnStateMachine::RegisterKillingSkill(Step step, const SkillPtr& skill) {
  SkillList& killing = Killing(step);
  if (!Contains(killing, skill)) killing.push_back(skill);
}

SkillPtr TurnStateMachine::GetSkillBySkillDef(const ISkillDef& definition) const {
  for (const SkillPtr& skill : AllSkills) {
    // Both parts are compared because a uqid alone does not tell the primary skill from the combo
    // skill.
    if (skill->IsPrimary() == definition.IsPrimary && skill->UqId() == definition.UqId) return skill;
  }
  return nullptr;
}

void TurnStateMachine::StepSkills::Describe(Members& m) {
  m("CreatingSkill", creating)("InvokingSkills", invoking)("KillingSkills", killing);
}

void TurnStateMachine::Describe(Members& m) {
  m("AllSkills", AllSkills)("DeadTraps", DeadTraps);
  // Reads the array directly, since At would throw for steps outside the clock-bomb graph. For
  // such a machine the shared steps therefore show its own lists, not those of the original.
  for (int i = 0; i < StepCount; ++i) m(InfoOf(static_cast<Step>(i)).Name, steps_[i]);
}

}  // namespace game

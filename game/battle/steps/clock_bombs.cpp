// Timed skills whose time has come go off together during the draw, in a walk of their own through a reduced graph.
#include "game/battle/board/action.h"
#include "game/battle/setup/registry_facade.h"
#include "game/battle/skills/clock_skill_def.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/steps/walk.h"

namespace game {
namespace {

// What is left of a barrier bursts.
class TurnState_1E final : public WalkStep {
 public:
  using WalkStep::WalkStep;

 protected:
  // The check itself creates the skills and leaves them in Invoked, where Exec picks them up; Exec
  // relies on this having run before it.
  bool HasToBeExec(const Walk& walk) const override {
    walk.Invoked(step) = walk.mVisitor.Registries.BarrierService.GenerateClockBombSkillByRestBarrier(walk.mVisitor);
    return !walk.Invoked(step).empty();
  }
  void Exec(const Walk& walk) const override {
    // They join the timed skills waiting for S2L and so go off in the same inner walk.
    Append(walk.Waiting(Step::S2L), walk.Invoked(step));
    Append(walk.machine.AllSkills, walk.Invoked(step));
  }
};

// Takes the bombs that are not frozen out of the outer walk, runs them through an inner one, and
// then puts the shared visitor back in order for the outer walk. Both walks use the same
// ModelVisitor, so its path, its flag and its current routing must be reset before the outer walk
// continues.
class TurnState_2L final : public WalkStep {
 public:
  using WalkStep::WalkStep;

 protected:
  bool HasToBeExec(const Walk& walk) const override {
    return std::ranges::any_of(walk.Waiting(step), [&](const SkillPtr& skill) {
      return !walk.mVisitor.IsDead(*skill) && !walk.mVisitor.IsFrozen(*skill);
    });
  }

  void Exec(const Walk& walk) const override {
    ModelVisitor& mVisitor = walk.mVisitor;
    BattleAction unshown;  // owns the inner walk where the outer has no owner
    BattleAction& action = walk.routing.Action ? *walk.routing.Action : unshown;
    RoutingVisitor& routing = action.AddClockBombWalk(mVisitor, walk.machine);

    SkillList& waiting = walk.Waiting(step);
    // Frozen bombs stay in the waiting list. The others are copied before they are erased, since
    // both steps select by the same condition.
    const SkillList bombs = Select(waiting, [&](const Skill& skill) { return !mVisitor.IsFrozen(skill); });
    std::erase_if(waiting, [&](const SkillPtr& skill) { return !mVisitor.IsFrozen(*skill); });
    walk.Invoked(step) = bombs;

    // Whatever happens in there, the outer walk goes on as it was, and no bomb goes off twice.
    std::exception_ptr error;
    try {
      GoOff(bombs, walk, Walk(routing, mVisitor));
    } catch (...) {
      // The exception is held back so that the cleanup below runs in any case, and is thrown again
      // after the bombs are killed.
      error = std::current_exception();
    }
    // The path of the bombs is kept under its own name. Clear follows because a moved-from object
    // need not be empty.
    mVisitor.ClockBombTraversePath = std::move(mVisitor.Path);
    mVisitor.Path.Clear();
    mVisitor.IsClockBombTraverse = false;
    mVisitor.RVisitor = &walk.routing;
    mVisitor.Registries.BarrierService.ClearBarrierInfo(mVisitor, walk.Side());
    for (const SkillPtr& bomb : bombs) KillWithNamesakes(*bomb, walk);
    if (error) std::rethrow_exception(error);

    // Comes after the kills, because Update drops penetrating skills by whether they are dead or
    // not keep skills.
    ForgetPenetration(routing.Invoked(Step::S2D), mVisitor);
    walk.routing.Invoked_2D_Clockbomb = routing.Invoked(Step::S2D);
    // When the bombs have decided the battle, the rest of the outer walk is called off.
    if (!walk.AreBothAlive(DamageCalculationContext::DRAW)) walk.routing.QuitTraverse = true;
  }

 private:
  static void GoOff(const SkillList& bombs, const Walk& outer, const Walk& inner) {
    ModelVisitor& mVisitor = inner.mVisitor;
    for (const SkillPtr& bomb : bombs) {
      // A bomb waits in the inner walk at the step of each of its timings, so one with two timings
      // is queued twice.
      for (const std::string& timing : bomb->SkillDef()->InvokeTiming) {
        inner.Waiting(ToStep(timing)).push_back(bomb);
        inner.routing.Invoked_AllSkills.push_back(bomb);
        inner.machine.AllSkills.push_back(bomb);
      }
    }

    RoutingVisitor& routing = inner.routing;
    routing.StepPresentation = outer.routing.StepPresentation;
    routing.CollectorFactory = outer.routing.CollectorFactory;
    if (outer.routing.Collector && routing.StepPresentation) {
      routing.StepPresentation->SetInvokedClockBombBuff(
          Select(bombs, [](const Skill& skill) { return skill.Type() == SkillType::BUFF; }));
    }
    if (outer.routing.Collector && routing.CollectorFactory) {
      // The outer routing owns this collector and the inner one only borrows a pointer, so the
      // results outlast the inner walk.
      outer.routing.ClockBombCollector = routing.CollectorFactory->Create_For_ClockBombTraverse(
          mVisitor.WaveID(), mVisitor.IsPlayersTurn(), mVisitor.IsPassTraverse(), mVisitor.SkillActivityRegistry);
      routing.Collector = outer.routing.ClockBombCollector.get();
    }

    // Must be set before Traverse: TurnState_7A does nothing without it.
    mVisitor.IsClockBombTraverse = true;
    inner.machine.Traverse(routing);
    mVisitor.TryToAvoidDamage();
    SkillUtils::KillSeparatedCounter(inner.machine, mVisitor);
  }

  static void KillWithNamesakes(const Skill& bomb, const Walk& walk) {
    walk.mVisitor.Kill(bomb);
    for (const SkillPtr& skill : walk.machine.AllSkills) {
      // Other skill objects can stand for the same bomb. Uqid and slot must both match, so that
      // the other skill of the same card is spared.
      if (SkillUtils::IsClockBombSkill(*skill) && skill->UqId() == bomb.UqId() &&
          skill->IsPrimary() == bomb.IsPrimary()) {
        walk.mVisitor.Kill(*skill);
      }
    }
  }

  // It held for the bombs alone. For the placement there are converted skills.
  static void ForgetPenetration(const SkillList& fired, ModelVisitor& mVisitor) {
    if (fired.empty()) return;
    mVisitor.Registries.PenetrateRegistory.Update(mVisitor);
    for (const SkillPtr& skill : fired) {
      // The buff registry is cleared separately, as Update touches only the list of penetrating
      // skills.
      if (skill->Type() == SkillType::PENETRATE) mVisitor.Registries.BuffRegistry.UnRegister(*skill);
    }
  }
};

// The guards among the bombs become skills of the battle for one turn.
class TurnState_7A final : public WalkStep {
 public:
  using WalkStep::WalkStep;

 protected:
  bool HasToBeExec(const Walk& walk) const override {
    return walk.mVisitor.IsClockBombTraverse && !walk.Waiting(step).empty();
  }
  void Exec(const Walk& walk) const override {
    // The converted skills go to the parent machine, not to that of the inner walk, which ends
    // with the bombs.
    walk.Invoked(step) = SkillUtils::ConvertClockbombToLifetime(walk.Waiting(step), *walk.routing.StateMachine_Parent,
                                                                walk.mVisitor, false);
  }
};

}  // namespace

// TurnState_1E feeds the waiting list of S2L and so has to run before it, while TurnState_7A acts
// only inside the walk that TurnState_2L starts.
void AddClockBombSteps(StepTable& steps) {
  steps.Add<TurnState_1E>(Step::S1E);
  steps.Add<TurnState_2L>(Step::S2L);
  steps.Add<TurnState_7A>(Step::S7A);
}

}  // namespace game

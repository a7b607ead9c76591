/*
 * Stores the walks and machines of an action and ties the action's life to the routine that shows
 * it. Holding wraps a routine in steps that own both it and the action, and passes each step
 * through.
 */
#include "game/battle/board/action.h"

#include "game/base/waiting/routine2.h"

namespace game {
namespace {

class HeldSteps : public Enumerator {
 public:
  HeldSteps(std::shared_ptr<BattleAction> action, Routine2Ptr routine)
      : action_(std::move(action)), routine_(std::move(routine)) {}
  bool MoveNext() override { return routine_->MoveNext(); }
  Yield Current() const override { return routine_->Current(); }

 private:
  std::shared_ptr<BattleAction> action_;
  Routine2Ptr routine_;
};

class HeldRoutine : public Routine2 {
 public:
  HeldRoutine(std::shared_ptr<BattleAction> action, const Routine2Ptr& routine)
      : Routine2(std::make_shared<HeldSteps>(std::move(action), routine)), routine_(routine) {}
  void Stop() override {
    // The steps own the routine, and this pointer is weak, so it finds nothing once they have let
    // go.
    if (const Routine2Ptr routine = routine_.lock()) routine->Stop();
    Routine2::Stop();
  }

 private:
  std::weak_ptr<Routine2> routine_;
};

}  // namespace

RoutingVisitor& BattleAction::AddWalk(ModelVisitor& mVisitor, TurnStateMachine& machine, Step begin, Step end) {
  // A forward_list never moves its elements, so references to earlier walks and machines stay
  // valid as more are added.
  RoutingVisitor& routing = walks_.emplace_front(mVisitor, machine, begin, end);
  routing.Action = this;
  return routing;
}

RoutingVisitor& BattleAction::AddClockBombWalk(ModelVisitor& mVisitor, TurnStateMachine& original) {
  RoutingVisitor& routing =
      AddWalk(mVisitor, machines_.emplace_front(TurnStateMachine::ForClockBombs(original)), Step::START, Step::S10A);
  routing.StateMachine_Parent = &original;
  return routing;
}

Routine2Ptr BattleAction::Holding(const Routine2Ptr& routine) {
  // The result owns the action; stored in the action's own collector, it would keep both alive for
  // ever.
  return std::make_shared<HeldRoutine>(shared_from_this(), routine);
}

}  // namespace game

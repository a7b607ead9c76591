// A step of the turn pipeline: whether it runs, and what it does. A step has no state of its own, so one object of each
// class serves all battles; its skills wait in the battle's TurnStateMachine.
#pragma once

#include "game/battle/board/step.h"
#include "game/battle/fwd.h"

namespace game {

class TurnState {
 public:
  explicit TurnState(Step step) : step(step) {}
  virtual ~TurnState() = default;
  TurnState(const TurnState&) = delete;
  TurnState& operator=(const TurnState&) = delete;

  const Step step;

  // Whether the walk enters this step. Collects in `routing` the skills that will fire here, so asking is work: the
  // walk asks each step once, in graph order. The base: some invoking skill of the step can invoke.
  virtual bool HasToBeExec(RoutingVisitor& routing, ModelVisitor& mVisitor) const;

  // The same question for onlookers: what the walk has collected at this step stays as it is.
  bool WouldExec(RoutingVisitor& routing, ModelVisitor& mVisitor) const;

  virtual void Exec(RoutingVisitor& routing, ModelVisitor& mVisitor) const;

  // Exec, and what the step then writes into the game record.
  void Run(RoutingVisitor& routing, ModelVisitor& mVisitor) const;

  // The step of this code.
  static const TurnState& Of(Step step);
};

}  // namespace game

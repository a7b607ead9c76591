// All that one draw, placement or pass is computed with. It is shown only afterwards, by routines that still read it:
// so it lasts as long as the routine that the action returns.
#pragma once

#include <forward_list>
#include <memory>
#include <optional>

#include "game/battle/board/flip_lines.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/board/presentation.h"
#include "game/battle/board/routing_visitor.h"
#include "game/battle/board/turn_state_machine.h"

namespace game {

class BattleAction : public std::enable_shared_from_this<BattleAction> {
 public:
  FlipLineList FLines;
  std::optional<ModelVisitor> MVisitor;

  // A walk of this action, which becomes the model visitor's current one.
  RoutingVisitor& AddWalk(ModelVisitor& mVisitor, TurnStateMachine& machine, Step begin, Step end);

  // The walk in which clock bombs go off, on a reduced machine of its own.
  RoutingVisitor& AddClockBombWalk(ModelVisitor& mVisitor, TurnStateMachine& original);

  // `routine`, keeping this action alive until it has ended. Never store the result in the action's collector.
  Routine2Ptr Holding(const Routine2Ptr& routine);

 private:
  std::forward_list<TurnStateMachine> machines_;
  std::forward_list<RoutingVisitor> walks_;

 public:
  std::shared_ptr<IPresentationVisitor> Collector;  // null: nobody shows it. Last, for its routines refer to the rest
};

}  // namespace game

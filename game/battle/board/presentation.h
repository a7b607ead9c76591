// How a battle's rules hand what happened to whoever shows it. Without a factory nothing is collected: simulations,
// tests and the computer opponent play that way.
#pragma once

#include <memory>

#include "game/battle/board/step.h"
#include "game/battle/fwd.h"

namespace game {

class Routine2;  // see game/base/routine2.h
using Routine2Ptr = std::shared_ptr<Routine2>;
enum class TraverseContext : int;

// Gathers the routines of one action's steps into one.
class IPresentationVisitor {
 public:
  virtual ~IPresentationVisitor() = default;
  virtual void AddPresentation(Step step, Routine2Ptr routine, int turnCount, RoutingVisitor& routing, int waveId,
                               int opponentCardIndex) = 0;
  virtual Routine2Ptr Presentation() = 0;
};

class IPresentationVisitorFactory {
 public:
  virtual ~IPresentationVisitorFactory() = default;
  // Null: this action is not shown.
  virtual std::shared_ptr<IPresentationVisitor> CreateForDraw(TraverseContext context, int waveId, bool isPlayersTurn,
                                                              const FlipLineList& fList) = 0;
  virtual std::shared_ptr<IPresentationVisitor> CreateForPutPiece(TraverseContext context, int waveId,
                                                                  bool isPlayersTurn, const FlipLineList& fList) = 0;
  virtual std::shared_ptr<IPresentationVisitor> Create_For_Pass(TraverseContext context, int waveId,
                                                                bool isPlayersTurn) = 0;
  virtual std::shared_ptr<IPresentationVisitor> Create_For_ClockBombTraverse(int waveId, bool isPlayersTurn,
                                                                             bool isPassTraverse,
                                                                             const SkillActivityRegistry& activity) = 0;
};

// Turns one executed step into the routine that shows it.
class ITurnStatePresentation {
 public:
  virtual ~ITurnStatePresentation() = default;
  virtual Routine2Ptr Presentation(Step step, RoutingVisitor& routing, ModelVisitor& mVisitor,
                                   IPresentationVisitor& collector) = 0;
  virtual void SetInvokedClockBombBuff(const SkillList& skills) = 0;
};

}  // namespace game

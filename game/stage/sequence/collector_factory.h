// Chooses the collector of an action: none unless it is shown, a guided one in scripted battles and lessons, and one of
// its own kind for the walk in which clock bombs go off.
#pragma once

#include "game/battle/board/presentation.h"

namespace game {

class StandardPresentationVisitorFactory final : public IPresentationVisitorFactory {
 public:
  using Collector = std::shared_ptr<IPresentationVisitor>;

  Collector CreateForDraw(TraverseContext context, int waveId, bool isPlayersTurn, const FlipLineList& fList) override;
  Collector CreateForPutPiece(TraverseContext context, int waveId, bool isPlayersTurn,
                              const FlipLineList& fList) override;
  Collector Create_For_Pass(TraverseContext context, int waveId, bool isPlayersTurn) override;
  Collector Create_For_ClockBombTraverse(int waveId, bool isPlayersTurn, bool isPassTraverse,
                                         const SkillActivityRegistry& activity) override;
};

}  // namespace game

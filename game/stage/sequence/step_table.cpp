/*
 * Keeps one builder per step in an array that the constructor fills, and looks it up when a step
 * has run; a second Add for the same step replaces the first.
 */
#include "game/stage/sequence/step_table.h"

#include "game/stage/sequence/collector.h"
#include "game/stage/sequence/routines.h"

namespace game {

TurnStatePresentation::TurnStatePresentation() {
  AddDrawPresentations(*this);
  AddPlacementPresentations(*this);
  AddOutcomePresentations(*this);
}

Routine2Ptr TurnStatePresentation::Presentation(Step step, RoutingVisitor& routing, ModelVisitor& mVisitor,
                                                IPresentationVisitor& collector) {
  const Builder build = builders_[static_cast<int>(step)];
  // The cast throws std::bad_cast for a foreign collector, but only at steps that have a builder.
  return OrEmpty(build ? build({step, routing, mVisitor, dynamic_cast<PresentationVisitor&>(collector)}) : nullptr);
}

void TurnStatePresentation::SetInvokedClockBombBuff(const SkillList& skills) {
  PresentationVisitor::SetInvokedClockBombBuff(skills);
}

}  // namespace game

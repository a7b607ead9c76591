// What each step of the turn pipeline shows. A step without an entry shows nothing.
#pragma once

#include <array>

#include "game/battle/board/presentation.h"

namespace game {

class PresentationVisitor;

// The step that has just run, as its presentation sees it. All three outlive the routine, so this is captured by value.
struct StepContext {
  Step step;
  RoutingVisitor& rVisitor;
  ModelVisitor& mVisitor;
  PresentationVisitor& pVisitor;
};

class TurnStatePresentation final : public ITurnStatePresentation {
 public:
  using Builder = Routine2Ptr (*)(StepContext at);  // null: nothing is shown at the step's own place

  TurnStatePresentation();
  void Add(Step step, Builder builder) { builders_[static_cast<int>(step)] = builder; }

  // The collector is one that StandardPresentationVisitorFactory has made.
  Routine2Ptr Presentation(Step step, RoutingVisitor& routing, ModelVisitor& mVisitor,
                           IPresentationVisitor& collector) override;
  void SetInvokedClockBombBuff(const SkillList& skills) override;

 private:
  std::array<Builder, StepCount> builders_{};
};

// Each file adds its own.
void AddDrawPresentations(TurnStatePresentation& table);
void AddPlacementPresentations(TurnStatePresentation& table);
void AddOutcomePresentations(TurnStatePresentation& table);

}  // namespace game

// The edges of the turn pipeline.
#pragma once

#include <array>
#include <optional>
#include <vector>

#include "game/battle/board/step.h"

namespace game {

// Where the walk may go from a step: to the first conditional one that holds, else to the other one.
struct StepExits {
  std::vector<Step> conditional;
  std::optional<Step> otherwise;
};
using StepGraph = std::array<StepExits, StepCount>;

const StepGraph& MainGraph();
const StepGraph& ClockBombGraph();
bool IsInClockBombGraph(Step step);

}  // namespace game

// How many summoned pieces are still appearing: who shows the summons of an action waits until all have.
#pragma once

#include <memory>

#include "engine/run/routine.h"
#include "game/base/names.h"

namespace game {

struct SummonPresentationCount {
  int presentationCount = 0;  // begun
  int finishedPresentationCount = 0;

  bool IsFinished() const { return finishedPresentationCount == presentationCount; }
};

Steps WaitSummonPresentation(std::shared_ptr<const SummonPresentationCount> count);

}  // namespace game

/*
 * Waits frame by frame; the pointer is taken by value so that the count outlives the wait.
 */
#include "game/battle/states/summon_presentation_count.h"

namespace game {

Steps WaitSummonPresentation(std::shared_ptr<const SummonPresentationCount> count) {
  while (!count->IsFinished()) co_yield NEXT_FRAME;
}

}  // namespace game

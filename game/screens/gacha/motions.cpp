/*
 * Runs timed movements side by side: each frame advances them by its own time and shows their
 * eased share.
 */
#include "game/screens/gacha/motions.h"

#include <algorithm>
#include <limits>

#include "engine/run/time.h"
#include "game/base/numbers/chance.h"

namespace game {

float RandomBetween(float from, float to) {
  return from + (to - from) * MathUtils::RandomShare();
}

Task<> GachaMotions::Begin(float seconds, EaseType::Curve curve, Show show) {
  motions_.push_back({seconds, 0, curve, std::move(show), {}});
  motions_.back().show(curve(0, 1, 0));
  return motions_.back().ended.GetTask();
}

void GachaMotions::CompleteAll() {
  Step(std::numeric_limits<float>::max());
}

void GachaMotions::OnUpdate() {
  Step(GameTime().DeltaTime());
}

// Who hears of an end may begin another movement.
void GachaMotions::Step(float seconds) {
  std::vector<CompletionSource<>> ended;
  for (Motion& motion : motions_) {
    motion.elapsed = std::min(motion.elapsed + seconds, motion.time);
    const bool isOver = motion.elapsed >= motion.time;
    // At the end the curve is asked for exactly 1, so a movement of zero seconds never divides 0
    // by 0.
    motion.show(isOver ? motion.curve(0, 1, 1) : motion.curve(0, 1, motion.elapsed / motion.time));
    if (isOver) ended.push_back(motion.ended);
  }
  // The ended ones leave first, and the tasks end outside the loop, because Begin may grow the
  // vector.
  std::erase_if(motions_, [](const Motion& motion) { return motion.elapsed >= motion.time; });
  for (const CompletionSource<>& end : ended) end.SetResult();
}

}  // namespace game

// Values that change along hand-drawn curves.
#pragma once

#include <vector>

namespace engine {

struct Keyframe {
  float time = 0, value = 0;
  float slopeBefore = 0, slopeAfter = 0;  // change of value per time on either side
};

// Runs smoothly through its keyframes, which are in order of time, and keeps the first and last value outside them.
struct AnimationCurve {
  std::vector<Keyframe> keys;
  float At(float time) const;
};

}  // namespace engine

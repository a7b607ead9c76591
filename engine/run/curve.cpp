/*
 * Evaluates a curve by cubic Hermite interpolation between the two keyframes around the given
 * time.
 */
#include "engine/run/curve.h"

#include <algorithm>

namespace engine {

float AnimationCurve::At(float time) const {
  if (keys.empty()) return 0;
  // Leads to a.time <= time < b.time, so length is above zero even where keys share a time.
  auto after =
      std::upper_bound(keys.begin(), keys.end(), time, [](float t, const Keyframe& key) { return t < key.time; });
  if (after == keys.begin()) return keys.front().value;
  if (after == keys.end()) return keys.back().value;
  const Keyframe &a = after[-1], &b = *after;
  float length = b.time - a.time;
  float t = (time - a.time) / length, left = 1 - t;
  // Halfway from value 0 to 1 with flat slopes: 1 * 2 * 0.25 = 0.5.
  return a.value * (1 + 2 * t) * left * left + b.value * (1 + 2 * left) * t * t +
         length * t * left * (a.slopeAfter * left - b.slopeBefore * t);
}

}  // namespace engine

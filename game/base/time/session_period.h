// What the server announces with a beginning and an end, in its Unix milliseconds. A negative end never comes.
#pragma once

#include <limits>

namespace game {

// For every comparison with such an end.
constexpr double EndOf(double toTime) {
  return toTime < 0 ? std::numeric_limits<double>::infinity() : toTime;
}

// Whether it takes place now. Both ends belong to it; filters of lists leave the end out, and use
// DateTimeUtils::IsDuration.
constexpr bool IsInSession(double from, double to, double now) {
  return from <= now && now <= EndOf(to);
}

}  // namespace game

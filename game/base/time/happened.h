// Moments of the past that were noted down.
#pragma once

namespace game {

// One that lies in the future never was: the clock was ahead when it was noted down.
constexpr double Happened(double moment, double now) {
  return moment <= now ? moment : 0;
}

}  // namespace game

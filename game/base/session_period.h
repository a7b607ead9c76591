// Whether something that the server announced with a beginning and an end takes place now.
#pragma once

namespace game {

// All three are the server's Unix milliseconds. Both ends belong to it; a negative end never comes. Filters of lists
// leave the end out: they use DateTimeUtils::IsDuration.
constexpr bool IsInSession(double from, double to, double now) {
  return from <= now && (to < 0 || now <= to);
}

}  // namespace game

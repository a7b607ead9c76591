// Sums of amounts that come from outside: they stop at the ends of an int.
#pragma once

#include <algorithm>
#include <cstdint>
#include <limits>

namespace engine {

constexpr int SaturatedSum(int a, int b) {
  return static_cast<int>(
      std::clamp<std::int64_t>(std::int64_t{a} + b, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}

}  // namespace engine

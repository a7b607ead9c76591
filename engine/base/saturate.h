// Sums and differences of amounts that come from outside: they stop at the ends of their type.
#pragma once

#include <algorithm>
#include <concepts>
#include <cstdint>
#include <limits>

namespace engine {

constexpr int SaturatedSum(int a, int b) {
  return static_cast<int>(
      std::clamp<std::int64_t>(std::int64_t{a} + b, std::numeric_limits<int>::min(), std::numeric_limits<int>::max()));
}

template <std::signed_integral T>
constexpr T SaturatedDifference(T a, T b) {
  T difference;
  if (!__builtin_sub_overflow(a, b, &difference)) return difference;
  return a < b ? std::numeric_limits<T>::min() : std::numeric_limits<T>::max();
}

}  // namespace engine

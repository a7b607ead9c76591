// Choices among many.
#pragma once

#include <iterator>
#include <ranges>

#include "game/base/math_utils.h"

namespace game::LinqUtils {

// Any element, each as likely; the type's default value when there is none.
template <std::ranges::forward_range T>
std::ranges::range_value_t<T> RandomAt(const T& values) {
  auto count = std::ranges::distance(values);
  if (count == 0) return {};
  return *std::ranges::next(std::ranges::begin(values), MathUtils::RandomNumber(0, static_cast<int>(count) - 1));
}

}  // namespace game::LinqUtils

// Comparisons of measured values, digests of texts, and the shape of the screen.
#pragma once

#include <string>
#include <string_view>

#include "game/base/names.h"

namespace game::CorvaneUtils {

std::string ToMd5(std::string_view source);  // 32 hexadecimal digits, lower case

// Equal once rounded to two decimals (three for IsEqualsFloat2), in single precision.
bool IsEqualsFloat(float a, float b);
bool IsEqualsFloat2(float a, float b);
inline bool IsEqualsDouble(double a, double b) {
  return IsEqualsFloat(static_cast<float>(a), static_cast<float>(b));
}

bool IsVerticalLongScreen(int width, int height);

}  // namespace game::CorvaneUtils

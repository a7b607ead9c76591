#include "game/base/numbers/rounding.h"

#include <cmath>
#include <limits>

namespace game::KWMath {
namespace {

// `whole` has no fraction. What int cannot hold becomes its nearest value, and what is no number 0.
int ToInt(double whole) {
  constexpr int least = std::numeric_limits<int>::min(), most = std::numeric_limits<int>::max();
  if (whole != whole) return 0;
  return whole <= least ? least : whole >= most ? most : static_cast<int>(whole);
}

}  // namespace

int RoundToInt(float value) {
  return ToInt(std::round(static_cast<double>(value)));
}

int RoundDecimalToInt(Decimal value) {
  return value.Round(0, Halves::AwayFromZero).ToInt();
}

int FloorToInt(float value) {
  return ToInt(std::floor(value));
}

int CeilToInt(float value) {
  return ToInt(std::ceil(value));
}

float Pow(float base, float exponent) {
  return static_cast<float>(std::pow(static_cast<double>(base), static_cast<double>(exponent)));
}

Decimal Pow(Decimal base, Decimal exponent) {
  return Decimal(std::pow(base.ToDouble(), exponent.ToDouble()));
}

}  // namespace game::KWMath

// Rounding, limits and powers as every rule, record and display of the game computes them: halves go away from zero.
#pragma once

#include <concepts>
#include <cstddef>
#include <initializer_list>
#include <iterator>
#include <stdexcept>
#include <type_traits>

#include "engine/base/decimal.h"
#include "game/base/names.h"

namespace game::KWMath {

// The exact value of the float decides, not the decimal text it came from. Beyond int's range: its nearest end.
int RoundToInt(float value);
int RoundDecimalToInt(Decimal value);  // raises an OverflowError beyond int's range
int FloorToInt(float value);
int CeilToInt(float value);

float Pow(float base, float exponent);
Decimal Pow(Decimal base, Decimal exponent);  // in double precision, 15 significant digits kept

constexpr int Abs(int value) {
  return value < 0 ? static_cast<int>(0u - static_cast<unsigned>(value)) : value;
}

// What a bound may be: the value's own type, or one that widens to it (so not 0.5f for an int).
template <class Bound, class T>
concept BoundOf = std::same_as<std::common_type_t<T, Bound>, T>;

// `min` up to and including `min`, `max` from `max` on; with the bounds swapped, values up to `min` still give `min`.
template <class T>
constexpr T Clamp(const T& value, const BoundOf<T> auto& min, const BoundOf<T> auto& max) {
  const T low = min, high = max;
  return !(value > low) ? low : value < high ? value : high;
}

template <class T>
constexpr T Clamp01(const T& value) {
  return Clamp(value, 0, 1);
}

// Of equal elements the last one, whose scale then shows in a Decimal's text. An empty list raises std::out_of_range.
template <class Values>
constexpr auto Max(const Values& values) {
  auto at = std::begin(values), end = std::end(values);
  if (at == end) throw std::out_of_range("Max of nothing");
  auto result = *at;
  while (++at != end) {
    if (result <= *at) result = *at;
  }
  return result;
}

template <class Values>
constexpr auto Min(const Values& values) {
  auto at = std::begin(values), end = std::end(values);
  if (at == end) throw std::out_of_range("Min of nothing");
  auto result = *at;
  while (++at != end) {
    if (!(result < *at)) result = *at;
  }
  return result;
}

template <class T>
constexpr T Max(std::initializer_list<T> values) {
  return Max<std::initializer_list<T>>(values);
}
template <class T>
constexpr T Min(std::initializer_list<T> values) {
  return Min<std::initializer_list<T>>(values);
}

template <class T>
constexpr T Max(const T& a, const std::type_identity_t<T>& b) {
  return a <= b ? b : a;
}
template <class T>
constexpr T Min(const T& a, const std::type_identity_t<T>& b) {
  return a < b ? a : b;
}

}  // namespace game::KWMath

// Amounts of the game: exact numbers in base ten.
#pragma once

#include <algorithm>
#include <compare>
#include <concepts>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <type_traits>

#include "engine/base/number_text.h"

namespace engine {

enum class Halves { ToEven, AwayFromZero };

// A whole number below 2^96 with a sign, divided by 10^scale, scale 0 to 28. 1.0 equals 1, but keeps its scale for
// texts: sums have the larger scale of the two, products the sum of both; a quotient has as few digits as hold it.
//
// A result with more digits than fit is rounded, halves to even, in the last digit kept; one that is too large raises
// an OverflowError. There is no negative zero. std::min, std::max and std::hash work as for any number.
//
//   Decimal damage = attack * 1.5_d;
//   int shown = damage.Round(0, Halves::AwayFromZero).ToInt();
class Decimal {
 public:
  constexpr Decimal() = default;
  template <std::integral T>
  requires(!std::same_as<T, bool> && sizeof(T) <= 8) constexpr Decimal(T value)
      : low_(static_cast<std::uint64_t>(value)), high_(value < 0 ? -32 : 0) {}

  // The 7 and the 15 leading digits of the number, halves to even.
  explicit Decimal(float value);
  explicit Decimal(double value);

  constexpr int Scale() const { return static_cast<int>(high_ & 31); }
  constexpr int Sign() const { return high_ < 0 ? -1 : low_ != 0 || high_ >= 32; }

  friend constexpr Decimal operator+(Decimal a, Decimal b) {
    if (a.Scale() != b.Scale()) return AddScaled(a, b);
    Decimal sum;
    bool carry = __builtin_add_overflow(a.low_, b.low_, &sum.low_);
    sum.high_ = a.high_ + (b.high_ & ~31) + carry * 32;
    return IsShort(sum.high_, 5) ? sum : Add(a, b);
  }

  friend constexpr Decimal operator-(Decimal a, Decimal b) {
    if (a.Scale() != b.Scale()) return AddScaled(a, -b);
    Decimal difference;
    bool borrow = __builtin_sub_overflow(a.low_, b.low_, &difference.low_);
    difference.high_ = a.high_ - (b.high_ & ~31) - borrow * 32;
    return IsShort(difference.high_, 5) ? difference : Add(a, -b);
  }

  friend constexpr Decimal operator*(Decimal a, Decimal b) {
    int scale = a.Scale() + b.Scale();
    auto x = static_cast<std::int64_t>(a.low_), y = static_cast<std::int64_t>(b.low_);
    bool areShort = a.high_ >> 5 == x >> 63 && b.high_ >> 5 == y >> 63;
    if (areShort && scale <= maxScale) {
      Int128 digits = static_cast<Int128>(x) * y;
      if (IsShort(static_cast<std::int64_t>(digits >> 64))) return Decimal(digits, scale);
    }
    return Multiply(a, b);
  }

  // By zero: a DivisionByZero.
  friend Decimal operator/(Decimal a, Decimal b);
  friend Decimal operator%(Decimal a, Decimal b);  // has the sign of `a`

  constexpr Decimal operator-() const { return Decimal(-Digits(), Scale()); }
  constexpr Decimal operator+() const { return *this; }

  constexpr Decimal& operator+=(Decimal other) { return *this = *this + other; }
  constexpr Decimal& operator-=(Decimal other) { return *this = *this - other; }
  constexpr Decimal& operator*=(Decimal other) { return *this = *this * other; }
  Decimal& operator/=(Decimal other) { return *this = *this / other; }
  Decimal& operator%=(Decimal other) { return *this = *this % other; }

  friend constexpr bool operator==(Decimal a, Decimal b) { return (a <=> b) == 0; }
  friend constexpr std::weak_ordering operator<=>(Decimal a, Decimal b) {
    if (a.Scale() == b.Scale()) return a.Digits() <=> b.Digits();
    if (int x = a.Sign(), y = b.Sign(); x != y || x == 0) return x <=> y;
    return CompareScaled(a, b);
  }

  constexpr Decimal Abs() const { return high_ < 0 ? -*this : *this; }

  // To at most `digits` digits behind the point (0 to 28).
  Decimal Round(int digits = 0, Halves halves = Halves::ToEven) const;
  Decimal Floor() const;
  Decimal Ceiling() const;
  Decimal Truncate() const;

  // What stands behind the point is cut off; beyond the type's range: an OverflowError.
  int ToInt() const;
  std::int64_t ToInt64() const;

  double ToDouble() const;
  float ToFloat() const { return static_cast<float>(ToDouble()); }

  std::size_t Hash() const;

 private:
  __extension__ using Int128 = __int128;
  static constexpr int maxScale = 28;

  constexpr Decimal(Int128 digits, int scale)
      : low_(static_cast<std::uint64_t>(digits)), high_(static_cast<std::int64_t>(digits >> 64) * 32 + scale) {}

  constexpr Int128 Digits() const { return static_cast<Int128>(high_ >> 5) << 64 | low_; }

  // Whether the upper word of digits, moved up by `shift`, is that of a number below 2^95. The slow functions look
  // closely at what is above.
  static constexpr bool IsShort(std::int64_t high, int shift = 0) {
    return (static_cast<std::uint64_t>(high) + (std::uint64_t{1} << (31 + shift))) >> (32 + shift) == 0;
  }

  // Of two scales: up to 9 digits more always fit.
  static constexpr std::int64_t smallPowers[] = {1,      10,      100,      1000,      10000,
                                                 100000, 1000000, 10000000, 100000000, 1000000000};

  static constexpr Decimal AddScaled(Decimal a, Decimal b) {
    if (a.Scale() > b.Scale()) std::swap(a, b);
    int more = b.Scale() - a.Scale();
    if (more <= 9) {
      Int128 digits = a.Digits() * smallPowers[more] + b.Digits();
      if (IsShort(static_cast<std::int64_t>(digits >> 64))) return Decimal(digits, b.Scale());
    }
    return Add(a, b);
  }

  static constexpr std::weak_ordering CompareScaled(Decimal a, Decimal b) {
    if (a.Scale() > b.Scale()) return 0 <=> CompareScaled(b, a);
    int more = b.Scale() - a.Scale();
    return more <= 9 ? a.Digits() * smallPowers[more] <=> b.Digits() : Compare(a, b);
  }

  // For every case, however large.
  static Decimal Add(Decimal a, Decimal b);
  static Decimal Multiply(Decimal a, Decimal b);
  static std::weak_ordering Compare(Decimal a, Decimal b);

  friend struct DecimalParts;
  friend consteval Decimal operator""_d(const char* digits);

  // The signed digits, their high part moved up to leave five bits for the scale.
  std::uint64_t low_ = 0;
  std::int64_t high_ = 0;
};

static_assert(sizeof(Decimal) == 16 && std::is_trivially_copyable_v<Decimal>);

class DivisionByZero : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

// 0.05_d is exactly that; what cannot be held exactly does not compile.
consteval Decimal operator""_d(const char* digits) {
  __extension__ __int128 number = 0;
  int scale = -1;
  for (; *digits; ++digits) {
    if (*digits == '\'') continue;
    if (*digits == '.') {
      scale = 0;
      continue;
    }
    if (*digits < '0' || *digits > '9') throw "only digits and a point";
    number = number * 10 + (*digits - '0');
    if (scale >= 0) ++scale;
    if (number >> 96 || scale > Decimal::maxScale) throw "too many digits";
  }
  return Decimal(number, scale < 0 ? 0 : scale);
}

// With its scale: "1.50", "-0.05", "0.00". Never an exponent.
std::string NumberText(Decimal value);

// White space around, a sign before or behind, group separators in the integer part; no exponent.
// clang-format off
template <> Decimal ReadNumber<Decimal>(std::string_view text);
template <> std::optional<Decimal> TryReadNumber<Decimal>(std::string_view text);
// clang-format on

}  // namespace engine

template <>
struct std::hash<engine::Decimal> {
  std::size_t operator()(engine::Decimal value) const { return value.Hash(); }
};

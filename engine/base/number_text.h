// The one place where numbers become text and text becomes numbers: '.' is the decimal point whatever the locale.
#pragma once

#include <concepts>
#include <cstdint>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>

namespace engine {

// A text that does not have the form asked for.
class FormatError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

// A number that does not fit the type asked for.
class OverflowError : public std::runtime_error {
 public:
  using std::runtime_error::runtime_error;
};

std::string SignedText(std::int64_t value, int minimumDigits);
std::string UnsignedText(std::uint64_t value, int minimumDigits);

// Plain digits, filled up with zeros to `minimumDigits`: NumberText(7, 2) is "07", NumberText(-7, 2) is "-07".
template <std::integral T>
requires(!std::same_as<T, bool>) std::string NumberText(T value, int minimumDigits = 1) {
  if constexpr (std::signed_integral<T>)
    return SignedText(value, minimumDigits);
  else
    return UnsignedText(value, minimumDigits);
}

// The shortest text that reads back as the same number. Whole numbers are plain digits (1734500000000.0 is
// "1734500000000"); an exponent appears only from 1e21 on and below 1e-5. Also "NaN", "Infinity", "-Infinity".
std::string NumberText(double value);
std::string NumberText(float value);

std::string GroupedText(std::int64_t value);        // 1234567 is "1,234,567"
std::string FixedText(double value, int decimals);  // halves away from zero: FixedText(0.125, 2) is "0.13"
std::string HexText(std::uint64_t value, int minimumDigits = 1);  // lower case

// Strict readers. Integers: white space around, a sign, digits, nothing else. Floating point: also group separators in
// the integer part, a fraction, an exponent, "Infinity", "-Infinity", "NaN". bool: "true" or "false" in any letter
// case, white space around. Any other text raises a FormatError, an integer out of range an OverflowError. T: bool,
// int, unsigned, std::int64_t, std::uint64_t, float, double.
template <class T>
T ReadNumber(std::string_view text);

// The same rules, without errors: nothing when the text does not convert.
template <class T>
std::optional<T> TryReadNumber(std::string_view text);

// clang-format off
template <> bool ReadNumber<bool>(std::string_view text);
template <> int ReadNumber<int>(std::string_view text);
template <> unsigned ReadNumber<unsigned>(std::string_view text);
template <> std::int64_t ReadNumber<std::int64_t>(std::string_view text);
template <> std::uint64_t ReadNumber<std::uint64_t>(std::string_view text);
template <> float ReadNumber<float>(std::string_view text);
template <> double ReadNumber<double>(std::string_view text);

template <> std::optional<bool> TryReadNumber<bool>(std::string_view text);
template <> std::optional<int> TryReadNumber<int>(std::string_view text);
template <> std::optional<unsigned> TryReadNumber<unsigned>(std::string_view text);
template <> std::optional<std::int64_t> TryReadNumber<std::int64_t>(std::string_view text);
template <> std::optional<std::uint64_t> TryReadNumber<std::uint64_t>(std::string_view text);
template <> std::optional<float> TryReadNumber<float>(std::string_view text);
template <> std::optional<double> TryReadNumber<double>(std::string_view text);
// clang-format on

}  // namespace engine

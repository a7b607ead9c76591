/*
 * Converts numbers to text and back, independent of the locale. Floating numbers are first split
 * into their shortest digits and an exponent, from which the plain, scientific and fixed forms are
 * put together. Reading goes through the ReadInto overloads, which report an Outcome; ReadOrRaise
 * turns a failure into an exception and ReadIfNumber into an empty optional. Integers that are out
 * of range fail, while floating numbers become infinity or zero.
 */
#include "engine/base/number_text.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>

namespace engine {
namespace {

// The shortest digits that stand for a number, and where its point lies: 0.`digits` * 10^`exponent`.
struct Digits {
  std::string digits;
  int exponent = 0;
  bool isNegative = false;
};

// 1234.5 is printed as 1.2345e+03, which gives the digits 12345 and the exponent 3 + 1 = 4,
// because the point moves from behind the first digit to before it. The sign is kept apart, so the
// digits can be rounded and padded without regard to it.
template <class T>
Digits ShortestDigits(T value) {
  char buffer[40];
  std::to_chars_result end =
      std::to_chars(buffer, buffer + sizeof buffer, std::abs(value), std::chars_format::scientific);
  const char* mark = std::find(buffer, end.ptr, 'e');
  Digits result;
  result.isNegative = std::signbit(value);
  for (const char* c = buffer; c != mark; ++c) {
    if (*c != '.') result.digits += *c;
  }
  int exponent = 0;
  // from_chars accepts a minus but no plus, so a plus is stepped over.
  std::from_chars(mark[1] == '+' ? mark + 2 : mark + 1, end.ptr, exponent);
  result.exponent = exponent + 1;
  return result;
}

// The point lies before, behind or within the digits. Digits 5 with exponent -1 give 0.05, digits
// 12 with exponent 4 give 1200, and digits 125 with exponent 2 give 12.5.
std::string PlainText(const Digits& number) {
  std::string text(number.isNegative ? "-" : "");
  int count = static_cast<int>(number.digits.size());
  if (number.exponent <= 0) return text + "0." + std::string(-number.exponent, '0') + number.digits;
  if (number.exponent >= count) return text + number.digits + std::string(number.exponent - count, '0');
  return text + number.digits.substr(0, number.exponent) + "." + number.digits.substr(number.exponent);
}

template <class T>
std::string FloatingText(T value) {
  if (std::isnan(value)) return "NaN";
  if (std::isinf(value)) return value > 0 ? "Infinity" : "-Infinity";
  // Negative zero also compares equal to 0 and so loses its sign.
  if (value == 0) return "0";
  Digits number = ShortestDigits(value);
  // The exponent here is one above the scientific one. 0.00001 has -4 and stays plain, 0.000001
  // has -5 and does not; 1e20 is still written out, 1e21 becomes 1E+21.
  if (number.exponent > -5 && number.exponent <= 21) return PlainText(number);
  std::string text(number.isNegative ? "-" : "");
  text += number.digits[0];
  if (number.digits.size() > 1) text += "." + number.digits.substr(1);
  int exponent = number.exponent - 1;
  return text + (exponent < 0 ? "E-" : "E+") + NumberText(std::abs(exponent), 2);
}

bool IsDigit(char c) {
  return c >= '0' && c <= '9';
}

std::string_view WithoutBlanks(std::string_view text) {
  auto isBlank = [](char c) { return c == ' ' || (c >= '\t' && c <= '\r'); };
  while (!text.empty() && isBlank(text.front())) text.remove_prefix(1);
  while (!text.empty() && isBlank(text.back())) text.remove_suffix(1);
  return text;
}

enum class Outcome { Read, NoNumber, TooLarge };

template <std::integral T>
Outcome ReadInto(std::string_view text, T& value) {
  text = WithoutBlanks(text);
  bool isNegative = !text.empty() && text.front() == '-';
  if (!text.empty() && (isNegative || text.front() == '+')) text.remove_prefix(1);
  if (text.empty()) return Outcome::NoNumber;

  std::uint64_t size = 0;
  bool isTooLarge = false;
  // The loop goes on after an overflow, because a later character that is no digit still makes the
  // text NoNumber instead of TooLarge.
  for (char c : text) {
    if (!IsDigit(c)) return Outcome::NoNumber;
    isTooLarge |= __builtin_mul_overflow(size, 10u, &size);
    isTooLarge |= __builtin_add_overflow(size, static_cast<unsigned>(c - '0'), &size);
  }
  std::uint64_t largest = std::numeric_limits<T>::max();
  // A signed type reaches one further below zero: 2147483648 is allowed for an int behind a minus.
  // For an unsigned type only -0 passes, and -1 is TooLarge.
  if (isNegative) largest = std::signed_integral<T> ? largest + 1 : 0;
  // Negating in unsigned arithmetic is defined even for the smallest integer. On TooLarge the
  // value is meaningless, and the callers here drop it.
  value = static_cast<T>(isNegative ? 0 - size : size);
  return size <= largest && !isTooLarge ? Outcome::Read : Outcome::TooLarge;
}

// Only the two words count, in any case; 1 and 0 are refused. Setting the bit 0x20 turns a capital
// letter into its small one.
template <>
Outcome ReadInto(std::string_view text, bool& value) {
  text = WithoutBlanks(text);
  auto is = [&](std::string_view word) {
    return text.size() == word.size() &&
           std::equal(text.begin(), text.end(), word.begin(), [](char a, char b) { return (a | 0x20) == b; });
  };
  value = is("true");
  return value || is("false") ? Outcome::Read : Outcome::NoNumber;
}

template <std::floating_point T>
Outcome ReadInto(std::string_view text, T& value) {
  text = WithoutBlanks(text);
  if (text == "NaN" || text == "Infinity" || text == "-Infinity") {
    value = text == "NaN" ? std::numeric_limits<T>::quiet_NaN() : std::numeric_limits<T>::infinity();
    if (text[0] == '-') value = -value;
    return Outcome::Read;
  }

  // Copy the number without its group separators, checking its form on the way.
  std::string plain;
  plain.reserve(text.size());
  std::size_t i = 0;
  // The plus is not copied, since from_chars would refuse it.
  if (i < text.size() && (text[i] == '+' || text[i] == '-')) {
    if (text[i] == '-') plain += '-';
    ++i;
  }
  std::size_t digits = 0;
  long magnitude = 0;  // the place of the first digit that is not 0, to tell too large from too small
  bool isSignificant = false;
  // Commas may stand anywhere behind the first digit and before the point; the size of the groups
  // is not checked, so 1,23 reads as 123.
  for (; i < text.size() && (IsDigit(text[i]) || (text[i] == ',' && digits > 0)); ++i) {
    if (text[i] == ',') continue;
    plain += text[i];
    ++digits;
    isSignificant = isSignificant || text[i] != '0';
    if (isSignificant) ++magnitude;
  }
  if (i < text.size() && text[i] == '.') {
    plain += text[i++];
    for (; i < text.size() && IsDigit(text[i]); ++i, ++digits) {
      plain += text[i];
      isSignificant = isSignificant || text[i] != '0';
      // Zeros directly behind the point push the first significant digit down: 123 has magnitude
      // 3, 0.5 has 0 and 0.001 has -2.
      if (!isSignificant) --magnitude;
    }
  }
  if (digits == 0) return Outcome::NoNumber;
  if (i < text.size() && (text[i] == 'e' || text[i] == 'E')) {
    std::string_view exponent = text.substr(i + 1);
    bool isDown = exponent.starts_with('-');
    if (isDown || exponent.starts_with('+')) exponent.remove_prefix(1);
    if (exponent.empty() || !std::all_of(exponent.begin(), exponent.end(), IsDigit)) return Outcome::NoNumber;
    plain.append(isDown ? "e-" : "e").append(exponent);
    long shift = std::numeric_limits<int>::max();
    std::from_chars(exponent.data(), exponent.data() + exponent.size(), shift);
    magnitude += isDown ? -shift : shift;
    i = text.size();
  }
  if (i != text.size()) return Outcome::NoNumber;
  std::from_chars_result result = std::from_chars(plain.data(), plain.data() + plain.size(), value);
  // from_chars reports too large and too small alike and leaves the value alone, so the magnitude
  // decides. 1e400 has 1 + 400 and becomes infinity, 0.001e-400 has -2 - 400 and becomes 0, both
  // with the sign of the text.
  if (result.ec == std::errc::result_out_of_range) {
    value = std::copysign(magnitude > 0 ? std::numeric_limits<T>::infinity() : T(0), plain[0] == '-' ? T(-1) : T(1));
  }
  return Outcome::Read;
}

template <class T>
T ReadOrRaise(std::string_view text) {
  T value{};
  Outcome outcome = ReadInto(text, value);
  if (outcome == Outcome::Read) return value;
  // Keeps the message short when the text is long.
  std::string shown(text.substr(0, 40));
  if (outcome == Outcome::TooLarge) throw OverflowError("The number '" + shown + "' does not fit its type.");
  throw FormatError("'" + shown + (std::is_same_v<T, bool> ? "' is neither true nor false." : "' is not a number."));
}

template <class T>
std::optional<T> ReadIfNumber(std::string_view text) {
  T value{};
  return ReadInto(text, value) == Outcome::Read ? std::optional<T>(value) : std::nullopt;
}

}  // namespace

std::string UnsignedText(std::uint64_t value, int minimumDigits) {
  // The largest value has 20 digits, and to_chars writes no terminator.
  char buffer[20];
  char* end = std::to_chars(buffer, buffer + sizeof buffer, value).ptr;
  std::string text(std::max<std::ptrdiff_t>(0, minimumDigits - (end - buffer)), '0');
  return text.append(buffer, end);
}

std::string SignedText(std::int64_t value, int minimumDigits) {
  if (value >= 0) return UnsignedText(static_cast<std::uint64_t>(value), minimumDigits);
  // The smallest integer has no positive counterpart in its own type, so it is negated as
  // unsigned. The minus is not counted in minimumDigits: -5 with 2 digits is -05.
  return "-" + UnsignedText(0 - static_cast<std::uint64_t>(value), minimumDigits);
}

std::string NumberText(double value) {
  return FloatingText(value);
}
std::string NumberText(float value) {
  return FloatingText(value);
}

std::string GroupedText(std::int64_t value) {
  std::string text = NumberText(value);
  // Goes from the right, so inserting does not move the places still to come. The bound keeps a
  // comma from following the minus: -123456 gets one at 4 and stops at 1, giving -123,456.
  for (int i = static_cast<int>(text.size()) - 3; i > (value < 0 ? 1 : 0); i -= 3) text.insert(i, 1, ',');
  return text;
}

std::string FixedText(double value, int decimals) {
  if (!std::isfinite(value)) return NumberText(value);
  Digits number = value == 0 ? Digits{"0", 1} : ShortestDigits(value);
  int kept = number.exponent + decimals;  // digits that remain
  if (kept < static_cast<int>(number.digits.size())) {
    // With kept at 0 the first digit alone decides: 0.05 with 1 decimal rounds up to 0.1. Below 0
    // the number is too small to round up.
    bool isUp = kept >= 0 && number.digits[kept] >= '5';
    number.digits.resize(std::max(kept, 0));
    int i = kept - 1;
    for (; isUp && i >= 0; --i) {
      isUp = number.digits[i] == '9';
      number.digits[i] = isUp ? '0' : static_cast<char>(number.digits[i] + 1);
    }
    // The carry ran through all kept digits. 9.99 with 1 decimal goes from 99 to 00, then to 100
    // with exponent 2, which gives 10.0.
    if (isUp) {
      number.digits.insert(number.digits.begin(), '1');
      ++number.exponent;
    }
  }
  // A number that was rounded to nothing shows no minus: -0.04 with 1 decimal is 0.0.
  number.isNegative = number.isNegative && number.digits.find_first_not_of('0') != std::string::npos;
  if (number.exponent < 1) {  // digits from the ones on
    number.digits.insert(0, 1 - number.exponent, '0');
    number.exponent = 1;
  }
  // Pads with zeros when there are fewer digits than asked for, and cuts the surplus one that a
  // carry leaves.
  number.digits.resize(number.exponent + decimals, '0');
  std::string text = (number.isNegative ? "-" : "") + number.digits.substr(0, number.exponent);
  return decimals > 0 ? text + "." + number.digits.substr(number.exponent) : text;
}

std::string HexText(std::uint64_t value, int minimumDigits) {
  // 64 bits are at most 16 hexadecimal digits, which to_chars writes in small letters.
  char buffer[16];
  char* end = std::to_chars(buffer, buffer + sizeof buffer, value, 16).ptr;
  std::string text(std::max<std::ptrdiff_t>(0, minimumDigits - (end - buffer)), '0');
  return text.append(buffer, end);
}

// clang-format off
template <> bool ReadNumber(std::string_view text) { return ReadOrRaise<bool>(text); }
// Types differ when a number is out of range: 4294967296 as unsigned raises an OverflowError,
// while 1e999 as a double is read as infinity.
template <> int ReadNumber(std::string_view text) { return ReadOrRaise<int>(text); }
template <> unsigned ReadNumber(std::string_view text) { return ReadOrRaise<unsigned>(text); }
template <> std::int64_t ReadNumber(std::string_view text) { return ReadOrRaise<std::int64_t>(text); }
template <> std::uint64_t ReadNumber(std::string_view text) { return ReadOrRaise<std::uint64_t>(text); }
template <> float ReadNumber(std::string_view text) { return ReadOrRaise<float>(text); }
template <> double ReadNumber(std::string_view text) { return ReadOrRaise<double>(text); }

// Here -1 as unsigned and a text that is no number both give nullopt; a caller who has to tell
// them apart needs ReadNumber.
template <> std::optional<bool> TryReadNumber(std::string_view text) { return ReadIfNumber<bool>(text); }
template <> std::optional<int> TryReadNumber(std::string_view text) { return ReadIfNumber<int>(text); }
template <> std::optional<unsigned> TryReadNumber(std::string_view text) { return ReadIfNumber<unsigned>(text); }
template <> std::optional<std::int64_t> TryReadNumber(std::string_view text) { return ReadIfNumber<std::int64_t>(text); }
template <> std::optional<std::uint64_t> TryReadNumber(std::string_view text) { return ReadIfNumber<std::uint64_t>(text); }
template <> std::optional<float> TryReadNumber(std::string_view text) { return ReadIfNumber<float>(text); }
template <> std::optional<double> TryReadNumber(std::string_view text) { return ReadIfNumber<double>(text); }
// clang-format on

}  // namespace engine

/*
 * Calculates with decimals made of a whole number below 2^96, a sign and a scale, the count of
 * digits behind the point, up to 28. The operations split a Decimal into DecimalParts, work on the
 * digits without the sign and join the result again. Sums and products are formed exactly in the
 * 192 bits of a Wide, and Fit brings them back to 96 bits by rounding off digits at the end;
 * division finds its digits in steps. Ties go to the even neighbour unless Round is told
 * otherwise. A result too large before the point raises an OverflowError.
 */
#include "engine/base/decimal.h"

#include <array>
#include <bit>
#include <charconv>
#include <cmath>
#include <utility>

namespace engine {

__extension__ using UInt128 = unsigned __int128;

// What the functions of this file see of a Decimal.
struct DecimalParts {
  UInt128 digits;
  int scale;
  bool negative;

  explicit DecimalParts(Decimal value)
      : digits(static_cast<UInt128>(value.Abs().Digits())), scale(value.Scale()), negative(value.Sign() < 0) {}

  static Decimal Join(UInt128 digits, int scale, bool negative) {
    // Zero loses its sign here, as -0 is 0 for integers; so 1 - 1 needs no special case in Add.
    auto number = static_cast<Decimal::Int128>(digits);
    return Decimal(negative ? -number : number, scale);
  }
};

namespace {

constexpr int MAX_SCALE = 28;
// About 7.9 * 10^28: numbers of 28 digits fit, those of 29 in part.
constexpr UInt128 MAX_DIGITS = (UInt128{1} << 96) - 1;

constexpr auto POWERS_OF_TEN = [] {
  std::array<UInt128, MAX_SCALE + 1> powers{1};
  for (std::size_t i = 1; i < powers.size(); ++i) powers[i] = powers[i - 1] * 10;
  return powers;
}();

// What may be multiplied by 10^i and still fit.
constexpr auto LARGEST_FOR = [] {
  std::array<UInt128, 20> limits{};
  // Rounded down, so a number strictly below limit i has room for i more digits, whatever they
  // are. The steps in operator/ depend on that.
  for (std::size_t i = 0; i < limits.size(); ++i) limits[i] = MAX_DIGITS / POWERS_OF_TEN[i];
  return limits;
}();

[[noreturn]] void RaiseOverflow() {
  throw OverflowError("The number is too large for a decimal.");
}

// A number below 2^192, the least word first: the product of two numbers below 2^96.
using Wide = std::array<std::uint64_t, 3>;

Wide Product(UInt128 a, UInt128 b) {
  // Long multiplication in words of 64 bits. Both factors must be below 2^96: then their upper
  // words are below 2^32, the cross products and the carry fit into `middle`, and the top word
  // does not overflow.
  auto aLow = static_cast<std::uint64_t>(a), aHigh = static_cast<std::uint64_t>(a >> 64);
  auto bLow = static_cast<std::uint64_t>(b), bHigh = static_cast<std::uint64_t>(b >> 64);
  UInt128 low = static_cast<UInt128>(aLow) * bLow;
  UInt128 middle = static_cast<UInt128>(aLow) * bHigh + static_cast<UInt128>(aHigh) * bLow + (low >> 64);
  return {static_cast<std::uint64_t>(low), static_cast<std::uint64_t>(middle),
          aHigh * bHigh + static_cast<std::uint64_t>(middle >> 64)};
}

Wide Sum(const Wide& a, const Wide& b) {
  Wide result;
  UInt128 carry = 0;
  for (std::size_t i = 0; i < 3; ++i) {
    // 128 bits hold two words and the carry; what is above the lower 64 is the next carry.
    carry += static_cast<UInt128>(a[i]) + b[i];
    result[i] = static_cast<std::uint64_t>(carry);
    carry >>= 64;
  }
  return result;
}

// `larger` must not be below `smaller`, or the result wraps round; Add asks IsLess first.
Wide Difference(const Wide& larger, const Wide& smaller) {
  Wide result;
  bool borrow = false;
  for (std::size_t i = 0; i < 3; ++i) {
    result[i] = larger[i] - smaller[i] - borrow;
    // Equal words have nothing to spare, so a borrow from below passes on to the next word.
    borrow = larger[i] < smaller[i] || (borrow && larger[i] == smaller[i]);
  }
  return result;
}

bool IsLess(const Wide& a, const Wide& b) {
  // The least word comes first, so the comparison has to run from the back.
  return std::lexicographical_compare(a.rbegin(), a.rend(), b.rbegin(), b.rend());
}

// Long division from the top word down: the quotient replaces `number`, the rest is returned.
std::uint64_t DivideBy(Wide& number, std::uint64_t divisor) {
  std::uint64_t rest = 0;
  for (std::size_t i = 3; i-- > 0;) {
    // Such a word has the quotient 0 and is itself the rest, which saves a division of 128 bits.
    if (rest == 0 && number[i] < divisor) {
      rest = std::exchange(number[i], std::uint64_t{0});
      continue;
    }
    // The rest is smaller than the divisor, so the quotient of both words together fits in 64
    // bits.
    UInt128 part = static_cast<UInt128>(rest) << 64 | number[i];
    number[i] = static_cast<std::uint64_t>(part / divisor);
    rest = static_cast<std::uint64_t>(part % divisor);
  }
  return rest;
}

// Whether a quotient that left this rest is raised by one.
template <class T>
bool RoundsUp(T rest, T divisor, bool lostMore, bool isOdd) {
  // Compares with the missing part instead of doubling the rest, which might not fit in 64 bits
  // when the divisor is 10^19. Rest 5 of 10 is a tie: 2.5 becomes 2, 3.5 becomes 4, but 2.5 with
  // more lost behind it becomes 3.
  T missing = divisor - rest;
  return rest > missing || (rest == missing && (lostMore || isOdd));
}

// Drops the last digits.
Wide Shorten(Wide number, int digits) {
  bool lost = false;
  std::uint64_t rest = 0, divisor = 1;
  // 10^19 is the largest power of ten in 64 bits, so 21 digits go in steps of 19 and 2. The last
  // rest decides the rounding; `lost` remembers whether an earlier one, of lower digits, was not
  // zero.
  while (digits > 0) {
    lost |= rest != 0;
    int step = std::min(digits, 19);
    divisor = static_cast<std::uint64_t>(POWERS_OF_TEN[static_cast<std::size_t>(step)]);
    rest = DivideBy(number, divisor);
    digits -= step;
  }
  if (RoundsUp(rest, divisor, lost, number[0] & 1)) number = Sum(number, {1, 0, 0});
  return number;
}

// With as many digits as fit.
Decimal Fit(const Wide& number, int scale, bool negative) {
  int drop = std::max(0, scale - MAX_SCALE);
  int bits = number[2] ? 192 - std::countl_zero(number[2]) : 128 - std::countl_zero(number[1]);
  // A first guess from the length in bits: 117 bits give 20 * 1233 / 4096 = 6 digits to drop. If
  // that is too few, the loop goes on from there.
  if (bits > 97) drop = std::max(drop, (bits - 97) * 1233 / 4096);  // times log10(2): never too many
  for (;; ++drop) {
    // Only digits behind the point can be given up.
    if (drop > scale) RaiseOverflow();
    // Starts from the full number at each try, so that the result is rounded once. Rounding up can
    // itself carry beyond 96 bits; then another digit goes.
    Wide kept = drop > 0 ? Shorten(number, drop) : number;
    if (kept[2] == 0 && kept[1] >> 32 == 0)
      return DecimalParts::Join(static_cast<UInt128>(kept[1]) << 64 | kept[0], scale - drop, negative);
  }
}

// Adds one in the last digit.
void RoundUp(UInt128& digits, int& scale) {
  // Above the largest number there is no room for one more, so a digit behind the point is given
  // up for it.
  if (digits < MAX_DIGITS) {
    ++digits;
  } else {
    if (scale == 0) RaiseOverflow();
    digits = MAX_DIGITS / 10 + 1;  // ...0335 and at least a half more: ...034
    --scale;
  }
}

// Takes the last digits off while they are zeros. A number that ends in n of them is a multiple of 2^n.
template <class T>
void DropZeros(T& digits, int& scale, int leastScale) {
  if constexpr (sizeof(T) > 8) {
    // A multiple of 10^8 ends in eight zero bits; this cheap test comes before the costly
    // remainder of 128 bits.
    while (scale >= leastScale + 8 && (digits & 0xFF) == 0 && digits % 100'000'000 == 0 && digits != 0) {
      digits /= 100'000'000;
      scale -= 8;
    }
  }
  // Zero passes each test and ends at `leastScale`.
  while (scale > leastScale && (digits & 1) == 0 && digits % 10 == 0) {
    digits /= 10;
    --scale;
  }
}

Decimal WithoutZeros(UInt128 digits, int scale, bool negative, int leastScale) {
  // Remainders of 64 bits are much cheaper, so a number that fits into one word is handled as
  // such.
  if (digits >> 64) {
    DropZeros(digits, scale, leastScale);
  } else {
    auto word = static_cast<std::uint64_t>(digits);
    DropZeros(word, scale, leastScale);
    digits = word;
  }
  return DecimalParts::Join(digits, scale, negative);
}

// A decimal text split up; nothing when it is none.
struct DigitText {
  std::string digits;  // without group separators
  std::size_t whole;   // how many of them stand before the point
  bool negative;
};

bool IsWhite(char c) {
  return c == ' ' || (c >= '\t' && c <= '\r');
}

std::optional<DigitText> SplitText(std::string_view text) {
  auto trim = [&] {
    while (!text.empty() && IsWhite(text.front())) text.remove_prefix(1);
    while (!text.empty() && IsWhite(text.back())) text.remove_suffix(1);
  };
  auto isSign = [](char c) { return c == '-' || c == '+'; };
  trim();
  DigitText result{};
  // The sign may stand in front or behind, not both. Blanks are allowed before a sign at the end:
  // "5 -" is read, "- 5" is not.
  if (!text.empty() && isSign(text.front())) {
    result.negative = text.front() == '-';
    text.remove_prefix(1);
  } else if (!text.empty() && isSign(text.back())) {
    result.negative = text.back() == '-';
    text.remove_suffix(1);
    trim();
  }
  bool isFraction = false;
  // Commas are skipped from the first digit up to the point, without a look at their distances:
  // "1,2,3" is 123. An exponent is refused.
  for (char c : text) {
    if (c >= '0' && c <= '9') {
      result.digits += c;
      if (!isFraction) ++result.whole;
    } else if (c == '.' && !isFraction) {
      isFraction = true;
    } else if (c != ',' || isFraction || result.digits.empty()) {
      return std::nullopt;
    }
  }
  if (result.digits.empty()) return std::nullopt;
  return result;
}

Decimal FromDigits(const DigitText& text) {
  UInt128 number = 0;
  std::size_t used = 0;
  // Takes digits up to the 28th behind the point, or until the next one would lead beyond 96 bits.
  for (; used < text.digits.size() && used < text.whole + MAX_SCALE; ++used) {
    UInt128 next = number * 10 + static_cast<unsigned>(text.digits[used] - '0');
    if (next > MAX_DIGITS) break;
    number = next;
  }
  // A digit before the point was left over, and it cannot be rounded away.
  if (used < text.whole) RaiseOverflow();
  int scale = static_cast<int>(used - text.whole);
  if (used < text.digits.size()) {
    // The first unused digit is the rest, and the ones behind it settle a tie. In "0.", 27 zeros
    // and "15" the 1 is taken and the 5 is a tie; 1 is odd, so it becomes 2.
    bool lostMore = text.digits.find_first_not_of('0', used + 1) != std::string::npos;
    if (RoundsUp(text.digits[used] - '0', 10, lostMore, number & 1)) RoundUp(number, scale);
  }
  return DecimalParts::Join(number, scale, text.negative);
}

// The leading digits of a binary number, without zeros at the end.
Decimal FromBinary(double value, int count) {
  if (!std::isfinite(value)) RaiseOverflow();
  int exponent = 0;
  // frexp gives a fraction from 0.5 to below 1, or 0; times 2^53 it is a whole number without
  // loss.
  auto mantissa = static_cast<std::uint64_t>(std::ldexp(std::frexp(std::fabs(value), &exponent), 53));

  // Numbers of usual size, in whole numbers: value = mantissa / 2^bits, and 22 digits more still fit.
  int scale = count - 1 - ((exponent - 1) * 1233 >> 12), bits = 53 - exponent;  // 1233 / 4096: log10(2)
  if (scale > 0 && scale <= 22) {
    auto scaledBy = [&](int digits) { return mantissa * POWERS_OF_TEN[static_cast<std::size_t>(digits)]; };
    // The estimated scale can be one too high. For 0.1 and 15 digits the exponent is -3 and the
    // scale 16; 0.1 * 10^16 reaches 10^15, so 15 is taken. The digits 10^14 then lose their zeros,
    // and 1 at scale 1 remains.
    if (scaledBy(scale) >> bits >= POWERS_OF_TEN[static_cast<std::size_t>(count)]) --scale;
    UInt128 one = UInt128{1} << bits, digits = scaledBy(scale) >> bits;
    if (RoundsUp(scaledBy(scale) & (one - 1), one, false, digits & 1)) ++digits;
    return WithoutZeros(digits, scale, value < 0, 0);
  }

  char text[32];
  // Very large and very small numbers, and those without places to spare, are rounded by the
  // library in the form "1.234e+20".
  char* end = std::to_chars(text, std::end(text), std::fabs(value), std::chars_format::scientific, count - 1).ptr;
  char* mark = std::find(text, end, 'e');
  // from_chars accepts a minus sign but no plus, so the plus is stepped over.
  std::from_chars(mark + (mark[1] == '+' ? 2 : 1), end, exponent);
  text[1] = text[0];  // in place of the point
  std::uint64_t number = 0;
  std::from_chars(text + 1, mark, number);

  scale = count - 1 - exponent;
  if (scale < -MAX_SCALE) RaiseOverflow();
  UInt128 power = POWERS_OF_TEN[static_cast<std::size_t>(std::max(-scale, 0))];
  // A negative scale became the power that multiplies. Tiny numbers have a scale above 28; Fit
  // drops the surplus, which may leave zero.
  DecimalParts kept(Fit(Product(number, power), std::max(scale, 0), value < 0));
  return WithoutZeros(kept.digits, kept.scale, kept.negative, 0);
}

}  // namespace

Decimal Decimal::Add(Decimal left, Decimal right) {
  DecimalParts a(left), b(right);
  // The number with fewer places is the one scaled up: 1.5 + 2.25 is 150 + 225 = 375 at scale 2.
  // Zeros at the end stay, so 1.50 + 2.5 is 4.00.
  if (a.scale > b.scale) std::swap(a, b);
  Wide x = Product(a.digits, POWERS_OF_TEN[static_cast<std::size_t>(b.scale - a.scale)]), y = Product(b.digits, 1);
  if (a.negative == b.negative) return Fit(Sum(x, y), b.scale, a.negative);
  // With different signs the smaller magnitude is taken from the larger, whose sign the result
  // has.
  return IsLess(x, y) ? Fit(Difference(y, x), b.scale, b.negative) : Fit(Difference(x, y), b.scale, a.negative);
}

Decimal Decimal::Multiply(Decimal left, Decimal right) {
  DecimalParts a(left), b(right);
  // The scales can add up to 56; Fit reduces them to 28 at most.
  return Fit(Product(a.digits, b.digits), a.scale + b.scale, a.negative != b.negative);
}

std::weak_ordering Decimal::Compare(Decimal left, Decimal right) {
  DecimalParts a(left), b(right);
  int scale = std::max(a.scale, b.scale);
  Wide x = Product(a.digits, POWERS_OF_TEN[static_cast<std::size_t>(scale - a.scale)]);
  Wide y = Product(b.digits, POWERS_OF_TEN[static_cast<std::size_t>(scale - b.scale)]);
  if (x == y) return std::weak_ordering::equivalent;
  return IsLess(x, y) != a.negative ? std::weak_ordering::less : std::weak_ordering::greater;
}

Decimal operator/(Decimal left, Decimal right) {
  DecimalParts a(left), b(right);
  if (b.digits == 0) throw DivisionByZero("A decimal was divided by zero.");
  bool negative = a.negative != b.negative;
  // Zeros are not dropped below this scale: 4.00 / 2 stays 2.00.
  int scale = a.scale - b.scale, leastScale = std::max(scale, 0);
  UInt128 quotient = a.digits / b.digits, rest = a.digits - quotient * b.digits;
  int longestStep = b.digits >> 64 ? 9 : 19;  // rest * 10^step must fit
  int step = 2;                               // at first: most quotients that end do so soon
  // Long division, several digits at a time. A negative scale has to be raised to 0 even without a
  // rest: 10 / 0.5 starts as 10 / 5 = 2 at scale -1 and becomes 20.
  while ((rest != 0 || scale < 0) && scale < MAX_SCALE) {
    step = std::min(step, rest == 0 ? -scale : MAX_SCALE - scale);
    while (step > 1 && quotient >= LARGEST_FOR[static_cast<std::size_t>(step)]) --step;
    UInt128 power = POWERS_OF_TEN[static_cast<std::size_t>(step)], more = rest * power / b.digits;
    UInt128 next = quotient * power + more;
    // Happens at a step of 1 alone, as longer steps were limited by LARGEST_FOR. Quotient and rest
    // still belong together, so the rounding below is right.
    if (next > MAX_DIGITS) break;
    quotient = next;
    rest = rest * power - more * b.digits;
    scale += step;
    step = longestStep;
  }
  if (scale < 0) RaiseOverflow();
  if (rest != 0 && RoundsUp(rest, b.digits, false, quotient & 1)) RoundUp(quotient, scale);
  return WithoutZeros(quotient, scale, negative, leastScale);
}

Decimal operator%(Decimal left, Decimal right) {
  DecimalParts a(left), b(right);
  if (b.digits == 0) throw DivisionByZero("A decimal was divided by zero.");
  // Also secures the next branch: with a divisor larger than `left`, scaling it up might not fit.
  if (left.Abs() < right.Abs()) return left;
  if (a.scale >= b.scale)  // the divisor is the smaller one: it fits at that scale too
    return DecimalParts::Join(a.digits % (b.digits * POWERS_OF_TEN[static_cast<std::size_t>(a.scale - b.scale)]),
                              a.scale, a.negative);
  UInt128 rest = a.digits % b.digits;
  // Nine digits at a time keep the product below 2^128. For 7 % 0.4: 7 % 4 = 3, then 30 % 4 = 2,
  // which is 0.2 at scale 1.
  for (int more = b.scale - a.scale; more > 0; more -= 9)
    rest = rest * POWERS_OF_TEN[static_cast<std::size_t>(std::min(more, 9))] % b.digits;
  return DecimalParts::Join(rest, b.scale, a.negative);
}

namespace {

enum class Direction { ToNearestEven, AwayFromHalf, ToZero, Down, Up };

Decimal RoundTo(Decimal value, int digits, Direction direction) {
  DecimalParts parts(value);
  // No zeros are added: 1.5 rounded to three places stays 1.5.
  if (parts.scale <= digits) return value;
  UInt128 divisor = POWERS_OF_TEN[static_cast<std::size_t>(parts.scale - digits)];
  UInt128 quotient = parts.digits / divisor, rest = parts.digits % divisor;
  bool raise = false;
  switch (direction) {
    case Direction::ToNearestEven:
      raise = RoundsUp(rest, divisor, false, quotient & 1);
      break;
    case Direction::AwayFromHalf:
      // Calling the quotient odd raises ties in magnitude: 2.5 becomes 3 and -2.5 becomes -3.
      raise = RoundsUp(rest, divisor, false, true);
      break;
    case Direction::ToZero:
      break;
    case Direction::Down:
      // The quotient has no sign, so going down enlarges it for negative numbers: -1.2 becomes -2,
      // whereas Up gives -1.
      raise = rest != 0 && parts.negative;
      break;
    case Direction::Up:
      raise = rest != 0 && !parts.negative;
      break;
  }
  // At least one digit was dropped, so there is room for the one that is added.
  return DecimalParts::Join(quotient + raise, digits, parts.negative);
}

}  // namespace

Decimal Decimal::Round(int digits, Halves halves) const {
  if (digits < 0 || digits > MAX_SCALE) throw std::out_of_range("A decimal has 0 to 28 digits behind the point.");
  return RoundTo(*this, digits, halves == Halves::ToEven ? Direction::ToNearestEven : Direction::AwayFromHalf);
}

Decimal Decimal::Floor() const {
  return RoundTo(*this, 0, Direction::Down);
}
Decimal Decimal::Ceiling() const {
  return RoundTo(*this, 0, Direction::Up);
}
Decimal Decimal::Truncate() const {
  return RoundTo(*this, 0, Direction::ToZero);
}

std::int64_t Decimal::ToInt64() const {
  Int128 whole = Truncate().Digits();
  // The cast changes a number that does not fit, so the comparison finds it. The fraction is gone
  // by now: -2.9 gives -2.
  if (whole != static_cast<std::int64_t>(whole)) throw OverflowError("The decimal is too large for an integer.");
  return static_cast<std::int64_t>(whole);
}

int Decimal::ToInt() const {
  std::int64_t whole = ToInt64();
  if (whole != static_cast<int>(whole)) throw OverflowError("The decimal is too large for an integer.");
  return static_cast<int>(whole);
}

// More digits would bring out the binary error: 0.1f as a double is 0.100000001490116, but with 7
// digits it is 0.1.
Decimal::Decimal(float value) : Decimal(FromBinary(static_cast<double>(value), 7)) {}
Decimal::Decimal(double value) : Decimal(FromBinary(value, 15)) {}

double Decimal::ToDouble() const {
  DecimalParts parts(*this);
  // 10^19 is 5^19 * 2^19, and 5^19 needs 45 bits, so a double holds it exactly.
  if (parts.digits >> 53 == 0 && parts.scale <= 19) {  // both are exact as doubles: their quotient is rounded once
    double quotient =
        static_cast<double>(static_cast<std::uint64_t>(parts.digits)) /
        static_cast<double>(static_cast<std::uint64_t>(POWERS_OF_TEN[static_cast<std::size_t>(parts.scale)]));
    return parts.negative ? -quotient : quotient;
  }
  // Other numbers would be rounded more than once in a division; from_chars rounds once, from the
  // exact text.
  std::string text = NumberText(*this);
  double result = 0;
  std::from_chars(text.data(), text.data() + text.size(), result);
  return result;
}

std::size_t Decimal::Hash() const {
  DecimalParts parts(*this);
  // Equal numbers must have equal hashes: 1.50 and 1.5 both become 15 at scale 1.
  Decimal plain = WithoutZeros(parts.digits, parts.scale, parts.negative, 0);
  std::uint64_t mixed = plain.low_ ^ static_cast<std::uint64_t>(plain.high_) * 0x9E3779B97F4A7C15u;
  return static_cast<std::size_t>((mixed ^ mixed >> 32) * 0xD6E8FEB86659FD93u);
}

std::string NumberText(Decimal value) {
  DecimalParts parts(value);
  // Enough for 29 digits, the point and the sign.
  char text[32];
  char* at = std::end(text);
  // Writes from the back until a digit stands before the point: 5 at scale 3 gives '5', '0', '0',
  // the point and '0', read as "0.005".
  for (int written = 0; parts.digits != 0 || written <= parts.scale; ++written) {
    if (written == parts.scale && written > 0) *--at = '.';
    *--at = static_cast<char>('0' + static_cast<int>(parts.digits % 10));
    parts.digits /= 10;
  }
  if (parts.negative) *--at = '-';
  return {at, std::end(text)};
}

template <>
std::optional<Decimal> TryReadNumber<Decimal>(std::string_view text) {
  // A number that is too large is answered like a text that is none.
  try {
    std::optional<DigitText> digits = SplitText(text);
    return digits ? std::optional(FromDigits(*digits)) : std::nullopt;
  } catch (const OverflowError&) {
    return std::nullopt;
  }
}

template <>
Decimal ReadNumber<Decimal>(std::string_view text) {
  std::optional<DigitText> digits = SplitText(text);
  if (!digits) throw FormatError("This is no decimal number: \"" + std::string(text) + "\"");
  // An OverflowError passes through to the caller: the text is a number then, but too large.
  return FromDigits(*digits);
}

}  // namespace engine

/*
 * Checks decimal arithmetic that is exact up to 96 bits of digits and 28 decimals. Most results
 * are compared as text, because equality ignores trailing zeros while the text shows the scale. A
 * table of cases, run through one function that turns an operation into its text or "overflow",
 * covers the broad range; the tests after it pin down parsing, conversion and failures. The static
 * assertions also require literals and operators to work while compiling.
 */
#include "engine/base/decimal.h"

#include <gtest/gtest.h>

#include <cmath>
#include <fstream>
#include <sstream>

#include "tools/folders.h"

namespace engine {
namespace {

static_assert(1.50_d == 1.5_d && (1.50_d).Scale() == 2);
static_assert(100 * 1.2_d - 20 == 100);
static_assert(-0.5_d < 0 && 0 < 0.0000000001_d);

std::string Outcome(const std::string& operation, const std::string& left, const std::string& right) {
  auto decimal = [](const std::string& text) { return ReadNumber<Decimal>(text); };
  try {
    // Handled before the operands are read as decimals, because the decimal reader refuses
    // exponents, which a binary number may be written with.
    if (operation == "fromdouble") return NumberText(Decimal(std::stod(left)));
    // Reading stands inside the try block, so an operand that is too large also counts as
    // "overflow".
    Decimal a = decimal(left);
    if (operation == "+") return NumberText(a + decimal(right));
    if (operation == "-") return NumberText(a - decimal(right));
    if (operation == "*") return NumberText(a * decimal(right));
    if (operation == "/") return NumberText(a / decimal(right));
    if (operation == "%") return NumberText(a % decimal(right));
    if (operation == "?") {
      Decimal b = decimal(right);
      // Equal values need equal hashes whatever their scale, as 1.5 and 1.50. The reverse is
      // expected too, so two different values in a case must not collide.
      EXPECT_EQ(a == b, a.Hash() == b.Hash()) << left << " " << right;
      return a < b ? "<" : a > b ? ">" : "=";
    }
    if (operation == "even") return NumberText(a.Round(std::stoi(right)));
    if (operation == "away") return NumberText(a.Round(std::stoi(right), Halves::AwayFromZero));
    if (operation == "floor") return NumberText(a.Floor());
    if (operation == "ceiling") return NumberText(a.Ceiling());
    if (operation == "double") return std::to_string(a.ToDouble());
  } catch (const OverflowError&) {
    return "overflow";
  }
  return "unknown operation " + operation;
}

TEST(Decimal, AgreesWithWholeNumberArithmetic) {
  // The variable puts another table in place of the one in the source folder.
  const char* file = std::getenv("DECIMAL_CASES");
  std::ifstream cases(file ? file : SourcePath("tests/engine/base/decimal_cases.txt"));
  int count = 0, wrong = 0;
  for (std::string line; std::getline(cases, line);) {
    if (line.starts_with('#')) continue;
    std::istringstream words(line);
    std::string operation, left, right, expected;
    // Four words are read from each line, so an operation with one operand still needs some word
    // in the place of the right one.
    words >> operation >> left >> right >> expected;
    // Outcome writes doubles with std::to_string, so the expected value takes the same path and
    // both are compared to six decimals.
    if (operation == "double") expected = std::to_string(std::stod(expected));
    std::string outcome = Outcome(operation, left, right);
    // The first 19 mismatches are printed; later ones are only counted.
    if (outcome != expected && ++wrong < 20) ADD_FAILURE() << line << "\n  gave " << outcome;
    ++count;
  }
  EXPECT_EQ(wrong, 0);
  // Without this a missing or empty table would pass, with no case read and none wrong.
  EXPECT_GT(count, 1000);
}

TEST(Decimal, ReadsTexts) {
  // Texts are trimmed, commas may group whole digits, and the sign may stand behind. In the
  // third-last case, rounding to 28 decimals would need the digits 79228162514264337593543950336,
  // one more than fit, so 27 decimals are kept.
  for (auto [text, expected] : std::initializer_list<std::pair<const char*, const char*>>{
           {"0.05", "0.05"},
           {" -1,234.50\t", "-1234.50"},
           {"12-", "-12"},
           {"+.5", "0.5"},
           {"5.", "5"},
           {"-0.00", "0.00"},
           {"0.00000000000000000000000000005", "0.0000000000000000000000000000"},  // halves to even
           {"0.00000000000000000000000000015", "0.0000000000000000000000000002"},
           {"7.92281625142643375935439503355", "7.922816251426433759354395034"},
           {"79228162514264337593543950335.4", "79228162514264337593543950335"},
       })
    EXPECT_EQ(NumberText(ReadNumber<Decimal>(text)), expected) << text;
  for (const char* text : {"", " ", "-", ".", "1e-3", "1.2.3", "--1", "-1-", "1.2,3", ",1", "0x1", "1 2", "一"}) {
    EXPECT_THROW(ReadNumber<Decimal>(text), FormatError) << text;
    EXPECT_FALSE(TryReadNumber<Decimal>(text)) << text;
  }
  // Both are beyond the largest value: the half in the second rounds to the even neighbour, which
  // is one too many. The throwing reader tells overflow from bad form, the other gives nothing for
  // either.
  for (const char* text : {"79228162514264337593543950336", "79228162514264337593543950335.5"}) {
    EXPECT_THROW(ReadNumber<Decimal>(text), OverflowError) << text;
    EXPECT_FALSE(TryReadNumber<Decimal>(text)) << text;
  }
}

TEST(Decimal, BecomesAnInteger) {
  EXPECT_EQ((2.9_d).ToInt(), 2);
  EXPECT_EQ((-2.9_d).ToInt(), -2);
  EXPECT_EQ((2147483647.99_d).ToInt(), 2147483647);
  // The fraction is cut off before the range is checked, so this still fits. The smallest int is
  // written as a difference because 2147483648 is no int literal.
  EXPECT_EQ((-2147483648.99_d).ToInt(), -2147483647 - 1);
  EXPECT_THROW((2147483648_d).ToInt(), OverflowError);
  EXPECT_THROW((-2147483649_d).ToInt(), OverflowError);
  EXPECT_EQ((9223372036854775807.5_d).ToInt64(), 9223372036854775807);
  EXPECT_THROW((9223372036854775808_d).ToInt64(), OverflowError);
  EXPECT_EQ(NumberText(Decimal(18446744073709551615u)), "18446744073709551615");
}

TEST(Decimal, KeepsTheLeadingDigitsOfBinaryNumbers) {
  // A float keeps seven significant digits and a double fifteen, so 16777216 becomes 16777220.
  EXPECT_EQ(NumberText(Decimal(0.1f)), "0.1");
  EXPECT_EQ(NumberText(Decimal(16777216.0f)), "16777220");
  EXPECT_EQ(NumberText(Decimal(1234567.5f)), "1234568");
  EXPECT_EQ(NumberText(Decimal(1 / 3.0f)), "0.3333333");
  EXPECT_EQ(NumberText(Decimal(-1 / 3.0)), "-0.333333333333333");
  EXPECT_EQ(Decimal(-0.0), 0);
  EXPECT_THROW(Decimal(8e28), OverflowError);
  EXPECT_THROW(Decimal(std::nan("")), OverflowError);
  EXPECT_EQ((0.1_d).ToFloat(), 0.1f);
}

TEST(Decimal, RefusesWhatHasNoResult) {
  Decimal largest = 79228162514264337593543950335_d;
  EXPECT_THROW(largest + 1, OverflowError);
  EXPECT_THROW(-largest - 1, OverflowError);
  EXPECT_THROW(largest * 1.1_d, OverflowError);
  // The sum has no room for decimals, so 0.4 is rounded away, while adding a whole 1 overflows.
  EXPECT_EQ(largest + 0.4_d, largest);
  EXPECT_THROW(1 / Decimal(), DivisionByZero);
  EXPECT_THROW(1 % 0.00_d, DivisionByZero);
  EXPECT_THROW((1.5_d).Round(-1), std::out_of_range);
}

}  // namespace
}  // namespace engine

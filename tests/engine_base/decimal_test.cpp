/*
 * Checks decimal arithmetic against a table in a text file whose lines hold an operation, two
 * operands and the expected text. Outcome carries out one line and gives its result as text, or
 * "overflow" if OverflowError was thrown, and the test compares the strings.
 */
#include "engine/base/decimal.h"

#include <gtest/gtest.h>

#include <fstream>
#include <sstream>

namespace engine {
namespace {

static_assert(1.50_d == 1.5_d && (1.50_d).Scale() == 2);
static_assert(100 * 1.2_d - 20 == 100);
static_assert(-0.5_d < 0 && 0 < 0.0000000001_d);

std::string Outcome(const std::string& operation, const std::string& left, const std::string& right) {
  auto decimal = [](const std::string& text) { return ReadNumber<Decimal>(text); };
  try {
    if (operation == "fromdouble") return NumberText(Decimal(std::stod(left)));
    Decimal a = decimal(left);
    if (operation == "+") return NumberText(a + decimal(right));
    if (operation == "-") return NumberText(a - decimal(right));
    if (operation == "*") return NumberText(a * decimal(right));
    if (operation == "/") return NumberText(a / decimal(right));
    if (operation == "%") return NumberText(a % decimal(right));
    if (operation == "?") {
      Decimal b = decimal(right);
      // Equal amounts must hash alike whatever their scale, and unequal ones in the table must
      // hash apart.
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
  const char* file = std::getenv("DECIMAL_CASES");
  std::ifstream cases(file ? file : SOURCE_DIR "/tests/engine_base/decimal_cases.txt");
  int count = 0, wrong = 0;
  for (std::string line; std::getline(cases, line);) {
    if (line.starts_with('#')) continue;
    std::istringstream words(line);
    std::string operation, left, right, expected;
    // Four words are read whatever the operation, so one with a single operand still needs
    // something in the place of right.
    words >> operation >> left >> right >> expected;
    // Both sides get the six decimals of to_string, so 0.1 in the table becomes 0.100000.
    if (operation == "double") expected = std::to_string(std::stod(expected));
    std::string outcome = Outcome(operation, left, right);
    // Counts every mismatch but prints just the first 19.
    if (outcome != expected && ++wrong < 20) ADD_FAILURE() << line << "\n  gave " << outcome;
    ++count;
  }
  EXPECT_EQ(wrong, 0);
  // A missing or cut-off table would otherwise pass with nothing compared.
  EXPECT_GT(count, 1000);
}

}  // namespace
}  // namespace engine

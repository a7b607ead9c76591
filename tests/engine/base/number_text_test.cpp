/*
 * Holds the text form of numbers in both directions: writing through NumberText, FixedText,
 * GroupedText and HexText, reading through ReadNumber and TryReadNumber. Writing is compared with
 * exact strings, and one round trip joins the two directions. Reading tells two failures apart:
 * FormatError for text that is no number of the wanted kind, OverflowError for an integer that its
 * type cannot hold. The tests share no state and can run in any order.
 */
#include "engine/base/number_text.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>

namespace engine {
namespace {

TEST(NumberText, WritesNumbersAsStoredTextsNeedThem) {
  EXPECT_EQ(NumberText(1734500000000.0), "1734500000000");
  EXPECT_EQ(NumberText(1.0), "1");
  EXPECT_EQ(NumberText(-0.0), "0");
  EXPECT_EQ(NumberText(0.1), "0.1");
  EXPECT_EQ(NumberText(-1234.5), "-1234.5");
  // Plain digits reach down to 0.00001 and up to 1e20; beyond them the text turns to an exponent
  // with a sign and at least two digits, as in 1.2E-06 and 1E+21.
  EXPECT_EQ(NumberText(0.00001), "0.00001");
  EXPECT_EQ(NumberText(0.0000012), "1.2E-06");
  EXPECT_EQ(NumberText(1e20), "100000000000000000000");
  EXPECT_EQ(NumberText(1e21), "1E+21");
  // Widened to double this value would be 0.10000000149011612, so the digits have to be chosen at
  // float precision.
  EXPECT_EQ(NumberText(0.1f), "0.1");
  EXPECT_EQ(NumberText(std::numeric_limits<double>::infinity()), "Infinity");
  EXPECT_EQ(NumberText(std::numeric_limits<std::int64_t>::min()), "-9223372036854775808");
  EXPECT_EQ(NumberText(std::numeric_limits<std::uint64_t>::max()), "18446744073709551615");
  // The second argument is the least number of digits. The sign does not count: -7 with 2 digits
  // becomes "-07", three characters.
  EXPECT_EQ(NumberText(7, 3), "007");
  EXPECT_EQ(NumberText(-7, 2), "-07");
  EXPECT_EQ(GroupedText(1234567), "1,234,567");
  EXPECT_EQ(GroupedText(-123456), "-123,456");
  EXPECT_EQ(HexText(255, 4), "00ff");
}

TEST(NumberText, RoundsHalvesAwayFromZero) {
  EXPECT_EQ(FixedText(0.125, 2), "0.13");
  // The double nearest to -2.675 lies slightly nearer to zero, so rounding its exact binary value
  // would give -2.67. The expected -2.68 follows from the decimal digits that NumberText would
  // show.
  EXPECT_EQ(FixedText(-2.675, 2), "-2.68");
  EXPECT_EQ(FixedText(9.996, 2), "10.00");
  EXPECT_EQ(FixedText(0.5, 0), "1");
  // The sign goes away when nothing but zeros is left.
  EXPECT_EQ(FixedText(-0.004, 2), "0.00");
  EXPECT_EQ(FixedText(12, 1), "12.0");
  EXPECT_EQ(FixedText(0.0004, 3), "0.000");
}

TEST(NumberText, ReadsBackWhatItWrites) {
  // The extremes and a value that needs 17 digits. 9007199254740993 is 2^53 + 1, which the
  // compiler has already rounded to a neighbouring double.
  for (double value : {5e-324, 1.7976931348623157e308, 0.30000000000000004, -123456.789e-7, 9007199254740993.0}) {
    EXPECT_EQ(ReadNumber<double>(NumberText(value)), value);
  }
  for (float value : {1.17549435e-38f, 3.4028235e38f, 0.3f, 16777217.0f}) {
    EXPECT_EQ(ReadNumber<float>(NumberText(value)), value);
  }
}

TEST(ReadNumber, IsStrictWithIntegers) {
  EXPECT_EQ(ReadNumber<int>(" \t+12 "), 12);
  EXPECT_EQ(ReadNumber<int>("-2147483648"), std::numeric_limits<int>::min());
  EXPECT_EQ(ReadNumber<std::int64_t>("3000000000"), 3000000000);
  // A minus before zero is in range even for an unsigned type, while -1 below counts as overflow
  // and not as a wrong format.
  EXPECT_EQ(ReadNumber<std::uint64_t>("-0"), 0u);
  // Points, exponents and thousands separators are refused here, although the same forms are read
  // as floating point further down.
  for (const char* text : {"", " ", "-", "+-1", "12.0", "1e3", "1,000", "0x10", "1 2", "null"}) {
    EXPECT_THROW(ReadNumber<int>(text), FormatError) << text;
    EXPECT_FALSE(TryReadNumber<std::uint64_t>(text)) << text;
  }
  EXPECT_THROW(ReadNumber<int>("3000000000"), OverflowError);
  EXPECT_THROW(ReadNumber<int>("-2147483649"), OverflowError);
  EXPECT_THROW(ReadNumber<std::uint64_t>("-1"), OverflowError);
  EXPECT_THROW(ReadNumber<std::int64_t>("99999999999999999999999"), OverflowError);
}

TEST(ReadNumber, TakesFloatingPointInAllItsForms) {
  EXPECT_EQ(ReadNumber<double>("1,000.5"), 1000.5);
  EXPECT_EQ(ReadNumber<double>(" +1e3 "), 1000);
  EXPECT_EQ(ReadNumber<double>("-.5E+1"), -5);
  EXPECT_EQ(ReadNumber<double>("12."), 12);
  EXPECT_EQ(ReadNumber<float>("-Infinity"), -std::numeric_limits<float>::infinity());
  EXPECT_TRUE(std::isnan(ReadNumber<double>("NaN")));
  // Unlike integers, floating point does not throw when the value is too large: it becomes
  // infinity.
  EXPECT_EQ(ReadNumber<double>("1e999"), std::numeric_limits<double>::infinity());
  // The exponent itself exceeds 32 bits, so it must be limited while it is read. The result is
  // zero, whatever its sign.
  EXPECT_EQ(ReadNumber<double>("-0.000001e-99999999999999"), 0);
  // A comma may stand between digits before the point, as in "1,000.5", but neither first nor
  // after the point.
  for (const char* text : {"", ".", "1.0,0", ",5", "1e", "1e+", "1e+-2", "1.5.2", "inf", "nan", "0x1p3", "1f"}) {
    EXPECT_THROW(ReadNumber<double>(text), FormatError) << text;
  }
}

TEST(ReadNumber, TakesOnlyTheTwoWordsAsBoolean) {
  EXPECT_TRUE(ReadNumber<bool>("TRUE"));
  EXPECT_FALSE(ReadNumber<bool>(" False "));
  for (const char* text : {"", "1", "0", "null", "yes", "tru"})
    EXPECT_THROW(ReadNumber<bool>(text), FormatError) << text;
}

}  // namespace
}  // namespace engine

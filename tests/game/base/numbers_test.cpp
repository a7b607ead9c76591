/*
 * Fixes the edge cases of the number helpers: rounding of halves, crossed bounds, ties, powers,
 * weighted draws and angles. Decimal results are often compared as text, because 1.0 and 1.00 are
 * equal as numbers and only the text shows which of them came back.
 */
#include <gtest/gtest.h>

#include <climits>
#include <vector>

#include "engine/base/number_text.h"
#include "game/base/numbers/chance.h"
#include "game/base/numbers/digits.h"
#include "game/base/numbers/motion.h"
#include "game/base/numbers/rounding.h"

namespace game {
namespace {

TEST(KWMath, HalvesGoAwayFromZero) {
  struct Case {
    float value;
    int rounded;
  };
  // 0.49999997 is the largest float below a half: adding a half and cutting would make it 1.
  for (auto [value, rounded] : {Case{2.5f, 3}, Case{-2.5f, -3}, Case{0.5f, 1}, Case{-0.5f, -1}, Case{1.49f, 1},
                                Case{2.4999f, 2}, Case{0.49999997f, 0}, Case{3e9f, INT_MAX}}) {
    // Floats too large for an int end at INT_MAX; the decimal version below throws instead.
    EXPECT_EQ(KWMath::RoundToInt(value), rounded) << value;
  }
  EXPECT_EQ(KWMath::RoundDecimalToInt(-0.5_d), -1);
  EXPECT_EQ(KWMath::RoundDecimalToInt(12.5_d), 13);
  EXPECT_THROW(KWMath::RoundDecimalToInt(2147483647.5_d), OverflowError);
}

TEST(KWMath, ClampKeepsItsOrderOfTests) {
  EXPECT_EQ(KWMath::Clamp(5, 1, 10), 5);
  // The lower bound is tested first: 5 is below 10 and gives 10, while 15 passes that test and is
  // cut to 1.
  EXPECT_EQ(KWMath::Clamp(5, 10, 1), 10);
  EXPECT_EQ(KWMath::Clamp(15, 10, 1), 1);
  // Comparisons with NaN are false, so a plain value < min would let it through.
  EXPECT_EQ(KWMath::Clamp(NAN, 2, 3), 2);
  // A value equal to the upper bound gives back the bound, with the bound's scale.
  EXPECT_EQ(NumberText(KWMath::Clamp(1.50_d, 0, 1.5_d)), "1.5");
  EXPECT_EQ(KWMath::Clamp01(-0.5_d), 0);
}

TEST(KWMath, OfEqualAmountsTheLastCounts) {
  EXPECT_EQ(NumberText(KWMath::Max({1.0_d, 1.00_d, 0.5_d})), "1.00");
  EXPECT_EQ(NumberText(KWMath::Min({1.0_d, 1.00_d, 2_d})), "1.00");
  EXPECT_EQ(NumberText(KWMath::Max(1.0_d, 1.00_d)), "1.00");
  EXPECT_EQ(KWMath::Min(std::vector{3, 1, 2}), 1);
  EXPECT_THROW(KWMath::Max(std::vector<int>()), std::out_of_range);
}

TEST(KWMath, PowersOfAmountsKeepFifteenDigits) {
  EXPECT_EQ(NumberText(KWMath::Pow(1.2_d, 0)), "1");
  EXPECT_EQ(NumberText(KWMath::Pow(1.2_d, 3)), "1.728");
  EXPECT_EQ(NumberText(KWMath::Pow(1.2_d, 17)), "22.1861110674044");
  EXPECT_THROW(KWMath::Pow(10_d, 29_d), OverflowError);
  // INT_MIN has no positive counterpart in an int, so it comes back still negative.
  EXPECT_EQ(KWMath::Abs(INT_MIN), INT_MIN);
}

TEST(MathUtils, DrawsOnlyWhatHasWeight) {
  for (int i = 0; i < 100; ++i) {
    // Weights of zero or less are never drawn, which leaves index 2; with no positive weight the
    // answer is -1.
    EXPECT_EQ(MathUtils::GetRandomIndex(std::vector{0, 0, 5, -3}), 2);
    EXPECT_FALSE(MathUtils::GetBoolWithWeight(0));
    EXPECT_TRUE(MathUtils::GetBoolWithWeight(1));
  }
  EXPECT_EQ(MathUtils::GetRandomIndex(std::vector{-3, 0}), -1);
  EXPECT_EQ(MathUtils::GetRandomIndex({}), -1);
  int drawn[3] = {};
  for (int i = 0; i < 4000; ++i) ++drawn[MathUtils::GetRandomIndex(std::vector{1, 0, 3})];
  // A weight of 1 in 4 makes 1000 of 4000 draws; the margin of 200 is about seven standard
  // deviations.
  EXPECT_NEAR(drawn[0], 1000, 200);
  EXPECT_EQ(LinqUtils::RandomAt(std::vector<int>()), 0);
  EXPECT_EQ(LinqUtils::RandomAt(std::vector{7}), 7);
}

TEST(MathUtils, MeasuresAnglesFromAbove) {
  // Height is ignored: seen in x and z, (1, 0) to (0, 2) is a quarter turn. The sign gives the
  // direction, and a vector without length in that plane gives 0.
  EXPECT_FLOAT_EQ(MathUtils::AngleVec2({1, 5, 0}, {0, -3, 2}), 90);
  EXPECT_FLOAT_EQ(MathUtils::AngleVec2({0, 0, 3}, {4, 0, 4}), -45);
  EXPECT_EQ(MathUtils::AngleVec2({0, 9, 0}, {1, 0, 0}), 0);
  EXPECT_EQ(MathUtils::GetDigit(0), 1);
  EXPECT_EQ(MathUtils::GetDigit(999), 3);
  EXPECT_EQ(MathUtils::GetDigit(1000), 4);
}

}  // namespace
}  // namespace game

/*
 * Checks easing curves, functions of a start, an end and a progress value, found by name or by
 * enum member. Exact values pin the ends and the points where a curve changes its formula; a
 * second test runs named curves over another range to catch a start or end that is left out of the
 * formula.
 */
#include "engine/base/easing.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

TEST(Easing, CurvesKeepTheirValuesAtEndsAndSeams) {
  struct Case {
    const char* curve;
    float value, expected;
  };
  // Linear clamps its progress, so 1.5 gives 1, while easeInQuad does not and gives 4 at 2. The
  // exponential curves miss their ends by 2^-10. The bounce touches 1 at 1/2.75, and 0.75 and
  // 0.984375 are the low points between later touches.
  for (auto [curve, value, expected] : {
           Case{"linear", 1.5f, 1.0f},
           Case{"easeInExpo", 0, 0.0009765625f},
           Case{"easeOutExpo", 1, 0.9990234375f},
           Case{"easeInElastic", 0, 0},
           Case{"easeOutElastic", 1, 1},
           Case{"easeOutBounce", 0.36363637f, 1},
           Case{"easeOutBounce", 0.54545456f, 0.75f},
           Case{"easeOutBounce", 0.95454544f, 0.984375f},
           Case{"easeOutBounce", 1, 1},
           Case{"easeInOutQuad", 0.5f, 0.5f},
           Case{"easeInOutCubic", 0.75f, 0.9375f},
           Case{"easeInOutBack", 0.5f, 0.5f},
           Case{"easeInQuad", 2, 4},
       }) {
    EXPECT_FLOAT_EQ(EaseType::FindEasing(curve)(0, 1, value), expected) << curve << " at " << value;
  }
  // An unknown name gives null and no fallback, so a caller must check before calling the result.
  EXPECT_EQ(EaseType::FindEasing("easeNot"), nullptr);
}

// Every curve but the exponential ones starts at `start` and ends at `end`, also between other values than 0 and 1.
TEST(Easing, CurvesJoinStartAndEnd) {
  for (const char* name :
       {"linear",      "clerp",        "spring",         "easeInQuad",    "easeOutQuad",    "easeInOutQuad",
        "easeInCubic", "easeOutCubic", "easeInOutCubic", "easeInQuart",   "easeOutQuart",   "easeInOutQuart",
        "easeInQuint", "easeOutQuint", "easeInOutQuint", "easeInSine",    "easeOutSine",    "easeInOutSine",
        "easeInCirc",  "easeOutCirc",  "easeInOutCirc",  "easeInBounce",  "easeOutBounce",  "easeInOutBounce",
        "easeInBack",  "easeOutBack",  "easeInOutBack",  "easeInElastic", "easeOutElastic", "easeInOutElastic"}) {
    EXPECT_NEAR(EaseType::FindEasing(name)(10, 30, 0), 10, 1e-4) << name;
    EXPECT_NEAR(EaseType::FindEasing(name)(10, 30, 1), 30, 1e-4) << name;
    // A jump where the two halves of a curve meet would show here; the tolerance is 1% of the
    // range from 10 to 30, which leaves room for steep curves.
    EXPECT_NEAR(EaseType::FindEasing(name)(10, 30, 0.49999f), EaseType::FindEasing(name)(10, 30, 0.50001f), 0.2)
        << name;
  }
}

TEST(Easing, UnknownMemberEasesLinearly) {
  // Unlike the search by name, an unknown enum value gives a curve that can be called.
  EXPECT_EQ(EaseType::GetEasing(static_cast<Easing>(15)), &EaseType::linear);
  EXPECT_EQ(EaseType::GetEasing(Easing::easeOutBounce), &EaseType::easeOutBounce);
}

}  // namespace
}  // namespace engine

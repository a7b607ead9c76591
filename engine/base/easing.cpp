/*
 * Maps progress to a point between two numbers: a curve turns value, normally 0 to 1, into a share
 * of the change from start to end and adds it to start. The curves keep no state, so threads can
 * share them freely. In curves begin slowly, Out curves are the same shape turned by half a
 * circle, and InOut curves join an In half to an Out half at the middle. GetEasing picks a curve
 * by enumeration value and FindEasing by name; both return a plain function pointer that the
 * caller then calls with its own numbers.
 */
#include "engine/base/easing.h"

#include <cmath>
#include <utility>

namespace engine::EaseType {
namespace {

constexpr float PI = 3.1415927f;
constexpr float HALF_PI = 1.5707964f;
constexpr float TWO_PI = 6.2831855f;

// The functions round once, from double, so that every platform's library gives the same float.
float Pow(float base, float exponent) {
  return static_cast<float>(std::pow(static_cast<double>(base), static_cast<double>(exponent)));
}
float Sin(float x) {
  return static_cast<float>(std::sin(static_cast<double>(x)));
}
float Cos(float x) {
  return static_cast<float>(std::cos(static_cast<double>(x)));
}
float Sqrt(float x) {
  // IEEE 754 square roots are correctly rounded, so this one needs no detour through double. A
  // negative x gives NaN, which limits the range of the circular curves below.
  return std::sqrt(x);
}

float Clamp01(float value) {
  // NaN fails both comparisons and comes back unchanged.
  return value < 0 ? 0 : value > 1 ? 1 : value;
}

}  // namespace

float linear(float start, float end, float value) {
  return start + (end - start) * Clamp01(value);
}

// The result is not wrapped back into one turn: from 350 to 10 the change is -340, so the angle
// grows by 360 - 350 + 10 = 20 and ends at 370. From 10 to 350 it falls by 20 and ends at -10.
// Only one turn is corrected for, so both angles should come from the same turn. A change of
// exactly 180 goes straight.
float clerp(float start, float end, float value) {
  float change = end - start;
  if (change < -180) return start + (360 - start + end) * value;
  if (change > 180) return start - (360 - end + start) * value;
  return start + change * value;
}

// Passes end and swings back before it settles. At 0.5 the swing is about 0.657 and the factor
// 1.6, which is already 1.05 of the change; at 1 rest is 0, so both extra terms vanish and the
// result is end.
float spring(float start, float end, float value) {
  // The clamp also keeps rest from going negative, where a power of 2.2 would be NaN.
  float w = Clamp01(value);
  float rest = 1 - w;
  float swing = w + Pow(rest, 2.2f) * Sin(w * PI * (0.2f + 2.5f * w * w * w));
  return start + (end - start) * (1 + 1.2f * rest) * swing;
}

float easeInQuad(float start, float end, float value) {
  return start + (end - start) * value * value;
}

// The product value * (value - 2) is negative between 0 and 1, hence the minus: at 0.5 it is
// -0.75, which gives 75% of the change.
float easeOutQuad(float start, float end, float value) {
  return start - (end - start) * value * (value - 2);
}

float easeInOutQuad(float start, float end, float value) {
  float half = (end - start) / 2;
  // Doubled progress runs from 0 to 2, one unit for each half. At u = 1 the second formula gives
  // -(0 - 1) = 1 half, just where the first one arrives, so there is no jump.
  float u = value * 2;
  if (u < 1) return start + half * u * u;
  return start - half * ((u - 1) * (u - 3) - 1);
}

float easeInCubic(float start, float end, float value) {
  return start + (end - start) * value * value * value;
}

float easeOutCubic(float start, float end, float value) {
  // Here u runs from -1 to 0, so an odd power stays negative and adding 1 lifts it: 0.5 gives 1 -
  // 0.125 = 0.875.
  float u = value - 1;
  return start + (end - start) * (u * u * u + 1);
}

float easeInOutCubic(float start, float end, float value) {
  float half = (end - start) / 2;
  float u = value * 2;
  if (u < 1) return start + half * u * u * u;
  // For the second half w runs from -1 to 0, so the bracket goes from 1 to 2 halves of the change.
  float w = u - 2;
  return start + half * (w * w * w + 2);
}

float easeInQuart(float start, float end, float value) {
  return start + (end - start) * value * value * value * value;
}

float easeOutQuart(float start, float end, float value) {
  float u = value - 1;
  // An even power loses the sign of u, so this subtracts where the cubic and quintic curves add:
  // 0.5 gives 1 - 0.0625 = 0.9375.
  return start - (end - start) * (u * u * u * u - 1);
}

float easeInOutQuart(float start, float end, float value) {
  float half = (end - start) / 2;
  float u = value * 2;
  if (u < 1) return start + half * u * u * u * u;
  float w = u - 2;
  return start - half * (w * w * w * w - 2);
}

float easeInQuint(float start, float end, float value) {
  return start + (end - start) * value * value * value * value * value;
}

float easeOutQuint(float start, float end, float value) {
  float u = value - 1;
  return start + (end - start) * (u * u * u * u * u + 1);
}

float easeInOutQuint(float start, float end, float value) {
  float half = (end - start) / 2;
  float u = value * 2;
  if (u < 1) return start + half * u * u * u * u * u;
  float w = u - 2;
  return start + half * (w * w * w * w * w + 2);
}

float easeInSine(float start, float end, float value) {
  float change = end - start;
  // The cosine falls from 1 to about 0, so the part that is taken away shrinks until the whole
  // change remains.
  return start + change - change * Cos(value * HALF_PI);
}

float easeOutSine(float start, float end, float value) {
  return start + (end - start) * Sin(value * HALF_PI);
}

float easeInOutSine(float start, float end, float value) {
  return start - (end - start) / 2 * (Cos(value * PI) - 1);
}

// The power never reaches zero, so value 0 does not give start exactly: from 0 to 1024 the curve
// begins at 1 and ends at 1024.
float easeInExpo(float start, float end, float value) {
  return start + (end - start) * Pow(2, 10 * (value - 1));
}

// Exact at the beginning but not at the end: from 0 to 1024, value 1 gives 1023.
float easeOutExpo(float start, float end, float value) {
  return start + (end - start) * (1 - Pow(2, -10 * value));
}

float easeInOutExpo(float start, float end, float value) {
  float half = (end - start) / 2;
  float u = value * 2;
  // The exponent is measured from the middle: a runs from -1 to 1, and at 0 both formulas give one
  // half of the change.
  float a = u - 1;
  if (u < 1) return start + half * Pow(2, 10 * a);
  return start + half * (2 - Pow(2, -10 * a));
}

// A quarter of a circle: 0.6 gives 1 - Sqrt(0.64), or 0.2 of the change. A value beyond 1 makes
// the root's argument negative and the result NaN.
float easeInCirc(float start, float end, float value) {
  return start - (end - start) * (Sqrt(1 - value * value) - 1);
}

// Defined for values from 0 to 2; a negative value gives NaN.
float easeOutCirc(float start, float end, float value) {
  float u = value - 1;
  return start + (end - start) * Sqrt(1 - u * u);
}

float easeInOutCirc(float start, float end, float value) {
  float half = (end - start) / 2;
  float u = value * 2;
  if (u < 1) return start - half * (Sqrt(1 - u * u) - 1);
  float w = u - 2;
  return start + half * (Sqrt(1 - w * w) + 1);
}

float easeOutBounce(float start, float end, float value) {
  float k;
  // Four parabolas of the same steepness follow each other. They meet at k = 1 on every boundary,
  // which are the moments of impact, so the boundaries, offsets and added constants must change
  // together. For example, 0.5 lies in the second arc and gives 7.5625 * 0.002066 + 0.75, about
  // 0.766.
  if (value < 0.36363637f) {
    k = 7.5625f * value * value;
  } else if (value < 0.72727275f) {
    float u = value - 0.54545456f;
    k = 7.5625f * u * u + 0.75f;
  } else if (value < 0.90909091f) {
    float u = value - 0.8181818f;
    k = 7.5625f * u * u + 0.9375f;
  } else {
    float u = value - 0.95454544f;
    k = 7.5625f * u * u + 0.984375f;
  }
  return start + (end - start) * k;
}

float easeInBounce(float start, float end, float value) {
  float change = end - start;
  // Plays easeOutBounce backwards from a start of 0 and takes it from the full change, so value 0
  // gives start and value 1 gives the end.
  return start + change - easeOutBounce(0, change, 1 - value);
}

float easeInOutBounce(float start, float end, float value) {
  float change = end - start;
  // Each half squeezes a whole bounce curve into half of the change. At 0.25 the inner call gets
  // 0.5 and returns about 0.766 of the change, which leaves 0.234 and, halved, 0.117.
  if (value < 0.5f) return start + 0.5f * (change - easeOutBounce(0, change, 1 - 2 * value));
  return start + 0.5f * change + 0.5f * easeOutBounce(0, change, 2 * value - 1);
}

float easeInBack(float start, float end, float value) {
  // The bracket is negative below about 0.63, so the result first moves away from end: at 0.5 it
  // is about 8.8% of the change before start.
  return start + (end - start) * value * value * (2.70158f * value - 1.70158f);
}

float easeOutBack(float start, float end, float value) {
  float u = value - 1;
  // Overshoots instead: at 0.5 the result is already about 8.8% of the change past end.
  return start + (end - start) * (u * u * (2.70158f * u + 1.70158f) + 1);
}

float easeInOutBack(float start, float end, float value) {
  float half = (end - start) / 2;
  float u = value * 2;
  // The two constants differ by exactly 1, so both formulas give one half of the change at u = 1.
  if (u < 1) return start + half * u * u * (3.5949094f * u - 2.5949094f);
  float w = u - 2;
  return start + half * (w * w * (3.5949094f * w + 2.5949094f) + 2);
}

float easeInElastic(float start, float end, float value) {
  float change = end - start;
  // The wave below is not zero at this point, so without this test value 0 would give start -
  // change / 2048.
  if (value == 0) return start;
  if (value == 1) return start + change;
  float u = value - 1;
  // One swing takes 0.3 of value, and 0.075 is a quarter of that, which puts the sine at its peak
  // of 1 when u reaches 0. The power makes the swings grow towards the end.
  return start + change * Pow(2, 10 * u) * Sin((u - 0.075f) * -TWO_PI / 0.3f);
}

float easeOutElastic(float start, float end, float value) {
  float change = end - start;
  if (value == 0) return start;
  // Removes the last remainder of the fading wave, which is change / 2048 here.
  if (value == 1) return start + change;
  return start + change + change * Pow(2, -10 * value) * Sin((value - 0.075f) * TWO_PI / 0.3f);
}

float easeInOutElastic(float start, float end, float value) {
  float change = end - start;
  if (value == 0) return start;
  float u = value * 2;
  if (u == 2) return start + change;
  float a = u - 1;
  // At a = 0 the sine is 1 in this branch and -1 in the next, so both arrive at half of the
  // change.
  if (u < 1) return start + 0.5f * change * Pow(2, 10 * a) * Sin((a - 0.075f) * -TWO_PI / 0.3f);
  return start + change + 0.5f * change * Pow(2, -10 * a) * Sin((a - 0.075f) * TWO_PI / 0.3f);
}

Curve GetEasing(Easing easing) {
  // There is no default case, so a compiler can warn about a new member without a curve. Numbers
  // cast from elsewhere fall through to the return below.
  switch (easing) {
    case Easing::linear:
      return linear;
    case Easing::easeInQuad:
      return easeInQuad;
    case Easing::easeOutQuad:
      return easeOutQuad;
    case Easing::easeInOutQuad:
      return easeInOutQuad;
    case Easing::easeInExpo:
      return easeInExpo;
    case Easing::easeOutExpo:
      return easeOutExpo;
    case Easing::easeInOutExpo:
      return easeInOutExpo;
    case Easing::easeInBack:
      return easeInBack;
    case Easing::easeOutBack:
      return easeOutBack;
    case Easing::easeInOutBack:
      return easeInOutBack;
    case Easing::easeInOutCirc:
      return easeInOutCirc;
    case Easing::easeInSine:
      return easeInSine;
    case Easing::easeOutSine:
      return easeOutSine;
    case Easing::easeInOutSine:
      return easeInOutSine;
    case Easing::easeOutBounce:
      return easeOutBounce;
  }
  return linear;
}

// Names must match exactly, including case. Unlike GetEasing there is no fallback, so callers must
// test for null before calling the result. A new curve can be found only once it has a row in this
// table.
Curve FindEasing(std::string_view name) {
  static constexpr std::pair<std::string_view, Curve> kCurves[] = {
      {"linear", linear},
      {"clerp", clerp},
      {"spring", spring},
      {"easeInQuad", easeInQuad},
      {"easeOutQuad", easeOutQuad},
      {"easeInOutQuad", easeInOutQuad},
      {"easeInCubic", easeInCubic},
      {"easeOutCubic", easeOutCubic},
      {"easeInOutCubic", easeInOutCubic},
      {"easeInQuart", easeInQuart},
      {"easeOutQuart", easeOutQuart},
      {"easeInOutQuart", easeInOutQuart},
      {"easeInQuint", easeInQuint},
      {"easeOutQuint", easeOutQuint},
      {"easeInOutQuint", easeInOutQuint},
      {"easeInSine", easeInSine},
      {"easeOutSine", easeOutSine},
      {"easeInOutSine", easeInOutSine},
      {"easeInExpo", easeInExpo},
      {"easeOutExpo", easeOutExpo},
      {"easeInOutExpo", easeInOutExpo},
      {"easeInCirc", easeInCirc},
      {"easeOutCirc", easeOutCirc},
      {"easeInOutCirc", easeInOutCirc},
      {"easeInBounce", easeInBounce},
      {"easeOutBounce", easeOutBounce},
      {"easeInOutBounce", easeInOutBounce},
      {"easeInBack", easeInBack},
      {"easeOutBack", easeOutBack},
      {"easeInOutBack", easeInOutBack},
      {"easeInElastic", easeInElastic},
      {"easeOutElastic", easeOutElastic},
      {"easeInOutElastic", easeInOutElastic},
  };
  for (auto& [known, curve] : kCurves) {
    if (known == name) return curve;
  }
  return nullptr;
}

}  // namespace engine::EaseType

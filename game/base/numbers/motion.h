// Formulas of motion, in single precision throughout.
#pragma once

#include "engine/base/easing.h"
#include "engine/run/vector.h"
#include "game/base/names.h"

namespace game::MathUtils {

constexpr Vector3 Vector3Lerp(const Vector3& from, const Vector3& to, float t) {  // t is not held within 0 and 1
  return {from.x + (to.x - from.x) * t, from.y + (to.y - from.y) * t, from.z + (to.z - from.z) * t};
}

// The signed angle in degrees from a to b, both seen from above (x and z).
float AngleVec2(const Vector3& a, const Vector3& b);
constexpr float CrossProduct(Vector2 a, Vector2 b) {
  return a.x * b.y - a.y * b.x;
}

// The next velocity of a damped spring that pulls `position` to `target`.
template <class T>
constexpr T Spring(const T& position, const T& target, const T& velocity, float friction, float stiffness) {
  return ((target - position) * stiffness + velocity) * friction;
}

Vector2 Bezier2(float t, Vector2 anchor1, Vector2 control, Vector2 anchor2);

using EaseType::easeInExpo;
using EaseType::easeInOutQuad;
using EaseType::easeInQuad;
using EaseType::easeOutExpo;
using EaseType::easeOutQuad;

}  // namespace game::MathUtils

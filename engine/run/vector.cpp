/*
 * Does the arithmetic behind transforms and smooth motion. Rotations are built from an axis and
 * angle, Euler angles or a viewing direction, and joined by products whose right factor acts
 * first; Affine adds scale and position to them. Turning a vector and Inverse count on quaternions
 * of length one. Several functions test for vectors too short to have a direction and fall back to
 * zero, a straight line or no turn.
 */
#include "engine/run/vector.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace engine {
namespace {

constexpr float DEGREES_PER_RADIAN = 180.0f / std::numbers::pi_v<float>;

float Clamp01(float t) {
  return std::clamp(t, 0.0f, 1.0f);
}

// The quaternion of three axes at right angles, by whichever of its parts is large enough to divide by.
Quaternion FromAxes(const Vector3& x, const Vector3& y, const Vector3& z) {
  float trace = x.x + y.y + z.z;
  // The trace is 4w² - 1, so here w is above one half and s is 4w. A quarter turn about z has
  // trace 1, s = 2.83, and z and w both 2 / 2.83 = 0.707.
  if (trace > 0) {
    float s = std::sqrt(trace + 1) * 2;
    return {(y.z - z.y) / s, (z.x - x.z) / s, (x.y - y.x) / s, s / 4};
  }
  // With w small, the largest diagonal entry shows which of x, y and z is largest, and s is four
  // times that part. A half turn about x gives s = 4 and x = 1.
  if (x.x > y.y && x.x > z.z) {
    float s = std::sqrt(1 + x.x - y.y - z.z) * 2;
    return {s / 4, (y.x + x.y) / s, (z.x + x.z) / s, (y.z - z.y) / s};
  }
  if (y.y > z.z) {
    float s = std::sqrt(1 + y.y - x.x - z.z) * 2;
    return {(y.x + x.y) / s, s / 4, (z.y + y.z) / s, (z.x - x.z) / s};
  }
  float s = std::sqrt(1 + z.z - x.x - y.y) * 2;
  return {(z.x + x.z) / s, (z.y + y.z) / s, s / 4, (x.y - y.x) / s};
}

float Dot(const Quaternion& a, const Quaternion& b) {
  return a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
}

// Brings an angle into 0 to 360: -90 becomes 270, while -0.0005 becomes 0.
float ToTurn(float radians) {
  float degrees = radians * DEGREES_PER_RADIAN;
  if (degrees < -0.001f) return degrees + 360;
  return std::max(degrees, 0.0f);  // a trace below zero is rounding, not a full turn
}

}  // namespace

// Compares squares, which saves the root. Nearness does not carry over: a may equal b and b equal
// c without a equalling c.
bool operator==(Vector2 a, Vector2 b) {
  return Dot(a - b, a - b) < 1e-10f;
}
bool operator==(const Vector3& a, const Vector3& b) {
  return Dot(a - b, a - b) < 1e-10f;
}

float Dot(Vector2 a, Vector2 b) {
  return a.x * b.x + a.y * b.y;
}
float Dot(const Vector3& a, const Vector3& b) {
  return a.x * b.x + a.y * b.y + a.z * b.z;
}
// Right cross Up gives Forward. Parallel vectors give zero, which Look has to catch.
Vector3 Cross(const Vector3& a, const Vector3& b) {
  return {a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
}
Vector3 Scale(const Vector3& a, const Vector3& b) {
  return {a.x * b.x, a.y * b.y, a.z * b.z};
}
float Length(Vector2 v) {
  return std::sqrt(Dot(v, v));
}
float Length(const Vector3& v) {
  return std::sqrt(Dot(v, v));
}
float Distance(Vector2 a, Vector2 b) {
  return Length(a - b);
}
float Distance(const Vector3& a, const Vector3& b) {
  return Length(a - b);
}

Vector3 Normalized(const Vector3& v) {
  float length = Length(v);
  return length > 1e-5f ? v / length : Vector3();
}

float Lerp(float a, float b, float t) {
  return a + (b - a) * Clamp01(t);
}
Vector2 Lerp(Vector2 a, Vector2 b, float t) {
  return a + (b - a) * Clamp01(t);
}
Vector3 Lerp(const Vector3& a, const Vector3& b, float t) {
  return a + (b - a) * Clamp01(t);
}

// Turns the direction and blends the length apart from each other. Halfway from (2, 0, 0) to (0,
// 4, 0) is 45 degrees at length 3, about (2.12, 2.12, 0).
Vector3 Slerp(const Vector3& a, const Vector3& b, float t) {
  t = Clamp01(t);
  float lengthA = Length(a), lengthB = Length(b);
  if (lengthA < 1e-5f || lengthB < 1e-5f) return Lerp(a, b, t);
  Vector3 from = a / lengthA, to = b / lengthB;
  float cosine = std::clamp(Dot(from, to), -1.0f, 1.0f);
  // So close together the arc is all but straight, and `side` would be made of rounding errors.
  if (cosine > 0.99999f) return Lerp(a, b, t);
  // The direction at right angles to `from` that the arc sets out in; opposite vectors may take any.
  Vector3 side = Normalized(to - from * cosine);
  // Up will not do as a helper when `from` itself points nearly up or down, as their cross product
  // would vanish.
  if (cosine < -0.99999f) side = Normalized(Cross(from, std::abs(from.y) < 0.9f ? Vector3::Up() : Vector3::Right()));
  float angle = std::acos(cosine) * t;
  return (from * std::cos(angle) + side * std::sin(angle)) * Lerp(lengthA, lengthB, t);
}

float SmoothDamp(float current, float target, float& velocity, float smoothTime, float maxSpeed, float deltaTime) {
  if (deltaTime <= 0) return current;
  smoothTime = std::max(smoothTime, 0.0001f);
  float omega = 2 / smoothTime;
  float x = omega * deltaTime;
  float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x);  // near to e^-x
  // Speed is limited through the distance that pulls: with maxSpeed 10 and smoothTime 0.5, a
  // target 100 away pulls as if it were 5 away.
  float maxChange = maxSpeed * smoothTime;
  float change = std::clamp(current - target, -maxChange, maxChange);
  float reachable = current - change;
  float push = (velocity + omega * change) * deltaTime;
  velocity = (velocity - omega * push) * decay;
  float result = reachable + (change + push) * decay;
  // True when the step went past the target from either side, or came down exactly onto it; the
  // value then rests there.
  if ((target > current) == (result > target)) {
    result = target;
    velocity = 0;
  }
  return result;
}

// Half the angle goes in, because turning a vector applies the quaternion twice. The axis may have
// any length but zero.
Quaternion Quaternion::FromAxis(const Vector3& axis, float degrees) {
  float half = degrees / DEGREES_PER_RADIAN / 2;
  Vector3 v = Normalized(axis) * std::sin(half);
  return {v.x, v.y, v.z, std::cos(half)};
}

Quaternion Quaternion::FromEuler(const Vector3& degrees) {
  return FromAxis(Vector3::Up(), degrees.y) * FromAxis(Vector3::Right(), degrees.x) *
         FromAxis(Vector3::Forward(), degrees.z);
}

Quaternion Quaternion::Look(const Vector3& forward, const Vector3& up) {
  Vector3 z = Normalized(forward);
  if (Length(z) == 0) return {};
  Vector3 x = Normalized(Cross(up, z));
  // `up` was zero or parallel to the view. For a view straight up or down the substitute keeps the
  // right side at (1, 0, 0).
  if (Length(x) == 0) x = Normalized(Cross(std::abs(z.y) > 0.9f ? -Vector3::Forward() * z.y : Vector3::Up(), z));
  return FromAxes(x, Cross(z, x), z);
}

// Reads the angles off the turned axes. As asin gives x only from -90 to 90, other angles may come
// back for the same turn: (100, 0, 0) returns as (80, 180, 180).
Vector3 Quaternion::ToEuler() const {
  Vector3 right = *this * Vector3::Right(), up = *this * Vector3::Up(), forward = *this * Vector3::Forward();
  // Rounding can carry the value just past 1, where asin gives no number.
  float x = std::asin(std::clamp(-forward.y, -1.0f, 1.0f));
  if (std::abs(forward.y) > 0.999999f) {  // straight up or down: y and z turn alike, so y takes all
    return {ToTurn(x), ToTurn(std::atan2(-right.z, right.x)), 0};
  }
  return {ToTurn(x), ToTurn(std::atan2(forward.x, forward.z)), ToTurn(std::atan2(right.y, up.y))};
}

Quaternion Quaternion::Inverse() const {
  return {-x, -y, -z, w};
}

Quaternion Quaternion::operator*(const Quaternion& b) const {
  return {w * b.x + x * b.w + y * b.z - z * b.y, w * b.y + y * b.w + z * b.x - x * b.z,
          w * b.z + z * b.w + x * b.y - y * b.x, w * b.w - x * b.x - y * b.y - z * b.z};
}

Vector3 Quaternion::operator*(const Vector3& v) const {
  Vector3 axis{x, y, z};
  Vector3 t = Cross(axis, v) * 2;
  return v + t * w + Cross(axis, t);
}

// A quaternion of length zero becomes no turn instead of a division by zero.
Quaternion Normalized(const Quaternion& q) {
  float length = std::sqrt(Dot(q, q));
  return length > 0 ? Quaternion{q.x / length, q.y / length, q.z / length, q.w / length} : Quaternion();
}

Affine Affine::From(const Vector3& position, const Quaternion& rotation, const Vector3& scale) {
  return {rotation * Vector3::Right() * scale.x, rotation * Vector3::Up() * scale.y,
          rotation * Vector3::Forward() * scale.z, position};
}

// The axes of b are directions and ignore this origin; only the origin of b is moved as a point.
Affine Affine::operator*(const Affine& b) const {
  return {Direction(b.x), Direction(b.y), Direction(b.z), Point(b.origin)};
}

}  // namespace engine

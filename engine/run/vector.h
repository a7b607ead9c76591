// Vectors and quaternions of a left-handed world (x right, y up, z forward), in single precision.
#pragma once

namespace engine {

struct Vector2 {
  float x = 0, y = 0;

  Vector2 operator+(Vector2 b) const { return {x + b.x, y + b.y}; }
  Vector2 operator-(Vector2 b) const { return {x - b.x, y - b.y}; }
  Vector2 operator*(float k) const { return {x * k, y * k}; }
  Vector2 operator/(float k) const { return {x / k, y / k}; }
  Vector2 operator-() const { return {-x, -y}; }
  Vector2& operator+=(Vector2 b) { return *this = *this + b; }
  Vector2& operator-=(Vector2 b) { return *this = *this - b; }
};

struct Vector3 {
  float x = 0, y = 0, z = 0;

  static constexpr Vector3 One() { return {1, 1, 1}; }
  static constexpr Vector3 Right() { return {1, 0, 0}; }
  static constexpr Vector3 Up() { return {0, 1, 0}; }
  static constexpr Vector3 Forward() { return {0, 0, 1}; }

  Vector3 operator+(const Vector3& b) const { return {x + b.x, y + b.y, z + b.z}; }
  Vector3 operator-(const Vector3& b) const { return {x - b.x, y - b.y, z - b.z}; }
  Vector3 operator*(float k) const { return {x * k, y * k, z * k}; }
  Vector3 operator/(float k) const { return {x / k, y / k, z / k}; }
  Vector3 operator-() const { return {-x, -y, -z}; }
  Vector3& operator+=(const Vector3& b) { return *this = *this + b; }
  Vector3& operator-=(const Vector3& b) { return *this = *this - b; }
};

// Equal means nearer than 0.00001 to each other.
bool operator==(Vector2 a, Vector2 b);
bool operator==(const Vector3& a, const Vector3& b);

float Dot(Vector2 a, Vector2 b);
float Dot(const Vector3& a, const Vector3& b);
Vector3 Cross(const Vector3& a, const Vector3& b);
Vector3 Scale(const Vector3& a, const Vector3& b);  // per component
float Length(Vector2 v);
float Length(const Vector3& v);
float Distance(Vector2 a, Vector2 b);
float Distance(const Vector3& a, const Vector3& b);
Vector3 Normalized(const Vector3& v);  // zero when v is too short to have a direction

// t is held within 0 and 1.
float Lerp(float a, float b, float t);
Vector2 Lerp(Vector2 a, Vector2 b, float t);
Vector3 Lerp(const Vector3& a, const Vector3& b, float t);
// On the arc about the origin: direction and length change evenly.
Vector3 Slerp(const Vector3& a, const Vector3& b, float t);

// Moves current towards target like a damped spring that never overshoots; velocity is kept between calls.
float SmoothDamp(float current, float target, float& velocity, float smoothTime, float maxSpeed, float deltaTime);

struct Quaternion {
  float x = 0, y = 0, z = 0, w = 1;

  // Turned about z first, then x, then y, each about the parent's axes; in degrees.
  static Quaternion FromEuler(const Vector3& degrees);
  static Quaternion FromAxis(const Vector3& axis, float degrees);
  // Forward points along `forward`, and up lies as near to `up` as it can.
  static Quaternion Look(const Vector3& forward, const Vector3& up = Vector3::Up());

  Vector3 ToEuler() const;  // each angle in 0 to 360
  Quaternion Inverse() const;
  Quaternion operator*(const Quaternion& b) const;  // b first, then this
  Vector3 operator*(const Vector3& v) const;
};

Quaternion Normalized(const Quaternion& q);

// Turning, scaling and moving in one: a point p becomes x * p.x + y * p.y + z * p.z + origin.
struct Affine {
  Vector3 x{1, 0, 0}, y{0, 1, 0}, z{0, 0, 1}, origin;

  static Affine From(const Vector3& position, const Quaternion& rotation, const Vector3& scale);
  Vector3 Point(const Vector3& p) const { return Direction(p) + origin; }
  Vector3 Direction(const Vector3& d) const { return x * d.x + y * d.y + z * d.z; }
  Affine operator*(const Affine& b) const;  // b first, then this
};

}  // namespace engine

// Upright rectangles and flat transforms; y grows downwards.
#pragma once

#include "engine/run/vector.h"

namespace engine {

struct Rectangle {
  float x = 0, y = 0, width = 0, height = 0;

  float Right() const { return x + width; }
  float Bottom() const { return y + height; }
  bool IsEmpty() const { return !(width > 0 && height > 0); }
  bool Contains(Vector2 p) const { return p.x >= x && p.y >= y && p.x < x + width && p.y < y + height; }
};

Rectangle Intersection(const Rectangle& a, const Rectangle& b);  // empty when they do not meet
Rectangle Union(const Rectangle& a, const Rectangle& b);         // the smallest around both

// A point p becomes (a * p.x + c * p.y + x, b * p.x + d * p.y + y).
struct Matrix {
  float a = 1, b = 0, c = 0, d = 1, x = 0, y = 0;

  static Matrix Moved(float x, float y) { return {1, 0, 0, 1, x, y}; }
  static Matrix Scaled(float scaleX, float scaleY) { return {scaleX, 0, 0, scaleY, 0, 0}; }
  static Matrix From(float x, float y, float scaleX, float scaleY, float rotation);  // degrees, clockwise

  Vector2 operator*(Vector2 p) const { return {a * p.x + c * p.y + x, b * p.x + d * p.y + y}; }
  Matrix operator*(const Matrix& o) const;     // o first, then this
  Matrix Inverse() const;                      // of a flattened one: everything at its origin
  Rectangle Around(const Rectangle& r) const;  // the upright rectangle around the transformed one
  float ScaleX() const;                        // lengths of the two axes
  float ScaleY() const;
};

}  // namespace engine

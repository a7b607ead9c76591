/*
 * Computes overlaps and bounds of upright rectangles, and builds, chains and inverts the matrices
 * that move them. Nothing here keeps state. Around leads from a transformed shape back to an
 * upright rectangle.
 */
#include "engine/draw/rectangle.h"

#include <algorithm>
#include <cmath>

namespace engine {

Rectangle Intersection(const Rectangle& a, const Rectangle& b) {
  float x = std::max(a.x, b.x), y = std::max(a.y, b.y);
  // Apart, the difference is negative and becomes 0: spans 0 to 10 and 20 to 30 give x 20, width
  // 0.
  return {x, y, std::max(std::min(a.Right(), b.Right()) - x, 0.0f),
          std::max(std::min(a.Bottom(), b.Bottom()) - y, 0.0f)};
}

// Empty rectangles count too: one at the origin stretches the result to there.
Rectangle Union(const Rectangle& a, const Rectangle& b) {
  float x = std::min(a.x, b.x), y = std::min(a.y, b.y);
  return {x, y, std::max(a.Right(), b.Right()) - x, std::max(a.Bottom(), b.Bottom()) - y};
}

Matrix Matrix::From(float x, float y, float scaleX, float scaleY, float rotation) {
  // Keeps b and c exactly 0, which ScaleX and ScaleY test for.
  if (rotation == 0) return {scaleX, 0, 0, scaleY, x, y};
  float angle = rotation * 0.017453292f, sine = std::sin(angle), cosine = std::cos(angle);
  return {cosine * scaleX, sine * scaleX, -sine * scaleY, cosine * scaleY, x, y};
}

Matrix Matrix::operator*(const Matrix& o) const {
  return {a * o.a + c * o.b, b * o.a + d * o.b,     a * o.c + c * o.d,
          b * o.c + d * o.d, a * o.x + c * o.y + x, b * o.x + d * o.y + y};
}

Matrix Matrix::Inverse() const {
  float area = a * d - b * c;
  // Catches infinite and NaN areas as well, before the division spreads them.
  if (area == 0 || !std::isfinite(area)) return {0, 0, 0, 0, 0, 0};
  float k = 1 / area;
  // The last two undo the shift in the inverted axes: scale 2 with x 10 gives scale 0.5 with x -5.
  return {d * k, -b * k, -c * k, a * k, (c * y - d * x) * k, (b * x - a * y) * k};
}

// Takes all four corners, since after a turn or a negative scale any of them may be the outermost.
Rectangle Matrix::Around(const Rectangle& r) const {
  Vector2 corners[] = {*this * Vector2{r.x, r.y}, *this * Vector2{r.Right(), r.y}, *this * Vector2{r.x, r.Bottom()},
                       *this * Vector2{r.Right(), r.Bottom()}};
  Vector2 low = corners[0], high = corners[0];
  for (Vector2 p : corners) {
    low = {std::min(low.x, p.x), std::min(low.y, p.y)};
    high = {std::max(high.x, p.x), std::max(high.y, p.y)};
  }
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

float Matrix::ScaleX() const {
  return b == 0 ? std::abs(a) : std::sqrt(a * a + b * b);
}
float Matrix::ScaleY() const {
  return c == 0 ? std::abs(d) : std::sqrt(c * c + d * d);
}

}  // namespace engine

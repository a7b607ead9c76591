/*
 * Draws flat shapes and textured pictures as triangles in pixels. Upright rectangles and pictures
 * become plain quads; other shapes become an outline that ShapeBuilder turns into rings, with a
 * transparent ring outside a visible one to give an edge about one pixel wide that fades out.
 * Matrices are applied here, so the painter receives finished pixel positions. Shade gives each
 * corner its colour from its height in the shape's own units.
 */
#include "engine/draw/shapes.h"

#include <algorithm>
#include <cmath>
#include <vector>

namespace engine {

namespace {

bool IsUpright(const Matrix& m) {
  // Without a turn, or with a quarter turn, sides stay parallel to the pixel rows and columns and
  // need no soft edge.
  return (m.b == 0 && m.c == 0) || (m.a == 0 && m.d == 0);
}

// The colour at a height of the shape.
class Shade {
 public:
  // The paint is held by reference and must outlive the shade. An even colour is converted once
  // instead of for each corner.
  Shade(const Paint& paint, const Rectangle& area)
      : paint_(paint),
        top_(area.y),
        height_(area.height),
        isEven_(paint.top == paint.bottom),
        even_(ToPixel(paint.top)) {}
  Pixel At(float y) const {
    // With top 10 and height 20, y = 15 mixes in a quarter of the bottom colour. A flat area takes
    // the top colour, which avoids dividing by zero.
    return isEven_ || height_ == 0 ? even_ : ToPixel(Lerp(paint_.top, paint_.bottom, (y - top_) / height_));
  }

 private:
  const Paint& paint_;
  float top_, height_;
  bool isEven_;
  Pixel even_;
};

bool IsSeen(const Painter& painter, const Matrix& matrix, const Rectangle& area) {
  // In pixels, added after the matrix. AddRing moves a corner by at most about 1.4 pixels for a
  // half-pixel ring, so 2 covers the edge.
  constexpr float SOFT_EDGE = 2;
  const Rectangle pixels = matrix.Around(area);
  return painter.Sees(
      {pixels.x - SOFT_EDGE, pixels.y - SOFT_EDGE, pixels.width + 2 * SOFT_EDGE, pixels.height + 2 * SOFT_EDGE});
}

struct ShapeOutline {
  std::vector<Vector2> points;  // in the shape's own units, all the way round
};

// Corners are arcs of so many pieces that they look round at that scale.
ShapeOutline RoundedRectangle(const Rectangle& area, float radius, float scale) {
  // A radius above half the shorter side would make the arcs overlap.
  radius = std::clamp(radius, 0.0f, std::min(area.width, area.height) / 2);
  if (radius == 0)
    return {{{area.x, area.y}, {area.Right(), area.y}, {area.Right(), area.Bottom()}, {area.x, area.Bottom()}}};
  // The count grows with the root of the radius in pixels: 16 pixels give 6 pieces for each
  // corner.
  int pieces = std::clamp(static_cast<int>(std::sqrt(radius * scale) * 1.5f), 2, 24);
  std::vector<Vector2> points;
  points.reserve(4 * static_cast<size_t>(pieces + 1));
  // The centres go clockwise from the upper right, matching the angles below, which start at -90
  // degrees; y points down.
  const Vector2 centers[] = {{area.Right() - radius, area.y + radius},
                             {area.Right() - radius, area.Bottom() - radius},
                             {area.x + radius, area.Bottom() - radius},
                             {area.x + radius, area.y + radius}};
  for (int corner = 0; corner < 4; ++corner)
    for (int i = 0; i <= pieces; ++i) {
      float angle = (static_cast<float>(corner) - 1 + static_cast<float>(i) / static_cast<float>(pieces)) * 1.5707964f;
      points.push_back(centers[corner] + Vector2{std::cos(angle), std::sin(angle)} * radius);
    }
  // Where no straight side is between two arcs, they share a point. Twice, it would fold the outline over itself.
  const auto isSame = [&](Vector2 a, Vector2 b) { return Dot(a - b, a - b) < radius * radius * 1e-4f; };
  points.erase(std::ranges::unique(points, isSame).begin(), points.end());
  // The outline is closed, so its last point is also compared with its first, which unique does
  // not do.
  if (isSame(points.front(), points.back())) points.pop_back();
  return {std::move(points)};
}

class ShapeBuilder {
 public:
  // Matrix and shade are kept by reference and must outlive the builder. The one extra vertex is
  // the centre that Fill adds.
  ShapeBuilder(const Matrix& matrix, const Shade& shade, size_t corners, size_t rings)
      : matrix_(matrix), shade_(shade) {
    pixels_.reserve(corners);
    vertices.reserve(rings * corners + 1);
    triangles.reserve(rings * corners * 6);
  }

  // Adds a ring of corners, moved outwards by so many pixels. Returns the first one's index.
  size_t AddRing(std::span<const Vector2> points, float outwards, bool isVisible) {
    size_t first = vertices.size(), count = points.size();
    pixels_.clear();
    // The points are brought to pixels first, so that outwards means the same width at every
    // scale.
    for (Vector2 p : points) pixels_.push_back(matrix_ * p);
    float area = 0;
    for (size_t i = 0; i < count; ++i) {
      Vector2 a = pixels_[i], b = pixels_[(i + 1) % count];
      area += a.x * b.y - b.x * a.y;
    }
    // The sign of the area tells which way round the outline runs on the screen, so a mirrored
    // matrix or reversed points still move outwards.
    float side = area < 0 ? -1.0f : 1.0f;
    for (size_t i = 0; i < count; ++i) {
      Vector2 before = Normal(pixels_[(i + count - 1) % count], pixels_[i]);
      Vector2 after = Normal(pixels_[i], pixels_[(i + 1) % count]);
      // Where two points coincide, that side has no direction and the other side's is used.
      if (Dot(before, before) == 0) before = after;
      if (Dot(after, after) == 0) after = before;
      Vector2 middle = before + after;
      float length = std::max(Dot(middle, middle), 0.5f);  // sharp corners are not drawn out without end
      // Dividing by the squared length moves both sides by the full distance: at a right angle the
      // middle is (1, -1) with square 2, so 0.5 outwards gives (0.5, -0.5).
      Vector2 p = pixels_[i] + middle * (2 * outwards * side / length);
      // The colour is taken at the unmoved point; an invisible ring gets 0, and the blend between
      // rings makes the soft edge.
      vertices.push_back({p.x, p.y, 0, 0, isVisible ? shade_.At(points[i].y) : 0});
    }
    return first;
  }

  // Both rings must have the same count and order, since point i of one is tied to point i of the
  // other; the modulo closes the band.
  void Join(size_t inner, size_t outer, size_t count) {
    for (size_t i = 0; i < count; ++i) {
      size_t next = (i + 1) % count;
      for (size_t corner : {outer + i, outer + next, inner + next, outer + i, inner + next, inner + i})
        triangles.push_back(static_cast<uint16_t>(corner));
    }
  }

  // Lays a fan of triangles around middle, so each side of the ring must be in plain view from
  // there, as in a convex shape.
  void Fill(size_t ring, size_t count, Vector2 middle) {
    size_t center = vertices.size();
    Vector2 p = matrix_ * middle;
    vertices.push_back({p.x, p.y, 0, 0, shade_.At(middle.y)});
    for (size_t i = 0; i < count; ++i)
      for (size_t corner : {center, ring + i, ring + (i + 1) % count})
        triangles.push_back(static_cast<uint16_t>(corner));
  }

  std::vector<Vertex> vertices;
  std::vector<uint16_t> triangles;

 private:
  // None between points that are one but for rounding.
  static Vector2 Normal(Vector2 a, Vector2 b) {
    // The result points outwards when the area in AddRing is positive; side corrects it otherwise.
    Vector2 d = b - a;
    float length = std::sqrt(Dot(d, d));
    return length > 0.01f ? Vector2{d.y / length, -d.x / length} : Vector2{};
  }

  const Matrix& matrix_;
  const Shade& shade_;
  std::vector<Vector2> pixels_;
};

void DrawQuad(Painter& painter, const Matrix& matrix, const Rectangle& area, Pixel top, Pixel bottom, Blend blend,
              const Texture* texture = nullptr, const Rectangle& uv = {}) {
  Vector2 a = matrix * Vector2{area.x, area.y}, b = matrix * Vector2{area.Right(), area.y};
  Vector2 c = matrix * Vector2{area.Right(), area.Bottom()}, d = matrix * Vector2{area.x, area.Bottom()};
  // The upper two corners take the top colour and the lower two the bottom one, so the painter
  // blends between them.
  const Vertex vertices[] = {{a.x, a.y, uv.x, uv.y, top},
                             {b.x, b.y, uv.Right(), uv.y, top},
                             {c.x, c.y, uv.Right(), uv.Bottom(), bottom},
                             {d.x, d.y, uv.x, uv.Bottom(), bottom}};
  const uint16_t triangles[] = {0, 1, 2, 0, 2, 3};
  painter.Draw(texture, vertices, triangles, blend);
}

void DrawFilled(Painter& painter, const Matrix& matrix, std::span<const Vector2> points, const Shade& shade,
                Blend blend) {
  if (points.size() < 3) return;
  ShapeBuilder shape(matrix, shade, points.size(), 2);
  // The rings lie half a pixel inside and outside the true edge, so the shape keeps its apparent
  // size.
  size_t inner = shape.AddRing(points, -0.5f, true), outer = shape.AddRing(points, 0.5f, false);
  Vector2 middle;
  // The mean of the corners is the centre of the fan; for a convex outline it lies inside.
  for (Vector2 p : points) middle += p / static_cast<float>(points.size());
  shape.Fill(inner, points.size(), middle);
  shape.Join(inner, outer, points.size());
  painter.Draw(nullptr, shape.vertices, shape.triangles, blend);
}

}  // namespace

void DrawPicture(Painter& painter, const Texture& texture, const Matrix& matrix, const Rectangle& target,
                 const Color& tint, const Rectangle& uv, Blend blend) {
  Pixel pixel = ToPixel(tint);
  DrawQuad(painter, matrix, target, pixel, pixel, blend, &texture, uv);
}

void DrawNineSlice(Painter& painter, const Texture& texture, const Borders& borders, const Matrix& matrix,
                   const Rectangle& target, const Color& tint, float borderScale, Blend blend) {
  auto width = static_cast<float>(texture.Width()), height = static_cast<float>(texture.Height());
  auto stops = [&](float start, float size, float low, float high, float(&out)[4]) {
    low *= borderScale, high *= borderScale;
    // Borders too wide for the target shrink in proportion: 15 and 15 in a width of 20 are scaled
    // by 2/3 to 10 each.
    float narrow = low + high > size ? std::max(size, 0.0f) / (low + high) : 1;
    out[0] = start, out[1] = start + low * narrow, out[2] = start + size - high * narrow, out[3] = start + size;
  };
  float x[4], y[4];
  stops(target.x, target.width, borders.left, borders.right, x);
  stops(target.y, target.height, borders.top, borders.bottom, y);
  // Texture shares ignore borderScale: it changes how large the borders appear, not which pixels
  // they show.
  const float u[] = {0, borders.left / width, 1 - borders.right / width, 1};
  const float v[] = {0, borders.top / height, 1 - borders.bottom / height, 1};
  Vertex vertices[16];
  // Nine cells of two triangles need 54 indices.
  uint16_t triangles[54];
  Pixel pixel = ToPixel(tint);
  for (int row = 0, next = 0; row < 4; ++row)
    for (int column = 0; column < 4; ++column) {
      Vector2 p = matrix * Vector2{x[column], y[row]};
      int corner = row * 4 + column;
      vertices[corner] = {p.x, p.y, u[column], v[row], pixel};
      if (row == 3 || column == 3) continue;
      for (int c : {corner, corner + 1, corner + 5, corner, corner + 5, corner + 4})
        triangles[next++] = static_cast<uint16_t>(c);
    }
  painter.Draw(&texture, vertices, triangles, blend);
}

void DrawRectangle(Painter& painter, const Matrix& matrix, const Rectangle& area, const Paint& paint,
                   float cornerRadius, Blend blend) {
  if (area.IsEmpty()) return;
  // Square corners on an upright matrix need only one quad with hard edges.
  if (cornerRadius <= 0 && IsUpright(matrix)) {
    DrawQuad(painter, matrix, area, ToPixel(paint.top), ToPixel(paint.bottom), blend);
    return;
  }
  if (!IsSeen(painter, matrix, area)) return;
  Shade shade(paint, area);
  DrawFilled(painter, matrix, RoundedRectangle(area, cornerRadius, matrix.ScaleX()).points, shade, blend);
}

void DrawFrame(Painter& painter, const Matrix& matrix, const Rectangle& area, float width, const Paint& paint,
               float cornerRadius, Blend blend) {
  // At half the shorter side the frame already fills the whole area, so it gets no wider: 5
  // becomes 2 in an area of 10 by 4.
  width = std::min({width, area.width / 2, area.height / 2});
  if (!(width > 0)) return;
  Rectangle inside{area.x + width, area.y + width, area.width - 2 * width, area.height - 2 * width};
  if (cornerRadius <= 0 && IsUpright(matrix)) {
    auto top = ToPixel(paint.top), bottom = ToPixel(paint.bottom);
    DrawQuad(painter, matrix, {area.x, area.y, area.width, width}, top, top, blend);
    DrawQuad(painter, matrix, {area.x, inside.Bottom(), area.width, width}, bottom, bottom, blend);
    // The side strips run only between the upper and lower ones, so no corner is painted twice,
    // which would show with a translucent colour.
    DrawQuad(painter, matrix, {area.x, inside.y, width, inside.height}, top, bottom, blend);
    DrawQuad(painter, matrix, {inside.Right(), inside.y, width, inside.height}, top, bottom, blend);
    return;
  }
  if (!IsSeen(painter, matrix, area)) return;
  Shade shade(paint, area);
  ShapeOutline outer = RoundedRectangle(area, cornerRadius, matrix.ScaleX()), inner = outer;
  // The inner edge has as many points as the outer one, each straight inwards of its partner.
  float radius = std::clamp(cornerRadius, 0.0f, std::min(area.width, area.height) / 2);
  // The inner arc's radius as a share of the outer one: radius 10 and width 4 give 0.6. When the
  // width reaches the radius, the inner corner becomes square.
  float share = radius > width ? (radius - width) / radius : 0;
  for (Vector2& p : inner.points) {
    auto inwards = [&](float v, float low, float high) {
      float fromLow = low + radius, fromHigh = high - radius;
      // With low 0, radius 10 and width 4, the edge point 0 moves to 10 - 10 * 0.6 = 4, while 10,
      // where the arc ends, stays.
      if (v <= fromLow) return low + std::max(width, radius) - (fromLow - v) * share;
      if (v >= fromHigh) return high - std::max(width, radius) + (v - fromHigh) * share;
      return v;
    };
    p = {inwards(p.x, area.x, area.Right()), inwards(p.y, area.y, area.Bottom())};
  }
  const size_t count = outer.points.size();
  ShapeBuilder shape(matrix, shade, count, 4);
  // From outside to inside: transparent, visible, visible, transparent. The outer pair and the
  // inner pair each straddle their true edge.
  size_t a = shape.AddRing(outer.points, 0.5f, false), b = shape.AddRing(outer.points, -0.5f, true);
  size_t c = shape.AddRing(inner.points, 0.5f, true), d = shape.AddRing(inner.points, -0.5f, false);
  // Three bands are joined and Fill is not called, so the middle stays open.
  shape.Join(b, a, count);
  shape.Join(c, b, count);
  shape.Join(d, c, count);
  painter.Draw(nullptr, shape.vertices, shape.triangles, blend);
}

void DrawEllipse(Painter& painter, const Matrix& matrix, const Rectangle& area, const Paint& paint, Blend blend) {
  if (area.IsEmpty() || !IsSeen(painter, matrix, area)) return;
  float size = std::max(area.width * matrix.ScaleX(), area.height * matrix.ScaleY());
  // The number of sides follows the root of the larger diameter in pixels: 100 pixels give 40.
  int count = std::clamp(static_cast<int>(std::sqrt(size) * 4), 12, 120);
  std::vector<Vector2> points;
  points.reserve(static_cast<size_t>(count));
  for (int i = 0; i < count; ++i) {
    float angle = static_cast<float>(i) / static_cast<float>(count) * 6.2831855f;
    points.push_back({area.x + area.width * (0.5f + 0.5f * std::cos(angle)),
                      area.y + area.height * (0.5f + 0.5f * std::sin(angle))});
  }
  Shade shade(paint, area);
  DrawFilled(painter, matrix, points, shade, blend);
}

void DrawLine(Painter& painter, const Matrix& matrix, Vector2 from, Vector2 to, float width, const Color& color,
              Blend blend) {
  Vector2 along = to - from;
  float length = std::sqrt(Dot(along, along));
  if (!(length > 0)) return;
  // Perpendicular to the line and half its width long: from (0, 0) to (10, 0) with width 2 it is
  // (0, 1).
  Vector2 side = Vector2{-along.y, along.x} * (width / 2 / length);
  // Going round the strip in order matters; crossing over would fold the outline.
  const Vector2 corners[] = {from + side, from - side, to - side, to + side};
  DrawPolygon(painter, matrix, corners, color, blend);
}

void DrawPolygon(Painter& painter, const Matrix& matrix, std::span<const Vector2> corners, const Paint& paint,
                 Blend blend) {
  if (corners.size() < 3) return;
  // Starting at the first corner keeps the origin out of the area, which decides both visibility
  // and the span of the colour shade.
  Rectangle area{corners[0].x, corners[0].y, 0, 0};
  for (Vector2 p : corners) area = Union(area, {p.x, p.y, 0, 0});
  if (!IsSeen(painter, matrix, area)) return;
  Shade shade(paint, area);
  DrawFilled(painter, matrix, corners, shade, blend);
}

}  // namespace engine

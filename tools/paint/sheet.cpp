/*
 * Paints shapes onto a square of premultiplied pixels and writes it out as a PNG. Fill and Stroke
 * both lead to Paint, which has Distances measure how far the pixels around a shape lie from its
 * outline and turns those distances into soft coverage for body, rim, shadow and light. Paint and
 * Glow hand their colours to Blend, which lays them over what is already there, so later calls
 * cover earlier ones. RoundOff wipes only what has been painted before it.
 */
#include "tools/paint/sheet.h"

#include <algorithm>
#include <cmath>
#include <fstream>
#include <stdexcept>

#include "engine/base/png_writer.h"

namespace paint {
namespace {

constexpr Colour INK{0.12f, 0.07f, 0.13f}, SHADOW{0.2f, 0.1f, 0.35f}, LIGHT{1, 0.98f, 0.9f};

float Share(float value) {
  return std::clamp(value, 0.0f, 1.0f);
}

// How far each pixel around a shape is from its outline: negative inside, and exact only up to `reach`.
class Distances {
 public:
  // Needs at least one point. The box extends past the outline by `reach`, with a column and a row
  // to spare: for x from 10 to 20 and a reach of 3 it starts at 7 and is 18 wide, while Measure
  // goes no further than 23.
  Distances(const std::vector<Point>& points, bool isClosed, float reach) : reach_(reach) {
    const auto [leftmost, rightmost] = std::ranges::minmax(points, {}, &Point::x);
    const auto [topmost, lowest] = std::ranges::minmax(points, {}, &Point::y);
    left = static_cast<int>(std::floor(leftmost.x - reach));
    top = static_cast<int>(std::floor(topmost.y - reach));
    width = static_cast<int>(rightmost.x + reach) + 2 - left;
    height = static_cast<int>(lowest.y + reach) + 2 - top;
    values_.assign(width * height, reach);
    for (std::size_t i = isClosed ? 0 : 1; i < points.size(); ++i)
      Measure(points[i ? i - 1 : points.size() - 1], points[i]);
    if (isClosed) MarkInside(points);
  }

  // Paint also asks for shifted places, which may fall outside the box; nothing there is nearer
  // than `reach`.
  float At(int x, int y) const {
    x -= left, y -= top;
    return x < 0 || y < 0 || x >= width || y >= height ? reach_ : values_[y * width + x];
  }

  int left, top, width, height;

 private:
  void Measure(Point a, Point b) {
    // The lower bound keeps two equal points from causing a division by zero; the distance is then
    // that to the point itself.
    const float dx = b.x - a.x, dy = b.y - a.y, squared = std::max(dx * dx + dy * dy, 1e-6f);
    for (int y = std::ceil(std::min(a.y, b.y) - reach_); y <= std::max(a.y, b.y) + reach_; ++y) {
      for (int x = std::ceil(std::min(a.x, b.x) - reach_); x <= std::max(a.x, b.x) + reach_; ++x) {
        const float along = Share(((x - a.x) * dx + (y - a.y) * dy) / squared);
        const float offX = x - a.x - along * dx, offY = y - a.y - along * dy;
        float& value = values_[(y - top) * width + x - left];
        value = std::min(value, std::sqrt(offX * offX + offY * offY));
      }
    }
  }

  void MarkInside(const std::vector<Point>& points) {
    std::vector<float> crossings;
    for (int y = top; y < top + height; ++y) {
      crossings.clear();
      Point a = points.back();
      for (Point b : points) {
        // An end exactly on the row counts as above it. A row through a corner thus still yields
        // an even number of crossings, and level edges, which would divide by zero, are skipped.
        if ((a.y <= y) != (b.y <= y)) crossings.push_back(a.x + (y - a.y) / (b.y - a.y) * (b.x - a.x));
        a = b;
      }
      std::ranges::sort(crossings);
      for (std::size_t i = 0; i + 1 < crossings.size(); i += 2) {
        // Crossings at 2.3 and 6 turn 3, 4 and 5 negative.
        for (int x = std::ceil(crossings[i]); x < crossings[i + 1]; ++x) values_[(y - top) * width + x - left] *= -1;
      }
    }
  }

  float reach_;
  std::vector<float> values_;
};

}  // namespace

// The alpha stays that of `from`, so ink and shading leave a brush as opaque as it was.
Colour Mix(const Colour& from, const Colour& to, float share) {
  return {from.r + (to.r - from.r) * share, from.g + (to.g - from.g) * share, from.b + (to.b - from.b) * share, from.a};
}

Sheet::Sheet(int size) : size_(size), pixels_(size * size, Colour{0, 0, 0, 0}) {}

void Sheet::Fill(const std::vector<Point>& outline, const Brush& brush) {
  Paint(outline, true, 0, brush);
}

void Sheet::Stroke(const std::vector<Point>& line, float width, const Brush& brush) {
  Paint(line, false, width / 2, brush);
}

void Sheet::Paint(const std::vector<Point>& points, bool isClosed, float swelling, const Brush& brush) {
  // The extra pixel lets coverage drop to 0 before the measured distances end.
  const Distances distances(points, isClosed, swelling + brush.rim + 1);
  const auto cover = [&](int x, int y) { return Share(0.5f + swelling - distances.At(x, y)); };
  // The light comes from the upper left: a place lies in the shadow when its neighbour to the lower right is outside.
  const float relief = std::min(brush.relief, 0.16f * std::min(distances.width, distances.height));
  const int shadow = std::lround(isClosed ? relief : std::min(relief, swelling * 0.6f)), light = (shadow + 1) / 3;
  const Colour ink = Mix(brush.colour, INK, 0.8f);
  for (int y = std::max(distances.top, 0); y < std::min(distances.top + distances.height, size_); ++y) {
    const float depth = static_cast<float>(y - distances.top) / distances.height;
    const Colour ground = brush.relief > 0 ? Mix(brush.colour, SHADOW, 0.14f * depth * depth) : brush.colour;
    for (int x = std::max(distances.left, 0); x < std::min(distances.left + distances.width, size_); ++x) {
      const float outer = Share(0.5f + swelling + brush.rim - distances.At(x, y));
      if (outer == 0) continue;
      Colour colour = ground;
      if (shadow > 0) {
        colour = Mix(colour, SHADOW, 0.22f * (1 - cover(x + shadow, y + shadow * 2 / 3)));
        colour = Mix(colour, LIGHT, 0.35f * (1 - cover(x - light, y - light)));
      }
      // The rim lies outside the body. Ink and body are mixed first and blended once, so that the
      // background does not show through the seam between them.
      Blend(x, y, brush.rim > 0 ? Mix(ink, colour, cover(x, y)) : colour, outer);
    }
  }
}

void Sheet::Glow(Point middle, float radius, const Colour& colour) {
  for (int y = std::max(0.0f, middle.y - radius); y < std::min<float>(size_, middle.y + radius); ++y) {
    for (int x = std::max(0.0f, middle.x - radius); x < std::min<float>(size_, middle.x + radius); ++x) {
      // Fades smoothly to nothing at the radius; halfway out, 0.75 squared leaves about 0.56.
      const float dx = x - middle.x, dy = y - middle.y, near = Share(1 - (dx * dx + dy * dy) / (radius * radius));
      Blend(x, y, colour, near * near);
    }
  }
}

void Sheet::RoundOff(Point middle, float radius) {
  for (int y = 0; y < size_; ++y) {
    for (int x = 0; x < size_; ++x) {
      const float kept = Share(radius - std::hypot(x - middle.x, y - middle.y));
      Colour& pixel = pixels_[y * size_ + x];
      pixel = {pixel.r * kept, pixel.g * kept, pixel.b * kept, pixel.a * kept};
    }
  }
}

// Takes a colour that is not premultiplied. It does not check x and y, so callers must clip them
// to the sheet.
void Sheet::Blend(int x, int y, const Colour& colour, float cover) {
  const float alpha = colour.a * cover, rest = 1 - alpha;
  Colour& pixel = pixels_[y * size_ + x];
  pixel = {colour.r * alpha + pixel.r * rest, colour.g * alpha + pixel.g * rest, colour.b * alpha + pixel.b * rest,
           alpha + pixel.a * rest};
}

void Sheet::SavePng(const std::string& path) const {
  engine::PngWriter picture(size_, size_);
  const Colour* pixel = pixels_.data();
  for (int y = 0; y < size_; ++y) {
    std::uint8_t* out = picture.Row(y);
    for (int x = 0; x < size_; ++x, ++pixel, out += 4) {
      std::fill_n(out, 4, 0);
      // Pixels that would round to an alpha of 0 stay all zero, which also avoids dividing by zero
      // below.
      if (pixel->a * 255 < 0.5f) continue;
      const float scale = 255 / pixel->a;
      out[0] = pixel->r * scale + 0.5f, out[1] = pixel->g * scale + 0.5f, out[2] = pixel->b * scale + 0.5f;
      out[3] = pixel->a * 255 + 0.5f;
    }
  }
  std::ofstream file(path, std::ios::binary);
  file << picture.File();
  file.close();
  // Checked after closing, so that a failed opening, writing or flushing is noticed alike.
  if (!file) throw std::runtime_error(path + " cannot be written.");
}

}  // namespace paint

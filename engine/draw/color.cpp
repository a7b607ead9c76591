/*
 * Turns colours of floats into packed pixels and back, multiplying by alpha on the way in and
 * dividing by it on the way out, and also compares and blends them.
 */
#include "engine/draw/color.h"

#include <algorithm>

namespace engine {

// The value must fit in 24 bits: red is not masked, so higher bits would carry it past 1.
Color Color::FromHex(uint32_t rrggbb, float alpha) {
  return {static_cast<float>(rrggbb >> 16) / 255.0f, static_cast<float>(rrggbb >> 8 & 255) / 255.0f,
          static_cast<float>(rrggbb & 255) / 255.0f, alpha};
}

bool operator==(const Color& a, const Color& b) {
  float r = a.r - b.r, g = a.g - b.g, blue = a.b - b.b, alpha = a.a - b.a;
  return r * r + g * g + blue * blue + alpha * alpha < 1e-10f;
}

Color Lerp(const Color& a, const Color& b, float t) {
  t = std::clamp(t, 0.0f, 1.0f);
  return {a.r + (b.r - a.r) * t, a.g + (b.g - a.g) * t, a.b + (b.b - a.b) * t, a.a + (b.a - a.a) * t};
}

Pixel ToPixel(const Color& color) {
  // Written so that a value that is no number counts as 0.
  auto within = [](float v) { return v > 0 ? std::min(v, 1.0f) : 0.0f; };
  float alpha = within(color.a);
  auto byte = [](float v) { return static_cast<Pixel>(v * 255.0f + 0.5f); };
  return byte(within(color.r) * alpha) | byte(within(color.g) * alpha) << 8 | byte(within(color.b) * alpha) << 16 |
         byte(alpha) << 24;
}

Color ToColor(Pixel pixel) {
  float alpha = static_cast<float>(pixel >> 24);
  // Without alpha there is nothing to divide by, so the colour is lost. Otherwise red 64 under
  // alpha 128 comes back as 0.5.
  if (alpha == 0) return {0, 0, 0, 0};
  auto part = [&](int shift) { return std::min(static_cast<float>(pixel >> shift & 255) / alpha, 1.0f); };
  return {part(0), part(8), part(16), alpha / 255.0f};
}

}  // namespace engine

// Colours of four floats, and the packed form that pictures and painters use.
#pragma once

#include <cstdint>

namespace engine {

struct Color {
  float r = 1, g = 1, b = 1, a = 1;

  static Color FromHex(uint32_t rrggbb, float alpha = 1);
  static Color FromBytes(int r, int g, int b, int a = 255) { return {r / 255.0f, g / 255.0f, b / 255.0f, a / 255.0f}; }

  Color operator*(const Color& o) const { return {r * o.r, g * o.g, b * o.b, a * o.a}; }
  constexpr Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
};

// Equal means nearer than 0.00001 to each other.
bool operator==(const Color& a, const Color& b);
Color Lerp(const Color& a, const Color& b, float t);  // t is held within 0 and 1

// Red in the lowest byte, then green, blue and alpha; the first three are already multiplied by alpha.
using Pixel = uint32_t;
Pixel ToPixel(const Color& color);  // components outside 0 to 1 are clamped here, and only here
Color ToColor(Pixel pixel);

}  // namespace engine

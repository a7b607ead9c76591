// A sheet to paint on, in the manner of a cel: flat colours with a dark rim, a shadow and a light edge.
#pragma once

#include <string>
#include <vector>

namespace paint {

struct Point {
  float x = 0, y = 0;
};

struct Colour {
  float r = 0, g = 0, b = 0, a = 1;
};
Colour Mix(const Colour& from, const Colour& to, float share);

// Lengths are pixels.
struct Brush {
  Colour colour;
  float rim = 0;     // width of the dark line around the shape
  float relief = 0;  // width of the shadow on the side that lies away from the light
};

class Sheet {
 public:
  explicit Sheet(int size);

  void Fill(const std::vector<Point>& outline, const Brush& brush);
  void Stroke(const std::vector<Point>& line, float width, const Brush& brush);
  void Glow(Point middle, float radius, const Colour& colour);
  // Wipes out what lies outside the circle.
  void RoundOff(Point middle, float radius);

  void SavePng(const std::string& path) const;

 private:
  void Blend(int x, int y, const Colour& colour, float cover);
  void Paint(const std::vector<Point>& points, bool isClosed, float swelling, const Brush& brush);

  int size_;
  std::vector<Colour> pixels_;  // premultiplied, the top row first
};

}  // namespace paint

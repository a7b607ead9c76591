// The figures of content/figures: what they are put together from, and how one comes onto a sheet.
#pragma once

#include <string>
#include <vector>

#include "tools/paint/sheet.h"

namespace paint {

// In the figure's own square of 512: x from its middle, y from its top.
struct Shape {
  enum class Kind { AREA, LINE, GLOW };
  Kind kind = Kind::AREA;
  int layer = 0;
  std::vector<Point> points;
  float size = 0;  // a line's width, a glow's radius
  std::string colourName;
  Colour colour;
  bool isFlat = false;  // without rim and shadow
};

struct Figure {
  std::string id;
  std::vector<Shape> shapes;  // from the back to the front
};

// Reads parts.txt and cards.txt of the folder. A mistake raises an error that names its line.
std::vector<Figure> ReadFigures(const std::string& folder);

// A square cut out of a figure.
struct View {
  int pixels;
  Point middle;
  float span;
  int firstLayer;
};
Sheet Portray(const Figure& figure, const View& view);

}  // namespace paint

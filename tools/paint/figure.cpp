/*
 * Reads figures from two text files and paints them. Lines of parts.txt build named parts out of
 * shapes, colours and a stretch; a line of cards.txt adds parts up to a figure, which is kept as a
 * part itself so that later lines can build on it. A name must therefore be read before the line
 * that uses it. Shapes carry the names of their colours until a figure is complete, so a word can
 * recolour what others brought. Portray then scales the sorted shapes to a view and paints them
 * from the lowest layer up.
 */
#include "tools/paint/figure.h"

#include <algorithm>
#include <cmath>
#include <fstream>
#include <functional>
#include <iterator>
#include <map>
#include <numbers>
#include <sstream>
#include <stdexcept>

namespace paint {
namespace {

using Words = std::vector<std::string>;
using Palette = std::map<std::string, Colour>;

// Hands the words of each line to read, and puts file and line number before whatever error that
// throws. A remark needs a space behind its "#", as the first word has to be "#" alone.
void ReadLines(const std::string& file, const std::function<void(const Words&)>& read) {
  std::ifstream in(file);
  if (!in) throw std::runtime_error(file + " cannot be read");
  int number = 0;
  for (std::string line; std::getline(in, line);) {
    // Counts empty lines and remarks too, so the number is that of the line in the file.
    ++number;
    std::istringstream stream(line);
    const Words words{std::istream_iterator<std::string>(stream), {}};
    if (words.empty() || words[0] == "#") continue;
    try {
      read(words);
    } catch (const std::exception& error) {
      throw std::runtime_error(file + ":" + std::to_string(number) + ": " + error.what());
    }
  }
}

// "#rrggbb" or a name; each "+" behind it is lighter, each "-" darker, and each "~" lets more shine through.
Colour ColourOf(const std::string& word, const Palette& palette) {
  // For "gold+~" the name is "gold", and the marks "+~" are what is left behind it. Without a mark
  // the name is the whole word.
  const std::string name = word.substr(0, word.find_first_of("+-~"));
  Colour colour;
  if (name.starts_with('#')) {
    const unsigned long hex = std::stoul(name.substr(1), nullptr, 16);
    colour = {(hex >> 16 & 255) / 255.0f, (hex >> 8 & 255) / 255.0f, (hex & 255) / 255.0f};
  } else if (palette.contains(name)) {
    colour = palette.at(name);
  } else {
    throw std::runtime_error("there is no colour " + name);
  }
  // The marks work one after the other, so a repeated one goes further: "~~" leaves 0.36 of the
  // alpha.
  for (char mark : word.substr(name.size())) {
    if (mark == '+') colour = Mix(colour, {1, 1, 1}, 0.4f);
    if (mark == '-') colour = Mix(colour, {0.08f, 0.04f, 0.14f}, 0.3f);
    if (mark == '~') colour.a *= 0.6f;
  }
  return colour;
}

struct Knot {
  Point at;
  bool isCorner;
};

// A curve through the knots that bends only at the corners.
std::vector<Point> Curve(const std::vector<Knot>& knots, bool isClosed) {
  const int count = knots.size();
  // Finds neighbours beyond the ends. In a closed curve of five knots -1 is knot 4 and 5 is knot
  // 0; in an open one the end knot stands in for the missing one.
  const auto knot = [&](int i) { return knots[isClosed ? (i + count) % count : std::clamp(i, 0, count - 1)]; };
  std::vector<Point> points;
  for (int i = 0; i < (isClosed ? count : count - 1); ++i) {
    const Point from = knot(i).at, to = knot(i + 1).at;
    // At a corner the knot takes the place of its own neighbour, so the curve there no longer
    // heeds what lies on the other side. Between two corners it becomes a straight line.
    const Point before = knot(i).isCorner ? from : knot(i - 1).at, after = knot(i + 1).isCorner ? to : knot(i + 2).at;
    constexpr int STEPS = 7;
    for (int step = 0; step < STEPS; ++step) {
      const float t = static_cast<float>(step) / STEPS;
      const auto between = [t](float a, float b, float c, float d) {
        // A Catmull-Rom spline: it gives b for a t of 0 and would give c for 1, so the curve goes
        // through the knots themselves.
        return b + 0.5f * t * (c - a + t * (2 * a - 5 * b + 4 * c - d + t * (3 * (b - c) + d - a)));
      };
      points.push_back({between(before.x, from.x, to.x, after.x), between(before.y, from.y, to.y, after.y)});
    }
  }
  // Each stretch stops short of its last knot, as the next one begins there. An open curve has no
  // next one and needs its end added: four knots give 22 points open and 28 closed.
  if (!isClosed) points.push_back(knots.back().at);
  return points;
}

// Corners on an ellipse; every second one lies at `inner` of the way out.
std::vector<Point> Round(Point middle, Point radii, int corners, float inner) {
  std::vector<Point> points;
  for (int i = 0; i < corners; ++i) {
    // Begins straight above the middle, as y grows downwards.
    const float angle = 2 * std::numbers::pi_v<float> * i / corners, reach = i % 2 ? inner : 1;
    points.push_back({middle.x + std::sin(angle) * radii.x * reach, middle.y - std::cos(angle) * radii.y * reach});
  }
  return points;
}

// Reads layer, kind and colour, and then knots, numbers and flags in any order among each other.
// "12 oval gold 40,100 8 pair" is a circle of radius 8 around 40,100 and a second one around
// -40,100. A missing knot or number makes at throw, which ReadLines reports with the line.
void ReadShape(const Words& words, std::vector<Shape>& part) {
  Shape shape;
  shape.layer = std::stoi(words.at(0));
  shape.colourName = words.at(2);
  std::vector<Knot> knots;
  std::vector<float> numbers;
  bool isPair = false, isHalf = false;
  for (const std::string& word : Words(words.begin() + 3, words.end())) {
    if (const std::size_t comma = word.find(','); comma != std::string::npos) {
      // stof stops at the comma for x, and for y at the "!" that marks a corner.
      knots.push_back({{std::stof(word), std::stof(word.substr(comma + 1))}, word.ends_with('!')});
    } else if (word == "pair") {
      isPair = true;
    } else if (word == "half") {
      isHalf = true;
    } else if (word == "flat") {
      shape.isFlat = true;
    } else {
      numbers.push_back(std::stof(word));
    }
  }
  // Goes backwards from the last knot, so the mirrored side carries on the outline where the first
  // ended. Knots on the axis are left out, as they would be there twice: 0,0 10,5 0,20 gains only
  // -10,5.
  for (int i = isHalf ? knots.size() - 1 : -1; i >= 0; --i) {
    if (knots[i].at.x != 0) knots.push_back({{-knots[i].at.x, knots[i].at.y}, knots[i].isCorner});
  }

  const std::string& kind = words[1];
  const Point first = knots.at(0).at;
  if (kind == "blob" || kind == "poly") {
    for (Knot& knot : knots) knot.isCorner |= kind == "poly";
    shape.points = Curve(knots, true);
  } else if (kind == "oval") {
    // With a single number back is that same number, which makes a circle.
    shape.points = Round(first, {numbers.at(0), numbers.back()}, 48, 1);
  } else if (kind == "star") {
    // The numbers are outer radius, inner radius and tips: "20 8 5" has ten corners, the inner
    // ones at 0.4 of the way.
    shape.points =
        Round(first, {numbers.at(0), numbers[0]}, 2 * static_cast<int>(numbers.at(2)), numbers[1] / numbers[0]);
  } else if (kind == "line" || kind == "ring") {
    shape.kind = Shape::Kind::LINE;
    shape.size = numbers.at(0);
    shape.points = kind == "line" ? Curve(knots, false) : Round(first, {numbers.at(1), numbers.back()}, 48, 1);
    // A line is not closed by itself, so the ring ends on its first point again.
    if (kind == "ring") shape.points.push_back(shape.points.front());
  } else if (kind == "glow") {
    shape.kind = Shape::Kind::GLOW;
    shape.size = numbers.at(0);
    shape.points = {first};
  } else {
    throw std::runtime_error("there is no shape " + kind);
  }
  part.push_back(shape);
  if (!isPair) return;
  // The first shape has already been copied into the part, so this turns over the second alone.
  for (Point& point : shape.points) point.x = -point.x;
  part.push_back(shape);
}

// What a word of a figure's line brings along.
struct Part {
  std::vector<Shape> shapes;
  Palette colours;
  // Stretches are multiplied together in Add, so 1 changes nothing.
  Point stretch{1, 1};
};
using Parts = std::map<std::string, Part>;

// Adds one word to a part: either "name=colour", which sets a colour, or the name of a part. Of
// two colours with the same name the later one wins, so the order of the words counts.
void Add(Part& whole, const std::string& word, const Parts& parts) {
  if (const std::size_t equals = word.find('='); equals != std::string::npos) {
    // The colour behind the "=" is looked up among those of "figure", not among those that the
    // whole has gathered so far.
    whole.colours[word.substr(0, equals)] = ColourOf(word.substr(equals + 1), parts.at("figure").colours);
    return;
  }
  const auto found = parts.find(word);
  if (found == parts.end()) throw std::runtime_error("there is no part " + word);
  const Part& part = found->second;
  whole.shapes.insert(whole.shapes.end(), part.shapes.begin(), part.shapes.end());
  for (const auto& [name, colour] : part.colours) whole.colours[name] = colour;
  whole.stretch = {whole.stretch.x * part.stretch.x, whole.stretch.y * part.stretch.y};
}

Parts ReadParts(const std::string& file) {
  Parts parts;
  // Lines before the first "part" line belong to "figure". The pointer stays good while parts are
  // added, as a map does not move its values.
  Part* part = &parts["figure"];
  ReadLines(file, [&](const Words& words) {
    if (words[0] == "part") {
      part = &parts[words.at(1)];
    } else if (words[0] == "with") {
      // Copies the named parts as they are at this line; what is added to them further down does
      // not arrive here.
      for (std::size_t i = 1; i < words.size(); ++i) Add(*part, words[i], parts);
    } else if (words[0] == "stretch") {
      part->stretch = {std::stof(words.at(1)), std::stof(words.at(2))};
    } else {
      ReadShape(words, part->shapes);
    }
  });
  return parts;
}

}  // namespace

std::vector<Figure> ReadFigures(const std::string& folder) {
  // The height that stays put when a figure is stretched, so that it neither sinks nor floats:
  // with a stretch of 0.5 a point at 296 comes down to 396, and one at 496 stays.
  constexpr float GROUND = 496;
  Parts parts = ReadParts(folder + "/parts.txt");
  std::vector<Figure> figures;
  ReadLines(folder + "/cards.txt", [&](const Words& words) {
    Part whole;
    // A figure that begins with another has what all figures have already.
    if (std::ranges::find(figures, words.at(1), &Figure::id) == figures.end()) Add(whole, "figure", parts);
    for (std::size_t i = 1; i < words.size(); ++i) Add(whole, words[i], parts);
    // Kept before colours and stretch are worked in. A figure that builds on this one can thus
    // still recolour its shapes, and does not stretch them twice.
    parts[words[0]] = whole;
    for (Shape& shape : whole.shapes) {
      shape.colour = ColourOf(shape.colourName, whole.colours);
      for (Point& point : shape.points)
        point = {point.x * whole.stretch.x, GROUND - (GROUND - point.y) * whole.stretch.y};
    }
    // Stable, so that within a layer the shapes of later words still lie over those of earlier
    // ones.
    std::ranges::stable_sort(whole.shapes, {}, &Shape::layer);
    figures.push_back({words[0], std::move(whole.shapes)});
  });
  return figures;
}

Sheet Portray(const Figure& figure, const View& view) {
  Sheet sheet(view.pixels);
  // Pixels for one unit of the figure. With 512 pixels and a span of 480 that is 1.07, so a point
  // 60 to the right of the view's middle lands 64 pixels right of the centre, at 320.
  const float scale = view.pixels / view.span, half = view.pixels / 2.0f;
  for (const Shape& shape : figure.shapes) {
    if (shape.layer < view.firstLayer) continue;
    // A copy, because the same figure is portrayed again for other views.
    std::vector<Point> points = shape.points;
    for (Point& at : points) at = {half + (at.x - view.middle.x) * scale, half + (at.y - view.middle.y) * scale};
    // The two lengths grow with the scale like the shape itself, so its shading looks alike in
    // small and large pictures.
    const Brush brush = shape.isFlat ? Brush{shape.colour} : Brush{shape.colour, 3.4f * scale, 11 * scale};
    if (shape.kind == Shape::Kind::AREA) sheet.Fill(points, brush);
    if (shape.kind == Shape::Kind::LINE) sheet.Stroke(points, shape.size * scale, brush);
    if (shape.kind == Shape::Kind::GLOW) sheet.Glow(points[0], shape.size * scale, shape.colour);
  }
  return sheet;
}

}  // namespace paint

/*
 * Turns written descriptions into pictures. A reader goes through the lines in order: a head line
 * makes a texture, and each line below it becomes one shape that is drawn at once, over what is
 * there already. Outlines are placed by a matrix, filled into a mask of cover for each pixel, and
 * mixed into the texture with a brush; words and stamps are first painted into a texture of their
 * own, whose alpha then serves as the mask. Pixels hold colours already multiplied by their alpha.
 * The built-in pictures are drawn when first asked for and then kept.
 */
#include "engine/draw/drawing.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <optional>

#include "engine/draw/description.h"

namespace engine {
namespace {

// A full circle in radians. As y points down, growing angles run clockwise on the screen,
// beginning at the right.
constexpr float TURN = 6.2831855f;

using Contour = std::vector<Vector2>;
using Outline = std::vector<Contour>;  // filled wherever the contours wind around a point

// A negative radiusY mirrors the oval, so that it winds the other way round; a ring gets its hole
// like this.
Contour Oval(Vector2 middle, float radiusX, float radiusY) {
  // Larger ovals need more corners to look round: a radius of 30 gives 40, and from 86 on it stays
  // at 96.
  const int corners = std::clamp(static_cast<int>(std::max(radiusX, radiusY)) + 10, 12, 96);
  Contour contour;
  for (int i = 0; i < corners; ++i) {
    const float angle = TURN * static_cast<float>(i) / static_cast<float>(corners);
    contour.push_back({middle.x + std::cos(angle) * radiusX, middle.y + std::sin(angle) * radiusY});
  }
  return contour;
}

// The corners come in the order of growing angles: lower right, lower left, upper left, upper
// right. A radius that is too large is cut to half the shorter side, which makes that side fully
// round.
Contour Plate(const Rectangle& area, float radius) {
  radius = std::min({radius, area.width / 2, area.height / 2});
  const Vector2 middles[] = {{area.Right() - radius, area.Bottom() - radius},
                             {area.x + radius, area.Bottom() - radius},
                             {area.x + radius, area.y + radius},
                             {area.Right() - radius, area.y + radius}};
  // Without a radius one point for each corner is enough; otherwise eleven points make a quarter
  // circle.
  const int steps = radius > 0 ? 10 : 0;
  Contour contour;
  for (int corner = 0; corner < 4; ++corner)
    for (int i = 0; i <= steps; ++i) {
      // Corner 1 with i = 5 gives 1.5 quarters, which is 135 degrees: the middle of the lower left
      // rounding.
      const float angle = TURN / 4 * (static_cast<float>(corner) + static_cast<float>(i) / 10);
      contour.push_back(middles[corner] + Vector2{std::cos(angle), std::sin(angle)} * radius);
    }
  return contour;
}

// What a round pen covers along the contours.
Outline Stroke(const Outline& outline, float width, bool isClosed) {
  // A circle at each point and a rectangle along each piece, all overlapping. They must all wind
  // the same way, or the windings would cancel out where they overlap and leave holes there.
  Outline stroke;
  for (const Contour& contour : outline)
    for (size_t i = 0; i < contour.size(); ++i) {
      const Vector2 from = contour[i], to = contour[(i + 1) % contour.size()];
      stroke.push_back(Oval(from, width / 2, width / 2));
      const float length = Distance(from, to);
      // Two equal points have no direction, and dividing by their distance would fail; the circle
      // is enough there. An open line also leaves out the piece from its last point back to the
      // first.
      if (length == 0 || (!isClosed && i + 1 == contour.size())) continue;
      // At right angles to the piece and half the width long. Its sign decides which way the
      // rectangle winds, and it has to match Oval.
      const Vector2 side = Vector2{to.y - from.y, from.x - to.x} * (width / 2 / length);
      stroke.push_back({from + side, to + side, to - side, from - side});
    }
  return stroke;
}

Rectangle Around(const Outline& outline) {
  // Without any point these stay as they are and give a negative width and height.
  Vector2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
  for (const Contour& contour : outline)
    for (Vector2 p : contour) {
      low = {std::min(low.x, p.x), std::min(low.y, p.y)};
      high = {std::max(high.x, p.x), std::max(high.y, p.y)};
    }
  return {low.x, low.y, high.x - low.x, high.y - low.y};
}

// How far each pixel of a part of a picture is covered.
struct Mask {
  // Left and top are in the picture's pixels. The cover lies row by row, counted from that corner,
  // between 0 and 1.
  int left = 0, top = 0, width = 0, height = 0;
  std::vector<float> cover;

  explicit Mask(const Rectangle& area) {
    // An empty area leaves a mask of no size, for which filling, blurring and applying have
    // nothing to do.
    if (area.IsEmpty()) return;
    // Rounded outwards, so that pixels which are only partly covered belong to it too.
    left = static_cast<int>(std::floor(area.x)), top = static_cast<int>(std::floor(area.y));
    width = static_cast<int>(std::ceil(area.Right())) - left, height = static_cast<int>(std::ceil(area.Bottom())) - top;
    cover.resize(static_cast<size_t>(width) * height);
  }

  // Cuts each pixel row into four thin rows and notes where the edges cross the middle of each.
  // Between crossings the cover is exact across, while downwards it comes in quarters.
  void Fill(const Outline& outline) {
    constexpr int ROWS = 4;  // for each pixel
    std::vector<std::vector<std::pair<float, int>>> crossings(static_cast<size_t>(height) * ROWS);
    for (const Contour& contour : outline)
      for (size_t i = 0; i < contour.size(); ++i) {
        const Vector2 a = contour[i], b = contour[(i + 1) % contour.size()];
        // Counted in thin rows, with whole numbers at their middles. An edge from 1 to 2 pixels
        // below the top runs from 3.5 to 7.5 and so crosses rows 4 to 7.
        const float from = (a.y - top) * ROWS - 0.5f, to = (b.y - top) * ROWS - 0.5f, most = height * ROWS;
        const int end = static_cast<int>(std::clamp(std::ceil(std::max(from, to)), 0.0f, most));
        // The first row counts and the end does not, so a corner shared by two edges is not
        // counted twice. A level edge gets no row at all, which also keeps the division below from
        // being one by zero. Only rows are limited here: crossings left or right of the mask still
        // count for the winding.
        for (int row = static_cast<int>(std::clamp(std::ceil(std::min(from, to)), 0.0f, most)); row < end; ++row)
          crossings[row].emplace_back(a.x - left + (b.x - a.x) * (row - from) / (to - from), to > from ? 1 : -1);
      }
    for (size_t row = 0; row < crossings.size(); ++row) {
      std::sort(crossings[row].begin(), crossings[row].end());
      int winding = 0;
      float start = 0;
      // A span lasts from where the winding leaves zero until it is zero again. Through the middle
      // of a ring it goes -1, 0, -1, 0, which makes two spans with the hole between them.
      for (auto [x, direction] : crossings[row]) {
        if (winding == 0) start = x;
        winding += direction;
        if (winding == 0) AddSpan(cover.data() + row / ROWS * width, start, x, 1.0f / ROWS);
      }
    }
  }

  // Gives every pixel it touches the full weight, then takes back what is missing at both ends.
  // From 1.25 to 3.5 with weight 0.25, pixels 1, 2 and 3 end at 0.1875, 0.25 and 0.125.
  void AddSpan(float* row, float from, float to, float weight) const {
    from = std::max(from, 0.0f), to = std::min(to, static_cast<float>(width));
    if (from >= to) return;
    // A span that ends at the right border would otherwise touch a pixel beyond the row.
    const int first = static_cast<int>(from), last = std::min(static_cast<int>(to), width - 1);
    for (int x = first; x <= last; ++x) row[x] += weight;
    row[first] -= (from - first) * weight;
    row[last] -= (last + 1 - to) * weight;
  }

  // Averages along the rows and then the columns, twice, as a single pass would fade in a straight
  // line. A radius of 4 gives a reach of 2, so both passes together spread the cover by 4 pixels.
  void Blur(float radius) {
    const int reach = std::max(static_cast<int>(radius / 2), 1);
    for (int pass = 0; pass < 2; ++pass) {
      Smear(height, width, width, 1, reach);
      Smear(width, 1, height, width, reach);
    }
  }

  // Replaces each value by the average of those up to `reach` away. With running sums the effort
  // does not grow with the reach. It serves rows and columns alike: `lineStep` leads to the next
  // line, `step` to the next value within it.
  void Smear(int lines, int lineStep, int length, int step, int reach) {
    std::vector<float> sums(static_cast<size_t>(length) + 1);
    float* sum = sums.data();
    for (int line = 0; line < lines; ++line) {
      float* values = cover.data() + line * lineStep;
      // sum[i] holds the first i values. With a reach of 2, sum[i + 3] - sum[i - 2] are the five
      // values around i. All sums of a line are ready before its values are overwritten.
      for (int i = 0; i < length; ++i) sum[i + 1] = sum[i] + values[i * step];
      // Values beyond the ends count as zero, as the divisor stays the same there; so the cover
      // fades towards the mask's border.
      for (int i = 0; i < length; ++i)
        values[i * step] =
            (sum[i + reach < length ? i + reach + 1 : length] - sum[i > reach ? i - reach : 0]) / (2 * reach + 1);
    }
  }
};

// The run tells along which way `first` turns into `last`; with NONE, `last` is ignored. OVER
// paints normally, INSIDE leaves the picture's alpha as it was, and ERASE only takes away, so that
// of its colours just the alpha matters.
struct Brush {
  enum class Run : uint8_t { NONE, DOWN, ACROSS, OUT } run = Run::NONE;
  enum class Mode : uint8_t { OVER, INSIDE, ERASE } mode = Mode::OVER;
  Color first, last;
  float blur = 0;
};

// The sheet, made smaller so that it just fits into the picture's middle.
std::shared_ptr<Texture> Shrink(const Texture& sheet, int width, int height) {
  const auto small = std::make_shared<Texture>(width, height, sheet.Name());
  // The larger ratio decides, so that both sides fit: a sheet of 200 by 100 for 50 by 50 gives 4,
  // and fills 50 by 25 in the middle.
  const float scale = std::max(static_cast<float>(sheet.Width()) / width, static_cast<float>(sheet.Height()) / height);
  // Where in the sheet a column or row of the small picture begins. The next one's beginning is
  // its end, so no sheet pixel is counted twice. Outside the sheet both are limited to the same
  // border, and the box is empty.
  const auto start = [scale](int at, int size, int sheetSize) {
    const float from = (static_cast<float>(at) - static_cast<float>(size) / 2) * scale;
    return std::clamp(static_cast<int>(from + static_cast<float>(sheetSize) / 2), 0, sheetSize);
  };
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x) {
      const int left = start(x, width, sheet.Width()), right = start(x + 1, width, sheet.Width());
      const int top = start(y, height, sheet.Height()), bottom = start(y + 1, height, sheet.Height());
      const unsigned count = static_cast<unsigned>((right - left) * (bottom - top));
      // Even a whole sheet of 2048 by 2048 pixels at 255 fits into 32 bits.
      unsigned sums[4] = {};
      for (int row = top; row < bottom; ++row)
        for (int column = left; column < right; ++column)
          for (int i = 0; i < 4; ++i) sums[i] += sheet.Pixels()[row * sheet.Width() + column] >> 8 * i & 255;
      Pixel mixed = 0;
      // Rounds to the nearest value. Since colours are multiplied by their alpha, transparent
      // pixels do not tint the average. An empty box stays transparent.
      for (int i = 0; i < 4 && count > 0; ++i) mixed |= (sums[i] + count / 2) / count << 8 * i;
      small->Pixels()[y * width + x] = mixed;
    }
  return small;
}

// A run of colours spans `area`, which `back` leads to from the picture's pixels.
void Apply(Texture& picture, Mask& mask, const Brush& brush, const Rectangle& area, const Matrix& back) {
  // This has to come before the cover is read; it changes the mask itself.
  if (brush.blur > 0) mask.Blur(brush.blur);
  const Color &a = brush.first, &b = brush.run == Brush::Run::NONE ? brush.first : brush.last;
  // Mixing the ends with their alpha multiplied in lets a run to a transparent colour fade without
  // taking on that colour.
  const float from[] = {a.r * a.a, a.g * a.a, a.b * a.a, a.a}, to[] = {b.r * b.a, b.g * b.a, b.b * b.a, b.a};
  const float* cover = mask.cover.data();
  for (int y = mask.top; y < mask.top + mask.height; ++y) {
    Pixel* row = picture.Pixels() + y * picture.Width();
    for (int x = mask.left; x < mask.left + mask.width; ++x, ++cover) {
      // So little cover changes a channel by about half a step at most.
      if (*cover < 0.002f) continue;
      // The pixel's middle, led back to where the shape was described, as a share of its area. So
      // the run of colours turns and scales together with the shape.
      const float u = (back.a * (x + 0.5f) + back.c * (y + 0.5f) + back.x - area.x) / area.width;
      const float v = (back.b * (x + 0.5f) + back.d * (y + 0.5f) + back.y - area.y) / area.height;
      float share = brush.run == Brush::Run::DOWN ? v : brush.run == Brush::Run::ACROSS ? u : 0;
      // 0 in the middle and 1 where the sides are touched; the corners of a plate lie beyond that
      // and are limited below.
      if (brush.run == Brush::Run::OUT) share = 2 * sqrtf((u - 0.5f) * (u - 0.5f) + (v - 0.5f) * (v - 0.5f));
      share = share > 1 ? 1 : share > 0 ? share : 0;
      // What remains of the old pixel: with cover 0.5 and a brush alpha of 0.5 it is 0.75.
      const float keeps = 1 - *cover * (from[3] + (to[3] - from[3]) * share);
      // INSIDE weighs the brush by the alpha already there. With 100 there and an opaque brush at
      // full cover, alpha becomes 100 + 0, as before.
      const float adds = brush.mode == Brush::Mode::OVER ? 255 : brush.mode == Brush::Mode::INSIDE ? row[x] >> 24 : 0;
      Pixel mixed = 0;
      for (int i = 0; i < 4; ++i) {
        const float value = (from[i] + (to[i] - from[i]) * share) * *cover * adds + (row[x] >> 8 * i & 255) * keeps;
        // Limited before it is shifted, since a value above 255 would spill into the next channel.
        mixed |= (value >= 255 ? 255 : value > 0 ? static_cast<Pixel>(value + 0.5f) : 0) << 8 * i;
      }
      row[x] = mixed;
    }
  }
}

class Drawer : DescriptionReader {
 public:
  // The stamps are only looked at, not copied, so they must outlive this object.
  Drawer(std::string_view source, std::string_view description, std::span<const SpriteImage> stamps = {})
      : DescriptionReader(source, description), stamps_(stamps) {}

  // All of them, or the one of that name.
  std::vector<SpriteImage> Draw(std::string_view only = {}) {
    std::vector<SpriteImage> pictures;
    bool isWanted = false;
    for (const Line& line : lines_) {
      Begin(line);
      if (line.depth == 0) {
        if (Word("a picture") != "picture") Fail("This description holds pictures only");
        const std::string& name = Word("the picture's name");
        // Before the new picture is added, since it shrinks the last one in the list, and before
        // ReadHead notes a size for the new one.
        Finish(pictures);
        // The shapes of other pictures are passed over unread, so mistakes in them are not
        // reported when one name is asked for.
        isWanted = only.empty() || name == only;
        if (isWanted) pictures.push_back(ReadHead(name));
      } else if (isWanted) {
        DrawShape(*pictures.back().texture, ReadShape());
      }
    }
    // No further head line follows the last picture to finish it.
    Finish(pictures);
    return pictures;
  }

 private:
  struct Shape {
    Outline outline;
    std::string words, font;         // in place of an outline, with their middle and size
    const Texture* stamp = nullptr;  // likewise; only where it is opaque counts
    Vector2 middle;
    float size = 0;
    Brush brush;
    // The angle is in degrees. Angle and scale refer to the picture's middle, not to the shape's
    // own.
    float edgeWidth = 0, angle = 0, scale = 1;
    Color edge;
    Vector2 shift;
    // Copies spread evenly over a full turn around the picture's middle.
    int times = 1;
  };

  Vector2 Point() {
    // Read one after the other, since x stands before y in the line.
    const float x = Number("x"), y = Number("y");
    return {x, y};
  }

  SpriteImage ReadHead(const std::string& name) {
    SpriteImage picture;
    picture.name = name;
    const int width = Whole("the width", 1, 2048), height = Whole("the height", 1, 2048);
    if (Takes("of")) {
      // The shapes are drawn on the larger sheet, in its coordinates; Finish then brings it to
      // this size.
      shrunk_ = {width, height};
      // Read ahead of the call below, because the order in which arguments are evaluated is not
      // fixed.
      const int sheetWidth = Whole("the sheet's width", 1, 2048);
      picture.texture = std::make_shared<Texture>(sheetWidth, Whole("the sheet's height", 1, 2048), name);
    } else {
      picture.texture = std::make_shared<Texture>(width, height, name);
    }
    // Finish replaces only the texture, so borders stay as written, even for a picture drawn on a
    // sheet.
    if (Takes("borders")) {
      const Vector2 leftTop = Point(), rightBottom = Point();
      picture.borders = {leftTop.x, leftTop.y, rightBottom.x, rightBottom.y};
    }
    if (HasWord()) Fail("\"" + Word("") + "\" is too much here");
    return picture;
  }

  void Finish(std::vector<SpriteImage>& pictures) {
    // Taking the size out leaves none behind, so a following picture without a sheet is not
    // shrunk.
    if (const auto size = std::exchange(shrunk_, std::nullopt))
      pictures.back().texture = Shrink(*pictures.back().texture, size->first, size->second);
  }

  // Points; "q" and "c" before one or two that only bend the way; "m" begins another contour.
  Outline ReadPath() {
    // Begins with one contour, so that there is always a last one to add to.
    Outline outline(1);
    while (HasWord()) {
      if (Takes("m")) outline.emplace_back();
      Contour& contour = outline.back();
      const int degree = Takes("q") ? 2 : Takes("c") ? 3 : 1;
      if (degree == 1) {
        // Any other word ends the path and is left for the options.
        if (!HasNumber()) break;
        contour.push_back(Point());
        continue;
      }
      if (contour.empty()) Fail("A curve needs a point to begin at");
      // The curve begins at the last point, which is in the contour already; hence the steps start
      // at 1. The last step lands on the end point.
      Contour controls{contour.back()};
      for (int i = 0; i < degree; ++i) controls.push_back(Point());
      for (int step = 1; step <= 14; ++step) {
        // Draws neighbouring points together until one is left. From 0 0 with "q 10 0 10 10", step
        // 7 gives 5 0 and 10 5, then 7.5 2.5.
        Contour p = controls;
        for (size_t count = p.size() - 1; count > 0; --count)
          for (size_t i = 0; i < count; ++i) p[i] = Lerp(p[i], p[i + 1], static_cast<float>(step) / 14);
        contour.push_back(p[0]);
      }
    }
    return outline;
  }

  Contour ReadStar() {
    const Vector2 middle = Point();
    const int corners = 2 * Whole("the number of points", 2, 64);
    const float outer = Number("the outer radius"), inner = Number("the inner radius");
    Contour contour;
    // Outer and inner corners take turns, beginning with an outer one straight up. Five points
    // make ten corners, 36 degrees apart.
    for (int i = 0; i < corners; ++i) {
      const float angle = TURN * static_cast<float>(i) / static_cast<float>(corners);
      contour.push_back(middle + Vector2{std::sin(angle), -std::cos(angle)} * (i % 2 ? inner : outer));
    }
    return contour;
  }

  Shape ReadShape() {
    Shape shape;
    const std::string& kind = Word("a shape");
    // Stays empty for all other kinds, so that "round" is an option of plates alone.
    Rectangle plate;
    if (kind == "plate" || kind == "oval") {
      const Vector2 corner = Point(), size = Point();
      if (kind == "plate") plate = {corner.x, corner.y, size.x, size.y};
      shape.outline = {kind == "plate" ? Plate(plate, 0) : Oval(corner + size / 2, size.x / 2, size.y / 2)};
    } else if (kind == "circle" || kind == "ring") {
      const Vector2 middle = Point();
      const float radius = Number("the radius");
      shape.outline = {Oval(middle, radius, radius)};
      if (kind == "ring") {
        const float inner = radius - Number("the ring's width");
        // Winds against the outer circle, so the winding inside it is zero and the middle stays
        // open.
        shape.outline.push_back(Oval(middle, inner, -inner));
      }
    } else if (kind == "star") {
      shape.outline = {ReadStar()};
    } else if (kind == "path") {
      shape.outline = ReadPath();
    } else if (kind == "line") {
      const float width = Number("the line's width");
      // The line becomes an area of its own, which the brush then fills like any other outline.
      shape.outline = Stroke(ReadPath(), width, false);
    } else if (kind == "words") {
      shape.middle = Point();
      shape.size = Number("the size");
      shape.words = Word("the words");
    } else if (kind == "stamp") {
      const std::string& name = Word("the picture's name");
      const auto stamp = std::ranges::find(stamps_, name, &SpriteImage::name);
      // The next line relies on Fail not returning, as there is no entry to read from.
      if (stamp == stamps_.end()) Fail("There is no stamp \"" + name + "\"");
      shape.stamp = stamp->texture.get();
      shape.middle = Point();
      shape.size = Number("the size");
    } else {
      Fail("There is no shape \"" + kind + "\"");
    }
    // Options may come in any order, as they only set values and nothing is drawn before the line
    // ends. If one is repeated, the last counts.
    while (HasWord()) {
      if (!plate.IsEmpty() && Takes("round"))
        shape.outline = {Plate(plate, Number("the radius"))};
      else
        ReadOption(shape);
    }
    return shape;
  }

  void ReadOption(Shape& shape) {
    // A colour by itself is where the run begins; the one after "to", "across" or "out" is where
    // it ends.
    Brush& brush = shape.brush;
    if (HasColor())
      brush.first = ReadColor();
    else if (Takes("to"))
      brush.run = Brush::Run::DOWN, brush.last = ReadColor();
    else if (Takes("across"))
      brush.run = Brush::Run::ACROSS, brush.last = ReadColor();
    else if (Takes("out"))
      brush.run = Brush::Run::OUT, brush.last = ReadColor();
    else if (Takes("edge"))
      shape.edgeWidth = Number("the edge's width"), shape.edge = ReadColor();
    else if (Takes("blur"))
      brush.blur = Number("the radius");
    else if (Takes("inside"))
      brush.mode = Brush::Mode::INSIDE;
    else if (Takes("erase"))
      brush.mode = Brush::Mode::ERASE;
    else if (Takes("turned"))
      shape.angle = Number("the angle");
    else if (Takes("scale"))
      shape.scale = Number("the scale");
    else if (Takes("moved"))
      shape.shift = Point();
    else if (Takes("times"))
      shape.times = Whole("the number of copies", 1, 128);
    else if (Takes("font"))
      shape.font = ReadFont();
    else
      Fail("A shape has no \"" + Word("") + "\"");
  }

  static void DrawShape(Texture& picture, const Shape& shape) {
    const float middleX = static_cast<float>(picture.Width()) / 2, middleY = static_cast<float>(picture.Height()) / 2;
    // The edge shares mode and blur with the shape, but has one colour throughout.
    const Brush edge{.mode = shape.brush.mode, .first = shape.edge, .last = shape.edge, .blur = shape.brush.blur};
    for (int i = 0; i < shape.times; ++i) {
      // With four copies and no angle of its own, these are 0, 90, 180 and 270 degrees.
      const float angle = shape.angle + 360.0f * static_cast<float>(i) / static_cast<float>(shape.times);
      // The right factor applies first and brings the picture's middle to the origin, so that
      // turning and scaling happen around it.
      const Matrix place =
          Matrix::From(middleX + shape.shift.x, middleY + shape.shift.y, shape.scale, shape.scale, angle) *
          Matrix::Moved(-middleX, -middleY);
      if (shape.stamp) {
        DrawStamp(picture, shape, place);
        continue;
      }
      if (!shape.words.empty()) {
        // Drawn before the letters, which then cover its inner part. It reaches out by the whole
        // width, as the letters are moved that far.
        if (shape.edgeWidth > 0) DrawWords(picture, shape, place, edge, shape.edgeWidth);
        DrawWords(picture, shape, place, shape.brush, 0);
        continue;
      }
      DrawOutline(picture, shape.outline, place, shape.brush);
      // Drawn after the filling, along the contour, so only half its width lies outside. The
      // stroke is made before it is placed, and so its width scales along.
      if (shape.edgeWidth > 0) DrawOutline(picture, Stroke(shape.outline, shape.edgeWidth, true), place, edge);
    }
  }

  static Rectangle AreaOf(const Texture& picture) {
    return {0, 0, static_cast<float>(picture.Width()), static_cast<float>(picture.Height())};
  }

  static void DrawOutline(Texture& picture, Outline outline, const Matrix& place, const Brush& brush) {
    // Measured before the points are moved, because the run of colours is laid out in the shape's
    // own coordinates.
    const Rectangle area = Around(outline), placed = place.Around(area);
    // Apply divides by this width and height.
    if (area.IsEmpty()) return;
    for (Contour& contour : outline)
      for (Vector2& point : contour) point = place * point;
    const float more = brush.blur + 1;
    // Leaves room for the blur to spread. The cut with the picture is needed as well: Apply writes
    // to every pixel of the mask without looking at the picture's borders.
    Mask mask(Intersection({placed.x - more, placed.y - more, placed.width + 2 * more, placed.height + 2 * more},
                           AreaOf(picture)));
    mask.Fill(outline);
    Apply(picture, mask, brush, area, place.Inverse());
  }

  static void DrawStamp(Texture& picture, const Shape& shape, const Matrix& place) {
    const Rectangle area{shape.middle.x - shape.size / 2, shape.middle.y - shape.size / 2, shape.size, shape.size};
    // As large as the picture, so that its pixels match the mask one to one. Only its alpha is
    // used; the colours come from the brush.
    Texture copy(picture.Width(), picture.Height());
    DrawPicture(*PaintInto(copy), *shape.stamp, place, area);
    ApplyWhereOpaque(picture, copy, shape.brush, area, place);
  }

  static void ApplyWhereOpaque(Texture& picture, const Texture& cover, const Brush& brush, const Rectangle& area,
                               const Matrix& place) {
    Mask mask(AreaOf(picture));
    // Both lie row by row and have the same size, so the index alone is enough. An alpha of 128
    // becomes a cover of about 0.5.
    std::transform(cover.Pixels(), cover.Pixels() + mask.cover.size(), mask.cover.data(),
                   [](Pixel pixel) { return static_cast<float>(pixel >> 24) / 255; });
    Apply(picture, mask, brush, area, place.Inverse());
  }

  static void DrawWords(Texture& picture, const Shape& shape, const Matrix& place, const Brush& brush, float grown) {
    const TextRun run{
        .text = shape.words, .font = shape.font.empty() ? nullptr : Font::Find(shape.font), .size = shape.size};
    const TextLayout layout = LayOutText({&run, 1}, {.align = TextAlign::CENTER});
    // The lines are centred, so x is their middle while y is their upper end. This is why half the
    // width is taken off for the area below.
    const Vector2 corner{shape.middle.x, shape.middle.y - layout.height / 2};
    Texture letters(picture.Width(), picture.Height());
    // Letters have no outline here to stroke. Twenty copies set around a circle grow them instead;
    // without growth a single one stays in place.
    for (int i = 0; i < (grown > 0 ? 20 : 1); ++i) {
      const Vector2 at = corner + Vector2{std::cos(TURN * i / 20), std::sin(TURN * i / 20)} * grown;
      DrawText(*PaintInto(letters), layout, place * Matrix::Moved(at.x, at.y));
    }
    ApplyWhereOpaque(picture, letters, brush, {corner.x - layout.width / 2, corner.y, layout.width, layout.height},
                     place);
  }

  std::span<const SpriteImage> stamps_;
  std::optional<std::pair<int, int>> shrunk_;  // of the picture that is being drawn
};

// Later lines paint over earlier ones. In "runes" the triangle is transparent, so only its edge
// shows, and its second copy, turned by 180 degrees, makes a star of six points; the small diamond
// is repeated every 30 degrees. In "skull" the eyes are erased from what was drawn before.
constexpr std::string_view STANDARD_PICTURES = R"(
picture glow 64 64
  circle 32 32 31 #ffffffb0 out #ffffff00
  circle 32 32 17 #ffffff out #ffffff00
picture dot 64 64
  circle 32 32 30
picture ring 128 128
  ring 64 64 60 9 #ffffff90 blur 4
  ring 64 64 58 4
picture halo 128 128
  circle 64 64 60 #ffffff00 out #ffffffe0 blur 3
picture runes 128 128
  ring 64 64 62 3
  ring 64 64 50 2
  path 64 15 106 88 22 88 #ffffff00 edge 2 #ffffff times 2
  path 64 4 67 9 64 14 61 9 times 12
picture square 128 128
  plate 9 9 110 110 #ffffff50 round 12 edge 6 #ffffff blur 2
picture star 64 64
  star 32 34 5 30 13
picture spark 64 64
  circle 32 32 20 #ffffffc0 out #ffffff00
  star 32 32 4 31 5
picture burst 128 128
  star 64 64 12 63 20 #ffffff out #ffffff30
picture streak 64 64
  oval 27 1 10 62 #ffffff out #ffffff00
picture beam 64 64
  plate 14 0 36 64 #ffffff00 to #ffffff blur 10
picture smoke 64 64
  circle 26 28 15 #ffffffc0 blur 7 times 3
picture flame 64 64
  path 34 3 c 34 20 52 26 50 44 c 48 64 14 64 14 43 q 14 34 21 26 q 22 34 27 35 q 22 16 34 3 #ffffff70 to #ffffff blur 2
picture drop 64 64
  path 32 3 c 38 20 51 30 51 43 c 50 66 14 66 13 43 c 13 30 26 20 32 3
picture bubble 64 64
  circle 32 32 28 #ffffff20 out #ffffffa0 edge 3 #ffffff
  oval 17 15 14 10
picture shard 64 64
  path 32 2 45 26 32 62 19 26 #ffffffb0
  path 32 2 45 26 32 62
picture snow 64 64
  line 4 32 32 32 4 m 23 9 32 17 41 9 times 6
picture plus 64 64
  plate 24 6 16 52 round 4 times 4
picture arrow 64 64
  path 32 3 57 32 41 32 41 60 23 60 23 32 7 32
picture bolt 64 64
  path 40 1 14 36 29 36 23 63 50 25 35 25
picture petal 64 64
  path 32 61 c 6 40 14 12 25 4 32 14 39 4 c 50 12 58 40 32 61
picture leaf 64 64
  path 32 2 q 60 30 32 62 q 4 30 32 2
picture heart 64 64
  path 32 58 c -14 26 16 -8 32 18 c 48 -8 78 26 32 58
picture shield 64 64
  path 32 3 q 44 11 56 11 q 58 46 32 61 q 6 46 8 11 q 20 11 32 3
picture skull 64 64
  oval 8 5 48 42
  plate 19 38 26 20 round 5
  circle 22 29 7 erase
  circle 42 29 7 erase
  line 3 28 49 28 59 m 36 49 36 59 erase
picture slash 128 128
  path 6 110 q 30 14 122 14 q 52 40 6 110
)";

}  // namespace

// The pictures have textures of their own, so the stamps are needed only during the call.
std::vector<SpriteImage> DrawPictures(std::string_view source, std::string_view description,
                                      std::span<const SpriteImage> stamps) {
  return Drawer(source, description, stamps).Draw();
}

std::shared_ptr<const SpriteImage> StandardPicture(std::string_view name) {
  // Nothing guards this map, so calls must not overlap between threads. Entries are never removed.
  static std::map<std::string, std::shared_ptr<const SpriteImage>, std::less<>> drawn;
  if (const auto found = drawn.find(name); found != drawn.end()) return found->second;
  // For Draw an empty name means all pictures, so it must not get that far.
  if (name.empty()) return nullptr;
  std::vector<SpriteImage> pictures = Drawer("the standard pictures", STANDARD_PICTURES).Draw(name);
  // An unknown name is not noted down; asking again searches the descriptions again.
  if (pictures.empty()) return nullptr;
  return drawn[std::string(name)] = std::make_shared<SpriteImage>(std::move(pictures.front()));
}

}  // namespace engine

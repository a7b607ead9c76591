/*
 * Paints shapes and pictures into small textures in memory and checks single pixels, sums or whole
 * pictures. Many tests paint with half-transparent colours over black: a pixel covered once reads
 * 0.5, a gap 0 and a pixel covered twice 0.75. Centres and corners are often placed between pixels
 * on purpose, since that is where edges go wrong.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <random>

#include "engine/draw/draw_list.h"
#include "engine/draw/shapes.h"

namespace engine {
namespace {

// The painter writes into the picture, so the picture is declared first: it is made before the
// painter and destroyed after it.
struct Canvas {
  explicit Canvas(int width = 40, int height = 40) : picture(width, height), painter(PaintInto(picture)) {
    painter->Clear({0, 0, 0, 1});
  }
  // Counted from the upper left corner.
  Color At(int x, int y) const { return picture.GetPixel(x, picture.Height() - 1 - y); }
  Texture picture;
  std::unique_ptr<Painter> painter;
};

void ExpectNear(const Color& actual, const Color& expected, float tolerance = 0.01f) {
  EXPECT_NEAR(actual.r, expected.r, tolerance);
  EXPECT_NEAR(actual.g, expected.g, tolerance);
  EXPECT_NEAR(actual.b, expected.b, tolerance);
  EXPECT_NEAR(actual.a, expected.a, tolerance);
}

TEST(Painter, FillsExactlyTheGivenPixelsWithinTheClip) {
  Canvas canvas;
  {
    ClipScope clip(*canvas.painter, {0, 0, 15, 40});
    DrawRectangle(*canvas.painter, {}, {10, 12, 10, 5}, Color{1, 0, 0, 1});
  }
  int red = 0;
  for (int y = 0; y < 40; ++y)
    for (int x = 0; x < 40; ++x) red += canvas.At(x, y).r == 1;
  // The rectangle spans columns 10 to 19 and rows 12 to 16, and the clip ends before column 15,
  // which leaves five by five pixels. With the end of the block, the clip is the whole canvas
  // again.
  EXPECT_EQ(red, 5 * 5);
  EXPECT_EQ(canvas.At(10, 12).r, 1);
  EXPECT_EQ(canvas.At(14, 16).r, 1);
  EXPECT_EQ(canvas.painter->Clip().width, 40);
}

TEST(Painter, BlendsNormallyAndAdditively) {
  Canvas canvas;
  canvas.painter->Clear({0.2f, 0.4f, 0.6f, 1});
  DrawRectangle(*canvas.painter, {}, {0, 0, 10, 10}, Color{1, 0, 0, 0.5f});
  DrawRectangle(*canvas.painter, {}, {10, 0, 10, 10}, Color{1, 0, 0, 0.5f}, 0, Blend::ADDITIVE);
  // Normal blending mixes halves: 0.2 / 2 + 1 / 2 = 0.6, and 0.4 and 0.6 are halved. Additive
  // blending adds 0.5 to the red and leaves the rest as it is.
  ExpectNear(canvas.At(5, 5), {0.6f, 0.2f, 0.3f, 1});
  ExpectNear(canvas.At(15, 5), {0.7f, 0.4f, 0.6f, 1});
}

TEST(Painter, WhatFadesOutKeepsItsColour) {
  Canvas canvas;
  DrawRectangle(*canvas.painter, {}, {0, 0, 40, 40}, {Color{1, 1, 1, 1}, Color{1, 1, 1, 0}});
  // Halfway down, white covers the black by 1 - 20.5 / 40, about 0.49. If the colour darkened
  // along with its alpha, only about a quarter would be left.
  ExpectNear(canvas.At(5, 20), {0.49f, 0.49f, 0.49f, 1});
}

// Neighbours in a mesh meet without a gap and without covering a pixel twice.
TEST(Painter, TrianglesOfAMeshShareTheirSidesExactly) {
  Canvas canvas(60, 60);
  std::vector<Vertex> vertices{{30.3f, 29.6f, 0, 0, ToPixel({1, 1, 1, 0.5f})}};
  std::vector<uint16_t> triangles;
  constexpr int CORNERS = 17;
  // Lays a fan of 17 triangles around a centre that lies between pixels. With a radius of 40, it
  // covers all the pixels checked below.
  for (int i = 0; i < CORNERS; ++i) {
    float angle = static_cast<float>(i) * 6.2831853f / CORNERS;
    vertices.push_back({30.3f + 40 * std::cos(angle), 29.6f + 40 * std::sin(angle), 0, 0, vertices[0].tint});
    // The remainder closes the ring: the last triangle, with i = 16, has the corners 0, 17 and 1.
    for (int corner : {0, i + 1, (i + 1) % CORNERS + 1}) triangles.push_back(static_cast<uint16_t>(corner));
  }
  canvas.painter->Draw(nullptr, vertices, triangles);
  for (int y = 5; y < 55; ++y)
    for (int x = 5; x < 55; ++x) ASSERT_NEAR(canvas.At(x, y).r, 0.5f, 0.01f) << x << " " << y;
}

TEST(Painter, PicturesAreSmoothWhenEnlargedAndEvenWhenReduced) {
  Texture checks(32, 32);
  for (int y = 0; y < 32; ++y)
    for (int x = 0; x < 32; ++x) checks.SetPixel(x, y, (x + y) % 2 ? Color{1, 1, 1, 1} : Color{0, 0, 0, 1});
  Canvas canvas;
  // Each pixel stands for eight by eight of the picture's. Taking just one of them would give
  // black or white instead of the average.
  DrawPicture(*canvas.painter, checks, {}, {0, 0, 4, 4});
  ExpectNear(canvas.At(1, 1), {0.5f, 0.5f, 0.5f, 1}, 0.02f);

  Texture halves(2, 1);
  halves.SetPixel(0, 0, {0, 0, 0, 1});
  halves.SetPixel(1, 0, {1, 1, 1, 1});
  for (float angle : {0.0f, 90.0f}) {
    Canvas large;
    // The turn by 90 degrees would carry the picture out to the left of the canvas, so it is moved
    // 40 to the right first.
    DrawPicture(*large.painter, halves, Matrix::From(angle == 0 ? 0.0f : 40.0f, 0, 1, 1, angle), {0, 0, 40, 40});
    auto along = [&](int place) { return angle == 0 ? large.At(place, 20).r : large.At(20, place).r; };
    EXPECT_NEAR(along(2), 0, 0.01f);
    // The two pixels have their centres at 10 and 30, and the colour changes evenly between them:
    // (19.5 - 10) / 20 = 0.475. Outside the centres it stays plain and does not mix with the
    // opposite side.
    EXPECT_NEAR(along(19), 0.5f, 0.04f);
    EXPECT_NEAR(along(37), 1, 0.01f);
  }
}

TEST(Painter, SmallPicturesFillLargeAreasToTheirEnd) {
  Texture ramp(3, 3);
  ramp.Fill(0, 0, 3, 3, {1, 0, 0, 1});
  ramp.Fill(2, 0, 1, 3, {0, 0, 1, 1});
  // Wide enough for a tiny error in the step from pixel to pixel to add up to a visible shift at
  // the far end.
  Canvas canvas(2000, 9);
  for (float angle : {0.0f, 180.0f}) {
    DrawPicture(*canvas.painter, ramp, Matrix::From(angle == 0 ? 0 : 2000, angle == 0 ? 0 : 9, 1, 1, angle),
                {0, 0, 2000, 9});
    int right = angle == 0 ? 1999 : 0;
    EXPECT_EQ(canvas.At(right, 4).b, 1);
    EXPECT_EQ(canvas.At(1999 - right, 4).r, 1);
    // Each of the three columns becomes about 667 pixels wide, with centres near 1000 and 1667 for
    // the last two. Red and blue therefore meet in equal parts at 1333, or at 666 when turned
    // around.
    EXPECT_NEAR(canvas.At(angle == 0 ? 1333 : 666, 4).r, 0.5f, 0.02f);
  }
}

TEST(Painter, EdgesOfTurnedPicturesAreSmooth) {
  Texture white(8, 8);
  white.Fill(0, 0, 8, 8, {1, 1, 1, 1});
  Canvas canvas(60, 60);
  DrawPicture(*canvas.painter, white, Matrix::From(30, 5, 1, 1, 30), {0, 0, 30, 30});
  int between = 0;
  float sum = 0;
  for (int y = 0; y < 60; ++y)
    for (int x = 0; x < 60; ++x) {
      float value = canvas.At(x, y).r;
      sum += value;
      // Counts the partly covered pixels. With hard edges there would be none, while the sum would
      // still be close to 30 * 30 = 900.
      between += value > 0.1f && value < 0.9f;
    }
  EXPECT_NEAR(sum, 900, 12);  // the picture keeps its size
  EXPECT_GT(between, 40);
}

// As one that turns about its upright axis does for a moment.
TEST(Painter, APictureThatStandsEdgeOnIsAThinLine) {
  Texture white(768, 768);
  white.Fill(0, 0, 768, 768, {1, 1, 1, 1});
  // With widths this small, a step of one pixel on the canvas crosses the picture many times over.
  // The row checked may show the line in up to two pixels or not at all.
  for (float width : {1e-2f, 1e-4f, 1e-6f}) {
    for (float angle : {0.0f, 30.0f}) {
      Canvas canvas;
      DrawPicture(*canvas.painter, white, Matrix::From(20.5f, 5, width, 1, angle), {-0.5f, 0, 1, 30});
      int seen = 0;
      for (int x = 0; x < 40; ++x) seen += canvas.At(x, 20).r > 0.05f;
      EXPECT_LE(seen, 2) << width << " " << angle;
    }
  }
}

TEST(Painter, NineSlicesKeepTheirCornersAndNeverOverlap) {
  Texture frame(30, 30);
  frame.Fill(0, 0, 30, 30, {1, 0, 0, 0.5f});
  frame.Fill(10, 10, 10, 10, {0, 0, 1, 0.5f});
  Canvas canvas(100, 60);
  // Starts at a fraction of a pixel, so the seams between the slices fall inside pixels. There an
  // overlap or a gap would differ from 0.5, which the row of checks across the upper slices would
  // show.
  DrawNineSlice(*canvas.painter, frame, {10, 10, 10, 10}, {}, {0.4f, 0.3f, 90, 50});
  ExpectNear(canvas.At(5, 5), {0.5f, 0, 0, 1});
  ExpectNear(canvas.At(50, 25), {0, 0, 0.5f, 1});
  ExpectNear(canvas.At(85, 45), {0.5f, 0, 0, 1});
  for (int x = 2; x < 88; ++x) EXPECT_NEAR(canvas.At(x, 4).r, 0.5f, 0.02f) << x;
}

TEST(Painter, PartsAreDrawnAsWithTheWhole) {
  // The fixed seed repeats the same shapes on each run, so the number printed by a failure leads
  // back to its shape.
  std::mt19937 chance(7);
  // From 0 up to but not including the given limit, in steps of a thousandth of it.
  const auto below = [&](int most) { return static_cast<float>(chance() % 1000) * static_cast<float>(most) / 1000; };
  const auto tint = [&] { return Color{below(1), below(1), below(1), below(1)}; };
  Texture spots(90, 70);
  for (int i = 0; i < 90 * 70; ++i) spots.Pixels()[i] = ToPixel(tint());
  constexpr int WIDTH = 700, HEIGHT = 90;
  Canvas whole(WIDTH, HEIGHT), parts(WIDTH, HEIGHT);
  for (int shape = 0; shape < 400; ++shape) {
    const Rectangle clip{below(300), below(30), below(700), below(90)},
        area{below(90), below(40), below(600), below(80)};
    const Matrix place =
        Matrix::From(below(200), below(30), 0.2f + below(2), 0.2f + below(2), shape % 2 ? below(360) : 0);
    const Paint paint(tint(), shape % 3 ? tint() : Color{});
    const auto draw = [&](Painter& painter) {
      const ClipScope scope(painter, clip);
      // Of five shapes in a row, the first two are pictures, the third is a rounded plate and the
      // last two are plain ones. Every second shape is turned, and plates whose number divides by
      // 7 are blended additively.
      if (shape % 5 < 2) return DrawPicture(painter, spots, place, area, paint.top);
      DrawRectangle(painter, place, area, paint, shape % 5 == 2 ? 10.0f : 0.0f,
                    shape % 7 ? Blend::NORMAL : Blend::ADDITIVE);
    };
    draw(*whole.painter);
    // The canvas is cut in four at this point. It lies at least one pixel inside each edge, so no
    // part is empty.
    const int x = 1 + static_cast<int>(below(WIDTH - 1)), y = 1 + static_cast<int>(below(HEIGHT - 1));
    for (const PixelArea& part : {PixelArea{0, 0, x, y}, {x, 0, WIDTH, y}, {0, y, x, HEIGHT}, {x, y, WIDTH, HEIGHT}})
      draw(*PaintInto(parts.picture, part));
    // The pixels must be equal to the bit, not just close. Both canvases keep what was painted
    // before, so the check after each shape names the first one that differs.
    ASSERT_TRUE(std::equal(whole.picture.Pixels(), whole.picture.Pixels() + WIDTH * HEIGHT, parts.picture.Pixels()))
        << shape;
  }
}

TEST(Painter, BrokenNumbersDrawNothing) {
  Canvas canvas;
  const Color white{1, 1, 1, 1};
  const Rectangle plate{0, 0, 10, 10};
  float broken = std::numeric_limits<float>::quiet_NaN(), huge = std::numeric_limits<float>::infinity();
  // The canvas is black and not cleared in between, so anything painted stays visible and stops
  // the test at the value that caused it.
  const auto expectNothing = [&](const std::string& what) {
    for (int i = 0; i < 40 * 40; ++i) ASSERT_EQ(canvas.At(i % 40, i / 40).r, 0) << what << " draws at " << i;
  };
  // The last value is finite, but far beyond what fits into an integer coordinate.
  for (float value : {broken, huge, -huge, 1e30f}) {
    DrawRectangle(*canvas.painter, {}, {value, 0, 10, 10}, white);
    DrawRectangle(*canvas.painter, Matrix::From(0, value, 1, 1, 20), plate, white);
    DrawRectangle(*canvas.painter, Matrix::From(0, 0, value, value, 20), plate, white, 3);
    expectNothing(std::to_string(value));
  }
  // The third clip has a negative width and counts as empty, rather than reaching from 2 to 8.
  for (const Rectangle& clip : {Rectangle{broken, 0, 10, 10}, {0, 0, 10, broken}, {8, 0, -6, 10}}) {
    canvas.painter->SetClip(clip);
    DrawRectangle(*canvas.painter, {}, plate, white);
    DrawRectangle(*canvas.painter, Matrix::From(0, 0, 1, 1, 20), plate, white, 3);
    expectNothing("a broken clip");
  }
}

TEST(Shapes, RoundedPlatesAndFramesFitTheirArea) {
  Canvas canvas(100, 60);
  DrawRectangle(*canvas.painter, {}, {10, 10, 80, 40}, {Color{1, 0, 0, 1}, Color{0, 0, 1, 1}}, 15);
  // Inside the rectangle but outside the rounding of its corner, so the ground shows through.
  EXPECT_EQ(canvas.At(11, 11).r, 0);
  ExpectNear(canvas.At(50, 10), {0.98f, 0, 0.02f, 1}, 0.03f);
  ExpectNear(canvas.At(50, 30), {0.5f, 0, 0.5f, 1}, 0.03f);
  EXPECT_EQ(canvas.At(50, 51).b, 0);

  Canvas frame(100, 60);
  DrawFrame(*frame.painter, {}, {10, 10, 80, 40}, 4, Color{1, 1, 1, 1}, 15);
  // The left side of the frame covers columns 10 to 13. Column 12 is within it, while 16 and the
  // middle stay free.
  EXPECT_GT(frame.At(12, 30).r, 0.95f);
  EXPECT_EQ(frame.At(16, 30).r, 0);
  EXPECT_EQ(frame.At(50, 30).r, 0);
  EXPECT_EQ(frame.At(11, 11).r, 0);

  Canvas round(200, 200);  // looks the same from above and from the left
  // A radius of half the width makes the frame a ring. Swapping x and y mirrors it onto itself, so
  // its upper edge has to match its left one.
  DrawFrame(*round.painter, Matrix(0.7f, 0, 0, 0.7f, 10, 10), {0, 0, 176, 176}, 8, Color{1, 1, 1, 1}, 88);
  for (int x = 0; x < 200; ++x)
    for (int y = 0; y < 30; ++y) EXPECT_NEAR(round.At(x, y).r, round.At(y, x).r, 0.1f) << x << " " << y;
}

TEST(Shapes, TranslucentPlatesAreEvenWithRoundEnds) {
  for (const float width : {41.0f, 90.0f}) {
    Canvas canvas(100, 60);
    // The radius of 100 is far more than half the height and has to be limited to it. With a width
    // of 41 the plate becomes a circle, whose round ends meet in the middle without room between
    // them and must not cover it twice.
    DrawRectangle(*canvas.painter, {}, {5, 10, width, 41}, Color{1, 1, 1, 0.5f}, 100);
    for (int y = 12; y < 49; ++y) EXPECT_NEAR(canvas.At(20, y).r, 0.5f, 0.01f) << width << " " << y;
    for (int x = 7; x < 3 + static_cast<int>(width); ++x)
      EXPECT_NEAR(canvas.At(x, 30).r, 0.5f, 0.01f) << width << " " << x;
  }
}

}  // namespace
}  // namespace engine

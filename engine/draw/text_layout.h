// Text set in lines: wrapped for Japanese and Latin, measured at once, drawn at any scale.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/draw/font.h"
#include "engine/draw/shapes.h"

namespace engine {

enum class TextAlign : uint8_t { LEFT, CENTER, RIGHT };

// A stretch of text in one style.
struct TextRun {
  std::string_view text{};
  Font* font = nullptr;  // none: the default face
  float size = 0;
  Color color{};
  float letterSpacing = 0;  // added behind each character
};

struct TextBox {
  float width = 0;  // what lines are aligned in and wrapped to
  bool wraps = false;
  TextAlign align = TextAlign::LEFT;
  float lineHeight = 0;  // from base line to base line; 0: `lineFactor` times the tallest run of the line
  float lineFactor = 1.2f;
};

struct PlacedGlyph {
  char32_t character = 0;
  Font* font = nullptr;
  float x = 0, y = 0;  // of the pen on the base line
  float size = 0;
  float advance = 0;
  Color color{};
  uint32_t index = 0;  // of the character in the whole text, in UTF-16 units
  int run = 0;         // the run it comes from
  int line = 0;
};

struct TextLayout {
  std::vector<PlacedGlyph> glyphs;
  std::vector<float> lineWidths;
  float width = 0;           // of the widest line
  float height = 0;          // from the first line's top to the last line's bottom
  Rectangle Bounds() const;  // of what is drawn; empty without visible characters
};

// A place between two characters. Where a line was broken it may also stand at the end of the upper one.
struct TextSpot {
  uint32_t index = 0;  // of the character behind it, in UTF-16 units
  bool isLineEnd = false;
};
Rectangle CaretAt(const TextLayout& layout, const TextSpot& spot);  // without a width
int LineOf(const TextLayout& layout, const TextSpot& spot);
TextSpot SpotAt(const TextLayout& layout, Vector2 point);  // the nearest
TextSpot SpotInLine(const TextLayout& layout, int line, float x);
std::vector<Rectangle> AreasOf(const TextLayout& layout, uint32_t from, uint32_t to);  // one a line

// Japanese breaks between any two characters, except before closing and after opening punctuation; Latin breaks at
// spaces, and within a word only where the word alone is wider than the box. "\n" always breaks.
TextLayout LayOutText(std::span<const TextRun> runs, const TextBox& box);

// `tint` multiplies the colours of the glyphs; one of two colours runs from the top to the bottom of each line.
void DrawText(Painter& painter, const TextLayout& layout, const Matrix& matrix, const Paint& tint = Color{},
              Blend blend = Blend::NORMAL);

}  // namespace engine

/*
 * Runs of text become placed glyphs, which are then drawn or searched for caret spots. Setter
 * lists the characters of all runs in order, splits them into paragraphs at line breaks, picks the
 * line starts and lets EndLine place each line below the one before. DrawText gathers glyph
 * pictures into batches of quads, or hands plain words to a painter that is a TextReader. The
 * functions for carets and marks read only the placed glyphs, and count on their being in text
 * order with rising indices.
 */
#include "engine/draw/text_layout.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

#include "engine/base/text.h"
#include "engine/draw/text_reader.h"

namespace engine {

namespace {

// Scripts without spaces, whose lines may end behind any character.
bool IsWide(char32_t c) {
  return (c >= 0x2E80 && c <= 0xA4CF) || (c >= 0xAC00 && c <= 0xD7A3) || (c >= 0xF900 && c <= 0xFAFF) ||
         (c >= 0xFE30 && c <= 0xFE4F) || (c >= 0xFF00 && c <= 0xFFEF) || (c >= 0x20000 && c <= 0x3FFFF) ||
         (c >= 0x2460 && c <= 0x27BF);
}

bool IsOneOf(char32_t c, std::u32string_view set) {
  return set.find(c) != std::u32string_view::npos;
}

// Closing brackets, full stops, small kana and the like must not come first on a line.
bool MayBegin(char32_t c) {
  return !IsOneOf(c,
                  U"、。，．,.・:;：；!?！？゛゜ヽヾゝゞ々ー—…‥)）]］｝}〕〉》」』】〟’”%％"
                  U"ぁぃぅぇぉっゃゅょゎァィゥェォッャュョヮヵヶ");
}

// Opening brackets and currency signs must stay with what follows them.
bool MayEnd(char32_t c) {
  return !IsOneOf(c, U"([（［｛{〔〈《「『【〝‘“#＃¥￥$");
}

bool MayBreak(char32_t before, char32_t after) {
  // Among several spaces only the last allows a break, so a new line does not begin with a space
  // left over from the old one.
  if (before == ' ' || before == U'\u3000') return after != ' ';
  if (after == ' ') return false;  // the space goes first, and ends the line
  return (IsWide(before) || IsWide(after)) && MayBegin(after) && MayEnd(before);
}

// Behind punctuation, and where a word begins: hiragana end most words and begin few.
bool EndsPhrase(char32_t before, char32_t after) {
  const auto isHiragana = [](char32_t c) { return c >= 0x3041 && c <= 0x309F; };
  // The two excepted kana are often polite prefixes, as in お茶, and belong to the word behind them.
  return IsOneOf(before, U" \u3000、。，．・！？!?)）」』】") ||
         (isHiragana(before) && !isHiragana(after) && !IsOneOf(before, U"おご"));
}

class Setter {
 public:
  Setter(std::span<const TextRun> runs, const TextBox& box) : box_(box) {
    // Counts on through all runs, so an index names a place in their joined text.
    uint32_t index = 0;
    for (size_t r = 0; r < runs.size(); ++r) Add(runs[r], static_cast<int>(r), index);
  }

  TextLayout Set() {
    auto& all = layout_.glyphs;
    size_t start = 0;
    // The step past the last glyph closes the last paragraph. An empty text thus still gets one
    // line, and a line break at the end opens an empty one.
    for (size_t i = 0; i <= all.size(); ++i) {
      if (i < all.size() && all[i].character != '\n') continue;
      std::vector<size_t> breaks = box_.wraps ? Wrap(start, i) : std::vector<size_t>{};
      if (box_.align == TextAlign::CENTER && !breaks.empty()) Balance(start, i, breaks);
      if (box_.align != TextAlign::CENTER && !breaks.empty()) FillLastLine(start, i, breaks);
      for (size_t next : breaks) EndLine(std::exchange(start, next), next);
      // Includes the line break itself, whose font size gives an empty line its height.
      EndLine(start, std::min(i + 1, all.size()));
      start = i + 1;
    }
    // The last line counts with its font size, not its line height: three lines of size 20 at a
    // height of 30 make 90 - 30 + 20 = 80.
    layout_.height = top_ - lastLineHeight_ + lastSize_;
    // Only now, since EndLine needed them. Their indices stay unused, so the other glyphs still
    // match the text.
    std::erase_if(all, [](const PlacedGlyph& g) { return g.character == '\n'; });
    return std::move(layout_);
  }

 private:
  void Add(const TextRun& run, int number, uint32_t& index) {
    Font* font = run.font ? run.font : &Font::Default();
    PlacedGlyph glyph{.font = font, .size = run.size, .color = run.color, .run = number};
    for (size_t place = 0; place < run.text.size();) {
      glyph.character = NextCharacter(run.text, place);
      glyph.index = index;
      // UTF-16 writes characters above 0xFFFF as two units. A carriage return is counted here,
      // too, before it is dropped.
      index += glyph.character > 0xFFFF ? 2 : 1;
      if (glyph.character == '\r') continue;
      bool isBreak = glyph.character == '\n';
      glyph.advance = isBreak ? 0 : font->GetAdvance(glyph.character, run.size) + run.letterSpacing;
      layout_.glyphs.push_back(glyph);
      // Runs parallel to the glyphs, so that the spacing behind the last glyph of a line can be
      // taken off its width.
      spacing_.push_back(isBreak ? 0 : run.letterSpacing);
    }
  }

  char32_t Character(size_t i) const { return layout_.glyphs[i].character; }

  // Where the further lines of a paragraph begin, each line as full as can be.
  std::vector<size_t> Wrap(size_t start, size_t end) const {
    const auto& all = layout_.glyphs;
    std::vector<size_t> breaks;
    size_t lastBreak = start;
    float x = 0;
    for (size_t i = start; i < end; ++i) {
      if (i > start && MayBreak(Character(i - 1), Character(i))) lastBreak = i;
      // Spaces may hang over the edge, and the spacing behind the last letter does not count; the
      // 0.01 allows for rounding.
      if (i > start && all[i].character != ' ' && x + all[i].advance - spacing_[i] > box_.width + 0.01f) {
        // Goes back to the last permitted break, or cuts the word here if the line has none. In a
        // box of 10, with letters of width 1, "hello world" overflows at the d; the new line
        // begins at 6, and x becomes 4 for "worl".
        start = lastBreak = lastBreak > start ? lastBreak : i;
        breaks.push_back(start);
        x = 0;
        for (size_t k = start; k < i; ++k) x += all[k].advance;
      }
      x += all[i].advance;
    }
    return breaks;
  }

  // The same number of lines, but of like lengths, and ending with a sentence or a phrase where they can.
  void Balance(size_t start, size_t end, std::vector<size_t>& breaks) const {
    // An entry ways[line][n] is the cheapest way to set the first n glyphs in exactly that many
    // lines; `from` is where the last of them begins.
    struct Way {
      float cost = std::numeric_limits<float>::infinity();
      size_t from = 0;
    };
    // One row for no lines at all, and one for each line, of which there is one more than breaks.
    std::vector<std::vector<Way>> ways(breaks.size() + 2, std::vector<Way>(end - start + 1));
    ways[0][0].cost = 0;
    for (size_t line = 1; line < ways.size(); ++line) {
      for (size_t to = start + 1; to <= end; ++to) {
        if (to < end && !MayBreak(Character(to - 1), Character(to))) continue;
        const bool endsSentence = to == end || IsOneOf(Character(to - 1), U"。！？!?");
        // Ending inside a phrase costs most, at its end less, at the end of a sentence nothing.
        const float toll = endsSentence ? 0 : EndsPhrase(Character(to - 1), Character(to)) ? 0.05f : 0.15f;
        Way& best = ways[line][to - start];
        float width = 0;
        // The line grows backwards from its end, so it can stop at the first glyph that makes it
        // too wide. While the width is 0, spaces are passed over and the last letter's spacing is
        // left out.
        for (size_t from = to; from-- > start;) {
          const PlacedGlyph& glyph = layout_.glyphs[from];
          if (width > 0 || glyph.character != ' ') width += glyph.advance - (width > 0 ? 0 : spacing_[from]);
          if (width > box_.width + 0.01f) break;
          // Squaring the empty share favours like lengths: in a box of 10, lines of 10 and 4 cost
          // 0.36, two of 7 only 0.18. Starts that cannot be reached have infinite cost and never
          // win.
          const float room = 1 - width / box_.width, cost = ways[line - 1][from - start].cost + room * room + toll;
          if (cost < best.cost) best = {cost, from};
        }
      }
    }
    if (std::isinf(ways.back().back().cost)) return;  // a word is wider than the box
    // Walks back from the end: row i + 1 tells where that line begins, which is break i - 1 and
    // the end of the line before.
    for (size_t i = breaks.size(), at = end; i > 0; --i) at = breaks[i - 1] = ways[i + 1][at - start].from;
  }

  // One with hardly a word takes another from the line before.
  void FillLastLine(size_t start, size_t end, std::vector<size_t>& breaks) const {
    constexpr size_t FEW = 3;
    // A reference into the list, so assigning to it moves the break itself.
    size_t& last = breaks.back();
    if (end - last > FEW) return;
    const size_t before = breaks.size() > 1 ? breaks[breaks.size() - 2] : start;
    float width = 0;
    // Searches back no further than the middle of the line before, so that line keeps about half.
    // With lines from 0 and 12 it stops at 6. The bound is at least 1, so i - 1 is valid below.
    for (size_t i = end; i-- > (before + last + 1) / 2;) {
      width += layout_.glyphs[i].advance;
      // The lengthened last line would not fit; the old break stays.
      if (width > box_.width) return;
      if (i < last && MayBreak(Character(i - 1), Character(i)) && EndsPhrase(Character(i - 1), Character(i))) {
        last = i;
        return;
      }
    }
  }

  void EndLine(size_t start, size_t end) {
    auto& all = layout_.glyphs;
    float size = 0, x = 0, width = 0;
    for (size_t i = start; i < end; ++i) {
      size = std::max(size, all[i].size);
      all[i].x = x;
      x += all[i].advance;
      // Spaces at its end do not move a line.
      if (all[i].character != ' ' && all[i].character != '\n') width = x - spacing_[i];
    }
    // Without glyphs, as behind a final line break, the line takes the size of the one before.
    if (size == 0) size = lastSize_ > 0 ? lastSize_ : all.empty() ? 0 : all.back().size;
    // In a box of 100, a line of 60 moves by 20 when centred and by 40 when aligned right.
    float shift =
        box_.align == TextAlign::LEFT ? 0 : (box_.width - width) * (box_.align == TextAlign::CENTER ? 0.5f : 1);
    for (size_t i = start; i < end; ++i) {
      all[i].x += shift;
      // A glyph's y is its base line, not its top.
      all[i].y = top_ + size * Font::ASCENT;
      // The number of lines ended so far, so the width must be added only afterwards.
      all[i].line = static_cast<int>(layout_.lineWidths.size());
    }
    layout_.lineWidths.push_back(width);
    layout_.width = std::max(layout_.width, width);
    lastSize_ = size;
    lastLineHeight_ = box_.lineHeight > 0 ? box_.lineHeight : size * box_.lineFactor;
    top_ += lastLineHeight_;
  }

  // Only a reference: the box must outlive the setter.
  const TextBox& box_;
  TextLayout layout_;
  std::vector<float> spacing_;
  float top_ = 0, lastSize_ = 0, lastLineHeight_ = 0;
};

// Glyph pictures are made for few sizes, so that a text that grows does not need new ones in every frame.
int PictureSize(float size) {
  // Larger glyphs are stretched from a picture of 320. The steps widen with the size: 51 becomes
  // 52, and 130 becomes 132.
  size = std::clamp(size, 1.0f, 320.0f);
  float step = size < 48 ? 1 : size < 96 ? 2 : size < 192 ? 4 : 8;
  return std::max(static_cast<int>(std::round(size / step) * step), 1);
}

// Collects quads that lie on one picture.
class Batch {
 public:
  Batch(Painter& painter, Blend blend, size_t glyphs) : painter_(painter), blend_(blend) {
    vertices_.reserve(4 * glyphs);
    triangles_.reserve(6 * glyphs);
  }
  // Draws what is left, so the last glyphs appear only when the batch ends.
  ~Batch() { Flush(); }

  void Add(const Texture* texture, const Matrix& matrix, const Rectangle& box, const Rectangle& uv, Pixel top,
           Pixel bottom) {
    // Corners are numbered in 16 bits, so a batch must end well before 65536 of them. Flushing on
    // a change of picture also keeps the drawing order.
    if (texture != texture_ || vertices_.size() > 60000) Flush();
    texture_ = texture;
    auto first = static_cast<uint16_t>(vertices_.size());
    auto add = [&](float x, float y, float u, float v, Pixel tint) {
      Vector2 p = matrix * Vector2{x, y};
      vertices_.push_back({p.x, p.y, u, v, tint});
    };
    add(box.x, box.y, uv.x, uv.y, top);
    add(box.Right(), box.y, uv.Right(), uv.y, top);
    add(box.Right(), box.Bottom(), uv.Right(), uv.Bottom(), bottom);
    add(box.x, box.Bottom(), uv.x, uv.Bottom(), bottom);
    for (int corner : {0, 1, 2, 0, 2, 3}) triangles_.push_back(static_cast<uint16_t>(first + corner));
  }

 private:
  void Flush() {
    if (!vertices_.empty()) painter_.Draw(texture_, vertices_, triangles_, blend_);
    vertices_.clear();
    triangles_.clear();
  }

  Painter& painter_;
  Blend blend_;
  const Texture* texture_ = nullptr;
  std::vector<Vertex> vertices_;
  std::vector<uint16_t> triangles_;
};

}  // namespace

TextLayout LayOutText(std::span<const TextRun> runs, const TextBox& box) {
  return Setter(runs, box).Set();
}

Rectangle TextLayout::Bounds() const {
  Rectangle bounds;
  // The first box replaces the empty rectangle, which would otherwise pull the origin into the
  // bounds. Blanks alone leave it empty.
  bool isFirst = true;
  for (const PlacedGlyph& glyph : glyphs) {
    if (glyph.character == ' ' || glyph.character == U'\u3000') continue;
    Rectangle box{glyph.x, glyph.y - glyph.size * Font::ASCENT, glyph.advance, glyph.size};
    bounds = isFirst ? box : Union(bounds, box);
    isFirst = false;
  }
  return bounds;
}

// --- Places between characters

namespace {

Rectangle AreaOf(const PlacedGlyph& glyph) {
  return {glyph.x, glyph.y - glyph.size * Font::ASCENT, glyph.advance, glyph.size};
}

// The character before or behind the spot, on whose line it stands; null without any.
std::pair<const PlacedGlyph*, bool> NeighbourOf(const TextLayout& layout, const TextSpot& spot) {
  const auto& glyphs = layout.glyphs;
  if (glyphs.empty()) return {nullptr, false};
  const auto next = std::ranges::find_if(glyphs, [&](const PlacedGlyph& glyph) { return glyph.index >= spot.index; });
  // With a line broken before index 6, spot 6 stands before that glyph, but as a line end it
  // stands behind the previous one, on the upper line.
  const bool isBehind = next == glyphs.end() || (spot.isLineEnd && next != glyphs.begin());
  return {isBehind ? &*std::prev(next) : &*next, isBehind};
}

}  // namespace

Rectangle CaretAt(const TextLayout& layout, const TextSpot& spot) {
  const auto [glyph, isBehind] = NeighbourOf(layout, spot);
  if (!glyph) return {};
  const Rectangle area = AreaOf(*glyph);
  return {isBehind ? area.Right() : area.x, area.y, 0, area.height};
}

int LineOf(const TextLayout& layout, const TextSpot& spot) {
  const PlacedGlyph* glyph = NeighbourOf(layout, spot).first;
  return glyph ? glyph->line : 0;
}

TextSpot SpotAt(const TextLayout& layout, Vector2 point) {
  const auto distance = [&](const PlacedGlyph& glyph) {
    // The height of the middle of the glyph's box, reckoned from its base line; x plays no part in
    // choosing the line.
    return std::abs(glyph.y - glyph.size * (Font::ASCENT - 0.5f) - point.y);
  };
  const auto nearest = std::ranges::min_element(layout.glyphs, {}, distance);
  return nearest == layout.glyphs.end() ? TextSpot() : SpotInLine(layout, nearest->line, point.x);
}

TextSpot SpotInLine(const TextLayout& layout, int line, float x) {
  TextSpot spot;
  for (const PlacedGlyph& glyph : layout.glyphs) {
    if (glyph.line != line) continue;
    // The left half of a glyph means the spot before it, the right half the one behind.
    if (x < glyph.x + glyph.advance / 2) return {glyph.index, false};
    // Behind the last glyph of a line that others follow, the spot is marked as a line end, or the
    // caret would jump to the next line.
    spot = {glyph.index + (glyph.character > 0xFFFF ? 2 : 1), glyph.line < layout.glyphs.back().line};
  }
  return spot;
}

std::vector<Rectangle> AreasOf(const TextLayout& layout, uint32_t from, uint32_t to) {
  std::vector<Rectangle> areas;
  int line = -1;
  for (const PlacedGlyph& glyph : layout.glyphs) {
    if (glyph.index < from || glyph.index >= to) continue;
    const Rectangle area = AreaOf(glyph);
    // The line starts as -1, so the first glyph opens an area and back() is not called on an empty
    // list. Later glyphs on the same line widen it.
    if (std::exchange(line, glyph.line) == glyph.line)
      areas.back() = Union(areas.back(), area);
    else
      areas.push_back(area);
  }
  return areas;
}

static void ReadOut(TextReader& reader, const TextLayout& layout, const Matrix& matrix, const Color& tint) {
  const auto textOf = [](std::span<const PlacedGlyph> glyphs) {
    std::string text;
    for (const PlacedGlyph& glyph : glyphs) {
      if (glyph.character >= U' ') AppendUtf8(text, glyph.character);
    }
    return text;
  };
  std::string text = textOf(layout.glyphs);
  if (text.empty()) return;
  const Color usual = layout.glyphs[0].color;
  // The whole text goes first in the first glyph's colour; then each stretch on one line in
  // another colour is read out separately.
  reader.Read(std::move(text), matrix.Around(layout.Bounds()), usual * tint);
  for (auto first = layout.glyphs.begin(), end = first; first != layout.glyphs.end(); first = end) {
    end = std::find_if(first, layout.glyphs.end(), [&](const PlacedGlyph& glyph) {
      return glyph.line != first->line || !(glyph.color == first->color);
    });
    if (first->color == usual) continue;
    TextLayout words;
    words.glyphs.assign(first, end);
    reader.ReadColored(textOf(words.glyphs), matrix.Around(words.Bounds()), first->color * tint);
  }
}

void DrawText(Painter& painter, const TextLayout& layout, const Matrix& matrix, const Paint& tint, Blend blend) {
  float scale = (matrix.ScaleX() + matrix.ScaleY()) / 2;
  // Written as a negation so that NaN is turned away as well.
  if (!(scale > 0) || !std::isfinite(scale)) return;
  if (auto* reader = dynamic_cast<TextReader*>(&painter))
    return ReadOut(*reader, layout, matrix, Lerp(tint.top, tint.bottom, 0.5f));
  // Neither turned, slanted nor mirrored, and scaled alike both ways within 2 percent.
  bool isUpright = matrix.b == 0 && matrix.c == 0 && matrix.a > 0 && matrix.d > 0 &&
                   std::abs(matrix.a - matrix.d) < matrix.a * 0.02f;
  Batch batch(painter, blend, layout.glyphs.size());
  bool isEven = tint.top == tint.bottom;
  for (const PlacedGlyph& glyph : layout.glyphs) {
    int pictureSize = PictureSize(glyph.size * scale);
    Glyph drawn = glyph.font->GetGlyph(glyph.character, pictureSize);
    if (!drawn.picture) continue;
    // Text units for one pixel of the picture: size 20 at scale 1.5 uses a picture of 30 and gives
    // 2/3, and 2/3 * 1.5 = 1 takes the sharp path below.
    float unit = glyph.size / static_cast<float>(pictureSize);
    auto colorAt = [&](float y) {  // counted from the base line
      // Adding the ascent makes the share 0 at the top of the glyph's box and 1 at its bottom, so
      // the colours run alike over each line.
      return ToPixel(glyph.color * Lerp(tint.top, tint.bottom, y * unit / glyph.size + Font::ASCENT));
    };
    Pixel top = isEven ? ToPixel(glyph.color * tint.top) : colorAt(drawn.box.y);
    Pixel bottom = isEven ? top : colorAt(drawn.box.Bottom());
    if (isUpright && std::abs(unit * scale - 1) < 0.03f) {  // pixel upon pixel, as sharp as it was made
      // Whole pixels for the pen keep the picture from being blurred between two of them.
      Vector2 pen = matrix * Vector2{glyph.x, glyph.y};
      batch.Add(drawn.picture, Matrix::Moved(std::round(pen.x), std::round(pen.y)), drawn.box, drawn.uv, top, bottom);
    } else {
      batch.Add(drawn.picture, matrix * Matrix{unit, 0, 0, unit, glyph.x, glyph.y}, drawn.box, drawn.uv, top, bottom);
    }
  }
}

}  // namespace engine

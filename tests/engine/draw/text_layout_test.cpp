/*
 * Checks how styled text is broken into lines, measured, aligned and painted. Runs go into
 * LayOutText, and the tests read the placed glyphs back, either through Lines as plain strings or
 * directly as positions, colours and indices. The last test paints a layout into a texture and
 * looks at single pixels, which ties the layout's figures to what is seen.
 */
#include "engine/draw/text_layout.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "engine/base/text.h"

namespace engine {
namespace {

// Sorts the glyphs back into strings by their line number. The count comes from lineWidths, so a
// line without glyphs still gives an empty string. Spaces at the ends are cut, since a break may
// leave one there.
std::vector<std::string> Lines(std::string_view text, float width, TextAlign align = TextAlign::LEFT) {
  TextRun run{.text = text, .size = 20};
  TextLayout layout = LayOutText({&run, 1}, {.width = width, .wraps = true, .align = align});
  std::vector<std::string> lines(layout.lineWidths.size());
  for (const PlacedGlyph& glyph : layout.glyphs) AppendUtf8(lines[static_cast<size_t>(glyph.line)], glyph.character);
  for (std::string& line : lines)
    while (line.ends_with(' ')) line.pop_back();
  return lines;
}

TEST(TextLayout, WrapsLatinAtSpacesAndJapaneseAnywhereButAtPunctuation) {
  struct {
    const char *text, *widest;  // the box is as wide as this
    std::vector<std::string> lines;
  } cases[] = {
      {"one two three", "one two", {"one two", "three"}},
      {"two\nlines", "two lines", {"two", "lines"}},
      {"漢字漢字漢字", "漢字漢字", {"漢字漢字", "漢字"}},
      {"漢字漢字。漢字", "漢字漢字", {"漢字漢", "字。漢字"}},  // no full stop begins a line
      {"漢字漢「字」漢", "漢字漢字", {"漢字漢", "「字」漢"}},  // no bracket ends one
      {"漢字 abcdefgh", "abcdefgh", {"漢字", "abcdefgh"}},
      {"駒を返して選びます。", "駒を返して選びます", {"駒を返して", "選びます。"}},  // no lone character is left over
      {"abcdefghijkl", "abcdef", {"abcdef", "ghijkl"}},                              // a word too long for any line
      {"", "a", {""}},
  };
  for (const auto& c : cases) {
    TextRun widest{.text = c.widest, .size = 20};
    // The box is as wide as the widest string laid out by itself, plus 1 so that rounding cannot
    // push its last character down.
    EXPECT_EQ(Lines(c.text, LayOutText({&widest, 1}, {}).width + 1), c.lines) << c.text;
  }
}

// There are never more lines than in a text that begins at the left.
TEST(TextLayout, CentredLinesAreBalancedAndEndWithPhrases) {
  using Lined = std::vector<std::string>;
  // A Japanese character is as wide as its size, so twelve take 12 * 20 = 240, and 1 is spare.
  const auto centred = [](const char* text) { return Lines(text, 241, TextAlign::CENTER); };  // twelve characters
  // Filled from the left, these 18 characters would break into 12 and 6. Balanced, they break into
  // 8 and 10, behind a phrase.
  EXPECT_EQ(centred("同じ駒は二枚より多く選択できません。"), (Lined{"同じ駒は二枚より", "多く選択できません。"}));
  EXPECT_EQ(centred("漢字漢字漢字漢字漢字漢字漢字"), (Lined{"漢字漢字漢字漢", "字漢字漢字漢字"}));
  EXPECT_EQ(centred("一\nabcdefghijklmnopqrstuvwxyzabcdefghijklmnopqrstuvwxyz").size(), 4u);
}

TEST(TextLayout, MeasuresAndAligns) {
  TextRun run{.text = "漢字", .size = 30, .letterSpacing = 4};
  // The text is 30 + 4 + 30 = 64 wide, which leaves 200 - 64 = 136 free. RIGHT puts all of it
  // before the text, CENTER half, 68.
  for (auto [align, left] :
       {std::pair{TextAlign::LEFT, 0.0f}, {TextAlign::CENTER, 68.0f}, {TextAlign::RIGHT, 136.0f}}) {
    TextLayout layout = LayOutText({&run, 1}, {.width = 200, .align = align});
    EXPECT_FLOAT_EQ(layout.width, 64);  // the space behind the last character does not count
    EXPECT_FLOAT_EQ(layout.height, 30);
    EXPECT_FLOAT_EQ(layout.glyphs[0].x, left);
  }
  TextRun three{.text = "一\n二\n三", .size = 30};
  // Two steps of 45 and the last line's own 30.
  EXPECT_FLOAT_EQ(LayOutText({&three, 1}, {.lineHeight = 45}).height, 120);
}

// Positions are counted the way the game's texts count.
TEST(TextLayout, RunsKeepTheirStylesAndPlaces) {
  TextRun runs[] = {{.text = "𠮷漢", .size = 20}, {.text = "b", .size = 40, .color = {1, 0, 0, 1}}};
  TextLayout layout = LayOutText(runs, {});
  ASSERT_EQ(layout.glyphs.size(), 3u);
  // The first character lies beyond U+FFFF and counts as two, as in UTF-16, so "b" stands at 2 + 1
  // = 3.
  EXPECT_EQ(layout.glyphs[2].index, 3u);
  EXPECT_EQ(layout.glyphs[2].color, (Color{1, 0, 0, 1}));
  EXPECT_FLOAT_EQ(layout.glyphs[2].x - layout.glyphs[1].x, 20);
  EXPECT_FLOAT_EQ(layout.glyphs[0].y, layout.glyphs[2].y);  // one base line
}

TEST(Font, NamesLeadToFaces) {
  EXPECT_EQ(Font::Find("FOT-Rodin Pro"), Font::Find("FOT-RodinPro-B SDF"));
  EXPECT_NE(Font::Find("FOT-ModeMinA Std"), Font::Find("FOT-Rodin Pro"));
  EXPECT_EQ(Font::Find("Nobody's"), nullptr);
  EXPECT_FLOAT_EQ(Font::Default().GetAdvance(U'漢', 30), 30);
  EXPECT_EQ(Font::Default().GetAdvance(U'\U0010FFFD', 30), 0);
}

TEST(DrawText, GlyphsAppearWhereTheLayoutPutsThem) {
  TextRun run{.text = "■", .size = 40};
  TextLayout layout = LayOutText({&run, 1}, {});
  for (float scale : {1.0f, 0.5f, 2.0f}) {
    Texture picture(120, 120);
    DrawText(*PaintInto(picture), layout, Matrix::From(20, 20, scale, scale, 0), Color{1, 0, 0, 1});
    float middle = 20 + 20 * scale;
    // Pixel rows count from the bottom but the layout's from the top, hence 119 - middle.
    Color color = picture.GetPixel(static_cast<int>(middle), 119 - static_cast<int>(middle));
    EXPECT_GT(color.a, 0.95f) << scale;
    EXPECT_EQ(picture.GetPixel(15, 119 - static_cast<int>(middle)).a, 0);
    // This is 5 beyond the right edge: 65, 45 or 105, all still inside the 120 pixels.
    EXPECT_EQ(picture.GetPixel(static_cast<int>(25 + 40 * scale), 119 - static_cast<int>(middle)).a, 0);
  }
}

}  // namespace
}  // namespace engine

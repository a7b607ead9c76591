/*
 * Checks how texts are fitted to fields and canvas elements, and how colour tags become coloured
 * glyphs. Fitting looks for a size between two limits; if even the smallest is too wide, the text
 * is cut and ends in a mark and a trailing part. Widths are taken from the font itself, so the
 * tests do not depend on its exact measures. Colours are read from what is painted, through a
 * painter that only takes notes.
 */
#include "game/base/view/text_utils.h"

#include <gtest/gtest.h>

#include "engine/base/text.h"
#include "engine/canvas/canvas_element.h"
#include "engine/canvas/canvas_rect.h"
#include "engine/draw/painter.h"
#include "engine/run/frame_loop.h"

namespace game {
namespace {

TEST(TextUtils, SplitsAtTheMultiplicationSign) {
  using Parts = std::pair<std::string, std::string>;
  // The sign stays with the second part, and whatever follows a second sign is dropped.
  EXPECT_EQ(TextUtils::Split("石×2×3"), Parts("石", "×2"));
  EXPECT_EQ(TextUtils::Split("石"), Parts("石", ""));
}

TEST(TextUtils, SizesFollowTheField) {
  auto shared = std::make_shared<TextFormat>();
  shared->size = 12;
  TextField field(shared);
  const std::string text = "0123456789";
  float width = 0;
  for (char digit : text) width += field.GetAdvance(digit, 20);
  // The text fits this width at 20 * 1.25 = 25, which lies between the limits and so shows that
  // the size is computed, not clamped.
  field.SetWidth(width * 1.25f);

  TextUtils::SetTextWithAutoSize(field, text, {20, 30});
  EXPECT_NEAR(field.textFormat()->size, 25, 0.01f);
  // The field must get a format of its own, because changing the shared one would resize other
  // fields.
  EXPECT_EQ(shared->size, 12) << "other fields use it too";

  field.SetWidth(width * 3);
  TextUtils::AutoSize(field, {20, 30});
  // Three times the width would allow 60, so the upper limit applies.
  EXPECT_EQ(field.textFormat()->size, 30);

  // Digits are equally wide: of ten places, two go to the trailing part, one to the mark, and one more is given up.
  field.SetWidth(width);
  // The values are the least and greatest size, the trailing part and the mark that shows where
  // the text was cut.
  TextUtils::SetTextWithAutoSize(field, text, {20, 30, "99", "0"});
  EXPECT_EQ(field.text(),
            "01234"
            "0"
            "99");
  EXPECT_EQ(field.textFormat()->size, 20);
}

TEST(TextUtils, ElementsOfTemplatesAreFittedToo) {
  FrameLoop loop;
  CanvasText& element = SceneObject::Create("Text").AddComponent<CanvasText>();
  CanvasRect& rect = RectOf(element.Object());
  rect.SetSize({110, 30.5f});
  TextUtils::SetTextWithAutoSize(element, "神魔竜駒", {10, 40}, {5, 0, 5, 0});
  EXPECT_NEAR(element.PreferredSize(1000).x, 110, 2);
  TextUtils::SetTextWithAutoSize(element, "一二三四五六七八九十百千", {10, 40, "×2", "…"}, {5, 0, 5, 0});
  // Even at size 10 the twelve characters are too wide, so the end gives way to the mark and the
  // trailing part.
  EXPECT_TRUE(element.text.starts_with("一二三") && element.text.ends_with("…×2")) << element.text;
  EXPECT_LE(element.PreferredSize(1000).x, 110);
  EXPECT_EQ(element.fontSize, 10);
  element.text = "神\n魔";
  TextUtils::FitHeightFontSize(element, 5);
  EXPECT_LE(element.PreferredSize(110).y, 30.5f);
  // One size more must no longer fit, which proves that the largest fitting size was found.
  ++element.fontSize;
  EXPECT_GT(element.PreferredSize(110).y, 30.5f);
  TextUtils::FitHeightFontSize(element, 28);
  // The least size holds even where the two lines then overflow the height.
  EXPECT_EQ(element.fontSize, 28);
  rect.SetSize({0, 30});
  TextUtils::AutoSize(element, {10, 40});
  // Without any width the size becomes 0, below the lower limit.
  EXPECT_EQ(element.fontSize, 0);
}

// Notes the colour of each glyph that is drawn: r, g, b, or w for white.
struct ColorNotes : Painter {
  ColorNotes() { clip_ = {0, 0, 1000, 1000}; }
  int Width() const override { return 1000; }
  int Height() const override { return 1000; }
  void Draw(const Texture*, std::span<const Vertex> vertices, std::span<const uint16_t>, Blend) override {
    // A glyph is a quad of four vertices, so every fourth one gives its colour.
    for (std::size_t i = 0; i < vertices.size(); i += 4) {
      Color color = ToColor(vertices[i].tint);
      // White is tested first, since its red alone would pass for 'r'.
      notes += color.r + color.g + color.b > 2.9f ? 'w' : color.r > 0.5f ? 'r' : color.g > 0.5f ? 'g' : 'b';
    }
  }
  void Clear(const Color&) override {}
  std::string notes;
};

TEST(HtmlUtils, ShowsTaggedTextsWithoutTheirTags) {
  auto format = std::make_shared<TextFormat>();
  format->color = Color();
  TextField field(format);
  field.SetWidth(900);
  struct Case {
    const char *value, *shown, *colors;
  };
  for (auto [value, shown, colors] : {
           Case{"a<font color=#ff0000>bc</font>d", "abcd", "wrrw"},
           Case{"<FONT size=2 color = '#00ff00'>x</font><font color=\"#0000ff\">yz</font>", "xyz", "gbb"},
           Case{"a<font color=white>b</font>", "a<font color=white>b</font>", nullptr},
           Case{"a<font color=#1>b", "a<font color=#1>b", nullptr},
       }) {
    HtmlUtils::SetHtmlText(field, value);
    EXPECT_EQ(field.text(), shown);
    ColorNotes painter;
    field.Paint(painter, {}, {});
    if (colors) {
      EXPECT_EQ(painter.notes, colors);
    }
  }
  HtmlUtils::SetHtmlText(field, "<font color=#ff0000>日本語の長い文</font>", 5);
  // The limit counts shown characters, not tags: seven exceed 5, so four remain, followed by the
  // dots.
  EXPECT_EQ(field.text(), "日本語の...");
  EXPECT_EQ(HtmlUtils::Text("x", Color::FromHex(0xE4007F)), "<color=#E4007F>x</color>");
}

}  // namespace
}  // namespace game

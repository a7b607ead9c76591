// Texts on the display list.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/display/display_object.h"
#include "engine/draw/text_layout.h"

namespace engine {

class TextEntry;

struct TextFormat {
  static constexpr int LEFT = 0, CENTER = 1, RIGHT = 2;

  std::string font;  // a face of engine/draw/font.h; an unknown name gives the gothic
  float size = 12;   // in stage units
  Color color{0, 0, 0, 1};
  int align = LEFT;
  bool wordWrap = false;
  float letterSpacing = 0;
  float leading = 0;     // above 0: the height of a line
  float lineHeight = 1;  // otherwise a line is this many times as high as the text
  bool bitmap = false;
};

// Its width and height are those of the box in which the text is set, and never scale it. For its parent's extent and
// for touches only the text counts.
class TextField : public DisplayObject {
 public:
  TextField();
  explicit TextField(std::shared_ptr<TextFormat> format);
  ~TextField() override;

  bool isInput = false;  // touches hit all of its box

  const std::string& text() const { return text_; }
  // Draws anew even when nothing changed, and forgets the coloured characters.
  void SetText(std::string_view text);

  // In each frame in which it is typed into: shows what is there, with the cursor and all. Null when that is over.
  void ShowEntry(std::shared_ptr<TextEntry> entry);

  // The format is shared with whoever else was given it. A change made in it shows once it is set again.
  const std::shared_ptr<TextFormat>& textFormat() const { return format_; }
  void SetTextFormat(std::shared_ptr<TextFormat> format);

  bool multiline() const { return multiline_; }  // without it the text never wraps
  void SetMultiline(bool multiline);

  // UTF-16 units, both included; what lies past the end is ignored.
  void AddCharacterColor(int begin, int end, const Color& color);

  float width() const override { return width_; }
  float height() const override { return height_; }
  void SetWidth(float width) override;
  void SetHeight(float height) override;
  // Of the text as drawn, wrapped and all; unscaled.
  float textWidth() const;
  float textHeight() const;

  // How far a character moves the pen at that size; 0 when the face lacks it. Letter spacing is not in it.
  float GetAdvance(char32_t character, int size) const;
  // Makes the glyphs of a text ready at that size.
  void RequestGlyphs(std::string_view text, int size) const;

  void Paint(Painter& painter, const Matrix& matrix, const Look& look) override;
  std::optional<Rectangle> Extent(const Matrix& matrix) const override;
  DisplayObject* Hit(Vector2 point) override;

 private:
  struct ColorRun {
    int begin, end;
    Color color;
  };
  const TextLayout& Layout() const;

  std::string text_;
  std::shared_ptr<TextFormat> format_;
  TextFormat drawn_;  // the format as it was when it was set
  std::vector<ColorRun> runs_;
  float width_ = 100, height_ = 100;
  bool multiline_ = false;
  mutable std::unique_ptr<TextLayout> layout_;
  std::shared_ptr<TextEntry> entry_;
};

}  // namespace engine

/*
 * Keeps a string with its format and draws it on the display list. The glyph layout is built when
 * something first asks for it and then kept; setters that change what goes into it drop it, so
 * measuring, painting and hit tests all work from the same result. Without a usable font the
 * layout has a size but no glyphs, and painting turns to an outline. While a TextEntry is set,
 * ShowEntry has to run in each frame to bring over its text and hand it the current layout.
 */
#include "engine/display/text_field.h"

#include <algorithm>

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/display/stage.h"
#include "engine/draw/shapes.h"
#include "engine/draw/text_entry.h"

namespace engine {

namespace {

// Null when the machine has no usable font; the text is then drawn as an outline.
Font* FontOf(const std::string& name) {
  try {
    Font* font = Font::Find(name);
    return font ? font : &Font::Default();
  } catch (const FontError& error) {
    // One flag serves all fonts: only the first failure reaches the log, though each new layout
    // asks again.
    static bool isLogged = false;
    if (!isLogged) LogError(error.what());
    isLogged = true;
    return nullptr;
  }
}

}  // namespace

TextField::TextField() : TextField(std::make_shared<TextFormat>()) {}
TextField::TextField(std::shared_ptr<TextFormat> format) {
  SetTextFormat(std::move(format));
}
TextField::~TextField() = default;

void TextField::SetText(std::string_view text) {
  text_ = std::string(text);
  // The runs hold positions in the old text, which mean nothing in the new one.
  runs_.clear();
  layout_.reset();
}

void TextField::ShowEntry(std::shared_ptr<TextEntry> entry) {
  entry_ = std::move(entry);
  if (!entry_) return;
  const std::string shown = entry_->Shown();
  // Setting an equal text would drop the layout and the colours in each frame. The call below has
  // to come after this, so that the entry gets the layout of the text it shows.
  if (shown != text_) SetText(shown);
  entry_->ShowAs(Layout(), fullMatrix());
}

void TextField::SetTextFormat(std::shared_ptr<TextFormat> format) {
  if (!format) return;
  format_ = std::move(format);
  // A copy, so that the kept layout and the colour used in Paint stay in step when somebody
  // changes the shared format.
  drawn_ = *format_;
  layout_.reset();
}

void TextField::SetMultiline(bool multiline) {
  multiline_ = multiline;
  layout_.reset();
}

void TextField::AddCharacterColor(int begin, int end, const Color& color) {
  // Both ends count, so 2 to 2 colours one unit.
  if (end < begin) return;
  runs_.push_back({begin, end, color});
  layout_.reset();
}

void TextField::SetWidth(float width) {
  if (width == width_) return;
  width_ = width;
  layout_.reset();
}

void TextField::SetHeight(float height) {
  // The layout stays, since height is no part of it; Hit uses it for input fields.
  height_ = height;
}

const TextLayout& TextField::Layout() const {
  if (layout_) return *layout_;
  layout_ = std::make_unique<TextLayout>();
  Font* font = FontOf(drawn_.font);
  if (!font) {
    // A guess of one text size per UTF-16 unit, cut at the box: 5 units at size 12 give 60, 20
    // units in a box of 100 give 100.
    float width = std::min(width_, drawn_.size * static_cast<float>(Utf16Length(text_)));
    layout_->width = width;
    layout_->height = text_.empty() ? 0 : drawn_.size;
    return *layout_;
  }
  // An empty text is laid out as one space, which is why textWidth, textHeight and Extent test for
  // emptiness themselves. At size 20 with lineHeight 1.5 a line is 30 high; a leading of 24 makes
  // it 24.
  TextRun run{.text = text_.empty() ? std::string_view(" ") : text_,
              .font = font,
              .size = drawn_.size,
              .color = drawn_.color,
              .letterSpacing = drawn_.letterSpacing};
  *layout_ =
      LayOutText({&run, 1}, {.width = width_,
                             .wraps = multiline_,
                             .align = static_cast<TextAlign>(std::clamp(drawn_.align, 0, 2)),
                             .lineHeight = drawn_.leading > 0 ? drawn_.leading : drawn_.size * drawn_.lineHeight});
  // Runs apply in the order they were added, so the later one wins where two overlap.
  for (const ColorRun& colored : runs_)
    for (PlacedGlyph& glyph : layout_->glyphs)
      if (static_cast<int>(glyph.index) >= colored.begin && static_cast<int>(glyph.index) <= colored.end)
        glyph.color = colored.color;
  return *layout_;
}

float TextField::textWidth() const {
  return text_.empty() ? 0 : Layout().width;
}
float TextField::textHeight() const {
  return text_.empty() ? 0 : Layout().height;
}

float TextField::GetAdvance(char32_t character, int size) const {
  Font* font = FontOf(drawn_.font);
  return font ? font->GetAdvance(character, static_cast<float>(size)) : 0;
}

void TextField::RequestGlyphs(std::string_view text, int size) const {
  Font* font = FontOf(drawn_.font);
  for (size_t place = 0; font && place < text.size();) font->GetGlyph(NextCharacter(text, place), size);
}

void TextField::Paint(Painter& painter, const Matrix& matrix, const Look& look) {
  // An empty field that is typed into still has marks to draw.
  if (text_.empty() && !entry_) return;
  const TextLayout& layout = Layout();
  if (entry_) entry_->DrawMarks(painter, matrix, drawn_.color * look.tint);
  if (layout.glyphs.empty() && layout.width > 0) {  // no font
    DrawFrame(painter, matrix, {0, 0, layout.width, layout.height}, 1, drawn_.color * look.tint, 0, look.blend);
    return;
  }
  // The box is widened to the text and deepened by one text size before it is tested against the
  // clip. A layout wider than the box is drawn without regard to that test.
  Rectangle area = matrix.Around({0, 0, std::max(width_, layout.width), layout.height + drawn_.size});
  if (Intersection(area, painter.Clip()).IsEmpty() && layout.width <= width_) return;
  DrawText(painter, layout, matrix, look.tint, look.blend);
}

std::optional<Rectangle> TextField::Extent(const Matrix& matrix) const {
  if (text_.empty()) return std::nullopt;
  const TextLayout& layout = Layout();
  Rectangle bounds = layout.glyphs.empty() ? Rectangle{0, 0, layout.width, layout.height} : layout.Bounds();
  if (bounds.IsEmpty()) return std::nullopt;
  return matrix.Around(bounds);
}

DisplayObject* TextField::Hit(Vector2 point) {
  if (!mouseEnabled) return nullptr;
  // The point is in the field's own coordinates. Other than in an input field, the empty part of
  // the box lets touches through.
  auto area = isInput ? Rectangle{0, 0, width_, height_} : Extent({}).value_or(Rectangle{});
  return area.Contains(point) ? this : nullptr;
}

}  // namespace engine

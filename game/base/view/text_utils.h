// Texts that fit their place: coloured words, sizes between a minimum and a maximum, and a mark where a text is cut.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/display/text_field.h"
#include "engine/draw/shapes.h"
#include "game/base/names.h"

namespace engine {
class CanvasText;
}

namespace game {

// A text made of several fields, such as one with a shadow; the front one carries the visible glyphs.
struct ICustomTTFBitmapTextField {
  virtual ~ICustomTTFBitmapTextField() = default;
  virtual const TextField& FrontTextField() const = 0;
  virtual const std::string& text() const { return FrontTextField().text(); }
  virtual void SetText(std::string_view text) = 0;
  virtual void SetTextFormat(std::shared_ptr<TextFormat> format) = 0;
};

namespace HtmlUtils {

// Shows a text whose <font color=#rrggbb> tags colour what they enclose. One longer than `maxLength` is cut to one
// character less and `truncateString`. A text with a broken colour is shown as it stands.
void SetHtmlText(TextField& target, std::string_view value, int maxLength = 0, std::string_view truncateString = "...");
std::string Text(std::string_view text, const Color& color);  // in a colour tag for template screens

}  // namespace HtmlUtils

namespace TextUtils {

// "name×3" as "name" and "×3"; what follows a second × is dropped. `mark` is written in place of the ×.
std::pair<std::string, std::string> Split(std::string_view text, std::string_view mark = "×");

// After each character that the face has, how far the text reaches with it.
struct CharacterEnd {
  int index;  // in UTF-16 units
  float width;
};
std::vector<CharacterEnd> CalculateTextWidth(const TextField& field, std::string_view text, float fontSize);
float TextWidth(const TextField& field, float fontSize);  // of its present text
inline float TextWidth(const ICustomTTFBitmapTextField& field, float fontSize) {
  return TextWidth(field.FrontTextField(), fontSize);
}

// What fits between a smallest and a largest size. `trailing` always stays visible; where the smallest size is still
// too large, the text is cut and gets `truncate`.
struct AutoSizing {
  float min, max;
  std::string_view trailing{}, truncate{};
};
struct FittedText {
  std::string text;
  std::shared_ptr<TextFormat> format;  // the field's own with another size
};
FittedText Formatter(const TextField& field, std::string_view text, float fieldWidth, const AutoSizing& sizing);

inline const TextField& FrontOf(const TextField& field) {
  return field;
}
inline const TextField& FrontOf(const ICustomTTFBitmapTextField& field) {
  return field.FrontTextField();
}

template <class Field>
concept VectorText = requires(const Field& field) {
  FrontOf(field);
};

template <VectorText Field>
void SetTextAndWidthWithAutoSize(Field& field, std::string_view text, float width, const AutoSizing& sizing) {
  FittedText fitted = Formatter(FrontOf(field), text, width, sizing);
  field.SetTextFormat(fitted.format);
  field.SetText(fitted.text);
}
template <VectorText Field>
void SetTextWithAutoSize(Field& field, std::string_view text, const AutoSizing& sizing) {
  SetTextAndWidthWithAutoSize(field, text, FrontOf(field).width(), sizing);
}
template <VectorText Field>
void SetWidthWithAutoSize(Field& field, float width, const AutoSizing& sizing) {
  SetTextAndWidthWithAutoSize(field, std::string(field.text()), width, sizing);
}
template <VectorText Field>
void AutoSize(Field& field, const AutoSizing& sizing) {
  SetWidthWithAutoSize(field, FrontOf(field).width(), sizing);
}

// The same for elements of template screens; their rectangle decides, less the margins.
void SetTextWithAutoSize(engine::CanvasText& element, std::string_view text, const AutoSizing& sizing,
                         const Borders& padding = {});
void AutoSize(engine::CanvasText& element, const AutoSizing& sizing, const Borders& padding = {});
// The largest whole step below `maxSize` at which the text is no higher than its element.
void FitHeightFontSize(engine::CanvasText& element, float minSize = 20, float maxSize = 36);

}  // namespace TextUtils
}  // namespace game

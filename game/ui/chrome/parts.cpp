/*
 * Makes the text fields, digits and buttons that the views then position with Place, and words the
 * texts about remaining time and end dates. The functions keep no state; whoever calls them owns
 * the result.
 */
#include "game/ui/chrome/parts.h"

#include "game/base/time/date_time_utils.h"

namespace game {

namespace ChromeParts {

std::shared_ptr<TextField> Field(const char* font, const Color& color, float size, int align, float width,
                                 std::string_view text) {
  auto field = CorvaneText::CreateField(CorvaneText::CreateFormat(font, color, size, align));
  field->SetWidth(width);
  field->SetText(text);
  // A field does not catch taps, so a caption on a button leaves them to the button.
  field->mouseEnabled = false;
  return field;
}

// The format is copied, altered in one property and set again, so font, size and alignment stay as
// they were.
void SetColor(TextField& field, const Color& color) {
  auto format = std::make_shared<TextFormat>(*field.textFormat());
  format->color = color;
  field.SetTextFormat(std::move(format));
}

void SetLetterSpacing(TextField& field, float spacing) {
  auto format = std::make_shared<TextFormat>(*field.textFormat());
  format->letterSpacing = spacing;
  field.SetTextFormat(std::move(format));
}

std::shared_ptr<BitmapFontDisplay> Number(NumberStyle style, float size, BitmapFontDisplay::Align align,
                                          std::string_view text, const LinkageSWF::Entry& artwork) {
  auto number = std::make_shared<BitmapFontDisplay>(artwork, style, align, 1.0f);
  number->SetSize(size);
  number->SetString(text);
  return number;
}

// The button keeps its own copy of the action. With an empty one it still exists, but a tap calls
// nothing.
std::shared_ptr<UIShiftDownButtonSwf> ButtonOn(DisplayObjectContainer& clip, std::function<void()> action) {
  return std::make_shared<UIShiftDownButtonSwf>(clip, [action = std::move(action)](UIButtonSwf&) {
    if (action) action();
  });
}

std::string RestText(double now, double toTime) {
  return DateTimeUtils::RestTime(now, toTime, false, "終了間近", "終了");
}

std::string EndText(double toTime, std::string_view title) {
  return DateTimeUtils::CreateDurationText(toTime, title, "まで", -1000);
}

}  // namespace ChromeParts

}  // namespace game

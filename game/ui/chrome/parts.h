// The few lines with which the views of this folder put their parts together.
#pragma once

#include "game/ui/widgets/buttons/swf_button.h"
#include "game/ui/widgets/numbers/bitmap_font_display.h"
#include "game/ui/widgets/texts/text_kit.h"

namespace game {

namespace ChromeParts {

// Sets the position in the parent's coordinates and returns the part with its own type, so a call
// can be chained or its result stored. It also serves to move a part that is already a child.
template <class T>
std::shared_ptr<T> Place(DisplayObjectContainer& parent, std::shared_ptr<T> part, float x = 0, float y = 0) {
  // Checked before the parent is touched, so a missing clip leaves it unchanged.
  if (!part) throw std::logic_error("The artwork of a view is not loaded.");
  part->x = x;
  part->y = y;
  return parent.AddChild(std::move(part));
}

// Alignment works within the given width. Without a text the field starts empty, to be filled
// later.
std::shared_ptr<TextField> Field(const char* font, const Color& color, float size, int align, float width,
                                 std::string_view text = {});
// Changes the colour alone; the rest of the field's format is kept.
void SetColor(TextField& field, const Color& color);
void SetLetterSpacing(TextField& field, float spacing);
std::shared_ptr<BitmapFontDisplay> Number(NumberStyle style, float size, BitmapFontDisplay::Align align,
                                          std::string_view text = {},
                                          const LinkageSWF::Entry& artwork = LinkageSWF::EMBED_NUMBERS);
std::shared_ptr<UIShiftDownButtonSwf> ButtonOn(DisplayObjectContainer& clip,
                                               std::function<void()> action);  // may be null
std::string RestText(double now, double toTime);                               // "あと3時間"
std::string EndText(double toTime, std::string_view title);  // "開催期間:2024/01/01 23:59:59まで"

}  // namespace ChromeParts

}  // namespace game

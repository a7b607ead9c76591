/*
 * Builds the pieces that list cells are made of: cached text fields in fixed formats, a number
 * split into groups with a unit clip behind each, and a mark that makes its clip on first use.
 * Constructors settle the looks; the Update methods change values, visibility and places. The
 * number is laid out anew for each set of values, because hidden groups take up no room.
 */
#include "game/ui/widgets/texts/cell_texts.h"

#include <ranges>

namespace game {

std::string ColorStageName(std::string_view name) {
  // Only the closing bracket is looked for. "[A]Bee" gives end 2, so "[A]" is coloured and "Bee"
  // is not. With no bracket, or with it in first place, the name comes back unchanged.
  const std::size_t end = name.find(']');
  if (end == 0 || end == std::string_view::npos) return std::string(name);
  return HtmlUtils::Text(name.substr(0, end + 1), CorvaneText::COLOR_YELLOW) + std::string(name.substr(end + 1));
}

CellNameText::CellNameText(float maxWidth, int fontSize) {
  key_ = TTFCacheKey::COMMON;
  AddText(CorvaneText::CreateFormat(CorvaneText::FONT_MINCYO, CorvaneText::COLOR_BROWN_ULTRA_LIGHT,
                                    static_cast<float>(fontSize), TextFormat::LEFT));
  field_->SetWidth(maxWidth);
}

CellDescriptionText::CellDescriptionText(float maxWidth, float maxHeight) {
  key_ = TTFCacheKey::CELL_DESCRIPTION;
  AddText(
      CorvaneText::CreateFormat(CorvaneText::FONT_GOTHIC, CorvaneText::COLOR_BROWN_LIGHT, 32, TextFormat::LEFT, true));
  field_->SetWidth(maxWidth);
  field_->SetHeight(3 * maxHeight);
}

JPNDigitsText::JPNDigitsText(const std::vector<std::shared_ptr<MovieClip>>& units, float digitsScale, NumberStyle style,
                             float numberSize, float digitPaddingRight, float numberPaddingRight)
    : digitPaddingRight_(digitPaddingRight), numberPaddingRight_(numberPaddingRight) {
  for (const auto& unit : units) {
    // The group is not stored yet, so the size is this unit's index: the first clip stops at frame
    // 1, the second at frame 2.
    AddChild(unit)->gotoAndStop(static_cast<int>(groups_.size()) + 1);
    Scale(*unit, digitsScale);
    const auto number = AddChild(AddDestroyableItem(BitmapFontDisplay::Create(LinkageSWF::EMBED_NUMBERS, style)));
    number->SetSize(numberSize);
    number->SetNum(0);
    groups_.push_back({number, unit});
  }
}

void JPNDigitsText::Update(const std::vector<int>& values) {
  // Groups without a value get 0 and are hidden below; values beyond the last group are ignored.
  for (std::size_t k = 0; k < groups_.size(); ++k) groups_[k].number->SetNum(k < values.size() ? values[k] : 0);
  float left = digitPaddingRight_;
  // Groups are stored lowest first but read highest first. With {5678, 1234} the 1234 and its unit
  // come first, and `left` carries the edge on to 5678.
  for (const auto& [number, unit] : groups_ | std::views::reverse) {
    number->visible = unit->visible = number->Num() > 0;
    if (!number->visible) continue;
    number->x = left;
    unit->x = left + number->width() + digitPaddingRight_;
    unit->y = groups_[0].number->height() - unit->height();
    left = unit->x + unit->width() + numberPaddingRight_;
  }
  if (std::ranges::any_of(groups_, [](const Group& group) { return group.number->visible; })) return;
  // All values are 0, so the lowest number stands alone as 0 without its unit. No group has moved
  // `left`, which is still the starting padding.
  groups_.at(0).number->visible = true;
  groups_[0].number->x = left;
}

void JPNDigitsText::Update() {
  for (const auto& [number, unit] : groups_ | std::views::drop(1)) number->visible = unit->visible = false;
  // With no groups this throws, so the plain index after it is within range.
  groups_.at(0).number->visible = true;
  groups_[0].number->SetString("--");
}

void NotificationIconView::Update(bool isVisible) {
  if (!Asset()) AddAsset(LinkageSWF::CreateMovieClip(LinkageSWF::COMMON_ICON, "Icon_Notification"));
  Lock(true);
  Asset()->visible = isVisible;
}

}  // namespace game

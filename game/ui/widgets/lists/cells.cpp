/*
 * Runs the callback for a chosen cell and makes the two text fields that cells share in layout.
 * The fields come from a common cache, so whatever an earlier user may have changed has to be set
 * again here.
 */
#include "game/ui/widgets/lists/cells.h"

#include "game/ui/widgets/texts/text_kit.h"

namespace game {

void AbstractCell::SelectPositive() {
  const auto callback = positiveCallback_;  // it may destroy the cell
  if (callback) callback(*this);
}

std::shared_ptr<TextField> AbstractCell::CreateMessageText(const Color& color) const {
  auto field = TTFCache::Get(TTFCacheKey::BASIC_BANNER_CELL_MESSAGE,
                             CorvaneText::CreateFormat(CorvaneText::FONT_GOTHIC, color, 30, TextFormat::LEFT));
  // One that was used before has kept its colour, and shares its format with others.
  auto format = std::make_shared<TextFormat>(*field->textFormat());
  format->color = color;
  field->SetTextFormat(std::move(format));
  field->SetWidth(width());
  field->x = 30;
  field->y = 235;
  return field;
}

std::shared_ptr<TextField> AbstractCell::CreateRestTimeText() const {
  constexpr float WIDTH = 300;
  auto field = TTFCache::Get(
      TTFCacheKey::COMMON,
      CorvaneText::CreateFormat(CorvaneText::FONT_GOTHIC, CorvaneText::COLOR_YELLOW_BASIC, 30, TextFormat::RIGHT));
  field->SetWidth(WIDTH);
  // Keeps the right edge REST_TIME_RIGHT_MARGIN from the cell's edge: in a cell 900 wide, x is 900
  // - 25 - 300 = 575 and the field ends at 875.
  field->x = width() - REST_TIME_RIGHT_MARGIN - WIDTH;
  field->y = 235;
  return field;
}

void AbstractCell::Destroy() {
  // Releases what the callback captured; SelectPositive does nothing from here on.
  positiveCallback_ = nullptr;
  AppDisplayObjectContainer::Destroy();
}

}  // namespace game

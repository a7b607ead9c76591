/*
 * Makes numbers out of BitmapFontDisplay, fits them into rectangles, picks styles for titles and
 * classes, and pairs numbers with shadows. The functions that take a container set a size and let
 * UpdateValue shrink and place the number; the Create without one leaves size and place to the
 * caller. The two views hand their numbers to AddDestroyableItem and keep shadow and number on the
 * same text; CurrentStatusValueView also lines up a current value with its total.
 */
#include "game/ui/widgets/numbers/number_factory.h"

#include <string>

namespace game {
namespace BitmapFontDisplayFactory {
namespace {

constexpr char RANKING = 'R', WIN = 'W', POINT = 'P';

// 12 with the mark R gives "12R" and a missing value gives "-R"; SetString has glyphs for the
// minus and for the three marks.
std::string WithMark(std::optional<std::int64_t> value, char mark) {
  return (value ? std::to_string(*value) : "-") + mark;
}

}  // namespace

NumberPtr Create(DisplayObjectContainer& container, NumberStyle style, std::string_view value, float maxSize,
                 const Rectangle& displayRect, Align align, bool isDebug) {
  // Laid out from the left whatever `align` says, since UpdateValue takes x as the left edge;
  // `align` only chooses the place within the rectangle.
  auto number = container.AddChild(
      std::make_shared<BitmapFontDisplay>(LinkageSWF::EMBED_NUMBERS, style, BitmapFontDisplay::Align::LEFT, 1.0f));
  // The size comes first because UpdateValue measures the scaled width to see whether it fits.
  number->SetSize(maxSize);
  UpdateValue(*number, value, displayRect, align);
  if (isDebug) {
    auto place = container.AddChild(LinkageSWF::CreateRect(0.2f));
    place->x = displayRect.x, place->y = displayRect.y;
    place->SetWidth(displayRect.width);
    place->SetHeight(displayRect.height);
  }
  return number;
}

// In a rectangle 100 wide, a number of 120 shrinks to fit, and one of 60 leaves 40: LEFT adds 0,
// CENTER 20 and RIGHT 40. The text has to be set before anything is measured.
void UpdateValue(BitmapFontDisplay& number, std::string_view value, const Rectangle& displayRect, Align align) {
  number.SetString(value);
  if (displayRect.width < number.width()) {
    number.SetWidth(displayRect.width);
    number.scaleY = number.scaleX;
  }
  const float room = displayRect.width - number.width();
  number.x = displayRect.x + (align == Align::LEFT ? 0 : align == Align::RIGHT ? room : room / 2);
  number.y = displayRect.y + (displayRect.height - number.height()) / 2;
}

NumberPtr CreateRanking(DisplayObjectContainer& container, NumberStyle style, std::optional<std::int64_t> value,
                        float maxSize, const Rectangle& displayRect, Align align, bool isDebug) {
  return Create(container, style, WithMark(value, RANKING), maxSize, displayRect, align, isDebug);
}
NumberPtr CreateWinCount(DisplayObjectContainer& container, NumberStyle style, std::optional<std::int64_t> value,
                         float maxSize, const Rectangle& displayRect, Align align, bool isDebug) {
  return Create(container, style, WithMark(value, WIN), maxSize, displayRect, align, isDebug);
}
NumberPtr CreatePoint(DisplayObjectContainer& container, NumberStyle style, std::optional<std::int64_t> value,
                      float maxSize, const Rectangle& displayRect, Align align, bool isDebug) {
  return Create(container, style, WithMark(value, POINT), maxSize, displayRect, align, isDebug);
}
NumberPtr CreateSilverWinCount(DisplayObjectContainer& container, std::int64_t winCount, float maxSize,
                               const Rectangle& rect) {
  return CreateWinCount(container, NumberStyle::SILVER164, winCount, maxSize, rect);
}

// Goes onto the content layer through BitmapFontDisplay::Create and gets no size: Size() stays 0
// until the caller sets one, and AddShadow reads it.
NumberPtr Create(NumberStyle style, std::string_view value, float letterSpace) {
  auto number = BitmapFontDisplay::Create(LinkageSWF::EMBED_NUMBERS, style, Align::LEFT, letterSpace);
  number->SetString(value);
  return number;
}
NumberPtr CreateRanking(CupTitleId titleId, std::int64_t ranking) {
  return Create(GetRankingStyle(titleId), WithMark(ranking, RANKING));
}
NumberPtr CreatePoint(CupTitleId titleId, std::int64_t point) {
  return Create(GetRankingStyle(titleId), WithMark(point, POINT));
}
NumberPtr CreateWinCount(CupTitleId titleId, std::int64_t winCount) {
  return Create(GetWinCountStyle(titleId), WithMark(winCount, WIN));
}

NumberStyle GetRankingStyle(CupTitleId titleId) {
  switch (titleId) {
    case CupTitleId::LEGEND:
      return NumberStyle::GOLD164;
    case CupTitleId::SUPERSTAR:
    case CupTitleId::CHARISMA:
      return NumberStyle::SILVER164;
    case CupTitleId::VETERAN:
    case CupTitleId::ROOKIE:
      return NumberStyle::BRONZE164;
    default:
      return NumberStyle::CHROMIUM164;
  }
}

NumberStyle GetWinCountStyle(CupTitleId titleId) {
  switch (titleId) {
    case CupTitleId::LEGEND:
      return NumberStyle::GOLD100i;
    case CupTitleId::SUPERSTAR:
    case CupTitleId::CHARISMA:
      return NumberStyle::SILVER100i;
    case CupTitleId::VETERAN:
    case CupTitleId::ROOKIE:
      return NumberStyle::BRONZE100i;
    default:
      return NumberStyle::CHROMIUM100i;
  }
}

// Each range relies on the enum running from _3 to _0 with no other class in between. What falls
// in none of them gets bronze.
NumberStyle GetResultDisplayClassTextStyle(ClassMatchId id) {
  if (id >= ClassMatchId::DI_3 && id <= ClassMatchId::DI_0) return NumberStyle::CLASS_TEXT2_DIAMOND164;
  if (id >= ClassMatchId::PL_3 && id <= ClassMatchId::PL_0) return NumberStyle::CLASS_TEXT2_PLATINUM164;
  if (id >= ClassMatchId::GO_3 && id <= ClassMatchId::GO_0) return NumberStyle::CLASS_TEXT2_GOLD164;
  if (id >= ClassMatchId::SI_3 && id <= ClassMatchId::SI_0) return NumberStyle::CLASS_TEXT2_SILVER164;
  return NumberStyle::CLASS_TEXT2_BRONZE164;
}

// Puts two black copies under the number, the farther one lowest: size 40 and 10 percent move them
// by 2 and 4. They are children of the target but not of its row, so a later SetString or SetSize
// on it leaves them as they were, and another call adds two more.
void AddShadow(BitmapFontDisplay& target, std::string_view value, float xShadowPercent, float yShadowPercent) {
  const float size = target.Size();
  for (int i = 1; i <= 2; ++i) {
    const float share = static_cast<float>(i) / 200;
    auto shadow = target.AddChildAt(
        std::make_shared<BitmapFontDisplay>(LinkageSWF::EMBED_NUMBERS, target.Style(), target.align, 1.0f), 0);
    shadow->SetString(value);
    shadow->SetSize(size);
    shadow->colorTransform = {0, 0, 0, 0.6f};
    shadow->x = size * xShadowPercent * share;
    shadow->y = size * yShadowPercent * share;
  }
}

}  // namespace BitmapFontDisplayFactory

DropshadowBitmapFontView::DropshadowBitmapFontView(const LinkageSWF::Entry& artwork, NumberStyle fontStyle,
                                                   NumberStyle shadowStyle, BitmapFontDisplay::Align align,
                                                   float fontSize, float letterSpace, float shadowOffsetX,
                                                   float shadowOffsetY) {
  AddAsset();
  auto add = [&](NumberStyle style) {
    auto number = AddDestroyableItem(std::make_shared<BitmapFontDisplay>(artwork, style, align, letterSpace));
    number->SetSize(fontSize);
    return Asset()->AddChild(std::move(number));
  };
  shadow_ = add(shadowStyle);
  shadow_->x = shadowOffsetX, shadow_->y = shadowOffsetY;
  font_ = add(fontStyle);
}

void DropshadowBitmapFontView::SetString(std::string_view text) {
  shadow_->SetString(text);
  font_->SetString(text);
}

// --- CurrentStatusValueView

CurrentStatusValueView::CurrentStatusValueView(float textSize, BitmapFontDisplay::Align align, NumberStyle numberStyle)
    : textSize_(textSize), align_(align), numberStyle_(numberStyle) {
  // The asset has to exist before Add puts numbers on it; the total comes first and lies under the
  // current value.
  AddAsset();
  total_ = Add();
  current_ = Add();
}

CurrentStatusValueView::Shadowed CurrentStatusValueView::Add() {
  auto add = [&](NumberStyle style) {
    auto number =
        AddDestroyableItem(std::make_shared<BitmapFontDisplay>(LinkageSWF::EMBED_NUMBERS, style, align_, 1.0f));
    number->SetSize(textSize_);
    return Asset()->AddChild(std::move(number));
  };
  auto shadow = add(NumberStyle::BLACK100);
  shadow->y = SHADOW_OFFSET_Y;
  shadow->alpha = 0.6f;
  return {std::move(shadow), add(numberStyle_)};
}

void CurrentStatusValueView::Shadowed::Show(std::string_view text) const {
  shadow->SetString(text);
  number->SetString(text);
}

void CurrentStatusValueView::ShowCurrent(int current, NumberStyle style) {
  if (current_.number->Style() != style) {
    current_.number->SetStyle(style);
    // The new style may have another scale, so the size is worked out again; the clips in the new
    // style come with Show below.
    current_.number->SetSize(textSize_);
  }
  current_.Show(std::to_string(current));
  constexpr float SHADOW_OFFSET_X = 4;
  if (align_ == BitmapFontDisplay::Align::LEFT) {
    // With the number at 0 and a shadow 60 wide, the shadow goes to 4, the total to 69 and its
    // shadow to 73.
    current_.shadow->x = current_.number->x + SHADOW_OFFSET_X;
    total_.number->x = current_.shadow->x + current_.shadow->width() + 5;
    total_.shadow->x = total_.number->x + SHADOW_OFFSET_X;
  } else if (align_ == BitmapFontDisplay::Align::RIGHT) {
    // The total stays and the current value goes to its left: with the total at 0 and its shadow
    // 50 wide, that is -4 - 50 - 2 = -56.
    total_.shadow->x = total_.number->x + SHADOW_OFFSET_X;
    current_.number->x = -total_.shadow->x - total_.shadow->width() - 2;
    current_.shadow->x = current_.number->x + SHADOW_OFFSET_X;
  }
}

// The total is set first because ShowCurrent may place by its width. 120 of 100 turns red; 100 of
// 100 does not.
void CurrentStatusValueView::Update(int current, int max) {
  total_.Show("/" + std::to_string(max));
  ShowCurrent(current, current > max ? NumberStyle::RED100 : numberStyle_);
}

// Leaves the text of total_ alone, so a total shown earlier stays.
void CurrentStatusValueView::Update(int count) {
  ShowCurrent(count, numberStyle_);
}

}  // namespace game

// Bitmap numbers as most screens want them: fitted into a place, with the mark of a rank or a win count behind them, or
// with a shadow.
//
//   rank_ = BitmapFontDisplayFactory::CreateRanking(*plate, NumberStyle::GOLD164, 12, 80, {20, 10, 300, 90});
//   BitmapFontDisplayFactory::UpdateValue(*rank_, "9R", {20, 10, 300, 90});
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string_view>

#include "game/definitions/battles/match_results.h"
#include "game/definitions/rewards/title_ids.h"
#include "game/ui/widgets/numbers/bitmap_font_display.h"

namespace game {

namespace BitmapFontDisplayFactory {

using Align = BitmapFontDisplay::Align;
using NumberPtr = std::shared_ptr<BitmapFontDisplay>;

// In the container, at most as wide as the place; `isDebug` shows that.
NumberPtr Create(DisplayObjectContainer& container, NumberStyle style, std::string_view value, float maxSize,
                 const Rectangle& displayRect, Align align = Align::CENTER, bool isDebug = false);
// One that had to shrink stays that small.
void UpdateValue(BitmapFontDisplay& number, std::string_view value, const Rectangle& displayRect,
                 Align align = Align::CENTER);

// The same with their marks; "-" stands for a missing value.
NumberPtr CreateRanking(DisplayObjectContainer& container, NumberStyle style, std::optional<std::int64_t> value,
                        float maxSize, const Rectangle& displayRect, Align align = Align::CENTER, bool isDebug = false);
NumberPtr CreateWinCount(DisplayObjectContainer& container, NumberStyle style, std::optional<std::int64_t> value,
                         float maxSize, const Rectangle& displayRect, Align align = Align::CENTER,
                         bool isDebug = false);
NumberPtr CreatePoint(DisplayObjectContainer& container, NumberStyle style, std::optional<std::int64_t> value,
                      float maxSize, const Rectangle& displayRect, Align align = Align::CENTER, bool isDebug = false);
NumberPtr CreateSilverWinCount(DisplayObjectContainer& container, std::int64_t winCount, float maxSize,
                               const Rectangle& rect);

// Left-aligned on the content layer, until their owner takes them.
NumberPtr Create(NumberStyle style, std::string_view value, float letterSpace = 1);
NumberPtr CreateRanking(CupTitleId titleId, std::int64_t ranking);
NumberPtr CreatePoint(CupTitleId titleId, std::int64_t point);
NumberPtr CreateWinCount(CupTitleId titleId, std::int64_t winCount);

NumberStyle GetRankingStyle(CupTitleId titleId);
NumberStyle GetWinCountStyle(CupTitleId titleId);
NumberStyle GetResultDisplayClassTextStyle(ClassMatchId id);

// Two dark copies of the text below a number; the farther one lies at these shares (percent) of its size.
void AddShadow(BitmapFontDisplay& target, std::string_view value, float xShadowPercent, float yShadowPercent);

}  // namespace BitmapFontDisplayFactory

// A number over a second one in another style.
class DropshadowBitmapFontView : public AppDisplayObjectContainer {
 public:
  DropshadowBitmapFontView(const LinkageSWF::Entry& artwork, NumberStyle fontStyle, NumberStyle shadowStyle,
                           BitmapFontDisplay::Align align, float fontSize, float letterSpace, float shadowOffsetX,
                           float shadowOffsetY);
  void SetString(std::string_view text);

 private:
  std::shared_ptr<BitmapFontDisplay> font_, shadow_;
};

// "12/20" with shadows; the first number turns red when it is above the second.
class CurrentStatusValueView : public AppDisplayObjectContainer {
 public:
  static constexpr float SHADOW_OFFSET_Y = 4;
  CurrentStatusValueView(float textSize, BitmapFontDisplay::Align align, NumberStyle numberStyle);
  void Update(int current, int max);
  void Update(int count);  // the second number stays as it was

 private:
  struct Shadowed {
    std::shared_ptr<BitmapFontDisplay> shadow, number;
    void Show(std::string_view text) const;
  };
  Shadowed Add();
  void ShowCurrent(int current, NumberStyle style);

  float textSize_;
  BitmapFontDisplay::Align align_;
  NumberStyle numberStyle_;
  Shadowed total_, current_;
};

}  // namespace game

/*
 * Draws the bar under a sale list: a count, two sums and the buttons that a derived bar adds for
 * its own artwork. Whoever owns the bar lays it out first, then asks for the margin that the list
 * above must keep, and calls Update whenever the picks change.
 */
#include "game/ui/cards/sale_status_views.h"

#include "engine/base/number_text.h"
#include "game/base/view/layout_utils.h"
#include "game/ui/chrome/parts.h"

namespace game {

SaleStatusBar::SaleStatusBar(std::string_view symbol, float hiddenHeight)
    : AppDisplayObjectContainer(LinkageSWF::CreateMovieClip(LinkageSWF::CARD_BOX, symbol)),
      hiddenHeight_(hiddenHeight) {
  // `right` is the right edge of the number, so longer numbers grow to the left. Each shows 0
  // until the first Update.
  const auto add = [this](std::string_view part, NumberStyle style, float right, float top) {
    const auto number = AddDestroyableItem(ChromeParts::Number(style, 44, BitmapFontDisplay::Align::RIGHT, "0"));
    return ChromeParts::Place(*AsMovieClip(Asset(), part), number, right, top);
  };
  count_ = add("selected_mc", NumberStyle::CREAM100, 500, 72);
  gold_ = add("body_mc", NumberStyle::GOLD100, 960, 24);
  reverseCoins_ = add("body_mc", NumberStyle::EMERALD100, 960, 62);
}

void SaleStatusBar::AddButton(std::string_view part, Action action) {
  AddDestroyableItem(ChromeParts::ButtonOn(*AsMovieClip(Asset(), part), std::move(action)));
}

void SaleStatusBar::Update(std::int64_t gold, std::int64_t reverseCoins, int count) {
  count_->SetNum(count);
  gold_->SetString(NumberText(gold));
  reverseCoins_->SetString(NumberText(reverseCoins));
}

void SaleStatusBar::LayoutToBottom(float bottomMargin) {
  // Scaling comes first, because x and y below are worked out from the scaled size.
  Scale(*this, LayoutUtils::SCALE_X_EXCLUDE_TAB_NAV_BAR);
  x = (LayoutUtils::STAGE_W - LayoutUtils::PSD_W * scaleX) / 2;
  // Adding the hidden height pushes the lower edge down: at scale 1, a hidden height of 30 sets it
  // 30 below the line that bottomMargin and the safe area leave.
  y = LayoutUtils::STAGE_H - LayoutUtils::SAFE_AREA_BOTTOM_HEIGHT - bottomMargin - height() + hiddenHeight_ * scaleY;
}

float SaleStatusBar::ListBottomMargin() const {
  // The list runs 8 units, scaled, under the bar's top edge. On a stage 1200 high with y = 1000
  // and scale 1 the margin is 192, not 200.
  return LayoutUtils::STAGE_H - y - 8 * scaleY;
}

SaleStatusView::SaleStatusView(Action completeCallback, Action checkAllCallback, Action clearCallback)
    : SaleStatusBar("SaleViewStatus", 30) {
  AddButton("confirm_mc", std::move(completeCallback));
  AddButton("allselection_mc", std::move(checkAllCallback));
  AddButton("clear_mc", std::move(clearCallback));
}

SaleConfirmStatusView::SaleConfirmStatusView(Action completeCallback) : SaleStatusBar("SaleConfirmViewStatus", 15) {
  AddButton("enter_mc", std::move(completeCallback));
}

}  // namespace game

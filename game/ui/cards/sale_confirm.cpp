/*
 * Builds a list of picked cards above a bar with their totals, and leaves the rows, the totals and
 * the sale itself to the derived screen. Each Appear makes the bar and the table anew, and both
 * Disappear and Destroy take them away. A derived class calls ReloadViews after the picks change.
 */
#include "game/ui/cards/sale_confirm.h"

#include "game/ui/cards/card_box_view.h"
#include "game/ui/thumbnails/card_thumbnail.h"
#include "game/ui/widgets/lists/section_table_view.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {

// The bar must have been laid out before, since its margin is worked out from its y.
Rectangle RectAboveSaleBar(const SaleStatusBar& bar) {
  return LayoutUtils::CalculateContentRect(LayoutUtils::NAV_BAR_H, bar.ListBottomMargin(), true, false);
}

// The list below it on the stack holds the artwork.
void SaleConfirmViewController::Appear(bool animated, game::Content::Name destination,
                                       const NavigationOptions& options) {
  AppViewController::Appear(animated, destination, options);
  RemoveViews();
  status_ = View().AddChild(std::make_shared<SaleConfirmStatusView>([this] { ConfirmSale(); }));
  // The bar gets its place before the table is made, because the table's rectangle ends where the
  // bar begins.
  status_->LayoutToBottom(LayoutUtils::TAB_BAR_H);
  AddTableView();
  ReloadViews();
}

void SaleConfirmViewController::Disappear(bool animated) {
  RemoveViews();
  AppViewController::Disappear(animated);
}

void SaleConfirmViewController::Destroy() {
  RemoveViews();
  AppViewController::Destroy();
}

void SaleConfirmViewController::RemoveViews() {
  EndView(status_);
  EndView(table_);
}

void SaleConfirmViewController::AddTableView() {
  table_ = SectionTableView::CreateCardBox(RectAboveSaleBar(*status_), 30);
  // Index 0 puts the table behind the bar, which was added first.
  View().AddChildAt(table_, 0);
  table_->DelegateNumOfCellsInSection = [this](int) { return RowCount(); };
  table_->DelegateEmpty = [] { return EmptyCardText(); };
  table_->DelegateSectionTitleHeight = [](int) { return 150.0f; };
  table_->DelegateSectionTitle = [this](int) {
    const auto title = LinkageSWF::CreateMovieClip(LinkageSWF::CARD_BOX, "SaleConfirmText");
    title->x = table_->Center();
    return title;
  };
  table_->DelegateCell = [this](IndexPath path) {
    auto thumbnail = table_->ReuseCell<CardThumbnailSwf>();
    if (!thumbnail) thumbnail = CardThumbnailSwf::Create([this](auto& tapped) { OnSelectCard(tapped); }, true, false);
    // The index is set before ShowCard, and anew for a reused cell, which may have stood in
    // another row.
    thumbnail->Index = path.Index;
    ShowCard(static_cast<std::size_t>(path.Index), *thumbnail);
    return thumbnail;
  };
}

void SaleConfirmViewController::ReloadViews() {
  // Both views are made and removed together, so this one test also covers the bar used below.
  if (!table_) return;
  ShowTotals(*status_);
  table_->UpdateVisibleCells();
}

}  // namespace game

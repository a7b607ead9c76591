/*
 * Arranges equal cells in a scrolling TableView and converts design units to the width of the
 * content. UpdateTableRect sets the scale and builds the table, whose delegates ask this object
 * for the count, the rectangles and the cells. A header then moves the start of the rows, and
 * UpdateCellCount comes last, since it derives the content height from that start and reloads. A
 * changed rectangle drops header, separators and table, so the later steps have to be repeated.
 */
#include "game/ui/chrome/grid_view.h"

#include "game/base/view/swf_utils.h"
#include "game/ui/chrome/parts.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {

using namespace ChromeParts;

// The column count divides and is a modulus in CellRect, so it must be at least 1.
GridView::GridView(int maxCol, Vector2 cellSize) : maxCol_(std::max(maxCol, 1)), cellSize_(cellSize) {
  AddAsset();
}

GridView::Item GridView::Scaled(Item item) const {
  Scale(*item, scale_);
  return item;
}

Rectangle GridView::CellRect(int index) const {
  const Vector2 size = cellSize_ * scale_;
  // UpdateCellCount(0) asks for index -1 and so gets a content height of one cell. Otherwise, with
  // 3 columns, scaled cells of 200 by 100 and a start of 40, index 4 is in column 1 of row 1, at
  // 200, 140.
  if (index < 0) return {0, 0, size.x, size.y};
  return {size.x * static_cast<float>(index % maxCol_), size.y * static_cast<float>(index / maxCol_) + startY_, size.x,
          size.y};
}

void GridView::UpdateTableRect(const Rectangle& contentRect, float paddingTop, float paddingBottom, float paddingLeft) {
  const auto sides = [](const Rectangle& area) { return std::tuple(area.x, area.y, area.width, area.height); };
  // Paddings are not compared: new ones with the same rectangle change nothing.
  if (table_ && sides(contentRect) == sides(contentRect_)) return;
  contentRect_ = contentRect;
  scale_ = contentRect.width / LayoutUtils::PSD_W;
  // The header has to leave while its old table still exists.
  RemoveHeaderItem();
  separators_.clear();
  EndView(table_);
  table_ = std::make_shared<TableView>(contentRect.width, contentRect.height, paddingTop * scale_,
                                       paddingBottom * scale_, paddingLeft * scale_);
  Place(*Asset(), table_, contentRect.x, contentRect.y)->SetMaskEnabled(true);
  table_->DelegateNumOfCells = [this] { return count_; };
  table_->DelegateCellRect = [this](int index) { return CellRect(index); };
  table_->DelegateCreateCell = [this](int index, const Item& reusable) {
    // A reused cell was scaled when it was created, and a change of scale brings a new table.
    const Item cell = reusable ? reusable : Scaled(DelegateCreateCell());
    DelegateUpdateCell(*cell, index);
    UpdateSeparator(index);
    return cell;
  };
}

void GridView::UpdateCellCount(int count) {
  count_ = count;
  // Emptying the map makes the reload position separators anew, as UpdateSeparator skips rows it
  // already holds.
  for (const auto& [index, separator] : std::exchange(separators_, {})) separator->RemoveFromParent();
  if (table_) {
    const Rectangle last = CellRect(count - 1);
    table_->SetContentSize(table_->ContentSize().x, last.y + last.height);
    table_->ReloadVisibleCells();
  }
  if (empty_) empty_->RemoveFromParent();
  if (count > 0 || !DelegateCreateEmpty) return;
  if (!empty_) empty_ = DelegateCreateEmpty();
  // The empty view is kept between calls but scaled at each showing, because the rectangle may
  // have changed since.
  Place(*Asset(), Scaled(empty_), contentRect_.x + contentRect_.width / 2, contentRect_.y + contentRect_.height / 2);
}

void GridView::UpdateSeparator(int index) {
  if (!DelegateCreateSeparator || index % maxCol_ != 0 || separators_.contains(index)) return;
  // A separator whose row has scrolled out of sight is moved to the new row instead of creating
  // another. With 3 columns, the one under key 0 can become that of key 6.
  const auto unseen =
      std::ranges::find_if(separators_, [this](const auto& row) { return !table_->IsVisible(row.first); });
  const Item separator =
      unseen == separators_.end() ? Scaled(DelegateCreateSeparator()) : separators_.extract(unseen).mapped();
  const Rectangle cell = table_->GetCellRect(index);
  separator->x = cell.x + scale_ * SeparatorOffset.x;
  separator->y = cell.y + scale_ * SeparatorOffset.y;
  separators_[index] = table_->ScrollContainer().AddChildAt(separator, 0);
}

void GridView::AddHeaderItem(Item item, float paddingTop, float paddingBottom) {
  if (!table_) return;
  RemoveHeaderItem();
  header_ = std::move(item);
  table_->AddItem(header_, scale_, true);
  header_->y = scale_ * paddingTop;
  // At scale 2, paddings of 10 and 5 around a header 60 high on the table put the rows at 20 + 60
  // + 10 = 90.
  startY_ = header_->y + header_->height() + scale_ * paddingBottom;
}

void GridView::RemoveHeaderItem() {
  // A header is accepted only when there is a table and is removed before the table goes, so
  // table_ needs no test here.
  if (header_) table_->RemoveItem(std::exchange(header_, nullptr));
  startY_ = 0;
}

void GridView::ScrollToTop() {
  if (table_) table_->SetScrollY(ScrollView::TOP);
}

Rectangle GridView::GetCellRect(int visibleIndex) const {
  const std::vector<Item> cells = table_ ? table_->VisibleCells() : std::vector<Item>();
  // The index counts the cells now visible, not the data; outside that range the result is an
  // empty rectangle.
  if (visibleIndex < 0 || visibleIndex >= std::ssize(cells)) return {};
  return cells[static_cast<std::size_t>(visibleIndex)]->GetBounds(SwfUtils::StageRef().get());
}

void GridView::Destroy() {
  RemoveHeaderItem();
  EndView(table_);
  DelegateCreateCell = DelegateCreateEmpty = DelegateCreateSeparator = nullptr;
  DelegateUpdateCell = nullptr;
  separators_.clear();
  AppDisplayObjectContainer::Destroy();
}

}  // namespace game

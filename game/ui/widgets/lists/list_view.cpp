/*
 * Stacks scaled cells in a TableView and answers its questions about their number, extent and
 * content. UpdateTableRect has to come first, because it makes the table; headers then push
 * startCellY_ down, and UpdateCellCount derives the content's height from it and reloads. The top
 * of a cell is startCellY_ plus either a multiple of the default height or a running sum kept in
 * heights_.
 */
#include "game/ui/widgets/lists/list_view.h"

#include <algorithm>
#include <utility>

namespace game {
namespace {

bool AreEqual(const Rectangle& a, const Rectangle& b) {
  return a.x == b.x && a.y == b.y && a.width == b.width && a.height == b.height;
}

}  // namespace

ListViewBase::ListViewBase(std::shared_ptr<MovieClip> empty, Delegates delegates,
                           std::function<void()> scrolledToBottom, std::function<float(int)> getCellHeight)
    : empty_(std::move(empty)),
      delegates_(std::move(delegates)),
      scrolledToBottom_(std::move(scrolledToBottom)),
      getCellHeight_(std::move(getCellHeight)) {
  AddAsset();
}

void ListViewBase::UpdateTableRect(const Rectangle& contentRect, float cellHeightOffset, float paddingTop,
                                   float paddingBottom, float paddingLeft) {
  // Paddings and height offset are not compared: with the same rectangle, new values for them have
  // no effect.
  if (table_ && AreEqual(contentRect, contentRect_)) return;
  contentRect_ = contentRect;
  scale_ = contentRect.width / LayoutUtils::PSD_W;
  cell_ = delegates_.measureCell();
  cell_.width *= scale_;
  // The offset is in design units and scaled with the cell: at scale 1.5, a height of 200 and an
  // offset of 10 give 315.
  cell_.height = scale_ * (cell_.height + cellHeightOffset);
  cell_.x = (contentRect.width - cell_.width) / 2;
  startCellY_ = 0;  // the headers went with the table before

  RemoveTable();
  table_ = std::make_shared<TableView>(contentRect.width, contentRect.height, paddingTop * scale_,
                                       paddingBottom * scale_, paddingLeft * scale_);
  table_->SetMaskEnabled(isMasked_);
  table_->x = contentRect.x;
  table_->y = contentRect.y;
  // These functions hold a plain this, so the table must not call them after the list is gone;
  // Destroy drops it through RemoveTable.
  table_->DelegateNumOfCells = [this] { return cellCount_; };
  table_->DelegateCellRect = [this](int index) {
    const float top = CellTop(index);
    return Rectangle{cell_.x, top, cell_.width, std::max(cell_.height, CellTop(index + 1) - top)};
  };
  table_->DelegateCreateCell = [this](int index, const TableView::Cell& reusable) { return ShowCell(index, reusable); };
  table_->ScrollCallback = [this](float) { OnScroll(); };
  Asset()->AddChild(table_);
  if (!empty_) return;
  Scale(*empty_, scale_);
  empty_->x = contentRect.x + contentRect.width / 2;
  empty_->y = contentRect.y + contentRect.height / 2;
}

// Entry i of heights_ is the sum of the first i heights, extended on demand: heights 100, 50 and
// 80 give 0, 100, 150, 230. An index equal to the cell count therefore gives the lower edge of the
// last cell.
float ListViewBase::CellTop(int index) {
  if (!getCellHeight_) return startCellY_ + static_cast<float>(index) * DefaultCellHeight();
  while (static_cast<int>(heights_.size()) <= index)
    heights_.push_back(heights_.back() + getCellHeight_(static_cast<int>(heights_.size()) - 1));
  return startCellY_ + heights_[static_cast<size_t>(std::max(index, 0))];
}

TableView::Cell ListViewBase::ShowCell(int index, const TableView::Cell& reusable) {
  auto cell = std::static_pointer_cast<AbstractCell>(reusable);
  if (!cell) {
    cell = delegates_.createCell();
    Scale(*cell, scale_);
  }
  // Has to precede updateCell, which finds its row by this index; a reused cell still carries the
  // old one.
  cell->Index = index;
  delegates_.updateCell(*cell);
  return cell;
}

void ListViewBase::UpdateCellCount(int cellCount) {
  cellCount_ = cellCount;
  // The sums belong to the old rows and must go before CellTop is asked again.
  heights_ = {0};
  if (table_) {
    SetContentHeight(cellCount > 0 ? CellTop(cellCount - 1) + GetCurrentCellHeight(cellCount - 1) : startCellY_);
    table_->ReloadVisibleCells();
  }
  if (!empty_) return;
  if (cellCount == 0)
    Asset()->AddChild(empty_);
  else
    Asset()->RemoveChild(empty_);
}

// Does not set the content's height itself; when the rows' total height changes, UpdateCellCount
// is needed.
void ListViewBase::ReloadVisibleCells() {
  heights_ = {0};
  if (table_) table_->ReloadVisibleCells();
}

void ListViewBase::AddScrollViewChild(const std::shared_ptr<DisplayObject>& child, float paddingTop,
                                      float paddingBottom, bool toBottom) {
  if (!table_) return;
  table_->ScrollContainer().AddChild(child);
  Scale(*child, scale_);
  child->x = (contentRect_.width - child->width()) / 2;
  child->y = scale_ * paddingTop + (toBottom ? CellTop(cellCount_) : startCellY_);
  // A header moves the start of the cells, so the next header lands below it: 60 high with margins
  // 0 and 15 at scale 1, it puts startCellY_ at 75. What goes to the bottom lengthens the content
  // instead, and must follow UpdateCellCount, which sets that height afresh.
  if (!toBottom) {
    startCellY_ = child->y + child->height() + scale_ * paddingBottom;
    return;
  }
  SetContentHeight(table_->ContentSize().y + scale_ * (paddingTop + paddingBottom) + child->height());
}

void ListViewBase::OnScroll() {
  // Reports the bottom on the step from inside to past the end; the list has to come back before
  // it can report again.
  const bool wasPastEnd = std::exchange(wasPastEnd_, table_->IsMinScrollY());
  const auto callback = wasPastEnd_ && !wasPastEnd ? scrolledToBottom_ : nullptr;  // it may destroy the list
  if (callback) callback();
}

void ListViewBase::SetContentHeight(float height) {
  table_->SetContentSize(table_->ContentSize().x, height);
  if (isBarHidden_) table_->SetScrollBarHidden(true);  // it appears whenever there is something to scroll
}

void ListViewBase::StopScroll() {
  if (table_) table_->StopScroll();
}

void ListViewBase::ScrollToIndex(int index, float time) {
  // The content moves up by the cell's top: with a padding of 20 and a top of 300 the target is
  // -280.
  if (table_) table_->ScrollTo(table_->PaddingTop() - CellTop(index), time, "easeOutExpo");
}

void ListViewBase::SetScrollY(float y) {
  if (table_) table_->SetScrollY(y);
}

void ListViewBase::SetMaskEnabled(bool enabled) {
  // Kept for the table that a later UpdateTableRect makes.
  isMasked_ = enabled;
  if (table_) table_->SetMaskEnabled(enabled);
}

void ListViewBase::SetScrollBarHidden(bool hidden) {
  isBarHidden_ = hidden;
  if (table_) table_->SetScrollBarHidden(hidden);
}

void ListViewBase::RemoveTable() {
  const auto table = std::exchange(table_, nullptr);
  if (!table) return;
  table->Destroy();
  table->RemoveFromParent();
}

void ListViewBase::Destroy() {
  if (const auto empty = std::exchange(empty_, nullptr)) empty->RemoveFromParent();
  RemoveTable();
  // Releases whatever the owner's functions captured.
  delegates_ = {};
  scrolledToBottom_ = nullptr;
  getCellHeight_ = nullptr;
  AppDisplayObjectContainer::Destroy();
}

}  // namespace game

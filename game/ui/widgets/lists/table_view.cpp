/*
 * Shows only those cells of a list that meet the visible window, and offers unused ones back to
 * the owner's delegate. Scrolling and reloading both end in UpdateVisibleItems, which finds the
 * indexes in view, lets the pool pair them with cells, then places and stacks these. Rectangles
 * are asked of the owner once and kept in rects_, so a changed layout is taken up only after
 * ReloadVisibleCells.
 */
#include "game/ui/widgets/lists/table_view.h"

#include <ranges>

namespace game {
namespace {

// Touching edges do not count: a cell that ends at 100 is out of a window that starts at 100.
bool Meets(const Rectangle& a, const Rectangle& b) {
  return a.Right() > b.x && a.x < b.Right() && b.y < a.Bottom() && a.y < b.Bottom();
}

}  // namespace

void TableView::ReloadVisibleCells() {
  if (!DelegateNumOfCells) return;
  cells_.ShowNothing([](const Cell& cell) { cell->visible = false; });
  rects_.clear();
  UpdateVisibleItems();
}

void TableView::UpdateVisibleItems() {
  if (!DelegateNumOfCells) return;
  const Rectangle window = Window();
  // The larger end keeps the range valid: with no cells and a StartIndex of 2 it is empty, not
  // reversed.
  const auto indexes = std::views::iota(StartIndex, std::max(DelegateNumOfCells(), StartIndex));
  seen_.clear();
  // A binary search, so bottoms must not decrease with the index. With cells 50 high and the
  // window at 120, the bottoms 50 and 100 are passed and index 2 is first.
  const auto first =
      std::ranges::partition_point(indexes, [&](int index) { return GetCellRect(index).Bottom() <= window.y; });
  for (auto index = first; index != indexes.end() && GetCellRect(*index).y < window.Bottom(); ++index)
    if (IsVisible(*index)) seen_.push_back(*index);

  cells_.Show(
      seen_, [](const Cell& cell) { cell->visible = false; },
      [this](int index) {
        const Cell reusable = cells_.Free().empty() ? nullptr : cells_.Free().front();
        Cell cell = DelegateCreateCell ? DelegateCreateCell(index, reusable) : reusable;
        if (cell) cell->visible = true;
        return cell;
      },
      [this](const Cell& cell) { ScrollContainer().AddChildAt(cell, 0); });

  // Each cell covers the one before, and all cover what else is scrolled.
  DisplayObjectContainer& content = ScrollContainer();
  // The cells should be the last children: with 10 children and 4 cells, checking starts at place
  // 6. The minimum keeps the unsigned difference from wrapping.
  size_t place = content.Children().size() - std::min(cells_.Visible().size(), content.Children().size());
  bool isStacked = true;
  for (const auto& [index, cell] : cells_.Visible()) {
    if (!cell) continue;
    const Rectangle rect = GetCellRect(index);
    cell->x = rect.x;
    cell->y = rect.y;
    isStacked = isStacked && content.Children()[place++] == cell;
  }
  if (isStacked) return;
  // Moving them to the end in index order leaves the highest index on top.
  for (const auto& shown : cells_.Visible()) content.SetChildIndex(shown.cell.get(), content.numChildren());
}

void TableView::OnScroll() {
  const auto self = weak_from_this().lock();  // who is told may drop this table
  ScrollView::OnScroll();
  UpdateVisibleItems();
}

Rectangle TableView::GetCellRect(int index) {
  const auto found = rects_.find(index);
  if (found != rects_.end()) return found->second;
  return rects_[index] = DelegateCellRect ? DelegateCellRect(index) : Rectangle{};
}

bool TableView::IsVisible(int index) {
  return Meets(GetCellRect(index), Window());
}

int TableView::GetIndex(const Cell& cell) const {
  const int* index = cells_.PlaceOf(cell);
  return index ? *index : -1;
}

std::vector<TableView::Cell> TableView::VisibleCells() const {
  std::vector<Cell> cells;
  for (const auto& shown : cells_.Visible())
    if (shown.cell) cells.push_back(shown.cell);
  return cells;
}

void TableView::Destroy() {
  // Without this delegate a later scroll or reload returns at once.
  DelegateNumOfCells = nullptr;
  DelegateCellRect = nullptr;
  DelegateCreateCell = nullptr;
  for (const Cell& cell : cells_.All())
    if (auto* view = dynamic_cast<AppDisplayObjectContainer*>(cell.get())) view->Destroy();
  cells_.Clear();
  rects_.clear();
  ScrollView::Destroy();
}

}  // namespace game

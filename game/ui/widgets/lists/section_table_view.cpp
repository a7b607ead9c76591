/*
 * Fills a scroll view with just the cells its window meets. UpdateVisibleCells discards the layout
 * and measures everything again; UpdateVisibleItems, which also runs on scrolling, asks
 * SectionLayout which cells meet the window, passes them to the cell pool and places them. The
 * layout calls back into the delegates through four functions set in the constructor. One of them,
 * PlaceTitle, also puts the title on display, so titles and layout have to be cleared together.
 */
#include "game/ui/widgets/lists/section_table_view.h"

#include <utility>

#include "game/base/view/swf_utils.h"

namespace game {

SectionTableView::SectionTableView(float resizedScale, const Rectangle& contentRect, float paddingTop,
                                   float paddingBottom, float paddingLeft)
    : ScrollView(contentRect.width, contentRect.height, paddingTop * resizedScale, paddingBottom * resizedScale,
                 paddingLeft * resizedScale),
      ResizedScale(resizedScale),
      cellContainer_(ScrollContainer().AddChild(std::make_shared<DisplayObjectContainer>())) {
  x = contentRect.x;
  y = contentRect.y;
  // These look the delegates up at each call, so the delegates may be set or replaced after
  // construction. Sizes are scaled here, which leaves the layout entirely in scaled units.
  layout_.cellCount = [this](int section) { return DelegateNumOfCellsInSection(section); };
  layout_.cellSize = [this](IndexPath path) { return DelegateCellSize(path) * ResizedScale; };
  layout_.placeTitle = [this](int section, float top, int cells) { return PlaceTitle(section, top, cells); };
  layout_.isOpen = [this](int section) { return !DelegateSectionVisible || DelegateSectionVisible(section); };
}

SectionTableView::SectionTableView(const Rectangle& contentRect, float paddingTop, float paddingBottom,
                                   float paddingLeft)
    : SectionTableView(contentRect.width / LayoutUtils::PSD_W, contentRect, paddingTop, paddingBottom, paddingLeft) {}

std::shared_ptr<SectionTableView> SectionTableView::CreateCardBox(const Rectangle& contentRect, float padding) {
  constexpr float TABLE_WIDTH = 954;
  const float scale = LayoutUtils::SCALE_X_EXCLUDE_TAB_NAV_BAR;
  const float width = contentRect.width * TABLE_WIDTH / LayoutUtils::PSD_W;
  // The width left over is split evenly between both sides.
  const Rectangle rect{contentRect.x + (contentRect.width - width) / 2, contentRect.y, width, contentRect.height};
  auto table = std::make_shared<SectionTableView>(scale, rect, padding, padding, 0.0f);
  table->Columns = 4;
  table->SetScrollBarX(width);
  table->SetMaskEnabled(true);
  table->SetStartX(45);
  table->DelegateCellSize = [](IndexPath) { return Vector2{237, 200}; };
  return table;
}

// What the layout has to know when it lays out the next section.
SectionLayout& SectionTableView::Layouted() {
  layout_.columns = Columns;
  layout_.startX = startX_;
  layout_.headerHeight = headerHeight_;
  return layout_;
}

// Like the other layout queries, this may lay out sections that were not yet measured and so
// create their titles.
float SectionTableView::CalculateCellRectAt(IndexPath indexPath) {
  return Layouted().RowTop(indexPath);
}

float SectionTableView::GetRowHeightAt(IndexPath indexPath) {
  return Layouted().RowHeight(indexPath);
}

Vector2 SectionTableView::GetCellSizeFaster(IndexPath indexPath) {
  return Layouted().CellSize(indexPath);
}

float SectionTableView::GetContentHeightToSection(int section) {
  return Layouted().BottomOf(section);
}

// Runs once for each section laid out, before its cells are measured. A section without cells gets
// no title and takes no room for one.
float SectionTableView::PlaceTitle(int section, float top, int cells) {
  if (cells <= 0 || !DelegateSectionTitleHeight) return 0;
  const float height = DelegateSectionTitleHeight(section) * ResizedScale;
  if (height <= 0) return 0;
  auto title = DelegateSectionTitle ? DelegateSectionTitle(section) : nullptr;
  if (!title) title = std::make_shared<MovieClip>();
  Scale(*title, ResizedScale);
  ScrollContainer().AddChild(title);
  title->y = top;
  titles_[section] = title;
  return height;
}

void SectionTableView::ClearSectionTitleList() {
  // The map is emptied before any title is destroyed, so a call that comes back here meanwhile
  // finds nothing to destroy twice.
  for (const auto& [section, title] : std::exchange(titles_, {})) {
    if (auto* view = dynamic_cast<AppDisplayObjectContainer*>(title.get())) view->Destroy();
    title->RemoveFromParent();
  }
}

void SectionTableView::UpdateVisibleCells() {
  if (!DelegateNumOfCellsInSection) return;
  ClearSectionTitleList();
  layout_.Clear();
  cells_.ShowNothing([](const Cell& cell) { cell->visible = false; });
  // Asking for the bottom of the last section lays out all of them, so every title exists from
  // here on, seen or not. With no sections the index is -1 and the height is the footer's alone.
  SetContentSize(0, GetContentHeightToSection(NumOfSections() - 1) + footerHeight_);
  UpdateVisibleItems();
  int cells = 0;
  // Cells of closed sections count too, so a table whose sections are all closed is not taken for
  // empty.
  for (int section = 0, sections = NumOfSections(); section < sections; ++section)
    cells += DelegateNumOfCellsInSection(section);
  ShowEmpty(cells == 0);
}

void SectionTableView::UpdateVisibleItems() {
  if (!DelegateNumOfCellsInSection) return;
  // The content moves up as y falls: at a ScrollY of -300 a window 800 high shows the content from
  // 300 to 1100.
  const Rectangle window{0, -ScrollY(), MaskRect().width, MaskRect().height};
  SectionLayout& layout = Layouted();
  seen_.clear();
  for (int section = 0, sections = NumOfSections(); section < sections; ++section) {
    const bool isOpen = !DelegateSectionVisible || DelegateSectionVisible(section);
    // A closed section still has sizes in the layout, so it is kept out by asking for its first 0
    // cells.
    layout.FindVisible(section, isOpen ? DelegateNumOfCellsInSection(section) : 0, window, IsHitRectExpand, seen_);
  }
  cells_.Show(
      seen_, [](const Cell& cell) { cell->visible = false; },
      [this](IndexPath path) {
        Cell cell = DelegateCell(path);
        // A null cell is passed on as it is; the placing loop below skips it.
        if (!cell) return cell;
        Scale(*cell, ResizedScale);
        // A reused cell was hidden when it was let go.
        cell->visible = true;
        return cell;
      },
      [this](const Cell& cell) { cellContainer_->AddChildAt(cell, 0); });
  for (const auto& [path, cell] : cells_.Visible()) {
    if (!cell) continue;
    const Rectangle rect = layout.CellRect(path);
    cell->x = rect.x;
    cell->y = rect.y;
  }
  Restack();
}

// The seen cells stand at one end of the container, each above or below the one before.
void SectionTableView::Restack() {
  const auto& children = cellContainer_->Children();
  const auto& seen = cells_.Visible();
  // With ten children and four seen cells, the seen ones belong at 6, 7, 8, 9 when lower cells
  // come to the front, otherwise at 3, 2, 1, 0. The minimum keeps the unsigned subtraction from
  // wrapping.
  size_t place = BottomCellToFront ? children.size() - std::min(seen.size(), children.size()) : seen.size();
  const bool isStacked = std::ranges::all_of(seen, [&](const auto& shown) {
    const size_t at = BottomCellToFront ? place++ : --place;
    return at < children.size() && children[at] == shown.cell;
  });
  // Leaves the children untouched when the order already holds, as when a scroll step brings no
  // new cell.
  if (isStacked) return;
  // Each cell goes to the same end in turn, so the last one seen ends up outermost.
  for (const auto& shown : seen)
    cellContainer_->SetChildIndex(shown.cell.get(), BottomCellToFront ? cellContainer_->numChildren() : 0);
}

void SectionTableView::OnScroll() {
  const auto self = weak_from_this().lock();  // who is told may drop this table
  ScrollView::OnScroll();
  // If the listener destroyed the table, its cell count delegate is unset and this returns at
  // once.
  UpdateVisibleItems();
}

Rectangle SectionTableView::GetCellRect(IndexPath indexPath) const {
  const Cell cell = CellAtIndexPath(indexPath);
  return cell ? SwfUtils::GetBounds(*cell, cell->stage()) : Rectangle{};
}

// Children stack downwards, each starting at the header height the one before left. At scale 0.5,
// with margins 20 and 10 and a scaled height of 100, the first lies at 10 and the header becomes
// 115.
void SectionTableView::AddItemToTop(const std::shared_ptr<DisplayObject>& child, float marginTop, float marginBottom,
                                    bool toCenter) {
  if (!child) return;
  AddItem(child, ResizedScale, toCenter);
  child->x -= PaddingLeft();
  child->y = ResizedScale * marginTop + headerHeight_;
  headerHeight_ = child->y + child->height() + ResizedScale * marginBottom;
}

void SectionTableView::RemoveItemFromTop(const std::shared_ptr<DisplayObject>& child) {
  RemoveItem(child);
  headerHeight_ = 0;
}

void SectionTableView::AddItemToBottom(const std::shared_ptr<DisplayObject>& child, float marginTop) {
  AddItem(child, ResizedScale, true);
  child->x -= PaddingLeft();
  // Measured from the last section's bottom, without the footer height. This lays out whatever is
  // not yet measured, so the header and delegates have to be set before.
  child->y = GetContentHeightToSection(NumOfSections() - 1) + ResizedScale * marginTop;
}

void SectionTableView::LayoutCenter(DisplayObject& target) const {
  target.x = Center() - target.width() / 2;
}

void SectionTableView::AddBackgroud(const std::shared_ptr<DisplayObject>& bg, float backgroundTopMargin) {
  RemoveBackground();
  // Index 0 puts it behind the cells and titles. Scaling comes before centring, which depends on
  // the final width.
  background_ = ScrollContainer().AddChildAt(bg, 0);
  Scale(*bg, ResizedScale);
  LayoutCenter(*bg);
  bg->y = ResizedScale * backgroundTopMargin;
}

void SectionTableView::RemoveBackground() {
  if (const auto background = std::exchange(background_, nullptr)) background->RemoveFromParent();
}

void SectionTableView::ShowEmpty(bool isEmpty) {
  // The former one is removed even if the table is still empty, so the delegate is asked again on
  // every full update.
  if (const auto empty = std::exchange(empty_, nullptr)) empty->RemoveFromParent();
  if (isEmpty && DelegateEmpty) empty_ = DelegateEmpty();
  if (!empty_) return;
  Scale(*empty_, ResizedScale);
  // Added to the table itself and not to the scrolled content, so it stays in place while the
  // content moves.
  AddChild(empty_);
  empty_->x = MaskRect().width / 2;
  empty_->y = MaskRect().height / 2;
}

void SectionTableView::UpdateEmpty(int frame) {
  if (const auto clip = std::dynamic_pointer_cast<MovieClip>(empty_)) clip->gotoAndStop(frame);
}

void SectionTableView::ChangeScrollBarColor(int colorHex) {
  Bar().ChangeScrollBarColor(colorHex);
}

void SectionTableView::ScrollToIndexPath(IndexPath indexPath, float time) {
  // The row stops PaddingTop below the window's upper edge: with a padding of 20 and a row at 500
  // the target is -480.
  ScrollTo(PaddingTop() - CalculateCellRectAt(indexPath), time, "easeOutExpo");
}

void SectionTableView::Destroy() {
  // The delegates go first: what is torn down now asks for no more cells.
  DelegateNumOfCellsInSection = nullptr;
  DelegateCellSize = nullptr;
  DelegateCell = nullptr;
  // Covers the hidden cells kept for reuse as well as the seen ones, and has to come before the
  // pool is cleared.
  for (const Cell& cell : cells_.All())
    if (auto* view = dynamic_cast<AppDisplayObjectContainer*>(cell.get())) view->Destroy();
  cells_.Clear();
  layout_.Clear();
  ClearSectionTitleList();
  RemoveBackground();
  ScrollView::Destroy();
}

}  // namespace game

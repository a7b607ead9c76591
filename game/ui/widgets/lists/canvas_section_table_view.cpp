/*
 * Shows a scrolled list or grid by keeping cells only for the part in view. UpdateVisibleCells
 * starts anew: it empties the titles, layout and cells, measures the sections, stacks the bottom
 * items and sets the content's height. UpdateVisibleItems, also run on each scroll change, asks
 * the layout which places meet the window and lets the cell pool release or fetch cells through
 * the delegates. Init comes first, since the rest uses the ScrollRect, callbacks and pool node it
 * sets. Layout heights grow downwards and become negative canvas positions.
 */
#include "game/ui/widgets/lists/canvas_section_table_view.h"

#include <algorithm>
#include <utility>

namespace game {
namespace {

// Fastens it to the upper edge of what it stands in, whatever its template does.
void HangUp(CanvasRect& rect) {
  // The size is read before the anchors move and set again afterwards, because a template
  // stretched between its anchors would otherwise change its height here.
  const Vector2 size = rect.Size();
  rect.anchorMin.y = rect.anchorMax.y = rect.pivot.y = 1;
  rect.SetSize(size);
}

}  // namespace

void CanvasSectionTableView::Init(float paddingTop, float paddingBottom) {
  scroll_ = Object().GetComponent<ScrollRect>();
  paddingTop_ = headerHeight_ = paddingTop;
  paddingBottom_ = paddingBottom;
  // Kept so that SetScrollBarHidden can give the handle back after taking it from the ScrollRect.
  barHandle_ = scroll_->verticalHandle;
  scroll_->leastHandle = SCROLLBAR_LIMIT_SIZE;
  scrolled_ = scroll_->onValueChanged.Subscribe([this] { UpdateVisibleItems(); });
  Columns = 1;
  layout_.cellCount = [this](int section) { return DelegateNumOfCellsInSection(section); };
  layout_.cellSize = [this](IndexPath path) { return DelegateCellSize(path); };
  layout_.placeTitle = [this](int section, float top, int cells) { return PlaceTitle(section, top, cells); };
  pool_ = &SceneObject::Create("Free cells", &Object());
  // Released cells are parked below this node, which stays inactive, until ReuseCell moves them
  // back into the content.
  pool_->SetActive(false);
}

void CanvasSectionTableView::SetUpCardBoxSetting() {
  Columns = 4;
  StartX = 45;
  DelegateCellSize = [](IndexPath) { return Vector2{237, 200}; };
}

// What the layout has to know when it lays out the next section.
SectionLayout& CanvasSectionTableView::Layouted() {
  // Columns and StartX are public and may change between calls, so they are copied at each access
  // to the layout.
  layout_.columns = Columns;
  layout_.startX = StartX;
  layout_.headerHeight = headerHeight_;
  return layout_;
}

// Returns the height that the title takes up, or 0 for none; a section without cells gets no title
// either. The delegate gives only a template, which AddItem clones, and the height comes from
// DelegateSectionTitleHeight, not from the clone's size.
float CanvasSectionTableView::PlaceTitle(int section, float top, int cells) {
  if (cells <= 0 || !DelegateSectionTitleHeight || !DelegateSectionTitle) return 0;
  const float height = DelegateSectionTitleHeight(section);
  SceneObject* original = height > 0 ? DelegateSectionTitle(section) : nullptr;
  if (!original) return 0;
  CanvasRect& title = AddItem(*original);
  HangUp(title);
  title.SetAnchoredPosition({title.AnchoredPosition().x, -top, 0});
  titles_[section] = &title.Object();
  return height;
}

void CanvasSectionTableView::ClearSectionTitleList() {
  for (const auto& [section, title] : std::exchange(titles_, {}))
    if (title) title->Destroy();
}

void CanvasSectionTableView::Release(const Cell& cell) {
  cell->ContentSceneObject().SetActive(false);
  cell->ContentSceneObject().SetParent(pool_.Get(), false);
}

void CanvasSectionTableView::SetContentHeight(float height) {
  ContentView().SetSize({ContentView().Size().x, height});
}

void CanvasSectionTableView::UpdateVisibleCells() {
  if (!DelegateNumOfCellsInSection) return;
  ClearSectionTitleList();
  // Must go along with the titles: they are placed only through the layout's callback, so sections
  // still held as laid out would stay without theirs.
  layout_.Clear();
  cells_.ShowNothing([this](const Cell& cell) { Release(cell); });
  float bottom = GetContentHeightToSection(NumOfSections() - 1);
  // Each bottom item starts where the last one ended. With sections ending at 500 and items 80 and
  // 60 high, they stand at -500 and -580, and the content ends at 640 plus the bottom padding.
  // Items destroyed elsewhere are skipped and leave no gap.
  for (const auto& item : bottomItems_) {
    if (!item) continue;
    item->SetAnchoredPosition({0, -bottom, 0});
    bottom += item->Size().y;
  }
  SetContentHeight(bottom + paddingBottom_);
  UpdateVisibleItems();
  int cells = 0;
  for (int section = 0, sections = NumOfSections(); section < sections; ++section)
    cells += DelegateNumOfCellsInSection(section);
  // Last, because an empty table replaces the content height set above.
  ShowEmpty(cells == 0);
}

void CanvasSectionTableView::UpdateVisibleItems() {
  if (!DelegateNumOfCellsInSection) return;
  constexpr float BELOW = 200;  // cells come into being that far below the window
  const Vector2 size = RectOf(Object()).Size();
  // Scrolled to 300 with a table 1000 high, this reaches from 300 to 1500.
  const Rectangle window{0, ScrollY(), size.x, size.y + BELOW};
  SectionLayout& layout = Layouted();
  seen_.clear();
  for (int section = 0, sections = NumOfSections(); section < sections; ++section)
    layout.FindVisible(section, DelegateNumOfCellsInSection(section), window, false, seen_);
  cells_.Show(
      seen_, [this](const Cell& cell) { Release(cell); },
      [this](IndexPath path) {
        const Cell cell = DelegateCell(path);
        // Release switched a reused cell off, so it is switched on again here.
        if (cell) cell->ContentSceneObject().SetActive(true);
        return cell;
      },
      [](const Cell& cell) {
        CanvasRect& rect = cell->ContentRectTransform();
        HangUp(rect);
        const Vector2 size = rect.Size();
        // HangUp has fixed the vertical side; this does the same for the left edge, again keeping
        // the size across the change of anchors.
        rect.anchorMin.x = rect.anchorMax.x = rect.pivot.x = 0;
        rect.SetSize(size);
      });
  for (const auto& [path, cell] : cells_.Visible()) {
    if (!cell) continue;
    // Only the position is taken from the layout; the cell keeps its own size.
    const Rectangle rect = layout.CellRect(path);
    cell->ContentRectTransform().SetAnchoredPosition({rect.x, -rect.y, 0});
  }
  Restack();
}

// Each cell covers the one before, and all cover what else is scrolled.
void CanvasSectionTableView::Restack() {
  // The visible cells should be the last children, in their order. If they are already, nothing is
  // moved, which spares the work on most scroll steps. Otherwise each goes to the end in turn: C,
  // title, A, B becomes title, A, B, C.
  const auto siblings = ContentView().Object().Children();
  const auto& seen = cells_.Visible();
  const size_t first = siblings.size() - std::min(seen.size(), siblings.size());
  const bool isStacked =
      std::ranges::equal(seen, siblings.subspan(first), [](const auto& shown, const SceneObject* sibling) {
        return shown.cell && &shown.cell->ContentSceneObject() == sibling;
      });
  if (isStacked) return;
  const int last = static_cast<int>(siblings.size());
  for (const auto& shown : seen)
    if (shown.cell) shown.cell->ContentSceneObject().SetSiblingIndex(last);
}

Rectangle CanvasSectionTableView::GetCellRect(IndexPath indexPath, const Camera& camera) const {
  ITableViewContent* cell = CellAtIndexPath(indexPath);
  return cell ? cell->ContentRectTransform().ScreenArea(camera) : Rectangle{};
}

SceneObject* CanvasSectionTableView::Title(std::string_view id) {
  const auto found = titleTemplates_.find(id);
  return found == titleTemplates_.end() ? nullptr : &CopyInto(found->second);
}

void CanvasSectionTableView::AddItemToTop(CanvasRect& item, float marginTop, float marginBottom) {
  item.Object().SetParent(&ContentView().Object(), false);
  HangUp(item);
  item.SetAnchoredPosition({item.AnchoredPosition().x, -(paddingTop_ + marginTop), 0});
  // Only the height is stored here; the sections move down when they are next laid out, so
  // UpdateVisibleCells has to follow.
  headerHeight_ = paddingTop_ + item.Size().y + marginBottom;
}

void CanvasSectionTableView::RemoveItemFromTop(CanvasRect& item) {
  item.Object().Destroy();
  headerHeight_ = paddingTop_;
}

void CanvasSectionTableView::AddItemToBottom(SceneObject& original) {
  CanvasRect& item = AddItem(original);
  HangUp(item);
  bottomItems_.emplace_back(&item);
  UpdateVisibleCells();
}

void CanvasSectionTableView::ShowEmpty(bool isEmpty) {
  // The table owns what DelegateEmpty returns and destroys it at the next refresh. Unlike a
  // section title it is not cloned, so the delegate has to hand over a new object each time.
  if (const ObjectRef empty = std::exchange(empty_, nullptr)) empty->Destroy();
  if (!isEmpty) return;
  SetContentHeight(scroll_->viewport->Size().y);  // nothing is left to scroll
  SceneObject* empty = DelegateEmpty ? DelegateEmpty() : nullptr;
  if (!empty) return;
  empty->SetParent(&ContentView().Object(), false);
  CanvasRect& rect = RectOf(*empty);
  const Vector2 size = rect.Size(), window = RectOf(Object()).Size();
  rect.SetAnchors({0, 1}, {0, 1});
  rect.SetSize(size);
  rect.SetAnchoredPosition({window.x / 2, -window.y / 2, 0});
  empty_ = empty;
}

void CanvasSectionTableView::SetScrollY(float y) {
  ContentView().SetAnchoredPosition({ContentView().AnchoredPosition().x, y, 0});
}

void CanvasSectionTableView::StopScroll() {
  if (const TweenPtr tween = std::exchange(scrollTween_, nullptr)) tween->Stop();
  // Without this the ScrollRect's remaining speed would carry on against a position set or
  // animated afterwards.
  if (scroll_) scroll_->velocity = {};
}

void CanvasSectionTableView::ScrollToTop() {
  StopScroll();
  SetScrollY(0);
}

void CanvasSectionTableView::ScrollTo(float value) {
  StopScroll();
  // The lower bound is applied last, so content shorter than the window gives 0: 600 in a viewport
  // of 1000 makes -400, then 0. Content of 3000 there stops at 2000.
  value = std::max(std::min(value, ContentView().Size().y - scroll_->viewport->Size().y), 0.0f);
  scrollTween_ = Tween::Create(ScrollY(), value, 0.7f, 0, Easing::easeInOutExpo);
  // The tween may outlive the table, so it holds a handle and does nothing once that is empty.
  const auto move = [table = Handle<CanvasSectionTableView>(this)](float y) {
    if (table && table->scroll_) table->SetScrollY(y);
  };
  scrollTween_->OnUpdate(move);
  scrollTween_->OnComplete([=] { move(value); });  // the curve ends a little short of it
  scrollTween_->Play();
}

void CanvasSectionTableView::ScrollToIndexPath(IndexPath indexPath) {
  // Leaves the top padding free above the row; with a padding of 20, a row at 20 scrolls to 0.
  ScrollTo(CalculateCellRectAt(indexPath) - paddingTop_);
}

bool CanvasSectionTableView::ScrollBarHidden() const {
  const auto& handle = scroll_->verticalHandle;
  return !handle || !handle->Object().Parent()->ActiveSelf();
}

void CanvasSectionTableView::SetScrollBarHidden(bool hidden) {
  scroll_->verticalHandle = hidden ? Handle<CanvasRect>() : barHandle_;
  if (barHandle_) barHandle_->Object().Parent()->SetActive(!hidden);
}

void CanvasSectionTableView::Destroy() {
  // The subscription and the count delegate go first, so a late scroll change or refresh returns
  // before it touches any cell.
  scrolled_ = nullptr;
  DelegateNumOfCellsInSection = nullptr;
  DelegateCellSize = nullptr;
  DelegateCell = nullptr;
  ClearSectionTitleList();
  // The cells are copied out and the pool emptied before they are destroyed, so it holds none of
  // them while their Destroy runs.
  const auto cells = cells_.All();
  cells_.Clear();
  for (const Cell& cell : cells)
    if (cell) cell->Destroy();
  layout_.Clear();
  StopScroll();
}

}  // namespace game

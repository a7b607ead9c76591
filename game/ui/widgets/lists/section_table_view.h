// The lists and grids of the vector screens: sections, each with an optional title and cells in columns. Only the cells
// that are seen exist; those that are scrolled away show others.
//
//   auto table = std::make_shared<SectionTableView>(rect, 20, 20, 0);
//   table->DelegateNumOfCellsInSection = [=](int) { return Size(*friends); };
//   table->DelegateCellSize = [](IndexPath) { return Vector2{1000, 180}; };
//   table->DelegateCell = [=, table = table.get()](IndexPath path) {
//     auto cell = table->ReuseCell<FriendCell>();
//     if (!cell) cell = std::make_shared<FriendCell>();
//     cell->Update(friends->at(path.Index));
//     return cell;
//   };
//   AddChild(table);
//   table->UpdateVisibleCells();  // and again whenever the data change
//
// What the delegates and margins give is in units of the design; the table multiplies it by ResizedScale.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <vector>

#include "game/ui/widgets/lists/cell_pool.h"
#include "game/ui/widgets/lists/scroll_view.h"
#include "game/ui/widgets/lists/section_layout.h"

namespace game {

class SectionTableView : public ScrollView {
 public:
  using Cell = std::shared_ptr<DisplayObject>;

  // At the rectangle's place. Without a scale: that of the rectangle's width to the design's.
  SectionTableView(float resizedScale, const Rectangle& contentRect, float paddingTop, float paddingBottom,
                   float paddingLeft);
  SectionTableView(const Rectangle& contentRect, float paddingTop, float paddingBottom, float paddingLeft);
  // The grid of cards, four in a row; all delegates but the cells' size are still to be set.
  static std::shared_ptr<SectionTableView> CreateCardBox(const Rectangle& contentRect, float padding);

  // --- What it shows. They answer alike during one UpdateVisibleCells.
  std::function<int()> DelegateNumOfSections;                   // unset: 1
  std::function<int(int section)> DelegateNumOfCellsInSection;  // while unset the table does nothing
  std::function<Vector2(IndexPath)> DelegateCellSize;
  std::function<Cell(IndexPath)> DelegateCell;
  std::function<float(int section)> DelegateSectionTitleHeight;  // unset or 0: no title
  std::function<Cell(int section)> DelegateSectionTitle;         // null leaves the room empty
  std::function<bool(int section)> DelegateSectionVisible;       // false: only its title is shown
  std::function<Cell()> DelegateEmpty;                           // what stands there when there are no cells

  int Columns = 1;
  float ResizedScale;
  bool BottomCellToFront = false;  // lower cells cover upper ones
  bool IsHitRectExpand = false;    // cells exist while they are up to their own height outside

  // Setting them multiplies by the scale, so `+=` on what they give would scale twice.
  float StartX() const { return startX_; }
  void SetStartX(float x) { startX_ = x * ResizedScale; }
  float HeaderHeight() const { return headerHeight_; }  // where the first section begins
  void SetHeaderHeight(float height) { headerHeight_ = height * ResizedScale; }
  float FooterHeight() const { return footerHeight_; }  // the room below the last one
  void SetFooterHeight(float height) { footerHeight_ = height * ResizedScale; }
  float Center() const { return MaskRect().width / 2 - PaddingLeft(); }

  void UpdateVisibleCells();  // everything anew
  void UpdateVisibleItems();  // what has come into view

  // --- Cells
  // One that shows nothing; null when there is none. DelegateCell has to return it.
  template <class T>
  std::shared_ptr<T> ReuseCell() const {
    for (const Cell& cell : cells_.Free())
      if (auto found = std::dynamic_pointer_cast<T>(cell)) return found;
    return nullptr;
  }
  template <class T = DisplayObject>
  std::vector<std::shared_ptr<T>> VisibleCells() const {
    std::vector<std::shared_ptr<T>> cells;
    for (const auto& shown : cells_.Visible())
      if (auto cell = std::dynamic_pointer_cast<T>(shown.cell)) cells.push_back(std::move(cell));
    return cells;
  }
  template <class T>
  std::shared_ptr<T> VisibleFirstCell() const {
    return cells_.Visible().empty() ? nullptr : std::dynamic_pointer_cast<T>(cells_.Visible().front().cell);
  }
  Cell CellAtIndexPath(IndexPath indexPath) const { return cells_.At(indexPath); }  // null when it is not seen
  const IndexPath* GetIndexPath(const Cell& cell) const { return cells_.PlaceOf(cell); }
  Rectangle GetCellRect(IndexPath indexPath) const;  // on the stage; empty when it is not seen

  // --- Around the cells. UpdateVisibleCells follows what is added to the top; what is added to the bottom comes after
  // it and needs room in FooterHeight.
  void AddItemToTop(const std::shared_ptr<DisplayObject>& child, float marginTop, float marginBottom,
                    bool toCenter = false);
  void RemoveItemFromTop(const std::shared_ptr<DisplayObject>& child);  // the first section begins at 0 again
  void AddItemToBottom(const std::shared_ptr<DisplayObject>& child, float marginTop);
  void LayoutCenter(DisplayObject& target) const;
  void AddBackgroud(const std::shared_ptr<DisplayObject>& bg, float backgroundTopMargin);
  void RemoveBackground();
  void UpdateEmpty(int frame);
  void ChangeScrollBarColor(int colorHex);

  void ScrollToTop() { SetScrollY(TOP); }
  void ScrollToIndexPath(IndexPath indexPath, float time);

  // --- Layout, in the content's coordinates
  int IndexToRow(int index) const { return index / Columns + 1; }
  int IndexToCol(int index) const { return index % Columns + 1; }
  float CalculateCellRectAt(IndexPath indexPath);  // the top of its row
  float GetRowHeightAt(IndexPath indexPath);
  Vector2 GetCellSizeFaster(IndexPath indexPath);
  float GetContentHeightToSection(int section);

  void Destroy() override;

 protected:
  void OnScroll() override;

 private:
  int NumOfSections() const { return DelegateNumOfSections ? DelegateNumOfSections() : 1; }
  SectionLayout& Layouted();
  float PlaceTitle(int section, float top, int cells);
  void ClearSectionTitleList();
  void Restack();
  void ShowEmpty(bool isEmpty);

  std::shared_ptr<DisplayObjectContainer> cellContainer_;
  SectionLayout layout_;
  CellPool<IndexPath, Cell> cells_;
  std::vector<IndexPath> seen_;
  std::map<int, std::shared_ptr<DisplayObject>> titles_;
  std::shared_ptr<DisplayObject> empty_, background_;
  float startX_ = 0, headerHeight_ = 0, footerHeight_ = 0;
};

}  // namespace game

// The plainest list of the vector screens: one run of cells, each where its owner says. Only the cells that are seen
// exist. Those seen at one time have to be a run of indexes, as in a column or in a grid that is filled row by row.
#pragma once

#include <functional>
#include <memory>
#include <unordered_map>
#include <vector>

#include "game/ui/widgets/lists/cell_pool.h"
#include "game/ui/widgets/lists/scroll_view.h"

namespace game {

class TableView : public ScrollView {
 public:
  using Cell = std::shared_ptr<DisplayObject>;
  using ScrollView::ScrollView;

  std::function<int()> DelegateNumOfCells;               // while unset the table does nothing
  std::function<Rectangle(int index)> DelegateCellRect;  // in the content's coordinates
  // Fills the cell that it is given, or a new one, and returns it. Any cell has to be able to show any index.
  std::function<Cell(int index, const Cell& reusable)> DelegateCreateCell;
  int StartIndex = 0;  // the first that is ever shown

  void ReloadVisibleCells();  // everything anew; the size of the content is the owner's business
  void UpdateVisibleItems();  // what has come into view

  Rectangle GetCellRect(int index);
  bool IsVisible(int index);
  Cell CellAtIndex(int index) const { return cells_.At(index); }  // null when it is not seen
  int GetIndex(const Cell& cell) const;                           // -1 when it is not seen
  std::vector<Cell> VisibleCells() const;                         // by index
  const std::vector<Cell>& Cells() const { return cells_.All(); }

  void Destroy() override;

 protected:
  void OnScroll() override;
  void DestroyItems() override {}  // they belong to the owner

 private:
  Rectangle Window() const { return {0, -ScrollY(), MaskRect().width, MaskRect().height}; }

  CellPool<int, Cell> cells_;
  std::vector<int> seen_;
  std::unordered_map<int, Rectangle> rects_;
};

}  // namespace game

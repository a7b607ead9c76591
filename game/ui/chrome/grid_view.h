// Cells of one size in rows that scroll, perhaps below a header and with a separator for each row. All sizes but the
// content's rectangle are in units of the design.
#pragma once

#include <map>

#include "game/ui/widgets/lists/table_view.h"

namespace game {

class GridView : public AppDisplayObjectContainer {
 public:
  using Item = std::shared_ptr<DisplayObject>;
  GridView(int maxCol, Vector2 cellSize);

  std::function<Item()> DelegateCreateCell;
  std::function<void(DisplayObject& cell, int index)> DelegateUpdateCell;
  std::function<Item()> DelegateCreateEmpty, DelegateCreateSeparator;  // may be left out
  Vector2 SeparatorOffset;                                             // from the first cell of its row

  // First of all. The same rectangle again keeps the cells and the position.
  void UpdateTableRect(const Rectangle& contentRect, float paddingTop, float paddingBottom, float paddingLeft);
  void UpdateCellCount(int count);
  void AddHeaderItem(Item item, float paddingTop, float paddingBottom);
  void RemoveHeaderItem();
  TableView* Table() const { return table_.get(); }  // for its position and its bar
  void ScrollToTop();
  Rectangle GetCellRect(int visibleIndex) const;  // on the stage
  void Destroy() override;

 private:
  Rectangle CellRect(int index) const;
  Item Scaled(Item item) const;
  void UpdateSeparator(int index);

  int maxCol_, count_ = 0;
  Vector2 cellSize_;
  Rectangle contentRect_;
  float scale_ = 1, startY_ = 0;
  std::shared_ptr<TableView> table_;
  Item header_, empty_;
  std::map<int, Item> separators_;  // by the first cell of their rows
};

}  // namespace game

// The ordinary list of a canvas screen: cells of one class below each other, in the middle of the sheet.
//
//   auto& table = AddCellList<TagCell>(Object(), "TagCell", {.top = 20, .bottom = 20},
//       [this] { return tags_.size(); }, [this](TagCell& cell, int index) { cell.Show(tags_.at(index)); });
//   table.UpdateVisibleCells();  // and again whenever the data change
//
// The screen's template has a node "Safe/SectionTableView" that scrolls, and the cell's own, which gives its size,
// below "Templates". The table and its cells hang below the screen's view, and go with it.
#pragma once

#include "game/base/view/layout_utils.h"
#include "game/ui/widgets/canvas/template_nodes.h"
#include "game/ui/widgets/lists/canvas_section_table_view.h"

namespace game {

struct CellListPadding {
  float top = 0, bottom = 0;
};

// `fill` shows the data of a place; `prepare`, which may be left out, gets each new cell once, before that.
template <class Cell>
CanvasSectionTableView& AddCellList(SceneObject& view, std::string_view cellName, CellListPadding padding,
                                    std::function<std::size_t()> count, std::function<void(Cell&, int index)> fill,
                                    std::function<void(Cell&)> prepare = nullptr) {
  SceneObject& original = NodeAt(NodeAt(view, "Templates"), cellName);
  original.GetOrAddComponent<Cell>();
  const Vector2 size = RectOf(original).Size();
  auto& table = NodeAt(view, "Safe/SectionTableView").AddComponent<CanvasSectionTableView>();
  table.Init(padding.top, padding.bottom);
  table.StartX = (LayoutUtils::PSD_W - size.x) / 2;
  table.RegisterCell<Cell>(original);
  table.DelegateNumOfCellsInSection = [count](int) { return static_cast<int>(count()); };
  table.DelegateCellSize = [size](IndexPath) { return size; };
  table.DelegateCell = [&table, fill, prepare](IndexPath path) {
    Cell* cell = table.ReuseCell<Cell>(path);
    if (!cell) {
      cell = table.CreateCell<Cell>(path);
      if (prepare) prepare(*cell);
    }
    fill(*cell, path.Index);
    return cell;
  };
  return table;
}

}  // namespace game

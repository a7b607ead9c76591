// Where the cells of a table lie: sections below each other, each with a title and rows of several cells.
//
// A section is laid out when it is first asked for, after those above it, and stays so until Clear. What lies in a
// window is found by halving, so that a table may be as long as it likes.
#pragma once

#include <functional>
#include <vector>

#include "engine/draw/rectangle.h"
#include "game/base/names.h"
#include "game/ui/widgets/lists/index_path.h"

namespace game {

class SectionLayout {
 public:
  // What the table knows about itself, in its own units.
  std::function<int(int section)> cellCount;
  std::function<float(int section, float top, int cells)> placeTitle;  // gives the title's height
  std::function<Vector2(IndexPath)> cellSize;
  std::function<bool(int section)> isOpen;  // a closed section is only its title; unset: all are open

  int columns = 1;  // these count for what is laid out from now on
  float startX = 0;
  float headerHeight = 0;  // where the first section begins

  void Clear() { sections_.clear(); }

  float BottomOf(int section);  // of the one above when it is empty; 0 for a negative one
  float RowTop(IndexPath cell);
  float RowHeight(IndexPath cell);
  Vector2 CellSize(IndexPath cell);  // nothing, and an error in the log, for a cell that is not there
  Rectangle CellRect(IndexPath cell);

  // Adds those of the section's first `cells` cells that meet the window, in order. Wide reach: also those that are no
  // further than their own height above or below it.
  void FindVisible(int section, int cells, const Rectangle& window, bool hasWideReach, std::vector<IndexPath>& found);

 private:
  struct Section {
    int columns = 1;
    float cellsTop = 0, bottom = 0, tallest = 0;
    std::vector<Vector2> sizes;
    std::vector<float> rowTops;
  };
  const Section& At(int section);
  bool Has(IndexPath cell);
  Section LayOut(int section);
  Rectangle RectIn(const Section& section, int index) const;

  std::vector<Section> sections_;
};

}  // namespace game

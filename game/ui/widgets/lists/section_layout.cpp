/*
 * Turns the counts and sizes the table reports into positions and caches one record per section.
 * Each section starts at the bottom of the one above, so At fills the cache in order and LayOut
 * can take the last record for its predecessor. The other methods read these records. FindVisible
 * searches the row tops, which never decrease, and then tests single cells.
 */
#include "game/ui/widgets/lists/section_layout.h"

#include <algorithm>

#include "engine/base/log.h"

namespace game {

// Needs a section of 0 or more. The reference holds until a later call adds sections or Clear
// empties the cache.
const SectionLayout::Section& SectionLayout::At(int section) {
  while (static_cast<int>(sections_.size()) <= section) sections_.push_back(LayOut(static_cast<int>(sections_.size())));
  return sections_[static_cast<size_t>(section)];
}

SectionLayout::Section SectionLayout::LayOut(int section) {
  Section made;
  made.columns = std::max(columns, 1);
  made.cellsTop = section == 0 ? headerHeight : sections_.back().bottom;
  const int cells = cellCount(section);
  made.cellsTop += placeTitle(section, made.cellsTop, cells);
  made.bottom = made.cellsTop;
  // In a closed section the row height stays 0, so all row tops fall on cellsTop, yet the cells'
  // sizes are still recorded.
  const bool hasRows = !isOpen || isOpen(section);
  made.sizes.reserve(static_cast<size_t>(std::max(cells, 0)));
  float height = 0;  // of the current row
  for (int i = 0; i < cells; ++i) {
    // A row's height is known only when the next one begins. Five cells 100 high in two columns
    // from 140 give tops 140, 240, 340; the last height is added after the loop, for a bottom of
    // 440.
    if (i % made.columns == 0) {
      made.bottom += height;
      made.rowTops.push_back(made.bottom);
      height = 0;
    }
    made.sizes.push_back(cellSize({section, i}));
    if (hasRows) height = std::max(height, made.sizes.back().y);
    made.tallest = std::max(made.tallest, made.sizes.back().y);
  }
  made.bottom += height;
  return made;
}

float SectionLayout::BottomOf(int section) {
  return section < 0 ? 0 : At(section).bottom;
}

float SectionLayout::RowTop(IndexPath cell) {
  const Section& section = At(cell.Section);
  if (section.rowTops.empty()) return section.cellsTop;
  const int last = static_cast<int>(section.rowTops.size()) - 1;
  // An index past the end gets the last row's top, while RowHeight gives 0 for it.
  return section.rowTops[static_cast<size_t>(std::clamp(cell.Index / section.columns, 0, last))];
}

float SectionLayout::RowHeight(IndexPath cell) {
  const Section& section = At(cell.Section);
  const size_t row = static_cast<size_t>(std::max(cell.Index, 0) / section.columns);
  if (row >= section.rowTops.size()) return 0;
  return (row + 1 < section.rowTops.size() ? section.rowTops[row + 1] : section.bottom) - section.rowTops[row];
}

bool SectionLayout::Has(IndexPath cell) {
  if (cell.Index >= 0 && cell.Index < static_cast<int>(At(cell.Section).sizes.size())) return true;
  LogError("Index error");
  return false;
}

Vector2 SectionLayout::CellSize(IndexPath cell) {
  return Has(cell) ? At(cell.Section).sizes[static_cast<size_t>(cell.Index)] : Vector2{};
}

Rectangle SectionLayout::CellRect(IndexPath cell) {
  return Has(cell) ? RectIn(At(cell.Section), cell.Index) : Rectangle{};
}

Rectangle SectionLayout::RectIn(const Section& section, int index) const {
  const Vector2 size = section.sizes[static_cast<size_t>(index)];
  return {startX + size.x * static_cast<float>(index % section.columns),
          section.rowTops[static_cast<size_t>(index / section.columns)], size.x, size.y};
}

void SectionLayout::FindVisible(int section, int cells, const Rectangle& window, bool hasWideReach,
                                std::vector<IndexPath>& found) {
  const Section& laidOut = At(section);
  const std::vector<float>& tops = laidOut.rowTops;
  const float reach = hasWideReach ? laidOut.tallest : 0;
  cells = std::min(cells, static_cast<int>(laidOut.sizes.size()));
  // Skips rows that end above the window even if they were as high as the tallest cell: with 200
  // and a window at 1000, tops up to 800, or up to 600 with wide reach.
  const auto first =
      std::ranges::partition_point(tops, [&](float top) { return top + laidOut.tallest + reach <= window.y; });
  for (int row = static_cast<int>(first - tops.begin()); row < static_cast<int>(tops.size()); ++row) {
    if (tops[static_cast<size_t>(row)] - reach >= window.Bottom()) return;
    const int end = std::min(cells, (row + 1) * laidOut.columns);
    for (int i = row * laidOut.columns; i < end; ++i) {
      Rectangle cell = RectIn(laidOut, i);
      // A cell from 500 to 600 is tested as 400 to 700.
      if (hasWideReach) cell.y -= cell.height, cell.height *= 3;
      if (cell.Right() > window.x && cell.x < window.Right() && window.y < cell.Bottom() && cell.y < window.Bottom())
        found.push_back({section, i});
    }
  }
}

}  // namespace game

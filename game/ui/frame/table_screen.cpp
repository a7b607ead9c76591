/*
 * Stores the scroll position of a list when its table is removed, and gives it to the next table
 * shown.
 */
#include "game/ui/frame/table_screen.h"

#include "game/ui/widgets/lists/section_table_view.h"
#include "game/ui/widgets/views/end_view.h"

namespace game {

void TableViewController::Disappear(bool animated) {
  RemoveTable();
  AppViewController::Disappear(animated);
}

void TableViewController::RemoveTable() {
  if (table_) scrollY_ = table_->ScrollY();
  EndView(table_);
}

void TableViewController::ShowTable(std::shared_ptr<SectionTableView> table) {
  RemoveTable();
  table_ = std::move(table);
  View().AddChildAt(table_, 0);
  table_->UpdateVisibleCells();
  // Empty until a table has been removed, so the first one stays where it begins.
  if (scrollY_) table_->SetScrollY(*scrollY_);
}

}  // namespace game

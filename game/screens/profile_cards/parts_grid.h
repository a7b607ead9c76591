// The grid in which the parts of profile cards lie, four in a row, and what stands above it. Their artwork belongs to
// other bundles, which those of the screens depend on.
#pragma once

#include <functional>
#include <string>

#include "game/ui/thumbnails/profile_cells.h"

namespace game {

class SortHeaderButton;

class ProfileCardGrid : public Component {
 public:
  struct Content {
    std::function<int()> count;
    std::function<ITableViewContent*(IndexPath)> fill;  // a cell of CellAt
    std::function<void(ProfileEditThumbnail&)> tapped;
  };
  // On a node that scrolls. The templates of the cells are put into the other one, which is hidden.
  void SetUp(SceneObject& templates, Content content);

  // Cell: ProfileCardSkinThumbnail, ProfileCardCharaThumbnail or ProfileCardUncheckThumbnail.
  template <class Cell>
  Cell& CellAt(IndexPath path) {
    Cell* cell = table_->ReuseCell<Cell>(path);
    if (!cell) Prepare(*(cell = table_->CreateCell<Cell>(path)));
    return *cell;
  }

  CanvasSectionTableView& Table() const { return *table_; }

 private:
  template <class Cell>
  void Register(SceneObject& templates, const char* name);
  void Prepare(ProfileEditThumbnail& cell) const;

  Handle<CanvasSectionTableView> table_;
  std::function<void(ProfileEditThumbnail&)> tapped_;
  float scale_ = 1;
};

// A copy of a template of "canvas/list_header", as large as the node.
SceneObject& AddHeaderPart(SceneObject& place, const std::string& name);
SortHeaderButton& AddHeaderButton(SceneObject& place, const char* symbol, const char* label,
                                  std::function<void()> tapped);

}  // namespace game

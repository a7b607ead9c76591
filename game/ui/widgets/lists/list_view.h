// A list of equally wide cells of one class, with what stands above and below them.
//
//   auto create = [] { return std::make_shared<RankingCell>(); };
//   auto update = [=](RankingCell& cell) { cell.Update(rows->at(cell.Index)); };
//   auto list = std::make_shared<ListView<RankingCell>>(emptyClip, create, update);
//   AddChild(list);
//   list->UpdateTableRect(rect);
//   list->AddScrollViewChild(header, 0, 15);
//   list->UpdateCellCount(Size(*rows));  // again when their number changes, ReloadVisibleCells when only they do
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "game/ui/widgets/lists/cells.h"
#include "game/ui/widgets/lists/table_view.h"

namespace game {

// All that does not depend on the cells' class.
class ListViewBase : public AppDisplayObjectContainer {
 public:
  // Nothing happens when the list fills that rectangle already; else it begins anew, without headers.
  void UpdateTableRect(const Rectangle& contentRect, float cellHeightOffset = 0, float paddingTop = 0,
                       float paddingBottom = 0, float paddingLeft = 0);
  void UpdateCellCount(int cellCount);  // none: the empty clip is shown
  void ReloadVisibleCells();
  // Above the cells, which move down with the next UpdateCellCount, or below them. Margins in units of the design.
  void AddScrollViewChild(const std::shared_ptr<DisplayObject>& child, float paddingTop, float paddingBottom,
                          bool toBottom = false);

  void ScrollToTop() { SetScrollY(game::ScrollView::TOP); }
  void StopScroll();
  void ScrollToIndex(int index, float time);
  float ScrollY() const { return table_ ? table_->ScrollY() : game::ScrollView::TOP; }
  void SetScrollY(float y);
  bool MaskEnabled() const { return isMasked_; }
  void SetMaskEnabled(bool enabled);
  bool ScrollBarHidden() const { return isBarHidden_; }
  void SetScrollBarHidden(bool hidden);

  float ResizedScale() const { return scale_; }
  float DefaultCellHeight() const { return cell_.height; }
  float GetCurrentCellHeight(int index) const { return getCellHeight_ ? getCellHeight_(index) : DefaultCellHeight(); }
  const std::shared_ptr<TableView>& ScrollView() const { return table_; }  // none before UpdateTableRect

  void Destroy() override;

 protected:
  struct Delegates {
    std::function<Rectangle()> measureCell;
    std::function<std::shared_ptr<AbstractCell>()> createCell;
    std::function<void(AbstractCell&)> updateCell;
  };
  ListViewBase(std::shared_ptr<MovieClip> empty, Delegates delegates, std::function<void()> scrolledToBottom,
               std::function<float(int)> getCellHeight);

 private:
  float CellTop(int index);
  TableView::Cell ShowCell(int index, const TableView::Cell& reusable);
  void OnScroll();
  void SetContentHeight(float height);
  void RemoveTable();

  std::shared_ptr<TableView> table_;
  std::shared_ptr<MovieClip> empty_;
  Delegates delegates_;
  std::function<void()> scrolledToBottom_;
  std::function<float(int)> getCellHeight_;
  Rectangle contentRect_, cell_;  // where the list sits; the extent of a cell in it
  float scale_ = 0;
  int cellCount_ = 0;
  float startCellY_ = 0;
  std::vector<float> heights_{0};  // of the cells before each, as far as they were asked for
  bool wasPastEnd_ = false, isMasked_ = false, isBarHidden_ = false;
};

// T is made without arguments once, to measure it.
template <class T>
class ListView : public ListViewBase {
 public:
  // The bottom is reached once for each pull past it. Heights are in the content's units.
  ListView(std::shared_ptr<MovieClip> empty, std::function<std::shared_ptr<T>()> createNewCell,
           std::function<void(T&)> updateCell, std::function<void()> scrolledToBottom = nullptr,
           std::function<float(int index)> getCellHeight = nullptr)
      : ListViewBase(std::move(empty),
                     {Measure, std::move(createNewCell),
                      [update = std::move(updateCell)](AbstractCell& cell) { update(static_cast<T&>(cell)); }},
                     std::move(scrolledToBottom), std::move(getCellHeight)) {}

  std::vector<std::shared_ptr<T>> VisibleCells() const {
    std::vector<std::shared_ptr<T>> cells;
    if (!ScrollView()) return cells;
    for (const auto& cell : ScrollView()->VisibleCells()) cells.push_back(std::static_pointer_cast<T>(cell));
    return cells;
  }

 private:
  static Rectangle Measure() {
    const auto sample = std::make_shared<T>();
    const Rectangle rect = sample->GetRect();
    sample->Destroy();
    return rect;
  }
};

}  // namespace game

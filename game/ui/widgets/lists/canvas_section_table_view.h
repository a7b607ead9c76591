// The lists and grids of canvas screens: sections, each with an optional title and cells in columns. The component
// stands beside the ScrollRect that scrolls them. Only the cells near the window exist; those that are scrolled away
// show others.
//
//   table->Init(20, 20);
//   table->RegisterCell<TagCell>(*cellTemplate);
//   table->DelegateNumOfCellsInSection = [=](int) { return Size(*tags); };
//   table->DelegateCellSize = [](IndexPath) { return Vector2{1000, 120}; };
//   table->DelegateCell = [=](IndexPath path) {
//     auto* cell = table->ReuseCell<TagCell>(path);
//     if (!cell) cell = table->CreateCell<TagCell>(path);
//     cell->Show(tags->at(path.Index));
//     return cell;
//   };
//   table->UpdateVisibleCells();  // and again whenever the data change
//
// Cells hang at the upper left corner of the content, titles and other items at its upper edge, whatever their
// templates say.
#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include "engine/canvas/scroll_rect.h"
#include "game/base/waiting/tween.h"
#include "game/ui/widgets/lists/cell_pool.h"
#include "game/ui/widgets/lists/section_layout.h"

namespace game {

// What a component does to be a cell.
struct ITableViewContent {
  virtual ~ITableViewContent() = default;
  game::IndexPath IndexPath;
  virtual SceneObject& ContentSceneObject() const = 0;
  CanvasRect& ContentRectTransform() const { return RectOf(ContentSceneObject()); }
  virtual void Destroy() {}  // with the table
};

class CanvasSectionTableView : public Component {
 public:
  static constexpr float SCROLLBAR_LIMIT_SIZE = 0.1f;  // the least share of its bar that the handle fills

  void Init(float paddingTop, float paddingBottom);  // before anything else
  void SetUpCardBoxSetting();                        // four cards in a row

  // --- What it shows. They answer alike during one UpdateVisibleCells.
  std::function<int()> DelegateNumOfSections;                   // unset: 1
  std::function<int(int section)> DelegateNumOfCellsInSection;  // while unset the table does nothing
  std::function<Vector2(IndexPath)> DelegateCellSize;
  std::function<ITableViewContent*(IndexPath)> DelegateCell;
  std::function<float(int section)> DelegateSectionTitleHeight;   // unset or 0: no title
  std::function<SceneObject*(int section)> DelegateSectionTitle;  // the title's template; null: no title
  std::function<SceneObject*()> DelegateEmpty;                    // what stands there when there are no cells

  int Columns = 1;
  float StartX = 0;  // of the first column

  void UpdateVisibleCells();  // everything anew
  void UpdateVisibleItems();  // what has come into view

  // --- Cells, each class made from its own template
  template <class T>
  void RegisterCell(SceneObject& original) {
    cellTemplates_[typeid(T)] = &original;
  }
  template <class T>
  T* CreateCell(IndexPath indexPath) {  // null when the template has no T
    T* cell = CopyInto(cellTemplates_.at(typeid(T))).template GetComponent<T>();
    if (cell) cell->IndexPath = indexPath;
    return cell;
  }
  template <class T>
  T* ReuseCell(IndexPath indexPath) {  // null when none is free
    for (const Cell& free : cells_.Free()) {
      T* cell = free ? dynamic_cast<T*>(free.Get()) : nullptr;
      if (!cell) continue;
      cell->ContentSceneObject().SetParent(&ContentView().Object(), false);
      cell->IndexPath = indexPath;
      return cell;
    }
    return nullptr;
  }
  template <class T = ITableViewContent>
  std::vector<T*> VisibleCells() const {
    std::vector<T*> cells;
    for (const auto& shown : cells_.Visible())
      if (T* cell = dynamic_cast<T*>(shown.cell.Get())) cells.push_back(cell);
    return cells;
  }
  template <class T>
  T* VisibleFirstCell() const {
    return cells_.Visible().empty() ? nullptr : dynamic_cast<T*>(cells_.Visible().front().cell.Get());
  }
  ITableViewContent* CellAtIndexPath(IndexPath indexPath) const { return cells_.At(indexPath).Get(); }
  const IndexPath* GetIndexPath(ITableViewContent& cell) const { return cells_.PlaceOf(&cell); }  // null: not seen
  // In pixels from the screen's upper left corner, as on the vector stage; empty when it is not seen.
  Rectangle GetCellRect(IndexPath indexPath, const Camera& camera) const;

  // --- Around the cells
  void RegisterTitle(std::string id, SceneObject& original) { titleTemplates_[std::move(id)] = &original; }
  SceneObject* Title(std::string_view id);  // a new one in the content; null for an unknown id
  CanvasRect& AddItem(SceneObject& original) { return RectOf(CopyInto(&original)); }
  // One item: it replaces what another one asked for.
  void AddItemToTop(CanvasRect& item, float marginTop, float marginBottom);
  void RemoveItemFromTop(CanvasRect& item);     // and destroys it
  void AddItemToBottom(SceneObject& original);  // several stand below each other

  // --- The position: 0 at the top, growing downwards
  CanvasRect& ContentView() const { return *scroll_->content; }
  ScrollRect& ScrollView() const { return *scroll_; }
  float ScrollY() const { return ContentView().AnchoredPosition().y; }
  void SetScrollY(float y);
  void ScrollToTop();
  void StopScroll();
  void ScrollTo(float value);
  void ScrollToIndexPath(IndexPath indexPath);
  bool ScrollBarHidden() const;
  void SetScrollBarHidden(bool hidden);

  // --- Layout, in the content's units; y grows downwards
  int IndexToRow(int index) const { return index / Columns + 1; }
  int IndexToCol(int index) const { return index % Columns + 1; }
  float CalculateCellRectAt(IndexPath indexPath) { return Layouted().RowTop(indexPath); }  // the top of its row
  float GetRowHeightAt(IndexPath indexPath) { return Layouted().RowHeight(indexPath); }
  Vector2 GetCellSizeFaster(IndexPath indexPath) { return Layouted().CellSize(indexPath); }
  float GetContentHeightToSection(int section) { return Layouted().BottomOf(section); }

  void Destroy();

 private:
  using Cell = Handle<ITableViewContent>;

  int NumOfSections() const { return DelegateNumOfSections ? DelegateNumOfSections() : 1; }
  SceneObject& CopyInto(const ObjectRef& original) { return original->Clone(&ContentView().Object()); }
  SectionLayout& Layouted();
  float PlaceTitle(int section, float top, int cells);
  void ClearSectionTitleList();
  void Release(const Cell& cell);
  void Restack();
  void SetContentHeight(float height);
  void ShowEmpty(bool isEmpty);

  Handle<ScrollRect> scroll_;
  Handle<CanvasRect> barHandle_;
  ObjectRef pool_, empty_;
  Subscription scrolled_;
  TweenPtr scrollTween_;
  float paddingTop_ = 0, paddingBottom_ = 0, headerHeight_ = 0;
  std::vector<Handle<CanvasRect>> bottomItems_;
  SectionLayout layout_;
  CellPool<IndexPath, Cell> cells_;
  std::vector<IndexPath> seen_;
  std::map<int, ObjectRef> titles_;
  std::unordered_map<std::type_index, ObjectRef> cellTemplates_;
  std::map<std::string, ObjectRef, std::less<>> titleTemplates_;
};

}  // namespace game

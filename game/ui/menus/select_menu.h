// The menus that cover the screen and let the player choose from a short list. They are on no stack: the caller makes
// one on the modal layer, and destroys it from its callback.
//
//   auto menu = std::make_shared<RadioButtonMenuViewController>(*CameraHelper::ModalLayer(), "並び順", entries);
//   menu->CloseCallback = [menu = menu.get()] { ... menu->CheckedIndexes() ...; menu->Destroy(); };
//   AppViewController::Present(menu);
#pragma once

#include "engine/run/signal.h"
#include "game/ui/frame/app_view_controller.h"
#include "game/ui/menus/select_menu_views.h"

namespace game {

class TableView;

// Of the radio entries only one is checked; any other entry flips with a tap.
class SelectMenuViewController : public AppViewController {
 public:
  using EntryCallback = std::function<void(int index, SelectMenuInfo& entry)>;
  SelectMenuViewController(DisplayObjectContainer& container, std::string title, MenuEntries entries);

  SelectMenuFooterType FooterType = SelectMenuFooterType::CLOSE;
  // The back key and a tap beside the entries complete the menu; without that callback they close it.
  std::function<void()> CloseCallback, ResetCallback, CompleteCallback;
  EntryCallback SelectMenuCellCallback, SelectMenuCellRightIconCallback;
  std::function<MenuIcon(int index)> TitleIconCallback;
  bool CanSkipLoadAssets = false;  // the caller holds the artwork

  const MenuEntries& SelectMenuInfoList() const { return entries_; }
  void SetSelectMenuInfoList(MenuEntries entries);
  std::vector<int> CheckedIndexes() const { return game::CheckedIndexes(entries_); }
  void ReloadVisibleCells();  // after the caller has changed entries

  void Disappear(bool animated) override;
  void Destroy() override;

 protected:
  virtual int MaxColumn() const { return 1; }
  virtual SelectMenuCell::Icons CreateIconsAt(int index) const;
  virtual float GetCellHeight(int index) const;  // on the design sheet
  virtual void OnViewAdded() {}
  virtual void OnSelectMenuCell(int index);
  virtual void OnSelectReset();
  virtual void OnSelectComplete();

  void AllowOnly(CheckableType type);  // any other entry raises std::invalid_argument, now and later
  void UncheckAll();
  void ScrollByIndex(int index);  // into the middle

 private:
  Task<> Enter() override;
  void AddViews();
  void AddTable();
  void RemoveViews();
  void Validate();
  void AwaitBackKey();
  void Dismiss();
  Rectangle CellRect(int index) const;
  std::shared_ptr<SelectMenuCell> CreateCell();

  MenuEntries entries_;
  std::optional<CheckableType> onlyType_;
  std::vector<std::shared_ptr<AppDisplayObjectContainer>> frame_;  // ground, header and footer
  std::shared_ptr<TableView> table_;
  std::shared_ptr<UIButtonSwf> groundButton_;
  Rectangle tableRect_;
  float scale_ = 1, startY_ = 0;
  Subscription backKey_;
};

template <CheckableType TYPE>
class UniformMenuViewController : public SelectMenuViewController {
 public:
  UniformMenuViewController(DisplayObjectContainer& container, std::string title, MenuEntries entries)
      : SelectMenuViewController(container, std::move(title), std::move(entries)) {
    AllowOnly(TYPE);
  }

 protected:
  void OnSelectReset() override {
    UncheckAll();
    SelectMenuViewController::OnSelectReset();
  }
};
using RadioButtonMenuViewController = UniformMenuViewController<CheckableType::RADIO>;
using CheckBoxMenuViewController = UniformMenuViewController<CheckableType::CHECKBOX>;

// The values of one group.
class FilterViewController : public SelectMenuViewController {
 public:
  FilterViewController(DisplayObjectContainer& container, std::string title, std::shared_ptr<IFilterInfo> group);
  const std::shared_ptr<IFilterInfo> FilterInfo;

 protected:
  int MaxColumn() const override { return FilterInfo->SecondListColumn(); }
  void OnSelectReset() override;
};

// A row for each group, which opens the menu of its values.
class MultiFilterViewController : public SelectMenuViewController {
 public:
  MultiFilterViewController(DisplayObjectContainer& container, std::shared_ptr<IFilterInfoList> groups);
  const std::shared_ptr<IFilterInfoList> FilterInfoList;
  bool IsUpdatedState() const { return !FilterInfoList->IsEqualState(startState_); }
  void Destroy() override;

 protected:
  SelectMenuCell::Icons CreateIconsAt(int index) const override;
  float GetCellHeight(int index) const override;
  void OnSelectMenuCell(int index) override;
  void OnSelectReset() override;

 private:
  void CloseSecondLevel();

  IFilterInfoList::State startState_;
  std::shared_ptr<SelectMenuViewController> secondLevel_;
};

}  // namespace game

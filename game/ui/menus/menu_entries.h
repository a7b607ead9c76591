// What the sort, filter and choice menus show and change: entries, groups of them that filter, and lists of groups.
// A screen keeps these and lends them to a menu, which checks and unchecks them in place.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/display/display_object.h"
#include "game/base/names.h"
#include "game/definitions/app/screens.h"

namespace game {

enum class CheckableType { UNKNOWN, RADIO, CHECKBOX };

struct SelectMenuInfo {
  std::string Title;
  CheckableType Type = CheckableType::UNKNOWN;  // UNKNOWN: a row without a mark
  bool Checked = false;
  bool ButtonEnabled = true;
  std::string SubTitle{};
  Content::Name DestinationContent{};  // of a row that is a command

  bool IsRadio() const { return Type == CheckableType::RADIO; }
  bool IsCheckBox() const { return Type == CheckableType::CHECKBOX; }
};

using MenuEntries = std::vector<std::shared_ptr<SelectMenuInfo>>;
using MenuIcon = std::shared_ptr<DisplayObject>;  // new with each call; may be null

std::shared_ptr<SelectMenuInfo> RadioButtonInfo(std::string title, bool isChecked);
std::shared_ptr<SelectMenuInfo> CheckBoxInfo(std::string title, bool isChecked);
std::vector<int> CheckedIndexes(const MenuEntries& entries);

class IFilterInfoList;

// One criterion, such as the rarity, with a check box for each of its values.
class IFilterInfo {
 public:
  explicit IFilterInfo(std::string title);
  virtual ~IFilterInfo() = default;

  const std::shared_ptr<SelectMenuInfo> First;  // its row among the groups
  MenuEntries Seconds;

  virtual std::shared_ptr<IFilterInfoList> ChildFilterInfoList() const { return nullptr; }  // in place of the values
  virtual std::vector<int> GetCheckedIndexList() const { return CheckedIndexes(Seconds); }
  virtual void RestoreByCheckedList(const std::vector<int>& checkedIndexList);  // a disabled entry stays unchecked
  void Reset();
  void CheckAll();
  int GetCheckedCount() const { return static_cast<int>(CheckedIndexes(Seconds).size()); }
  bool IsExistCheckedFilter() const;

  virtual MenuIcon CreateTitleIcon() const = 0;
  virtual MenuIcon CreateSecondIconAt(int index) const = 0;
  virtual std::vector<MenuIcon> CreateCheckedIcons() const;  // where they are too many, the last one says so
  virtual int RightIconMaxRows() const { return 4; }         // icons in a row
  virtual int SecondListColumn() const { return 1; }

 protected:
  virtual std::string GetSecondTitle(int index) const = 0;
  virtual std::size_t CheckedIconDisplayMaxCount() const { return SIZE_MAX; }
  void SetSeconds(int total);
  std::shared_ptr<SelectMenuInfo> CreateCheckBox(int index, bool buttonEnabled) const;
};

template <class Item>
class AbstractFilterInfo : public IFilterInfo {
 public:
  using IFilterInfo::IFilterInfo;
  virtual std::vector<Item> Filter(std::vector<Item> items) const = 0;  // those that match any checked value; none: all
};

// The groups of one screen. An index outside them raises std::out_of_range.
class IFilterInfoList {
 public:
  using State = std::vector<std::vector<int>>;  // of each group, what is checked
  virtual ~IFilterInfoList() = default;

  State GetCheckedIndexList() const;
  bool IsEqualState(const State& state) const { return GetCheckedIndexList() == state; }
  void RestoreByCheckedList(const State& state);  // one of another number of groups is dropped
  bool IsExistCheckedFilter() const;
  void ResetAll();

  MenuEntries GetFirstInfoList() const;
  const std::shared_ptr<IFilterInfo>& GetFilterInfoAtIndex(int index) const {
    return groups_.at(static_cast<std::size_t>(index));
  }
  template <class Group>
  std::vector<std::shared_ptr<Group>> GetTargetFilterInfoList() const {
    std::vector<std::shared_ptr<Group>> found;
    for (const auto& group : groups_)
      if (auto match = std::dynamic_pointer_cast<Group>(group)) found.push_back(std::move(match));
    return found;
  }

 protected:
  void Add(std::shared_ptr<IFilterInfo> group);  // once
  void RemoveAll() { groups_.clear(); }

 private:
  std::vector<std::shared_ptr<IFilterInfo>> groups_;
};

template <class Item>
class FilterInfoList : public IFilterInfoList {
 public:
  template <std::derived_from<AbstractFilterInfo<Item>> Group>
  std::shared_ptr<Group> AddFilterInfo(std::shared_ptr<Group> group) {
    Add(group);
    return group;
  }
  // Those that pass every group.
  virtual std::vector<Item> Filter(std::vector<Item> items) const {
    for (const auto& group : GetTargetFilterInfoList<AbstractFilterInfo<Item>>())
      items = group->Filter(std::move(items));
    return items;
  }
};

}  // namespace game

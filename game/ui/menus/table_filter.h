// A filter group that is all data: its title, its entries, and what the checked ones keep.
#pragma once

#include <algorithm>
#include <functional>

#include "game/ui/menus/menu_entries.h"

namespace game {

using IconMaker = std::function<MenuIcon()>;  // may be empty

struct FilterEntry {
  std::string Title;
  IconMaker Icon{};
  bool Enabled = true;
};

template <class Item>
class TableFilterInfo : public AbstractFilterInfo<Item> {
 public:
  using Items = std::vector<Item>;
  // Asked only when something is checked.
  using Narrow = std::function<Items(Items items, const std::vector<int>& checked)>;

  TableFilterInfo(std::string title, IconMaker icon, std::vector<FilterEntry> entries, Narrow narrow)
      : AbstractFilterInfo<Item>(std::move(title)),
        icon_(std::move(icon)),
        entries_(std::move(entries)),
        narrow_(std::move(narrow)) {
    for (const FilterEntry& entry : entries_)
      this->Seconds.push_back(this->CreateCheckBox(static_cast<int>(this->Seconds.size()), entry.Enabled));
  }

  // Keeps, in their order, the items that match one of the checked entries.
  static Narrow Matching(std::function<bool(const Item&, std::size_t entry)> matches) {
    return [matches = std::move(matches)](Items items, const std::vector<int>& checked) {
      std::erase_if(items, [&](const Item& item) {
        return std::ranges::none_of(checked, [&](int entry) { return matches(item, static_cast<std::size_t>(entry)); });
      });
      return items;
    };
  }

  Items Filter(Items items) const override {
    const std::vector<int> checked = CheckedIndexes(this->Seconds);
    return checked.empty() ? std::move(items) : narrow_(std::move(items), checked);
  }
  MenuIcon CreateTitleIcon() const override { return icon_ ? icon_() : nullptr; }
  MenuIcon CreateSecondIconAt(int index) const override { return At(index).Icon ? At(index).Icon() : nullptr; }

 protected:
  std::string GetSecondTitle(int index) const final { return At(index).Title; }

 private:
  const FilterEntry& At(int index) const { return entries_.at(static_cast<std::size_t>(index)); }

  IconMaker icon_;
  std::vector<FilterEntry> entries_;
  Narrow narrow_;
};

// Of values that stand in the order of a group's entries, those that are checked.
template <class Values>
auto CheckedValues(const Values& values, const std::vector<int>& checked) {
  std::vector<typename Values::value_type> chosen;
  for (const int index : checked) chosen.push_back(values.at(static_cast<std::size_t>(index)));
  return chosen;
}

// Entries that several families of filters share.
namespace FilterEntries {

IconMaker Symbol(std::string name);  // of the menus' artwork
std::vector<FilterEntry> Tribes();   // entry i stands for Tribe(i + 1)

}  // namespace FilterEntries
}  // namespace game

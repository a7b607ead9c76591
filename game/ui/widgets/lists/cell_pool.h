// The cells of a table: which of them shows which place, and which lie ready to show another one.
#pragma once

#include <algorithm>
#include <utility>
#include <vector>

namespace game {

// A place is an index or an index path; a cell is any reference that can be empty.
template <class Place, class Cell>
class CellPool {
 public:
  struct Shown {
    Place place;
    Cell cell;  // empty while it is being made
  };

  const std::vector<Cell>& All() const { return all_; }  // in the order in which they were made
  const std::vector<Cell>& Free() const { return free_; }
  const std::vector<Shown>& Visible() const { return visible_; }  // by place

  Cell At(const Place& place) const {
    const auto found = std::ranges::lower_bound(visible_, place, {}, &Shown::place);
    return found != visible_.end() && found->place == place ? found->cell : Cell{};
  }
  // Null when the cell shows nothing.
  const Place* PlaceOf(const Cell& cell) const {
    const auto found = std::ranges::find(visible_, cell, &Shown::cell);
    return cell && found != visible_.end() ? &found->place : nullptr;
  }

  // From now on these places are shown, given in ascending order. Cells stay where they are as long as their place is
  // shown; `hide` is told those that are free, and then `make` gives a cell for each new place: one of the free ones or
  // a new one, which `add` is told.
  template <class Hide, class Make, class Add>
  void Show(const std::vector<Place>& places, Hide hide, Make make, Add add) {
    if (IsShowing(places)) return;
    std::vector<Shown> now;
    now.reserve(places.size());
    auto before = visible_.begin();
    for (const Place& place : places) {
      while (before != visible_.end() && before->place < place) ++before;
      const bool isThere = before != visible_.end() && before->place == place;
      now.push_back({place, isThere ? before->cell : Cell{}});
    }
    visible_ = std::move(now);
    Sort(hide);
    for (size_t i = 0; i < visible_.size(); ++i) {
      if (visible_[i].cell) continue;
      Cell cell = make(visible_[i].place);
      if (!cell) continue;
      const auto taken = std::ranges::find(free_, cell);
      if (taken != free_.end()) {
        free_.erase(taken);
      } else {
        all_.push_back(cell);
        add(cell);
      }
      if (i < visible_.size()) visible_[i].cell = std::move(cell);
    }
  }
  // Every cell is free.
  template <class Hide>
  void ShowNothing(Hide hide) {
    visible_.clear();
    Sort(hide);
  }
  void Clear() { *this = {}; }

 private:
  bool IsShowing(const std::vector<Place>& places) const {
    return std::ranges::equal(
        visible_, places, [](const Shown& shown, const Place& place) { return shown.place == place && shown.cell; });
  }
  template <class Hide>
  void Sort(Hide hide) {
    std::erase_if(all_, [](const Cell& cell) { return !cell; });  // destroyed by others
    const std::vector<Cell> before = std::exchange(free_, {});
    for (const Cell& cell : all_) {
      if (std::ranges::find(visible_, cell, &Shown::cell) != visible_.end()) continue;
      free_.push_back(cell);
      if (std::ranges::find(before, cell) == before.end()) hide(cell);
    }
  }

  std::vector<Cell> all_, free_;
  std::vector<Shown> visible_;
};

}  // namespace game

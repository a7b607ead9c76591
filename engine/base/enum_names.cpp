/*
 * Builds the table that links an enumeration's names to its values. The constructor runs the count
 * callback, whose counters leave their values in a list of the current thread, and then pairs
 * these in order with the names cut from the text. Two sorted lists of positions then serve binary
 * searches by name and by value.
 */
#include "engine/base/enum_names.h"

#include <algorithm>
#include <utility>

namespace engine {

namespace {
thread_local std::vector<std::int64_t> counted;  // for the table that this thread is making
}

// Continues from the previous member as the language does: after GIANT = 4 the next counter is 5.
EnumTable::Counter::Counter() : Counter(counted.empty() ? 0 : counted.back() + 1) {}

EnumTable::Counter::Counter(std::int64_t value) : value_(value) {
  counted.push_back(value);
}

EnumTable::EnumTable(std::string_view names, void (*count)()) {
  count();
  // Taking the list away leaves it empty, so the next table on this thread starts at 0 again.
  for (std::int64_t value : std::exchange(counted, {})) {
    // Names are split at every comma, so a member's value expression must not contain one.
    std::size_t end = std::min(names.find(','), names.size());
    std::string_view name = names.substr(0, end);
    names.remove_prefix(std::min(end + 1, names.size()));
    name.remove_prefix(std::min(name.find_first_not_of(" \t\n"), name.size()));
    // Cuts " GIANT = 4" down to "GIANT".
    name = name.substr(0, name.find_first_of(" \t\n={"));
    members_.push_back({name, value});
  }
  // Positions have 16 bits, which limits a table to 65536 members.
  for (std::size_t i = 0; i < members_.size(); ++i) byName_.push_back(static_cast<std::uint16_t>(i));
  byValue_ = byName_;
  std::sort(byName_.begin(), byName_.end(), [&](auto a, auto b) { return members_[a].name < members_[b].name; });
  // Of members with the same value the first one names it.
  std::stable_sort(byValue_.begin(), byValue_.end(),
                   [&](auto a, auto b) { return members_[a].value < members_[b].value; });
}

EnumTable::~EnumTable() = default;

const std::int64_t* EnumTable::Find(std::string_view name) const {
  auto place = std::lower_bound(byName_.begin(), byName_.end(), name,
                                [&](auto i, std::string_view wanted) { return members_[i].name < wanted; });
  return place != byName_.end() && members_[*place].name == name ? &members_[*place].value : nullptr;
}

std::string_view EnumTable::NameOf(std::int64_t value) const {
  auto place = std::lower_bound(byValue_.begin(), byValue_.end(), value,
                                [&](auto i, std::int64_t wanted) { return members_[i].value < wanted; });
  return place != byValue_.end() && members_[*place].value == value ? members_[*place].name : std::string_view();
}

}  // namespace engine

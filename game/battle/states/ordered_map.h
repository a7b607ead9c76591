// A small map that lists its entries in the order in which they came; a new one takes the place that was freed last.
// Copies share the entries until one of them changes.
//
//   for (const auto& [uqId, count, place] : counts) ...
#pragma once

#include <algorithm>
#include <vector>

#include "engine/base/copy_on_write.h"
#include "game/base/names.h"

namespace game {

// Keys may be asked for by anything that they compare with; pointers to skills by the skill.
template <class Key, class Value>
class OrderedMap {
 public:
  struct Entry {
    Key key{};
    Value value{};
    int place = 0;

    void Describe(Members& m) { m("Key", key)("Value", value)("Place", place); }
  };

  const Value* Find(const auto& key) const {  // null when there is none
    for (const Entry& entry : data_->entries) {
      if (IsOf(entry, key)) return &entry.value;
    }
    return nullptr;
  }
  bool Has(const auto& key) const { return Find(key) != nullptr; }
  bool IsEmpty() const { return data_->entries.empty(); }
  std::size_t Count() const { return data_->entries.size(); }
  auto begin() const { return data_->entries.begin(); }
  auto end() const { return data_->entries.end(); }

  // For changes: the value of a key that is there, else null; or of any key, which is entered when it is new.
  Value* Change(const auto& key) {
    if (!Has(key)) return nullptr;
    return &std::ranges::find_if(data_.Write().entries, [&](const Entry& entry) { return IsOf(entry, key); })->value;
  }
  Value& operator[](const auto& key) {
    if (Value* value = Change(key)) return *value;
    Data& data = data_.Write();
    const int place = data.freed.empty() ? static_cast<int>(data.entries.size()) : data.freed.back();
    if (!data.freed.empty()) data.freed.pop_back();
    const auto at = std::ranges::lower_bound(data.entries, place, {}, &Entry::place);
    return data.entries.insert(at, Entry{Key(key), Value{}, place})->value;
  }

  bool Remove(const auto& key) {
    if (!Has(key)) return false;
    Data& data = data_.Write();
    const auto at = std::ranges::find_if(data.entries, [&](const Entry& entry) { return IsOf(entry, key); });
    data.freed.push_back(at->place);
    data.entries.erase(at);
    return true;
  }
  void Clear() { data_.Clear(); }

  void Describe(Members& m) { data_.Describe(m); }

 private:
  struct Data {
    std::vector<Entry> entries;
    std::vector<int> freed;  // places, the latest last

    void Describe(Members& m) { m("Entries", entries)("Freed", freed); }
  };

  static bool IsOf(const Entry& entry, const auto& key) {
    if constexpr (requires { *entry.key == key; })
      return *entry.key == key;
    else
      return entry.key == key;
  }

  CopyOnWrite<Data> data_;
};

}  // namespace game

// What the standard library lacks for lists.
#pragma once

#include <algorithm>

namespace game {

template <class List, class Value>
bool Holds(const List& list, const Value& value) {
  return std::ranges::find(list, value) != list.end();
}

}  // namespace game

// Numbers in JSON trees.
#pragma once

#include <string_view>

#include "engine/base/json.h"
#include "engine/base/number_text.h"

namespace standin {

// Reads a member as a number; a missing one gives the fallback, so an absent count becomes 0 by
// default.
template <class T = int>
T NumberOf(const engine::JsonNode& node, std::string_view key, T otherwise = {}) {
  const engine::JsonNode& value = node[key];
  return value ? engine::ReadNumber<T>(value.Value()) : otherwise;
}

}  // namespace standin

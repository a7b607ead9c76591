// Work on the JSON trees that carry skill parameters and other settings. Arrays have no keys here: they are left alone.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/base/enum_names.h"
#include "engine/base/json.h"
#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/base/names.h"

namespace game::JsonNodeUtils {

// The names of the leaves of `before` whose value is another one in `after`, in their order; "1" and "1.0" are alike.
std::vector<std::string> GetDifference(const JsonNode& before, const JsonNode& after);

// Copies the leaves of `from` onto those of `to` that bear the same keys; adds none.
void MergeParam(const JsonNode& from, JsonNode to);

JsonNode RenameKey(JsonNode node, std::string_view oldKey, std::string_view newKey);
void RemoveChild(JsonNode node, std::string_view key);   // at every depth
std::vector<std::string> GetKeys(const JsonNode& node);  // the node's own, then those of each child

// The node's text as a T, or the fallback where there is none or it does not convert. Of a whole number only what
// stands before the point is read; names of enumeration members may be written in any letter case.
template <class T>
T ToValue(const JsonNode& node, T fallback) {
  if (node == nullptr || node.Kind() == JsonKind::Null) return fallback;
  std::string_view text = node.Value();
  if constexpr (std::is_enum_v<T>) {
    return EnumNamed<T>(ToUpper(text)).value_or(fallback);
  } else if constexpr (std::is_same_v<T, std::string>) {
    return std::string(text);
  } else {
    if constexpr (std::is_same_v<T, int>) text = text.substr(0, text.find('.'));
    return TryReadNumber<T>(text).value_or(fallback);
  }
}
inline std::string ToValue(const JsonNode& node, const char* fallback) {
  return ToValue<std::string>(node, fallback);
}

}  // namespace game::JsonNodeUtils

// Card and skill JSON is read leniently: what is missing or malformed reads as empty text, 0 or false.
#pragma once

#include <string>

#include "engine/base/json.h"
#include "engine/base/text.h"
#include "game/base/names.h"
#include "game/base/text/json_node_utils.h"

namespace game {

inline std::string CardText(const JsonNode& node) {
  return std::string(node.Value());
}
inline int CardInteger(const JsonNode& node) {
  return JsonNodeUtils::ToValue(node, 0);
}

// Every text but "false" is true.
inline bool CardFlag(const JsonNode& node) {
  return !node.Value().empty() && !EqualsIgnoreCase(node.Value(), "false");
}

}  // namespace game

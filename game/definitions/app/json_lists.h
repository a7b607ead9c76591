// Members of a server's JSON that may be absent, and lists of texts.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/base/json.h"
#include "game/base/names.h"

namespace game {

// Nothing for a missing node and for a JSON null.
inline std::optional<std::string> TextIfSent(const JsonNode& node) {
  if (node == nullptr || node.Kind() == JsonKind::Null) return std::nullopt;
  return std::string(node.Value());
}

inline std::vector<std::string> TextsOfArray(const JsonNode& array) {
  std::vector<std::string> texts;
  for (const JsonNode& text : array.Items()) texts.emplace_back(text.Value());
  return texts;
}

inline JsonNode ArrayOfTexts(const std::vector<std::string>& texts) {
  JsonNode array = JsonNode::Array();
  for (const std::string& text : texts) array.Add(text);
  return array;
}

}  // namespace game

// A skill's settings, from the first that has them of its {"param": .., "var": .., "const": ..}. Not for other JSON:
// that is JsonNodeUtils::ToValue. What is missing or malformed gives the fallback; a malformed number is reported too.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/enum_names.h"
#include "engine/base/json.h"
#include "engine/base/text.h"
#include "game/base/names.h"

namespace engine {
class Decimal;
}

namespace game::SkillParamParser {

// The setting, or a missing node. A key with dots is a path: "clock.type".
const JsonNode& ExtractJsonNode(std::string_view key, const JsonNode& param);

// T: bool, int (what stands before the point counts), Decimal (without exponents), std::string, or an enumeration with
// names (NAMED_ENUM), whose members may be written in lower case.
template <class T>
std::optional<T> ConvertStringToType(std::string_view text);

// clang-format off
template <> std::optional<bool> ConvertStringToType<bool>(std::string_view text);
template <> std::optional<int> ConvertStringToType<int>(std::string_view text);
template <> std::optional<Decimal> ConvertStringToType<Decimal>(std::string_view text);
template <> std::optional<std::string> ConvertStringToType<std::string>(std::string_view text);
// clang-format on

template <NamedEnum E>
std::optional<E> ConvertStringToType(std::string_view text) {
  std::optional<E> member = EnumNamed<E>(text);
  return member ? member : EnumNamed<E>(ToUpper(text));
}

// The setting, or nothing where it is missing or malformed.
template <class T>
std::optional<T> Parse(std::string_view key, const JsonNode& param) {
  const JsonNode& node = ExtractJsonNode(key, param);
  return node == nullptr ? std::nullopt : ConvertStringToType<T>(node.Value());
}

template <class T>
T Parse(std::string_view key, const JsonNode& param, T fallback) {
  return Parse<T>(key, param).value_or(std::move(fallback));
}

// The pieces between commas, each converted on its own; one element, the fallback, where the setting is missing.
template <class T>
std::vector<T> ParseArray(std::string_view key, const JsonNode& param, const T& fallback) {
  const JsonNode& node = ExtractJsonNode(key, param);
  if (node == nullptr) return {fallback};
  std::vector<T> result;
  for (const std::string& piece : Split(node.Value(), ","))
    result.push_back(ConvertStringToType<T>(piece).value_or(fallback));
  return result;
}

}  // namespace game::SkillParamParser

// How records read their members from a server's JSON. A missing member gives the default; one that is present but does
// not convert raises a FormatError or OverflowError, so that a broken answer never becomes half a record.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/base/enum_names.h"
#include "engine/base/json.h"
#include "engine/base/number_text.h"
#include "game/base/names.h"

namespace game {

struct AppModel {
  static bool ValidateJSONValue(const JsonNode& jsonNode, std::string_view key) { return jsonNode.Has(key); }

  // T: int, std::int64_t, std::uint64_t, float, double, bool or std::string. A boolean must be sent as true or false.
  template <class T>
  static T ParseJSONValue(const JsonNode& jsonNode, std::string_view key, T defaultValue) {
    const JsonNode& value = jsonNode[key];
    if (value == nullptr) return defaultValue;
    if constexpr (std::is_same_v<T, std::string>)
      return std::string(value.Value());
    else
      return ReadNumber<T>(value.Value());
  }
  static std::string ParseJSONValue(const JsonNode& jsonNode, std::string_view key, const char* defaultValue) {
    return ParseJSONValue<std::string>(jsonNode, key, defaultValue);
  }

  // A member's name in any letter case, a number, or several names between commas. Never raises an error.
  template <NamedEnum E>
  static E ParseEnum(std::string_view value, E defaultValue) {
    return static_cast<E>(
        EnumValue(EnumTableOf(defaultValue), value).value_or(static_cast<std::int64_t>(defaultValue)));
  }
  template <NamedEnum E>
  static E ParseEnum(const JsonNode& jsonNode, std::string_view key, E defaultValue) {
    return ParseEnum(jsonNode[key].Value(), defaultValue);
  }

 private:
  static std::optional<std::int64_t> EnumValue(const EnumTable& names, std::string_view text);
};

// A value before and after something that the server did. Read from the members prefix + "_before" and "_after".
template <class T>
struct ImmutableBeforeAfterModel {
  T Before{};
  T After{};

  static ImmutableBeforeAfterModel Read(const JsonNode& node, const std::string& prefix, T defaultValue = {}) {
    return {AppModel::ParseJSONValue(node, prefix + "_before", defaultValue),
            AppModel::ParseJSONValue(node, prefix + "_after", defaultValue)};
  }

  // Nothing when the server did not send it.
  static std::optional<ImmutableBeforeAfterModel> ReadIfSent(const JsonNode& node, const std::string& prefix) {
    return node.Has(prefix + "_before") ? std::optional(Read(node, prefix)) : std::nullopt;
  }

  bool operator==(const ImmutableBeforeAfterModel&) const = default;
};

}  // namespace game

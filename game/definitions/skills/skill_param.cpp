/*
 * Finds a skill's setting among its sections and turns its text into the type asked for. The Parse
 * templates of the header join the two steps and stop at a missing node, so the conversions see
 * text that is there.
 */
#include "game/definitions/skills/skill_param.h"

#include "engine/base/decimal.h"
#include "engine/base/number_text.h"
#include "game/base/crash_report.h"

namespace game::SkillParamParser {
namespace {

// The order is the precedence: a key in "param" hides the same key in "var" and "const".
constexpr std::string_view SECTIONS[] = {"param", "var", "const"};

template <class T>
std::optional<T> OrReport(std::optional<T> value, std::string_view text) {
  if (!value) CrashReportHelper::LogException(FormatError("A skill parameter is malformed: " + std::string(text)));
  return value;
}

const JsonNode& Follow(const JsonNode& node, std::string_view path) {
  // Without a dot this is npos, and substr takes the whole path. "clock.type" looks up "clock"
  // first, then "type" inside it.
  const std::size_t dot = path.find('.');
  const JsonNode& child = node[path.substr(0, dot)];
  return dot == std::string_view::npos || child == nullptr ? child : Follow(child, path.substr(dot + 1));
}

}  // namespace

const JsonNode& ExtractJsonNode(std::string_view key, const JsonNode& param) {
  // Static, because callers get a reference that must outlive this call.
  static const JsonNode missing;
  for (std::string_view section : SECTIONS) {
    const JsonNode& found = Follow(param[section], key);
    if (found != nullptr) return found;
  }
  return missing;
}

template <>
std::optional<bool> ConvertStringToType<bool>(std::string_view text) {
  return OrReport(TryReadNumber<bool>(text), text);
}

template <>
std::optional<int> ConvertStringToType<int>(std::string_view text) {
  // "12.9" is read as 12.
  return OrReport(TryReadNumber<int>(text.substr(0, text.find('.'))), text);
}

template <>
std::optional<Decimal> ConvertStringToType<Decimal>(std::string_view text) {
  return OrReport(TryReadNumber<Decimal>(text), text);
}

template <>
std::optional<std::string> ConvertStringToType<std::string>(std::string_view text) {
  return std::string(text);
}

}  // namespace game::SkillParamParser

// Reading the parameters of a condition or value method. For the files that define them.
#pragma once

#include <initializer_list>
#include <optional>
#include <string_view>

#include "engine/base/json.h"
#include "engine/base/number_text.h"
#include "game/base/numbers/rounding.h"
#include "game/definitions/skills/skill_param.h"

namespace game {

using SkillParamParser::Parse;

// The first of several settings that is there.
template <class T>
T ParseFirst(std::initializer_list<std::string_view> keys, const JsonNode& param, T fallback) {
  for (std::string_view key : keys) {
    if (std::optional<T> value = Parse<T>(key, param)) return *value;
  }
  return fallback;
}

inline int RoundedNumber(const JsonNode& node) {  // 0 where there is none
  return KWMath::RoundToInt(TryReadNumber<float>(node.Value()).value_or(0.0f));
}

}  // namespace game

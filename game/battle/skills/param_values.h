// The numbers in the parameters of skills' conditions and value methods.
#pragma once

#include <string_view>

#include "game/base/names.h"

namespace engine {
class JsonNode;
}

namespace game {

struct IBattleConstant;

namespace BattleUtils {

// The number in a skill's parameter object: the first of "mlt", "prct", "per", "absl", "flip" and "piece" that is
// there. Raises std::invalid_argument when there is none.
float ResolveParam(const JsonNode& param);
inline float ResolveParam_ForCondition(const JsonNode& param) {
  return ResolveParam(param);
}
inline float ResolveParam_ForCalcMethod(const JsonNode& param) {
  return ResolveParam(param);
}

constexpr float ResolveParamMultiple(float value) {
  return value;
}
constexpr float ResolveParamPercent(float value) {
  return value * 0.01f;
}
float ResolveParamAbsolute(float value);  // rounded to a whole number

// "deck_capacity" is the capacity of that side's deck; any other text the rounded number it holds, 0 if it holds none.
int ResolveParamToInt(std::string_view text, bool isPlayersDeck, const IBattleConstant& constant);

}  // namespace BattleUtils

}  // namespace game

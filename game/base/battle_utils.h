// Small services of the battle rules: opposite sides, symbols for dumps, values of skill parameters.
#pragma once

#include <string_view>

#include "game/base/names.h"
#include "game/base/sides.h"

namespace engine {
class JsonNode;
}

namespace game {

struct IBattleConstant;

namespace BattleUtils {

// BOTH stays BOTH; every side but BLACK, UNKNOWN included, gives BLACK.
constexpr Region Invert(Region region) {
  return region == Region::BLACK ? Region::WHITE : region == Region::BOTH ? Region::BOTH : Region::BLACK;
}

// The side that a skill of `skillRegion` aims at.
Region GetUndeadRegion(Region skillRegion, SkillTarget skillTarget);

std::string_view RegionToSymbol(Region region);
std::string_view TribeToSymbol(Tribe tribe);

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

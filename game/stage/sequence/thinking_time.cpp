/*
 * Draws a random time between two bounds, where a curve says how likely each part of the range is.
 * The constructor samples the curve and sums the weights, and GetRandom picks a sample by them.
 * The settings are loaded anew for each time asked.
 */
#include "game/stage/sequence/thinking_time.h"

#include <stdexcept>

#include "engine/bundles/resources.h"
#include "game/base/numbers/chance.h"
#include "game/base/text/json_node_utils.h"

namespace game {

NPCThinkingTimeSettings::NPCThinkingTimeSettings(const AnimationCurve& curve, float intervalTime, float minTime,
                                                 float maxTime)
    : minTime_(minTime), maxTime_(maxTime) {
  // Written as a negation so that NaN is refused too. A missing interval reads as 0 and also
  // throws; without this the loop would not end.
  if (!(intervalTime >= 1e-4f)) throw std::invalid_argument("The thinking time's interval must be positive.");
  for (float point = 0; point <= 1; point += intervalTime) {
    samples_.push_back({point, curve.At(point)});
    sum_ += samples_.back().weight;
  }
}

NPCThinkingTimeSettings NPCThinkingTimeSettings::Create(const JsonNode& json) {
  AnimationCurve curve;
  for (const JsonNode& key : json["curve"].Items())
    curve.keys.push_back({JsonNodeUtils::ToValue(key["time"], 0.0f), JsonNodeUtils::ToValue(key["value"], 0.0f)});
  return {curve, JsonNodeUtils::ToValue(json["intervalTime"], 0.0f), JsonNodeUtils::ToValue(json["minTime"], 0.0f),
          JsonNodeUtils::ToValue(json["maxTime"], 0.0f)};
}

float NPCThinkingTimeSettings::GetRandom() const {
  const float drawn = sum_ * MathUtils::RandomShare();
  float passed = 0;
  for (const Sample& sample : samples_) {
    // With weights 1 and 3, a draw of 2.5 passes the first sample and stops at the second.
    if (drawn <= (passed += sample.weight)) return sample.point;
  }
  return 0;
}

std::int64_t NPCThinkingTimeSettings::GetThinkingTime() const {
  // The fraction is cut off: from 2 to 5, the point 0.5 gives 3.5 and so 3.
  return static_cast<std::int64_t>(minTime_ + GetRandom() * (maxTime_ - minTime_));
}

std::int64_t NPCThinkingTime::GetThinkingTime() {
  const auto settings = Resources::Load<JsonNode>("PvPSettings/NPCThinkingTimeSettings");
  if (!settings) throw std::runtime_error("The settings of the thinking time are missing.");
  return NPCThinkingTimeSettings::Create(*settings).GetThinkingTime();
}

}  // namespace game

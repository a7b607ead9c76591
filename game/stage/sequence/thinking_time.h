// How long a computer pretends to think, where it stands in for an online opponent.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/run/curve.h"
#include "game/battle/fwd.h"

namespace game {

class NPCThinkingTimeSettings {
 public:
  // `curve` weighs the points from 0 to 1, `intervalTime` apart. Throws unless that is positive.
  NPCThinkingTimeSettings(const AnimationCurve& curve, float intervalTime, float minTime, float maxTime);
  static NPCThinkingTimeSettings Create(const JsonNode& json);

  float GetRandom() const;               // one of the points, by its weight
  std::int64_t GetThinkingTime() const;  // whole seconds

 private:
  struct Sample {
    float point, weight;
  };
  std::vector<Sample> samples_;
  float sum_ = 0, minTime_, maxTime_;
};

namespace NPCThinkingTime {
std::int64_t GetThinkingTime();  // by "PvPSettings/NPCThinkingTimeSettings"
}

}  // namespace game

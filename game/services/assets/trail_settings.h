// How pieces that change places show up on the board, and how their trails fly.
#pragma once

#include "engine/run/curve.h"
#include "engine/run/vector.h"
#include "game/base/names.h"

namespace game {

struct EscapeParamSettings {
  float durationFromShowUp = 1.5f, durationToShowUp = 0.2f, durationStartTrail = 0.2f;  // seconds
  // Above the pieces
  Vector3 fromShowUpFXPosition{0, 1.5f, 0}, toShowUpFXPosition{0, 1.5f, 0};
  Vector3 exclamationIconPosition{0, 2.3f, 0}, trailFXStartPosition{0, 2.5f, 0};

  // The trail flies this long, and swings aside by the curve times the wave's size.
  float duration = 0.5f, waveSize = 1, waveTimes = 1;
  AnimationCurve curve{{{0, 0, 0, 3}, {0.5f, 1, 0, 0}, {1, 0, -3, 0}}};
  float destroyDelay = 1;  // seconds after its flight
};

struct ScapeGoatParamSettings : EscapeParamSettings {};

}  // namespace game

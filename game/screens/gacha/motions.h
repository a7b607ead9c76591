// Movements that belong together, as those of a show: its next part begins where those of the last one would
// have ended.
#pragma once

#include <functional>
#include <vector>

#include "engine/base/easing.h"
#include "engine/run/component.h"
#include "engine/run/task.h"
#include "game/base/names.h"

namespace game {

float RandomBetween(float from, float to);

class GachaMotions : public Component {
 public:
  using Show = std::function<void(float share)>;  // 0 at the start, 1 at the end; curves may go beyond

  // The task ends with the movement; nobody has to wait for it.
  Task<> Begin(float seconds, EaseType::Curve curve, Show show);
  void CompleteAll();

 private:
  struct Motion {
    float time, elapsed;
    EaseType::Curve curve;
    Show show;
    CompletionSource<> ended;
  };
  void OnUpdate() override;
  void Step(float seconds);

  std::vector<Motion> motions_;
};

}  // namespace game

// Runs routines that outlive the screen which starts them.
#pragma once

#include <functional>

#include "engine/run/component.h"
#include "game/base/names.h"

namespace game {

// Runs routines across all scene changes: who starts one here stops it too.
class AsyncRoutineEngine : public Component {
 public:
  static AsyncRoutineEngine& Instance();
};

namespace EngineUtils {

RoutineHandle StartAsyncRoutine(Steps steps);  // the first step runs at once
void StopAsyncRoutine(const Steps& steps);     // by what it was started with
void StopAsyncRoutine(const RoutineHandle& routine);
void StopAsyncRoutineAll();

// After `delay` seconds of game time, or at the next frame when that is 0.
Steps DelayedAction(float delay, std::function<void()> action);

}  // namespace EngineUtils

}  // namespace game

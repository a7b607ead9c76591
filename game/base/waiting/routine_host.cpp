/*
 * Starts and stops routines on one component, made on first use and kept across scene loads, so
 * that they do not depend on a screen's own object.
 */
#include "game/base/waiting/routine_host.h"

namespace game {

AsyncRoutineEngine& AsyncRoutineEngine::Instance() {
  static Handle<AsyncRoutineEngine> instance;
  if (!instance) {
    SceneObject& object = SceneObject::Create("_asyncRoutineEngine_");
    object.KeepAcrossLoads();
    instance = &object.AddComponent<AsyncRoutineEngine>();
  }
  return *instance;
}

RoutineHandle EngineUtils::StartAsyncRoutine(Steps steps) {
  return AsyncRoutineEngine::Instance().StartRoutine(std::move(steps));
}

void EngineUtils::StopAsyncRoutine(const Steps& steps) {
  if (steps) AsyncRoutineEngine::Instance().StopRoutine(steps);
}

void EngineUtils::StopAsyncRoutine(const RoutineHandle& routine) {
  if (routine) AsyncRoutineEngine::Instance().StopRoutine(routine);
}

void EngineUtils::StopAsyncRoutineAll() {
  AsyncRoutineEngine::Instance().StopAllRoutines();
}

// The action is held by value because the coroutine runs it after the caller has returned; a
// negative delay counts as 0.
Steps EngineUtils::DelayedAction(float delay, std::function<void()> action) {
  if (delay > 0) {
    co_yield WaitForSeconds(delay);
  } else {
    co_yield NEXT_FRAME;
  }
  action();
}

}  // namespace game

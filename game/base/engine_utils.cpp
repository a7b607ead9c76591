/*
 * Runs routines on one scene object that is kept across scene loads, and adds helpers for layers,
 * clones and destruction of other objects. Starting and stopping both go through
 * AsyncRoutineEngine::Instance, so StopAsyncRoutineAll ends the routines of every caller, not just
 * one's own.
 */
#include "game/base/engine_utils.h"

#include "engine/run/cancellation.h"

namespace game {
namespace {

// Holds the subscriptions as long as the component lives. AddDestroyTrigger reuses the component
// that an object already has.
class OnDestroyTrigger : public Component {
 public:
  void Add(std::function<void()> callback) {
    subscriptions_.push_back(Object().DestroyToken().OnCancel(std::move(callback)));
  }

 private:
  std::vector<Subscription> subscriptions_;
};

}  // namespace

AsyncRoutineEngine& AsyncRoutineEngine::Instance() {
  static Handle<AsyncRoutineEngine> instance;
  // True at the first call, and again whenever the handle has become empty; a new engine is then
  // made.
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
  // An empty argument stops here, before Instance would create an engine that has nothing to stop.
  if (steps) AsyncRoutineEngine::Instance().StopRoutine(steps);
}

void EngineUtils::StopAsyncRoutine(const RoutineHandle& routine) {
  if (routine) AsyncRoutineEngine::Instance().StopRoutine(routine);
}

void EngineUtils::StopAsyncRoutineAll() {
  AsyncRoutineEngine::Instance().StopAllRoutines();
}

// Both arguments are taken by value, so the coroutine keeps them until the action runs. A negative
// delay also means the next frame.
Steps EngineUtils::DelayedAction(float delay, std::function<void()> action) {
  if (delay > 0) {
    co_yield WaitForSeconds(delay);
  } else {
    co_yield NEXT_FRAME;
  }
  action();
}

void EngineUtils::SetLayer(SceneObject& object, int layer) {
  object.layer = layer;
  for (SceneObject* child : object.Children()) SetLayer(*child, layer);
}

SceneObject& EngineUtils::CreateParticle(const SceneObject& original, int layer, float lifeTime) {
  SceneObject& copy = original.Clone();
  if (lifeTime > 0) copy.Destroy(lifeTime);
  SetLayer(copy, layer);
  return copy;
}

void SceneObjectUtils::AddDestroyTrigger(SceneObject& object, std::function<void()> callback) {
  object.GetOrAddComponent<OnDestroyTrigger>().Add(std::move(callback));
}

}  // namespace game

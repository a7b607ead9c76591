// Work that outlives screens, and small services around scene objects.
#pragma once

#include <functional>
#include <vector>

#include "engine/run/component.h"
#include "engine/run/task.h"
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

void SetLayer(SceneObject& object, int layer);  // with everything below it

// A copy on that layer; it destroys itself after `lifeTime` seconds, or never when that is 0.
SceneObject& CreateParticle(const SceneObject& original, int layer, float lifeTime = 0);
inline SceneObject& CreateClone(const SceneObject& original) {
  return original.Clone(original.Parent());
}

template <class T>
std::vector<T*> GetComponentsInChildrenWithoutSelf(const SceneObject& self, bool includeInactive = false) {
  std::vector<T*> found = self.GetComponentsInChildren<T>(includeInactive);
  std::erase_if(found, [&](T* component) { return &dynamic_cast<Component*>(component)->Object() == &self; });
  return found;
}

}  // namespace EngineUtils

namespace SceneObjectUtils {

// Callbacks run in the order in which they were added.
void AddDestroyTrigger(SceneObject& object, std::function<void()> callback);

}  // namespace SceneObjectUtils

}  // namespace game

// Small services around scene objects.
#pragma once

#include <functional>
#include <vector>

#include "engine/run/component.h"
#include "game/base/names.h"

namespace game {

namespace EngineUtils {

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

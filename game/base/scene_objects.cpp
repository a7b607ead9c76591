/*
 * Copies particles, moves whole object trees to a layer and ties callbacks to an object's
 * destruction through a component on that object.
 */
#include "game/base/scene_objects.h"

#include "engine/run/cancellation.h"

namespace game {
namespace {

class OnDestroyTrigger : public Component {
 public:
  void Add(std::function<void()> callback) {
    subscriptions_.push_back(Object().DestroyToken().OnCancel(std::move(callback)));
  }

 private:
  // Held here so that the subscriptions last as long as the component.
  std::vector<Subscription> subscriptions_;
};

}  // namespace

void EngineUtils::SetLayer(SceneObject& object, int layer) {
  object.layer = layer;
  for (SceneObject* child : object.Children()) SetLayer(*child, layer);
}

SceneObject& EngineUtils::CreateParticle(const SceneObject& original, int layer, float lifeTime) {
  SceneObject& copy = original.Clone();
  // A negative lifetime sets no timer either.
  if (lifeTime > 0) copy.Destroy(lifeTime);
  SetLayer(copy, layer);
  return copy;
}

void SceneObjectUtils::AddDestroyTrigger(SceneObject& object, std::function<void()> callback) {
  // Later calls find the same trigger and add to it.
  object.GetOrAddComponent<OnDestroyTrigger>().Add(std::move(callback));
}

}  // namespace game

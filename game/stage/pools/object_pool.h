// Things that a battle shows many times are made once, lent out and taken back.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/run/component.h"
#include "game/base/names.h"

namespace game {

// A pool owns all that it ever made. Whoever may outlive it holds it by a Handle.
class ObjectPoolBase : public EngineObject {
 public:
  struct Item {
    Handle<EngineObject> thing;
    ObjectRef object = {};            // that it is, or lives on
    std::shared_ptr<void> kept = {};  // of a thing that no scene owns
  };
  struct Recipe {
    std::string label;
    int size = 0;  // made at once
    bool grows = true;
    std::function<Item(int index)> create = {};     // none: a pool that has nothing
    std::function<void(const Item&)> reset = {};    // when it is made or comes back, after its object was switched off
    std::function<void(const Item&)> destroy = {};  // before its object is destroyed
  };

  explicit ObjectPoolBase(Recipe recipe);
  ~ObjectPoolBase() override;

  void ReturnAll();
  void Destroy();  // from now on it gives and takes nothing
  SceneObject* Container() const { return container_.Get(); }
  int Count() const { return static_cast<int>(items_.size()); }
  int InUse() const { return static_cast<int>(inUse_); }

 protected:
  EngineObject* Take();
  void GiveBack(const EngineObject* thing);

 private:
  friend class ReturnToPool;
  void Reset(const Item& item) const;
  void DestroyObjects();

  Recipe recipe_;
  std::vector<Item> items_;  // those in use, then the free ones by the time of their return
  std::size_t inUse_ = 0;
  int made_ = 0;
  ObjectRef container_;
};

// T is SceneObject, a component or a display object.
template <class T>
class ObjectPool : public ObjectPoolBase {
 public:
  using ObjectPoolBase::ObjectPoolBase;

  // The one that has been free longest, still switched off. Null when there is none and the pool may not grow.
  T* New() { return static_cast<T*>(Take()); }
  // Null, what is free and what belongs to another pool are ignored.
  void Return(const T* thing) { GiveBack(thing); }
};

using SceneObjectPool = ObjectPool<SceneObject>;

// Gives its object back later, and goes. An object that came back meanwhile is left alone.
class ReturnToPool : public Component {
 public:
  void ReserveReturnToPool(ObjectPoolBase& pool, float seconds);  // of game time
  static void After(float seconds, SceneObject& object, ObjectPoolBase& pool);
};

}  // namespace game

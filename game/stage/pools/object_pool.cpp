/*
 * Lends out objects made by a recipe and takes them back cleaned. The first inUse_ items are lent
 * and the rest are free, so taking moves that border up by one, and giving back moves the item
 * behind it.
 */
#include "game/stage/pools/object_pool.h"

#include <algorithm>

#include "engine/draw/renderers.h"
#include "game/base/crash_report.h"

namespace game {

ObjectPoolBase::ObjectPoolBase(Recipe recipe) : recipe_(std::move(recipe)) {
  if (!recipe_.create) return;
  container_ = &SceneObject::Create("_objectPool <" + recipe_.label + ">_");
  // All are taken before any is returned; returning each at once would hand out the same item
  // again and make only one.
  const bool grows = std::exchange(recipe_.grows, true);
  for (int i = 0; i < recipe_.size; ++i) Take();
  ReturnAll();
  recipe_.grows = grows;
}

ObjectPoolBase::~ObjectPoolBase() {
  DestroyObjects();
}

EngineObject* ObjectPoolBase::Take() {
  // What was destroyed with the object that it hung under is made again.
  const auto isDead = [](const Item& item) { return !item.thing; };
  // The count must drop before the dead are erased, as it is taken from the lent range.
  inUse_ -= std::count_if(items_.begin(), items_.begin() + InUse(), isDead);
  std::erase_if(items_, isDead);
  if (inUse_ == items_.size()) {
    if (!recipe_.create || (!recipe_.grows && Count() >= recipe_.size)) return nullptr;
    Item made = recipe_.create(made_++);
    Reset(made);
    items_.push_back(std::move(made));
  }
  return items_[inUse_++].thing.Get();
}

// Searches only the lent items, so a second return does nothing. The item goes to the very end,
// and the one free the longest is lent next.
void ObjectPoolBase::GiveBack(const EngineObject* thing) {
  if (!thing) return;
  const auto free = items_.begin() + InUse();
  const auto found = std::find_if(
      items_.begin(), free, [&](const Item& item) { return item.thing.Get() == thing || item.object.Get() == thing; });
  if (found == free) return;
  std::rotate(found, found + 1, items_.end());
  --inUse_;
  Reset(Item(items_.back()));
}

// Also removes pending timers, which would otherwise pull the object away from its next borrower.
void ObjectPoolBase::Reset(const Item& item) const {
  if (!item.thing) return;
  if (SceneObject* object = item.object.Get()) {
    object->SetActive(false);
    object->SetParent(container_.Get(), false);
    while (auto* timer = object->GetComponent<ReturnToPool>()) timer->RemoveFromObjectNow();
    for (ParticleSystem* system : object->GetComponentsInChildren<ParticleSystem>(true)) {
      system->Stop(false);
      system->Clear(false);
    }
  }
  if (recipe_.reset) recipe_.reset(item);
}

void ObjectPoolBase::ReturnAll() {
  // Walks over a copy, because GiveBack reorders items_.
  for (const Item& item : std::vector(items_.begin(), items_.begin() + InUse())) GiveBack(item.thing.Get());
}

void ObjectPoolBase::Destroy() {
  ReturnAll();
  // Without a recipe the pool can make nothing more. A destroy function that throws is logged, and
  // the objects still go.
  const Recipe recipe = std::exchange(recipe_, {});
  try {
    for (const Item& item : items_)
      if (recipe.destroy && item.thing) recipe.destroy(item);
  } catch (const std::exception& error) {
    CrashReportHelper::LogException(
        std::runtime_error("_objectPool <" + recipe.label + ">_ destroy error: " + error.what()));
  }
  DestroyObjects();
}

void ObjectPoolBase::DestroyObjects() {
  for (const Item& item : std::exchange(items_, {}))
    if (item.object) item.object->Destroy();
  inUse_ = 0;
  if (const ObjectRef container = std::exchange(container_, nullptr)) container->Destroy();
}

// The handle turns null if the pool ends before the time is up.
void ReturnToPool::ReserveReturnToPool(ObjectPoolBase& pool, float seconds) {
  CallLater(seconds, [this, pool = Handle<ObjectPoolBase>(&pool)] {
    SceneObject& object = Object();
    RemoveFromObjectNow();
    if (pool) pool->GiveBack(&object);
  });
}

void ReturnToPool::After(float seconds, SceneObject& object, ObjectPoolBase& pool) {
  object.AddComponent<ReturnToPool>().ReserveReturnToPool(pool, seconds);
}

}  // namespace game

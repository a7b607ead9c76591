// Scene objects: named things with a place in a tree, made of components.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/run/transform.h"

namespace engine {

class CancellationSource;
class CancellationToken;
class Component;
class Scene;
class SceneObject;

// Whatever is destroyed on demand while others still refer to it.
class EngineObject {
 public:
  EngineObject();
  EngineObject(const EngineObject&) = delete;
  EngineObject& operator=(const EngineObject&) = delete;
  virtual ~EngineObject();

  uint64_t Ticket() const { return ticket_; }  // names the object for ever

 private:
  template <class T>
  friend class Handle;
  friend class Copies;
  friend class World;
  void EndTicket();
  uint64_t ticket_;  // refused once the object is destroyed
};

bool IsAlive(uint64_t ticket);
[[noreturn]] void ThrowDestroyed();

// A reference that reads empty once its object is destroyed. T may also be an interface of the object.
template <class T>
class Handle {
 public:
  Handle() = default;
  Handle(std::nullptr_t) {}
  template <class U>
  requires std::is_convertible_v<U*, T*> Handle(U* object)
      : object_(object), ticket_(object ? dynamic_cast<const EngineObject&>(*object).ticket_ : 0) {}
  template <class U>
  requires std::is_convertible_v<U*, T*> Handle(const Handle<U>& other)
      : object_(other.object_), ticket_(other.ticket_) {}

  T* Get() const { return IsAlive(ticket_) ? object_ : nullptr; }
  explicit operator bool() const { return IsAlive(ticket_); }
  T& operator*() const { return *operator->(); }
  T* operator->() const {
    if (!IsAlive(ticket_)) ThrowDestroyed();
    return object_;
  }
  // All empty ones are equal.
  friend bool operator==(const Handle& a, const Handle& b) { return a.Get() == b.Get(); }
  friend bool operator==(const Handle& a, std::nullptr_t) { return !a; }

 private:
  template <class U>
  friend class Handle;
  friend class Copies;
  T* object_ = nullptr;
  uint64_t ticket_ = 0;
};

using ObjectRef = Handle<SceneObject>;

// Leads from the originals of one copied tree to their copies.
class Copies {
 public:
  // The copy of what lies inside the copied tree; what lies outside stays the same.
  template <class T>
  Handle<T> operator()(const Handle<T>& original) const {
    if (EngineObject* copy = Find(original.ticket_)) return dynamic_cast<T*>(copy);
    return original;
  }
  template <class T>
  std::vector<Handle<T>> operator()(const std::vector<Handle<T>>& originals) const {
    std::vector<Handle<T>> copies;
    for (const Handle<T>& original : originals) copies.push_back((*this)(original));
    return copies;
  }

 private:
  friend class World;
  EngineObject* Find(uint64_t ticket) const;
  std::vector<std::pair<uint64_t, EngineObject*>> pairs_;            // by ticket of the original
  std::vector<std::pair<Component*, const Component*>> components_;  // copy and original
};

// How a kind of component is made and copied.
struct ComponentKind {
  std::unique_ptr<Component> (*make)();  // none: it cannot be copied
  void (*copy)(Component& copy, const Component& original, const Copies& copies);

  template <class T>
  static const ComponentKind& Of();
};

class SceneObject final : public EngineObject {
 public:
  // Without a parent the object becomes a root of the active scene.
  static SceneObject& Create(std::string name, SceneObject* parent = nullptr);
  // A template is never active and no search finds it; its copies are ordinary objects.
  static SceneObject& CreateTemplate(std::string name);
  ~SceneObject() override;

  std::string name;
  std::string tag;
  int layer = 0;  // 0 to 31
  Transform transform;

  bool ActiveSelf() const { return isActiveSelf_; }
  bool ActiveInHierarchy() const { return isActive_; }
  void SetActive(bool active);

  SceneObject* Parent() const { return parent_; }
  std::span<SceneObject* const> Children() const { return children_; }
  // Keeps the place in the world, or else the values relative to the parent. No parent: a root of the same scene.
  // What is being destroyed stays where it is, and nothing can be put below it.
  void SetParent(SceneObject* parent, bool keepWorldPose = true);
  int SiblingIndex() const;
  void SetSiblingIndex(int index);  // beyond the end: the last
  void KeepAcrossLoads();           // with its root and everything below that

  // By a path of names such as "Effects/Flame", active or not.
  SceneObject* Find(std::string_view path) const;

  // The created hook of an active object's component runs within the call.
  template <class T, class... Arguments>
  T& AddComponent(Arguments&&... arguments) {
    auto component = std::make_unique<T>(std::forward<Arguments>(arguments)...);
    T& added = *component;
    Attach(std::move(component), ComponentKind::Of<T>());
    return added;
  }
  std::span<Component* const> Components() const { return components_; }
  // T may be any base or interface of the component. Null when there is none.
  template <class T>
  T* GetComponent() const {
    for (Component* component : components_) {
      if (T* found = dynamic_cast<T*>(component)) return found;
    }
    return nullptr;
  }
  template <class T>
  T& GetOrAddComponent() {
    T* found = GetComponent<T>();
    return found ? *found : AddComponent<T>();
  }
  // On this object and below it, from the top down.
  template <class T>
  std::vector<T*> GetComponentsInChildren(bool includeInactive = false) const {
    std::vector<T*> found;
    for (Component* component : ComponentsBelow(includeInactive)) {
      if (T* match = dynamic_cast<T*>(component)) found.push_back(match);
    }
    return found;
  }
  template <class T>
  T* GetComponentInChildren(bool includeInactive = false) const {
    for (Component* component : ComponentsBelow(includeInactive)) {
      if (T* match = dynamic_cast<T*>(component)) return match;
    }
    return nullptr;
  }
  // On this object or the nearest above it.
  template <class T>
  T* GetComponentInParent() const {
    for (const SceneObject* object = this; object; object = object->parent_) {
      if (T* found = object->GetComponent<T>()) return found;
    }
    return nullptr;
  }

  // A copy of everything below and on this object, references among it included. Without a parent it becomes a root of
  // the active scene; with one it keeps its values relative to the parent.
  SceneObject& Clone(SceneObject* parent = nullptr) const;

  // With everything below it: at the end of the frame, or that much game time later. Handles read it until then.
  void Destroy(float afterSeconds = 0);
  void DestroyNow();
  // Cancelled when the object is destroyed, even if it never was active.
  CancellationToken DestroyToken();

 private:
  friend class World;
  friend class Component;
  explicit SceneObject(std::string objectName);
  void Attach(std::unique_ptr<Component> component, const ComponentKind& kind);
  std::vector<Component*> ComponentsBelow(bool includeInactive) const;
  std::vector<SceneObject*>& Siblings() const;

  bool isActiveSelf_ = true;
  bool isActive_ = false;
  bool isDoomed_ = false;  // being destroyed
  SceneObject* parent_ = nullptr;
  Scene* scene_ = nullptr;
  std::vector<SceneObject*> children_;
  std::vector<Component*> components_;
  std::unique_ptr<CancellationSource> destroyed_;
};

template <class T>
const ComponentKind& ComponentKind::Of() {
  static constexpr ComponentKind kind = [] {
    ComponentKind made{nullptr, nullptr};
    if constexpr (std::is_default_constructible_v<T>) {
      made.make = [] { return std::unique_ptr<Component>(std::make_unique<T>()); };
    }
    if constexpr (requires(T & copy, const T& original, const Copies& copies) { copy.CopyFrom(original, copies); }) {
      made.copy = [](Component& copy, const Component& original, const Copies& copies) {
        static_cast<T&>(copy).CopyFrom(static_cast<const T&>(original), copies);
      };
    }
    return made;
  }();
  return kind;
}

}  // namespace engine

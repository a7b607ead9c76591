// SceneObject::GetComponent for what runs over whole trees in every frame: it remembers which kinds of components are
// what is looked for. For the main thread.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <typeinfo>

#include "engine/run/component.h"

namespace engine {

// Null when this component is no T.
template <class T>
T* As(Component& component) {
  struct Kind {
    const std::type_info* type = nullptr;
    bool isOne = false;
    std::ptrdiff_t offset = 0;  // from the component to its T, alike in all of one type
  };
  static std::array<Kind, 256> known;
  const std::type_info& type = typeid(component);
  Kind& kind = known[reinterpret_cast<std::uintptr_t>(&type) / 16 % known.size()];
  if (kind.type != &type) {
    T* found = dynamic_cast<T*>(&component);
    kind = {&type, found != nullptr,
            found ? reinterpret_cast<char*>(found) - reinterpret_cast<char*>(&component) : std::ptrdiff_t{0}};
  }
  return kind.isOne ? reinterpret_cast<T*>(reinterpret_cast<char*>(&component) + kind.offset) : nullptr;
}

template <class T>
T* FindComponent(const SceneObject& object) {
  for (Component* component : object.Components())
    if (T* found = As<T>(*component)) return found;
  return nullptr;
}

}  // namespace engine

// The nodes of a template's copy. One that its code cannot do without is an error that names the template when it is
// missing; a component that is missing on it is added.
#pragma once

#include <string_view>

#include "engine/run/component.h"
#include "game/base/names.h"

namespace game {

SceneObject& NodeAt(const SceneObject& root, std::string_view path);
SceneObject& ListedNode(const SceneObject& owner, std::string_view name);  // in the owner's container
// For what only shows something, and may be newer than the template: in place of a missing one stands one that nobody
// sees.
SceneObject& OptionalNode(SceneObject& root, std::string_view path);

template <class T>
T& NodeAt(const SceneObject& root, std::string_view path) {
  return NodeAt(root, path).GetOrAddComponent<T>();
}

template <class T>
T& OptionalNode(SceneObject& root, std::string_view path) {
  return OptionalNode(root, path).GetOrAddComponent<T>();
}

template <class T>
T& ListedNode(const SceneObject& owner, std::string_view name) {
  return ListedNode(owner, name).GetOrAddComponent<T>();
}

// Hangs a sheet of the template into its list, which scrolls over all of it.
void ScrollOver(const SceneObject& list, SceneObject& sheet);

}  // namespace game

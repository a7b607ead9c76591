// Scenes: trees of objects that are loaded and unloaded together.
#pragma once

#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/run/object.h"
#include "engine/run/routine.h"

namespace engine {

class World;

class Scene {
 public:
  explicit Scene(std::string sceneName) : name(std::move(sceneName)) {}
  const std::string name;
  std::span<SceneObject* const> Roots() const { return roots_; }
  // The first on an active object; null when there is none.
  template <class T>
  T* FindComponent() const {
    for (SceneObject* root : roots_) {
      if (T* found = root->GetComponentInChildren<T>()) return found;
    }
    return nullptr;
  }

 private:
  friend class World;
  friend class SceneObject;
  std::vector<SceneObject*> roots_;
};

enum class LoadMode { SINGLE, ADDITIVE };

class Scenes {
 public:
  // What the builder creates belongs to the scene.
  void Register(std::string name, std::function<void()> builder);

  // Takes effect at the beginning of the next frame. A single load first destroys everything that is not kept.
  std::shared_ptr<AsyncOperation> Load(std::string_view name, LoadMode mode = LoadMode::SINGLE);
  std::shared_ptr<AsyncOperation> Unload(std::string_view name);
  Scene* Find(std::string_view name) const;  // null unless it is loaded
  std::vector<Scene*> Loaded() const;        // the first holds what is kept across loads
  // Where new roots go: the scene being built, else the one that was loaded singly last.
  Scene& Active() const;

  // Among the active objects of all scenes: by name, or by a path of names from any object that bears the first one.
  SceneObject* FindObject(std::string_view path) const;
  std::vector<SceneObject*> FindAllWithTag(std::string_view tag) const;
  template <class T>
  T* FindComponent() const {
    for (Scene* scene : Loaded()) {
      if (T* found = scene->FindComponent<T>()) return found;
    }
    return nullptr;
  }

 private:
  friend class World;
  explicit Scenes(World& world) : world_(world) {}
  template <class Test>
  SceneObject* FirstActive(Test test) const;
  World& world_;
};

// Those of the running frame loop.
Scenes& GameScenes();

}  // namespace engine

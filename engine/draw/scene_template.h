// Trees of scene objects to copy, out of bundles.
#pragma once

#include "engine/run/object.h"

namespace engine {

class SceneTemplate {
 public:
  explicit SceneTemplate(SceneObject& root) : root_(&root) {}
  ~SceneTemplate() {
    if (root_) root_->DestroyNow();
  }
  SceneTemplate(const SceneTemplate&) = delete;
  SceneTemplate& operator=(const SceneTemplate&) = delete;

  SceneObject& Object() const { return *root_; }

 private:
  ObjectRef root_;
};

}  // namespace engine

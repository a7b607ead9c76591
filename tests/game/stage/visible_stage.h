// What can be seen on a stage, as text.
#pragma once

#include <map>
#include <string>

#include "engine/canvas/canvas.h"
#include "engine/canvas/canvas_element.h"
#include "engine/draw/camera.h"
#include "engine/draw/renderers.h"
#include "engine/run/scene.h"

namespace game {

// Joins what the components show: a label "3" on an object with the sprite "card" may read ` "3"
// [card]`. An empty result means nothing worth listing, and VisibleThings() relies on that to skip
// plain containers.
inline std::string DescribeObject(const SceneObject& object) {
  std::string text;
  for (const Component* component : object.Components()) {
    if (const auto* label = dynamic_cast<const CanvasText*>(component)) text += " \"" + label->text + "\"";
    if (const auto* label = dynamic_cast<const TextRenderer*>(component)) text += " \"" + label->text + "\"";
    // Particles that don't loop are left out, so the text doesn't depend on whether a short burst
    // is just passing.
    if (const auto* particles = dynamic_cast<const ParticleSystem*>(component); particles && particles->loops)
      text += particles->IsPlaying() ? " plays" : "";
    if (const auto* image = dynamic_cast<const CanvasImage*>(component)) {
      const auto& sprite = image->overrideSprite ? image->overrideSprite : image->sprite;
      if (sprite) text += " [" + sprite->name + "]";
    }
  }
  return text;
}

// Either group at zero is enough. Children needn't be tested for it, because the walk stops at a
// transparent parent.
inline bool IsTransparent(const SceneObject& object) {
  const auto* group = object.GetComponent<CanvasGroup>();
  const auto* tint = object.GetComponent<TintGroup>();
  return (group && group->alpha <= 0) || (tint && tint->color.a <= 0);
}

// How often each thing is there.
inline std::map<std::string, int> VisibleThings() {
  // Keys are the path plus the look: Card1 and Card2 with the same look under one parent share a
  // key and count 2.
  std::map<std::string, int> things;
  // The lambda is handed to itself as self, since it can't name itself in its own body.
  const auto add = [&](const auto& self, const SceneObject& object, const std::string& above) -> void {
    if (!object.ActiveInHierarchy() || IsTransparent(object)) return;
    // Pools number their objects.
    const std::string path = above + "/" + object.name.substr(0, object.name.find_last_not_of("0123456789") + 1);
    if (const std::string look = DescribeObject(object); !look.empty()) {
      int& count = things[path + look];
      count = path.find("/Strip/") == path.npos ? count + 1 : 1;  // the marks of guards go round
    }
    for (const SceneObject* child : object.Children()) self(self, *child, path);
  };
  for (const Scene* scene : GameScenes().Loaded()) {
    for (const SceneObject* root : scene->Roots()) add(add, *root, "");
  }
  return things;
}

}  // namespace game

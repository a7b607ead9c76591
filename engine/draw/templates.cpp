/*
 * Find asks the registered builders first and the resources second, and Get turns a miss in both
 * into a builder of its own. Builders stay in a static map, while the object made from one is held
 * by a handle that empties with its frame loop, so the same builder may run again in a later one.
 */
#include "engine/draw/templates.h"

#include <map>

#include "engine/base/log.h"
#include "engine/bundles/resources.h"
#include "engine/draw/renderers.h"
#include "engine/draw/scene_template.h"
#include "engine/run/loop_state.h"

namespace engine::Templates {

namespace {

struct Entry {
  std::function<void(SceneObject&)> build;
  Handle<SceneObject> object;  // gone with the frame loop in which it was made
};

std::map<std::string, Entry, std::less<>>& Entries() {
  static std::map<std::string, Entry, std::less<>> entries;
  return entries;
}

struct Described {
  std::map<std::string, std::shared_ptr<SceneTemplate>> templates;
};

SceneObject& Make(std::string_view path, Entry& entry) {
  if (!entry.object) {
    // Without a slash, rfind gives npos and npos + 1 wraps to 0, so the whole path becomes the
    // name.
    SceneObject& made = SceneObject::CreateTemplate(std::string(path.substr(path.rfind('/') + 1)));
    // Set before the builder runs: a builder that looks up its own path gets this object instead
    // of building without end.
    entry.object = &made;
    entry.build(made);
  }
  return *entry.object;
}

// One calm colour for each name, always the same.
Color ColorOf(std::string_view name) {
  uint32_t hash = 2166136261u;
  for (char c : name) hash = (hash ^ static_cast<uint8_t>(c)) * 16777619u;
  auto part = [&](int shift) { return 0.38f + static_cast<float>(hash >> shift & 255) / 255.0f * 0.25f; };
  return {part(0), part(8), part(16), 0.85f};
}

}  // namespace

void Register(std::string path, std::function<void(SceneObject&)> build) {
  Entries().insert_or_assign(std::move(path), Entry{std::move(build), {}});
}

SceneObject* Find(std::string_view path) {
  auto found = Entries().find(path);
  if (found != Entries().end()) return &Make(path, found->second);
  if (!Resources::BundleOf(path)) return nullptr;
  auto& described = LoopState<Described>().templates[std::string(path)];
  // A null result is not remembered as a miss; the next call tries to load again.
  if (!described) described = Resources::Load<SceneTemplate>(path);
  return described ? &described->Object() : nullptr;
}

SceneObject& Get(std::string_view path) {
  if (SceneObject* found = Find(path)) return *found;
  LogInfo("Art to be described: template " + std::string(path));
  Register(std::string(path), [](SceneObject& object) {
    AddPlate(object, object.name);
    object.AddComponent<ParticleSystem>();
  });
  // Finds the builder registered just above, so it cannot be null.
  return *Find(path);
}

SceneObject& AddPlate(SceneObject& parent, std::string_view name, float width, float height) {
  SceneObject& plate = SceneObject::Create(std::string(name), &parent);
  auto& renderer = plate.AddComponent<MeshRenderer>();
  renderer.SetSharedMesh(Mesh::Quad(width, height));
  renderer.SetSharedMaterial(std::make_shared<Material>());
  renderer.SharedMaterial()->SetColor("_Color", ColorOf(name));
  auto& label = plate.AddComponent<TextRenderer>();
  label.text = name;
  // The + 1 keeps an empty name from dividing by zero. On a plate of 1 by 1, nine letters get
  // min(0.25, 0.16) = 0.16.
  label.size = std::min(height * 0.25f, width / static_cast<float>(name.size() + 1) * 1.6f);
  label.sortingOrder = 1;
  return plate;
}

}  // namespace engine::Templates

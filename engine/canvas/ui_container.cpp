#include "engine/canvas/ui_container.h"

#include "engine/base/log.h"
#include "engine/base/number_text.h"
#include "engine/canvas/canvas_element.h"

namespace engine {

SceneObject* UIContainer::GetObject(int index) {
  // With 2 objects, index 3 grows entries 2 and 3. A negative index grows nothing: as an unsigned
  // size it is huge, and at() throws.
  while (isStandIn && index >= static_cast<int>(objects.size()))
    Grow(Object().name + " " + NumberText(static_cast<int>(objects.size())));
  return objects.at(static_cast<std::size_t>(index)).Get();
}

SceneObject* UIContainer::GetObject(std::string_view name) const {
  for (const ObjectRef& object : objects)
    if (object && object->name == name) return object.Get();
  return nullptr;
}

SceneObject& UIContainer::Require(std::string_view name) {
  if (SceneObject* object = GetObject(name)) return *object;
  if (!isStandIn) throw std::out_of_range(Object().name + " has no object \"" + std::string(name) + "\"");
  return Grow(std::string(name));
}

void UIContainer::RefuseSlot(int index) const {
  throw std::invalid_argument("The slot " + NumberText(index) + " of the template " + Object().name +
                              " is empty or of another kind.");
}

SceneObject& UIContainer::Grow(std::string name) {
  LogInfo("Art to be described: " + name + " in the template " + Object().name);
  // The count before the append, so plates lie 64 apart and, being 56 high, leave gaps of 8; the
  // third is placed at -128.
  const auto row = static_cast<float>(objects.size());
  CanvasRect& rect = AddRect(Object(), std::move(name), {360, 56}, {0, -64 * row});
  auto& text = rect.Object().AddComponent<CanvasText>();
  text.text = rect.Object().name;
  objects.emplace_back(&rect.Object());
  return rect.Object();
}

std::map<std::string, SceneObject*> UIContainer::ObjectMap() const {
  std::map<std::string, SceneObject*> map;
  for (const ObjectRef& object : objects) {
    if (!object) throw std::invalid_argument("An entry of " + Object().name + " is empty");
    // emplace keeps the first entry of a name and tells of a repeat through second.
    if (!map.emplace(object->name, object.Get()).second)
      throw std::invalid_argument(Object().name + " has two objects called \"" + object->name + "\"");
  }
  return map;
}

// Sprites, materials and data assets stay shared with the original, as only their pointers are
// copied.
void UIContainer::CopyFrom(const UIContainer& original, const Copies& copies) {
  objects = copies(original.objects);
  dataAssets = original.dataAssets;
  sprites = original.sprites;
  materials = original.materials;
  strings = original.strings;
  colors = original.colors;
  isStandIn = original.isStandIn;
}

}  // namespace engine

// The parts of a template that code looks up, by their fixed places or by their names.
#pragma once

#include <map>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/canvas/canvas_rect.h"
#include "engine/draw/renderers.h"

namespace engine {

// Values that a template carries for its code; screens define their own kinds.
struct DataAsset {
  virtual ~DataAsset() = default;
  std::string name;
};

class UIContainer : public Component {
 public:
  std::vector<ObjectRef> objects;
  std::vector<std::shared_ptr<DataAsset>> dataAssets;
  std::vector<std::shared_ptr<const SpriteImage>> sprites;
  std::vector<std::shared_ptr<Material>> materials;
  std::vector<std::string> strings;
  std::vector<Color> colors;

  // In the container of a template that nobody described, plates with its name grow where code looks for objects: at
  // any index, and at any name that has to be there.
  bool isStandIn = false;

  // An index outside the list raises std::out_of_range; a name that is not there gives null.
  SceneObject* GetObject(int index);
  SceneObject* GetObject(std::string_view name) const;
  std::shared_ptr<const SpriteImage> GetSprite(int index) const { return sprites.at(static_cast<std::size_t>(index)); }
  std::shared_ptr<const SpriteImage> GetSprite(std::string_view name) const { return FindNamed(sprites, name); }
  std::shared_ptr<Material> GetMaterial(int index) const { return materials.at(static_cast<std::size_t>(index)); }
  std::shared_ptr<Material> GetMaterial(std::string_view name) const { return FindNamed(materials, name); }

  // Null when the object has no such component. An object of that name has to be there.
  template <class T>
  T* GetObject(int index) {
    return Part<T>(GetObject(index));
  }
  template <class T>
  T* GetObject(std::string_view name) {
    return Part<T>(&Require(name));
  }
  // A part that the code cannot do without, by an index or by an enumeration of the indexes. One that is empty or of
  // another kind raises an error that names the template.
  template <class T, class Index>
  T& Slot(Index index) {
    T* component = GetObject<T>(static_cast<int>(index));
    if (!component) RefuseSlot(static_cast<int>(index));
    return *component;
  }
  bool TryGetObject(std::string_view name, SceneObject*& object) const { return (object = GetObject(name)) != nullptr; }
  template <class T>
  bool TryGetObject(std::string_view name, T*& component) const {
    SceneObject* object = GetObject(name);
    component = object ? object->GetComponent<T>() : nullptr;
    return component != nullptr;
  }

  // An asset of another kind raises std::bad_cast.
  template <class T>
  std::shared_ptr<T> GetDataAsset(int index) const {
    return As<T>(dataAssets.at(static_cast<std::size_t>(index)));
  }
  template <class T>
  std::shared_ptr<T> GetDataAsset(std::string_view name) const {
    return As<T>(FindNamed(dataAssets, name));
  }

  // Raises std::invalid_argument when two objects share a name or an entry is empty.
  std::map<std::string, SceneObject*> ObjectMap() const;

  void CopyFrom(const UIContainer& original, const Copies& copies);

 private:
  template <class T>
  static T FindNamed(const std::vector<T>& items, std::string_view name) {
    for (const T& item : items)
      if (item && item->name == name) return item;
    return nullptr;
  }
  template <class T>
  static std::shared_ptr<T> As(const std::shared_ptr<DataAsset>& asset) {
    if (asset) static_cast<void>(dynamic_cast<T&>(*asset));
    return std::static_pointer_cast<T>(asset);
  }
  template <class T>
  T* Part(SceneObject* object) const {
    if (!object) return nullptr;
    T* component = object->GetComponent<T>();
    if constexpr (std::is_default_constructible_v<T> && std::is_base_of_v<Component, T>) {
      if (!component && isStandIn) component = &object->AddComponent<T>();
    }
    return component;
  }
  [[noreturn]] void RefuseSlot(int index) const;
  SceneObject& Require(std::string_view name);
  SceneObject& Grow(std::string name);
};

}  // namespace engine

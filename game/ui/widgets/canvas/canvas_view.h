// Views made from the templates of canvas screens, and the lists in which they find their parts.
//
//   auto load = CanvasView::Create("home", "Menu", canvas.Object());
//   co_yield load;
//   if (auto* menu = load->GetView<HomeMenu>()) menu->Initialize();
//
// A template says by lines "component NAME WORDS" which of these stand on a node; the words are explained where
// RegisterCanvasWidgets is written.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/canvas/canvas_element.h"
#include "engine/canvas/ui_container.h"
#include "game/services/assets/asset_operation.h"

namespace game {

class AssetBundleLoadAssetOperation;

// Makes all components of this folder known to the templates. Once, at the start.
void RegisterCanvasWidgets();

// Loads a template and puts a copy of it below the parent. Without a parent, when it is done, there is no view and no
// error.
class CreateViewOperation : public AssetAsyncOperation {
 public:
  CreateViewOperation(std::string_view directory, std::string assetName, SceneObject& parent);

  // Null without a view. What is missing on the object is added.
  template <class T>
  T* GetView() const {
    return view_ ? &view_->template GetOrAddComponent<T>() : nullptr;
  }
  template <class T>
  T* GetView(int index) const {  // of a child
    return view_ ? &Child(index).template GetOrAddComponent<T>() : nullptr;
  }

 protected:
  bool IsDone() override;
  void OnUpdateEnd() override;

 private:
  SceneObject& Child(int index) const;

  std::string assetName_;
  std::shared_ptr<AssetBundleLoadAssetOperation> load_;
  ObjectRef parent_, view_;
};

// The children that a template names for its code.
class ChildContainer : public Component {
 public:
  std::vector<ObjectRef> childs;
  std::map<std::string, ObjectRef, std::less<>> namedComponents;

  SceneObject* GetChildByName(std::string_view name) const;  // null: there is none
  // Null as well when what has the name is no T.
  template <class T>
  T* GetComponentByName(std::string_view name) const {
    const auto found = namedComponents.find(name);
    return found == namedComponents.end() || !found->second ? nullptr : found->second->template GetComponent<T>();
  }

  void CopyFrom(const ChildContainer& original, const Copies& copies);
};

class CanvasView : public Component {
 public:
  static std::shared_ptr<CreateViewOperation> Create(std::string_view directory, std::string assetName,
                                                     SceneObject& parent) {
    return StartOperation<CreateViewOperation>(directory, std::move(assetName), parent);
  }

  // The child has to be there; what is missing on it is added.
  template <class T>
  T& GetChildByName(std::string_view name) const {
    return Child(name).template GetOrAddComponent<T>();
  }
  template <class T>
  T* GetChildComponentByName(std::string_view name) const {
    const auto* container = Object().GetComponent<ChildContainer>();
    return container ? container->GetComponentByName<T>(name) : nullptr;
  }

  // Pixels from the screen's upper left corner.
  static Rectangle GetScreenRect(CanvasRect& rectangle, const Camera& camera) { return rectangle.ScreenArea(camera); }

 private:
  SceneObject& Child(std::string_view name) const;
};

// Copies parts of its template on demand, each once for its name.
class TemplateContainer : public Component {
 public:
  ObjectRef defaultTemplate;  // copied at the start
  std::map<std::string, ObjectRef, std::less<>> namedTemplates;

  SceneObject* Instantiate(std::string_view instanceName = {});  // null: there is no default
  SceneObject* InstantiateWithName(std::string_view templateName, std::string_view instanceName);
  // On the parent's layer; an empty name leaves it the template's.
  static SceneObject& Instantiate(const SceneObject& original, SceneObject& parent, std::string_view instanceName);

  int InstanceCount() const { return static_cast<int>(instances_.size()); }
  SceneObject* GetInstance(int index) const { return instances_.at(static_cast<std::size_t>(index)).Get(); }

  void CopyFrom(const TemplateContainer& original, const Copies& copies);

 private:
  void OnStart() override { Instantiate(); }
  SceneObject* Keep(const ObjectRef& original, std::string key, std::string_view instanceName);

  std::vector<ObjectRef> instances_;  // in the order in which they were made
  std::map<std::string, ObjectRef, std::less<>> namedInstances_;
};

// One image, and the sprites that it can show.
class SpriteContainer : public Component {
 public:
  Handle<CanvasImage> image;
  std::vector<std::shared_ptr<const SpriteImage>> sprites;

  // At its own size. Null, and nothing changes, when there is none of that name.
  std::shared_ptr<const SpriteImage> SetSprite(std::string_view name);
  void CopyFrom(const SpriteContainer& original, const Copies& copies);
};

// Fills its parent but for a header and a footer, whose heights belong to a sheet 1024 wide.
class UIContent : public Component {
 public:
  static constexpr float ORIGINAL_WIDTH = 1024;

  float preferredHeaderHeight() const { return headerHeight_; }
  float preferredFooterHeight() const { return footerHeight_; }
  void SetPreferredHeaderHeight(float height);
  void SetPreferredFooterHeight(float height);
  void UpdateRect();
  void CopyFrom(const UIContent& original, const Copies& copies);

 private:
  void OnCreate() override { UpdateRect(); }
  float headerHeight_ = 0, footerHeight_ = 0;
};

}  // namespace game

// The vector stage: its layers, what stands on them, and how clips play.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/enum_names.h"
#include "engine/base/regex.h"
#include "engine/display/movie_clip.h"
#include "engine/display/stage.h"
#include "engine/run/task.h"
#include "game/base/names.h"

namespace game {

// From back to front; what stands on STAGE itself is above all layers.
NAMED_ENUM(Layer, BACKGROUND, CONTENT, OVERLAY, STAGE);

enum class FitType { AUTO, HEIGHT, WIDTH };

// Who keeps the materials of pictures; given at the start.
struct IMaterialManager {
  virtual ~IMaterialManager() = default;
  virtual Task<std::shared_ptr<Material>> LoadMaterialFromWebAsync(std::string url) = 0;
  virtual void UnloadAllMaterials() = 0;
};

namespace SwfUtils {

inline constexpr std::string_view CAMERA_FOR_SWF = "2D Camera";

// Sets up the layers on the stage of the camera object of that name.
void Initialize(std::string_view cameraName = CAMERA_FOR_SWF);
void SetMaterialManager(std::shared_ptr<IMaterialManager> manager);

std::shared_ptr<Stage> StageRef();  // none before Initialize and after DisposeStage
float fluidScale();                 // the screen's width against that of the design
std::shared_ptr<DisplayObjectContainer> GetLayer(Layer layer);
void ClearAll();        // the stage and all loaded materials; input is on afterwards
void ClearAllLayers();  // what stands on them
void DisposeStage();

void StartInteraction();
void StopInteraction();
bool CanInteraction();

void PlaceOnLayer(const std::shared_ptr<DisplayObject>& object, bool isFluid, Layer layer);
// On top of the layer. A fluid object takes the fluid scale. Gives the object back.
template <class T>
std::shared_ptr<T> AddToDisplayList(std::shared_ptr<T> object, bool isFluid = false, Layer layer = Layer::CONTENT) {
  PlaceOnLayer(object, isFluid, layer);
  return object;
}
void RemoveFromDisplayList(const std::shared_ptr<DisplayObject>& object);  // a clip is stopped

// In place of what was drawn before, at the picture's own size.
void DrawMaterial(const std::shared_ptr<Material>& material, Sprite* canvas);
void DrawTexture(const std::shared_ptr<Texture>& texture, Sprite* canvas);
// Adds the picture of a web address to the holder once it is there.
void DrawExternalImage(std::string url, std::shared_ptr<DisplayObjectContainer> holder, float width, float height);
Steps LoadImageThenDraw(std::string url, std::shared_ptr<DisplayObjectContainer> holder, float width, float height);

// At 60 clip frames per second, whatever the frame rate. Raises std::invalid_argument for frames that the clip lacks.
Steps PlayOneShoot(std::shared_ptr<MovieClip> clip, int beginFrame = 1, int endFrame = -1);
Steps PlayLoop(std::shared_ptr<MovieClip> clip);  // until it is stopped

inline Rectangle GetBounds(const DisplayObject& object, const DisplayObject* container) {
  return object.GetBounds(container);
}
float GetActualWidth(const std::shared_ptr<DisplayObject>& object);  // at scale 1; puts it on top and stops a clip
// By one factor for both axes; never above 100 for HEIGHT.
void FitToRange(const Rectangle& range, DisplayObject& object, FitType fitType = FitType::AUTO);
void ForceInStageRect(DisplayObject& object);  // moves a centred object that reaches over a side
Vector3 ScreenToWorld(Vector2 screen);         // as the camera of the stage sees it

// Every direct child, null where it is no T.
template <class T>
std::vector<std::shared_ptr<T>> getAllChildren(const DisplayObjectContainer& container) {
  std::vector<std::shared_ptr<T>> children;
  for (auto& child : container.Children()) children.push_back(std::dynamic_pointer_cast<T>(child));
  return children;
}
// Those in whose name the pattern is found.
template <class T>
std::vector<std::shared_ptr<T>> GetAllChildrenByName(const DisplayObjectContainer& container, const Regex& pattern) {
  std::vector<std::shared_ptr<T>> children;
  for (auto& child : container.Children()) {
    if (pattern.IsMatch(child->name)) children.push_back(std::dynamic_pointer_cast<T>(child));
  }
  return children;
}

// For looking at a display list: the object and its ancestors with their scales, or everything below it.
std::string DOTree(const DisplayObject& object, const std::string& text = {});
using Describer = std::function<std::string(const DisplayObject&)>;
std::string DumpChildren(const DisplayObject& object, const Describer& describe = nullptr);

}  // namespace SwfUtils
}  // namespace game

// Placing things on canvas screens.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/canvas/canvas_rect.h"
#include "engine/draw/scene_template.h"
#include "engine/run/routine.h"
#include "game/base/names.h"
#include "game/services/assets/asset_bundle_manager.h"

namespace game {

// Where an element is fastened to its parent, and how far away it stands from there.
struct UIAnchor {
  Vector2 Min, Max;
  Vector3 Offset;

  static UIAnchor LeftTop(Vector2 offset) { return At({0, 1}, offset); }
  static UIAnchor CenterTop(Vector2 offset) { return At({0.5f, 1}, offset); }
  static UIAnchor CenterMiddle(Vector2 offset) { return At({0.5f, 0.5f}, offset); }
  static UIAnchor LeftBottom(Vector2 offset) { return At({0, 0}, offset); }
  static UIAnchor RightBottom(Vector2 offset) { return At({1, 0}, offset); }
  static UIAnchor CenterBottom(Vector2 offset) { return At({0.5f, 0}, offset); }
  static UIAnchor HStretchBottom(float y) { return {{0, 0}, {1, 0}, {0, y, 0}}; }

 private:
  static UIAnchor At(Vector2 point, Vector2 offset) { return {point, point, {offset.x, offset.y, 0}}; }
};

namespace UIUtils {

// At scale 1 and on the parent's layer, with everything below it.
void SetParent(SceneObject& parent, SceneObject& element);
void SetAnchor(const UIAnchor& anchor, SceneObject& element);
// A view that fills its room becomes smaller as a whole where that is lower than it needs, as on a broad screen. Gives
// the scale.
float FitHeight(CanvasRect& view, float needed);

// A template to copy, and the use of its bundle, which ends with it.
struct LoadedTemplate {
  BundleReference bundle;
  std::shared_ptr<SceneTemplate> asset;  // null when it could not be loaded
};
using TemplateCallback = std::function<void(LoadedTemplate)>;
// The callback comes in any case; a failure is reported, too.
RoutineHandle Create(std::string assetBundleName, std::string templateName, TemplateCallback callback);
Steps CreateInternal(std::string assetBundleName, std::string templateName, TemplateCallback callback);

// From the canvas's lower left corner.
Vector2 SceneObjectPosToCanvasPos(const CanvasRect& canvas, const SceneObject& object, const Camera& camera,
                                  const Vector3& offset = {});

// Until a finger touches the screen anew.
Steps WaitGlobalTouch();
RoutineHandle WaitGlobalTouch(std::function<void()> callback);
bool HasTouch();

}  // namespace UIUtils

namespace RectTransformUtils {

void AnchorLeft(CanvasRect& rectangle);
void AnchorRight(CanvasRect& rectangle);
// In the coordinates of the vector screens.
inline Rectangle GetSwfRect(CanvasRect& rectangle, const Camera& camera) {
  return rectangle.ScreenArea(camera);
}

}  // namespace RectTransformUtils

namespace CanvasUtils {
// What a canvas keeps on this screen: 0 its width, on tall ones, to 1 its height, on wide ones.
float CalcMatchWidthOrHeight();
}  // namespace CanvasUtils

// Fills the part of its parent that no notch or home bar covers.
class SafeAreaContent : public Component {
  void OnCreate() override;
};

// Particles begin anywhere within their element.
class ParticleRectShape : public Component {
 public:
  float scaleX = 1, scaleY = 1;
  void ReShape();  // the element has another size
  void CopyFrom(const ParticleRectShape& original, const Copies& copies);

 private:
  void OnStart() override { ReShape(); }
};

}  // namespace game

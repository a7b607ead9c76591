// Stages: the roots of display lists, each drawn by one camera of the scene.
#pragma once

#include <memory>

#include "engine/display/display_object.h"
#include "engine/draw/camera.h"

namespace engine {

class FrameLoop;

class Stage : public DisplayObjectContainer {
 public:
  Stage();
  ~Stage() override;

  bool isActive = true;  // an inactive stage stands still
  Stage* stage() const override { return const_cast<Stage*>(this); }

  DisplayObject* focus() const { return focus_.lock().get(); }
  // Tells the old one that it lost the focus, then the new one. Null takes the focus away.
  void SetFocus(DisplayObject* object);

  // The topmost object that takes input at that place, or null.
  DisplayObject* GetObjectUnderPoint(float stageX, float stageY);
  // A finger or the mouse: the object hit is told, then its ancestors. A release over the object that was pressed is
  // also a click. False when nothing is there.
  bool PointerDown(float stageX, float stageY);
  bool PointerUp(float stageX, float stageY);

  void Draw(Painter& painter);

 private:
  std::weak_ptr<DisplayObject> focus_, pressed_;
};

// Tells an object and then its ancestors; false when nobody listened.
bool Bubble(DisplayObject& target, Event& event);

// The camera component that owns a stage and draws it at its camera's depth. Deactivating its object hides the stage.
class StageCamera : public Renderer {
 public:
  StageCamera();
  ~StageCamera() override { stage->isActive = false; }

  const std::shared_ptr<Stage> stage;
  // Which input the stage takes; whoever passes input on asks these.
  bool mouseEnabled = true, touchEnabled = true, keyboardEnabled = true, mouseOverEnabled = true;

  void Draw(const View& view) override;
  bool IsSeenBy(const Camera& camera) const override;  // only by the camera of the same object

 private:
  void OnEnable() override { stage->isActive = true; }
  void OnDisable() override { stage->isActive = false; }
};

// One frame of every active stage: tweens, enter-frame events, then the clips that play.
void StepDisplayLists(float seconds);
// Does that in every frame of the loop, in unscaled time.
[[nodiscard]] Subscription RunDisplayLists(FrameLoop& loop);

}  // namespace engine

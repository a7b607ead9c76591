// The lever of the machine: it rises, hints at what to do with it, and follows the finger. Whoever draws it far enough
// down has pulled it; from less it springs back.
#pragma once

#include "engine/base/easing.h"
#include "engine/canvas/pointer.h"
#include "engine/run/component.h"
#include "engine/run/task.h"
#include "game/base/names.h"

namespace game {

class GachaMotions;

// On a sheet of the canvas above the machine, which takes the touches.
class GachaMachineLever : public Component, public PointerReceiver {
 public:
  // `lever` has the nodes "Arm" and "Attention", and in that three arrows.
  void SetupArm(SceneObject& lever, Camera& camera, GachaMotions& motions);

  Task<> StartAttention();  // ends when the arm is up and can be pulled
  Task<> WaitUntilPulled() { return pulled_.GetTask(); }
  bool IsPulled() const { return pulled_.GetTask().IsDone(); }
  void PullByItself();  // now, or as soon as the arm is up

  bool Takes(PointerEvent::Kind kind) const override;
  void OnPointer(const PointerEvent& event) override;

 private:
  float Pan() const;  // 1: it is up; 0: drawn as far as it goes
  void PlaceArm(float height, float angle);
  void PlaceArm(float pan);
  Task<> MoveArm(float height, float angle, float seconds, EaseType::Curve curve);
  void HideHints();
  void OnUpdate() override;
  Task<> Rise(float seconds);
  Task<> SlideDown();
  void Pull();

  ObjectRef arm_, attention_;
  Handle<Camera> camera_;
  Handle<GachaMotions> motions_;
  CompletionSource<> pulled_;
  Task<> moving_;
  float panStart_ = 0, panDistance_ = 0;  // of the finger, in units of the world at the lever
  float armAngle_ = 0;
  bool isReady_ = false, isTouched_ = false, pullsItself_ = false;
  int hintFrame_ = 0;
};

}  // namespace game

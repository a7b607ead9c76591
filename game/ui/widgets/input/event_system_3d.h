// The solid buttons of the battle scene: one component looks for them under the first finger.
#pragma once

#include "engine/draw/camera.h"
#include "engine/draw/input.h"
#include "engine/run/signal.h"
#include "game/base/names.h"

namespace game {

// While there is one. A touch whose beginning was missed begins now.
TouchPhase PhaseOfFirstTouch(bool wasTouched);

// On an object with a collider.
class KWButton3D : public Component {
 public:
  Signal onClick, onPress, onTouch, onRelease;

  virtual void OnClick() { onClick.Raise(); }
  virtual void OnPress() { onPress.Raise(); }  // in every frame of a long touch
  virtual void OnTouch() { onTouch.Raise(); }
  virtual void OnRelease() { onRelease.Raise(); }
};

class KWEventSystem3D : public Component {
 public:
  Handle<Camera> targetCamera;
  Signal OnCancel;                // the last finger was lifted
  float pressThreashHold = 0.5f;  // seconds; a longer touch is a press and no click

  static KWEventSystem3D* Instance();  // the youngest; null when that is gone

  static bool HasTouch();
  static Vector2 GetPosition();  // of the first finger, in pixels from the lower left corner
  TouchPhase GetPhase() const;   // one whose beginning was missed begins now

 private:
  void OnCreate() override;
  void OnUpdate() override;
  void Release();

  double pressedStart_ = 0;
  bool prevTouched_ = false;
  Handle<KWButton3D> lastTarget_;
};

}  // namespace game

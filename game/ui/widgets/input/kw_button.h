// The flat buttons of the battle scene. They follow the canvas pointer, so whatever lies above them shields them.
// A touch may slide from one to another. Of buttons within each other, all are told.
#pragma once

#include <functional>

#include "engine/canvas/canvas_element.h"
#include "engine/canvas/pointer.h"
#include "engine/run/signal.h"
#include "game/base/names.h"

namespace game {

// On or above an element of a canvas.
class KWButton : public Component, public PointerReceiver {
 public:
  Signal onClick, onPress, onTouch, onRelease, onLeave;
  bool isButtonAnimation = false;  // its animator gets "isTouch" and "Speed"
  float duration = 0;              // of that animation

  virtual void OnClick() { onClick.Raise(); }
  virtual void OnPress() { onPress.Raise(); }  // in every frame of a long touch
  virtual void OnTouch();
  virtual void OnRelease();
  virtual void OnLeave();

  bool Takes(PointerEvent::Kind kind) const override;
  void OnPointer(const PointerEvent& event) override;
  void CopyFrom(const KWButton& original, const Copies& copies);

 private:
  void OnUpdate() override;
  void OnDisable() override { SetTouched(false); }
  void SetTouched(bool isTouched);
  bool IsLongTouch() const;

  bool isTouched_ = false;
  double pressedStart_ = 0;
};

class KWToggleButton : public KWButton {
 public:
  std::shared_ptr<const SpriteImage> imageOn, imageOff;  // for the image of its object
  std::function<void(bool)> OnValueChanged;

  bool IsOn() const { return isOn_; }
  void SetIsOn(bool isOn);  // tells nobody
  void ToggleUpdate();
  void OnClick() override;
  void CopyFrom(const KWToggleButton& original, const Copies& copies);

 private:
  void OnStart() override { ToggleUpdate(); }
  bool isOn_ = false;
};

// What the buttons of a scene share. They also work without one.
class KWEventSystem : public Component {
 public:
  static constexpr float PRESS_THRESHOLD = 0.5f;

  Handle<Camera> targetCamera;               // of the battle's canvas
  Signal OnCancel;                           // the last finger was lifted
  float pressThreashHold = PRESS_THRESHOLD;  // seconds; a longer touch is a press and no click

  static KWEventSystem* Instance();  // the youngest; null when that is gone

  static bool HasTouch();
  static Vector2 GetPosition();  // of the first finger, in pixels from the lower left corner
  TouchPhase GetPhase() const;   // one whose beginning was missed begins now

  KWButton* ButtonAt(Vector2 screen) const;  // a tap there is not meant for the board

 private:
  void OnCreate() override;
  void OnLateUpdate() override;
  bool prevTouched_ = false;
};

}  // namespace game

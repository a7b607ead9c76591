// Buttons, toggles and sliders of a canvas. What they look like is their object's own elements.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/canvas/canvas_element.h"
#include "engine/canvas/pointer.h"
#include "engine/run/signal.h"

namespace engine {

class Control : public Component, public PointerReceiver {
 public:
  bool interactable = true;
  Signal used;  // every click on a button and change of a toggle, for what goes along with it, such as a sound
  Handle<CanvasElement> face;  // tinted by the control's state
  Color normalColor, pressedColor{0.78f, 0.78f, 0.78f, 1}, disabledColor{0.78f, 0.78f, 0.78f, 0.5f};

  bool Takes(PointerEvent::Kind kind) const override;
  void OnPointer(const PointerEvent& event) override;

 protected:
  virtual void OnClick() {}
  void OnUpdate() override;
  void OnDisable() override { isPressed_ = false; }
  void CopyFrom(const Control& original, const Copies& copies);

 private:
  bool isPressed_ = false;
};

class Button : public Control {
 public:
  std::function<void()> onClick;
  void CopyFrom(const Button& original, const Copies& copies) { Control::CopyFrom(original, copies); }

 private:
  void OnClick() override;
};

class Toggle : public Control {
 public:
  Handle<CanvasElement> mark;  // shown while it is on
  std::function<void(bool)> onValueChanged;

  bool IsOn() const { return isOn_; }
  void SetIsOn(bool isOn);
  void SetIsOnWithoutNotify(bool isOn);
  void CopyFrom(const Toggle& original, const Copies& copies);

 private:
  void OnClick() override { SetIsOn(!isOn_); }
  bool isOn_ = false;
};

// From the left to the right of its rectangle. A tap brings the handle there; a drag across takes it along, from
// wherever it was grabbed.
class Slider : public Control {
 public:
  float minValue = 0, maxValue = 1;
  bool wholeNumbers = false;
  Handle<CanvasRect> fill, handle;  // children of the slider's object
  std::function<void(float)> onValueChanged;

  float Value() const { return value_; }
  void SetValue(float value);
  void SetValueWithoutNotify(float value);

  bool Takes(PointerEvent::Kind kind) const override;
  bool Follows(Vector2 way) const override { return interactable && IsAcross(way); }
  void OnPointer(const PointerEvent& event) override;
  void CopyFrom(const Slider& original, const Copies& copies);

 private:
  float GripOf(const PointerEvent& press) const;

  float value_ = 0;
  float grip_ = 0;  // pixels from the handle's middle to the finger that holds it
};

}  // namespace engine

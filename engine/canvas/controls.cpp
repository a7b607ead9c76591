/*
 * Turns pointer events into clicks, switched states and slider values, and shows the result on the
 * elements beside the control. Control keeps the pressed state and calls OnClick, which Button and
 * Toggle fill in, while Slider works out its value from the pointer's place. The setters update
 * state and looks first and call back afterwards, so a listener sees the new value.
 */
#include "engine/canvas/controls.h"

#include <algorithm>
#include <cmath>

namespace engine {

using Kind = PointerEvent::Kind;

// --- control

bool Control::Takes(Kind kind) const {
  return kind == Kind::DOWN || kind == Kind::UP || kind == Kind::EXIT || kind == Kind::CLICK;
}

// A press counts only while the control is interactable, but a release or exit always ends it, so
// a control disabled in between does not stay pressed.
void Control::OnPointer(const PointerEvent& event) {
  if (event.kind == Kind::DOWN) isPressed_ = interactable;
  if (event.kind == Kind::UP || event.kind == Kind::EXIT) isPressed_ = false;
  if (event.kind == Kind::CLICK && interactable) OnClick();
}

void Control::OnUpdate() {
  // Written at every update, so a colour set on the face directly does not last; change
  // normalColor instead.
  if (face) face->color = !interactable ? disabledColor : isPressed_ ? pressedColor : normalColor;
}

// The listeners of used and the pressed state are not taken over.
void Control::CopyFrom(const Control& original, const Copies& copies) {
  interactable = original.interactable;
  face = copies(original.face);
  normalColor = original.normalColor;
  pressedColor = original.pressedColor;
  disabledColor = original.disabledColor;
}

void Button::OnClick() {
  const std::function<void()> call = onClick;  // it may replace itself
  used.Raise();
  if (call) call();
}

// --- toggle

void Toggle::SetIsOn(bool isOn) {
  // Also ends the round when a listener sets the same value again.
  if (isOn == isOn_) return;
  SetIsOnWithoutNotify(isOn);
  used.Raise();
  if (onValueChanged) onValueChanged(isOn);
}

void Toggle::SetIsOnWithoutNotify(bool isOn) {
  isOn_ = isOn;
  if (mark) mark->SetEnabled(isOn);
}

void Toggle::CopyFrom(const Toggle& original, const Copies& copies) {
  Control::CopyFrom(original, copies);
  mark = copies(original.mark);
  isOn_ = original.isOn_;
}

// --- slider

void Slider::SetValue(float value) {
  const float before = value_;
  SetValueWithoutNotify(value);
  if (value_ != before && onValueChanged) onValueChanged(value_);
}

void Slider::SetValueWithoutNotify(float value) {
  // Rounded first, then clamped. The inner max keeps the bounds valid for std::clamp when maxValue
  // lies below minValue; the value is then minValue.
  value_ = std::clamp(wholeNumbers ? std::round(value) : value, minValue, std::max(minValue, maxValue));
  // With a range of 10 to 20, the value 12.5 gives 0.25, and the fill covers the left quarter.
  const float share = maxValue > minValue ? (value_ - minValue) / (maxValue - minValue) : 0;
  if (fill) fill->SetAnchors({0, 0}, {share, 1});
  if (handle) handle->SetAnchors({share, handle->anchorMin.y}, {share, handle->anchorMax.y});
}

bool Slider::Takes(Kind kind) const {
  return Control::Takes(kind) || kind == Kind::BEGIN_DRAG || kind == Kind::DRAG || kind == Kind::END_DRAG;
}

// For a handle 40 pixels wide around 100, a press at 110 gives 10, which keeps the handle from
// jumping. A press at 130 is outside and gives 0, so the middle goes to the finger.
float Slider::GripOf(const PointerEvent& press) const {
  if (!handle) return 0;
  const Rectangle held = handle->ScreenArea(*press.pressCamera);
  const float grip = press.position.x - (held.x + held.width / 2);
  return std::abs(grip) <= held.width / 2 ? grip : 0;
}

void Slider::OnPointer(const PointerEvent& event) {
  Control::OnPointer(event);
  if (!interactable || !event.pressCamera) return;
  if (event.kind == Kind::DOWN) grip_ = GripOf(event);
  if (event.kind != Kind::DRAG && event.kind != Kind::CLICK) return;  // a press may yet become a drag of the list
  const Rectangle area = RectOf(Object()).ScreenArea(*event.pressCamera);
  const float x = event.position.x - grip_;
  // With an area from 100 to 300 and no grip, 150 is a quarter of the way. Places outside are
  // clamped by SetValue.
  if (area.width > 0) SetValue(minValue + (x - area.x) / area.width * (maxValue - minValue));
}

void Slider::CopyFrom(const Slider& original, const Copies& copies) {
  Control::CopyFrom(original, copies);
  minValue = original.minValue;
  maxValue = original.maxValue;
  wholeNumbers = original.wholeNumbers;
  fill = copies(original.fill);
  handle = copies(original.handle);
  value_ = original.value_;
}

}  // namespace engine

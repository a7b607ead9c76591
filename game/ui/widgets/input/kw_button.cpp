/*
 * Turns the canvas pointer's entering and leaving into what a button tells: a touch, then a
 * release with or without a click, or a leave. While the touch is long, OnUpdate adds a press in
 * each frame, by the limit of the youngest event system or a fixed one without it. The event
 * system also finds the button at a screen point and notices when the last finger is gone. The
 * toggle button adds a state with two pictures, flipped by a click.
 */
#include "game/ui/widgets/input/kw_button.h"

#include <algorithm>

#include "engine/canvas/animator.h"
#include "engine/run/loop_state.h"
#include "engine/run/time.h"
#include "game/ui/widgets/input/event_system_3d.h"

namespace game {
namespace {

struct Youngest {
  Handle<KWEventSystem> system;
};

}  // namespace

void KWButton::OnTouch() {
  SetTouched(true);
  onTouch.Raise();
}

void KWButton::OnRelease() {
  SetTouched(false);
  onRelease.Raise();
}

void KWButton::OnLeave() {
  SetTouched(false);
  onLeave.Raise();
}

void KWButton::SetTouched(bool isTouched) {
  isTouched_ = isTouched;
  if (auto* animator = isButtonAnimation ? Object().GetComponent<Animator>() : nullptr) {
    // A duration of 0.25 seconds gives a speed of 4; the floor turns a duration of 0 into about
    // 100000 instead of a division by zero.
    animator->SetFloat("Speed", 1 / std::max(duration, 0.00001f));
    animator->SetBool("isTouch", isTouched);
  }
}

bool KWButton::IsLongTouch() const {
  const KWEventSystem* system = KWEventSystem::Instance();
  return GameTime().RealtimeSinceStartup() - pressedStart_ >
         (system ? system->pressThreashHold : KWEventSystem::PRESS_THRESHOLD);
}

// It takes presses and clicks only so that nothing around it does.
bool KWButton::Takes(PointerEvent::Kind kind) const {
  using enum PointerEvent::Kind;
  return kind == ENTER || kind == EXIT || kind == DOWN || kind == CLICK;
}

void KWButton::OnPointer(const PointerEvent& event) {
  if (event.kind == PointerEvent::Kind::ENTER && !isTouched_) {
    pressedStart_ = event.pressTime;
    OnTouch();
  } else if (event.kind == PointerEvent::Kind::EXIT && isTouched_) {
    if (event.phase != TouchPhase::Ended) return OnLeave();
    // A click listener may destroy the button, so the release that follows needs a handle that
    // notices.
    const Handle<KWButton> self = this;
    if (!IsLongTouch()) OnClick();
    if (self) OnRelease();
  }
}

void KWButton::OnUpdate() {
  if (isTouched_ && IsLongTouch()) OnPress();
}

void KWButton::CopyFrom(const KWButton& original, const Copies&) {
  isButtonAnimation = original.isButtonAnimation;
  duration = original.duration;
}

void KWToggleButton::SetIsOn(bool isOn) {
  isOn_ = isOn;
  ToggleUpdate();
}

void KWToggleButton::ToggleUpdate() {
  if (auto* image = Object().GetComponent<CanvasImage>()) image->sprite = isOn_ ? imageOn : imageOff;
}

// The state and the picture change first, so the listeners of both the value and the click already
// read the new IsOn.
void KWToggleButton::OnClick() {
  SetIsOn(!isOn_);
  if (OnValueChanged) OnValueChanged(isOn_);
  KWButton::OnClick();
}

void KWToggleButton::CopyFrom(const KWToggleButton& original, const Copies& copies) {
  KWButton::CopyFrom(original, copies);
  imageOn = original.imageOn;
  imageOff = original.imageOff;
  isOn_ = original.isOn_;
}

KWEventSystem* KWEventSystem::Instance() {
  return LoopState<Youngest>().system.Get();
}

bool KWEventSystem::HasTouch() {
  return KWEventSystem3D::HasTouch();
}

Vector2 KWEventSystem::GetPosition() {
  return KWEventSystem3D::GetPosition();
}

TouchPhase KWEventSystem::GetPhase() const {
  return PhaseOfFirstTouch(prevTouched_);
}

KWButton* KWEventSystem::ButtonAt(Vector2 screen) const {
  CanvasElement* hit = targetCamera ? CanvasPointers::Hit(*targetCamera, screen) : nullptr;
  return hit ? hit->Object().GetComponentInParent<KWButton>() : nullptr;
}

void KWEventSystem::OnCreate() {
  LoopState<Youngest>().system = this;
}

void KWEventSystem::OnLateUpdate() {
  // The exchange is done before the right side is read, so this compares the last frame with the
  // current one and holds once per lift.
  if (std::exchange(prevTouched_, HasTouch()) && !prevTouched_) OnCancel.Raise();
}

}  // namespace game

/*
 * Follows the first finger across the solid buttons of a scene. In a frame with a finger, a ray
 * from the target camera finds the first object hit, and its button is told of touches, long
 * presses and clicks. The button told last is kept between frames, so that sliding onto something
 * else or lifting the finger can release it. The first frame without a finger after a touch raises
 * OnCancel.
 */
#include "game/ui/widgets/input/event_system_3d.h"

#include <utility>

#include "engine/draw/hits.h"
#include "engine/run/loop_state.h"
#include "engine/run/time.h"

namespace game {
namespace {

struct EventSystemState {
  Handle<KWEventSystem3D> youngest;
};

}  // namespace

KWEventSystem3D* KWEventSystem3D::Instance() {
  return LoopState<EventSystemState>().youngest.Get();
}

void KWEventSystem3D::OnCreate() {
  LoopState<EventSystemState>().youngest = this;
}

bool KWEventSystem3D::HasTouch() {
  return !GameInput().Touches().empty();
}

Vector2 KWEventSystem3D::GetPosition() {
  return GameInput().Touches().front().position;
}

TouchPhase KWEventSystem3D::GetPhase() const {
  return PhaseOfFirstTouch(prevTouched_);
}

TouchPhase PhaseOfFirstTouch(bool wasTouched) {
  const TouchPhase phase = GameInput().Touches().front().phase;
  const bool goesOn = phase == TouchPhase::Moved || phase == TouchPhase::Stationary;
  return goesOn && !wasTouched ? TouchPhase::Began : phase;
}

void KWEventSystem3D::Release() {
  if (const auto released = std::exchange(lastTarget_, nullptr)) released->OnRelease();
}

void KWEventSystem3D::OnUpdate() {
  if (!HasTouch()) {
    if (!std::exchange(prevTouched_, false)) return;
    Release();
    return OnCancel.Raise();
  }
  if (!targetCamera) return;
  const TouchPhase phase = GetPhase();
  const double now = GameTime().RealtimeSinceStartup();
  if (phase == TouchPhase::Began) pressedStart_ = now;  // wherever that is: it may slide onto a button

  const std::vector<RayHit> hits = CastRay(targetCamera->ScreenRay(GetPosition()));
  // Over empty space the last button stays the target: sliding back onto it is no new touch, and
  // lifting here releases it in the next frame without a finger.
  if (hits.empty()) {
    prevTouched_ = true;
    return;
  }
  const Handle<KWButton3D> button = hits.front().object->GetComponent<KWButton3D>();
  if (button != lastTarget_) Release();
  if (!button) return;

  const bool isLong = now - pressedStart_ > pressThreashHold;
  if (phase == TouchPhase::Ended) {
    if (!isLong) button->OnClick();
    // Stored first so that Release also reaches a button the finger slid onto in this very frame.
    lastTarget_ = button;
    return Release();
  }
  if (phase != TouchPhase::Canceled) {
    if (phase == TouchPhase::Began || lastTarget_ != button) button->OnTouch();
    // OnTouch may have destroyed the button, which empties the handle.
    if (isLong && button) button->OnPress();
  }
  lastTarget_ = button;
  prevTouched_ = true;
}

}  // namespace game

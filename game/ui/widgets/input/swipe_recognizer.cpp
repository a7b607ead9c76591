/*
 * Turns the press, drag and release on a clip into gestures that carry the way from the press.
 * Begin notes the start, Move picks the axis and End judges the whole way; all three report
 * through Tell. GestureOfRelease keeps no state, so the canvas pages judge their drags with it,
 * too.
 */
#include "game/ui/widgets/input/swipe_recognizer.h"

#include <cmath>
#include <utility>

#include "engine/draw/window.h"
#include "game/ui/widgets/input/pointer_events.h"

namespace game {

SwipeRecognizerSwf::SwipeRecognizerSwf(DisplayObjectContainer& asset, SwipeCallback swipeCallback)
    : UIControl(asset), swipeCallback_(std::move(swipeCallback)) {
  auto& trigger = DisplayObjectEventTrigger::Register(asset);
  auto listen = [&](PointerEvent::Kind kind, void (SwipeRecognizerSwf::*step)(Vector2)) {
    // The trigger belongs to the clip and can outlast this recogniser, so the listeners do nothing
    // once the handle is empty.
    trigger.AddListener(kind, [self = Handle<SwipeRecognizerSwf>(this), step](const PointerEvent& event) {
      if (self) (*self.*step)(DisplayObjectRaycaster::GetMousePosition(event));
    });
  };
  listen(PointerEvent::Kind::POTENTIAL_DRAG, &SwipeRecognizerSwf::Begin);
  listen(PointerEvent::Kind::DRAG, &SwipeRecognizerSwf::Move);
  listen(PointerEvent::Kind::END_DRAG, &SwipeRecognizerSwf::End);
}

float SwipeRecognizerSwf::SWIPE_DISTANCE() {
  return static_cast<float>(GameScreen().Width()) * 0.15f;
}

// The longer side of the way decides; equal sides count as up or down. On a screen 1000 wide 150
// must be passed: (-200, 40) is a swipe to the left, (100, 20) just a TOUCH_END.
GestureType GestureOfRelease(Vector2 way) {
  const bool isAcross = std::abs(way.x) > std::abs(way.y);
  const float reached = isAcross ? way.x : way.y, needed = SwipeRecognizerSwf::SWIPE_DISTANCE();
  if (reached < -needed) return isAcross ? GestureType::SWIPE_TO_LEFT : GestureType::SWIPE_TO_UP;
  if (reached > needed) return isAcross ? GestureType::SWIPE_TO_RIGHT : GestureType::SWIPE_TO_DOWN;
  return GestureType::TOUCH_END;
}

void SwipeRecognizerSwf::Tell(Vector2 way, GestureType gesture) {
  // A copy is called, since the callback may set another one or destroy this.
  if (const SwipeCallback callback = swipeCallback_) callback(*this, way, gesture);
}

void SwipeRecognizerSwf::Begin(Vector2 point) {
  isTouched_ = true;
  direction_ = SwipeDirection::UNDETECTED;
  start_ = point;
  Tell({}, GestureType::TOUCH_BEGAN);
}

// A recogniser made during a drag waits for the next one: it does not know where this one began.
void SwipeRecognizerSwf::Move(Vector2 point) {
  if (!isTouched_) return;
  const Vector2 way = point - start_;
  if (direction_ == SwipeDirection::UNDETECTED) {
    if (way.x == 0 || way.y == 0) return;
    direction_ = std::abs(way.y) > std::abs(way.x) ? SwipeDirection::VERTICAL : SwipeDirection::HORIZONTAL;
  }
  Tell(way, GestureType::MOVING_FINGER);
}

void SwipeRecognizerSwf::End(Vector2 point) {
  if (!std::exchange(isTouched_, false)) return;
  const Vector2 way = point - start_;
  // The callback may destroy this, hence the look at the handle before any member is used again.
  // The direction is cleared after the call, so that the callback can still ask IsVerticalSwipe.
  const Handle<SwipeRecognizerSwf> self = this;
  Tell(way, GestureOfRelease(way));
  if (!self) return;
  direction_ = SwipeDirection::UNDETECTED;
  if (const auto callback = endDragCallback_) callback();
}

void SwipeRecognizerSwf::Destroy() {
  swipeCallback_ = nullptr;
  endDragCallback_ = nullptr;
  if (asset_) DisplayObjectEventTrigger::Unregister(*asset_);
  UIControl::Destroy();
}

}  // namespace game

/*
 * Splits a zoomable picture into a content that obeys the fingers at once and a Target that glides
 * after it. Pointer events keep a list of dragging fingers; from it come the content's position
 * and a targetScale, which the scroll view applies in its late update before it settles and
 * reports the end of a move. PinchZoom's late update then draws Target towards the content. Both
 * rectangles get each new pivot together, so a zoom grows from the place under the fingers. Reset
 * has to run first, as it finds the scroll view; until then pointer events are dropped.
 */
#include "game/ui/widgets/input/pinch_zoom.h"

#include <algorithm>
#include <cmath>

#include "engine/draw/input.h"
#include "engine/run/time.h"
#include "game/base/view/layout_utils.h"

namespace game {
namespace {

using Kind = PointerEvent::Kind;

// Closer than that there is no difference for the eye: a tenth of a unit, but a picture a tenth too large would show.
constexpr float NEAR_POSITION = 0.1f, NEAR_SCALE = 0.0002f;

bool AreNear(Vector2 a, Vector2 b, float most) {
  return std::abs(a.x - b.x) <= most && std::abs(a.y - b.y) <= most;
}

Vector2 Flat(const Vector3& v) {
  return {v.x, v.y};
}

}  // namespace

// --- ScrollRectForPinchZoom

void ScrollRectForPinchZoom::OnPointer(const PointerEvent& event) {
  if (event.kind != Kind::WHEEL) ScrollRect::OnPointer(event);  // the wheel zooms
}

// Each call is answered by a single onEndMove in a late update without fingers, though several
// calls before it share that one.
void ScrollRectForPinchZoom::BeginMove() {
  hasMoved_ = true;
  if (onBeginMove) onBeginMove();
}

void ScrollRectForPinchZoom::OnBeginDrag(const PointerEvent& event) {
  ++fingers_;
  BeginMove();
  ScrollRect::OnBeginDrag(event);
}

void ScrollRectForPinchZoom::OnDrag(const PointerEvent& event) {
  if (fingers_ < 2) ScrollRect::OnDrag(event);  // two fingers move it by PinchZoom
}

void ScrollRectForPinchZoom::OnEndDrag(const PointerEvent& event) {
  // OnDisable sets the count to 0, so the end of a drag that began earlier must not take it below.
  fingers_ = std::max(fingers_ - 1, 0);
  if (fingers_ == 0) ScrollRect::OnEndDrag(event);
}

void ScrollRectForPinchZoom::OnLateUpdate() {
  // The scale goes first so that ScrollRect's own step and onEndMove work with the new one. After
  // a turn of the wheel without fingers, the move begins and ends within one frame.
  if (targetScale > 0) {
    if (onScale) onScale(targetScale);
    content->GetTransform().SetLocalScale({targetScale, targetScale, 1});
    targetScale = 0;
  }
  ScrollRect::OnLateUpdate();
  if (!hasMoved_ || fingers_ > 0) return;
  hasMoved_ = false;
  if (onEndMove) onEndMove(Flat(content->AnchoredPosition()), content->GetTransform().LocalScale().x);
}

void ScrollRectForPinchZoom::OnDisable() {
  fingers_ = 0;
  ScrollRect::OnDisable();
}

// --- PinchZoom

void PinchZoom::SetPivot(CanvasRect& rectangle, Vector2 pivot) {
  rectangle.Place();
  Transform& place = rectangle.GetTransform();
  const Vector2 size = rectangle.Size(), way = pivot - rectangle.pivot;
  const Vector3 scale = place.LocalScale(), before = place.LocalPosition();
  rectangle.pivot = pivot;
  // The pivot moves by a share of the scaled size, and the position by the same distance to make
  // up for it: 200 wide at scale 2, from pivot 0 to 0.5, shifts x by 200. The x scale serves both
  // axes, so the rectangle has to be scaled evenly.
  place.SetLocalPosition(before + Vector3{size.x * scale.x * way.x, size.y * scale.x * way.y, 0});
}

Vector2 PinchZoom::ScreenPointToNormalized(CanvasRect& rectangle, const Camera& camera, Vector2 screenPoint) {
  const Rectangle area = rectangle.Area();
  // A point that cannot be converted counts as the lower left corner, and one outside is clamped
  // to the edge. With the area from -100 and 400 wide, a point at 0 gives 0.25.
  const Vector2 point = rectangle.ToLocal(camera, screenPoint).value_or(Vector2{area.x, area.y});
  const auto share = [](float way, float length) { return length > 0 ? std::clamp(way / length, 0.0f, 1.0f) : 0; };
  return {share(point.x - area.x, area.width), share(point.y - area.y, area.height)};
}

void PinchZoom::OnEnable() {
  takingFingers_ = GameInput().TakeAllFingers();
}

void PinchZoom::OnDisable() {
  takingFingers_ = nullptr;
  fingers_.clear();  // nobody tells when they are lifted
}

void PinchZoom::OnStart() {
  Reset();
}

void PinchZoom::Reset(std::optional<float> scale) {
  if (!scroll_) {
    scroll_ = Object().GetComponent<ScrollRectForPinchZoom>();
    // Noted in the first call alone, before a gesture can move the pivot; later resets return to
    // it.
    originalPivot_ = Content().pivot;
  }
  fingers_.clear();
  SetContentPivot(originalPivot_);
  if (scale) scroll_->targetScale = *scale;
  Rest();
}

void PinchZoom::SetContentPivot(Vector2 pivot) {
  SetPivot(Content(), pivot);
  SetPivot(*Target, pivot);
}

void PinchZoom::Rest() {
  velocity_ = scaleVelocity_ = {};
  scroll_->StandStill();  // another pivot puts the content elsewhere without moving it
}

// Needs at least one finger, which is its own middle. A third finger has no say until one of the
// first two ends its drag.
Vector2 PinchZoom::Middle() const {
  return fingers_.size() < 2 ? fingers_[0].position : (fingers_[0].position + fingers_[1].position) / 2;
}

Vector2 PinchZoom::MiddleLocal() const {
  // If the conversion fails, the start is returned, so OnPinch sees no movement instead of a jump.
  return scroll_->viewport->ToLocal(*fingers_[0].camera, Middle()).value_or(startTouch_);
}

float PinchZoom::Spread() const {
  // 0 says that there is nothing to measure, and the callers then leave the scale alone. Otherwise
  // 600 pixels at 300 DPI are 2 inches.
  if (fingers_.size() < 2 || LayoutUtils::SCREEN_DPI <= 0) return 0;
  return Distance(fingers_[0].position, fingers_[1].position) / LayoutUtils::SCREEN_DPI;
}

bool PinchZoom::Takes(Kind kind) const {
  return kind == Kind::DOWN || kind == Kind::UP || kind == Kind::BEGIN_DRAG || kind == Kind::DRAG ||
         kind == Kind::END_DRAG || kind == Kind::WHEEL;
}

void PinchZoom::OnPointer(const PointerEvent& event) {
  if (!scroll_ || !event.pressCamera) return;
  const auto finger = std::ranges::find(fingers_, event.pointerId, &Finger::id);
  if (finger != fingers_.end()) finger->position = event.position;
  if (event.kind == Kind::BEGIN_DRAG || event.kind == Kind::END_DRAG) OnFingersChanged(event);
  if (event.kind == Kind::DRAG && fingers_.size() >= 2) OnPinch();
  // The list holds only fingers that drag, so a release with none in it is a tap. This needs UP to
  // arrive before END_DRAG; the other way round, each pan would end as a tap.
  if (event.kind == Kind::UP && fingers_.empty()) OnTap(event);
  if (event.kind == Kind::WHEEL && fingers_.empty()) OnWheel(event);
}

void PinchZoom::OnFingersChanged(const PointerEvent& event) {
  // Erased even at a beginning, so a finger whose end was missed is not listed twice.
  std::erase_if(fingers_, [&](const Finger& finger) { return finger.id == event.pointerId; });
  if (event.kind == Kind::BEGIN_DRAG) fingers_.push_back({event.pointerId, event.position, event.pressCamera});
  if (fingers_.empty()) {
    const Vector2 speed = scroll_->velocity;  // of a pan that goes on
    SetContentPivot(originalPivot_);
    Rest();
    scroll_->velocity = speed;
    // With a minScale below 1 a pinch may shrink the content to 0.8, say, and lifting the fingers
    // brings it back to 1.
    if (Content().GetTransform().LocalScale().x < 1) scroll_->targetScale = 1;
    return;
  }
  // Whenever a finger joins or leaves, the gesture is measured afresh, or the next pinch would
  // jump by the difference. The start position is read last because the new pivot changes it.
  const float spread = Spread();
  if (spread > 0) {
    startSpread_ = spread;
    startScale_ = Content().GetTransform().LocalScale().x;
    SetContentPivot(ScreenPointToNormalized(*PivotRect, *event.pressCamera, Middle()));
  }
  Rest();
  startTouch_ = MiddleLocal();
  startPosition_ = Flat(Content().AnchoredPosition());
}

void PinchZoom::OnPinch() {
  const Vector2 position = startPosition_ + MiddleLocal() - startTouch_;
  Content().SetAnchoredPosition({position.x, position.y, 0});
  const float spread = Spread();
  if (spread > 0)
    scroll_->targetScale = std::clamp(startScale_ + (spread - startSpread_) / screenScaleUnit, minScale, maxScale);
}

void PinchZoom::OnWheel(const PointerEvent& event) {
  constexpr float PIXELS_FOR_DOUBLE = 600;
  // A delta of -600 doubles the scale and one of 600 halves it, so equal turns back and forth
  // cancel out within the limits.
  const float scale = Content().GetTransform().LocalScale().x * std::exp2(-event.delta.y / PIXELS_FOR_DOUBLE);
  scroll_->BeginMove();
  scroll_->targetScale = std::clamp(scale, minScale, maxScale);
}

void PinchZoom::OnTap(const PointerEvent& event) {
  constexpr double TOGETHER = 0.5;  // seconds
  const bool isSecond = event.clickTime - lastTap_ < TOGETHER && event.pointerId == lastFinger_ && lastTap_ >= 0;
  // Keeps a third quick tap from undoing the second. Of taps at 10.0, 10.3, 10.6 and 10.9 seconds,
  // the second zooms in, the third does nothing, and the fourth zooms out, being 0.6 after the
  // last double tap.
  const bool isAgain = lastDoubleTap_ >= 0 && event.clickTime - lastDoubleTap_ <= TOGETHER;
  if (doubleTapEnabled && isSecond && !isAgain) {
    // A scale of 1.05 still counts as not zoomed, so the double tap goes to maxScale around the
    // finger rather than back to 1.
    const bool isZoomed = std::abs(Content().GetTransform().LocalScale().x - 1) >= 0.1f;
    SetContentPivot(isZoomed ? originalPivot_
                             : ScreenPointToNormalized(*PivotRect, *event.pressCamera, event.position));
    scroll_->targetScale = isZoomed ? 1 : maxScale;
    Rest();
    lastDoubleTap_ = event.clickTime;
  }
  lastTap_ = event.clickTime;
  lastFinger_ = event.pointerId;
}

void PinchZoom::OnLateUpdate() {
  if (!scroll_ || !Target) return;
  const Vector2 home = Flat(Content().AnchoredPosition()), scale = Flat(Content().GetTransform().LocalScale());
  Vector2 position = Flat(Target->AnchoredPosition()), size = Flat(Target->GetTransform().LocalScale());
  if (AreNear(position, home, NEAR_POSITION) && AreNear(size, scale, NEAR_SCALE)) return;
  const float seconds = GameTime().UnscaledDeltaTime(), time = fingers_.empty() ? elasticity : 0;
  const auto follow = [&](Vector2 from, Vector2 to, Vector2& velocity) -> Vector2 {
    // While fingers are down the time is 0 and the target jumps to the content, so it sticks to
    // them. In a frame that takes no time it stays put, as there is nothing to smooth over.
    if (time <= 0 || seconds <= 0) return time <= 0 ? to : from;
    constexpr float ANY_SPEED = 1e9f;
    return {SmoothDamp(from.x, to.x, velocity.x, time, ANY_SPEED, seconds),
            SmoothDamp(from.y, to.y, velocity.y, time, ANY_SPEED, seconds)};
  };
  position = follow(position, home, velocity_);
  size = follow(size, scale, scaleVelocity_);
  Target->SetAnchoredPosition({position.x, position.y, 0});
  Target->GetTransform().SetLocalScale({size.x, size.y, 1});
}

// The scroll view, the fingers and the original pivot are left out; a new copy gathers its own in
// Reset.
void PinchZoom::CopyFrom(const PinchZoom& original, const Copies& copies) {
  Target = copies(original.Target);
  PivotRect = copies(original.PivotRect);
  minScale = original.minScale;
  maxScale = original.maxScale;
  screenScaleUnit = original.screenScaleUnit;
  elasticity = original.elasticity;
  doubleTapEnabled = original.doubleTapEnabled;
}

}  // namespace game

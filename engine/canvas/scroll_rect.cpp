/*
 * Moves a content rectangle behind a viewport by drag, wheel and its own momentum. Pointer events
 * move the content at once; OnLateUpdate then runs once a frame, measures the speed of a drag or
 * lets the content run on and spring back, places the bars and reports changes. Both work on
 * spans, the low and high ends of content and viewport along one axis, from which the way back and
 * the normalized position are derived. The place at the end of the last frame is kept, so that the
 * next one can tell how far a drag has moved the content.
 */
#include "engine/canvas/scroll_rect.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/canvas/canvas_element.h"
#include "engine/run/time.h"

namespace engine {
namespace {

constexpr float SPRING_TIME = 0.1f;     // of the way back
constexpr float DECELERATION = 0.135f;  // the share of the speed that is left after a second
constexpr float SLOWEST = 1;            // units a second

// Beyond its end the content follows ever more slowly.
float Stretched(float beyond, float length) {
  // With a length of 100, 100 beyond the end shows as about 35 and 1000 as about 85. The result
  // keeps its sign and stays below the length.
  return (1 - 1 / (std::abs(beyond) * 0.55f / length + 1)) * length * (beyond < 0 ? -1.0f : 1.0f);
}

// The signed way that closes a gap, or 0 when there is none. In a view from 0 to 100, content from
// 20 to 300 gives -20. Content shorter than the view is drawn to its starting end: from 10 to 50,
// starting high, it gives 50.
float ToEnd(float low, float high, float from, float until, bool startsHigh) {
  if (high - low <= until - from) return startsHigh ? until - high : from - low;
  if (low > from) return from - low;
  if (high < until) return until - high;
  return 0;
}

}  // namespace

ScrollRect::Span ScrollRect::Horizontal() const {
  const Rectangle view = viewport->Area(), area = content->Area();
  const Transform& place = content->GetTransform();
  // The content's own area, scaled and moved by its transform, so that it can be compared with the
  // viewport's area.
  const float low = place.LocalPosition().x + area.x * place.LocalScale().x;
  return {low, low + area.width * place.LocalScale().x, view.x, view.Right()};
}

ScrollRect::Span ScrollRect::Vertical() const {
  const Rectangle view = viewport->Area(), area = content->Area();
  const Transform& place = content->GetTransform();
  const float low = place.LocalPosition().y + area.y * place.LocalScale().y;
  return {low, low + area.height * place.LocalScale().y, view.y, view.Bottom()};
}

Vector2 ScrollRect::WayBack() const {
  const Span x = Horizontal(), y = Vertical();
  // Short content rests at the low end across and at the high end, the top, upright.
  return {horizontal ? ToEnd(x.low, x.high, x.from, x.until, false) : 0,
          vertical ? ToEnd(y.low, y.high, y.from, y.until, true) : 0};
}

void ScrollRect::Move(Vector2 way) {
  content->SetAnchoredPosition(content->AnchoredPosition() + Vector3{horizontal ? way.x : 0, vertical ? way.y : 0, 0});
}

Vector2 ScrollRect::NormalizedPosition() const {
  const Span x = Horizontal(), y = Vertical();
  // 0 means that the low ends meet and 1 that the high ones do, so upright 1 is the top. With
  // nothing hidden there is no share to compute, and the starting end is given.
  return {x.Hidden() > 0 ? (x.from - x.low) / x.Hidden() : 0, y.Hidden() > 0 ? (y.from - y.low) / y.Hidden() : 1};
}

void ScrollRect::SetNormalizedPosition(Vector2 position) {
  content->Place();
  const Span x = Horizontal(), y = Vertical();
  // NormalizedPosition solved for the way: with from at 0, 200 hidden and 0.5 wanted, the low end
  // has to go to -100.
  Move({x.Hidden() > 0 ? x.from - position.x * x.Hidden() - x.low : 0,
        y.Hidden() > 0 ? y.from - position.y * y.Hidden() - y.low : 0});
  velocity = {};
}

void ScrollRect::StandStill() {
  velocity = {};
  const Vector3 place = content->AnchoredPosition();
  // Without this, a jump made during a drag would be read as speed in the next frame.
  before_ = {place.x, place.y};
}

bool ScrollRect::Takes(PointerEvent::Kind kind) const {
  using enum PointerEvent::Kind;
  // A list that does not scroll upright leaves the wheel to the nearest object above it that takes
  // it.
  return kind == POTENTIAL_DRAG || kind == BEGIN_DRAG || kind == DRAG || kind == END_DRAG ||
         (kind == WHEEL && vertical);
}

void ScrollRect::OnPointer(const PointerEvent& event) {
  if (!content || !viewport) return;
  using enum PointerEvent::Kind;
  if (event.kind == POTENTIAL_DRAG) velocity = {};  // a touch stops the content
  if (event.kind == BEGIN_DRAG) OnBeginDrag(event);
  if (event.kind == DRAG) OnDrag(event);
  if (event.kind == END_DRAG) OnEndDrag(event);
  if (event.kind == WHEEL) OnWheel(event);
}

void ScrollRect::OnWheel(const PointerEvent& event) {
  const float pixels = viewport->ScreenArea(*event.pressCamera).height;
  if (pixels <= 0 || isDragging_) return;
  // Pixels become units: where 400 units cover 800 pixels, a delta of 60 moves the content by 30.
  // The way back follows at once, so the wheel leaves no gap to spring back from.
  Move({0, event.delta.y * viewport->Size().y / pixels});
  Move(WayBack());
  StandStill();
}

void ScrollRect::OnBeginDrag(const PointerEvent&) {
  isDragging_ = true;
}

void ScrollRect::OnDrag(const PointerEvent& event) {
  if (!event.pressCamera || viewport->Size().x <= 0) return;
  const float pixelsPerUnit = viewport->ScreenArea(*event.pressCamera).width / viewport->Size().x;
  if (pixelsPerUnit <= 0) return;
  const Vector2 way = event.delta / pixelsPerUnit, back = WayBack();
  // Inside its ends the content follows the finger in full, and without isElastic it does so
  // everywhere.
  if (!isElastic || (back.x == 0 && back.y == 0)) return Move(way);
  // The further out, the less of the way is left.
  const Vector2 size = viewport->Size();
  const auto slowed = [](float step, float out, float length) {
    const float beyond = -out;
    // Steps towards the view count in full. Outward ones move by the difference of two stretched
    // values: 100 beyond a length of 100, another 100 of the finger moves the content by about 17.
    if (beyond == 0 || step * beyond < 0) return step;
    return Stretched(beyond + step, length) - Stretched(beyond, length);
  };
  Move({slowed(way.x, back.x, size.x), slowed(way.y, back.y, size.y)});
}

void ScrollRect::OnEndDrag(const PointerEvent&) {
  // The velocity stays, and OnLateUpdate lets the content run on with it.
  isDragging_ = false;
}

void ScrollRect::OnLateUpdate() {
  if (!content || !viewport) return;
  content->Place();
  const float seconds = GameTime().UnscaledDeltaTime();
  const Vector3 now = content->AnchoredPosition();
  if (seconds > 0 && isDragging_ && inertia) {
    // The speed is blended in over several frames, so that one uneven frame does not decide the
    // throw: at 0.02 seconds the newest counts for a fifth.
    velocity = Lerp(velocity, (Vector2{now.x, now.y} - before_) / seconds, seconds * 10);
  } else if (seconds > 0 && !isDragging_) {
    const Vector2 back = isElastic ? WayBack() : Vector2{};
    Vector2 way;
    const auto step = [&](float& speed, float home) {
      if (home != 0) {
        // The way home is measured from where the content is now, so the spring starts at 0 in
        // every frame and only the speed carries over. With less than 0.1 left it takes the rest
        // in one step, or it would creep.
        const float gone = SmoothDamp(0, home, speed, SPRING_TIME, 1e9f, seconds);
        if (std::abs(home - gone) >= 0.1f) return gone;
        speed = 0;
        return home;
      }
      // The power makes the slowing independent of the frame rate: 1000 units a second become 135
      // after one second, in however many frames. As this does not reach zero by itself, SLOWEST
      // ends it.
      speed = inertia ? speed * std::pow(DECELERATION, seconds) : 0;
      if (std::abs(speed) < SLOWEST) speed = 0;
      return speed * seconds;
    };
    way.x = step(velocity.x, back.x);
    way.y = step(velocity.y, back.y);
    if (way.x != 0 || way.y != 0) Move(way);
  }
  const Vector3 after = content->AnchoredPosition();
  before_ = {after.x, after.y};
  ShowBars();
  // In a long list a small step hardly changes the share.
  const Vector2 share = NormalizedPosition(), shareBefore = std::exchange(reportedShare_, share);
  const Vector2 placeBefore = std::exchange(reportedPlace_, before_);
  // The share can change while the place stands still, as when the content grows, so both are
  // compared. Both are stored before the listeners run.
  if (before_.x != placeBefore.x || before_.y != placeBefore.y || !(share == shareBefore)) onValueChanged.Raise();
}

void ScrollRect::OnDisable() {
  // A disabled component is not told of the drag's end, so the flag would stay set and block the
  // wheel and the spring.
  isDragging_ = false;
  velocity = {};
}

void ScrollRect::ShowBars() const {
  const auto show = [this](const Handle<CanvasRect>& handle, const Span& span, bool isHorizontal) {
    if (!handle || span.high <= span.low) return;
    const float length = span.high - span.low;
    // The handle covers the visible share: a view from 100 to 200 on content from 0 to 400 gives
    // 0.25 to 0.5.
    float begin = std::clamp((span.from - span.low) / length, 0.0f, 1.0f);
    float end = std::clamp((span.until - span.low) / length, 0.0f, 1.0f);
    // A handle that would get too short keeps its least length and slides over the rest: with 0.2,
    // it begins between 0 and 0.8.
    if (end - begin < leastHandle && span.Hidden() > 0) {
      begin = std::clamp((span.from - span.low) / span.Hidden(), 0.0f, 1.0f) * (1 - leastHandle);
      end = begin + leastHandle;
    }
    handle->anchorMin = isHorizontal ? Vector2{begin, 0} : Vector2{0, begin};
    handle->anchorMax = isHorizontal ? Vector2{end, 1} : Vector2{1, end};
    // With no size or offset of its own, the handle exactly fills the space between its anchors.
    handle->sizeDelta = {};
    handle->SetAnchoredPosition({});
  };
  show(horizontalHandle, Horizontal(), true);
  show(verticalHandle, Vertical(), false);
}

void ScrollRect::CopyFrom(const ScrollRect& original, const Copies& copies) {
  // References are led over to the copied objects. Velocity and drag state are not taken along, so
  // a copy starts at rest.
  content = copies(original.content);
  viewport = copies(original.viewport);
  horizontalHandle = copies(original.horizontalHandle);
  verticalHandle = copies(original.verticalHandle);
  horizontal = original.horizontal;
  vertical = original.vertical;
  isElastic = original.isElastic;
  inertia = original.inertia;
  leastHandle = original.leastHandle;
}

ScrollRect& AddScrollRect(SceneObject& object) {
  CanvasRect& viewport = AddRect(object, "Viewport");
  viewport.Fill();
  viewport.Object().AddComponent<CanvasClip>();
  viewport.Object().AddComponent<CanvasImage>().color = {0, 0, 0, 0};  // takes the drags between the rows
  CanvasRect& content = AddRect(viewport.Object(), "Content", {0, 0});
  // Anchored along the top edge with its pivot there, the content is as wide as the viewport and
  // grows downwards.
  content.SetAnchors({0, 1}, {1, 1});
  content.pivot = {0.5f, 1};
  content.SetAnchoredPosition({});
  ScrollRect& scroll = object.AddComponent<ScrollRect>();
  scroll.viewport = &viewport;
  scroll.content = &content;
  return scroll;
}

}  // namespace engine

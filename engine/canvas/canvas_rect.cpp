/*
 * Works out where a rectangle lies from its parent's size, its anchors and its pivot, and keeps
 * the object's transform in step with that. Sizes are computed on demand up the chain of parents,
 * while positions are written to the transform by Place or PlaceAlone. The place written last is
 * remembered, so that a transform moved by someone else is noticed and its new place taken over as
 * the anchored position. The queries about the world and the screen place the rectangle first and
 * so change the transform.
 */
#include "engine/canvas/canvas_rect.h"

#include <algorithm>

#include "engine/draw/camera.h"
#include "engine/run/find_component.h"

namespace engine {
namespace {

Vector2 Multiplied(Vector2 a, Vector2 b) {
  return {a.x * b.x, a.y * b.y};
}

}  // namespace

CanvasRect* CanvasRect::ParentRect() const {
  const SceneObject* parent = Object().Parent();
  // Looks at the direct parent alone: an object without a rectangle in between ends the chain.
  return parent ? FindComponent<CanvasRect>(*parent) : nullptr;
}

Vector3 CanvasRect::AnchorPoint() const {
  const CanvasRect* parent = ParentRect();
  if (!parent) return {};
  const Rectangle area = parent->Area();
  // In a parent of 400 x 200 with its pivot in the middle, both anchors at (1, 1) give (200, 100);
  // anchors from (0, 0) to (1, 1) with a middle pivot give (0, 0).
  const Vector2 share = anchorMin + Multiplied(anchorMax - anchorMin, pivot);
  return {area.x + share.x * area.width, area.y + share.y * area.height, 0};
}

bool CanvasRect::WasMoved() const {
  const Vector3& now = GetTransform().LocalPosition();
  return !isPlaced_ || now.x != placed_.x || now.y != placed_.y || now.z != placed_.z;
}

Vector3 CanvasRect::AnchoredPosition() const {
  return WasMoved() ? GetTransform().LocalPosition() - AnchorPoint() : position_;
}

void CanvasRect::SetAnchoredPosition(const Vector3& position) {
  MoveTo(AnchorPoint() + position);
  // MoveTo has just recorded the place, so WasMoved is false and this value counts from now on.
  position_ = position;
}

void CanvasRect::Fill(float left, float bottom, float right, float top) {
  SetAnchors({0, 0}, {1, 1});
  sizeDelta = {-left - right, -bottom - top};
  // Needs the anchors set above. With a parent 400 wide, left 20, right 40 and a middle pivot,
  // sizeDelta.x is -60 and the position -10: the rectangle reaches from -180 to 160 within -200 to
  // 200.
  SetAnchoredPosition({left * (1 - pivot.x) - right * pivot.x, bottom * (1 - pivot.y) - top * pivot.y, 0});
}

Vector2 CanvasRect::Size() const {
  const Vector2 share = anchorMax - anchorMin;
  if (share.x == 0 && share.y == 0) return sizeDelta;
  const CanvasRect* parent = ParentRect();
  return parent ? sizeDelta + Multiplied(share, parent->Size()) : sizeDelta;
}

void CanvasRect::SetSize(Vector2 size) {
  // Changes sizeDelta by the difference, so the share from the parent stays: at a size of 340 with
  // a sizeDelta of -60, asking for 300 gives -100.
  sizeDelta = sizeDelta + size - Size();
}

Rectangle CanvasRect::Area() const {
  const Vector2 size = Size();
  return {-pivot.x * size.x, -pivot.y * size.y, size.x, size.y};
}

std::array<Vector3, 4> CanvasRect::WorldCorners() {
  Place();
  const Rectangle area = Area();
  const Transform& transform = GetTransform();
  return {transform.ToWorld({area.x, area.y, 0}), transform.ToWorld({area.x, area.Bottom(), 0}),
          transform.ToWorld({area.Right(), area.Bottom(), 0}), transform.ToWorld({area.Right(), area.y, 0})};
}

Rectangle CanvasRect::ScreenArea(const Camera& camera) {
  Vector2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
  for (const Vector3& corner : WorldCorners()) {
    const Vector3 pixel = camera.WorldToScreen(corner);
    low = {std::min(low.x, pixel.x), std::min(low.y, pixel.y)};
    high = {std::max(high.x, pixel.x), std::max(high.y, pixel.y)};
  }
  // WorldToScreen counts y upwards, so the highest corner gives the upper edge. A turned rectangle
  // yields the upright box around it.
  return {low.x, static_cast<float>(camera.PixelHeight()) - high.y, high.x - low.x, high.y - low.y};
}

std::optional<Vector2> CanvasRect::ToLocal(const Camera& camera, Vector2 screen) {
  Place();
  const Ray ray = camera.ScreenRay(screen);
  const Vector3 origin = GetTransform().ToWorld({0, 0, 0}), right = GetTransform().ToWorld({1, 0, 0}) - origin,
                up = GetTransform().ToWorld({0, 1, 0}) - origin, normal = Cross(right, up);
  const float towards = Dot(ray.direction, normal);
  // The ray runs along the plane, or a scale of zero has left no normal; the divisions below need
  // neither to be the case.
  if (towards == 0) return std::nullopt;
  const float distance = Dot(origin - ray.origin, normal) / towards;
  if (distance < 0) return std::nullopt;
  const Vector3 hit = ray.origin + ray.direction * distance - origin;
  // Dividing by the squared length turns world distance into own units: with `right` 2 long, a hit
  // 10 along it gives 20 / 4 = 5.
  return Vector2{Dot(hit, right) / Dot(right, right), Dot(hit, up) / Dot(up, up)};
}

bool CanvasRect::Contains(const Camera& camera, Vector2 screen) {
  const auto point = ToLocal(camera, screen);
  return point && Area().Contains(*point);
}

void CanvasRect::Place() {
  if (CanvasRect* parent = ParentRect()) parent->Place();
  PlaceAlone();
}

void CanvasRect::PlaceAlone() {
  const Vector3 anchor = AnchorPoint();
  // Keeps a move made from outside: with the anchor at (200, 100) and the transform put at (150,
  // 100), position_ becomes (-50, 0) and later follows the anchor.
  if (WasMoved()) position_ = GetTransform().LocalPosition() - anchor;
  MoveTo(anchor + position_);
}

void CanvasRect::MoveTo(const Vector3& place) {
  const Vector3& now = GetTransform().LocalPosition();
  if (now.x != place.x || now.y != place.y || now.z != place.z) GetTransform().SetLocalPosition(place);
  // Stored exactly as written, since WasMoved compares without tolerance.
  placed_ = place;
  isPlaced_ = true;
}

void CanvasRect::CopyFrom(const CanvasRect& original, const Copies&) {
  anchorMin = original.anchorMin;
  anchorMax = original.anchorMax;
  pivot = original.pivot;
  sizeDelta = original.sizeDelta;
  position_ = original.position_;
  // Copied together with position_; with isPlaced_ left false the copy would derive its position
  // anew from its transform.
  placed_ = original.placed_;
  isPlaced_ = original.isPlaced_;
}

CanvasRect& RectOf(SceneObject& object) {
  return object.GetOrAddComponent<CanvasRect>();
}

CanvasRect& AddRect(SceneObject& parent, std::string name, Vector2 size, Vector2 position) {
  SceneObject& object = SceneObject::Create(std::move(name), &parent);
  object.layer = parent.layer;
  CanvasRect& rect = object.AddComponent<CanvasRect>();
  rect.sizeDelta = size;
  // Comes after the object has its parent, whose area AnchorPoint reads. With the default anchors
  // the position counts from the middle of the parent.
  rect.SetAnchoredPosition({position.x, position.y, 0});
  return rect;
}

}  // namespace engine

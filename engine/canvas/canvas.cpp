/*
 * Fits a tree of rectangles to its camera, places it, paints it and finds what lies under a
 * pointer. Drawing starts with an update that the outermost canvas runs for the whole tree: fit,
 * place, lay out and, if the layout step returns true, place again. Painting then goes from
 * parents to children and carries the alpha along; hit testing walks the same tree backwards, so
 * that what was painted last is found first. Both walks leave out inner canvases that are sorted
 * on their own.
 */
#include "engine/canvas/canvas.h"

#include <cmath>
#include <optional>

#include "engine/canvas/canvas_element.h"
#include "engine/canvas/layout.h"
#include "engine/run/find_component.h"

namespace engine {
namespace {

// From units right of and below the upper left corner to the rectangle's own.
Matrix FromCorner(const Rectangle& area) {
  // Rectangles count y upwards, so Bottom(), the larger y, is the upper edge. With the area {-50,
  // -50, 100, 100}, 10 right and 20 down becomes (-40, 30).
  return {1, 0, 0, -1, area.x, area.Bottom()};
}

void PlaceAll(SceneObject& object) {
  if (CanvasRect* rect = FindComponent<CanvasRect>(object)) rect->PlaceAlone();
  for (SceneObject* child : object.Children()) PlaceAll(*child);
}

bool IsSortedAlone(const SceneObject& object) {
  const Canvas* canvas = FindComponent<Canvas>(object);
  // A disabled canvas does not count, so its contents are painted along with the outer tree.
  return canvas && canvas->IsEnabled() && canvas->overridesSorting;
}

float OwnAlpha(const SceneObject& object) {
  const CanvasGroup* group = FindComponent<CanvasGroup>(object);
  const TintGroup* tint = FindComponent<TintGroup>(object);
  return (group && group->IsEnabled() ? group->alpha : 1) * (tint ? tint->color.a : 1);
}

// How an object lies within its parent's plane.
Matrix OwnMatrix(const SceneObject& object) {
  const Transform& transform = object.transform;
  const Affine own = Affine::From(transform.LocalPosition(), transform.LocalRotation(), transform.LocalScale());
  return {own.x.x, own.x.y, own.y.x, own.y.y, own.origin.x, own.origin.y};
}

// On a billboard, `upright` leads from the object's own units to pixels.
void PaintTree(const SceneObject& object, const View& view, float alpha, const Matrix* upright = nullptr) {
  alpha *= OwnAlpha(object);
  // Alpha is a product, so nothing further down could show again.
  if (alpha <= 0) return;

  // Declared out here so that the clip lasts through the loop over the children. It is set after
  // the object's own elements are painted, which it therefore does not cut.
  std::optional<ClipScope> clip;
  if (const CanvasRect* rect = FindComponent<CanvasRect>(object)) {
    const Rectangle area = rect->Area();
    const Matrix matrix = (upright ? *upright : view.FlatMatrix(object.transform.LocalToWorld())) * FromCorner(area);
    for (Component* component : object.Components()) {
      const auto* element = As<CanvasElement>(*component);
      if (!element || !element->IsEnabled()) continue;
      Color tint = element->color;
      tint.a *= alpha;
      if (tint.a > 0) element->Paint(view.painter, matrix, {area.width, area.height}, tint);
    }
    if (FindComponent<CanvasClip>(object)) clip.emplace(view.painter, matrix.Around({0, 0, area.width, area.height}));
  }
  for (const SceneObject* child : object.Children()) {
    if (!child->ActiveSelf() || IsSortedAlone(*child)) continue;
    // Without `upright` the matrix comes from the child's own world transform, so nothing needs to
    // be handed down.
    const Matrix inside = upright ? *upright * OwnMatrix(*child) : Matrix{};
    PaintTree(*child, view, alpha, upright ? &inside : nullptr);
  }
}

// The fading of everything above an object.
float AlphaAbove(const SceneObject& object) {
  // A canvas sorted on its own is not reached through its parents' PaintTree, so their fading is
  // gathered here: groups of 0.5 and 0.8 above it give 0.4.
  float alpha = 1;
  for (const SceneObject* above = object.Parent(); above; above = above->Parent()) alpha *= OwnAlpha(*above);
  return alpha;
}

CanvasElement* HitTree(const SceneObject& object, const Camera& camera, Vector2 screen) {
  CanvasRect* rect = FindComponent<CanvasRect>(object);
  // A point outside the clip rules out the whole branch, as nothing of the children shows there.
  if (rect && FindComponent<CanvasClip>(object) && !rect->Contains(camera, screen)) return nullptr;
  const auto children = object.Children();
  for (auto child = children.rbegin(); child != children.rend(); ++child) {
    if (!(*child)->ActiveSelf() || IsSortedAlone(**child)) continue;
    if (CanvasElement* hit = HitTree(**child, camera, screen)) return hit;
  }
  CanvasElement* element = FindComponent<CanvasElement>(object);
  if (!rect || !element || !element->IsEnabled() || !element->takesPointer) return nullptr;
  const Borders& padding = element->pointerPadding;
  if (padding.left == 0 && padding.top == 0 && padding.right == 0 && padding.bottom == 0)
    return rect->Contains(camera, screen) ? element : nullptr;
  // Padding is in canvas units and the area in pixels: a rectangle 200 wide that covers 100 pixels
  // has a scale of 0.5, so a left padding of 20 takes off 10 pixels. This tests the upright box
  // around the rectangle, whereas the branch above also follows its rotation.
  const Rectangle area = rect->ScreenArea(camera);
  const float scale = rect->Size().x > 0 ? area.width / rect->Size().x : 1;
  const Rectangle inner{area.x + padding.left * scale, area.y + padding.top * scale,
                        area.width - (padding.left + padding.right) * scale,
                        area.height - (padding.top + padding.bottom) * scale};
  // `screen` counts from the lower left corner, ScreenArea from the upper left.
  return inner.Contains({screen.x, static_cast<float>(camera.PixelHeight()) - screen.y}) ? element : nullptr;
}

}  // namespace

Canvas* Canvas::Outer() const {
  const SceneObject* parent = Object().Parent();
  return parent ? parent->GetComponentInParent<Canvas>() : nullptr;
}

Camera* Canvas::SeenBy() const {
  // An inner canvas's own `camera` is ignored; the outermost decides.
  const Canvas* canvas = this;
  while (const Canvas* outer = canvas->Outer()) canvas = outer;
  return canvas->camera.Get();
}

void Canvas::FitToCamera() {
  Camera* seenBy = camera.Get();
  if (!seenBy || Outer()) return;
  const float width = static_cast<float>(seenBy->PixelWidth()), height = static_cast<float>(seenBy->PixelHeight());
  if (width < 1 || height < 1) return;
  // A picture of 2048 x 1536 with match 0 has 2 pixels to a unit, and the canvas becomes 1024 x
  // 768; with match 1 it has 1, and the canvas becomes 2048 x 1536.
  const float pixelsPerUnit = std::pow(width / REFERENCE_WIDTH, 1 - match) * std::pow(height / REFERENCE_HEIGHT, match);
  CanvasRect& rect = RectOf(Object());
  rect.sizeDelta = {width / pixelsPerUnit, height / pixelsPerUnit};

  // In front of the camera, at the distance at which the canvas fills its picture.
  const Transform& eye = seenBy->GetTransform();
  const float distance = (seenBy->nearClip + std::min(seenBy->farClip, 200.0f)) / 2;
  const float seenHeight = seenBy->isOrthographic
                               ? 2 * seenBy->orthographicSize
                               : 2 * distance * std::tan(seenBy->fieldOfView * 0.5f * 3.14159265f / 180);
  GetTransform().SetRotation(eye.Rotation());
  GetTransform().SetPosition(eye.Position() + eye.Forward() * distance);
  // Needs the size set above. An orthographicSize of 5 shows 10 units of height, so a canvas 1536
  // high is scaled by 10 / 1536.
  GetTransform().SetLocalScale(Vector3::One() * (seenHeight / rect.sizeDelta.y));
}

void Canvas::UpdateNow() {
  if (Canvas* outer = Outer()) return outer->UpdateNow();
  FitToCamera();
  PlaceAll(Object());
  // The layout step works on placed rectangles; when it returns true, anchors are worked out again
  // from the new sizes.
  if (RebuildLayout(Object())) PlaceAll(Object());
}

CanvasElement* Canvas::Hit(Vector2 screen) {
  Camera* seenBy = SeenBy();
  return seenBy && IsActiveAndEnabled() ? HitTree(Object(), *seenBy, screen) : nullptr;
}

void Canvas::Draw(const View& view) {
  UpdateNow();
  if (!IsBillboard()) return PaintTree(Object(), view, AlphaAbove(Object()));
  const Vector3 position = GetTransform().Position();
  Vector2 pixel;
  if (!view.ToPixel(position, pixel)) return;
  // A scale of 1, a billboardUnit of 0.01 and 100 pixels per world unit make one canvas unit one
  // pixel. The matrix holds no rotation, which keeps the billboard upright.
  const Vector3 scale = GetTransform().LocalScale() * (billboardUnit * view.PixelsPerUnit(position));
  const Matrix upright{scale.x, 0, 0, -scale.y, pixel.x, pixel.y};
  PaintTree(Object(), view, AlphaAbove(Object()), &upright);
}

bool Canvas::IsSeenBy(const Camera& seenBy) const {
  if (IsBillboard()) return Renderer::IsSeenBy(seenBy);
  // Other inner canvases are painted by PaintTree of the one around them; accepting them here
  // would draw them twice.
  return SeenBy() == &seenBy && (overridesSorting || !Outer());
}

// Inner ones lie as far as the outermost, and so above it unless their sorting says otherwise.
float Canvas::DistanceFrom(const Ray& sight) const {
  const Canvas* outer = Outer();
  return outer ? outer->DistanceFrom(sight) : Renderer::DistanceFrom(sight);
}

void Canvas::CopyFrom(const Canvas& original, const Copies& copies) {
  Renderer::CopyFrom(original);
  camera = copies(original.camera);
  match = original.match;
  billboardUnit = original.billboardUnit;
  overridesSorting = original.overridesSorting;
}

std::vector<Canvas*> CanvasesSeenBy(const Camera& camera) {
  std::vector<Canvas*> canvases;
  // The filter lets through canvases alone, which the static_cast below relies on.
  for (Renderer* renderer : RenderersSeenBy(camera, [](Renderer& each) { return As<Canvas>(each) != nullptr; }))
    canvases.push_back(static_cast<Canvas*>(renderer));
  return canvases;
}

Canvas& AddCanvas(float cameraDepth, std::string name) {
  // Must come before `name` is moved from.
  SceneObject& eye = SceneObject::Create(name + " camera");
  auto& camera = eye.AddComponent<Camera>();
  camera.depth = cameraDepth;
  camera.isOrthographic = true;
  // Bit 5 matches the object's layer 5 below, and AddRect hands that layer on to children. Change
  // them together.
  camera.cullingMask = 1u << 5;
  SceneObject& object = SceneObject::Create(std::move(name));
  object.layer = 5;
  Canvas& canvas = object.AddComponent<Canvas>();
  canvas.camera = &camera;
  canvas.UpdateNow();
  return canvas;
}

}  // namespace engine

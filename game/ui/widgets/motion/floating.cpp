/*
 * Ties flat display objects and things of the scene together, frame by frame. A floating object is
 * driven by a component on a scene object of its own, which moves it about a resting place and
 * pushes it back into its range. The two sync components work in opposite directions: one turns a
 * stage position into a world position through the overlay camera, the other turns a world
 * position into a screen position. The overlay camera registers itself in the loop's state when it
 * is created, and nothing is placed through it before that.
 */
#include "game/ui/widgets/motion/floating.h"

#include <cmath>

#include "engine/display/stage.h"
#include "engine/draw/window.h"
#include "engine/run/loop_state.h"
#include "game/base/scene_objects.h"
#include "game/base/view/camera_points.h"

namespace game {

class FloatingObject2D::Floating2D : public Component {
 public:
  Handle<DisplayObject> owner;
  std::optional<Rectangle> range;
  float waveHeight = 15, speed = 0.07f;
  Vector2 location;
  Vector2 correction;  // stays once it was needed

 private:
  void OnUpdate() override {
    if (!owner) return;
    owner->x = location.x;
    // The phase starts at 0, so the first frame is a full waveHeight from the resting place. At a
    // speed of 0.07 one wave takes about 90 frames.
    owner->y = location.y + std::cos(phase_) * waveHeight;
    phase_ += speed;
    if (!range) return;
    const Rectangle bounds = owner->GetBounds(owner->stage());
    if (bounds.IsEmpty()) return;
    // The position just written lacks the correction, so it is added here before comparing. With
    // the range's top at 0 and a raw top of -8, the correction becomes 8; next frame -8 + 8 is 0
    // and nothing more is added.
    const float left = bounds.x + correction.x, top = bounds.y + correction.y;
    const float right = left + bounds.width, bottom = top + bounds.height;
    if (range->y > top) correction.y += range->y - top;
    if (range->x > left) correction.x += range->x - left;
    if (right > range->Right()) correction.x += range->Right() - right;
    if (bottom > range->Bottom()) correction.y += range->Bottom() - bottom;
    owner->x += correction.x;
    owner->y += correction.y;
  }

  float phase_ = 0;
};

FloatingObject2D::FloatingObject2D(std::optional<Rectangle> range) {
  behaviour_ = &SceneObject::Create("_floating2D_").AddComponent<Floating2D>();
  // Until StartFloating, SetLocation only stores the place and the object does not move.
  behaviour_->SetEnabled(false);
  behaviour_->owner = this;
  behaviour_->range = range;
}

FloatingObject2D::~FloatingObject2D() {
  if (behaviour_) behaviour_->Object().Destroy();
}

void FloatingObject2D::SetRange(std::optional<Rectangle> range) {
  // The old push belonged to the old range and would otherwise go on shifting the object.
  if (behaviour_) behaviour_->range = range, behaviour_->correction = {};
}
void FloatingObject2D::StartFloating() {
  if (behaviour_) behaviour_->SetEnabled(true);
}
void FloatingObject2D::StopFloating() {
  if (behaviour_) behaviour_->SetEnabled(false);
}
void FloatingObject2D::SetWaveHeight(float height) {
  if (behaviour_) behaviour_->waveHeight = height;
}
void FloatingObject2D::SetSpeed(float radiansPerFrame) {
  if (behaviour_) behaviour_->speed = radiansPerFrame;
}
Vector2 FloatingObject2D::Location() const {
  return behaviour_ ? behaviour_->location : Vector2();
}
void FloatingObject2D::SetLocation(Vector2 location) {
  if (behaviour_) behaviour_->location = location;
}

void FloatingObject2D::Destroy() {
  if (behaviour_) behaviour_->Object().Destroy();
  // Cleared so that the destructor does not destroy the scene object again, and the setters do
  // nothing from here on.
  behaviour_ = nullptr;
  Display::Destroy();
}

// --- The overlay camera

namespace {

struct Overlay {
  Handle<Camera> camera;
};

}  // namespace

Camera* OverlayParticlesCamera::OVLParticleCam() {
  return LoopState<Overlay>().camera.Get();
}

void OverlayParticlesCamera::OnCreate() {
  auto* camera = Object().GetComponent<Camera>();
  if (!camera) return;
  LoopState<Overlay>().camera = camera;
  // Its size was chosen for a screen half as high again as wide.
  const Screen& screen = GameScreen();
  // A screen of 800 by 1200 gives a factor of 1, one of 800 by 1600 gives 4/3.
  camera->orthographicSize *= 2.0f / 3 * static_cast<float>(screen.Height()) / static_cast<float>(screen.Width());
}

void OverlayParticlesCamera::SetGoLocation(SceneObject& object, Vector2 screenLoc) {
  if (const Camera* camera = OVLParticleCam())
    object.transform.SetPosition(EngineUtils::ScreenToWorld(screenLoc, camera));
}

SceneObject& OverlayParticlesCamera::AddSceneObject(SceneObject& object, Vector2 screenLoc) {
  SetGoLocation(object, screenLoc);
  EngineUtils::SetLayer(object, LAYER);
  return object;
}

SceneObject& OverlayParticlesCamera::AddSceneObject(SceneObject& object, DisplayObject& target) {
  object.AddComponent<SyncLocation3D>().Target = &target;
  EngineUtils::SetLayer(object, LAYER);
  return object;
}

Steps OverlayParticlesCamera::Enabled(bool enabled) {
  if (Camera* camera = OVLParticleCam()) camera->SetEnabled(enabled);
  co_yield NEXT_FRAME;
}

// --- Staying together

void SyncLocation3D::OnEnable() {
  // Forgetting the last place makes the update below set the position even if the target has not
  // moved.
  shownAt_ = std::nullopt;
  OnUpdate();
}

void SyncLocation3D::OnUpdate() {
  if (!Target || !Target->parent()) return;
  // The target's x and y are in its parent's coordinates, so the parent converts them.
  const Vector2 place = Target->parent()->localToGlobal({Target->x + Offset.x, Target->y + Offset.y});
  if (shownAt_ && shownAt_->x == place.x && shownAt_->y == place.y) return;
  // Checked before shownAt_ is set, so that placing is tried again each frame until there is a
  // camera.
  if (!OverlayParticlesCamera::OVLParticleCam()) return;
  shownAt_ = place;
  OverlayParticlesCamera::SetGoLocation(Object(), place);
}

void SyncLocation2D::OnUpdate() {
  if (Repulsion) Offset = Repulsion->Update();
  Sync();
}

void SyncLocation2D::Sync() {
  if (!Display) return;
  const Vector2 seen = EngineUtils::WorldToScreen(GetTransform().Position(), Cam.Get());
  if (std::abs(seen.x) < 0.00001f && std::abs(seen.y) < 0.00001f) return;  // no camera sees it
  const Vector2 place{seen.x + Offset.x, seen.y + Offset.y};
  // A floating object rewrites its x and y from its location while it floats, so a position set
  // directly would be lost.
  if (auto* floating = dynamic_cast<IFloating2D*>(Display.Get())) {
    floating->SetLocation(place);
  } else {
    Display->x = place.x, Display->y = place.y;
  }
}

}  // namespace game

/*
 * Sets up cameras so that the world lines up with an area of a canvas or suits the screen's shape.
 * The two perspective fitters calculate one frame after OnStart, the orthographic one within it.
 * Each calculates once and leaves its camera alone when a component or setting it needs is
 * missing.
 */
#include "game/ui/widgets/cameras/camera_fitters.h"

#include <cmath>

#include "engine/draw/window.h"

namespace game {
namespace {

// The function is taken by value, so it lives in the routine's own frame after the caller's
// temporary is gone.
Steps CallNextFrame(std::function<void()> call) {
  co_yield NEXT_FRAME;
  call();
}

void MoveToHeight(Transform& transform, float y) {
  const Vector3 position = transform.LocalPosition();
  transform.SetLocalPosition({position.x, y, position.z});
}

}  // namespace

// --- an area of a canvas

void CameraFieldOfViewFitter::OnStart() {
  StartRoutine(CallNextFrame([this] { Fit(); }));
}

void CameraFieldOfViewFitter::Fit() const {
  auto* camera = Object().GetComponent<Camera>();
  if (!camera || !canvasCamera || !canvasRect || worldUnit <= 0) return;
  const auto corners = canvasRect->WorldCorners();
  const Vector3 low = canvasCamera->WorldToScreen(corners[0]), high = canvasCamera->WorldToScreen(corners[2]);
  const float height = std::abs(high.y - low.y);
  Transform& transform = GetTransform();
  // The camera is expected on the negative side of z: at -10 the distance is 10, which also serves
  // as the depth for ScreenToWorld.
  const float distance = -transform.LocalPosition().z;
  // Both values are divisors below.
  if (height < 1 || distance == 0) return;
  const auto screenHeight = static_cast<float>(GameScreen().Height());
  // The angle for worldUnit is enlarged from the area to the whole screen and turned into degrees.
  // With a screen of 1000, an area of 500, a unit of 1 and a distance of 10, this is 2 * tan(0.1)
  // * 57.3, about 11.5.
  camera->fieldOfView = screenHeight / height * std::tan(worldUnit / std::abs(distance)) * 57.29578f;
  // Depends on the field of view just set, so the order matters.
  const Vector3 middle = camera->ScreenToWorld({(low.x + high.x) / 2, (low.y + high.y) / 2, distance});
  MoveToHeight(transform, -transform.ToLocal(middle).y);
}

void CameraFieldOfViewFitter::CopyFrom(const CameraFieldOfViewFitter& original, const Copies& copies) {
  canvasCamera = copies(original.canvasCamera);
  canvasRect = copies(original.canvasRect);
  worldUnit = original.worldUnit;
}

// --- the screen's shape

void CameraFieldOfViewFitterWithRatio::OnCreate() {
  // Kept before Fit changes it, so that Fit starts from the camera's own value.
  if (const auto* camera = Object().GetComponent<Camera>()) startFieldOfView_ = camera->fieldOfView;
}

void CameraFieldOfViewFitterWithRatio::OnStart() {
  StartRoutine(CallNextFrame([this] { Fit(); }));
}

void CameraFieldOfViewFitterWithRatio::Fit() const {
  auto* camera = Object().GetComponent<Camera>();
  if (!camera || referenceAspectRatio <= 0) return;
  const Screen& screen = GameScreen();
  const float aspect = static_cast<float>(screen.Width()) / static_cast<float>(screen.Height());
  const bool isNarrower = aspect < referenceAspectRatio;
  // With a reference of 0.5625, a screen of 0.45 turns 60 degrees into 60 / 0.8 = 75. Wider
  // screens keep the start value.
  camera->fieldOfView = isNarrower ? startFieldOfView_ / (aspect / referenceAspectRatio) : startFieldOfView_;
}

void CameraFieldOfViewFitterWithRatio::CopyFrom(const CameraFieldOfViewFitterWithRatio& original, const Copies&) {
  referenceAspectRatio = original.referenceAspectRatio;
}

// --- a mesh

void CameraOrthographicSizeFitter::OnStart() {
  auto* camera = Object().GetComponent<Camera>();
  const Mesh* mesh = worldMesh ? worldMesh->SharedMesh().get() : nullptr;
  if (!camera || !canvasRect || !mesh || mesh->vertices.size() < 2) return;
  const auto corners = canvasRect->WorldCorners();
  const float low = corners[0].y, high = corners[2].y;
  if (high == low) return;
  // The vertices are read in the mesh's own coordinates, without its transform. If they are 10
  // apart in y and the area reaches from -0.5 to 1.5, the size is 5 and the camera's y becomes
  // -2.5.
  camera->orthographicSize = std::abs((mesh->vertices[1].y - mesh->vertices[0].y) / (high - low));
  MoveToHeight(GetTransform(), -camera->orthographicSize * (high + low) / 2);
}

void CameraOrthographicSizeFitter::CopyFrom(const CameraOrthographicSizeFitter& original, const Copies& copies) {
  canvasRect = copies(original.canvasRect);
  worldMesh = copies(original.worldMesh);
}

}  // namespace game

/*
 * Converts points between the world and the screen through a camera, flipping y both ways because
 * the camera counts it from the bottom: on a picture 1000 high, 200 becomes 800.
 */
#include "game/base/view/camera_points.h"

#include <stdexcept>

namespace game::EngineUtils {

Vector2 WorldToScreen(const Vector3& world, const Camera* camera) {
  if (!camera) camera = Camera::Main();
  if (!camera) return {};
  Vector3 point = camera->WorldToScreen(world);
  return {point.x, static_cast<float>(camera->PixelHeight()) - point.y};
}

Vector3 ScreenToWorld(Vector2 screen, const Camera* camera) {
  if (!camera) camera = Camera::Main();
  if (!camera) throw std::logic_error("There is no camera to look through.");
  // A screen point has no depth, so one must be chosen.
  float depth = Length(camera->GetTransform().Position());
  return camera->ScreenToWorld({screen.x, static_cast<float>(camera->PixelHeight()) - screen.y, depth});
}

}  // namespace game::EngineUtils

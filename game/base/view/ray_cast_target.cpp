/*
 * Puts a fully transparent image at the back of a parent's children, and tells it from content by
 * name and zero offsets.
 */
#include "game/base/view/ray_cast_target.h"

namespace game {

constexpr const char* NAME = "RaycastTarget";

engine::CanvasImage& AttachRayCastTarget(engine::SceneObject& parent) {
  engine::CanvasRect& rect = engine::AddRect(parent, NAME);
  rect.Object().SetSiblingIndex(0);
  rect.Fill();
  auto& image = rect.Object().AddComponent<engine::CanvasImage>();
  image.color = {1, 1, 1, 0};
  return image;
}

bool IsRayCastTarget(const engine::CanvasElement& graphic) {
  const auto* rect = graphic.Object().GetComponent<engine::CanvasRect>();
  // A matching name is not enough: an element moved or resized against its parent counts as
  // content.
  if (!rect || graphic.Object().name != NAME) return false;
  const engine::Vector3 position = rect->AnchoredPosition();
  return engine::Vector2{position.x, position.y} == engine::Vector2{} && rect->sizeDelta == engine::Vector2{};
}

}  // namespace game

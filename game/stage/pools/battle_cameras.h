// The cameras of the battle's canvases, and areas of the screen as colliders of the world.
#pragma once

#include <array>
#include <optional>
#include <span>

#include "engine/draw/camera.h"
#include "game/base/names.h"

namespace engine {
class CanvasRect;
class DisplayObject;
}  // namespace engine

namespace game {

// On the camera that draws the HUDs.
class BattleUICamera : public Component {
 public:
  static engine::Camera* Camera();  // null while there is none
  static void SetEnable(bool enabled);
  // From pixels, counted from the lower left corner.
  static std::optional<Vector2> ScreenPointToLocalPointInRectangle(CanvasRect& rect, Vector2 screen);

 private:
  void OnCreate() override;
};

// On the camera of the canvas above them.
class UIOverlayCamera : public Component {
 public:
  static void SetEnable(bool enabled);

 private:
  void OnCreate() override;
};

// Fits quad colliders to what a HUD of the vector stage covers. Rectangles are shares of the screen from its lower
// left.
namespace HitAreaLayout {

void LayoutMenuHitArea(const DisplayObject& opponentHud, SceneObject& hitArea);  // as it was measured first
void LayoutBackStagePieceHitArea(const DisplayObject& playerHud, std::span<SceneObject* const, 4> hitAreas);
void LayoutChatHitArea(const DisplayObject& playerHud, SceneObject& hitArea);

}  // namespace HitAreaLayout
}  // namespace game

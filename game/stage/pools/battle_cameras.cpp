/*
 * Keeps the stage's two canvas cameras within reach and lays touch areas over the battle's HUDs.
 * Each camera component registers itself when it is created, and without one the static functions
 * have no effect. Hit areas are planned as shares of the view, based on a HUD's height, and
 * SetPlane turns them into the corners of a collider.
 */
#include "game/stage/pools/battle_cameras.h"

#include "engine/canvas/canvas_rect.h"
#include "engine/draw/hits.h"
#include "game/base/view/layout_utils.h"
#include "game/stage/sequence/camera_work.h"
#include "game/stage/sequence/stage_scene.h"
#include "game/stage/sequence/stage_state.h"

namespace game {
namespace {

struct Cameras {
  Handle<Camera> ui, overlay;
  std::optional<Rectangle> menuHitArea;
};

}  // namespace

void BattleUICamera::OnCreate() {
  // The type needs engine:: here, because the member function Camera hides it.
  StageState<Cameras>().ui = Object().GetComponent<engine::Camera>();
}

Camera* BattleUICamera::Camera() {
  return StageState<Cameras>().ui.Get();
}

void BattleUICamera::SetEnable(bool enabled) {
  if (Camera()) Camera()->SetEnabled(enabled);
}

std::optional<Vector2> BattleUICamera::ScreenPointToLocalPointInRectangle(CanvasRect& rect, Vector2 screen) {
  return Camera() ? rect.ToLocal(*Camera(), screen) : std::nullopt;
}

void UIOverlayCamera::OnCreate() {
  StageState<Cameras>().overlay = Object().GetComponent<Camera>();
}

void UIOverlayCamera::SetEnable(bool enabled) {
  if (const Handle<Camera> camera = StageState<Cameras>().overlay) camera->SetEnabled(enabled);
}

namespace HitAreaLayout {
namespace {

float ShareOfHeight(const DisplayObject& hud, float part) {
  return hud.GetBounds(nullptr).height * part / LayoutUtils::STAGE_H;
}

float SafeShare() {
  return LayoutUtils::SAFE_AREA_TOP_HEIGHT / LayoutUtils::STAGE_H;
}

void SetPlane(SceneObject* hitArea, const Rectangle& area) {
  const Camera* camera = CameraWork::Camera() ? CameraWork::Camera() : Camera::Main();
  auto* quad = hitArea ? hitArea->GetComponent<QuadCollider>() : nullptr;
  if (!camera || !quad) return;
  // The depth is the camera's distance from the world's origin. The corners are fixed for the
  // camera as it stands now, so lay the areas out again after it moves.
  const float depth = Length(camera->GetTransform().Position());
  const auto corner = [&](float x, float y) {
    return hitArea->transform.ToLocal(camera->ViewportToWorld({x, y, depth}));
  };
  quad->corners = {corner(area.x, area.y), corner(area.Right(), area.y), corner(area.Right(), area.Bottom()),
                   corner(area.x, area.Bottom())};
}

}  // namespace

void LayoutMenuHitArea(const DisplayObject& opponentHud, SceneObject& hitArea) {
  std::optional<Rectangle>& area = StageState<Cameras>().menuHitArea;
  const float height = ShareOfHeight(opponentHud, 0.7f);
  // Measured once and then kept: a HUD of 0.2 of the stage's height gives 0.14. Later calls only
  // fit the same area to the camera.
  if (!area) area = {0.8f, 1 - height - SafeShare(), 0.2f, height};
  SetPlane(&hitArea, *area);
}

void LayoutBackStagePieceHitArea(const DisplayObject& playerHud, std::span<SceneObject* const, 4> hitAreas) {
  const float height = ShareOfHeight(playerHud, CurrentScene().IsGameModePvP() ? 0.7f : 0.8f);
  // Four columns start at 0.02, 0.27, 0.52 and 0.77, each 0.21 wide, with gaps of 0.04 between
  // them. An entry may be null and is passed over.
  for (std::size_t i = 0; i < hitAreas.size(); ++i)
    SetPlane(hitAreas[i], {0.02f + 0.25f * static_cast<float>(i), SafeShare(), 0.21f, height});
}

void LayoutChatHitArea(const DisplayObject& playerHud, SceneObject& hitArea) {
  const float height = ShareOfHeight(playerHud, 0.7f);
  // Starts where the back stage areas of versus play end, as those use the same 0.7.
  SetPlane(&hitArea, {0.75f, height + SafeShare(), 0.25f, height * 0.4f});
}

}  // namespace HitAreaLayout
}  // namespace game

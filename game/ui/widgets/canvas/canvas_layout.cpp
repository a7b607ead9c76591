/*
 * Places elements on canvas screens: sets parents, anchors and sizes, turns scene positions into
 * canvas positions, and waits for touches and templates. The waiting is written as step routines,
 * which the variants with a callback start on their own. A loaded template reaches its callback
 * together with the hold on its bundle, so the receiver decides how long both are kept.
 */
#include "game/ui/widgets/canvas/canvas_layout.h"

#include <algorithm>
#include <cmath>
#include <stdexcept>

#include "engine/base/crash_report.h"
#include "engine/draw/camera.h"
#include "engine/draw/input.h"
#include "engine/draw/renderers.h"
#include "engine/draw/window.h"
#include "game/base/scene_objects.h"
#include "game/base/view/layout_utils.h"
#include "game/base/waiting/routine_host.h"

namespace game {

void UIUtils::SetParent(SceneObject& parent, SceneObject& element) {
  element.SetParent(&parent, false);
  element.transform.SetLocalScale(Vector3::One());
  EngineUtils::SetLayer(element, parent.layer);
}

void UIUtils::SetAnchor(const UIAnchor& anchor, SceneObject& element) {
  CanvasRect& rect = RectOf(element);
  rect.SetAnchors(anchor.Min, anchor.Max);
  rect.SetAnchoredPosition(anchor.Offset);
}

// Enlarges the rectangle by 1 / scale and draws it at that scale, so it covers the same room while
// its content gets the height it needs. A view of 800 x 600 that needs 750 gets the scale 0.8,
// grows to 1000 x 750 and still appears as 800 x 600. A view without height is left alone, which
// also keeps 1 / scale finite.
float UIUtils::FitHeight(CanvasRect& view, float needed) {
  const Vector2 size = view.Size();
  if (size.y <= 0) return 1;
  const float scale = std::min(size.y / needed, 1.0f);
  view.sizeDelta += size * (1 / scale - 1);
  view.GetTransform().SetLocalScale({scale, scale, 1});
  return scale;
}

// --- templates

Steps UIUtils::CreateInternal(std::string assetBundleName, std::string templateName, TemplateCallback callback) {
  // Held before the load begins, so that the bundle stays in use until the callback takes over the
  // reference.
  LoadedTemplate loaded{AssetBundleManager::Hold(assetBundleName), nullptr};
  const auto load =
      AssetBundleManager::LoadAssetAsync<SceneTemplate>(assetBundleName, templateName, LoadAssetType::Asset, true);
  co_yield load;
  loaded.asset = load->GetAsset<SceneTemplate>();
  if (loaded.asset) {
    loaded.asset->Object().transform.SetLocalScale(Vector3::One());
  } else {
    // There is nothing to copy, so the hold ends here; the callback below still runs and gets a
    // null asset.
    loaded.bundle.Release();
    ReportException(std::runtime_error("The template " + templateName + " of " + assetBundleName +
                                       " could not be loaded: " + (load->HasError() ? load->error() : "it has none")));
  }
  callback(std::move(loaded));
}

RoutineHandle UIUtils::Create(std::string assetBundleName, std::string templateName, TemplateCallback callback) {
  return EngineUtils::StartAsyncRoutine(
      CreateInternal(std::move(assetBundleName), std::move(templateName), std::move(callback)));
}

// --- positions and touches

Vector2 UIUtils::SceneObjectPosToCanvasPos(const CanvasRect& canvas, const SceneObject& object, const Camera& camera,
                                           const Vector3& offset) {
  // Shares of the camera's view: 0.5 and 0.25 on a canvas of 1024 x 768 become 512 and 192, before
  // the offset, whose z is not used.
  const Vector3 share = camera.WorldToViewport(object.transform.Position());
  const Vector2 size = canvas.Size();
  return {offset.x + share.x * size.x, offset.y + share.y * size.y};
}

bool UIUtils::HasTouch() {
  return !GameInput().Touches().empty();
}

// A finger that is already down has to be lifted first, so the tap that began the wait does not
// end it.
Steps UIUtils::WaitGlobalTouch() {
  while (HasTouch()) co_yield NEXT_FRAME;
  while (!HasTouch()) co_yield NEXT_FRAME;
}

namespace {

Steps CallAtTouch(std::function<void()> callback) {
  const Steps touch = UIUtils::WaitGlobalTouch();
  co_yield touch;
  callback();
}

// Anchors and pivot go to the same side, so x = 0 lays the element's edge on that edge of its
// parent; y and z are kept.
void AnchorSide(CanvasRect& rectangle, float side) {
  const Vector3 position = rectangle.AnchoredPosition();
  rectangle.anchorMin.x = rectangle.anchorMax.x = rectangle.pivot.x = side;
  rectangle.SetAnchoredPosition({0, position.y, position.z});
}

}  // namespace

RoutineHandle UIUtils::WaitGlobalTouch(std::function<void()> callback) {
  return EngineUtils::StartAsyncRoutine(CallAtTouch(std::move(callback)));
}

void RectTransformUtils::AnchorLeft(CanvasRect& rectangle) {
  AnchorSide(rectangle, 0);
}
void RectTransformUtils::AnchorRight(CanvasRect& rectangle) {
  AnchorSide(rectangle, 1);
}

float CanvasUtils::CalcMatchWidthOrHeight() {
  const Screen& screen = GameScreen();
  const float aspect = static_cast<float>(screen.Width()) / static_cast<float>(screen.Height());
  // 1000 x 1600 has the aspect 0.625 and gives 0.0625 / 0.1875, a third.
  return std::clamp((aspect - 0.5625f) / 0.1875f, 0.0f, 1.0f);  // from 9:16 to 3:4
}

// --- components

void SafeAreaContent::OnCreate() {
  // Read once, at creation; the anchors need shares of the height, not pixels.
  const float height = static_cast<float>(GameScreen().Height());
  RectOf(Object()).SetAnchors({0, LayoutUtils::SAFE_AREA_BOTTOM_HEIGHT / height},
                              {1, (height - LayoutUtils::SAFE_AREA_TOP_HEIGHT) / height});
}

void ParticleRectShape::ReShape() {
  auto* particles = Object().GetComponent<ParticleSystem>();
  if (!particles) return;
  const Vector2 size = RectOf(Object()).Size();
  particles->boxSize = {size.x * scaleX, size.y * scaleY, 0};
}

void ParticleRectShape::CopyFrom(const ParticleRectShape& original, const Copies&) {
  scaleX = original.scaleX;
  scaleY = original.scaleY;
}

}  // namespace game

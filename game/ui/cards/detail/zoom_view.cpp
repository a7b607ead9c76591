/*
 * Shows one card figure in an additive scene with its own canvas camera, where it can be enlarged.
 * Load brings the scene in once and returns its view, Show fills it, and Unload gives back both
 * picture and scene. The picture loads in the background, so OnUpdate keeps copying its texture to
 * the image until there is one to see. A stored preference remembers that the player has already
 * zoomed.
 */
#include "game/ui/cards/detail/zoom_view.h"

#include "engine/base/preferences.h"
#include "engine/canvas/controls.h"
#include "engine/device/platform.h"
#include "engine/draw/templates.h"
#include "engine/run/scene.h"
#include "game/services/assets/asset_bundle_utils.h"
#include "game/ui/frame/main_scene.h"
#include "game/ui/frame/template_copy.h"
#include "game/ui/thumbnails/canvas_status.h"
#include "game/ui/widgets/input/pinch_zoom.h"
#include "game/ui/widgets/views/bundle_picture.h"

namespace game {
namespace {

constexpr const char* ZOOM_SCENE = "CardDetailZoom";
constexpr const char* ZOOM_INFO_KEY = "CARD_DETAIL_ZOOMED";

void BuildZoomScene() {
  Camera& camera = CameraHelper::AddCanvasCamera("96-CardDetailZoom", 96);
  SceneObject& view = Templates::Get("UI/CardDetailZoom").Clone(&camera.Object());
  ShowCanvas(view, camera);
  view.AddComponent<CardDetailZoomView>().Hide();
}

// The scene itself is the only record of whether the view exists. The view is hidden as soon as it
// is built, so the search has to include inactive objects.
CardDetailZoomView* LoadedZoomView() {
  const Scene* scene = GameScenes().Find(ZOOM_SCENE);
  return scene ? scene->Roots().front()->GetComponentsInChildren<CardDetailZoomView>(true).at(0) : nullptr;
}

}  // namespace

void CardDetailZoomView::RegisterScene() {
  GameScenes().Register(ZOOM_SCENE, BuildZoomScene);
}

Task<Handle<CardDetailZoomView>> CardDetailZoomView::Load() {
  if (!LoadedZoomView()) {
    co_await GameScenes().Load(ZOOM_SCENE, LoadMode::ADDITIVE);
  }
  co_return LoadedZoomView();
}

void CardDetailZoomView::Unload() {
  if (CardDetailZoomView* view = LoadedZoomView()) {
    view->Hide();
    // Taking the pointer out leaves null behind, so OnDestroy does not release the same picture a
    // second time.
    ReleaseMaterial(std::exchange(view->picture_, nullptr));  // also one that is still loading
    GameScenes().Unload(ZOOM_SCENE);
  }
}

void CardDetailZoomView::Show(const std::string& assetId, std::function<void()> closeCallback) {
  Object().SetActive(true);
  UpdateImage(assetId);
  NodeAt<Button>(Object(), "Safe/CloseButton").onClick = std::move(closeCallback);
  SceneObject& info = NodeAt(Object(), "Safe/Info");
  info.SetActive(GamePlatform().preferences->GetInt(ZOOM_INFO_KEY, 0) == 0);
  NodeAt<ScrollRectForPinchZoom>(Object(), "Zoom").onScale = [&info](float scale) {
    // Only the first enlargement gets past this line: it hides the hint and stores 1, and from
    // then on the hint is inactive.
    if (scale <= 1 || !info.ActiveSelf()) return;
    info.SetActive(false);
    GamePlatform().preferences->SetInt(ZOOM_INFO_KEY, 1);
  };
}

void CardDetailZoomView::UpdateImage(const std::string& assetId) {
  // The zoom goes back to 1 even when the same figure is shown again, so this stands before the
  // early return.
  if (auto& zoom = NodeAt<PinchZoom>(Object(), "Zoom"); zoom.scrollRect()) zoom.Reset(1);
  // Stores the new id and compares the old one with it, so that a figure already held is not
  // loaded again.
  if (std::exchange(assetId_, assetId) == assetId) return;
  ReleaseMaterial(std::exchange(picture_, AssetBundleUtils::LoadCharaMaterial(assetId, "Main")));
  // Applied at once, so the previous figure's texture is not left on the image while the new one
  // loads.
  OnUpdate();
}

void CardDetailZoomView::OnUpdate() {
  auto& image = NodeAt<CanvasRawImage>(Object(), "Zoom/Picture/Chara");
  image.texture = picture_ && picture_->GetMaterial() ? picture_->GetMaterial()->MainTexture() : nullptr;
  image.Object().SetActive(image.texture != nullptr);
}

void CardDetailZoomView::OnDestroy() {
  ReleaseMaterial(std::exchange(picture_, nullptr));
}

}  // namespace game

/*
 * Keeps one shared set of handles: the overlay's camera, its three layers and the stamp camera.
 * Overlay2DCamera::OnCreate fills in the first four, and the static methods find them there.
 * Placing an object before that throws, while the other calls return null or do nothing.
 */
#include "game/stage/sequence/overlay_stage.h"

#include <stdexcept>

#include "engine/run/loop_state.h"
#include "game/base/view/layout_utils.h"

namespace game {
namespace {

struct Overlays {
  Handle<StageCamera> owner;
  Handle<DisplayObjectContainer> content, overlay, safeArea;
  Handle<Camera> stampCamera;
};

Overlays& SharedOverlays() {
  return LoopState<Overlays>();
}

}  // namespace

void Overlay2DCamera::OnCreate() {
  StageCamera& owner = Object().GetOrAddComponent<StageCamera>();
  const auto addLayer = [&] { return owner.stage->AddChild(std::make_shared<Sprite>()).get(); };
  Overlays& state = SharedOverlays();
  state.owner = &owner;
  state.content = addLayer();
  // Layers added later stand higher, so the order of these calls decides what covers what.
  state.overlay = addLayer();
  state.safeArea = addLayer();
  // The safe area lies over both other layers, so it takes no mouse input, and it stays hidden
  // until ActivateSafeArea shows it.
  state.safeArea->mouseEnabled = state.safeArea->mouseChildrenEnabled = state.safeArea->visible = false;
  LayoutUtils::AddSafeAreaHeaderAt(state.safeArea.Get());
  LayoutUtils::AddSafeAreaFooterAt(state.safeArea.Get());
}

std::shared_ptr<Stage> Overlay2DCamera::Stage() {
  return SharedOverlays().owner ? SharedOverlays().owner->stage : nullptr;
}

void Overlay2DCamera::Place(const std::shared_ptr<DisplayObject>& object, bool isFluid, Layer layer) {
  if (!object) return;
  if (!SharedOverlays().owner) throw std::logic_error("There is no overlay stage.");
  if (isFluid) object->scaleX = object->scaleY = SwfUtils::fluidScale();
  DisplayObjectContainer* parent = layer == Layer::CONTENT   ? SharedOverlays().content.Get()
                                   : layer == Layer::OVERLAY ? SharedOverlays().overlay.Get()
                                                             : nullptr;
  (parent ? parent : Stage().get())->AddChild(object);
}

void Overlay2DCamera::ActivateSafeArea(bool isActive) {
  if (SharedOverlays().safeArea) SharedOverlays().safeArea->visible = isActive;
}

void StampCamera::OnCreate() {
  SharedOverlays().stampCamera = Object().GetComponent<Camera>();
}

Camera* StampCamera::Instance() {
  return SharedOverlays().stampCamera.Get();
}

}  // namespace game

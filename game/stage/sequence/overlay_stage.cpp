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

Overlays& Shared() {
  return LoopState<Overlays>();
}

}  // namespace

void Overlay2DCamera::OnCreate() {
  StageCamera& owner = Object().GetOrAddComponent<StageCamera>();
  const auto addLayer = [&] { return owner.stage->AddChild(std::make_shared<Sprite>()).get(); };
  Overlays& state = Shared();
  state.owner = &owner;
  state.content = addLayer();
  state.overlay = addLayer();
  state.safeArea = addLayer();
  state.safeArea->mouseEnabled = state.safeArea->mouseChildrenEnabled = state.safeArea->visible = false;
  LayoutUtils::AddSafeAreaHeaderAt(state.safeArea.Get());
  LayoutUtils::AddSafeAreaFooterAt(state.safeArea.Get());
}

Camera* Overlay2DCamera::OVL2DCam() {
  return Shared().owner ? Shared().owner->Object().GetComponent<Camera>() : nullptr;
}

std::shared_ptr<Stage> Overlay2DCamera::Stage() {
  return Shared().owner ? Shared().owner->stage : nullptr;
}

void Overlay2DCamera::Place(const std::shared_ptr<DisplayObject>& object, bool isFluid, Layer layer) {
  if (!object) return;
  if (!Shared().owner) throw std::logic_error("There is no overlay stage.");
  if (isFluid) object->scaleX = object->scaleY = SwfUtils::fluidScale();
  DisplayObjectContainer* parent = layer == Layer::CONTENT   ? Shared().content.Get()
                                   : layer == Layer::OVERLAY ? Shared().overlay.Get()
                                                             : nullptr;
  (parent ? parent : Stage().get())->AddChild(object);
}

void Overlay2DCamera::SwapDisplay(const std::shared_ptr<DisplayObject>& a, const std::shared_ptr<DisplayObject>& b) {
  if (!a || !b || !a->parent() || a->parent() != b->parent()) return;
  a->parent()->SetChildIndex(b.get(), a->parent()->GetChildIndex(a.get()));
}

void Overlay2DCamera::ActivateSafeArea(bool isActive) {
  if (Shared().safeArea) Shared().safeArea->visible = isActive;
}

void StampCamera::OnCreate() {
  Shared().stampCamera = Object().GetComponent<Camera>();
}

Camera* StampCamera::Instance() {
  return Shared().stampCamera.Get();
}

}  // namespace game

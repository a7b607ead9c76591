/*
 * Loads the templates of panels and leads each copy through its life. Move replaces the routine
 * under way, and MoveAndWait sets the animator's parameter and waits for its message. Live joins
 * these steps and checks the handle between them, as a panel may vanish during each wait.
 */
#include "game/ui/widgets/overlays/overlay.h"

#include <stdexcept>

namespace game {

// --- templates

Steps OverlayTemplate::Initialize(ObjectRef canvas) {
  canvas_ = canvas;
  co_yield NEXT_FRAME;
  loaded_ = UIUtils::LoadedTemplate();
  const Steps load = UIUtils::CreateInternal(assetBundleName_, templateName_, [this](UIUtils::LoadedTemplate loaded) {
    // Finalizer clears canvas_, so a load that ends after it stores nothing.
    if (canvas_) loaded_ = std::move(loaded);  // else the scene has ended meanwhile
  });
  co_yield load;
}

void OverlayTemplate::Finalizer() {
  canvas_ = nullptr;
  loaded_ = UIUtils::LoadedTemplate();
}

SceneObject& OverlayTemplate::Copy() const {
  if (!IsLoaded()) throw std::logic_error("Initialize() required.");
  return loaded_.asset->Object().Clone();
}

// --- panels

void OverlayPanel::OnCreate() {
  animator_ = &Object().GetOrAddComponent<Animator>();
  waitingAnimation_ = std::make_unique<AnimatorHookListener>(Object().GetOrAddComponent<AnimatorHook>());
}

RoutineHandle OverlayPanel::Move(bool shows, Callback callback) {
  StopRoutine(moving_);
  moving_ = StartRoutine(MoveAndWait(shows, std::move(callback)));
  return moving_;
}

Steps OverlayPanel::MoveAndWait(bool shows, Callback callback) {
  // Hiding a hidden panel changes nothing and ends at once. A second Show on the way in leaves the
  // parameter alone, but hasArrived_ is still false, so it waits for "shown" too.
  if (animator_ && animator_->GetBool(parameter_) != shows) {
    animator_->SetBool(parameter_, shows);
    hasArrived_ = false;
  }
  OnMove(shows);
  if (!hasArrived_ && animator_) {
    const Steps arrival = waitingAnimation_->ListenMessage(shows ? "shown" : "hidden");
    co_yield arrival;
  }
  hasArrived_ = true;
  if (callback) callback();
}

Steps OverlayPanel::Live(Handle<OverlayPanel> panel, Steps meanwhile) {
  const RoutineHandle shown = panel->Show();
  co_yield shown;
  if (panel) co_yield meanwhile;
  const Steps end = HideThenDestroy(panel);
  co_yield end;
}

Steps OverlayPanel::HideThenDestroy(Handle<OverlayPanel> panel) {
  if (!panel) co_return;
  const RoutineHandle hidden = panel->Hide();
  co_yield hidden;
  if (panel) panel->Object().Destroy();
}

Steps OverlayPanel::WaitForClick(Handle<Button> button) {
  if (!button) co_return;
  bool isClicked = false;
  // The callback writes to a local of this routine, so the subscription must not outlive it; both
  // end together.
  const Subscription click = button->used.Subscribe([&] { isClicked = true; });
  while (button && !isClicked) co_yield NEXT_FRAME;
}

}  // namespace game

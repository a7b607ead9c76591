#include "game/ui/widgets/overlays/overlay.h"

#include <stdexcept>

namespace game {

// --- templates

Steps OverlayTemplate::Initialize(ObjectRef canvas) {
  canvas_ = canvas;
  co_yield NEXT_FRAME;
  loaded_ = UIUtils::LoadedTemplate();
  const Steps load = UIUtils::CreateInternal(assetBundleName_, templateName_, [this](UIUtils::LoadedTemplate loaded) {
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

// It listens at once: who taps while the panel still grows is not ignored.
Steps OverlayPanel::WaitForClick(Handle<Button> button) {
  const auto isClicked = std::make_shared<bool>(!button);
  if (!button) return UntilClicked(button, isClicked, nullptr);
  return UntilClicked(button, isClicked, button->used.Subscribe([isClicked] { *isClicked = true; }));
}

Steps OverlayPanel::UntilClicked(Handle<Button> button, std::shared_ptr<const bool> isClicked, Subscription click) {
  const Subscription listening = std::move(click);
  while (button && !*isClicked) co_yield NEXT_FRAME;
}

}  // namespace game

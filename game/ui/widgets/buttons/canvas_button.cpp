/*
 * Runs canvas buttons: pointer events and the time held become a state, and the state becomes
 * colours, a callback and, for the shifting kind, a moved node. Initialize must come first, as it
 * gathers the graphics to tint and makes the sheet that takes the touches. Taps and long holds
 * both end in Select, whose callback may destroy the button, so callbacks are copied before the
 * call and handles checked where work follows it.
 */
#include "game/ui/widgets/buttons/canvas_button.h"

#include <algorithm>
#include <stdexcept>

#include "engine/canvas/ui_container.h"
#include "engine/run/time.h"
#include "game/base/scene_objects.h"
#include "game/base/view/ray_cast_target.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/sounds.h"

namespace game {

using Kind = PointerEvent::Kind;

namespace {

// Whether the button shows it, be the button itself on view or not.
bool IsShownIn(const SceneObject& button, const SceneObject& part) {
  // Climbs from the part to the button and stops there, so the button's own active flag does not
  // count. The part must be the button or lie below it, or the climb runs past the root.
  return &part == &button || (part.ActiveSelf() && IsShownIn(button, *part.Parent()));
}

}  // namespace

void UIButton::Initialize(SelectedCallback selectedCallback, StateCallback stateChangeCallback) {
  SeClickEnabled = SeLongTouch = SE::TAP_SELECT();
  PressedColor = UIButtonColor::PRESSED_COLOR;
  DisabledColor = UIButtonColor::DISABLED_COLOR;
  SetEnabled(true);
  if (const auto* slots = Object().GetComponent<UIContainer>()) highlight_ = slots->GetObject("HighlightParticle");
  for (CanvasElement* graphic : EngineUtils::GetComponentsInChildrenWithoutSelf<CanvasElement>(Object(), true)) {
    // Graphics hidden at this moment are left out for good: they are not tinted later, even when
    // shown.
    if (!IsShownIn(Object(), graphic->Object())) continue;
    children_.emplace_back(graphic, graphic->color);
    if (!IsRayCastTarget(*graphic)) graphic->takesPointer = false;
  }
  // Attached after the loop, so that the sheet is not gathered among the graphics to tint.
  touchSheet_ = &AttachRayCastTarget(Object());
  Setup(std::move(selectedCallback), std::move(stateChangeCallback));
}

void UIButton::Setup(SelectedCallback selectedCallback, StateCallback stateChangeCallback) {
  selectedCallback_ = std::move(selectedCallback);
  changedStateCallback_ = std::move(stateChangeCallback);
}

void UIButton::SetEnable(bool enable) {
  isEnabled_ = enable;
  // currentState_ is left alone while disabling, so enabling brings back the look from before.
  DoStateTransition(enable ? currentState_ : ButtonStateFrame::DISABLED);
}

// --- looks

void UIButton::UpdateNormalColor(const Color& color) {
  DefaultColor = color;
  DoStateTransition(currentState_);
}

void UIButton::OverrideNormalColor(const CanvasElement& target, const Color& color) {
  for (auto& [graphic, own] : children_) {
    if (graphic.Get() != &target) continue;
    // Changes the stored own colour, which later tints start from. A graphic that was not gathered
    // by Initialize changes nothing.
    own = color;
    DoStateTransition(currentState_);
    return;
  }
}

void UIButton::OverrideNormalColor(const std::vector<const CanvasElement*>& exclusions, const Color& color) {
  for (auto& [graphic, own] : children_)
    if (std::ranges::find(exclusions, graphic.Get()) == exclusions.end()) own = color;
  DoStateTransition(currentState_);
}

void UIButton::SetTransparent() {
  // With all tints at zero, later state changes stay invisible too; the loop applies it now
  // without telling the state callback.
  PressedColor = DisabledColor = DefaultColor = {0, 0, 0, 0};
  for (const auto& [graphic, own] : children_)
    if (graphic) graphic->color = {0, 0, 0, 0};
}

void UIButton::UpdateHighlight(bool highlighted) {
  if (highlight_) highlight_->SetActive(highlighted);
}

void UIButton::UpdateRaycastPadding(float left, int bottom, int right, int top) {
  // The order differs from that of the arguments: left 1, bottom 2, right 3, top 4 are stored as
  // 1, 4, 3, 2.
  if (touchSheet_)
    touchSheet_->pointerPadding = {left, static_cast<float>(top), static_cast<float>(right),
                                   static_cast<float>(bottom)};
}

void UIButton::SetRaycast(bool isActive) {
  if (touchSheet_) touchSheet_->takesPointer = isActive;
}

void UIButton::DoStateTransition(ButtonStateFrame state) {
  if (state < ButtonStateFrame::NORMAL || state > ButtonStateFrame::DISABLED) throw std::out_of_range("state");
  const Color& tint = state == ButtonStateFrame::HIGHLIGHTED ? PressedColor
                      : state == ButtonStateFrame::DISABLED  ? DisabledColor
                                                             : DefaultColor;
  // Starts from the stored colour and not the present one, so repeated presses do not darken it
  // step by step. SELECTED has the same tint as NORMAL; only the callback tells them apart.
  for (const auto& [graphic, own] : children_)
    if (graphic) graphic->color = own * tint;
  const StateCallback callback = changedStateCallback_;  // it may replace itself
  if (callback) callback(*this, state);
}

void UIButton::UpdateState() {
  ButtonStateFrame state = Selected ? ButtonStateFrame::SELECTED : ButtonStateFrame::NORMAL;
  // Being pressed outranks being selected.
  if (isDown_ && isInside_) state = ButtonStateFrame::HIGHLIGHTED;
  if (!isEnabled_) return;
  currentState_ = state;
  DoStateTransition(state);
}

// --- touches

bool UIButton::Takes(Kind kind) const {
  return kind == Kind::DOWN || kind == Kind::UP || kind == Kind::EXIT || kind == Kind::CLICK;
}

void UIButton::OnPointer(const PointerEvent& event) {
  switch (event.kind) {
    case Kind::DOWN:
      heldFor_ = 0;
      isDown_ = isInside_ = true;
      return UpdateState();
    case Kind::UP:
      isDown_ = false;
      return UpdateState();
    case Kind::EXIT:
      // Only a new DOWN sets this again, so a finger that slides off and back neither shows as
      // pressed nor selects.
      isInside_ = false;
      return UpdateState();
    case Kind::CLICK:
      // After a long hold heldFor_ stays above the limit until the next DOWN, so the click at its
      // end does not select a second time.
      if (!IsLongTouch() && isInside_) Select();
      return;
    default:
      return;
  }
}

// A finger that was lifted while the button was away has told it nothing.
void UIButton::OnEnable() {
  if (std::exchange(isDown_, false)) UpdateState();
}

void UIButton::OnUpdate() {
  if (!EnabledLongTouch || !IsPointerDownPending()) return;
  // Unscaled time, so a hold counts the same when the game is slowed or paused.
  heldFor_ += GameTime().UnscaledDeltaTime();
  if (!IsLongTouch()) return;
  const Handle<UIButton> self = this;
  Select();
  if (!self) return;
  // Ends the press, or the next frame would select again.
  isDown_ = false;
  UpdateState();
}

void UIButton::Select() {
  if (!isEnabled_) return;
  // Before the callback, as the button may be gone after it.
  PlaySE();
  const SelectedCallback callback = selectedCallback_;
  if (callback) callback(*this);
}

void UIButton::PlaySE() const {
  if (!selectedCallback_) return;
  const std::string& name = IsLongTouch() ? SeLongTouch : (IsEnabled() || Selected) ? SeClickEnabled : SeClickDisabled;
  if (!name.empty()) AudioManager::PlayAudioEvent(name);
}

// --- shifting down

void UIShiftDownButton::Initialize(SelectedCallback selectedCallback, StateCallback stateChangeCallback) {
  UIButton::Initialize(std::move(selectedCallback), std::move(stateChangeCallback));
  auto* slots = Object().GetComponent<UIContainer>();
  base_ = slots ? slots->GetObject<CanvasRect>("Base") : nullptr;
  // The resting place is read once, so "Base" must be at rest now; a later move by other code is
  // undone by the next change of state.
  if (base_) releasedAt_ = base_->AnchoredPosition();
}

void UIShiftDownButton::DoStateTransition(ButtonStateFrame state) {
  const Handle<UIShiftDownButton> self = this;
  UIButton::DoStateTransition(state);
  if (!self || !base_) return;
  // Counted from the resting place, so presses do not add up: a y of 10 becomes 4 while pressed
  // and 10 again after.
  Vector3 position = releasedAt_;
  if (state == ButtonStateFrame::HIGHLIGHTED) position.y -= SHIFT_DOWN_DISTANCE;
  base_->SetAnchoredPosition(position);
}

}  // namespace game

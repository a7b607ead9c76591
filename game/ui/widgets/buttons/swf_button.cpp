/*
 * Turns pointer events on a clip into button states, colours, frames, sounds and callbacks. The
 * listeners keep two flags, pressed and inside; UpdateState folds them with the selection into one
 * state, and the virtual DoStateTransition paints it and tells the state callback. A tap or a long
 * hold goes through Select instead, which plays the sound and calls the selection callback. Either
 * callback may end the button, so the listeners hold handles and not bare pointers.
 */
#include "game/ui/widgets/buttons/swf_button.h"

#include <algorithm>
#include <utility>

#include "engine/run/time.h"
#include "game/services/assets/audio_manager.h"
#include "game/services/assets/sounds.h"
#include "game/ui/widgets/input/pointer_events.h"
#include "game/ui/widgets/motion/highlight_particle.h"

namespace game {

void UIControl::SetVisible(bool visible) {
  if (asset_) asset_->visible = visible;
}

void UIControl::Destroy() {
  asset_ = nullptr;
  Delegate.reset();
}

UIButtonSwf::UIButtonSwf(DisplayObjectContainer& asset, SelectedCallback selectedCallback,
                         StateCallback stateChangeCallback)
    : UIControl(asset) {
  SetEnabled(true);
  // A derived SetUp or DoStateTransition cannot be reached while this constructor runs. SetEnabled
  // above also paints before the state callback is stored, so that callback is not told of the
  // first transition.
  UIButtonSwf::SetUp(std::move(selectedCallback), std::move(stateChangeCallback));
}
UIButtonSwf::~UIButtonSwf() = default;

void UIButtonSwf::SetUp(SelectedCallback selectedCallback, StateCallback stateChangeCallback) {
  selectedCallback_ = std::move(selectedCallback);
  stateCallback_ = std::move(stateChangeCallback);
  Listen();
}

void UIButtonSwf::Listen() {
  if (!asset_) return;
  using Kind = PointerEvent::Kind;
  // Dropping the earlier listeners first lets SetUp run again, as Enable and Disable do, without
  // one click calling Select twice.
  DisplayObjectEventTrigger::Unregister(*asset_);
  auto& trigger = DisplayObjectEventTrigger::Register(*asset_);
  const Handle<UIButtonSwf> button = this;
  // Only the next DOWN sets isInside_ again, so sliding back onto the button does not revive the
  // press.
  auto leave = [button](const PointerEvent&) {
    if (!button) return;
    button->isInside_ = false;  // a drag of any length, too, makes it no tap
    button->UpdateState();
  };
  trigger.AddListener(Kind::UP, [button](const PointerEvent&) {
    if (!button) return;
    // isInside_ and heldFor_ stay as they are, because the CLICK listener reads both.
    button->isDown_ = false;
    button->UpdateState();
  });
  trigger.AddListener(Kind::EXIT, leave);
  trigger.AddListener(Kind::DRAG, leave);
  trigger.AddListener(Kind::DOWN, [button](const PointerEvent&) {
    if (!button) return;
    button->heldFor_ = 0;
    button->isDown_ = button->isInside_ = true;
    button->UpdateState();
  });
  trigger.OnUpdatePointerDown([button](const PointerEvent&) {
    if (!button || !button->EnabledLongTouch || !button->isDown_ || !button->isInside_) return;
    // Unscaled time lets a hold count at its real length when game time is slowed. With frames of
    // 0.15 s the sum goes 0.15, 0.30, 0.45, and the third one selects.
    button->heldFor_ += GameTime().UnscaledDeltaTime();
    if (!button->IsLongTouch()) return;
    button->Select();
    // Select may have ended the button. If not, clearing isDown_ closes the guard above, so one
    // hold selects once.
    if (!button) return;
    button->isDown_ = false;
    button->UpdateState();
  });
  trigger.AddListener(Kind::CLICK, [button](const PointerEvent&) {
    // After a long hold heldFor_ is still above the limit, so letting go does not select again.
    // Without EnabledLongTouch it stays 0, and a slow press counts as a tap.
    if (button && !button->IsLongTouch() && button->isInside_) button->Select();
  });
}

void UIButtonSwf::SetEnabled(bool enabled) {
  isEnabled_ = enabled;
  if (auto* clip = dynamic_cast<MovieClip*>(Asset())) clip->mouseEnabled = clip->mouseChildrenEnabled = enabled;
  DoStateTransition();
}

void UIButtonSwf::SetSelected(bool selected) {
  isSelected_ = selected;
  UpdateState();
}

void UIButtonSwf::SetEnabledFrame(bool enabled) {
  showsFrames_ = enabled;
  base_ = Asset() ? Asset()->FindMovieClip("base_mc") : nullptr;
}

void UIButtonSwf::Enable(SelectedCallback selectedCallback, StateCallback stateChangeCallback) {
  // This transition still tells the old state callback; the new one hears from the next transition
  // on.
  UpdateNormalColor(UIButtonColor::DEFAULT_COLOR);
  PressedColor = UIButtonColor::PRESSED_COLOR;
  SetUp(std::move(selectedCallback), std::move(stateChangeCallback));
}

void UIButtonSwf::Disable() {
  UpdateNormalColor(UIButtonColor::DISABLED_COLOR);
  PressedColor = UIButtonColor::DISABLED_COLOR;
  // The listeners are set again, but without a callback Select returns before the sound, and a
  // press shows the same grey.
  SetUp(nullptr);
}

void UIButtonSwf::UpdateNormalColor(const Color& color) {
  DefaultColor = color;
  DoStateTransition();
}

void UIButtonSwf::SetTransparent() {
  if (asset_) asset_->alpha = 0;
  // The next normal transition puts alpha back to 1, so the colours have to be clear as well.
  PressedColor = DisabledColor = DefaultColor = {0, 0, 0, 0};
}

void UIButtonSwf::UpdateHighlight(bool highlighted, DisplayObjectContainer* container) {
  if (!highlighted) {
    if (const auto ended = std::exchange(highlight_, nullptr)) ended->Destroy();
  } else if (DisplayObjectContainer* host = container ? container : Asset(); host && !highlight_) {
    // A highlight that already exists is kept, even when another container is given.
    highlight_ = std::make_shared<HighlightParticle>(*host);
  }
}

void UIButtonSwf::PlaySound() const {
  std::string name = IsLongTouch() ? SeLongTouch : isEnabled_ || isSelected_ ? SeClickEnabled : SeClickDisabled;
  if (name == DEFAULT_ENABLED_SE) name = SE::TAP_SELECT();
  if (!name.empty()) AudioManager::PlayAudioEvent(name);
}

void UIButtonSwf::Select() {
  if (!selectedCallback_) return;
  PlaySound();
  const SelectedCallback callback = selectedCallback_;  // it may destroy the button
  callback(*this);
}

void UIButtonSwf::UpdateState() {
  // A press wins over the selection. Being disabled is not stored here: DoStateTransition lays it
  // over state_, so enabling the button brings the state beneath back.
  state_ = isDown_ && isInside_ ? ButtonStateFrame::HIGHLIGHTED
           : isSelected_        ? ButtonStateFrame::SELECTED
                                : ButtonStateFrame::NORMAL;
  DoStateTransition();
}

void UIButtonSwf::DoStateTransition() {
  DisplayObjectContainer* asset = Asset();
  if (!asset) return;
  const ButtonStateFrame shown = isEnabled_ ? state_ : ButtonStateFrame::DISABLED;
  auto* clip = dynamic_cast<MovieClip*>(asset);
  if (clip) clip->StopAll();
  if (showsFrames_) {
    // The enum's values are the frame numbers: SELECTED goes to frame 3.
    if (clip && clip->totalFrames() > 1) clip->gotoAndStop(static_cast<int>(shown));
    if (base_) base_->gotoAndStop(static_cast<int>(shown));
  }
  if (shown == ButtonStateFrame::HIGHLIGHTED) {
    asset->colorTransform = PressedColor;
  } else if (shown == ButtonStateFrame::DISABLED) {
    asset->colorTransform = DisabledColor;
  } else {
    asset->alpha = 1;
    asset->colorTransform = DefaultColor;
  }
  // Called through a copy, because the callback may clear or replace stateCallback_ while it runs.
  if (const StateCallback callback = stateCallback_) callback(*this, shown);
}

void UIButtonSwf::Reset() {
  selectedCallback_ = nullptr;
  stateCallback_ = nullptr;
  if (asset_) DisplayObjectEventTrigger::Unregister(*asset_);
  isDown_ = false;
  // The callbacks are gone by now, so this repaints without telling anyone.
  UpdateState();
}

void UIButtonSwf::Destroy() {
  // Reset needs the clip to unregister the touches, so it comes before the base class lets go of
  // it.
  Reset();
  UpdateHighlight(false);
  base_ = nullptr;
  UIControl::Destroy();
}

// --- Shift-down

UIShiftDownButtonSwf::UIShiftDownButtonSwf(DisplayObjectContainer& asset, SelectedCallback selectedCallback,
                                           StateCallback stateChangeCallback)
    : UIButtonSwf(asset, std::move(selectedCallback), std::move(stateChangeCallback)), upY_(asset.y) {}

void UIShiftDownButtonSwf::SetY(float y) {
  if (asset_) asset_->y = y;
  upY_ = y;
}

void UIShiftDownButtonSwf::Update() {
  if (asset_) upY_ = asset_->y;
}

void UIShiftDownButtonSwf::DoStateTransition() {
  const Handle<UIShiftDownButtonSwf> button = this;
  UIButtonSwf::DoStateTransition();
  if (!button || !asset_ || !Enabled()) return;  // the callback may have ended it
  // The smaller y is the resting place, so repeated transitions do not add up: at rest on 100 and
  // pressed to 106, the next one takes min(100, 106) and stays at 106. A clip moved up is followed
  // by itself; one moved down needs Update or SetY.
  upY_ = std::min(upY_, asset_->y);
  asset_->y = upY_ + (CurrentState() == ButtonStateFrame::HIGHLIGHTED ? SHIFT_DOWN_DISTANCE : 0);
}

}  // namespace game

// Buttons of canvas screens. They behave like those of the vector screens.
//
//   auto& close = slots->GetObject("Close")->GetOrAddComponent<UIButton>();
//   close.Initialize([this](UIButton&) { Close(); });
#pragma once

#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "engine/canvas/canvas_element.h"
#include "engine/canvas/pointer.h"
#include "game/base/names.h"
#include "game/ui/widgets/buttons/swf_button.h"

namespace game {

// On the button's template, with a UIContainer. Everything below it is tinted by its state, and one invisible sheet
// over all of it takes the touches.
class UIButton : public Component, public PointerReceiver {
 public:
  using SelectedCallback = std::function<void(UIButton&)>;
  using StateCallback = std::function<void(UIButton&, ButtonStateFrame)>;

  static constexpr float LONG_TOUCH_DURATION = UIButtonSwf::LONG_TOUCH_DURATION;

  // Sounds; an empty one is silent. The first two are set by Initialize.
  std::string SeClickEnabled, SeLongTouch, SeClickDisabled = "sfx_sys003";
  Color PressedColor, DisabledColor, DefaultColor;
  bool EnabledLongTouch = false;  // holding it selects it
  bool Selected = false;          // shows with the next change of its state

  // Once, when its template is there.
  virtual void Initialize(SelectedCallback selectedCallback, StateCallback stateChangeCallback = nullptr);
  void Setup(SelectedCallback selectedCallback, StateCallback stateChangeCallback = nullptr);

  bool Enable() const { return isEnabled_; }
  void SetEnable(bool enable);
  bool IsLongTouch() const { return heldFor_ > LONG_TOUCH_DURATION; }
  bool IsPointerDownPending() const { return isDown_ && isInside_; }

  void UpdateNormalColor(const Color& color);
  void OverrideNormalColor(const CanvasElement& target, const Color& color);
  void OverrideNormalColor(const std::vector<const CanvasElement*>& exclusions, const Color& color);  // all others
  void SetTransparent();
  void UpdateHighlight(bool highlighted);  // where the template has one
  void UpdateRaycastPadding(float left, int bottom, int right, int top);
  void SetRaycast(bool isActive);

  void Select();  // as a tap does

  bool Takes(PointerEvent::Kind kind) const override;
  void OnPointer(const PointerEvent& event) override;

 protected:
  virtual void DoStateTransition(ButtonStateFrame state);

 private:
  void OnEnable() override;
  void OnUpdate() override;
  void UpdateState();
  void PlaySE() const;

  SelectedCallback selectedCallback_;
  StateCallback changedStateCallback_;
  std::vector<std::pair<Handle<CanvasElement>, Color>> children_;  // with their own colours
  Handle<CanvasElement> touchSheet_;
  ObjectRef highlight_;
  ButtonStateFrame currentState_ = ButtonStateFrame::NORMAL;
  float heldFor_ = 0;
  bool isDown_ = false, isInside_ = false, isEnabled_ = true;
};

// The node "Base" of its template moves down while it is pressed.
class UIShiftDownButton : public UIButton {
 public:
  static constexpr float SHIFT_DOWN_DISTANCE = 6;
  void Initialize(SelectedCallback selectedCallback, StateCallback stateChangeCallback = nullptr) override;

 protected:
  void DoStateTransition(ButtonStateFrame state) override;

 private:
  Handle<CanvasRect> base_;
  Vector3 releasedAt_;
};

}  // namespace game

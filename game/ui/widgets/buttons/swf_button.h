// Everything that can be tapped on the vector screens: a clip, wrapped in one of these.
//
//   auto close = std::make_shared<UIButtonSwf>(*clip, [this](UIButtonSwf&) { Close(); });
//
// A control refers to its clip and does not keep it. Whoever made the control destroys it, most often by registering it
// with its view. Controls on one clip are set up and destroyed together: destroying one takes the touches from all.
#pragma once

#include <any>
#include <functional>
#include <memory>
#include <string>

#include "engine/base/enum_names.h"
#include "game/ui/widgets/views/view.h"

namespace game {

class HighlightParticle;

enum class ButtonStateFrame { NORMAL = 1, HIGHLIGHTED = 2, SELECTED = 3, DISABLED = 4 };

// What buttons of both families are tinted with.
namespace UIButtonColor {
inline constexpr Color PRESSED_COLOR{213 / 255.0f, 190 / 255.0f, 120 / 255.0f, 1};
inline constexpr Color DISABLED_COLOR{150 / 255.0f, 150 / 255.0f, 150 / 255.0f, 1};
inline constexpr Color DEFAULT_COLOR{1, 1, 1, 1};
}  // namespace UIButtonColor

class UIControl : public IDestroyable, public EngineObject {
 public:
  UIControl() = default;
  explicit UIControl(DisplayObjectContainer& asset) : asset_(&asset) {}

  DisplayObjectContainer* Asset() const { return asset_.Get(); }  // null when it is gone
  std::any Tag, Delegate;                                         // for the caller
  bool Visible() const { return asset_ && asset_->visible; }
  void SetVisible(bool visible);
  void Destroy() override;

 protected:
  Handle<DisplayObjectContainer> asset_;
};

class UIButtonSwf : public UIControl {
 public:
  using SelectedCallback = std::function<void(UIButtonSwf&)>;
  using StateCallback = std::function<void(UIButtonSwf&, ButtonStateFrame)>;

  static constexpr float LONG_TOUCH_DURATION = 0.4f;
  static constexpr const char* DEFAULT_ENABLED_SE = "default";  // the tap sound of the moment

  explicit UIButtonSwf(DisplayObjectContainer& asset, SelectedCallback selectedCallback = nullptr,
                       StateCallback stateChangeCallback = nullptr);
  ~UIButtonSwf() override;

  // Sounds; an empty one is silent.
  std::string SeClickEnabled = DEFAULT_ENABLED_SE, SeLongTouch = DEFAULT_ENABLED_SE, SeClickDisabled = "sfx_sys003";
  Color PressedColor = UIButtonColor::PRESSED_COLOR, DisabledColor = UIButtonColor::DISABLED_COLOR,
        DefaultColor = UIButtonColor::DEFAULT_COLOR;
  bool EnabledLongTouch = false;  // holding it selects it, after 0.4 s

  bool Enabled() const { return isEnabled_; }
  void SetEnabled(bool enabled);
  bool Selected() const { return isSelected_; }
  void SetSelected(bool selected);
  bool EnabledFrame() const { return showsFrames_; }
  void SetEnabledFrame(bool enabled);  // the states are frames of the clip, too
  bool IsLongTouch() const { return heldFor_ > LONG_TOUCH_DURATION; }

  virtual void SetUp(SelectedCallback selectedCallback, StateCallback stateChangeCallback = nullptr);
  void Enable(SelectedCallback selectedCallback, StateCallback stateChangeCallback = nullptr);
  void Disable();  // grey and silent, while Enabled stays as it is
  void UpdateNormalColor(const Color& color);
  void SetTransparent();  // an invisible area to tap
  void UpdateHighlight(bool highlighted, DisplayObjectContainer* container = nullptr);

  virtual void Select();  // as a tap does
  void Reset();           // no callbacks and no touches until the next SetUp
  void Destroy() override;

 protected:
  virtual void DoStateTransition();
  ButtonStateFrame CurrentState() const { return state_; }

 private:
  void Listen();
  void UpdateState();
  void PlaySound() const;

  SelectedCallback selectedCallback_;
  StateCallback stateCallback_;
  bool isEnabled_ = true, isSelected_ = false, showsFrames_ = false;
  float heldFor_ = 0;
  bool isDown_ = false, isInside_ = false;
  ButtonStateFrame state_ = ButtonStateFrame::NORMAL;
  std::shared_ptr<MovieClip> base_;
  std::shared_ptr<HighlightParticle> highlight_;
};

// Its clip moves down while it is pressed.
class UIShiftDownButtonSwf : public UIButtonSwf {
 public:
  static constexpr float SHIFT_DOWN_DISTANCE = 6;
  explicit UIShiftDownButtonSwf(DisplayObjectContainer& asset, SelectedCallback selectedCallback = nullptr,
                                StateCallback stateChangeCallback = nullptr);
  void SetY(float y);
  void Update();  // the clip was moved: it stands where it belongs

 protected:
  void DoStateTransition() override;

 private:
  float upY_;
};

}  // namespace game

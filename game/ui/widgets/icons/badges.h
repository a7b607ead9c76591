// Small marks on buttons, tabs and cells: "new" and counts, for both families of screens.
#pragma once

#include <memory>
#include <string_view>

#include "engine/canvas/canvas_element.h"
#include "game/base/view/tween_utils.h"
#include "game/ui/widgets/numbers/bitmap_font_display.h"
#include "game/ui/widgets/views/view.h"

namespace game {

// --- Vector screens

// A view that can pulse. All that do, do it in step: the value follows the time since the program began.
class BlinkView : public AppDisplayObjectContainer {
 public:
  static constexpr float DEFAULT_BLINK_ALPHA_SPEED = 3;
  using AppDisplayObjectContainer::AppDisplayObjectContainer;

  static float GetBlinkValue(float speed, float min, float distance);
  void BlinkAlpha(float speed, float min, float distance);
  void StopBlinkAlpha();  // and whatever else moves the view itself
  void BlinkScale(float speed, float min, float distance);
  // Falls from one scale to the other, again and again.
  void BounceScale(std::function<void()> callback, float startTickSeconds, float tickSeconds, float from, float to);
  // These last until the clip's own listeners are removed.
  static void BlinkFrame(MovieClip& target);
  static void LoopFrame(MovieClip& target, float frameRate);
  void Destroy() override;
};

enum class NewIconType { CARD, NORMAL, CELL, LARGE };

class NewIcon : public BlinkView {
 public:
  explicit NewIcon(NewIconType type, bool blinkEnabled = true);
};

// A count that widens its badge, which is hidden at 0.
class BadgeNumberView : public AppDisplayObjectContainer {
 public:
  BadgeNumberView();
  void Update(int count);
  int GetCount() const { return count_->Num(); }

 private:
  std::shared_ptr<MovieClip> left_, right_, body_;
  std::shared_ptr<BitmapFontDisplay> count_;
};

// --- Canvas screens

// Fades what its object shows out and in again, for ever: its group, or else the first picture or text on it or below.
class RepeatingFade : public Component, public IRepeatingTween {
 public:
  static constexpr float FADE_TIME = 0.6f;  // one way

  // Together with all others of that key; without one it keeps its own time.
  void Start(std::string_view syncKey = {});
  void End();  // opaque from now on

  bool IsActive() const override { return true; }
  bool IsPlaying() const override { return isPlaying_; }
  bool IsTargetShown() const override { return Object().ActiveInHierarchy(); }
  float Duration() const override { return 2 * FADE_TIME; }
  float Position() const override;
  bool IsYoyoBackwards() const override { return false; }
  void Goto(float position) override;
  void Play() override;

 private:
  void OnUpdate() override;
  void Show(float alpha);

  // By which others know it; it ends with the component.
  std::shared_ptr<IRepeatingTween> self_{this, [](IRepeatingTween*) {}};
  bool isPlaying_ = false;
  double begin_ = 0;    // in game time, while it plays
  float position_ = 0;  // while it does not
};

// A mark on a canvas that pulses while it is shown.
class FadeBadge : public Component {
 public:
  void DoFade(std::string_view syncKey = {}) { Object().GetOrAddComponent<RepeatingFade>().Start(syncKey); }
  bool IsActive() const { return Object().ActiveSelf(); }
  void SetIsActive(bool isActive) { Object().SetActive(isActive); }
};

}  // namespace game

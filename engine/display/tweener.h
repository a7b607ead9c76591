// Moves the values of display objects over time.
//
//   AddTween(*plate, {.x = 40, .alpha = 1}, 0.3f, 0, "easeOutExpo")->OnComplete([this] { ShowText(); });
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string_view>

#include "engine/display/display_object.h"

namespace engine {

struct TweenValues {
  std::optional<float> x{}, y{}, scaleX{}, scaleY{}, rotation{}, alpha{};
  std::optional<Color> colorTransform{};
};

class DisplayTween : public std::enable_shared_from_this<DisplayTween> {
 public:
  // Each replaces the callback before and gives the tween back.
  std::shared_ptr<DisplayTween> OnStart(std::function<void()> callback);
  std::shared_ptr<DisplayTween> OnUpdate(std::function<void()> callback);
  std::shared_ptr<DisplayTween> OnComplete(std::function<void()> callback);
  bool IsComplete() const { return state_ == State::COMPLETE; }

 private:
  friend class Tweener;
  enum class State : uint8_t { WAITING, RUNNING, COMPLETE, REMOVED };

  DisplayObject* target_ = nullptr;  // removed before its target is gone
  TweenValues from_, to_;
  float time_ = 0, delay_ = 0, elapsed_ = 0;
  float (*curve_)(float, float, float) = nullptr;
  State state_ = State::WAITING;
  std::function<void()> onStart_, onUpdate_, onComplete_;
};

using TweenHandle = std::shared_ptr<DisplayTween>;

// Starts with the values that the target has after the delay and after OnStart. Of two tweens of one value the newer
// one wins. An unknown or empty transition is "easeOutExpo".
TweenHandle AddTween(DisplayObject& target, const TweenValues& values, float time, float delay = 0,
                     std::string_view transition = {});
// Ends all tweens of the object where they are, without callbacks.
void RemoveTweens(const DisplayObject& target);
bool HasTweens(const DisplayObject& target);
// One frame of every tween.
void StepTweens(float seconds);

}  // namespace engine

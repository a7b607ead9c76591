// Tells drags and swipes on a clip.
#pragma once

#include <functional>

#include "game/ui/widgets/buttons/swf_button.h"

namespace game {

enum class GestureType {
  UNKNOWN = 0,
  TOUCH_BEGAN = 1,
  TOUCH_END = 2,
  SWIPE_TO_LEFT = 3,
  SWIPE_TO_RIGHT = 4,
  SWIPE_TO_UP = 5,
  SWIPE_TO_DOWN = 6,
  MOVING_FINGER = 7,
};

enum class SwipeDirection { UNDETECTED, VERTICAL, HORIZONTAL };

GestureType GestureOfRelease(Vector2 way);  // in pixels, y downwards

class SwipeRecognizerSwf : public UIControl {
 public:
  // With the way from where the finger began.
  using SwipeCallback = std::function<void(SwipeRecognizerSwf&, Vector2 way, GestureType)>;

  explicit SwipeRecognizerSwf(DisplayObjectContainer& asset, SwipeCallback swipeCallback = nullptr);
  static float SWIPE_DISTANCE();  // that far it must go, from the beginning to the end

  void SetSwipeCallback(SwipeCallback callback) { swipeCallback_ = std::move(callback); }
  void SetEndDragCallback(std::function<void()> callback) { endDragCallback_ = std::move(callback); }
  bool IsVerticalSwipe() const { return direction_ == SwipeDirection::VERTICAL; }  // the present drag
  Vector2 TouchBeganPosition() const { return start_; }                            // a stage point
  void Destroy() override;

 private:
  void Begin(Vector2 point);
  void Move(Vector2 point);
  void End(Vector2 point);
  void Tell(Vector2 way, GestureType gesture);

  bool isTouched_ = false;
  Vector2 start_;
  SwipeDirection direction_ = SwipeDirection::UNDETECTED;
  SwipeCallback swipeCallback_;
  std::function<void()> endDragCallback_;
};

}  // namespace game

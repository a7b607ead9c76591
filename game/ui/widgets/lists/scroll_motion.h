// How a list moves: it follows the finger, coasts when it is let go, and settles where it was pulled past an end.
// Positions are those of the content's upper edge; y grows downwards, speeds are per frame.
#pragma once

namespace game {

struct ScrollRange {
  float top = 0;  // the position that shows the beginning: the highest
  float end = 0;  // the one that shows the end
  float length = 0, visibleShare = 1;
  bool isRequired = false;  // the content is longer than what is seen of it

  ScrollRange() = default;
  ScrollRange(float viewHeight, float contentHeight, float paddingTop, float paddingBottom);

  float Hidden() const { return top - end; }
  float Clamp(float y) const;
  float ShareOf(float y) const { return Hidden() > 0 ? (top - y) / Hidden() : 0; }
  bool IsBeforeTop(float y) const { return y > top; }
  bool IsPastEnd(float y) const { return y < end; }
};

class ScrollMotion {
 public:
  static constexpr float VELOCITY_COEFFICIENT = 4;    // of a drag step when it becomes speed
  static constexpr float BOUNCE_COEFFICIENT = 0.75f;  // of the way back that is made in a frame
  static constexpr float STANDARD_ACCEL = 0.9f;       // of the speed that is left after a frame
  static constexpr float MIN_VELOCITY = 6;            // slower than that it settles

  bool isMoving = false;

  void Press(float pointerY);
  float Drag(const ScrollRange& range, float y, float pointerY);  // each gives the new position
  float Step(const ScrollRange& range, float y);
  void Release() { isPressed_ = false; }
  void Push(float distance);                  // as a drag step of that length does
  void StopCoasting() { acceleration_ = 0; }  // with the next frame
  float Velocity() const { return velocity_; }

 private:
  float Coast(const ScrollRange& range, float y);
  float Settle(const ScrollRange& range, float y);

  bool isPressed_ = false, isDownwards_ = false;
  float velocity_ = 0, acceleration_ = STANDARD_ACCEL, pointerY_ = 0;
};

}  // namespace game

/*
 * Turns drags into positions and, after the release, lets the content coast or settle frame by
 * frame. While pressed, Step leaves the position alone; isMoving goes false at rest, which tells
 * the owner that no more steps are needed.
 */
#include "game/ui/widgets/lists/scroll_motion.h"

#include <algorithm>
#include <cmath>

namespace game {

// A view of 600, content of 1000 and paddings 20 and 10 give top 20, end -410 and length 1030.
// Content that fits gets end equal to top, so Clamp allows one position.
ScrollRange::ScrollRange(float viewHeight, float contentHeight, float paddingTop, float paddingBottom)
    : top(paddingTop),
      end(viewHeight - contentHeight - paddingBottom),
      length(contentHeight + paddingBottom + paddingTop),
      isRequired(viewHeight < length) {
  if (isRequired)
    visibleShare = viewHeight / length;
  else
    end = top;
}

float ScrollRange::Clamp(float y) const {
  return y > top ? top : std::max(y, end);
}

void ScrollMotion::Press(float pointerY) {
  isPressed_ = true;
  pointerY_ = pointerY;
  acceleration_ = STANDARD_ACCEL;
}

float ScrollMotion::Drag(const ScrollRange& range, float y, float pointerY) {
  // Starts from the present pointer, so the way covered before the drag began causes no jump.
  if (!isMoving) pointerY_ = pointerY;
  isMoving = true;
  const float step = pointerY - pointerY_;
  pointerY_ = pointerY;
  Push(step);
  return y + (range.IsBeforeTop(y) || range.IsPastEnd(y) ? step * 0.2f : step);
}

void ScrollMotion::Push(float distance) {
  const bool isDownwards = distance > 0;
  const float kept = isDownwards == isDownwards_ ? velocity_ : 0;  // flicks add up until one turns back
  isDownwards_ = isDownwards;
  // Two steps of 20 give 32, then (80 + 32) * 0.4 = 44.8. Steps under 10 add nothing, so slow
  // dragging lets the speed fade.
  velocity_ = ((std::abs(distance) < 10 ? 0 : distance * VELOCITY_COEFFICIENT) + kept) * 0.4f;
}

float ScrollMotion::Step(const ScrollRange& range, float y) {
  if (isPressed_) return y;
  const float next = std::abs(velocity_) <= MIN_VELOCITY ? Settle(range, y) : Coast(range, y);
  if (velocity_ == 0 && next == y) isMoving = false;
  return next;
}

float ScrollMotion::Settle(const ScrollRange& range, float y) {
  velocity_ = 0;
  float home = 0;
  if (!range.isRequired || range.IsBeforeTop(y))
    home = range.top;
  else if (range.IsPastEnd(y))
    home = range.end;
  else if (std::abs(y) >= 2)
    return y;
  else
    return isMoving = false, home;
  // From 100 towards 20 it passes 40 and 25; 21.25 is within 2, so it snaps to 20.
  y += (home - y) * BOUNCE_COEFFICIENT;
  if (std::abs(y - home) >= 2) return y;
  isMoving = false;
  return home;
}

float ScrollMotion::Coast(const ScrollRange& range, float y) {
  if (range.IsBeforeTop(y) || range.IsPastEnd(y)) {
    acceleration_ = 0.1f;
    // Gives 0.6 either way, below MIN_VELOCITY, so the next step settles.
    velocity_ = (velocity_ > 0 ? MIN_VELOCITY : -MIN_VELOCITY) * acceleration_;
  } else {
    velocity_ *= acceleration_;
  }
  return y + velocity_;
}

}  // namespace game

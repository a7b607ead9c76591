// Content that is larger than the window through which it is seen.
#pragma once

#include "engine/canvas/pointer.h"
#include "engine/run/signal.h"

namespace engine {

class ScrollRect : public Component, public PointerReceiver {
 public:
  Handle<CanvasRect> content;
  Handle<CanvasRect> viewport;                          // has a CanvasClip
  Handle<CanvasRect> horizontalHandle, verticalHandle;  // of the bars; they are sized within their parents
  bool horizontal = false, vertical = true;
  bool isElastic = true;  // springs back at the ends; otherwise nothing holds the content
  bool inertia = true;
  Vector2 velocity;       // units a second
  float leastHandle = 0;  // share of its bar that a handle fills at least
  Signal onValueChanged;  // the position is another one

  // 0 is the left or lower end, 1 the right or upper one.
  Vector2 NormalizedPosition() const;
  void SetNormalizedPosition(Vector2 position);
  void StandStill();  // how the content came to where it is gives it no speed

  bool Takes(PointerEvent::Kind kind) const override;
  bool Follows(Vector2 way) const override { return IsAcross(way) ? horizontal : vertical; }
  void OnPointer(const PointerEvent& event) override;
  void CopyFrom(const ScrollRect& original, const Copies& copies);

 protected:
  virtual void OnBeginDrag(const PointerEvent& event);
  virtual void OnDrag(const PointerEvent& event);
  virtual void OnEndDrag(const PointerEvent& event);
  void OnLateUpdate() override;
  void OnDisable() override;  // lets go of the content

 private:
  struct Span {
    float low, high;                                                // of the content, in the viewport's coordinates
    float from, until;                                              // of the viewport
    float Hidden() const { return (high - low) - (until - from); }  // how far the content can be moved
  };
  void OnWheel(const PointerEvent& event);
  Span Horizontal() const;
  Span Vertical() const;
  Vector2 WayBack() const;  // to where the content fills the viewport
  void Move(Vector2 way);
  void ShowBars() const;

  bool isDragging_ = false;
  Vector2 before_;  // the content's position in the last frame
  Vector2 reportedPlace_, reportedShare_{-1, -1};
};

// A viewport that fills the object and a content at its top, as wide as the viewport.
ScrollRect& AddScrollRect(SceneObject& object);

}  // namespace engine

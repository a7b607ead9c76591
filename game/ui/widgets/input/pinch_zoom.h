// A large picture that is moved with one finger, zoomed with two or by a wheel, and zoomed in and out by a double tap.
//
// Both components stand on one object. The content of the scroll view is moved and scaled at once and holds no picture;
// the target follows it smoothly and does.
#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "engine/canvas/scroll_rect.h"
#include "game/base/names.h"

namespace game {

class ScrollRectForPinchZoom : public ScrollRect {
 public:
  float targetScale = 0;  // the content takes it in the next frame; 0: it stays as it is
  std::function<void(float scale)> onScale;
  std::function<void()> onBeginMove;
  std::function<void(Vector2 position, float scale)> onEndMove;  // once all fingers are lifted

  void BeginMove();  // by whoever scales it
  void OnPointer(const PointerEvent& event) override;

 private:
  void OnBeginDrag(const PointerEvent& event) override;
  void OnDrag(const PointerEvent& event) override;
  void OnEndDrag(const PointerEvent& event) override;
  void OnLateUpdate() override;
  void OnDisable() override;

  int fingers_ = 0;
  bool hasMoved_ = false;
};

class PinchZoom : public Component, public PointerReceiver {
 public:
  Handle<CanvasRect> Target;     // what follows the content
  Handle<CanvasRect> PivotRect;  // where fingers are measured, in shares of it
  float minScale = 1, maxScale = 1;
  float screenScaleUnit = 1;  // inches that the fingers part for each 1 of scale
  float elasticity = 0;       // seconds in which the target follows once the fingers are lifted
  bool doubleTapEnabled = true;

  void Reset(std::optional<float> scale = std::nullopt);  // for each new picture
  ScrollRectForPinchZoom* scrollRect() const { return scroll_.Get(); }

  // The rectangle stays where it is seen.
  static void SetPivot(CanvasRect& rectangle, Vector2 pivot);
  // Where a screen point lies in the rectangle: 0 to 1 from its lower left corner.
  static Vector2 ScreenPointToNormalized(CanvasRect& rectangle, const Camera& camera, Vector2 screenPoint);

  bool Takes(PointerEvent::Kind kind) const override;
  void OnPointer(const PointerEvent& event) override;
  void CopyFrom(const PinchZoom& original, const Copies& copies);

 private:
  struct Finger {
    int64_t id;
    Vector2 position;
    Camera* camera;
  };
  void OnStart() override;
  void OnLateUpdate() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnFingersChanged(const PointerEvent& event);
  void OnPinch();
  void OnWheel(const PointerEvent& event);
  void OnTap(const PointerEvent& event);
  void SetContentPivot(Vector2 pivot);
  void Rest();
  Vector2 Middle() const;       // of the first two fingers, on the screen
  Vector2 MiddleLocal() const;  // in the viewport
  float Spread() const;         // between them, in inches
  CanvasRect& Content() const { return *scroll_->content; }

  Handle<ScrollRectForPinchZoom> scroll_;
  Subscription takingFingers_;
  Vector2 originalPivot_;
  std::vector<Finger> fingers_;  // in the order in which they began to move
  Vector2 startTouch_, startPosition_;
  float startSpread_ = 0, startScale_ = 1;
  double lastTap_ = -1, lastDoubleTap_ = -1;  // seconds
  int64_t lastFinger_ = -1;
  Vector2 velocity_, scaleVelocity_;
};

}  // namespace game

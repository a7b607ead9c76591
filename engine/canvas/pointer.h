// Fingers and the mouse on canvases.
#pragma once

#include <cmath>
#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "engine/canvas/canvas.h"
#include "engine/draw/input.h"

namespace engine {

struct PointerEvent {
  enum class Kind : uint8_t { ENTER, EXIT, DOWN, UP, CLICK, POTENTIAL_DRAG, BEGIN_DRAG, DRAG, END_DRAG, WHEEL };

  Kind kind = Kind::ENTER;
  int64_t pointerId = 0;
  Vector2 position, delta, pressPosition;  // pixels from the screen's lower left corner
  Camera* pressCamera = nullptr;
  double pressTime = 0, clickTime = 0;  // when it was pressed and released, in real time
  TouchPhase phase = TouchPhase::Began;
};

inline bool IsAcross(Vector2 way) {
  return std::abs(way.x) > std::abs(way.y);
}

// A component that wants pointer events. Each goes to the nearest object, from the one that was hit upwards, that takes
// its kind; entering, leaving and a press that may become a drag are told to all of them. A drag is for the nearest
// that follows the finger that way: one along a list belongs to the list, whatever lies under the finger.
class PointerReceiver {
 public:
  virtual ~PointerReceiver() = default;
  virtual bool Takes(PointerEvent::Kind kind) const = 0;
  virtual bool Follows(Vector2 /*way*/) const { return true; }
  virtual void OnPointer(const PointerEvent& event) = 0;
};

// Tells the canvases about touches. A release brings up, click, end of drag and exit, in this order; a drag that
// another object than the pressed one takes leaves no click.
class CanvasPointers {
 public:
  static constexpr float DRAG_THRESHOLD = 10;  // pixels

  // False when no canvas of this camera is there. What a canvas has taken goes on to the same one until it is released.
  bool Begin(const Touch& touch, Camera& camera);
  // Every later phase of a touch that a canvas has taken; false for others.
  bool Continue(const Touch& touch);

  // The wheel has turned over this element, for a way of `event.delta` pixels.
  static void Roll(CanvasElement& hit, PointerEvent event);

  // The topmost element at that place on any canvas of the camera.
  static CanvasElement* Hit(Camera& camera, Vector2 screen);

 private:
  struct Pointer {
    int64_t finger;
    Handle<Camera> camera;
    PointerEvent event;
    std::vector<ObjectRef> entered;
    ObjectRef press, click, drag;  // who took the press, whom a click would go to, and who is being dragged
    bool isDragging = false;
  };
  void Enter(Pointer& pointer, SceneObject* hit);
  static void BeginDrag(Pointer& pointer);

  std::vector<std::unique_ptr<Pointer>> pointers_;
};

}  // namespace engine

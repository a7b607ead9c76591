// Touches on display objects, and the one place that passes touches on.
//
//   auto& trigger = DisplayObjectEventTrigger::Register(*clip);
//   trigger.AddListener(PointerEvent::Kind::DRAG, [view = Handle<Knob>(this)](const PointerEvent& event) {
//     if (view) view->MoveTo(DisplayObjectRaycaster::GetMousePosition(event));
//   });
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/canvas/pointer.h"
#include "engine/display/display_object.h"
#include "engine/run/component.h"
#include "engine/run/signal.h"
#include "game/base/names.h"

namespace game {

// The listeners of one display object. What happens to it is told to them in the order in which they were added, then
// to those of its registered ancestors, the nearest first: a press on a button in a scroll view reaches both.
class DisplayObjectEventTrigger {
 public:
  using Listener = std::function<void(const PointerEvent&)>;

  // The one that the object has already, listeners and all, or a new one. It stays where it is as long as the object.
  static DisplayObjectEventTrigger& Register(DisplayObject& target);
  static void Unregister(const DisplayObject& target);  // removes all listeners, whoever added them
  static void UnregisterAll();
  static bool IsRegistered(const DisplayObject& target) { return GetActiveTrigger(target) != nullptr; }
  static DisplayObjectEventTrigger* GetActiveTrigger(const DisplayObject& target);  // null when it is not registered

  void AddListener(PointerEvent::Kind eventID, Listener action);
  // At the press and once in every frame until the release, each time with the event of the press.
  void OnUpdatePointerDown(Listener action);
  void RemoveListeners();
  bool Takes(PointerEvent::Kind kind) const;  // somebody listens

  DisplayObject* Target() const { return target_.Get(); }
  Handle<DisplayObject> RaycastTarget;  // what the finger was last found on: the target or something in it

  // Tells the listeners of the object and of its ancestors.
  static void Send(DisplayObject& target, const PointerEvent& event);

 private:
  struct Entry {
    bool isHold;
    PointerEvent::Kind kind;
    std::shared_ptr<const Listener> action;
  };
  static Steps Hold(Handle<DisplayObject> target, PointerEvent event);
  void Tell(const PointerEvent& event, bool isHold);
  void Receive(const PointerEvent& event);

  Handle<DisplayObject> target_;
  bool isRegistered_ = false;
  std::vector<Entry> listeners_;
  int removals_ = 0;
  RoutineHandle hold_;
};

namespace DisplayObjectRaycaster {

Vector2 GetMousePosition(const PointerEvent& event);  // on the stage: y down
DisplayObject* ObjectUnderEventPosition();            // what the last touch was found on; null when it is gone

}  // namespace DisplayObjectRaycaster

// Passes touches on: each goes to the highest camera that has a canvas element or a display object there, and stays
// with that one until it is released. Scenes may each bring one of these; the first is kept, and later ones go away
// with their object. While it is disabled no new touch is taken.
//
// The second half of a double click presses nothing that has come with a new screen, or back from under an alert, for
// nobody has seen it yet. Whoever clicks elsewhere, or later, is heard.
class UniqueEventSystem : public Component {
 public:
  UniqueEventSystem();
  ~UniqueEventSystem() override;

  static void NoteNewScreen();

 private:
  struct Finger;
  void OnCreate() override;
  struct Press {
    double time = -1;
    Vector2 position;
    const void* target = nullptr;  // only to be compared
  };
  void Step();
  bool IsMeantForOther(const Touch& touch);
  void Roll(float lines, Vector2 position);
  bool Begin(const Touch& touch, Camera& camera);
  bool Continue(const Touch& touch);

  CanvasPointers canvases_;
  std::vector<std::shared_ptr<Finger>> fingers_;
  Press lastPress_;
  double newScreenTime_ = 0;
  Subscription input_;
};

}  // namespace game

// Components: what scene objects do.
//
//   class Blink : public Component {
//    public:
//     float interval = 0.5f;
//     ObjectRef lamp;
//     void CopyFrom(const Blink& original, const Copies& copies) {  // what a copy of the object takes over
//       interval = original.interval;
//       lamp = copies(original.lamp);
//     }
//
//    private:
//     void OnStart() override { StartRoutine(Run()); }
//     Steps Run();
//   };
#pragma once

#include <functional>
#include <memory>

#include "engine/run/object.h"
#include "engine/run/routine.h"

namespace engine {

template <class T>
class Task;

class Component : public EngineObject {
 public:
  Component();
  ~Component() override;

  SceneObject& Object() const { return *object_; }
  Transform& GetTransform() const { return object_->transform; }
  bool IsEnabled() const { return isEnabled_; }
  void SetEnabled(bool enabled);
  bool IsActiveAndEnabled() const { return isEnabled_ && object_->ActiveInHierarchy(); }

  // Runs the first step at once, on inactive objects too, then one step per frame. The routine ends with the component
  // and when its object is deactivated; disabling the component alone does not stop it.
  RoutineHandle StartRoutine(Steps steps);
  void StopRoutine(const RoutineHandle& routine);
  void StopRoutine(const Steps& steps);  // by what it was started with
  void StopAllRoutines();

  // Lets the task run, at most as long as the component. Its error is reported.
  void RunTask(Task<void> task);
  // In game time; dropped with the component.
  void CallLater(float seconds, std::function<void()> call);
  // Cancelled when the component is destroyed, even if it never was active.
  CancellationToken DestroyToken();
  // Destroys this component alone, at the end of the frame.
  void RemoveFromObject();
  void RemoveFromObjectNow();

 protected:
  // In this order. Created: within the call that adds or copies the component if its object is active, else when that
  // first becomes active. Enabled: directly after, and at every later activation. Started: before the first update.
  // What a hook throws is reported, and the others go on.
  virtual void OnCreate() {}
  virtual void OnEnable() {}
  virtual void OnStart() {}
  virtual void OnFixedUpdate() { lacks_ |= FIXED_UPDATE; }  // every 0.02 s of game time
  virtual void OnUpdate() { lacks_ |= UPDATE; }
  virtual void OnLateUpdate() { lacks_ |= LATE_UPDATE; }
  virtual void OnDisable() {}
  virtual void OnDestroy() {}  // only if it was created

  virtual void OnPause(bool) {}
  virtual void OnFocus(bool) {}
  virtual void OnQuit() {}

 private:
  friend class World;
  friend class SceneObject;
  friend class RoutineHost;
  struct Owned;  // its routines, tasks and token: most have none

  SceneObject* object_ = nullptr;
  const ComponentKind* kind_ = nullptr;
  bool isEnabled_ = true;
  enum class Life : unsigned char { NEW, CREATING, CREATED, ENDING, GONE } life_ = Life::NEW;
  bool isOn_ = false;  // between the enabled and the disabled hook
  bool isStarted_ = false;
  // Most components lack most hooks of a frame. Those say so when they are first called, and are not called again.
  enum FrameHook : unsigned char { FIXED_UPDATE = 1, UPDATE = 2, LATE_UPDATE = 4 };
  unsigned char lacks_ = 0;
  size_t placeInWorld_ = 0;
  std::unique_ptr<Owned> owned_;
};

}  // namespace engine

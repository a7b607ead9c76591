// What the frame loop is made of. For the sources of this folder alone.
#pragma once

#include <deque>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/run/component.h"
#include "engine/run/frame_loop.h"
#include "engine/run/scene.h"
#include "engine/run/task.h"
#include "engine/run/time.h"
#include "engine/run/workers.h"

namespace engine {

// What most components have nothing of.
struct Component::Owned {
  std::vector<RoutineHandle> routines;
  bool hasTasks = false;
  std::optional<CancellationSource> destroyed;
};

// Steps the routines, in the order in which they were started.
class RoutineHost {
 public:
  using Ended = std::function<void(const std::exception_ptr&)>;
  // Who asks to hear of the end gets the error too, which is otherwise reported.
  RoutineHandle Start(Component* owner, Steps steps, Ended ended = {});
  void Stop(const RoutineHandle& routine);
  void Clear();
  void RunFrame();
  void RunEndOfFrame();

 private:
  // Stands beside the routine so that sleepers are passed over without touching them.
  struct Place {
    FrameTime::Microseconds wakeAt;
    int64_t steppedIn;  // the frame
    RoutineHandle routine;
  };

  static std::vector<RoutineHandle>& RoutinesOf(Component& owner);
  void Step(const RoutineHandle& routine);
  void End(const RoutineHandle& routine, const std::exception_ptr& error = nullptr);
  // Takes it out of everything; returns who waited for it.
  std::vector<std::weak_ptr<RunningRoutine>> Remove(const RoutineHandle& routine);

  std::vector<Place> places_;
  size_t emptyPlaces_ = 0;
};

// Delayed calls, and the tasks that nobody else holds.
class TaskHost {
 public:
  // Not before the next frame, and not before that much game time has passed. Kept as long as the owner, if it has one.
  void CallLater(float seconds, std::function<void()> call);
  void Run(Component* owner, Task<> task);
  void DropTasksOf(const Component& owner);
  void RunFrame();
  void Clear();

 private:
  struct Call {
    int64_t madeIn;  // the frame
    std::function<void()> run;
  };
  struct Running {
    const Component* owner;
    Task<> task;
  };
  template <class Test>
  std::vector<Running> TakeTasks(Test test);

  std::multimap<FrameTime::Microseconds, Call> calls_;  // by the time they are due
  std::vector<Running> tasks_;
};

// All scenes with their objects, and the hooks of their components.
class World {
 public:
  World();
  ~World();

  SceneObject& Create(std::string name, SceneObject* parent, bool isTemplate);
  SceneObject& Clone(const SceneObject& original, SceneObject* parent);
  void Move(SceneObject& object, SceneObject* parent, bool keepWorldPose);
  void KeepAcrossLoads(SceneObject& object);
  void Attach(SceneObject& object, std::unique_ptr<Component> component, const ComponentKind& kind);

  // Bring the object with everything below it, or one component, into the state that its flags ask for.
  void Refresh(SceneObject& object);
  void Refresh(Component& component);

  void DestroyLater(EngineObject& target, float seconds);
  void Destroy(SceneObject& object) { Destroy(std::vector<SceneObject*>{&object}); }
  void Destroy(Component& component);

  void RunStarts();
  void RunFixedUpdates();
  void RunUpdates();
  void RunLateUpdates();
  void TellPause(bool isPaused);
  void TellFocus(bool isFocused);
  void TellQuit();
  void RunDestructions();
  void RunSceneChanges();
  void Clear();

  Scenes scenes{*this};

 private:
  friend class Scenes;
  enum class Change { LOAD_SINGLE, LOAD_ADDITIVE, UNLOAD };
  struct SceneChange {
    Change change;
    std::string name;
    std::shared_ptr<TaskState> operation;
  };
  struct Doomed {
    Handle<EngineObject> target;
    FrameTime::Microseconds at;
  };

  struct Created {
    Component* component;  // null when it has gone
    unsigned char lacks = 0;
  };

  void RunHook(void (Component::*hook)(), Component::FrameHook kind);  // of every component that is on and has started
  template <class Call>
  void TellAll(Call call);  // every component that was created
  void Destroy(std::vector<SceneObject*> roots);
  void Release(Component& component);
  void Insert(SceneObject& object, SceneObject* parent, Scene& scene);
  void Remove(SceneObject& object);
  std::unique_ptr<SceneObject> CopyTree(const SceneObject& original, Copies& copies);
  std::shared_ptr<AsyncOperation> Ask(Change change, std::string_view name);
  void Load(const std::string& name, bool isSingle);
  void Unload(const std::string& name);
  void Unload(size_t first, size_t end);

  std::map<std::string, std::function<void()>, std::less<>> builders_;
  std::deque<SceneChange> changes_;
  std::vector<std::unique_ptr<Scene>> scenes_;  // the first holds what is kept
  Scene templates_{"templates"};
  Scene* active_ = nullptr;

  std::vector<Created> created_;  // in order
  size_t gone_ = 0;
  std::vector<Handle<Component>> toStart_;
  std::vector<Doomed> doomed_;
  // Destroyed, yet somewhere up the call stack their own functions may still run.
  std::vector<std::unique_ptr<EngineObject>> graves_;
  std::vector<std::unique_ptr<Scene>> sceneGraves_;
};

struct FrameLoop::Parts {
  explicit Parts(int workerThreads) : workers(workerThreads, mainThread) {}

  FrameTime time;
  std::vector<std::shared_ptr<void>> services;  // what they keep
  RoutineHost routines;
  TaskHost tasks;
  World world;
  std::shared_ptr<HandOver> mainThread = std::make_shared<HandOver>();
  Workers workers;
  Signal input, animate, render;
  FrameTime::Microseconds fixedRest = 0;
  bool isInFrame = false;
  bool isPaused = false, wantsPause = false;
  bool isFocused = true, wantsFocus = true;
  bool wantsQuit = false, hasQuit = false;
};

// Of the running frame loop; throws when there is none.
FrameLoop::Parts& LoopParts();

}  // namespace engine

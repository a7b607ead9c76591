// Routines: work that is advanced one step per frame.
//
//   Steps Banner::Appear() {
//     SetVisible(true);
//     co_yield NEXT_FRAME;
//     co_yield WaitForSeconds(0.5f);
//     co_yield caption_->Appear();  // goes on when that has ended
//   }
//
// A component runs it with StartRoutine. Never write a brace after co_yield: g++ 12 destroys lambdas and brace-built
// values in such an expression twice, so name them first. A lambda that captures and co_yields is handed to StepsOf.
#pragma once

#include <concepts>
#include <coroutine>
#include <cstdint>
#include <exception>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

namespace engine {

class Component;
class Enumerator;
// What a function returns that describes work in steps, be it a coroutine or an object made of others.
using Steps = std::shared_ptr<Enumerator>;

enum FrameWait : uint8_t { NEXT_FRAME, END_OF_FRAME };

// In game time.
struct WaitForSeconds {
  explicit constexpr WaitForSeconds(float duration) : seconds(duration) {}
  float seconds;
};

// What a step hands up: how long its host leaves it alone.
class Yield {
 public:
  enum class Kind : uint8_t { NEXT_FRAME, END_OF_FRAME, SECONDS, STEPS };

  Yield(FrameWait wait = NEXT_FRAME) : kind_(wait == NEXT_FRAME ? Kind::NEXT_FRAME : Kind::END_OF_FRAME) {}
  Yield(WaitForSeconds wait) : kind_(Kind::SECONDS), seconds_(wait.seconds) {}
  // Until these have ended: steps, an operation, or the handle of a running routine. None waits for the next frame.
  template <std::derived_from<Enumerator> T>
  Yield(std::shared_ptr<T> steps) : kind_(steps ? Kind::STEPS : Kind::NEXT_FRAME), steps_(std::move(steps)) {}

  Kind What() const { return kind_; }
  float Seconds() const { return seconds_; }
  const Steps& Nested() const { return steps_; }

 private:
  Kind kind_ = Kind::NEXT_FRAME;
  float seconds_ = 0;
  Steps steps_;
};

// Anything that can be advanced step by step. Coroutines become one by themselves; other classes derive from it.
class Enumerator {
 public:
  Enumerator() = default;
  Enumerator(const Enumerator&) = delete;
  Enumerator& operator=(const Enumerator&) = delete;
  virtual ~Enumerator() = default;
  // One step; true while there is more to do. After the end it answers false for ever.
  virtual bool MoveNext() = 0;
  // What the last step handed up; read only after a step that answered true.
  virtual Yield Current() const { return NEXT_FRAME; }
};

// Work that goes on elsewhere, such as a load. Asked once per frame by whoever waits for it.
class AsyncOperation : public Enumerator {
 public:
  virtual bool IsDone() = 0;
  virtual float Progress() { return IsDone() ? 1.0f : 0.0f; }
  bool MoveNext() final { return !IsDone(); }
};

// A routine that is being run; done with its last step, when it is stopped, and when its component ends.
class RunningRoutine final : public AsyncOperation {
 public:
  bool IsDone() override { return isDone_; }
  bool WasStartedWith(const Steps& steps) const { return steps_ == steps; }

 private:
  friend class RoutineHost;
  bool isDone_ = false;
  Component* owner_ = nullptr;
  size_t placeAtOwner_ = 0, placeAtHost_ = 0;
  Steps steps_;                // what it was started with
  std::vector<Steps> nested_;  // what it waits for step by step, the innermost last
  std::vector<std::weak_ptr<RunningRoutine>> waiting_;
  std::function<void(const std::exception_ptr&)> ended_;  // who hears of the end, and of the error if there was one
};
using RoutineHandle = std::shared_ptr<RunningRoutine>;

// The steps of a lambda, which is kept as long as they are: a bare coroutine lambda loses its captures.
Steps StepsOf(std::function<Steps()> function);

class StepsPromise {
 public:
  Steps get_return_object();
  std::suspend_always initial_suspend() noexcept { return {}; }
  std::suspend_always final_suspend() noexcept { return {}; }
  template <class T>
  std::suspend_always yield_value(T&& value) {
    current_ = Yield(std::forward<T>(value));
    return {};
  }
  void return_void() {}
  void unhandled_exception() { error_ = std::current_exception(); }
  void await_transform() = delete;  // a routine yields; a Task awaits

 private:
  friend class CoroutineSteps;
  Yield current_;
  std::exception_ptr error_;
};

}  // namespace engine

template <class... Arguments>
struct std::coroutine_traits<engine::Steps, Arguments...> {
  using promise_type = engine::StepsPromise;
};

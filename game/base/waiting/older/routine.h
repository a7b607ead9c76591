// The older way to compose steps, in which screens appear and servers are asked. Unlike Routine2: the next member
// starts only when the one before has ended, an action takes two steps, and errors go no further than the routine.
#pragma once

#include <cstddef>
#include <deque>
#include <exception>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "engine/run/routine.h"
#include "game/base/names.h"

namespace game {

class Tween;
class Routine;
using RoutinePtr = std::shared_ptr<Routine>;

class Routine : public Enumerator {
 public:
  static RoutinePtr Serial(std::vector<Steps> routines);
  static RoutinePtr Parallel(std::vector<Steps> routines);
  static RoutinePtr Then(float delay, std::vector<Steps> routines);
  template <std::convertible_to<Steps>... T>
  static RoutinePtr Serial(T&&... routines) {
    return Serial(std::vector<Steps>{Steps(std::forward<T>(routines))...});
  }
  template <std::convertible_to<Steps>... T>
  static RoutinePtr Parallel(T&&... routines) {
    return Parallel(std::vector<Steps>{Steps(std::forward<T>(routines))...});
  }
  template <std::convertible_to<Steps>... T>
  static RoutinePtr Then(float delay, T&&... routines) {
    return Then(delay, std::vector<Steps>{Steps(std::forward<T>(routines))...});
  }
  static RoutinePtr Empty() { return Serial(); }
  static RoutinePtr Func(std::function<void()> action);
  static RoutinePtr Wait(float seconds);  // of real time
  static RoutinePtr Lazy(std::function<Steps()> factory);
  static RoutinePtr Tween(std::shared_ptr<game::Tween> tween);
  // Each starts when the one before has ended, or earlier by a Tween::TimeSlide between them. Shifts their delays.
  static RoutinePtr SerialTween(const std::vector<std::shared_ptr<game::Tween>>& tweens);

  virtual void Add(Steps) {}                                 // at the end
  virtual void UnShift(Steps) {}                             // next
  virtual void Stop();                                       // with its members
  virtual bool IsEmpty() const { return members_.empty(); }  // whether nothing waits for its turn

  // Gets the errors of members instead of the crash reports.
  std::function<void(std::exception_ptr)> ErrorHandler;

 protected:
  void HandleError();

  bool isPlaying_ = true;
  std::deque<Steps> members_;
};

}  // namespace game

// Timed work composed of steps: one after another, side by side, overlapping, built only when reached.
//
//   EngineUtils::StartAsyncRoutine(Routine2::Serial(
//       Routine2::Parallel(Flip(pieces), Shake())->EndTime(0.7f),   // what follows starts after 0.7 s, run over or not
//       Routine2::Func([=] { ShowDamage(); }),
//       Routine2::Lazy([=] { return Count(model->HP()); })));       // built when reached, so it reads the HP of then
//
// A tree of routines is stepped as a whole, depth first in the order of its lists: a member that ends hands over to the
// next within the same step. What a member yields reaches the host only if every group above it is serial; inside a
// parallel group (hence in Lazy and EndTime too) it costs that member its step and delays nothing further.
#pragma once

#include <cstddef>
#include <exception>
#include <functional>
#include <iterator>
#include <memory>
#include <optional>
#include <utility>
#include <vector>

#include "engine/run/routine.h"
#include "game/base/names.h"

namespace game {

class Routine2;
using Routine2Ptr = std::shared_ptr<Routine2>;

template <class T>
concept StepsRange = requires(T& routines) {
  { *std::begin(routines) } -> std::convertible_to<Steps>;
};

// A plain routine around one enumerator. Stepped by one owner: its group or the host.
class Routine2 : public Enumerator, public std::enable_shared_from_this<Routine2> {
 public:
  explicit Routine2(Steps steps = nullptr) : steps_(std::move(steps)) {}

  static Routine2Ptr FromEnumerator(Steps steps) { return std::make_shared<Routine2>(std::move(steps)); }
  static const Routine2Ptr& Empty();  // one for all
  static Routine2Ptr Func(std::function<void()> action);
  static Routine2Ptr Wait(float seconds);  // of real time
  static Routine2Ptr WaitOneFrame();
  static Routine2Ptr Lazy(std::function<Steps()> factory);

  static Routine2Ptr Serial(std::vector<Steps> routines);
  static Routine2Ptr Parallel(std::vector<Steps> routines);
  static Routine2Ptr Then(float delay, std::vector<Steps> routines);  // Wait, then the others in series

  template <std::convertible_to<Steps>... T>
  static Routine2Ptr Serial(T&&... routines) {
    return Serial(std::vector<Steps>{Steps(std::forward<T>(routines))...});
  }
  template <std::convertible_to<Steps>... T>
  static Routine2Ptr Parallel(T&&... routines) {
    return Parallel(std::vector<Steps>{Steps(std::forward<T>(routines))...});
  }
  template <std::convertible_to<Steps>... T>
  static Routine2Ptr Then(float delay, T&&... routines) {
    return Then(delay, std::vector<Steps>{Steps(std::forward<T>(routines))...});
  }

  bool MoveNext() override;
  Yield Current() const override;

  // Ends it at once, members included, and runs the stop handler. Ending by itself never runs that.
  virtual void Stop();
  virtual bool IsEmpty() const { return !steps_; }  // ended, stopped, or never had anything to do
  virtual std::size_t Count() const { return 0; }

  // Whether a serial group still waits for this routine before it starts the next.
  virtual bool InTime() const { return !IsEmpty() && inTime_.value_or(true); }

  // Appends to a group; a plain routine, and a group that has ended or was stopped, ignore it.
  virtual void Add(Steps) {}

  // This routine beside a timer: in time for exactly these seconds of real time from its first step.
  Routine2Ptr EndTime(float seconds);
  // In time until all has ended, whatever the end times inside.
  virtual Routine2Ptr IgnoreChildrenEndTime() { return shared_from_this(); }

  // These return the routine to use: this one, or an empty one of its own in place of the shared `Empty`.
  Routine2Ptr OnStop(std::function<void()> handler);
  Routine2Ptr ErrorHandler(std::function<void(std::exception_ptr)> handler);

 protected:
  bool isRunning_ = true;
  std::optional<bool> inTime_;
  std::function<void(std::exception_ptr)> errorHandler_;

 private:
  Routine2Ptr Own();

  Steps steps_;
  std::function<void()> stopHandler_;
};

// The routines of a sequence as one; the sequence is walked at once.
template <StepsRange T>
Routine2Ptr ToSerialRoutine(T&& routines) {
  std::vector<Steps> members;
  for (auto&& routine : routines) members.push_back(routine);
  return Routine2::Serial(std::move(members));
}
template <StepsRange T>
Routine2Ptr ToParallelRoutine(T&& routines) {
  std::vector<Steps> members;
  for (auto&& routine : routines) members.push_back(routine);
  return Routine2::Parallel(std::move(members));
}
Routine2Ptr ToRoutine(Steps steps);  // itself if it is one already

}  // namespace game

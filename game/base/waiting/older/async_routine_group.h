// A scheduler of independent routines that is itself one: each of its steps advances every queued routine once.
//
// A routine that yields seconds, an operation, a running routine or nested steps rests until that is over and goes on
// in the very step in which it is. Seconds count by the wall clock, whatever the game's speed.
#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "engine/run/routine.h"
#include "game/base/names.h"

namespace game {

class AsyncRoutineGroup : public Enumerator, public std::enable_shared_from_this<AsyncRoutineGroup> {
 public:
  using Ptr = std::shared_ptr<AsyncRoutineGroup>;

  template <std::convertible_to<Steps>... T>
  static Ptr Create(T&&... routines) {
    return Create(std::vector<Steps>{Steps(std::forward<T>(routines))...});
  }
  static Ptr Create(std::vector<Steps> routines);

  static Steps Empty();
  static Steps OneFrameDelay();
  static Steps Func(std::function<void()> action);  // ends in its second step
  static Steps WaitForSeconds(float seconds);       // two steps at least
  static Steps WaitForYieldInstruction(Yield wait);
  static Steps Lazy(std::function<Steps()> factory);
  static Steps Sequence(std::vector<Steps> routines);  // the next starts in the step in which one ends
  template <std::convertible_to<Steps>... T>
  static Steps Sequence(T&&... routines) {
    return Sequence(std::vector<Steps>{Steps(std::forward<T>(routines))...});
  }

  Ptr Add(std::vector<Steps> routines);      // beside the current work, from the next step on
  Ptr Next(std::vector<Steps> routines);     // a batch after all current work and the batches before
  Ptr Finally(std::vector<Steps> routines);  // the batch after everything else; replaces an earlier one
  template <std::convertible_to<Steps>... T>
  Ptr Add(T&&... routines) {
    return Add(std::vector<Steps>{Steps(std::forward<T>(routines))...});
  }
  template <std::convertible_to<Steps>... T>
  Ptr Next(T&&... routines) {
    return Next(std::vector<Steps>{Steps(std::forward<T>(routines))...});
  }
  template <std::convertible_to<Steps>... T>
  Ptr Finally(T&&... routines) {
    return Finally(std::vector<Steps>{Steps(std::forward<T>(routines))...});
  }

  void Abort();          // forgets all but the final batch
  bool HasTask() const;  // the final batch does not count
  bool IsPause() const { return isPause_; }
  void SetIsPause(bool isPause) { isPause_ = isPause; }

  // False once nothing is left; given new work, the group can be started again.
  bool MoveNext() override;

 private:
  class Nested;
  class Batch;

  void Consume(const Steps& routine);

  std::deque<Steps> active_, waiting_;  // what this step still has to advance, and what the next one will
  std::deque<Steps> next_;
  Steps finally_;
  bool isPause_ = false;
};

}  // namespace game

/*
 * Advances a queue of routines, one round per step. MoveNext swaps the waiting queue in, and
 * Consume steps a routine once and queues it again if it goes on. A routine that yielded seconds
 * or steps is wrapped in Nested, which takes its place in the queue until the wait is over. Later
 * batches are held in next_ and finally_ and are opened only when the waiting queue has run dry.
 */
#include "game/base/waiting/older/async_routine_group.h"

#include <optional>

#include "engine/run/time.h"

namespace game {
namespace {

class WallClockWait : public Enumerator {
 public:
  explicit WallClockWait(float seconds) : seconds_(seconds) {}
  bool MoveNext() override {
    double now = GameTime().UnixTime();
    // The clock starts at the first step, not at creation, and that step goes on even for 0
    // seconds.
    if (!begin_) {
      begin_ = now;
      return true;
    }
    // With a wait of 0.5, a start at 1000 and now at 1400, the difference gives 0.4 and the wait
    // goes on; at 1500 it ends.
    return static_cast<float>(FrameTime::ToMicroseconds((now - *begin_) / 1000)) / 1000000 < seconds_;
  }

 private:
  float seconds_;
  std::optional<double> begin_;
};

Steps ActInGroup(std::function<void()> action) {
  action();
  co_yield NEXT_FRAME;
}

Steps YieldOnce(Yield wait) {
  co_yield wait;
}

Steps MakeAndYield(std::function<Steps()> factory) {
  Steps made = factory();
  co_yield made;
}

Steps InTurn(std::vector<Steps> routines) {
  for (Steps& routine : routines) {
    while (routine->MoveNext()) {
      Yield wait = routine->Current();
      co_yield wait;
    }
    routine = nullptr;
  }
}

}  // namespace

// Runs what a routine yielded to its end, then the routine itself, in the same step.
class AsyncRoutineGroup::Nested : public Enumerator {
 public:
  Nested(AsyncRoutineGroup& group, Steps steps, Steps routine)
      : group_(group), steps_(std::move(steps)), routine_(std::move(routine)) {}
  bool MoveNext() override {
    if (steps_->MoveNext()) return true;
    // Consume queues the routine again by itself if it goes on, so this wrapper can end here.
    group_.Consume(routine_);
    return false;
  }
  // Forwarding the inner yield lets Consume wrap this wrapper in turn when the nested steps ask
  // for a wait.
  Yield Current() const override { return steps_->Current(); }

 private:
  AsyncRoutineGroup& group_;
  Steps steps_, routine_;
};

class AsyncRoutineGroup::Batch : public Enumerator {
 public:
  Batch(AsyncRoutineGroup& group, std::vector<Steps> routines) : group_(group), routines_(std::move(routines)) {}
  bool MoveNext() override {
    group_.Add(std::move(routines_));
    return false;
  }

 private:
  // The group owns its batches, so they refer back to it by plain reference; a shared pointer
  // would form a cycle.
  AsyncRoutineGroup& group_;
  std::vector<Steps> routines_;
};

AsyncRoutineGroup::Ptr AsyncRoutineGroup::Create(std::vector<Steps> routines) {
  return std::make_shared<AsyncRoutineGroup>()->Add(std::move(routines));
}

Steps AsyncRoutineGroup::Empty() {
  return InTurn({});
}
Steps AsyncRoutineGroup::OneFrameDelay() {
  return YieldOnce(NEXT_FRAME);
}
Steps AsyncRoutineGroup::Func(std::function<void()> action) {
  return ActInGroup(std::move(action));
}
Steps AsyncRoutineGroup::WaitForSeconds(float seconds) {
  return std::make_shared<WallClockWait>(seconds);
}
Steps AsyncRoutineGroup::WaitForYieldInstruction(Yield wait) {
  return YieldOnce(std::move(wait));
}
Steps AsyncRoutineGroup::Lazy(std::function<Steps()> factory) {
  return MakeAndYield(std::move(factory));
}
Steps AsyncRoutineGroup::Sequence(std::vector<Steps> routines) {
  return InTurn(std::move(routines));
}

AsyncRoutineGroup::Ptr AsyncRoutineGroup::Add(std::vector<Steps> routines) {
  for (Steps& routine : routines) waiting_.push_back(std::move(routine));
  return shared_from_this();
}

AsyncRoutineGroup::Ptr AsyncRoutineGroup::Next(std::vector<Steps> routines) {
  next_.push_back(std::make_shared<Batch>(*this, std::move(routines)));
  return shared_from_this();
}

AsyncRoutineGroup::Ptr AsyncRoutineGroup::Finally(std::vector<Steps> routines) {
  finally_ = std::make_shared<Batch>(*this, std::move(routines));
  return shared_from_this();
}

void AsyncRoutineGroup::Abort() {
  active_.clear();
  waiting_.clear();
  next_.clear();
}

bool AsyncRoutineGroup::HasTask() const {
  return !active_.empty() || !waiting_.empty() || !next_.empty();
}

bool AsyncRoutineGroup::MoveNext() {
  if (isPause_) return true;
  std::swap(active_, waiting_);
  while (!active_.empty()) {
    // Taken out of the queue before it runs, so an Abort from within its step cannot destroy it.
    Steps routine = std::move(active_.front());
    active_.pop_front();
    Consume(routine);
  }
  if (!waiting_.empty()) return true;
  if (!next_.empty()) {
    // Opening a batch costs a step: if the old work ends in step 1, step 2 opens the batch and
    // step 3 first advances its routines.
    waiting_.push_back(std::move(next_.front()));
    next_.pop_front();
  } else if (finally_) {
    waiting_.push_back(std::exchange(finally_, nullptr));
  }
  return !waiting_.empty();
}

void AsyncRoutineGroup::Consume(const Steps& routine) {
  if (!routine->MoveNext()) return;
  Yield wait = routine->Current();
  switch (wait.What()) {
    case Yield::Kind::SECONDS:
      waiting_.push_back(std::make_shared<Nested>(*this, WaitForSeconds(wait.Seconds()), routine));
      break;
    case Yield::Kind::STEPS:
      waiting_.push_back(std::make_shared<Nested>(*this, wait.Nested(), routine));
      break;
    default:
      waiting_.push_back(routine);
  }
}

}  // namespace game

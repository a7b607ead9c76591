/*
 * Advances routines frame by frame. Start gives a routine a place in the host's list and takes its
 * first step at once; a step that has to wait leaves a wake time in that place, from which
 * RunFrame and RunEndOfFrame tell whose turn it is. A routine holds a stack of nested steps, and
 * Step works on the innermost until something asks to wait. End and Stop both go through Remove,
 * which marks the routine done and empties its place, so isDone_ is checked again after foreign
 * code has run.
 */
#include "engine/run/routine.h"

#include <limits>
#include <stdexcept>

#include "engine/base/crash_report.h"
#include "engine/run/frame_parts.h"

namespace engine {

// The steps of a coroutine.
class CoroutineSteps final : public Enumerator {
 public:
  using Frame = std::coroutine_handle<StepsPromise>;
  explicit CoroutineSteps(Frame frame) : frame_(frame) {}
  ~CoroutineSteps() override {
    if (isGone_) {
      *isGone_ = true;  // dropped within its own step, which ends it
    } else if (frame_) {
      frame_.destroy();
    }
  }

  bool MoveNext() override {
    if (isGone_) throw std::logic_error("a routine cannot step itself");
    if (!frame_) return false;
    // The handle and the flag live on the stack because the body may drop the last reference to
    // this object. Once isGone is true no member may be touched, and the frame is destroyed below,
    // as the destructor has left it alone.
    Frame frame = frame_;
    frame.promise().current_ = NEXT_FRAME;
    bool isGone = false;
    isGone_ = &isGone;
    frame.resume();
    if (!isGone) isGone_ = nullptr;
    if (!isGone && !frame.done()) return true;
    if (!isGone) frame_ = nullptr;
    // The error lives in the promise, which goes with the frame, so it is taken out first.
    std::exception_ptr error = std::move(frame.promise().error_);
    frame.destroy();
    if (error) std::rethrow_exception(error);
    return false;
  }
  Yield Current() const override { return frame_ ? frame_.promise().current_ : NEXT_FRAME; }

 private:
  Frame frame_;
  bool* isGone_ = nullptr;  // points into the running step
};

Steps StepsPromise::get_return_object() {
  return std::make_shared<CoroutineSteps>(CoroutineSteps::Frame::from_promise(*this));
}

Steps StepsOf(std::function<Steps()> function) {
  class Kept final : public Enumerator {
   public:
    explicit Kept(std::function<Steps()> function) : function_(std::move(function)) {}
    bool MoveNext() override {
      // The function is called at the first step, not when StepsOf is.
      if (function_ && !steps_) steps_ = function_();
      if (steps_ && steps_->MoveNext()) return true;
      steps_ = nullptr;
      function_ = nullptr;
      return false;
    }
    Yield Current() const override { return steps_ ? steps_->Current() : NEXT_FRAME; }

   private:
    std::function<Steps()> function_;
    Steps steps_;  // goes first
  };
  return std::make_shared<Kept>(std::move(function));
}

namespace {
// AT_ONCE lies before any time of the clock, so RunFrame takes it at its next turn. The other two
// lie beyond what the clock reaches: RunFrame passes them by.
constexpr FrameTime::Microseconds AT_ONCE = std::numeric_limits<FrameTime::Microseconds>::min();
constexpr FrameTime::Microseconds NEVER = std::numeric_limits<FrameTime::Microseconds>::max();
constexpr FrameTime::Microseconds AT_END_OF_FRAME = NEVER - 1;
}  // namespace

std::vector<RoutineHandle>& RoutineHost::RoutinesOf(Component& owner) {
  if (!owner.owned_) owner.owned_ = std::make_unique<Component::Owned>();
  return owner.owned_->routines;
}

RoutineHandle RoutineHost::Start(Component* owner, Steps steps, Ended ended) {
  auto routine = std::make_shared<RunningRoutine>();
  if (owner && owner->life_ == Component::Life::GONE) {
    routine->isDone_ = true;
    return routine;
  }
  routine->steps_ = steps;
  routine->ended_ = std::move(ended);
  if (steps) routine->nested_.push_back(std::move(steps));
  // The place must exist before the first step, which writes its wake time there.
  routine->placeAtHost_ = places_.size();
  places_.push_back({AT_ONCE, 0, routine});
  if (owner) {
    auto& siblings = RoutinesOf(*owner);
    routine->owner_ = owner;
    routine->placeAtOwner_ = siblings.size();
    siblings.push_back(routine);
  }
  Step(routine);
  return routine;
}

// One step for the innermost of its steps; whatever ends hands back to the one outside it within the same frame.
void RoutineHost::Step(const RoutineHandle& handle) {
  // A copy, as the handle passed may lie in places_, which can grow when a step starts another
  // routine and is cleared at that place when this one ends.
  RoutineHandle routine = handle;
  FrameTime& time = LoopParts().time;
  auto sleep = [&](FrameTime::Microseconds until) {
    places_[routine->placeAtHost_].wakeAt = until;
    places_[routine->placeAtHost_].steppedIn = time.FrameCount();
  };
  while (!routine->nested_.empty()) {
    Steps steps = routine->nested_.back();
    bool isRunning = false;
    try {
      isRunning = steps->MoveNext();
    } catch (...) {
      return End(routine, std::current_exception());
    }
    if (routine->isDone_) return;  // it was stopped from within
    if (!isRunning) {
      routine->nested_.pop_back();
      continue;
    }
    Yield yield = steps->Current();
    switch (yield.What()) {
      case Yield::Kind::NEXT_FRAME:
        return sleep(AT_ONCE);
      case Yield::Kind::END_OF_FRAME:
        return sleep(AT_END_OF_FRAME);
      case Yield::Kind::SECONDS:
        // With WaitForSeconds(0.5f) at 2,000,000 microseconds the routine wakes in the first frame
        // at or after 2,500,000.
        return sleep(time.TimeInMicroseconds() + FrameTime::ToMicroseconds(yield.Seconds()));
      case Yield::Kind::STEPS:
        // A running routine is stepped from its own place, so this one only sleeps until it ends.
        // If it is done already, the loop goes on without losing a frame.
        if (auto other = std::dynamic_pointer_cast<RunningRoutine>(yield.Nested())) {
          if (other->isDone_) continue;
          other->waiting_.push_back(routine);
          return sleep(NEVER);
        }
        routine->nested_.push_back(yield.Nested());
    }
  }
  End(routine);
}

// The caller needs a handle of its own, since the one in the place is cleared. The place stays in
// the list until RunFrame tidies up, because other routines and running loops rely on the indices.
std::vector<std::weak_ptr<RunningRoutine>> RoutineHost::Remove(const RoutineHandle& routine) {
  routine->isDone_ = true;
  Place& place = places_[routine->placeAtHost_];
  place.wakeAt = NEVER;
  place.routine = nullptr;
  ++emptyPlaces_;
  if (routine->owner_) {
    auto& siblings = RoutinesOf(*routine->owner_);
    // The last sibling fills the gap: removing A from A, B, C leaves C, B, and C must learn that
    // it is now at 0.
    siblings.back()->placeAtOwner_ = routine->placeAtOwner_;
    siblings[routine->placeAtOwner_] = siblings.back();
    siblings.pop_back();
    routine->owner_ = nullptr;
  }
  return std::move(routine->waiting_);
}

void RoutineHost::End(const RoutineHandle& routine, const std::exception_ptr& error) {
  auto waiting = Remove(routine);
  auto steps = std::move(routine->nested_);
  steps.push_back(std::move(routine->steps_));
  auto ended = std::move(routine->ended_);
  steps.clear();
  if (ended) {
    ended(error);
  } else if (error) {
    ReportException(error);
  }
  for (auto& waiter : waiting) {
    RoutineHandle other = waiter.lock();
    if (other && !other->isDone_) Step(other);
  }
}

void RoutineHost::Stop(const RoutineHandle& handle) {
  if (!handle || handle->isDone_) return;
  RoutineHandle routine = handle;
  for (auto& waiter : Remove(routine)) {
    RoutineHandle other = waiter.lock();
    // Unlike End, this does not step those who wait; they go on when RunFrame next comes to them.
    if (other && !other->isDone_) places_[other->placeAtHost_].wakeAt = AT_ONCE;
  }
  auto steps = std::move(routine->nested_);
  steps.push_back(std::move(routine->steps_));
  auto ended = std::move(routine->ended_);
  steps.clear();
  if (ended) ended(std::make_exception_ptr(Cancelled()));
}

void RoutineHost::RunFrame() {
  FrameTime::Microseconds now = LoopParts().time.TimeInMicroseconds();
  int64_t frame = LoopParts().time.FrameCount();
  size_t count = places_.size();
  for (size_t i = 0; i < count; ++i) {
    const Place& place = places_[i];
    if (place.wakeAt <= now && place.steppedIn != frame) Step(place.routine);
  }
  // Of 8 places 2 must be empty (2 * 4 is not below 8); with 1 the list stays as it is. Tidying
  // changes indices, so it comes after the loop.
  if (emptyPlaces_ * 4 < places_.size()) return;
  std::erase_if(places_, [](const Place& place) { return !place.routine; });
  for (size_t i = 0; i < places_.size(); ++i) places_[i].routine->placeAtHost_ = i;
  emptyPlaces_ = 0;
}

void RoutineHost::RunEndOfFrame() {
  // Collected first, since a step may add places or ask for the end of the frame again, which then
  // means the next one.
  std::vector<RoutineHandle> due;
  for (const Place& place : places_) {
    if (place.wakeAt == AT_END_OF_FRAME) due.push_back(place.routine);
  }
  for (const RoutineHandle& routine : due) {
    if (!routine->isDone_) Step(routine);
  }
}

void RoutineHost::Clear() {
  // The size is read anew each time, so routines started while others are stopped are stopped too.
  for (size_t i = 0; i < places_.size(); ++i) Stop(RoutineHandle(places_[i].routine));
}

}  // namespace engine

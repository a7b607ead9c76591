/*
 * Builds series and parallel groups of steps, and sends what their members throw to HandleError. A
 * series moves the running member out of members_ into current_, while a parallel group keeps its
 * running members in the list. Waits and tweens are Routine2 objects, wrapped in SingleRoutine so
 * that a Stop of the group reaches them. Stop is final: nothing here sets isPlaying_ again.
 */
#include "game/base/waiting/older/routine.h"

#include "game/base/crash_report.h"
#include "game/base/waiting/routine2.h"
#include "game/base/waiting/tween.h"

namespace game {
namespace {

class SerialRoutine : public Routine {
 public:
  bool MoveNext() override {
    while (isPlaying_) {
      if (!current_) {
        if (members_.empty()) return false;
        current_ = std::move(members_.front());
        members_.pop_front();
      }
      Steps current = current_;  // kept alive: the step may stop this routine
      try {
        if (current->MoveNext()) return true;
      } catch (...) {
        HandleError();
      }
      current_ = nullptr;
    }
    return false;
  }

  Yield Current() const override { return current_ ? current_->Current() : Yield(); }

  void Stop() override {
    // The running member goes back to the list because Routine::Stop reaches only members_.
    if (current_) members_.push_front(std::exchange(current_, nullptr));
    Routine::Stop();
  }

  void Add(Steps steps) override { members_.push_back(std::move(steps)); }
  void UnShift(Steps steps) override { members_.push_front(std::move(steps)); }

 private:
  Steps current_;
};

class ParallelRoutine : public Routine {
 public:
  bool MoveNext() override {
    bool goesOn = false;
    // The size is read anew each round, so a member added at the end during the step is stepped in
    // it too.
    for (std::size_t i = 0; isPlaying_ && i < members_.size(); ++i) {
      Steps member = members_[i];
      bool hasEnded = false;
      try {
        hasEnded = !member->MoveNext();
        if (!hasEnded) goesOn = true;
      } catch (...) {
        hasEnded = goesOn = ErrorHandler != nullptr;  // without a handler it stays, and may end the whole
        HandleError();
      }
      // Ended members are only blanked until the loop is over, which keeps the indices valid;
      // after a Stop the list is already empty and must not be written.
      if (hasEnded && isPlaying_) members_[i] = nullptr;
    }
    std::erase(members_, nullptr);
    return goesOn;
  }

  void Add(Steps steps) override { members_.push_back(std::move(steps)); }
  void UnShift(Steps steps) override { members_.push_front(std::move(steps)); }
};

class SingleRoutine : public Routine {
 public:
  explicit SingleRoutine(Routine2Ptr routine) : routine_(std::move(routine)) {}
  bool MoveNext() override { return isPlaying_ && routine_->MoveNext(); }
  void Stop() override {
    Routine::Stop();
    routine_->Stop();
  }

 private:
  Routine2Ptr routine_;
};

Steps Act(std::function<void()> action) {
  if (action) action();
  co_yield NEXT_FRAME;
}

template <class T>
RoutinePtr With(std::vector<Steps> members) {
  auto routine = std::make_shared<T>();
  for (Steps& member : members) routine->Add(std::move(member));
  return routine;
}

}  // namespace

RoutinePtr Routine::Serial(std::vector<Steps> routines) {
  return With<SerialRoutine>(std::move(routines));
}

RoutinePtr Routine::Parallel(std::vector<Steps> routines) {
  return With<ParallelRoutine>(std::move(routines));
}

RoutinePtr Routine::Then(float delay, std::vector<Steps> routines) {
  routines.insert(routines.begin(), Wait(delay));
  return Serial(std::move(routines));
}

RoutinePtr Routine::Func(std::function<void()> action) {
  return Serial(Act(std::move(action)));
}

RoutinePtr Routine::Wait(float seconds) {
  return std::make_shared<SingleRoutine>(Routine2::Wait(seconds));
}

RoutinePtr Routine::Lazy(std::function<Steps()> factory) {
  RoutinePtr holder = Parallel();
  // Func takes two steps, so the holder is filled in the first and stepped from the second on; a
  // null result leaves it empty, and it ends at once.
  return Serial(Func([factory = std::move(factory), holder] {
                  if (Steps made = factory()) holder->Add(made);
                }),
                holder);
}

RoutinePtr Routine::Tween(TweenPtr tween) {
  return std::make_shared<SingleRoutine>(tween->ToRoutine());
}

RoutinePtr Routine::SerialTween(const std::vector<TweenPtr>& tweens) {
  RoutinePtr routine = Parallel();
  float offset = 0;
  for (const TweenPtr& tween : tweens) {
    if (tween->IsTimeSlide()) {
      offset -= tween->time;
      continue;
    }
    tween->delay += offset;
    // With times 1 and 2, no delays of their own and a slide of 0.3 between, the offset goes 1,
    // 0.7, 2.7 and the second tween gets delay 0.7.
    offset = tween->delay + tween->time;
    routine->Add(Tween(tween));
  }
  return routine;
}

void Routine::Stop() {
  isPlaying_ = false;
  // Only a Routine is told to stop; other members are just released. The list is emptied first, so
  // a Stop called back from a member finds nothing left to stop.
  for (Steps& member : std::exchange(members_, {})) {
    if (auto* routine = dynamic_cast<Routine*>(member.get())) routine->Stop();
  }
}

void Routine::HandleError() {
  if (ErrorHandler) {
    ErrorHandler(std::current_exception());
  } else {
    CrashReportHelper::LogException(std::current_exception());
  }
}

}  // namespace game

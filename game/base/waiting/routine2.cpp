/*
 * Steps a tree of routines, each of which can be stopped, timed and given handlers. A plain
 * routine wraps one enumerator; RoutineGroup turns its members into routines and steps them in
 * list order. A serial group halts its pass at the first member still in time, so InTime, not the
 * end of a member, decides when the next one starts. Members that have ended or were stopped count
 * as empty and are skipped. An error leaves the plain routine only if that has no handler, and the
 * group around it catches it.
 */
#include "game/base/waiting/routine2.h"

#include "engine/run/time.h"
#include "game/base/crash_report.h"

namespace game {
namespace {

class Action : public Enumerator {
 public:
  explicit Action(std::function<void()> action) : action_(std::move(action)) {}
  bool MoveNext() override {
    if (action_) action_();
    return false;
  }

 private:
  std::function<void()> action_;
};

class RealTimeWait : public Enumerator {
 public:
  explicit RealTimeWait(float seconds) : seconds_(seconds) {}
  bool MoveNext() override {
    FrameTime::Microseconds now = FrameTime::ToMicroseconds(GameTime().RealtimeSinceStartup());
    // The end is fixed at the first step, so time spent queued does not count; a wait of 0 ends in
    // that step.
    if (!end_) end_ = now + FrameTime::ToMicroseconds(seconds_);
    return now < *end_;
  }

 private:
  float seconds_;
  std::optional<FrameTime::Microseconds> end_;
};

class OneFrame : public Enumerator {
 public:
  bool MoveNext() override { return !std::exchange(isSpent_, true); }

 private:
  bool isSpent_ = false;
};

class UntilEmpty : public Enumerator {
 public:
  explicit UntilEmpty(Routine2Ptr group) : group_(std::move(group)) {}
  bool MoveNext() override { return !group_->IsEmpty(); }

 private:
  Routine2Ptr group_;
};

class RoutineGroup : public Routine2 {
 public:
  RoutineGroup(bool isSerial, std::vector<Steps> members)
      : isSerial_(isSerial), members_(std::make_shared<std::vector<Routine2Ptr>>()) {
    members_->reserve(members.size());
    for (Steps& member : members) members_->push_back(ToRoutine(std::move(member)));
  }

  bool MoveNext() override;
  Yield Current() const override;
  void Stop() override;
  bool IsEmpty() const override { return !members_ || members_->empty(); }
  std::size_t Count() const override { return members_ ? members_->size() : 0; }
  bool InTime() const override;
  void Add(Steps steps) override {
    if (members_) members_->push_back(ToRoutine(std::move(steps)));
  }
  Routine2Ptr IgnoreChildrenEndTime() override {
    // If a member runs 3 seconds under EndTime(1), the next in an outer series would start after 1
    // second. The second member here stays in time until the group is empty, so the next starts
    // after 3.
    return Serial(shared_from_this(), std::make_shared<UntilEmpty>(shared_from_this()));
  }

 private:
  bool End() {
    isRunning_ = false;
    members_ = nullptr;
    return false;
  }

  bool isSerial_;
  std::shared_ptr<std::vector<Routine2Ptr>> members_;  // none once the group has ended or was stopped
  std::size_t last_ = 0;                               // the member stepped last
};

bool RoutineGroup::MoveNext() {
  if (!isRunning_ || IsEmpty()) return End();
  auto members = members_;  // a member may stop this group
  bool goesOn = false;
  try {
    // The count is fixed for this pass: a member added during it is not stepped in it.
    for (std::size_t i = 0, count = members->size(); i < count; ++i) {
      Routine2& member = *(*members)[i];
      if (member.IsEmpty()) continue;
      last_ = i;
      if (member.MoveNext()) goesOn = true;
      if (!members_) return isRunning_ = true;  // stopped meanwhile: ends at its next step
      // A member that still runs but is out of time does not block: it and the next one then run
      // side by side.
      if (isSerial_ && member.InTime()) break;
    }
  } catch (...) {
    // A plain member without a handler has stopped itself and logged the error before it rethrows,
    // so here it only goes to the group's own handler, if set. The others go on at the next step.
    if (errorHandler_) errorHandler_(std::current_exception());
    return isRunning_ = true;
  }
  if (!goesOn) return End();
  return isRunning_ = true;
}

Yield RoutineGroup::Current() const {
  return isSerial_ && members_ && last_ < members_->size() ? (*members_)[last_]->Current() : Yield();
}

void RoutineGroup::Stop() {
  Routine2::Stop();
  if (auto members = std::exchange(members_, nullptr)) {
    for (std::size_t i = 0; i < members->size(); ++i) (*members)[i]->Stop();
  }
}

bool RoutineGroup::InTime() const {
  if (inTime_) return *inTime_;
  if (!members_) return false;
  for (const Routine2Ptr& member : *members_) {
    if (member->InTime()) return true;
  }
  return false;
}

}  // namespace

const Routine2Ptr& Routine2::Empty() {
  static const Routine2Ptr empty = [] {
    auto routine = std::make_shared<Routine2>();
    routine->isRunning_ = false;  // so stepping it writes nothing, on whatever thread
    return routine;
  }();
  return empty;
}

Routine2Ptr Routine2::Func(std::function<void()> action) {
  return FromEnumerator(std::make_shared<Action>(std::move(action)));
}

Routine2Ptr Routine2::Wait(float seconds) {
  return FromEnumerator(std::make_shared<RealTimeWait>(seconds));
}

Routine2Ptr Routine2::WaitOneFrame() {
  return FromEnumerator(std::make_shared<OneFrame>());
}

Routine2Ptr Routine2::Lazy(std::function<Steps()> factory) {
  Routine2Ptr holder = Parallel();
  // The holder stays empty, and thus skipped, until Func fills it; Func ends in that same step, so
  // the built routine starts in it too.
  return Serial(Func([factory = std::move(factory), holder] { holder->Add(factory()); }), holder);
}

Routine2Ptr Routine2::Serial(std::vector<Steps> routines) {
  return std::make_shared<RoutineGroup>(true, std::move(routines));
}

Routine2Ptr Routine2::Parallel(std::vector<Steps> routines) {
  return std::make_shared<RoutineGroup>(false, std::move(routines));
}

Routine2Ptr Routine2::Then(float delay, std::vector<Steps> routines) {
  routines.insert(routines.begin(), Wait(delay));
  return Serial(std::move(routines));
}

bool Routine2::MoveNext() {
  if (!isRunning_) return false;
  if (Steps steps = steps_) {  // kept alive: the step may stop this routine
    try {
      // If the step stopped this routine, steps_ is gone by now and the next call returns false.
      if (steps->MoveNext()) return isRunning_ = true;
    } catch (...) {
      Stop();
      if (!errorHandler_) {
        CrashReportHelper::LogException(std::current_exception());
        throw;
      }
      errorHandler_(std::current_exception());
      return false;
    }
    steps_ = nullptr;
  }
  return isRunning_ = false;
}

Yield Routine2::Current() const {
  return steps_ ? steps_->Current() : Yield();
}

void Routine2::Stop() {
  if (!isRunning_ && !steps_ && !stopHandler_) return;  // the shared empty one is only read, on whatever thread
  isRunning_ = false;
  steps_ = nullptr;
  // Taken out before it runs, so the handler runs once even if it calls Stop itself.
  if (auto handler = std::exchange(stopHandler_, nullptr)) handler();
}

Routine2Ptr Routine2::EndTime(float seconds) {
  Routine2Ptr self = Own();
  self->inTime_ = true;
  // If this routine ends early, the timer keeps the pair in time; if it runs longer, clearing the
  // flag lets the next member start beside it.
  return Parallel(self, Then(seconds, Func([self] { self->inTime_ = false; })));
}

Routine2Ptr Routine2::OnStop(std::function<void()> handler) {
  Routine2Ptr self = Own();
  self->stopHandler_ = std::move(handler);
  return self;
}

Routine2Ptr Routine2::ErrorHandler(std::function<void(std::exception_ptr)> handler) {
  Routine2Ptr self = Own();
  self->errorHandler_ = std::move(handler);
  return self;
}

Routine2Ptr Routine2::Own() {
  // Handlers or flags set on the shared empty routine would take effect wherever it is used.
  return this == Empty().get() ? std::make_shared<Routine2>() : shared_from_this();
}

Routine2Ptr ToRoutine(Steps steps) {
  if (auto routine = std::dynamic_pointer_cast<Routine2>(steps)) return routine;
  return Routine2::FromEnumerator(std::move(steps));
}

}  // namespace game

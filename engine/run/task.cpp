/*
 * Ends tasks and wakes whoever waits for them. Every end goes through Finish, whether a coroutine
 * ran out, a followed routine or task ended, a timed call came due or a token was cancelled; the
 * first to come counts and later ones do nothing. What a task needs meanwhile is held by its
 * state, while the callbacks that lead back to the state are weak, so dropping a task lets go of
 * the work behind it. TaskHost keeps the tasks handed to it until they end, and runs the timed
 * calls that are due.
 */
#include "engine/run/task.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/crash_report.h"
#include "engine/run/frame_parts.h"

namespace engine {
namespace {

// Calls once when a task has ended, unless it is dropped before.
class EndWatch final : public TaskState::Waiter {
 public:
  EndWatch(std::shared_ptr<TaskState> task, std::function<void()> ended)
      : task_(std::move(task)), ended_(std::move(ended)) {}
  void Wake() override {
    auto ended = std::move(ended_);  // the call may drop this watch
    ended();
  }

 private:
  std::shared_ptr<TaskState> task_;
  std::function<void()> ended_;
};

// When `task` has ended, `then` is called with the result that waits for it, as long as anyone does.
template <class State>
void Follow(const std::shared_ptr<State>& result, const std::shared_ptr<TaskState>& task,
            std::function<void(State&)> then) {
  // The result holds the watch and the watch holds this call, so a strong reference here would
  // close a ring and keep the result alive after everyone had dropped it.
  auto tell = [result = std::weak_ptr(result), then = std::move(then)] {
    if (auto kept = result.lock()) then(*kept);
  };
  if (task->IsDone()) return tell();
  auto watch = std::make_shared<EndWatch>(task, std::move(tell));
  task->Add(*watch);
  result->Hold(std::move(watch));
}

Steps Await(Steps steps) {
  // Yielding the steps leaves the choice to the host: a routine already running is waited for
  // instead of being asked every frame, and null steps wait for the next frame.
  co_yield steps;
}

// Whoever drops the task that waits for a routine stops the routine.
struct RoutineStopper {
  explicit RoutineStopper(RoutineHandle started) : routine(std::move(started)) {}
  ~RoutineStopper() {
    if (!routine->IsDone()) LoopParts().routines.Stop(routine);
  }
  RoutineHandle routine;
};

void EndWithToken(const std::shared_ptr<TaskState>& task, const CancellationToken& token) {
  task->Hold(token.OnCancel([task = std::weak_ptr(task)] {
    if (auto kept = task.lock()) kept->Finish(std::make_exception_ptr(Cancelled()));
  }));
}

// The state ends with the steps, as long as anyone holds it.
void EndWith(const std::shared_ptr<TaskState>& state, Steps steps) {
  if (auto task = std::dynamic_pointer_cast<TaskState>(steps)) {
    // The bare pointer holds because the watch owns the task, and Finish keeps the task while it
    // wakes the watch.
    return Follow<TaskState>(state, task, [task = task.get()](TaskState& waiting) { waiting.Finish(task->Error()); });
  }
  auto ended = [state = std::weak_ptr(state)](const std::exception_ptr& error) {
    if (auto kept = state.lock()) kept->Finish(error);
  };
  // If the steps end within Start, the state is finished before Hold is called; the stopper is
  // then dropped and finds the routine done.
  state->Hold(std::make_shared<RoutineStopper>(LoopParts().routines.Start(nullptr, Await(std::move(steps)), ended)));
}

bool IsCancellation(const std::exception_ptr& error) {
  // The error must not be null, as rethrow_exception requires.
  try {
    std::rethrow_exception(error);
  } catch (const Cancelled&) {
    return true;
  } catch (...) {
    return false;
  }
}

}  // namespace

void ThrowEmptyTask() {
  throw std::logic_error("an empty task cannot be awaited");
}

TaskState::Waiter::~Waiter() {
  // A task that goes first has set waitsFor_ to null, so its list is not touched here.
  if (waitsFor_) std::erase(waitsFor_->waiters_, this);
}

TaskState::~TaskState() {
  for (Waiter* waiter : waiters_) waiter->waitsFor_ = nullptr;  // one of them may be what has kept this task
  if (frame_) frame_.destroy();
  if (error_ && !isErrorSeen_ && !IsCancellation(error_)) ReportException(error_);
}

const std::exception_ptr& TaskState::Error() {
  // Reading counts as handling: the destructor reports an error only if nobody has asked for it.
  isErrorSeen_ = true;
  return error_;
}

void TaskState::ThrowIfFailed() {
  if (Error()) std::rethrow_exception(error_);
}

void TaskState::Add(Waiter& waiter) {
  waiter.waitsFor_ = this;
  waiters_.push_back(&waiter);
}

void TaskState::Hold(std::shared_ptr<void> needed) {
  if (needed && !isDone_) held_.push_back(std::move(needed));
}

void TaskState::Finish(std::exception_ptr error) {
  if (isDone_) return;
  auto kept = shared_from_this();
  isDone_ = true;
  if (error) error_ = std::move(error);
  // Released after the waiters have been woken. If that stops a routine, its end comes back to
  // Finish and finds isDone_ set.
  auto held = std::move(held_);
  // The list is looked at afresh each time, since waking one waiter may destroy others, which then
  // remove themselves.
  while (!waiters_.empty()) {
    Waiter* waiter = waiters_.front();
    waiters_.erase(waiters_.begin());
    waiter->waitsFor_ = nullptr;
    waiter->Wake();
  }
}

void TaskState::Resume() {
  auto kept = shared_from_this();  // its owner may drop it meanwhile
  isResuming_ = true;
  frame_.resume();
  isResuming_ = false;
  if (!frame_.done()) return;
  // The frame goes before Finish, so the coroutine's locals are gone when the waiters go on.
  // Emptying frame_ keeps the destructor from destroying it again.
  std::exchange(frame_, nullptr).destroy();
  Finish(error_);
}

void TaskState::FrameEnded() noexcept {
  if (!isResuming_) Finish(error_);  // within its first run; else Resume goes on
}

template <>
std::shared_ptr<TaskState> Task<>::Start(Steps steps) {
  auto state = std::make_shared<TaskState>();
  EndWith(state, std::move(steps));
  return state;
}

void Forget(Task<> task) {
  LoopParts().tasks.Run(nullptr, std::move(task));
}

Task<> NextFrame(CancellationToken token) {
  // Zero seconds still mean the next frame, because RunFrame passes over calls made in the current
  // one.
  return Delay(0, std::move(token));
}

Task<> Delay(float seconds, CancellationToken token) {
  auto state = std::make_shared<TaskState>();
  EndWithToken(state, token);
  // The call is not withdrawn on cancellation; it then finds the state gone or already done.
  LoopParts().tasks.CallLater(seconds, [state = std::weak_ptr(state)] {
    if (auto kept = state.lock()) kept->Finish();
  });
  return Task<>(std::move(state));
}

Task<> WhenAll(std::vector<std::shared_ptr<TaskState>> tasks) {
  auto all = std::make_shared<TaskState>();
  auto left = std::make_shared<size_t>(tasks.size());
  if (tasks.empty()) all->Finish();
  for (const auto& task : tasks) {
    Follow<TaskState>(all, task, [task = task.get(), left](TaskState& waiting) {
      // With three tasks the count goes from 3 to 0 and the third ends the wait; an error ends it
      // at once.
      if (task->Error() || --*left == 0) waiting.Finish(task->Error());
    });
  }
  return Task<>(std::move(all));
}

Task<size_t> WhenAny(std::vector<std::shared_ptr<TaskState>> tasks) {
  if (tasks.empty()) throw std::logic_error("none of no tasks ever ends");
  auto any = std::make_shared<TaskResult<size_t>>();
  for (size_t i = 0; i < tasks.size(); ++i) {
    Follow<TaskResult<size_t>>(any, tasks[i], [i](TaskResult<size_t>& waiting) {
      // The first to end counts, failed or not: with task 0 running and 1 and 2 already done, the
      // value stays 1.
      if (waiting.IsDone()) return;
      waiting.value = i;
      waiting.Finish();
    });
  }
  return Task<size_t>(std::move(any));
}

Task<> WithToken(Task<> task, CancellationToken token) {
  auto state = std::make_shared<TaskState>();
  EndWithToken(state, token);
  // Not begun when the token has already ended the state.
  if (!state->IsDone()) EndWith(state, task.Operation());
  return Task<>(std::move(state));
}

void TaskHost::CallLater(float seconds, std::function<void()> call) {
  const FrameTime& time = LoopParts().time;
  // Negative seconds count as zero.
  calls_.emplace(time.TimeInMicroseconds() + std::max<FrameTime::Microseconds>(FrameTime::ToMicroseconds(seconds), 0),
                 Call{time.FrameCount(), std::move(call)});
}

void TaskHost::Run(Component* owner, Task<> task) {
  if (!task || task.IsDone()) return;  // dropping it reports its error
  tasks_.push_back({owner, std::move(task)});
}

void TaskHost::DropTasksOf(const Component& owner) {
  TakeTasks([&](const Running& running) { return running.owner == &owner; });
}

// They go with the result, when the list is in order again: that may run anything.
template <class Test>
std::vector<TaskHost::Running> TaskHost::TakeTasks(Test test) {
  std::vector<Running> taken;
  // Spares rebuilding the list when nothing matches.
  if (std::none_of(tasks_.begin(), tasks_.end(), test)) return taken;
  std::vector<Running> others;
  for (Running& running : tasks_) (test(running) ? taken : others).push_back(std::move(running));
  tasks_ = std::move(others);
  return taken;
}

void TaskHost::RunFrame() {
  const FrameTime& time = LoopParts().time;
  // Taken out before the first one runs, since a call may add others to calls_.
  std::vector<Call> due;
  for (auto it = calls_.begin(); it != calls_.end() && it->first <= time.TimeInMicroseconds();) {
    if (it->second.madeIn == time.FrameCount()) {
      ++it;
      continue;
    }
    due.push_back(std::move(it->second));
    it = calls_.erase(it);
  }
  for (Call& call : due) {
    try {
      call.run();
    } catch (...) {
      ReportException(std::current_exception());
    }
  }
  // Dropping an ended task is also what gets its error reported, if nobody has read it.
  TakeTasks([](const Running& running) { return running.task.IsDone(); });
}

// Repeated until the list stays empty, because dropping a task destroys its coroutine's locals,
// and that may start new tasks.
void TaskHost::Clear() {
  while (!tasks_.empty()) TakeTasks([](const Running&) { return true; });
  calls_.clear();
}

}  // namespace engine

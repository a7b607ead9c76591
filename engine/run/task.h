// Tasks: work that awaits other work, all on the main thread.
//
//   Task<Deck> DeckEditor::Choose(CancellationToken token) {
//     Answer chosen = co_await Ask(question_, token);
//     co_await closing_->Play();  // a routine or an operation
//     co_return decks_.at(chosen.index);
//   }
//
// A task runs at once up to its first wait. Whoever holds it owns the work: dropping an unfinished task stops it where
// it waits. To let it run by itself, hand it to Component::RunTask, which ends it with the component, or to Forget.
//
// Never write a brace or a ?: beside co_await: g++ 12 destroys lambdas and brace-built values in such an expression
// twice, so name them first. A lambda that captures loses its captures at its first wait: pass what it needs as
// arguments.
#pragma once

#include <concepts>
#include <coroutine>
#include <exception>
#include <memory>
#include <optional>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/run/cancellation.h"
#include "engine/run/routine.h"

namespace engine {

// What a task, its source and those who await it share. A routine can wait for it too: co_yield task.Operation().
class TaskState : public AsyncOperation, public std::enable_shared_from_this<TaskState> {
 public:
  // Someone to be woken at the end, in order of arrival; leaves the queue when destroyed.
  class Waiter {
   public:
    Waiter() = default;
    Waiter(const Waiter&) = delete;
    Waiter& operator=(const Waiter&) = delete;
    virtual ~Waiter();
    virtual void Wake() = 0;

   private:
    friend class TaskState;
    TaskState* waitsFor_ = nullptr;
  };

  ~TaskState() override;  // reports an error that nobody has seen
  bool IsDone() final { return isDone_; }
  const std::exception_ptr& Error();  // none while it runs and if it ended well
  void ThrowIfFailed();
  void Add(Waiter& waiter);
  // Ends it, with an error or well. Later calls change nothing.
  void Finish(std::exception_ptr error = nullptr);
  // Keeps something that is needed only until the end.
  void Hold(std::shared_ptr<void> needed);

  // For the coroutine behind it, if there is one.
  void SetFrame(std::coroutine_handle<> frame) { frame_ = frame; }
  void SetError(std::exception_ptr error) { error_ = std::move(error); }
  void Resume();
  void FrameEnded() noexcept;

 private:
  std::coroutine_handle<> frame_;
  bool isResuming_ = false;
  bool isDone_ = false;
  bool isErrorSeen_ = false;
  std::exception_ptr error_;
  std::vector<Waiter*> waiters_;
  std::vector<std::shared_ptr<void>> held_;
};

template <class T>
class TaskResult : public TaskState {
 public:
  std::optional<T> value;
};

template <class T>
class TaskPromise;
[[noreturn]] void ThrowEmptyTask();

template <class T = void>
class [[nodiscard]] Task {
 public:
  using promise_type = TaskPromise<T>;
  using State = std::conditional_t<std::is_void_v<T>, TaskState, TaskResult<T>>;

  Task() = default;  // no work
  explicit Task(std::shared_ptr<State> state) : state_(std::move(state)) {}
  // Runs the steps of a routine, or waits for an operation or a running routine.
  template <std::derived_from<Enumerator> E>
  requires std::is_void_v<T> Task(std::shared_ptr<E> steps) : state_(Start(std::move(steps))) {}
  // Any task can be held for its end alone.
  template <class U>
  requires(std::is_void_v<T> && !std::is_void_v<U>) Task(Task<U>&& other) : state_(std::move(other).Release()) {}

  explicit operator bool() const { return state_ != nullptr; }
  bool IsDone() const { return state_ && state_->IsDone(); }
  const std::shared_ptr<State>& Operation() const { return state_; }
  std::shared_ptr<State> Release() && { return std::move(state_); }

  class Awaiter : private TaskState::Waiter {
   public:
    explicit Awaiter(std::shared_ptr<State> state) : state_(std::move(state)) {
      if (!state_) ThrowEmptyTask();
    }
    bool await_ready() const { return state_->IsDone(); }
    template <class Promise>
    void await_suspend(std::coroutine_handle<Promise> waiting) {
      waiting_ = &waiting.promise().GetState();
      state_->Add(*this);
    }
    // Several may await one task: each gets a copy, or the first gets what cannot be copied.
    T await_resume() {
      state_->ThrowIfFailed();
      if constexpr (std::is_void_v<T>) {
        return;
      } else if constexpr (std::copy_constructible<T>) {
        return *state_->value;
      } else {
        return std::move(*state_->value);
      }
    }

   private:
    void Wake() override { waiting_->Resume(); }
    std::shared_ptr<State> state_;
    TaskState* waiting_ = nullptr;
  };
  Awaiter operator co_await() const { return Awaiter(state_); }

 private:
  static std::shared_ptr<TaskState> Start(Steps steps);
  std::shared_ptr<State> state_;
};

template <std::derived_from<Enumerator> E>
Task<>::Awaiter operator co_await(std::shared_ptr<E> steps) {
  return Task<>(std::move(steps)).operator co_await();
}

template <class T>
class TaskPromiseBase {
 public:
  using State = typename Task<T>::State;
  Task<T> get_return_object() {
    auto state = std::make_shared<State>();
    state->SetFrame(std::coroutine_handle<TaskPromise<T>>::from_promise(static_cast<TaskPromise<T>&>(*this)));
    state_ = state.get();
    return Task<T>(std::move(state));
  }
  State& GetState() const { return *state_; }
  std::suspend_never initial_suspend() noexcept { return {}; }
  auto final_suspend() noexcept {
    struct End {
      State& state;
      bool await_ready() noexcept { return false; }
      void await_suspend(std::coroutine_handle<>) noexcept { state.FrameEnded(); }
      void await_resume() noexcept {}
    };
    return End{*state_};
  }
  void unhandled_exception() { state_->SetError(std::current_exception()); }

 private:
  State* state_ = nullptr;
};

template <class T>
class TaskPromise : public TaskPromiseBase<T> {
 public:
  template <std::convertible_to<T> U>
  void return_value(U&& value) {
    this->GetState().value.emplace(std::forward<U>(value));
  }
};

template <>
class TaskPromise<void> : public TaskPromiseBase<void> {
 public:
  void return_void() {}
};

// A task that someone else completes, such as a callback. Copies complete the same task.
template <class T = void>
class CompletionSource {
 public:
  Task<T> GetTask() const { return Task<T>(state_); }
  bool IsDone() const { return state_->IsDone(); }
  // After the first completion these do nothing.
  template <class... Value>
  void SetResult(Value&&... value) const {
    if (IsDone()) return;
    if constexpr (!std::is_void_v<T>) state_->value.emplace(std::forward<Value>(value)...);
    state_->Finish();
  }
  void SetError(std::exception_ptr error) const { state_->Finish(std::move(error)); }
  void Cancel() const { state_->Finish(std::make_exception_ptr(Cancelled())); }

 private:
  std::shared_ptr<typename Task<T>::State> state_ = std::make_shared<typename Task<T>::State>();
};

// Lets the task run by itself, at most as long as the frame loop. Its error is reported.
void Forget(Task<> task);

Task<> NextFrame(CancellationToken token = {});
Task<> Delay(float seconds, CancellationToken token = {});  // game time

// These wait for named tasks, which keep their results: WhenAll until all have ended well or one has failed, WhenAny
// until one has ended in whatever way, and give its position.
Task<> WhenAll(std::vector<std::shared_ptr<TaskState>> tasks);
Task<size_t> WhenAny(std::vector<std::shared_ptr<TaskState>> tasks);
template <class... T>
Task<> WhenAll(Task<T>&... tasks) {
  return WhenAll(std::vector<std::shared_ptr<TaskState>>{tasks.Operation()...});
}
template <class... T>
Task<size_t> WhenAny(Task<T>&... tasks) {
  return WhenAny(std::vector<std::shared_ptr<TaskState>>{tasks.Operation()...});
}

// The same task, but given up when the token is cancelled.
Task<> WithToken(Task<> task, CancellationToken token);
template <class T>
Task<T> WithToken(Task<T> task, CancellationToken token) {
  co_await WithToken(Task<>(task.Operation()), token);
  co_return co_await task;
}

}  // namespace engine

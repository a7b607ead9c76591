// Work beside the main thread. Jobs get their own copies; what they find out comes back through the frame loop. So does
// a job that is done: the main thread destroys what it holds, which others may be using there.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <type_traits>

#include "engine/run/task.h"

namespace engine {

// Runs calls on the main thread, at the beginning of the next frame, in the order in which they were handed over.
class HandOver {
 public:
  HandOver();
  ~HandOver();
  void Post(std::function<void()> call);      // from any thread
  void GiveBack(std::function<void()> done);  // likewise: it is only destroyed there, and nobody waits for that
  void Run();                                 // what has come up to now
  void Close();                               // later calls are dropped

 private:
  struct Queue;
  void Add(std::function<void()> call);

  std::unique_ptr<Queue> queue_;
};

// That of the running frame loop. Threads keep it, so that they may outlive the loop.
std::shared_ptr<HandOver> MainThread();

class Workers {
 public:
  // Without threads every job runs at once, within the call that hands it over: then tests are repeatable. Jobs that
  // are done go to `home`, if there is one.
  explicit Workers(int threads, std::shared_ptr<HandOver> home = nullptr);
  ~Workers();  // finishes all jobs handed over, except those that were to run later

  void Run(std::function<void()> job);
  // Once, that much real time later; without threads by the clock of the frame loop.
  void RunAfter(float seconds, std::function<void()> job);

  // Runs the function on a worker; its result or error arrives on the main thread.
  template <class Function, class Result = std::invoke_result_t<Function&>>
  Task<Result> Compute(Function function) {
    CompletionSource<Result> source;
    auto work = std::make_shared<Function>(std::move(function));
    Run([source, work, home = MainThread()] { home->Post(Capture<Result>(source, *work)); });
    return source.GetTask();
  }

 private:
  template <class Result, class Function>
  static std::function<void()> Capture(const CompletionSource<Result>& source, Function& function) {
    try {
      if constexpr (std::is_void_v<Result>) {
        function();
        return [source] { source.SetResult(); };
      } else {
        auto result = std::make_shared<Result>(function());
        return [source, result] { source.SetResult(std::move(*result)); };
      }
    } catch (...) {
      return [source, error = std::current_exception()] { source.SetError(error); };
    }
  }

  struct Pool;
  std::unique_ptr<Pool> pool_;
};

// That of the running frame loop.
Workers& GameWorkers();

// A thread of its own for work that lasts. Its body must come to an end soon after it is asked to.
class WorkerThread {
 public:
  using ShouldStop = std::function<bool()>;
  WorkerThread(std::string name, std::function<void(const ShouldStop&)> body);
  ~WorkerThread();  // asks it to stop and waits for it

 private:
  struct Thread;
  std::unique_ptr<Thread> thread_;
};

}  // namespace engine

/*
 * Runs jobs on a pool of threads and brings calls back to whichever thread runs the HandOver. Run
 * and RunAfter queue a job under the pool's lock, a thread takes it out and runs it unlocked, and
 * the finished job goes to the home HandOver, if there is one, to be destroyed there. A pool
 * without threads runs jobs on the caller's thread or in a routine of the frame loop. WorkerThread
 * instead gives one long body its own thread and asks it to stop.
 */
#include "engine/run/workers.h"

#include <pthread.h>

#include <atomic>
#include <chrono>
#include <condition_variable>
#include <deque>
#include <map>
#include <mutex>
#include <thread>
#include <vector>

#include "engine/base/crash_report.h"
#include "engine/run/frame_clock.h"
#include "engine/run/frame_parts.h"

namespace engine {
namespace {

// An exception that left a thread's function would end the program.
void RunJob(const std::function<void()>& job) {
  try {
    job();
  } catch (...) {
    ReportException(std::current_exception());
  }
}

}  // namespace

struct HandOver::Queue {
  std::mutex lock;
  std::vector<std::function<void()>> calls;
  bool isClosed = false;
};

HandOver::HandOver() : queue_(std::make_unique<Queue>()) {}
HandOver::~HandOver() = default;

void HandOver::Add(std::function<void()> call) {
  std::lock_guard guard(queue_->lock);
  // After Close the call is dropped, and destroyed on the adding thread.
  if (!queue_->isClosed) queue_->calls.push_back(std::move(call));
}

void HandOver::Post(std::function<void()> call) {
  Add(std::move(call));
  TellNews();
}

// Wraps the job in a call that does nothing, so that Run or Close destroys what it captured on its
// own thread.
void HandOver::GiveBack(std::function<void()> done) {
  Add([done = std::move(done)] {});
}

void HandOver::Run() {
  std::vector<std::function<void()>> calls;
  {
    std::lock_guard guard(queue_->lock);
    // Taken out first so that calls run unlocked and may post more, which wait for the next Run.
    calls.swap(queue_->calls);
  }
  for (const auto& call : calls) RunJob(call);
}

void HandOver::Close() {
  // Declared before the guard, so the calls die after the lock is released; a destructor that adds
  // a call would otherwise hang.
  std::vector<std::function<void()>> dropped;
  std::lock_guard guard(queue_->lock);
  queue_->isClosed = true;
  dropped.swap(queue_->calls);
}

struct Workers::Pool {
  using Clock = std::chrono::steady_clock;

  // Guards jobs, later and isEnding.
  std::mutex lock;
  std::condition_variable changed;
  std::deque<std::function<void()>> jobs;
  std::multimap<Clock::time_point, std::function<void()>> later;
  bool isEnding = false;
  std::vector<std::thread> threads;
  std::shared_ptr<HandOver> home;

  void Work() {
    std::unique_lock guard(lock);
    for (;;) {
      std::function<void()> job;
      // Due delayed jobs go before queued ones. The end comes only after both, so queued jobs
      // still run during shutdown.
      if (!later.empty() && later.begin()->first <= Clock::now()) {
        job = std::move(later.begin()->second);
        later.erase(later.begin());
      } else if (!jobs.empty()) {
        job = std::move(jobs.front());
        jobs.pop_front();
      } else if (isEnding) {
        return;
      } else if (later.empty()) {
        changed.wait(guard);
        continue;
      } else {
        // Waits on a copy of the time, since another thread may erase the entry meanwhile.
        changed.wait_until(guard, Clock::time_point(later.begin()->first));
        continue;
      }
      guard.unlock();
      RunJob(job);
      if (home) home->GiveBack(std::move(job));
      // Destroys what is left of the job before the lock is taken again.
      job = nullptr;
      guard.lock();
    }
  }
};

Workers::Workers(int threads, std::shared_ptr<HandOver> home) : pool_(std::make_unique<Pool>()) {
  // Set before the threads start, as they read it without the lock.
  pool_->home = std::move(home);
  for (int i = 0; i < threads; ++i) pool_->threads.emplace_back([pool = pool_.get()] { pool->Work(); });
}

Workers::~Workers() {
  std::multimap<Pool::Clock::time_point, std::function<void()>> dropped;
  {
    std::lock_guard guard(pool_->lock);
    pool_->isEnding = true;
    // Delayed jobs not yet taken are dropped, not run early; they are destroyed after the threads
    // have ended.
    dropped.swap(pool_->later);
  }
  pool_->changed.notify_all();
  for (std::thread& thread : pool_->threads) thread.join();
}

void Workers::Run(std::function<void()> job) {
  if (pool_->threads.empty()) return RunJob(job);
  {
    std::lock_guard guard(pool_->lock);
    pool_->jobs.push_back(std::move(job));
  }
  pool_->changed.notify_one();
}

namespace {

// Both arguments are taken by value because the routine outlives the call.
Steps RunLater(double at, std::function<void()> job) {
  while (GameTime().RealtimeSinceStartup() < at) co_yield NEXT_FRAME;
  job();
}

}  // namespace

void Workers::RunAfter(float seconds, std::function<void()> job) {
  if (pool_->threads.empty()) {
    LoopParts().routines.Start(nullptr, RunLater(GameTime().RealtimeSinceStartup() + seconds, std::move(job)));
    return;
  }
  {
    std::lock_guard guard(pool_->lock);
    pool_->later.emplace(Pool::Clock::now() + std::chrono::microseconds(FrameTime::ToMicroseconds(seconds)),
                         std::move(job));
  }
  // The woken thread works out its waiting time anew, as this job may be due before the one it
  // waited for.
  pool_->changed.notify_one();
}

struct WorkerThread::Thread {
  std::atomic<bool> shouldStop = false;
  std::thread thread;
};

WorkerThread::WorkerThread(std::string name, std::function<void(const ShouldStop&)> body)
    : thread_(std::make_unique<Thread>()) {
  // Linux takes thread names of at most 15 characters and refuses longer ones.
  thread_->thread = std::thread([thread = thread_.get(), name = name.substr(0, 15), body = std::move(body)] {
    pthread_setname_np(pthread_self(), name.c_str());
    RunJob([&] { body([thread] { return thread->shouldStop.load(); }); });
  });
}

// Blocks until the body returns, so the body must ask ShouldStop regularly.
WorkerThread::~WorkerThread() {
  thread_->shouldStop = true;
  thread_->thread.join();
}

}  // namespace engine

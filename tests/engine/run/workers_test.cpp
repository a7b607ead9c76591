/*
 * Sends jobs, timers and posted calls through worker threads and checks on which thread and in
 * what order their effects appear. Most tests make a FrameLoop first and then call Frame, which
 * delivers finished results and posted functions to the main thread. A loop made without a number
 * runs a job inside the Compute call itself.
 */
#include "engine/run/workers.h"

#include <gtest/gtest.h>

#include <atomic>
#include <chrono>
#include <latch>
#include <thread>

#include "engine/run/frame_loop.h"

namespace engine {
namespace {

// Frames until the test holds; gives up after some seconds.
template <class Test>
bool FrameUntil(FrameLoop& loop, Test test) {
  for (int i = 0; i < 5000 && !test(); ++i) {
    loop.Frame(0.001f);
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  // Asked once more, so that a condition met by the very last frame still counts.
  return test();
}

TEST(Workers, ResultsAndErrorsArriveOnTheMainThread) {
  FrameLoop loop(3);
  std::thread::id home = std::this_thread::get_id();
  // The id is a parameter because parameters are copied into the coroutine's frame, while captures
  // stay in the lambda object.
  auto work = [](std::thread::id home) -> Task<int> {
    auto compute = [home] { return std::this_thread::get_id() == home ? 0 : 20; };
    // Computed elsewhere this gives 20, resuming at home makes it 21, and the caught error doubles
    // it to 42. A job run on the main thread would end at 2.
    int result = co_await GameWorkers().Compute(compute);
    if (std::this_thread::get_id() == home) ++result;
    auto fail = [] { throw std::runtime_error("broken"); };
    Task<> failing = GameWorkers().Compute(fail);
    try {
      co_await failing;
    } catch (const std::runtime_error&) {
      result *= 2;
    }
    co_return result;
  };
  Task<int> task = work(home);
  ASSERT_TRUE(FrameUntil(loop, [&] { return task.IsDone(); }));
  EXPECT_EQ(*task.Operation()->value, 42);
}

TEST(Workers, WithoutThreadsJobsRunAtOnceAndResultsComeWithTheNextFrame) {
  FrameLoop loop;
  int runs = 0;
  Task<int> task = GameWorkers().Compute([&] { return ++runs; });
  EXPECT_EQ(runs, 1);
  EXPECT_FALSE(task.IsDone());
  GameWorkers().RunAfter(0.5f, [&] { ++runs; });
  // This frame delivers the result but leaves the timer at 0.4 of 0.5 seconds; the next 0.1 sets
  // it off.
  loop.Frame(0.4f);
  EXPECT_TRUE(task.IsDone());
  EXPECT_EQ(runs, 1);
  loop.Frame(0.1f);
  EXPECT_EQ(runs, 2);
}

TEST(Workers, CallsFromManyThreadsKeepTheirOrder) {
  FrameLoop loop;
  std::vector<int> seen[4];
  {
    std::vector<std::unique_ptr<WorkerThread>> threads;
    for (auto& list : seen) {
      threads.push_back(std::make_unique<WorkerThread>("poster", [&list, home = MainThread()](const auto& shouldStop) {
        // The lists need no lock, as the posted functions change them on the main thread, within
        // Frame.
        for (int i = 0; i < 1000 && !shouldStop(); ++i) home->Post([&list, i] { list.push_back(i); });
      }));
    }
    FrameUntil(loop, [&] {
      return std::all_of(std::begin(seen), std::end(seen), [](const auto& list) { return list.size() == 1000; });
    });
  }
  for (const auto& list : seen) {
    EXPECT_EQ(list.size(), 1000u);
    EXPECT_TRUE(std::is_sorted(list.begin(), list.end()));
  }
}

TEST(Workers, TimersFireOnceAndJobsAreFinishedAtTheEnd) {
  std::atomic<int> runs = 0;
  {
    Workers workers(2);
    workers.RunAfter(0.01f, [&] { ++runs; });
    workers.RunAfter(1000, [&] { runs += 1000; });
    for (int i = 0; i < 5000 && runs == 0; ++i) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    // Leaving the scope must finish these 100 jobs but drop the long timer: 1 + 100 = 101.
    for (int i = 0; i < 100; ++i) workers.Run([&] { ++runs; });
  }
  EXPECT_EQ(runs, 101);
}

// Whoever has got a result may be done with all that the job still holds, and use it at the same time.
TEST(Workers, WhatAJobHoldsIsDestroyedOnTheMainThread) {
  struct Held {
    std::thread::id& destroyer;
    ~Held() { destroyer = std::this_thread::get_id(); }
  };
  FrameLoop loop(1);
  std::thread::id ofJob, ofWork;
  std::latch isDropped(1);
  bool hasCome = false;
  GameWorkers().Run([&, held = std::make_shared<Held>(ofJob), home = MainThread()] {
    home->Post([&hasCome, held] { hasCome = true; });
    // Holds the job's own share of held until the main thread has dropped the posted one, so the
    // job's share is the last.
    isDropped.wait();
  });
  EXPECT_TRUE(FrameUntil(loop, [&] { return hasCome; }));
  isDropped.count_down();
  auto held = std::make_shared<Held>(ofWork);
  const Task<> task = GameWorkers().Compute([held = std::move(held)] {});
  // A default id belongs to no thread, so it means "not destroyed yet".
  ASSERT_TRUE(FrameUntil(loop, [&] { return ofJob != std::thread::id() && ofWork != std::thread::id(); }));
  EXPECT_EQ(ofJob, std::this_thread::get_id());
  EXPECT_EQ(ofWork, std::this_thread::get_id());
}

TEST(Workers, AThreadMayOutliveTheFrameLoop) {
  auto loop = std::make_unique<FrameLoop>(1);
  std::shared_ptr<HandOver> home = MainThread();
  loop = nullptr;
  // The shared pointer keeps the HandOver alive after its loop, but what is posted now must not
  // run.
  home->Post([] { FAIL(); });
}

}  // namespace
}  // namespace engine

/*
 * Tests the order of work within a frame, the clocks that a frame moves and the pace of the
 * running loop. Frame does a single step with a given duration, while Run repeats frames until
 * Quit. Clocks, scenes, workers and the main thread's queue are reached through global functions,
 * so each test first makes its own FrameLoop.
 */
#include "engine/run/frame_loop.h"

#include <gtest/gtest.h>

#include <chrono>
#include <thread>

#include "engine/run/component.h"
#include "engine/run/frame_clock.h"
#include "engine/run/scene.h"
#include "engine/run/task.h"
#include "engine/run/time.h"
#include "engine/run/workers.h"

namespace engine {
namespace {

using Log = std::vector<std::string>;

struct HookWriter : Component {
  Log* log = nullptr;
  void OnStart() override { log->push_back("start"); }
  void OnFixedUpdate() override { log->push_back("fixed step"); }
  void OnUpdate() override { log->push_back("update"); }
  void OnLateUpdate() override { log->push_back("late update"); }
  void OnDestroy() override { log->push_back("destroy"); }
};

// Everything is registered in an order unlike the expected one, so the log shows the loop's order
// and not that of registration.
TEST(FrameLoop, AFrameHasAFixedOrder) {
  FrameLoop loop;
  Log log;
  auto say = [&](const char* what) { return [&log, what] { log.push_back(what); }; };
  Subscription render = loop.On(FrameLoop::Stage::RENDER, say("render"));
  Subscription animate = loop.On(FrameLoop::Stage::ANIMATE, say("animate"));
  Subscription input = loop.On(FrameLoop::Stage::INPUT, say("input"));
  HookWriter& writer = SceneObject::Create("writer").AddComponent<HookWriter>();
  // Set after the component was added, which is early enough because OnStart waits for the frame;
  // the hooks write through this pointer.
  writer.log = &log;
  writer.CallLater(0, say("delayed call"));
  auto routine = [&]() -> Steps {
    co_yield NEXT_FRAME;
    log.push_back("routine");
    co_yield END_OF_FRAME;
    log.push_back("end of frame");
  };
  writer.StartRoutine(StepsOf(routine));
  MainThread()->Post(say("other thread"));
  GameScenes().Register("scene", say("scene"));
  GameScenes().Load("scene", LoadMode::ADDITIVE);
  // The object still goes through its start, step and updates in this frame and is destroyed after
  // the late update. Its routine therefore never reaches the end of the frame: "routine" appears
  // twice, "end of frame" only once, from the other object.
  writer.Object().Destroy();
  SceneObject& other = SceneObject::Create("other");
  other.AddComponent<Component>().StartRoutine(StepsOf(routine));

  loop.Frame(0.02f);
  EXPECT_EQ(log, (Log{"input", "other thread", "scene", "start", "fixed step", "update", "routine", "routine",
                      "delayed call", "animate", "late update", "destroy", "render", "end of frame"}));
}

// Ten frames of 0.1 s at half scale give 0.5 s of game time and 1 s unscaled. Ten paused frames
// then move only the real time, to 2 s, and the Unix time, by 2000 ms; they do not count as
// frames.
TEST(FrameLoop, TheTimeBasesGoTheirOwnWays) {
  FrameLoop loop;
  FrameTime& time = GameTime();
  time.SetUnixTime(1'734'500'000'000.0);
  time.SetTimeScale(0.5f);
  for (int i = 0; i < 10; ++i) loop.Frame(0.1f);
  EXPECT_FLOAT_EQ(time.DeltaTime(), 0.05f);
  loop.SetPaused(true);
  for (int i = 0; i < 10; ++i) loop.Frame(0.1f);
  EXPECT_EQ(time.Time(), 0.5);
  EXPECT_EQ(time.UnscaledTime(), 1);
  EXPECT_EQ(time.RealtimeSinceStartup(), 2);
  EXPECT_EQ(time.UnixTime(), 1'734'500'002'000.0);
  EXPECT_EQ(time.FrameCount(), 10);
}

// At 100 pictures a second a frame lasts 10 ms, so quitting at frame 3 must take at least 0.03 s.
// TellShown reports that there was a picture to keep time for.
TEST(FrameLoop, PicturesKeepTheirTime) {
  FrameLoop loop;
  GameTime().SetTargetFrameRate(100);
  Subscription pictures = loop.On(FrameLoop::Stage::RENDER, [] { TellShown(); });
  Subscription input = loop.On(FrameLoop::Stage::INPUT, [&] {
    if (GameTime().FrameCount() == 3) loop.Quit();
  });
  loop.Run();
  EXPECT_GE(GameTime().RealtimeSinceStartup(), 0.03);
  EXPECT_GT(GameTime().UnixTime(), 1'700'000'000'000.0);
}

TEST(FrameLoop, WhatComesDoesNotWaitForTheClockWhileNobodySeesAnything) {
  FrameLoop loop(1);
  GameTime().SetTargetFrameRate(1);
  int answers = 0;
  std::function<void()> ask = [&] {
    // The main thread's queue is fetched here, before the work moves to another thread. The worker
    // only posts back to it, so answers is touched by the main thread alone and needs no lock.
    GameWorkers().Run([&, home = MainThread()] {
      std::this_thread::sleep_for(std::chrono::milliseconds(10));
      home->Post([&] { ++answers < 20 ? ask() : loop.Quit(); });
    });
  };
  ask();
  loop.Run();
  EXPECT_EQ(answers, 20);
  EXPECT_LT(GameTime().RealtimeSinceStartup(), 5);  // by the clock it would be 20
  // At most 12 frames for each answer: the loop has to sleep until something is posted and may not
  // spin through empty frames.
  EXPECT_LT(GameTime().FrameCount(), 20 * 12);      // and waiting takes no frames
}

// A second loop is refused while the first one lives, and so is a frame started from within a
// frame.
TEST(FrameLoop, OnlyOneRunsAtATime) {
  FrameLoop loop;
  EXPECT_THROW(FrameLoop(), std::logic_error);
  Subscription input = loop.On(FrameLoop::Stage::INPUT, [&] { EXPECT_THROW(loop.Frame(), std::logic_error); });
  loop.Frame();
}

}  // namespace
}  // namespace engine

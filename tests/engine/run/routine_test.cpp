/*
 * Checks how a component's routines run: Steps, mostly coroutines, are handed to StartRoutine, run
 * to their first yield at once and are advanced by the frame loop when what they yielded is over.
 * The tests count frames and read a log that the steps write, which shows what ran and when. They
 * cover the kinds of waits, the ways to stop a routine, errors, and a plain class in place of a
 * coroutine.
 */
#include "engine/run/routine.h"

#include <gtest/gtest.h>

#include "engine/base/crash_report.h"
#include "engine/run/component.h"
#include "engine/run/frame_loop.h"
#include "engine/run/time.h"

namespace engine {
namespace {

class Host : public Component {};

class RoutineTest : public testing::Test {
 protected:
  FrameLoop loop;
  SceneObject& object = SceneObject::Create("host");
  Host& host = object.AddComponent<Host>();
  std::string log;

  // Writes one letter per step. The last letter is followed by a wait too, so "ab" is over after
  // two frames, not one. The string is taken by value because the coroutine outlives the call.
  Steps Write(std::string letters) {
    for (char letter : letters) {
      log += letter;
      co_yield NEXT_FRAME;
    }
  }
};

TEST_F(RoutineTest, TheFirstStepRunsAtOnceThenOnePerFrame) {
  RoutineHandle routine = host.StartRoutine(Write("abc"));
  EXPECT_EQ(log, "a");
  loop.Frame();
  EXPECT_EQ(log, "ab");
  loop.Frame();
  EXPECT_FALSE(routine->IsDone());
  loop.Frame();
  EXPECT_EQ(log, "abc");
  EXPECT_TRUE(routine->IsDone());
}

TEST_F(RoutineTest, OneStartedDuringUpdatesWaitsForTheNextFrame) {
  struct Starter : Component {
    std::function<void()> start;
    void OnUpdate() override {
      // Swaps in an empty function before the call, so later updates start nothing.
      std::exchange(start, [] {})();
    }
  };
  object.AddComponent<Starter>().start = [&] { host.StartRoutine(Write("ab")); };
  loop.Frame();
  EXPECT_EQ(log, "a");
}

// Counts the frames until it may go on.
struct Countdown : AsyncOperation {
  explicit Countdown(int frames) : left(frames) {}
  // Asking counts down, so the result depends on being asked once per frame. From 3 it answers no
  // at the yield and in two frames, then yes in the third; from 0 it answers yes at once.
  bool IsDone() override { return left-- <= 0; }
  int left;
};

TEST_F(RoutineTest, EachYieldWaitsForWhatItNames) {
  struct Case {
    const char* name;
    std::function<Yield()> wait;
    int frames;  // of 0.1 s until the routine goes on
  };
  // Operations and routines that are over already cost no frame, but empty steps and a wait of
  // zero seconds still cost one.
  const Case cases[] = {
      {"next frame", [] { return NEXT_FRAME; }, 1},
      {"nothing", [] { return Yield(Steps()); }, 1},
      {"no seconds", [] { return WaitForSeconds(0); }, 1},
      {"seconds", [] { return WaitForSeconds(0.7f); }, 7},
      {"operation", [] { return std::make_shared<Countdown>(3); }, 3},
      {"operation already done", [] { return std::make_shared<Countdown>(0); }, 0},
      {"nested steps", [&] { return Write("ab"); }, 2},
      {"running routine", [&] { return host.StartRoutine(Write("ab")); }, 2},
      {"ended routine", [&] { return host.StartRoutine(Write("")); }, 0},
  };
  for (const Case& c : cases) {
    bool isOver = false;
    auto wait = [&]() -> Steps {
      co_yield c.wait();
      isOver = true;
    };
    host.StartRoutine(StepsOf(wait));
    for (int frame = 0; frame < c.frames; ++frame) {
      EXPECT_FALSE(isOver) << c.name << ", frame " << frame;
      loop.Frame(0.1f);
    }
    EXPECT_TRUE(isOver) << c.name;
  }
}

TEST_F(RoutineTest, SecondsFollowTheTimeScale) {
  bool isOver = false;
  auto wait = [&]() -> Steps {
    co_yield WaitForSeconds(0.2f);
    isOver = true;
  };
  host.StartRoutine(StepsOf(wait));
  GameTime().SetTimeScale(0);
  loop.Frame(10);
  EXPECT_FALSE(isOver);
  GameTime().SetTimeScale(0.5f);
  // Half speed turns 0.4 s into the 0.2 s waited for; the 10 s before counted for nothing at scale
  // 0.
  loop.Frame(0.4f);
  EXPECT_TRUE(isOver);
}

TEST_F(RoutineTest, TheEndOfTheFrameComesAfterThePictures) {
  Subscription render = loop.On(FrameLoop::Stage::RENDER, [&] { log += "r"; });
  auto wait = [&]() -> Steps {
    for (int i = 0; i < 2; ++i) {
      co_yield END_OF_FRAME;
      log += "e";
    }
  };
  host.StartRoutine(StepsOf(wait));
  loop.Frame();
  loop.Frame();
  EXPECT_EQ(log, "rere");
}

TEST_F(RoutineTest, RoutinesAreStoppedByHandleByStepsOrAll) {
  Steps steps = Write("abc");
  RoutineHandle first = host.StartRoutine(steps);
  host.StopRoutine(steps);
  EXPECT_TRUE(first->IsDone());
  RoutineHandle second = host.StartRoutine(Write("def"));
  host.StopRoutine(second);
  host.StopRoutine(second);
  host.StartRoutine(Write("ghi"));
  host.StartRoutine(Write("jkl"));
  host.StopAllRoutines();
  loop.Frame();
  EXPECT_EQ(log, "adgj");
}

TEST_F(RoutineTest, WhoWaitsForAStoppedRoutineGoesOn) {
  RoutineHandle stopped = host.StartRoutine(Write("abc"));
  auto wait = [&]() -> Steps {
    co_yield stopped;
    log += "!";
  };
  host.StartRoutine(StepsOf(wait));
  // The waiting routine must not hang on one that can no longer finish; it goes on in the next
  // frame.
  host.StopRoutine(stopped);
  loop.Frame();
  EXPECT_EQ(log, "a!");
}

TEST_F(RoutineTest, ARoutineEndsWithItsHost) {
  host.StartRoutine(Write("ab"));
  host.SetEnabled(false);
  loop.Frame();
  EXPECT_EQ(log, "ab") << "disabling the component alone stops nothing";

  log.clear();
  RoutineHandle inactive = host.StartRoutine(Write("abc"));
  // Unlike disabling the component, switching the object off ends the routine, and switching it on
  // again does not bring it back.
  object.SetActive(false);
  object.SetActive(true);
  EXPECT_TRUE(inactive->IsDone());

  RoutineHandle destroyed = host.StartRoutine(Write("xyz"));
  // Destroyed at the end of the next frame, so y is still written but z is not.
  object.Destroy();
  loop.Frame();
  loop.Frame();
  EXPECT_TRUE(destroyed->IsDone());
  EXPECT_EQ(log, "axy");
}

TEST_F(RoutineTest, AHiddenObjectMayStartTheRoutineThatShowsIt) {
  // It is the act of switching off that ends routines; one started on an object that is already
  // inactive runs.
  object.SetActive(false);
  auto show = [&]() -> Steps {
    co_yield NEXT_FRAME;
    object.SetActive(true);
    co_yield NEXT_FRAME;
    log += "shown";
  };
  host.StartRoutine(StepsOf(show));
  loop.Frame();
  loop.Frame();
  EXPECT_EQ(log, "shown");
}

TEST_F(RoutineTest, ARoutineMayStopItselfOrItsHostWhileItRuns) {
  auto leave = [&]() -> Steps {
    co_yield NEXT_FRAME;
    // A coroutine can't be freed while it runs, so it goes on to its next yield and is dropped
    // there.
    object.DestroyNow();
    log += "still here";
    co_yield NEXT_FRAME;
    log += ", too long";
  };
  host.StartRoutine(StepsOf(leave));
  loop.Frame();
  loop.Frame();
  EXPECT_EQ(log, "still here");
}

TEST_F(RoutineTest, AnErrorEndsThatRoutineOnly) {
  ClearCrashReports();
  auto fail = [&]() -> Steps {
    co_yield NEXT_FRAME;
    throw std::runtime_error("broken");
  };
  Steps steps = StepsOf(fail);
  RoutineHandle broken = host.StartRoutine(steps);
  host.StartRoutine(Write("ab"));
  loop.Frame();
  ASSERT_EQ(CrashReports().size(), 1u);
  EXPECT_EQ(CrashReports()[0].message, "broken");
  EXPECT_TRUE(broken->IsDone());
  EXPECT_EQ(log, "ab");
}

TEST_F(RoutineTest, AfterItsEndItAnswersFinishedForEver) {
  Steps steps = Write("a");
  EXPECT_TRUE(steps->MoveNext());
  EXPECT_FALSE(steps->MoveNext());
  EXPECT_FALSE(steps->MoveNext());
  auto fail = []() -> Steps {
    // The co_return makes this a coroutine; without it fail() itself would throw, before MoveNext
    // is called.
    if (true) throw std::runtime_error("broken");
    co_return;
  };
  steps = fail();
  EXPECT_THROW(steps->MoveNext(), std::runtime_error);
  EXPECT_FALSE(steps->MoveNext());
}

// What a group of routines is built like: a plain class that advances others.
TEST_F(RoutineTest, APlainClassCanBeSteps) {
  struct Both : Enumerator {
    Steps a, b;
    bool MoveNext() override {
      // Kept in a variable so that both advance: with a->MoveNext() on the left of ||, b would
      // stand still while a runs.
      bool isRunning = a->MoveNext();
      return b->MoveNext() || isRunning;
    }
  };
  auto both = std::make_shared<Both>();
  both->a = Write("abc");
  both->b = Write("x");
  host.StartRoutine(both);
  for (int i = 0; i < 3; ++i) loop.Frame();
  EXPECT_EQ(log, "axbc");
}

}  // namespace
}  // namespace engine

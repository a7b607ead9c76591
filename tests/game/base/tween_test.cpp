/*
 * Plays tweens, timers and routines frame by frame and compares the order of their callbacks as
 * one string. Callbacks append to the shared notes, and a bar closes each frame, so a string shows
 * both what happened and in which frame. Frames last 0.25 s, which binary floats hold exactly, so
 * values can be compared as text.
 */
#include "game/base/waiting/tween.h"

#include <gtest/gtest.h>

#include <string>

#include "engine/base/log.h"
#include "engine/base/number_text.h"
#include "engine/run/frame_loop.h"
#include "engine/run/time.h"
#include "game/base/waiting/routine2.h"
#include "game/base/waiting/routine_host.h"
#include "game/base/waiting/timers.h"

namespace game {
namespace {

class TweenTest : public testing::Test {
 protected:
  TweenPtr Noted(float time, float delay = 0) {
    return Tween::Create(0, 1, time, delay)
        ->OnStart([this] { notes += 's'; })
        ->OnUpdate([this](float value) { notes += NumberText(value) + " "; })
        ->OnComplete([this] { notes += 'c'; });
  }
  std::string Frames(int count, float seconds = 0.25f) {
    // Clearing first means that whatever Play or MoveNext noted before this call does not show up
    // in the result.
    notes.clear();
    for (int i = 0; i < count; ++i) {
      loop.Frame(seconds);
      notes += '|';
    }
    return notes;
  }

  LogCapture log;
  FrameLoop loop;
  std::string notes;
};

using TimerTest = TweenTest;

TEST_F(TweenTest, ReportsItsStartEveryFrameAndItsEnd) {
  Noted(0.5f)->Play();
  // The first frame reports the start value and then 0.25 / 0.5 = 0.5. The second reaches 1, but
  // completion comes a frame later, with 1 reported again.
  EXPECT_EQ(Frames(4), "s0 0.5 |1 |1 c||");
}

TEST_F(TweenTest, TheFrameInWhichTheDelayRunsOutCountsWhole) {
  Noted(1, 0.3f)->Play();
  // After two frames 0.5 s have passed and the delay of 0.3 is over. The value is 0.25, not 0.2,
  // because the frame's whole length counts.
  EXPECT_EQ(Frames(3), "|s0 0.25 |0.5 |");
  TweenPtr atOnce = Noted(0);
  atOnce->Play();
  EXPECT_EQ(Frames(1), "0.75 s0 1 c|");
  EXPECT_FALSE(atOnce->IsPlaying());
  atOnce->Play();
  // Playing a finished tween again reports its end value and completion, without a second start.
  // The leading "1 " and the later "1 c" belong to the longer tween.
  EXPECT_EQ(Frames(2), "1 1 c|1 c|");
}

TEST_F(TweenTest, StopsGoesOnAndPausesWithAllOthers) {
  TweenPtr tween = Noted(1);
  tween->Play();
  // A second Play must not add the tween twice: one frame after the stop it stands at 0.5, not
  // further.
  tween->Play();
  Frames(1);
  tween->Stop();
  EXPECT_EQ(Frames(1), "|");
  tween->Play();
  EXPECT_EQ(Frames(1), "0.5 |");
  Tween::GlobalPause();
  EXPECT_EQ(Frames(2), "||");
  Tween::GlobalResume();
  GameTime().SetTimeScale(2);
  // Doubled time makes the frame 0.5 s long, which takes the value from 0.5 to 1.
  EXPECT_EQ(Frames(1), "1 |");
}

TEST_F(TweenTest, MovesVectorsAlongItsCurve) {
  Vector3 last;
  Tween::Create({0, 2, 4}, {8, 2, 0}, 1, 0, Easing::easeInQuad)
      ->OnUpdate([&](const Vector3& value) { last = value; })
      ->Play();
  Frames(2);
  // Halfway, the quadratic curve gives 0.25: x is 8 * 0.25 = 2 and z is 4 - 4 * 0.25 = 3. The
  // extra parentheses keep the macro from splitting its argument at the commas in the braces.
  EXPECT_TRUE((last == Vector3{2, 2, 3}));
}

TEST_F(TweenTest, AsARoutineItEndsWithTheTween) {
  TweenPtr tween = Noted(0.25f);
  Routine2Ptr routine = Routine2::Serial(tween->ToRoutine(), Routine2::Func([this] { notes += 'x'; }));
  EngineUtils::StartAsyncRoutine(routine);
  EXPECT_EQ(Frames(3), "s0 1 |1 cx||");

  TweenPtr stopped = Noted(1);
  routine = stopped->ToRoutine();
  routine->MoveNext();
  // Stopping the routine stops its tween as well, or the next frame would note a value.
  routine->Stop();
  EXPECT_EQ(Frames(1), "|");
}

TEST_F(TweenTest, OneThatFailsDoesNotHoldTheOthersForEver) {
  Tween::Create(0, 1, 1)->OnUpdate([](float) { throw std::runtime_error("gone"); })->Play();
  Noted(1)->Play();
  // The exception costs the other tween its first frame; from the second on it runs, and the
  // failed one is gone.
  EXPECT_EQ(Frames(2), "|s0 0.25 |");
}

TEST_F(TimerTest, CallsBackOnceUnlessCleared) {
  int first = Timer::SetTimeout(500, [this] { notes += 'a'; });
  int second = Timer::SetTimeout(500, [this] { notes += 'b'; });
  Timer::SetTimeout(0, [this] { notes += 'c'; });
  // Even a timeout of 0 waits for the next frame and never calls back from within SetTimeout.
  EXPECT_EQ(notes, "");
  EXPECT_EQ(second, first + 1);
  Timer::ClearTimeout(first);
  Timer::ClearTimeout(999);
  EXPECT_EQ(Frames(4), "c|b|||");
}

TEST_F(TimerTest, RoutinesWaitForAKeeper) {
  TimeKeeper keeper;
  EngineUtils::StartAsyncRoutine(Routine2::Serial(keeper.ReserveCompletionAfterSeconds(0.5f),
                                                  Routine2::Func([this] { notes += 'r'; }), keeper.Wait(),
                                                  Routine2::Func([this] { notes += 'k'; })));
  // Reserving only starts the clock, so 'r' comes in the first frame; Wait is what holds 'k' back
  // until the fourth.
  EXPECT_EQ(Frames(5), "r|||k||");
  EXPECT_TRUE(keeper.IsComplete());
}

TEST_F(TimerTest, WorkOnTheHostEndsWhenStopped) {
  RoutineHandle delayed = EngineUtils::StartAsyncRoutine(EngineUtils::DelayedAction(0, [this] { notes += 'd'; }));
  Steps steps = EngineUtils::DelayedAction(0.5f, [this] { notes += 'e'; });
  EngineUtils::StartAsyncRoutine(steps);
  EXPECT_EQ(Frames(1), "d|");
  EXPECT_TRUE(delayed->IsDone());
  // Stopped after 0.25 of its 0.5 s, the action never runs. Stopping an empty handle does nothing.
  EngineUtils::StopAsyncRoutine(steps);
  EngineUtils::StopAsyncRoutine(RoutineHandle());
  EXPECT_EQ(Frames(4), "||||");
}

}  // namespace
}  // namespace game

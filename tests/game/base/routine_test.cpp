/*
 * Steps the older routines and the asynchronous groups and compares their notes, with a letter for
 * a note and a bar for the end of a step. Here plain actions take a step of their own, so two of
 * them in a row give "a|b||", the last bar being the step that finds nothing left. Members made
 * from Steps still hand over within a step. The groups add batches, a final part, pausing and
 * nested waiting.
 */
#include "game/base/waiting/older/routine.h"

#include "game/base/waiting/older/async_routine_group.h"
#include "game/base/waiting/tween.h"
#include "tests/game/base/steps_fixture.h"

namespace game {
namespace {

class StepsTest : public StepsFixture {
 protected:
  std::function<void()> Note(char letter) {
    return [this, letter] { notes += letter; };
  }
};

using RoutineTest = StepsTest;
using AsyncRoutineGroupTest = StepsTest;

TEST_F(RoutineTest, ActionsTakeAStepEach) {
  EXPECT_EQ(Run(Routine::Serial(Routine::Func(Note('a')), Routine::Func(Note('b')))), "a|b||");
  EXPECT_EQ(Run(Routine::Serial(Routine::Wait(0), Routine::Func(Note('a')))), "a||");
  EXPECT_EQ(Run(Routine::Then(0.2f, Noting('a', 1), Noting('b', 1))), "||ab|");
  // Building the routine takes a step of its own before its first note.
  EXPECT_EQ(Run(Routine::Lazy([this] { return Noting('a', 2); })), "|a|a|");
  EXPECT_EQ(Run(Routine::Empty()), "|");
}

TEST_F(RoutineTest, MembersCanJumpTheQueue) {
  RoutinePtr routine = Routine::Serial(Noting('a', 2), Noting('b', 1));
  routine->MoveNext();
  routine->UnShift(Noting('x', 1));
  routine->Add(Noting('c', 1));
  // The member at work finishes first: a makes its second note, then x goes ahead of b, and c
  // comes last.
  EXPECT_EQ(Run(routine), "axbc|");
  // A routine that has run out can be given more and run again.
  routine->Add(Noting('d', 1));
  EXPECT_EQ(Run(routine), "d|");
}

TEST_F(RoutineTest, ErrorsGoNoFurther) {
  auto fail = []() -> Steps {
    throw std::runtime_error("broken");
    // Never reached, but it makes the lambda a coroutine; without it the error would be thrown by
    // the call and not by the first step.
    co_yield NEXT_FRAME;
  };
  EXPECT_EQ(Run(Routine::Serial(fail(), Noting('a', 1))), "a|");
  EXPECT_EQ(CountReports(), 1);
  // Without a handler, an error of the last member ends a parallel routine, though another would go on.
  RoutinePtr parallel = Routine::Parallel(Noting('a', 3), fail());
  EXPECT_EQ(Run(parallel), "a|");
  EXPECT_EQ(CountReports(), 2);
  // The failed member is gone, and a still has two of its three steps left.
  EXPECT_EQ(Run(parallel), "a|a|");

  parallel = Routine::Parallel(Noting('a', 2), fail());
  parallel->ErrorHandler = [this](std::exception_ptr) { notes += 'e'; };
  // With a handler the routine goes on, and the error is not reported.
  EXPECT_EQ(Run(parallel), "ae|a|");
  EXPECT_EQ(CountReports(), 2);
}

TEST_F(RoutineTest, StopReachesMembersAndTheirTweens) {
  TweenPtr tween = Tween::Create();
  RoutinePtr routine = Routine::Serial(Routine::Parallel(Routine::Tween(tween)), Noting('b', 1));
  routine->MoveNext();
  EXPECT_TRUE(tween->IsPlaying());
  routine->Stop();
  // The stop has to pass through the serial and the parallel routine to reach the tween.
  EXPECT_FALSE(tween->IsPlaying());
  EXPECT_EQ(Run(routine), "|");

  RoutinePtr self;
  self = Routine::Serial(Routine::Func([&] { self->Stop(); }), Noting('c', 1));
  // The routine stops itself during its first member, so c never runs.
  EXPECT_EQ(Run(self), "||");
}

TEST_F(RoutineTest, TweensFollowEachOther) {
  std::vector<TweenPtr> tweens{Tween::Create(0, 1, 1), Tween::Create(0, 1, 1), Tween::TimeSlide(0.5f),
                               Tween::Create(0, 1, 1)};
  Routine::SerialTween(tweens);
  EXPECT_EQ(tweens[0]->delay, 0);
  EXPECT_EQ(tweens[1]->delay, 1);
  // Two tweens of length 1 end at 2, and the slide pulls the next start back by 0.5 to 1.5.
  EXPECT_EQ(tweens[3]->delay, 1.5f);
}

TEST_F(AsyncRoutineGroupTest, StepsEveryRoutineOncePerStep) {
  EXPECT_EQ(Run(AsyncRoutineGroup::Create()), "|");
  EXPECT_EQ(Run(AsyncRoutineGroup::Create(AsyncRoutineGroup::Func(Note('a')))), "a||");
  EXPECT_EQ(Run(AsyncRoutineGroup::Create(Noting('a', 2), Noting('b', 3))), "ab|ab|b|");
  // In a sequence b starts in the step in which a ends.
  EXPECT_EQ(Run(AsyncRoutineGroup::Create(AsyncRoutineGroup::Sequence(Noting('a', 2), Noting('b', 1)))), "a|ab|");
}

TEST_F(AsyncRoutineGroupTest, RoutinesRestUntilWhatTheyYieldedIsOver) {
  auto outer = [](Steps inner, std::function<void()> note) -> Steps {
    note();
    // The outer routine rests here until the inner one has ended. The inner one starts a step
    // later, and the outer one resumes in the step of its last note: "o|i|io|".
    co_yield inner;
    note();
  };
  EXPECT_EQ(Run(AsyncRoutineGroup::Create(outer(Noting('i', 2), Note('o')))), "o|i|io|");
  // Three levels unwind within one step: i ends, then m is noted, then o.
  EXPECT_EQ(Run(AsyncRoutineGroup::Create(outer(outer(Noting('i', 1), Note('m')), Note('o')))), "o|m|imo|");

  auto sleeper = [](std::function<void()> note) -> Steps {
    co_yield WaitForSeconds(0.2f);
    note();
  };
  // Seconds begin one step after they were yielded.
  EXPECT_EQ(Run(AsyncRoutineGroup::Create(sleeper(Note('a')))), "|||a|");
  // Even a wait of no seconds takes a step before the group ends.
  EXPECT_EQ(Run(AsyncRoutineGroup::Create(AsyncRoutineGroup::WaitForSeconds(0))), "||");
  EXPECT_EQ(Run(AsyncRoutineGroup::Create(AsyncRoutineGroup::Lazy([this] { return Noting('a', 2); }))), "|a|a|");
}

TEST_F(AsyncRoutineGroupTest, BatchesFollowAllWorkBeforeThem) {
  auto group = AsyncRoutineGroup::Create(Noting('a', 2))
                   ->Finally(Noting('f', 1))
                   ->Next(Noting('b', 1), Noting('c', 2))
                   ->Next(Noting('d', 1));
  // An empty step separates the batches, and the final part comes last although it was given
  // before them.
  EXPECT_EQ(Run(group), "a|a||bc|c||d||f|");
  EXPECT_EQ(Run(AsyncRoutineGroup::Create()->Next(Noting('a', 1))), "||a|");
}

TEST_F(AsyncRoutineGroupTest, CanBeEmptiedPausedAndUsedAgain) {
  auto group = AsyncRoutineGroup::Create(Noting('a', 9))->Next(Noting('b', 1))->Finally(Noting('f', 1));
  group->MoveNext();
  EXPECT_TRUE(group->HasTask());
  group->SetIsPause(true);
  // A paused group still says that it has more to do, so its host keeps stepping it.
  EXPECT_TRUE(group->MoveNext());
  group->SetIsPause(false);
  group->Abort();
  EXPECT_FALSE(group->HasTask());
  // Abort drops the running routine and the waiting batch, but the final part still runs.
  EXPECT_EQ(Run(group), "||f|");
  group->Add(Noting('c', 1));
  // The final part has been used up and does not run a second time.
  EXPECT_EQ(Run(group), "c|");
}

}  // namespace
}  // namespace game

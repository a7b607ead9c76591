/*
 * Steps routines through whole runs and compares the notes they leave. In the expected strings a
 * letter is a member's note and a bar ends a step; the waits fit steps of 0.1 seconds, so "ab||c|"
 * is three steps with 0.2 seconds between b and c. Run starts with empty notes and leaves its
 * result in them, so steps taken by hand beforehand do not show. The tests cover groups, end
 * times, stopping, errors and what a routine yields to its host.
 */
#include "game/base/waiting/routine2.h"

#include "game/base/waiting/routine_host.h"
#include "tests/game/base/steps_fixture.h"

namespace game {
namespace {

class Routine2Test : public StepsFixture {
 protected:
  Routine2Ptr Note(char letter) {
    return Routine2::Func([this, letter] { notes += letter; });
  }
};

TEST_F(Routine2Test, SerialMembersHandOverWithinTheStep) {
  EXPECT_EQ(Run(Routine2::Serial(Note('a'), Note('b'), Routine2::Wait(0.2f), Note('c'))), "ab||c|");
  EXPECT_EQ(Run(Routine2::Serial(Routine2::WaitOneFrame(), Note('a'))), "|a|");
  // Waits of zero or less take no step at all.
  EXPECT_EQ(Run(Routine2::Serial(Routine2::Wait(0), Routine2::Wait(-1), Note('a'))), "a|");
  EXPECT_EQ(Run(Routine2::Serial()), "|");
  EXPECT_EQ(Run(Routine2::Then(0.1f, Note('a'), Routine2::Empty(), Note('b'))), "|ab|");
}

TEST_F(Routine2Test, ParallelMembersStepSideBySide) {
  EXPECT_EQ(Run(Routine2::Parallel(Noting('a', 3), Noting('b', 1), Noting('c', 2))), "abc|ac|a|");
  // The group ends within its second step, and c follows in that same step.
  EXPECT_EQ(Run(Routine2::Serial(Routine2::Parallel(Noting('a', 2), Noting('b', 2)), Note('c'))), "ab|abc|");
}

// An end time is when the next member may start, counted from the start of its own member. With
// 0.2 seconds, b enters at the third step while a goes on to its fourth, and the serial routine
// lasts until both are done.
TEST_F(Routine2Test, EndTimesLetTheNextStartEarlier) {
  struct Case {
    float endTime;
    int steps;
    const char* notes;
  };
  for (auto [endTime, steps, expected] : {
           Case{0, 3, "ab|ab|a|"},       // at once
           Case{0.2f, 4, "a|a|ab|ab|"},  // while the first goes on
           Case{0.3f, 1, "a|||b|b|"},    // no earlier than that, though the first has long ended
       }) {
    EXPECT_EQ(Run(Routine2::Serial(ToRoutine(Noting('a', steps))->EndTime(endTime), Noting('b', 2))), expected)
        << endTime;
  }
  // The empty routine with an end time is a plain wait, and stays the shared one without.
  EXPECT_EQ(Run(Routine2::Serial(Routine2::Empty()->EndTime(0.2f), Note('a'))), "||a|");
  EXPECT_EQ(Run(Routine2::Serial(Routine2::Empty(), Note('a'))), "a|");
}

TEST_F(Routine2Test, ChainsOfEndTimesOverlap) {
  Routine2Ptr both = Routine2::Parallel(Noting('a', 14), Noting('b', 2))->EndTime(0.7f);
  Routine2Ptr third = Routine2::FromEnumerator(Noting('c', 9))->EndTime(0.5f);
  // The end times add up: c starts after 7 steps, in step 8, and d after 5 more, in step 13. The
  // first member's 14 steps run on beneath them, and c's 9 steps end the run at step 16.
  EXPECT_EQ(Run(Routine2::Serial(both, third, Noting('d', 3))), "ab|ab|a|a|a|a|a|ac|ac|ac|ac|ac|acd|acd|cd|c|");
}

TEST_F(Routine2Test, IgnoredEndTimesHoldTheParentBack) {
  Routine2Ptr action = Routine2::Serial(ToRoutine(Noting('a', 4))->EndTime(0.1f));
  // Now b waits for all four steps of a. Without the call, as below, the inner end time reaches
  // through the group and lets b in at the second step.
  EXPECT_EQ(Run(Routine2::Serial(action->IgnoreChildrenEndTime(), Note('b'))), "a|a|a|ab|");
  action = Routine2::Serial(ToRoutine(Noting('a', 4))->EndTime(0.1f));
  EXPECT_EQ(Run(Routine2::Serial(action, Note('b'))), "a|ab|a|a|");
}

TEST_F(Routine2Test, LazyIsBuiltWhenReached) {
  bool isBuilt = false;
  Routine2Ptr routine = Routine2::Serial(Routine2::WaitOneFrame(), Routine2::Lazy([&] {
                                           isBuilt = true;
                                           return Noting('a', 2);
                                         }),
                                         Routine2::Lazy([] { return nullptr; }), Note('b'));
  // Takes the step of WaitOneFrame, so the lazy member has not been reached.
  routine->MoveNext();
  EXPECT_FALSE(isBuilt);
  // A lazy member that builds nothing passes like an empty one, so b still follows in the same
  // step.
  EXPECT_EQ(Run(routine), "a|ab|");
}

TEST_F(Routine2Test, GroupsGrowUntilTheyEnd) {
  Routine2Ptr group = Routine2::Parallel();
  Routine2Ptr whole = Routine2::Serial(group, Note('a'), Routine2::WaitOneFrame(), Note('b'));
  EXPECT_TRUE(whole->MoveNext());  // passes over the empty group
  group->Add(Noting('c', 1));      // which takes its turn as soon as it holds something
  EXPECT_EQ(Run(whole), "cb|");
  group->Add(Noting('d', 1));
  // The group has ended together with the whole, so what is added now is dropped.
  EXPECT_TRUE(group->IsEmpty());
  Routine2Ptr plain = Note('e');
  // A single action is no group, and adding to it has no effect.
  plain->Add(Note('f'));
  EXPECT_EQ(Run(plain), "e|");
}

TEST_F(Routine2Test, StopRunsItsHandlerOnce) {
  auto stopped = [this](char letter) { return [this, letter] { notes += letter; }; };
  Routine2Ptr inner = ToRoutine(Noting('a', 9))->OnStop(stopped('i'));
  Routine2Ptr outer = Routine2::Serial(inner, Note('b'))->OnStop(stopped('o'));
  outer->MoveNext();
  outer->Stop();
  outer->Stop();
  EXPECT_FALSE(outer->MoveNext());
  // The outer handler runs before the inner one, and the second Stop runs neither.
  EXPECT_EQ(notes, "aoi");
  // A routine that ends by itself does not call its stop handler.
  EXPECT_EQ(Run(Note('a')->OnStop(stopped('x'))), "a|");

  Routine2Ptr none = Routine2::Empty()->OnStop(stopped('n'));
  // The empty routine is shared, so OnStop must have made one of its own; stopping the shared one
  // leaves the handler alone.
  Routine2::Empty()->Stop();
  EXPECT_EQ(notes, "a|");
  none->Stop();
  EXPECT_EQ(notes, "a|n");
}

TEST_F(Routine2Test, CanBeStoppedFromWithin) {
  Routine2Ptr whole;
  auto big = std::make_shared<std::string>(1000, 'x');
  whole = Routine2::Serial(Routine2::Parallel(Routine2::Func([&, big] {
                                                whole->Stop();
                                                // Read after Stop on purpose: the running closure,
                                                // and the string it holds, must outlive the stopping
                                                // of its own routine.
                                                notes += std::to_string(big->size());
                                              }),
                                              Note('a')),
                           Note('b'));
  EXPECT_EQ(Run(whole), "1000||");
}

TEST_F(Routine2Test, ErrorsAreReportedOnceAndTheOthersGoOn) {
  auto fail = [] { throw std::runtime_error("broken"); };
  // The failed member uses up the rest of its step, so b comes with the next one.
  EXPECT_EQ(Run(Routine2::Serial(Note('a'), Routine2::Func(fail), Note('b'))), "a|b|");
  EXPECT_EQ(CountReports(), 1);

  Routine2Ptr handled = Routine2::Func(fail)->OnStop([this] { notes += 's'; });
  handled->ErrorHandler([this](std::exception_ptr) { notes += 'e'; });
  // The stop handler runs before the error handler, nothing is reported, and the next member
  // follows within the step.
  EXPECT_EQ(Run(Routine2::Serial(handled, Note('a'))), "sea|");
  EXPECT_EQ(CountReports(), 1);

  // Without a parent the error is reported and also reaches the caller.
  EXPECT_THROW(Routine2::Func(fail)->MoveNext(), std::runtime_error);
  EXPECT_EQ(CountReports(), 2);
  EngineUtils::StartAsyncRoutine(Routine2::Func(fail));
  EXPECT_EQ(CountReports(), 3);
}

TEST_F(Routine2Test, WhatMembersYieldReachesTheHostThroughSerialGroupsOnly) {
  auto resting = [] { return Routine2::FromEnumerator([]() -> Steps { co_yield WaitForSeconds(5); }()); };
  Routine2Ptr serial = Routine2::Serial(Routine2::Serial(resting()));
  serial->MoveNext();
  // A serial group hands up what its current member yielded, through both levels.
  EXPECT_EQ(serial->Current().Seconds(), 5);
  Routine2Ptr parallel = Routine2::Serial(Routine2::Parallel(resting()));
  parallel->MoveNext();
  // A parallel group shows a plain next frame, whatever its member asked for.
  EXPECT_EQ(parallel->Current().What(), Yield::Kind::NEXT_FRAME);
}

}  // namespace
}  // namespace game

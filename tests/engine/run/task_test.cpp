/*
 * Checks tasks, coroutines that begin to run when called and go on when what they await is over.
 * Tests start tasks, turn the clock with Frame or complete a source by hand, and compare results
 * or a log. Write is the usual probe: it awaits a task and logs its success, cancellation or error
 * message, while Reported shows the errors that nobody awaited. Dropping a task gives up its work,
 * so tests hold on to it or pass it to Forget or RunTask.
 */
#include "engine/run/task.h"

#include <gtest/gtest.h>

#include "engine/base/crash_report.h"
#include "engine/run/component.h"
#include "engine/run/frame_loop.h"
#include "engine/run/time.h"

namespace engine {
namespace {

class TaskTest : public testing::Test {
 public:
  TaskTest() { ClearCrashReports(); }
  std::vector<std::string> Reported() {
    std::vector<std::string> messages;
    for (const CrashReport& report : CrashReports()) messages.push_back(report.message);
    return messages;
  }

  // Writes how the task ended.
  Task<> Write(Task<> task) {
    try {
      co_await task;
      log += "ok";
    } catch (const Cancelled&) {
      log += "cancelled";
    } catch (const std::exception& e) {
      log += e.what();
    }
  }
  Task<int> Add(int a, int b, float seconds) {
    co_await Delay(seconds);
    co_return a + b;
  }
  Task<> Fail(std::string message, float seconds) {
    co_await Delay(seconds);
    throw std::runtime_error(message);
  }

  // Outlives the loop, which is declared after it, so whatever the loop's end sets off can still
  // write.
  std::string log;
  FrameLoop loop;
};

TEST_F(TaskTest, TasksRunAtOnceAndSideBySide) {
  auto work = [](TaskTest& test) -> Task<int> {
    test.log += "started";
    Task<int> first = test.Add(1, 2, 0.2f);
    // Begun before the first is awaited, so both delays run together: 0.2 s for the two, not 0.4
    // s.
    Task<int> second = test.Add(3, 4, 0.2f);
    int sum = co_await first;
    sum += co_await second;
    co_return sum;
  };
  Task<int> task = work(*this);
  EXPECT_EQ(log, "started");
  loop.Frame(0.1f);
  EXPECT_FALSE(task.IsDone());
  loop.Frame(0.1f);
  ASSERT_TRUE(task.IsDone());
  EXPECT_EQ(*task.Operation()->value, 10);
}

TEST_F(TaskTest, NextFrameIsTheNextOne) {
  auto count = [](std::string& log) -> Task<> {
    for (int i = 0; i < 2; ++i) {
      co_await NextFrame();
      log += "f";
    }
  };
  Task<> task = count(log);
  loop.Frame();
  EXPECT_EQ(log, "f");
  loop.Frame();
  EXPECT_EQ(log, "ff");
}

TEST_F(TaskTest, ACancelledTokenRaisesAtTheAwait) {
  CompletionSource<int> never;
  auto steps = []() -> Steps {
    for (;;) co_yield NEXT_FRAME;
  };
  CancellationSource source;
  CancellationToken token = source.Token();
  // A delay, an endless routine and a task that nobody has completed: the token has to break off
  // each of these waits.
  Task<> waits[] = {Write(Delay(9, token)), Write(WithToken(steps(), token)), Write(WithToken(never.GetTask(), token))};
  loop.Frame();
  EXPECT_EQ(log, "");
  source.Cancel();
  // There is no frame in between: Cancel resumes those who wait before it returns.
  EXPECT_EQ(log, "cancelledcancelledcancelled");
  never.SetResult(1);
  loop.Frame();

  log.clear();
  Task<> late = Write(Delay(9, token));
  EXPECT_EQ(log, "cancelled") << "a token that is cancelled already";
}

TEST_F(TaskTest, SourcesFollowTheClock) {
  CancellationSource source;
  int calls = 0;
  Subscription subscription = source.Token().OnCancel([&] { ++calls; });
  Subscription dropped = source.Token().OnCancel([&] { calls += 100; });
  // Letting go of the subscription removes the callback; otherwise calls would end at 101.
  dropped = nullptr;
  // Counts scaled time, so the frame at scale 0 brings it no closer.
  source.CancelAfter(0.5f);
  GameTime().SetTimeScale(0);
  loop.Frame(1);
  EXPECT_FALSE(source.IsCancelled());
  GameTime().SetTimeScale(1);
  loop.Frame(0.5f);
  EXPECT_TRUE(source.IsCancelled());
  source.Cancel();
  EXPECT_EQ(calls, 1);
}

TEST_F(TaskTest, ACompletionSourceCompletesOnce) {
  CompletionSource<std::string> source;
  auto read = [](Task<std::string>& task, std::string& log) -> Task<> { log += co_await task; };
  Task<std::string> task = source.GetTask();
  // Two waits for one task: both get the first result, x, and the second result and the cancel
  // change nothing.
  Task<> first = read(task, log), second = read(task, log);
  source.SetResult("x");
  source.SetResult("y");
  source.Cancel();
  EXPECT_EQ(log, "xx");
}

TEST_F(TaskTest, MoveOnlyResultsArrive) {
  CompletionSource<std::unique_ptr<int>> source;
  auto read = [](Task<std::unique_ptr<int>> task) -> Task<int> {
    // The result can't be copied, so co_await has to move it out.
    std::unique_ptr<int> value = co_await task;
    co_return *value;
  };
  Task<int> task = read(source.GetTask());
  source.SetResult(std::make_unique<int>(5));
  EXPECT_EQ(*task.Operation()->value, 5);
}

// Whatever is awaited where it is made: its parts live until the wait has ended or is given up, and go once.
TEST_F(TaskTest, AWaitOwnsWhatItIsMadeOf) {
  // Static because the members of a local class can't use automatic variables of the function
  // around it.
  static int living;
  living = 0;
  struct Part {
    std::string name;
    explicit Part(std::string name) : name(std::move(name)) { ++living; }
    // Declaring a copy constructor leaves Part without a move constructor, so moves go through
    // here and are counted too.
    Part(const Part& other) : name(other.name) { ++living; }
    ~Part() { --living; }
  };
  auto join = [](Part a, Part b) -> Task<std::unique_ptr<Part>> {
    co_await NextFrame();
    co_return std::make_unique<Part>(a.name + b.name);
  };
  auto count = [](Part part, std::string& log) -> Steps {
    for (int i = 0; i < 2; ++i) {
      co_yield NEXT_FRAME;
      log += part.name + "; ";
    }
  };
  auto work = [](TaskTest& test, auto join, auto count) -> Task<> {
    const Part kept("kept in the frame of the task");
    test.log += (co_await join(Part("a text too long "), Part("for the inside of a string")))->name + "; ";
    co_await count(Part("a routine with a text of its own"), test.log);
    const Task<int> sum = test.Add(1, 2, 0.1f);
    co_await sum.Operation();
    test.log += std::to_string(co_await test.Add(1, 2, 0.1f)) + "; " + kept.name;
  };

  Task<> whole = work(*this, join, count);
  while (!whole.IsDone()) loop.Frame(0.1f);
  EXPECT_EQ(log,
            "a text too long for the inside of a string; a routine with a text of its own; "
            "a routine with a text of its own; 3; kept in the frame of the task");
  EXPECT_EQ(living, 0);

  // Drops the task at a different point each time. Up to two frames in, parts of join or count
  // live beside kept, hence more than one; later kept may be alone or gone.
  for (int frames = 0; frames < 6; ++frames) {
    Task<> dropped = work(*this, join, count);
    for (int i = 0; i < frames; ++i) loop.Frame(0.1f);
    EXPECT_TRUE(frames > 2 || living > 1);
    log.clear();
    dropped = {};
    EXPECT_EQ(living, 0) << "dropped after " << frames << " frames";
    loop.Frame(1);
    EXPECT_EQ(log, "");
  }
}

TEST_F(TaskTest, ErrorsReachWhoAwaitsOrElseTheReporter) {
  Task<> awaited = Write(Fail("seen", 0.1f));
  Forget(Fail("forgotten", 0.1f));
  // Even a delay of 0 waits for the frame, so this error is reported after the one before it.
  Forget(Fail("early", 0));
  Forget(Write(Fail("handled", 0.1f)));
  {
    CancellationSource source;
    source.Cancel();
    Forget(Delay(1, source.Token()));  // ends quietly
  }
  loop.Frame(0.1f);
  loop.Frame(0.1f);
  EXPECT_EQ(log, "seenhandled");
  EXPECT_EQ(Reported(), (std::vector<std::string>{"forgotten", "early"}));
}

TEST_F(TaskTest, AWaitMayBeTheLastToKeepItsTask) {
  Task<> slow = Delay(5);
  Task<> all = WhenAll(slow);
  const std::weak_ptr<TaskState> waitedFor = slow.Operation();
  // From here on the wait inside all is the last owner; dropping all must then free the state.
  slow = {};
  EXPECT_FALSE(waitedFor.expired());
  all = {};
  EXPECT_TRUE(waitedFor.expired());
}

TEST_F(TaskTest, WhenAllAndWhenAny) {
  Task<int> slow = Add(1, 1, 0.3f), fast = Add(2, 2, 0.1f);
  Task<size_t> any = WhenAny(slow, fast);
  Task<> all = WhenAll(slow, fast);
  loop.Frame(0.1f);
  // The value is the place in the list: fast comes second, so 1.
  EXPECT_EQ(*any.Operation()->value, 1u);
  EXPECT_FALSE(all.IsDone());
  loop.Frame(0.2f);
  EXPECT_TRUE(all.IsDone());

  Task<> never = Delay(9), broken = Fail("broken", 0.1f);
  Task<> both = Write(WhenAll(never, broken));
  loop.Frame(0.1f);
  // One failure ends the whole wait, though never still has most of its 9 s to go.
  EXPECT_EQ(log, "broken");
  Task<> none = WhenAll(std::vector<std::shared_ptr<TaskState>>());
  EXPECT_TRUE(none.IsDone());
}

TEST_F(TaskTest, RoutinesAndTasksWaitForEachOther) {
  Component& host = SceneObject::Create("host").AddComponent<Component>();
  auto routine = [&]() -> Steps {
    Task<int> sum = Add(1, 2, 0.1f);
    co_yield sum.Operation();
    log += "routine";
    throw std::runtime_error("broken");
  };
  Task<> task = Write(StepsOf(routine));
  loop.Frame(0.1f);
  loop.Frame(0.1f);
  EXPECT_EQ(log, "routinebroken");
  // Write awaited the routine, so the error went to it and not to the reporter.
  EXPECT_EQ(Reported(), std::vector<std::string>());

  log.clear();
  auto endless = [&]() -> Steps {
    for (;; log += "x") co_yield NEXT_FRAME;
  };
  task = StepsOf(endless);
  loop.Frame();
  task = {};  // stops the routine
  loop.Frame();
  EXPECT_EQ(log, "x");
  // A routine that belongs to a component is merely waited for; stopping it counts as an end, not
  // a cancellation, hence ok.
  task = Write(host.StartRoutine(StepsOf(endless)));
  host.StopAllRoutines();
  loop.Frame();
  EXPECT_EQ(log, "xok");
}

struct Screen : Component {
  std::string* log = nullptr;
  std::string name = "screen";
  void OnDestroy() override { *log += "destroyed "; }
  // Awaits once with its token, and then without.
  Task<> Live() {
    try {
      // The token is cancelled after OnDestroy has run, and the handler then reads name, so the
      // component must still be in memory.
      co_await Delay(1, DestroyToken());
    } catch (const Cancelled&) {
      *log += name + " cancelled ";
    }
    // Has no token, so nothing is raised here; the end of the component must stop the task all the
    // same.
    co_await Delay(1);
    *log += "never";
  }
};

TEST_F(TaskTest, TasksAndDelayedCallsEndWithTheirComponent) {
  SceneObject& object = SceneObject::Create("screen");
  Screen& screen = object.AddComponent<Screen>();
  screen.log = &log;
  screen.RunTask(screen.Live());
  screen.CallLater(0.5f, [&] { log += "called "; });
  screen.CallLater(5, [&] { log += "never"; });
  loop.Frame(0.5f);
  object.Destroy();
  loop.Frame(0.1f);
  loop.Frame(9);
  EXPECT_EQ(log, "called destroyed screen cancelled ");
}

TEST_F(TaskTest, ATaskMayDestroyItsOwner) {
  SceneObject& object = SceneObject::Create("screen");
  Screen& screen = object.AddComponent<Screen>();
  screen.log = &log;
  auto leave = [](SceneObject& object, std::string& log) -> Task<> {
    co_await NextFrame();
    // Destroys the owner of this task while the task runs: it goes on to its next await and ends
    // there.
    object.DestroyNow();
    log += "still here";
    co_await NextFrame();
    log += ", too long";
  };
  screen.RunTask(leave(object, log));
  loop.Frame();
  loop.Frame();
  loop.Frame();
  EXPECT_EQ(log, "destroyed still here");
}

}  // namespace
}  // namespace engine

/*
 * Tests the operations that do their work a step per frame under AssetOperationManager. The
 * fixture creates the manager and moves time on with Frames(), half a second each. Work notes its
 * end or its error in events, whose order shows what ran when, and All runs several parts side by
 * side as one operation. The tests cover errors and how they spread, scenes, operations made on
 * demand and the small waiting helpers.
 */
#include <gtest/gtest.h>

#include "engine/base/crash_report.h"
#include "engine/run/frame_loop.h"
#include "game/services/assets/asset_operation.h"

namespace game {
namespace {

// Done after so many steps; writes down what happens to it.
class Work : public AssetAsyncOperation {
 public:
  Work(std::string name, int steps, std::vector<std::string>& events)
      : name_(std::move(name)), steps_(steps), events_(events) {}
  std::string name() const override { return name_; }
  float progress() const override { return 0.5f; }
  std::function<void()> onStep;

 protected:
  bool IsDone() override { return steps_ <= 0; }
  void OnUpdate() override {
    --steps_;
    if (onStep) onStep();
  }
  void OnUpdateEnd() override { events_.push_back(name_ + (HasError() ? " failed: " + error() : " ended")); }

 private:
  std::string name_;
  int steps_;
  std::vector<std::string>& events_;
};

class All : public ParallelOperation {
 public:
  All(int maxCount, std::vector<std::function<std::shared_ptr<AssetAsyncOperation>()>> parts)
      : ParallelOperation(maxCount), parts_(std::move(parts)) {
    progressTotal_ = static_cast<int>(parts_.size());
  }

 protected:
  // Each part is created only when asked for, so one whose turn never comes leaves no trace in the
  // events. Null means there are no more.
  std::shared_ptr<AssetAsyncOperation> GetNext(int&) override {
    return next_ < parts_.size() ? parts_[next_++]() : nullptr;
  }

 private:
  std::vector<std::function<std::shared_ptr<AssetAsyncOperation>()>> parts_;
  size_t next_ = 0;
};

using Events = std::vector<std::string>;

struct Operations : testing::Test {
  Operations() { SceneObject::Create("AssetManagers").AddComponent<AssetOperationManager>(); }
  // One test raises an error on purpose, and its crash report must not remain for the next test.
  ~Operations() override { ClearCrashReports(); }
  std::shared_ptr<Work> Start(const std::string& name, int steps) { return StartOperation<Work>(name, steps, events); }
  void Frames(int count) {
    for (int i = 0; i < count; ++i) loop.Frame(0.5f);
  }

  // Works write here through a reference, so the vector stands before the loop and is destroyed
  // after it.
  Events events;
  FrameLoop loop;
};

TEST_F(Operations, RunToTheirEndAlsoWhenNobodyHoldsThem) {
  const auto listener = AssetOperationManager::AddFinishedEventListener<Work>(
      [&](Work& work) { events.push_back("heard of " + work.name()); });
  Start("a", 2);
  Start("b", 1);
  EXPECT_TRUE(AssetOperationManager::inVisibleProgress());
  Frames(1);
  EXPECT_EQ(events, Events({"b ended", "heard of b"}));
  Frames(1);
  EXPECT_EQ(events.back(), "heard of a");
  EXPECT_FALSE(AssetOperationManager::inProgress());
}

TEST_F(Operations, EndWithWhatTheyRaiseAndHoldUpNobody) {
  const auto broken = Start("broken", 100);
  // Thrown in the first of 100 steps. The error becomes the operation's own and is reported once,
  // while "next" still gets its update.
  broken->onStep = [] { throw std::runtime_error("no disk"); };
  Start("next", 1);
  Frames(3);
  EXPECT_EQ(events, Events({"broken failed: no disk", "next ended"}));
  EXPECT_EQ(CrashReports().size(), 1u);
}

TEST_F(Operations, EndTogetherAtTheFirstError) {
  std::shared_ptr<Work> first;
  // Copies the name and the step count, because the part is made later, when the arguments of this
  // call are gone.
  const auto start = [&](std::string name, int steps) { return [=, this] { return Start(name, steps); }; };
  const auto all = StartOperation<All>(
      2, std::vector<std::function<std::shared_ptr<AssetAsyncOperation>()>>{
             [&] { return first = Start("a", 3); }, start("b", 1), start("c", 100), start("d", 100)});
  Frames(1);  // b has ended; its parent hears of it in the next frame
  // Every Work reports 0.5 while it counts as running. In the first frame a and b give (0.5 + 0.5)
  // / 4 = 0.25. In the second, b counts fully and c has taken its place: (1 + 0.5 + 0.5) / 4 =
  // 0.5.
  EXPECT_EQ(all->progress(), 0.25f);
  Frames(1);
  EXPECT_EQ(all->progress(), 0.5f);
  first->SetError("no", CacheErrorType::UNAUTHORIZED_ACCESS);
  Frames(2);
  EXPECT_EQ(all->error(), "One of in progress operations has error: no");
  EXPECT_EQ(all->errorType(), CacheErrorType::UNAUTHORIZED_ACCESS);
  // The error of a also ends c, which was running beside it. With room for two at a time, d had
  // not begun and so does not appear.
  EXPECT_EQ(events, Events({"b ended", "a failed: no", "c failed: Other Operation has an Error."}));
  EXPECT_FALSE(AssetOperationManager::inProgress());
}

TEST_F(Operations, WithNothingToDoEndAtOnce) {
  const auto none = StartOperation<All>(4, std::vector<std::function<std::shared_ptr<AssetAsyncOperation>()>>());
  Frames(1);
  EXPECT_FALSE(none->keepWaiting());
}

TEST_F(Operations, LoadAndUnloadScenes) {
  GameScenes().Register("stage", [] { SceneObject::Create("lamp"); });
  // The scene is not loaded yet, so there is nothing to unload and no operation is returned.
  EXPECT_FALSE(AssetOperationManager::UnloadSceneAsync("stage"));
  const auto load = AssetOperationManager::LoadSceneAsync("stage", LoadMode::ADDITIVE);
  EXPECT_EQ(load->name(), "シーン「stage」をロード中");
  Frames(2);
  EXPECT_FALSE(load->keepWaiting());
  EXPECT_TRUE(GameScenes().FindObject("lamp"));
  const auto unload = AssetOperationManager::UnloadSceneAsync("stage");
  EXPECT_EQ(unload->name(), "シーン「stage」をアンロード中");
  Frames(2);
  EXPECT_FALSE(GameScenes().FindObject("lamp"));
}

TEST_F(Operations, AreMadeWhenTheirTurnHasCome) {
  int made = 0;
  const Steps step = AssetOperationManager::CreateOperationAndWait([&] {
    ++made;
    return std::make_shared<WaitForFrames>(2);
  });
  // Creating the steps does not call the function; the first MoveNext() does. The operation it
  // makes then holds for two polls, and the third call returns false.
  EXPECT_EQ(made, 0);
  int polls = 0;
  while (polls < 10 && step->MoveNext()) ++polls;
  EXPECT_EQ(polls, 2);
  EXPECT_EQ(made, 1);
}

TEST_F(Operations, WaitsCountFramesAndTime) {
  WaitForFrames frames(3);
  // Counts calls of MoveNext(), not frames of the loop: no frame passes between these.
  EXPECT_TRUE(frames.MoveNext() && frames.MoveNext() && frames.MoveNext());
  EXPECT_FALSE(frames.MoveNext());

  Frames(1);  // each lasts half a second, of which a third counts as the longest
  // A loopCount of 0 repeats without end, so only Stop() finishes it. The first call yields the
  // starting value, and time counts from the second on.
  AnimateOperation endless(10, 20, {.curve = [](float t) { return t; }, .duration = 1, .loopCount = 0});
  EXPECT_TRUE(endless.MoveNext());
  EXPECT_EQ(endless.value, 10);
  EXPECT_TRUE(endless.MoveNext());
  EXPECT_GT(endless.value, 10);
  endless.Stop();
  EXPECT_FALSE(endless.MoveNext());

  int ticks = 0;
  TimerOperation timer({.duration = 2, .interval = 0.1f}, [&] { ++ticks; });
  // Starts at 1 to include the last call, the one that returns false. One tick comes for every two
  // polls, rounded down: 7 polls would give 3.
  int polls = 1;
  while (timer.MoveNext()) ++polls;
  EXPECT_EQ(ticks, polls / 2);
}

}  // namespace
}  // namespace game

// What locks the input while screens enter.
#include <gtest/gtest.h>

#include "engine/device/platform.h"
#include "engine/display/display_object.h"
#include "engine/run/frame_loop.h"
#include "game/services/app/application_lock.h"
#include "game/ui/frame/app_view_controller.h"

namespace game {
namespace {

using ApplicationLock::IsLocked;

// No test here runs a frame: the lock is read straight after SetResult, so a waiting Enter has to
// go on inside that very call. Each test stops a screen at a chosen point of its entering and
// looks at the lock there.
struct Entering : testing::Test {
  // Asks once, and goes on as it is told.
  class Screen : public AppViewController {
   public:
    Screen(DisplayObjectContainer& container, std::function<Task<>()> goOn)
        : AppViewController(container), goOn_(std::move(goOn)) {}
    CompletionSource<> answer;

   private:
    Task<> Enter() override {
      co_await answer.GetTask();
      if (goOn_) co_await goOn_();
    }
    // A lambda that is a coroutine reads its captures from the lambda object, so it is kept as
    // long as the screen lives and not only for the call.
    std::function<Task<>()> goOn_;
  };

  std::shared_ptr<Screen> Open(std::function<Task<>()> goOn = nullptr) {
    auto screen = std::make_shared<Screen>(container, std::move(goOn));
    screen->AppearAndEnter(false, {}, {});
    return screen;
  }

  FrameLoop loop;
  Platform platform;
  DisplayObjectContainer container;
};

TEST_F(Entering, LocksUntilTheScreenHasEnteredOrGone) {
  const auto first = Open();
  EXPECT_TRUE(IsLocked());
  first->answer.SetResult();
  EXPECT_FALSE(IsLocked());

  const auto second = Open();
  second->Disappear(false);
  EXPECT_FALSE(IsLocked()) << "dropped midway";

  const auto third = Open();
  { const InputLock within; }
  // A short lock that came and went in between must not take the screen's own lock with it.
  EXPECT_TRUE(IsLocked());
  third->Destroy();
  EXPECT_FALSE(IsLocked());
}

TEST_F(Entering, LeavesTheLockToWhoeverHasLockedSince) {
  std::shared_ptr<Screen> next;
  const auto screen = Open([&]() -> Task<> {
    // The next screen starts to enter while the first is still in its Enter, so the end of the
    // first must not unlock what the next one holds.
    next = Open();
    co_return;
  });
  screen->answer.SetResult();
  EXPECT_TRUE(IsLocked()) << "the next screen still enters";
  next->answer.SetResult();
  EXPECT_FALSE(IsLocked());

  const auto leaving = Open([]() -> Task<> {
    ApplicationLock::Lock();  // until the scene has changed
    co_return;
  });
  leaving->answer.SetResult();
  // The screen has entered, but the lock it took by hand stays until somebody calls Unlock.
  EXPECT_TRUE(IsLocked());
  ApplicationLock::Unlock();
  EXPECT_FALSE(IsLocked());
}

TEST_F(Entering, AnUnlockEndsAllLocksForTheRestOfTheirTasks) {
  // The lambda takes a copy, and SetResult on this one still wakes it: copies share one state.
  const CompletionSource<> answer;
  const auto screen = Open([answer]() -> Task<> {
    ApplicationLock::Unlock();
    co_await answer.GetTask();
  });
  screen->answer.SetResult();
  EXPECT_FALSE(IsLocked());
  {
    const InputLock touched;
    // The screen's task ends here, after its lock was already ended by Unlock. It must not release
    // the lock that touched has taken since.
    answer.SetResult();
    EXPECT_TRUE(IsLocked());
  }
  EXPECT_FALSE(IsLocked());
}

TEST_F(Entering, AModalCanBeTouchedInTheMidstOfIt) {
  std::shared_ptr<Screen> modal;
  const CompletionSource<> closed;
  const auto screen = Open([&]() -> Task<> {
    modal = std::make_shared<Screen>(container, nullptr);
    AppViewController::Present(modal);
    return closed.GetTask();
  });
  screen->answer.SetResult();
  EXPECT_TRUE(IsLocked()) << "the modal enters";
  modal->answer.SetResult();
  EXPECT_FALSE(IsLocked());
  modal->Destroy();
  // While the modal was open the input was free. With it gone the lock returns, because the Enter
  // below still waits for closed.
  EXPECT_TRUE(IsLocked()) << "the screen below goes on";
  closed.SetResult();
  EXPECT_FALSE(IsLocked());
}

}  // namespace
}  // namespace game

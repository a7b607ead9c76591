/*
 * Drives APIClock by hand-made frames and checks that it carries the last server time forward in
 * unscaled seconds, tells subscribers at its ticks, and judges session periods.
 */
#include "game/services/server/api_clock.h"

#include <gtest/gtest.h>

#include <vector>

#include "engine/run/frame_loop.h"
#include "engine/run/time.h"
#include "game/base/waiting/routine_host.h"

namespace game {
namespace {

TEST(APIClock, GoesOnFromTheLastAnswerInRealTime) {
  FrameLoop loop;
  EXPECT_EQ(APIClock::Now(), 0);
  loop.Frame(3);
  APIClock::ChangeLastServerTime(1e12);
  std::vector<double> ticks;
  Subscription subscription = APIClock::RegisterTickEvent([&](double now) { ticks.push_back(now); });

  GameTime().SetTimeScale(0.5f);
  for (int i = 0; i < 3; ++i) loop.Frame(0.5f);
  EngineUtils::StopAsyncRoutineAll();  // none of its business
  EXPECT_EQ(APIClock::Now(), 1e12);
  loop.Frame(1);
  // Three frames of 0.5 s and one of 1 s make 2.5 s, hence 2500 ms; the halved time scale takes
  // nothing off.
  EXPECT_EQ(APIClock::Now(), 1e12 + 2500) << "a late tick shows the true time";
  subscription = nullptr;
  for (int i = 0; i < 10; ++i) loop.Frame(0.5f);
  EXPECT_EQ(ticks, std::vector<double>{1e12 + 2500});
}

TEST(APIClock, SessionsIncludeTheirEnd) {
  EXPECT_TRUE(APIClock::IsInSession(100, 200, 200));
  EXPECT_FALSE(APIClock::IsInSession(100, 200, 201));
  // An end of -1 leaves the period open.
  EXPECT_TRUE(APIClock::IsInSession(100, -1, 1e15));
  EXPECT_FALSE(APIClock::IsInSession(100, -1, 99));
}

}  // namespace
}  // namespace game

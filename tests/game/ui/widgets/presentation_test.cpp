/*
 * Steps a frame loop by hand, a thirtieth of a second at a time, and compares blinking, timers and
 * motions with the values due after that many frames. Blinkers share one engine object in the
 * scene, so the tests check its phase, its end and its new start. Timers and motions are driven
 * through their own objects, including a timer that is changed by its own callback.
 */
#include "game/ui/widgets/motion/presentation.h"

#include <gtest/gtest.h>

#include <cmath>

#include "engine/display/movie_clip.h"
#include "engine/run/frame_loop.h"
#include "engine/run/scene.h"
#include "game/ui/widgets/motion/repulsion_motion.h"

namespace game {
namespace {

struct PresentationTest : testing::Test {
  void Frames(int count) {
    for (int i = 0; i < count; ++i) loop.Frame(1 / 30.0f);
  }
  FrameLoop loop;
};

TEST_F(PresentationTest, BlinkersOfOneCycleTimeShareTheirPhase) {
  auto first = std::make_shared<Sprite>(), second = std::make_shared<Sprite>();
  Blink::StartBlink(*first, 1, 0, 1);
  Frames(7);
  // Starts seven frames after the first, yet has to join the phase that is already running.
  Blink::StartBlink(*second, 1, 0, 1, nullptr, BlinkType::SOFT, 2);
  Blink::StartBlink(*second, 1, 5, 9);  // nothing: it blinks already
  Frames(1);
  EXPECT_FLOAT_EQ(first->alpha, second->alpha);
  // Eight of the 30 frames of a cycle have passed: the cosine of 96 degrees is about -0.10, which
  // gives an alpha near 0.45.
  EXPECT_NEAR(first->alpha, (std::cos(8 * 2 * 3.14159f / 30) + 1) / 2, 0.001f);
  second.reset();
  Blink::StopBlink(*first);
  Frames(2);
  EXPECT_EQ(GameScenes().FindObject("_blink_engine_"), nullptr);

  // Another one begins in the very frame in which the last has ended.
  Blink::StartBlink(*first, 1, 0, 1);
  Blink::StopBlink(*first);
  struct Late : Component {
    std::function<void()> call;
    void OnLateUpdate() override {
      // The callback is taken out before it runs, so it fires in one late update and not again in
      // the later frames.
      if (call) std::exchange(call, nullptr)();
    }
  };
  // Both limits are 3, so alpha must be 3 whatever the phase, provided the blinking really runs.
  SceneObject::Create("Late").AddComponent<Late>().call = [&] { Blink::StartBlink(*first, 1, 3, 3); };
  Frames(3);
  EXPECT_EQ(first->alpha, 3);
}

TEST_F(PresentationTest, AllBlinkingCanBeEndedAtOnce) {
  auto before = std::make_shared<Sprite>(), after = std::make_shared<Sprite>();
  Blink::StartBlink(*before, 1, 0, 1);
  Frames(7);
  const float last = before->alpha;
  Blink::DestroyEngine();
  Blink::StartBlink(*after, 1, 0, 1);
  Frames(2);
  EXPECT_EQ(before->alpha, last);
  // Two frames give about 0.96; the old phase, nine frames in, would give about 0.35.
  EXPECT_NEAR(after->alpha, (std::cos(2 * 2 * 3.14159f / 30) + 1) / 2, 0.001f);  // with a phase of its own
}

TEST_F(PresentationTest, HardBlinkingFadesAndJumpsBack) {
  auto target = std::make_shared<Sprite>();
  std::vector<float> values;
  Blink::StartBlink(
      *target, 1, 0, 1, [&](DisplayObject&, float value) { values.push_back(value); }, BlinkType::HARD);
  // Half a cycle is 15 frames: index 13 lies at the end of the fade and index 15 just after the
  // jump. A soft blink would be near 0 at both.
  Frames(16);
  EXPECT_LT(values[13], 0.02f);
  EXPECT_GT(values[15], 0.98f);
}

TEST_F(PresentationTest, ATimerMayBeStoppedRestartedAndDestroyedByItsCallback) {
  auto timer = std::make_unique<TimmingSync>();
  std::vector<int> counts;
  timer->Start(0.1f, [&] { counts.push_back(timer->Counter); });
  timer->Start(0.01f, [] { FAIL(); });  // nothing: it runs
  Frames(10);
  EXPECT_EQ(counts, (std::vector<int>{0, 1}));
  timer->Stop();
  // Start does nothing while the timer runs, so Stop has to come first. This callback deletes the
  // very timer that is calling it.
  timer->Start(0.1f, [&] { timer.reset(); });
  Frames(10);
  EXPECT_EQ(timer, nullptr);
}

TEST_F(PresentationTest, ALoopingNormalisedTimerStartsAgainAfterItsEnd) {
  Nomalization timer(2, true);
  timer.Start();
  EXPECT_NEAR(timer.Value, 0, 0.001f);
  Frames(30);
  EXPECT_NEAR(timer.Value, 0.5f, 0.02f);
  // Together 63 frames, or 2.1 seconds of a 2 second run, so the value has wrapped to about 0.05.
  Frames(33);
  EXPECT_LT(timer.Value, 0.07f);
}

TEST_F(PresentationTest, MotionsOfOneGroupPushEachOtherApartAndComeToRest) {
  RepulsionMotion alone({.GroupId = "alone"});
  const Vector2 place = alone.Update();
  EXPECT_EQ(alone.Update().x, place.x);

  RepulsionMotion first({.GroupId = "pair"}), second({.GroupId = "pair"});
  Vector2 a, b;
  for (int i = 0; i < 100; ++i) a = first.Update(), b = second.Update();
  EXPECT_GT(std::hypot(a.x - b.x, a.y - b.y), 60);
  // After 100 rounds one more update may hardly move the motion, or the pair would never come to
  // rest.
  const Vector2 rest = first.Update();
  EXPECT_NEAR(rest.x, a.x, 0.001f);
}

}  // namespace
}  // namespace game

#include "engine/draw/input.h"

#include <gtest/gtest.h>

#include "engine/run/frame_loop.h"

namespace engine {
namespace {

using Kind = WindowEvent::Kind;

struct InputTest : testing::Test {
  std::unique_ptr<Screen> screen = OpenMemoryScreen(100, 200);
  FrameLoop loop;
  Input input{loop};

  void Touch(Kind kind, float x, float y, int64_t finger = 0) { input.Feed({kind, finger, x, y, {}}); }
  void Key(Kind kind, const char* key) { input.Feed({kind, 0, 0, 0, key}); }
  std::vector<TouchPhase> Frame() {
    loop.Frame();
    std::vector<TouchPhase> phases;
    for (const engine::Touch& touch : input.Touches()) phases.push_back(touch.phase);
    return phases;
  }
};

TEST_F(InputTest, TouchesGoThroughTheirPhases) {
  using P = std::vector<TouchPhase>;
  Touch(Kind::TOUCH_BEGAN, 10, 20);
  EXPECT_EQ(Frame(), P{TouchPhase::Began});
  EXPECT_EQ(input.Touches()[0].position, (Vector2{10, 180}));
  EXPECT_EQ(Frame(), P{TouchPhase::Stationary});
  Touch(Kind::TOUCH_MOVED, 12, 20);
  Touch(Kind::TOUCH_MOVED, 15, 10);
  Touch(Kind::TOUCH_BEGAN, 50, 50, 1);
  EXPECT_EQ(Frame(), (P{TouchPhase::Moved, TouchPhase::Began}));
  EXPECT_EQ(input.Touches()[0].delta, (Vector2{5, 10}));
  Touch(Kind::TOUCH_ENDED, 15, 10);
  EXPECT_EQ(Frame(), (P{TouchPhase::Ended, TouchPhase::Stationary}));
  EXPECT_EQ(Frame(), P{TouchPhase::Stationary});
}

// Two taps within one frame are still two taps.
TEST_F(InputTest, ShortTapsAreNotLost) {
  for (int i = 0; i < 2; ++i) {
    Touch(Kind::TOUCH_BEGAN, 1, 1);
    Touch(Kind::TOUCH_ENDED, 1, 1);
  }
  int began = 0, ended = 0;
  for (int i = 0; i < 8; ++i)
    for (TouchPhase phase : Frame()) {
      began += phase == TouchPhase::Began;
      ended += phase == TouchPhase::Ended;
    }
  EXPECT_EQ(began, 2);
  EXPECT_EQ(ended, 2);
}

TEST_F(InputTest, TheKeyboardTakesWhatIsTypedUntilReturn) {
  Key(Kind::KEY_DOWN, "Escape");
  Key(Kind::KEY_UP, "Escape");
  loop.Frame();
  EXPECT_TRUE(input.WasPressed("Escape") && input.WasReleased("Escape"));
  auto keyboard = input.OpenKeyboard("勝");
  Key(Kind::TEXT, "利者");
  Key(Kind::KEY_DOWN, "Backspace");
  loop.Frame();
  EXPECT_EQ(keyboard->text, "勝利");
  EXPECT_FALSE(input.WasPressed("Escape"));
  Key(Kind::KEY_DOWN, "Return");
  loop.Frame();
  EXPECT_FALSE(keyboard->IsActive());
  EXPECT_FALSE(input.WasPressed("Return"));
}

TEST_F(InputTest, KeysThatAnInputMethodOrTheKeyboardTakesAreNotTheBackKey) {
  auto keyboard = input.OpenKeyboard("勝");
  Key(Kind::COMPOSING, "り");
  Key(Kind::KEY_DOWN, "Backspace");
  Key(Kind::KEY_DOWN, "Return");
  loop.Frame();
  EXPECT_EQ(keyboard->text + "|" + keyboard->composing, "勝|り");
  Key(Kind::TEXT, "利");
  Key(Kind::KEY_DOWN, "Escape");
  Key(Kind::KEY_UP, "Escape");
  loop.Frame();
  EXPECT_EQ(keyboard->text + "|" + keyboard->composing, "勝利|");
  EXPECT_FALSE(keyboard->IsActive() || input.WasReleased("Escape"));
}

}  // namespace
}  // namespace engine

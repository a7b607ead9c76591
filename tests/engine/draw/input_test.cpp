/*
 * Feeds raw window events to the input and checks what one frame after another makes of them. An
 * event takes effect when the loop runs a frame, and events that would hide each other within a
 * frame are spread over several. The last test follows keys instead, and who hears of them while a
 * text field is open.
 */
#include "engine/draw/input.h"

#include <gtest/gtest.h>

#include "engine/draw/text_entry.h"
#include "engine/run/frame_loop.h"

namespace engine {
namespace {

using Kind = WindowEvent::Kind;

struct InputTest : testing::Test {
  std::unique_ptr<Screen> screen = OpenMemoryScreen(100, 200);
  FrameLoop loop;
  // Takes the loop as it is made, so it has to be declared after it.
  Input input{loop};

  void Touch(Kind kind, float x, float y, int64_t finger = 0) { input.Feed({kind, finger, x, y, {}}); }
  void Key(Kind kind, const char* key) { input.Feed({kind, 0, 0, 0, key}); }
  // Runs one frame and returns the phases of its touches in the order in which the input lists
  // them.
  std::vector<TouchPhase> Frame() {
    loop.Frame();
    std::vector<TouchPhase> phases;
    for (const engine::Touch& touch : input.Touches()) phases.push_back(touch.phase);
    return phases;
  }
};

TEST_F(InputTest, TouchesGoThroughTheirPhases) {
  using P = std::vector<TouchPhase>;
  // More than one finger counts only while this subscription is kept, so it has to live to the end
  // of the test. The next test goes without it.
  const Subscription all = input.TakeAllFingers();
  Touch(Kind::TOUCH_BEGAN, 10, 20);
  EXPECT_EQ(Frame(), P{TouchPhase::Began});
  // Events count y from the upper edge and touches from the lower one: 200 - 20 = 180.
  EXPECT_EQ(input.Touches()[0].position, (Vector2{10, 180}));
  EXPECT_EQ(Frame(), P{TouchPhase::Stationary});
  Touch(Kind::TOUCH_MOVED, 12, 20);
  Touch(Kind::TOUCH_MOVED, 15, 10);
  Touch(Kind::TOUCH_BEGAN, 50, 50, 1);
  EXPECT_EQ(Frame(), (P{TouchPhase::Moved, TouchPhase::Began}));
  // Both moves of the frame add up, from (10, 20) to (15, 10). The finger went up, so y grows by
  // 10.
  EXPECT_EQ(input.Touches()[0].delta, (Vector2{5, 10}));
  Touch(Kind::TOUCH_ENDED, 15, 10);
  EXPECT_EQ(Frame(), (P{TouchPhase::Ended, TouchPhase::Stationary}));
  EXPECT_EQ(Frame(), P{TouchPhase::Stationary});
}

TEST_F(InputTest, OfTwoFingersThatPressAtOnceOneCounts) {
  using P = std::vector<TouchPhase>;
  for (Kind kind : {Kind::TOUCH_BEGAN, Kind::TOUCH_ENDED})
    for (int64_t finger : {1, 2}) Touch(kind, 10, 20, finger);
  EXPECT_EQ(Frame(), P{TouchPhase::Began});
  // The second finger takes over from the first, which is cancelled although its release is
  // waiting in the queue too. That of the second follows a frame later.
  EXPECT_EQ(Frame(), (P{TouchPhase::Canceled, TouchPhase::Began}));
  EXPECT_EQ(Frame(), P{TouchPhase::Ended});

  for (int64_t finger : {1, 2})  // one after the other
    for (Kind kind : {Kind::TOUCH_BEGAN, Kind::TOUCH_ENDED}) Touch(kind, 10, 20, finger);
  EXPECT_EQ(Frame(), P{TouchPhase::Began});
  EXPECT_EQ(Frame(), (P{TouchPhase::Ended, TouchPhase::Began}));
  EXPECT_EQ(Frame(), P{TouchPhase::Ended});
}

// Two taps within one frame are still two taps.
TEST_F(InputTest, ShortTapsAreNotLost) {
  for (int i = 0; i < 2; ++i) {
    Touch(Kind::TOUCH_BEGAN, 1, 1);
    Touch(Kind::TOUCH_ENDED, 1, 1);
  }
  int began = 0, ended = 0;
  // More frames than two taps need, as their phases are spread out.
  for (int i = 0; i < 8; ++i)
    for (TouchPhase phase : Frame()) {
      began += phase == TouchPhase::Began;
      ended += phase == TouchPhase::Ended;
    }
  EXPECT_EQ(began, 2);
  EXPECT_EQ(ended, 2);
}

// On a slow machine, a whole swipe falls into one frame.
TEST_F(InputTest, ASwipeBeginsWhereTheFingerWasPutDown) {
  Touch(Kind::TOUCH_BEGAN, 10, 20);
  Touch(Kind::TOUCH_MOVED, 10, 90);
  Touch(Kind::TOUCH_ENDED, 10, 120);
  EXPECT_EQ(Frame(), std::vector{TouchPhase::Began});
  EXPECT_EQ(input.Touches()[0].position, (Vector2{10, 180}));
  EXPECT_EQ(Frame(), std::vector{TouchPhase::Ended});
  // The whole way from 20 to 120 comes with the end, negative because it leads down.
  EXPECT_EQ(input.Touches()[0].delta, (Vector2{0, -100}));
}

// Nor do others hear of the release of a key that was pressed for the field or the input method.
TEST_F(InputTest, WhatIsTypedIntoAFieldReachesNobodyElse) {
  const auto isTold = [&](const char* key) {
    Key(Kind::KEY_DOWN, key);
    loop.Frame();
    const bool isPressed = input.WasPressed(key);
    Key(Kind::KEY_UP, key);
    loop.Frame();
    // The release of a key must be told exactly if its press was.
    EXPECT_EQ(isPressed, input.WasReleased(key)) << key;
    return isPressed;
  };
  EXPECT_TRUE(isTold("Escape"));
  const auto entry = std::make_shared<TextEntry>("勝", TextRule());
  input.OpenKeyboard(entry);
  EXPECT_FALSE(isTold("Home"));
  // While something is being composed, Escape belongs to the input method and leaves the field
  // open. Once the text is handed over, the same key closes the field, and still nobody else is
  // told.
  Key(Kind::COMPOSING, "り");
  EXPECT_FALSE(isTold("Escape"));
  EXPECT_TRUE(entry->IsOpen());
  Key(Kind::TEXT, "利");
  EXPECT_FALSE(isTold("Escape"));
  EXPECT_FALSE(entry->IsOpen());
  // Home had moved the cursor to the front, so the new character stands before the old one.
  EXPECT_EQ(entry->Text(), "利勝");
  EXPECT_TRUE(isTold("Home"));
}

}  // namespace
}  // namespace engine

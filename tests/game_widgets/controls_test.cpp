/*
 * Presses, drags and releases a finger on a plate and checks what the button laid over it does:
 * how often its callback runs, which state frames it reports, and how it tints or moves the plate.
 * The plate, the tap count and the state list belong to the fixture, and the lambdas given to the
 * buttons write to them, so a test reads them after each gesture. Long touches are made by running
 * frames of a tenth of a second between press and release.
 */
#include "game/widgets/swf_button.h"
#include "tests/game_widgets/pointer_fixture.h"

namespace game {
namespace {

struct ControlsTest : TouchTest {
  std::shared_ptr<Plate> clip = AddPlate(*stage, 100, 100, 200, 80);
  int taps = 0;
  std::vector<ButtonStateFrame> states;

  template <class Button = UIButtonSwf>
  std::shared_ptr<Button> Make() {
    auto button = std::make_shared<Button>(
        *clip, [this](UIButtonSwf&) { ++taps; },
        [this](UIButtonSwf&, ButtonStateFrame state) { states.push_back(state); });
    button->SeClickEnabled = button->SeLongTouch = button->SeClickDisabled = "";
    return button;
  }
};

TEST_F(ControlsTest, TapCallsBackAndADragDoesNot) {
  auto button = Make();
  Press(150, 120);
  EXPECT_EQ(states, std::vector{ButtonStateFrame::HIGHLIGHTED});
  EXPECT_EQ(clip->colorTransform.r, UIButtonColor::PRESSED_COLOR.r);
  Release(150, 120);
  EXPECT_EQ(taps, 1);
  EXPECT_EQ(states.back(), ButtonStateFrame::NORMAL);
  EXPECT_EQ(clip->colorTransform.r, 1);

  Press(150, 120);
  // The finger is still on the plate, which reaches from 100 to 300. So it is the 30 units of way
  // that end the press, and coming back does not revive it.
  Move(180, 120);
  EXPECT_EQ(states.back(), ButtonStateFrame::NORMAL);
  Move(150, 120);
  Release(150, 120);
  EXPECT_EQ(taps, 1);
}

TEST_F(ControlsTest, LongTouchSelectsOnceWhileHeld) {
  auto button = Make();
  button->EnabledLongTouch = true;
  Press(150, 120);
  // After 0.3 seconds nothing is called, after 0.6 the callback has run while the finger is still
  // down. The release must not count a second time.
  for (int i = 0; i < 3; ++i) loop.Frame(0.1f);
  EXPECT_EQ(taps, 0);
  for (int i = 0; i < 3; ++i) loop.Frame(0.1f);
  EXPECT_EQ(taps, 1);
  EXPECT_EQ(states.back(), ButtonStateFrame::NORMAL);
  Release(150, 120);
  EXPECT_EQ(taps, 1);

  button->EnabledLongTouch = false;
  Press(150, 120);
  // With long touches off, 0.8 seconds of holding is still an ordinary tap and counts once.
  for (int i = 0; i < 8; ++i) loop.Frame(0.1f);
  Release(150, 120);
  EXPECT_EQ(taps, 2);
}

TEST_F(ControlsTest, DisabledButtonLetsTouchesThroughAndAGreyOneSwallowsThem) {
  auto button = Make();
  button->SetEnabled(false);
  EXPECT_EQ(states.back(), ButtonStateFrame::DISABLED);
  EXPECT_EQ(clip->colorTransform.r, UIButtonColor::DISABLED_COLOR.r);
  EXPECT_EQ(stage->GetObjectUnderPoint(150, 120), nullptr);
  button->SetEnabled(true);
  button->Disable();
  // Disable() leaves Enabled() true: the plate is still hit and keeps the touch from what lies
  // behind it, but calls nothing.
  EXPECT_TRUE(button->Enabled());
  EXPECT_EQ(stage->GetObjectUnderPoint(150, 120), clip.get());
  Tap(150, 120);
  EXPECT_EQ(taps, 0);
  EXPECT_EQ(clip->colorTransform.r, UIButtonColor::DISABLED_COLOR.r);
}

TEST_F(ControlsTest, SelectedStateComesBackAfterAPress) {
  auto button = Make();
  button->SetSelected(true);
  Tap(150, 120);
  // The whole list is compared, so the second SELECTED after the highlight is part of what is
  // expected.
  EXPECT_EQ(states, (std::vector{ButtonStateFrame::SELECTED, ButtonStateFrame::HIGHLIGHTED, ButtonStateFrame::SELECTED,
                                 ButtonStateFrame::SELECTED}));
}

TEST_F(ControlsTest, ShiftDownButtonMovesWhilePressed) {
  auto button = Make<UIShiftDownButtonSwf>();
  Press(150, 120);
  EXPECT_EQ(clip->y, 106);
  Release(150, 120);
  EXPECT_EQ(clip->y, 100);
  // SetY moves the place of rest, and the shift of 6 is added to it: 50 becomes 56.
  button->SetY(50);
  Press(150, 120);
  EXPECT_EQ(clip->y, 56);
}

TEST_F(ControlsTest, ButtonMayEndItselfInItsCallback) {
  std::shared_ptr<UIButtonSwf> button;
  for (bool isLong : {false, true}) {
    button = std::make_shared<UIShiftDownButtonSwf>(*clip, [&](UIButtonSwf& pressed) {
      ++taps;
      pressed.Destroy();
      // Drops the last owner while the button is still inside its own callback. The short tap gets
      // here on release, the long one during the frames, so its release finds no button.
      button = nullptr;
    });
    button->SeClickEnabled = button->SeLongTouch = "";
    button->EnabledLongTouch = isLong;
    Press(150, 120);
    for (int i = 0; i < 6; ++i) loop.Frame(0.1f);
    Release(150, 120);
    EXPECT_FALSE(button);
    // The plate must be back at rest, since the next round lays a new button over the same one.
    EXPECT_EQ(clip->y, 100);
  }
  EXPECT_EQ(taps, 2);
  Tap(150, 120);
  EXPECT_EQ(taps, 2);
}

}  // namespace
}  // namespace game

/*
 * Puts buttons, a swipe recogniser and solid buttons under a simulated finger and checks what they
 * report. Touches go through the window's input, and the callbacks write states, gestures or words
 * into the fixture, where the tests compare their order. Holds are timed by stepping the loop by
 * hand. Several tests end a control during its own callback or in the middle of a drag, since a
 * control must bear that without calling anyone afterwards.
 */
#include "engine/draw/hits.h"
#include "game/ui/widgets/buttons/swf_button.h"
#include "game/ui/widgets/input/event_system_3d.h"
#include "game/ui/widgets/input/swipe_recognizer.h"
#include "tests/game/ui/widgets/pointer_fixture.h"

namespace game {
namespace {

struct ControlsTest : TouchTest {
  // Covers x from 100 to 300 and y from 100 to 180, so the touches at (150, 120) land on it.
  std::shared_ptr<Plate> clip = AddPlate(*stage, 100, 100, 200, 80);
  int taps = 0;
  std::vector<ButtonStateFrame> states;

  // The caller has to keep the returned pointer, as the fixture holds just the clip and the
  // records.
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
  // Still on the plate, so it is the 30 pixels of movement that end the press, not leaving the
  // button.
  Move(180, 120);
  EXPECT_EQ(states.back(), ButtonStateFrame::NORMAL);
  // Coming back does not revive the press, and the release selects nothing.
  Move(150, 120);
  Release(150, 120);
  EXPECT_EQ(taps, 1);
}

TEST_F(ControlsTest, LongTouchSelectsOnceWhileHeld) {
  auto button = Make();
  button->EnabledLongTouch = true;
  Press(150, 120);
  // The hold lasts 0.3 s here, which is too short; the next three frames bring it to 0.6 s.
  for (int i = 0; i < 3; ++i) loop.Frame(0.1f);
  EXPECT_EQ(taps, 0);
  for (int i = 0; i < 3; ++i) loop.Frame(0.1f);
  EXPECT_EQ(taps, 1);
  // The button is back to normal while the finger is still down, and the release adds no second
  // tap.
  EXPECT_EQ(states.back(), ButtonStateFrame::NORMAL);
  Release(150, 120);
  EXPECT_EQ(taps, 1);

  // With long touch off, a hold of 0.8 s is an ordinary tap that counts on release.
  button->EnabledLongTouch = false;
  Press(150, 120);
  for (int i = 0; i < 8; ++i) loop.Frame(0.1f);
  Release(150, 120);
  EXPECT_EQ(taps, 2);
}

TEST_F(ControlsTest, DisabledButtonLetsTouchesThroughAndAGreyOneSwallowsThem) {
  auto button = Make();
  button->SetEnabled(false);
  EXPECT_EQ(states.back(), ButtonStateFrame::DISABLED);
  EXPECT_EQ(clip->colorTransform.r, UIButtonColor::DISABLED_COLOR.r);
  // A disabled button is not hit at all, so what lies behind it could take the touch.
  EXPECT_EQ(stage->GetObjectUnderPoint(150, 120), nullptr);
  button->SetEnabled(true);
  // Disable differs from SetEnabled(false): the button still counts as enabled and catches the
  // touch, but looks grey and does not call back.
  button->Disable();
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
  // The first entry comes from SetSelected. The tap adds the other three, ending in SELECTED
  // instead of NORMAL.
  EXPECT_EQ(states, (std::vector{ButtonStateFrame::SELECTED, ButtonStateFrame::HIGHLIGHTED, ButtonStateFrame::SELECTED,
                                 ButtonStateFrame::SELECTED}));
}

TEST_F(ControlsTest, ShiftDownButtonMovesWhilePressed) {
  auto button = Make<UIShiftDownButtonSwf>();
  Press(150, 120);
  // Here y grows downwards, so the shift of 6 is added.
  EXPECT_EQ(clip->y, 106);
  Release(150, 120);
  EXPECT_EQ(clip->y, 100);
  // Moves the resting place, and the next press shifts from there: 50 + 6 = 56.
  button->SetY(50);
  Press(150, 120);
  EXPECT_EQ(clip->y, 56);
}

TEST_F(ControlsTest, ButtonMayEndItselfInItsCallback) {
  std::shared_ptr<UIButtonSwf> button;
  for (bool isLong : {false, true}) {
    // Destroys the button and drops the test's pointer to it while its callback is still running,
    // once from a tap and once from a long touch.
    button = std::make_shared<UIShiftDownButtonSwf>(*clip, [&](UIButtonSwf& pressed) {
      ++taps;
      pressed.Destroy();
      button = nullptr;
    });
    button->SeClickEnabled = button->SeLongTouch = "";
    button->EnabledLongTouch = isLong;
    Press(150, 120);
    // Makes 0.6 s, enough for the long touch to fire. In the first round the callback waits for
    // the release.
    for (int i = 0; i < 6; ++i) loop.Frame(0.1f);
    Release(150, 120);
    EXPECT_FALSE(button);
    // Destroying a pressed button puts its clip back to where it rested.
    EXPECT_EQ(clip->y, 100);
  }
  EXPECT_EQ(taps, 2);
  // The clip is still on the stage, but a tap on it reaches no button.
  Tap(150, 120);
  EXPECT_EQ(taps, 2);
}

struct SwipeTest : TouchTest {
  std::shared_ptr<Plate> clip = AddPlate(*stage, 0, 0, 1024, 1920);
  std::vector<GestureType> gestures;
  Vector2 way;
  std::shared_ptr<SwipeRecognizerSwf> Make() {
    return std::make_shared<SwipeRecognizerSwf>(*clip, [this](SwipeRecognizerSwf&, Vector2 moved, GestureType gesture) {
      gestures.push_back(gesture);
      way = moved;
    });
  }
  // Makes one full drag and returns the last gesture that was recorded. The list must not be empty
  // by then.
  GestureType Drag(float x, float y) {
    Press(500, 900);
    Move(500 + x, 900 + y);
    Release(500 + x, 900 + y);
    return gestures.back();
  }
};

TEST_F(SwipeTest, FarEnoughAlongTheLongerAxis) {
  auto recognizer = Make();
  // The longer axis decides, and a tie goes to the vertical one. 150 is still too short for a
  // swipe and 170 is enough.
  const struct {
    float x, y;
    GestureType gesture;
  } CASES[] = {{-170, 30, GestureType::SWIPE_TO_LEFT},  {-150, 30, GestureType::TOUCH_END},
               {170, -30, GestureType::SWIPE_TO_RIGHT}, {30, -170, GestureType::SWIPE_TO_UP},
               {170, 170, GestureType::SWIPE_TO_DOWN},  {30, 20, GestureType::TOUCH_END}};
  for (const auto& drag : CASES) {
    EXPECT_EQ(Drag(drag.x, drag.y), drag.gesture) << drag.x << ", " << drag.y;
    // The distance is counted from where the finger went down, not from the last move.
    EXPECT_EQ(way, Vector2(drag.x, drag.y));
  }
  EXPECT_EQ(gestures[0], GestureType::TOUCH_BEGAN);
  EXPECT_EQ(gestures[1], GestureType::MOVING_FINGER);
}

TEST_F(SwipeTest, DirectionIsLockedOnceBothAxesMoved) {
  auto recognizer = Make();
  int ends = 0;
  recognizer->SetEndDragCallback([&] { ++ends; });
  Press(500, 900);
  Move(500, 950);
  // Movement along one axis alone reports nothing yet; the single entry is TOUCH_BEGAN.
  EXPECT_EQ(gestures.size(), 1u);
  // Now 10 across and 60 down from the start, so the drag is locked as vertical.
  Move(510, 960);
  EXPECT_TRUE(recognizer->IsVerticalSwipe());
  // 400 across is far more than 60 down, yet the lock holds until the release.
  Move(900, 960);
  EXPECT_TRUE(recognizer->IsVerticalSwipe());
  Release(900, 960);
  EXPECT_FALSE(recognizer->IsVerticalSwipe());
  EXPECT_EQ(ends, 1);
  // A swipe that leads to another screen ends the recogniser, and nobody of this one is called any more.
  recognizer->SetSwipeCallback([](SwipeRecognizerSwf& self, Vector2, GestureType gesture) {
    if (gesture == GestureType::SWIPE_TO_LEFT) self.Destroy();
  });
  // The recogniser is destroyed in its swipe callback, so the end of this drag is not reported and
  // the count stays at 1. The gesture Drag returns is an old one, because the callback that
  // recorded gestures was replaced.
  Drag(-200, 10);
  EXPECT_EQ(ends, 1);
}

TEST_F(SwipeTest, RecognizerMadeDuringADragWaitsForTheNext) {
  auto first = Make();
  Press(500, 900);
  Move(600, 950);
  first->Destroy();
  // Made while the finger is down. It must ignore the rest of that drag and start with the next
  // press.
  auto second = Make();
  gestures.clear();
  Move(700, 950);
  Release(700, 950);
  EXPECT_TRUE(gestures.empty());
  EXPECT_EQ(Drag(200, 10), GestureType::SWIPE_TO_RIGHT);
}

struct SolidButtonTest : TouchTest {
  // Writes its mark and each event into one text shared by both buttons, so the order between them
  // can be checked too.
  struct Button : KWButton3D {
    std::string* told = nullptr;
    char mark = ' ';
    void Say(const char* what) { *told += std::string(1, mark) + " " + what + "; "; }
    void OnClick() override { Say("click"); }
    void OnPress() override { Say("press"); }
    void OnTouch() override { Say("touch"); }
    void OnRelease() override { Say("release"); }
  };
  SolidButtonTest() {
    auto& camera = SceneObject::Create("Camera").AddComponent<Camera>();
    camera.isOrthographic = true;
    // Half the height of 1920, which puts the world's origin at pixel (512, 960).
    camera.orthographicSize = 960;  // a unit is a pixel
    camera.GetTransform().SetLocalPosition({0, 0, -10});
    events = &SceneObject::Create("Events").AddComponent<KWEventSystem3D>();
    events->targetCamera = &camera;
    cancelled = events->OnCancel.Subscribe([this] { told += "cancel; "; });
    for (char mark : {'a', 'b'}) {
      SceneObject& object = SceneObject::Create("Button");
      // The buttons are 200 wide and centred at pixels 312 and 712, which leaves a gap around 512.
      object.transform.SetLocalPosition({mark == 'a' ? -200.0f : 200.0f, 0, 0});
      object.AddComponent<BoxCollider>().size = {200, 200, 1};
      auto& button = object.AddComponent<Button>();
      button.told = &told, button.mark = mark;
    }
    loop.Frame();
  }
  // Empties the text as it returns it, so each check sees just what happened since the last one.
  std::string Told() { return std::exchange(told, ""); }
  KWEventSystem3D* events = nullptr;
  Subscription cancelled;
  std::string told;
};

TEST_F(SolidButtonTest, ClickPressAndSlide) {
  EXPECT_EQ(KWEventSystem3D::Instance(), events);
  Tap(312, 960);
  loop.Frame();
  EXPECT_EQ(Told(), "a touch; a click; a release; cancel; ");

  Press(312, 960);
  loop.Frame(0.4f);
  // 0.4 s is not yet a press. It starts by 0.6 s and is then told again in the next frame.
  EXPECT_EQ(Told(), "a touch; ");
  loop.Frame(0.2f);
  loop.Frame(0.2f);
  EXPECT_EQ(Told(), "a press; a press; ");
  Release(312, 960);
  // After a press the release brings no click.
  EXPECT_EQ(Told(), "a release; ");
  loop.Frame();
  // The cancel comes in the frame after the release, not with it.
  EXPECT_EQ(Told(), "cancel; ");

  Press(512, 960);  // between the two
  EXPECT_EQ(Told(), "");
  Move(312, 960);
  Move(712, 960);
  // Sliding in counts as a touch and sliding out as a release, even though the finger went down
  // beside both buttons.
  EXPECT_EQ(Told(), "a touch; a release; b touch; ");
  Release(712, 960);
  // The click goes to the button under the finger when it lifts.
  EXPECT_EQ(Told(), "b click; b release; ");
}

}  // namespace
}  // namespace game

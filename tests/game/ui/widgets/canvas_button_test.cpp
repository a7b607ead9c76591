// Buttons of canvas screens under a finger.
#include "game/ui/widgets/buttons/canvas_button.h"

#include "engine/run/time.h"
#include "tests/game/ui/widgets/canvas_fixture.h"

namespace game {
namespace {

struct CanvasButtonTest : CanvasWidgetTest {
  // Clones the template under the canvas, adds a button of class T and records its selections and
  // states in the fixture.
  template <class T>
  T& Make() {
    CanvasTemplates::Register("button", R"(
template Button 200 100
  node Base 180 80 at 0 10
    node Jewel 20 20
      image tint #ff8080
    node Label 150 60
      text "OK"
  object Base)");
    SceneObject& object = CanvasTemplates::Get("Button").Clone(&canvas.Object());
    jewel = object.Find("Base/Jewel")->GetComponent<CanvasImage>();
    // The template's #80 is 128/255, about 0.502. An exact half keeps the expected colours below
    // exact.
    jewel->color = {1, 0.5f, 0.5f, 1};
    T& button = object.AddComponent<T>();
    button.Initialize([this](UIButton&) { ++selections; },
                      [this](UIButton&, ButtonStateFrame state) { states.push_back(state); });
    return button;
  }

  CanvasImage* jewel = nullptr;
  int selections = 0;
  std::vector<ButtonStateFrame> states;
};

TEST_F(CanvasButtonTest, EverythingInItIsTintedByItsState) {
  auto& button = Make<UIButton>();
  Press(button.Object());
  // The jewel's own colour is multiplied by the tint: 213, 190, 120 times 1, 0.5, 0.5 gives 213,
  // 95, 60.
  EXPECT_EQ(jewel->color, (Color{213 / 255.0f, 95 / 255.0f, 60 / 255.0f, 1}));
  Release(button.Object());
  EXPECT_EQ(selections, 1);
  button.SetEnable(false);
  EXPECT_EQ(jewel->color, (Color{150 / 255.0f, 75 / 255.0f, 75 / 255.0f, 1}));
  Tap(button.Object());
  EXPECT_EQ(selections, 1);
  button.SetEnable(true);
  button.OverrideNormalColor(*jewel, {0, 1, 0, 1});
  EXPECT_EQ(jewel->color, (Color{0, 1, 0, 1}));
  using enum ButtonStateFrame;
  // The callback is told even when the state stays the same, hence the repeated NORMAL. The tap on
  // the disabled button adds no HIGHLIGHTED.
  EXPECT_EQ(states, (std::vector{HIGHLIGHTED, NORMAL, NORMAL, DISABLED, NORMAL, NORMAL}));
  // A transparent button still takes taps.
  button.SetTransparent();
  Tap(button.Object());
  EXPECT_EQ(jewel->color, (Color{0, 0, 0, 0}));
  EXPECT_EQ(selections, 2);
}

TEST_F(CanvasButtonTest, OneThatIsMadeBeforeItsScreenIsShownIsTintedToo) {
  canvas.Object().SetActive(false);
  auto& button = Make<UIButton>();
  // The colour is overridden while the canvas is inactive and must hold once it is shown.
  button.OverrideNormalColor(*jewel, {0, 1, 0, 1});
  canvas.Object().SetActive(true);
  EXPECT_EQ(jewel->color, (Color{0, 1, 0, 1}));
}

TEST_F(CanvasButtonTest, HoldingSelectsOnceWhileItIsHeld) {
  auto& button = Make<UIButton>();
  button.EnabledLongTouch = true;
  Press(button.Object());
  // Four frames make 0.4 s, too short for a long touch; the fifth brings it to 0.5 s and selects
  // without a release.
  Frames(4, 0.1f);
  EXPECT_EQ(selections, 0);
  Frames(1, 0.1f);
  EXPECT_EQ(selections, 1);
  Frames(8, 0.1f);
  Release(button.Object());
  EXPECT_EQ(selections, 1);
  Tap(button.Object());  // a short one counts as before
  EXPECT_EQ(selections, 2);

  // The button destroys itself from inside its long touch. Getting through the frames is the
  // check, as the fixture fails on crash reports.
  button.Setup([](UIButton& self) { self.Object().DestroyNow(); });
  Press(button.Object());
  Frames(5, 0.1f);
}

TEST_F(CanvasButtonTest, AFingerThatLeavesItSelectsNothing) {
  auto& button = Make<UIButton>();
  for (const float end : {300.0f, 0.0f}) {  // outside, and after its way back
    Press(button.Object());
    Move(button.Object(), 300);
    EXPECT_EQ(states.back(), ButtonStateFrame::NORMAL);
    // In the second round the finger comes back to the middle before it lifts, yet the press has
    // already ended.
    Move(button.Object(), end);
    Release(button.Object(), end);
  }
  EXPECT_EQ(selections, 0);
}

TEST_F(CanvasButtonTest, APressEndsWhenItsScreenGoesAway) {
  auto& button = Make<UIButton>();
  button.EnabledLongTouch = true;
  Press(button.Object());
  // The finger lifts while the button is inactive. The 0.8 s after it comes back would complete a
  // long touch if the old press were still counting.
  button.Object().SetActive(false);
  Release(button.Object());
  button.Object().SetActive(true);
  EXPECT_EQ(states.back(), ButtonStateFrame::NORMAL);
  Frames(8, 0.1f);
  EXPECT_EQ(selections, 0);
}

TEST_F(CanvasButtonTest, ItsContentShiftsDownWhileItIsPressed) {
  auto& button = Make<UIShiftDownButton>();
  const auto height = [&] { return RectOf(*button.Object().Find("Base")).AnchoredPosition().y; };
  Press(button.Object());
  // The template puts Base at 10 and y grows upwards here, so a shift of 6 down gives 4.
  EXPECT_EQ(height(), 4);
  Release(button.Object());
  EXPECT_EQ(height(), 10);
}

}  // namespace
}  // namespace game

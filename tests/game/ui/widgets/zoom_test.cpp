// A picture under one finger, two fingers and double taps.
#include <gtest/gtest.h>

#include "engine/canvas/canvas_element.h"
#include "engine/draw/window.h"
#include "engine/run/frame_loop.h"
#include "game/base/view/layout_utils.h"
#include "game/ui/widgets/input/pinch_zoom.h"

namespace game {
namespace {

// A window of 800 by 800 in the middle of the screen holds the scroll content and, beside it, the
// picture that zoom.Target names. The tests read the scale from the content and check that the
// picture follows. Members are built in the order written, so the loop and the screen exist before
// the canvas and its rectangles.
struct ZoomTest : testing::Test {
  FrameLoop loop;
  std::unique_ptr<Screen> screen = OpenMemoryScreen(1024, 1536);  // a canvas unit is a pixel
  Canvas& canvas = AddCanvas(14);
  CanvasPointers pointers;
  CanvasRect& window = AddRect(canvas.Object(), "Window", {800, 800});
  ScrollRectForPinchZoom& scroll = window.Object().AddComponent<ScrollRectForPinchZoom>();
  PinchZoom& zoom = window.Object().AddComponent<PinchZoom>();
  std::vector<float> ends;

  ZoomTest() {
    // At this density 100 pixels are an inch, which gives the pinch distances below their meaning.
    LayoutUtils::SCREEN_DPI = 100;
    window.Object().AddComponent<CanvasImage>();
    scroll.viewport = &window;
    scroll.content = &AddRect(window.Object(), "Content", {800, 800});
    scroll.horizontal = true;
    zoom.Target = &AddRect(window.Object(), "Picture", {800, 800});
    zoom.PivotRect = zoom.Target;
    zoom.minScale = 0.5f;
    zoom.maxScale = 3;
    zoom.elasticity = 0.1f;
    scroll.onEndMove = [this](Vector2, float scale) { ends.push_back(scale); };
    Frames(1);
  }
  void Frames(int count) {
    for (int i = 0; i < count; ++i) loop.Frame(1 / 30.0f);
  }
  void Touch(int64_t finger, TouchPhase phase, Vector2 fromMiddle) {
    // Places are given from the middle of the screen, which is 512, 768 for 1024 by 1536.
    const engine::Touch touch{finger, {512 + fromMiddle.x, 768 + fromMiddle.y}, {}, phase};
    if (phase == TouchPhase::Began)
      pointers.Begin(touch, *canvas.camera);
    else
      pointers.Continue(touch);
  }
  // Two fingers about a point, from one distance to the other.
  void Pinch(Vector2 middle, float from, float to) {
    const auto both = [&](TouchPhase phase, float distance) {
      Touch(1, phase, middle - Vector2{distance / 2, 0});
      Touch(2, phase, middle + Vector2{distance / 2, 0});
    };
    both(TouchPhase::Began, from);
    // The fingers go 24 further apart and back again, so both have already moved when the measured
    // change begins at the first distance.
    both(TouchPhase::Moved, from + 24);
    both(TouchPhase::Moved, from);
    Frames(1);
    both(TouchPhase::Moved, to);
    Frames(1);
    // Taken while the fingers are still down, since the release lets the content spring back. The
    // 60 frames after it are two seconds to settle.
    pinched = Scale();
    both(TouchPhase::Ended, to);
    Frames(60);
  }
  void Tap(int64_t finger, Vector2 place) {
    Touch(finger, TouchPhase::Began, place);
    Touch(finger, TouchPhase::Ended, place);
    Frames(3);
  }
  float Scale() const { return scroll.content->GetTransform().LocalScale().x; }
  float pinched = 0;
};

TEST_F(ZoomTest, TwoFingersZoomAroundThePointBetweenThem) {
  Pinch({100, 0}, 100, 200);  // an inch apart, then two
  EXPECT_NEAR(Scale(), 2, 0.25f);
  EXPECT_EQ(ends.size(), 1u);
  const Rectangle shown = zoom.Target->ScreenArea(*canvas.camera);
  EXPECT_NEAR(shown.width, 800 * Scale(), 0.5f);
  // The fingers meet at 512 + 100 = 612. The window starts at 512 - 400 = 112, so the point was
  // 500 of 800 across before the zoom and must still be.
  EXPECT_NEAR((612 - shown.x) / shown.width, 500 / 800.0f, 0.05f);  // the point stays under the fingers
  // Seven times the distance would go far beyond maxScale, so the scale stops at 3.
  Pinch({0, 0}, 100, 700);
  EXPECT_FLOAT_EQ(Scale(), 3);
}

TEST_F(ZoomTest, WhatIsSmallerThanItsWindowSpringsBack) {
  Pinch({100, 0}, 200, 130);
  EXPECT_LT(pinched, 0.8f);
  // The scale returns to 1 although minScale is 0.5, because smaller content would not fill the
  // window.
  EXPECT_FLOAT_EQ(Scale(), 1);
  EXPECT_EQ(scroll.content->pivot, (Vector2{0.5f, 0.5f}));
  EXPECT_NEAR(scroll.content->AnchoredPosition().x, 0, 0.5f);
}

TEST_F(ZoomTest, FingersThatLeaveAHiddenPictureAreForgotten) {
  Touch(1, TouchPhase::Began, {});
  Touch(1, TouchPhase::Moved, {100, 0});
  window.Object().SetActive(false);
  // This end comes while the window is inactive. If finger 1 were still counted afterwards, finger
  // 2 alone would act as the second half of a pinch.
  Touch(1, TouchPhase::Ended, {100, 0});
  window.Object().SetActive(true);
  Touch(2, TouchPhase::Began, {});
  Touch(2, TouchPhase::Moved, {50, 0});
  Touch(2, TouchPhase::Moved, {300, 0});
  Frames(1);
  EXPECT_FLOAT_EQ(Scale(), 1);  // one finger zooms nothing
}

TEST_F(ZoomTest, DoubleTapsZoomInAndOut) {
  Tap(1, {200, 200});
  Tap(2, {200, 200});  // another finger
  EXPECT_FLOAT_EQ(Scale(), 1);
  // Two taps in a row by the same finger count as a double tap; the tap of finger 1 did not.
  Tap(2, {200, 200});
  EXPECT_FLOAT_EQ(Scale(), 3);
  // The tap is 200 from the middle, so the pivot is (400 + 200) / 800 = 0.75 on both axes.
  EXPECT_EQ(scroll.content->pivot, (Vector2{0.75f, 0.75f}));
  Tap(2, {0, 0});  // too soon to count again
  EXPECT_FLOAT_EQ(Scale(), 3);
  // One second passes, after which a new double tap can begin.
  Frames(30);
  Tap(2, {0, 0});
  Tap(2, {0, 0});
  EXPECT_FLOAT_EQ(Scale(), 1);
  // Reset moves towards the given scale over some frames, and the picture follows the content.
  zoom.Reset(2);
  Frames(60);
  EXPECT_FLOAT_EQ(Scale(), 2);
  EXPECT_NEAR(zoom.Target->GetTransform().LocalScale().x, 2, 0.001f);
}

TEST_F(ZoomTest, APivotMovesNothing) {
  CanvasRect& rect = AddRect(window.Object(), "Rect", {100, 200}, {30, 40});
  rect.GetTransform().SetLocalScale({2, 2, 1});
  const Rectangle before = rect.ScreenArea(*canvas.camera);
  // A new pivot alone would shift the scaled rectangle, so SetPivot has to make up for it in the
  // position.
  PinchZoom::SetPivot(rect, {0, 1});
  const Rectangle after = rect.ScreenArea(*canvas.camera);
  EXPECT_NEAR(after.x, before.x, 0.01f);
  EXPECT_NEAR(after.y, before.y, 0.01f);
  // Scaled by 2, the rectangle is centred on 542, 808. The x of 0 lies left of it and is held at
  // 0, while 808 is its middle, hence 0.5.
  EXPECT_EQ(PinchZoom::ScreenPointToNormalized(rect, *canvas.camera, {0, 768 + 40}), (Vector2{0, 0.5f}));
  // Without a size there is nothing to divide by, and the answer is zero.
  rect.sizeDelta = {0, 0};
  EXPECT_EQ(PinchZoom::ScreenPointToNormalized(rect, *canvas.camera, {600, 800}), (Vector2{0, 0}));
}

}  // namespace
}  // namespace game

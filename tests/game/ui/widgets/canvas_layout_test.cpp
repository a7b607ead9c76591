// Where things stand on canvases, and how cameras fit them.
#include "game/ui/widgets/canvas/canvas_layout.h"

#include <cmath>

#include "game/ui/widgets/cameras/camera_fitters.h"
#include "tests/game/ui/widgets/canvas_fixture.h"

namespace game {
namespace {

TEST_F(CanvasWidgetTest, ObjectsOfTheWorldHaveAPlaceOnTheCanvas) {
  SceneObject& eye = SceneObject::Create("Eye");
  auto& camera = eye.AddComponent<Camera>();
  SceneObject& thing = SceneObject::Create("Thing");
  thing.transform.SetPosition({0, 0, 10});
  const CanvasRect& sheet = RectOf(canvas.Object());
  // The thing is straight ahead of the camera, at the middle (512, 768). The offset adds 20 to y,
  // which gives 788.
  const Vector2 place = UIUtils::SceneObjectPosToCanvasPos(sheet, thing, camera, {0, 20, 5});
  EXPECT_NEAR(place.x, 512, 0.01f);
  EXPECT_NEAR(place.y, 788, 0.01f);

  SceneObject& mark = SceneObject::Create("Mark");
  RectOf(mark).sizeDelta = {10, 10};
  // Must be undone by SetParent: at scale 3 the left edge would be at 512 - 15 = 497, not 507.
  mark.transform.SetLocalScale({3, 3, 3});
  UIUtils::SetParent(canvas.Object(), mark);
  UIUtils::SetAnchor(UIAnchor::LeftBottom(place), mark);
  const Rectangle area = RectOf(mark).ScreenArea(*canvas.camera);
  EXPECT_NEAR(area.x, 507, 0.1f);
  // The area is measured from the top: 1536 - 788 is the middle of the mark, and half its height
  // of 10 comes off.
  EXPECT_NEAR(area.y, 1536 - 788 - 5, 0.1f);
  EXPECT_EQ(mark.layer, canvas.Object().layer);
}

TEST_F(CanvasWidgetTest, WaitingForATouchIgnoresTheFingerThatIsThere) {
  Feed(WindowEvent::Kind::TOUCH_BEGAN);
  int touches = 0;
  // The wait starts while a finger is down. Neither that finger nor its release counts, just the
  // next touch that begins.
  UIUtils::WaitGlobalTouch([&] { ++touches; });
  Frames(5);
  Feed(WindowEvent::Kind::TOUCH_ENDED);
  Frames(5);
  EXPECT_EQ(touches, 0);
  Feed(WindowEvent::Kind::TOUCH_BEGAN);
  Frames(5);
  EXPECT_EQ(touches, 1);
}

TEST_F(CanvasWidgetTest, TheSafeAreaHasNoCoveredBands) {
  // The bands are set before SetUp, which works out the safe area heights from the screen.
  screen->SetCoveredBands(100, 50);
  LayoutUtils::SetUp();
  CanvasRect& rect = AddRect(canvas.Object(), "Safe");
  rect.Fill();
  rect.Object().AddComponent<SafeAreaContent>();
  const Rectangle area = rect.ScreenArea(*canvas.camera);
  EXPECT_NEAR(area.y, LayoutUtils::SAFE_AREA_TOP_HEIGHT, 0.1f);
  EXPECT_NEAR(area.Bottom(), 1536 - LayoutUtils::SAFE_AREA_BOTTOM_HEIGHT, 0.1f);
  // Without this, the check of the top edge would also pass with no band at all.
  EXPECT_GT(LayoutUtils::SAFE_AREA_TOP_HEIGHT, 0);
}

TEST_F(CanvasWidgetTest, CanvasesKeepTheirWidthOnTallScreensAndTheirHeightOnWideOnes) {
  // A match of 0 keeps the width and 1 the height. In between it follows the aspect ratio:
  // 1050/1600 = 0.65625 is halfway from 1080/1920 = 0.5625 to 1536/2048 = 0.75, hence 0.5.
  const struct {
    int width, height;
    float match;
  } cases[] = {{1080, 1920, 0}, {1080, 2400, 0}, {1536, 2048, 1}, {2048, 1536, 1}, {1050, 1600, 0.5f}};
  for (const auto& c : cases) {
    screen->SetResolution(c.width, c.height);
    EXPECT_NEAR(CanvasUtils::CalcMatchWidthOrHeight(), c.match, 0.0001f) << c.width;
  }
}

TEST_F(CanvasWidgetTest, NarrowScreensSeeMoreFromTopToBottom) {
  auto& camera = SceneObject::Create("Eye").AddComponent<Camera>();
  camera.fieldOfView = 40;
  camera.Object().AddComponent<CameraFieldOfViewFitterWithRatio>().referenceAspectRatio = 0.75f;
  screen->SetResolution(1000, 2000);
  Frames(2);
  // The angle grows by the ratio of the aspects: the screen is 1000/2000 = 0.5, so 40 * 0.75 / 0.5
  // = 60.
  EXPECT_FLOAT_EQ(camera.fieldOfView, 60);
}

// What stands at the height of the area's middle is seen there.
TEST_F(CanvasWidgetTest, ACameraFitsAnAreaOfTheCanvas) {
  SceneObject& eye = SceneObject::Create("Eye");
  eye.transform.SetLocalPosition({0, 0, -10});
  auto& camera = eye.AddComponent<Camera>();
  auto& fitter = eye.AddComponent<CameraFieldOfViewFitter>();
  fitter.canvasCamera = canvas.camera;
  // The area is 768 high and centred 384 above the middle, so it covers the upper half of the
  // canvas.
  fitter.canvasRect = &AddRect(canvas.Object(), "Area", {1024, 768}, {0, 384});
  fitter.worldUnit = 4;
  Frames(3);
  EXPECT_NEAR(camera.fieldOfView, 2 * std::tan(0.4f) * 57.29578f, 0.001f);
  // The world's origin is seen at the middle of the area, 1152 pixels from the bottom.
  EXPECT_NEAR(camera.WorldToScreen({0, 0, 0}).y, 768 + 384, 0.5f);
}

}  // namespace
}  // namespace game

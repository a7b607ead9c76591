/*
 * Measures screens of several shapes and checks the layout values and placements that follow.
 * Initialize works out values shared by the whole namespace, so each test must call Measure before
 * it reads them or places anything, and a later Measure overwrites them. The expected numbers rest
 * on a stage two pixels larger than the screen in both directions.
 */
#include "game/base/view/layout_utils.h"

#include <gtest/gtest.h>

#include "engine/base/crash_report.h"
#include "engine/base/log.h"
#include "engine/display/movie_clip.h"
#include "engine/display/symbols.h"
#include "engine/draw/texture.h"
#include "engine/draw/window.h"

namespace game {
namespace {

using namespace LayoutUtils;

std::shared_ptr<Sprite> Plate(float width, float height) {
  auto sprite = std::make_shared<Sprite>();
  // A stretched texture of one pixel gives the sprite an exact size without any picture file.
  sprite->graphics.DrawTexture(std::make_shared<Texture>(1, 1), {0, 0, 1, 1}, {0, 0, width, height});
  return sprite;
}

struct LayoutTest : testing::Test {
  void Measure(int width, int height, float topBand = 0, float bottomBand = 0) {
    screen = OpenMemoryScreen(width, height);
    // The bands must be set before Initialize runs, as it takes the safe areas from them.
    screen->SetCoveredBands(topBand, bottomBand);
    // Initialize is a routine, so it is stepped to its end here without a frame loop.
    for (Steps measuring = Initialize(); measuring->MoveNext();) {
    }
  }
  std::unique_ptr<Screen> screen;
};

TEST_F(LayoutTest, WidePicturesAreMadeSmaller) {
  Measure(1080, 1920);
  EXPECT_EQ(screen->Width(), 1024);
  // The width is brought down to 1024 and the height follows: 1920 * 1024 / 1080 = 1820.4, cut to
  // 1820. The stage adds 2 to each, and SCALE_Y is 1822 / 1536.
  EXPECT_EQ(screen->Height(), 1820);
  EXPECT_EQ(STAGE_W, 1026);
  EXPECT_EQ(STAGE_H, 1822);
  EXPECT_FLOAT_EQ(SCALE_Y, 1.186198f);
  EXPECT_EQ(MIN_SCALE, SCALE_X);
  EXPECT_FLOAT_EQ(NAV_BAR_H, 116.22656f);
  EXPECT_FLOAT_EQ(WEBVIEW_FOOTER_H, 1078.0f / 1024 * 143);
  EXPECT_FALSE(IsScreenHeightChanged());

  Measure(720, 1280);
  EXPECT_EQ(STAGE_W, 722);
  screen->SetResolution(720, 1281);
  // One pixel of difference is tolerated; two count as a change.
  EXPECT_FALSE(IsScreenHeightChanged());
  screen->SetResolution(720, 1282);
  EXPECT_TRUE(IsScreenHeightChanged());
}

TEST_F(LayoutTest, TabletsGetAColumnInTheMiddle) {
  Measure(1536, 2048);
  EXPECT_EQ(STAGE_H, 1367);
  // The column is two thirds as wide as the stage is high, 1367 * 2 / 3 = 911.33, and centred:
  // (1026 - 911.33) / 2 = 57.33.
  EXPECT_FLOAT_EQ(RECT_EXCLUDE_TAB_NAV_BAR.width, 911.3334f);
  EXPECT_NEAR(RECT_EXCLUDE_TAB_NAV_BAR.x, 57.33f, 0.01f);
  EXPECT_FLOAT_EQ(SIDE_CUT_WIDTH, 820.2f);
}

TEST_F(LayoutTest, SafeAreasAreKeptClear) {
  Measure(720, 1280, 60, 40);
  Rectangle rect = CalculateContentRect(100, 200, true, false);
  // The top band is added to the header, 100 + 60 = 160. The last argument is false, so the bottom
  // band of 40 is not taken off the height.
  EXPECT_EQ(rect.y, 160);
  EXPECT_EQ(rect.height, 1282 - 160 - 200);
  auto plate = Plate(100, 50);
  BottomRight(*plate, 10, 5, true);
  EXPECT_EQ(plate->x, 722 - 100 - 10);
  EXPECT_EQ(plate->y, 1282 - 50 - 5 - 40);

  Symbols::RegisterBundle("swf/embed/assets", "Resources/assets.swf",
                          "symbol SafeAreaHeader\n  plate 0 0 9 9 #000000\n"
                          "symbol SafeAreaFooter\n  plate 0 0 9 9 #000000\n");
  DisplayObjectContainer front;
  EXPECT_EQ(AddSafeAreaHeaderAt(&front)->parent(), &front);
  EXPECT_EQ(AddSafeAreaFooterAt(nullptr)->y, 1240);

  LogCapture log;
  ClearCrashReports();
  Measure(720, 1280, 700, 40);
  // A top band of 700 on a screen of 1280 is not believed: both top heights fall to 0 and one
  // report is made, while the bottom band stays.
  EXPECT_EQ(SAFE_AREA_TOP_HEIGHT, 0);
  EXPECT_EQ(SAFE_AREA_TOP_ORIGINAL_HEIGHT, 0);
  EXPECT_EQ(SAFE_AREA_BOTTOM_HEIGHT, 40);
  EXPECT_EQ(CrashReports().size(), 1);
}

TEST_F(LayoutTest, ViewsAreFittedAndCentred) {
  Measure(1022, 1534);  // a stage of the sheet's size
  auto plate = Plate(512, 100);
  FitToStage(plate.get());
  // The larger factor wins, 1536 / 100 = 15.36 against 1024 / 512 = 2, so the stage is covered and
  // the plate hangs over evenly on both sides.
  EXPECT_EQ(plate->height(), 1536);
  EXPECT_EQ(plate->x, (1024 - 512 * 15.36f) / 2);

  SetCenterOfRect(*(plate = Plate(1024, 1241)), {0, 100, 1024, 620.5f});
  // Here the smaller factor wins, 620.5 / 1241 = 0.5, which leaves 512 of width to centre.
  EXPECT_EQ(plate->scaleX, 0.5f);
  EXPECT_EQ(plate->x, 256);
  EXPECT_EQ(plate->y, 100);

  ContainInRect(*(plate = Plate(1000, 700)), 800, {0, 0, 1024, 400});
  // The height passed in replaces the plate's own 700: 400 / 800 = 0.5, and x is (1024 - 500) / 2
  // = 262.
  EXPECT_EQ(plate->scaleY, 0.5f);
  EXPECT_EQ(plate->x, 262);
  EXPECT_EQ(plate->y, 0);
}

TEST_F(LayoutTest, StacksWhatIsVisible) {
  auto base = Plate(10, 100), hidden = Plate(10, 10), last = Plate(10, 10);
  base->y = 5;
  hidden->visible = false;
  LayoutVertical({base, 0, 20}, {{hidden, 50, 50}, {nullptr}, {last, 30, 0}});
  // Of two meeting gaps the larger counts, not their sum: 5 + 100 + max(20, 30) = 135. Hidden and
  // null entries take up no room and their gaps are ignored.
  EXPECT_EQ(last->y, 135);
  base->visible = false;
  LayoutVertical({base, 0, 20}, {{last, 30, 0}});
  // With the base hidden, the next view moves up to the base's own y, without a gap.
  EXPECT_EQ(last->y, 5);
}

}  // namespace
}  // namespace game

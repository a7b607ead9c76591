/*
 * Shows two film banners in a paging strip and checks that focus rules them: no film is opened
 * before the strip has it, and no page turns while it is away. With the focus back, the end of the
 * first film leads to the second page and its film.
 */
#include "game/ui/chrome/banner_view.h"

#include "engine/media/video_player.h"
#include "game/ui/widgets/lists/canvas_paging.h"
#include "tests/game/ui/widgets/canvas_fixture.h"

namespace game {
namespace {

using BannerStripTest = CanvasWidgetTest;

TEST_F(BannerStripTest, AFilmPlaysWhileItHasTheFocusAndTurnsThePageAtItsEnd) {
  SetDataDirectory(folder.Path());  // with the player's volumes
  CanvasTemplates::Register("films", R"(
template Films 600 200
  node Row 600 200
    node Page 600 200 hidden
      button
      node Picture fill 0 0 0 0
        component MaterialImage
      node Film fill 0 0 0 0
      node Loading 40 40
      node Paused 40 40
      component MovieDisplay Film Loading Paused
    scrolls
    component InfiniteScroll item Row/Page copies 3 offset 600
    component ScrollRectSnap unit 600 threshold 60 seconds 0.1 auto 0.5
)");
  // The player and its opener are set before Show(), so that they are in place when the banners
  // first want a film.
  SceneObject& strip = CanvasTemplates::Get("Films").Clone(&canvas.Object());
  auto& player = strip.AddComponent<VideoPlayer>();
  player.opener = OpenDarkVideo;  // of one second
  auto& banners = strip.AddComponent<UIBannerView>();
  banners.Show({UIBannerModel::FromUrl("movie:first.mp4"), UIBannerModel::FromUrl("movie:second.mp4")}, [](int) {});
  const auto& pages = *strip.GetComponentInChildren<ScrollRectSnap>();

  Frames(100);
  EXPECT_EQ(player.MediaPath(), "");
  banners.OnFocus(true);
  Frames(8);
  EXPECT_EQ(player.MediaPath(), "first.mp4");

  banners.OnFocus(false);
  // Far more frames than the 18 that later suffice, so a page still turning without focus would
  // show.
  Frames(100);
  EXPECT_EQ(pages.targetIndex, 0);
  banners.OnFocus(true);
  Frames(18);
  EXPECT_EQ(pages.targetIndex, 1);
  EXPECT_EQ(player.MediaPath(), "second.mp4");
  EXPECT_TRUE(player.IsPlaying());
}

}  // namespace
}  // namespace game

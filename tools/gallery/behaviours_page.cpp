// Small behaviours of canvas elements: turning pages, children in turn, shortened texts, loaded pictures and films.
#include "engine/canvas/canvas_templates.h"
#include "engine/media/video_player.h"
#include "game/services/assets/material_manager.h"
#include "game/ui/widgets/canvas/canvas_behaviours.h"
#include "game/ui/widgets/canvas/material_image.h"
#include "game/ui/widgets/lists/canvas_paging.h"
#include "tools/gallery/canvas_sheet.h"
#include "tools/gallery/gallery.h"

namespace gallery {
namespace {

using namespace game;

// The words after a component name nodes of the same template, such as Screen, Loading and Paused
// for MovieDisplay, so a node and its mention must be renamed together. The code below also finds
// templates by name and dereferences the components it looks for, so those must stay in place.
constexpr const char* TEMPLATES = R"(
template GalleryPages 904 240
  node Previous 76 76 at -414 0
    image #6b564c to #45362f round 38 edge 3 #c5b593
    button
    node Sign 76 60
      text "◀" size 32 color #fbf3e2 align center
  node Next 76 76 at 414 0
    image #6b564c to #45362f round 38 edge 3 #c5b593
    button
    node Sign 76 60
      text "▶" size 32 color #fbf3e2 align center
  node Window 700 240
    image #1f1a17 round 24
    scrolls
    component PageController horizontal previous Previous next Next

template GalleryPage 700 240
  image #6b564c to #3d2e27 round 24 edge 3 #c5b593
  node Number 600 70
    text "1ページ目" size 52 color #fbf3e2 font mincho align center

template GalleryTurns 420 90
  node Bonus 420 90
    image #b9523f to #7c1f22 round 45
    node Words 400 50
      text "経験値 2倍" size 34 color #fbf3e2 align center
  node Stamina 420 90
    image #6e9f6a to #3f6a45 round 45
    node Words 400 50
      text "体力 半分" size 34 color #fbf3e2 align center
  node Drops 420 90
    image #5b7fa6 to #34506f round 45
    node Words 400 50
      text "ドロップ率 アップ" size 34 color #fbf3e2 align center
  component BlinkChildren

template GalleryLongText 420 90
  image #1f1a17 round 16
  node Words 370 44
    text "黄昏の空より舞い降りし白銀の聖女" size 32 color #fbf3e2

template GalleryPicture 420 420
  image #1f1a17 round 16
  node Picture 388 327
    node Loading 388 44
      text "読み込み中" size 26 color #c5b593 align center
    component MaterialImage Loading

template GalleryFilm 420 420
  image #1f1a17 round 16
  button
  node Screen 388 388
  node Loading 388 44
    text "読み込み中" size 26 color #c5b593 align center
  node Paused 120 120
    image #ffffff30 round 60
    node Sign 120 70 at 4 0
      text "▶" size 56 color #fbf3e2 align center
  component MovieDisplay Screen Loading Paused
)";

SceneObject& Add(const CanvasSheet& sheet, const char* name, float x, float y) {
  SceneObject& copy = CanvasTemplates::Get(name).Clone(&sheet.Object());
  UIUtils::SetAnchor(sheet.At(x, y), copy);
  return copy;
}

void AddPages(CanvasSheet& sheet, float y) {
  sheet.AddHeading("一枚ずつめくるページ", y);
  auto& pages = *Add(sheet, "GalleryPages", 0, y + 180).GetComponentInChildren<PageController>();
  CanvasRect& content = *pages.scrollRect->content;
  // The content is made as large as the window on it, with a single page inside.
  content.SetSize(pages.scrollRect->viewport->Size());
  SceneObject& page = CanvasTemplates::Get("GalleryPage").Clone(&content.Object());
  UIUtils::SetAnchor(UIAnchor::CenterMiddle({0, 0}), page);
  // There is one page object for nine pages: a turn changes its number and not the object. From
  // index 8 a step of 1 gives 9, which loops round to 0 and reads as page 1. The index starts at 0
  // to agree with the template's first text.
  pages.OnPageChanged = [text = Handle<CanvasText>(page.GetComponentInChildren<CanvasText>()), index = 0](int x,
                                                                                                          int) mutable {
    index = ScrollRectSnap::GetLoopIndex(index + x, 9);
    text->text = std::to_string(index + 1) + "ページ目";
  };
}

void AddTexts(CanvasSheet& sheet, float y) {
  sheet.AddHeading("場所の足りないとき", y);
  // The places -242 and 242 are 484 apart, which leaves 64 between two templates 420 wide. The
  // template's own BlinkChildren does the rest.
  Add(sheet, "GalleryTurns", -242, y + 110);
  sheet.AddNote("順に見せる", -242, y + 185);
  auto& text = *Add(sheet, "GalleryLongText", 242, y + 110).GetComponentInChildren<CanvasText>();
  // Sixteen full-width characters at size 32 need about 512, and the node has 370. With wrapping
  // on, the text would go to a second line instead of running over and being shortened.
  text.wraps = false;
  UITextEllipsisOverflowService::Apply(text);
  sheet.AddNote("短くする", 242, y + 185);
}

// The picture's material is the screen's to give back.
struct BoardPicture : Component {
  // Path and name must be the same pair as in OnDestroy, or the material given back is not the one
  // that was loaded.
  void OnCreate() override { Object().GetComponentInChildren<MaterialImage>()->Load("tutorial/board", "board"); }
  void OnDestroy() override { MaterialManager::UnloadMaterial("tutorial/board", "board"); }
};

void AddPictures(CanvasSheet& sheet, float y) {
  sheet.AddHeading("絵と動画", y);
  // Added after the template is cloned, since the component looks for the MaterialImage among the
  // clone's children.
  Add(sheet, "GalleryPicture", -242, y + 270).AddComponent<BoardPicture>();
  sheet.AddNote("バンドルから届く絵", -242, y + 510);

  SceneObject& film = Add(sheet, "GalleryFilm", 242, y + 270);
  auto& player = film.AddComponent<VideoPlayer>();
  auto& display = *film.GetComponent<MovieDisplay>();
  display.player = &player;
  // The opener has to be in place before OpenMedia, which needs it to open anything.
  player.opener = OpenDarkVideo;
  player.loop = true;
  // The assignment inside the call gives the display and the player the same path.
  player.OpenMedia(display.videoPath = "opening.mp4", false);
  // The reference to the player holds because button and player sit on the same object and go
  // together.
  film.GetComponent<Button>()->onClick = [&player] { player.IsPlaying() ? player.Pause() : player.Play(); };
  sheet.AddNote("動画の代役：押すと再生", 242, y + 510);
}

const Page BEHAVIOURS{"behaviours", "キャンバスの小さな部品", [] {
                        // Registered before the Add calls below, which fetch the templates by
                        // name.
                        CanvasTemplates::Register("gallery_behaviours", TEMPLATES);
                        // The sheet ends with this function; the callbacks set above capture
                        // nothing of it.
                        CanvasSheet sheet(1300, 3);
                        AddPages(sheet, 50);
                        AddTexts(sheet, 440);
                        AddPictures(sheet, 730);
                      }};

}  // namespace
}  // namespace gallery

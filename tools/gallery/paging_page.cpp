// Pages that snap, a row without an end, and a picture that can be zoomed: all on a canvas.
#include <algorithm>
#include <array>
#include <string>

#include "engine/canvas/canvas_element.h"
#include "engine/canvas/canvas_templates.h"
#include "engine/canvas/layout.h"
#include "engine/canvas/ui_container.h"
#include "game/base/view/layout_utils.h"
#include "game/base/view/swf_utils.h"
#include "game/ui/widgets/input/pinch_zoom.h"
#include "game/ui/widgets/lists/canvas_paging.h"
#include "game/ui/widgets/views/backgrounds.h"
#include "tools/gallery/canvas_sheet.h"
#include "tools/gallery/gallery.h"

namespace gallery {
namespace {

using namespace game;

// The functions below find these nodes by name, and GetObject counts in the order of the object
// lines: in Notice 0 is Jewel, 1 Title and 2 Text, in Number 0 is Face and 1 Text. Moving one of
// those lines makes a filler ask for the wrong object. The carousel's offset and unit are both
// 928, the width of one notice, and its length of 4 has to agree with the size of NOTICES.
constexpr const char* TEMPLATES = R"(
template GalleryPaging 1024 1480
  node Marks 400 24 at 0 222
    row 18 middle
    node Mark 20 20 hidden
      image #8f7a6c round 10
      node On 20 20
        image #e6c878 round 10
  node Previous 76 76 at -380 222
    image #6b564c to #45362f round 38 edge 3 #c5b593
    button
    node Sign 76 60 at 0 0
      text "◀" size 32 color #fbf3e2 align center
  node Next 76 76 at 380 222
    image #6b564c to #45362f round 38 edge 3 #c5b593
    button
    node Sign 76 60 at 0 0
      text "▶" size 32 color #fbf3e2 align center

  node CarouselHeading 928 40 at 0 700
    text "めくれるお知らせ・最後の次は最初へ" size 26 color #f0ce5f
    node Line 928 2 at 0 -20
      image #f0ce5f59
  node Carousel 928 400 at 0 470
    node Notice 928 400 hidden
      node Face 888 384
        image #6b564c to #3d2e27 round 28 edge 3 #c5b593
      node Jewel 250 250 at -280 0
        image #ffffff to #b8b0a4 round 125
        node Shine 190 100 at 0 50
          image #ffffff30 round 44
      node Title 500 70 at 150 66
        text "" size 46 color #fbf3e2 font mincho
      node Text 500 110 at 150 -52
        text "" size 28 color #d8cbae
      object Jewel
      object Title
      object Text
    scrolls
    component InfiniteScroll item Carousel/Notice copies 4 offset 928
    component ScrollRectSnap unit 928 length 4 threshold 60 seconds 0.3 auto 5 mark Marks/Mark previous Previous next Next

  node EndlessHeading 928 40 at 0 152
    text "終わりのない列" size 26 color #f0ce5f
    node Line 928 2 at 0 -20
      image #f0ce5f59
  node Endless 928 170 at 0 38
    image #2a211d round 20 edge 2 #5a4a41
    node Number 150 170 hidden
      node Face 126 126
        image #ffffff to #cfc5ae round 63 edge 3 #00000040
      node Text 126 70
        text "" size 44 color #3d2e27 font numbers align center
      object Face
      object Text
    scrolls
    component InfiniteScroll item Endless/Number copies 9 offset 150

  node ZoomHeading 928 40 at 0 -72
    text "広げて拡大、二度たたいて拡大" size 26 color #f0ce5f
    node Line 928 2 at 0 -20
      image #f0ce5f59
  node Zoom 928 600 at 0 -400
    image #2a211d round 20
    node Picture 928 600
    component PinchZoom target Zoom/Picture min 0.6 max 3 inches 1 seconds 0.08
)";

// On a high screen the picture gets what is left.
void FillHeight(SceneObject& page) {
  // The stage's height in units of a page 1024 wide, less 1520. A stage twice as high as it is
  // wide gives 2048 - 1520 = 528. At 1.4 times the result would be negative, so it is held at 0
  // and the page stays as the template has it.
  const float left = std::max(1024 * LayoutUtils::STAGE_H / LayoutUtils::STAGE_W - 1520, 0.0f);
  for (SceneObject* part : page.Children()) {
    CanvasRect& rect = RectOf(*part);
    // With 528 left, Zoom grows by 528 and every other part rises by 264. That is how far the
    // picture's upper edge rises if it grows evenly about its place, so the gap above it is kept.
    if (part->name == "Zoom")
      rect.sizeDelta.y += left;
    else
      rect.SetAnchoredPosition(rect.AnchoredPosition() + Vector3{0, left / 2, 0});
  }
}

void FillCarousel(SceneObject& page) {
  struct Notice {
    const char *title, *text;
    uint32_t jewel;
  };
  // Static, because the filler below captures nothing and can still be called after this function
  // has returned.
  static constexpr std::array<Notice, 4> NOTICES{
      {{"竜の祭典", "竜の駒が手に入りやすくなっています。", 0xB9523F},
       {"週末の大会", "土曜の二十時から。だれでも参加できます。", 0xE6B720},
       {"新しい盤面", "月夜の庭で対戦できるようになりました。", 0x5B7FA6},
       {"戦友を誘おう", "誘った人にも、誘われた人にも贈り物を。", 0x6E9F6A}}};
  page.Find("Marks")->GetComponent<LayoutGroup>()->alignmentAlong = 0.5f;
  SceneObject& carousel = *page.Find("Carousel");
  carousel.GetComponent<InfiniteScroll>()->Setup<UIContainer>(nullptr, [](int index, UIContainer& item) {
    // The index may run past the last notice, so it is first brought back into the four: 4 shows
    // notice 0 again. The result has to lie in 0 to 3, since the cast would turn a negative one
    // into a huge index.
    const Notice& notice = NOTICES[static_cast<size_t>(ScrollRectSnap::GetLoopIndex(index, 4))];
    item.GetObject<CanvasImage>(0)->color = Color::FromHex(notice.jewel);
    item.GetObject<CanvasText>(1)->text = notice.title;
    item.GetObject<CanvasText>(2)->text = notice.text;
  });
  carousel.GetComponent<ScrollRectSnap>()->Setup();
}

void FillEndlessRow(SceneObject& page) {
  SceneObject& row = *page.Find("Endless");
  row.GetComponent<InfiniteScroll>()->Setup<UIContainer>(nullptr, [](int index, UIContainer& item) {
    // The test is against 0 and not 1 because the remainder of a negative odd number is -1: index
    // -3 is black just as 3 is.
    const bool isBlack = index % 2 != 0;
    item.GetObject<CanvasImage>(0)->color = isBlack ? Color::FromHex(0x4A423C) : Color{1, 1, 1, 1};
    item.GetObject<CanvasText>(1)->text = std::to_string(index);
    item.GetObject<CanvasText>(1)->color = Color::FromHex(isBlack ? 0xFBF3E2 : 0x3D2E27);
  });
  // The row starts 40 units along, about a quarter of a cell that is 150 wide.
  row.GetComponent<ScrollRect>()->content->SetAnchoredPosition({-40, 0, 0});
}

// A radius of half the size makes a disc, as with 72 and 36. The plates refuse the pointer so that
// a press on the drawing is left to what lies behind it.
void AddDrawn(SceneObject& board, float size, Vector2 place, const Color& color, float radius) {
  AddPlate(board, {size, size}, place, color, radius).takesPointer = false;
}

// Needs the window's final size, so it has to run after FillHeight.
void DrawPicture(SceneObject& page) {
  CanvasRect& window = RectOf(*page.Find("Zoom"));
  auto& zoom = *window.Object().GetComponent<PinchZoom>();
  CanvasRect& picture = *zoom.Target;
  // Picture and scrolled content both take the window's size, so at a zoom of 1 the picture just
  // fills the window.
  picture.sizeDelta = window.Object().GetComponent<ScrollRectForPinchZoom>()->content->sizeDelta = window.Size();
  // Fits the board, 564 wide, into the shorter side with 18 units free at each end. The template's
  // 928 by 600 gives (600 - 36) / 564 = 1; a window 928 by 1128 gives 892 / 564, about 1.58.
  const float scale = (std::min(window.Size().x, window.Size().y) - 36) / 564;

  SceneObject& board = AddRect(picture.Object(), "Board").Object();
  board.transform.SetLocalScale({scale, scale, 1});
  AddDrawn(board, 564, {}, Color::FromHex(0x5A4232), 22);
  // One string for each row from the top: o is a light piece, x a dark one and a dot an empty
  // cell. Each needs six characters, as the loops read six.
  constexpr std::array<const char*, 6> BOARD{"......", "..ox..", ".ooox.", "..xxo.", "...x..", "......"};
  for (size_t row = 0; row < 6; ++row) {
    for (size_t column = 0; column < 6; ++column) {
      // Cell centres lie 90 apart around the board's middle, from -225 to 225. Row 0 has the
      // greatest y, which puts the first string at the top. Cells of 86 leave gaps of 4 between
      // them.
      const Vector2 place{static_cast<float>(column) * 90 - 225, 225 - static_cast<float>(row) * 90};
      const bool isLight = (row + column) % 2 == 0;
      AddDrawn(board, 86, place, Color::FromHex(isLight ? 0x6E8F66 : 0x638459), 8);
      const char piece = BOARD[row][column];
      if (piece == '.') continue;
      // Added from back to front: a shadow 4 units lower, then the disc, then its smaller face.
      AddDrawn(board, 72, place - Vector2{0, 4}, {0, 0, 0, 0.35f}, 36);
      AddDrawn(board, 72, place, Color::FromHex(piece == 'o' ? 0xF4EFE4 : 0x2A2624), 36);
      AddDrawn(board, 54, place, Color::FromHex(piece == 'o' ? 0xE2DAC8 : 0x3A3532), 27);
    }
  }
}

const Page PAGING{"paging", "ページと拡大", [] {
                    BuildWithArtwork({}, [] {
                      SwfUtils::AddToDisplayList(std::make_shared<BackgroundView>(BackgroundStyle::PATTERN_BROWN));
                      // Has to come before Get, which asks for the template by the name written
                      // inside the text, GalleryPaging, and not by the name given here.
                      CanvasTemplates::Register("gallery_paging", TEMPLATES);
                      Canvas& canvas = AddCanvas(20, "Paging");
                      canvas.match = LayoutUtils::STAGE_H / LayoutUtils::STAGE_W > 1.5f ? 0 : 1;
                      SceneObject& page = CanvasTemplates::Get("GalleryPaging").Clone(&canvas.Object());
                      // FillHeight goes first because DrawPicture measures the window that it
                      // stretches.
                      FillHeight(page);
                      FillCarousel(page);
                      FillEndlessRow(page);
                      DrawPicture(page);
                    });
                  }};

}  // namespace
}  // namespace gallery

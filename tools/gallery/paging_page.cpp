// Pages that snap, a row without an end, and a picture that can be zoomed: all on a canvas.
#include <algorithm>
#include <array>
#include <string>

#include "engine/canvas/canvas_element.h"
#include "engine/canvas/canvas_templates.h"
#include "engine/canvas/layout.h"
#include "engine/canvas/ui_container.h"
#include "game/base/view/layout_utils.h"
#include "game/widgets/canvas_paging.h"
#include "game/widgets/page_control.h"
#include "game/widgets/pinch_zoom.h"
#include "tools/gallery/gallery.h"

namespace gallery {
namespace {

using namespace game;

constexpr const char* TEMPLATES = R"(
template GalleryPaging 1024 1480
  node CarouselHeading 928 40 at 0 700
    text "めくれるお知らせ・最後の次は最初へ" size 26 color #a8998a
  node Carousel 928 400 at 0 470
  node Marks 400 24 at 0 222
    row 18 middle
    node Mark 20 20 hidden
      image #6f5d52 round 10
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
  node EndlessHeading 928 40 at 0 150
    text "終わりのない列" size 26 color #a8998a
  node Endless 928 170 at 0 38
    image #2a211d round 20 edge 2 #5a4a41
  node ZoomHeading 928 40 at 0 -78
    text "広げて拡大、二度たたいて拡大" size 26 color #a8998a
  node Zoom 928 600 at 0 -400
    image #2a211d round 20

template GalleryNotice 928 400
  node Face 888 384
    image #6b564c to #3d2e27 round 28 edge 3 #c5b593
  node Jewel 250 250 at -280 0
    image #ffffff to #b8b0a4 round 125
    node Shine 190 100 at 0 50
      image #ffffff30 round 50
  node Title 500 70 at 150 66
    text "" size 46 color #fbf3e2 font mincho
  node Text 500 110 at 150 -52
    text "" size 28 color #d8cbae
  object Jewel
  object Title
  object Text

template GalleryNumber 150 180
  node Face 126 126
    image #ffffff to #cfc5ae round 63 edge 3 #00000040
  node Number 126 70
    text "" size 44 color #3d2e27 font numbers align center
  object Face
  object Number
)";

CanvasRect& Child(SceneObject& parent, const char* name) {
  return RectOf(*parent.Find(name));
}

// Content that hangs at the left edge of its window.
ScrollRect& AddRow(CanvasRect& window) {
  ScrollRect& scroll = AddScrollRect(window.Object());
  scroll.horizontal = true;
  scroll.vertical = false;
  scroll.isElastic = false;
  scroll.content->SetAnchors({0, 0.5f}, {0, 0.5f});
  scroll.content->pivot = {0, 0.5f};
  scroll.content->sizeDelta = {window.Size().x, window.Size().y};
  scroll.content->SetAnchoredPosition({});
  return scroll;
}

// Copies of a template that follow the row.
InfiniteScroll& AddItems(ScrollRect& scroll, const char* name, int count) {
  CanvasRect& original = RectOf(CanvasTemplates::Get(name).Clone(&scroll.content->Object()));
  original.SetAnchors({0, 0.5f}, {0, 0.5f});
  original.pivot = {0, 0.5f};
  original.Object().SetActive(false);
  auto& row = scroll.Object().AddComponent<InfiniteScroll>();
  row.content = scroll.content;
  row.originalItem = &original;
  row.instantateItemCount = count;
  return row;
}

// On a high screen the picture gets what is left.
void FillHeight(SceneObject& page) {
  const float left = std::max(1024 * LayoutUtils::STAGE_H / LayoutUtils::STAGE_W - 1500, 0.0f);
  for (SceneObject* part : page.Children()) {
    CanvasRect& rect = RectOf(*part);
    if (part->name == "Zoom")
      rect.sizeDelta.y += left;
    else
      rect.SetAnchoredPosition(rect.AnchoredPosition() + Vector3{0, left / 2, 0});
  }
}

void AddCarousel(SceneObject& page) {
  struct Notice {
    const char *title, *text;
    uint32_t jewel;
  };
  static constexpr std::array<Notice, 4> NOTICES{
      {{"竜の祭典", "竜の駒が手に入りやすくなっています。", 0xB9523F},
       {"週末の大会", "土曜の二十時から。だれでも参加できます。", 0xE6B720},
       {"新しい盤面", "月夜の庭で対戦できるようになりました。", 0x5B7FA6},
       {"戦友を誘おう", "誘った人にも、誘われた人にも贈り物を。", 0x6E9F6A}}};
  ScrollRect& scroll = AddRow(Child(page, "Carousel"));
  InfiniteScroll& row = AddItems(scroll, "GalleryNotice", 4);
  row.offset = row.originalItem->Size().x;
  row.Setup<UIContainer>(nullptr, [](int index, UIContainer& item) {
    const Notice& notice = NOTICES[static_cast<size_t>(ScrollRectSnap::GetLoopIndex(index, 4))];
    item.GetObject<CanvasImage>(0)->color = Color::FromHex(notice.jewel);
    item.GetObject<CanvasText>(1)->text = notice.title;
    item.GetObject<CanvasText>(2)->text = notice.text;
  });

  auto& mark = page.Find("Marks/Mark")->AddComponent<Toggle>();
  mark.mark = page.Find("Marks/Mark/On")->GetComponent<CanvasImage>();
  mark.mark->SetEnabled(false);
  page.Find("Marks")->GetComponent<LayoutGroup>()->alignmentAlong = 0.5f;
  auto& snap = scroll.Object().AddComponent<ScrollRectSnap>();
  snap.Content = scroll.content;
  snap.unit = row.originalItem->Size().x;
  snap.length = 4;
  snap.dragThreshold = 60;
  snap.durationPerUnit = 0.3f;
  snap.autoTime = 5;
  snap.prevButton = Child(page, "Previous").Object().GetComponent<Button>();
  snap.nextButton = Child(page, "Next").Object().GetComponent<Button>();
  snap.originalToggle = &mark;
  snap.Setup();
}

void AddEndlessRow(SceneObject& page) {
  ScrollRect& scroll = AddRow(Child(page, "Endless"));
  InfiniteScroll& row = AddItems(scroll, "GalleryNumber", 9);
  row.offset = 150;
  row.Setup<UIContainer>(nullptr, [](int index, UIContainer& item) {
    const bool isBlack = index % 2 != 0;
    item.GetObject<CanvasImage>(0)->color = isBlack ? Color::FromHex(0x4A423C) : Color{1, 1, 1, 1};
    item.GetObject<CanvasText>(1)->text = std::to_string(index);
    item.GetObject<CanvasText>(1)->color = Color::FromHex(isBlack ? 0xFBF3E2 : 0x3D2E27);
  });
  scroll.content->SetAnchoredPosition({-40, 0, 0});
}

CanvasImage& AddPlate(SceneObject& parent, Vector2 size, Vector2 position, const Color& color, float radius) {
  auto& plate = AddRect(parent, "Plate", size, position).Object().AddComponent<CanvasImage>();
  plate.color = color;
  plate.cornerRadius = radius;
  plate.takesPointer = false;
  return plate;
}

void AddPicture(SceneObject& page) {
  CanvasRect& window = Child(page, "Zoom");
  window.Object().AddComponent<CanvasClip>();
  auto& scroll = window.Object().AddComponent<ScrollRectForPinchZoom>();
  scroll.horizontal = true;
  scroll.viewport = &window;
  scroll.content = &AddRect(window.Object(), "Content", window.Size());
  CanvasRect& picture = AddRect(window.Object(), "Picture", window.Size());
  const float scale = (std::min(window.Size().x, window.Size().y) - 36) / 564;

  SceneObject& board = AddRect(picture.Object(), "Board").Object();
  board.transform.SetLocalScale({scale, scale, 1});
  AddPlate(board, {564, 564}, {}, Color::FromHex(0x5A4232), 22);
  constexpr std::array<const char*, 6> BOARD{"......", "..ox..", ".ooox.", "..xxo.", "...x..", "......"};
  for (size_t row = 0; row < 6; ++row) {
    for (size_t column = 0; column < 6; ++column) {
      const Vector2 place{static_cast<float>(column) * 90 - 225, 225 - static_cast<float>(row) * 90};
      const bool isLight = (row + column) % 2 == 0;
      AddPlate(board, {86, 86}, place, Color::FromHex(isLight ? 0x6E8F66 : 0x638459), 8);
      const char piece = BOARD[row][column];
      if (piece == '.') continue;
      AddPlate(board, {72, 72}, place - Vector2{0, 4}, {0, 0, 0, 0.35f}, 36);
      AddPlate(board, {72, 72}, place, Color::FromHex(piece == 'o' ? 0xF4EFE4 : 0x2A2624), 36);
      AddPlate(board, {54, 54}, place, Color::FromHex(piece == 'o' ? 0xE2DAC8 : 0x3A3532), 27);
    }
  }
  auto& zoom = window.Object().AddComponent<PinchZoom>();
  zoom.Target = &picture;
  zoom.PivotRect = &picture;
  zoom.minScale = 0.6f;
  zoom.maxScale = 3;
  zoom.elasticity = 0.08f;
}

const Page PAGING{"paging", "ページと拡大", [] {
                    BuildWithArtwork({}, [] {
                      CanvasTemplates::Register("gallery_paging", TEMPLATES);
                      Canvas& canvas = AddCanvas(20, "Paging");
                      canvas.match = LayoutUtils::STAGE_H / LayoutUtils::STAGE_W > 1.5f ? 0 : 1;
                      CanvasRect& ground = AddRect(canvas.Object(), "Ground");
                      ground.Fill();
                      ground.Object().AddComponent<CanvasImage>().color = Color::FromHex(0x3A2F29);
                      SceneObject& page = CanvasTemplates::Get("GalleryPaging").Clone(&canvas.Object());
                      FillHeight(page);
                      AddCarousel(page);
                      AddEndlessRow(page);
                      AddPicture(page);
                    });
                  }};

}  // namespace
}  // namespace gallery

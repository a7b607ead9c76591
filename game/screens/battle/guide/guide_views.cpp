/*
 * Makes the overlays of guided battles from copies of their templates and fits them to what they
 * point at. A ring shows one of three shapes at an anchor, the frame measures the board through
 * the stage's camera, and the box for a wrong move takes its words. Board and camera must exist
 * before the frame is made, since it is measured just once.
 */
#include "game/screens/battle/guide/guide_views.h"

#include <array>

#include "engine/canvas/canvas_element.h"
#include "game/stage/board/board_view.h"
#include "game/stage/board/cell_view.h"
#include "game/stage/sequence/camera_work.h"

namespace game {

RingPointer& RingPointer::Create(const OverlayTemplate& original, const UIAnchor& anchor, PointerShape shape) {
  using enum PointerShape;
  // In the order of the template's slots, which differs from the enum's values: slot 1 holds
  // RoundCornerSquare, whose value is 2.
  constexpr std::array PARTS{Circle, RoundCornerSquare, Square};
  RingPointer& pointer = original.Create<RingPointer>(UIAnchor::CenterMiddle({}));
  // The copy fills its parent, so the anchor given to the visible part counts from the whole
  // canvas.
  RectOf(pointer.Object()).Fill();
  auto& slots = *pointer.Object().GetComponent<UIContainer>();
  for (int i = 0; i < std::ssize(PARTS); ++i) {
    SceneObject& part = *slots.GetObject(i);
    part.SetActive(PARTS[i] == shape);
    if (PARTS[i] == shape) UIUtils::SetAnchor(anchor, part);
  }
  pointer.Object().GetOrAddComponent<Animator>().SetBool("isTwinkle", true);
  return pointer;
}

CellGuide& CellGuide::Create(const OverlayTemplate& original) {
  constexpr float EDGE = 16, SURFACE = 17;  // the cells' origins lie so much below what is seen of them
  constexpr int LAST = Location::Width - 1;
  CellGuide& guide = original.Create<CellGuide>(UIAnchor::LeftBottom({}));
  if (!CameraWork::Camera()) return guide;
  // From the upper left cell along the left edge and the lower one. The lower rows are the larger ones.
  Vector2 places[5];
  constexpr Location CELLS[] = {{0, 0}, {0, 1}, {0, LAST - 1}, {0, LAST}, {LAST, LAST}};
  for (std::size_t i = 0; i < std::size(CELLS); ++i) {
    const GameBoardCellView* cell = GameBoardView::CellAt(CELLS[i]);
    // Without a cell, as without a camera, the frame keeps its template's size.
    if (!cell) return guide;
    places[i] = UIUtils::SceneObjectPosToCanvasPos(RectOf(*original.Canvas()), cell->Object(), *CameraWork::Camera());
  }
  const auto& [first, second, lastButOne, last, opposite] = places;
  // The edges lie half a row beyond the outer origins, by the gap nearest to each. Rows at 500 and
  // 420 give a top of 540; rows at 110 and 20 give a bottom of -25.
  const float top = first.y + (first.y - second.y) / 2, bottom = last.y - (lastButOne.y - last.y) / 2;
  // The origins span one cell less than the row: with a Width of 6, a distance of 500 gives 500 *
  // 6 / 5 = 600.
  const float width = (opposite.x - last.x) * Location::Width / LAST;
  CanvasRect& rect = RectOf(guide.Object());
  rect.SetSize({width + EDGE, top - bottom + EDGE});
  rect.SetAnchoredPosition({(last.x + opposite.x) / 2, (top + bottom) / 2 + SURFACE, 0});
  return guide;
}

IncorrectMessageBox& IncorrectMessageBox::Create(const OverlayTemplate& original, const UIAnchor& anchor,
                                                 std::string_view text) {
  IncorrectMessageBox& box = original.Create<IncorrectMessageBox>(anchor);
  if (!text.empty()) box.Object().GetComponent<UIContainer>()->Slot<CanvasText>(0).text = text;
  return box;
}

}  // namespace game

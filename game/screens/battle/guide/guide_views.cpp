#include "game/screens/battle/guide/guide_views.h"

#include <array>

#include "engine/canvas/canvas_element.h"
#include "game/stage/board/board_view.h"
#include "game/stage/board/cell_view.h"
#include "game/stage/sequence/camera_work.h"

namespace game {

RingPointer& RingPointer::Create(const OverlayTemplate& original, const UIAnchor& anchor, PointerShape shape) {
  using enum PointerShape;
  constexpr std::array PARTS{Circle, RoundCornerSquare, Square};
  RingPointer& pointer = original.Create<RingPointer>(UIAnchor::CenterMiddle({}));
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
  constexpr float CELLS = Location::Width, EDGE = 24;
  CellGuide& guide = original.Create<CellGuide>(UIAnchor::LeftBottom({}));
  const GameBoardCellView* first = GameBoardView::CellAt({0, 0});
  const GameBoardCellView* last = GameBoardView::CellAt({Location::Width - 1, Location::Height - 1});
  if (!first || !last || !CameraWork::Camera()) return guide;
  const auto placeOf = [&](const GameBoardCellView& cell) {
    return UIUtils::SceneObjectPosToCanvasPos(RectOf(*original.Canvas()), cell.Object(), *CameraWork::Camera());
  };
  const Vector2 a = placeOf(*first), b = placeOf(*last), middle = (a + b) / 2;
  CanvasRect& rect = RectOf(guide.Object());
  // The lower row is the wider one.
  const float width = (b.x - middle.x) * 2 * CELLS / (CELLS - 1), height = (a.y - b.y) * CELLS / (CELLS - 1);
  rect.SetSize({width + EDGE, height + EDGE});
  rect.SetAnchoredPosition({middle.x, middle.y, 0});
  return guide;
}

IncorrectMessageBox& IncorrectMessageBox::Create(const OverlayTemplate& original, const UIAnchor& anchor,
                                                 std::string_view text) {
  IncorrectMessageBox& box = original.Create<IncorrectMessageBox>(anchor);
  if (!text.empty()) box.Object().GetComponent<UIContainer>()->Slot<CanvasText>(0).text = text;
  return box;
}

}  // namespace game

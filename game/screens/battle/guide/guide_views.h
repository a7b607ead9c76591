// What guided battles lay over the board and the hands: rings, the frame around the board, and the words after a wrong
// move. Each is a component on a copy of its template; see OverlayTemplate.
#pragma once

#include <string>
#include <string_view>

#include "engine/base/enum_names.h"
#include "game/ui/widgets/overlays/overlay.h"

namespace game {

NAMED_ENUM(PointerShape, Circle = 0, Square = 1, RoundCornerSquare = 2);

// Twinkles around the thing that is being explained.
class RingPointer : public Component {
 public:
  static RingPointer& Create(const OverlayTemplate& original, const UIAnchor& anchor, PointerShape shape);
  void HideAndDestroy() { Object().Destroy(); }
};

// Around the whole board.
class CellGuide : public Component {
 public:
  static CellGuide& Create(const OverlayTemplate& original);
  void Show(bool isVisible) { Object().GetOrAddComponent<Animator>().SetBool("visible", isVisible); }
};

class IncorrectMessageBox : public Component {
 public:
  // An empty text leaves the template's own.
  static IncorrectMessageBox& Create(const OverlayTemplate& original, const UIAnchor& anchor, std::string_view text);
  void HideAndDestroy() { Object().Destroy(); }
};

}  // namespace game

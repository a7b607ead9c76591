// How pieces drop onto the board and turn over, the marker on the played cell, and the sliding of the HUDs.
#pragma once

#include <functional>

#include "engine/run/object.h"
#include "game/base/waiting/routine2.h"
#include "game/definitions/battles/board_location.h"
#include "game/definitions/battles/sides.h"

namespace game {

class GamePiece;

namespace GamePieceBehaviour {

inline constexpr Vector3 PIECE_SCALE{1.66875f, 1.66875f, 1.66875f};

Routine2Ptr AppearPieceAnimationTask(GamePiece& piece);  // onto the place where it then is
Routine2Ptr Flip(GamePiece& piece);                      // a further half turn of its body
void ResetPieceTransform(GamePiece& piece, const Vector3& position, const Vector3& scale);
std::function<void()>& FlippedCallback();  // called once, when the next flip starts

}  // namespace GamePieceBehaviour

namespace SelectedCellPresentation {

void Initialize();
void Show();
void Hide();
void ChangeLocation(Location location);
SceneObject* Marker();  // null before Initialize

}  // namespace SelectedCellPresentation

namespace UIPresentation {

Routine2Ptr SlideOut(PlayerType type, bool totallyGone);
Routine2Ptr SlideIn(PlayerType type);
void Reset();

}  // namespace UIPresentation
}  // namespace game

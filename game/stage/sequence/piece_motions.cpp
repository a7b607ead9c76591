/*
 * Builds the routines that drop and turn pieces and slide the HUDs, and moves the marker of the
 * played cell. The tweens hold a piece by handle and test it at each use, since it may go while
 * they run. The flip callback and the marker live in the state of the stage, so there is one of
 * each; until Initialize has made the marker, the calls that move or show it do nothing.
 */
#include "game/stage/sequence/piece_motions.h"

#include "engine/draw/renderers.h"
#include "game/base/waiting/tween.h"
#include "game/stage/board/board_view.h"
#include "game/stage/board/cell_view.h"
#include "game/stage/board/game_piece.h"
#include "game/stage/hud/notices.h"
#include "game/stage/hud/side_hud.h"
#include "game/stage/hud/ui_view.h"
#include "game/stage/pools/resources.h"
#include "game/stage/sequence/stage_scene.h"
#include "game/stage/sequence/stage_state.h"

namespace game {
namespace {

constexpr Vector3 PIECE_SCALE_FROM{2.7f, 2.7f, 2.7f};
constexpr float APPEAR_HEIGHT = 1.5f, APPEAR_TILT = -30, APPEAR_TIME = 0.2f;
// Rise and descent take 0.15 each, together the 0.3 of the turn, so a piece lands just as it has
// turned over. Change one and the others must follow.
constexpr float FLIP_HEIGHT = 2.4f, OUTWARD_TIME = 0.15f, HOMEWARD_TIME = 0.15f, FLIP_ROT_TIME = 0.3f;

struct Motions {
  std::function<void()> flipped;
  ObjectRef marker;
};

// Heights are counted from GamePiece::PositionY. Only y is written; x and z are read afresh at
// each update, so a sideways move is not undone.
TweenPtr Lift(Handle<GamePiece> piece, float from, float to, float time, Easing easing) {
  return Tween::Create(GamePiece::PositionY + from, GamePiece::PositionY + to, time, 0, easing)
      ->OnUpdate([piece](float y) {
        if (!piece) return;
        const Vector3 place = piece->GetTransform().LocalPosition();
        piece->GetTransform().SetLocalPosition({place.x, y, place.z});
      });
}

void ShowFlare(const Handle<GamePiece>& piece, bool isShown) {
  if (piece) piece->Piece_flare().SetEnabled(isShown);
}

Routine2Ptr Slide(PlayerType type, std::function<void(IBattleUI&)> slide, void (TurnCountDisplay::*counter)()) {
  return Routine2::Func([=] {
    // The turn counter moves only when both HUDs do. PLAYER alone slides the player's HUD and
    // leaves the counter standing.
    const bool areBoth = type == PlayerType::PLAYER_AND_OPPONENT;
    for (const bool isPlayers : {true, false}) {
      IBattleUI* ui = UIView::GetUI(isPlayers);
      if (ui && (areBoth || type == (isPlayers ? PlayerType::PLAYER : PlayerType::OPPONENT))) slide(*ui);
    }
    if (areBoth && TurnCountDisplay::Instance()) (TurnCountDisplay::Instance()->*counter)();
  });
}

}  // namespace

// --- pieces

Routine2Ptr GamePieceBehaviour::AppearPieceAnimationTask(GamePiece& appearing) {
  return Routine2::Lazy([piece = Handle<GamePiece>(&appearing)]() -> Steps {
    if (!piece) return nullptr;
    // Read when the routine starts, not when it is made, so the piece must have been put on its
    // cell by then.
    const Vector3 target = piece->GetTransform().LocalPosition();
    // At way 0 the piece is tilted by -30, stands 1.5 too high and has scale 2.7. At 0.5 the tilt
    // is -15, the height 0.75 and the scale about 2.18; at 1 it rests on its target.
    const auto drop = [=](float way) {
      if (!piece) return;
      Transform& transform = piece->GetTransform();
      transform.SetLocalEuler({(1 - way) * APPEAR_TILT, 0, 0});
      transform.SetLocalPosition(target + Vector3{0, (1 - way) * APPEAR_HEIGHT, 0});
      transform.SetLocalScale(Lerp(PIECE_SCALE_FROM, PIECE_SCALE, way));
      piece->SyncAtlasToThumb();
    };
    piece->Object().SetActive(true);
    piece->ForceRedrawCombboIcon();
    // Takes the starting pose at once, so that the piece, just made active, is not seen at its
    // target before the tween's first update.
    drop(0);
    return Tween::Create(0, 1, APPEAR_TIME, 0, Easing::easeInQuad)
        ->OnUpdate(drop)
        ->OnComplete([=] {
          // Sets the resting pose outright and does what the tween does not: it turns on the skill
          // icon.
          if (piece) ResetPieceTransform(*piece, target, PIECE_SCALE);
        })
        ->ToRoutine();
  });
}

void GamePieceBehaviour::ResetPieceTransform(GamePiece& piece, const Vector3& position, const Vector3& scale) {
  piece.GetTransform().SetLocalRotation({});
  piece.GetTransform().SetLocalPosition(position);
  piece.GetTransform().SetLocalScale(scale);
  piece.ActivateSkillIcon();
  piece.SyncAtlasToThumb();
}

Routine2Ptr GamePieceBehaviour::Flip(GamePiece& flipping) {
  const Handle<GamePiece> piece = &flipping;
  const TweenPtr rise = Lift(piece, 0, FLIP_HEIGHT, OUTWARD_TIME, Easing::easeOutQuad)->OnStart([piece] {
    ShowFlare(piece, false);
    // The callback is taken out before it is called. It thus runs once even if several pieces
    // flip, and it may set a new one for a later flip.
    if (const std::function<void()> callback = std::exchange(FlippedCallback(), nullptr)) callback();
  });
  const TweenPtr descent =
      Lift(piece, FLIP_HEIGHT, 0, HOMEWARD_TIME, Easing::easeInQuad)->OnComplete([piece] { ShowFlare(piece, true); });
  // Read when Flip is called, and the turn goes on from there, say from 0 to -180. A second flip
  // of the same piece must therefore be built only after the first has turned it.
  const float angle = piece->Body().transform.LocalEuler().z;
  const TweenPtr turn =
      Tween::Create(angle, angle - 180, FLIP_ROT_TIME, 0, Easing::easeInQuad)->OnUpdate([piece](float z) {
        if (piece) piece->Body().transform.SetLocalEuler({0, 0, z});
      });
  return Routine2::Parallel({Routine2::Serial({rise->ToRoutine(), descent->ToRoutine()}), turn->ToRoutine()});
}

std::function<void()>& GamePieceBehaviour::FlippedCallback() {
  return StageState<Motions>().flipped;
}

// --- the marker

void SelectedCellPresentation::Initialize() {
  // A second call keeps the marker that is there.
  if (Marker()) return;
  StageState<Motions>().marker =
      &BattleEmbededResourceLoader::Instantiate(BattleEmbededResource::selectedCell, CurrentScene().Root.Get());
  Hide();
}

SceneObject* SelectedCellPresentation::Marker() {
  return StageState<Motions>().marker.Get();
}

void SelectedCellPresentation::Show() {
  if (Marker()) Marker()->SetActive(true);
}

void SelectedCellPresentation::Hide() {
  if (Marker()) Marker()->SetActive(false);
}

void SelectedCellPresentation::ChangeLocation(Location location) {
  GameBoardCellView* cell = GameBoardView::CellAt(location);
  if (!cell || !Marker()) return;
  // The marker becomes a child of the cell, and its local transform is then set anew, so it sits
  // alike on each cell, whatever the last one left behind.
  Marker()->SetParent(&cell->Object(), false);
  Marker()->transform.SetLocalPosition({0, 1.03f, 0});
  Marker()->transform.SetLocalRotation({});
  Marker()->transform.SetLocalScale(Vector3::One());
}

// --- the HUDs

Routine2Ptr UIPresentation::SlideOut(PlayerType type, bool totallyGone) {
  return Slide(
      type, [=](IBattleUI& ui) { ui.Hide(totallyGone); }, &TurnCountDisplay::Hide);
}

Routine2Ptr UIPresentation::SlideIn(PlayerType type) {
  return Slide(type, &IBattleUI::Show, &TurnCountDisplay::Show);
}

void UIPresentation::Reset() {
  for (const bool isPlayers : {true, false}) {
    if (IBattleUI* ui = UIView::GetUI(isPlayers)) ui->Reset();
  }
}

}  // namespace game

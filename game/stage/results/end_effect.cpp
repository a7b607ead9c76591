/*
 * Plays the moment a battle is decided as one routine, which Create builds and the caller runs
 * through Show. Create only captures the result and handles to the two HUDs; the lazy steps look
 * at the lights, the scene and the board when the routine plays. Light, particle, HUDs with
 * pieces, and counters start together, while the banner follows half a second later. After the
 * banner, and two more seconds on a win, Destroy lifts the shade.
 */
#include "game/stage/results/end_effect.h"

#include "game/base/numbers/legacy_random.h"
#include "game/base/view/camera_points.h"
#include "game/services/assets/sounds.h"
#include "game/stage/board/board_view.h"
#include "game/stage/board/cell_view.h"
#include "game/stage/board/game_piece.h"
#include "game/stage/hud/count_view.h"
#include "game/stage/hud/notices.h"
#include "game/stage/hud/side_hud.h"
#include "game/stage/pools/resources.h"
#include "game/stage/sequence/lights.h"
#include "game/stage/sequence/routines.h"
#include "game/stage/sequence/stage_scene.h"
#include "game/ui/widgets/motion/floating.h"

namespace game {
namespace {

bool IsWin(BattleResult result) {
  return result == BattleResult::WIN || result == BattleResult::CLEAR;
}

// The shade belongs to a win; a loss puts the stage lights back instead. Before the lights are
// initialised this step does nothing.
Routine2Ptr Darken(bool isWin) {
  if (!LightsManager::IsInitialize()) return Routine2::Empty();
  return isWin ? Routine2::Func(BGShadeView::ShowDark)->EndTime(0.4f) : LightsManager::Revert();
}

void ShowParticle(BattleResult result) {
  if (!IsWin(result)) return;
  const StageScene& scene = CurrentScene();
  // In a first play or a PvP game even CLEAR gets the Win particle. The Clear one stays a second
  // longer, 4 against 3.
  const bool isClear = result == BattleResult::CLEAR && !scene.IsGameModeFirstPlay() && !scene.IsGameModePvP();
  SceneObject& particle = BattleEmbededResourceLoader::Instantiate(
      isClear ? BattleEmbededResource::Clear : BattleEmbededResource::Win, scene.Root.Get());
  OverlayParticlesCamera::AddSceneObject(particle, EngineUtils::WorldToScreen({0, 1.1f, 0}));
  particle.Destroy(isClear ? 4 : 3);
}

Routine2Ptr SettlePieces(bool isWin, Region winnerRegion) {
  const Routine2Ptr all = Routine2::Parallel(PlaySound(SE::DISAPPEAR_PIECE));
  if (!GameBoardView::Instance()) return all;
  for (const GameBoardCellView* cell : GameBoardView::Instance()->AllCells()) {
    const Handle<GamePiece> piece = cell->Piece();
    if (!piece) continue;
    if (piece->Region() == winnerRegion) {
      // The winner's pieces react while the list is still being built, and only if the result is a
      // win. Pieces of Region::BOTH are left alone.
      if (isWin) piece->Win();
    } else if (piece->Region() != Region::BOTH) {
      // Each losing piece draws its own delay in thousandths of a second, so they do not all break
      // at once. The handle is tested again because the piece may be gone by then.
      all->Add(Routine2::Then(static_cast<float>(LegacyRandom().Next(300)) / 1000, Routine2::Func([piece] {
                                if (piece) piece->Lose();
                              })));
    }
  }
  return all;
}

Routine2Ptr ShowBanner(BattleResult result) {
  using enum WaveDisplayType;
  const WaveDisplayType lost = CurrentScene().IsGameModePvP() ? YOU_LOSE : GAME_OVER;
  // Playback is asked first, so a replay ends with FINISH whatever its result. GIVEUP falls
  // through to UNKNOWN and shows no banner.
  const WaveDisplayType type = CurrentScene().IsGameModePlayback() ? FINISH
                               : result == BattleResult::WIN       ? YOU_WIN
                               : result == BattleResult::CLEAR     ? STAGE_CLEAR
                               : result == BattleResult::LOSE      ? lost
                                                                   : UNKNOWN;
  return type == UNKNOWN ? Routine2::Empty() : WaveDisplay(type).PlayAndRemove();
}

}  // namespace

BattleResultView BattleResultView::Create(BattleResult result, Region winnerRegion, IBattleUI* winner,
                                          IBattleUI* loser) {
  using R = Routine2;
  const bool isWin = IsWin(result);
  const auto sides = [=, winner = Handle<IBattleUI>(winner), loser = Handle<IBattleUI>(loser)] {
    if (!winner || !loser) return R::Empty();
    // The winner's HUD moves half a second after the loser's, and may vanish in between, hence the
    // second test of its handle.
    return R::Parallel({R::Then(0.5f, R::Lazy([winner] { return winner ? winner->Win() : R::Empty(); })), loser->Lose(),
                        SettlePieces(isWin, winnerRegion)});
  };
  return {R::Parallel(
      R::Lazy([isWin] { return Darken(isWin); }), R::Func([result] { ShowParticle(result); }), R::Lazy(sides),
      R::Func(CountView::HideAll),
      R::Then(0.5f, R::Lazy([result] { return ShowBanner(result); }), R::Wait(isWin ? 2 : 0), R::Func(Destroy)))};
}

void BattleResultView::Destroy() {
  BGShadeView::HideDark();
}

}  // namespace game

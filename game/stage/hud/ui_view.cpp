/*
 * Creates the battle's HUD views, tears them down and adjusts them to the mode. InitializeUIView
 * makes the player's and the enemy's views first, then the companions that depend on the mode:
 * timer and stamps in PvP, balloons otherwise.
 */
#include "game/stage/hud/ui_view.h"

#include "game/services/app/application.h"
#include "game/stage/hud/enemy_hud.h"
#include "game/stage/hud/notices.h"
#include "game/stage/hud/player_hud.h"
#include "game/stage/hud/talk.h"
#include "game/stage/sequence/stage_scene.h"
#include "game/ui/widgets/input/kw_button.h"

namespace game {

Steps UIView::InitializeUIView(SceneObject& canvas, SceneObject& overlayContentRoot, std::string font) {
  // Run lazily, because GetUI can find the two views only after the steps before have created
  // them, and RemainTimeView takes both by reference. If either is missing, no companion is
  // created.
  const auto companions = [canvas = ObjectRef(&canvas), overlay = ObjectRef(&overlayContentRoot)] {
    if (!canvas || !overlay || !GetUI(true) || !GetUI(false)) return Routine2::Empty();
    if (!CurrentScene().IsGameModePvP()) return SerifUIView::Initialize(*canvas);
    return Routine2::Serial(RemainTimeView::Initialize(*canvas, *GetUI(true), *GetUI(false)),
                            StampUIView::Initialize(*overlay));
  };
  return Routine2::Serial(PlayerUIView::Initialize(canvas), EnemyUIView::Initialize(canvas, std::move(font)),
                          Routine2::Lazy(companions));
}

// Calls all five whatever the mode, though InitializeUIView creates at most four of them.
void UIView::Finalizer() {
  PlayerUIView::Finalizer();
  EnemyUIView::Finalizer();
  RemainTimeView::Finalizer();
  StampUIView::Finalizer();
  SerifUIView::Finalizer();
}

// May give null, so the companions test both sides before using them.
IBattleUI* UIView::GetUI(bool isPlayersTurn) {
  if (isPlayersTurn) return PlayerUIView::Instance();
  return EnemyUIView::Instance();
}

void UIView::SetUpExtraTask() {
  if (!CurrentScene().IsGameModePlayback()) return;
  if (PlayerUIView* player = PlayerUIView::Instance()) player->StampButton().Object().SetActive(false);
  if (EnemyUIView* enemy = EnemyUIView::Instance()) enemy->MenuButtonGraphic().SetActive(false);
}

void UIView::SetUpCommunicationNoticeView() {
  if (auto* notice = CommunicationNoticeView::Instance()) notice->SetEnabled(true);
}

}  // namespace game

// Builds the flat views of a battle, finds the HUD of a side, and takes all down again.
#pragma once

#include <string>
#include <utility>

#include "game/base/waiting/routine2.h"
#include "game/stage/hud/side_hud.h"

namespace game::UIView {

// Both HUDs; in versus play the time bar and the stamps, else the dialogue balloons.
Steps InitializeUIView(SceneObject& canvas, SceneObject& overlayContentRoot, std::string font = {});
void Finalizer();

IBattleUI* GetUI(bool isPlayersTurn);  // null while there is none
inline bool IsRequiredCellHighlight(bool isPlayersTurn) {
  return isPlayersTurn;
}
inline std::pair<std::string, std::string> GetTurnCountDisplayBundleInfo() {
  return {"ui/battle/enemy", "Turn"};
}

// In their HUD. The player's has its origin in the middle of the screen's lower edge, the opponent's in the middle of
// its own lower edge.
inline Vector2 GetPositionPlayerCounter() {
  return {10, 450};
}
inline Vector2 GetPositionEnemyCounter() {
  return {10, 0};
}

void SetUpExtraTask();
void SetUpCommunicationNoticeView();

}  // namespace game::UIView

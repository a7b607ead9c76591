/*
 * Answers questions about the battle on stage from the one StageScene that StageState keeps and
 * CurrentScene hands out by reference, so changes reach all who ask. Without a game, the turn is 0
 * and the wave 1.
 */
#include "game/stage/sequence/stage_scene.h"

#include "game/battle/board/battle.h"
#include "game/battle/board/game_master.h"
#include "game/battle/setup/game_initiative.h"
#include "game/stage/sequence/stage_state.h"

namespace game {

int StageScene::TurnCount() const {
  return Game ? Game->TurnCount : 0;
}
int StageScene::WaveID() const {
  return Game ? Game->Battle->WaveID : 1;
}
bool StageScene::IsGameModePvP() const {
  return Mode == GameMode::PVP;
}
bool StageScene::IsGameModeFirstPlay() const {
  return Mode == GameMode::FIRST_PLAY;
}
bool StageScene::IsGameModePlayback() const {
  return Mode == GameMode::PLAYBACK;
}

StageScene& CurrentScene() {
  return StageState<StageScene>();
}

}  // namespace game

// The battle scene, as the start of the program knows it.
#pragma once

namespace game {

void RegisterBattleScene();  // and the question whether a quest waits to be resumed

}  // namespace game

// The feature's list: the screen between the games of a series (game/ui/frame/bridge/between_games.h).
#pragma once

namespace game {

void RegisterHalfTime();

}  // namespace game

#pragma once

#include "engine/base/enum_names.h"
#include "game/base/names.h"

namespace game {

// How the battle is played that the game prepares or plays.
NAMED_ENUM(GameMode, UNKNOWN = 0, QUEST = 1, PVP = 2, FIRST_PLAY = 3, HOW_TO_BATTLE = 4, PLAYBACK = 5);

}  // namespace game

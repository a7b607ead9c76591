#pragma once

#include "engine/base/enum_names.h"
#include "game/base/names.h"

namespace game {

// How far a new player has come with the first steps of the game.
NAMED_ENUM(FirstPlayStatus, UNKNOWN = -1, INTRO = 0, INTRO_BATTLE = 1, TRIBE_TEST = 2, FIRST_BATTLE_START = 3,
           FIRST_BATTLE_1 = 4, FIRST_BATTLE_2 = 5, FIRST_BATTLE_3 = 6, FIRST_BATTLE_4 = 7, REGIST_USER_NAME = 8,
           START_GACHA = 9, COMPLETED = 10);

}  // namespace game

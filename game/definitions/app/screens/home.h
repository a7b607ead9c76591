// Screens of the home and the ways to a battle.
#pragma once

#include "game/definitions/app/screens.h"

SCREENS(Home, VS_CPU_TOP{8}, VS_PLAYER_TOP{9}, FOCUS_DAIRY_COLOSSEUM{10}, PRACTICE_BATTLE_TOP{11}, BATTLE_TOP{14});

// The titles that players carry beside their names, as the server numbers them.
#pragma once

#include "engine/base/enum_names.h"
#include "game/base/names.h"

namespace game {

NAMED_ENUM(CupTitleId, UNKNOWN, LEGEND, SUPERSTAR, CHARISMA, VETERAN, ROOKIE, AMATEUR);

enum class EventTitleId { UNKNOWN };  // the others are numbers of the server's own

NAMED_ENUM(SkarvelTitleId, UNKNOWN, CHAMP_1, CHAMP_2, CHAMP_3, CHAMP_ENJOY);

NAMED_ENUM(RoyalBattleGrade, UNKNOWN, ROYAL1, ROYAL2, ROYAL3, ROYAL4, ROYAL5);

// The place among the players of the top class, from 1 down.
NAMED_ENUM(ClassRankId, UNKNOWN = 1, R_1_1, R_1_10, R_2_10, R_11_30, R_31_50, R_51_75, R_76_100, R_101_150, R_151_250,
           R_251_500, R_501_1000);

// The place in a season of the glory mode.
NAMED_ENUM(GloryModeRankId, UNKNOWN, R_1_10, R_11_30, R_31_50, R_51_75, R_76_100, R_101_150, R_151_250, R_251_500,
           R_501_1000, R_1001);

}  // namespace game

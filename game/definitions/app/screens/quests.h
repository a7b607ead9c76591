// Screens of quests, towers and what is chosen before their battles.
#pragma once

#include "game/definitions/app/screens.h"

SCREENS(Quests, SELECT_BOARDS{2}, BATTLE_CATEGORY_DECISIVE{3}, BATTLE_CATEGORY_TOWER{4}, BATTLE_STAGE_LIST{13},
        QUEST_AREA{15}, QUEST_STAGE{16}, SELECT_BATTLE_DECK{17}, SELECT_BATTLE_HELPER{18}, EVENT_RANKING{19},
        TOWER_TOP{20}, TOWER_DETAIL{21}, TOWER_FRIEND_LIST{22});

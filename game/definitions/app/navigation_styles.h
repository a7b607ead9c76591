// What the bars around a screen and the buttons that lead to it show.
#pragma once

#include "engine/base/enum_names.h"
#include "game/base/names.h"

namespace game {

// The colour of the bar.
NAMED_ENUM(NavigationBarStyle, UNKNOWN = 0, BROWN = 1, GREEN = 2, PURPLE = 3, NAVY = 4, PINK = 5, TEAL = 6, RED = 7,
           BLUE = 8, THICK_ORANGE = 10, GRAY = 12);

// The icon beside the title.
// clang-format off
NAMED_ENUM(NavigationBarTitleIcon, UNKNOWN = 0, CARD_BOX = 2, GACHA = 3, MENU = 4, EVENT = 5, SEASON_MATCH = 6, QUEST = 7, SHOP = 8, MISSION = 9, GIFTBOX = 10, STOCKDECK = 11, FAVORITE = 12, PRACTICE = 13, VS_PLAYER = 14, VS_CPU = 15, CUSTOM_BATTLE = 17, DECISIVE = 18, TOWER = 19, COLOSSEUM = 20, CUP = 21, KESTROVA_GUIDE = 23, SKARVEL_PORTAL_1ST = 26, SKARVEL_PORTAL_2ND = 27, SKARVEL_PORTAL_3RD = 28, SKARVEL_TOP = 29, VIEWING = 30, TAG = 31, ROYAL_BATTLE = 32, PROFILE_TOP = 33, PROFILE_CARD = 34, PROFILE_CARD_BOX = 35, PANEL_MISSION = 36, GLORY_MODE = 37, DISPLAY_TITLE = 38);
// clang-format on

// The small icon of a kind of battle or of a button's target.
NAMED_ENUM(IconType, UNKNOWN = 0, CLASSMATCH = 1, CUP = 2, COLOSSEUM = 3, TRAINING = 5, CUSTOM = 6, QUEST = 7,
           KESSEN = 8, SKARVEL = 9, TOWER = 11, VSPLAYER = 12, INFO = 13, VIEWING = 14, DECK = 15, GLORY_MODE = 16);

}  // namespace game

// Screens of the profile and its cards.
#pragma once

#include "game/definitions/app/screens.h"

SCREENS(Profile, CP_RANKING{1}, PROFILE_TOP{157}, TAG{158}, PROFILE_CARD_PANEL_EDIT{159}, PROFILE_CARD_BOX_LIST{160},
        PROFILE_CARD_CARD_EDIT{161}, PROFILE_CARD_LIKE_RECEIVE_LIST{162}, PROFILE_CARD_SALE_ITEM{163}, TITLE_EDIT{167});

// Screens of the search for a partner in a colosseum.
#pragma once

#include "game/definitions/app/screens.h"

SCREENS(Colosseum, TAG_COLOSSEUM_SEARCH_TOP{192}, TAG_COLOSSEUM_SEARCH_RECEIVE_LIST{193},
        TAG_COLOSSEUM_SEARCH_PLAYER_ID{194}, TAG_COLOSSEUM_SEARCH_FRIEND{195}, TAG_COLOSSEUM_SEARCH_REQUEST_LIST{196},
        TAG_COLOSSEUM_SEARCH_QUICK_SEARCH{197});

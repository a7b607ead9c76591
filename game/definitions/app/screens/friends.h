// Screens of friends.
#pragma once

#include "game/definitions/app/screens.h"

// The braces are needed: screens.cpp reads the numbers out of them.
SCREENS(Friends, FRIEND_TOP{179}, FRIEND_LIST{180}, FRIEND_REQUEST_LIST{181}, FRIEND_SEARCH{182}, FRIEND_APPLY{183});

// Screens of the menu.
#pragma once

#include "game/definitions/app/screens.h"

// OTHERS{199} stands apart from the run of 140 to 152: numbers must be unique, not consecutive.
SCREENS(Menu, MENU_TOP{140}, USER_INFO{141}, MESSAGE_HISTORY{142}, CONTACT{143}, REQUEST{144}, WEB_SITE{145},
        TWITTER{146}, LINE{147}, DALVENOR{148}, TITLE{149}, REFERENCE{150}, QR_CODE{151}, USER_DELETE{152},
        OTHERS{199});

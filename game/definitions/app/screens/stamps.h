// Screens of stamps.
#pragma once

#include "game/definitions/app/screens.h"

// Lists the stamp screens under the consecutive numbers 108 to 112.
SCREENS(Stamps, STAMP_TOP{108}, STAMP_ORDER{109}, STAMP_BOX{110}, STAMP_CHANGE_SOLO{111}, STAMP_CHANGE_ALL{112});

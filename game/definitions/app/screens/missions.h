// Screens of missions, gifts and guides.
#pragma once

#include "game/definitions/app/screens.h"

SCREENS(Missions, MISSION{153}, GIFTBOX{154}, GUIDE{155}, PANEL_MISSION{156});

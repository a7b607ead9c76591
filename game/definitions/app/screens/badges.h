// Screens of skill badges.
#pragma once

#include "game/definitions/app/screens.h"

SCREENS(Badges, SKILL_BADGE_LIST{186}, ROYAL_BATTLE_SKILL_BADGE_LIST{187}, GLORY_MODE_SKILL_BADGE{198});

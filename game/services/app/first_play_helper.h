// The first steps of the player who is logged in, for the floors below the UserManager.
#pragma once

#include "game/definitions/app/first_play_status.h"

namespace game::FirstPlayHelper {

FirstPlayStatus Status();
void SetStatus(FirstPlayStatus status);  // as the server tells of the player

}  // namespace game::FirstPlayHelper

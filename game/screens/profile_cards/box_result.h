// Shows what was inside a box: the part by itself, its new grade if it has one, and the notices of the gain.
#pragma once

#include "engine/run/task.h"
#include "game/models/profile/profile_card_boxes.h"

namespace game {

// Over everything; ends when the player has read it all, also when its artwork cannot be had.
Task<> ShowBoxResult(ProfileCardBoxOpenResultDTO result);

}  // namespace game

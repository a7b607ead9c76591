// The alerts in which the player chooses his nickname.
#pragma once

#include "engine/run/task.h"
#include "game/base/names.h"

namespace game::InputUsernameController {

// A new player's first name, with the terms of use: it ends when he has one, under the lock. Nothing for other players.
Task<> RegisterUsernameIfRequired();

Task<bool> Rename();  // whether it has changed

}  // namespace game::InputUsernameController

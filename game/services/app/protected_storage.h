// Where this device keeps login credentials: among the preferences, enciphered with a key of its own that only the
// player's account on this computer can read. An empty value deletes its key.
#pragma once

#include "game/definitions/app/session.h"

namespace game {

ProtectedStorage& DeviceProtectedStorage();  // needs the platform and the data directory

// There was an account, and its uuid or salt cannot be read any more. Nothing is deleted or replaced before the player
// has another.
bool AreCredentialsDamaged();

}  // namespace game

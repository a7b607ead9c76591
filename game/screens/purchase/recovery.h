// Finishes purchases that were interrupted between the charge and the credit. Each part tries once, tells the player
// how it went, and ends without the lock: what is left stays on the device for the next start.
#pragma once

#include <exception>

#include "engine/run/task.h"
#include "game/base/names.h"

namespace game {

Task<bool> SendPendingPurchases();  // what this device has kept; false: nothing
// What the platform has charged without our knowing. Gives whether that was credited.
Task<bool> RecoverPurchases(bool asksStatusFirst);

// Ends the lock, and ends when he has read it.
Task<> TellPurchaseFailure(std::exception_ptr failure);

void RegisterPurchaseRecovery();

}  // namespace game

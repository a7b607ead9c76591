// Finishes purchases that were interrupted between the charge and the credit. Each part tells the player what it does,
// gives whether anything was finished, and ends without the lock.
#pragma once

#include <exception>

#include "engine/run/task.h"
#include "game/base/names.h"

namespace game {

// What this device has kept. Without `withRefused`, nothing that the server has refused for good.
Task<bool> SendPendingPurchases(bool withRefused);
// What the platform has charged without our knowing.
Task<bool> RecoverPurchases(bool asksStatusFirst);

// Ends the lock, and ends when he has read it.
Task<> TellPurchaseFailure(std::exception_ptr failure);

void RegisterPurchaseRecovery();

}  // namespace game

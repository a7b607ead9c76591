// The way from the player's money to his star pieces: the platform charges, this device keeps, the server credits. Each
// holds the purchase before the one before lets go of it.
//
// What fails is a TembrilException of the platform or an APIErrorException of the server. Work with money goes on when
// the task is dropped, for its answer comes only once.
#pragma once

#include <optional>
#include <vector>

#include "engine/run/task.h"
#include "game/models/shop/paid_products.h"
#include "game/models/shop/payments.h"
#include "game/models/shop/purchase_limits.h"
#include "game/models/shop/purchase_results.h"

namespace game::PurchaseHelper {

// --- What costs nothing. Without an answer for half a minute it fails as "NETWORK_ERROR"

Task<MutablePurchaseProductListModel> RetrievePurchaseProductList(int label);
Task<PurchaseTransactionStates> CheckProductsTransactionStates(std::vector<int> productIds);
Task<TembrilPlatformProductBalanceModel> GetRemainingStarPieces();
Task<> SetBirthdayToTembril(int year, int month);
Task<std::optional<ImmutableTembrilGetAgeZoneModel>> GetTembrilAgeZone();  // nothing: he has told no birthday
Task<bool> CheckPurchassingStatus();  // whether purchases were charged that Recovery would find
Task<bool> WebInventoriesExists();    // whether rewards from outside wait for the player
Task<TembrilPlatformPaymentRecoverModel> RecoverPlatformPayment();  // puts the platform's own rewards among those

// --- What moves money. One at a time

bool IsRunning();

// Nothing when another one is under way. An APIErrorException says that it was charged and not yet credited; the device
// keeps it for SyncPendings. A FileError: there is no room to keep it, and nothing was charged.
Task<std::optional<ImmutablePurchaseSyncModel>> Purchase(ImmutablePurchaseProductModel product);
Task<bool> Recovery();  // finds what was charged without our knowing, and credits it; false: nothing

// --- Rewards from outside, for which nobody looks more often than every ten minutes

bool IsInventoryCheckDue();
void NoteInventoryCheck();
void ClearLatestCheckTime();  // the player was away

// --- What this device keeps

std::vector<PurchaseSyncRequest> Pendings();
// Tells the server of each once, and fails with the first failure. What it has not credited stays, whatever it says:
// it may know better next time, or when the player to whom it was charged comes back.
Task<> SyncPendings(std::vector<PurchaseSyncRequest> requests);
void KeepForSync(const PurchaseSyncRequest& request);  // that was charged by another way

}  // namespace game::PurchaseHelper

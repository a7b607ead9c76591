/*
 * Builds the calls for the player's login, purchases, waiting rewards and birthday. A function's
 * entry point is the name of its namespace followed by its own, and the parameters are added under
 * the keys that go out. The call is returned by value and stays unsent until the caller sends it;
 * ClearDeviceLoginData alone sends at once. Criteria come as pointers, and the With helpers spread
 * them into the same flat set of parameters as the other arguments.
 */
#include "game/services/sdk/tembril_calls.h"

namespace game {
namespace {

// A null record adds no keys, while a default one still sends currencyId 0 and productType 0; only
// label and masterGroupName are left out when absent.
TembrilCall With(TembrilCall call, const TembrilProductCriteria* record) {
  if (!record) return call;
  return call.With("currencyId", record->CurrencyId)
      .With("label", record->Label)
      .With("productType", record->ProductType)
      .With("masterGroupName", record->MasterGroupName);
}

// A default record sends onlyUnreceived false, type -1 and types null, since an absent array goes
// out as null and is not dropped.
TembrilCall With(TembrilCall call, const TembrilInventoryCriteria* record) {
  if (!record) return call;
  return call.With("onlyUnreceived", record->OnlyUnreceived).With("type", record->Type).With("types", record->Types);
}

}  // namespace

namespace TembrilUserToken {

TembrilCall CreatePlayer() {
  return TembrilCall("TembrilUserTokenCreatePlayer");
}

TembrilCall GetPlayerStatus() {
  return TembrilCall("TembrilUserTokenGetPlayerStatus");
}

// Gives neither task nor callback. A caller that must know the outcome takes
// ClearDeviceLoginDataWithLog and sends it himself.
void ClearDeviceLoginData() {
  TembrilCall("TembrilUserTokenClearDeviceLoginData").SendWithoutAnswer();
}

TembrilCall ClearDeviceLoginDataWithLog() {
  return TembrilCall("TembrilUserTokenClearDeviceLoginDataWithLog");
}

TembrilCall CreatePlayerFromPassphraseWithPlayerId(int originalPlayerId, const SdkText& passphrase,
                                                   bool keepOtherPlayerDevices) {
  return TembrilCall("TembrilUserTokenCreatePlayerFromPassphraseWithPlayerId")
      .With("originalPlayerId", originalPlayerId)
      .With("passphrase", passphrase)
      .With("keepOtherPlayerDevices", keepOtherPlayerDevices);
}

}  // namespace TembrilUserToken

namespace TembrilGameServerLinkage {

TembrilCall GetLinkagePlayerToken() {
  return TembrilCall("TembrilGameServerLinkageGetLinkagePlayerToken");
}

}  // namespace TembrilGameServerLinkage

namespace TembrilPayment {

TembrilCall GetProducts(const TembrilProductCriteria* criteria, int page, int ipp) {
  return With(TembrilCall("TembrilPaymentGetProducts"), criteria).With("page", page).With("ipp", ipp);
}

TembrilCall Purchase(int productId, int quantity, int currencyId) {
  return TembrilCall("TembrilPaymentPurchase")
      .With("productId", productId)
      .With("quantity", quantity)
      .With("currencyId", currencyId);
}

// {3, 5} goes out as [3,5], an empty list as [] and an absent one as null.
TembrilCall GetRemainingForCurrencyIds(const SdkNumbers& ids) {
  return TembrilCall("TembrilPaymentGetRemainingForCurrencyIds").With("ids", ids);
}

TembrilCall GetPurchasingStatus() {
  return TembrilCall("TembrilPaymentGetPurchasingStatus");
}

TembrilCall Recover() {
  return TembrilCall("TembrilPaymentRecover");
}

TembrilCall GetTransactionState(const SdkNumbers& productIds) {
  return TembrilCall("TembrilPaymentGetTransactionState").With("productIds", productIds);
}

}  // namespace TembrilPayment

namespace TembrilPlatformPayment {

// Shares its name with TembrilPayment::Recover but not its entry point, so the namespace decides
// which of the two is called.
TembrilCall Recover() {
  return TembrilCall("TembrilPlatformPaymentRecover");
}

}  // namespace TembrilPlatformPayment

namespace TembrilInventory {

TembrilCall GetInventories(int page, int ipp, const TembrilInventoryCriteria* criteria) {
  return With(TembrilCall("TembrilInventoryGetInventories").With("page", page).With("ipp", ipp), criteria);
}

}  // namespace TembrilInventory

namespace TembrilBirthday {

TembrilCall SetBirthday(int year, int month) {
  return TembrilCall("TembrilBirthdaySetBirthday").With("year", year).With("month", month);
}

TembrilCall GetAgeZone() {
  return TembrilCall("TembrilBirthdayGetAgeZone");
}

}  // namespace TembrilBirthday

}  // namespace game

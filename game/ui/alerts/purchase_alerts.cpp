#include "game/ui/alerts/purchase_alerts.h"

#include "game/ui/alerts/alert_forms.h"

namespace game {

using namespace AlertForms;

namespace {

std::string PackName(const std::string& name) {
  return name.empty() ? "記念パック" : name;
}

}  // namespace

namespace AlertsFactory {

Alert& CreateShortStarPiece(int shortCount, const CanvasAlert::Callback& callback) {
  return Ask("星のかけら", {SHORT_STAR_PIECE, shortCount}, callback, "購 入", "いいえ");
}

Alert& CreateAlreadyMaxStamina(const CanvasAlert::Callback& callback) {
  return Tell("体力回復", ALREADY_MAX_STAMINA, callback);
}

Alert& CreateComfirmAge(int year, int month, const CanvasAlert::Callback& callback) {
  return Ask("年齢確認", {INPUT_BIRTH_CONFIRM, year, month}, callback);
}

Alert& CreateRecoveryPurchaseConfirm(const CanvasAlert::Callback& callback) {
  return Tell("", RECOVERY_PURCHASE_CONFIRM, callback, "O K");
}

Alert& CreateUncompletePurchaseSync(const CanvasAlert::Callback& callback) {
  return Tell("", UNCOMPLETE_PURCHASE_SYNC, callback, "O K");
}

Alert& CreateUnavailableItem(const CanvasAlert::Callback& callback) {
  return Tell("", UNAVAILABLE_ITEM, callback);
}

Alert& CreateRecoveryStamina(const CanvasAlert::Callback& callback) {
  return Tell("体力回復", RECOVERY_STAMINA, callback);
}

Alert& CreateAddCardBox(int newMaxBoxSlot, const CanvasAlert::Callback& callback) {
  return Tell("駒箱拡張", {ADD_CARD_BOX, newMaxBoxSlot}, callback);
}

Alert& CreateContinueGame(const CanvasAlert::Callback& callback) {
  return Tell("バトル", CONTINUE_GAME, callback);
}

Alert& CreateStarPiecePurchased(const CanvasAlert::Callback& callback) {
  return WithSound("sfx_sys008", Tell("星のかけら", STAR_PIECE_PURCHASED, callback));
}

Alert& CreateSpecialPackPurchased(const std::string& packName, const CanvasAlert::Callback& callback) {
  return WithSound("sfx_sys008", Tell(PackName(packName), {SPECIAL_PACK_PURCHASED, PackName(packName)}, callback));
}

Alert& CreateRecoveryPurchaseSuccess(const CanvasAlert::Callback& callback) {
  return WithSound("sfx_sys008", Tell("", RECOVERY_PURCHASE_SUCCESS, callback));
}

Alert& CreateRemainingPurchasedReceiptInvalid(const CanvasAlert::Callback& callback) {
  return Tell("星のかけら", REMAINING_PURCHASED_RECEIPT_INVALID, callback);
}

Alert& CreateRemainingPurchasedReceiptConfirm(const CanvasAlert::Callback& callback) {
  return Tell("星のかけら", REMAINING_PURCHASED_RECEIPT_CONFIRM, callback, "確 認");
}

Alert& CreatePurchaseRecoveryCheckCompleted(const CanvasAlert::Callback& callback) {
  return Tell("購入処理の完了", PURCHASE_UNINTERRUPTED, callback);
}

}  // namespace AlertsFactory

}  // namespace game

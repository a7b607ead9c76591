/*
 * Builds the alerts for star pieces, stamina, box slots, age checks and purchase results, and
 * hands each back by reference. Tell serves plain notices and takes at most one button label here,
 * while Ask serves questions and takes up to two. Braced pairs such as {ADD_CARD_BOX,
 * newMaxBoxSlot} fill a text with values. The questions about spending star pieces first fill a
 * Words text and then go through CreateLawAlert, which adds the law button. Nothing here checks a
 * balance or starts a purchase; the caller picks the alert and acts in its callback.
 */
#include "game/ui/alerts/purchase_alerts.h"

#include "game/services/assets/sounds.h"
#include "game/ui/alerts/alert_bodies.h"
#include "game/ui/alerts/alert_forms.h"

namespace game {

using namespace AlertForms;

namespace {

// Replaces an empty name with 記念パック, so neither the title nor the sentence of
// CreateSpecialPackPurchased is left without a name.
std::string PackName(const std::string& name) {
  return name.empty() ? "記念パック" : name;
}

}  // namespace

namespace AlertsFactory {

// shortCount is how many star pieces are missing and goes into the text. The two labels replace
// the ones Ask would use by itself, 購 入 for the first button and いいえ for the second.
Alert& CreateShortStarPiece(int shortCount, const CanvasAlert::Callback& callback) {
  return Ask("星のかけら", {SHORT_STAR_PIECE, shortCount}, callback, "購 入", "いいえ");
}

Alert& CreateAlreadyMaxStamina(const CanvasAlert::Callback& callback) {
  return Tell("体力回復", ALREADY_MAX_STAMINA, callback);
}

// Year and month go into the text unchanged, so the month must already be the number the player
// should read.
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

// Tell builds the alert first, then WithSound takes it together with the PURCHASE effect, and its
// result is what the caller receives.
Alert& CreateStarPiecePurchased(const CanvasAlert::Callback& callback) {
  return WithSound(SE::PURCHASE, Tell("星のかけら", STAR_PIECE_PURCHASED, callback));
}

// The name passes through PackName both for the title and for the text, so the two agree: an empty
// packName gives 記念パック in both places.
Alert& CreateSpecialPackPurchased(const std::string& packName, const CanvasAlert::Callback& callback) {
  return WithSound(SE::PURCHASE, Tell(PackName(packName), {SPECIAL_PACK_PURCHASED, PackName(packName)}, callback));
}

Alert& CreateRecoveryPurchaseSuccess(const CanvasAlert::Callback& callback) {
  return WithSound(SE::PURCHASE, Tell("", RECOVERY_PURCHASE_SUCCESS, callback));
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

// The common base of the confirmations below. Ask has to come first, since AddLawButton adds to an
// existing alert. lawAction belongs to the law button, while callback answers the question itself.
Alert& CreateLawAlert(const std::string& title, const std::string& message, const std::function<void()>& lawAction,
                      const CanvasAlert::Callback& callback) {
  Alert& alert = Ask(title, message, callback);
  AlertBodies::AddLawButton(alert, lawAction);
  return alert;
}

// Asks whether to refill stamina with star pieces. The text is filled here, because CreateLawAlert
// takes a finished string and no values.
Alert& CreateRecoveryStaminaConfirm(int needStarPiece, bool isForBattle, const std::function<void()>& lawAction,
                                    const CanvasAlert::Callback& callback) {
  // {0} is a whole leading sentence or nothing. With isForBattle false and needStarPiece 1 the
  // text starts directly at 星のかけらを1個使って; with true, the sentence about lacking stamina for the
  // battle comes first.
  const Words message("{0}星のかけらを{1}個使って最大体力分を回復しますか?",
                      isForBattle ? "バトルに必要な体力が不足しています。" : "", needStarPiece);
  return CreateLawAlert("体力回復", message.Text(), lawAction, callback);
}

// Five ints follow one another, so their order matters: price, slots added, pieces in the normal
// box, pieces in the reinforce box, and the maximum.
Alert& CreateAddCardBoxConfirm(int requireStarPiece, int addCount, int normalBoxCount, int reinforceBoxCount,
                               int maxBoxSlot, const std::function<void()>& lawAction,
                               const CanvasAlert::Callback& callback) {
  // {1} and {4} are each used twice, as both boxes grow by the same number and share one maximum.
  // For 1, 5, 30, 12, 100 the last lines read 通常箱 30 / 100 and 強化箱 12 / 100. They stand under
  // 現在の保有数, so maxBoxSlot is the maximum before the increase.
  const Words message(
      "星のかけらを{0}個使って駒の最大保有数を{1}個増やしますか？\n"
      "(通常箱&強化箱の最大保有数がそれぞれ{1}個増えます)\n<現在の保有数>\n通常箱 {2} / {4}\n強化箱 {3} / {4}",
      requireStarPiece, addCount, normalBoxCount, reinforceBoxCount, maxBoxSlot);
  return CreateLawAlert("駒箱拡張", message.Text(), lawAction, callback);
}

// haveStarPiece is only shown and is not compared with requireStarPiece, so a shortage is for the
// caller to handle before asking.
Alert& CreateContinueGameConfirm(int requireStarPiece, int haveStarPiece, const std::function<void()>& lawAction,
                                 const CanvasAlert::Callback& callback) {
  const Words message("星のかけらを{0}個使ってバトルをリトライしますか?\n(現在の保有数:{1}個)", requireStarPiece,
                      haveStarPiece);
  return CreateLawAlert("バトル", message.Text(), lawAction, callback);
}

Alert& CreateAgeRangeAlert(const std::string& ageZoneTitle, const std::string& ageZoneDescription,
                           const CanvasAlert::Callback& callback) {
  return Tell(ageZoneTitle, ageZoneDescription, callback, "O K");
}

Alert& CreatePurchaseProductLimitOverAlert(const std::string& ageZoneDescription,
                                           const CanvasAlert::Callback& callback) {
  return Tell("購入できません", ageZoneDescription, callback, "O K");
}

// The text tells the player to enter year and month, and AddBirthday puts the fields for them on
// the alert Ask has built. The year stands before the month in both the values and the actions;
// the actions share one type, so a swap would compile.
Alert& TembrilSetBirthdayAlert(int year, int month, const std::function<void()>& yearAction,
                               const std::function<void()>& monthAction, const CanvasAlert::Callback& callback) {
  Alert& alert =
      Ask("年齢確認", "あなたの年齢によって『星のかけら』を買える金額が決まっています。生年月を入力してください。",
          callback, "入力完了", "閉じる");
  AlertBodies::AddBirthday(alert, year, month, yearAction, monthAction);
  return alert;
}

// Starts from an empty message, because the content is made of the rows added afterwards. They are
// added with 有償 (paid) before 無償 (free), and no total is computed.
Alert& CreateStarPieceInfoCanvas(int paid, int free, const CanvasAlert::Callback& callback) {
  Alert& alert = Tell("星のかけらの内訳", "", callback);
  AlertBodies::AddRuleRow(alert, "有償", NumberText(paid) + "個");
  AlertBodies::AddRuleRow(alert, "無償", NumberText(free) + "個");
  return alert;
}

}  // namespace AlertsFactory

}  // namespace game

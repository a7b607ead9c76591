// The ready-made alerts of buying and spending star pieces.
#pragma once

#include "game/ui/alerts/alert.h"

namespace game {

namespace AlertsFactory {

// Every declaration in this header defaults its callback to nullptr, and the definitions pass it
// on to Ask or Tell unchanged.
Alert& CreateShortStarPiece(int shortCount, const CanvasAlert::Callback& callback = nullptr);
Alert& CreateAlreadyMaxStamina(const CanvasAlert::Callback& callback = nullptr);
// Year first, then month; both are ints, so the compiler does not notice a swap.
Alert& CreateComfirmAge(int year, int month, const CanvasAlert::Callback& callback = nullptr);
Alert& CreateRecoveryPurchaseConfirm(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateUncompletePurchaseSync(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateUnavailableItem(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateRecoveryStamina(const CanvasAlert::Callback& callback = nullptr);
// Expects the maximum after the increase, whereas CreateAddCardBoxConfirm expects the one before
// it.
Alert& CreateAddCardBox(int newMaxBoxSlot, const CanvasAlert::Callback& callback = nullptr);
Alert& CreateContinueGame(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateStarPiecePurchased(const CanvasAlert::Callback& callback = nullptr);
// An empty packName is allowed and shows as 記念パック.
Alert& CreateSpecialPackPurchased(const std::string& packName, const CanvasAlert::Callback& callback = nullptr);
Alert& CreateRecoveryPurchaseSuccess(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateRemainingPurchasedReceiptInvalid(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateRemainingPurchasedReceiptConfirm(const CanvasAlert::Callback& callback = nullptr);
Alert& CreatePurchaseRecoveryCheckCompleted(const CanvasAlert::Callback& callback = nullptr);

// lawAction has no default and stands before the callback, so a caller must pass it even when the
// callback is left out. The message has to be complete, with its numbers already filled in.
Alert& CreateLawAlert(const std::string& title, const std::string& message, const std::function<void()>& lawAction,
                      const CanvasAlert::Callback& callback = nullptr);
// isForBattle adds a sentence saying that stamina is too low for the battle; the question itself
// stays the same.
Alert& CreateRecoveryStaminaConfirm(int needStarPiece, bool isForBattle, const std::function<void()>& lawAction,
                                    const CanvasAlert::Callback& callback = nullptr);
// normalBoxCount and reinforceBoxCount are both shown against the same maxBoxSlot.
Alert& CreateAddCardBoxConfirm(int requireStarPiece, int addCount, int normalBoxCount, int reinforceBoxCount,
                               int maxBoxSlot, const std::function<void()>& lawAction,
                               const CanvasAlert::Callback& callback = nullptr);
// The price comes first and the amount held second; the latter is for display only.
Alert& CreateContinueGameConfirm(int requireStarPiece, int haveStarPiece, const std::function<void()>& lawAction,
                                 const CanvasAlert::Callback& callback = nullptr);
// Title and text both come from the caller, while CreatePurchaseProductLimitOverAlert fixes the
// title and takes only the text.
Alert& CreateAgeRangeAlert(const std::string& ageZoneTitle, const std::string& ageZoneDescription,
                           const CanvasAlert::Callback& callback = nullptr);
Alert& CreatePurchaseProductLimitOverAlert(const std::string& ageZoneDescription,
                                           const CanvasAlert::Callback& callback = nullptr);
// year and month are the values handed to the birthday fields together with one action for each.
Alert& TembrilSetBirthdayAlert(int year, int month, const std::function<void()>& yearAction,
                               const std::function<void()>& monthAction,
                               const CanvasAlert::Callback& callback = nullptr);

// The paid count comes before the free one; swapped arguments would compile and show each under
// the wrong label.
Alert& CreateStarPieceInfoCanvas(int paid, int free, const CanvasAlert::Callback& callback = nullptr);

}  // namespace AlertsFactory

}  // namespace game

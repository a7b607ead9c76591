// The ready-made alerts of the card collection: sales, favourites and the card bank.
#pragma once

#include "game/ui/alerts/alert.h"
#include "game/ui/alerts/input_alerts.h"

namespace game {

// What the buttons of CreateMaxBoxSlot report.
namespace MaxBoxSlotAlert {
// These values reach the callback of that alert, so they must stay distinct from one another and
// from AlertIndex::CLOSE, which its last button reports. They do not follow the order of the
// buttons on the screen.
inline constexpr int ADD_CARD_BOX = 0, POWER_UP = 1, SALE = 2, DEPOSIT_CARD_BANK = 3;
}

namespace AlertsFactory {

// The callback may be left out for a plain notice; it is then passed on as nullptr. maxNum is the
// limit to show, not the number the player has selected.
Alert& CreateCantSaleForTooMany(int maxNum, const CanvasAlert::Callback& callback = nullptr);
// deckDescription is display text for the deck that uses the card as leader, ready to stand inside
// the sentence.
Alert& CreateCantSaleForUsingLeaderCard(const std::string& deckDescription,
                                        const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCantSaleForFavoriteCard(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCantSaleForCreateDeck(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCantSaleForProtect(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCantSaleForEmpty(const CanvasAlert::Callback& callback = nullptr);
// A question without a callback compiles, thanks to the default, but then the player's answer
// reaches nobody. Pass one wherever the sale depends on it.
Alert& CreateSaleCard(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateIncludeARankNormalCardsSale(const CanvasAlert::Callback& callback = nullptr);
// Amounts are those actually received; they are formatted for display inside, so pass plain
// numbers.
Alert& CreateSaleCardCompleted(int count, long long getGold, long long getReverseCoin,
                               const CanvasAlert::Callback& callback = nullptr);
Alert& CreateInvalidInputEvoItem();
// Needs the gold balance read before the sale as well as the one after it, so keep the old balance
// before applying the result.
Alert& CreateSaleEvolutionItemResult(const std::string& itemName, int count, long long goldBefore, long long goldAfter,
                                     const CanvasAlert::Callback& callback = nullptr);
Alert& CreateSaleOverARankNormalCard(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateSaleCardStateCheck(const std::string& confirmMessages, const CanvasAlert::Callback& callback = nullptr);
Alert& CreateEventNotificationRegister(int limitCount, const CanvasAlert::Callback& callback = nullptr);
Alert& CreateEventNotificationRegisterWarning(const CanvasAlert::Callback& callback = nullptr);
// limitCount comes first and setCount second. Both are int, so the compiler will not notice if
// they are swapped.
Alert& CreateEventNotificationReachLimit(int limitCount, int setCount, const CanvasAlert::Callback& callback = nullptr);
Alert& CreateConfirmCheckAllCards(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateSelectFavoriteShort(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCantFavoriteForTooMany(int maxNum, const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCardBankDepositEmpty(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCardBankDepositConfirm(const CanvasAlert::Callback& callback = nullptr);
// Each entry of warningList becomes one line, so pass entries without a newline at the end.
Alert& CreateCardBankDepositStartWarningConfirm(const std::vector<std::string>& warningList,
                                                const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCardBankDepositCheckWarningConfirm(const std::vector<std::string>& warningList,
                                                const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCardBankDepositComplete(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCardBankDepositDeckCreationError(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCardBankDepositFavoriteCardError(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCardBankDepositLeaderCardError(const std::string& deckName,
                                            const CanvasAlert::Callback& callback = nullptr);
// withdrawCount is the number taken out by this withdrawal, not what is left in the bank.
Alert& CreateCardBankWithdrawComplete(const std::string& cardName, int withdrawCount,
                                      const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCardBankWithdrawInputCountOver(const CanvasAlert::Callback& callback = nullptr);
// overNomalBox chooses the box named as the obstacle: true for the normal box, false for the
// reinforcement box. Pass both counts in either case, since both are listed.
Alert& CreateCardBankWithdrawCardBoxCapacityError(bool overNomalBox, long long currentNomalBox,
                                                  long long currentReinfoceBox, long long maxBoxSlot,
                                                  const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCardBankSaleInputCountOver(const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCardBankSaleConfirm(const std::string& cardName, int saleCount, long long totalGold,
                                 long long totalReverseCion, const CanvasAlert::Callback& callback = nullptr);
// Takes the same values in the same order as CreateCardBankSaleConfirm, so the confirmed name,
// count and totals can be passed on unchanged.
Alert& CreateCardBankSaleComplete(const std::string& cardName, int saleCount, long long totalGold,
                                  long long totalReverseCoin, const CanvasAlert::Callback& callback = nullptr);
Alert& CreateCardBankDebositComplete(const CanvasAlert::Callback& callback = nullptr);
// The callback receives one of the MaxBoxSlotAlert values or AlertIndex::CLOSE, and opening the
// matching screen is left to it.
Alert& CreateMaxBoxSlot(int currentNormalCard, int currentReinforceCard, int maxBoxSlot,
                        const CanvasAlert::Callback& callback = nullptr);

// For a sale without a count: gold and reverseCoin are shown as the proceeds of the named card.
Alert& CreateSaleCardConfirm(const std::string& cardName, long long gold, long long reverseCoin,
                             const CanvasAlert::Callback& callback = nullptr);
// From here on the alerts ask for a typed value, and the callback has no default, so every caller
// has to name one.
InputAlert& CreateSaleEvoItemInput(const std::string& name, long long price, const InputAlert::Callback& callback);
InputAlert& CreateCardBankWithdrawConfirm(const std::string& cardName, int bankCount,
                                          const InputAlert::Callback& callback);
// bankCount is shown as the owned number. The gold and coin amounts are for one card, not for all
// the cards held.
InputAlert& CreateCardBankSaleInput(const std::string& cardName, int bankCount, long long goldPerCard,
                                    long long reverseCoinPerCard, const InputAlert::Callback& callback);
// The title is free, unlike in the other two bank count dialogs, so different screens can use it.
InputAlert& CreateSaleCardCount(const std::string& title, const std::string& cardName, int bankCount,
                                const InputAlert::Callback& callback);

}  // namespace AlertsFactory

}  // namespace game

// Which cards of the box may be sold, what the player is asked before, and the sale itself.
#pragma once

#include <functional>
#include <memory>

#include "game/definitions/decks/deck_reasons.h"
#include "game/definitions/rewards/rewards.h"

namespace game {

class IDeckStore;
struct APIError;

namespace SaleValidator {

inline constexpr int MAX_SALE_COUNT = 999;
using Answer = std::function<void(bool isAgreed)>;

// Why the card cannot join those that are picked.
CardDisableReason GetDisableReason(const MetaCard& targetCard, const MetaCards& selectedSaleCards,
                                   const IDeckStore& deckStore);
// Says why not; or, with `useConfirm`, warns of a card that is in use or has plus values.
void ShowDisableSaleCheckAlertIfRequired(const MetaCard& targetCard, const MetaCards& selectedSaleCards,
                                         const IDeckStore& deckStore, bool useConfirm, Answer callback);
// Nothing at all for a reason that is not the sale's.
void ShowDisableReasonAlert(CardDisableReason reason, const MetaCardModel& targetCard, const IDeckStore& deckStore,
                            std::function<void()> closeCallback);
void ConfirmSaleCardAlert(const MetaCardModel& card, Answer callback);
void ConfirmSaleCardsAlert(const MetaCards& list, Answer callback);
bool ContainARankNormalCards(const MetaCards& cards);
MetaCards GetSaleCheckableAllCardList(const MetaCards& allCards, const IDeckStore& deckStore);  // for "select all"

}  // namespace SaleValidator

// The rules are checked once more for the whole list before anything is asked: the box may have changed since the
// picks. A sale goes on to its end whatever becomes of the screen, so wrap the callbacks in WhileAlive.
namespace CardSaleDelegate {

// Each may be empty. None is called when the player draws back or a rule refuses.
struct Callbacks {
  std::function<void(const ImmutableDistRewardsModel&)> success{};  // the UserManager has the result
  std::function<void()> successClose{};                             // the player has read it
  std::function<void(const APIError&)> error{};                     // the player has read that
};

void ComfirmSaleCard(const MetaCard& card, const IDeckStore& deckStore, Callbacks callbacks);
void ComfirmSaleCards(const MetaCards& list, const IDeckStore& deckStore, Callbacks callbacks);
void TellProceeds(int count, const ImmutableDistRewardsModel& rewards, std::function<void()> closed);

}  // namespace CardSaleDelegate
}  // namespace game

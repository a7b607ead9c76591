// The three things that a player does at the card bank, each with its rules, its questions and its request.
//
// An operation goes on to its end whatever becomes of the screen. It calls back exactly once, after its last alert:
// with the result, which the UserManager has by then; with the error; or with neither when nothing was sent.
#pragma once

#include <functional>

#include "game/definitions/decks/deck_reasons.h"
#include "game/models/cards/card_bank.h"

namespace game {

class IDeckStore;
struct APIError;

using CardBankCallback = std::function<void(const CardBankResultModel* result, const APIError* error)>;

namespace CardBankDepositOperator {

using Answer = std::function<void(bool isAgreed)>;

CardDisableReason GetDepoistDisableReason(const MetaCard& card, const MetaCards& selection, const IDeckStore& store);
bool ShowDepositDisableAlertIfRequired(const MetaCard& card, const MetaCards& selection,
                                       const IDeckStore& store);  // true: it is refused
// Warns of what one card would lose. False when there is nothing to say; it is agreed at once then.
bool ConfirmDepositCheckCard(const MetaCardModel& card, const IDeckStore& store, Answer callback);
void ConfirmDepositStartAlert(const MetaCards& selection, const IDeckStore& store, Answer callback);
MetaCards GetDepositCheckableAllCardList(const MetaCards& candidates, const IDeckStore& store);  // for "select all"
// Checks the rules once more for the whole list: the box may have changed since the picks.
void StartDepositTask(const MetaCards& cards, const IDeckStore& store, CardBankCallback callback);

}  // namespace CardBankDepositOperator

// These two ask how many. `card` shows what is left of it afterwards.
namespace CardBankWithdrawOperator {

CardDisableReason GetCardDisableReason(const MetaCardModel& card, int count, int bankCount);
void StartWithdrawTask(const MetaCard& card, int bankCount, CardBankCallback callback);
void StartWithdraw(const MetaCard& card, int count, int bankCount, CardBankCallback callback);

}  // namespace CardBankWithdrawOperator

namespace CardBankSaleOperator {

CardDisableReason GetCardDisableReason(int count, int bankCount);
void StartSaleTask(const MetaCard& card, int bankCount, CardBankCallback callback);
void ConfirmSale(const MetaCard& card, int count, int bankCount, CardBankCallback callback);

}  // namespace CardBankSaleOperator
}  // namespace game

/*
 * Runs deposits, withdrawals and sales at the card bank as chains of alerts, checks and one
 * request. Each step hands the caller's callback on to the next, and whichever step turns out to
 * be the last reports through it: a closing alert with the result or with nothing, or the
 * request's error handler. The coroutines touch the local data only after their request has come
 * back. Rules shared with other ways of parting with cards come from CardParting, while the count
 * limits are worked out here.
 */
#include "game/ui/cards/card_bank_operators.h"

#include "game/models/decks/deck_store.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/card_requests.h"
#include "game/services/data/user_manager.h"
#include "game/ui/alerts/card_alerts.h"
#include "game/ui/cards/card_parting.h"

namespace game {
namespace {

// What an operation's last alert does when it is closed.
auto ThenReport(CardBankCallback callback, std::optional<CardBankResultModel> result = std::nullopt) {
  // The result is stored inside the closure, so the pointer given to the callback is good only
  // during that call; a receiver that needs it later must copy it. The open parameter list lets
  // one closure serve alerts with different callback signatures, and also a direct call without
  // arguments.
  return [callback = std::move(callback), result = std::move(result)](auto&&...) {
    if (callback) callback(result ? &*result : nullptr, nullptr);
  };
}

// Handles failure alone. Success is reported by the coroutine's own closing alert, which holds a
// second copy of the callback, so one operation does not report twice.
void SendToBank(Task<> request, CardBankCallback callback) {
  CardParting::Send(std::move(request), [callback = std::move(callback)](const APIError& error) {
    if (callback) callback(nullptr, &error);
  });
}

InputAlert::Callback OnCount(const MetaCard& card, int bankCount, CardBankCallback callback,
                             void (*proceed)(const MetaCard&, int, int, CardBankCallback)) {
  // Captures by value because the alert is answered after the calling function has returned. Any
  // index but POSITIVE ends the operation with neither result nor error.
  return [=](const InputAlert& alert, int index) {
    index == AlertIndex::POSITIVE ? proceed(card, alert.Count(), bankCount, callback) : ThenReport(callback)();
  };
}

// Copies the count from the UserManager's bank instead of subtracting, so it must run after the
// request has finished; earlier it would read the old number.
void TakeBankCount(MetaCardModel& card) {
  card.CardCount = UserManager::Instance().CardBank.CountAt(card.Id);
}

}  // namespace

namespace CardBankDepositOperator {
namespace {

void ShowDepositRefusal(CardDisableReason reason, const MetaCardModel& card, const IDeckStore& store,
                        const CanvasAlert::Callback& closed) {
  if (reason == CardDisableReason::LEADER) {
    AlertsFactory::CreateCardBankDepositLeaderCardError(store.FirstDeckNameContainingLeader(card).value_or(""), closed);
  } else if (reason == CardDisableReason::DECK) {
    // DECK gets its own alert; the last branch takes every other reason, so a new
    // CardDisableReason would show the favorite text until it gets a branch here.
    AlertsFactory::CreateCardBankDepositDeckCreationError(closed);
  } else {
    AlertsFactory::CreateCardBankDepositFavoriteCardError(closed);
  }
}

// Cards and callback are taken by value so that the coroutine frame owns them; references could
// dangle once it is suspended.
Task<> Deposit(MetaCards cards, CardBankCallback callback) {
  // Lives in the coroutine frame, so it is held across the wait and released on leaving, also by
  // an exception.
  const InputLock lock;
  const CardBankResultModel result = co_await CardBankAPIRepository::Deposit(cards);
  // Comes after the wait, so a request that throws leaves the player's cards in place.
  UserManager::Instance().RemoveCards(cards);
  AlertsFactory::CreateCardBankDepositComplete(ThenReport(callback, result));
}

}  // namespace

CardDisableReason GetDepoistDisableReason(const MetaCard& card, const MetaCards& selection, const IDeckStore& store) {
  return CardParting::ReasonToStay(card, selection, store);
}

bool ShowDepositDisableAlertIfRequired(const MetaCard& card, const MetaCards& selection, const IDeckStore& store) {
  const CardDisableReason reason = GetDepoistDisableReason(card, selection, store);
  if (reason != CardDisableReason::OK) ShowDepositRefusal(reason, *card, store, nullptr);
  return reason != CardDisableReason::OK;
}

// Collects every warning that applies: a card that is in a deck and also protected yields two
// lines. With none, the callback has already run when false is returned, so the caller must not go
// on a second time by itself.
bool ConfirmDepositCheckCard(const MetaCardModel& card, const IDeckStore& store, Answer callback) {
  std::vector<std::string> warnings;
  if (const auto deck = store.FirstDeckNameContainingCard(card)) warnings.push_back("・" + *deck + "で使用中です。");
  if (CardParting::IsHelper(card)) warnings.emplace_back("・助っ人に指定されています。");
  if (CardParting::IsGrownNormalCard(card)) warnings.emplace_back("・強化されています。");
  if (card.IsProtect) warnings.emplace_back("・保護されています。");
  if (warnings.empty()) {
    callback(true);
    return false;
  }
  AlertsFactory::CreateCardBankDepositCheckWarningConfirm(warnings, CardParting::OnAnswer(std::move(callback)));
  return true;
}

void ConfirmDepositStartAlert(const MetaCards& selection, const IDeckStore& store, Answer callback) {
  std::vector<std::string> labels;
  const auto note = [&](const char* label, const auto& holds) {
    // Adds a label at most once, however many cards match: three protected cards among five give
    // one line.
    if (std::ranges::any_of(selection, [&](const MetaCard& card) { return holds(*card); })) labels.emplace_back(label);
  };
  note("・デッキで使用中", [&](const MetaCardModel& card) { return store.ContainsCardInDeck(card.UqId); });
  note("・助っ人設定", CardParting::IsHelper);
  note("・通常駒で強化済み", CardParting::IsGrownNormalCard);
  note("・保護されている", [](const MetaCardModel& card) { return card.IsProtect; });
  const CanvasAlert::Callback answered = CardParting::OnAnswer(std::move(callback));
  // Tested first, because an empty selection has no labels either and would otherwise reach the
  // plain confirmation.
  if (selection.empty()) {
    AlertsFactory::CreateCardBankDepositEmpty(answered);
  } else if (labels.empty()) {
    AlertsFactory::CreateCardBankDepositConfirm(answered);
  } else {
    AlertsFactory::CreateCardBankDepositStartWarningConfirm(labels, answered);
  }
}

MetaCards GetDepositCheckableAllCardList(const MetaCards& candidates, const IDeckStore& store) {
  return CardParting::SpareCards(candidates, store, candidates.size());
}

void StartDepositTask(const MetaCards& cards, const IDeckStore& store, CardBankCallback callback) {
  // One objectionable card stops the whole list: nothing is sent, and the callback gets two nulls
  // once the refusal is closed.
  if (const auto [reason, card] = CardParting::FirstObjection(cards, store); card)
    return ShowDepositRefusal(reason, *card, store, ThenReport(callback));
  // The callback is copied into both arguments; moving it into one could leave the other empty, as
  // their order of evaluation is not fixed.
  SendToBank(Deposit(cards, callback), callback);
}

}  // namespace CardBankDepositOperator

namespace CardBankWithdrawOperator {
namespace {

Task<> Withdraw(MetaCard card, int count, CardBankCallback callback) {
  const InputLock lock;
  const CardBankResultModel result = co_await CardBankAPIRepository::Withdraw(card->Id, count);
  TakeBankCount(*card);
  AlertsFactory::CreateCardBankWithdrawComplete(card->Name_JP, count, ThenReport(callback, result));
}

}  // namespace

// The bank's limit is tested before the box's room, and normal and reinforce cards are each held
// against the full MaxBoxSlot. With 100 slots, 95 taken and 20 in the bank, 5 is OK, 6 gives
// MAX_SELECTED and 21 gives CARD_CAPACITY_OVER.
CardDisableReason GetCardDisableReason(const MetaCardModel& card, int count, int bankCount) {
  if (count < 1 || count > bankCount) return CardDisableReason::CARD_CAPACITY_OVER;
  const LoginUserModel& user = UserManager::Instance().User();
  const int held = CardParting::IsNormalCard(card) ? user.CurrentNormalCard : user.CurrentReinforceCard;
  return count > user.MaxBoxSlot - held ? CardDisableReason::MAX_SELECTED : CardDisableReason::OK;
}

// Only asks for the number; OnCount passes what was entered to StartWithdraw, which does the
// checking.
void StartWithdrawTask(const MetaCard& card, int bankCount, CardBankCallback callback) {
  AlertsFactory::CreateCardBankWithdrawConfirm(card->Name_JP, bankCount,
                                               OnCount(card, bankCount, std::move(callback), StartWithdraw));
}

void StartWithdraw(const MetaCard& card, int count, int bankCount, CardBankCallback callback) {
  // Reads the user's box counts at this moment, after the question was answered, not when it was
  // opened.
  const CardDisableReason reason = GetCardDisableReason(*card, count, bankCount);
  const LoginUserModel& user = UserManager::Instance().User();
  if (reason == CardDisableReason::OK) {
    SendToBank(Withdraw(card, count, callback), callback);
  } else if (reason == CardDisableReason::MAX_SELECTED) {
    AlertsFactory::CreateCardBankWithdrawCardBoxCapacityError(CardParting::IsNormalCard(*card), user.CurrentNormalCard,
                                                              user.CurrentReinforceCard, user.MaxBoxSlot,
                                                              ThenReport(callback));
  } else {
    AlertsFactory::CreateCardBankWithdrawInputCountOver(ThenReport(callback));
  }
}

}  // namespace CardBankWithdrawOperator

namespace CardBankSaleOperator {
namespace {

Task<> SellCopies(MetaCard card, int count, CardBankCallback callback) {
  const InputLock lock;
  Task<CardBankResultModel> asking = CardBankAPIRepository::Sale({{card->Id, count}});
  const CardBankResultModel result = co_await asking;
  TakeBankCount(*card);
  // Shows totals, not unit prices: 3 copies at a SalePrice of 50 appear as 150, and the coins are
  // multiplied likewise.
  AlertsFactory::CreateCardBankSaleComplete(card->Name_JP, count, count * card->SalePrice,
                                            count * card->SaleReverseCoin, ThenReport(callback, result));
}

}  // namespace

// With 4 copies in the bank, 1 to 4 are OK; 0 and 5 are refused.
CardDisableReason GetCardDisableReason(int count, int bankCount) {
  return count < 1 || count > bankCount ? CardDisableReason::CARD_CAPACITY_OVER : CardDisableReason::OK;
}

void StartSaleTask(const MetaCard& card, int bankCount, CardBankCallback callback) {
  AlertsFactory::CreateCardBankSaleInput(card->Name_JP, bankCount, card->SalePrice, card->SaleReverseCoin,
                                         OnCount(card, bankCount, std::move(callback), ConfirmSale));
}

// The second of two questions: a count out of range ends here, before any confirmation. No request
// exists until the player agrees, since SellCopies is called inside the answer.
void ConfirmSale(const MetaCard& card, int count, int bankCount, CardBankCallback callback) {
  if (GetCardDisableReason(count, bankCount) != CardDisableReason::OK) {
    AlertsFactory::CreateCardBankSaleInputCountOver(ThenReport(callback));
    return;
  }
  const auto answered = [card, count, callback](bool isAgreed) {
    isAgreed ? SendToBank(SellCopies(card, count, callback), callback) : ThenReport(callback)();
  };
  AlertsFactory::CreateCardBankSaleConfirm(card->Name_JP, count, count * card->SalePrice, count * card->SaleReverseCoin,
                                           CardParting::OnAnswer(answered));
}

}  // namespace CardBankSaleOperator
}  // namespace game

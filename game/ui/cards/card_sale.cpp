/*
 * Checks whether cards can be sold, asks the player, sends the sale and reports the proceeds. A
 * sale passes from the refusal check to the confirmation, and on agreement to a coroutine run by
 * CardParting::Send. Once the server has answered, the cards leave the UserManager, then the
 * success callback runs, then the proceeds are shown. Failures skip these steps and end in the
 * error callback.
 */
#include "game/ui/cards/card_sale.h"

#include "game/models/decks/deck_store.h"
#include "game/services/app/application_lock.h"
#include "game/services/data/paying.h"
#include "game/services/data/user_manager.h"
#include "game/services/server/endpoints.h"
#include "game/ui/alerts/card_alerts.h"
#include "game/ui/cards/card_parting.h"

namespace game {
namespace SaleValidator {
namespace {

// Every rarity from A upwards counts, not A alone.
bool IsARankNormalCard(const MetaCardModel& card) {
  return card.RarityType() >= RarityType::A && CardParting::IsNormalCard(card);
}

// One line for each warning that applies; an empty text means that there is nothing to ask.
std::string SaleWarnings(const MetaCardModel& card, const IDeckStore& deckStore) {
  std::string text;
  if (const auto deck = deckStore.FirstDeckNameContainingCard(card)) text += *deck + "で使用中です。\n";
  if (CardParting::IsHelper(card)) text += "助っ人駒に指定中です。\n";
  if (card.HPPlus > 0 || card.AttackPlus > 0) text += "この駒にはプラス値が付与されています。\n";
  return text;
}

}  // namespace

CardDisableReason GetDisableReason(const MetaCard& targetCard, const MetaCards& selectedSaleCards,
                                   const IDeckStore& deckStore) {
  // Tested here because ReasonToStay does not look at protection.
  if (targetCard->IsProtect) return CardDisableReason::PROTECTED;
  const CardDisableReason reason = CardParting::ReasonToStay(targetCard, selectedSaleCards, deckStore);
  // The target is not yet among the selected: with 998 picked it can still join as number 999,
  // with 999 picked it cannot. A reason that lies in the card itself takes precedence over the
  // limit.
  const bool isOneTooMany = reason == CardDisableReason::OK && std::ssize(selectedSaleCards) >= MAX_SALE_COUNT;
  return isOneTooMany ? CardDisableReason::MAX_SELECTED : reason;
}

void ShowDisableSaleCheckAlertIfRequired(const MetaCard& targetCard, const MetaCards& selectedSaleCards,
                                         const IDeckStore& deckStore, bool useConfirm, Answer callback) {
  const CardDisableReason reason = GetDisableReason(targetCard, selectedSaleCards, deckStore);
  // Each reason that GetDisableReason can give has its own alert below, so the caller gets its
  // false once that alert closes.
  if (reason != CardDisableReason::OK)
    return ShowDisableReasonAlert(reason, *targetCard, deckStore, [callback] { callback(false); });
  const std::string warnings = useConfirm ? SaleWarnings(*targetCard, deckStore) : "";
  // With no warning the callback runs at once, before this function returns.
  if (warnings.empty()) return callback(true);
  AlertsFactory::CreateSaleCardStateCheck(warnings, CardParting::OnAnswer(std::move(callback)));
}

void ShowDisableReasonAlert(CardDisableReason reason, const MetaCardModel& targetCard, const IDeckStore& deckStore,
                            std::function<void()> closeCallback) {
  // Takes whatever arguments an alert passes and ignores them, so that one closure fits all the
  // alerts below.
  const auto closed = [closeCallback = std::move(closeCallback)](auto&&...) {
    if (closeCallback) closeCallback();
  };
  switch (reason) {
    case CardDisableReason::PROTECTED:
      AlertsFactory::CreateCantSaleForProtect(closed);
      break;
    case CardDisableReason::DECK:
      AlertsFactory::CreateCantSaleForCreateDeck(closed);
      break;
    case CardDisableReason::LEADER:
      AlertsFactory::CreateCantSaleForUsingLeaderCard(deckStore.FirstDeckNameContainingLeader(targetCard).value_or(""),
                                                      closed);
      break;
    case CardDisableReason::FAVORITE:
      AlertsFactory::CreateCantSaleForFavoriteCard(closed);
      break;
    case CardDisableReason::MAX_SELECTED:
      AlertsFactory::CreateCantSaleForTooMany(MAX_SALE_COUNT, closed);
      break;
    // No alert means no closing either: closeCallback is not run for these reasons.
    default:
      break;
  }
}

void ConfirmSaleCardAlert(const MetaCardModel& card, Answer callback) {
  // The rarity is worked out now because the card is a mere reference, which may be gone when the
  // player answers. A rare card needs two agreements: a no to the first question is passed on
  // directly, a yes leads to the second, whose answer counts.
  const auto answered = [isRare = IsARankNormalCard(card), callback = std::move(callback)](bool isAgreed) {
    if (!isAgreed || !isRare) return callback(isAgreed);
    AlertsFactory::CreateSaleOverARankNormalCard(CardParting::OnAnswer(callback));
  };
  AlertsFactory::CreateSaleCardConfirm(card.Name_JP, card.SalePrice, card.SaleReverseCoin,
                                       CardParting::OnAnswer(answered));
}

void ConfirmSaleCardsAlert(const MetaCards& list, Answer callback) {
  // The empty list is tested first, since ContainARankNormalCards is false for it and it would
  // otherwise get the ordinary question.
  const auto ask = list.empty()                    ? AlertsFactory::CreateCantSaleForEmpty
                   : ContainARankNormalCards(list) ? AlertsFactory::CreateIncludeARankNormalCardsSale
                                                   : AlertsFactory::CreateSaleCard;
  ask(CardParting::OnAnswer(std::move(callback)));
}

bool ContainARankNormalCards(const MetaCards& cards) {
  return std::ranges::any_of(cards, [](const MetaCard& card) { return IsARankNormalCard(*card); });
}

MetaCards GetSaleCheckableAllCardList(const MetaCards& allCards, const IDeckStore& deckStore) {
  return CardParting::SpareCards(allCards, deckStore, MAX_SALE_COUNT);
}

}  // namespace SaleValidator

namespace CardSaleDelegate {
namespace {

// True: the player has been told why.
bool RefuseSale(const MetaCards& list, const IDeckStore& deckStore) {
  CardParting::Objection objection = CardParting::FirstObjection(list, deckStore);
  // FirstObjection ignores protection, so it is looked up here and replaces any other objection.
  // The projection works through the card pointers, as std::invoke dereferences them.
  if (const auto kept = std::ranges::find(list, true, &MetaCardModel::IsProtect); kept != list.end())
    objection = {CardDisableReason::PROTECTED, *kept};
  // A null Card is the sign that nothing objects.
  if (!objection.Card) return false;
  SaleValidator::ShowDisableReasonAlert(objection.Reason, *objection.Card, deckStore, nullptr);
  return true;
}

// Taken by value, so that the list and the callbacks live in the coroutine while it waits for the
// server.
Task<> SaleCards(MetaCards list, Callbacks callbacks) {
  // Held until the coroutine ends, whether by finishing or by an exception.
  const InputLock lock;
  const auto read = [](const JsonNode& data) { return ImmutableDistRewardsModel(data, CurrentRewardReader()); };
  // A refusal is thrown from here, so the cards stay in the UserManager and no success is
  // reported.
  const ImmutableDistRewardsModel rewards = co_await SendPaying(Endpoints::CardBoxSaleAPI(UqIdsOf(list)), read);
  UserManager::Instance().RemoveCards(list);
  if (callbacks.success) callbacks.success(rewards);
  TellProceeds(static_cast<int>(list.size()), rewards, std::move(callbacks.successClose));
}

SaleValidator::Answer SellIfAgreed(MetaCards list, Callbacks callbacks) {
  // The captures are const inside the lambda, so the sale gets copies and callbacks.error can
  // still be read beside them.
  return [list = std::move(list), callbacks = std::move(callbacks)](bool isAgreed) {
    if (isAgreed) CardParting::Send(SaleCards(list, callbacks), callbacks.error);
  };
}

}  // namespace

// The rules are checked before the question and not again when the player agrees.
void ComfirmSaleCard(const MetaCard& card, const IDeckStore& deckStore, Callbacks callbacks) {
  if (!RefuseSale({card}, deckStore))
    SaleValidator::ConfirmSaleCardAlert(*card, SellIfAgreed({card}, std::move(callbacks)));
}

void ComfirmSaleCards(const MetaCards& list, const IDeckStore& deckStore, Callbacks callbacks) {
  if (!RefuseSale(list, deckStore))
    SaleValidator::ConfirmSaleCardsAlert(list, SellIfAgreed(list, std::move(callbacks)));
}

void TellProceeds(int count, const ImmutableDistRewardsModel& rewards, std::function<void()> closed) {
  // A missing change counts as no gain. Otherwise the gain is a difference: 1200 before and 1500
  // after shows 300.
  const auto gain = [](const ImmutableDistRewardsModel::Change& change) {
    return change ? change->After - change->Before : 0;
  };
  AlertsFactory::CreateSaleCardCompleted(count, gain(rewards.Gold), gain(rewards.ReverseCoin),
                                         [closed = std::move(closed)](auto&&...) {
                                           if (closed) closed();
                                         });
}

}  // namespace CardSaleDelegate
}  // namespace game

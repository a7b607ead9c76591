/*
 * Decides which cards may leave the box and sees a server request for it through to the end. The
 * checks combine the deck store, which knows whether a normal deck can still be made, with the
 * user's favourites and helpers. A request that the server refuses marks the possessions as
 * doubtful, tells the player, settles the possessions and then calls the caller, in that order.
 */
#include "game/ui/cards/card_parting.h"

#include "game/definitions/cards/card_type_info.h"
#include "game/models/decks/deck_store.h"
#include "game/services/data/user_manager.h"
#include "game/ui/frame/notices.h"

namespace game::CardParting {
namespace {

CardDisableReason OwnReasonToStay(const MetaCardModel& card, const IDeckStore& store) {
  if (store.IsUsingLeaderCard(card)) return CardDisableReason::LEADER;
  return UserManager::Instance().User().Favorite.IsExist(card) ? CardDisableReason::FAVORITE : CardDisableReason::OK;
}

// Gives the error, once the player has read it.
Task<std::optional<APIError>> Attempt(Task<> request) {
  // Carried out of the handler in a variable, because co_await is not allowed inside a catch
  // block. Exceptions of other types pass through.
  std::optional<APIError> error;
  try {
    co_await request;
    co_return error;
  } catch (const APIErrorException& refusal) {
    error = refusal.APIError;
  }
  UserManager::Instance().DoubtPossessions();
  co_await TellAPIError(*error);
  co_return error;
}

Task<> SeeThrough(Task<> request, std::function<void(const APIError&)> failed) {
  const std::optional<APIError> error = co_await Attempt(std::move(request));
  if (!error) co_return;
  co_await SettlePossessions();
  if (failed) failed(*error);
}

}  // namespace

bool IsNormalCard(const MetaCardModel& card) {
  return CardTypeInfoList::Instance().IsNormalCardType(card.CardType);
}

bool IsGrownNormalCard(const MetaCardModel& card) {
  return card.IsPowerUp() && IsNormalCard(card);
}

bool IsHelper(const MetaCardModel& card) {
  return UserManager::Instance().User().Helper->IsExist(card);
}

// The deck is judged for all the cards together, but leader and favourite for this card alone.
CardDisableReason ReasonToStay(const MetaCard& card, const MetaCards& others, const IDeckStore& store) {
  MetaCards leaving;
  leaving.reserve(others.size() + 1);
  leaving = others;
  leaving.push_back(card);
  return store.IsCreatableNormalDeck(leaving) ? OwnReasonToStay(*card, store) : CardDisableReason::DECK;
}

// A broken deck is the fault of the whole list, so it is tested first and blamed on the last card.
// An empty list gives OK and a null Card.
Objection FirstObjection(const MetaCards& cards, const IDeckStore& store) {
  if (!cards.empty() && !store.IsCreatableNormalDeck(cards)) return {CardDisableReason::DECK, cards.back()};
  for (const MetaCard& card : cards)
    if (const CardDisableReason reason = OwnReasonToStay(*card, store); reason != CardDisableReason::OK)
      return {reason, card};
  return {};
}

MetaCards SpareCards(const MetaCards& cards, const IDeckStore& store, std::size_t most) {
  const FavoriteSelectionModel& favorites = UserManager::Instance().User().Favorite;
  MetaCards spare;
  for (const MetaCard& card : cards) {
    if (spare.size() == most) break;
    const bool isKept = card->IsProtect || IsGrownNormalCard(*card) || favorites.IsExist(*card) || IsHelper(*card) ||
                        store.ContainsCardInDeck(card->UqId);
    if (!isKept) spare.push_back(card);
  }
  // All or nothing: a selection that breaks the deck is dropped whole, not shortened until it
  // fits.
  return store.IsCreatableNormalDeck(spare) ? spare : MetaCards();
}

// Both arguments move into the coroutine, which therefore outlives this call.
void Send(Task<> request, std::function<void(const APIError&)> failed) {
  Forget(SeeThrough(std::move(request), std::move(failed)));
}

}  // namespace game::CardParting

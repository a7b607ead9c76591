// What selling and depositing have in common: the cards that must stay, and a request whose answer changes the box.
#pragma once

#include <functional>

#include "engine/run/task.h"
#include "game/definitions/cards/meta_card.h"
#include "game/definitions/decks/deck_reasons.h"
#include "game/ui/alerts/alert.h"

namespace game {

class IDeckStore;
struct APIError;

namespace CardParting {

bool IsNormalCard(const MetaCardModel& card);
bool IsGrownNormalCard(const MetaCardModel& card);
bool IsHelper(const MetaCardModel& card);

// DECK, LEADER or FAVORITE when the card cannot leave the box together with the others; else OK.
CardDisableReason ReasonToStay(const MetaCard& card, const MetaCards& others, const IDeckStore& store);

struct Objection {
  CardDisableReason Reason = CardDisableReason::OK;
  MetaCard Card{};
};
Objection FirstObjection(const MetaCards& cards, const IDeckStore& store);  // the same for a whole list

// The first cards that nothing holds and nobody would miss; none if the rest would make no deck.
MetaCards SpareCards(const MetaCards& cards, const IDeckStore& store, std::size_t most);

// For an alert that asks: only its positive button agrees.
inline CanvasAlert::Callback OnAnswer(std::function<void(bool isAgreed)> answer) {
  return [answer = std::move(answer)](const CanvasAlert&, int index) { answer(index == AlertIndex::POSITIVE); };
}

// Runs the task, which has locked and asks the server, to its end. When it fails the lock ends and the player is told.
// The server may have done it all the same, or know the box otherwise: so the cards are fetched anew before `failed`,
// and the store that a screen holds is dirty from then on.
void Send(Task<> request, std::function<void(const APIError&)> failed);

}  // namespace CardParting
}  // namespace game

// Why a card cannot be spent, as the player is told when he picks it, and once more before it is sent.
#pragma once

#include "game/definitions/cards/meta_card.h"
#include "game/definitions/decks/deck_reasons.h"

namespace game {

class IDeckStore;

enum class SpentFor { POWER_UP, EVOLUTION };

// Nothing for a reason that has no alert. `most` is how many can be picked.
void TellWhyItStays(SpentFor purpose, CardDisableReason reason, const MetaCardModel& card, const IDeckStore& deckStore,
                    int most = 0);
// A picked card may have become a leader, a favourite or part of the last deck since. True: the player has been told.
bool RefuseToSpend(SpentFor purpose, const MetaCards& materials, const IDeckStore& deckStore);

}  // namespace game

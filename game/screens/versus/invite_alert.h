// Asks whether the player accepts an invitation, and shows who sends it.
#pragma once

#include "game/definitions/decks/deck_kinds.h"
#include "game/models/online/pvp_opponent.h"
#include "game/ui/alerts/alert.h"

namespace game::PvPInviteConfirmAlert {

// The screen is dimmed at once, and as before when the task fails or is dropped. The end of the countdown answers no.
Task<Handle<Alert>> CreateAsync(PvPOpponentPtr opponent, int timeoutSeconds, DeckKind deckKind);

}  // namespace game::PvPInviteConfirmAlert

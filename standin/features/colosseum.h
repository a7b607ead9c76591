// What other features ask of the colosseums.
#pragma once

#include "standin/settling.h"

namespace standin {

void AddColosseum(Call& call, JsonNode json);  // as the player sees it, for the versus menu
// Refuses a battle outside of its days and, in one for pairs, of whoever has no partner.
void RequireColosseum(Call& call);
// Adds to the answer what the battle has changed; nothing where the id is empty.
void RecordColosseumBattle(Call& call, std::string_view colosseumId, bool hasWon, JsonNode& answer);

// A partner, or the end, completes challenges while nobody looks.
void AddDueChallenges(Call& call, std::vector<Due>& due);
void TellOfPartners(Call& call, JsonNode& answer);  // once, for the home: who invites, agrees or leaves, and his tags

// Whether he is the caller's partner in that colosseum, if it is one for pairs.
bool IsPartner(Call& call, std::string_view colosseumId, std::int64_t id);

// --- The cards that he has borrowed from his partner. Their unique ids tell it, as in his decks.
JsonNode BorrowedCards(Records& call, std::int64_t playerId);
JsonNode WithBorrowedCards(Records& call, std::int64_t ownerId, JsonNode deck);  // in full, and those that he has now
void RequirePartnerFor(Call& call, std::string_view uqId);  // refuses a card whose lender has left him

}  // namespace standin

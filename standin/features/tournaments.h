// What other features ask of the tournaments that players run for each other.
#pragma once

#include "standin/call.h"

namespace standin {

void RequireTournament(Call& call);   // refuses a search outside of its battles, and who does not take part
JsonNode TournamentRule(Call& call);  // of its decks, as answers tell it
// Adds to the answer what the battle has changed in that tournament; nothing without an id.
void RecordTournamentBattle(Call& call, std::string_view tournamentId, bool hasWon, JsonNode& answer);
JsonNode TournamentStandingOf(Call& call, std::int64_t playerId);  // in the one that the request names, before a battle

enum class TournamentPhase { HELD, OVER };
// Those with the closest fights, with "climax_score".
JsonNode TournamentsJson(Call& call, TournamentPhase phase, std::size_t most);

// --- What somebody does in them grows his tags, and counts for this month's standing.
// "battles", "wins", "points", "podiums", "held", or the length of a "streak"
void CountTournamentDeed(Records& records, std::int64_t playerId, const std::string& deed, int count);
void GiveTournamentTags(Call& call);  // which the caller has earned

}  // namespace standin

// What other features ask of the tournaments that players run for each other.
#pragma once

#include "standin/call.h"

namespace standin {

// Refuses a search outside of its battles, who does not take part, and who has fought all of his.
void RequireTournament(Call& call);
JsonNode TournamentRule(Call& call);  // of its decks, as answers tell it
// Who of the lists takes part in the one that the request names, and is next to fight; 0: nobody.
std::int64_t TournamentRival(Call& call, std::int64_t turn);
// Adds to the answer what the battle has changed in that tournament; nothing without an id.
void RecordTournamentBattle(Call& call, std::string_view tournamentId, std::int64_t opponent, bool hasWon,
                            JsonNode& answer);
JsonNode TournamentStandingOf(Call& call, std::int64_t playerId);  // in the one that the request names, before a battle

enum class TournamentPhase { HELD, OVER };
// Those with the closest fights, with "climax_score".
JsonNode TournamentsJson(Call& call, TournamentPhase phase, std::size_t most);

// --- What somebody does in them grows his tags, and counts for this month's standing.
// "battles", "wins", "points", "podiums", "held", or the length of a "streak"
void CountTournamentDeed(Records& records, std::int64_t playerId, const std::string& deed, int count);
void GiveTournamentTags(Call& call);  // which the caller has earned

}  // namespace standin

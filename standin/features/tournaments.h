// What other features ask of the tournaments that players run for each other.
#pragma once

#include "standin/call.h"

namespace standin {

// Refuses a search outside of its battles, who does not take part, and who has fought all of his.
void RequireTournament(Call& call);
JsonNode TournamentRule(Call& call);  // of its decks, as answers tell it
// Who of the lists takes part in the one that the request names, and is next to fight; 0: nobody.
std::int64_t TournamentRival(Call& call, std::int64_t turn);
JsonNode TournamentStandingOf(Call& call, std::int64_t playerId);  // in the one that the request names, before a battle
// Notes how both stand as their battle begins: what a victory brings follows from that, however late it is told.
void BeginTournamentBattle(Call& call, std::string_view tournamentId, std::int64_t owner, std::int64_t opponent);
// Adds to the answer what the battle has changed in that tournament; nothing without an id.
void RecordTournamentBattle(Call& call, std::string_view tournamentId, std::int64_t opponent, bool hasWon,
                            JsonNode& answer);
void TellTournamentNews(Call& call, JsonNode& info);  // for the home, which tells each once

enum class TournamentPhase { HELD, OVER };
// Those with the closest fights, with "climax_score".
JsonNode TournamentsJson(Call& call, TournamentPhase phase, std::size_t most);

// --- What somebody does in them grows his tags, which he has at once, and counts for this month's standing.
// "battles", "wins", "points", "podiums", "held", or the length of a "streak"
using TournamentDeeds = std::vector<std::pair<const char*, int>>;
void CountTournamentDeeds(Call& call, std::int64_t playerId, const TournamentDeeds& done);

struct Due;
void AddDueTournaments(Call& call, std::vector<Due>& due);  // for settling.cpp

}  // namespace standin

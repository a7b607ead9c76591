// What happens in a tournament, by itself or through its players, and who hears of it.
#pragma once

#include "standin/features/tournament.h"

namespace standin {

// What TellTournamentNews tells, for a poll. That has no transaction: one that comes again at once gets the same again.
void TellTournamentNewsToPoll(Call& call, JsonNode& answer);
JsonNode TournamentMessage(std::string_view status, std::string_view text, std::string_view tournamentId = {});
std::string WhyCancelled(const Tournament& tournament);

// Whoever calls these stores it.
void InviteTo(Call& call, Tournament& tournament, const std::vector<std::int64_t>& friends);  // each once
void Leave(Call& call, Tournament& tournament, std::int64_t player);                          // with his stake
// Everybody has his stake back. All but `exceptFor`, who knows, are told.
void CallOff(Call& call, Tournament& tournament, const char* why, std::int64_t exceptFor = 0);
void BeginBattles(Call& call, Tournament& tournament, std::int64_t exceptFor = 0);
void CountTheBest(Call& call, Tournament& tournament);  // as soon as the ranking is known, each once

}  // namespace standin

// What other features ask of the championship.
#pragma once

#include "standin/call.h"
#include "standin/standings.h"

namespace standin {

JsonNode ChampionshipSeason(Call& call);  // the present one, with its terms
JsonNode NextChampionshipSeason(Call& call);
// A deed of the caller, with which he may qualify.
void CountForChampionship(Call& call, std::string_view deed, std::int64_t times);
void TellChampionship(Call& call, JsonNode& answer);  // for the home: its times, and once how he has finished
void EnterChampionship(Call& call);                   // a newcomer, as championship_beginning.json says
// Refuses battles outside of it, who has not qualified, and who has fought all of his.
void RequireRound(Call& call, std::string_view round);
// Adds to the answer what the battle has changed; nothing for one that belongs to no round.
void RecordChampionshipBattle(Call& call, std::string_view type, int deckNo, bool hasWon, JsonNode& answer);

// Before a battle: "ranking", "continuous_win_cnt", and for the series of the third round "game_continuous_win_cnt".
JsonNode ChampionshipStandingOf(Records& call, std::int64_t playerId);
Honours ChampionshipHonoursOf(Records& call, std::int64_t playerId);
// Gives what the result of the series tells of it.
JsonNode CountChampionshipSeries(Records& call, std::int64_t playerId, bool hasWon);

}  // namespace standin

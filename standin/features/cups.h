// What other features ask of the cup.
#pragma once

#include "standin/call.h"
#include "standin/standings.h"

namespace standin {

void AddCup(Call& call, JsonNode json);          // as the player sees it, for the versus menu
void RequireCup(Call& call);                     // refuses a search outside of its battles
void TellLastCup(Call& call, JsonNode& answer);  // once, when its results are out
// Adds to the answer what the battle has changed; nothing for one of another type than CP.
void RecordCupBattle(Call& call, std::string_view type, bool hasWon, JsonNode& answer);

JsonNode CupStandingOf(Records& call, std::int64_t playerId);  // before a battle: "ranking" and "continuous_win_cnt"
Honours CupHonoursOf(Records& call, std::int64_t playerId);

}  // namespace standin

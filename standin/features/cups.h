// What other features ask of the cup.
#pragma once

#include "standin/call.h"
#include "standin/rivals.h"

namespace standin {

void AddCup(Call& call, JsonNode json);          // as the player sees it, for the versus menu
void RequireCup(Call& call);                     // refuses a search outside of its battles
void TellLastCup(Call& call, JsonNode& answer);  // once, when its results are out
// Adds to the answer what the battle has changed; nothing for one of another type than CP.
void RecordCupBattle(Call& call, std::string_view type, bool hasWon, JsonNode& answer);

// --- For every mode in which battles bring points

// In a standing of "point", "battles", "wins" and "streak". Gives what the answer tells of it.
JsonNode CountForPoints(JsonNode standing, bool hasWon);
// The caller and the others by their points, with their places; he is there once he has any battles.
struct PointRace {
  int base = 0;  // what the weakest of the others has
  bool takesPart = false;
  int point = 0;

  int PointsOf(const Rival& rival) const;
  int Place(const Call& call) const;  // 0: he does not take part
  JsonNode Ranking(Call& call, bool onlyFriends) const;
};

}  // namespace standin

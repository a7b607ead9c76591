// What other features ask of the royal battle.
#pragma once

#include "game/definitions/decks/deck_kinds.h"
#include "standin/call.h"
#include "standin/standings.h"

namespace standin {

void AddRoyalBattle(Call& call, JsonNode json);          // the present term, for the versus menu
void EnterRoyalBattle(Call& call);                       // a newcomer, as royal_battle_beginning.json says
void RequireRoyalBattle(Call& call);                     // refuses a series outside of the day's hours
void TellLastRoyalBattle(Call& call, JsonNode& answer);  // once, when its results are out

std::string RoyalModeOf(Call& call);                                      // of this day: "BO1" or "BO3"
JsonNode RoyalCorrectionsOf(const Records& call, std::string_view mode);  // one for each game of that mode
JsonNode RoyalStandingOf(Records& call, std::int64_t playerId);           // as an opponent and the menu are told of it

Honours RoyalHonoursOf(Records& call, std::int64_t playerId);

// A registered game, whose answer tells the challenges it has cleared.
void RecordRoyalGame(Call& call, std::string_view pvpType, bool hasWon, JsonNode& answer);

// A series that the caller has finished, with those of its games that somebody has won.
struct RoyalSeries {
  struct Game {
    game::DeckType deck;  // his own
    bool hasWon;
  };
  std::string mode;
  bool hasWon;
  bool isDecidedByGames;  // its last game's registration has counted it for the challenges
  std::vector<Game> games;
  int opponentRating;
};
JsonNode RecordRoyalSeries(Call& call, const RoyalSeries& series);  // gives "royal_battle" of its result

}  // namespace standin

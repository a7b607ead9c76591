// Legal decks that fight each other: which of them, and which cards, win too often.
#pragma once

namespace game {

class CardGeneratorFacade;

struct LeagueRules {
  int decks;
  int seed, rounds, threads;  // in each round every deck fights once
  bool isWhole = true;        // tells of all cards, and not only of the best and the worst
};

// The decks are built by chance, yet as a player would: around a few skills, and with all the cost that they may have.
// All cards are fully grown.
void PrintLeague(const CardGeneratorFacade& cards, const LeagueRules& rules);

}  // namespace game

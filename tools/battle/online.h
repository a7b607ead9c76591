// How whoever plays online fares against the computer's players.
#pragma once

namespace game {

class CardGeneratorFacade;

struct OnlineTrials {
  int seed, players, threads;
};

// A line for his first ten battles, and for ten after each of some stretches of days.
void PrintOddsOnline(const CardGeneratorFacade& cards, const OnlineTrials& trials);

}  // namespace game

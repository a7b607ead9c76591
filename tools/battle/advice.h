// How the deck that is recommended to somebody fares against others that his cards allow.
#pragma once

namespace game {

class CardGeneratorFacade;

struct AdviceTrials {
  int seed, boxes, threads;
};

// A line for each of some days.
void PrintOddsOfAdvice(const CardGeneratorFacade& cards, const AdviceTrials& trials);

}  // namespace game

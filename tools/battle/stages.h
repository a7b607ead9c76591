// How hard the stages of content/world are for whoever comes to them.
#pragma once

#include <string>

#include "game/base/names.h"

namespace game {

class CardGeneratorFacade;

struct StageTrials {
  std::string prefix;  // of the stages' ids, or "all"
  int seed, games, threads;
  std::string deck{};  // of content/world/progress.txt; empty: the one that fits each stage
};

// A line for each stage. Raises std::invalid_argument when no stage or deck is meant.
void PrintOddsOfStages(const CardGeneratorFacade& cards, const StageTrials& trials);

}  // namespace game

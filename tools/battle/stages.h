// How hard the stages of content/world are for a new player.
#pragma once

#include <functional>
#include <string>

#include "game/battle/fwd.h"

namespace game {

class CardGeneratorFacade;

struct StageTrials {
  std::string prefix;  // of the stages' ids, or "all"
  int seed, games, jobs;
  std::function<bool(GameMaster& game, int seed)> playsAndWins;  // one wave, to its end
};

// A line for each stage, a column for each of his decks. Raises std::invalid_argument when no stage is meant.
void PrintWinRatesOfStages(const CardGeneratorFacade& cards, const StageTrials& trials);

}  // namespace game

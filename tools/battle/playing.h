// Battles that nobody watches, and who chooses in them.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "game/battle/board/battle.h"
#include "game/battle/fwd.h"
#include "game/battle/opponent/advanced_game_ai.h"

namespace game {

class CardGeneratorFacade;

// What is left to chance in the battle of that seed, each use by itself. Neighbouring seeds of LegacyRandom begin
// nearly alike: without this, a few hundred battles in a row are no fair sample.
int ChanceSeed(int seed, int use);

// How each side chooses. Without data it does so like the computer opponent of the first stages, else as the service
// that scores moves lets it.
struct Minds {
  AIInfo player, enemy;
};
AIInfo Mind(int from = 99);  // one of the moves behind so many percent, as quests.txt has it: 99 is the best one

struct Outcome {
  bool isFinished = false;
  bool isPlayersWin = false;
  BattleEndReason reason = BattleEndReason::UNKNOWN;
  int turns = 0;
  int hpLeft = 0;  // of the winner
};

// To the end, from wherever the battle stands. The seed decides what the minds leave to chance.
Outcome PlayOn(GameMaster& game, int seed, const Minds& minds);

// A whole battle of two decks on the plain board, the leaders first. Odd seeds the player begins.
struct CardAtLevel {
  std::string cardId;
  int level;
};
using DeckAtLevels = std::vector<CardAtLevel>;
Outcome Duel(const CardGeneratorFacade& cards, const DeckAtLevels& player, const DeckAtLevels& enemy, int seed,
             const Minds& minds);

// Calls `play` with 0 to count - 1, on so many threads.
void PlayInParallel(int threads, int count, const std::function<void(int game)>& play);

}  // namespace game

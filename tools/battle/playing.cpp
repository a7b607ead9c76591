#include "tools/battle/playing.h"

#include <atomic>
#include <random>

#include "engine/run/workers.h"
#include "game/base/numbers/legacy_random.h"
#include "game/battle/board/board.h"
#include "game/battle/board/game_master.h"
#include "game/battle/opponent/battle_simulator.h"
#include "game/battle/opponent/legacy_ai_worker.h"
#include "game/battle/setup/battle_deck.h"
#include "standin/move_scoring.h"

namespace game {
namespace {

Task<PlaceCommand> Choose(const GameMaster& battle, const AIInfo& mind, int seed) {
  LegacyRandom random(ChanceSeed(seed, battle.TurnCount));
  if (!mind.HasData() || random.Next(100) > mind.weight) co_return LegacyAIWorker(battle, false, random).DoWork();
  const std::vector<QValue> moves = AdvancedGameAI::GetQValues(standin::ScoreMoves(battle));
  co_return AdvancedGameAI::ToPlaceCommand(battle, moves, mind.rangeMin, mind.rangeMax, random);
}

}  // namespace

int ChanceSeed(int seed, int use) {
  std::seed_seq uses{seed, use};
  std::uint32_t mixed = 0;
  uses.generate(&mixed, &mixed + 1);
  return static_cast<int>(mixed >> 1);
}

AIInfo Mind(int from) {
  return {.composedID = "player", .weight = 99, .rangeMin = from, .rangeMax = 100};
}

Outcome PlayOn(GameMaster& game, int seed, const Minds& minds) {
  BattleSimulator simulator(game, true, [&](const GameMaster& current) {
    return Choose(current, current.IsPlayersTurn() ? minds.player : minds.enemy, seed);
  });
  simulator.Simulate();

  Outcome outcome;
  outcome.isFinished = simulator.Status() == SimulatorState::FINISH;
  outcome.isPlayersWin = simulator.Result() == BattleResult::WIN;
  outcome.reason =
      CheckEndOfGame(game.Board(), *game.PlayersDeck, *game.OpponentsDeck, game.HasPlayerInitiative).Reason;
  outcome.turns = game.TurnCount - 1;
  outcome.hpLeft = (outcome.isPlayersWin ? game.PlayersDeck : game.OpponentsDeck)->CurrentHP;
  return outcome;
}

void PlayInParallel(int threads, int count, const std::function<void(int game)>& play) {
  std::atomic<int> next = 0;
  Workers workers(threads);
  for (int thread = 0; thread < threads; ++thread) {
    workers.Run([&] {
      for (int game = next++; game < count; game = next++) play(game);
    });
  }
}

}  // namespace game

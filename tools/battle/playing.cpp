/*
 * Plays battles to their end without showing them, and repeats them exactly for the same seed.
 * Duel builds a battle from two decks and hands it to PlayOn, which lets Choose pick each move and
 * then reads the outcome from the final state. Whatever is left to chance takes its own seed from
 * ChanceSeed, so one use doesn't shift the numbers of another. PlayInParallel spreads many such
 * battles over threads.
 */
#include "tools/battle/playing.h"

#include <atomic>
#include <random>

#include "engine/base/number_text.h"
#include "engine/run/workers.h"
#include "game/base/numbers/legacy_random.h"
#include "game/battle/board/board.h"
#include "game/battle/board/game_master.h"
#include "game/battle/opponent/battle_simulator.h"
#include "game/battle/opponent/legacy_ai_worker.h"
#include "game/battle/setup/battle_deck.h"
#include "game/battle/setup/battle_environment.h"
#include "game/battle/setup/game_initiative.h"
#include "game/definitions/cards/card_generator.h"
#include "standin/move_scoring.h"

namespace game {
namespace {

// The generator is made anew from the turn's number, so a choice doesn't depend on how many
// numbers earlier turns drew. A roll above mind.weight goes to LegacyAIWorker: with a weight of
// 70, a roll of 71 does and one of 70 doesn't. Without data there is no roll at all.
Task<PlaceCommand> Choose(const GameMaster& battle, const AIInfo& mind, int seed) {
  LegacyRandom random(ChanceSeed(seed, battle.TurnCount));
  if (!mind.HasData() || random.Next(100) > mind.weight) co_return LegacyAIWorker(battle, false, random).DoWork();
  const std::vector<QValue> moves = AdvancedGameAI::GetQValues(standin::ScoreMoves(battle));
  co_return AdvancedGameAI::ToPlaceCommand(battle, moves, mind.rangeMin, mind.rangeMax, random);
}

// The deck must have a card, as the first one leads. The prefix keeps the ids of both sides apart.
std::shared_ptr<BattleDeck> Shuffled(const CardGeneratorFacade& generator, const DeckAtLevels& deck,
                                     const std::string& uqId, int seed) {
  BattleCardList cards;
  for (const auto& [cardId, level] : deck) {
    cards.push_back(generator.CreateBattleCard({.CardId = cardId,
                                                .UqId = uqId + NumberText(cards.size() + 1, 2),
                                                .Level = level,
                                                .SkillLevelPrimary = 1,
                                                .SkillLevelSecondary = 1}));
  }
  // Read before the cards are moved away.
  const std::string leader = cards.front()->UqId;
  auto shuffled = std::make_shared<BattleDeck>(1, leader, std::move(cards));
  // Before InitializeBackStage, so that the hand is set up from the shuffled deck.
  shuffled->Shuffle(nullptr, [random = LegacyRandom(seed)]() mutable { return random.Next(); });
  shuffled->InitializeBackStage();
  return shuffled;
}

}  // namespace

// Use 0 names the battle and -1 and -2 shuffle the decks in Duel, while Choose passes the turn's
// number; a new use needs a number of its own.
int ChanceSeed(int seed, int use) {
  std::seed_seq uses{seed, use};
  std::uint32_t mixed = 0;
  uses.generate(&mixed, &mixed + 1);
  // Drops one bit, so that the result fits an int and is not negative.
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
  // Anything other than a win counts as not won, and hpLeft is then the enemy's.
  outcome.isPlayersWin = simulator.Result() == BattleResult::WIN;
  outcome.reason =
      CheckEndOfGame(game.Board(), *game.PlayersDeck, *game.OpponentsDeck, game.HasPlayerInitiative).Reason;
  // TurnCount stands one beyond the turns told: 9 gives 8. It counts from the battle's beginning,
  // even if PlayOn took over later.
  outcome.turns = game.TurnCount - 1;
  outcome.hpLeft = (outcome.isPlayersWin ? game.PlayersDeck : game.OpponentsDeck)->CurrentHP;
  return outcome;
}

Outcome Duel(const CardGeneratorFacade& cards, const DeckAtLevels& player, const DeckAtLevels& enemy, int seed,
             const Minds& minds) {
  // Made once, by whichever thread comes first, and then shared unchanged by all battles.
  static const BattleEnvironment environment;
  static const auto constant = std::make_shared<const StandardBattleConstant>(environment);
  const auto battle = std::make_shared<Battle>();
  battle->Start(NumberText(ChanceSeed(seed, 0)), true);
  GameMaster game(battle, {constant, nullptr, nullptr, nullptr});
  game.Initialize(Shuffled(cards, player, "p", ChanceSeed(seed, -1)), Shuffled(cards, enemy, "e", ChanceSeed(seed, -2)),
                  GameBoardModel(JsonNode()));
  // The initiative comes before the regions, since BLACK is the side that begins.
  game.SetPlayerInitiative(seed % 2 != 0);
  game.SetDeckRegion();
  return PlayOn(game, seed, minds);
}

// Each number is handed out once, but in no fixed order, so `play` must bear being called from
// several threads at a time. `workers` is declared after `next` and thus destroyed before it, as
// its tasks refer to `next`.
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

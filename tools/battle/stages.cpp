#include "tools/battle/stages.h"

#include <atomic>
#include <cstdio>

#include "engine/run/workers.h"
#include "game/base/numbers/legacy_random.h"
#include "game/battle/board/battle.h"
#include "game/battle/board/board.h"
#include "game/battle/board/game_master.h"
#include "game/battle/setup/battle_context.h"
#include "game/battle/setup/game_initiative.h"
#include "game/battle/setup/gimmic.h"
#include "standin/quests.h"
#include "tools/folders.h"

namespace game {
namespace {

// As the game prepares a battle from the server's answers.
void RegisterStage(BattleContext& context, const CardGeneratorFacade& cards, const JsonNode& deck,
                   const JsonNode& enemy, int seed) {
  const JsonNode& waves = enemy["enemy_deck"];
  BattleCardList own;
  for (const JsonNode& card : deck["deck_card"].Items()) own.push_back(cards.CreateBattleCard(card));
  const std::string leader = own.front()->UqId;
  const auto random = std::make_shared<LegacyRandom>(seed);
  context.DeckRegistry.RegisterPlayersDecks(static_cast<int>(waves.Count()), BattleDeck(1, leader, std::move(own)),
                                            true,
                                            {context.MasterUqidRegistry, nullptr, [random] { return random->Next(); }});
  std::vector<std::shared_ptr<BattleDeck>> opponents;
  for (const BattleCardList& wave : cards.CreateEnemyDecks(waves))
    opponents.push_back(std::make_shared<BattleDeck>(BattleDeck::ENEMY_DECK_ID, wave.front()->Id, wave));
  context.DeckRegistry.RegisterEnemyDecks(opponents, [](int) { return false; }, {context.MasterUqidRegistry});
  context.GameBoardRegistry.RegisterPvE(enemy["board"]);
  context.BattleEnvironment.RegisterBoardInfo(waves);
}

// His HP is carried from wave to wave.
bool WinsStage(const CardGeneratorFacade& cards, const JsonNode& deck, const standin::QuestStage& stage, int seed,
               const StageTrials& trials) {
  BattleContext context;
  RegisterStage(context, cards, deck, stage.EnemyDeckJson(), seed);
  const auto constant = std::make_shared<const StandardBattleConstant>(context.BattleEnvironment);
  std::optional<int> hpLeft;
  for (int wave = 1; wave <= stage.OpenWaves(); ++wave) {
    const auto player = context.DeckRegistry.CloneDeck(PlayerType::PLAYER, wave);
    const auto opponent = context.DeckRegistry.CloneDeck(PlayerType::OPPONENT, wave);
    if (hpLeft) player->CurrentHP = std::min(*hpLeft, player->OriginalTotalHP);
    const auto battle = std::make_shared<Battle>();
    battle->Start(stage.id, true);
    GameMaster game(battle, {constant, nullptr, nullptr, nullptr});
    context.GameBoardRegistry.InitializePvE(stage.waves[static_cast<std::size_t>(wave - 1)].board["id"].Value());
    game.Initialize(player, opponent, *context.GameBoardRegistry.CurrentGameBoard);
    game.SetPlayerInitiative(StandardGameInitiative(GameMode::QUEST, context.BattleEnvironment).DecideAttackFirst());
    game.SetDeckRegion();
    Gimmic::SetupGimmicModels(game);
    if (!trials.playsAndWins(game, seed)) return false;
    hpLeft = game.PlayersDeck->CurrentHP;
  }
  return true;
}

int PercentWon(const CardGeneratorFacade& cards, const JsonNode& deck, const standin::QuestStage& stage,
               const StageTrials& trials) {
  std::atomic<int> next = 0, wins = 0;
  {
    Workers workers(trials.jobs);
    for (int job = 0; job < trials.jobs; ++job) {
      workers.Run([&] {
        for (int game = next++; game < trials.games; game = next++)
          wins += WinsStage(cards, deck, stage, trials.seed + game, trials);
      });
    }
  }
  return 100 * wins / trials.games;
}

std::vector<standin::QuestStage> StagesNamed(const standin::Catalog& catalog, const std::string& prefix) {
  std::vector<standin::StageRow> rows = standin::Quests::Events(catalog);
  rows.insert(rows.begin(), standin::Quests::Row(catalog));
  std::vector<standin::QuestStage> stages;
  for (const standin::StageRow& row : rows) {
    for (const standin::QuestArea& area : row.areas) {
      std::ranges::copy_if(area.stages, std::back_inserter(stages),
                           [&](const auto& stage) { return prefix == "all" || stage.id.starts_with(prefix); });
    }
  }
  if (stages.empty()) throw std::invalid_argument("no stage's id begins with " + prefix);
  return stages;
}

}  // namespace

void PrintWinRatesOfStages(const CardGeneratorFacade& cards, const StageTrials& trials) {
  const standin::Catalog catalog(SourcePath("content"), "");
  const std::vector<standin::QuestStage> stages = StagesNamed(catalog, trials.prefix);
  const standin::Player player = standin::Player::New(1, catalog, 0, "experienced/");
  std::vector<JsonNode> decks;
  std::printf("%-8s%6s", "stage", "waves");
  for (const standin::OwnedDeck& deck : player.decks) {
    if (deck.kind != "normal" || deck.cardUqIds.empty()) continue;
    decks.push_back(player.DeckJson(deck));
    std::printf("  deck %d", deck.no);
  }
  std::printf("\n");
  for (const standin::QuestStage& stage : stages) {
    std::printf("%-8s%6d", stage.id.c_str(), stage.OpenWaves());
    for (const JsonNode& deck : decks) std::printf("%6d %%", PercentWon(cards, deck, stage, trials));
    std::printf("  %s\n", stage.name.c_str());
    std::fflush(stdout);
  }
}

}  // namespace game

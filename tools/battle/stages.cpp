/*
 * Plays quest stages many times with the decks a player would own by then, and prints a table of
 * the odds. Stages are gathered by quest and event, Fitting picks a deck for each, and a
 * StageTrial plays it once for every seed, wave by wave. Odds then turns the outcomes into
 * percentages. Where the deck changes from one stage to the next, the former deck is tried as
 * well, to show what the stage is like for someone who comes too early.
 */
#include "tools/battle/stages.h"

#include <cstdio>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/base/numbers/legacy_random.h"
#include "game/battle/board/board.h"
#include "game/battle/board/game_master.h"
#include "game/battle/setup/battle_context.h"
#include "game/battle/setup/battle_deck.h"
#include "game/battle/setup/game_initiative.h"
#include "game/battle/setup/gimmic.h"
#include "game/definitions/cards/card_generator.h"
#include "standin/quests.h"
#include "tools/battle/playing.h"
#include "tools/battle/progress.h"
#include "tools/folders.h"

namespace game {
namespace {

// Whose beginning of an id says most.
const OwnedByThen& Fitting(const std::vector<OwnedByThen>& decks, const std::string& stageId) {
  // The longest prefix wins: for stage "123", "12" beats "1". Of two equally long ones the first
  // in the file is kept, and an empty prefix fits nothing. The result points into `decks`, which
  // must outlive it.
  const OwnedByThen* best = nullptr;
  std::size_t length = 0;
  for (const OwnedByThen& deck : decks) {
    for (const std::string& prefix : deck.stages) {
      if (!stageId.starts_with(prefix) || prefix.size() <= length) continue;
      best = &deck;
      length = prefix.size();
    }
  }
  if (!best) throw std::invalid_argument("progress.txt has no deck for the stage " + stageId);
  return *best;
}

// One stage against one deck. Play changes nothing in here and builds its context anew, so several
// threads may use the same trial. Apart from the enemy's JSON it holds references only, and what
// they refer to must live as long.
class StageTrial {
 public:
  StageTrial(const CardGeneratorFacade& cards, const standin::Catalog& catalog, const OwnedByThen& deck,
             const standin::QuestStage& stage)
      : cards_(cards), catalog_(catalog), deck_(deck), stage_(stage), enemy_(stage.EnemyDeckJson()) {}

  // Wave by wave, without helper or retry. HP is carried from wave to wave.
  Outcome Play(int seed) const {
    BattleContext context;
    // Serves the shuffling first and the coin throws afterwards, so a change in the order of these
    // calls changes every battle of a seed.
    const auto random = std::make_shared<LegacyRandom>(ChanceSeed(seed, 0));
    Register(context, *random);
    // Made after Register, which enters the boards in the environment that it is given.
    const auto constant = std::make_shared<const StandardBattleConstant>(context.BattleEnvironment);
    std::optional<int> hpLeft;
    Outcome outcome;
    // Waves count from 1 here and in the registries, but from 0 in stage_.waves.
    for (int wave = 1; wave <= stage_.OpenWaves(); ++wave) {
      const auto player = context.DeckRegistry.CloneDeck(PlayerType::PLAYER, wave);
      const auto opponent = context.DeckRegistry.CloneDeck(PlayerType::OPPONENT, wave);
      // The first wave starts with the deck's own HP. Later ones take what was left, but no more
      // than the deck's original total.
      if (hpLeft) player->CurrentHP = std::min(*hpLeft, player->OriginalTotalHP);
      const auto battle = std::make_shared<Battle>();
      battle->Start(stage_.id + NumberText(ChanceSeed(seed, 0)), true);
      battle->WaveID = wave;
      GameMaster game(battle, {constant, nullptr, nullptr, nullptr});
      // Chooses the current board, which Initialize reads in the next line.
      context.GameBoardRegistry.InitializePvE(stage_.waves[static_cast<std::size_t>(wave - 1)].board["id"].Value());
      game.Initialize(player, opponent, *context.GameBoardRegistry.CurrentGameBoard);
      // The coin is thrown only in waves with the advanced AI; the others draw no number and let
      // the quest's own rule decide who begins.
      const bool isCoinThrown = context.AdvancedGameAI.IsAdvancedAIMode(wave);
      game.SetPlayerInitiative(
          isCoinThrown ? random->Next(2) == 1
                       : StandardGameInitiative(GameMode::QUEST, context.BattleEnvironment).DecideAttackFirst());
      game.SetDeckRegion();
      Gimmic::SetupGimmicModels(game);
      // PlayOn returns a whole new outcome, so the turns are carried over by hand: waves of 9 and
      // 7 turns make 16. Reason and HP are those of the last wave played.
      const int turnsBefore = outcome.turns;
      outcome = PlayOn(game, seed, {Mind(deck_.mind), context.AdvancedGameAI.AIInfos.at(wave)});
      outcome.turns += turnsBefore;
      // A wave that isn't won ends the stage, so the final outcome is a win only if all open waves
      // were won.
      if (!outcome.isPlayersWin) break;
      hpLeft = game.PlayersDeck->CurrentHP;
    }
    return outcome;
  }

 private:
  // As the game prepares a battle from the server's answers.
  void Register(BattleContext& context, LegacyRandom& random) const {
    const JsonNode& waves = enemy_["enemy_deck"];
    const auto chance = [&random] { return random.Next(); };
    BattleCardList own;
    for (const std::string& id : deck_.cards)
      own.push_back(Card(id, "p" + NumberText(own.size() + 1, 2), std::min(deck_.level, catalog_.Card(id).MaxLevel)));
    // Read before `own` is moved into the deck.
    const std::string leader = own.front()->UqId;
    context.DeckRegistry.RegisterPlayersDecks(static_cast<int>(waves.Count()), BattleDeck(1, leader, std::move(own)),
                                              true, {context.MasterUqidRegistry, nullptr, chance});
    std::vector<std::shared_ptr<BattleDeck>> opponents;
    for (const standin::QuestWave& wave : stage_.waves) {
      BattleCardList cards;  // the game names them by chance, and then no battle would repeat itself
      for (const std::string& id : wave.cardIds)
        cards.push_back(Card(id, "e" + NumberText(cards.size() + 1, 2), wave.level));
      opponents.push_back(std::make_shared<BattleDeck>(BattleDeck::ENEMY_DECK_ID, wave.cardIds.front(), cards));
    }
    // Comes before the enemy decks, whose registration is given a question that this information
    // answers: whether a wave has the advanced AI.
    context.AdvancedGameAI.RegisterAIInfo_PvE(waves);
    context.DeckRegistry.RegisterEnemyDecks(
        opponents, [&context](int wave) { return context.AdvancedGameAI.IsAdvancedAIMode(wave); },
        {context.MasterUqidRegistry, nullptr, chance});
    context.GameBoardRegistry.RegisterPvE(enemy_["board"]);
    context.BattleEnvironment.RegisterBoardInfo(waves);
  }

  std::shared_ptr<BattleCard> Card(const std::string& id, const std::string& uqId, int level) const {
    return cards_.CreateBattleCard(
        {.CardId = id, .UqId = uqId, .Level = level, .SkillLevelPrimary = 1, .SkillLevelSecondary = 1});
  }

  const CardGeneratorFacade& cards_;
  const standin::Catalog& catalog_;
  const OwnedByThen& deck_;
  const standin::QuestStage& stage_;
  const JsonNode enemy_;
};

// By the quests and events to which they belong, in the order in which they open.
std::vector<std::vector<standin::QuestStage>> StagesNamed(const standin::Catalog& catalog, const std::string& prefix) {
  // The quests' row goes in front of the events. Each row gives one group, and a row without a
  // fitting stage gives none, so no group is empty. Stages with a lesson are left out even for
  // "all".
  std::vector<standin::StageRow> rows = standin::Quests::Events(catalog);
  rows.insert(rows.begin(), standin::Quests::Row(catalog));
  std::vector<std::vector<standin::QuestStage>> all;
  for (const standin::StageRow& row : rows) {
    std::vector<standin::QuestStage> stages;
    for (const standin::QuestArea& area : row.areas) {
      std::ranges::copy_if(area.stages, std::back_inserter(stages), [&](const standin::QuestStage& stage) {
        return stage.lesson.empty() && (prefix == "all" || stage.id.starts_with(prefix));
      });
    }
    if (!stages.empty()) all.push_back(std::move(stages));
  }
  if (all.empty()) throw std::invalid_argument("no stage's id begins with " + prefix);
  return all;
}

// The fields first serve as sums and are then turned into shares in place. There must be at least
// one outcome, as their number divides. 5 wins in 8 games give (500 + 4) / 8 = 63 percent, while
// the mean of the turns is cut off. byHp counts battles that ended with empty HP, whoever won
// them.
struct Odds {
  int won = 0, byHp = 0, turns = 0;  // percent, percent, and how long a battle lasts

  explicit Odds(const std::vector<Outcome>& outcomes) {
    for (const Outcome& outcome : outcomes) {
      won += outcome.isPlayersWin;
      byHp += outcome.reason == BattleEndReason::EMPTY_HP;
      turns += outcome.turns;
    }
    const int games = static_cast<int>(outcomes.size());
    won = (100 * won + games / 2) / games;
    byHp = (100 * byHp + games / 2) / games;
    turns /= games;
  }
};

}  // namespace

void PrintOddsOfStages(const CardGeneratorFacade& cards, const StageTrials& trials) {
  const standin::Catalog catalog(SourcePath("content"), "", {});
  const std::vector<OwnedByThen> progress = ReadProgress(catalog);
  // With no name given this is normally the end, and then Fitting chooses for each stage. A name
  // that isn't found is an error and doesn't fall back to that.
  const auto named = std::ranges::find(progress, trials.deck, &OwnedByThen::name);
  if (!trials.deck.empty() && named == progress.end())
    throw std::invalid_argument("progress.txt has no deck " + trials.deck);
  const auto oddsOf = [&](const standin::QuestStage& stage, const OwnedByThen& deck) {
    const StageTrial trial(cards, catalog, deck, stage);
    // Sized beforehand, so that each game writes to its own place and the threads need no lock.
    // Both decks tried on a stage get the same seeds, which makes their odds comparable.
    std::vector<Outcome> outcomes(static_cast<std::size_t>(trials.games));
    PlayInParallel(trials.threads, trials.games,
                   [&](int game) { outcomes[static_cast<std::size_t>(game)] = trial.Play(trials.seed + game); });
    return Odds(outcomes);
  };

  std::printf("| Stage  | Deck     | Won   | Before | By HP | Turns | |\n|---|---|---|---|---|---|---|\n");
  for (const std::vector<standin::QuestStage>& stages : StagesNamed(catalog, trials.prefix)) {
    // Begins anew with each group, so the first stage of a quest or event has nothing under
    // "Before".
    const OwnedByThen* before = nullptr;
    for (const standin::QuestStage& stage : stages) {
      const OwnedByThen& deck = named != progress.end() ? *named : Fitting(progress, stage.id);
      const Odds odds = oddsOf(stage, deck);
      // Compares addresses, which works because both decks are elements of `progress`. With a
      // named deck they are the same, and the column stays empty.
      const std::string tooEarly = before && before != &deck ? NumberText(oddsOf(stage, *before).won) + " %" : "";
      std::printf("| %-6s | %-8s | %3d %% | %5s | %3d %% | %3d | %s |\n", stage.id.c_str(), deck.name.c_str(), odds.won,
                  tooEarly.c_str(), odds.byHp, odds.turns, stage.name.c_str());
      // A row can take many battles, so it is shown as soon as it is done.
      std::fflush(stdout);
      before = &deck;
    }
  }
}

}  // namespace game

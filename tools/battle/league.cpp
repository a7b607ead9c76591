#include "tools/battle/league.h"

#include <algorithm>
#include <cstdio>
#include <map>
#include <set>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/base/numbers/legacy_random.h"
#include "game/battle/board/board.h"
#include "game/battle/board/game_master.h"
#include "game/battle/setup/battle_deck.h"
#include "game/battle/setup/battle_environment.h"
#include "game/battle/setup/game_initiative.h"
#include "game/definitions/cards/card_generator.h"
#include "standin/gacha_odds.h"
#include "standin/player.h"
#include "tools/battle/playing.h"
#include "tools/folders.h"

namespace game {
namespace {

using Cards = std::vector<const CardDTO*>;

struct LeagueDeck {
  Cards cards;
  std::string idea;  // the skills around which it is built
  int wins = 0, games = 0;

  double Share() const { return games ? 100.0 * wins / games : 0; }
};

// All that gachas give but for beginners' cards.
Cards PlayableCards(const standin::Catalog& catalog) {
  const JsonNode all = JsonNode::Parse(R"({"chances": {"s_plus": 1, "s": 1, "a_plus": 1, "a": 1, "b": 1}})");
  Cards cards;
  for (const standin::GachaOdds::Prize& prize : standin::GachaOdds(catalog, all, {}).prizes) {
    for (const std::string& id : prize.cardIds) cards.push_back(&catalog.Card(id));
  }
  return cards;
}

// How strong it is without its skills, the deck of whoever sees to that, too.
float StrengthOf(const Cards& deck) {
  float strength = 0;
  for (const CardDTO* card : deck) {
    const auto growth = static_cast<float>(card->MaxLevel - 1);
    strength += static_cast<float>(card->BaseHp + 2 * card->BaseAttack) +
                growth * (card->CoefficientHp + 2 * card->CoefficientAttack);
  }
  return strength;
}

class DeckBuilder {
 public:
  DeckBuilder(const Cards& pool, int seed) : pool_(pool), random_(seed) {}

  // The strongest of some drafts around the same few skills.
  LeagueDeck Build() {
    std::set<std::string> skills;
    const int ideas = 1 + random_.Next(4);
    while (std::ssize(skills) < ideas) {
      const CardDTO& card = *pool_[random_.Next(static_cast<int>(pool_.size()))];
      if (!card.SkillId.empty()) skills.insert(card.SkillId);
    }
    LeagueDeck deck;
    for (const std::string& skill : skills) deck.idea += (deck.idea.empty() ? "" : " ") + skill;
    for (int i = 0; i < 100; ++i) {
      Cards draft;
      Fill(draft, [&](const CardDTO& card) { return skills.contains(card.SkillId); });
      Fill(draft, [](const CardDTO&) { return true; });
      if (std::ssize(draft) == CommonDefinition::DECK_CAPACITY && StrengthOf(draft) > StrengthOf(deck.cards))
        deck.cards = draft;
    }
    return deck;
  }

 private:
  // In any order, and each as often as it may. The rest of the deck must stay affordable.
  template <class Test>
  void Fill(Cards& deck, Test&& isWanted) {
    constexpr int Capacity = CommonDefinition::DECK_CAPACITY, UsualCost = 10;
    Cards candidates;
    std::ranges::copy_if(pool_, std::back_inserter(candidates), [&](const CardDTO* card) { return isWanted(*card); });
    for (std::size_t i = candidates.size(); i > 1; --i)
      std::swap(candidates[i - 1], candidates[random_.Next(static_cast<int>(i))]);
    int cost = 0;
    for (const CardDTO* card : deck) cost += card->Cost;
    for (const CardDTO* card : candidates) {
      const auto isCopy = [&](const CardDTO* other) { return other->RootId == card->RootId; };
      while (std::ssize(deck) < Capacity && std::ranges::count_if(deck, isCopy) < card->DeckLimitCount &&
             cost + card->Cost + UsualCost * (Capacity - 1 - std::ssize(deck)) <= standin::Player::MAX_COST) {
        deck.push_back(card);
        cost += card->Cost;
      }
    }
  }

  const Cards& pool_;
  LegacyRandom random_;
};

std::shared_ptr<BattleDeck> Shuffled(const CardGeneratorFacade& generator, const Cards& deck, const std::string& uqId,
                                     int seed) {
  BattleCardList cards;
  for (const CardDTO* card : deck) {
    cards.push_back(generator.CreateBattleCard({.CardId = card->Id,
                                                .UqId = uqId + NumberText(cards.size() + 1, 2),
                                                .Level = card->MaxLevel,
                                                .SkillLevelPrimary = 1,
                                                .SkillLevelSecondary = 1}));
  }
  const std::string leader = cards.front()->UqId;
  auto shuffled = std::make_shared<BattleDeck>(1, leader, std::move(cards));
  shuffled->Shuffle(nullptr, [random = LegacyRandom(seed)]() mutable { return random.Next(); });
  shuffled->InitializeBackStage();
  return shuffled;
}

Outcome Fight(const CardGeneratorFacade& cards, const LeagueDeck& player, const LeagueDeck& enemy, int seed) {
  static const BattleEnvironment environment;
  static const auto constant = std::make_shared<const StandardBattleConstant>(environment);
  const auto battle = std::make_shared<Battle>();
  battle->Start(NumberText(seed), true);
  GameMaster game(battle, {constant, nullptr, nullptr, nullptr});
  game.Initialize(Shuffled(cards, player.cards, "p", seed), Shuffled(cards, enemy.cards, "e", seed + 1),
                  GameBoardModel(JsonNode()));
  game.SetPlayerInitiative(seed % 2 != 0);
  game.SetDeckRegion();
  return PlayOn(game, seed, {Mind(), Mind()});
}

void PrintDecks(const std::vector<LeagueDeck>& decks) {
  std::printf("\n| Won | Built around | Cards |\n|---|---|---|\n");
  for (const LeagueDeck& deck : std::span(decks).first(std::min<std::size_t>(10, decks.size()))) {
    std::string cards;
    for (const CardDTO* card : deck.cards) cards += (cards.empty() ? "" : " ") + card->Id;
    std::printf("| %2.0f %% | %s | %s |\n", deck.Share(), deck.idea.c_str(), cards.c_str());
  }
}

// How often decks with it win, a card that is worth its cost half the time.
void PrintCards(const std::vector<LeagueDeck>& decks) {
  std::map<const CardDTO*, std::pair<int, int>> games;  // won, of all
  for (const LeagueDeck& deck : decks) {
    for (const CardDTO* card : std::set(deck.cards.begin(), deck.cards.end())) {
      games[card].first += deck.wins;
      games[card].second += deck.games;
    }
  }
  std::vector<std::pair<double, const CardDTO*>> shares;
  for (const auto& [card, count] : games) shares.emplace_back(100.0 * count.first / std::max(1, count.second), card);
  std::ranges::sort(shares, std::greater());
  std::printf("\n| Decks with it won | Card | Cost | Skill |\n|---|---|---|---|\n");
  for (const auto& [share, card] : shares) {
    std::printf("| %2.0f %% | %s %s | %d | %s |\n", share, card->Id.c_str(), card->Name.c_str(), card->Cost,
                card->SkillId.c_str());
  }
}

struct LeagueTotals {
  int games = 0, byHp = 0, firsts = 0, turns = 0;
};

// In each round every deck fights once.
LeagueTotals PlayRounds(const CardGeneratorFacade& cards, std::vector<LeagueDeck>& decks, int rounds,
                        const LeagueRules& rules) {
  for (LeagueDeck& deck : decks) deck.wins = deck.games = 0;
  LegacyRandom random(rules.seed);
  std::vector<std::pair<std::size_t, std::size_t>> pairs;
  for (int round = 0; round < rounds; ++round) {
    std::vector<std::size_t> order;
    for (std::size_t i = 0; i < decks.size(); ++i)
      order.insert(order.begin() + random.Next(static_cast<int>(i + 1)), i);
    for (std::size_t i = 0; i + 1 < decks.size(); i += 2) pairs.emplace_back(order[i], order[i + 1]);
  }
  std::vector<Outcome> outcomes(pairs.size());
  PlayInParallel(rules.threads, static_cast<int>(pairs.size()), [&](int game) {
    const auto [player, enemy] = pairs[static_cast<std::size_t>(game)];
    outcomes[static_cast<std::size_t>(game)] = Fight(cards, decks[player], decks[enemy], rules.seed + game);
  });

  LeagueTotals totals;
  for (std::size_t game = 0; game < pairs.size(); ++game) {
    const Outcome& outcome = outcomes[game];
    LeagueDeck &player = decks[pairs[game].first], &enemy = decks[pairs[game].second];
    ++player.games;
    ++enemy.games;
    ++(outcome.isPlayersWin ? player : enemy).wins;
    ++totals.games;
    totals.byHp += outcome.reason == BattleEndReason::EMPTY_HP;
    totals.firsts += outcome.isPlayersWin == ((rules.seed + static_cast<int>(game)) % 2 != 0);
    totals.turns += outcome.turns;
  }
  std::ranges::stable_sort(decks, std::greater(), &LeagueDeck::Share);
  return totals;
}

}  // namespace

void PrintLeague(const CardGeneratorFacade& cards, const LeagueRules& rules) {
  constexpr int Applicants = 3, Trials = 20;
  const standin::Catalog catalog(SourcePath("content"), "", {});
  const Cards pool = PlayableCards(catalog);
  DeckBuilder builder(pool, rules.seed);
  std::vector<LeagueDeck> decks;
  for (int i = 0; i < rules.decks * Applicants; ++i) decks.push_back(builder.Build());
  PlayRounds(cards, decks, Trials, rules);
  PrintCards(decks);
  decks.resize(static_cast<std::size_t>(rules.decks));

  const LeagueTotals totals = PlayRounds(cards, decks, rules.rounds, rules);
  std::printf("\n%d decks, %d battles: %d %% end by HP, after %d turns; who begins wins %d %%.\n", rules.decks,
              totals.games, 100 * totals.byHp / totals.games, totals.turns / totals.games,
              100 * totals.firsts / totals.games);
  PrintDecks(decks);
}

}  // namespace game

/*
 * Finds out which decks and cards are too strong by letting random decks fight each other. It
 * builds three times as many decks as wanted, plays preliminary rounds, keeps the best, and plays
 * the main rounds with those. The leaders then fight many more battles, so that their final order
 * rests less on luck. PlayAll clears the wins each time, so whatever is needed from one phase has
 * to be taken before the next begins. Decks hold pointers to cards of the catalog, which must
 * outlive them.
 */
#include "tools/battle/league.h"

#include <algorithm>
#include <cstdio>
#include <map>
#include <set>
#include <span>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/base/numbers/legacy_random.h"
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

  // A deck that has not fought counts as 0 instead of dividing by zero.
  double Share() const { return games ? 100.0 * wins / games : 0; }
};

// All that gachas give but for beginners' cards.
Cards PlayableCards(const standin::Catalog& catalog) {
  // Only the lists of cards are used, not the odds, so each chance is simply 1. A rarity that is
  // missing here would leave its cards out of the league.
  const JsonNode all = JsonNode::Parse(R"({"chances": {"s_plus": 1, "s": 1, "a_plus": 1, "a": 1, "b": 1}})");
  Cards cards;
  for (const standin::GachaOdds::Prize& prize : standin::GachaOdds(catalog, all, {}).prizes) {
    for (const std::string& id : prize.cardIds) cards.push_back(&catalog.Card(id));
  }
  return cards;
}

// How strong it is without its skills, the deck of whoever sees to that, too.
float StrengthOf(const Cards& deck) {
  // Adds HP and twice the attack of each card at its highest level. With 100 HP, 50 attack, growth
  // of 10 and 5 a level and MaxLevel 11, that is 200 + 10 * 20 = 400.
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
    // A set, so a skill drawn twice counts once. The loop goes on until it has one to four
    // different skills, so the pool must offer at least four.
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
      // Cards with the chosen skills come first, while there are seats and cost to spare; the
      // second call fills what is left with any card.
      Fill(draft, [&](const CardDTO& card) { return skills.contains(card.SkillId); });
      Fill(draft, [](const CardDTO&) { return true; });
      // Drafts that did not fill all seats are dropped. The first full one has to beat the
      // strength of an empty deck, which is 0.
      if (std::ssize(draft) == CommonDefinition::DECK_CAPACITY && StrengthOf(draft) > StrengthOf(deck.cards))
        deck.cards = draft;
    }
    return deck;
  }

 private:
  // In any order, and each as often as it may. The rest of the deck must stay affordable.
  template <class Test>
  void Fill(Cards& deck, Test&& isWanted) {
    // UsualCost is set aside for each seat still empty after the card in question. With three such
    // seats, 30 of MAX_COST must remain, or the card is passed over and a cheaper one further on
    // may fit.
    constexpr int Capacity = CommonDefinition::DECK_CAPACITY, UsualCost = 10;
    Cards candidates;
    std::ranges::copy_if(pool_, std::back_inserter(candidates), [&](const CardDTO* card) { return isWanted(*card); });
    for (std::size_t i = candidates.size(); i > 1; --i)
      std::swap(candidates[i - 1], candidates[random_.Next(static_cast<int>(i))]);
    // The second call starts with the cards of the first, so their cost has to be counted in.
    int cost = 0;
    for (const CardDTO* card : deck) cost += card->Cost;
    for (const CardDTO* card : candidates) {
      // Copies are told by RootId, so cards with the same root share one limit even if their ids
      // differ.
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

DeckAtLevels FullyGrown(const Cards& deck) {
  DeckAtLevels grown;
  for (const CardDTO* card : deck) grown.push_back({card->Id, card->MaxLevel});
  return grown;
}

void PrintDecks(std::span<const LeagueDeck> decks) {
  std::printf("\n| Won | Built around | Cards |\n|---|---|---|\n");
  for (const LeagueDeck& deck : decks) {
    std::string cards;
    for (const CardDTO* card : deck.cards) cards += (cards.empty() ? "" : " ") + card->Id;
    std::printf("| %2.0f %% | %s | %s |\n", deck.Share(), deck.idea.c_str(), cards.c_str());
  }
}

using CardShares = std::vector<std::pair<double, const CardDTO*>>;

// How often decks with a card win, the best one first. One that is worth its cost wins half the time.
CardShares SharesOfCards(const std::vector<LeagueDeck>& decks) {
  std::map<const CardDTO*, std::pair<int, int>> games;  // won, of all
  for (const LeagueDeck& deck : decks) {
    // The set counts a card once per deck, however many copies the deck holds.
    for (const CardDTO* card : std::set(deck.cards.begin(), deck.cards.end())) {
      games[card].first += deck.wins;
      games[card].second += deck.games;
    }
  }
  CardShares shares;
  // The 1 keeps a card whose decks have not fought from causing a division by zero; its share is
  // then 0.
  for (const auto& [card, count] : games) shares.emplace_back(100.0 * count.first / std::max(1, count.second), card);
  std::ranges::sort(shares, std::greater());
  return shares;
}

void PrintCards(std::span<const std::pair<double, const CardDTO*>> shares, std::size_t best, std::size_t worst) {
  std::printf("\n| Decks with it won | Card | Cost | Skill |\n|---|---|---|---|\n");
  for (std::size_t i = 0; i < shares.size(); ++i) {
    // Of 20 cards with best 10 and worst 5, those at 10 to 14 are left out. If best covers the
    // whole list, nothing is.
    if (i >= best && i + worst < shares.size()) continue;
    const auto& [share, card] = shares[i];
    std::printf("| %2.0f %% | %s %s | %d | %s |\n", share, card->Id.c_str(), card->Name.c_str(), card->Cost,
                card->SkillId.c_str());
  }
}

// Sums over all battles of one PlayAll; firsts counts those won by the side that began.
struct LeagueTotals {
  int games = 0, byHp = 0, firsts = 0, turns = 0;
};

using Pairs = std::vector<std::pair<std::size_t, std::size_t>>;

// In each round every deck fights once.
Pairs Rounds(std::size_t decks, int rounds, int seed) {
  LegacyRandom random(seed);
  Pairs pairs;
  for (int round = 0; round < rounds; ++round) {
    std::vector<std::size_t> order;
    // Puts each number at a random place among those already there, which gives a shuffled order.
    for (std::size_t i = 0; i < decks; ++i) order.insert(order.begin() + random.Next(static_cast<int>(i + 1)), i);
    // Neighbours in that order fight each other. With five decks there are two pairs, and the last
    // deck sits the round out.
    for (std::size_t i = 0; i + 1 < decks; i += 2) pairs.emplace_back(order[i], order[i + 1]);
  }
  return pairs;
}

// Each of the first decks meets so many others, drawn from all.
Pairs Finals(std::size_t decks, std::size_t finalists, int games, int seed) {
  LegacyRandom random(seed);
  Pairs pairs;
  for (std::size_t deck = 0; deck < finalists; ++deck) {
    for (int game = 0; game < games; ++game) {
      // Draws from one number fewer than there are decks and skips the deck itself: for deck 2 of
      // 5, the draws 0, 1, 2, 3 become 0, 1, 3, 4. This needs at least two decks, which --league
      // demands.
      const auto other = static_cast<std::size_t>(random.Next(static_cast<int>(decks - 1)));
      pairs.emplace_back(deck, other < deck ? other : other + 1);
    }
  }
  return pairs;
}

LeagueTotals PlayAll(const CardGeneratorFacade& cards, std::vector<LeagueDeck>& decks, const Pairs& pairs,
                     const LeagueRules& rules) {
  // Shares afterwards tell of this call alone.
  for (LeagueDeck& deck : decks) deck.wins = deck.games = 0;
  std::vector<Outcome> outcomes(pairs.size());
  PlayInParallel(rules.threads, static_cast<int>(pairs.size()), [&](int game) {
    const auto [player, enemy] = pairs[static_cast<std::size_t>(game)];
    outcomes[static_cast<std::size_t>(game)] = Duel(
        cards, FullyGrown(decks[player].cards), FullyGrown(decks[enemy].cards), rules.seed + game, {Mind(), Mind()});
  });

  LeagueTotals totals;
  // Counted after all threads are done, since many battles share a deck and its counters.
  for (std::size_t game = 0; game < pairs.size(); ++game) {
    const Outcome& outcome = outcomes[game];
    LeagueDeck &player = decks[pairs[game].first], &enemy = decks[pairs[game].second];
    ++player.games;
    ++enemy.games;
    ++(outcome.isPlayersWin ? player : enemy).wins;
    ++totals.games;
    totals.byHp += outcome.reason == BattleEndReason::EMPTY_HP;
    // Takes it that the player begins with an odd seed. With seed 1, game 0 counts if the player
    // wins, and game 1 if the enemy does.
    totals.firsts += outcome.isPlayersWin == ((rules.seed + static_cast<int>(game)) % 2 != 0);
    totals.turns += outcome.turns;
  }
  return totals;
}

// Sorts in place, the best first; decks with equal shares keep their order.
void Rank(std::span<LeagueDeck> decks) {
  std::ranges::stable_sort(decks, std::greater(), &LeagueDeck::Share);
}

}  // namespace

void PrintLeague(const CardGeneratorFacade& cards, const LeagueRules& rules) {
  constexpr int Applicants = 3, Trials = 20, GamesOfFinalists = 1000;
  const standin::Catalog catalog(SourcePath("content"), "", {});
  const Cards pool = PlayableCards(catalog);
  DeckBuilder builder(pool, rules.seed);
  std::vector<LeagueDeck> decks;
  for (int i = 0; i < rules.decks * Applicants; ++i) decks.push_back(builder.Build());
  // The pairs are positions in decks, so the decks may be ranked or cut only after the battles
  // have been counted.
  PlayAll(cards, decks, Rounds(decks.size(), Trials, rules.seed), rules);
  // Taken from the preliminary rounds, before the weaker decks are dropped, so the cards are
  // judged by all decks built.
  const CardShares shares = SharesOfCards(decks);
  Rank(decks);
  decks.resize(static_cast<std::size_t>(rules.decks));
  const LeagueTotals totals = PlayAll(cards, decks, Rounds(decks.size(), rules.rounds, rules.seed), rules);
  Rank(decks);

  // Whoever leads after a few dozen battles has been lucky, too. More of them tell how strong he is.
  const std::size_t finalists = std::min<std::size_t>(10, decks.size());
  // Finals takes the first decks as finalists, which is why Rank comes before. A finalist may also
  // be drawn as another's opponent, so he can end up with more than GamesOfFinalists battles.
  PlayAll(cards, decks, Finals(decks.size(), finalists, GamesOfFinalists, rules.seed), rules);
  const std::span<LeagueDeck> best = std::span(decks).first(finalists);
  // Ranks the finalists alone; the other decks have fought too few battles in this phase to
  // compare.
  Rank(best);

  // The totals come from the main rounds, while the share and the battles of the strongest deck
  // come from the finals.
  std::printf(
      "The strongest of %d decks wins %.0f %% of %d battles. Of all battles %d %% end by HP, after %d turns; who\n"
      "begins wins %d %%.\n",
      rules.decks, best[0].Share(), best[0].games, 100 * totals.byHp / totals.games, totals.turns / totals.games,
      100 * totals.firsts / totals.games);
  PrintDecks(best);
  PrintCards(shares, rules.isWhole ? shares.size() : 10, 5);
}

}  // namespace game

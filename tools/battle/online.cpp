/*
 * Plays the online battles of many imagined players and prints how often they win in four
 * stretches of ten. Each player goes through his battles in order, as every result changes the
 * handicap for the next, so the work is shared out by player and not by battle. Results are kept
 * by player and battle and summed up only when all have been played.
 */
#include "tools/battle/online.h"

#include <algorithm>
#include <cstdio>
#include <numeric>

#include "standin/computer_player.h"
#include "tools/battle/playing.h"
#include "tools/battle/progress.h"
#include "tools/folders.h"

namespace game {
namespace {

namespace Computer = standin::ComputerPlayer;

// The tables below count battles and not days: day 10 begins at battle 30.
constexpr int BATTLES_A_DAY = 3, TEN = 10;

// From which of his online battles on he brings which deck of progress.txt.
constexpr struct {
  // Must rise from 0, since playerAt looks for the first step beyond a battle and goes one back.
  int battle;
  const char* deck;
} CAREER[] = {{0, "first"},
              {4, "evening"},
              {3 * BATTLES_A_DAY, "days"},
              {7 * BATTLES_A_DAY, "week"},
              {14 * BATTLES_A_DAY, "weeks"},
              {28 * BATTLES_A_DAY, "month"},
              {50 * BATTLES_A_DAY, "months"}};

constexpr struct {
  // Where ten battles begin that make one line of the table. The last entry also sets how many
  // battles are played at all.
  int battle;
  const char* name;
} STRETCHES[] = {{0, "The first"},
                 {10 * BATTLES_A_DAY, "After 10 days"},
                 {30 * BATTLES_A_DAY, "After 30 days"},
                 {60 * BATTLES_A_DAY, "After 60 days"}};

// A deck of progress.txt in the two forms needed here: as the challenge for which the computer's
// deck is chosen, and as the deck that Duel plays. Both have the same levels, capped by what each
// card allows: an owned level of 50 becomes 40 for a card that ends at 40.
class OnlinePlayer {
 public:
  OnlinePlayer(const standin::Catalog& catalog, const OwnedByThen& owned) : name(owned.name), mind(owned.mind) {
    for (const std::string& id : owned.cards) {
      challenge.deck.push_back({id, std::min(owned.level, catalog.Card(id).MaxLevel)});
      deck.push_back({id, challenge.deck.back().level});
    }
  }

  const std::string name;
  const int mind;
  standin::Challenge challenge;
  DeckAtLevels deck;
};

}  // namespace

void PrintOddsOnline(const CardGeneratorFacade& cards, const OnlineTrials& trials) {
  const standin::Catalog catalog(SourcePath("content"), "", {});
  std::vector<OnlinePlayer> career;
  for (const OwnedByThen& owned : ReadProgress(catalog)) career.emplace_back(catalog, owned);
  // Battle 10 finds the step at 21 and goes back to the one at 9, so the deck is "days". From
  // battle 150 on no step lies beyond, and the last one holds. progress.txt must have a deck for
  // each name in CAREER.
  const auto playerAt = [&](int battle) -> const OnlinePlayer& {
    const auto* next = std::ranges::find_if(CAREER, [&](const auto& step) { return step.battle > battle; });
    return *std::ranges::find(career, std::prev(next)->deck, &OnlinePlayer::name);
  };

  // 180 + 10 = 190 battles for each player.
  constexpr int ALL = std::end(STRETCHES)[-1].battle + TEN;
  std::vector<std::vector<int>> won(static_cast<std::size_t>(trials.players));
  std::vector<std::vector<int>> strength = won;
  // Each call appends to its own player's vectors alone, so the threads need no lock.
  PlayInParallel(trials.threads, trials.players, [&](int player) {
    standin::Handicap handicap;
    for (int battle = 0; battle < ALL; ++battle) {
      const OnlinePlayer& now = playerAt(battle);
      standin::Challenge challenge = now.challenge;
      challenge.percent = handicap.percent;
      DeckAtLevels his;
      for (const standin::OwnedCard& card :
           Computer::DeckFor(catalog, Computer::IdAt(catalog, player + battle), challenge))
        his.push_back({card.cardId, card.level});
      // No two battles share a seed: player 2's battle 5 has trials.seed + 385.
      const int seed = trials.seed + player * ALL + battle;
      const bool hasWon = Duel(cards, now.deck, his, seed, {Mind(now.mind), {}}).isPlayersWin;
      won[static_cast<std::size_t>(player)].push_back(hasWon);
      // Noted before the handicap moves on, so it is the strength that this opponent had.
      strength[static_cast<std::size_t>(player)].push_back(handicap.percent);
      handicap = handicap.After(hasWon);
    }
  });

  std::printf("| Ten battles   | Won  | By most | Opponents | Deck |\n|---|---|---|---|---|\n");
  for (const auto& [battle, name] : STRETCHES) {
    std::vector<int> wins;
    int sum = 0, percent = 0;
    for (std::size_t player = 0; player < won.size(); ++player) {
      const auto from = won[player].begin() + battle;
      wins.push_back(static_cast<int>(std::count(from, from + TEN, 1)));
      sum += wins.back();
      const auto first = strength[player].begin() + battle;
      percent += std::accumulate(first, first + TEN, 0);
    }
    std::ranges::sort(wins);
    // Leaves out the luckiest and the unluckiest tenth: of 200 players the range goes from
    // wins[20] to wins[179]. With fewer than ten nobody is left out.
    const std::size_t tenth = wins.size() / 10;
    const int games = TEN * trials.players;
    const std::string &deck = playerAt(battle).name, &last = playerAt(battle + TEN - 1).name;
    // Half of the divisor is added to round: 20 wins in 30 games give (2000 + 15) / 30 = 67. The
    // opponents' mean strength is cut off instead. There must be at least one player, as the
    // number of games divides.
    std::printf("| %-13s | %2d %% | %d to %d  | %3d %%     | %s |\n", name, (100 * sum + games / 2) / games,
                wins[tenth], wins[wins.size() - 1 - tenth], percent / games,
                (deck == last ? deck : deck + ", " + last).c_str());
  }
}

}  // namespace game

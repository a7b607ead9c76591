// How players stand in a mode that is held again and again: the season match, the cup, the championship.
#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>
#include <iterator>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/number_text.h"
#include "standin/call.h"
#include "standin/rivals.h"

namespace standin {

struct Score {
  int point = 0, battles = 0, wins = 0, streak = 0;

  bool HasFought() const { return battles > 0; }
  // One more battle. Gives each count as it was and as it is, as answers tell it.
  JsonNode Count(bool hasWon, int points);
  void Describe(Members& m) { m("point", point)("battles", battles)("wins", wins)("streak", streak); }
};

// How somebody stands in one term of a mode. Each mode derives its own, which describes what it has besides.
struct TermStanding : Score {
  std::int64_t term = 0;
  std::optional<int> told;  // what the result said that he has been told

  void Describe(Members& m) {
    Score::Describe(m);
    m("told", told);
  }
};

// The record of a mode about somebody: how he stands in each of its terms, by their numbers.
//
//   auto& record = call.RecordOf<Standings<CupStanding>>("cup", id);
//   std::vector<CupStanding> all = record.From(term, begin);  // copies
//   ++all.front().battles;
//   record.Keep(all.front());
template <class T>
struct Standings {
  std::map<std::int64_t, T> terms = {};

  // The standing of that term, and behind it those before, the latest first. One that has not begun is made from the
  // nearest that he has: the last before it in which he has fought, else the first of those to come; null for a
  // newcomer. What has begun stays, whatever a clock that is wrong for a while begins beside it.
  template <class Begin>
  std::vector<T> From(std::int64_t term, Begin begin) const {
    std::vector<T> standings;
    const auto next = terms.upper_bound(term);
    if (!terms.contains(term)) {
      const auto last = std::find_if(std::make_reverse_iterator(next), terms.rend(),
                                     [](const auto& each) { return each.second.HasFought(); });
      standings.push_back(begin(last != terms.rend() ? &last->second : next != terms.end() ? &next->second : nullptr));
      standings.back().term = term;
    }
    for (auto past = next; past != terms.begin();) {
      --past;
      standings.push_back(past->second);
      standings.back().term = past->first;
    }
    return standings;
  }
  void Keep(const T& standing) { terms[standing.term] = standing; }

  void Describe(Members& m) {
    m("terms", terms);
    for (auto& [number, standing] : terms) standing.term = number;
  }
};

// The latest of those in which he has fought and that are over; null if there is none. The first one still runs, unless
// its results are out.
template <class T>
const T* LastResult(const std::vector<T>& standings, bool isFirstOver) {
  const auto result = std::find_if(standings.begin() + (isFirstOver ? 0 : 1), standings.end(),
                                   [](const T& each) { return each.HasFought(); });
  return result == standings.end() ? nullptr : &*result;
}

// Whether it is still to be told; it is then. Once more if what it says has changed: the clock was ahead the first
// time.
bool TellOnce(std::optional<int>& told, int says);

// A battle of the cup or the championship. Gives what the answer tells of it.
JsonNode CountForPoints(Score& score, bool hasWon);

// --- Places

// The players and the others of the lists by their points, as they stand now or, after the battles, as they have
// finished. All that is told of places comes from here.
struct PointRace {
  struct Player {
    std::int64_t id;
    int point, wins;
  };

  double from = 0, to = 0;  // of the battles
  int start = 0;            // everybody's first points
  int forRank = 4;          // what a rival gains in all, for each of his ranks
  int crowd = 0;            // how many others there are behind the rivals, whom no list names
  std::vector<Player> players = {};

  int PlaceOf(Records& call, std::int64_t playerId) const;  // 0: he has not fought
  // Each with "ranking", "point" and "win_cnt". Friends are the caller's.
  JsonNode Ranking(Call& call, bool onlyFriends) const;

 private:
  struct Fighter {
    int point, wins;
    std::int64_t id;
    std::optional<Rival> rival;
  };
  std::vector<Fighter> Fighters(Records& call) const;  // the best first
  int PlaceAt(int point, const std::vector<Fighter>& fighters) const;
};

// All for whose standing in that term of the mode there are points.
template <class T, class PointOf>
std::vector<PointRace::Player> PlayersIn(Records& call, const std::string& mode, std::int64_t term, PointOf pointOf) {
  std::vector<PointRace::Player> players;
  for (const std::string& player : call.store.Keys("player")) {
    const auto id = ReadNumber<std::int64_t>(player);
    const auto& terms = call.RecordOf<Standings<T>>(mode, id).terms;
    const auto standing = terms.find(term);
    if (standing == terms.end()) continue;
    if (const std::optional<int> point = pointOf(standing->second))
      players.push_back({id, *point, standing->second.wins});
  }
  return players;
}

// Battles by the types of the decks that have fought them, and their "total", as reports tell them.
struct BattleCount {
  int battles = 0, wins = 0;

  void Describe(Members& m) { m("battle_count", battles)("battle_won_count", wins); }
};
using BattleRecord = std::map<std::string, BattleCount>;

void CountBattle(BattleRecord& record, const std::string& deckType, bool hasWon);
JsonNode RecordJson(const BattleRecord& record);

// What somebody has won in a mode, as others see it: beside his name, and on his profile card.
struct Honours {
  std::string title;  // empty: none
  JsonNode best;      // of his places: {"ranking", "at"}
};

// The best of those places, each with the name of its term. Places are 0 where he has not fought.
JsonNode BestPlace(const std::vector<std::pair<int, std::string>>& places);

}  // namespace standin

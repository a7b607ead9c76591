// How players stand in a mode that is held again and again: the season match, the cup, the championship.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "standin/call.h"
#include "standin/rivals.h"

namespace standin {

// How somebody stands in the term of that number, and behind it how he stood in those before, the latest first. All lie
// in the mode's document about him, and are changed in place; each has its "term", and counts its "battles".
//
// `begin` makes a new one from the nearest that he has: the last before it in which he has fought, else the first of
// those to come. It is missing for a newcomer. What has begun stays, whatever a clock that is wrong for a while begins
// beside it.
std::vector<JsonNode> StandingsOf(JsonNode document, std::int64_t term,
                                  const std::function<JsonNode(const JsonNode& nearest)>& begin);

// The latest of those in which he has fought and that are over; missing if there is none. The first one still runs,
// unless its results are out.
JsonNode LastResult(const std::vector<JsonNode>& standings, bool isFirstOver);
// Whether it is still to be told; it is then. Once more if what it says has changed: the clock was ahead the first
// time.
bool TellOnce(JsonNode standing, std::string_view what, int says);

// In a standing of "point", "battles", "wins" and "streak". Gives what the answer tells of it.
JsonNode CountForPoints(JsonNode standing, bool hasWon);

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

// All for whose standing in that term of the mode's document there are points.
std::vector<PointRace::Player> PlayersIn(Records& call, const std::string& document, const JsonNode& term,
                                         const std::function<std::optional<int>(const JsonNode& standing)>& pointOf);

// What somebody has won in a mode, as others see it: beside his name, and on his profile card.
struct Honours {
  std::string title;  // empty: none
  JsonNode best;      // of his places: {"ranking", "at"}
};

// The best of those places, each with the name of its term. Places are 0 where he has not fought.
JsonNode BestPlace(const std::vector<std::pair<int, std::string>>& places);

}  // namespace standin

/*
 * Keeps scores and works out places in a race for points. CountForPoints prices a battle, and
 * Score::Count books it and reports each figure before and after. A ranking mixes the stored
 * players with rivals whose points are computed for the moment, and a crowd that exists only as a
 * number pushes the lower places further down. Each place comes from PlaceAt over the list that
 * Fighters makes.
 */
#include "standin/standings.h"

#include <algorithm>
#include <map>

#include "engine/base/record_text.h"
#include "standin/features/features.h"
#include "standin/numbers.h"

namespace standin {
// An empty told differs from any number, so the first call gives true; the same number again gives
// false.
bool TellOnce(std::optional<int>& told, int says) {
  return std::exchange(told, says) != says;
}

JsonNode Score::Count(bool hasWon, int points) {
  JsonNode told = JsonNode::Object();
  const auto change = [&told](const std::string& name, int& value, int now) {
    told.Set(name + "_before", std::exchange(value, now)).Set(name + "_after", now);
  };
  change("point", point, point + points);
  change("play_cnt", battles, battles + 1);
  change("win_cnt", wins, wins + hasWon);
  change("continuous_win_cnt", streak, hasWon ? streak + 1 : 0);
  return told;
}

JsonNode CountForPoints(Score& score, bool hasWon) {
  constexpr int WIN_POINTS = 30, STREAK_POINTS = 5, LONGEST_STREAK = 5, LOSS_POINTS = 5;
  const int points = hasWon ? WIN_POINTS : LOSS_POINTS;
  // Taken from the streak before Count raises it: the first win earns 30, the third 30 + 2 * 5 =
  // 40, the sixth and later ones 55.
  const int bonus = hasWon ? STREAK_POINTS * std::min(score.streak, LONGEST_STREAK) : 0;
  JsonNode detail = JsonNode::Array({JsonNode::Object({{"type", hasWon ? "win" : "lose"}, {"point", points}})});
  if (bonus > 0) detail.Add(JsonNode::Object({{"type", "continuous_win_cnt"}, {"point", bonus}}));
  return score.Count(hasWon, points + bonus).Set("point_detail", detail);
}

// --- Places

std::vector<PointRace::Fighter> PointRace::Fighters(Records& call) const {
  constexpr int WIN_POINTS = 30;
  std::vector<Fighter> fighters;
  for (const Player& player : players) fighters.push_back({player.point, player.wins, player.id, {}});
  for (Rival& rival : Rivals::All(call.catalog)) {
    const int gained = rival.GainedBy(call.now, from, to, forRank * rival.rank);
    if (gained > 0) fighters.push_back({start + gained, gained / WIN_POINTS, rival.id, std::move(rival)});
  }
  // Stable, so at equal points players stay ahead of rivals. PlaceAt needs this order to find the
  // last rival from the back.
  std::ranges::stable_sort(fighters, std::greater(), &Fighter::point);
  return fighters;
}

// The crowd is spread evenly from the first points to those of the last rival.
int PointRace::PlaceAt(int point, const std::vector<Fighter>& fighters) const {
  const auto better = std::ranges::count_if(fighters, [&](const Fighter& other) { return other.point > point; });
  const auto last = std::find_if(fighters.rbegin(), fighters.rend(), [](const Fighter& each) { return !!each.rival; });
  const int limit = last == fighters.rend() ? start : last->point;
  // With start 1000, the last rival at 1500 and a crowd of 200, a score of 1250 has 200 * 250 /
  // 500 = 100 of them ahead. The max avoids a division by 0.
  const int ahead = limit > point ? std::min(crowd, crowd * (limit - point) / std::max(limit - start, 1)) : 0;
  return 1 + static_cast<int>(better) + ahead;
}

int PointRace::PlaceOf(Records& call, std::int64_t playerId) const {
  const auto player = std::ranges::find(players, playerId, &Player::id);
  return player == players.end() ? 0 : PlaceAt(player->point, Fighters(call));
}

JsonNode PointRace::Ranking(Call& call, bool onlyFriends) const {
  const std::vector<Fighter> fighters = Fighters(call);
  std::vector<std::int64_t> shown = FriendsOf(call, call.Me().id);
  shown.push_back(call.Me().id);
  JsonNode ranking = JsonNode::Array();
  for (const Fighter& fighter : fighters) {
    if (onlyFriends && std::ranges::count(shown, fighter.id) == 0) continue;
    JsonNode user = PersonJson(call, fighter.id);
    // The place counts all fighters, even those left out of a list of friends, which may so read
    // 3, 40, 108.
    user.Set("ranking", PlaceAt(fighter.point, fighters)).Set("point", fighter.point).Set("win_cnt", fighter.wins);
    ranking.Add(user);
  }
  return ranking;
}

void CountBattle(BattleRecord& record, const std::string& deckType, bool hasWon) {
  for (const std::string& type : {std::string("total"), deckType}) {
    ++record[type].battles;
    record[type].wins += hasWon;
  }
}

JsonNode RecordJson(const BattleRecord& record) {
  return JsonNode::Parse(WriteRecord(record));
}

JsonNode BestPlace(const std::vector<std::pair<int, std::string>>& places) {
  std::pair<int, std::string> best;
  // A place of 0 is none, as PlaceOf returns for one outside the race. Of equal places the first
  // holds; without any, the answer is 0 and an empty text.
  for (const auto& place : places)
    if (place.first > 0 && (best.first == 0 || place.first < best.first)) best = place;
  return JsonNode::Object({{"ranking", best.first}, {"at", best.second}});
}

}  // namespace standin

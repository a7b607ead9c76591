// What tournaments bring besides their results: tags that grow with what somebody does in them, this month's standing,
// and the event for those who hold them.
#include <algorithm>

#include "engine/base/number_text.h"
#include "standin/dates.h"
#include "standin/features/features.h"
#include "standin/features/tournaments.h"
#include "standin/gifts.h"
#include "standin/numbers.h"
#include "standin/rivals.h"
#include "standin/tags.h"
#include "standin/terms.h"

namespace standin {
namespace {

constexpr std::size_t MOST_TOURNAMENTS = 3;
// Keys of the catalog's groups, and also the names under which the answer lists them.
constexpr const char* GROUPS[] = {"event", "monthly", "owner"};

bool IsWeekend(double now) {
  const DayOfWeek day = DateHere(now).DayOfWeek();
  return day == DayOfWeek::Saturday || day == DayOfWeek::Sunday;
}

JsonNode GroupNow(const Records& call, std::string_view name) {
  return Held(call, call.catalog.Json("tournament_standings.json")[name]);
}

// What somebody has done in the present term of a group: {"battles", "wins", ..., "given_ID" for its tags}
JsonNode DeedsOf(Records& call, std::string_view group, std::int64_t playerId) {
  // The term is part of the key, so deeds and given tags of another term neither count nor stand
  // in the way in this one.
  return call.DocumentOf("tournament deeds", playerId)[InEdition(GroupNow(call, group), group)];
}

bool IsDone(const JsonNode& tag, const JsonNode& deeds) {
  return NumberOf(deeds, tag["deed"].Value()) >= NumberOf(tag, "of");
}

JsonNode TagJson(Call& call, const JsonNode& row, const JsonNode& deeds) {
  // Capped, so that more than enough still shows as complete: 7 of 5 becomes 5 of 5.
  const int of = NumberOf(row, "of"), done = std::min(NumberOf(deeds, row["deed"].Value()), of);
  const char* status = done == of ? "complete" : "progress";
  // A weekend's deeds grow only on weekends. On other days the tag shows as out of term, but keeps
  // its progress.
  const bool isOpen = !row["deed"].Value().starts_with("weekend") || IsWeekend(call.now);
  return TagKind::Find(call.catalog, row["tag"].Value())
      .LevelJson(1)
      .Set("term", isOpen ? "valid" : "invalid")
      .Set("exp", NumberOf(row, "total_exp") * done / of)
      .Set("total_exp", row["total_exp"])
      .Set("status", status)
      .Set("challenge",
           JsonNode::Object({{"text", row["text"]}, {"exp", done}, {"total_exp", of}, {"status", status}}));
}

// Which the caller has earned.
void GiveTournamentTags(Call& call) {
  // Gives to whoever the call is for at the moment; CountTournamentDeeds changes that for another
  // player. The mark is kept beside the deeds of the term, so a tag is given once in each term,
  // however often this runs.
  for (const char* name : GROUPS) {
    JsonNode deeds = DeedsOf(call, name, call.Me().id);
    for (const JsonNode& tag : GroupNow(call, name)["tags"].Items()) {
      const std::string id(tag["tag"].Value()), given = "given_" + id;
      if (!IsDone(tag, deeds) || deeds.Has(given)) continue;
      deeds.Set(given, true);
      Give(call, JsonNode::Object({{"reward_type", "TAG"}, {"tag_id", id}}));
    }
  }
}

JsonNode Challenges(Call& call) {
  GiveTournamentTags(call);  // in older worlds they have waited for this
  JsonNode answer = JsonNode::Object();
  for (const char* name : GROUPS) {
    JsonNode group = GroupNow(call, name), tags = JsonNode::Array();
    const double end = ReadNumber<double>(group["to_datetime"].Value());
    // The end is exclusive: a group that ends now is left out of the answer.
    if (end <= call.now) continue;
    for (const JsonNode& row : group["tags"].Items()) tags.Add(TagJson(call, row, DeedsOf(call, name, call.Me().id)));
    group.Remove("tags");
    // A second less, so that a term that ends at midnight shows 23:59:59 of its last day and not
    // the day after.
    answer.Set(name, group.Set("tag_list", tags).Set("to_datetime", end - 1000));  // shown as it is
  }
  return answer;
}

// --- This month's standing of all players

// A rival plays as time allows, in the whole month or on its weekends alone.
int PointsOf(const Call& call, const Rival& rival, bool onWeekends) {
  // In the middle of the month a rival of rank 10 has 0.5 * 20 * 10 = 100 points. On weekends
  // alone, each brings him up to 3 * 10 = 30, of which he has 15 when Sunday begins.
  constexpr int FOR_RANK = 20, ON_A_WEEKEND = 3;
  const auto gained = [&](double from, double to, int whole) {
    // Clamped: a weekend still to come brings 0, and one that is over its whole sum, no more.
    return static_cast<int>(std::clamp((call.now - from) / (to - from), 0.0, 1.0) * whole * rival.rank);
  };
  const Edition month =
      Edition::Now(call, NumberOf(call.catalog.Json("tournament_standings.json")["monthly"], "again"));
  if (!onWeekends) return gained(month.begin, month.end, FOR_RANK);
  int points = 0;
  // Weekends are found by their Saturdays. If the term begins on a Sunday, that day brings
  // nothing; if a Saturday is its last day, the weekend is still reckoned over both days.
  for (DateTime day = DateHere(month.begin); Beginning(day) < month.end; day = day + TimeSpan::FromDays(1))
    if (day.DayOfWeek() == DayOfWeek::Saturday)
      points += gained(Beginning(day), Beginning(day + TimeSpan::FromDays(2)), ON_A_WEEKEND);
  return points;
}

JsonNode Players(Call& call, bool onWeekends) {
  struct Row {
    std::int64_t id;
    int points;
  };
  std::vector<Row> rows;
  for (const std::string& player : call.store.Keys("player")) {
    const auto id = ReadNumber<std::int64_t>(player);
    rows.push_back({id, NumberOf(DeedsOf(call, "monthly", id), onWeekends ? "weekend_points" : "points")});
  }
  for (const Rival& rival : Rivals::All(call.catalog)) rows.push_back({rival.id, PointsOf(call, rival, onWeekends)});
  // Stable, so among equals players stand before rivals, who were added after them.
  std::ranges::stable_sort(rows, std::greater(), &Row::points);
  JsonNode players = JsonNode::Array();
  // Numbers simply count up, so equals get different ones here, unlike the shared ranks within a
  // tournament.
  for (const Row& row : rows)
    players.Add(PersonJson(call, row.id).Set("order_no", players.Count() + 1).Set("point", row.points));
  return JsonNode::Object({{"tag_display_player", players}});
}

JsonNode ClimaxBattles(Call& call) {
  return JsonNode::Object({{"custom_battle", TournamentsJson(call, TournamentPhase::OVER, MOST_TOURNAMENTS)}});
}

// Its result names those that were over when it ended.
JsonNode OrganiserEvent(Call& call) {
  const JsonNode event = Held(call, call.catalog.Json("organiser_event.json"));
  const auto end = ReadNumber<double>(event["schedule"][std::size_t{0}]["to_time"].Value());
  const TournamentPhase phase = call.now < end ? TournamentPhase::HELD : TournamentPhase::OVER;
  // Needs its name: as long as it lives, the call's clock stands no later than the event's end,
  // and the list below is read by that clock. Without it, tournaments that finished afterwards
  // would enter the result.
  const AtMoment then(call, std::min(call.now, end));
  JsonNode ranked = JsonNode::Array();
  for (const JsonNode& battle : TournamentsJson(call, phase, MOST_TOURNAMENTS).Items()) {
    JsonNode row = battle.Clone().Set("ranking", ranked.Count() + 1);
    if (battle.Has("battle_cnt")) {  // he takes part
      // The id is text in the answer, so the caller's is turned into text to compare them.
      const bool isPromoter = battle["promoter_user"]["user_id"].Value() == NumberText(call.Me().id);
      row.Set("join_as", isPromoter ? "promoter" : "member");
    }
    ranked.Add(row);
  }
  return event.Clone().Set("custom_battle", ranked);
}

}  // namespace

// Counts each deed in the present term of every group, and on a weekend once more under its
// "weekend_" name. For a player who no longer exists it does nothing.
void CountTournamentDeeds(Call& call, std::int64_t playerId, const TournamentDeeds& done) {
  Player* player = call.Find(playerId);
  if (!player) return;
  JsonNode all = call.DocumentOf("tournament deeds", playerId);
  for (const char* group : GROUPS) {
    const std::string term = InEdition(GroupNow(call, group), group);
    if (!all.Has(term)) all.Set(term, JsonNode::Object());
    // Shares its node with `all`: what is set here reaches the document without being written
    // back.
    JsonNode deeds = all[term];
    for (const auto& [deed, count] : done) {
      const auto add = [&](const std::string& key) {
        const int before = NumberOf(deeds, key);
        // A streak is the longest so far and not a sum: 4 and then 2 stays 4, while 4 wins and 2
        // more make 6. The deed's own name decides, so "weekend_streak" follows the same rule.
        deeds.Set(key, std::string_view(deed) == "streak" ? std::max(before, count) : before + count);
      };
      add(deed);
      if (IsWeekend(call.now)) add("weekend_" + std::string(deed));
    }
  }
  if (playerId == call.Me().id) return GiveTournamentTags(call);
  // Tags go to whoever the call is for, so he takes the caller's place until the function ends.
  const AsPlayer him(call, *player);
  GiveTournamentTags(call);
}

void AddTournamentStandingRoutes(Routes& routes) {
  routes["/custombattle/challenge"] = {Challenges};
  routes["/custombattle/achievementpermanent"] = {[](Call& call) { return Players(call, false); }};
  routes["/custombattle/achievementweekend"] = {[](Call& call) { return Players(call, true); }};
  routes["/custombattle/achievementclimaxbattle"] = {ClimaxBattles};
  routes["/custombattle/createeventranking"] = {OrganiserEvent};
}

}  // namespace standin

// The championship of world/championship.json, held three times a year. While its rounds are fought, people qualify for
// the next one. world/championship_beginning.json gives everybody his first points.
#include "standin/features/championship.h"

#include <algorithm>

#include "engine/base/number_text.h"
#include "standin/dates.h"
#include "standin/features/class_match.h"
#include "standin/features/decks.h"
#include "standin/features/features.h"
#include "standin/features/missions.h"
#include "standin/features/royal_battle.h"
#include "standin/numbers.h"
#include "standin/terms.h"

namespace standin {
namespace {

constexpr double HALF_A_DAY = 43'200'000;  // where clocks change, a day's end is an hour away

std::string TitleAt(int place) {
  return place >= 1 && place <= 3 ? "champ_" + NumberText(place) : "champ_enjoy";
}

// --- Seasons

// After the day on which a season begins: "20263", "3rd" from September on.
JsonNode NamesOf(double begin) {
  constexpr const char* NAMES[] = {"1st", "2nd", "3rd"};
  const DateTime date = DateHere(begin);
  const int place = (date.Month() - 1) / 4;
  return JsonNode::Object({{"skarvel_season", NumberText(date.Year()) + NumberText(place + 1)},
                           {"season_year", date.Year()},
                           {"season_name", NAMES[place]}});
}

struct Season {
  JsonNode world;  // championship.json with the times of that season
  JsonNode json;   // its names, times and terms

  static Season Now(const Records& call) { return At(call, call.now); }
  static Season At(const Records& call, double moment) {
    const JsonNode world = Held(call.store, moment, call.catalog.Json("championship.json"));
    const JsonNode& terms = world["schedule"];
    const double begin = NumberOf<double>(terms[std::size_t{0}], "from_time");
    return {world, NamesOf(begin)
                       .Set("from_time", begin)
                       .Set("to_time", terms[terms.Count() - 1]["to_time"])
                       .Set("schedule", terms)
                       .Set("skill_adjust", world["skill_adjust"])};
  }
  Season Before(const Records& call) const { return At(call, NumberOf<double>(json, "from_time") - HALF_A_DAY); }
  Season Next(const Records& call) const { return At(call, NumberOf<double>(json, "to_time") + HALF_A_DAY); }

  std::int64_t Number() const { return ReadNumber<std::int64_t>(world["edition"].Value()); }

  std::string Id() const { return std::string(json["skarvel_season"].Value()); }
  const JsonNode& Term(const Records& call) const {
    const auto& terms = json["schedule"].Items();
    const auto term =
        std::ranges::find_if(terms, [&](const JsonNode& each) { return call.now < NumberOf<double>(each, "to_time"); });
    return term == terms.end() ? terms.back() : *term;
  }
};

// When the last term of that name ends.
double EndOf(const JsonNode& season, std::string_view name) {
  double end = 0;
  for (const JsonNode& term : season["schedule"].Items())
    if (term["term"].Value() == name) end = NumberOf<double>(term, "to_time");
  return end;
}

// The race of its rounds, without players.
PointRace RaceOf(const Records& call, const JsonNode& season) {
  PointRace race{.to = EndOf(season, "battle"),
                 .start = NumberOf(call.catalog.Json("championship.json"), "qualifying_max_point"),
                 .forRank = 20};
  for (const JsonNode& term : season["schedule"].Items())
    if (race.from == 0 && term["term"].Value() == "battle") race.from = NumberOf<double>(term, "from_time");
  return race;
}

JsonNode ChampionsIn(Call& call, const PointRace& race) {
  constexpr int CHAMPIONS = 3;
  JsonNode champions = JsonNode::Array();
  for (const JsonNode& row : race.Ranking(call, false).Items())
    if (NumberOf(row, "ranking") <= CHAMPIONS)
      champions.Add(row.Clone().Set("curr_skarvel_title_id", TitleAt(NumberOf(row, "ranking"))));
  return champions;
}

// --- What somebody does while people qualify for a season: {"win": 2}, kept under its number

JsonNode DeedsFor(Records& call, std::int64_t playerId, std::int64_t season) {
  return call.DocumentOf("championship deeds", playerId)[NumberText(season)];
}

void SetDeed(Records& call, std::int64_t playerId, std::int64_t season, std::string_view deed, std::int64_t times) {
  JsonNode deeds = DeedsFor(call, playerId, season);
  if (!deeds) deeds = JsonNode::Object();
  call.DocumentOf("championship deeds", playerId).Set(NumberText(season), deeds.Set(deed, times));
}

bool IsQualifying(const Records& call, const Season& season) {
  return season.Term(call)["term"].Value() == "qualifying";
}

// --- How a player stands: {"season": names and times, "first_points", "knows": he has looked at it, "qualified": his
// points of the qualifying term, "point", "battles", "wins" and "streak" of all rounds, "rounds": {"1": {"battles",
// "wins", "record"}}, and "told" and "told_qualified"}

class Standing {
 public:
  explicit Standing(Call& call) : Standing(call, call.Me().id) {}
  Standing(Records& call, std::int64_t playerId) : season(Season::Now(call)), call_(call), playerId_(playerId) {
    all_ = StandingsOf(call.DocumentOf("championship", playerId), season.Number(),
                       [this](const JsonNode&) { return Beginner(); });
    json = all_.front();
    for (const JsonNode& each : all_)
      if (each.Has("deeds")) TakeOver(each);
    const int points = NumberOf(json, "first_points") + PointsFor(season.Number());
    json.Set("season", season.json).Set("qualified", std::min(points, NumberOf(season.world, "qualifying_max_point")));
  }

  const Season season;
  JsonNode json;

  std::string_view Term() const { return season.Term(call_)["term"].Value(); }

  int QualifyingPoints() const { return NumberOf(json, "qualified"); }
  bool TakesPart() const { return QualifyingPoints() >= NumberOf(season.world, "qualifying_point_threshold"); }

  // Of the present season, and of those before.
  static int PointOf(const JsonNode& standing) { return NumberOf(standing, "qualified") + NumberOf(standing, "point"); }
  PointRace RaceOf(const JsonNode& standing) const {
    PointRace race = standin::RaceOf(call_, standing["season"]);
    race.players = PlayersIn(call_, "championship", standing["term"], [](const JsonNode& each) {
      return NumberOf(each, "battles") > 0 ? std::optional(PointOf(each)) : std::nullopt;
    });
    return race;
  }
  int PlaceIn(const JsonNode& standing) const { return RaceOf(standing).PlaceOf(call_, playerId_); }
  int Place() const { return PlaceIn(json); }
  const std::vector<JsonNode>& All() const { return all_; }
  JsonNode Named(std::string_view id) const {
    const auto found = std::ranges::find_if(
        all_, [&](const JsonNode& each) { return each["season"]["skarvel_season"].Value() == id; });
    return found == all_.end() ? JsonNode() : *found;
  }
  JsonNode Result() const { return LastResult(all_, Term() == "result"); }

  JsonNode JsonOf(const JsonNode& standing) const {
    JsonNode told = standing["season"].Clone();
    for (const char* key : {"qualifying_point_threshold", "qualifying_max_point", "desc_url"})
      told.Set(key, season.world[key]);
    JsonNode wins = JsonNode::Object();
    for (const std::string n : {"1", "2", "3"}) wins.Set("round" + n, NumberOf(standing["rounds"][n], "wins"));
    return told.Set("point", PointOf(standing)).Set("ranking", PlaceIn(standing)).Set("win_cnt", wins);
  }

  // With the record of its present term.
  JsonNode TermJson(Call& call) const {
    const std::string name(Term());
    const JsonNode told = JsonOf(json);
    if (name == "qualifying")
      return told.Clone().Set(name,
                              JsonNode::Object({{"mission", Missions(EndOf(season.json, name), season.Number())}}));
    if (name == "totalization") return told.Clone().Set(name, JsonNode::Object());
    if (name == "result")
      return told.Clone().Set(name, JsonNode::Object({{"champion", ChampionsIn(call, RaceOf(json))}}));
    const std::string round(season.Term(call_)["round"].Value());
    return told.Clone().Set("round" + round, Round(round));
  }

  // The next season, for which people already qualify.
  JsonNode NextJson() const {
    const JsonNode coming = season.Next(call_).json;
    const double end = EndOf(coming, "qualifying");
    const JsonNode term =
        JsonNode::Object({{"term", "qualifying"}, {"from_time", EndOf(season.json, "qualifying")}, {"to_time", end}});
    JsonNode next = JsonOf(json).Set("point", PointsFor(season.Number() + 1)).Set("ranking", 0);
    for (const JsonMember& member : coming.Members()) next.Set(member.Key(), member.value);
    return next.Set("schedule", JsonNode::Array({term}))
        .Set("qualifying", JsonNode::Object({{"mission", Missions(end, season.Number() + 1)}}));
  }

  JsonNode CountRound(const std::string& n, bool hasWon) const {
    JsonNode rounds = json["rounds"];
    if (!rounds.Has(n)) rounds.Set(n, JsonNode::Object({{"battles", 0}, {"wins", 0}, {"record", JsonNode::Object()}}));
    JsonNode round = rounds[n];
    return round.Set("battles", NumberOf(round, "battles") + 1).Set("wins", NumberOf(round, "wins") + hasWon);
  }

 private:
  int PointsFor(std::int64_t number) const {
    const JsonNode deeds = DeedsFor(call_, playerId_, number);
    int points = 0;
    for (const JsonNode& mission : season.world["mission"].Items())
      if (NumberOf(deeds, mission["deed"].Value()) >= NumberOf(mission, "clear_cnt"))
        points += NumberOf(mission, "reward_point");
    return points;
  }

  JsonNode Beginner() const {
    const JsonNode& from = call_.catalog.Json("championship_beginning.json");
    JsonNode beginner =
        JsonNode::Object({{"first_points", from["point"]}, {"battles", 0}, {"rounds", JsonNode::Object()}});
    return from.Has("knows") ? beginner.Set("knows", true) : beginner;
  }

  // Once a standing said how much he had done before its qualifying term began, and by its end.
  void TakeOver(JsonNode older) {
    const JsonNode done = call_.DocumentOf("deeds", playerId_);
    const auto takeOver = [&](const char* before, std::int64_t number) {
      for (const JsonNode& mission : season.world["mission"].Items()) {
        const std::string_view deed = mission["deed"].Value();
        SetDeed(call_, playerId_, number, deed, NumberOf(done[deed], "ever") - NumberOf(older[before], deed));
      }
    };
    const auto number = ReadNumber<std::int64_t>(older["term"].Value());
    if (older.Has("next_deeds")) takeOver("next_deeds", number + 1);
    if (older.Has("qualified"))
      older.Set("first_points", older["qualified"]);
    else
      takeOver("deeds", number);
    for (const char* key : {"deeds", "next_deeds", "is_over", "past", "news"}) older.Remove(key);
  }

  JsonNode Missions(double toTime, std::int64_t number) const {
    const JsonNode deeds = DeedsFor(call_, playerId_, number);
    JsonNode missions = JsonNode::Array();
    for (const JsonNode& mission : season.world["mission"].Items()) {
      const int wanted = NumberOf(mission, "clear_cnt"),
                done = std::min(NumberOf(deeds, mission["deed"].Value()), wanted);
      missions.Add(mission.Clone()
                       .Set("cnt", done)
                       .Set("status", done == wanted ? "complete" : "progress")
                       .Set("to_time", toTime));
    }
    return missions;
  }

  JsonNode Round(const std::string& n) const {
    const JsonNode &known = season.world["round"][n], &mine = json["rounds"][n];
    JsonNode round = Decks::RuleOf(call_, known["deck_kind"].Value());
    for (const JsonMember& member : known.Members()) round.Set(member.Key(), member.value);
    if (n == "2") {  // the cup of the month in which it is fought
      const DateTime date = DateHere(NumberOf<double>(season.Term(call_), "from_time"));
      round.Set("cup_id", "cup" + NumberText(date.Year()) + NumberText(date.Month(), 2));
    }
    if (n == "3") round.Set("element_correction", RoyalCorrectionsOf(call_, "BO3"));
    return round.Set(n == "3" ? "game_cnt" : "play_cnt", NumberOf(mine, "battles"))
        .Set(n == "3" ? "game_continuous_win_cnt" : "continuous_win_cnt", NumberOf(json, "streak"));
  }

  Records& call_;
  const std::int64_t playerId_;
  std::vector<JsonNode> all_;
};

// --- Answers

JsonNode Info(Call& call) {
  Standing standing(call);
  standing.json.Set("knows", true);
  JsonNode seasons = JsonNode::Array({standing.TermJson(call)});
  if (standing.Term() != "qualifying") seasons.Add(standing.NextJson());
  return JsonNode::Object({{"skarvel", seasons}});
}

// Who has finished that season at the top, also when the player was not there yet.
JsonNode ChampionsOf(Call& call, const std::string& seasonId) {
  constexpr int OLDEST = 30;
  const Standing standing(call);
  if (const JsonNode known = standing.Named(seasonId)) return ChampionsIn(call, standing.RaceOf(known));
  Season season = standing.season;
  for (int i = 0; i < OLDEST; ++i) {
    season = season.Before(call);
    if (season.Id() == seasonId) return ChampionsIn(call, RaceOf(call, season.json));
  }
  throw Refusal{APIStatus::PARAMETER_INVALID};
}

JsonNode Banner(Call& call) {
  Standing standing(call);
  standing.json.Set("knows", true);
  const JsonNode& world = standing.season.world;
  const std::string last = standing.season.Before(call).Id();
  const JsonNode banners = world["banner"].Clone();
  for (JsonNode banner : banners.Items()) {
    std::string link(banner["link"].Value());
    if (const std::size_t at = link.find("{last}"); at != std::string::npos) link.replace(at, 6, last);
    banner.Set("link", link);
  }
  return standing.JsonOf(standing.json)
      .Set("top_ranking", ChampionsIn(call, standing.RaceOf(standing.json)))
      .Set("top_tie_text", world["top_tie_text"])
      .Set("banner", banners);
}

// The present season and all in which he has fought.
JsonNode Reports(Call& call) {
  const Standing standing(call);
  JsonNode list = JsonNode::Array();
  for (const JsonNode& each : standing.All()) {
    const JsonNode& season = each["season"];
    if (list.Count() > 0 && NumberOf(each, "battles") == 0) continue;
    list.Add(season.Clone()
                 .Set("season_qualifying_to_time", EndOf(season, "qualifying"))
                 .Set("season_battle_to_time", EndOf(season, "battle"))
                 .Set("season_totalize_to_time", EndOf(season, "totalization")));
  }
  return JsonNode::Object({{"season_list", list}});
}

JsonNode Report(Call& call) {
  const Standing standing(call);
  const JsonNode asked = standing.Named(call.Text("skarvel_season"));
  if (!asked) throw Refusal{APIStatus::PARAMETER_INVALID};
  JsonNode report = standing.JsonOf(asked);
  if (NumberOf(asked, "qualified") < NumberOf(report, "qualifying_point_threshold")) return report;
  for (const std::string n : {"1", "2", "3"}) {
    const JsonNode& round = asked["rounds"][n];
    JsonNode record = round.Has("record") ? round["record"].Clone() : JsonNode::Object();
    if (n == "3" && !record.Has("game")) record.Set("game", JsonNode::Object());
    report.Set("round" + n + "_battle_record", record);
  }
  return report;
}

JsonNode Ranking(Call& call) {
  const Standing standing(call);
  const JsonNode asked = standing.Named(call.Text("skarvel_season"));
  if (!asked) throw Refusal{APIStatus::PARAMETER_INVALID};
  return JsonNode::Object({{"my_ranking", standing.PlaceIn(asked)},
                           {"ranking", standing.RaceOf(asked).Ranking(call, call.Text("type") == "friend")}});
}

JsonNode Summary(Call& call) {
  const JsonNode& world = call.catalog.Json("championship.json");
  return JsonNode::Object({{"top_ranking", ChampionsOf(call, call.Text("skarvel_season"))},
                           {"top_tie_text", world["top_tie_text"]},
                           {"summary_text", world["summary_text"]}});
}

}  // namespace

JsonNode ChampionshipSeason(Call& call) {
  return Season::Now(call).json;
}
JsonNode NextChampionshipSeason(Call& call) {
  return Season::Now(call).Next(call).json;
}

void CountForChampionship(Call& call, std::string_view deed, std::int64_t times) {
  const auto& missions = call.catalog.Json("championship.json")["mission"].Items();
  if (std::ranges::none_of(missions, [&](const JsonNode& mission) { return mission["deed"].Value() == deed; })) return;
  const Season season = Season::Now(call);
  const std::int64_t next = season.Number() + !IsQualifying(call, season), me = call.Me().id;
  SetDeed(call, me, next, deed, NumberOf(DeedsFor(call, me, next), deed) + times);
}

void TellChampionship(Call& call, JsonNode& answer) {
  const Standing standing(call);
  const JsonNode& season = standing.season.json;
  if (!answer.Has("skarvel")) {
    answer.Set("skarvel", JsonNode::Object({{"info_update_time", season["from_time"]},
                                            {"round1_preparation_from_time", EndOf(season, "qualifying")},
                                            {"totalization_from_time", EndOf(season, "battle")}}));
  }
  const auto tell = [&](const char* result, const JsonNode& of, int place, int point) {
    JsonNode told = JsonNode::Object({{"skarvel_title_id", TitleAt(place)}, {"ranking", place}, {"point", point}});
    for (const char* key : {"skarvel_season", "season_year", "season_name"}) told.Set(key, of["season"][key]);
    answer.Set(result, told);
  };
  const JsonNode& json = standing.json;
  const bool isOpen = standing.Term() == "preparation" || standing.Term() == "battle";
  if (isOpen && json.Has("knows") && standing.TakesPart() &&
      TellOnce(json, "told_qualified", standing.QualifyingPoints()))
    tell("skarvel_qualifying_result", json, 0, standing.QualifyingPoints());
  if (const JsonNode result = standing.Result(); result && TellOnce(result, "told", NumberOf(result, "battles")))
    tell("skarvel_result", result, standing.PlaceIn(result), Standing::PointOf(result));
}

void RequireRound(Call& call, std::string_view round) {
  const Standing standing(call);
  if (call.Text("skarvel_season") != standing.season.Id())
    throw Refusal{APIStatus::ERRORS_PVPBATTLE_INVALIDSKARVELSEASON};
  const JsonNode& term = standing.season.Term(call);
  if (term["term"].Value() != "battle" || term["round"].Value() != round || !standing.TakesPart())
    throw Refusal{APIStatus::ERRORS_PVPBATTLE_SKARVELOUTOFSCHEDULE};
  const JsonNode& known = standing.season.world["round"][round];
  if (NumberOf(standing.json["rounds"][round], "battles") >=
      NumberOf(known, known.Has("game_cnt_limit") ? "game_cnt_limit" : "battle_cnt_limit"))
    throw Refusal{APIStatus::ERRORS_PVPBATTLE_REACHLIMITBATTLECNT};
}

void RecordChampionshipBattle(Call& call, std::string_view type, int deckNo, bool hasWon, JsonNode& answer) {
  if (type != "L1" && type != "L2") return;
  const Standing standing(call);
  if (IsQualifying(call, standing.season)) return;  // the season of that round is over
  const std::string n(type.substr(1));
  const JsonNode round = standing.CountRound(n, hasWon);
  const std::string deckKind(standing.season.world["round"][n]["deck_kind"].Value());
  CountByDeckType(call, round["record"], deckKind, deckNo, hasWon);
  answer.Set("skarvel", CountForPoints(standing.json, hasWon)
                            .Set("skarvel_season", standing.season.json["skarvel_season"])
                            .Set("round", ReadNumber<int>(n))
                            .Set("ranking", standing.Place()));
}

JsonNode ChampionshipStandingOf(Records& call, std::int64_t playerId) {
  const Standing standing(call, playerId);
  JsonNode told = JsonNode::Object({{"ranking", standing.Place()}});
  for (const char* key : {"continuous_win_cnt", "game_continuous_win_cnt"})
    told.Set(key, NumberOf(standing.json, "streak"));
  return told;
}

Honours ChampionshipHonoursOf(Records& call, std::int64_t playerId) {
  const Standing standing(call, playerId);
  const JsonNode result = standing.Result();
  std::vector<std::pair<int, std::string>> places;
  for (const JsonNode& each : standing.All()) {
    const JsonNode& season = each["season"];
    places.emplace_back(standing.PlaceIn(each),
                        std::string(season["season_year"].Value()) + " " + std::string(season["season_name"].Value()));
  }
  return {result ? TitleAt(standing.PlaceIn(result)) : "", BestPlace(places)};
}

JsonNode CountChampionshipSeries(Records& call, std::int64_t playerId, bool hasWon) {
  const Standing standing(call, playerId);
  const JsonNode record = standing.CountRound("3", hasWon)["record"];
  const JsonNode game = record["game"];
  JsonNode(record).Set("game", JsonNode::Object({{"game_count", NumberOf(game, "game_count") + 1},
                                                 {"game_won_count", NumberOf(game, "game_won_count") + hasWon}}));
  const JsonNode counted = CountForPoints(standing.json, hasWon);
  JsonNode result = JsonNode::Object({{"point_detail", counted["point_detail"]}, {"ranking", standing.Place()}});
  for (const std::string when : {"_before", "_after"}) {
    result.Set("point" + when, counted["point" + when]);
    for (const std::string count : {"win_cnt", "play_cnt", "continuous_win_cnt"})
      result.Set("game_" + count + when, counted[count + when]);
  }
  return result;
}

void AddChampionshipRoutes(Routes& routes) {
  routes["/skarvel/info"] = {Info};
  routes["/skarvel/banner"] = {Banner};
  routes["/skarvel/report"] = {Reports};
  routes["/skarvel/reportdetail"] = {Report};
  routes["/skarvel/ranking"] = {Ranking};
  routes["/skarvel/summary"] = {Summary};
}

}  // namespace standin

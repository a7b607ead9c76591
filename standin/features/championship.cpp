// The championship of world/championship.json. Its terms are counted from the day on which somebody first asks for it;
// once they are over, the next season begins. world/championship_beginning.json gives everybody his first points, and
// may have the "next_season" beside this one.
#include "standin/features/championship.h"

#include <algorithm>

#include "engine/base/number_text.h"
#include "standin/dates.h"
#include "standin/features/class_match.h"
#include "standin/features/cups.h"
#include "standin/features/features.h"
#include "standin/features/missions.h"
#include "standin/features/royal_battle.h"

namespace standin {
namespace {

constexpr int SEASONS_A_YEAR = 3;

int IntOf(const JsonNode& node, std::string_view key) {
  return node.Has(key) ? ReadNumber<int>(node[key].Value()) : 0;
}

double TimeOf(const JsonNode& node, std::string_view key) {
  return ReadNumber<double>(node[key].Value());
}

// --- Seasons

// Of seasons counted from the year 0: "20263", "3rd".
JsonNode NamesOf(int number) {
  constexpr const char* NAMES[SEASONS_A_YEAR] = {"1st", "2nd", "3rd"};
  const int year = number / SEASONS_A_YEAR, place = number % SEASONS_A_YEAR;
  return JsonNode::Object({{"skarvel_season", NumberText(year) + NumberText(place + 1)},
                           {"season_year", year},
                           {"season_name", NAMES[place]}});
}

const JsonNode* TermAt(const JsonNode& season, double now) {
  const auto& terms = season["schedule"].Items();
  const auto term = std::ranges::find_if(terms, [&](const JsonNode& each) { return now <= TimeOf(each, "to_time"); });
  return term == terms.end() ? nullptr : &*term;
}

struct Season {
  int number;
  JsonNode json;  // its names, times and terms

  static Season Now(Call& call) {
    const JsonNode& world = call.catalog.Json("championship.json");
    const std::optional<std::string> known = call.store.Get("championship", "");
    const DateTime today = DateHere(call.now);
    JsonNode begun = known ? JsonNode::Parse(*known)
                           : JsonNode::Object({{"time", call.now},
                                               {"number", today.Year() * SEASONS_A_YEAR + (today.Month() - 1) / 4}});
    JsonNode terms = WithDates(world["schedule"], TimeOf(begun, "time"));
    if (TimeOf(terms[terms.Count() - 1], "to_time") < call.now) {
      begun.Set("time", call.now).Set("number", IntOf(begun, "number") + 1);
      terms = WithDates(world["schedule"], call.now);
    }
    call.store.Put("championship", "", begun.Write(JsonScalars::Typed));
    const int number = IntOf(begun, "number");
    return {number, NamesOf(number)
                        .Set("from_time", terms[std::size_t{0}]["from_time"])
                        .Set("to_time", terms[terms.Count() - 1]["to_time"])
                        .Set("schedule", terms)
                        .Set("skill_adjust", WithDates(world["skill_adjust"], TimeOf(begun, "time")))};
  }

  const JsonNode& Term(const Call& call) const { return *TermAt(json, call.now); }
  // When the first term of that name ends, or the last one begins.
  double EndOf(std::string_view name) const {
    double end = 0;
    for (const JsonNode& term : json["schedule"].Items())
      if (term["term"].Value() == name) end = TimeOf(term, "to_time");
    return end;
  }
};

// --- How a player stands: {"season": names and times, "deeds": {"win": how many he had done before}, "first_points",
// "qualified": points at the end of the qualifying term, "point", "battles", "wins" and "streak" of all rounds,
// "rounds": {"1":
// {"battles", "wins", "record"}}, "told": [...], "past": {"20262": as he stood}, "news": what the home has to tell}

class Standing {
 public:
  explicit Standing(Call& call) : Standing(call, call.Me().id) {}
  Standing(Call& call, std::int64_t playerId)
      : season(Season::Now(call)),
        json(call.DocumentOf("championship", playerId)),
        call_(call),
        world_(call.catalog.Json("championship.json")) {
    if (json["season"]["skarvel_season"].Value() != season.json["skarvel_season"].Value()) Begin();
    const std::string_view term = season.Term(call)["term"].Value();
    if (term == "qualifying") return;
    if (!json.Has("qualified")) {
      json.Set("qualified", QualifyingPoints());
      if (TakesPart()) Announce("skarvel_qualifying_result", json["qualified"]);
    }
    if (term == "result") End();
  }

  const Season season;
  JsonNode json;

  int QualifyingPoints() const {
    if (json.Has("qualified")) return IntOf(json, "qualified");
    int points = IntOf(json, "first_points");
    for (const JsonNode& mission : world_["mission"].Items())
      if (DoneOf(mission) >= IntOf(mission, "clear_cnt")) points += IntOf(mission, "reward_point");
    return points;
  }
  bool TakesPart() const { return QualifyingPoints() >= Threshold(); }
  int Point() const { return QualifyingPoints() + IntOf(json, "point"); }
  PointRace Race() const { return {Threshold(), json.Has("qualified") && TakesPart(), Point()}; }

  JsonNode SeasonJson() const {
    JsonNode told = season.json.Clone();
    for (const char* key : {"qualifying_point_threshold", "qualifying_max_point", "desc_url"})
      told.Set(key, world_[key]);
    JsonNode wins = JsonNode::Object();
    for (const std::string n : {"1", "2", "3"}) wins.Set("round" + n, IntOf(json["rounds"][n], "wins"));
    return told.Set("point", Point()).Set("ranking", Race().Place(call_)).Set("win_cnt", wins);
  }

  // With the record of its present term.
  JsonNode TermJson() const {
    const JsonNode& term = season.Term(call_);
    const std::string name(term["term"].Value());
    if (name == "qualifying")
      return SeasonJson().Set(name, JsonNode::Object({{"mission", Missions(season.EndOf(name))}}));
    if (name == "totalization") return SeasonJson().Set(name, JsonNode::Object());
    if (name == "result") return SeasonJson().Set(name, JsonNode::Object({{"champion", Champions()}}));
    const std::string round(term["round"].Value());
    return SeasonJson().Set("round" + round, Round(round));
  }

  // The next season, for which people already qualify.
  JsonNode NextJson() const {
    const JsonNode term = JsonNode::Object(
        {{"term", "qualifying"}, {"from_time", season.json["from_time"]}, {"to_time", season.json["to_time"]}});
    JsonNode next = SeasonJson().Set("point", 0).Set("ranking", 0).Set("schedule", JsonNode::Array({term}));
    const JsonNode names = NamesOf(season.number + 1);
    for (const JsonMember& name : names.Members()) next.Set(name.Key(), name.value);
    return next.Set("qualifying", JsonNode::Object({{"mission", Missions(TimeOf(season.json, "to_time"))}}));
  }

  JsonNode CountRound(const std::string& n, bool hasWon) const {
    JsonNode rounds = json["rounds"];
    if (!rounds.Has(n)) rounds.Set(n, JsonNode::Object({{"battles", 0}, {"wins", 0}, {"record", JsonNode::Object()}}));
    JsonNode round = rounds[n];
    return round.Set("battles", IntOf(round, "battles") + 1).Set("wins", IntOf(round, "wins") + hasWon);
  }

  JsonNode Champions() const {
    JsonNode champions = JsonNode::Array();
    const JsonNode ranking = Race().Ranking(call_, false);
    for (const JsonNode& row : ranking.Items()) {
      if (champions.Count() == 3) break;
      champions.Add(row.Clone().Set("curr_skarvel_title_id", TitleAt(IntOf(row, "ranking"))));
    }
    return champions;
  }

 private:
  int Threshold() const { return IntOf(world_, "qualifying_point_threshold"); }

  std::int64_t DoneOf(const JsonNode& mission) const {
    const std::string_view deed = mission["deed"].Value();
    return CountOf(call_, deed, false) - IntOf(json["deeds"], deed);
  }

  static std::string TitleAt(int place) {
    return place >= 1 && place <= 3 ? "champ_" + NumberText(place) : "champ_enjoy";
  }

  void Begin() {
    JsonNode past = json.Has("past") ? json["past"] : JsonNode::Object();
    if (json.Has("season")) {
      End();
      JsonNode last = JsonNode::Object();
      for (const char* key : {"season", "qualified", "point", "rounds"}) last.Set(key, json[key].Clone());
      past.Set(json["season"]["skarvel_season"].Value(), last);
    }
    JsonNode deeds = JsonNode::Object();
    for (const JsonNode& mission : world_["mission"].Items())
      deeds.Set(mission["deed"].Value(), CountOf(call_, mission["deed"].Value(), false));
    json.Remove("qualified");
    for (const char* key : {"point", "battles", "wins", "streak"}) json.Set(key, 0);
    json.Set("season", season.json).Set("deeds", deeds).Set("rounds", JsonNode::Object()).Set("past", past);
    json.Set("is_over", false).Set("first_points", call_.catalog.Json("championship_beginning.json")["point"]);
  }

  void End() {
    if (json["is_over"].Value() == "true" || !json.Has("qualified") || !TakesPart()) return;
    json.Set("is_over", true);
    Announce("skarvel_result", Point());
  }

  void Announce(const char* result, const JsonNode& point) {
    const int place = Race().Place(call_);
    JsonNode told = JsonNode::Object({{"skarvel_title_id", TitleAt(place)}, {"ranking", place}, {"point", point}});
    for (const char* key : {"skarvel_season", "season_year", "season_name"}) told.Set(key, json["season"][key]);
    JsonNode news = json.Has("news") ? json["news"] : JsonNode::Object();
    json.Set("news", news.Set(result, told));
  }

  JsonNode Missions(double toTime) const {
    JsonNode missions = JsonNode::Array();
    for (const JsonNode& mission : world_["mission"].Items()) {
      const std::int64_t wanted = IntOf(mission, "clear_cnt"), done = std::min(DoneOf(mission), wanted);
      missions.Add(mission.Clone()
                       .Set("cnt", done)
                       .Set("status", done == wanted ? "complete" : "progress")
                       .Set("to_time", toTime));
    }
    return missions;
  }

  JsonNode Round(const std::string& n) const {
    const JsonNode &known = world_["round"][n], &mine = json["rounds"][n];
    JsonNode round = call_.catalog.Json("deck_kinds.json")[known["deck_kind"].Value()]["rule"].Clone();
    for (const JsonMember& member : known.Members()) round.Set(member.Key(), member.value);
    if (n == "3") round.Set("element_correction", RoyalCorrectionsOf(call_, "BO3"));
    return round.Set(n == "3" ? "game_cnt" : "play_cnt", IntOf(mine, "battles"))
        .Set(n == "3" ? "game_continuous_win_cnt" : "continuous_win_cnt", json["streak"]);
  }

  Call& call_;
  const JsonNode& world_;
};

JsonNode Banner(Call& call) {
  const Standing standing(call);
  const JsonNode& world = call.catalog.Json("championship.json");
  const std::string last(NamesOf(standing.season.number - 1)["skarvel_season"].Value());
  JsonNode banners = WithDates(world["banner"], TimeOf(standing.season.json, "from_time"));
  for (JsonNode banner : banners.Items()) {
    std::string link(banner["link"].Value());
    if (const std::size_t at = link.find("{last}"); at != std::string::npos) link.replace(at, 6, last);
    banner.Set("link", link);
  }
  return standing.SeasonJson()
      .Set("top_ranking", standing.Champions())
      .Set("top_tie_text", world["top_tie_text"])
      .Set("banner", banners);
}

// The present season and all in which he has looked at it.
JsonNode Reports(Call& call) {
  const Standing standing(call);
  std::vector<JsonNode> seasons = {standing.season.json};
  for (const JsonMember& past : standing.json["past"].Members())
    seasons.insert(seasons.begin() + 1, past.value["season"]);
  JsonNode list = JsonNode::Array();
  for (const JsonNode& season : seasons) {
    const Season each{0, season};
    list.Add(season.Clone()
                 .Set("season_qualifying_to_time", each.EndOf("qualifying"))
                 .Set("season_battle_to_time", each.EndOf("battle"))
                 .Set("season_totalize_to_time", each.EndOf("totalization")));
  }
  return JsonNode::Object({{"season_list", list}});
}

JsonNode Report(Call& call) {
  const Standing standing(call);
  const std::string id = call.Text("skarvel_season");
  const JsonNode& past = standing.json["past"][id];
  const bool isNow = id == standing.season.json["skarvel_season"].Value();
  if (!isNow && !past) throw Refusal{APIStatus::PARAMETER_INVALID};
  JsonNode report = standing.SeasonJson();
  if (!isNow) {
    for (const JsonMember& member : past["season"].Members()) report.Set(member.Key(), member.value);
    report.Set("point", IntOf(past, "qualified") + IntOf(past, "point")).Set("ranking", 0);
  }
  const JsonNode& rounds = (isNow ? standing.json : past)["rounds"];
  const bool tookPart = IntOf(isNow ? standing.json : past, "qualified") >= IntOf(report, "qualifying_point_threshold");
  for (const std::string n : {"1", "2", "3"}) {
    if (!tookPart) break;
    JsonNode record = rounds[n].Has("record") ? rounds[n]["record"] : JsonNode::Object();
    if (n == "3" && !record.Has("game")) record.Set("game", JsonNode::Object());
    report.Set("round" + n + "_battle_record", record);
  }
  return report;
}

JsonNode Ranking(Call& call) {
  const PointRace race = Standing(call).Race();
  JsonNode ranking = race.Ranking(call, call.Text("type") == "friend");
  for (JsonNode row : ranking.Items()) row.Set("win_cnt", IntOf(row, "point") / 50);
  return JsonNode::Object({{"my_ranking", race.Place(call)}, {"ranking", ranking}});
}

JsonNode Summary(Call& call) {
  const JsonNode& world = call.catalog.Json("championship.json");
  return JsonNode::Object({{"top_ranking", Standing(call).Champions()},
                           {"top_tie_text", world["top_tie_text"]},
                           {"summary_text", world["summary_text"]}});
}

}  // namespace

JsonNode ChampionshipSeason(Call& call) {
  return Season::Now(call).json;
}

void TellChampionship(Call& call, JsonNode& answer) {
  Standing standing(call);
  const JsonNode& begin = standing.season.json["from_time"];
  if (!answer.Has("skarvel")) {
    answer.Set("skarvel", JsonNode::Object({{"info_update_time", begin},
                                            {"round1_preparation_from_time", standing.season.EndOf("qualifying")},
                                            {"totalization_from_time", standing.season.EndOf("battle")}}));
  }
  const JsonNode news = standing.json["news"];
  for (const JsonMember& result : news.Members()) answer.Set(result.Key(), result.value);
  standing.json.Remove("news");
}

void RequireRound(Call& call, std::string_view round) {
  const Standing standing(call);
  if (call.Text("skarvel_season") != standing.season.json["skarvel_season"].Value())
    throw Refusal{APIStatus::ERRORS_PVPBATTLE_INVALIDSKARVELSEASON};
  const JsonNode& term = standing.season.Term(call);
  if (term["term"].Value() != "battle" || term["round"].Value() != round || !standing.TakesPart())
    throw Refusal{APIStatus::ERRORS_PVPBATTLE_SKARVELOUTOFSCHEDULE};
}

void RecordChampionshipBattle(Call& call, std::string_view type, bool hasWon, JsonNode& answer) {
  if (type != "L1" && type != "L2") return;
  Standing standing(call);
  if (!standing.json.Has("qualified")) return;  // the season of that round is over
  const std::string n(type.substr(1));
  JsonNode round = standing.CountRound(n, hasWon);
  CountByDeckType(call, round["record"],
                  std::string(call.catalog.Json("championship.json")["round"][n]["deck_kind"].Value()), hasWon);
  answer.Set("skarvel", CountForPoints(standing.json, hasWon)
                            .Set("skarvel_season", standing.season.json["skarvel_season"])
                            .Set("round", ReadNumber<int>(n))
                            .Set("ranking", standing.Race().Place(call)));
}

JsonNode ChampionshipStandingOf(Call& call, std::int64_t playerId) {
  const Standing standing(call, playerId);
  return JsonNode::Object(
      {{"ranking", standing.Race().Place(call)}, {"game_continuous_win_cnt", IntOf(standing.json, "streak")}});
}

JsonNode CountChampionshipSeries(Call& call, std::int64_t playerId, bool hasWon) {
  Standing standing(call, playerId);
  const JsonNode record = standing.CountRound("3", hasWon)["record"];
  const JsonNode game = record["game"];
  JsonNode(record).Set("game", JsonNode::Object({{"game_count", IntOf(game, "game_count") + 1},
                                                 {"game_won_count", IntOf(game, "game_won_count") + hasWon}}));
  const JsonNode counted = CountForPoints(standing.json, hasWon);
  JsonNode result =
      JsonNode::Object({{"point_detail", counted["point_detail"]}, {"ranking", standing.Race().Place(call)}});
  for (const std::string when : {"_before", "_after"}) {
    result.Set("point" + when, counted["point" + when]);
    for (const std::string count : {"win_cnt", "play_cnt", "continuous_win_cnt"})
      result.Set("game_" + count + when, counted[count + when]);
  }
  return result;
}

void AddChampionshipRoutes(Routes& routes) {
  routes["/skarvel/info"] = {[](Call& call) {
    const Standing standing(call);
    JsonNode seasons = JsonNode::Array({standing.TermJson()});
    if (call.catalog.Json("championship_beginning.json").Has("next_season")) seasons.Add(standing.NextJson());
    return JsonNode::Object({{"skarvel", seasons}});
  }};
  routes["/skarvel/banner"] = {Banner};
  routes["/skarvel/report"] = {Reports};
  routes["/skarvel/reportdetail"] = {Report};
  routes["/skarvel/ranking"] = {Ranking};
  routes["/skarvel/summary"] = {Summary};
}

}  // namespace standin

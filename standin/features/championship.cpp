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

// Keeps a player's standing in each championship season and answers for it. Season works out the
// names and terms of the season at a moment; Championship loads the player's standings, brings the
// present one up to date and ranks them through PointRace. Points come from deeds, which
// CountForChampionship counts for the qualifying missions, and from battles, which CountBattle
// counts. Once the qualifying term is over, deeds go to the next season, so two seasons can be
// told at once. RequireRound is the check before a battle; RecordChampionshipBattle and
// CountChampionshipSeries count it afterwards.
constexpr double HALF_A_DAY = 43'200'000;  // where clocks change, a day's end is an hour away

// Place 0, told where there is no ranking yet, gets the same title as the fourth and later.
std::string TitleAt(int place) {
  return place >= 1 && place <= 3 ? "champ_" + NumberText(place) : "champ_enjoy";
}

// --- Seasons

// After the day on which a season begins: "20263", "3rd" from September on.
JsonNode NamesOf(double begin) {
  constexpr const char* NAMES[] = {"1st", "2nd", "3rd"};
  const DateTime date = DateHere(begin);
  // Whole division makes thirds of the year: May gives (5 - 1) / 4 = 1 and so "2nd", December 11 /
  // 4 = 2.
  const int place = (date.Month() - 1) / 4;
  return JsonNode::Object({{"skarvel_season", NumberText(date.Year()) + NumberText(place + 1)},
                           {"season_year", date.Year()},
                           {"season_name", NAMES[place]}});
}

// One season as seen from a moment. Its times are worked out for the moment given, so past and
// coming seasons can be had like the present one.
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
  // Half a day before the beginning lies inside the season before, even where a day is an hour
  // longer or shorter; from midnight it steps to about noon of the day before.
  Season Before(const Records& call) const { return At(call, NumberOf<double>(json, "from_time") - HALF_A_DAY); }
  Season Next(const Records& call) const { return At(call, NumberOf<double>(json, "to_time") + HALF_A_DAY); }

  // The key of standings and deeds. The next season's is taken to be one higher.
  std::int64_t Number() const { return ReadNumber<std::int64_t>(world["edition"].Value()); }

  std::string Id() const { return std::string(json["skarvel_season"].Value()); }
  // The first term that has not ended, so a gap belongs to the term after it, and past the last
  // end the last term stays. The reference points into this season, which must outlive it.
  const JsonNode& Term(const Records& call) const {
    const auto& terms = json["schedule"].Items();
    const auto term =
        std::ranges::find_if(terms, [&](const JsonNode& each) { return call.now < NumberOf<double>(each, "to_time"); });
    return term == terms.end() ? terms.back() : *term;
  }
  bool IsQualifying(const Records& call) const { return Term(call)["term"].Value() == "qualifying"; }
};

// When the last term of that name ends.
double EndOf(const JsonNode& season, std::string_view name) {
  // Stays 0 when the season has no term of that name.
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
  // Only the first battle term sets the start, as from is 0 until then; the end comes from the
  // last one.
  for (const JsonNode& term : season["schedule"].Items())
    if (race.from == 0 && term["term"].Value() == "battle") race.from = NumberOf<double>(term, "from_time");
  return race;
}

JsonNode ChampionsIn(Call& call, const PointRace& race) {
  constexpr int CHAMPIONS = 3;
  JsonNode champions = JsonNode::Array();
  // Goes by the place and not by the row, so with a tie more than three can be champions.
  for (const JsonNode& row : race.Ranking(call, false).Items())
    if (NumberOf(row, "ranking") <= CHAMPIONS)
      champions.Add(row.Clone().Set("curr_skarvel_title_id", TitleAt(NumberOf(row, "ranking"))));
  return champions;
}

// --- What somebody does while people qualify for a season

using Deeds = std::map<std::string, std::int64_t, std::less<>>;  // {"online_win": 2}

std::map<std::int64_t, Deeds>& DeedsOf(Records& call, std::int64_t playerId) {  // by the numbers of the seasons
  return call.RecordOf<std::map<std::int64_t, Deeds>>("championship deeds", playerId);
}

// --- How a player stands

struct RoundStanding {
  int battles = 0, wins = 0;  // in the third, series
  BattleRecord record;

  void Describe(Members& m) { m("battles", battles)("wins", wins)("record", record); }
};

struct SeasonStanding : TermStanding {  // the points and battles of all rounds
  JsonNode season;                      // its names, times and terms, as answers tell them
  int firstPoints = 0;                  // before he does anything
  int qualified = 0;                    // his points of the qualifying term
  std::map<std::string, RoundStanding> rounds;
  // The qualifying points last told to him, none until then.
  std::optional<int> toldQualified;

  // What he qualified with is kept apart from what battles brought: 300 and 45 make 345.
  int Point() const { return qualified + point; }
  std::string Id() const { return std::string(season["skarvel_season"].Value()); }
  // A copy, empty for a round not yet fought, so that asking adds nothing to the map.
  RoundStanding Round(const std::string& n) const { return rounds.contains(n) ? rounds.at(n) : RoundStanding(); }

  void Describe(Members& m) {
    TermStanding::Describe(m);
    m("season", season)("first_points", firstPoints)("qualified", qualified)("rounds", rounds);
    m("told_qualified", toldQualified);
  }
};

// One player's standings. Building it works out the present one; Enter, CountBattle and TellOnce
// are what keeps a change.
class Championship {
 public:
  explicit Championship(Call& call) : Championship(call, call.Me().id) {}
  // The standings are read as copies: all_ holds the present season in front, made by the function
  // below if there is none yet, then the older ones. What is changed in all_ lasts only after
  // Record().Keep.
  Championship(Records& call, std::int64_t playerId) : season(Season::Now(call)), call_(call), playerId_(playerId) {
    all_ = Record().From(season.Number(), [&call](const SeasonStanding*) {
      SeasonStanding beginner;
      beginner.firstPoints = NumberOf(call.catalog.Json("championship_beginning.json"), "point");
      return beginner;
    });
    SeasonStanding& now = all_.front();
    now.season = season.json;
    // Worked out anew each time from the deeds. It settles when the qualifying term ends, since
    // later deeds go to the next season. With 100 first points, 950 from missions and a maximum of
    // 1000 it is 1000.
    now.qualified =
        std::min(now.firstPoints + PointsFor(season.Number()), NumberOf(season.world, "qualifying_max_point"));
  }

  // Declared before call_, so it is initialised first and must use the constructor's parameter.
  const Season season;

  const SeasonStanding& Standing() const { return all_.front(); }
  std::string_view Term() const { return season.Term(call_)["term"].Value(); }
  bool TakesPart() const { return Standing().qualified >= NumberOf(season.world, "qualifying_point_threshold"); }

  // Of the present season, and of those before.
  PointRace RaceOf(const SeasonStanding& standing) const {
    PointRace race = standin::RaceOf(call_, standing.season);
    // Who has not fought gives no points and so takes no part in the race.
    race.players = PlayersIn<SeasonStanding>(call_, "championship", standing.term, [](const SeasonStanding& each) {
      return each.HasFought() ? std::optional(each.Point()) : std::nullopt;
    });
    return race;
  }
  int PlaceIn(const SeasonStanding& standing) const { return RaceOf(standing).PlaceOf(call_, playerId_); }
  int Place() const { return PlaceIn(Standing()); }
  const std::vector<SeasonStanding>& All() const { return all_; }
  // Null when he has no standing for that season. The pointer leads into all_ and lives no longer
  // than this object.
  const SeasonStanding* Named(std::string_view id) const {
    const auto found = std::ranges::find(all_, id, &SeasonStanding::Id);
    return found == all_.end() ? nullptr : &*found;
  }
  const SeasonStanding* Result() const { return LastResult(all_, Term() == "result"); }

  JsonNode JsonOf(const SeasonStanding& standing) const {
    // A clone, so the standing keeps its own season unchanged. The three keys come from the
    // present world, also for an older season.
    JsonNode told = standing.season.Clone();
    for (const char* key : {"qualifying_point_threshold", "qualifying_max_point", "desc_url"})
      told.Set(key, season.world[key]);
    JsonNode wins = JsonNode::Object();
    for (const std::string n : {"1", "2", "3"}) wins.Set("round" + n, standing.Round(n).wins);
    return told.Set("point", standing.Point()).Set("ranking", PlaceIn(standing)).Set("win_cnt", wins);
  }

  // With the record of its present term.
  JsonNode TermJson(Call& call) const {
    // The name of the term is also the key of its record. What remains after the three special
    // terms is told by its round, "2" under "round2".
    const std::string name(Term());
    JsonNode told = JsonOf(Standing());
    if (name == "qualifying")
      return told.Set(name, JsonNode::Object({{"mission", Missions(EndOf(season.json, name), season.Number())}}));
    if (name == "totalization") return told.Set(name, JsonNode::Object());
    if (name == "result")
      return told.Set(name, JsonNode::Object({{"champion", ChampionsIn(call, RaceOf(Standing()))}}));
    const std::string round(season.Term(call_)["round"].Value());
    return told.Set("round" + round, RoundJson(round));
  }

  // The next season, for which people already qualify.
  JsonNode NextJson() const {
    const JsonNode coming = season.Next(call_).json;
    const double end = EndOf(coming, "qualifying");
    // Qualifying for the next season starts where that for the present one ended.
    const JsonNode term =
        JsonNode::Object({{"term", "qualifying"}, {"from_time", EndOf(season.json, "qualifying")}, {"to_time", end}});
    // Starts from the present standing and replaces what differs. First points are not in it: only
    // the missions done for the next season count here.
    JsonNode next = JsonOf(Standing()).Set("point", PointsFor(season.Number() + 1)).Set("ranking", 0);
    // The coming season's names and times go over the present ones. Its full schedule is among
    // them, so the single term has to be set afterwards.
    for (const JsonMember& member : coming.Members()) next.Set(member.Key(), member.value);
    return next.Set("schedule", JsonNode::Array({term}))
        .Set("qualifying", JsonNode::Object({{"mission", Missions(end, season.Number() + 1)}}));
  }

  // --- What changes his record

  void Enter() { Record().Keep(Standing()); }
  // Gives what the answer tells of it. `count` adds the battle to the round's record.
  template <class Count>
  JsonNode CountBattle(const std::string& n, bool hasWon, Count count) {
    SeasonStanding& now = all_.front();
    RoundStanding& round = now.rounds[n];
    ++round.battles;
    round.wins += hasWon;
    count(round.record);
    // CountForPoints changes the standing as well as telling of it, so Keep has to come after it.
    const JsonNode told = CountForPoints(now, hasWon);
    Record().Keep(now);
    return told;
  }
  // The marker that the member pointer picks is set on the copy, and that copy is kept; the
  // standing in all_ stays as it was.
  bool TellOnce(SeasonStanding of, std::optional<int> SeasonStanding::*what, int says) {
    const bool isNew = standin::TellOnce(of.*what, says);
    if (isNew) Record().Keep(of);
    return isNew;
  }

 private:
  Standings<SeasonStanding>& Record() const {
    return call_.RecordOf<Standings<SeasonStanding>>("championship", playerId_);
  }
  // Looks up with find and not [], so asking leaves no empty entries in the record.
  std::int64_t CountFor(std::int64_t number, std::string_view deed) const {
    const auto& all = DeedsOf(call_, playerId_);
    const auto deeds = all.find(number);
    if (deeds == all.end()) return 0;
    const auto count = deeds->second.find(deed);
    return count == deeds->second.end() ? 0 : count->second;
  }
  // A mission pays in full or not at all: 9 of 10 wins give nothing, 10 give the whole
  // reward_point.
  int PointsFor(std::int64_t number) const {
    int points = 0;
    for (const JsonNode& mission : season.world["mission"].Items())
      if (CountFor(number, mission["deed"].Value()) >= NumberOf(mission, "clear_cnt"))
        points += NumberOf(mission, "reward_point");
    return points;
  }

  JsonNode Missions(double toTime, std::int64_t number) const {
    JsonNode missions = JsonNode::Array();
    for (const JsonNode& mission : season.world["mission"].Items()) {
      // Cut to the wanted number: 14 of 10 shows as 10 and complete.
      const auto wanted = NumberOf<std::int64_t>(mission, "clear_cnt"),
                 done = std::min(CountFor(number, mission["deed"].Value()), wanted);
      missions.Add(mission.Clone()
                       .Set("cnt", done)
                       .Set("status", done == wanted ? "complete" : "progress")
                       .Set("to_time", toTime));
    }
    return missions;
  }

  JsonNode RoundJson(const std::string& n) const {
    const JsonNode& known = season.world["round"][n];
    JsonNode round = Decks::RuleOf(call_, known["deck_kind"].Value());
    // The round's own members go over those of the deck rule where both have a key.
    for (const JsonMember& member : known.Members()) round.Set(member.Key(), member.value);
    if (n == "2") {  // the cup of the month in which it is fought
      const DateTime date = DateHere(NumberOf<double>(season.Term(call_), "from_time"));
      // A term that begins in October 2026 gets "cup202610" and keeps it if it runs into November.
      round.Set("cup_id", "cup" + NumberText(date.Year()) + NumberText(date.Month(), 2));
    }
    if (n == "3") round.Set("element_correction", RoyalCorrectionsOf(call_, "BO3"));
    // The third round counts series and tells them under other keys. The streak is that of the
    // whole season and not of the round.
    return round.Set(n == "3" ? "game_cnt" : "play_cnt", Standing().Round(n).battles)
        .Set(n == "3" ? "game_continuous_win_cnt" : "continuous_win_cnt", Standing().streak);
  }

  Records& call_;
  const std::int64_t playerId_;
  std::vector<SeasonStanding> all_;
};

// --- Answers

JsonNode Info(Call& call) {
  const Championship championship(call);
  JsonNode seasons = JsonNode::Array({championship.TermJson(call)});
  // After the qualifying term people already collect for the next season, so it is told too.
  if (championship.Term() != "qualifying") seasons.Add(championship.NextJson());
  return JsonNode::Object({{"skarvel", seasons}});
}

// Who has finished that season at the top, also when the player was not there yet.
JsonNode ChampionsOf(Call& call, const std::string& seasonId) {
  // Bounds the walk back when no season has that name; at three a year it covers ten years.
  constexpr int OLDEST = 30;
  const Championship championship(call);
  if (const SeasonStanding* known = championship.Named(seasonId)) return ChampionsIn(call, championship.RaceOf(*known));
  Season season = championship.season;
  for (int i = 0; i < OLDEST; ++i) {
    season = season.Before(call);
    // He has no standing there, so the race is the one without players.
    if (season.Id() == seasonId) return ChampionsIn(call, RaceOf(call, season.json));
  }
  throw Refusal{APIStatus::PARAMETER_INVALID};
}

JsonNode Banner(Call& call) {
  const Championship championship(call);
  const JsonNode& world = championship.season.world;
  const std::string last = championship.season.Before(call).Id();
  // The clone keeps the catalog's banners as they are. Each banner in the loop refers to a node in
  // it, so Set changes what the answer gets.
  const JsonNode banners = world["banner"].Clone();
  for (JsonNode banner : banners.Items()) {
    std::string link(banner["link"].Value());
    if (const std::size_t at = link.find("{last}"); at != std::string::npos) link.replace(at, 6, last);
    banner.Set("link", link);
  }
  return championship.JsonOf(championship.Standing())
      .Set("top_ranking", ChampionsIn(call, championship.RaceOf(championship.Standing())))
      .Set("top_tie_text", world["top_tie_text"])
      .Set("banner", banners);
}

// The present season and all in which he has fought.
JsonNode Reports(Call& call) {
  JsonNode list = JsonNode::Array();
  // Declared in the loop's head, so that the object outlives the walk over its standings.
  for (const Championship championship(call); const SeasonStanding& each : championship.All()) {
    // The first entry is the present season and is told even without a battle.
    if (list.Count() > 0 && !each.HasFought()) continue;
    list.Add(each.season.Clone()
                 .Set("season_qualifying_to_time", EndOf(each.season, "qualifying"))
                 .Set("season_battle_to_time", EndOf(each.season, "battle"))
                 .Set("season_totalize_to_time", EndOf(each.season, "totalization")));
  }
  return JsonNode::Object({{"season_list", list}});
}

// In the season that the request names.
const SeasonStanding& Asked(const Call& call, const Championship& championship) {
  const SeasonStanding* asked = championship.Named(call.Text("skarvel_season"));
  if (!asked) throw Refusal{APIStatus::PARAMETER_INVALID};
  return *asked;
}

JsonNode Report(Call& call) {
  const Championship championship(call);
  const SeasonStanding& asked = Asked(call, championship);
  JsonNode report = championship.JsonOf(asked);
  // Who has not reached the threshold gets no round records.
  if (asked.qualified < NumberOf(report, "qualifying_point_threshold")) return report;
  for (const std::string n : {"1", "2", "3"}) {
    const RoundStanding round = asked.Round(n);
    JsonNode record = RecordJson(round.record);
    if (n == "3") record.Set("game", JsonNode::Object({{"game_count", round.battles}, {"game_won_count", round.wins}}));
    report.Set("round" + n + "_battle_record", record);
  }
  return report;
}

JsonNode Ranking(Call& call) {
  const Championship championship(call);
  const SeasonStanding& asked = Asked(call, championship);
  return JsonNode::Object({{"my_ranking", championship.PlaceIn(asked)},
                           {"ranking", championship.RaceOf(asked).Ranking(call, call.Text("type") == "friend")}});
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
  // A deed that no mission asks for is not recorded.
  if (std::ranges::none_of(missions, [&](const JsonNode& mission) { return mission["deed"].Value() == deed; })) return;
  const Season season = Season::Now(call);
  // The bool adds 0 or 1: in season 7 a deed counts for 7 while people qualify and for 8 after
  // that.
  DeedsOf(call, call.Me().id)[season.Number() + !season.IsQualifying(call)][std::string(deed)] += times;
}

void TellChampionship(Call& call, JsonNode& answer) {
  Championship championship(call);
  const JsonNode& season = championship.season.json;
  if (!answer.Has("skarvel")) {
    answer.Set("skarvel", JsonNode::Object({{"info_update_time", season["from_time"]},
                                            {"round1_preparation_from_time", EndOf(season, "qualifying")},
                                            {"totalization_from_time", EndOf(season, "battle")}}));
  }
  const auto tell = [&](const char* result, const SeasonStanding& of, int place, int point) {
    JsonNode told = JsonNode::Object({{"skarvel_title_id", TitleAt(place)}, {"ranking", place}, {"point", point}});
    for (const char* key : {"skarvel_season", "season_year", "season_name"}) told.Set(key, of.season[key]);
    answer.Set(result, told);
  };
  const SeasonStanding& now = championship.Standing();
  const bool isOpen = championship.Term() == "preparation" || championship.Term() == "battle";
  // TellOnce comes last, because asking it marks the result as told. Before the other tests it
  // would use up the telling at a time when nothing is told.
  if (isOpen && championship.TakesPart() && championship.TellOnce(now, &SeasonStanding::toldQualified, now.qualified))
    tell("skarvel_qualifying_result", now, 0, now.qualified);
  const SeasonStanding* result = championship.Result();
  if (result && championship.TellOnce(*result, &SeasonStanding::told, result->battles))
    tell("skarvel_result", *result, championship.PlaceIn(*result), result->Point());
}

void EnterChampionship(Call& call) {
  // Only for a player without a record; Enter writes his first standing, which otherwise stays
  // unsaved until something changes it.
  if (!call.store.Get("document championship", NumberText(call.Me().id))) Championship(call).Enter();
}

void RequireRound(Call& call, std::string_view round) {
  const Championship championship(call);
  const Season& season = championship.season;
  if (call.Text("skarvel_season") != season.Id()) throw Refusal{APIStatus::ERRORS_PVPBATTLE_INVALIDSKARVELSEASON};
  const JsonNode& term = season.Term(call);
  if (term["term"].Value() != "battle" || term["round"].Value() != round || !championship.TakesPart())
    throw Refusal{APIStatus::ERRORS_PVPBATTLE_SKARVELOUTOFSCHEDULE};
  const JsonNode& known = season.world["round"][round];
  // A round has its limit under one of two keys. With a limit of 10, a player with 9 battles is
  // let in and one with 10 is refused.
  if (championship.Standing().Round(std::string(round)).battles >=
      NumberOf(known, known.Has("game_cnt_limit") ? "game_cnt_limit" : "battle_cnt_limit"))
    throw Refusal{APIStatus::ERRORS_PVPBATTLE_REACHLIMITBATTLECNT};
}

void RecordChampionshipBattle(Call& call, std::string_view type, int deckNo, bool hasWon, JsonNode& answer) {
  // The third round is counted by CountChampionshipSeries, and other types are no concern here.
  // The digit after L is the round.
  if (type != "L1" && type != "L2") return;
  Championship championship(call);
  const std::string n(type.substr(1));
  const std::string deckKind(championship.season.world["round"][n]["deck_kind"].Value());
  JsonNode told = championship.CountBattle(
      n, hasWon, [&](BattleRecord& record) { CountByDeckType(call, record, deckKind, deckNo, hasWon); });
  answer.Set("skarvel", told.Set("skarvel_season", championship.season.Id())
                            .Set("round", ReadNumber<int>(n))
                            .Set("ranking", championship.Place()));
}

JsonNode ChampionshipStandingOf(Records& call, std::int64_t playerId) {
  const Championship championship(call, playerId);
  JsonNode told = JsonNode::Object({{"ranking", championship.Place()}});
  for (const char* key : {"continuous_win_cnt", "game_continuous_win_cnt"})
    told.Set(key, championship.Standing().streak);
  return told;
}

Honours ChampionshipHonoursOf(Records& call, std::int64_t playerId) {
  const Championship championship(call, playerId);
  const SeasonStanding* result = championship.Result();
  std::vector<std::pair<int, std::string>> places;
  for (const SeasonStanding& each : championship.All())
    places.emplace_back(championship.PlaceIn(each), std::string(each.season["season_year"].Value()) + " " +
                                                        std::string(each.season["season_name"].Value()));
  return {result ? TitleAt(championship.PlaceIn(*result)) : "", BestPlace(places)};
}

JsonNode CountChampionshipSeries(Records& call, std::int64_t playerId, bool hasWon) {
  Championship championship(call, playerId);
  // The record by deck type is left alone here, hence the empty function.
  const JsonNode counted = championship.CountBattle("3", hasWon, [](BattleRecord&) {});
  JsonNode result = JsonNode::Object({{"point_detail", counted["point_detail"]}, {"ranking", championship.Place()}});
  for (const std::string when : {"_before", "_after"}) {
    result.Set("point" + when, counted["point" + when]);
    // Renames the counts for series: "win_cnt_before" becomes "game_win_cnt_before".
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

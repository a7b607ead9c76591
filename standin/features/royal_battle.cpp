// The royal battle of world/royal_battle.json, term after term. The others of the lists take part in it: all begin with
// the same rating, and end where their rank is.
#include "standin/features/royal_battle.h"

#include <algorithm>
#include <cmath>

#include "engine/base/number_text.h"
#include "standin/dates.h"
#include "standin/features/features.h"
#include "standin/features/series.h"
#include "standin/gifts.h"
#include "standin/numbers.h"
#include "standin/terms.h"

namespace standin {
namespace {

constexpr double DAY = 24 * 60 * 60 * 1000.0;
constexpr int BATTLE_DAYS = 6, TOTALIZATION_DAYS = 1, RESULT_DAYS = 2;
constexpr int TERM_DAYS = BATTLE_DAYS + TOTALIZATION_DAYS + RESULT_DAYS;

void Raise(JsonNode json, std::string_view key, int more) {
  json.Set(std::string(key), NumberOf(json, key) + more);
}

const JsonNode& RoyalBattles(const Records& call) {
  return call.catalog.Json("royal_battle.json");
}

struct RoyalTerm {
  std::int64_t number;  // as that of an Edition
  double begin;

  static RoyalTerm Now(const Records& call) {
    const Edition present = Edition::Now(call, TERM_DAYS);
    return {present.number, present.begin};
  }
  RoyalTerm Before(std::int64_t earlier) const {
    const auto days = static_cast<int>(number - earlier) * TERM_DAYS;
    return {earlier, Beginning(DateHere(begin) - TimeSpan::FromDays(days))};
  }

  std::string Id() const { return "rb" + NumberText(number + 1); }
  std::string Name() const { return "第" + NumberText(Edition{number}.Past() + 1) + "回ロイヤルバトル"; }
  double After(int days) const { return Beginning(DateHere(begin) + TimeSpan::FromDays(days)); }  // not all are as long
  double BattleTo() const { return After(BATTLE_DAYS); }
  double TotalizeTo() const { return After(BATTLE_DAYS + TOTALIZATION_DAYS); }
  double Passed(double now) const {
    return std::clamp((now - begin) / (BattleTo() - begin), 0.0, 1.0);
  }  // of its battles
  bool IsBattle(double now) const { return now < BattleTo(); }
  bool IsResultOut(double now) const { return now >= TotalizeTo(); }

  void AddTo(JsonNode json) const {
    const auto part = [](const char* term, double from, double to) {
      return JsonNode::Object({{"term", term}, {"from_time", from}, {"to_time", to}});
    };
    json.Set("term_id", Id()).Set("term_name", Name());
    json.Set("schedule",
             JsonNode::Array({part("battle", begin, BattleTo()), part("totalization", BattleTo(), TotalizeTo()),
                              part("result", TotalizeTo(), After(TERM_DAYS))}));
  }
};

void AddGrades(const Records& call, JsonNode json) {
  JsonNode grades = JsonNode::Array();
  for (const JsonNode& grade : RoyalBattles(call)["grades"].Items())
    grades.Add(JsonNode::Object({{"grade_id", grade[std::size_t{0}]}, {"threshold", grade[1]}}));
  json.Set("grade_threshold", grades);
}

// How a player stands in one term: {"term", "rating", "highest", "streak", "battles", "wins", "told", "BO1": {"games",
// "wins", "record"}, "BO3", "exchanges", "next": the challenge that comes next, "cleared", "untold": of these, "open":
// [{"id", "cnt", "is_new"}]}
class Standing {
 public:
  static std::vector<Standing> All(Records& call, std::int64_t playerId) {  // the present one, and those before it
    const RoyalTerm now = RoyalTerm::Now(call);
    std::vector<Standing> all;
    const auto begin = [&call](const JsonNode& nearest) { return Begin(call, !nearest); };
    for (const JsonNode& json : StandingsOf(call.DocumentOf("royal_battle", playerId), now.number, begin)) {
      all.push_back(Standing(call, playerId, now.Before(ReadNumber<std::int64_t>(json["term"].Value())), json));
    }
    all.front().FillChallenges();
    return all;
  }
  static Standing Now(Records& call, std::int64_t playerId) { return All(call, playerId).front(); }

  RoyalTerm term;
  JsonNode json;

  bool HasPlayed() const { return HasPlayed(json); }
  int Games(std::string_view mode) const { return NumberOf(json[mode], "games"); }

  // --- Ratings

  std::vector<PointRace::Player> Fighters() const {  // all with their ratings, the best first
    std::vector<PointRace::Player> fighters = PlayersIn(call_, "royal_battle", json["term"], [](const JsonNode& each) {
      return HasPlayed(each) ? std::optional(NumberOf(each, "rating")) : std::nullopt;
    });
    const double passed = term.Passed(call_.now);
    for (const Rival& rival : Rivals::All(call_.catalog)) {
      const auto form = static_cast<int>((rival.id * 7 + term.number * 13) % 61) - 30;  // no term is like the others
      const auto change = static_cast<int>(passed * (8 * rival.rank - 200 + form));
      fighters.push_back(
          {rival.id, NumberOf(RoyalBattles(call_), "rating") + change, static_cast<int>(passed * rival.rank / 2)});
    }
    std::ranges::stable_sort(fighters, std::greater(), &PointRace::Player::point);
    return fighters;
  }
  std::vector<int> OtherRatings() const {
    std::vector<int> ratings;
    for (const PointRace::Player& fighter : Fighters())
      if (fighter.id != playerId_) ratings.push_back(fighter.point);
    return ratings;
  }

  void AddTo(JsonNode told) const {
    for (const std::string mode : {"BO1", "BO3"}) {
      const std::string key = mode == "BO1" ? "bo1_game_" : "bo3_game_";
      told.Set(key + "win_cnt", NumberOf(json[mode], "wins")).Set(key + "play_cnt", Games(mode));
    }
    told.Set("temporary_game_play_cnt", RoyalBattles(call_)["placing_games"]);
    told.Set("game_continuous_win_cnt", json["streak"]);
    AddGrades(call_, told);
    if (HasPlayed()) AddRating(told);
  }

  void AddRecords(JsonNode told) const {
    for (const std::string mode : {"BO1", "BO3"}) {
      if (json[mode].Has("record"))
        told.Set(mode == "BO1" ? "bo1_battle_record" : "bo3_battle_record", json[mode]["record"]);
    }
  }

  JsonNode Report() const {
    JsonNode report = JsonNode::Object();
    term.AddTo(report);
    AddTo(report);
    AddRecords(report);
    return report;
  }

  int BestPlace() const { return HasPlayed() ? PlaceAmong(OtherRatings(), NumberOf(json, "highest")) : 0; }
  std::string GradeId() const {
    const std::size_t grade = GradeAt(BestPlace(), OtherRatings());
    return std::string(RoyalBattles(call_)["grades"][grade][std::size_t{0}].Value());
  }

  // --- Stock challenges

  static JsonNode ChallengeJson(const Records& call, const JsonNode& open) {
    const JsonNode& challenge = RoyalBattles(call)["challenges"][static_cast<std::size_t>(NumberOf(open, "id") - 1)];
    return JsonNode::Object({{"id", open["id"]},
                             {"text", challenge["text"]},
                             {"clear_cnt", challenge["count"]},
                             {"cnt", open["cnt"]},
                             {"reward", challenge["reward"]},
                             {"is_new", open["is_new"]}});
  }

  // Those that were given away come again in the end.
  JsonNode Draw() {
    const int all = static_cast<int>(RoyalBattles(call_)["challenges"].Count());
    for (int tries = 0; tries < all; ++tries) {
      const int id = NumberOf(json, "next") % all + 1;
      json.Set("next", id);
      const auto isIt = [id](const JsonNode& other) { return NumberOf(other, "id") == id; };
      const bool isDone = std::ranges::any_of(json["cleared"].Items(),
                                              [&](const JsonNode& done) { return done.Value() == NumberText(id); });
      if (isDone || std::ranges::any_of(json["open"].Items(), isIt)) continue;
      return JsonNode::Object({{"id", id}, {"cnt", 0}, {"is_new", 1}});
    }
    return {};
  }

  // While there is another one to be had.
  int Exchanges() const {
    const bool isRest = json["open"].Count() + json["cleared"].Count() < RoyalBattles(call_)["challenges"].Count();
    return isRest ? NumberOf(json, "exchanges") : 0;
  }

  const char* EmptyStatus() const {
    if (json["open"].Count() > 0) return "unknown";
    return json["cleared"].Count() == RoyalBattles(call_)["challenges"].Count() ? "term_all_cleared"
                                                                                : "challengable_all_cleared";
  }

  // The next ones come when this battle has been counted: it is none of theirs.
  void Advance(Call& call, std::string_view deed, int times) {
    JsonNode left = JsonNode::Array();
    for (JsonNode open : json["open"].Items()) {
      const JsonNode& challenge = RoyalBattles(call_)["challenges"][static_cast<std::size_t>(NumberOf(open, "id") - 1)];
      if (challenge["deed"].Value() == deed) Raise(open, "cnt", times);
      if (NumberOf(open, "cnt") < NumberOf(challenge, "count")) {
        left.Add(open);
        continue;
      }
      Give(call, challenge["reward"]);
      JsonNode(json["cleared"]).Add(open["id"]);
      if (!json.Has("untold")) json.Set("untold", JsonNode::Array());
      JsonNode(json["untold"]).Add(ChallengeJson(call_, open));
    }
    json.Set("open", left);
  }

  JsonNode TellCleared() {
    const JsonNode cleared = json.Has("untold") ? json["untold"] : JsonNode::Array();
    json.Remove("untold");
    return cleared;
  }

 private:
  Standing(Records& call, std::int64_t playerId, RoyalTerm of, JsonNode standing)
      : term(of), json(std::move(standing)), call_(call), playerId_(playerId) {}

  static bool HasPlayed(const JsonNode& standing) {
    return NumberOf(standing["BO1"], "games") + NumberOf(standing["BO3"], "games") > 0;
  }

  static JsonNode Begin(Records& call, bool isFirst) {
    JsonNode begun = JsonNode::Object({{"streak", 0}, {"battles", 0}, {"wins", 0}, {"next", 0}});
    for (const char* key : {"rating", "highest"}) begun.Set(key, RoyalBattles(call)["rating"]);
    for (const char* key : {"BO1", "BO3"}) begun.Set(key, JsonNode::Object());
    for (const char* key : {"open", "cleared"}) begun.Set(key, JsonNode::Array());
    begun.Set("exchanges", RoyalBattles(call)["exchanges"]);
    if (!isFirst) return begun;
    for (const JsonMember& member : call.catalog.Json("royal_battle_beginning.json").Members())
      begun.Set(member.Key(), member.value.Clone());
    return begun;
  }

  void FillChallenges() {
    while (json["open"].Count() < static_cast<std::size_t>(NumberOf(RoyalBattles(call_), "open_challenges"))) {
      const JsonNode next = Draw();
      if (!next) break;
      JsonNode(json["open"]).Add(next);
    }
  }

  static int PlaceAmong(const std::vector<int>& others, int rating) {
    return 1 + static_cast<int>(std::ranges::count_if(others, [&](int other) { return other > rating; }));
  }

  // The place in the list of grades.
  std::size_t GradeAt(int place, const std::vector<int>& others) const {
    const JsonNode& grades = RoyalBattles(call_)["grades"];
    const int all = static_cast<int>(others.size()) + 1;
    std::size_t grade = 0;
    while (grade + 1 < grades.Count() && ReadNumber<int>(grades[grade][1].Value()) * all < 100 * place) ++grade;
    return grade;
  }

  void AddRating(JsonNode told) const {
    const std::vector<int> others = OtherRatings();
    const int highest = NumberOf(json, "highest"), place = PlaceAmong(others, highest);
    told.Set("royal_elo_rating", json["rating"]).Set("highest_royal_elo_rating", highest);
    told.Set("royal_elo_rating_ranking", PlaceAmong(others, NumberOf(json, "rating")));
    told.Set("highest_royal_elo_rating_ranking", place).Set("valid_user_cnt", others.size() + 1);
    // Who holds the last place of a grade has to be overtaken.
    const std::size_t grade = GradeAt(place, others);
    const auto border = [&](const char* key, std::size_t of) {
      const int limit = ReadNumber<int>(RoyalBattles(call_)["grades"][of][1].Value());
      const std::size_t last = static_cast<std::size_t>(limit) * (others.size() + 1) / 100;
      if (last >= 1 && last <= others.size()) told.Set(key, others[last - 1]);
    };
    if (grade > 0) border("grade_up_highest_royal_elo_rating", grade - 1);
    border("grade_down_highest_royal_elo_rating", grade);
  }

  Records& call_;
  std::int64_t playerId_;
};

std::string_view RecordOf(game::DeckType deck) {
  switch (deck) {
    case game::DeckType::COMBINATION:
      return "combo";
    case game::DeckType::CONTROL:
      return "control";
    case game::DeckType::BEATDOWN:
      return "beat_down";
    default:
      return "variety";
  }
}

// Of the terms in which he has played and whose results are out, the latest first.
std::vector<Standing> Results(Records& call, std::int64_t playerId) {
  std::vector<Standing> results;
  for (const Standing& standing : Standing::All(call, playerId))
    if (standing.HasPlayed() && standing.term.IsResultOut(call.now)) results.push_back(standing);
  return results;
}

// --- Answers

bool IsOpen(Call& call, JsonNode& hours) {
  hours = WithDates(RoyalBattles(call)["hours"], call.now);
  const auto time = [&](std::size_t i) { return ReadNumber<double>(hours[i].Value()); };
  return time(0) <= call.now && call.now < time(1);
}

void AddDay(Call& call, JsonNode json) {
  const RoyalTerm term = RoyalTerm::Now(call);
  term.AddTo(json);
  JsonNode hours;
  IsOpen(call, hours);
  if (!term.IsBattle(call.now)) return;
  json.Set("today_game_mode", RoyalModeOf(call));
  json.Set("battle_from_time", hours[std::size_t{0}])
      .Set("battle_to_time", ReadNumber<double>(hours[1].Value()) - 1000);
  const JsonNode& today = hours[std::size_t{0}];
  const double tomorrow = Beginning(DateHere(call.now) + TimeSpan::FromDays(1));
  const bool isAhead = ReadNumber<double>(today.Value()) > call.now;
  json.Set("next_battle_from_time", isAhead ? today : WithDates(RoyalBattles(call)["hours"], tomorrow)[std::size_t{0}]);
}

JsonNode Info(Call& call) {
  const JsonNode& world = RoyalBattles(call);
  const Standing standing = Standing::Now(call, call.Me().id);
  JsonNode info = JsonNode::Object({{"royal_battle_status", "ok"}, {"stamina", world["stamina"]}});
  AddDay(call, info);
  standing.AddTo(info);
  const DateTime date = DateHere(call.now);
  info.Set("date", NumberText(date.Year()) + NumberText(date.Month(), 2) + NumberText(date.Day(), 2));
  info.Set("element_correction", RoyalCorrectionsOf(call, RoyalModeOf(call))).Set("desc_url", world["desc_url"]);
  info.Set("bannerlist", Held(call, world["banners"])).Set("royal_medal_shop", RoyalMedalNews(call));
  const JsonNode& open = standing.json["open"];
  JsonNode stock = JsonNode::Object({{"to_time", RoyalTerm::Now(call).BattleTo()},
                                     {"changeable_cnt", standing.Exchanges()},
                                     {"stock_cnt", open.Count()},
                                     {"empty_status", standing.EmptyStatus()}});
  if (open.Count() > 0) stock.Set("challenge", Standing::ChallengeJson(call, open[std::size_t{0}]));
  TellLastRoyalBattle(call, info);
  return info.Set("stockchallenge", stock);
}

// --- Reports: of the present term, and of those in which he has played

std::vector<Standing> Reports(Call& call) {
  std::vector<Standing> reports;
  for (const Standing& standing : Standing::All(call, call.Me().id))
    if (reports.empty() || standing.HasPlayed()) reports.push_back(standing);
  return reports;
}

Standing NamedReport(Call& call) {
  for (const Standing& report : Reports(call))
    if (report.term.Id() == call.Text("term_id")) return report;
  throw Refusal{APIStatus::ERRORS_ROYALBATTLE_NOSUCHTERMID};
}

JsonNode ReportList(Call& call) {
  JsonNode terms = JsonNode::Array();
  for (const Standing& report : Reports(call)) {
    terms.Add(JsonNode::Object({{"term_id", report.term.Id()},
                                {"term_name", report.term.Name()},
                                {"term_battle_from_time", report.term.begin},
                                {"term_battle_to_time", report.term.BattleTo()},
                                {"term_totalize_to_time", report.term.TotalizeTo()}}));
  }
  return JsonNode::Object({{"term_list", terms}});
}

JsonNode Ranking(Call& call) {
  const bool onlyFriends = call.Text("type") == "friend";
  JsonNode ranking = JsonNode::Array();
  for (int place = 0; const auto& [id, rating, wins] : NamedReport(call).Fighters()) {
    ++place;
    if (onlyFriends && id != call.Me().id && !IsFriend(call, id)) continue;
    JsonNode row = PersonJson(call, id).Set("ranking", place).Set("point", rating);
    ranking.Add(row.Set("royal_elo_rating", rating).Set("game_win_cnt", wins));
  }
  return JsonNode::Object({{"ranking", ranking}});
}

// --- Stock challenges

JsonNode ChallengeList(Call& call) {
  const Standing standing = Standing::Now(call, call.Me().id);
  JsonNode challenges = JsonNode::Array();
  for (JsonNode open : standing.json["open"].Items()) {
    challenges.Add(Standing::ChallengeJson(call, open));
    open.Set("is_new", 0);
  }
  return JsonNode::Object({{"to_time", RoyalTerm::Now(call).BattleTo()},
                           {"changeable_cnt", standing.Exchanges()},
                           {"total_challenge_cnt", RoyalBattles(call)["challenges"].Count()},
                           {"clear_challenge_cnt", standing.json["cleared"].Count()},
                           {"empty_status", standing.EmptyStatus()},
                           {"challenge", challenges}});
}

JsonNode ChangeChallenge(Call& call) {
  Standing standing = Standing::Now(call, call.Me().id);
  const int left = standing.Exchanges();
  for (JsonNode open : standing.json["open"].Items()) {
    if (NumberOf(open, "id") != call.Int("id") || left < 1) continue;
    const JsonNode drawn = standing.Draw();
    if (!drawn) break;
    for (const JsonMember& member : drawn.Members()) open.Set(member.Key(), member.value);
    standing.json.Set("exchanges", left - 1);
    return JsonNode::Object({{"challenge", Standing::ChallengeJson(call, open)}});
  }
  throw Refusal{APIStatus::PARAMETER_INVALID};
}

}  // namespace

void AddRoyalBattle(Call& call, JsonNode json) {
  AddDay(call, json);
}

void RequireRoyalBattle(Call& call) {
  JsonNode hours;
  if (!RoyalTerm::Now(call).IsBattle(call.now) || !IsOpen(call, hours))
    throw Refusal{APIStatus::ERRORS_PVPBATTLE_ROYALBATTLEOUTOFSCHEDULE};
}

void TellLastRoyalBattle(Call& call, JsonNode& answer) {
  const std::vector<Standing> results = Results(call, call.Me().id);
  if (results.empty() || !TellOnce(results.front().json, "told", NumberOf(results.front().json, "battles"))) return;
  answer.Set("royal_battle_result", results.front().Report().Set("grade_id", results.front().GradeId()));
}

std::string RoyalModeOf(Call& call) {
  const JsonNode& modes = RoyalBattles(call)["modes"];
  const double today = Beginning(DateHere(call.now));
  const auto day = static_cast<std::size_t>(std::llround((today - RoyalTerm::Now(call).begin) / DAY));
  return std::string(modes[day % modes.Count()].Value());
}

JsonNode RoyalCorrectionsOf(const Records& call, std::string_view mode) {
  const JsonNode& all = RoyalBattles(call)["corrections"];
  if (mode == "BO3") return all.Clone();
  return JsonNode::Array({all[std::size_t{0}].Clone()});
}

JsonNode RoyalStandingOf(Records& call, std::int64_t playerId) {
  const Standing standing = Standing::Now(call, playerId);
  JsonNode json = JsonNode::Object();
  standing.AddTo(json);
  return json.Set("royal_elo_rating", standing.json["rating"]);
}

Honours RoyalHonoursOf(Records& call, std::int64_t playerId) {
  const std::vector<Standing> results = Results(call, playerId);
  std::vector<std::pair<int, std::string>> places;
  for (const Standing& result : results) places.emplace_back(result.BestPlace(), result.term.Name());
  return {results.empty() ? "" : results.front().GradeId(), BestPlace(places)};
}

void RecordRoyalGame(Call& call, std::string_view pvpType, bool hasWon, JsonNode& answer) {
  if (pvpType != "RB") return;
  Standing standing = Standing::Now(call, call.Me().id);
  standing.Advance(call, "game", 1);
  standing.Advance(call, "win", hasWon);
  if (const std::optional<bool> hasWonSeries = SeriesDecidedNow(call)) {
    standing.Advance(call, "series", 1);
    standing.Advance(call, "victory", *hasWonSeries);
  }
  answer.Set("royal_battle", JsonNode::Object({{"clear_list", standing.TellCleared()}}));
}

JsonNode RecordRoyalSeries(Call& call, const RoyalSeries& series) {
  constexpr double GREATEST_CHANGE = 32, TENFOLD_CHANCE = 400;
  Standing standing = Standing::Now(call, call.Me().id);
  JsonNode json = standing.json;
  const JsonNode before = RoyalStandingOf(call, call.Me().id);
  const int rating = NumberOf(json, "rating");
  const double expected = 1 / (1 + std::pow(10, (series.opponentRating - rating) / TENFOLD_CHANCE));
  const int newRating = rating + static_cast<int>(std::lround(GREATEST_CHANGE * (series.hasWon - expected)));
  json.Set("rating", newRating).Set("highest", std::max(NumberOf(json, "highest"), newRating));
  json.Set("streak", series.hasWon ? NumberOf(json, "streak") + 1 : 0);

  Raise(json, "battles", 1);
  Raise(json, "wins", series.hasWon);
  JsonNode mode = json[series.mode];
  Raise(mode, "games", 1);
  Raise(mode, "wins", series.hasWon);
  if (!mode.Has("record"))
    mode.Set("record",
             JsonNode::Parse(R"({"total":{},"variety":{},"combo":{},"control":{},"beat_down":{},"game":{}})"));
  const JsonNode record = mode["record"];
  Raise(record["game"], "game_count", 1);
  Raise(record["game"], "game_won_count", series.hasWon);
  for (const RoyalSeries::Game& game : series.games) {
    for (const std::string_view kind : {std::string_view("total"), RecordOf(game.deck)}) {
      Raise(record[kind], "battle_count", 1);
      Raise(record[kind], "battle_won_count", game.hasWon);
    }
  }
  if (!series.isDecidedByGames) {
    standing.Advance(call, "series", 1);
    standing.Advance(call, "victory", series.hasWon);
  }

  JsonNode result = RoyalStandingOf(call, call.Me().id);
  const JsonNode after = result.Clone();
  for (const std::string key : {"bo1_game_win_cnt", "bo1_game_play_cnt", "bo3_game_win_cnt", "bo3_game_play_cnt",
                                "game_continuous_win_cnt", "royal_elo_rating", "highest_royal_elo_rating"}) {
    result.Remove(key);
    result.Set(key + "_before", before.Has(key) ? before[key] : after[key]).Set(key + "_after", after[key]);
  }
  return result;
}

void AddRoyalBattleRoutes(Routes& routes) {
  routes["/royalbattle/info"] = {Info};
  routes["/royalbattle/ranking"] = {Ranking};
  routes["/royalbattle/report"] = {ReportList};
  routes["/royalbattle/reportdetail"] = {[](Call& call) { return NamedReport(call).Report(); }};
  routes["/royalbattle/stockchallenge/list"] = {ChallengeList};
  routes["/royalbattle/stockchallenge/change"] = {ChangeChallenge};
}

}  // namespace standin

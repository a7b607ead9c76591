// The royal battle of world/royal_battle.json. Its terms follow each other from the day on which somebody first asks
// for it. The others of the lists take part in it with ratings that never change.
#include "standin/features/royal_battle.h"

#include <algorithm>
#include <cmath>

#include "engine/base/number_text.h"
#include "standin/dates.h"
#include "standin/features/features.h"
#include "standin/gifts.h"
#include "standin/rivals.h"
#include "standin/terms.h"

namespace standin {
namespace {

constexpr double DAY = 24 * 60 * 60 * 1000.0;
constexpr int BATTLE_DAYS = 6, TOTALIZATION_DAYS = 1, RESULT_DAYS = 2;
constexpr int TERM_DAYS = BATTLE_DAYS + TOTALIZATION_DAYS + RESULT_DAYS;

int IntOf(const JsonNode& node, std::string_view key) {
  return node.Has(key) ? ReadNumber<int>(node[key].Value()) : 0;
}

void Raise(JsonNode json, std::string_view key, int more) {
  json.Set(std::string(key), IntOf(json, key) + more);
}

const JsonNode& RoyalBattles(const Call& call) {
  return call.catalog.Json("royal_battle.json");
}

struct RoyalTerm {
  int number;  // from 1 on
  double begin;

  static RoyalTerm Number(Call& call, int number) {
    const std::optional<std::string> known = call.store.Get("first royal battle", "");
    const double first = known ? ReadNumber<double>(*known) : Beginning(DateHere(call.now));
    if (!known) call.store.Put("first royal battle", "", NumberText(first));
    return {number, first + (number - 1) * TERM_DAYS * DAY};
  }
  static RoyalTerm Now(Call& call) {
    const double first = Number(call, 1).begin;
    return Number(call, 1 + std::max(static_cast<int>((call.now - first) / (TERM_DAYS * DAY)), 0));
  }

  std::string Id() const { return "rb" + NumberText(number); }
  std::string Name() const { return "第" + NumberText(number) + "回ロイヤルバトル"; }
  double BattleTo() const { return begin + BATTLE_DAYS * DAY; }
  double TotalizeTo() const { return BattleTo() + TOTALIZATION_DAYS * DAY; }
  bool IsBattle(double now) const { return now < BattleTo(); }
  bool IsResultOut(double now) const { return now >= TotalizeTo(); }

  void AddTo(JsonNode json) const {
    const auto part = [](const char* term, double from, double to) {
      return JsonNode::Object({{"term", term}, {"from_time", from}, {"to_time", to}});
    };
    json.Set("term_id", Id()).Set("term_name", Name());
    json.Set("schedule",
             JsonNode::Array({part("battle", begin, BattleTo()), part("totalization", BattleTo(), TotalizeTo()),
                              part("result", TotalizeTo(), begin + TERM_DAYS * DAY)}));
  }
};

// --- Ratings

int RatingOf(const Rival& rival) {
  return 1300 + 8 * rival.rank;
}

std::vector<int> OtherRatings(const Call& call) {  // the best first
  std::vector<int> ratings;
  for (const Rival& rival : Rivals::All(call.catalog)) ratings.push_back(RatingOf(rival));
  std::ranges::sort(ratings, std::greater());
  return ratings;
}

int PlaceAt(const Call& call, int rating) {
  return 1 + static_cast<int>(std::ranges::count_if(OtherRatings(call), [&](int other) { return other > rating; }));
}

// The place in the list of grades.
std::size_t GradeAt(const Call& call, int place) {
  const JsonNode& grades = RoyalBattles(call)["grades"];
  const int all = static_cast<int>(OtherRatings(call).size()) + 1;
  std::size_t grade = 0;
  while (grade + 1 < grades.Count() && ReadNumber<int>(grades[grade][1].Value()) * all < 100 * place) ++grade;
  return grade;
}

void AddGrades(const Call& call, JsonNode json) {
  JsonNode grades = JsonNode::Array();
  for (const JsonNode& grade : RoyalBattles(call)["grades"].Items())
    grades.Add(JsonNode::Object({{"grade_id", grade[std::size_t{0}]}, {"threshold", grade[1]}}));
  json.Set("grade_threshold", grades);
}

// How a player stands: {"term", "rating", "highest", "streak", "told", "BO1": {"games", "wins", "record"}, "BO3",
// "exchanges", "next": the challenge that comes next, "cleared", "open": [{"id", "cnt", "is_new"}], "reports": {"rb1":
// as it stood}, "ended": what the home has to tell}
class Standing {
 public:
  Standing(Call& call, std::int64_t id) : json(call.DocumentOf("royal_battle", id)), call_(call) {
    const RoyalTerm now = RoyalTerm::Now(call);
    const int known = IntOf(json, "term");
    if (known > 0 && (known < now.number || now.IsResultOut(call.now))) End(RoyalTerm::Number(call, known));
    if (known < now.number) Begin(now);
  }

  JsonNode json;

  bool HasPlayed() const { return Games("BO1") + Games("BO3") > 0; }
  int Games(std::string_view mode) const { return IntOf(json[mode], "games"); }

  void AddTo(JsonNode told) const {
    for (const std::string mode : {"BO1", "BO3"}) {
      const std::string key = mode == "BO1" ? "bo1_game_" : "bo3_game_";
      told.Set(key + "win_cnt", IntOf(json[mode], "wins")).Set(key + "play_cnt", Games(mode));
    }
    told.Set("temporary_game_play_cnt", RoyalBattles(call_)["placing_games"]);
    told.Set("game_continuous_win_cnt", json["streak"]);
    AddGrades(call_, told);
    if (HasPlayed()) AddRating(told);
  }

  void AddRating(JsonNode told) const {
    const std::vector<int> others = OtherRatings(call_);
    const int highest = IntOf(json, "highest"), place = PlaceAt(call_, highest);
    told.Set("royal_elo_rating", json["rating"]).Set("highest_royal_elo_rating", highest);
    told.Set("royal_elo_rating_ranking", PlaceAt(call_, IntOf(json, "rating")));
    told.Set("highest_royal_elo_rating_ranking", place).Set("valid_user_cnt", others.size() + 1);
    // Who holds the last place of a grade has to be overtaken.
    const std::size_t grade = GradeAt(call_, place);
    const auto border = [&](const char* key, std::size_t of) {
      const int limit = ReadNumber<int>(RoyalBattles(call_)["grades"][of][1].Value());
      const std::size_t last = static_cast<std::size_t>(limit) * (others.size() + 1) / 100;
      if (last >= 1 && last <= others.size()) told.Set(key, others[last - 1]);
    };
    if (grade > 0) border("grade_up_highest_royal_elo_rating", grade - 1);
    border("grade_down_highest_royal_elo_rating", grade);
  }

  void AddRecords(JsonNode told) const {
    for (const std::string mode : {"BO1", "BO3"}) {
      if (json[mode].Has("record"))
        told.Set(mode == "BO1" ? "bo1_battle_record" : "bo3_battle_record", json[mode]["record"]);
    }
  }

  // --- Stock challenges

  static JsonNode ChallengeJson(const Call& call, const JsonNode& open) {
    const JsonNode& challenge = RoyalBattles(call)["challenges"][static_cast<std::size_t>(IntOf(open, "id") - 1)];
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
      const int id = IntOf(json, "next") % all + 1;
      json.Set("next", id);
      const auto isIt = [id](const JsonNode& other) { return IntOf(other, "id") == id; };
      const bool isDone = std::ranges::any_of(json["cleared"].Items(),
                                              [&](const JsonNode& done) { return done.Value() == NumberText(id); });
      if (isDone || std::ranges::any_of(json["open"].Items(), isIt)) continue;
      return JsonNode::Object({{"id", id}, {"cnt", 0}, {"is_new", 1}});
    }
    return {};
  }

  const char* EmptyStatus() const {
    if (json["open"].Count() > 0) return "unknown";
    return json["cleared"].Count() == RoyalBattles(call_)["challenges"].Count() ? "term_all_cleared"
                                                                                : "challengable_all_cleared";
  }

  JsonNode Advance(std::string_view deed, int times) {  // gives the challenges that it has cleared
    JsonNode left = JsonNode::Array(), cleared = JsonNode::Array();
    for (JsonNode open : json["open"].Items()) {
      const JsonNode& challenge = RoyalBattles(call_)["challenges"][static_cast<std::size_t>(IntOf(open, "id") - 1)];
      if (challenge["deed"].Value() == deed) Raise(open, "cnt", times);
      if (IntOf(open, "cnt") < IntOf(challenge, "count")) {
        left.Add(open);
        continue;
      }
      Give(call_, challenge["reward"]);
      JsonNode(json["cleared"]).Add(open["id"]);
      cleared.Add(ChallengeJson(call_, open));
    }
    json.Set("open", left);
    while (json["open"].Count() < static_cast<std::size_t>(IntOf(RoyalBattles(call_), "open_challenges"))) {
      const JsonNode next = Draw();
      if (!next) break;
      JsonNode(json["open"]).Add(next);
    }
    return cleared;
  }

 private:
  void Begin(const RoyalTerm& term) {
    json.Set("term", term.number).Set("told", false).Set("streak", 0).Set("next", 0);
    for (const char* key : {"rating", "highest"}) json.Set(key, RoyalBattles(call_)["rating"]);
    for (const char* key : {"BO1", "BO3"}) json.Set(key, JsonNode::Object());
    for (const char* key : {"open", "cleared"}) json.Set(key, JsonNode::Array());
    json.Set("exchanges", RoyalBattles(call_)["exchanges"]);
    if (!json.Has("reports")) {  // his first one
      json.Set("reports", JsonNode::Object());
      for (const JsonMember& member : call_.catalog.Json("royal_battle_beginning.json").Members())
        json.Set(member.Key(), member.value.Clone());
    }
    Advance("", 0);
  }

  // His report is kept, and the home tells him once.
  void End(const RoyalTerm& term) {
    if (!HasPlayed() || json["told"].Value() == "true") return;
    JsonNode report = JsonNode::Object();
    term.AddTo(report);
    AddTo(report);
    AddRecords(report);
    JsonNode(json["reports"]).Set(term.Id(), report);
    const std::size_t grade = GradeAt(call_, PlaceAt(call_, IntOf(json, "highest")));
    json.Set("told", true)
        .Set("ended", report.Clone().Set("grade_id", RoyalBattles(call_)["grades"][grade][std::size_t{0}]));
  }

  Call& call_;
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
  const double next = ReadNumber<double>(hours[std::size_t{0}].Value());
  json.Set("next_battle_from_time", next > call.now ? next : next + DAY);
}

JsonNode Info(Call& call) {
  const JsonNode& world = RoyalBattles(call);
  const Standing standing(call, call.Me().id);
  JsonNode info = JsonNode::Object({{"royal_battle_status", "ok"}, {"stamina", world["stamina"]}});
  AddDay(call, info);
  standing.AddTo(info);
  const DateTime date = DateHere(call.now);
  info.Set("date", NumberText(date.Year()) + NumberText(date.Month(), 2) + NumberText(date.Day(), 2));
  info.Set("element_correction", RoyalCorrectionsOf(call, RoyalModeOf(call))).Set("desc_url", world["desc_url"]);
  info.Set("bannerlist", Held(call, world["banners"])).Set("royal_medal_shop", RoyalMedalNews(call));
  const JsonNode& open = standing.json["open"];
  JsonNode stock = JsonNode::Object({{"to_time", RoyalTerm::Now(call).BattleTo()},
                                     {"changeable_cnt", standing.json["exchanges"]},
                                     {"stock_cnt", open.Count()},
                                     {"empty_status", standing.EmptyStatus()}});
  if (open.Count() > 0) stock.Set("challenge", Standing::ChallengeJson(call, open[std::size_t{0}]));
  TellLastRoyalBattle(call, info);
  return info.Set("stockchallenge", stock);
}

// --- Reports: the present term, those of the player, and one from before he came

JsonNode PastTerm(Call& call) {
  JsonNode past = RoyalBattles(call)["past"].Clone();
  const double end = RoyalTerm::Number(call, 1).begin;
  const auto part = [&](const char* term, double daysBefore, double days) {
    return JsonNode::Object(
        {{"term", term}, {"from_time", end - daysBefore * DAY}, {"to_time", end - (daysBefore - days) * DAY}});
  };
  AddGrades(call, past);
  return past.Set("schedule",
                  JsonNode::Array({part("battle", TERM_DAYS, BATTLE_DAYS), part("result", RESULT_DAYS, RESULT_DAYS)}));
}

JsonNode ReportEntry(const JsonNode& term) {
  const JsonNode& schedule = term["schedule"];
  return JsonNode::Object({{"term_id", term["term_id"]},
                           {"term_name", term["term_name"]},
                           {"term_battle_from_time", schedule[std::size_t{0}]["from_time"]},
                           {"term_battle_to_time", schedule[std::size_t{0}]["to_time"]},
                           {"term_totalize_to_time", schedule[1]["to_time"]}});
}

std::vector<JsonNode> Reports(Call& call) {
  const Standing standing(call, call.Me().id);
  std::vector<JsonNode> reports;
  JsonNode present = JsonNode::Object();
  RoyalTerm::Now(call).AddTo(present);
  standing.AddTo(present);
  standing.AddRecords(present);
  reports.push_back(present);
  for (const JsonMember& report : standing.json["reports"].Members())
    if (report.Key() != RoyalTerm::Now(call).Id()) reports.insert(reports.begin() + 1, report.value);
  reports.push_back(PastTerm(call));
  return reports;
}

JsonNode ReportList(Call& call) {
  JsonNode terms = JsonNode::Array();
  for (const JsonNode& report : Reports(call)) terms.Add(ReportEntry(report));
  return JsonNode::Object({{"term_list", terms}});
}

JsonNode ReportDetail(Call& call) {
  for (const JsonNode& report : Reports(call))
    if (report["term_id"].Value() == call.Text("term_id")) return report.Clone();
  throw Refusal{APIStatus::ERRORS_ROYALBATTLE_NOSUCHTERMID};
}

// The player stands among the others where his report of that term says.
JsonNode Ranking(Call& call) {
  const bool onlyFriends = call.Text("type") == "friend";
  struct Row {
    int rating, wins;
    JsonNode user;
  };
  std::vector<Row> rows;
  for (const JsonNode& report : Reports(call)) {
    if (report["term_id"].Value() != call.Text("term_id") || !report.Has("royal_elo_rating")) continue;
    const int wins = IntOf(report, "bo1_game_win_cnt") + IntOf(report, "bo3_game_win_cnt");
    rows.push_back({IntOf(report, "royal_elo_rating"), wins, call.Me().UserJson(call.catalog)});
  }
  for (const Rival& rival : Rivals::All(call.catalog))
    if (!onlyFriends || rival.isFriend) rows.push_back({RatingOf(rival), rival.rank / 2, rival.UserJson(call.catalog)});
  std::ranges::stable_sort(rows, std::greater(), &Row::rating);
  JsonNode ranking = JsonNode::Array();
  for (int place = 0; const Row& row : rows) {
    JsonNode json = row.user.Clone().Set("ranking", ++place).Set("point", row.rating);
    ranking.Add(json.Set("royal_elo_rating", row.rating).Set("game_win_cnt", row.wins));
  }
  return JsonNode::Object({{"ranking", ranking}});
}

// --- Stock challenges

JsonNode ChallengeList(Call& call) {
  const Standing standing(call, call.Me().id);
  JsonNode challenges = JsonNode::Array();
  for (JsonNode open : standing.json["open"].Items()) {
    challenges.Add(Standing::ChallengeJson(call, open));
    open.Set("is_new", 0);
  }
  return JsonNode::Object({{"to_time", RoyalTerm::Now(call).BattleTo()},
                           {"changeable_cnt", standing.json["exchanges"]},
                           {"total_challenge_cnt", RoyalBattles(call)["challenges"].Count()},
                           {"clear_challenge_cnt", standing.json["cleared"].Count()},
                           {"empty_status", standing.EmptyStatus()},
                           {"challenge", challenges}});
}

JsonNode ChangeChallenge(Call& call) {
  Standing standing(call, call.Me().id);
  const int left = IntOf(standing.json, "exchanges");
  for (JsonNode open : standing.json["open"].Items()) {
    if (IntOf(open, "id") != call.Int("id") || left < 1) continue;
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
  JsonNode json = Standing(call, call.Me().id).json;
  if (!json.Has("ended")) return;
  answer.Set("royal_battle_result", json["ended"].Clone());
  json.Remove("ended");
}

std::string RoyalModeOf(Call& call) {
  const JsonNode& modes = RoyalBattles(call)["modes"];
  const auto day = static_cast<std::size_t>((call.now - RoyalTerm::Now(call).begin) / DAY);
  return std::string(modes[day % modes.Count()].Value());
}

JsonNode RoyalCorrectionsOf(Call& call, std::string_view mode) {
  const JsonNode& all = RoyalBattles(call)["corrections"];
  if (mode == "BO3") return all.Clone();
  return JsonNode::Array({all[std::size_t{0}].Clone()});
}

JsonNode RoyalStandingOf(Call& call, std::int64_t playerId) {
  const Standing standing(call, playerId);
  JsonNode json = JsonNode::Object();
  standing.AddTo(json);
  return json.Set("royal_elo_rating", standing.json["rating"]);
}

Honours RoyalHonoursOf(Call& call, std::int64_t playerId) {
  constexpr const char* PLACE = "highest_royal_elo_rating_ranking";
  std::vector<std::pair<int, std::string>> places;
  const JsonNode reports = Standing(call, playerId).json["reports"];
  for (const JsonMember& report : reports.Members())
    if (report.value.Has(PLACE)) places.emplace_back(IntOf(report.value, PLACE), report.value["term_name"].Value());
  if (places.empty()) return {"", BestPlace({})};
  const std::size_t grade = GradeAt(call, places.back().first);
  return {std::string(RoyalBattles(call)["grades"][grade][std::size_t{0}].Value()), BestPlace(places)};
}

void RecordRoyalGame(Call& call, std::string_view pvpType, bool hasWon, JsonNode& answer) {
  if (pvpType != "RB") return;
  Standing standing(call, call.Me().id);
  JsonNode cleared = standing.Advance("game", 1);
  for (const JsonNode& challenge : standing.Advance("win", hasWon).Items()) cleared.Add(challenge);
  answer.Set("royal_battle", JsonNode::Object({{"clear_list", cleared}}));
}

JsonNode RecordRoyalSeries(Call& call, const RoyalSeries& series) {
  constexpr double GREATEST_CHANGE = 32, TENFOLD_CHANCE = 400;
  Standing standing(call, call.Me().id);
  JsonNode json = standing.json;
  const JsonNode before = RoyalStandingOf(call, call.Me().id);
  const int rating = IntOf(json, "rating");
  const double expected = 1 / (1 + std::pow(10, (series.opponentRating - rating) / TENFOLD_CHANCE));
  const int newRating = rating + static_cast<int>(std::lround(GREATEST_CHANGE * (series.hasWon - expected)));
  json.Set("rating", newRating).Set("highest", std::max(IntOf(json, "highest"), newRating));
  json.Set("streak", series.hasWon ? IntOf(json, "streak") + 1 : 0);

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
  standing.Advance("series", 1);
  standing.Advance("victory", series.hasWon);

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
  routes["/royalbattle/reportdetail"] = {ReportDetail};
  routes["/royalbattle/stockchallenge/list"] = {ChallengeList};
  routes["/royalbattle/stockchallenge/change"] = {ChangeChallenge};
}

}  // namespace standin

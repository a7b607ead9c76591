// The royal battle of world/royal_battle.json, term after term. The others of the lists take part in it: all begin with
// the same rating, and end where their rank is.
#include "standin/features/royal_battle.h"

#include <algorithm>
#include <cmath>

#include "engine/base/number_text.h"
#include "engine/base/record_text.h"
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

// --- How a player stands in one term

struct GameMode {  // "BO1" or "BO3"
  int games = 0, wins = 0;
  BattleRecord record;

  void Describe(Members& m) { m("games", games)("wins", wins)("record", record); }
};

struct StockChallenge {
  int id = 0, count = 0, isNew = 1;

  void Describe(Members& m) { m("id", id)("cnt", count)("is_new", isNew); }
};

struct RoyalStanding : TermStanding {
  int rating = 0, highest = 0;
  GameMode bo1, bo3;
  int next = 0;  // the challenge that comes next
  int exchanges = 0;
  std::vector<StockChallenge> open, untold;  // he has cleared the untold ones
  std::vector<int> cleared;

  GameMode& Mode(std::string_view name) { return name == "BO1" ? bo1 : bo3; }

  void Describe(Members& m) {
    TermStanding::Describe(m);
    m("rating", rating)("highest", highest)("BO1", bo1)("BO3", bo3)("next", next)("exchanges", exchanges);
    m("open", open)("untold", untold)("cleared", cleared);
  }
};

// --- Stock challenges

const JsonNode& ChallengeOf(const Records& call, const StockChallenge& open) {
  return RoyalBattles(call)["challenges"][static_cast<std::size_t>(open.id - 1)];
}

JsonNode ChallengeJson(const Records& call, const StockChallenge& open) {
  const JsonNode& challenge = ChallengeOf(call, open);
  return JsonNode::Object({{"id", open.id},
                           {"text", challenge["text"]},
                           {"clear_cnt", challenge["count"]},
                           {"cnt", open.count},
                           {"reward", challenge["reward"]},
                           {"is_new", open.isNew}});
}

// Those that were given away come again in the end.
std::optional<StockChallenge> Draw(const Records& call, RoyalStanding& standing) {
  const int all = static_cast<int>(RoyalBattles(call)["challenges"].Count());
  for (int tries = 0; tries < all; ++tries) {
    const int id = standing.next % all + 1;
    standing.next = id;
    const bool isDone = std::ranges::count(standing.cleared, id) > 0;
    if (!isDone && std::ranges::count(standing.open, id, &StockChallenge::id) == 0) return StockChallenge{.id = id};
  }
  return {};
}

void FillChallenges(const Records& call, RoyalStanding& standing) {
  while (std::ssize(standing.open) < NumberOf(RoyalBattles(call), "open_challenges")) {
    const std::optional<StockChallenge> next = Draw(call, standing);
    if (!next) break;
    standing.open.push_back(*next);
  }
}

// While there is another one to be had.
int ExchangesOf(const Records& call, const RoyalStanding& standing) {
  const bool isRest = standing.open.size() + standing.cleared.size() < RoyalBattles(call)["challenges"].Count();
  return isRest ? standing.exchanges : 0;
}

const char* EmptyStatusOf(const Records& call, const RoyalStanding& standing) {
  if (!standing.open.empty()) return "unknown";
  return standing.cleared.size() == RoyalBattles(call)["challenges"].Count() ? "term_all_cleared"
                                                                             : "challengable_all_cleared";
}

// The next ones come when this battle has been counted: it is none of theirs.
void Advance(Call& call, RoyalStanding& standing, std::string_view deed, int times) {
  std::vector<StockChallenge> left;
  for (StockChallenge& open : standing.open) {
    const JsonNode& challenge = ChallengeOf(call, open);
    if (challenge["deed"].Value() == deed) open.count += times;
    if (open.count < NumberOf(challenge, "count")) {
      left.push_back(open);
      continue;
    }
    Give(call, challenge["reward"]);
    standing.cleared.push_back(open.id);
    standing.untold.push_back(open);
  }
  standing.open = left;
}

// --- The present term, and those in which somebody has played

class RoyalBattle {
 public:
  explicit RoyalBattle(Call& call) : RoyalBattle(call, call.Me().id) {}
  RoyalBattle(Records& call, std::int64_t playerId) : term(RoyalTerm::Now(call)), call_(call), playerId_(playerId) {
    all_ = Record().From(term.number, [&call](const RoyalStanding* nearest) { return Begin(call, !nearest); });
    FillChallenges(call, all_.front());
  }

  const RoyalTerm term;

  const RoyalStanding& Standing() const { return all_.front(); }
  const std::vector<RoyalStanding>& All() const { return all_; }
  // Of the terms in which he has played and whose results are out, the latest first.
  std::vector<RoyalStanding> Results() const {
    std::vector<RoyalStanding> results;
    for (const RoyalStanding& each : all_)
      if (each.HasFought() && TermOf(each).IsResultOut(call_.now)) results.push_back(each);
    return results;
  }
  RoyalTerm TermOf(const RoyalStanding& standing) const { return term.Before(standing.term); }

  void Keep(const RoyalStanding& standing) { Record().Keep(standing); }

  // --- Ratings

  std::vector<PointRace::Player> Fighters(const RoyalStanding& standing) const {  // with their ratings, the best first
    std::vector<PointRace::Player> fighters = PlayersIn<RoyalStanding>(
        call_, "royal_battle", standing.term,
        [](const RoyalStanding& each) { return each.HasFought() ? std::optional(each.rating) : std::nullopt; });
    std::erase_if(fighters, [this](const PointRace::Player& each) { return each.id == playerId_; });
    if (standing.HasFought()) fighters.push_back({playerId_, standing.rating, standing.wins});
    const double passed = TermOf(standing).Passed(call_.now);
    for (const Rival& rival : Rivals::All(call_.catalog)) {
      const auto form = static_cast<int>((rival.id * 7 + standing.term * 13) % 61) - 30;  // no term is like the others
      const auto change = static_cast<int>(passed * (8 * rival.rank - 200 + form));
      fighters.push_back(
          {rival.id, NumberOf(RoyalBattles(call_), "rating") + change, static_cast<int>(passed * rival.rank / 2)});
    }
    std::ranges::stable_sort(fighters, std::greater(), &PointRace::Player::point);
    return fighters;
  }
  static int PlaceAt(int rating, const std::vector<PointRace::Player>& fighters) {
    return 1 + static_cast<int>(std::ranges::count_if(fighters, [&](const auto& each) { return each.point > rating; }));
  }
  int BestPlaceIn(const RoyalStanding& standing) const { return PlaceAt(standing.highest, Fighters(standing)); }

  std::string GradeIn(const RoyalStanding& standing) const {
    const std::vector<PointRace::Player> fighters = Fighters(standing);
    const std::size_t grade = GradeAt(PlaceAt(standing.highest, fighters), fighters.size());
    return std::string(RoyalBattles(call_)["grades"][grade][std::size_t{0}].Value());
  }

  void AddTo(JsonNode told, const RoyalStanding& standing) const {
    told.Set("bo1_game_win_cnt", standing.bo1.wins).Set("bo1_game_play_cnt", standing.bo1.games);
    told.Set("bo3_game_win_cnt", standing.bo3.wins).Set("bo3_game_play_cnt", standing.bo3.games);
    told.Set("temporary_game_play_cnt", RoyalBattles(call_)["placing_games"]);
    told.Set("game_continuous_win_cnt", standing.streak);
    AddGrades(call_, told);
    if (standing.HasFought()) AddRating(told, standing);
  }

  JsonNode Report(const RoyalStanding& standing) const {
    JsonNode report = JsonNode::Object();
    TermOf(standing).AddTo(report);
    AddTo(report, standing);
    for (const auto& [key, mode] :
         {std::pair("bo1_battle_record", &standing.bo1), {"bo3_battle_record", &standing.bo3}})
      if (mode->games > 0)
        report.Set(key,
                   RecordJson(mode->record)
                       .Set("game", JsonNode::Object({{"game_count", mode->games}, {"game_won_count", mode->wins}})));
    return report;
  }

 private:
  Standings<RoyalStanding>& Record() const {
    return call_.RecordOf<Standings<RoyalStanding>>("royal_battle", playerId_);
  }

  static RoyalStanding Begin(const Records& call, bool isFirst) {
    RoyalStanding begun;
    begun.rating = begun.highest = NumberOf(RoyalBattles(call), "rating");
    begun.exchanges = NumberOf(RoyalBattles(call), "exchanges");
    if (isFirst) ReadRecord(call.catalog.Json("royal_battle_beginning.json"), &begun, ValueTypeOf<RoyalStanding>());
    return begun;
  }

  // The place in the list of grades.
  std::size_t GradeAt(int place, std::size_t fighters) const {
    const JsonNode& grades = RoyalBattles(call_)["grades"];
    std::size_t grade = 0;
    while (grade + 1 < grades.Count() &&
           ReadNumber<std::size_t>(grades[grade][1].Value()) * fighters < 100 * static_cast<std::size_t>(place))
      ++grade;
    return grade;
  }

  void AddRating(JsonNode told, const RoyalStanding& standing) const {
    std::vector<PointRace::Player> fighters = Fighters(standing);
    const int place = PlaceAt(standing.highest, fighters);
    told.Set("royal_elo_rating", standing.rating).Set("highest_royal_elo_rating", standing.highest);
    told.Set("royal_elo_rating_ranking", PlaceAt(standing.rating, fighters));
    told.Set("highest_royal_elo_rating_ranking", place).Set("valid_user_cnt", fighters.size());
    // Who holds the last place of a grade has to be overtaken.
    const std::size_t all = fighters.size(), grade = GradeAt(place, all);
    std::erase_if(fighters, [this](const PointRace::Player& each) { return each.id == playerId_; });
    const auto border = [&](const char* key, std::size_t of) {
      const std::size_t last = ReadNumber<std::size_t>(RoyalBattles(call_)["grades"][of][1].Value()) * all / 100;
      if (last >= 1 && last <= fighters.size()) told.Set(key, fighters[last - 1].point);
    };
    if (grade > 0) border("grade_up_highest_royal_elo_rating", grade - 1);
    border("grade_down_highest_royal_elo_rating", grade);
  }

  Records& call_;
  const std::int64_t playerId_;
  std::vector<RoyalStanding> all_;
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
  const JsonNode& today = hours[std::size_t{0}];
  const double tomorrow = Beginning(DateHere(call.now) + TimeSpan::FromDays(1));
  const bool isAhead = ReadNumber<double>(today.Value()) > call.now;
  json.Set("next_battle_from_time", isAhead ? today : WithDates(RoyalBattles(call)["hours"], tomorrow)[std::size_t{0}]);
}

std::string DateOf(const Call& call) {
  const DateTime date = DateHere(call.now);
  return NumberText(date.Year()) + NumberText(date.Month(), 2) + NumberText(date.Day(), 2);
}

JsonNode Info(Call& call) {
  const JsonNode& world = RoyalBattles(call);
  const RoyalBattle battle(call);
  const RoyalStanding& mine = battle.Standing();
  JsonNode info = JsonNode::Object({{"royal_battle_status", "ok"}, {"stamina", world["stamina"]}});
  AddDay(call, info);
  battle.AddTo(info, mine);
  info.Set("date", DateOf(call));
  info.Set("element_correction", RoyalCorrectionsOf(call, RoyalModeOf(call))).Set("desc_url", world["desc_url"]);
  info.Set("bannerlist", Held(call, world["banners"])).Set("royal_medal_shop", RoyalMedalNews(call));
  JsonNode stock = JsonNode::Object({{"to_time", battle.term.BattleTo()},
                                     {"changeable_cnt", ExchangesOf(call, mine)},
                                     {"stock_cnt", mine.open.size()},
                                     {"empty_status", EmptyStatusOf(call, mine)}});
  if (!mine.open.empty()) stock.Set("challenge", ChallengeJson(call, mine.open.front()));
  TellLastRoyalBattle(call, info);
  return info.Set("stockchallenge", stock);
}

// --- Reports: of the present term, and of those in which he has played

std::vector<RoyalStanding> ReportsOf(const RoyalBattle& battle) {
  std::vector<RoyalStanding> reports = battle.All();
  const auto hasNone = [&](const RoyalStanding& each) { return each.term != battle.term.number && !each.HasFought(); };
  std::erase_if(reports, hasNone);
  return reports;
}

// The one that the request names.
RoyalStanding AskedOf(const Call& call, const RoyalBattle& battle) {
  for (const RoyalStanding& report : ReportsOf(battle))
    if (battle.TermOf(report).Id() == call.Text("term_id")) return report;
  throw Refusal{APIStatus::ERRORS_ROYALBATTLE_NOSUCHTERMID};
}

JsonNode ReportList(Call& call) {
  const RoyalBattle battle(call);
  JsonNode terms = JsonNode::Array();
  for (const RoyalStanding& report : ReportsOf(battle)) {
    const RoyalTerm term = battle.TermOf(report);
    terms.Add(JsonNode::Object({{"term_id", term.Id()},
                                {"term_name", term.Name()},
                                {"term_battle_from_time", term.begin},
                                {"term_battle_to_time", term.BattleTo()},
                                {"term_totalize_to_time", term.TotalizeTo()}}));
  }
  return JsonNode::Object({{"term_list", terms}});
}

JsonNode Report(Call& call) {
  const RoyalBattle battle(call);
  return battle.Report(AskedOf(call, battle));
}

JsonNode Ranking(Call& call) {
  const RoyalBattle battle(call);
  const std::vector<PointRace::Player> fighters = battle.Fighters(AskedOf(call, battle));
  const bool onlyFriends = call.Text("type") == "friend";
  JsonNode ranking = JsonNode::Array();
  for (const auto& [id, rating, wins] : fighters) {
    if (onlyFriends && id != call.Me().id && !IsFriend(call, id)) continue;
    JsonNode row = PersonJson(call, id).Set("ranking", RoyalBattle::PlaceAt(rating, fighters)).Set("point", rating);
    ranking.Add(row.Set("royal_elo_rating", rating).Set("game_win_cnt", wins));
  }
  return JsonNode::Object({{"ranking", ranking}});
}

// --- Stock challenges

JsonNode ChallengeList(Call& call) {
  RoyalBattle battle(call);
  RoyalStanding mine = battle.Standing();
  JsonNode challenges = JsonNode::Array();
  for (StockChallenge& open : mine.open) {
    challenges.Add(ChallengeJson(call, open));
    open.isNew = 0;
  }
  battle.Keep(mine);
  return JsonNode::Object({{"to_time", battle.term.BattleTo()},
                           {"changeable_cnt", ExchangesOf(call, mine)},
                           {"total_challenge_cnt", RoyalBattles(call)["challenges"].Count()},
                           {"clear_challenge_cnt", mine.cleared.size()},
                           {"empty_status", EmptyStatusOf(call, mine)},
                           {"challenge", challenges}});
}

JsonNode ChangeChallenge(Call& call) {
  RoyalBattle battle(call);
  RoyalStanding mine = battle.Standing();
  const auto given = std::ranges::find(mine.open, call.Int("id"), &StockChallenge::id);
  const bool canBe = given != mine.open.end() && ExchangesOf(call, mine) > 0;
  const std::optional<StockChallenge> drawn = canBe ? Draw(call, mine) : std::nullopt;
  if (!drawn) throw Refusal{APIStatus::PARAMETER_INVALID};
  *given = *drawn;
  --mine.exchanges;
  battle.Keep(mine);
  return JsonNode::Object({{"challenge", ChallengeJson(call, *drawn)}});
}

}  // namespace

void AddRoyalBattle(Call& call, JsonNode json) {
  AddDay(call, json);
}

void EnterRoyalBattle(Call& call) {
  if (call.store.Get("document royal_battle", NumberText(call.Me().id))) return;
  RoyalBattle battle(call);
  battle.Keep(battle.Standing());
}

void RequireRoyalBattle(Call& call) {
  JsonNode hours;
  if (!RoyalTerm::Now(call).IsBattle(call.now) || !IsOpen(call, hours))
    throw Refusal{APIStatus::ERRORS_PVPBATTLE_ROYALBATTLEOUTOFSCHEDULE};
  if (call.Text("royal_battle_date") != DateOf(call)) throw Refusal{APIStatus::ERRORS_PVPBATTLE_INVALIDCLASSMATCHDATE};
}

void TellLastRoyalBattle(Call& call, JsonNode& answer) {
  RoyalBattle battle(call);
  const std::vector<RoyalStanding> results = battle.Results();
  if (results.empty()) return;
  RoyalStanding last = results.front();
  if (!TellOnce(last.told, last.battles)) return;
  battle.Keep(last);
  answer.Set("royal_battle_result", battle.Report(last).Set("grade_id", battle.GradeIn(last)));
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
  const RoyalBattle battle(call, playerId);
  JsonNode json = JsonNode::Object();
  battle.AddTo(json, battle.Standing());
  return json.Set("royal_elo_rating", battle.Standing().rating);
}

Honours RoyalHonoursOf(Records& call, std::int64_t playerId) {
  const RoyalBattle battle(call, playerId);
  const std::vector<RoyalStanding> results = battle.Results();
  std::vector<std::pair<int, std::string>> places;
  for (const RoyalStanding& result : results)
    places.emplace_back(battle.BestPlaceIn(result), battle.TermOf(result).Name());
  return {results.empty() ? "" : battle.GradeIn(results.front()), BestPlace(places)};
}

void RecordRoyalGame(Call& call, std::string_view pvpType, bool hasWon, JsonNode& answer) {
  if (pvpType != "RB") return;
  RoyalBattle battle(call);
  RoyalStanding mine = battle.Standing();
  Advance(call, mine, "game", 1);
  Advance(call, mine, "win", hasWon);
  if (const std::optional<bool> hasWonSeries = SeriesDecidedNow(call)) {
    Advance(call, mine, "series", 1);
    Advance(call, mine, "victory", *hasWonSeries);
  }
  JsonNode cleared = JsonNode::Array();
  for (const StockChallenge& each : std::exchange(mine.untold, {})) cleared.Add(ChallengeJson(call, each));
  battle.Keep(mine);
  answer.Set("royal_battle", JsonNode::Object({{"clear_list", cleared}}));
}

JsonNode RecordRoyalSeries(Call& call, const RoyalSeries& series) {
  constexpr double GREATEST_CHANGE = 32, TENFOLD_CHANCE = 400;
  const JsonNode before = RoyalStandingOf(call, call.Me().id);
  RoyalBattle battle(call);
  RoyalStanding mine = battle.Standing();
  const double expected = 1 / (1 + std::pow(10, (series.opponentRating - mine.rating) / TENFOLD_CHANCE));
  mine.rating += static_cast<int>(std::lround(GREATEST_CHANGE * (series.hasWon - expected)));
  mine.highest = std::max(mine.highest, mine.rating);
  mine.streak = series.hasWon ? mine.streak + 1 : 0;
  ++mine.battles;
  mine.wins += series.hasWon;
  GameMode& mode = mine.Mode(series.mode);
  ++mode.games;
  mode.wins += series.hasWon;
  for (const RoyalSeries::Game& game : series.games)
    CountBattle(mode.record, std::string(RecordOf(game.deck)), game.hasWon);
  if (!series.isDecidedByGames) {
    Advance(call, mine, "series", 1);
    Advance(call, mine, "victory", series.hasWon);
  }
  battle.Keep(mine);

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
  routes["/royalbattle/reportdetail"] = {Report};
  routes["/royalbattle/stockchallenge/list"] = {ChallengeList};
  routes["/royalbattle/stockchallenge/change"] = {ChangeChallenge};
}

}  // namespace standin

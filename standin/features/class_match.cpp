// The season match: a class for each player, which rises and falls with his battles, and the glory mode above the top
// one. Each season has the name of the month in which it begins.
#include "standin/features/class_match.h"

#include <algorithm>
#include <limits>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/base/time/date_time_utils.h"
#include "standin/dates.h"
#include "standin/features/decks.h"
#include "standin/features/features.h"
#include "standin/gifts.h"
#include "standin/numbers.h"
#include "standin/rivals.h"
#include "standin/terms.h"

namespace standin {
namespace {

constexpr double DAY = 24 * 60 * 60 * 1000.0;
constexpr int SEASON_DAYS = 31;  // so no two begin in one month. On the last day the results are totalled
constexpr int WIN_POINTS = 30, STREAK_POINTS = 5, LONGEST_STREAK = 5, LOSS_POINTS = 20, GLORY_WINS = 5,
              GLORY_LOSSES = 3;
constexpr int GLORY_WIN_POINTS = 60, FIRST_GLORY_POINTS = 100, FULL_STOCK = 7, CLASSES_LOST_BY_SEASON = 2;

int DayInJapan(double now) {
  return static_cast<int>((now + 9 * 60 * 60 * 1000.0) / DAY);
}

int CountOf(const JsonNode& results, std::string_view result) {
  return static_cast<int>(
      std::ranges::count_if(results.Items(), [&](const auto& each) { return each.Value() == result; }));
}

// --- Seasons

struct Season {
  std::int64_t number;
  std::string name;  // "202612"
  double from, battleTo, totalizeTo;

  static Season Now(const Records& call) {
    const Edition term = Edition::Now(call, SEASON_DAYS);
    const DateTime first = DateHere(term.begin);
    return {term.number, NumberText(first.Year()) + NumberText(first.Month(), 2), term.begin,
            Beginning(first + TimeSpan::FromDays(SEASON_DAYS - 1)), term.end};
  }

  void AddTo(JsonNode json) const {
    json.Set("season", name).Set("season_battle_to_time", battleTo).Set("season_totalize_to_time", totalizeTo);
  }
};

// --- Classes: world/classes.txt

struct Class {
  int place;
  std::string id, name;
  int fromPoint, games, neededWins;  // without games one rises by points alone

  static Class At(const Records& call, int place) {
    const Catalog::Rows& rows = call.catalog.Table("classes.txt");
    place = std::clamp(place, 0, static_cast<int>(rows.size()) - 1);
    const std::vector<std::string>& row = rows[static_cast<std::size_t>(place)];
    const auto number = [&](std::size_t i) { return i < row.size() ? ReadNumber<int>(row[i]) : 0; };
    return {place, row.at(0), row.at(1), number(2), number(3), number(4)};
  }
  static Class Named(const Records& call, std::string_view id) {
    const Catalog::Rows& rows = call.catalog.Table("classes.txt");
    const auto row = std::ranges::find(rows, id, [](const auto& each) { return each.at(0); });
    return At(call, static_cast<int>(row - rows.begin()));
  }
  static Class Top(const Records& call) { return At(call, std::numeric_limits<int>::max()); }
  bool IsTop(const Records& call) const { return place == Top(call).place; }

  void AddTo(JsonNode& json, const std::string& prefix) const {
    json.Set(prefix + "_id", id).Set(prefix + "_name", name);
  }
};

// --- How a player stands: {"season": its name and times, "from", "class", "point", "streak", "highest",
// "last_highest", "opening": the class in which the season has begun, "promotion": ["win"], "masteries", "stock",
// "battles", "record": by types of decks, "told", "glory": {"point", "highest", "streak", "stake", "progress",
// "battles", "record"}}

constexpr const char* MASTERIES[] = {"beat_down", "combo", "control", "variety"};

class Standing {
 public:
  Standing(Records& call, std::int64_t playerId, JsonNode json)
      : json(std::move(json)), call_(call), playerId_(playerId) {}

  // In the present season, and in those before, the latest first.
  static std::vector<Standing> AllOf(Records& call, std::int64_t playerId) {
    const Season now = Season::Now(call);
    const JsonNode document = call.DocumentOf("class match", playerId);
    if (const auto older = call.store.Get("class match", NumberText(playerId)); older && document.Count() == 0) {
      const JsonNode known = JsonNode::Parse(*older);
      for (const JsonMember& member : known.Members()) JsonNode(document).Set(member.Key(), member.value);
    }
    std::vector<Standing> all;
    for (const JsonNode& json : StandingsOf(document, now.number, [&](const JsonNode& nearest) {
           return nearest ? Begin(call, nearest, now.number) : Beginner(call);
         }))
      all.emplace_back(call, playerId, json);
    all.front().Enter(now);
    const auto last = std::find_if(all.begin() + 1, all.end(), [](const Standing& each) { return each.HasFought(); });
    if (last != all.end()) all.front().Follow(*last);
    return all;
  }
  static Standing Of(Records& call, std::int64_t playerId) { return AllOf(call, playerId).front(); }
  static Standing Mine(Call& call) { return Of(call, call.Me().id); }

  JsonNode json;

  Class Current() const { return Class::At(call_, NumberOf(json, "class")); }
  Class Next() const { return Class::At(call_, NumberOf(json, "class") + 1); }
  bool IsInPromotion() const { return json.Has("promotion"); }
  bool SeesGloryMode() const { return NumberOf(json, "highest") >= Class::Named(call_, "DI_3").place; }
  bool HasGloryMode() const { return Class::At(call_, NumberOf(json, "highest")).IsTop(call_); }
  bool HasFought() const { return NumberOf(json, "battles") > 0; }
  bool HasFoughtForGlory() const { return NumberOf(json["glory"], "battles") > 0; }
  std::string SeasonName() const { return std::string(json["season"]["season"].Value()); }
  void AddSeasonTo(JsonNode told) const {
    for (const JsonMember& member : json["season"].Members()) told.Set(member.Key(), member.value);
  }

  // As all answers tell it.
  JsonNode Json() const {
    JsonNode told = JsonNode::Object();
    const Class current = Current();
    current.AddTo(told, "class");
    Class::At(call_, NumberOf(json, "highest")).AddTo(told, "curr_highest_class");
    Class::At(call_, NumberOf(json, "last_highest")).AddTo(told, "last_highest_class");
    told.Set("class_point", json["point"]).Set("class_from_point", current.fromPoint);
    told.Set("continuous_win_cnt", json["streak"]);
    if (current.IsTop(call_)) {
      const int place = Place();
      told.Set("class_rank", place).Set("class_rank_id", RankId(place));
    } else {
      told.Set("next_class_from_point", Next().fromPoint).Set("exists_promotion_battle", Next().games > 0);
    }
    if (IsInPromotion()) {
      JsonNode progress = JsonNode::Array();
      for (const JsonNode& game : json["promotion"].Items()) progress.Add(game);
      while (progress.Count() < static_cast<std::size_t>(Next().games)) progress.Add("none");
      told.Set("promotion_battle",
               JsonNode::Object(
                   {{"battle_cnt", Next().games}, {"need_win_cnt", Next().neededWins}, {"progress", progress}}));
    }
    AddMasteries(told);
    return told;
  }

  void AddMasteries(JsonNode& told) const {
    for (const std::string mastery : MASTERIES) {
      told.Set(mastery, NumberOf(json["masteries"], mastery));
      told.Set("max_" + mastery, call_.catalog.Json("class_match.json")["mastery"]);
    }
  }

  JsonNode GloryJson() const {
    const JsonNode& glory = json["glory"];
    const int place = GloryPlace();
    JsonNode told = JsonNode::Object({{"glory_point", glory["point"]},
                                      {"highest_glory_point", glory["highest"]},
                                      {"continuous_win_cnt", NumberOf(glory, "streak")},
                                      {"ranking", place}});
    if (place > 0) told.Set("glory_mode_rank_id", GloryRankId(place));
    if (glory.Has("stake")) told.Set("challenge_point", glory["stake"]).Set("progress", glory["progress"]);
    return told;
  }

  // --- After a battle

  // What is told of its points.
  JsonNode Count(bool hasWon) {
    JsonNode detail = JsonNode::Array();
    int point = NumberOf(json, "point");
    // A promotion begins at its border, whatever the last victory is worth.
    const bool isPromotionAhead = !Current().IsTop(call_) && Next().games > 0;
    const int most = isPromotionAhead ? Next().fromPoint : std::numeric_limits<int>::max();
    const auto add = [&](const char* type, int points) {
      points = std::min(points, most - point);
      if (points == 0) return;
      detail.Add(JsonNode::Object({{"type", type}, {"point", points}}));
      point += points;
    };
    const int streak = hasWon ? NumberOf(json, "streak") + 1 : 0;
    json.Set("streak", streak).Set("battles", NumberOf(json, "battles") + 1);
    if (IsInPromotion()) {
      CountPromotion(hasWon);
      return detail;
    }
    if (hasWon) {
      add("win", WIN_POINTS);
      add("continuous_win_cnt", STREAK_POINTS * std::min(streak - 1, LONGEST_STREAK));
    } else {
      const int lost = std::min(LOSS_POINTS, point);
      add("lose", -lost);
      if (Current().place < 4) add("safety", lost);  // the bronze classes lose nothing
    }
    json.Set("point", point);
    const Class current = Current();
    if (!current.IsTop(call_) && point >= Next().fromPoint) {
      if (Next().games > 0)
        json.Set("promotion", JsonNode::Array());
      else
        MoveTo(Next().place);
    } else if (point < current.fromPoint) {
      MoveTo(current.place - 1);
    }
    return detail;
  }

  void MoveTo(int place) { json.Set("class", place).Set("highest", std::max(place, NumberOf(json, "highest"))); }

  // The challenge is over after so many wins or losses; only then its points are paid.
  void CountGlory(bool hasWon) {
    JsonNode glory = json["glory"];
    JsonNode progress = glory["progress"];
    progress.Add(hasWon ? "win" : "lose");
    glory.Set("streak", hasWon ? NumberOf(glory, "streak") + 1 : 0).Set("battles", NumberOf(glory, "battles") + 1);
  }
  bool IsChallenging() const { return json["glory"].Has("stake"); }
  bool IsChallengeOver() const {
    const JsonNode& progress = json["glory"]["progress"];
    return CountOf(progress, "win") >= GLORY_WINS || CountOf(progress, "lose") >= GLORY_LOSSES;
  }
  void PayChallenge() {
    JsonNode glory = json["glory"];
    const int point = NumberOf(glory, "point") + GLORY_WIN_POINTS * CountOf(glory["progress"], "win");
    glory.Set("point", point).Set("highest", std::max(point, NumberOf(glory, "highest")));
    glory.Remove("stake");
    glory.Remove("progress");
  }

  // --- Places

  // Those of the top class race each other.
  PointRace Race() const {
    const int top = Class::Top(call_).place;
    return RaceFrom(Class::Top(call_).fromPoint, 20, 490, [top](const JsonNode& each) {
      return NumberOf(each, "class") == top ? std::optional(NumberOf(each, "point")) : std::nullopt;
    });
  }
  PointRace GloryRace() const {
    return RaceFrom(FIRST_GLORY_POINTS, 25, 1500, [](const JsonNode& each) {
      const JsonNode& glory = each["glory"];
      const bool hasFought = NumberOf(glory, "battles") > 0 || glory.Has("stake");  // which still counts
      return hasFought ? std::optional(NumberOf(glory, "point") + NumberOf(glory, "stake")) : std::nullopt;
    });
  }
  int Place() const { return Race().PlaceOf(call_, playerId_); }
  int GloryPlace() const { return GloryRace().PlaceOf(call_, playerId_); }

  static std::string RankId(int rank) {
    if (rank == 1) return "R_1_1";
    return BandOf(rank, {{10, "R_2_10"},
                         {30, "R_11_30"},
                         {50, "R_31_50"},
                         {75, "R_51_75"},
                         {100, "R_76_100"},
                         {150, "R_101_150"},
                         {250, "R_151_250"},
                         {500, "R_251_500"}});
  }
  static std::string GloryRankId(int rank) {
    return BandOf(rank, {{10, "R_1_10"},
                         {30, "R_11_30"},
                         {50, "R_31_50"},
                         {75, "R_51_75"},
                         {100, "R_76_100"},
                         {150, "R_101_150"},
                         {250, "R_151_250"},
                         {500, "R_251_500"},
                         {1000, "R_501_1000"},
                         {1 << 30, "R_1001"}});
  }

 private:
  static JsonNode Beginner(const Records& call) {
    const JsonNode& from = call.catalog.Json("class_match_beginning.json");
    const Class first = Class::Named(call, from["class"].Value());
    JsonNode beginner = JsonNode::Object({{"class", first.place},
                                          {"opening", first.place},
                                          {"highest", first.place},
                                          {"last_highest", first.place},
                                          {"point", first.fromPoint},
                                          {"streak", 0},
                                          {"stock", 3},
                                          {"masteries", JsonNode::Object()},
                                          {"record", JsonNode::Object()},
                                          {"glory", NewGlory()}});
    for (const JsonMember& member : from.Members())
      if (member.Key() != "class") beginner.Set(member.Key(), member.value.Clone());
    return beginner;
  }

  // Everybody begins a season some classes lower than he has ended the one before.
  static Class OpeningAfter(const Records& call, const JsonNode& last) {
    return Class::At(call, NumberOf(last, "class") - CLASSES_LOST_BY_SEASON);
  }

  static JsonNode Begin(const Records& call, const JsonNode& nearest, std::int64_t season) {
    JsonNode json = nearest.Clone();
    for (const char* key : {"told", "battles"}) json.Remove(key);
    json.Set("masteries", JsonNode::Object()).Set("record", JsonNode::Object()).Set("glory", NewGlory());
    if (NumberOf(nearest, "term") > season) return json;  // the clock was ahead when he came, or is behind
    const Class opening = OpeningAfter(call, nearest);
    json.Remove("promotion");
    return json.Set("last_highest", nearest["highest"])
        .Set("class", opening.place)
        .Set("opening", opening.place)
        .Set("highest", opening.place)
        .Set("point", opening.fromPoint)
        .Set("streak", 0);
  }

  static JsonNode NewGlory() {
    return JsonNode::Object(
        {{"point", FIRST_GLORY_POINTS}, {"highest", FIRST_GLORY_POINTS}, {"record", JsonNode::Object()}});
  }

  void Enter(const Season& now) {
    if (json.Has("reports")) TakeOver();
    if (JsonNode glory = json["glory"]; !glory.Has("record")) glory.Set("record", JsonNode::Object());
    JsonNode season = JsonNode::Object();
    now.AddTo(season);
    json.Set("season", season).Set("from", now.from);
    // One more reward waits for a victory each day, and none comes twice.
    const int today = DayInJapan(call_.now), last = json.Has("day") ? NumberOf(json, "day") : today;
    json.Set("day", std::max(today, last))
        .Set("stock", std::min(NumberOf(json, "stock") + std::max(today - last, 0), FULL_STOCK));
  }

  // What he has reached in the last season after this one had begun for him, by a clock that was ahead.
  void Follow(const Standing& last) {
    const Class opening = OpeningAfter(call_, last.json);
    const bool hasRisen = json.Has("opening") && opening.place > NumberOf(json, "opening");
    if (hasRisen || !json.Has("opening")) json.Set("opening", opening.place);
    if (!hasRisen || opening.place <= Current().place) return;
    json.Remove("promotion");
    json.Set("point", opening.fromPoint).Set("last_highest", last.json["highest"]);
    MoveTo(opening.place);
  }

  // It was written when seasons had other lengths, and one record for both modes.
  void TakeOver() {
    json.Set("record", json["battles"]).Set("battles", NumberOf(json["battles"]["total"], "battle_count"));
    for (const char* key : {"reports", "ended"}) json.Remove(key);
  }

  PointRace RaceFrom(int start, int forRank, int crowd,
                     const std::function<std::optional<int>(const JsonNode& standing)>& pointOf) const {
    return {.from = ReadNumber<double>(json["from"].Value()),
            .to = ReadNumber<double>(json["season"]["season_battle_to_time"].Value()),
            .start = start,
            .forRank = forRank,
            .crowd = crowd,
            .players = PlayersIn(call_, "class match", json["term"], pointOf)};
  }

  void CountPromotion(bool hasWon) {
    JsonNode games = json["promotion"];
    games.Add(hasWon ? "win" : "lose");
    const Class next = Next();
    const int wins = CountOf(games, "win"), left = next.games - static_cast<int>(games.Count());
    if (wins < next.neededWins && wins + left >= next.neededWins) return;
    json.Remove("promotion");
    if (wins >= next.neededWins)
      MoveTo(next.place);
    else
      json.Set("point", std::max(next.fromPoint - 2 * WIN_POINTS, Current().fromPoint));
  }

  static std::string BandOf(int rank, std::initializer_list<std::pair<int, const char*>> bands) {
    for (const auto& [last, id] : bands) {
      if (rank <= last) return id;
    }
    return "UNKNOWN";
  }

  Records& call_;
  std::int64_t playerId_;
};

// --- Answers

std::string DateInJapan(const Call& call) {
  return game::DateTimeUtils::ToJapaneaseDateTime(call.now).Format("yyyyMMdd");
}

// The board and the corrections of the day, which begins in Japan.
void AddRules(Call& call, JsonNode& json, const std::string& mode) {
  const JsonNode& world = call.catalog.Json("class_match.json");
  const JsonNode& board = call.catalog.FixedAnswers().at("/common/getboard")["board"][std::size_t{0}];
  JsonNode leaders = JsonNode::Array();
  for (const JsonNode& leader : world["leaders"].Items())
    leaders.Add(JsonNode::Object(
        {{"card_id", leader[0]}, {"level", call.catalog.Card(leader[0].Value()).MaxLevel}, {"rate", leader[1]}}));
  JsonNode rule = SeasonRuleOf(call);
  const JsonNode& deckRule = call.catalog.Json("deck_kinds.json")[mode]["rule"];
  rule.Set("rule_url", call.catalog.Host() + "/pages/" + mode + "_rule");
  json.Set("deck_cost", deckRule["deck_cost"]).Set("board_id", board["id"]).Set("board", JsonNode::Array({board}));
  json.Set("element_correction", rule).Set("leader_usage_rate", leaders);
}

// The digit of his lessons tells when he has seen the glory mode open.
bool HasLearntOfGloryMode(Call& call) {
  constexpr std::size_t LESSON = 73;
  const std::string& lessons = call.Me().tutorialStatus;
  return lessons.size() >= LESSON && lessons[LESSON - 1] >= '2';
}

// The seasons in which he has fought, and for the season match always the present one.
JsonNode Reports(Call& call, bool isGloryMode) {
  JsonNode seasons = JsonNode::Array();
  for (const Standing& standing : Standing::AllOf(call, call.Me().id)) {
    const bool isPresent = standing.SeasonName() == Season::Now(call).name;
    if (isGloryMode ? !standing.HasFoughtForGlory() : !standing.HasFought() && !isPresent) continue;
    JsonNode json = JsonNode::Object();
    standing.AddSeasonTo(json);
    seasons.Add(json);
  }
  return JsonNode::Object({{"season_list", seasons}});
}

JsonNode Info(Call& call) {
  const Standing standing = Standing::Mine(call);
  const JsonNode& world = call.catalog.Json("class_match.json");
  JsonNode info = standing.Json();
  standing.AddSeasonTo(info);
  AddRules(call, info, "class_match");
  info.Set("date", DateInJapan(call));
  info.Set("class_match_stamina", world["stamina"]).Set("stock_reward", standing.json["stock"]);
  if (world.Has("bonus")) info.Set("bonus", Held(call, world["bonus"]));
  const JsonNode more = Held(call, world["info"]);
  for (const JsonMember& member : more.Members()) info.Set(member.Key(), member.value);
  if (!standing.SeesGloryMode()) return info;

  JsonNode glory = standing.GloryJson();
  AddRules(call, glory, "glory_mode");
  const bool isOpen = standing.HasGloryMode();
  const Season season = Season::Now(call);
  glory.Set("flag", isOpen ? "new" : "locked").Set("glory_mode_stamina", world["glory_stamina"]);
  glory.Set("battle_from_time", season.from).Set("battle_to_time", season.battleTo);
  glory.Set("exists_report", Reports(call, true)["season_list"].Count() > 0);
  info.Set("glory_mode", glory);
  if (isOpen && !(standing.json.Has("knows_glory_mode") && HasLearntOfGloryMode(call))) {
    JsonNode(standing.json).Set("knows_glory_mode", true);
    info.Set("message", JsonNode::Array({JsonNode::Object({{"type", "glory_mode_unlock"}})}));
  }
  return info;
}

JsonNode Challenge(Call& call) {
  const Standing standing = Standing::Mine(call);
  JsonNode glory = standing.json["glory"];
  if (!standing.HasGloryMode()) throw Refusal{APIStatus::ERRORS_GLORYMODE_NOTAVAILABLE};
  if (glory.Has("stake")) throw Refusal{APIStatus::ERRORS_GLORYMODE_ALREADYCHALLENGING};
  const int point = NumberOf(glory, "point"), asked = std::clamp(point, 25, 100), stake = std::min(asked, point);
  if (call.Int("challenge_point") != asked) throw Refusal{APIStatus::ERRORS_GLORYMODE_INVALIDCHALLENGEPOINT};
  glory.Set("point", point - stake).Set("stake", stake).Set("progress", JsonNode::Array());
  return JsonNode::Object({{"glory_point_before", point},
                           {"glory_point_after", point - stake},
                           {"challenge_point", stake},
                           {"ranking", standing.GloryJson()["ranking"]},
                           {"progress", JsonNode::Array()}});
}

// The one that the request names.
Standing AskedSeason(Call& call) {
  for (const Standing& standing : Standing::AllOf(call, call.Me().id))
    if (standing.SeasonName() == call.Text("season")) return standing;
  throw Refusal{APIStatus::PARAMETER_INVALID};
}

JsonNode Report(Call& call, bool isGloryMode) {
  const Standing standing = AskedSeason(call);
  JsonNode report = isGloryMode ? standing.GloryJson() : standing.Json();
  standing.AddSeasonTo(report);
  standing.AddMasteries(report);
  if (isGloryMode && !report.Has("progress")) report.Set("progress", JsonNode::Array());
  return report.Set("battle_record", (isGloryMode ? standing.json["glory"] : standing.json)["record"]);
}

JsonNode Ranking(Call& call, bool isGloryMode) {
  const Standing standing = AskedSeason(call);
  const PointRace race = isGloryMode ? standing.GloryRace() : standing.Race();
  const JsonNode ranking = race.Ranking(call, call.Text("type") == "friend");
  for (JsonNode row : ranking.Items()) {
    const int place = NumberOf(row, "ranking");
    if (isGloryMode) {
      row.Set("curr_glory_mode_rank_id", Standing::GloryRankId(place));
    } else {
      row.Set("class_point", row["point"]).Set("class_rank_id", Standing::RankId(place));
      row.Set("class_match_class_id", Class::Top(call).id);
    }
  }
  return JsonNode::Object({{"ranking", ranking}});
}

// How records and masteries call the type of a deck; "normal" is any other.
std::string MasteryOf(Call& call, const std::string& deckKind, int deckNo) {
  std::vector<std::string> cardIds;
  for (const std::string& uqId : call.Me().Deck(deckKind, deckNo).cardUqIds)
    if (!uqId.empty()) cardIds.push_back(call.Me().Card(uqId).cardId);
  const std::string type = Decks::TypeOf(call.catalog, cardIds);
  for (const auto& [deckType, mastery] :
       {std::pair("combination", "combo"), {"control", "control"}, {"beatdown", "beat_down"}, {"deck", "variety"}})
    if (type == deckType) return mastery;
  return "normal";
}

void CountBattle(JsonNode battles, const std::string& kind, bool hasWon) {
  for (const std::string& each : {std::string("total"), kind}) {
    const JsonNode& known = battles[each];
    battles.Set(each, JsonNode::Object({{"battle_count", NumberOf(known, "battle_count") + 1},
                                        {"battle_won_count", NumberOf(known, "battle_won_count") + hasWon}}));
  }
}

// In the present season and in those before, the latest first.
std::vector<std::pair<int, std::string>> PlacesIn(Records& call, std::int64_t playerId,
                                                  int (Standing::*placeOf)() const) {
  std::vector<std::pair<int, std::string>> places;
  for (const Standing& standing : Standing::AllOf(call, playerId)) {
    const std::string season = standing.SeasonName();
    places.emplace_back((standing.*placeOf)(), season.substr(0, 4) + "." + season.substr(4));
  }
  return places;
}

}  // namespace

void AddClass(Records& call, std::int64_t playerId, JsonNode json) {
  const Standing standing = Standing::Of(call, playerId);
  json.Set("class_match_class_id", standing.Current().id);
  json.Set("last_highest_class_id", Class::At(call, NumberOf(standing.json, "last_highest")).id);
  json.Set("class_match_continuous_won_count", NumberOf(standing.json, "streak"));
}

JsonNode ClassMatchStatusOf(Call& call) {
  JsonNode status = Standing::Mine(call).Json();
  if (const std::string title = ClassMatchHonoursOf(call, call.Me().id).title; !title.empty())
    status.Set("last_class_rank_id", title);
  return status;
}

void RequireSeason(Call& call, bool isGloryMode) {
  using enum APIStatus;
  const Season season = Season::Now(call);
  if (call.now >= season.battleTo)
    throw Refusal{isGloryMode ? ERRORS_GLORYMODEMATCHING_OUTOFSCHEDULE : ERRORS_CLASSMATCHMATCHING_OUTOFSCHEDULE};
  if (call.Text("class_match_season") != season.name) throw Refusal{ERRORS_PVPBATTLE_INVALIDCLASSMATCHSEASON};
  if (call.Text("class_match_date") != DateInJapan(call)) throw Refusal{ERRORS_PVPBATTLE_INVALIDCLASSMATCHDATE};
  if (isGloryMode && !Standing::Mine(call).IsChallenging()) throw Refusal{ERRORS_GLORYMODEMATCHING_NOTCHALLENGING};
}

JsonNode SeasonRuleOf(const Records& records) {
  const JsonNode& rules = records.catalog.Json("class_match.json")["rules"];
  return rules[static_cast<std::size_t>(DayInJapan(records.now)) % rules.Count()].Clone();
}

void AddSeason(Call& call, JsonNode json) {
  Season::Now(call).AddTo(json);
}

void TellLastSeason(Call& call, JsonNode& answer) {
  const std::vector<Standing> all = Standing::AllOf(call, call.Me().id);
  const auto found = std::find_if(all.begin() + 1, all.end(),
                                  [](const Standing& each) { return each.HasFought() || each.HasFoughtForGlory(); });
  if (found == all.end()) return;
  const Standing& last = *found;
  if (!TellOnce(last.json, "told", NumberOf(last.json, "battles") + NumberOf(last.json["glory"], "battles"))) return;
  const Player& me = call.Me();
  const std::string season = last.SeasonName();
  JsonNode result = all.front().Json();
  result.Set("last_season", season).Set("last_class_point", last.json["point"]);
  last.Current().AddTo(result, "last_class");
  if (const int place = last.Place(); place > 0)
    result.Set("last_class_rank", place).Set("last_class_rank_id", Standing::RankId(place));
  result.Set("curr_stamina", me.stamina).Set("max_stamina", me.MaxStamina());
  result.Set("recovery_speed", Player::SECONDS_FOR_A_STAMINA);
  result.Set("first_recovery_time", me.staminaTime + Player::SECONDS_FOR_A_STAMINA * 1000.0);
  answer.Set("class_match_last_season_result", result);
  if (last.HasFoughtForGlory())
    answer.Set("glory_mode_last_season_result",
               last.GloryJson().Set("last_season", season).Set("point", last.json["glory"]["point"]));
}

JsonNode GloryStandingOf(Records& call, std::int64_t playerId) {
  const JsonNode progress = Standing::Of(call, playerId).json["glory"]["progress"];
  return JsonNode::Object(
      {{"battle_progress_win_cnt", CountOf(progress, "win")}, {"battle_progress_lose_cnt", CountOf(progress, "lose")}});
}

// His place among the best is a title until the next season has ended.
Honours ClassMatchHonoursOf(Records& call, std::int64_t playerId) {
  const std::vector<Standing> all = Standing::AllOf(call, playerId);
  const bool isTitle = all.size() > 1 && NumberOf(all[1].json, "term") == NumberOf(all[0].json, "term") - 1;
  const int last = isTitle ? all[1].Place() : 0;
  return {last > 0 ? Standing::RankId(last) : "", BestPlace(PlacesIn(call, playerId, &Standing::Place))};
}

Honours GloryHonoursOf(Records& call, std::int64_t playerId) {
  const auto places = PlacesIn(call, playerId, &Standing::GloryPlace);
  const auto last = std::find_if(places.begin() + 1, places.end(), [](const auto& each) { return each.first > 0; });
  return {last == places.end() ? "" : Standing::GloryRankId(last->first), BestPlace(places)};
}

bool HasReachedClass(Call& call, std::string_view id) {
  const Standing standing = Standing::Mine(call);
  return std::max(NumberOf(standing.json, "highest"), NumberOf(standing.json, "last_highest")) >=
         Class::Named(call, id).place;
}

JsonNode DeckMastersOf(Call& call) {
  JsonNode masters = JsonNode::Array();
  const std::vector<Standing> seasons = Standing::AllOf(call, call.Me().id);
  const int wins = NumberOf(call.catalog.Json("class_match.json"), "mastery");
  for (const char* mastery : MASTERIES)
    if (std::ranges::any_of(seasons,
                            [&](const Standing& each) { return NumberOf(each.json["masteries"], mastery) >= wins; }))
      masters.Add(mastery);
  return masters;
}

void CountByDeckType(Call& call, BattleRecord& record, const std::string& deckKind, int deckNo, bool hasWon) {
  CountBattle(record, MasteryOf(call, deckKind, deckNo), hasWon);
}

void RecordRankedBattle(Call& call, std::string_view type, int deckNo, bool hasWon, JsonNode& answer) {
  if (type != "CM" && type != "GM") return;
  const bool isGloryMode = type == "GM";
  Standing standing = Standing::Mine(call);
  if (isGloryMode && !standing.IsChallenging()) return;  // the season of that challenge is over
  const JsonNode& world = call.catalog.Json("class_match.json");
  const std::string mastery = MasteryOf(call, isGloryMode ? "glory_mode" : "class_match", deckNo);
  JsonNode rewards = JsonNode::Array();
  const auto give = [&](const char* kind, const JsonNode& reward) {
    rewards.Add(reward.Clone().Set("class_match_reward_type", kind));
    Give(call, reward);
  };
  const auto told = [&] {
    JsonNode json = isGloryMode ? standing.GloryJson() : standing.Json();
    standing.AddMasteries(json);
    return json;
  };
  const JsonNode before = told();
  const int place = standing.Current().place;
  JsonNode detail;
  if (isGloryMode)
    standing.CountGlory(hasWon);
  else
    detail = standing.Count(hasWon);
  CountBattle((isGloryMode ? standing.json["glory"] : standing.json)["record"], mastery, hasWon);
  if (standing.Current().place > place) give("classup", world["rewards"]["class_up"]);
  if (hasWon) {
    JsonNode masteries = standing.json["masteries"];
    const int wins = NumberOf(masteries, mastery) + 1;
    if (std::ranges::count(MASTERIES, mastery) > 0 && wins <= NumberOf(world, "mastery")) {
      masteries.Set(mastery, wins);
      if (wins == NumberOf(world, "mastery")) give("master", world["rewards"]["master"]);
    }
    if (const int stock = NumberOf(standing.json, "stock"); stock > 0) {
      standing.json.Set("stock", stock - 1);
      give("stock", world["rewards"]["stock"]);
    }
  }
  JsonNode result = JsonNode::Object({{"before", before}});
  if (isGloryMode && standing.IsChallengeOver()) {
    const JsonNode progress = standing.json["glory"]["progress"].Clone();
    standing.PayChallenge();
    result.Set("after", told().Set("progress", progress));
  } else {
    result.Set("after", told());
  }
  if (detail) result.Set("point_detail", detail);
  answer.Set(isGloryMode ? "glory_mode" : "class_match", result.Set("reward", rewards));
}

void AddClassMatchRoutes(Routes& routes) {
  routes["/classmatch/info"] = {Info};
  routes["/glorymode/challenge"] = {Challenge};
  for (const bool isGloryMode : {false, true}) {
    const std::string path = isGloryMode ? "/glorymode/" : "/classmatch/";
    routes[path + "report"] = {[isGloryMode](Call& call) { return Reports(call, isGloryMode); }};
    routes[path + "reportdetail"] = {[isGloryMode](Call& call) { return Report(call, isGloryMode); }};
    routes[path + "ranking"] = {[isGloryMode](Call& call) { return Ranking(call, isGloryMode); }};
  }
}

}  // namespace standin

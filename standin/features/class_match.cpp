// The season match: a class for each player, which rises and falls with his battles, and the glory mode above the top
// one. Seasons follow each other from the world's first day on.
#include "standin/features/class_match.h"

#include <algorithm>
#include <limits>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/base/time/date_time_utils.h"
#include "standin/dates.h"
#include "standin/features/features.h"
#include "standin/gifts.h"
#include "standin/rivals.h"
#include "standin/terms.h"

namespace standin {
namespace {

constexpr double DAY = 24 * 60 * 60 * 1000.0;
constexpr int BATTLE_DAYS = 5, SEASON_DAYS = 6;  // on the last one the results are totalled
constexpr int WIN_POINTS = 30, STREAK_POINTS = 5, LONGEST_STREAK = 5, LOSS_POINTS = 20, GLORY_WINS = 5,
              GLORY_LOSSES = 3;
constexpr int GLORY_WIN_POINTS = 60, FIRST_GLORY_POINTS = 100, FULL_STOCK = 7, CLASSES_LOST_BY_SEASON = 2;

int IntOf(const JsonNode& node, std::string_view key) {
  return node.Has(key) ? ReadNumber<int>(node[key].Value()) : 0;
}

int DayInJapan(double now) {
  return static_cast<int>((now + 9 * 60 * 60 * 1000.0) / DAY);
}

int CountOf(const JsonNode& results, std::string_view result) {
  return static_cast<int>(
      std::ranges::count_if(results.Items(), [&](const auto& each) { return each.Value() == result; }));
}

// --- Seasons

struct Season {
  int number;
  std::string name;  // "202612"
  double battleTo, totalizeTo;

  // The first one has the name of the month in which the world began, and the others those that follow.
  static Season Number(Call& call, int number) {
    const std::optional<std::string> known = call.store.Get("first season", "");
    const double first = known ? ReadNumber<double>(*known) : Beginning(DateHere(call.now));
    if (!known) call.store.Put("first season", "", NumberText(first));
    const DateTime date = DateHere(first);
    const int month = date.Year() * 12 + date.Month() - 1 + number;
    const std::string digits = NumberText(month % 12 + 1);
    const double begin = first + number * SEASON_DAYS * DAY;
    return {number, NumberText(month / 12) + (digits.size() < 2 ? "0" : "") + digits, begin + BATTLE_DAYS * DAY,
            begin + SEASON_DAYS * DAY};
  }
  static Season Now(Call& call) {
    const double first = Number(call, 0).totalizeTo - SEASON_DAYS * DAY;
    return Number(call, std::max(static_cast<int>((call.now - first) / (SEASON_DAYS * DAY)), 0));
  }

  void AddTo(JsonNode& json) const {
    json.Set("season", name).Set("season_battle_to_time", battleTo).Set("season_totalize_to_time", totalizeTo);
  }
};

// --- Classes: world/classes.txt

struct Class {
  int place;
  std::string id, name;
  int fromPoint, games, neededWins;  // without games one rises by points alone

  static Class At(const Call& call, int place) {
    const Catalog::Rows& rows = call.catalog.Table("classes.txt");
    place = std::clamp(place, 0, static_cast<int>(rows.size()) - 1);
    const std::vector<std::string>& row = rows[static_cast<std::size_t>(place)];
    const auto number = [&](std::size_t i) { return i < row.size() ? ReadNumber<int>(row[i]) : 0; };
    return {place, row.at(0), row.at(1), number(2), number(3), number(4)};
  }
  static Class Named(const Call& call, std::string_view id) {
    const Catalog::Rows& rows = call.catalog.Table("classes.txt");
    const auto row = std::ranges::find(rows, id, [](const auto& each) { return each.at(0); });
    return At(call, static_cast<int>(row - rows.begin()));
  }
  bool IsTop(const Call& call) const { return place + 1 == std::ssize(call.catalog.Table("classes.txt")); }

  void AddTo(JsonNode& json, const std::string& prefix) const {
    json.Set(prefix + "_id", id).Set(prefix + "_name", name);
  }
};

// --- How a player stands: {"season", "class", "point", "streak", "highest", "last_highest", "promotion": ["win"],
// "masteries", "stock", "battles", "glory": {"point", "highest", "streak", "stake", "progress"},
// "reports": {"202611": as it stood}, "ended": what the home has to tell of the last season}

constexpr const char* MASTERIES[] = {"beat_down", "combo", "control", "variety"};

class Standing {
 public:
  Standing(Call& call, std::int64_t id) : call_(call), key_(NumberText(id)) {
    const std::optional<std::string> stored = call.store.Get("class match", key_);
    json = stored ? JsonNode::Parse(*stored) : Beginner();
    const Season now = Season::Now(call);
    if (IntOf(json, "season") < now.number) End(now);
    // One more reward waits for a victory each day.
    const int day = DayInJapan(call.now), days = day - (json.Has("day") ? IntOf(json, "day") : day);
    json.Set("day", day).Set("stock", std::min(IntOf(json, "stock") + std::max(days, 0), FULL_STOCK));
  }

  JsonNode json;

  void Save() const { call_.store.Put("class match", key_, json.Write(JsonScalars::Typed)); }
  Class Current() const { return Class::At(call_, IntOf(json, "class")); }
  Class Next() const { return Class::At(call_, IntOf(json, "class") + 1); }
  bool IsInPromotion() const { return json.Has("promotion"); }
  bool SeesGloryMode() const { return IntOf(json, "highest") >= Class::Named(call_, "DI_3").place; }
  bool HasGloryMode() const { return Class::At(call_, IntOf(json, "highest")).IsTop(call_); }

  // As all answers tell it.
  JsonNode Json() const {
    JsonNode told = JsonNode::Object();
    const Class current = Current();
    current.AddTo(told, "class");
    Class::At(call_, IntOf(json, "highest")).AddTo(told, "curr_highest_class");
    Class::At(call_, IntOf(json, "last_highest")).AddTo(told, "last_highest_class");
    told.Set("class_point", json["point"]).Set("class_from_point", current.fromPoint);
    told.Set("continuous_win_cnt", json["streak"]);
    if (current.IsTop(call_)) {
      told.Set("class_rank", Rank()).Set("class_rank_id", RankId(Rank()));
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
      told.Set(mastery, IntOf(json["masteries"], mastery));
      told.Set("max_" + mastery, call_.catalog.Json("class_match.json")["mastery"]);
    }
  }

  JsonNode GloryJson() const {
    const JsonNode& glory = json["glory"];
    JsonNode told = JsonNode::Object({{"glory_point", glory["point"]},
                                      {"highest_glory_point", glory["highest"]},
                                      {"continuous_win_cnt", IntOf(glory, "streak")},
                                      {"ranking", GloryRank()},
                                      {"glory_mode_rank_id", GloryRankId(GloryRank())}});
    if (glory.Has("stake")) told.Set("challenge_point", glory["stake"]).Set("progress", glory["progress"]);
    return told;
  }

  // --- After a battle

  // What is told of its points.
  JsonNode Count(bool hasWon) {
    JsonNode detail = JsonNode::Array();
    int point = IntOf(json, "point");
    // A promotion begins at its border, whatever the last victory is worth.
    const bool isPromotionAhead = !Current().IsTop(call_) && Next().games > 0;
    const int most = isPromotionAhead ? Next().fromPoint : std::numeric_limits<int>::max();
    const auto add = [&](const char* type, int points) {
      points = std::min(points, most - point);
      if (points == 0) return;
      detail.Add(JsonNode::Object({{"type", type}, {"point", points}}));
      point += points;
    };
    const int streak = hasWon ? IntOf(json, "streak") + 1 : 0;
    json.Set("streak", streak).Set("best_streak", std::max(streak, IntOf(json, "best_streak")));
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

  void MoveTo(int place) { json.Set("class", place).Set("highest", std::max(place, IntOf(json, "highest"))); }

  // The challenge is over after so many wins or losses; only then its points are paid.
  void CountGlory(bool hasWon) {
    JsonNode glory = json["glory"];
    if (!glory.Has("stake")) throw Refusal{APIStatus::ERRORS_REGIST_STRANGER};
    JsonNode progress = glory["progress"];
    progress.Add(hasWon ? "win" : "lose");
    glory.Set("streak", hasWon ? IntOf(glory, "streak") + 1 : 0);
  }
  bool IsChallengeOver() const {
    const JsonNode& progress = json["glory"]["progress"];
    return CountOf(progress, "win") >= GLORY_WINS || CountOf(progress, "lose") >= GLORY_LOSSES;
  }
  void PayChallenge() {
    JsonNode glory = json["glory"];
    const int point = IntOf(glory, "point") + GLORY_WIN_POINTS * CountOf(glory["progress"], "win");
    glory.Set("point", point).Set("highest", std::max(point, IntOf(glory, "highest")));
    glory.Remove("stake");
    glory.Remove("progress");
  }

 private:
  JsonNode Beginner() const {
    const JsonNode& from = call_.catalog.Json("class_match_beginning.json");
    const Class first = Class::Named(call_, from["class"].Value());
    JsonNode beginner = JsonNode::Object(
        {{"season", Season::Now(call_).number},
         {"class", first.place},
         {"highest", first.place},
         {"last_highest", first.place},
         {"point", first.fromPoint},
         {"streak", 0},
         {"stock", 3},
         {"masteries", JsonNode::Object()},
         {"battles", JsonNode::Object()},
         {"reports", JsonNode::Object()},
         {"glory", JsonNode::Object({{"point", FIRST_GLORY_POINTS}, {"highest", FIRST_GLORY_POINTS}})}});
    for (const JsonMember& member : from.Members())
      if (member.Key() != "class") beginner.Set(member.Key(), member.value.Clone());
    return beginner;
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

  void End(const Season& now) {
    const Season last = Season::Number(call_, IntOf(json, "season"));
    JsonNode report = Json(), ended = JsonNode::Object();
    last.AddTo(report);
    report.Set("battle_record", json["battles"].Clone());
    JsonNode glory = GloryJson();
    last.AddTo(glory);
    glory.Set("progress", JsonNode::Array()).Set("battle_record", json["battles"].Clone());
    AddMasteries(glory);
    JsonNode reports = json["reports"];
    reports.Set(last.name, JsonNode::Object({{"class_match", report}, {"glory_mode", glory}}));

    ended.Set("last_season", last.name).Set("last_class_point", json["point"]);
    Current().AddTo(ended, "last_class");
    if (Current().IsTop(call_)) ended.Set("last_class_rank", Rank()).Set("last_class_rank_id", RankId(Rank()));
    JsonNode gloryEnded = HasGloryMode() ? JsonNode::Object({{"last_season", last.name},
                                                             {"point", json["glory"]["point"]},
                                                             {"ranking", GloryRank()},
                                                             {"glory_mode_rank_id", GloryRankId(GloryRank())}})
                                         : JsonNode();
    const Class first = Class::At(call_, IntOf(json, "class") - CLASSES_LOST_BY_SEASON);
    json.Set("last_highest", json["highest"]).Set("season", now.number);
    json.Set("class", first.place).Set("highest", first.place).Set("point", first.fromPoint);
    json.Set("streak", 0).Set("battles", JsonNode::Object()).Set("masteries", JsonNode::Object());
    json.Set("glory", JsonNode::Object({{"point", FIRST_GLORY_POINTS}, {"highest", FIRST_GLORY_POINTS}}));
    json.Remove("promotion");
    json.Set("ended", JsonNode::Object({{"class", ended}, {"glory", gloryEnded ? gloryEnded : JsonNode::Object()}}));
    Save();
  }

  // The others are as far apart as the points of some days.
  int Rank() const { return std::max(1, 400 - IntOf(json, "point") / 12); }
  int GloryRank() const {  // a stake still counts
    return std::max(1, 1200 - IntOf(json["glory"], "point") - IntOf(json["glory"], "stake"));
  }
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
  static std::string BandOf(int rank, std::initializer_list<std::pair<int, const char*>> bands) {
    for (const auto& [last, id] : bands) {
      if (rank <= last) return id;
    }
    return "UNKNOWN";
  }

  Call& call_;
  std::string key_;
};

// --- Answers

std::string DateInJapan(const Call& call) {
  return game::DateTimeUtils::ToJapaneaseDateTime(call.now).Format("yyyyMMdd");
}

// The board and the corrections of the day, which begins in Japan.
void AddRules(Call& call, JsonNode& json, const std::string& mode) {
  const JsonNode& world = call.catalog.Json("class_match.json");
  const auto day = static_cast<std::size_t>(DayInJapan(call.now));
  const JsonNode& board = call.catalog.FixedAnswers().at("/common/getboard")["board"][std::size_t{0}];
  JsonNode leaders = JsonNode::Array();
  for (const JsonNode& leader : world["leaders"].Items())
    leaders.Add(JsonNode::Object(
        {{"card_id", leader[0]}, {"level", call.catalog.Card(leader[0].Value()).MaxLevel}, {"rate", leader[1]}}));
  JsonNode rule = world["rules"][day % world["rules"].Count()].Clone();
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

JsonNode Info(Call& call) {
  Standing standing(call, call.Me().id);
  const JsonNode& world = call.catalog.Json("class_match.json");
  const Season season = Season::Now(call);
  JsonNode info = standing.Json();
  season.AddTo(info);
  AddRules(call, info, "class_match");
  info.Set("date", DateInJapan(call));
  info.Set("class_match_stamina", world["stamina"]).Set("stock_reward", standing.json["stock"]);
  if (world.Has("bonus")) info.Set("bonus", Held(call, world["bonus"]));
  const JsonNode more = Held(call, world["info"]);
  for (const JsonMember& member : more.Members()) info.Set(member.Key(), member.value);

  if (!standing.SeesGloryMode()) {
    standing.Save();
    return info;
  }
  JsonNode glory = standing.GloryJson();
  AddRules(call, glory, "glory_mode");
  const bool isOpen = standing.HasGloryMode();
  glory.Set("flag", isOpen ? "new" : "locked").Set("glory_mode_stamina", world["glory_stamina"]);
  glory.Set("battle_from_time", season.battleTo - BATTLE_DAYS * DAY).Set("battle_to_time", season.battleTo);
  glory.Set("exists_report", standing.json["reports"].Members().size() > 0);
  info.Set("glory_mode", glory);
  if (isOpen && !(standing.json.Has("knows_glory_mode") && HasLearntOfGloryMode(call))) {
    standing.json.Set("knows_glory_mode", true);
    info.Set("message", JsonNode::Array({JsonNode::Object({{"type", "glory_mode_unlock"}})}));
  }
  standing.Save();
  return info;
}

JsonNode Challenge(Call& call) {
  Standing standing(call, call.Me().id);
  JsonNode glory = standing.json["glory"];
  if (!standing.HasGloryMode()) throw Refusal{APIStatus::ERRORS_GLORYMODE_NOTAVAILABLE};
  if (glory.Has("stake")) throw Refusal{APIStatus::ERRORS_GLORYMODE_ALREADYCHALLENGING};
  const int point = IntOf(glory, "point"), asked = std::clamp(point, 25, 100), stake = std::min(asked, point);
  if (call.Int("challenge_point") != asked) throw Refusal{APIStatus::ERRORS_GLORYMODE_INVALIDCHALLENGEPOINT};
  glory.Set("point", point - stake).Set("stake", stake).Set("progress", JsonNode::Array());
  standing.Save();
  return JsonNode::Object({{"glory_point_before", point},
                           {"glory_point_after", point - stake},
                           {"challenge_point", stake},
                           {"ranking", standing.GloryJson()["ranking"]},
                           {"progress", JsonNode::Array()}});
}

JsonNode Reports(Call& call) {
  const Standing standing(call, call.Me().id);
  JsonNode seasons = JsonNode::Array();
  for (int number = Season::Now(call).number; number >= 0; --number) {
    const Season season = Season::Number(call, number);
    if (number < Season::Now(call).number && !standing.json["reports"].Has(season.name)) continue;
    JsonNode json = JsonNode::Object();
    season.AddTo(json);
    seasons.Add(json);
  }
  return JsonNode::Object({{"season_list", seasons}});
}

JsonNode Report(Call& call, const std::string& mode) {
  const Standing standing(call, call.Me().id);
  const std::string name = call.Text("season");
  if (standing.json["reports"].Has(name)) return standing.json["reports"][name][mode];
  const Season now = Season::Now(call);
  if (name != now.name) throw Refusal{APIStatus::PARAMETER_INVALID};
  JsonNode report = mode == "class_match" ? standing.Json() : standing.GloryJson();
  now.AddTo(report);
  standing.AddMasteries(report);
  return report.Set("battle_record", standing.json["battles"]);
}

// The player among the others of world/rivals.txt, the best first.
JsonNode Ranking(Call& call, bool isGloryMode) {
  const Standing standing(call, call.Me().id);
  const bool onlyFriends = call.Text("type") == "friend";
  std::vector<std::pair<int, JsonNode>> rows;
  for (const Rival& rival : Rivals::All(call.catalog)) {
    if (onlyFriends && !rival.isFriend) continue;
    rows.emplace_back(isGloryMode ? 400 + rival.rank * 14 : 3400 + rival.rank * 25, rival.UserJson(call.catalog));
  }
  const int own = isGloryMode ? IntOf(standing.json["glory"], "point") : IntOf(standing.json, "point");
  rows.emplace_back(own, call.Me().UserJson(call.catalog));
  std::ranges::stable_sort(rows, std::greater(), [](const auto& row) { return row.first; });
  JsonNode ranking = JsonNode::Array();
  for (int place = 0; const auto& [point, user] : rows) {
    JsonNode row = user.Clone().Set("ranking", ++place).Set(isGloryMode ? "point" : "class_point", point);
    row.Set("class_match_class_id", point >= 3570 ? "DI_0" : "DI_1")
        .Set("class_rank_id", place == 1 ? "R_1_1" : "R_2_10");
    ranking.Add(row.Set("curr_glory_mode_rank_id", place <= 10 ? "R_1_10" : "R_11_30"));
  }
  return JsonNode::Object({{"ranking", ranking}});
}

// Of a deck with one tribe alone, or else the fourth.
std::string MasteryOf(Call& call, const std::string& deckKind) {
  const OwnedDeck& deck = call.Me().Deck(deckKind, 1);
  std::vector<int> tribes;
  for (const std::string& uqId : deck.cardUqIds)
    if (!uqId.empty()) tribes.push_back(call.catalog.Card(call.Me().Card(uqId).cardId).Element);
  if (tribes.empty() || std::ranges::count(tribes, tribes.front()) != std::ssize(tribes)) return "variety";
  constexpr const char* BY_TRIBE[] = {"variety", "combo", "control", "beat_down"};  // of gods, demons and dragons
  return tribes.front() >= 1 && tribes.front() <= 3 ? BY_TRIBE[tribes.front()] : "variety";
}

void CountBattle(JsonNode battles, const std::string& kind, bool hasWon) {
  for (const std::string& each : {std::string("total"), kind}) {
    const JsonNode& known = battles[each];
    battles.Set(each, JsonNode::Object({{"battle_count", IntOf(known, "battle_count") + 1},
                                        {"battle_won_count", IntOf(known, "battle_won_count") + hasWon}}));
  }
}

}  // namespace

std::string ClassOf(Call& call, std::int64_t playerId) {
  return Standing(call, playerId).Current().id;
}

JsonNode ClassMatchStatusOf(Call& call) {
  return Standing(call, call.Me().id).Json();
}

void RequireSeason(Call& call, bool isGloryMode) {
  using enum APIStatus;
  const Season season = Season::Now(call);
  if (call.now >= season.battleTo)
    throw Refusal{isGloryMode ? ERRORS_GLORYMODEMATCHING_OUTOFSCHEDULE : ERRORS_CLASSMATCHMATCHING_OUTOFSCHEDULE};
  if (call.Text("class_match_season") != season.name) throw Refusal{ERRORS_PVPBATTLE_INVALIDCLASSMATCHSEASON};
  if (call.Text("class_match_date") != DateInJapan(call)) throw Refusal{ERRORS_PVPBATTLE_INVALIDCLASSMATCHDATE};
  if (isGloryMode && !Standing(call, call.Me().id).json["glory"].Has("stake"))
    throw Refusal{ERRORS_GLORYMODEMATCHING_NOTCHALLENGING};
}

void AddSeason(Call& call, JsonNode json) {
  Season::Now(call).AddTo(json);
}

void TellLastSeason(Call& call, JsonNode& answer) {
  Standing standing(call, call.Me().id);
  if (!standing.json.Has("ended")) return;
  const JsonNode ended = standing.json["ended"];
  standing.json.Remove("ended");
  standing.Save();
  const Player& me = call.Me();
  JsonNode result = standing.Json();
  for (const JsonMember& member : ended["class"].Members()) result.Set(member.Key(), member.value);
  result.Set("curr_stamina", me.stamina).Set("max_stamina", me.MaxStamina());
  result.Set("recovery_speed", Player::SECONDS_FOR_A_STAMINA);
  result.Set("first_recovery_time", me.staminaTime + Player::SECONDS_FOR_A_STAMINA * 1000.0);
  answer.Set("class_match_last_season_result", result);
  if (ended["glory"].Has("last_season")) answer.Set("glory_mode_last_season_result", ended["glory"]);
}

void CountByDeckType(Call& call, JsonNode record, const std::string& deckKind, bool hasWon) {
  CountBattle(std::move(record), MasteryOf(call, deckKind), hasWon);
}

void RecordRankedBattle(Call& call, std::string_view type, bool hasWon, JsonNode& answer) {
  if (type != "CM" && type != "GM") return;
  const bool isGloryMode = type == "GM";
  Standing standing(call, call.Me().id);
  const JsonNode& world = call.catalog.Json("class_match.json");
  const std::string mastery = MasteryOf(call, isGloryMode ? "glory_mode" : "class_match");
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
  CountBattle(standing.json["battles"], mastery, hasWon);
  if (standing.Current().place > place) give("classup", world["rewards"]["class_up"]);
  if (hasWon) {
    const int wins = IntOf(standing.json["masteries"], mastery) + 1;
    JsonNode masteries = standing.json["masteries"];
    if (wins <= IntOf(world, "mastery")) masteries.Set(mastery, wins);
    if (wins == IntOf(world, "mastery")) give("master", world["rewards"]["master"]);
    if (const int stock = IntOf(standing.json, "stock"); stock > 0) {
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
  standing.Save();
}

void AddClassMatchRoutes(Routes& routes) {
  routes["/classmatch/info"] = {Info};
  routes["/glorymode/challenge"] = {Challenge};
  for (const std::string mode : {"class_match", "glory_mode"}) {
    const bool isGloryMode = mode == "glory_mode";
    const std::string path = isGloryMode ? "/glorymode/" : "/classmatch/";
    routes[path + "report"] = {Reports};
    routes[path + "reportdetail"] = {[mode](Call& call) { return Report(call, mode); }};
    routes[path + "ranking"] = {[isGloryMode](Call& call) { return Ranking(call, isGloryMode); }};
  }
}

}  // namespace standin

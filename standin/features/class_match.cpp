// The season match: a class for each player, which rises and falls with his battles, and the glory mode above the top
// one. Each season has the name of the month in which it begins.
#include "standin/features/class_match.h"

#include <algorithm>
#include <limits>

#include "engine/base/number_text.h"
#include "engine/base/record_text.h"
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

// Times are doubles in milliseconds, so spans reckoned in days are multiplied by this, and
// instants are divided by it to count days.
constexpr double DAY = 24 * 60 * 60 * 1000.0;
constexpr int SEASON_DAYS = 31;  // so no two begin in one month. On the last day the results are totalled
constexpr int WIN_POINTS = 30, STREAK_POINTS = 5, LONGEST_STREAK = 5, LOSS_POINTS = 20, GLORY_WINS = 5,
              GLORY_LOSSES = 3;
constexpr int GLORY_WIN_POINTS = 60, FIRST_GLORY_POINTS = 100, FULL_STOCK = 7, CLASSES_LOST_BY_SEASON = 2;

// Nine hours are added before cutting to whole days, so the number goes up at midnight in Japan,
// not at midnight UTC. Fifteen hours after the epoch, 54,000,000 ms, it already gives 1.
int DayInJapan(double now) {
  return static_cast<int>((now + 9 * 60 * 60 * 1000.0) / DAY);
}

using Results = std::vector<std::string>;  // "win" or "lose"

int CountOf(const Results& results, std::string_view result) {
  return static_cast<int>(std::ranges::count(results, result));
}
JsonNode ResultsJson(const Results& results) {
  JsonNode json = JsonNode::Array();
  for (const std::string& result : results) json.Add(result);
  return json;
}

// --- Seasons

struct Season {
  std::int64_t number;
  std::string name;  // "202612"
  // Battles end at battleTo, the beginning of the season's last day; the season itself runs on
  // until totalizeTo.
  double from, battleTo, totalizeTo;

  static Season Of(const Edition& term) {
    const DateTime first = DateHere(term.begin);
    return {term.number, NumberText(first.Year()) + NumberText(first.Month(), 2), term.begin,
            Beginning(first + TimeSpan::FromDays(SEASON_DAYS - 1)), term.end};
  }
  static Season Now(const Records& call) { return Of(Edition::Now(call, SEASON_DAYS)); }
  // Steps from the beginning of the present season by 31 days for each number, then asks which
  // season holds that moment. Two seasons back is -2 * 31 + 0.5 = -61.5 days. The half day keeps
  // the moment inside the wanted season when a change of the clock has made one an hour shorter or
  // longer.
  static Season Numbered(const Records& call, std::int64_t number) {
    const Edition now = Edition::Now(call, SEASON_DAYS);
    const double days = static_cast<double>(number - now.number) * SEASON_DAYS + 0.5;  // not all are as long
    return Of(Edition::Now(call.store, now.begin + days * DAY, SEASON_DAYS));
  }

  // The node comes by value, and the callers still count on finding the members in their own:
  // copies of a JsonNode share their contents. That is why nodes of the catalog are cloned before
  // anything is set in them.
  void AddTo(JsonNode json) const {
    json.Set("season", name).Set("season_battle_to_time", battleTo).Set("season_totalize_to_time", totalizeTo);
  }
};

// --- Classes: world/classes.txt

struct Class {
  // The row in the table, from the lowest class up. Classes are compared by it, and the records
  // keep it instead of the id, so a row put in between would shift what is already stored.
  int place;
  std::string id, name;
  // Games and needed wins are those for getting into this class, not out of it; hence the
  // promotion of a player is read from his Next() class.
  int fromPoint, games, neededWins;  // without games one rises by points alone

  // Clamping lets callers step over either end: one above the top is the top class again, and one
  // below the lowest is the lowest. Number columns that a row lacks count as 0, but id and name
  // must be there.
  static Class At(const Records& call, int place) {
    const Catalog::Rows& rows = call.catalog.Table("classes.txt");
    place = std::clamp(place, 0, static_cast<int>(rows.size()) - 1);
    const std::vector<std::string>& row = rows[static_cast<std::size_t>(place)];
    const auto number = [&](std::size_t i) { return i < row.size() ? ReadNumber<int>(row[i]) : 0; };
    return {place, row.at(0), row.at(1), number(2), number(3), number(4)};
  }
  // An id that is not in the table gives the index past its end, which At() clamps to the top
  // class.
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

// --- How a player stands

struct GloryStanding {
  // While a challenge is open its stake has already been taken out of the points, so his whole
  // worth is point plus stake.
  int point = FIRST_GLORY_POINTS, highest = FIRST_GLORY_POINTS, streak = 0, battles = 0;
  std::optional<int> stake{};  // of the challenge that is being fought
  Results progress{};          // its battles
  BattleRecord record{};

  int Wins() const { return CountOf(progress, "win"); }
  // The challenge is over after so many wins or losses, or with the season. Only then its points are paid, or those
  // back that he has staked without a battle.
  bool IsChallengeOver() const { return Wins() >= GLORY_WINS || CountOf(progress, "lose") >= GLORY_LOSSES; }
  // The stake comes back only without a battle; otherwise each win pays 60 and the stake is gone.
  // From 100 points with 100 staked, two wins leave 120 and five leave 300. Without an open
  // challenge it changes nothing, so it may be called on any season that is over.
  void PayChallenge() {
    point += progress.empty() ? stake.value_or(0) : GLORY_WIN_POINTS * Wins();
    highest = std::max(point, highest);
    stake.reset();
    progress.clear();
  }

  void Describe(Members& m) {
    m("point", point)("highest", highest)("streak", streak)("battles", battles)("stake", stake)("progress", progress);
    m("record", record);
  }
};

struct ClassStanding : TermStanding {
  int place = 0, highest = 0, lastHighest = 0;  // classes, the last one of the season before
  std::optional<int> opening{};                 // in which the season has begun
  std::optional<Results> promotion{};           // its battles
  // Each count stops at the number that "mastery" in class_match.json asks for, and begins anew
  // with each season.
  std::map<std::string, int> masteries{};       // wins by them
  BattleRecord record{};
  GloryStanding glory{};
  bool knowsGloryMode = false;

  // Changes of class within a season go through here, so that highest never falls below place. The
  // reward for a new class and the opening of the glory mode both depend on highest.
  void MoveTo(int newPlace) {
    place = newPlace;
    highest = std::max(place, highest);
  }

  // These keys are the stored form. Beginner() sets some of them in a node by name before it reads
  // it as a record, so a key that is renamed here must be renamed there too.
  void Describe(Members& m) {
    TermStanding::Describe(m);
    m("class", place)("highest", highest)("last_highest", lastHighest)("opening", opening)("promotion", promotion);
    m("masteries", masteries)("record", record)("glory", glory)("knows_glory_mode", knowsGloryMode);
  }
};

constexpr const char* MASTERIES[] = {"beat_down", "combo", "control", "variety"};

// Holds a copy of one player's season together with the records it came from. Changes to own last
// only when Keep() is called, and the places of a race are worked out anew each time they are
// asked for.
class Standing {
 public:
  // In the present season, and in those before, the latest first.
  static std::vector<Standing> AllOf(Records& call, std::int64_t playerId) {
    // A present season that is not in the record yet is worked out from the nearest kept one, or
    // from the beginning if there is none. The results are copies, with the present season in
    // front; callers use front() and begin() + 1 without asking whether there is one.
    const std::int64_t now = Season::Now(call).number;
    const Standings<ClassStanding>& kept = RecordOf(call, playerId);
    const auto came = kept.terms.empty() ? AsHeCame(call, playerId) : Standings<ClassStanding>();
    std::vector<Standing> all;
    for (ClassStanding& own : (kept.terms.empty() ? came : kept).From(now, [&](const ClassStanding* nearest) {
           return nearest ? Begin(call, *nearest, now) : Beginner(call);
         })) {
      // Pays only the copy. The kept record retains its stake and progress, so a battle told late
      // can still be counted there.
      if (own.term < now) own.glory.PayChallenge();
      all.push_back(Standing(call, playerId, std::move(own)));
    }
    // Seasons without a battle are passed over, so the present one follows the last in which he
    // has really fought.
    const auto last =
        std::find_if(all.begin() + 1, all.end(), [](const Standing& each) { return each.own.HasFought(); });
    if (last != all.end()) all.front().Follow(last->own);
    return all;
  }
  static Standing Of(Records& call, std::int64_t playerId) { return AllOf(call, playerId).front(); }
  static Standing Mine(Call& call) { return Of(call, call.Me().id); }
  // Asks the stored seasons alone, because AllOf() gives a present season whether it is kept or
  // not.
  static bool HasBegun(Call& call) { return RecordOf(call, call.Me().id).terms.contains(Season::Now(call).number); }
  void Keep() const { RecordOf(call_, playerId_).Keep(own); }
  // Of a season that is over. A battle that has begun in it may still be told: its challenge stays open.
  bool TellOnce() const {
    // try_emplace leaves a season that is already kept as it is, so the payment made in the copy
    // is not written over it. Only a season the record lacks is stored from the copy.
    ClassStanding& kept = RecordOf(call_, playerId_).terms.try_emplace(own.term, own).first->second;
    return standin::TellOnce(kept.told, own.battles + own.glory.battles);
  }

  ClassStanding own;

  Class Current() const { return Class::At(call_, own.place); }
  // In the top class this is the top class itself, so callers that look for a border or a
  // promotion ask IsTop() first.
  Class Next() const { return Class::At(call_, own.place + 1); }
  bool SeesGloryMode() const { return own.highest >= Class::Named(call_, "DI_3").place; }
  // Goes by the highest class of the season, so falling back does not close the mode again. A new
  // season sets highest to its opening class, and with that the mode must be reached anew.
  bool HasGloryMode() const { return Class::At(call_, own.highest).IsTop(call_); }
  bool HasFoughtForGlory() const { return own.glory.battles > 0; }
  Season ItsSeason() const { return Season::Numbered(call_, own.term); }

  // As all answers tell it.
  JsonNode Json() const {
    JsonNode told = JsonNode::Object();
    const Class current = Current();
    current.AddTo(told, "class");
    Class::At(call_, own.highest).AddTo(told, "curr_highest_class");
    Class::At(call_, own.lastHighest).AddTo(told, "last_highest_class");
    told.Set("class_point", own.point).Set("class_from_point", current.fromPoint);
    told.Set("continuous_win_cnt", own.streak);
    // The top class has no border above it and is ordered by place; the others tell the border and
    // whether a promotion waits there.
    if (current.IsTop(call_)) {
      const int place = Place();
      told.Set("class_rank", place).Set("class_rank_id", RankId(place));
    } else {
      told.Set("next_class_from_point", Next().fromPoint).Set("exists_promotion_battle", Next().games > 0);
    }
    if (own.promotion) {
      // Filled up with "none" to the full number of games: one win out of three is told as win,
      // none, none.
      JsonNode progress = ResultsJson(*own.promotion);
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
      const auto wins = own.masteries.find(mastery);
      told.Set(mastery, wins == own.masteries.end() ? 0 : wins->second);
      told.Set("max_" + mastery, call_.catalog.Json("class_match.json")["mastery"]);
    }
  }

  JsonNode GloryJson() const {
    const GloryStanding& glory = own.glory;
    // 0 means that he is not in the ranking, and then no band is told.
    const int place = GloryPlace();
    JsonNode told = JsonNode::Object({{"glory_point", glory.point},
                                      {"highest_glory_point", glory.highest},
                                      {"continuous_win_cnt", glory.streak},
                                      {"ranking", place}});
    if (place > 0) told.Set("glory_mode_rank_id", GloryRankId(place));
    // Told only while a challenge is open. After payment both are gone, so callers that must still
    // show the progress add it themselves.
    if (glory.stake) told.Set("challenge_point", *glory.stake).Set("progress", ResultsJson(glory.progress));
    return told;
  }

  // --- After a battle

  // What is told of its points.
  JsonNode Count(bool hasWon) {
    JsonNode detail = JsonNode::Array();
    int point = own.point;
    // A promotion begins at its border, whatever the last victory is worth.
    const bool isPromotionAhead = !Current().IsTop(call_) && Next().games > 0;
    // The cap for all additions together. With the border at 1000 and 980 points, a win worth 30
    // is told as 20, and the points for the streak become 0 and are left out.
    const int most = isPromotionAhead ? Next().fromPoint : std::numeric_limits<int>::max();
    const auto add = [&](const char* type, int points) {
      points = std::min(points, most - point);
      if (points == 0) return;
      detail.Add(JsonNode::Object({{"type", type}, {"point", points}}));
      point += points;
    };
    // Must come before the points, since the bonus counts this victory too: the first win in a row
    // adds nothing, the second 5, the sixth and later ones 25.
    own.streak = hasWon ? own.streak + 1 : 0;
    ++own.battles;
    if (own.promotion) {
      CountPromotion(hasWon);
      return detail;
    }
    if (hasWon) {
      add("win", WIN_POINTS);
      add("continuous_win_cnt", STREAK_POINTS * std::min(own.streak - 1, LONGEST_STREAK));
    } else {
      // No more is taken than he has, so points never go below 0.
      const int lost = std::min(LOSS_POINTS, point);
      add("lose", -lost);
      // The loss and its return are both told, as -20 and +20, and the sum stays as it was.
      if (Current().place < 4) add("safety", lost);  // the bronze classes lose nothing
    }
    own.point = point;
    // Read after the points have changed but before the class does. One battle moves him by one
    // class at most, up or down, and falling keeps the points he has left.
    const Class current = Current();
    if (!current.IsTop(call_) && point >= Next().fromPoint) {
      if (Next().games > 0)
        own.promotion.emplace();
      else
        own.MoveTo(Next().place);
    } else if (point < current.fromPoint) {
      own.MoveTo(current.place - 1);
    }
    return detail;
  }

  // Does not pay when the challenge is over. RecordRankedBattle() does that afterwards, as it
  // still needs the progress for its answer.
  void CountGlory(bool hasWon) {
    own.glory.progress.emplace_back(hasWon ? "win" : "lose");
    own.glory.streak = hasWon ? own.glory.streak + 1 : 0;
    ++own.glory.battles;
  }

  // --- Places

  // Those of the top class race each other.
  PointRace Race() const {
    const int top = Class::Top(call_).place;
    return RaceFrom(Class::Top(call_).fromPoint, 20, 490, [top](const ClassStanding& each) {
      return each.place == top ? std::optional(each.point) : std::nullopt;
    });
  }
  // An open stake still counts in a running season, so 0 points with 100 staked rank as 100 and a
  // challenge alone costs no place. In a season that is over, challenges are paid in a copy first.
  PointRace GloryRace() const {
    const bool isOver = own.term < Season::Now(call_).number;
    return RaceFrom(FIRST_GLORY_POINTS, 25, 1500, [isOver](const ClassStanding& each) {
      GloryStanding glory = each.glory;
      // Must be read before the payment, which clears the stake.
      const bool hasFought = glory.battles > 0 || glory.stake;
      if (isOver) glory.PayChallenge();
      return hasFought ? std::optional(glory.point + glory.stake.value_or(0)) : std::nullopt;  // it still counts
    });
  }
  int Place() const { return Race().PlaceOf(call_, playerId_); }
  int GloryPlace() const { return GloryRace().PlaceOf(call_, playerId_); }

  // The first place has a band of its own, and 2 begins the next. Beyond 500 there is none, so 501
  // gives "UNKNOWN".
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
  // The last band is open to all practical ranks, so 1001 and beyond give "R_1001" instead of
  // "UNKNOWN".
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
  Standing(Records& call, std::int64_t playerId, ClassStanding own)
      : own(std::move(own)), call_(call), playerId_(playerId) {}

  static Standings<ClassStanding>& RecordOf(Records& call, std::int64_t playerId) {
    // RaceFrom() looks for the other players under this same name, so the two must stay alike.
    return call.RecordOf<Standings<ClassStanding>>("class match", playerId);
  }

  // A world's variant may have him come with battles behind him.
  static Standings<ClassStanding> AsHeCame(Records& call, std::int64_t playerId) {
    const Player* player = call.Find(playerId);
    // Puts him into the season in which he joined, not the present one, so that later seasons
    // follow from it as usual. A player who is not found begins now.
    const Edition season = Edition::Now(call.store, player ? player->joinTime : call.now, SEASON_DAYS);
    return {.terms = {{season.number, Beginner(call)}}};
  }
  static ClassStanding Beginner(const Records& call) {
    // Cloned because the file gives the class as an id, which is replaced by its place below; the
    // catalog's own node must keep the id.
    JsonNode from = call.catalog.Json("class_match_beginning.json").Clone();
    const Class first = Class::Named(call, from["class"].Value());
    // "class" is always replaced, the other two only where the file leaves them out.
    for (const char* key : {"class", "highest", "last_highest"})
      if (!from.Has(key) || key == std::string_view("class")) from.Set(key, first.place);
    if (!from.Has("point")) from.Set("point", first.fromPoint);
    return ReadRecord<ClassStanding>(from.Set("opening", first.place));
  }

  // Everybody begins a season some classes lower than he has ended the one before.
  static Class OpeningAfter(const Records& call, const ClassStanding& last) {
    return Class::At(call, last.place - CLASSES_LOST_BY_SEASON);
  }

  // Works out a season from the nearest kept one. If that is earlier he opens two classes lower,
  // once, however many seasons lie between. If it is later, his standing is taken over as it is,
  // and what belongs to its battles, rewards and glory is cleared.
  static ClassStanding Begin(const Records& call, const ClassStanding& nearest, std::int64_t season) {
    ClassStanding begun;
    begun.knowsGloryMode = nearest.knowsGloryMode;
    if (nearest.term > season) {  // the clock was ahead when he came, or is behind
      begun = nearest;
      begun.battles = 0;
      begun.told.reset();
      begun.masteries.clear();
      begun.record.clear();
      begun.glory = {};
      return begun;
    }
    const Class opening = OpeningAfter(call, nearest);
    begun.lastHighest = nearest.highest;
    // highest starts at the opening class too, so classes he reached last season can earn their
    // reward again.
    begun.opening = begun.highest = begun.place = opening.place;
    begun.point = opening.fromPoint;
    return begun;
  }

  // What he has reached in the last season after this one had begun for him, by a clock that was ahead.
  void Follow(const ClassStanding& last) {
    const Class opening = OpeningAfter(call_, last);
    const bool hasRisen = own.opening && opening.place > *own.opening;
    if (hasRisen || !own.opening) own.opening = opening.place;
    // Without a noted opening there is nothing to compare with, so it is only filled in and the
    // class stays.
    if (!hasRisen || opening.place <= own.place) return;
    own.promotion.reset();
    own.point = opening.fromPoint;
    own.lastHighest = last.highest;
    own.MoveTo(opening.place);
  }

  template <class PointOf>
  PointRace RaceFrom(int start, int forRank, int crowd, PointOf pointOf) const {
    const Season season = ItsSeason();
    auto players = PlayersIn<ClassStanding>(call_, "class match", own.term, pointOf);
    // His own copy may not be stored yet, and then he would be missing from his own race. The
    // count by id keeps him from being in it twice.
    const std::optional<int> point = pointOf(own);
    if (point && std::ranges::count(players, playerId_, &PointRace::Player::id) == 0)
      players.push_back({playerId_, *point, own.wins});  // as a world's variant has him begin
    return {.from = season.from,
            .to = season.battleTo,
            .start = start,
            .forRank = forRank,
            .crowd = crowd,
            .players = std::move(players)};
  }

  // Settles the promotion as soon as the rest cannot change it. With three games and two wins
  // needed, two wins or two losses end it after the second game, and one of each leads to a third.
  void CountPromotion(bool hasWon) {
    Results& games = *own.promotion;
    games.emplace_back(hasWon ? "win" : "lose");
    const Class next = Next();
    const int wins = CountOf(games, "win"), left = next.games - static_cast<int>(games.size());
    if (wins < next.neededWins && wins + left >= next.neededWins) return;
    // Ends what games refers to, so wins and left are taken before this.
    own.promotion.reset();
    if (wins >= next.neededWins)
      own.MoveTo(next.place);
    else
      own.point = std::max(next.fromPoint - 2 * WIN_POINTS, Current().fromPoint);
  }

  // Bands must be in rising order, as the first whose end is not below the rank is taken. A rank
  // of 0 would land in the first one, which is why GloryJson() and TellLastSeason() ask for a
  // place above 0 beforehand.
  static std::string BandOf(int rank, std::initializer_list<std::pair<int, const char*>> bands) {
    for (const auto& [last, id] : bands) {
      if (rank <= last) return id;
    }
    return "UNKNOWN";
  }

  Records& call_;
  std::int64_t playerId_;
};

// --- The rewards that wait for victories: one more each day, and so many at most. What a clock that was wrong has
// taken counts on its own day.

struct VictoryRewards {
  // A day of 0 means that nothing has been written yet; RewardsOf() then puts the day of joining
  // in its place.
  int day = 0, stock = 3;      // what there was on that day
  std::map<int, int> taken{};  // since then

  // Replays the days in order, adding one for each up to 7 and taking off what was used. From day
  // 100 with 3, two taken on day 102 and asked on day 104: 5, then 3, then 5. The cap holds at
  // each step, so days spent with a full stock are not made up for later.
  int Left(int today) const {
    int left = stock, last = day;
    const auto growUntil = [&](int next) {
      left = std::min(left + std::max(next - last, 0), FULL_STOCK);
      last = std::max(next, last);
    };
    for (const auto& [each, count] : taken) {
      // What was taken on a later day, by a clock that was ahead, does not count until that day
      // comes.
      if (each > today) break;
      growUntil(each);
      left -= count;
    }
    growUntil(today);
    return std::max(left, 0);
  }
  // Does not ask whether any are left; the caller does so with Left() first.
  void Take(int today) {
    constexpr std::size_t MOST_DAYS = 100;
    day = std::min(day, today);  // the clock was ahead when he came, or is behind
    ++taken[today];
    if (taken.size() <= MOST_DAYS) return;
    const int first = taken.begin()->first;
    // Beyond 100 days the earliest is folded into the stock. Left() must run while day, stock and
    // that entry are still the old ones; only then may the day move on and the entry go, or it
    // would count twice or not at all.
    stock = Left(first);
    day = first;
    taken.erase(taken.begin());
  }

  void Describe(Members& m) { m("day", day)("stock", stock)("taken", taken); }
};

VictoryRewards& RewardRecord(Call& call) {
  return call.RecordOf<VictoryRewards>("victory rewards", call.Me().id);
}
// Gives a copy, with the growth reckoned from the day he joined. Whoever takes a reward must write
// the copy back to RewardRecord().
VictoryRewards RewardsOf(Call& call) {
  VictoryRewards rewards = RewardRecord(call);
  if (rewards.day == 0) rewards.day = DayInJapan(call.Me().joinTime);
  return rewards;
}

// --- Answers

std::string DateInJapan(const Call& call) {
  return game::DateTimeUtils::ToJapaneaseDateTime(call.now).Format("yyyyMMdd");
}

// The board and the corrections of the day, which begins in Japan.
void AddRules(Call& call, JsonNode& json, const std::string& mode) {
  // The mode names both the deck rules in deck_kinds.json and the page with the rules, so
  // "glory_mode" leads to /pages/glory_mode_rule.
  const JsonNode& world = call.catalog.Json("class_match.json");
  const JsonNode& board = call.catalog.FixedAnswers().at("/common/getboard")["board"][std::size_t{0}];
  JsonNode leaders = JsonNode::Array();
  for (const JsonNode& leader : world["leaders"].Items())
    leaders.Add(JsonNode::Object(
        {{"card_id", leader[0]}, {"level", call.catalog.Card(leader[0].Value()).MaxLevel}, {"rate", leader[1]}}));
  // This is a clone, so the address of the page can be set in it without changing the catalog.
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
  // The digit is counted from one, hence the step back for the index. A shorter text counts as not
  // learnt.
  return lessons.size() >= LESSON && lessons[LESSON - 1] >= '2';
}

// The seasons in which he has fought, and for the season match always the present one.
JsonNode Reports(Call& call, bool isGloryMode) {
  JsonNode seasons = JsonNode::Array();
  for (const Standing& standing : Standing::AllOf(call, call.Me().id)) {
    const Season season = standing.ItsSeason();
    const bool isPresent = season.number == Season::Now(call).number;
    if (isGloryMode ? !standing.HasFoughtForGlory() : !standing.own.HasFought() && !isPresent) continue;
    JsonNode json = JsonNode::Object();
    season.AddTo(json);
    seasons.Add(json);
  }
  return JsonNode::Object({{"season_list", seasons}});
}

JsonNode Info(Call& call) {
  Standing standing = Standing::Mine(call);
  const JsonNode& world = call.catalog.Json("class_match.json");
  const Season season = Season::Now(call);
  JsonNode info = standing.Json();
  season.AddTo(info);
  AddRules(call, info, "class_match");
  info.Set("date", DateInJapan(call));
  info.Set("class_match_stamina", world["stamina"]).Set("stock_reward", RewardsOf(call).Left(DayInJapan(call.now)));
  if (world.Has("bonus")) info.Set("bonus", Held(call, world["bonus"]));
  const JsonNode more = Held(call, world["info"]);
  for (const JsonMember& member : more.Members()) info.Set(member.Key(), member.value);
  // Below this class nothing is said of the glory mode; from there to the top it is shown as
  // locked.
  if (!standing.SeesGloryMode()) return info;

  JsonNode glory = standing.GloryJson();
  AddRules(call, glory, "glory_mode");
  const bool isOpen = standing.HasGloryMode();
  glory.Set("flag", isOpen ? "new" : "locked").Set("glory_mode_stamina", world["glory_stamina"]);
  glory.Set("battle_from_time", season.from).Set("battle_to_time", season.battleTo);
  glory.Set("exists_report", Reports(call, true)["season_list"].Count() > 0);
  info.Set("glory_mode", glory);
  // The message ends only when both the record and the lessons know of it. If the lessons have not
  // caught up, the next call tells it again.
  if (isOpen && !(standing.own.knowsGloryMode && HasLearntOfGloryMode(call))) {
    standing.own.knowsGloryMode = true;
    standing.Keep();
    info.Set("message", JsonNode::Array({JsonNode::Object({{"type", "glory_mode_unlock"}})}));
  }
  return info;
}

JsonNode Challenge(Call& call) {
  Standing standing = Standing::Mine(call);
  GloryStanding& glory = standing.own.glory;
  if (!standing.HasGloryMode()) throw Refusal{APIStatus::ERRORS_GLORYMODE_NOTAVAILABLE};
  if (glory.stake) throw Refusal{APIStatus::ERRORS_GLORYMODE_ALREADYCHALLENGING};
  // With 100 points or more the stake is 100, with 60 it is 60. With 10 the request must still
  // name 25, but only the 10 he has are staked.
  const int point = glory.point, asked = std::clamp(point, 25, 100), stake = std::min(asked, point);
  if (call.Int("challenge_point") != asked) throw Refusal{APIStatus::ERRORS_GLORYMODE_INVALIDCHALLENGEPOINT};
  glory.point -= stake;
  glory.stake = stake;
  glory.progress.clear();
  standing.Keep();
  return JsonNode::Object({{"glory_point_before", point},
                           {"glory_point_after", point - stake},
                           {"challenge_point", stake},
                           {"ranking", standing.GloryJson()["ranking"]},
                           {"progress", JsonNode::Array()}});
}

// The one that the request names.
Standing AskedSeason(Call& call) {
  for (const Standing& standing : Standing::AllOf(call, call.Me().id))
    if (standing.ItsSeason().name == call.Text("season")) return standing;
  throw Refusal{APIStatus::PARAMETER_INVALID};
}

JsonNode Report(Call& call, bool isGloryMode) {
  const Standing standing = AskedSeason(call);
  JsonNode report = isGloryMode ? standing.GloryJson() : standing.Json();
  standing.ItsSeason().AddTo(report);
  standing.AddMasteries(report);
  // A season that is over has been paid and so tells no progress; an empty list takes its place.
  if (isGloryMode && !report.Has("progress")) report.Set("progress", JsonNode::Array());
  return report.Set("battle_record", RecordJson(isGloryMode ? standing.own.glory.record : standing.own.record));
}

JsonNode Ranking(Call& call, bool isGloryMode) {
  const Standing standing = AskedSeason(call);
  const PointRace race = isGloryMode ? standing.GloryRace() : standing.Race();
  const JsonNode ranking = race.Ranking(call, call.Text("type") == "friend");
  // Each row is a copy that shares its contents with the ranking, so what is set here is in the
  // answer.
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
  // Empty places of the deck are skipped, and the player's own cards are turned into card ids, by
  // which the type is judged.
  for (const std::string& uqId : call.Me().Deck(deckKind, deckNo).cardUqIds)
    if (!uqId.empty()) cardIds.push_back(call.Me().Card(uqId).cardId);
  const std::string type = Decks::TypeOf(call.catalog, cardIds);
  for (const auto& [deckType, mastery] :
       {std::pair("combination", "combo"), {"control", "control"}, {"beatdown", "beat_down"}, {"deck", "variety"}})
    if (type == deckType) return mastery;
  return "normal";
}

// In the present season and in those before, the latest first.
std::vector<std::pair<int, std::string>> PlacesIn(Records& call, std::int64_t playerId,
                                                  int (Standing::*placeOf)() const) {
  std::vector<std::pair<int, std::string>> places;
  for (const Standing& standing : Standing::AllOf(call, playerId)) {
    const std::string season = standing.ItsSeason().name;
    // "202612" becomes "2026.12". A season in which he was not ranked stays in the list with place
    // 0.
    places.emplace_back((standing.*placeOf)(), season.substr(0, 4) + "." + season.substr(4));
  }
  return places;
}

}  // namespace

void EnterSeason(Call& call) {
  // Looking at a season does not store it. This writes the one that AllOf() has worked out, once,
  // so that it is part of his record even without a battle.
  if (!Standing::HasBegun(call)) Standing::Mine(call).Keep();
}

void AddClass(Records& call, std::int64_t playerId, JsonNode json) {
  const Standing standing = Standing::Of(call, playerId);
  json.Set("class_match_class_id", standing.Current().id);
  json.Set("last_highest_class_id", Class::At(call, standing.own.lastHighest).id);
  json.Set("class_match_continuous_won_count", standing.own.streak);
}

JsonNode ClassMatchStatusOf(Call& call) {
  JsonNode status = Standing::Mine(call).Json();
  if (const std::string title = ClassMatchHonoursOf(call, call.Me().id).title; !title.empty())
    status.Set("last_class_rank_id", title);
  return status;
}

void RequireSeason(Call& call, bool isGloryMode) {
  using enum APIStatus;
  // The first test that fails decides the answer. Season and date must be those of now, so a
  // request prepared before midnight in Japan is refused after it.
  const Season season = Season::Now(call);
  if (call.now >= season.battleTo)
    throw Refusal{isGloryMode ? ERRORS_GLORYMODEMATCHING_OUTOFSCHEDULE : ERRORS_CLASSMATCHMATCHING_OUTOFSCHEDULE};
  if (call.Text("class_match_season") != season.name) throw Refusal{ERRORS_PVPBATTLE_INVALIDCLASSMATCHSEASON};
  if (call.Text("class_match_date") != DateInJapan(call)) throw Refusal{ERRORS_PVPBATTLE_INVALIDCLASSMATCHDATE};
  if (isGloryMode && !Standing::Mine(call).own.glory.stake) throw Refusal{ERRORS_GLORYMODEMATCHING_NOTCHALLENGING};
}

JsonNode SeasonRuleOf(const Records& records) {
  const JsonNode& rules = records.catalog.Json("class_match.json")["rules"];
  // The rules take turns by the day in Japan: with three of them, day 20000 has the one at index 2
  // and the next day begins again at 0. The list must not be empty. The clone lets callers add to
  // the rule.
  return rules[static_cast<std::size_t>(DayInJapan(records.now)) % rules.Count()].Clone();
}

void AddSeason(Call& call, JsonNode json) {
  Season::Now(call).AddTo(json);
}

void TellLastSeason(Call& call, JsonNode& answer) {
  const std::vector<Standing> all = Standing::AllOf(call, call.Me().id);
  // Looks past seasons without a battle of either kind, so after a long absence he still hears of
  // the last one that counted.
  const auto found = std::find_if(all.begin() + 1, all.end(), [](const Standing& each) {
    return each.own.HasFought() || each.HasFoughtForGlory();
  });
  if (found == all.end()) return;
  const Standing& last = *found;
  // Marks the season as told, so it is asked only once there is something to tell.
  if (!last.TellOnce()) return;
  const Player& me = call.Me();
  const std::string season = last.ItsSeason().name;
  // Starts from the present standing; what belongs to the old season is added under names with
  // "last".
  JsonNode result = all.front().Json();
  result.Set("last_season", season).Set("last_class_point", last.own.point);
  last.Current().AddTo(result, "last_class");
  if (const int place = last.Place(); place > 0)
    result.Set("last_class_rank", place).Set("last_class_rank_id", Standing::RankId(place));
  result.Set("curr_stamina", me.stamina).Set("max_stamina", me.MaxStamina());
  result.Set("recovery_speed", Player::SECONDS_FOR_A_STAMINA);
  // Seconds become milliseconds here, as staminaTime is an instant.
  result.Set("first_recovery_time", me.staminaTime + Player::SECONDS_FOR_A_STAMINA * 1000.0);
  answer.Set("class_match_last_season_result", result);
  if (last.HasFoughtForGlory())
    answer.Set("glory_mode_last_season_result",
               last.GloryJson().Set("last_season", season).Set("point", last.own.glory.point));
}

JsonNode GloryStandingOf(Records& call, std::int64_t playerId) {
  // Paying a challenge clears its progress, so both counts are 0 between challenges.
  const Results progress = Standing::Of(call, playerId).own.glory.progress;
  return JsonNode::Object(
      {{"battle_progress_win_cnt", CountOf(progress, "win")}, {"battle_progress_lose_cnt", CountOf(progress, "lose")}});
}

// His place among the best is a title until the next season has ended.
Honours ClassMatchHonoursOf(Records& call, std::int64_t playerId) {
  const std::vector<Standing> all = Standing::AllOf(call, playerId);
  // The second in the list may be older if he has missed a season, so its number must be exactly
  // one less than the present.
  const bool isTitle = all.size() > 1 && all[1].own.term == all[0].own.term - 1;
  const int last = isTitle ? all[1].Place() : 0;
  return {last > 0 ? Standing::RankId(last) : "", BestPlace(PlacesIn(call, playerId, &Standing::Place))};
}

Honours GloryHonoursOf(Records& call, std::int64_t playerId) {
  const auto places = PlacesIn(call, playerId, &Standing::GloryPlace);
  // Unlike the title of the season match, this one comes from the latest earlier season with a
  // place, however long ago that was.
  const auto last = std::find_if(places.begin() + 1, places.end(), [](const auto& each) { return each.first > 0; });
  return {last == places.end() ? "" : Standing::GloryRankId(last->first), BestPlace(places)};
}

bool HasReachedClass(Call& call, std::string_view id) {
  const Standing standing = Standing::Mine(call);
  // Only this season and the one noted as last count; ClassesReachedFrom() looks at all of them.
  return std::max(standing.own.highest, standing.own.lastHighest) >= Class::Named(call, id).place;
}

int ClassesReachedFrom(Call& call, std::string_view id) {
  int highest = 0;
  for (const Standing& standing : Standing::AllOf(call, call.Me().id))
    highest = std::max(highest, standing.own.highest);
  // Counts both ends: from place 4 with a highest of 6 it is 3, and below place 4 it is 0.
  return std::max(0, highest - Class::Named(call, id).place + 1);
}

JsonNode DeckMastersOf(Call& call) {
  JsonNode masters = JsonNode::Array();
  const std::vector<Standing> seasons = Standing::AllOf(call, call.Me().id);
  const int wins = NumberOf(call.catalog.Json("class_match.json"), "mastery");
  for (const char* mastery : MASTERIES)
    if (std::ranges::any_of(seasons, [&](const Standing& each) {
          // The wins must have come within a single season; those of several are not added up.
          const auto own = each.own.masteries.find(mastery);
          return own != each.own.masteries.end() && own->second >= wins;
        }))
      masters.Add(mastery);
  return masters;
}

void CountByDeckType(Call& call, BattleRecord& record, const std::string& deckKind, int deckNo, bool hasWon) {
  CountBattle(record, MasteryOf(call, deckKind, deckNo), hasWon);
}

// Takes the standing before, counts the battle, gives the rewards, keeps the result and tells the
// standing after. Other types of battle, and a glory battle without an open challenge, leave
// records and answer untouched.
void RecordRankedBattle(Call& call, std::string_view type, int deckNo, bool hasWon, JsonNode& answer) {
  if (type != "CM" && type != "GM") return;
  const bool isGloryMode = type == "GM";
  Standing standing = Standing::Mine(call);
  ClassStanding& own = standing.own;
  if (isGloryMode && !own.glory.stake) return;
  const JsonNode& world = call.catalog.Json("class_match.json");
  const std::string mastery = MasteryOf(call, isGloryMode ? "glory_mode" : "class_match", deckNo);
  JsonNode rewards = JsonNode::Array();
  // The kind is set in a clone that goes into the answer, while the catalog's own reward is what
  // is given.
  const auto give = [&](const char* kind, const JsonNode& reward) {
    rewards.Add(reward.Clone().Set("class_match_reward_type", kind));
    Give(call, reward);
  };
  const auto told = [&] {
    JsonNode json = isGloryMode ? standing.GloryJson() : standing.Json();
    standing.AddMasteries(json);
    return json;
  };
  // Must be taken before the battle is counted, as both views are read from the same standing.
  const JsonNode before = told();
  const int highest = own.highest;
  JsonNode detail;
  if (isGloryMode)
    standing.CountGlory(hasWon);
  else
    detail = standing.Count(hasWon);
  CountBattle(isGloryMode ? own.glory.record : own.record, mastery, hasWon);
  if (own.highest > highest) give("classup", world["rewards"]["class_up"]);  // once a season for each
  if (hasWon) {
    // The count stops at the goal, so the reward comes only with the win that reaches it. "normal"
    // is not among the masteries and counts towards none.
    const int neededWins = NumberOf(world, "mastery");
    if (std::ranges::count(MASTERIES, mastery) > 0 && own.masteries[mastery] < neededWins &&
        ++own.masteries[mastery] == neededWins)
      give("master", world["rewards"]["master"]);
    VictoryRewards waiting = RewardsOf(call);
    // A victory takes one waiting reward at most, however many have gathered.
    if (const int today = DayInJapan(call.now); waiting.Left(today) > 0) {
      waiting.Take(today);
      RewardRecord(call) = waiting;
      give("stock", world["rewards"]["stock"]);
    }
  }
  // Must come before the standing is told again: a race takes a player's points from the kept
  // records, and from this copy only if he is missing there.
  standing.Keep();
  JsonNode result = JsonNode::Object({{"before", before}});
  if (isGloryMode && own.glory.IsChallengeOver()) {
    // Copied before the payment clears it, then put back into the answer so the last battle is
    // still shown.
    const JsonNode progress = ResultsJson(own.glory.progress);
    own.glory.PayChallenge();
    standing.Keep();
    result.Set("after", told().Set("progress", progress));
  } else {
    result.Set("after", told());
  }
  // Only the season match has fine points to tell; in the glory mode this was never filled.
  if (detail) result.Set("point_detail", detail);
  answer.Set(isGloryMode ? "glory_mode" : "class_match", result.Set("reward", rewards));
}

void AddClassMatchRoutes(Routes& routes) {
  routes["/classmatch/info"] = {Info};
  routes["/glorymode/challenge"] = {Challenge};
  for (const bool isGloryMode : {false, true}) {
    const std::string path = isGloryMode ? "/glorymode/" : "/classmatch/";
    // The flag is captured by value, because the handlers run long after the loop has ended.
    routes[path + "report"] = {[isGloryMode](Call& call) { return Reports(call, isGloryMode); }};
    routes[path + "reportdetail"] = {[isGloryMode](Call& call) { return Report(call, isGloryMode); }};
    routes[path + "ranking"] = {[isGloryMode](Call& call) { return Ranking(call, isGloryMode); }};
  }
}

}  // namespace standin

// What is held again and again: its places, titles and reports, and clocks that are wrong for a while.
#include "engine/base/number_text.h"
#include "engine/base/regex.h"
#include "standin/computer_player.h"
#include "standin/dates.h"
#include "standin/features/championship.h"
#include "standin/features/class_match.h"
#include "standin/features/cups.h"
#include "standin/features/missions.h"
#include "standin/features/royal_battle.h"
#include "standin/numbers.h"
#include "standin/older_worlds.h"
#include "standin/terms.h"
#include "tests/standin/requests.h"
#include "tools/drive/reached.h"

namespace standin {
namespace {

// The tests play cups, class matches, championships and royal battles, move now by days in both
// directions, and check that places, points, titles and results agree wherever they are told.
// Those of Seasons run once for each entry of MODES, which holds the paths, keys and days in which
// the events differ; those of SeasonsWorld and WrongClock look at single rules. A request sent
// through Do() or Ask() runs at the moment in now and first settles what has ended, so the order
// of setting the clock, asking and fighting matters.
constexpr std::int64_t ANN = 1, BOB = 2;

struct Mode {
  const char *type, *world;
  // Both count from the first day, so a test that has already entered adds their difference: 32 -
  // 1 = 31 days for CM, 108 - 23 = 85 for L1.
  int battles, results;  // from the first day to one with battles, and to one after the results
  // The first three are paths, the others keys in the answers. An empty report, as CP has, makes
  // the tests skip what they would ask of it.
  const char *info, *ranking, *report, *seasonKey, *result, *title, *best;
};

// Where a report exists, it is that of the season.
constexpr Mode MODES[] = {
    {"CP", "", 1, 8, "/cup/info", "/cup/ranking", "", "cup_id", "cup_result", "cup_title_id", "cup_highest_ranking"},
    {"CM", "ranked/glory", 1, 32, "/classmatch/info", "/classmatch/ranking", "/classmatch/reportdetail", "season",
     "class_match_last_season_result", "last_class_rank_id", "class_match_highest_ranking"},
    {"L1", "qualified", 23, 108, "/skarvel/banner", "/skarvel/ranking", "/skarvel/reportdetail", "skarvel_season",
     "skarvel_result", "skarvel_title_id", "skarvel_highest_ranking"},
    {"RB", "", 1, 8, "/royalbattle/info", "/royalbattle/ranking", "/royalbattle/reportdetail", "term_id",
     "royal_battle_result", "royal_battle_grade_id", "royal_battle_highest_ranking"}};

struct SeasonsWorld : Requests {
  // The days in MODES are counted from this moment, so another date here would shift them against
  // the seasons.
  SeasonsWorld() { now = 1798254000000.0; }  // 2026-12-26

  // The variant is put to use first, since the players are made from the catalog. Both are
  // entered, but only the one in who makes a first request here.
  void Join(const std::string& variant) {
    catalog.Use(variant);
    for (const std::int64_t id : {ANN, BOB}) Requests::Enter(id);
    Home();
  }

  JsonNode Ask(const char* path, const JsonNode& data = JsonNode::Object()) { return Requests::Ask(who, path, data); }
  JsonNode Home() { return Ask("/top/info"); }

  // Ask(), Home() and Win() act for this player; a test turns to the other one by assigning it.
  std::int64_t who = ANN;
};

// The parameter comes through WithParamInterface because SeasonsWorld already brings
// testing::Test; TestWithParam would bring it a second time.
class Seasons : public SeasonsWorld, public testing::WithParamInterface<Mode> {
 protected:
  // To a day with battles.
  void Enter(const std::string& variant) {
    Join(variant);
    now += GetParam().battles * DAY;
  }
  JsonNode Info() { return Ask(GetParam().info); }
  JsonNode User() { return Ask("/member/getuserdata"); }

  // The first three recordings are all handed the mode's type, so they need no branch. The royal
  // series takes no type and has to be held back in the other modes.
  void Win() {
    Do(who, [this](Call& call) {
      // It lives until the lambda returns, so all the recordings below fall under the moment of
      // the battle and not under that of the request.
      const AtMoment moment(call, began.value_or(now));
      JsonNode answer = JsonNode::Object();
      RecordCupBattle(call, GetParam().type, true, answer);
      RecordRankedBattle(call, GetParam().type, 1, true, answer);
      RecordChampionshipBattle(call, GetParam().type, 1, true, answer);
      if (GetParam().type == std::string_view("RB"))
        RecordRoyalSeries(
            call, {.mode = "BO1", .hasWon = true, .isDecidedByGames = true, .games = {}, .opponentRating = 1500});
    });
  }

  std::optional<double> began;  // the battle; else now

  std::string Season() { return std::string(Info()[GetParam().seasonKey].Value()); }
  // Looks for the row of who in the ranking of that season, comparing ids as texts. Without a row
  // it returns an empty node, which counts as false.
  JsonNode OwnRow(const std::string& season) {
    const JsonNode data = JsonNode::Object({{GetParam().seasonKey, season}, {"type", "top"}});
    for (const JsonNode& row : Ask(GetParam().ranking, data)["ranking"].Items())
      if (row["user_id"].Value() == NumberText(who)) return row;
    return {};
  }
  // Zero stands for no place yet, which is what somebody who has not fought gets.
  int BestPlace() {
    const JsonNode panel = Ask("/profilecard/panel", JsonNode::Object({{"profile_card_index", "0"}}));
    return NumberOf(panel["profile_panel_item"][GetParam().best], "ranking");
  }
  // Place and points, as that answer names them.
  static std::pair<int, int> StandingIn(const JsonNode& told) {
    // The kind of answer is told by the keys it has: first the rating, then the class, and without
    // either the plain ranking and point.
    if (told.Has("royal_elo_rating"))
      return {NumberOf(told, "royal_elo_rating_ranking"), NumberOf(told, "royal_elo_rating")};
    const bool isClass = told.Has("class_rank") || told.Has("last_class_rank");
    if (!isClass) return {NumberOf(told, "ranking"), NumberOf(told, "point")};
    // Where an answer has the names with "last_", they go before those of the running season.
    return told.Has("last_class_rank")
               ? std::pair{NumberOf(told, "last_class_rank"), NumberOf(told, "last_class_point")}
               : std::pair{NumberOf(told, "class_rank"), NumberOf(told, "class_point")};
  }
};

TEST_P(Seasons, WhatAWrongClockHasShownNeverWas) {
  Enter(GetParam().world);
  // Thirty days lead past the results of CP and RB, which are 7 days off, and 365 past those of
  // all modes, the farthest being 85 days off. The last one leads back to long before the world's
  // first day.
  for (const int ahead : {30, 365, -2500}) {
    Win();
    const std::pair<int, int> before = StandingIn(Info());
    now += ahead * DAY;
    // Asked while the clock is wrong, because a request settles what seems to have ended: here a
    // standing could be lost or a result used up.
    Home();
    Info();
    now -= ahead * DAY;
    EXPECT_EQ(StandingIn(Info()), before) << ahead;
    EXPECT_FALSE(Home().Has(GetParam().result)) << ahead;
  }
  Win();
  const int point = StandingIn(Info()).second;
  now += (GetParam().results - GetParam().battles) * DAY;
  // Now the end is real. The first visit is told the result, with the points of all four
  // victories, and the second finds none.
  EXPECT_EQ(StandingIn(Home()[GetParam().result]).second, point);
  EXPECT_FALSE(Home().Has(GetParam().result));
}

TEST_P(Seasons, ItsEndIsToldTheSameEverywhereAndForEver) {
  const Mode& mode = GetParam();
  Enter(mode.world);
  const std::string season = Season();
  for (int i = 0; i < 5; ++i) Win();
  EXPECT_EQ(StandingIn(Info()), std::pair(NumberOf(OwnRow(season), "ranking"), NumberOf(OwnRow(season), "point")));
  now += (mode.results - mode.battles) * DAY;
  // Kept in a variable, since home tells it only once; what follows is compared with it.
  const std::pair<int, int> end = StandingIn(Home()[mode.result]);
  EXPECT_GT(end.first, 0);
  const std::string title(User()[mode.title].Value());
  EXPECT_NE(title, "");
  // The first pass looks on the day of the results, the second 400 days later.
  for (const int later : {0, 400}) {
    now += later * DAY;
    if (*mode.report) {
      const JsonNode asked = JsonNode::Object({{mode.seasonKey, season}});
      EXPECT_EQ(StandingIn(Ask(mode.report, asked)), end) << later;
      EXPECT_EQ(NumberOf(OwnRow(season), "ranking"), end.first) << later;
    }
    // Only CM loses its title by then; in the other modes it stays although he has not fought
    // since.
    const bool isOver = later > 0 && mode.type == std::string_view("CM");  // another season has ended
    EXPECT_EQ(User()[mode.title].Value(), isOver ? "" : title) << later;
    EXPECT_EQ(BestPlace(), end.first) << later;
  }
}

TEST_P(Seasons, TwoPlayersOfOneWorldMeetInItsRanking) {
  Enter(GetParam().world);
  for (int i = 0; i < 5; ++i) Win();
  who = BOB;
  for (int i = 0; i < 8; ++i) Win();
  // Asked for while who is Bob and then used for Ann as well: in one world the season has one name
  // for both.
  const std::string season = Season();
  const JsonNode bob = OwnRow(season);
  who = ANN;
  const JsonNode ann = OwnRow(season);
  // The smaller number is the better place, and Bob has eight victories against five.
  EXPECT_LT(NumberOf(bob, "ranking"), NumberOf(ann, "ranking"));
  EXPECT_EQ(StandingIn(Info()).first, NumberOf(ann, "ranking"));
}

TEST_P(Seasons, EqualsShareAPlaceEverywhere) {
  Enter(GetParam().world);
  for (const std::int64_t each : {BOB, ANN}) {
    who = each;
    for (int i = 0; i < 5; ++i) Win();
  }
  const std::string season = Season();
  // A second round, once both have all their victories: what Bob would have been told before Ann
  // fought could be another place.
  for (const std::int64_t each : {BOB, ANN}) {
    who = each;
    EXPECT_EQ(NumberOf(OwnRow(season), "ranking"), StandingIn(Info()).first);
  }
}

// Its program died, and it is registered when he is back.
TEST_P(Seasons, ABattleCountsInTheTermInWhichItBegan) {
  Enter(GetParam().world);
  const double begin = now;
  // This is past the results of each mode, at most 85 days off. The visit that follows settles the
  // term while the battle is still unknown, so the result has to come out of the late report.
  now += 130 * DAY;
  Home();
  began = begin;
  Win();
  EXPECT_GT(StandingIn(Home()[GetParam().result]).first, 0);
  // The victory must not count a second time in the term that runs now.
  EXPECT_EQ(StandingIn(Info()).first, 0);
}

TEST_P(Seasons, ABattleThatBeganByAClockThatWasAheadCountsNow) {
  Enter(GetParam().world);
  const int before = StandingIn(Info()).second;
  // This moment has not come yet at now, so the battle cannot wait for the season a year ahead:
  // today's points have to rise.
  began = now + 365 * DAY;
  Win();
  EXPECT_GT(StandingIn(Info()).second, before);
}

TEST_P(Seasons, WhoHasNotFoughtHasNoPlaceAndNoResult) {
  Enter("");
  EXPECT_EQ(StandingIn(Info()).first, 0);
  EXPECT_FALSE(OwnRow(Season()));
  EXPECT_EQ(BestPlace(), 0);
  // The days add up: the first visit comes just after the results, the second 130 days later. The
  // qualifying result is checked in all modes, as nobody has qualified either.
  for (const int days : {GetParam().results - GetParam().battles, 130}) {
    now += days * DAY;
    const JsonNode home = Home();
    EXPECT_FALSE(home.Has(GetParam().result)) << days;
    EXPECT_FALSE(home.Has("skarvel_qualifying_result")) << days;
  }
  EXPECT_EQ(User()[GetParam().title], nullptr);
}

// As it was kept when seasons were counted from when somebody first asked for them.
TEST_P(Seasons, AnOlderWorldGoesOn) {
  // The cup's edition is the very moment at which SeasonsWorld starts, so that cup is the one
  // running when the test begins.
  constexpr std::pair<const char*, const char*> OLDER[] = {
      {"document cup", R"({"edition":"1798254000000","point":120,"battles":4,"wins":3,"streak":1,"told":false})"},
      {"document championship", R"({"season":{"skarvel_season":"20263"},"deeds":{},"first_points":0,"rounds":{},
        "qualified":700,"point":35,"battles":2,"wins":1,"streak":0,"is_over":false,"past":{}})"},
      {"class match", R"({"season":4,"class":19,"highest":19,"last_highest":17,"point":3800,"streak":2,"stock":3,
        "masteries":{},"battles":{"total":{"battle_count":9,"battle_won_count":6}},"reports":{},
        "glory":{"point":300,"highest":320}})"},
      {"document royal_battle", R"({"term":4,"rating":1572,"highest":1600,"streak":1,"next":3,"told":false,
        "BO1":{"games":6,"wins":4},"BO3":{},"open":[],"cleared":[],"exchanges":3,"reports":{}})"}};
  // Parsed and written again, so that the line breaks of these literals do not get into the store.
  for (const auto& [kind, text] : OLDER) store.Put(kind, NumberText(ANN), JsonNode::Parse(text).Write());
  Requests::Enter(ANN);
  // This has to come before the first request, which Enter() makes through Join(): until then the
  // documents have their older shape.
  BringUpToDate(store);
  Enter("");
  const auto [place, before] = StandingIn(Info());
  EXPECT_GT(place, 0);
  // CP has to keep its 120 points. For the others the bar is the championship's 700, below the
  // class match's 3800 and the royal battle's 1572.
  EXPECT_GE(before, GetParam().type == std::string_view("CP") ? 120 : 700);
  Win();
  EXPECT_GT(StandingIn(Info()).second, before);
}

TEST_F(SeasonsWorld, WhoHasMissedAChampionshipQualifiesForTheNext) {
  Join("");
  now += 40 * DAY;
  Home();
  // The running championship comes first and the next one second, until the first is over and the
  // next moves up to its place.
  const auto seasons = [this] { return Ask("/skarvel/info")["skarvel"]; };
  Do(who, [](Call& call) { CountMission(call, "win"); });  // in a quest
  EXPECT_EQ(NumberOf(seasons()[1], "point"), 0);
  // Only a victory online qualifies, and only for the next championship, as the qualifying term of
  // the running one is over: 0 points there, 600 here.
  Do(who, [](Call& call) { CountMission(call, "online_win"); });
  EXPECT_EQ(NumberOf(seasons()[std::size_t{0}], "point"), 0);
  EXPECT_EQ(NumberOf(seasons()[1], "point"), 600);
  // Copied into a string, because the answer it is read from is gone after this line.
  const std::string next(seasons()[1]["skarvel_season"].Value());
  now += 100 * DAY;
  EXPECT_EQ(seasons().Count(), 1u);
  EXPECT_EQ(seasons()[std::size_t{0}]["skarvel_season"].Value(), next);
  EXPECT_EQ(NumberOf(seasons()[std::size_t{0}], "point"), 600);
}

TEST_F(SeasonsWorld, WhoeverHasQualifiedForAChampionshipIsToldAtHome) {
  Join("");
  Do(who, [](Call& call) { CountMission(call, "online_win"); });
  EXPECT_FALSE(Home().Has("skarvel_qualifying_result"));
  // The qualifying term ends within these days. Home tells it on the first visit after that and
  // not again.
  now += 25 * DAY;
  EXPECT_EQ(NumberOf(Home()["skarvel_qualifying_result"], "point"), 600);
  EXPECT_FALSE(Home().Has("skarvel_qualifying_result"));
}

// An older program only noted how much somebody had done before the championship.
TEST_F(SeasonsWorld, WhatQualifiedForAnEarlierChampionshipDoesNotForThisOne) {
  Join("");
  Do(who, [](Call& call) { CountMission(call, "online_win"); });
  // Both documents of today's shape have to go, so that only the older one put in below is there
  // to be brought up to date.
  for (const char* kind : {"document championship", "document championship deeds"}) store.Erase(kind, NumberText(who));
  store.Put("document championship", NumberText(who), R"({"deeds":{"online_win":0},"first_points":0,"rounds":{}})");
  BringUpToDate(store);
  const auto point = [this] { return NumberOf(Ask("/skarvel/info")["skarvel"][0], "point"); };
  // The note says that no online victory came before the championship, so the one counted above is
  // for this one and gives 600 points. After 150 days another one runs, for which it is worth
  // nothing.
  EXPECT_EQ(point(), 600);
  now += 150 * DAY;
  EXPECT_EQ(point(), 0);
}

// Its rules are others by now.
TEST_F(SeasonsWorld, APageThatLayOpenOvernightFindsNobody) {
  Join("");
  // Sends back the season and date with which the page was loaded, under the names of both types.
  // A Refusal leaves Do() before it saves, so a search that is turned away changes nothing.
  const auto search = [this](const char* type, const JsonNode& page) {
    const JsonNode terms = JsonNode::Object({{"class_match_season", page["season"]},
                                             {"class_match_date", page["date"]},
                                             {"royal_battle_date", page["date"]}});
    try {
      Do(
          who, [&](Call& call) { RequireOpen(call, type); }, terms);
    } catch (const Refusal& refusal) {
      return refusal.status;
    }
    return APIStatus::SUCCESS;
  };
  for (const auto& [type, path] : {std::pair("CM", "/classmatch/info"), {"RB", "/royalbattle/info"}}) {
    const JsonNode page = Ask(path);
    EXPECT_EQ(search(type, page), APIStatus::SUCCESS);
    // The page is now a day old. Both types answer with the same status, and a page asked for anew
    // is let in again.
    now += DAY;
    EXPECT_EQ(search(type, page), APIStatus::ERRORS_PVPBATTLE_INVALIDCLASSMATCHDATE);
    EXPECT_EQ(search(type, Ask(path)), APIStatus::SUCCESS);
  }
}

// What was won is paid with the season. The last battle is told later: it was the fifth victory. Bob has not fought:
// his stake is his.
TEST_F(SeasonsWorld, AGloryChallengeEndsWithItsSeason) {
  Join("ranked/glory");
  // Noted at the start, since after the 31 days the info names another season while the reports
  // are still asked for this one.
  const JsonNode season = JsonNode::Object({{"season", Ask("/classmatch/info")["season"]}});
  for (const std::int64_t each : {BOB, ANN}) {
    who = each;
    Ask("/glorymode/challenge", JsonNode::Object({{"challenge_point", 100}}));
  }
  const double begin = now;
  // The battle began at the given moment, whatever now says. A glory battle goes through the same
  // function as a ranked one and differs by its type.
  const auto win = [&](double began) {
    Do(who, [&](Call& call) {
      const AtMoment moment(call, began);
      JsonNode answer = JsonNode::Object();
      RecordRankedBattle(call, "GM", 1, true, answer);
      EXPECT_TRUE(answer.Has("glory_mode"));
    });
  };
  for (int i = 0; i < 4; ++i) win(now);
  now += 31 * DAY;
  for (const int wins : {4, 5}) {
    if (wins == 5) win(begin);
    // Of 900 points 100 are staked, and each victory brings 60: 1040 after four. The fifth, told
    // late, raises the result to 1100, and home tells it once more.
    const int point = 900 - 100 + 60 * wins;
    EXPECT_EQ(NumberOf(Home()["glory_mode_last_season_result"], "point"), point);
    EXPECT_EQ(NumberOf(Ask("/glorymode/reportdetail", season), "glory_point"), point);
  }
  who = BOB;
  EXPECT_EQ(NumberOf(Ask("/glorymode/reportdetail", season), "glory_point"), 900);
}

TEST_F(SeasonsWorld, EachClassRewardsItsFirstRiseAlone) {
  Join("ranked/falling");
  std::string course;
  // One defeat and then six victories; course notes the class after each battle, with a "!" where
  // a reward for rising came.
  for (const bool hasWon : {false, true, true, true, true, true, true}) {
    Do(who, [&](Call& call) {
      JsonNode answer = JsonNode::Object();
      RecordRankedBattle(call, "CM", 1, hasWon, answer);
      course += " " + std::string(answer["class_match"]["after"]["class_id"].Value());
      for (const JsonNode& reward : answer["class_match"]["reward"].Items())
        if (reward["class_match_reward_type"].Value() == "classup") course += "!";
    });
  }
  // The return to SI_3 with the third victory brings nothing, as he had been there before his
  // fall. SI_2, three victories later, is new to him and is rewarded.
  EXPECT_EQ(course, " BR_0 BR_0 BR_0 SI_3 SI_3 SI_3 SI_2!");
}

// Ann tells her victories of the last day at once, Bob his when the next season has begun.
TEST_F(SeasonsWorld, ItsTagsAreForWhoeverHasReachedAClassThoughHeIsInItNoMore) {
  Join("");
  now += 29 * DAY;
  const double begin = now;
  for (const std::int64_t each : {ANN, BOB}) {
    if (each == BOB) now += 3 * DAY;
    for (int i = 0; i < 25; ++i)
      Do(each, [&](Call& call) {
        // All the battles of both began at the same moment; only the time at which they are told
        // differs.
        const AtMoment moment(call, begin);
        JsonNode answer = JsonNode::Object();
        RecordRankedBattle(call, "CM", 1, true, answer);
      });
  }
  // Without this the comparison below would also hold if neither had got a medal.
  EXPECT_GT(Record(ANN).purse.Of("tag", "medal"), 0);
  EXPECT_EQ(Record(ANN).purse.Of("tag", "medal"), Record(BOB).purse.Of("tag", "medal"));
}

TEST_F(SeasonsWorld, ARoyalBattleEndsWithItsDayWhereClocksChange) {
  // Central European time, in which summer time begins on the last Sunday of March. It is set
  // before Join(), so that all dates of this test are reckoned in it.
  setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", 1);
  tzset();
  now = 1774440000000;  // 2026-03-25, four days before summer time
  Join("");
  const JsonNode info = Ask("/royalbattle/info");
  EXPECT_EQ(info["schedule"].Count(), 3u);
  for (const JsonNode& term : info["schedule"].Items()) {
    const auto end = ReadNumber<double>(term["to_time"].Value());
    // An end has to be the first moment of its own day there. Terms of a fixed 24 hours each would
    // be an hour off once the clocks have changed.
    EXPECT_EQ(end, Beginning(DateHere(end))) << term["term"].Value();
  }
  // The zone belongs to the whole process, so it is taken back for the tests that follow.
  unsetenv("TZ");
  tzset();
}

// Whoever plays alone has two rounds for it.
TEST_F(SeasonsWorld, AChampionshipIsWonByFighting) {
  constexpr int ROUNDS[] = {23, 51}, END = 108;  // days
  const double begin = now;
  // Victories in the first and in the second round: neither one nor twenty in the first alone are
  // enough, but twenty in each are.
  for (const auto& [wins, isWon] : {std::pair{std::pair(1, 0), false}, {{20, 0}, false}, {{20, 20}, true}}) {
    now = begin;
    // Each case begins at the same moment with nothing left of the one before, or its victories
    // would add up.
    for (const std::int64_t who : {ANN, BOB}) store.EraseAllOf(NumberText(who));
    Join("qualified");
    for (const auto& [day, count] : {std::pair(ROUNDS[0], wins.first), {ROUNDS[1], wins.second}}) {
      now = begin + day * DAY;
      for (int i = 0; i < count; ++i) {
        JsonNode answer = JsonNode::Object();
        Do(who, [&](Call& call) { RecordChampionshipBattle(call, "L1", 1, true, answer); });
      }
    }
    now = begin + END * DAY;
    // Won means the first place; any other place, or no result, counts as not won.
    EXPECT_EQ(NumberOf(Home()["skarvel_result"], "ranking") == 1, isWon) << wins.first << " " << wins.second;
  }
}

// Each is asked for by its name, which says when it begins.
TEST(SeasonNames, NoTwoSeasonsShareOne) {
  const Catalog catalog(SourcePath("content"), "http://localhost");
  Store store(":memory:");
  std::string match, championship;
  int matches = 0, championships = 0;
  // Five days are short against a season, so none is stepped over: 118 in about 3650 days makes
  // one in 31.
  for (int day = 0; day < 10 * 365; day += 5) {
    Call call(JsonNode(), 1798254000000.0 + day * DAY, store, catalog, "");
    JsonNode season = JsonNode::Object();
    AddSeason(call, season);
    for (const auto& [last, now, count] :
         {std::tuple{&match, std::string(season["season"].Value()), &matches},
          {&championship, std::string(ChampionshipSeason(call)["skarvel_season"].Value()), &championships}}) {
      // As texts the names never go back, so an earlier one cannot return and each change is a new
      // season. The first counts too, since last is empty before it.
      EXPECT_GE(now, *last) << day;
      *count += now != *last;
      *last = now;
    }
  }
  EXPECT_EQ(match, "203611");
  EXPECT_EQ(matches, 118);
  EXPECT_EQ(championship, "20363");
  EXPECT_EQ(championships, 30);
}

// The type becomes the end of each test's name instead of a number. Such names have to differ from
// each other and consist of letters, digits and underscores.
INSTANTIATE_TEST_SUITE_P(Modes, Seasons, testing::ValuesIn(MODES),
                         [](const auto& info) { return std::string(info.param.type); });

// A player who has cleared half of the challenges holds all the others.
TEST(StockChallenges, AnExchangeIsOfferedWhileThereIsAnotherOne) {
  const Catalog catalog(SourcePath("content"), "http://localhost");
  // Three are half, so there are six, and he holds up to three. With two cleared one is left to
  // exchange for; with three cleared none is, and the three exchanges he has saved are not
  // offered.
  for (const auto& [cleared, exchanges] : {std::pair("[1,2]", 3), {"[1,2,3]", 0}}) {
    Store store(":memory:");
    Call call(JsonNode(), 1798254000000.0, store, catalog, "");
    call.SetCaller(call.Add(Player::New(ANN, catalog, call.now, "experienced/")));
    store.Put("document royal_battle", NumberText(ANN),
              R"({"terms":{"0":{"next":3,"exchanges":3,"rating":1500,"highest":1500,"open":[],"cleared":)" +
                  std::string(cleared) + "}}}");
    const JsonNode list = AllRoutes(catalog).at("/royalbattle/stockchallenge/list").answer(call);
    EXPECT_EQ(NumberOf(list, "changeable_cnt"), exchanges) << cleared;
  }
}

// The fifth game clears the third challenge, and its win is none for the one that takes its place.
TEST(StockChallenges, ABattleCountsForThoseThatWereThere) {
  const Catalog catalog(SourcePath("content"), "http://localhost");
  Store store(":memory:");
  Call call(JsonNode(), 1798254000000.0, store, catalog, "");
  call.SetCaller(call.Add(Player::New(ANN, catalog, call.now, "experienced/")));
  // The third stands at four games and is cleared by the one recorded below, while the fourth and
  // fifth have not begun.
  store.Put("document royal_battle", NumberText(ANN),
            R"({"terms":{"0":{"next":5,"exchanges":3,"rating":1500,"highest":1500,"cleared":[1,2],)"
            R"("open":[{"id":3,"cnt":4},{"id":4,"cnt":0},{"id":5,"cnt":0}]}}})");
  JsonNode answer = JsonNode::Object();
  RecordRoyalGame(call, "RB", true, answer);
  EXPECT_EQ(answer["royal_battle"]["clear_list"].Count(), 1U);
  const JsonNode list = AllRoutes(catalog).at("/royalbattle/stockchallenge/list").answer(call);
  // Stops the test if there are fewer, since the third entry is read next.
  ASSERT_EQ(list["challenge"].Count(), 3U);
  // The sixth has taken the free place at the end, and starts from nothing although the game was
  // won.
  EXPECT_EQ(NumberOf(list["challenge"][2], "id"), 6);
  EXPECT_EQ(NumberOf(list["challenge"][2], "cnt"), 0);
}

// --- An hour in another year takes nothing of what somebody has reached in this one

struct WrongClock : Requests {
  WrongClock() : Requests({"experienced", "all_login_bonuses"}) {}

  // Both players go through the same requests in the same order, so that whatever differs
  // afterwards comes from the clock.
  void SpendDay(std::int64_t who) {
    for (const char* path : {"/top/info", "/member/loginbonus"}) Ask(who, path);
    Do(who, drive::SpendDay);
  }
};

// Ann and Bob do the same each day; once her clock is wrong for a start. In these days a championship's qualifying term
// and a season end.
TEST_F(WrongClock, TakesNothing) {
  constexpr int FIRST_DAY = 18, LAST_DAY = 33, LATER = 20;
  for (const char* variant : {"", "all_login_bonuses"}) catalog.Use(variant);  // as newcomers begin
  const double begin = now;
  // Asked for its effect and not for its result: the right clock has to have set the first day
  // before Ann's wrong one can.
  Edition::Now(Call(JsonNode(), now, store, catalog, ""), 1);  // the world's first day
  for (const int wrongBy : {1, 30, 365, -1, -30, -365}) {
    // On the first day she even enters by the wrong clock; on the later one she has been there for
    // two days already.
    for (const int wrongOn : {FIRST_DAY, LATER}) {
      for (const std::int64_t who : {ANN, BOB}) store.EraseAllOf(NumberText(who));
      for (int day = FIRST_DAY; day <= LAST_DAY; ++day) {
        now = begin + day * DAY;
        const bool isFirst = day == FIRST_DAY, isWrong = day == wrongOn;
        // Bob enters before the clock is moved and Ann after it, so only her beginning can be
        // wrong.
        if (isFirst) Enter(BOB);
        if (isWrong) now += wrongBy * DAY;
        if (isFirst) Enter(ANN);
        if (isWrong) SpendDay(ANN);
        now = begin + day * DAY;
        for (const std::int64_t who : {ANN, BOB}) SpendDay(who);
        const drive::Reached hers = drive::ReachedBy(ANN, now, store, catalog);
        for (const auto& [place, count] : drive::ReachedBy(BOB, now, store, catalog)) {
          // With the clock a day behind, what she got on day 17 is over on day 24, while Bob's
          // from day 18 still lasts.
          const bool isGiftsLastDay = place == "/giftbox/list/total_count" && day == FIRST_DAY + 6 && wrongBy == -1;
          if (isGiftsLastDay) continue;  // it began a day sooner
          const auto same = hers.find(place);
          ASSERT_NE(same, hers.end()) << wrongBy << " on day " << wrongOn << ": on day " << day << " no " << place;
          // At least as much and not the same, since her day by the wrong clock may have brought
          // her something more.
          ASSERT_GE(same->second, count) << wrongBy << " on day " << wrongOn << ": on day " << day << " " << place;
        }
      }
    }
  }
}

// In which he has not fought yet.
TEST_F(WrongClock, TakesNothingOfTheSeasonInWhichHeCame) {
  Enter(ANN);
  const auto point = [this] { return NumberOf(Ask(ANN, "/classmatch/info"), "class_point"); };
  const int came = point();
  // If he came with nothing, the comparison at the end would prove nothing.
  ASSERT_GT(came, 0);
  now -= 60 * DAY;
  SpendDay(ANN);
  now += 60 * DAY;
  EXPECT_EQ(point(), came);
}

// Of the star pieces that wait for victories, one more comes each day.
TEST_F(WrongClock, StopsNoRewardsOfVictories) {
  // Fights until a victory brings no star pieces and counts those that did: with three waiting it
  // fights four times and returns 3.
  const auto winAll = [this] {
    int won = 0;
    for (bool hasWon = true; hasWon; won += hasWon)
      Do(ANN, [&](Call& call) {
        JsonNode answer = JsonNode::Object();
        RecordRankedBattle(call, "CM", 1, true, answer);
        const JsonNode rewards = answer["class_match"]["reward"];
        hasWon = std::ranges::any_of(rewards.Items(), [](const JsonNode& reward) {
          return reward["class_match_reward_type"].Value() == "stock";
        });
      });
    return won;
  };
  const double begin = now;
  for (const int wrongBy : {14, 365, -14}) {
    for (const bool isFirstStart : {true, false}) {
      store.EraseAllOf(NumberText(ANN));
      // He either enters by the wrong clock or by the right one; in both cases he then fights by
      // the wrong one.
      now = begin + (isFirstStart ? wrongBy : 0) * DAY;
      Enter(ANN);
      now = begin + wrongBy * DAY;
      winAll();
      now = begin;
      // Uses up what is waiting at the right time as well, so the days below start from nothing.
      winAll();
      for (const int days : {1, 1, 3, 20}) {
        now += days * DAY;
        // One piece for each day since the last victories, but no more than seven: the twenty days
        // at the end give 7.
        EXPECT_EQ(winAll(), std::min(days, 7)) << wrongBy << " " << isFirstStart << " " << days;
      }
    }
  }
}

// It can be taken once a day, and grows on the others.
TEST_F(WrongClock, LocksNoChestOfTournaments) {
  const auto chest = [this] { return Ask(ANN, "/custombattle/info")["prize"]["level"]; };
  Enter(ANN);
  // Put in by hand, so that there is a prize to take on the next day.
  store.Put("document tournament prize", NumberText(ANN), R"({"level": 1})");
  now += DAY;
  Ask(ANN, "/custombattle/receiveprize");
  EXPECT_EQ(chest().Value(), "-1");
  now -= DAY;
  // The day on which it was taken has not come yet, so the chest is not at -1 but at the
  // beginning, from where it can grow.
  EXPECT_EQ(chest().Value(), "0");
}

TEST_F(WrongClock, GreetsThoseWhoHaveBeenAwayAndNobodyElse) {
  constexpr int LEAVES = 5, RETURNS = 40, BONUS_ENDS = 61, NEXT = 75;
  catalog.Use("comeback_bonus");
  std::int64_t ann = 0;
  const double begin = now;
  for (const int wrongBy : {1, 30, 365, -1, -30, -365}) {
    // A new player for each error of the clock, so that no visit of the one before counts for him.
    Enter(++ann);
    // He comes on days 0 to 5, stays away, and comes again from day 40 to day 74.
    for (int day = 0; day < NEXT; day = day == LEAVES ? RETURNS : day + 1) {
      for (const int by : {wrongBy, 0}) {
        // A wrong visit within his absence would cut it short, and he would rightly not be
        // greeted. Day 4 with 30 days ahead is day 34 and is left out; day 40 with one day behind
        // is day 39 and is not.
        const bool isOnTheWay = day + by > LEAVES && day + by < RETURNS - 1;  // then he was there once
        if (by != 0 && (isOnTheWay || (day != LEAVES - 1 && day != RETURNS && day != RETURNS + 5))) continue;
        now = begin + (day + by) * DAY;
        const bool isGreeted = Ask(ann, "/member/loginbonus").Has("comeback_login_bonus");
        // Visits by the wrong clock are made but not judged. Day 60 is left out as well: whoever
        // was greeted on day 39 has his bonus end a day sooner.
        if (by != 0 || day == BONUS_ENDS - 1) continue;  // a day more or less
        EXPECT_EQ(isGreeted, day >= RETURNS && day < BONUS_ENDS) << wrongBy << " day " << day;
      }
    }
  }
}

// Nobody has played less than never, or reads of a battle before the first.
TEST_F(WrongClock, OnTheWorldsFirstDayLeavesNoNumbersBelowNothing) {
  // A std::function, because a lambda cannot call itself by its name.
  const std::function<void(const JsonNode&, const std::string&)> read = [&](const JsonNode& node,
                                                                            const std::string& place) {
    const std::string text(node.IsContainer() ? "" : node.Value());
    // Finds a minus with a digit at the beginning or right after a character beyond ASCII. So "-5"
    // is found, but the hyphens in "2025-06-15" are not.
    const bool isBelowNothing = Regex(R"((^|[^\x00-\x7f])-\d)").IsMatch(text) && text != "-1";  // -1 is no amount
    EXPECT_FALSE(isBelowNothing) << place << " " << text;
    for (const JsonNode& item : node.Items()) read(item, place);
    for (const JsonMember& member : node.Members())
      if (member.Key() != "edition") read(member.value, place + "/" + std::string(member.Key()));
  };
  // She enters a year ahead and then goes back, so that all she has noted lies in the future when
  // the pages are read.
  now += 365 * DAY;
  Enter(ANN);
  Ask(ANN, "/top/info");
  now -= 365 * DAY;
  for (const char* path : {"/top/info", "/member/getuserdata", "/friend/list", "/battle/helper", "/classmatch/info",
                           "/cup/info", "/skarvel/info", "/royalbattle/info", "/custombattle/recommend"})
    read(Ask(ANN, path), path);
  const JsonNode computer =
      JsonNode::Object({{"user_id", ComputerPlayer::IdAt(catalog, 0)}, {"opponent_is_npc", true}});
  read(Ask(ANN, "/pvpbattle/opponent", computer), "the computer");
}

TEST_F(WrongClock, LeavesHimInHisTournament) {
  const auto own = [this] { return std::string(Ask(ANN, "/custombattle/info")["custom_battle_id"].Value()); };
  Enter(ANN);
  EXPECT_EQ(own(), "");
  JsonNode form = JsonNode::Parse(R"({"custom_battle_name":"冬の陣","entry_duration_min":5,"battle_duration_min":60,
      "bet_battle_coin":0,"board_id_list":["1"],"invite_user_id":[],"deck_kind":"normal"})");
  for (const char* flag : {"allow_join_after_start", "exists_ranking_diff_point", "need_deck_type_combination",
                           "need_deck_type_control", "need_deck_type_beatdown", "need_deck_type_deck"})
    form.Set(flag, "false");
  Ask(ANN, "/custombattle/create", form);
  const std::string mine = own();
  EXPECT_NE(mine, "");
  // A day ahead, a day behind, and 86.4 seconds behind, which is just before the tournament was
  // made.
  for (const double wrongBy : {DAY, -DAY, -DAY / 1000}) {
    now += wrongBy;
    // Asked while the clock is wrong, when the tournament is over or not yet made; this must not
    // take him out of it for good.
    Ask(ANN, "/custombattle/recommend");
    EXPECT_EQ(own(), "");
    now -= wrongBy;
    EXPECT_EQ(own(), mine);
  }
}

TEST_F(WrongClock, GivesBackWhatATournamentHasCostThatNeverWas) {
  const auto ask = [this](const char* path, const JsonNode& id) {
    return Ask(ANN, path, JsonNode::Object({{"custom_battle_id", id}}));
  };
  // Counts the purse together with the coins waiting in the gift box, since what is given back may
  // lie there.
  const auto coins = [this] {
    std::int64_t all = Record(ANN).purse.Of("battle_coin");
    const JsonNode box = Ask(ANN, "/giftbox/list", JsonNode::Object({{"range_from", 1}, {"count", 100}}));
    for (const JsonNode& gift : box["gift_box"].Items())
      if (gift["reward_type"].Value() == "BATTLE_COIN") all += NumberOf(gift, "amount");
    return all;
  };
  Enter(ANN);
  Do(ANN, [](Call& call) { call.Me().purse.Gain("battle_coin", 5); });
  const std::int64_t before = coins();
  now += DAY;
  Ask(ANN, "/custombattle/recommend");
  ask("/custombattle/join", "1001");
  EXPECT_EQ(coins(), before - 1);
  // Before the day of the tournament she is in none, and the coin it cost is hers again.
  now -= DAY;
  EXPECT_EQ(Ask(ANN, "/custombattle/info")["custom_battle_id"].Value(), "");
  EXPECT_EQ(coins(), before);
  now += DAY;
  EXPECT_EQ(Ask(ANN, "/custombattle/info")["custom_battle_id"].Value(), "1001");  // it was the right one
  // Once it is over, she has as many coins as before she joined.
  now += DAY;
  EXPECT_EQ(coins(), before);
}

}  // namespace
}  // namespace standin

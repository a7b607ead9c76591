// Tournaments among friends, from the stakes to the prizes: they go their way whoever looks, and each hears of it.
#include "standin/features/tournaments.h"

#include "engine/base/number_text.h"
#include "standin/numbers.h"
#include "tests/standin/requests.h"

namespace standin {
namespace {

// Moves the world by changing the clock and letting somebody ask, as no test here settles a
// tournament by itself. The players begin with the same number of coins, so stakes and prizes can
// be followed as differences.
struct FriendsTournament : Requests {
  static constexpr double MINUTE = 60'000;
  static constexpr std::int64_t ANN = 1, BOB = 2, CID = 3, DAN = 4;  // the last one takes part in none

  FriendsTournament() {
    for (const std::int64_t who : {ANN, BOB, CID, DAN}) {
      Enter(who);
      Do(who, [](Call& call) { call.Me().purse.Gain("battle_coin", 10); });
    }
  }

  JsonNode AskFor(std::int64_t who, const char* path, const JsonNode& id) {
    return Ask(who, path, JsonNode::Object({{"custom_battle_id", id}}));
  }
  // Ann's, for an hour, with a word that only her friends know.
  JsonNode Open(int coin, const char* options = R"({"entry_duration_min":5})") {
    JsonNode form = JsonNode::Parse(R"({"custom_battle_name":"冬の陣","battle_duration_min":60,"board_id_list":["1"],
        "password":"さくら","deck_kind":"normal","invite_user_id":[],"exists_ranking_diff_point":true})");
    // The flags come first and the options after them, so a test can switch one on or replace what
    // the form says.
    for (const char* no : {"allow_join_after_start", "need_deck_type_combination", "need_deck_type_control",
                           "need_deck_type_beatdown", "need_deck_type_deck"})
      form.Set(no, false);
    const JsonNode more = JsonNode::Parse(options);
    for (const JsonMember& option : more.Members()) form.Set(option.Key(), option.value);
    // The id is taken from Ann's own information after the creation, so this is the tournament she
    // is in at that moment.
    Ask(ANN, "/custombattle/create", form.Set("bet_battle_coin", coin));
    return Ask(ANN, "/custombattle/info")["custom_battle_id"];
  }
  void Join(std::int64_t who, const JsonNode& id) {
    Ask(who, "/custombattle/join", JsonNode::Object({{"custom_battle_id", id}, {"password", "さくら"}}));
  }
  // The battle begins at the present time and is told by both sides after the given minutes, one
  // after the other. The clock stays forward afterwards, so what a test does next happens later
  // too.
  void Fight(const JsonNode& id, std::int64_t winner, std::int64_t loser, bool isLoserFirst = false,
             double minutes = 0) {
    const double begin = now;
    Do(winner, [&](Call& call) { BeginTournamentBattle(call, id.Value(), winner, loser); });
    now += minutes * MINUTE;
    for (const bool hasWon : {!isLoserFirst, isLoserFirst})
      Do(hasWon ? winner : loser, [&](Call& call) {
        // Each report is recorded under the time at which the battle began, though the clock has
        // moved on.
        const AtMoment began(call, begin);
        JsonNode answer = JsonNode::Object();
        RecordTournamentBattle(call, id.Value(), hasWon ? loser : winner, hasWon, answer);
      });
  }

  // Coins in the gift box count as his too, so the sum is right whether or not he has opened his
  // gifts.
  std::int64_t Coins(std::int64_t who) {
    std::int64_t coins = Record(who).purse.Of("battle_coin");
    Do(who, [&](Call& call) {
      const JsonNode box = call.Document("gifts");
      for (const JsonNode& gift : box["gifts"].Items())
        if (gift["reward"]["reward_type"].Value() == "BATTLE_COIN") coins += NumberOf(gift["reward"], "amount");
    });
    return coins;
  }
  // Of tournaments, as "open entry".
  static std::string News(const JsonNode& answer) {
    std::string news;
    for (const JsonNode& message : answer["message"].Items())
      if (message["type"].Value() == "custom_battle")
        news += (news.empty() ? "" : " ") + std::string(message["status"].Value());
    return news;
  }
  // More than a look: some news is told only once, so a second call can answer differently, and
  // asking also lets tournaments go on that are due, whoever asks.
  std::string Home(std::int64_t who) { return News(Ask(who, "/top/info")); }
};

TEST_F(FriendsTournament, NoCoinOfItsStakesIsLostWhoeverLooks) {
  // The gains of a case add up to 0, as the three coins go back to the three players. One who
  // alone has points takes them all, 3 - 1 = 2; with two in the ranking the first gets 2 coins and
  // the second 1, which is a gain of 1 and of 0. Without battles each has his stake back.
  const struct {
    std::vector<std::int64_t> winners, losers;
    std::vector<std::int64_t> coins;  // that each of the three has more afterwards, or less
  } cases[] = {{{}, {}, {0, 0, 0}},
               {{ANN}, {DAN}, {2, -1, -1}},
               {{ANN, ANN}, {BOB, BOB}, {1, 0, -1}},
               {{ANN, ANN, CID}, {BOB, CID, BOB}, {1, -1, 0}}};
  for (const auto& [winners, losers, coins] : cases) {
    std::vector<std::int64_t> gains;
    // Noted before the tournament opens, so the stake counts as a loss. What each has at the end
    // is added below.
    for (const std::int64_t who : {ANN, BOB, CID}) gains.push_back(-Coins(who));
    const JsonNode id = Open(1);
    for (const std::int64_t who : {BOB, CID}) Join(who, id);
    now += 15 * MINUTE;
    for (std::size_t i = 0; i < winners.size(); ++i) Fight(id, winners[i], losers[i]);
    now += 40 * DAY;
    Home(DAN);  // he has nothing to do with it
    for (const std::int64_t who : {ANN, BOB, CID}) gains[static_cast<std::size_t>(who - ANN)] += Coins(who);
    EXPECT_EQ(gains, coins) << winners.size() << " battles";
  }
}

// The last battle begins a minute before the end.
TEST_F(FriendsTournament, ThePrizesFollowFromTheRankingThatIsShown) {
  for (const double minutes : {5, 12, 25, 200}) {
    // Replaces the coin that this round will take as a stake.
    for (const std::int64_t who : {ANN, BOB, CID}) Do(who, [](Call& call) { call.Me().purse.Gain("battle_coin", 1); });
    const JsonNode id = Open(1);
    for (const std::int64_t who : {BOB, CID}) Join(who, id);
    now += 15 * MINUTE;
    Fight(id, BOB, ANN);
    now += 54 * MINUTE;
    // Counted after the stakes are paid, so the differences below are the prizes alone.
    const std::int64_t anns = Coins(ANN), bobs = Coins(BOB);
    Fight(id, ANN, BOB, false, minutes);
    // Asked as soon as the battle is told and once more an hour later: neither moment may change
    // which battles count.
    Home(DAN);
    now += 60 * MINUTE;
    Home(DAN);
    const JsonNode best = AskFor(DAN, "/custombattle/ranking", id)["ranking"][0]["user_id"];
    // Bob has won the first battle and Ann the last. If the last one counts, Ann is ahead and gets
    // 2 coins; told after 200 minutes it is too late, and Bob is first.
    const bool isCounted = minutes < 30;
    EXPECT_EQ(best.Value(), NumberText(isCounted ? ANN : BOB)) << minutes;
    EXPECT_EQ(Coins(ANN) - anns, isCounted ? 2 : 1) << minutes;
    EXPECT_EQ(Coins(BOB) - bobs, isCounted ? 1 : 2) << minutes;
    now += DAY;
  }
}

// So it was paid for, and goes on.
TEST_F(FriendsTournament, AClockThatWasAheadTakesNoBattleOfIt) {
  const JsonNode id = Open(1);
  Join(BOB, id);
  now += DAY;
  Home(DAN);
  // Leaves the clock 15 minutes after the opening, when the battles are on. Dan's look a day ahead
  // must not have closed the tournament.
  now -= DAY - 15 * MINUTE;
  Fight(id, ANN, BOB);
  EXPECT_EQ(Ask(ANN, "/custombattle/info")["point"].Value(), "30");
}

TEST_F(FriendsTournament, EqualsShareAPrizeAndWhoeverIsGoneLeavesHisStake) {
  const JsonNode id = Open(1);
  for (const std::int64_t who : {BOB, CID}) Join(who, id);
  now += 15 * MINUTE;
  // Cid has paid already, so three coins are at stake for the two who remain.
  Do(CID, [](Call& call) {
    call.Delete(CID);
    UpdateTournaments(call);
  });
  const std::int64_t anns = Coins(ANN), bobs = Coins(BOB);
  for (const std::int64_t who : {ANN, BOB}) Fight(id, who, DAN);
  now += 120 * MINUTE;
  Home(DAN);
  // Half of three coins would be 1.5, and both are given 2.
  EXPECT_EQ(Coins(ANN) - anns, 2);
  EXPECT_EQ(Coins(BOB) - bobs, 2);
  for (const JsonNode& row : AskFor(DAN, "/custombattle/ranking", id)["ranking"].Items())
    EXPECT_EQ(row["ranking"].Value(), "1");
}

TEST_F(FriendsTournament, WhoeverRegisteredOrJoinedHearsOfItAtHome) {
  // The options are a temporary text, which lasts until Open has returned.
  const JsonNode id = Open(0, (R"({"battle_from_time":")" + NumberText(now + 200 * MINUTE) + R"("})").c_str());
  AskFor(BOB, "/custombattle/reservation", id);
  AskFor(CID, "/custombattle/reservation", id);
  EXPECT_EQ(Home(BOB), "");
  // Now it is 29 minutes before the battles, and those who registered are called to join.
  now += 171 * MINUTE;
  const JsonNode home = Ask(BOB, "/top/info");
  EXPECT_EQ(News(home), "entry");
  EXPECT_EQ(home["message"][0]["button"][0]["link"].Value(), "custom/" + std::string(id.Value()));
  EXPECT_EQ(Home(BOB), "") << "It is told once";
  Join(BOB, id);
  // Eleven minutes after the beginning. Bob has joined and hears that it is open; Cid has only
  // registered, and joining late is not allowed here.
  now += 40 * MINUTE;
  EXPECT_EQ(Home(BOB), "open");
  EXPECT_EQ(Home(CID), "") << "It is too late to join";
  EXPECT_EQ(Ask(CID, "/custombattle/reservationlist")["reservation"].Count(), 0) << "It leaves room for another one";
  EXPECT_EQ(Home(DAN), "");
}

// A poll has no transaction: it is asked again at once, and every four seconds.
TEST_F(FriendsTournament, ALostAnswerLosesNoNews) {
  const JsonNode id = Open(1);
  Join(BOB, id);
  const auto poll = [&] { return News(AskFor(BOB, "/custombattle/infoupdate", id)); };
  EXPECT_EQ(poll(), "");
  AskFor(ANN, "/custombattle/cancel", id);
  // The waits add up, so it is asked after 0, 0.1, 5.1 and 10.1 seconds. The news has to be there
  // again each time, and only the full information below marks it as read.
  for (const double seconds : {0.0, 0.1, 5.0, 5.0}) {
    now += seconds * 1000;
    EXPECT_EQ(poll(), "cancel") << seconds;
  }
  EXPECT_EQ(News(Ask(BOB, "/custombattle/info")), "") << "He has read it";
}

TEST_F(FriendsTournament, AVictoryCountsTheSameWhoeverTellsItFirst) {
  std::string points[2];
  // The same two battles in both passes, except for who tells of them first. The flag is also the
  // place in the array where the points are gathered.
  for (const bool isLoserFirst : {false, true}) {
    const JsonNode id = Open(0);
    Join(BOB, id);
    now += 15 * MINUTE;
    Fight(id, ANN, BOB, isLoserFirst);  // who had no place before
    Fight(id, BOB, ANN, isLoserFirst);
    for (const std::int64_t who : {ANN, BOB})
      points[isLoserFirst] += std::string(Ask(who, "/custombattle/info")["point"].Value()) + " ";
    now += DAY;
  }
  EXPECT_EQ(points[0], "40 45 ");
  EXPECT_EQ(points[1], points[0]);
}

TEST_F(FriendsTournament, ItsTagsComeInTheMonthInWhichTheyWereEarned) {
  const auto tags = [this] {
    return std::vector<std::int64_t>{Record(ANN).purse.Of("tag", "heart"), Record(ANN).purse.Of("tag", "crown"),
                                     Record(BOB).purse.Of("tag", "crown")};
  };
  // Ann's heart and crown and Bob's crown: each is expected to grow by one only, although three
  // tournaments are held and just the first has a battle.
  std::vector<std::int64_t> expected = tags();
  for (std::int64_t& each : expected) ++each;
  for (int held = 0; held < 3; ++held) {
    const JsonNode id = Open(0);
    Join(BOB, id);
    now += 15 * MINUTE;
    if (held == 0) Fight(id, BOB, ANN);
    now += 120 * MINUTE;
    Ask(ANN, "/custombattle/info");
  }
  now += 60 * DAY;
  Home(DAN);
  EXPECT_EQ(tags(), expected);
}

// Whoever held one on its first day reads of it until its last.
TEST_F(FriendsTournament, TheResultOfTheOrganisersEventStays) {
  const auto ranked = [this] {
    std::vector<std::string> ids;
    const JsonNode event = Ask(ANN, "/custombattle/createeventranking", JsonNode::Object({{"event_id", "organisers"}}));
    for (const JsonNode& battle : event["custom_battle"].Items()) ids.emplace_back(battle["custom_battle_id"].Value());
    return ids;
  };
  // From this day the organisers' events are counted, so the 14.5 days below are measured from a
  // beginning that the store already knows.
  Home(ANN);  // on the world's first day
  now += 14.5 * DAY;
  const JsonNode id = Open(0);
  Join(BOB, id);
  now += 15 * MINUTE;
  Fight(id, ANN, BOB);
  Fight(id, BOB, ANN);
  now += 8 * DAY;
  const std::vector<std::string> result = ranked();
  EXPECT_EQ(std::ranges::count(result, id.Value()), 1);
  now += 3 * DAY;
  // Two starts, because what is outdated goes only at the second one. After a single start the
  // result would be there in any case.
  for (int start = 0; start < 2; ++start) store.ForgetOutdated(now);
  EXPECT_EQ(ranked(), result);
}

}  // namespace
}  // namespace standin

// How the server settles an online battle: for both players, whoever of them tells how it has ended, and when.
#include "engine/base/number_text.h"
#include "standin/features/missions.h"
#include "standin/features/royal_battle.h"
#include "standin/features/series.h"
#include "standin/numbers.h"
#include "standin/series.h"
#include "tests/standin/requests.h"

namespace standin {
namespace {

// Both players have entered before a test starts. The battle begun last is kept in the fixture,
// and Register and ComeBack speak of that one, so Begin must come first unless a test sets the
// number itself.
struct OnlineBattles : Requests {
  static constexpr std::int64_t ANN = 1, BOB = 2, COMPUTER = 2000000001;

  OnlineBattles() {
    for (const std::int64_t id : {ANN, BOB}) Enter(id);
  }

  // Ann is the host.
  void Begin(const char* type, std::int64_t opponent = BOB) {
    no = Ask(ANN, "/pvpbattle/start", Start(type, opponent))["pvp_battle_no"];
  }
  // Builds the request without sending it, so that a test can spoil one member first. Season and
  // date are asked for anew each time, because tests move the clock between battles.
  JsonNode Start(const char* type, std::int64_t opponent = BOB) {
    const JsonNode season = Ask(ANN, "/classmatch/info");
    // The kind of deck has to fit the mode; whatever is neither "CM" nor "CP" plays with a normal
    // deck.
    const char* deckKind = type == std::string_view("CM")   ? "class_match"
                           : type == std::string_view("CP") ? "cup"
                                                            : "normal";
    JsonNode start = JsonNode::Object({{"pvp_type", type},
                                       {"opponent_user_id", opponent},
                                       {"opponent_is_npc", opponent == COMPUTER},
                                       {"owner_deck_kind", deckKind},
                                       {"owner_deck_no", 1},
                                       {"opponent_deck_kind", deckKind},
                                       {"opponent_deck_no", 1},
                                       {"game_battle_round", 1},
                                       {"class_match_season", season["season"]},
                                       {"class_match_date", season["date"]}});
    if (type == std::string_view("CP")) start.Set("cup_id", "cup_winter");
    return start;
  }
  // The result is told from the side of whoever tells it: "lose" from ANN and "win" from BOB mean
  // the same battle.
  JsonNode Register(std::int64_t who, const char* result) {
    return Ask(who, "/pvpbattle/regist", JsonNode::Object({{"pvp_battle_no", no}, {"result", result}}));
  }
  // As the next main scene asks.
  std::string ComeBack(std::int64_t who) {
    // The user data names a battle only as long as this player has something left to do or to read
    // about one. Otherwise the check is not asked at all, and "settled" is this fixture's own word
    // for it.
    if (!Ask(who, "/member/getuserdata").Has("pvp_battle_no")) return "settled";
    Ask(who, "/pvpbattle/penaltycheck");
    return std::string(Ask(who, "/pvpbattle/check", JsonNode::Object({{"pvp_battle_no", no}}))["result"].Value());
  }
  std::int64_t Count(std::int64_t who, const char* deed) {
    // This call is not saved, so counting leaves the store as it was.
    Call call(JsonNode(), now, store, catalog, "");
    return CountOf(call, who, deed);
  }

  JsonNode no;
};

// Bob's program is dead. He has all as soon as Ann tells the result, and reads it when he comes back.
TEST_F(OnlineBattles, GiveBothWhatIsTheirsWhenOneTellsTheResult) {
  const double begin = now;
  for (const auto& [type, told] : {std::pair("QU", "is_friend"), {"CM", "class_match"}, {"CP", "cup"}}) {
    // The days pass between the settling and the reading, so that seasons may have turned by the
    // time he looks.
    for (const int days : {0, 1, 40, 100}) {
      for (const bool hasWon : {true, false}) {
        // Both are wiped and the clock is set back, so that each of the 3 * 4 * 2 = 24 rounds
        // starts alike.
        for (const std::int64_t id : {ANN, BOB}) store.EraseAllOf(NumberText(id));
        now = begin;
        for (const std::int64_t id : {ANN, BOB}) Enter(id);
        Begin(type);
        // Taken after the start, so that the differences below hold only what the result brought.
        const Player before = Record(BOB);
        Register(ANN, hasWon ? "lose" : "win");
        const std::int64_t gold = Record(BOB).purse.Of("gold") - before.purse.Of("gold");
        // At least, since other rewards in gold may come on top; the experience below is exact.
        EXPECT_GE(gold, hasWon ? 600 : 200) << type;
        EXPECT_EQ(Record(BOB).exp, before.exp + (hasWon ? 30 : 10)) << type;
        EXPECT_EQ(Count(BOB, "online_battle"), 1) << type;
        // The bool counts as a number here: one tag more for a win, none for a defeat.
        EXPECT_EQ(Record(BOB).purse.Of("tag", "sword") - before.purse.Of("tag", "sword"), hasWon) << type;

        now += days * DAY;
        // He spends something before he reads the result. With 1000 gold before, 600 won and 100
        // paid he has 1500 left, and the answer must tell of 900 to 1500: it ends at what he has
        // now and goes back by what the battle brought.
        Do(BOB, [](Call& call) { call.Me().purse.Pay("gold", 100, "", APIStatus::PARAMETER_INVALID); });
        const std::int64_t left = Record(BOB).purse.Of("gold");
        // ANN began the battle and is its owner, so a win for BOB reads "opponent_win".
        EXPECT_EQ(ComeBack(BOB), hasWon ? "opponent_win" : "owner_win") << type << " " << days;
        // Once one side has told the result, the other can repeat it but not contradict it.
        EXPECT_THROW(Register(BOB, hasWon ? "lose" : "win"), Refusal);
        for (int times = 0; times < 2; ++times) {  // the first answer was lost
          const JsonNode answer = Register(BOB, hasWon ? "win" : "lose");
          EXPECT_EQ(changes["gold_after"].Value(), NumberText(left)) << type << " " << days;
          EXPECT_EQ(changes["gold_before"].Value(), NumberText(left - gold)) << type << " " << days;
          EXPECT_EQ(NumberOf(answer, "exp_after") - NumberOf(answer, "exp_before"), hasWon ? 30 : 10) << type;
          EXPECT_TRUE(answer.Has(told)) << days;
        }
        // Reading the result, even twice, must pay nothing more; only now is the battle over for
        // him too.
        EXPECT_EQ(Record(BOB).purse.Of("gold"), left) << type;
        EXPECT_EQ(ComeBack(BOB), "settled") << type << " " << days;
      }
    }
  }
}

TEST_F(OnlineBattles, AgainstTheComputerAreWonHoweverLateThatIsTold) {
  // From one minute to 100 days, in milliseconds.
  for (const double late : {60'000.0, 3'600'000.0, DAY, 40 * DAY, 100 * DAY}) {
    Begin("CM", COMPUTER);
    now += late;
    EXPECT_EQ(ComeBack(ANN), "noplayer_nopenalty") << late;
    const std::int64_t before = Record(ANN).purse.Of("gold");
    // The answer must still have its part about the mode, even when the battle is told of long
    // after it began.
    EXPECT_TRUE(Register(ANN, "win").Has("class_match")) << late;
    EXPECT_GE(Record(ANN).purse.Of("gold"), before + 600) << late;
  }
}

// Its snapshot is lost. He asks every 15 seconds, and may fight no other battle.
TEST_F(OnlineBattles, ThatNobodyCanPlayOutHoldNobodyForLong) {
  Begin("QU", COMPUTER);
  ComeBack(ANN);
  // The limit also keeps the loop from running for ever. Twenty questions at 15 seconds each would
  // be five minutes, and it must take fewer.
  int asked = 0;
  while (ComeBack(ANN) == "noplayer_nopenalty" && asked < 20) ++asked;
  EXPECT_LT(asked, 20);
  EXPECT_EQ(ComeBack(ANN), "settled");
}

// Ann has left it, and cannot play it out. Bob's report comes late.
TEST_F(OnlineBattles, WhoHasWonHasWonWheneverHeTellsIt) {
  for (const double late : {60'000.0, 16 * 60'000.0, DAY, 100 * DAY}) {
    Begin("QU");
    // The clock goes on by 15 seconds for each question until ANN is free. Only then does BOB
    // report, so his win has to count although the battle is already settled for her.
    now += late;
    while (ComeBack(ANN) != "settled") now += 15'000;
    const std::int64_t before = Record(BOB).purse.Of("gold");
    Register(BOB, "win");
    EXPECT_GE(Record(BOB).purse.Of("gold"), before + 600) << late;
  }
}

TEST_F(OnlineBattles, AreNotWonByAMoveAgainstTheRules) {
  Begin("QU");
  // ANN reports the problem, and from then on only her own win is accepted: BOB cannot claim it,
  // and she cannot tell that she lost.
  Ask(ANN, "/pvpbattle/problemreport", JsonNode::Object({{"pvp_battle_no", no}, {"problem_id", "5017"}}));
  EXPECT_THROW(Register(BOB, "win"), Refusal);
  EXPECT_EQ(ComeBack(ANN), "noplayer_nopenalty") << "she need not wait for him";
  EXPECT_THROW(Register(ANN, "lose"), Refusal);
  Register(ANN, "win");
  EXPECT_EQ(ComeBack(BOB), "owner_win");
}

TEST_F(OnlineBattles, OfTwoWhoAccuseEachOtherHoldNeither) {
  Begin("QU");
  for (const std::int64_t who : {ANN, BOB})
    Ask(who, "/pvpbattle/problemreport", JsonNode::Object({{"pvp_battle_no", no}, {"problem_id", "5017"}}));
  for (const std::int64_t who : {ANN, BOB}) {
    // Each is told once that there was no game, and is free at the next question. Neither has to
    // wait until the other has looked.
    EXPECT_EQ(ComeBack(who), "noplayer_nogame");
    EXPECT_EQ(ComeBack(who), "settled");
  }
}

TEST_F(OnlineBattles, AreOfOneModeWithDecksThatExist) {
  // Each case changes one member of a request that is otherwise in order. Where "owner_deck_no" is
  // set to 1, the value it has anyway, it is the type itself that must be refused, as no game of a
  // series goes with it.
  const struct {
    const char *type, *key;
    JsonNode value;
    // Only the last case names another: 99 is then sent although the request says that the
    // computer plays.
    std::int64_t opponent = BOB;
  } cases[] = {{"QU", "colosseum_id", "cs-dragon-1"},
               {"CM", "cup_id", "cup_winter"},
               {"QU", "custom_battle_id", "1000"},
               {"QU", "game_no", "700001"},
               {"RB", "owner_deck_no", 1},
               {"RB", "game_no", "token"},  // of a series that has not begun
               {"L3", "owner_deck_no", 1},
               {"none", "owner_deck_no", 1},
               {"QU", "owner_deck_no", 99},
               {"QU", "opponent_deck_no", 99},
               {"QU", "opponent_trial_deck_id", "none"},
               {"CM", "opponent_trial_deck_id", "trial_god"},
               {"CM", "opponent_is_npc", true},
               {"CM", "opponent_user_id", "02"},
               {"CM", "opponent_user_id", 99, COMPUTER}};
  // Kept to see that none of the refused requests costs the opponent any stamina.
  const int stamina = Record(BOB).stamina;
  // A series is matched but not started, so its token exists while it has no game yet that could
  // be named.
  Do(ANN, [](Call& call) { MatchForSeries(call, "token", "RB", BOB, 1, 1); });
  for (const auto& [type, key, value, opponent] : cases) {
    const JsonNode start = Start(type, opponent).Set(key, value);
    EXPECT_THROW(Ask(ANN, "/pvpbattle/start", start), Refusal) << type << " " << key;
  }
  EXPECT_EQ(Record(BOB).stamina, stamina);
}

// Whoever begins one has given up the last one against the computer: so no mode has more than it says.
TEST_F(OnlineBattles, AreNotCollectedToTellTheBest) {
  std::vector<JsonNode> begun;
  // Three are begun and none is reported, as somebody would do who hopes to pick the best of them.
  for (int i = 0; i < 3; ++i) {
    Begin("CP", COMPUTER);
    begun.push_back(no);
  }
  for (std::size_t i = 0; i < begun.size(); ++i) {
    no = begun[i];
    // The first two were given up when the next one began. The last counts, and as the only one
    // played: the count after it is 1, not 3.
    if (i + 1 < begun.size())
      EXPECT_THROW(Register(ANN, "win"), Refusal);
    else
      EXPECT_EQ(Register(ANN, "win")["cup"]["play_cnt_after"].Value(), "1");
  }
}

// On the same device, another player begins with the id of the one before.
TEST_F(OnlineBattles, OfWhoeverIsGoneAreNotThoseOfWhoeverGetsHisId) {
  Begin("QU");
  // BOB is deleted and the battles are updated within one call, before anybody enters under the
  // same id again.
  Do(ANN, [](Call& call) {
    call.Delete(BOB);
    UpdateOnlineBattles(call);
  });
  Enter(BOB);
  // Her defeat would be a win for the old BOB; the new one must not have a battle counted that he
  // never fought.
  Register(ANN, "lose");
  EXPECT_EQ(Count(BOB, "online_battle"), 0);
}

TEST_F(OnlineBattles, AGameOfASeriesTakesDecksThatTheyHaveBrought) {
  Do(ANN, [](Call& call) { MatchForSeries(call, "token", "RB", BOB, 1, 1); });
  const JsonNode start = JsonNode::Object({{"game_token", "token"}, {"roomid", "1"}});
  // The number comes from the start of the series, so that has to be asked for first.
  const JsonNode game = Start("RB").Set("game_no", Ask(ANN, "/pvpgame/start", start)["game_no"]);
  // Clone keeps the good request unchanged for the last line, which has to be accepted.
  for (const char* side : {"owner_deck_no", "opponent_deck_no"})
    EXPECT_THROW(Ask(ANN, "/pvpbattle/start", game.Clone().Set(side, 99)), Refusal) << side;
  // The series was matched as "RB", and its games cannot be begun as those of another mode.
  EXPECT_THROW(Ask(ANN, "/pvpbattle/start", game.Clone().Set("pvp_type", "L3")), Refusal);
  EXPECT_TRUE(Ask(ANN, "/pvpbattle/start", game).Has("pvp_battle_no"));
}

// A client knows by that which it is that has ended.
TEST_F(OnlineBattles, AVoidSeriesTellsHowHeStandsInItsMode) {
  for (const auto& [type, mode] : {std::pair("RB", "royal_battle"), {"L3", "skarvel"}}) {
    Do(ANN, [&](Call& call) { MatchForSeries(call, "token", type, BOB, 1, 1); });
    const JsonNode start = JsonNode::Object({{"game_token", "token"}, {"roomid", "1"}});
    const JsonNode series = JsonNode::Object({{"game_no", Ask(ANN, "/pvpgame/start", start)["game_no"]}});
    // Twice the life of an empty room, so that the series is surely void when BOB asks.
    now += 2 * Series::EMPTY_ROOM_LIFE;
    EXPECT_TRUE(Ask(BOB, "/pvpgame/progress", series)["game_result"].Has(mode)) << type;
  }
}

TEST_F(OnlineBattles, ASeriesIsBothPlayersAsSoonAsItHasEnded) {
  // Reads the rating through a call of its own that is not saved.
  const auto rating = [this](std::int64_t who) {
    Call call(JsonNode(), now, store, catalog, "");
    return NumberOf(RoyalStandingOf(call, who), "royal_elo_rating");
  };
  for (const int days : {0, 40}) {
    Do(ANN, [](Call& call) { MatchForSeries(call, "token", "RB", BOB, 1, 1); });
    const JsonNode start = JsonNode::Object({{"game_token", "token"}, {"roomid", "1"}});
    const JsonNode series = JsonNode::Object({{"game_no", Ask(ANN, "/pvpgame/start", start)["game_no"]}});
    const int before = rating(BOB);
    const std::int64_t exp = Record(BOB).exp, goldBefore = Record(BOB).purse.Of("gold");
    // Ann tells that Bob has gone.
    const JsonNode progress = Ask(ANN, "/pvpgame/progress", series)["battle_prepare"]["progress_token"];
    // The token of the current progress has to be sent along, so it is asked for just before.
    Ask(ANN, "/pvpgame/disconnect", series.Clone().Set("progress_token", progress));
    EXPECT_LT(rating(BOB), before);
    EXPECT_EQ(Record(BOB).exp, exp + 20);
    const std::int64_t gold = Record(BOB).purse.Of("gold") - goldBefore;
    now += days * DAY;
    // He reads the end twice, at once or 40 days later. Both answers must tell the same steps, 20
    // experience and the same gold, reckoned from the rating he had before.
    for (int times = 0; times < 2; ++times) {
      const JsonNode end = Ask(BOB, "/pvpgame/progress", series)["game_result"];
      EXPECT_EQ(NumberOf(end["royal_battle"], "royal_elo_rating_before"), before);
      EXPECT_EQ(NumberOf(end, "exp_after") - NumberOf(end, "exp_before"), 20);
      EXPECT_EQ(NumberOf(changes, "gold_after") - NumberOf(changes, "gold_before"), gold);
    }
    // The 20 were given when the series ended; reading about them has added nothing.
    EXPECT_EQ(Record(BOB).exp, exp + 20);
  }
}

}  // namespace
}  // namespace standin

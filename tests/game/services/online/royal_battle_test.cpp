// What a series of the royal battle makes of its games, and the order of its phases.
#include <gtest/gtest.h>

#include "game/services/online/royal_battle_state.h"

namespace game {
namespace {

RoyalBattleModel SeriesAt(const std::string& progress) {
  RoyalBattleModel series(RoyalBattleModel::Match{});
  series.Situation.emplace("1", JsonNode::Parse(progress));
  return series;
}

TEST(RoyalBattleSeries, CountsItsGames) {
  using enum BattleResult;
  using Abend = RoyalBattleAbendStatus;
  const struct {
    std::vector<BattleResult> games;
    bool hasNextRound;
    Abend abend = Abend::UNKNOWN;
  } cases[] = {{{}, false},
               {{WIN, LOSE}, true},
               {{WIN, LOSE, WIN}, false},
               {{LOSE, LOSE}, false},
               {{WIN, NOGAME}, false},
               {{WIN, GIVEUP_PLAYER}, false},
               {{LOSE, BYE_PLAYER}, false, Abend::OPPONENT_DISCONNECTED},
               {{BYE_OPPONENT}, false, Abend::DISCONNECTED}};
  for (const auto& each : cases) {
    SCOPED_TRACE(&each - cases);
    RoyalBattleModel series = SeriesAt(R"({"game_mode": "BO3"})");
    for (const BattleResult game : each.games) series.RegisterBattleResult(game);
    EXPECT_EQ(series.HasNextRound(), each.hasNextRound);
    EXPECT_EQ(series.AbendStatus(), each.abend);
  }
}

// Whatever the client has registered of its last game, the result is the server's.
TEST(RoyalBattleSeries, HasTheServersOutcome) {
  using enum BattleResult;
  const struct {
    const char *games, *seriesNo;  // "" while it is open
    BattleResult registered, finalResult, shown;
  } cases[] = {{R"(["lose"])", "", LOSE, UNKNOWN, LOSE},
               {R"(["lose"])", "1", LOSE, WIN, WIN},              // the opponent has gone
               {R"(["win"])", "1", NOGAME, WIN, WIN},             // and the client could not tell
               {R"([null])", "1", NOGAME, WIN, WIN},              // before the first game
               {R"(["win", "draw"])", "1", NOGAME, WIN, NOGAME},  // which is explained
               {R"(["win"])", "45", BYE_PLAYER, NOGAME, NOGAME},
               {R"(["win"])", "", NOGAME, UNKNOWN, NOGAME}};
  for (const auto& each : cases) {
    SCOPED_TRACE(&each - cases);
    const std::string end =
        std::string(R"(, "game_result": {"game_result_no": )") + each.seriesNo + R"(, "royal_battle": {}})";
    RoyalBattleModel series = SeriesAt(std::string(R"({"game_mode": "BO3", "game_progress": )") + each.games +
                                       (*each.seriesNo ? end : "") + "}");
    series.RegisterBattleResult(each.registered);
    EXPECT_EQ(series.FinalResult(), each.finalResult);
    EXPECT_EQ(series.ShownResult(), each.shown);
    EXPECT_FALSE(series.IsClosed() && series.HasNextRound());
  }
}

TEST(RoyalBattleSeries, GoesFromHalfTimeToHalfTimeUntilItIsDecided) {
  RoyalBattleState state(SeriesAt(R"({"game_mode": "BO3"})"));
  EXPECT_THROW(state.StartBattle(), std::logic_error);
  for (int game = 0; game < 2; ++game) {
    state.PrepareBattle();
    state.EndBattle(BattleResult::WIN);  // nobody wins a half time
    ASSERT_TRUE(state.IsHalfTime());
    state.StartBattle();
    state.EndBattle(BattleResult::WIN);
    ASSERT_TRUE(state.IsFinishBattle());
  }
  state.PrepareBattle();
  EXPECT_TRUE(state.IsEndRoyalBattle());
}

}  // namespace
}  // namespace game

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
    BattleResult finalResult;
    Abend abend = Abend::UNKNOWN;
  } cases[] = {{{}, false, UNKNOWN},
               {{WIN, LOSE}, true, LOSE},
               {{WIN, LOSE, WIN}, false, WIN},
               {{LOSE, LOSE}, false, LOSE},
               {{WIN, NOGAME}, false, WIN},
               {{WIN, LOSE, NOGAME}, false, NOGAME},
               {{WIN, GIVEUP_PLAYER}, false, LOSE},
               {{LOSE, BYE_PLAYER}, false, WIN, Abend::OPPONENT_DISCONNECTED},
               {{BYE_OPPONENT}, false, LOSE, Abend::DISCONNECTED}};
  for (const auto& each : cases) {
    SCOPED_TRACE(&each - cases);
    RoyalBattleModel series = SeriesAt(R"({"game_mode": "BO3"})");
    for (const BattleResult game : each.games) series.RegisterBattleResult(game);
    EXPECT_EQ(series.HasNextRound(), each.hasNextRound);
    EXPECT_EQ(series.FinalResult(), each.finalResult);
    EXPECT_EQ(series.AbendStatus(), each.abend);
  }
}

TEST(RoyalBattleSeries, IsOverWhenTheServerHasClosedIt) {
  RoyalBattleModel series = SeriesAt(
      R"({"game_mode": "BO3", "game_progress": ["lose"], "game_result": {"game_result_no": 1, "royal_battle": {}}})");
  series.RegisterBattleResult(BattleResult::LOSE);
  EXPECT_FALSE(series.HasNextRound());
  EXPECT_EQ(series.GameResult(), BattleResult::WIN);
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

/*
 * Checks how the records of several battle modes become what is shown: the end of a promotion
 * series, the category of a class, grades by ranking, the periods of a term, ladders of points and
 * the hours of closing. The models are read from JSON, and many figures lie on a limit or just
 * beside it to pin down which side the limit itself belongs to. ClassMatchVO needs a second step
 * after being read: SetResult adds the battle just fought, and the promotion flags are read after
 * it.
 */
#include "game/base/time/date_time_utils.h"
#include "game/models/modes/class_match.h"
#include "game/models/modes/colosseum.h"
#include "game/models/modes/custom_battle.h"
#include "game/models/modes/mode_results.h"
#include "game/models/modes/royal_battle.h"
#include "game/models/modes/viewing.h"
#include "tests/game/models/collection.h"

namespace game {
namespace {

// Fixture whose two builders fix the figures that several cases share, so a test passes only what
// varies: the battles played or the ranking.
struct Modes : Collection {
  static RewardReader Reader() { return {MetaCardModel::Generator(), 0}; }

  // A series of three that needs two wins, with those battles played.
  static ClassMatchVO AfterPromotionBattle(const std::string& progress, BattleResult result) {
    ClassMatchVO match(Json(R"({"after": {"class_id": "si_3", "class_point": 420, "class_from_point": 400},
        "before": {"class_id": "br_0", "class_point": 400, "class_from_point": 300,
                   "promotion_battle": {"battle_cnt": 3, "need_win_cnt": 2, "progress": [)" +
                            progress + "]}}}"),
                       Reader());
    // The battle just fought is not part of progress but counts on top of it, so the flags must be
    // read after this call.
    match.SetResult(result);
    return match;
  }

  // The thresholds are percentages of the 1000 ranked players, so a ranking of 101 is 10.1
  // percent. That is just past the 10 of "s" and therefore in "a", which reaches to 30.
  static RoyalBattleEloRatingModel RankedAmongThousand(int ranking) {
    return RoyalBattleEloRatingModel(Json(R"({"valid_user_cnt": 1000, "grade_threshold": [
        {"grade_id": "s", "threshold": 10}, {"grade_id": "a", "threshold": 30}, {"grade_id": "b", "threshold": 90}],
        "highest_royal_elo_rating_ranking": )" +
                                          std::to_string(ranking) + "}"));
  }
};

TEST_F(Modes, APromotionEndsWhenItIsWonOrOutOfReach) {
  // One win in progress and the one just fought make the two that are needed, so the series ends
  // as cleared.
  const ClassMatchVO won = AfterPromotionBattle(R"("win", "lose", "")", BattleResult::WIN);
  EXPECT_TRUE(won.IsPromotionalMatchClear && won.IsPromotionalMatchEnd);
  EXPECT_EQ(won.ClassMatchRegistResult.ClassID, ClassMatchId::BR_0);  // shown in the class in which it was fought
  EXPECT_EQ(won.ClassMatchRegistResult.ClassPoint, 420);
  // The points are those of after, 420, but they are shown against the class of before, whose
  // range begins at 300 and not at 400.
  EXPECT_EQ(won.ClassMatchRegistResult.ClassFromPoint, 300);

  // Two losses leave one battle of three, too few for two wins, so the series ends at once. With
  // one win and one loss the third still decides, and it goes on.
  const ClassMatchVO lost = AfterPromotionBattle(R"("lose", "", "")", BattleResult::LOSE);
  EXPECT_TRUE(!lost.IsPromotionalMatchClear && lost.IsPromotionalMatchEnd);
  EXPECT_FALSE(AfterPromotionBattle(R"("win", "", "")", BattleResult::LOSE).IsPromotionalMatchEnd);
}

TEST_F(Modes, TheStandingTellsItsCategoryAndWhatIsPlayed) {
  const ClassMatchStatusModel gold(Json(R"({"class_id": "go_0", "promotion_battle": {"progress": ["win"]}})"));
  EXPECT_EQ(gold.CurrentClassCategory(), ClassCategory::GOLD);
  EXPECT_EQ(gold.CurrentClassMatchMode(), ClassMatchMode::PROMOTION);
  const ClassMatchStatusModel platinum(Json(R"({"class_id": "pl_3", "promotion_battle": {"battle_cnt": 3}})"));
  EXPECT_EQ(platinum.CurrentClassCategory(), ClassCategory::PLATINUM);
  // A promotion_battle without progress does not yet make a promotion: battle_cnt alone leaves the
  // mode normal.
  EXPECT_EQ(platinum.CurrentClassMatchMode(), ClassMatchMode::NORMAL);
  EXPECT_EQ(ClassMatchStatusModel(Json(R"({"class_id": "di_0"})")).CurrentClassMatchMode(), ClassMatchMode::RANKING);
}

TEST_F(Modes, AGradeFollowsThePlaceAmongThoseWhoAreRanked) {
  EXPECT_TRUE(RankedAmongThousand(99).IsMaxGrade());
  EXPECT_EQ(RankedAmongThousand(101).HighestRatingGrade()->GradeId, "a");
  // 10.5 percent is close to the upper limit of "a" at 10, and 29.5 further down is close to its
  // lower one at 30. 20 percent is near neither.
  EXPECT_TRUE(RankedAmongThousand(105).IsNearUpGrade());
  EXPECT_FALSE(RankedAmongThousand(200).IsNearUpGrade() || RankedAmongThousand(200).IsNearDownGrade());
  EXPECT_TRUE(RankedAmongThousand(295).IsNearDownGrade());
  // 100 percent lies beyond the last threshold of 90; the last grade is kept instead of having
  // none.
  EXPECT_EQ(RankedAmongThousand(1000).HighestRatingGrade()->GradeId, "b");
  // Halfway between the limits of "a": (20 - 10) / (30 - 10) = 0.5.
  EXPECT_FLOAT_EQ(RankedAmongThousand(200).WayThroughGrade().value(), 0.5f);
  EXPECT_EQ(RankedAmongThousand(1000).WayThroughGrade(), 1);  // beyond the last percentage

  // With no ranked players there is nothing to divide by, so the percentage and the grade are
  // empty even though a ranking is sent.
  const RoyalBattleEloRatingModel unranked(Json(R"({"highest_royal_elo_rating_ranking": 1, "valid_user_cnt": 0})"));
  EXPECT_FALSE(unranked.ProvisionalHighestPercent() || unranked.HighestRatingGrade() || unranked.IsNearDownGrade());
}

TEST_F(Modes, ATermIsReportedWithItsPeriodsAndTheBattlesOfBothModes) {
  RoyalBattleReportModel term(
      Json(R"({"term_battle_from_time": 100, "term_battle_to_time": 200, "term_totalize_to_time": 300})"));
  EXPECT_TRUE(term.IsBattleTerm(150) && !term.IsTotalization(150));
  // At 200 the battles are over and the counting has begun, so the two periods meet without
  // overlapping.
  EXPECT_TRUE(!term.IsBattleTerm(200) && term.IsTotalization(200));
  // At exactly 300 the counting is over but not yet finished: its finish needs a later time. Code
  // that asks for just one of the two must allow for this moment.
  EXPECT_FALSE(term.IsTotalization(300) || term.IsTotalizationFinished(300));
  EXPECT_TRUE(term.IsTotalizationFinished(300.5));

  const auto report = [](const std::string& records) {
    return RoyalBattleReportDetailModel(Json("{" + records + "}"), Reader());
  };
  const std::string single = R"("bo1_battle_record": {"total": {"battle_count": 3, "battle_won_count": 1}})";
  const std::string series = R"("bo3_battle_record": {"total": {"battle_count": 5, "battle_won_count": 4}})";
  // Both modes are added up: 3 + 5 = 8 battles and 1 + 4 = 5 wins. If only one is sent, its
  // figures stand alone; if none is, there is no record at all.
  const auto total = report(single + ", " + series).OverallBattleRecord.value().GetBattleCount(RecordType::TOTAL);
  EXPECT_TRUE(total.BattleCount == 8 && total.BattleWonCount == 5);
  EXPECT_EQ(report(series).OverallBattleRecord.value().GetBattleCount(RecordType::TOTAL).BattleCount, 5);
  EXPECT_FALSE(report("").OverallBattleRecord);
}

TEST_F(Modes, ALadderOfPointsEndsInARewardThatComesAgain) {
  const auto at = [](int point) {
    return ColosseumAreaModel(Json(R"({"colosseum_id": "cs-dragon-1", "reward": [
        {"reward_type": "gold", "amount": 1, "need_point": 100},
        {"reward_type": "gold", "amount": 2, "need_point": 500, "repeat_point": 200}],
        "point": )" + std::to_string(point) +
                                   "}"),
                              Reader());
  };
  EXPECT_EQ(at(99).RestNeedForProgressReward(), 1);
  // Exactly 100 points already earn the first reward, so the next is the one at index 1.
  EXPECT_EQ(at(100).GetProgressRewardIndex(), 1);
  EXPECT_EQ(at(500).RestNeedForProgressReward(), 200);
  // After 500 the last reward comes again every 200 points, at 700, 900 and 1100, so 950 lacks
  // 150.
  EXPECT_EQ(at(950).RestNeedForProgressReward(), 150);
  // As the last reward repeats, there is still one to come however far 950 lies beyond the 500 it
  // first needed.
  EXPECT_FALSE(at(950).IsAllRewardsReceived());
}

TEST_F(Modes, TheGloryModeClosesForTheLastThreeHoursOfAMonthInJapan) {
  const auto isClosed = [](const char* time) {
    return GloryModeMaintenance::IsEndOfMonthMaintenance(DateTimeUtils::ToUtcUnixTimeFromString(time, "+09:00"));
  };
  // 2028 is a leap year, so 28 February is not the last day of its month and stays open at 22:00.
  EXPECT_FALSE(isClosed("2026/12/31 20:59") || isClosed("2027/01/01 00:00") || isClosed("2028/02/28 22:00"));
  EXPECT_TRUE(isClosed("2026/12/31 21:00") && isClosed("2028/02/29 23:59"));
}

TEST_F(Modes, RecordedGamesNeedBothPlayersAndChangeEveryTenMinutes) {
  const ViewingInfoModel info(Json(R"({"pickup_term": 202612181200, "vote_cnt_limit": 3, "today_vote_cnt": 3,
      "vote_cnt_reset_time": 1797606000000, "pickup_list": [
        {"pvp_battle_no": "1", "owner": {"user_id": 1}},
        {"pvp_battle_no": "2", "first_turn": "opponent", "owner": {"user_id": 1}, "opponent": {"user_id": 2}}]})"));
  // The first game has no opponent and is left out, so index 0 below is the game numbered "2".
  ASSERT_EQ(info.Pickups.size(), 1u);
  // The owner was sent without a name. As the opponent had the first turn, the owner is called 後攻,
  // the one who plays second.
  EXPECT_EQ(info.Pickups[0]->Owner->Username, "後攻");
  EXPECT_EQ(info.VoteDisableReason(), VoteDisableReason::TODAY_LIMIT);

  // pickup_term reads as 12:00 on 18 December 2026 in Japan, which is 03:00 UTC.
  const double noonInJapan = DateTime(2026, 12, 18, 3).UnixTime();
  EXPECT_FALSE(info.IsExpired(noonInJapan + 600'000));
  // Ten minutes are 600000 milliseconds. The list still holds at exactly that age and expires one
  // millisecond later.
  EXPECT_TRUE(info.IsExpired(noonInJapan + 600'001));
}

}  // namespace
}  // namespace game

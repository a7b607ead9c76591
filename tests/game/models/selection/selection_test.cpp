/*
 * Reads the menus from which battles are chosen and checks what they show as the clock moves.
 * Towers, worlds, quests and event areas are built from JSON together with a shared reward reader;
 * the time is then passed to lookups or to UpdateAll, which settles the state that later questions
 * rely on. Other tests cover entry rules, battle results, the home screen and board data. Many of
 * the cases sit on a boundary: the last moment of a term, an end of -1, an entry that is null or
 * text in place of a list.
 */
#include <gtest/gtest.h>

#include "game/definitions/cards/card_generator.h"
#include "game/definitions/cards/master_registries.h"
#include "game/models/modes/skarvel.h"
#include "game/models/selection/battle_answers.h"
#include "game/models/selection/battle_area_helper.h"
#include "game/models/selection/battle_category_info.h"
#include "game/models/selection/board_detail.h"
#include "game/models/selection/quest.h"
#include "game/models/selection/top_info.h"
#include "game/models/selection/vs_top.h"

namespace game {
namespace {

// Times are in milliseconds.
constexpr double HOUR = 3'600'000, DAY = 24 * HOUR;
// Japan is nine hours ahead of UTC, so its midnight comes nine hours before that of UTC. Schedules
// that change from day to day need this as their zero.
constexpr double MIDNIGHT_IN_JAPAN = 20'000 * DAY - 9 * HOUR;

// The members are built from top to bottom and each takes the one before it, so their order must
// stay.
class Selection : public testing::Test {
 protected:
  // For records that are built from JSON and the reward reader alone.
  template <class Record>
  Record Read(std::string_view json) const {
    return Record(JsonNode::Parse(json), reader_);
  }

  MasterRegistries masters_;
  CardGeneratorFacade cards_{masters_, [] { return 0.0; }};
  RewardReader reader_{cards_, 1000};
};

// Hours count from that midnight and may pass 24: 25 is one o'clock on the next day.
JsonNode Term(const char* term, double fromHour, double toHour, int round = 0) {
  return JsonNode::Object({{"term", term},
                           {"from_time", MIDNIGHT_IN_JAPAN + fromHour * HOUR},
                           {"to_time", MIDNIGHT_IN_JAPAN + toHour * HOUR},
                           {"round", round}});
}

TEST_F(Selection, TheNextFloorLiesAboveTheHighestThatWasPassed) {
  // Floors are listed from the top down. In the first row the highest passed floor is at 2, so the
  // next is at 1. With none passed the focus is on the last entry, the lowest floor. A skipped
  // floor does not count as cleared, and a tower without floors is not cleared either.
  const struct {
    std::vector<const char*> flags;
    int focus;
    bool isAllCleared;
  } cases[] = {{{"new", "you", "cleared", "cleared"}, 1, false},
               {{"skipped", "cleared"}, 0, false},
               {{"cleared", "cleared"}, 0, true},
               {{"new", "new", "new"}, 2, false},
               {{}, 0, false}};
  for (const auto& each : cases) {
    JsonNode floors = JsonNode::Array();
    for (const char* flag : each.flags) floors.Add(JsonNode::Object({{"flag", flag}}));
    const TowerAreaModel tower(JsonNode::Object({{"stage", floors}}), reader_);
    EXPECT_EQ(tower.CurrentFocusStageIndex, each.focus) << floors.Write();
    EXPECT_EQ(tower.IsAllStagesCleared, each.isAllCleared) << floors.Write();
  }
}

TEST_F(Selection, ACategoryFindsTheWorldOfAnAreaWhileItIsOpen) {
  const BattleCategoryInfoModel category(BattleCategory::DECISIVE, JsonNode::Parse(R"({"event":[
      {"name":"no area"},
      {"world_id":"empty"},
      {"world_id":"w","world_name":"World","area_count":3,"to_time":5000,"area":[
          {"area_id":"a1","category":"decisive","flag":"cleared"},{"area_id":"a2"},{"area_id":"a3"}]},
      {"world_id":"t","area_count":1,"area":[{"area_id":"tower","event_type":"tower"}]}]})"),
                                         reader_);
  // The event without a world or an area is left out; an event with a world but no areas stays.
  ASSERT_EQ(category.GetAllBattles().size(), 3u);
  // The world is found by the id of one of its areas, and at 5000, its very end, it is still open.
  const auto world = category.FindActiveBattle<BattleWorldModel>("a3", 5000);
  ASSERT_TRUE(world);
  EXPECT_EQ(world->Category, BattleCategory::DECISIVE);
  // a1 is cleared, so the next one is the latest. The name of the world has been handed down to
  // it.
  EXPECT_EQ(world->LatestReleaseArea()->Id, "a2");
  EXPECT_EQ(world->LatestReleaseArea()->TargetWorldName, "World");
  EXPECT_FALSE(world->AsEventBattle());
  EXPECT_FALSE(category.FindActiveBattle("a3", 5001));
  // A world can also be found by its own id. Without areas it has no latest one, which gives null
  // and not an error.
  EXPECT_FALSE(category.FindActiveBattle<BattleWorldModel>("empty", 0)->LatestReleaseArea());
  // The tower is reached through its area, which does not carry the id "t" of the world around it.
  EXPECT_EQ(category.FindActiveBattle<BattleWorldModel>("tower", 0)->AsTowerBattle()->TargetWorldId, "");
}

TEST_F(Selection, QuestStagesCostHalfWhileTheQuestsBonusRuns) {
  // The bonus belongs to the quest and lies outside the area, but the stages must know of it.
  auto quests = Read<QuestModel>(R"({"bonus":[{"bonus_type":"SH","from_time":2000,"to_time":3000}],
      "area":[{"area_id":"q","world_id":"qw3","stage_count":2,"stage":[
          {"stage_no":1,"stamina":5,"battle":5,"extra_battle_from":4},{"stage_no":2,"stamina":1}]}]})");
  const auto area = quests.GetActiveQuest(2500).LatestArea();
  EXPECT_EQ(area->QuestType, QuestType::EVIL);
  // Five battles with the extra ones starting at 4 leave three waves.
  EXPECT_EQ(area->GetStageAt(0)->Waves(), 3);
  EXPECT_FALSE(area->GetStageAt(0)->IsLastStage);
  // The last stage is the one whose number equals stage_count.
  EXPECT_TRUE(area->GetStageAt(1)->IsLastStage);
  // Half the cost is rounded down: 5 becomes 2, and the 1 of the next stage becomes 0.
  EXPECT_EQ(BattleAreaHelper::GetStageStaminaNow(area.get(), 0, 2500), 2);
  EXPECT_EQ(BattleAreaHelper::GetStageStaminaNow(area.get(), 1, 2500), 0);
  EXPECT_EQ(BattleAreaHelper::GetStageStaminaNow(area.get(), 0, 3001), 5);  // its end needs no refresh
  // A place past the last stage costs 0 and does not read beyond the list.
  EXPECT_EQ(BattleAreaHelper::GetStageStaminaNow(area.get(), 2, 3001), 0);
}

TEST_F(Selection, AnAreaFollowsItsScheduleFromDayToDay) {
  CpuEventAreaModel area(JsonNode::Object({{"area_id", "cup"}}), reader_);
  area.BattleType = BattleType::CUP;
  // The schedule is put in without a time. UpdateAll has to run before the current term and the
  // times of the area can be asked for.
  area.ScheduleList.emplace(
      JsonNode::Array({Term("entry", 0, 10), Term("battle", 10, 12, 1), Term("truce", 12, 20, 1),
                       Term("battle", 20, 23, 1), Term("battle", 25, 26, 2), Term("result", 30, 40)}));
  const auto& terms = area.ScheduleList->Schedules();
  const auto at = [](double hour) { return MIDNIGHT_IN_JAPAN + hour * HOUR; };

  // At hour 10 the entry ends and the battle begins; the entry still holds.
  area.UpdateAll(at(10));
  EXPECT_EQ(BattleAreaHelper::GetBannerBundleId(&area), "cup_entry");
  // Before the battles have begun, the first one is the answer, even though it is on the same day.
  EXPECT_EQ(area.ScheduleList->GetNextDayFirstBattleTerm(at(10)), &terms[1]);

  area.UpdateAll(at(15));
  // During the truce of round 1 the banner stays that of the battle.
  EXPECT_EQ(BattleAreaHelper::GetBannerBundleId(&area), "cup_battle");
  // The area runs from the first battle at 10 to the end of the last at 26; entry and result are
  // not included.
  EXPECT_EQ(std::pair(area.FromTime, area.ToTime), std::pair(at(10), at(26)));
  // The truce ends at 20, but the answer is 23, the end of the last battle in the same round.
  EXPECT_EQ(area.ScheduleList->GetToTime(area.CurrentSchedule), at(23));
  // The battle at 20 is still today and is passed over for the one at 25. From 25.5 on no later
  // day has a battle.
  EXPECT_EQ(area.ScheduleList->GetNextDayFirstBattleTerm(at(15)), &terms[4]);
  EXPECT_EQ(area.ScheduleList->GetNextDayFirstBattleTerm(at(25.5)), nullptr);

  area.UpdateAll(at(41));
  EXPECT_FALSE(BattleAreaHelper::IsInSessionNow(&area, at(41)));
  EXPECT_EQ(BattleAreaHelper::GetBannerMessagePrefix(&area), "開催期間外");
  // After the end of the schedule, GetNow with true gives the last term.
  EXPECT_EQ(area.ScheduleList->GetNow(at(41), true), &terms[5]);
}

TEST_F(Selection, WhatHasNoEndIsNeverOver) {
  CpuEventAreaModel area(JsonNode::Object({{"area_id", "cup"}}), reader_);
  // The hour of 0 is a filler; the end is replaced by -1, which means that there is none. Compared
  // as a plain number it would lie before each moment.
  const JsonNode last = Term("battle", 12, 0).Set("to_time", -1);
  area.ScheduleList.emplace(JsonNode::Array({Term("entry", 0, 10), last}));
  const BattleScheduleListModel& terms = *area.ScheduleList;
  const double inEntry = MIDNIGHT_IN_JAPAN + 5 * HOUR, later = MIDNIGHT_IN_JAPAN + 900 * DAY;
  // The endless battle must not be taken while the entry runs.
  EXPECT_EQ(terms.GetNow(inEntry, true), &terms.Schedules()[0]);
  EXPECT_EQ(terms.GetNow(later, true), &terms.Schedules()[1]);
  EXPECT_TRUE(area.IsNotBattleTermFinished(later));
  EXPECT_TRUE(terms.Overlap(terms, BattleScheduleTerm::ENTRY, BattleScheduleTerm::BATTLE));

  const SkarvelInfoModel championship(JsonNode::Parse(R"({"skarvel": [{"skarvel_season": "1", "to_time": -1},
      {"skarvel_season": "2", "to_time": 1}]})"),
                                      reader_);
  // The first season has no end and remains; the second ended at 1.
  EXPECT_EQ(championship.GetSeasonContext(later).Seasons.size(), 1u);
}

TEST(EntryRule, BoundsOfTheRankHoldBesideThoseOfTheClass) {
  const ImmutableEntryRuleModel rule(JsonNode::Parse(R"({"need_class_id_lower":"go_3","need_rank_lower":30})"));
  // Just one type is told and the class comes first, yet the bound of the rank is checked as well.
  EXPECT_EQ(rule.EntryRule(), EntryRuleType::CLASS_LOWER);
  // Both lower bounds include their own value. One rank less or a lower class is refused.
  EXPECT_TRUE(rule.Validate(30, ClassMatchId::GO_3));
  EXPECT_FALSE(rule.Validate(29, ClassMatchId::GO_3));
  EXPECT_FALSE(rule.Validate(30, ClassMatchId::SI_0));
  // A rule without bounds admits even rank 0 and an unknown class.
  EXPECT_TRUE(ImmutableEntryRuleModel().Validate(0, ClassMatchId::UNKNOWN));
}

TEST_F(Selection, AProvisionalResultHoldsItsRewardsAndNothingElse) {
  // The end of an object without its opening brace, so that each reading can put its own entries
  // in front.
  const std::string settled = R"("gold_before":10,"gold_after":35,"exp_before":1,"exp_after":8,"exp_table":[0,100]})";
  const auto result = Read<ImmutableBattleResultModel>("{" + settled);
  // What was gained is the difference of after and before: 8 - 1 = 7 here, and 35 - 10 = 25 for
  // the gold below.
  EXPECT_EQ(result.Aquired_Exp(), 7);
  EXPECT_EQ(result.Aquired_EventCoin("unknown"), 0);

  // The same numbers with an end time and a battle type in front. The gold still counts, while the
  // experience and its table are dropped although they were sent.
  const auto provisional = Read<ImmutableBattleResultModel>(R"({"to_time":99,"pvp_type":"CM",)" + settled);
  ASSERT_TRUE(provisional.Penalty);
  EXPECT_EQ(provisional.Penalty->EndTime, 99);
  EXPECT_EQ(provisional.Aquired_Gold(), 25);
  EXPECT_EQ(provisional.Aquired_Exp(), 0);
  EXPECT_TRUE(provisional.ExpTable.empty());
}

TEST_F(Selection, TheHomeTakesNullForNothingAndOnlyOneForYes) {
  const auto top = Read<MutableTopInfoModel>(R"({"mission":{"is_new":2,"is_open":1,"badge":null},"guide":null,
      "panelmission":null,"unlock_contents":["colosseum","xyz"],"bannerlist":[
      {"type":"notice","content":"webview","from_time":5},{"type":"cup","to_time":7},{"from_time":99}]})");
  // The flag is 2, and no number but 1 means yes.
  EXPECT_FALSE(top.MissionInfo.IsNew);
  EXPECT_TRUE(top.MissionInfo.IsOpen);
  EXPECT_FALSE(top.GuideInfo);
  EXPECT_FALSE(top.PanelMission.IsActive);
  // An unknown name keeps its place as UNKNOWN and does not spoil the list.
  EXPECT_EQ(top.UnlockContents, std::vector({BattleCategory::COLOSSEUM, BattleCategory::UNKNOWN}));
  // At 7 the notice has begun and the cup is in its last moment. The third banner begins at 99.
  const auto banners = top.GetBannerList(7);
  ASSERT_EQ(banners.size(), 2u);
  EXPECT_TRUE(banners[0].ButtonEnabled);
  EXPECT_FALSE(banners[1].ButtonEnabled);  // a cup that is no area
}

TEST(BoardDetail, TheLastBoardOfAnIdCountsAndItsNumbersAreClamped) {
  // The first board has no cells and is replaced by the second with the same id, so the count is
  // 1.
  const BoardDetailListModel list(JsonNode::Parse(R"({"board":[{"id":"1"},
      {"id":"1","b":[{"t":"de1","c":1e30,"k":1.9,"v":"W"},{"t":"H","c":-5,"k":2}]}]})"));
  ASSERT_EQ(list.Count(), 1);
  const auto& cells = list.GetBoard("1")->Board;
  // 1e30 would not fit an int and is held at 15; -5 is held at -1. For k, 1.9 is cut to 1 and
  // means yes, but 2 does not.
  EXPECT_EQ(std::tuple(cells[0].Type, cells[0].CharaIndex, cells[0].Kado, cells[0].Value),
            std::tuple(CellModel::CellType::DELAY, 15, true, Region::WHITE));
  EXPECT_EQ(std::tuple(cells[1].Type, cells[1].CharaIndex, cells[1].Kado),
            std::tuple(CellModel::CellType::NORMAL, -1, false));
}

// They would be kept, and the player would find empty menus for minutes.
TEST_F(Selection, WordsInPlaceOfAListAreNoEmptyMenu) {
  EXPECT_THROW(Read<QuestModel>(R"({"area":"?"})"), FormatError);
  EXPECT_THROW(Read<VsCpuModel>(R"({"quest":"?"})"), FormatError);
  EXPECT_THROW(Read<BattleHelperListModel>(R"({"helper_list":"?"})"), FormatError);
  // An empty text is accepted as an empty list. Other text throws, as above.
  EXPECT_TRUE(Read<QuestModel>(R"({"area":""})").GetActiveQuest(0).Areas.empty());
}

TEST_F(Selection, TheSoloMenuOrdersItsCategoriesAndFollowsTheClock) {
  using enum BattleCategory;
  auto menu = Read<VsCpuModel>(R"({
    "quest": {"flag": "locked"},
    "decisive": {"recommend_rank_lower": 10,
                 "event": [{"world_id": "w", "to_time": 2000, "area_count": 1, "area": [{"area_id": "a"}]}]},
    "bannerlist": [{"link": "vscpu/w", "to_time": -1}, {"link": "vscpu/other", "to_time": -1},
                   {"link": "vscpu/a/b", "to_time": -1}, {"link": "gacha", "to_time": 999}]})");
  // The tower takes its place in the order although the answer does not mention it.
  EXPECT_EQ(menu.GetCategoryPriorities(), (std::vector{TOWER, DECISIVE, QUEST}));

  // Looks the category up anew on each call, so it sees what UpdateAll has changed.
  const auto status = [&](BattleCategory category) {
    return menu.GetCategoryInfoAt(category)->Meta->BattleCategoryStatus;
  };
  EXPECT_EQ(status(QUEST), BattleCategoryStatus::NORMAL);
  EXPECT_EQ(status(DECISIVE), BattleCategoryStatus::NORMAL);
  // The banner for w and the one for a/b remain. No world is called "other", and the last banner
  // ended at 999.
  EXPECT_EQ(menu.GetBattleBannerList(1000).size(), 2u);

  // One unit after the end of w the category has nothing left to offer and the banner for w goes
  // with it, though that banner itself has no end.
  menu.UpdateAll(2001);
  EXPECT_EQ(status(DECISIVE), BattleCategoryStatus::EMPTY);
  ASSERT_EQ(menu.GetBattleBannerList(2001).size(), 1u);
  EXPECT_EQ(menu.GetBattleBannerList(2001)[0].Link, "vscpu/a/b");
}

}  // namespace
}  // namespace game

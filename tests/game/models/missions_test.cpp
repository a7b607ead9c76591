// Missions, login bonuses, gifts, panel boards and offers as records.
#include "game/models/missions/gift_box.h"
#include "game/models/missions/login_bonus.h"
#include "game/models/missions/mission_lists.h"
#include "game/models/missions/offer_wall.h"
#include "game/models/missions/panel_mission.h"
#include "game/models/missions/reward_lines.h"
#include "tests/game/models/collection.h"

namespace game {
namespace {

// Fixture with one list of six missions, sent out of display order so that the tests show the
// sorting. Mission 9 is the one for completing the others, and 3 is the only one with an end.
struct Missions : Collection {
  static RewardReader Reader() { return {MetaCardModel::Generator(), 0}; }
  static ReceiveMissionRewardModel Answer(const MissionPtr& mission, std::string_view json) {
    return {mission, Json(json), Reader()};
  }
  // The displayed missions reduced to their ids, so one comparison checks both which are shown and
  // in what order.
  static std::vector<int> Ids(const MutableMissionTypeModel& list) {
    std::vector<int> ids;
    for (const MissionPtr& mission : list.AvailableDisplayMissions()) ids.push_back(mission->Id);
    return ids;
  }

  MutableMissionTypeModel list{MissionType::TOTAL, Json(R"({"changeable":1,"badge":2,"mission":[
      {"id":5,"status":"complete"}, {"id":9,"status":"achieve","is_complete_mission":1}, {"id":4,"status":"progress"},
      {"id":3,"status":"progress","to_time":100}, {"id":7,"status":"achieve"}, {"id":8,"status":"lock"}]})"),
                               Reader()};
};

TEST_F(Missions, WhatCanBeReceivedComesFirst) {
  // Must be called before the displayed missions are read, as it settles which of them are running
  // at the given time.
  list.UpdateAvailableMissions(99);
  // Those with a reward to receive come first, then those in progress, the locked and the
  // completed: 7 9, 3 4, 8, 5.
  EXPECT_EQ(Ids(list), (std::vector<int>{7, 9, 3, 4, 8, 5}));
  list.UpdateAvailableMissions(100);  // the end is outside
  EXPECT_EQ(Ids(list), (std::vector<int>{7, 9, 4, 8, 5}));
}

TEST_F(Missions, AReceivedOneIsFollowedByTheNextAndCountsForItsList) {
  list.UpdateAvailableMissions(200);
  const MissionPtr received = list.AvailableDisplayMissions().front();
  // The answer brings new data for 9, which is already listed, and a mission 17 that takes the
  // place of the received 7.
  list.ReceiveReward(*received, Answer(received, R"({"mission":[
      {"id":9,"status":"progress","is_complete_mission":1,"cnt":1}, {"id":17,"status":"achieve"}]})"));
  // 9 can no longer be received, and as the mission for completing the others it then stands
  // behind even the locked 8.
  EXPECT_EQ(Ids(list), (std::vector<int>{17, 4, 8, 9, 5}));
  // The follower is marked new by the receipt; the answer itself says nothing of it.
  EXPECT_TRUE(list.AvailableDisplayMissions().front()->IsNew);
  EXPECT_EQ(list.Badge, 1);  // 7 and 9 wait no more, 17 does

  const MissionPtr last = list.AvailableDisplayMissions().front();
  // An empty answer names no follower, which is the case tested from here on.
  list.ReceiveReward(*last, Answer(last, "{}"));
  EXPECT_EQ(Ids(list).back(), 17);  // nothing follows: it stays, complete
  EXPECT_EQ(list.Badge, 0);
}

TEST_F(Missions, OneOfAListCanBeExchanged) {
  list.UpdateAvailableMissions(200);
  EXPECT_TRUE(list.ChangeableAt(4));
  // 7 and 9 wait for their reward to be received, and 99 is not in the list; none of these can be
  // exchanged.
  EXPECT_FALSE(list.ChangeableAt(7) || list.ChangeableAt(9) || list.ChangeableAt(99));
  // A separate model with nothing but the id, so the mission to be replaced must be found by its
  // id and not by being the same object.
  const ImmutableMissionModel old(Json(R"({"id":4})"), Reader(), MissionType::TOTAL);
  list.ChangeMission(old, {MissionType::TOTAL, Json(R"({"mission":{"id":21}})"), Reader()});
  // 21 does not inherit the place of 4: sent without a status, it sorts behind the locked 8.
  EXPECT_EQ(Ids(list), (std::vector<int>{7, 9, 8, 21, 5}));
  EXPECT_FALSE(list.ChangeableAt(21));
}

TEST_F(Missions, TheScreenBeginsWithTheListThatIsWanted) {
  // wanted is the list asked for by name, last the one shown before, and lastAll the start of the
  // "all" list that was seen last.
  const auto start = [](const char* lists, std::string_view wanted, MissionType last, double lastAll) {
    return MissionHelper::GetStartDisplayMissionType(wanted, {Json(lists), Reader()}, last, lastAll);
  };
  // With nothing wanted, the list shown before is used again.
  EXPECT_EQ(start("{}", "", MissionType::EVENT, 0), MissionType::EVENT);
  EXPECT_EQ(start("{}", "total", MissionType::EVENT, 0), MissionType::TOTAL);
  EXPECT_EQ(start("{}", "all", MissionType::ALL, 0), MissionType::DAILY);  // it does not run
  // An "all" list that began at 50 is newer than the 49 seen last and goes before the wanted
  // "daily". Once 50 has been seen, the wish counts again.
  EXPECT_EQ(start(R"({"all":{"from_datetime":50}})", "daily", MissionType::EVENT, 49), MissionType::ALL);
  EXPECT_EQ(start(R"({"all":{"from_datetime":50}})", "daily", MissionType::EVENT, 50), MissionType::DAILY);
}

TEST_F(Missions, ProgressOfAllPlayersIsToldInGroupsOfDigits) {
  const AllMissionProgressModel small(Json(R"({"total_progress":9999,"digit":"万"})"));
  // 9999 is less than one 万, ten thousand, so there is no full unit to show.
  EXPECT_FALSE(small.IsDisplayTotalProgress());
  const AllMissionProgressModel shown(Json(R"({"total_progress":12345,"digit":"万"})"));
  EXPECT_TRUE(shown.IsDisplayTotalProgress());
  // Groups hold four digits and begin with the lowest. 12345 splits into 2345 and 1, and the
  // lowest group is shown as 0 because only full units of ten thousand are told.
  EXPECT_EQ(shown.GetTotalProgressDigit(), (std::vector<int>{0, 1}));
  const AllMissionProgressModel huge(Json(R"({"total_progress":99999999990001,"own_progress":5})"));
  EXPECT_TRUE(huge.IsOverMaxTotalValue());
  // 99999999990001 splits into 0001, 9999, 9999 and 99 from the lowest group up; the 1 at the end
  // is again shown as 0.
  EXPECT_EQ(huge.GetTotalProgressDigit(), (std::vector<int>{0, 9999, 9999, 99}));
}

TEST(RewardLines, NameTheFirstThirteenOfTooMany) {
  const auto lines = [](std::size_t count, std::size_t most) {
    const std::string text = RewardLines(std::vector<std::string>(count, "金"), most);
    // Line breaks stand between the lines, so there is one line more than there are breaks.
    return std::pair(std::ranges::count(text, '\n') + 1, text.ends_with("\n他"));
  };
  EXPECT_EQ(lines(14, 14), std::pair(14L, false));
  // Fifteen names do not fit in 14 lines: 13 are named and the last line stands for the other two.
  EXPECT_EQ(lines(15, 14), std::pair(14L, true));
  // With a limit of 13 the closing line comes on top of it, so 14 names also give 13 names and one
  // closing line.
  EXPECT_EQ(lines(14, 13), std::pair(14L, true));
  EXPECT_EQ(RewardLines({"金", "駒"}, 13), "・金\n・駒");
}

// --- Login bonuses

TEST_F(Missions, ALoginBonusTellsWhatItHandsOut) {
  // Each bonus leaves out something different: the morning one has no dist_reward, the afternoon
  // one hands out its first reward, and the beginner one has no rewards at all.
  const LoginBonusListModel bonuses(
      Json(R"({"daily_login_bonus":{"increase_login_count":12,"progress":1,"dist_reward":1,"title":"-",
                 "reward":[{"reward_type":"gold","amount":500},{"reward_type":"vc"},{"reward_type":"vc"}]},
               "morning_login_bonus":{"progress":0,"reward":[{"reward_type":"vc"}]},
               "afternoon_login_bonus":{"progress":0,"dist_reward":0,"reward":[{"reward_type":"vc"}]},
               "beginner_login_bonus":{"dist_reward":7,"reward":[]}})"),
      Reader());
  const LoginBonusModel& daily = *bonuses.DailyLoginBonus;
  // The title was sent as "-", and the text is made from increase_login_count, 12, instead.
  EXPECT_EQ(daily.Title, "通算12日目のボーナス");
  // progress and dist_reward are both 1, counted from 0: reward 0 is past, 1 is handed out now,
  // and 2 is still to come.
  EXPECT_EQ(daily.GetStatus(0), LoginBonusItemStatus::END);
  EXPECT_EQ(daily.GetStatus(1), LoginBonusItemStatus::ACTIVE);
  EXPECT_EQ(daily.GetStatus(2), LoginBonusItemStatus::STILL);
  // The morning bonus hands out nothing now, so the current one is the afternoon's, although it
  // comes second.
  EXPECT_EQ(bonuses.CurrentTimely()->Kind, LoginBonusKind::NOON);
  // progress is 0 here too, but without a dist_reward the reward at that place counts as past and
  // not as active.
  EXPECT_EQ(bonuses.TimelyLoginBonuses.front().GetStatus(0), LoginBonusItemStatus::END);
  EXPECT_FALSE(LoginBonusListModel::Exists(bonuses.BeginnerLoginBonus));  // a row that is not there
  EXPECT_EQ(bonuses.BeginnerLoginBonus->ReceiveTimeDescription(), "受取期間：なし");
  EXPECT_TRUE(bonuses.ExistNewLoginBonus());
  // With nothing sent at all, the check must answer false without needing any of the bonuses to be
  // there.
  EXPECT_FALSE(LoginBonusListModel(Json("{}"), Reader()).ExistNewLoginBonus());
}

TEST(LoginBonusDates, AreFourADayInJapan) {
  // Japan is nine hours ahead of UTC, so its midnight falls at 15:00 UTC, and 15 hours after the
  // epoch a new day begins there.
  constexpr double HOUR = 3'600'000, MIDNIGHT_IN_JAPAN = 15 * HOUR;  // of 2 January 1970
  // The first pair settles the type for the braced ones after it, and 0.0 and 6.0 make both
  // members double. A time exactly on a check gives the one after it: 6 leads to 12 and not to 6.
  for (const auto& [now, next] : {std::pair(0.0, 6.0), {5.999, 6}, {6, 12}, {11.5, 12}, {18, 24}, {23.9, 24}}) {
    EXPECT_EQ(LoginBonusDateChecker::GetNextCheckTime(MIDNIGHT_IN_JAPAN + now * HOUR), MIDNIGHT_IN_JAPAN + next * HOUR)
        << now;
  }
}

// --- Gifts

TEST_F(Missions, GiftsComePageByPage) {
  MutableGiftListModel gifts;
  // -1 stands for no expiry, which is also the answer while there are no gifts.
  EXPECT_EQ(gifts.GetClosestExpireTime(), -1);
  gifts.Add(Json(R"({"total_count":3,"gift_box":[{"gift_id":1,"expire_time":5000,"reward_type":"gold"},
                                                 {"gift_id":2,"expire_time":3000,"reward_type":"gold","is_new":true}]})"),
            Reader());
  // The earliest time is sought over the list: 3000 belongs to the second gift, not the first.
  EXPECT_EQ(gifts.GetClosestExpireTime(), 3000);
  EXPECT_TRUE(gifts.HasNew() && gifts.HasUnopened());
  EXPECT_TRUE(gifts.Remove(2));
  // Gift 2 was the only new one, so HasNew turns false with its removal.
  EXPECT_FALSE(gifts.Remove(2) || gifts.HasNew());
  // Only the removal that found a gift lowers the total: 3 - 1 = 2, although Remove(2) was called
  // twice.
  EXPECT_EQ(gifts.TotalCount, 2);
  gifts.Add(Json(R"({"total_count":2,"gift_box":[{"gift_id":3,"open_time":0,"reward_type":"gold"}]})"), Reader());
  EXPECT_EQ(gifts.GetClosestExpireTime(), -1);  // one that never expires
  EXPECT_TRUE(gifts.List().back().IsOpen());
}

TEST_F(Missions, MoreRoomForCardsIsAReceiptToo) {
  // No reward is sent here; the change from 300 to 305 slots alone counts as something received. A
  // mere message does not.
  EXPECT_TRUE(ReceiveGiftModel(Json(R"({"max_box_slot_before":300,"max_box_slot_after":305})"), Reader()).HasArrived());
  EXPECT_FALSE(ReceiveGiftModel(Json(R"({"message":"-"})"), Reader()).HasArrived());
}

TEST_F(Missions, TheSameCardInTwoGiftsIsSoldAlone) {
  const JsonNode gifts = Json(R"([{"gift_id":7,"reward_type":"card","card_id":"c01","amount":3},
      {"gift_id":8,"reward_type":"card","card_id":"c01"}, {"gift_id":9,"reward_type":"gold"}])");
  GiftBoxSaleCardListModel list(GiftBoxSaleCardModel::ReadList(gifts, Reader()));
  ASSERT_EQ(list.AllSaleCards().size(), 2u);  // gold is no card
  const MetaCard first = list.AllCards().front();
  // The gift id is part of the card's id. Without it the c01 of gift 7 and that of gift 8 would be
  // taken for one card and chosen together.
  EXPECT_EQ(first->UqId, "Temp-GiftBox-c01-7");
  list.Toggle(*first);
  // One choice covers the whole amount of the gift, so a single Toggle counts 3 cards and three
  // times the price.
  EXPECT_EQ(list.SaleStats().Cards, 3);
  EXPECT_EQ(list.SaleStats().Gold, 3 * first->SalePrice);

  list.Replace(GiftBoxSaleCardModel::ReadList(gifts, Reader()));  // asked for anew: the choice follows
  // The cards were read anew, so the choice is carried over by id and not by object.
  EXPECT_EQ(list.SelectedSaleCards().front().GiftId, 7);
  // Removes what was sold from the list and from the choice, which leaves gift 8 with its own c01
  // untouched.
  list.SaleComplete(list.SelectedSaleCards());
  EXPECT_TRUE(list.SelectionEmpty());
  EXPECT_EQ(list.AllSaleCards().front().GiftId, 8);
}

// --- Panel boards

struct Panels : Missions {
  // A board of four tabs seen at time 200 unless told otherwise. "later" opens at 500 and is not
  // open then, a is complete, and b and c can still be completed; only b has missions.
  static PanelMissionModel Board(std::string_view wantedTab, double now = 200) {
    return {Json(R"({"to_time":1000,"tab_list":[
        {"tab_id":"later","from_time":500,"mission_list":[]},
        {"tab_id":"a","from_time":100,"complete_mission":{"status":"complete"}},
        {"tab_id":"b","from_time":190,"design_type":"purple","is_new":1,"badge":2,
         "complete_mission":{"reward_name":"駒","clear_cnt":3,"cnt":2},
         "mission_list":[{"id":7,"status":"achieve","clear_cnt":3,"reward":{"reward_type":"gold","amount":500}},
                         {"id":8,"clear_cnt":5,"cnt":3}, {"id":9}]},
        {"tab_id":"c","from_time":150,"mission_list":[]}]})"),
            wantedTab, now, Reader()};
  }
};

TEST_F(Panels, BeginWithTheWantedTabOrTheFirstToComplete) {
  EXPECT_EQ(Board("b").CurrentTab().TabId, "b");
  // A tab that cannot be shown is treated as no wish. Of the open tabs that are not complete, c
  // began at 150 and b at 190, so c is chosen although b stands before it in the list.
  EXPECT_EQ(Board("later").CurrentTab().TabId, "c");  // not open yet
  EXPECT_EQ(Board("").CurrentTabIndex(), 2);          // among those that are open
  EXPECT_EQ(Board("", 120).CurrentTab().TabId, "a");  // all are complete
  // The end is outside: with a to_time of 1000, no tab is left at 1000.
  EXPECT_TRUE(Board("", 1000).Tabs().empty());
}

TEST_F(Panels, AreClearedByWhatWasPaid) {
  PanelMissionModel board = Board("b");
  EXPECT_TRUE(board.CurrentTab().IsReceivable());
  // 99 is on no tab. It must be passed over, so the message below names only the reward of mission
  // 7.
  const OpenTabResponse paid("b", Json(R"({"clear_mission_id_list":[7,99],"clear_complete_mission":1})"));
  EXPECT_EQ(board.CreateRewardMessage(paid), "・500ゴールド");
  EXPECT_EQ(board.CreateCompleteMessage().first, "パネル3クリア！");
  board.OpenTab("b");
  // This answer pays mission 7 but does not say that the tab is complete, so the tab's own count
  // stays at the 2 that was sent.
  board.ClearMissions({"b", Json(R"({"clear_mission_id_list":[7]})")});
  EXPECT_EQ(board.CurrentTab().CompleteMission.ClearCount, 2) << "reached, paid or not: the server counts it";
  // Mission 7 is paid for a second time here; what is new is clear_complete_mission, which
  // completes the tab.
  board.ClearMissions(paid);
  const TabData& tab = board.CurrentTab();
  EXPECT_FALSE(tab.IsReceivable());
  EXPECT_EQ(tab.Badge, 0);
  // Mission 7 was sent without a cnt. Clearing it sets the count to the 3 that it requires.
  EXPECT_EQ(tab.FindMission(7)->ClearCount, 3);
  EXPECT_EQ(tab.CompleteMission.Status, ClearStatus::COMPLETE);
  // 3 of 5 is 0.6.
  EXPECT_FLOAT_EQ(tab.FindMission(8)->Progress(), 0.6f);
  EXPECT_FLOAT_EQ(tab.FindMission(9)->Progress(), 1);  // nothing is required
}

TEST_F(Panels, ScrollToWhatWasCleared) {
  std::string missions;
  // The comma goes before every mission but the first, as JSON allows none at the start or end of
  // a list.
  for (int id = 1; id <= 9; ++id) missions += (id > 1 ? ",{\"id\":" : "{\"id\":") + std::to_string(id) + "}";
  // A to_time of -1 means that the board has no end.
  const PanelMissionModel board(Json(R"({"to_time":-1,"tab_list":[{"tab_id":"a","mission_list":[)" + missions + "]}]}"),
                                "", 0, Reader());
  const auto position = [&](const char* ids) {
    const OpenTabResponse paid("a", Json(R"({"clear_mission_id_list":)" + std::string(ids) + "}"));
    return board.NormalizeScrollPosition(paid, 600, 1200);
  };
  EXPECT_EQ(position("[8,9]"), std::pair(0.0f, 0.6f));
  EXPECT_EQ(position("[1,2]"), std::pair(1.0f, 0.0f));
  // With nothing cleared the position is the same as for the first missions, so an empty answer
  // needs no special treatment by the caller.
  EXPECT_EQ(position("[]"), std::pair(1.0f, 0.0f));
}

TEST(OfferWalls, SpeakOfTheirCard) {
  const OfferWallModel wall(JsonNode::Parse(
      R"({"offer_id":"o1","card_id":["c01","c02"],"text":"{card_name}!","from_time":5,"button":{"link":"gacha"}})"));
  // card_id may be a list or, as at the end of this test, a single text; both forms must stay
  // readable.
  EXPECT_EQ(wall.CardIds, (std::vector<std::string>{"c01", "c02"}));
  EXPECT_EQ(wall.TextDescription("駒"), "駒!");
  // An empty name is replaced by " - ", so the sentence does not simply lose its placeholder.
  EXPECT_EQ(wall.TextDescription(""), " - !");
  EXPECT_FALSE(wall.IsInSession(10));  // without an end it is over
  EXPECT_FALSE(wall.Button);           // without a name there is none
  EXPECT_EQ(OfferWallModel(JsonNode::Parse(R"({"card_id":"c03"})")).CardId, "c03");
}

}  // namespace
}  // namespace game

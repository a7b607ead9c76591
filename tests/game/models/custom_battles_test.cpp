/*
 * Checks the times, forms, reservations and share texts of custom battles against fixed moments
 * instead of the real clock. Battle writes the JSON of one battle around the start of its entries,
 * and Reserved wraps such texts into a list that is read as of a given now. The form tests set
 * fields in a certain order, since one setter can change what another has set. Times are in
 * milliseconds, and dates are read as Japanese time.
 */
#include "game/base/time/date_time_utils.h"
#include "game/models/modes/custom_battle_challenges.h"
#include "game/models/modes/custom_battle_input.h"
#include "tests/game/models/collection.h"

namespace game {
namespace {

constexpr double MINUTE = 60'000, HOUR = 60 * MINUTE;

// The offset is fixed, so the expected dates do not depend on the time zone of the machine.
double InJapan(const std::string& time) {
  return DateTimeUtils::ToUtcUnixTimeFromString(time, "+09:00");
}

struct CustomBattles : Collection {
  // With entries for half an hour and battles for an hour, announced a day ahead.
  static std::string Battle(const std::string& id, double entryFrom) {
    // Both ends belong to a term, so the reservation and entry terms stop one millisecond before
    // the next one starts. The battle term runs from 0.5 to 1.5 hours after entryFrom, which makes
    // 60 minutes.
    const auto term = [](const char* name, double from, double to) {
      return JsonNode::Object({{"term", name}, {"from_time", from}, {"to_time", to}});
    };
    return JsonNode::Object(
               {{"custom_battle_id", id},
                {"custom_battle_name", "杯" + id},
                {"schedule", JsonNode::Array({term("reservation", entryFrom - 24 * HOUR, entryFrom - 1),
                                              term("entry", entryFrom, entryFrom + HOUR / 2 - 1),
                                              term("battle", entryFrom + HOUR / 2, entryFrom + 1.5 * HOUR)})}})
        .Write(JsonScalars::Typed);
  }
  static CustomBattleReservationListModel Reserved(const std::vector<std::string>& battles, double now) {
    std::string list;
    // The battles are joined as text, with a comma only between them, so that an empty list is
    // still valid JSON.
    for (const std::string& battle : battles) list += (list.empty() ? "" : ",") + battle;
    return {JsonNode::Parse("{\"reservation\": [" + list + "]}"), {MetaCardModel::Generator(), now}};
  }
};

TEST_F(CustomBattles, AnAnnouncedOneBeginsInStepsWithinThreeDays) {
  struct Case {
    const char *now, *earliest;
    std::size_t days;
    int firstHour, hours, minutes;  // that the first day offers
    int lastHour, lastMinutes;
  };
  // The earliest start is three hours ahead, rounded up to ten minutes: 10:35 gives 13:35 and so
  // 13:40. The first day then offers the 11 hours from 13 to 23 and, in hour 13, the minutes 40
  // and 50. At 20:55 the rounding reaches midnight, so the first day is already the next one and
  // only three days are left.
  for (const Case& each : {Case{"2026-12-10 10:35:00", "2026-12-10 13:40:00", 4, 13, 11, 2, 10, 4},
                           Case{"2026-12-10 10:50:00", "2026-12-10 13:50:00", 4, 13, 11, 1, 10, 6},
                           Case{"2026-12-10 10:55:00", "2026-12-10 14:00:00", 4, 14, 10, 6, 10, 6},
                           Case{"2026-12-10 20:45:00", "2026-12-10 23:50:00", 4, 23, 1, 1, 20, 5},
                           Case{"2026-12-10 20:55:00", "2026-12-11 00:00:00", 3, 0, 24, 6, 20, 1},
                           Case{"2026-12-30 22:30:00", "2026-12-31 01:30:00", 3, 1, 23, 3, 22, 4}}) {
    SCOPED_TRACE(each.now);
    CustomBattleReserveTimeService times(InJapan(each.now));
    EXPECT_EQ(times.BattleStartUnixTime(), InJapan(each.earliest));
    EXPECT_EQ(times.Dates().size(), each.days);
    EXPECT_EQ(times.ActiveHours().front(), each.firstHour);
    EXPECT_EQ(std::ssize(times.ActiveHours()), each.hours);
    EXPECT_EQ(std::ssize(times.ActiveMinutes()), each.minutes);

    // The last day ends early instead: for 10:35 it offers hours up to 10, and in that hour the
    // minutes 00 to 30.
    times.UpdateDate(static_cast<int>(each.days) - 1);
    times.UpdateHour(each.lastHour);
    EXPECT_EQ(times.ActiveHours().back(), each.lastHour);
    EXPECT_EQ(std::ssize(times.ActiveMinutes()), each.lastMinutes);

    // Hour 0 exists on the last day but mostly not on the first, so going back to the first day
    // must not keep a start before the earliest one.
    times.UpdateHour(0);
    times.UpdateDate(0);  // which begins later
    EXPECT_GE(times.BattleStartUnixTime(), InJapan(each.earliest));
    // This index is one past the last day, and the first day stays selected.
    times.UpdateDate(static_cast<int>(each.days));
    EXPECT_EQ(times.DateIndex(), 0);
  }
}

TEST_F(CustomBattles, TheFormKeepsItsRules) {
  // The user's cost is cut down to a full ten and kept between 80 and 200: 175 gives 170, 50 gives
  // 80 and 250 gives 200.
  for (const auto& [userCost, cost] :
       {std::pair(200, 200), std::pair(175, 170), std::pair(50, 80), std::pair(250, 200)})
    EXPECT_EQ(CustomBattleInput(userCost, {}).MaxDeckCost, cost);

  CustomBattleInput form(200, {{"1", "a"}, {"2", "b"}});
  ASSERT_EQ(form.BoardList.size(), 1u);
  EXPECT_NE(form.GetInvalidReasons(0), std::nullopt);
  form.Name = "杯", form.HashTag = "#杯", form.BetBattleCoin = 1;
  // The bet is 1 coin, so the same form is refused with 0 and accepted with 1.
  EXPECT_NE(form.GetInvalidReasons(0), std::nullopt);
  EXPECT_EQ(form.GetInvalidReasons(1), std::nullopt);

  form.SetEntryDuration(60);
  form.DeckKind = DeckKind::CUP;
  // A reservation turns CUP into NORMAL and shows 30 minutes for the entries. The chosen 60
  // minutes are kept behind it and return once the reservation is switched off.
  form.SetReservation(true);
  EXPECT_EQ(form.DeckKind, DeckKind::NORMAL);
  EXPECT_EQ(form.EntryDuration(), 30);
  form.SetReservation(false);
  EXPECT_EQ(form.EntryDuration(), 60);
  form.CheckChoosableDeckKind({});
  EXPECT_EQ(form.DeckKind, DeckKind::NORMAL);

  CustomBattleInput search;
  search.SetMinCurrentUser(50);
  // A maximum below the minimum pulls the minimum down with it: 50 becomes 10, and below 190
  // becomes 150.
  search.SetMaxCurrentUser(10);
  EXPECT_EQ(search.MinUserNum, 10);
  search.SetMinDeckCost(190);
  search.SetMaxDeckCost(150);
  EXPECT_EQ(search.MinDeckCost, 150);
}

TEST_F(CustomBattles, ASeasonsDecksAreNotPlayedBeyondItsEnd) {
  CustomBattleInput form(200, {});
  // This comes before the deck kind is set, because switching to a reservation can change the
  // kind.
  form.SetReservation(true);
  form.DeckKind = DeckKind::CLASS_MATCH;
  const double now = InJapan("2026-12-30 12:00:00");
  // The limit is 21:00 on 31 December: one second earlier is still allowed. A NORMAL deck is not
  // bound by it, even with the start left on 1 January.
  for (const auto& [start, isTooLate] :
       {std::pair("2026-12-31 20:59:59", false), std::pair("2026-12-31 21:00:00", true),
        std::pair("2027-01-01 09:00:00", true)}) {
    form.BattleFromTime = InJapan(start);
    EXPECT_EQ(form.OverlapReservationWithMaintenance(now), isTooLate) << start;
  }
  form.DeckKind = DeckKind::NORMAL;
  EXPECT_FALSE(form.OverlapReservationWithMaintenance(now));
}

TEST_F(CustomBattles, ReservationsKnowWhatIsSoonAndWhatOverlaps) {
  const double now = 1000 * HOUR;
  // Battle 1 opens its entries in two hours and is still in its reservation term. Battle 2 opened
  // them a minute ago, so it alone is in its entry term, and it no longer counts once its own id
  // is passed as the one to leave out.
  const auto reserved = Reserved({Battle("1", now + 2 * HOUR), Battle("2", now - MINUTE)}, now);
  EXPECT_FALSE(reserved.IsMaxReservations());
  EXPECT_TRUE(reserved.AlreadyReservedWithReservationTerm(*reserved.Reservations()[0]));
  EXPECT_FALSE(reserved.AlreadyReservedWithReservationTerm(*reserved.Reservations()[1]));
  EXPECT_TRUE(reserved.UnjoinEntryTermReservationExists(""));
  EXPECT_FALSE(reserved.UnjoinEntryTermReservationExists("2"));

  // The first begins its battles in exactly 150 minutes.
  const auto* soon = reserved.FindReservationStartWithin150Minutes("2", now);
  ASSERT_TRUE(soon);
  EXPECT_EQ(soon->Id, "1");
  // One millisecond earlier the distance is just over 150 minutes. Battle 2 would begin sooner, in
  // 29 minutes, but its id is left out.
  EXPECT_FALSE(reserved.FindReservationStartWithin150Minutes("2", now - 1));

  // Battle 3 opens its entries at now + 3.5 hours, the moment when the battles of 1 end, and
  // touching is enough to overlap. Battle 2 ends after 89 minutes and is not in the way, so
  // leaving out 1 finds nothing.
  const CustomBattleAreaModel next(JsonNode::Parse(Battle("3", now + 3.5 * HOUR)), {MetaCardModel::Generator(), now});
  const auto* other = reserved.OverlapReservation("3", *next.ScheduleList);
  ASSERT_TRUE(other);
  EXPECT_EQ(other->Id, "1");
  EXPECT_FALSE(reserved.OverlapReservation("1", *next.ScheduleList));

  // One without battles is neither soon nor in the way.
  const auto empty = Reserved({R"({"custom_battle_id": "4"})"}, now);
  EXPECT_FALSE(empty.FindReservationStartWithin150Minutes("", now));
  EXPECT_FALSE(empty.OverlapReservation("", *next.ScheduleList));
}

TEST_F(CustomBattles, TheSharePageIsToldTheRulesThatThereAre) {
  const RewardReader reader{MetaCardModel::Generator(), 0};
  const CustomBattleAreaModel plain(Json(R"({"custom_battle_id": "7", "bet_battle_coin": 0})"), reader);
  const JsonNode less = CustomBattleShareService::CreateShareContext(plain);
  EXPECT_EQ(less["bet_type"].Value(), "フリー");
  for (const char* key : {"password", "battle_count", "cost", "deck_type"}) EXPECT_FALSE(less.Has(key)) << key;

  // No bet is given here, and that is not the same as a bet of 0: the page says coins, not free.
  // The two deck types share one text.
  const CustomBattleAreaModel strict(
      Json(R"({"password": "secret", "battle_cnt_limit": 5, "deck_cost": 150, "need_deck_type_combination": true,
               "need_deck_type_control": true})"),
      reader);
  const JsonNode more = CustomBattleShareService::CreateShareContext(strict);
  EXPECT_EQ(more["bet_type"].Value(), "コイン");
  EXPECT_EQ(more["deck_type"].Value(), "神/魔限定");
  EXPECT_EQ(more["battle_count"].Value(), "5");
  EXPECT_TRUE(more.Has("password"));
}

TEST_F(CustomBattles, AClimaxBattleIsOverWhateverItsScheduleSaysAndKeepsItsLength) {
  const JsonNode answer = Json("{\"custom_battle\": [" + Battle("1", 100 * HOUR) + ", null]}");
  // At 101 hours the schedule is in the middle of its battle term, from 100.5 to 101.5 hours, yet
  // the term reads RESULT. The null entry is dropped.
  const CustomBattleAchievementClimaxBattleListModel list(answer, {MetaCardModel::Generator(), 101 * HOUR});
  ASSERT_EQ(std::ssize(list.ClimaxBattles), 1);
  EXPECT_EQ(list.ClimaxBattles[0]->CurrentScheduleTerm(), BattleScheduleTerm::RESULT);
  EXPECT_EQ(list.ClimaxBattles[0]->BattleDurationMin(), 60);
}

}  // namespace
}  // namespace game

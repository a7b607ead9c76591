/*
 * Checks how things that come again are given their dates, and how days are counted. Held turns
 * words such as "today+3" into moments of the current edition, and the store remembers from when
 * the editions count, so what is asked first decides the later answers in the same store.
 * InEdition and PageNow build on the same editions: one marks ids with them, the other shows or
 * hides parts of a page. The last tests look at days in several time zones and at when outdated
 * entries leave the store.
 */
#include "standin/terms.h"

#include <gtest/gtest.h>

#include "engine/base/number_text.h"
#include "standin/dates.h"
#include "tests/standin/requests.h"
#include "tests/temporary_directory.h"

namespace standin {
namespace {

struct TermsTest : testing::Test {
  // A fair of three days, each fortnight; what is in it says no dates of its own.
  JsonNode FairOn(double day) {
    const JsonNode fair =
        JsonNode::Parse(R"({"again": 14, "from_time": "today", "to_time": "today+3", "goods": [{}]})");
    return Held(store, today + day * DAY, fair);
  }
  // The end in days from today, so a second edition that ends three days after day 14 gives 17.
  double EndOn(double day) { return (ReadNumber<double>(FairOn(day)["to_time"].Value()) - today) / DAY; }

  TemporaryDirectory folder;
  Store store{folder / "world.sqlite"};
  const double today = Beginning(DateHere(1750000000000.0));
};

TEST_F(TermsTest, ADeadlineStaysAndTheThingComesAgain) {
  // The term is over on day 3, yet until day 14 the fair keeps that end. On day 800 the edition is
  // the one of day 57 * 14 = 798, which ends on 801.
  for (const auto& [day, end] : {std::pair{0.5, 3.0}, {2.9, 3}, {13.9, 3}, {14, 17}, {800, 801}}) {
    EXPECT_DOUBLE_EQ(EndOn(day), end) << day;
  }
}

TEST_F(TermsTest, WhatIsDoneInATermIsOpenInTheNext) {
  EXPECT_EQ(InEdition(FairOn(1), "7"), "7");  // as it was stored before there were editions
  EXPECT_EQ(InEdition(FairOn(13), "7"), "7");
  // Day 15 lies in edition 15 / 14 = 1, rounded down. Edition 0 adds nothing to the id.
  EXPECT_EQ(InEdition(FairOn(15), "7"), "7@1");
  EXPECT_EQ(InEdition(FairOn(15)["goods"][std::size_t{0}], "7"), "7");  // it has no term of its own
}

TEST_F(TermsTest, AClockThatWasAheadMovesNothing) {
  EXPECT_EQ(EndOn(0), 3);
  // Counted from day 0: 26 * 14 = 364, and 3 more. A new store that is first asked on day 365
  // gives 368, as the next test shows.
  EXPECT_EQ(EndOn(365), 367);
  EXPECT_EQ(EndOn(0), 3);
}

TEST_F(TermsTest, AWorldThatBeganInTheFutureHasItsTermsBeforeThatDay) {
  EXPECT_EQ(EndOn(365), 368);
  // Editions are counted backwards from day 365 and rounded down. Day 0 is 365 days earlier, which
  // is edition -27: it began on 365 - 378 = -13 and ended on -10. Day 1 is exactly 26 editions
  // back, so it begins a new one that ends on 4.
  for (const auto& [day, end] : {std::pair{0.0, -10.0}, {1, 4}, {20, 18}, {365, 368}})
    EXPECT_EQ(EndOn(day), end) << day;
  EXPECT_EQ(InEdition(FairOn(1), "7"), "7@-26");
}

TEST_F(TermsTest, APageTellsOfAThingInItsTermOnly) {
  const auto on = [this](double day) {
    return PageNow(
        store, today + day * DAY,
        R"(<p>1</p><section again="14" from_time="today+1" to_time="today+3"><p>{to}</p></section><p>2</p>)");
  };
  const auto until = [this](int day) {
    return DateHere(today + day * DAY).Format("'<p>1</p><p>'M'月'd'日</p><p>2</p>'");
  };
  // The end does not belong to the term: on day 3.0 it is over, and 801 is 57 * 14 + 3. On 14.9
  // the next one, from day 15, has not begun.
  for (const double day : {0.5, 3.0, 14.9, 801.0}) EXPECT_EQ(on(day), "<p>1</p><p>2</p>") << day;
  // The page names the last whole day, so an end at the beginning of day 3 reads as day 2.
  EXPECT_EQ(on(2.9), until(2));
  EXPECT_EQ(on(15), until(16));
}

TEST_F(TermsTest, WhatEndsWithItsTermDoesSoWhereClocksChange) {
  // The 28 days include the night that is an hour short. Adding 28 times 24 hours would end an
  // hour after midnight, and the two ends would differ.
  const InZone berlin("CET-1CEST,M3.5.0,M10.5.0/3");
  const double march = 1773600000000;  // two weeks before summer time
  const JsonNode fair = Held(store, march, JsonNode::Parse(R"({"again": 28, "to_time": "today+28"})"));
  EXPECT_EQ(ReadNumber<double>(fair["to_time"].Value()), Edition::Now(store, march, 28).end);
}

// In the second and third there are midnights that never come, and such as come twice.
TEST(Days, BeginOnceAndAreKnownWhereverTheyWereNoted) {
  for (const char* place : {"JST-9", "CST5CDT,M3.2.0/0,M11.1.0/1", "EET-2EEST,M3.5.0/0,M10.5.0/0", "IST-5:30", "HST10",
                            "NZST-12NZDT,M9.5.0,M4.1.0/3"}) {
    const InZone zone(place);
    const int first = DayOf(1750000000000.0);
    for (int day = first; day < first + 366; ++day) {
      const double begin = Beginning(day);
      EXPECT_EQ(DayOf(begin), day) << place;
      EXPECT_EQ(DayOf(begin - 1), day - 1) << place;
      // NotedDay takes a moment as well as the number of a day, and gives the same day for both.
      EXPECT_EQ(NotedDay(begin), day) << place;
      EXPECT_EQ(NotedDay(day), day);
    }
  }
}

TEST_F(TermsTest, WhatHasRunOutGoesOnlyAtTheStartAfterNext) {
  store.Put("tournament", "1", "kept", today + 2 * DAY);
  // The starts follow one another in the same store. On day 365 the entry is outdated for the
  // first time and stays; day 1 is before its end again, so day 3 counts as the first time once
  // more, and only day 4 removes it. One start with a wrong clock thus costs nothing.
  for (const auto& [day, isKept] : {std::pair{0, true}, {365, true}, {1, true}, {3, true}, {4, false}}) {
    store.ForgetOutdated(today + day * DAY);
    EXPECT_EQ(store.Get("tournament", "1").has_value(), isKept) << day;
  }
}

}  // namespace
}  // namespace standin

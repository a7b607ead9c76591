/*
 * Checks points in time: conversion from and to Unix milliseconds, calendar arithmetic, time
 * zones, the stored form, and reading and writing by pattern. Where the result could depend on the
 * zone of the process, a guard object sets TZ first and puts it back at the end of its scope.
 * Equality compares the date and time shown and not the kind, so tests that care about UTC or
 * local ask for the kind separately.
 */
#include "engine/base/date_time.h"

#include <gtest/gtest.h>
#include <stdlib.h>
#include <time.h>

#include <limits>

#include "engine/base/number_text.h"

namespace engine {
namespace {

// The device stands in this time zone while it lives.
class InTimeZone {
 public:
  explicit InTimeZone(const char* zone) {
    // Copied into a string at once, because setenv may invalidate the pointer that getenv gave.
    if (const char* before = getenv("TZ")) before_ = before;
    setenv("TZ", zone, 1);
    // The C library keeps the zone it has parsed, so a changed TZ is sure to count only after
    // tzset.
    tzset();
  }
  ~InTimeZone() {
    // A variable that was not set is removed again, since an empty TZ is not the same as none.
    before_ ? setenv("TZ", before_->c_str(), 1) : unsetenv("TZ");
    tzset();
  }

 private:
  std::optional<std::string> before_;
};

constexpr double NEW_YEAR2024 = 1704067200000;  // 00:00 UTC
constexpr auto LONG_FORM = "yyyy/MM/dd HH:mm:ss";

TEST(DateTime, ComesFromUnixTimeAndGoesBack) {
  // The last two values are the first and the last millisecond of the years 1 to 9999. The half
  // millisecond shows that fractions survive.
  for (double time : {0.0, NEW_YEAR2024, NEW_YEAR2024 + 0.5, -1.0, -62135596800000.0, 253402300799999.0})
    EXPECT_EQ(DateTime::FromUnixTime(time)->UnixTime(), time);
  // Times before 1970 round down to the earlier second; cutting towards zero would show 1970/01/01
  // 00:00:00.
  EXPECT_EQ(DateTime::FromUnixTime(-1)->Format(LONG_FORM), "1969/12/31 23:59:59");
  EXPECT_EQ(DateTime::FromUnixTime(-62135596800000.0), DateTime());
  // One millisecond beyond each end, then a huge number and NaN. NaN fails every ordered
  // comparison, so a range check must be written to refuse it too.
  for (double time : {-62135596800001.0, 253402300800000.0, 1e300, std::numeric_limits<double>::quiet_NaN()})
    EXPECT_FALSE(DateTime::FromUnixTime(time)) << time;
}

TEST(DateTime, KnowsTheCalendar) {
  DateTime leapDay(2024, 2, 29, 13, 4, 5);
  EXPECT_EQ(leapDay.DayOfWeek(), DayOfWeek::Thursday);
  EXPECT_EQ((leapDay + TimeSpan::FromDays(1)).Format("M/d"), "3/1");
  // 13:04:05 less 14 hours is 23:04:05 on the day before.
  EXPECT_EQ((leapDay - TimeSpan::FromHours(14)).Format("yyyyMMddHHmmss"), "20240228230405");
  EXPECT_EQ(leapDay.Date(), DateTime(2024, 2, 29));
  EXPECT_THROW(DateTime(2023, 2, 29), std::out_of_range);
  EXPECT_THROW(DateTime(2024, 1, 1, 24), std::out_of_range);
  EXPECT_THROW(DateTime() - TimeSpan{1}, std::out_of_range);

  // This is 93784999 ms: one day, two hours, three minutes, four seconds and 999 ms, which
  // Seconds() leaves out.
  TimeSpan span = *TimeSpan::FromMilliseconds(((26 * 60 + 3) * 60 + 4) * 1000.0 + 999);
  EXPECT_EQ(std::tuple(span.Days(), span.Hours(), span.Minutes(), span.Seconds()), std::tuple(1, 2, 3, 4));
  EXPECT_FALSE(TimeSpan::FromMilliseconds(1e16));
}

TEST(DateTime, ConvertsToTheZoneOfTheDevice) {
  DateTime utc = *DateTime::FromUnixTime(NEW_YEAR2024);
  {
    // The sign in a POSIX zone is reversed: JST-9 is nine hours ahead of UTC.
    InTimeZone zone("JST-9");
    EXPECT_EQ(utc.ToLocal().Format(LONG_FORM), "2024/01/01 09:00:00");
    // A time built from its parts has no zone of its own, and ToUtc takes it as local.
    EXPECT_EQ(DateTime(2024, 1, 1, 9).ToUtc().UnixTime(), NEW_YEAR2024);
  }
  // Five hours behind UTC, four in summer, which runs from the second Sunday in March to the first
  // in November.
  InTimeZone zone("EST5EDT,M3.2.0,M11.1.0");
  EXPECT_EQ(utc.ToLocal().Format(LONG_FORM), "2023/12/31 19:00:00");
  EXPECT_EQ(DateTime(2024, 7, 1).ToUtc(), DateTime(2024, 7, 1, 4));  // summer time
  // Converting a time that is already local changes nothing, otherwise another five hours would
  // go.
  EXPECT_EQ(utc.ToLocal().ToLocal(), utc.ToLocal());
  EXPECT_EQ(utc.ToLocal().ToUtc(), utc);
  // Five hours before the earliest time cannot be expressed, so the conversion stays at the limit
  // instead of throwing.
  EXPECT_EQ(DateTime().ToLocal(), DateTime());
  EXPECT_EQ(ManualClock(NEW_YEAR2024).LocalTime(), utc.ToLocal());
}

TEST(DateTime, IsStoredWithItsKind) {
  InTimeZone zone("XXX3:30");  // behind UTC
  // A plain time, one with a fraction of a second, a UTC time and a local one, so that each kind
  // passes through the stored text.
  for (DateTime time : {DateTime(2026, 1, 31, 12), DateTime(2026, 1, 31, 12) + TimeSpan{5'000'000},
                        *DateTime::FromUnixTime(NEW_YEAR2024 + 1), DateTime::FromUnixTime(NEW_YEAR2024)->ToLocal()}) {
    DateTime read;
    ReadStoredText(StoredText(time), read);
    EXPECT_EQ(read, time) << StoredText(time);
    EXPECT_EQ(read.GetKind(), time.GetKind()) << StoredText(time);
  }
  EXPECT_EQ(StoredText(DateTime::FromUnixTime(NEW_YEAR2024)->ToLocal()), "2023-12-31T20:30:00-03:30");
  DateTime read;
  EXPECT_THROW(ReadStoredText("soon", read), FormatError);
}

TEST(DateTime, ReadsUsualForms) {
  // A zone other than UTC would show at once if a text without an offset were converted.
  InTimeZone zone("EST5EDT,M3.2.0,M11.1.0");  // must not matter
  auto read = [](const char* text) {
    std::optional<DateTime> time = DateTime::Parse(text);
    if (!time) return std::string("nothing");
    return time->Format(LONG_FORM) + (time->GetKind() == DateTime::Kind::Utc ? " UTC" : "");
  };
  // A text with an offset or Z becomes UTC: 03:04:05+09:00 is 18:04:05 on the day before. One
  // without keeps its digits and is not marked as UTC. The last text is a valid form, but nine
  // hours earlier lies before the year 1.
  for (auto [text, expected] : std::initializer_list<std::pair<const char*, const char*>>{
           {"2024-01-02 03:04:05", "2024/01/02 03:04:05"},
           {"2024/1/2 3:04", "2024/01/02 03:04:00"},
           {" 2024-01-02 ", "2024/01/02 00:00:00"},
           {"12/18/2026 07:54:45", "2026/12/18 07:54:45"},
           {"2024-01-02 03:04:05+09:00", "2024/01/01 18:04:05 UTC"},
           {"2024-01-02+09:00", "2024/01/01 15:00:00 UTC"},
           {"2024-01-02T03:04:05.678Z", "2024/01/02 03:04:05 UTC"},
           {"2024-01-02 03:04 -03:30", "2024/01/02 06:34:00 UTC"},
           {"", "nothing"},
           {"+09:00", "nothing"},
           {"2024-01", "nothing"},
           {"2024-13-01", "nothing"},
           {"2024-02-30", "nothing"},
           {"2024-01/02", "nothing"},
           {"2024-01-02 25:00", "nothing"},
           {"2024-01-0203:04", "nothing"},
           {"2024-01-02 03:04:05 x", "nothing"},
           {"0001-01-01 00:00+09:00", "nothing"},
       })
    EXPECT_EQ(read(text), expected) << text;
  // LONG_FORM shows no fractions, so this is where a fraction is checked: .25 s is 250 ms.
  EXPECT_EQ(DateTime::Parse("1970-01-01T00:00:00.25Z")->UnixTime(), 250);
}

TEST(DateTime, ReadsAndWritesPatterns) {
  DateTime time(2024, 1, 2, 3, 4, 5);
  EXPECT_EQ(time.Format("yyyy/MM/dd\nHH:mm-"), "2024/01/02\n03:04-");
  // A single letter writes no leading zero, and quoted letters are copied as they are.
  EXPECT_EQ(time.Format("M/d H 'Mm'"), "1/2 3 Mm");
  EXPECT_THROW(time.Format("yyyy tt"), std::invalid_argument);

  EXPECT_EQ(DateTime::Parse("20240102030405", "yyyyMMddHHmmss"), time);
  EXPECT_EQ(DateTime::Parse("202401021200 +09:00", "yyyyMMddHHmm zzz"), DateTime(2024, 1, 2, 3));
  EXPECT_EQ(DateTime::Parse("2024-01-02 12:00 +09:00", "yyyy-MM-dd HH:mm K"), DateTime(2024, 1, 2, 3));
  EXPECT_EQ(DateTime::Parse("2024-01-02 12:00 Z", "yyyy-MM-dd HH:mm K")->GetKind(), DateTime::Kind::Utc);
  // A pattern need not hold a date for the time of day to be read.
  EXPECT_EQ(DateTime::Parse("12:5", "H:m")->Minute(), 5);
  // Reading by pattern is strict: MM wants two digits and yyyy four, separators must match, and
  // not even a space may follow.
  for (const char* text : {"", "2024/1/02", "2024/01/02 ", "2024-01-02", "2024/00/02", "24/01/02"})
    EXPECT_FALSE(DateTime::Parse(text, "yyyy/MM/dd")) << text;
}

}  // namespace
}  // namespace engine

/*
 * Holds the time, number, markup, character and cipher helpers to exact results at the edges of
 * their ranges. Times are doubles of milliseconds since 1970, and a negative end stands for no
 * time. The tests share fixed constants, so no result hangs on the real clock. One test changes
 * the time zone of the whole process and must put it back before others run.
 */
#include <gtest/gtest.h>

#include <cstdlib>
#include <ctime>

#include "engine/base/crash_report.h"
#include "engine/base/crypt.h"
#include "engine/base/log.h"
#include "engine/base/number_text.h"
#include "game/base/numbers/digits.h"
#include "game/base/text/aes_utils.h"
#include "game/base/text/char_utils.h"
#include "game/base/text/html_utils.h"
#include "game/base/time/date_time_utils.h"

namespace game {
namespace {

// Doubles let a case add 1e300 to a time without overflow and so reach the branches for times no
// calendar holds.
constexpr double SECOND = 1000, MINUTE = 60 * SECOND, HOUR = 60 * MINUTE, DAY = 24 * HOUR;
constexpr double NOW = 1704067200000;  // 2024-01-01 00:00 UTC, 09:00 in Japan

using Groups = std::vector<int>;

TEST(DateTimeUtils, TellsRemainingTime) {
  struct Case {
    double rest;
    const char *brief, *detailed;
  };
  // Units are cut, not rounded: 29 days 23 hours reads as 29 days. The brief form names only the
  // largest unit and below a minute gives the caller's "soon" text; the detailed one goes down to
  // seconds. Exactly 0 already counts as ended.
  for (auto [rest, brief, detailed] : {
           Case{30 * DAY, "あと30日以上", "あと30日以上"},
           Case{99 * DAY, "あと30日以上", "あと30日以上"},
           Case{29 * DAY + 23 * HOUR, "あと29日以上", "あと29日以上"},
           Case{2 * HOUR + 5 * MINUTE + 9 * SECOND, "あと2時間", "あと2時間5分9秒"},
           Case{7 * MINUTE, "あと7分", "あと7分0秒"},
           Case{45 * SECOND, "まもなく", "あと45秒"},
           Case{0, "終了", "終了"},
           Case{1e300, "エラー", "エラー"},
       }) {
    EXPECT_EQ(DateTimeUtils::RestTime(NOW, NOW + rest, false, "まもなく", "終了"), brief);
    EXPECT_EQ(DateTimeUtils::RestTime(NOW, NOW + rest, true, "まもなく", "終了"), detailed);
  }
  EXPECT_EQ(DateTimeUtils::RestTime(NOW, -1, false, "", "終了"), "");
  // HOUR - 1 is 59 minutes 59.999 seconds, so the fraction is dropped. Hours appear only when
  // there are some, and they run past 24 instead of turning into days.
  EXPECT_EQ(DateTimeUtils::Span(0, HOUR - 1), "59:59");
  EXPECT_EQ(DateTimeUtils::Span(0, 26 * HOUR + 3 * MINUTE + 4 * SECOND), "26:03:04");
  EXPECT_EQ(DateTimeUtils::Span(NOW, NOW), std::nullopt);
  EXPECT_EQ(DateTimeUtils::GetRestDaysString(0, 5 * DAY - 1), "04");
  EXPECT_EQ(DateTimeUtils::GetRestTime(0, 1e300).ticks, 0);
}

TEST(DateTimeUtils, TellsElapsedTime) {
  struct Case {
    double elapsed;
    const char* text;
  };
  // Here the units are rounded, with halves going to the even number: 90 minutes are 1.5 hours and
  // read as 2, yet 2.5 hours also read as 2. The unit is picked after rounding, so 59.5 minutes
  // become 60 and show as 1 hour.
  for (auto [elapsed, text] :
       {Case{0, ""}, Case{20 * SECOND, "直前"}, Case{30 * SECOND, "直前"}, Case{90 * SECOND, "2分前"},
        Case{59.5 * MINUTE, "1時間前"}, Case{HOUR, "1時間前"}, Case{90 * MINUTE, "2時間前"},
        Case{2.5 * HOUR, "2時間前"}, Case{35 * HOUR, "35時間前"}, Case{36 * HOUR, "2日前"}}) {
    EXPECT_EQ(DateTimeUtils::ViaTime(NOW, NOW - elapsed), text) << elapsed;
  }
}

TEST(DateTimeUtils, PeriodsLeaveTheirEndOut) {
  EXPECT_TRUE(DateTimeUtils::IsDuration(5, 5, 6));
  EXPECT_FALSE(DateTimeUtils::IsDuration(6, 5, 6));
  // An end of -1 leaves the period open, whereas an empty end text makes it false.
  EXPECT_TRUE(DateTimeUtils::IsDuration(6, 5, -1));
  // Texts are read as Japanese time, in which NOW is 09:00:00, so an end one second later still
  // includes it.
  EXPECT_TRUE(DateTimeUtils::IsDuration(NOW, "2024/01/01 09:00:00", "2024-01-01 09:00:01"));
  EXPECT_FALSE(DateTimeUtils::IsDuration(NOW, "2024/01/01 09:00:01", "2024/01/02"));
  EXPECT_FALSE(DateTimeUtils::IsDuration(NOW, "2024/01/01", ""));
  EXPECT_FALSE(DateTimeUtils::IsDuration(NOW, std::nullopt, "2024/01/02"));

  LogCapture log;
  // Reports outlive the call that made them, so old ones are dropped before counting.
  ClearCrashReports();
  EXPECT_THROW(DateTimeUtils::TryIsDuration(NOW, "2024/01/01", "soon"), FormatError);
  EXPECT_EQ(CrashReports().size(), 1);

  EXPECT_TRUE(DateTimeUtils::IsSoon(NOW, NOW + 5 * MINUTE - 1, 5));
  EXPECT_FALSE(DateTimeUtils::IsSoon(NOW, NOW + 5 * MINUTE, 5));
  EXPECT_FALSE(DateTimeUtils::IsSoon(NOW, -1, 5));
}

TEST(DateTimeUtils, KnowsTheDaysOfJapan) {
  EXPECT_EQ(DateTimeUtils::ToJapaneaseDateTime(NOW).Format("yyyy/MM/dd HH:mm"), "2024/01/01 09:00");
  // NOW is 09:00 in Japan, so midnight is 15 hours off; the day changes exactly there, not after
  // 24 hours.
  EXPECT_EQ(DateTimeUtils::GetViaDaysByJapan(NOW, NOW + 15 * HOUR - 1), 0);
  EXPECT_EQ(DateTimeUtils::GetViaDaysByJapan(NOW, NOW + 15 * HOUR), 1);
  EXPECT_EQ(DateTimeUtils::FromUnixTime(1e300), DateTimeUtils::INVALID_DATETIME);
}

TEST(DateTimeUtils, ShowsTheLastSecondOfAPeriodInDeviceTime) {
  const char* zone = std::getenv("TZ");
  // The value is copied, because setenv may invalidate the pointer that getenv returned.
  std::string before = zone ? zone : "";
  // POSIX zones count westward, so XST-3 lies three hours ahead of UTC and NOW becomes 03:00
  // there.
  setenv("TZ", "XST-3", 1);
  tzset();
  // The end is not part of the period, so the second before it is shown: 03:00:00 becomes
  // 02:59:59.
  EXPECT_EQ(DateTimeUtils::FromTo(NOW, NOW + DAY, DateTimeUtils::FORMAT_24_TIMES_LONG, " - "),
            "2024/01/01 03:00:00 - 2024/01/02 02:59:59");
  EXPECT_EQ(DateTimeUtils::CreateDurationText(NOW, "期間", "まで", -1000), "期間:2024/01/01 02:59:59まで");
  EXPECT_EQ(DateTimeUtils::CreateDurationText(-1, "期間", "まで"), "期間:無期限");
  // 20 and 21 hours after NOW are 23:00 and 00:00 in this zone, hence two dates, though UTC has
  // them on one.
  EXPECT_FALSE(DateTimeUtils::IsSameLocalDate(NOW + 20 * HOUR, NOW + 21 * HOUR));
  EXPECT_TRUE(DateTimeUtils::IsSameHour(NOW, NOW + HOUR - 1));
  // A variable that was unset is removed again, as an empty TZ is not the same as none.
  zone ? setenv("TZ", before.c_str(), 1) : unsetenv("TZ");
  tzset();
}

TEST(NumberUtils, GroupsFourDigits) {
  EXPECT_EQ(NumberUtils::ExtractDigits(0), Groups{0});
  // Groups run from the lowest: 12|0045|0000 gives 0, 45, 12, and only the highest group carries
  // the sign.
  EXPECT_EQ(NumberUtils::ExtractDigits(-1200450000), (Groups{0, 45, -12}));
  // Groups below the named unit become 0 but keep their places. A unit above the highest group
  // therefore leaves nothing but zeros.
  EXPECT_EQ(NumberUtils::TruncateDigits({1, 2, 3}, "億"), (Groups{0, 0, 3}));
  EXPECT_EQ(NumberUtils::TruncateDigits({1, 2}, "兆"), (Groups{0, 0}));
  EXPECT_EQ(NumberUtils::TruncateDigits({1, 2}, "円"), (Groups{1, 2}));
  EXPECT_TRUE(NumberUtils::IsGreaterThanDigit(10000, "万"));
  EXPECT_FALSE(NumberUtils::IsGreaterThanDigit(9999, "万"));
}

TEST(HtmlUtils, ColoursWords) {
  EXPECT_EQ(HtmlUtils::Gold(1234567), "<font color=#965000>1234567</font>");
  EXPECT_EQ(HtmlUtils::RoyalMedal_Canvas(3, true), "<color=#b03024>ロイヤルメダル × 3 </color>");
  EXPECT_EQ(HtmlUtils::CardName(std::nullopt), "");
  EXPECT_EQ(HtmlUtils::ReplaceHtmlTextForRichText(HtmlUtils::CardName("{0}")), "<color=#b8006a>{0}</color>");
  // Only tags of the given colour go, each with its own end tag; the end tag of the other colour
  // has to stay.
  EXPECT_EQ(HtmlUtils::DeleteFontTag("a<font color=#1>b</font><font color=#2>c</font>", "#1"),
            "ab<font color=#2>c</font>");
}

TEST(CharUtils, KnowsFullWidthCharacters) {
  EXPECT_TRUE(CharUtils::IsNumber(U'５', false));
  EXPECT_FALSE(CharUtils::IsNumber(U'５', true));
  EXPECT_TRUE(CharUtils::IsAlphabet(U'ｚ', false));
  EXPECT_FALSE(CharUtils::IsAlphabet(U'_', false));
  EXPECT_FLOAT_EQ(CharUtils::GetTextWidth("AB-あ"), 5.8f);
}

TEST(AESUtils, PayloadsComeBack) {
  const std::string key = "0123456789abcdef", text = "日本語 and more";
  std::string enciphered = AESUtils::ToZipAndEncode(text, key);
  // The same text and key give a different result each time, so enciphered texts cannot be
  // compared to find equal contents.
  EXPECT_NE(enciphered, AESUtils::ToZipAndEncode(text, key));
  EXPECT_EQ(AESUtils::ToDecodeAndUnzip(enciphered, key), text);
  EXPECT_EQ(AESUtils::ToDecodeAndUnzip(AESUtils::ToZipAndEncode("", key), key), "");
  // Data that deciphers well but was never compressed yields an empty text, not an exception.
  EXPECT_EQ(AESUtils::ToDecodeAndUnzip(ToHex(AESUtils::ToEncodeMessagePack("not compressed", key)), key), "");

  std::string bytes(10240, '\0');
  EXPECT_EQ(AESUtils::ToDecodeMessagePack(AESUtils::ToEncodeMessagePack(bytes, key), key), bytes);
  EXPECT_THROW(AESUtils::ToEncodeMessagePack("", key), std::invalid_argument);
  EXPECT_THROW(AESUtils::ToDecodeMessagePack("short", key), CryptError);
}

}  // namespace
}  // namespace game

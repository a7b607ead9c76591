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

constexpr double kSecond = 1000, kMinute = 60 * kSecond, kHour = 60 * kMinute, kDay = 24 * kHour;
constexpr double kNow = 1704067200000;  // 2024-01-01 00:00 UTC, 09:00 in Japan

using Groups = std::vector<int>;

TEST(DateTimeUtils, TellsRemainingTime) {
  struct Case {
    double rest;
    const char *brief, *detailed;
  };
  for (auto [rest, brief, detailed] : {
           Case{30 * kDay, "あと30日以上", "あと30日以上"},
           Case{99 * kDay, "あと30日以上", "あと30日以上"},
           Case{29 * kDay + 23 * kHour, "あと29日以上", "あと29日以上"},
           Case{2 * kHour + 5 * kMinute + 9 * kSecond, "あと2時間", "あと2時間5分9秒"},
           Case{7 * kMinute, "あと7分", "あと7分0秒"},
           Case{45 * kSecond, "まもなく", "あと45秒"},
           Case{0, "終了", "終了"},
           Case{1e300, "エラー", "エラー"},
       }) {
    EXPECT_EQ(DateTimeUtils::RestTime(kNow, kNow + rest, false, "まもなく", "終了"), brief);
    EXPECT_EQ(DateTimeUtils::RestTime(kNow, kNow + rest, true, "まもなく", "終了"), detailed);
  }
  EXPECT_EQ(DateTimeUtils::RestTime(kNow, -1, false, "", "終了"), "");
  EXPECT_EQ(DateTimeUtils::Span(0, kHour - 1), "59:59");
  EXPECT_EQ(DateTimeUtils::Span(0, 26 * kHour + 3 * kMinute + 4 * kSecond), "26:03:04");
  EXPECT_EQ(DateTimeUtils::Span(kNow, kNow), std::nullopt);
  EXPECT_EQ(DateTimeUtils::GetRestDaysString(0, 5 * kDay - 1), "04");
  EXPECT_EQ(DateTimeUtils::GetRestTime(0, 1e300).ticks, 0);
}

TEST(DateTimeUtils, TellsElapsedTime) {
  struct Case {
    double elapsed;
    const char* text;
  };
  for (auto [elapsed, text] :
       {Case{0, ""}, Case{20 * kSecond, "直前"}, Case{30 * kSecond, "直前"}, Case{90 * kSecond, "2分前"},
        Case{59.5 * kMinute, "1時間前"}, Case{kHour, "1時間前"}, Case{90 * kMinute, "2時間前"},
        Case{2.5 * kHour, "2時間前"}, Case{35 * kHour, "35時間前"}, Case{36 * kHour, "2日前"}}) {
    EXPECT_EQ(DateTimeUtils::ViaTime(kNow, kNow - elapsed), text) << elapsed;
  }
}

TEST(DateTimeUtils, PeriodsLeaveTheirEndOut) {
  EXPECT_TRUE(DateTimeUtils::IsDuration(5, 5, 6));
  EXPECT_FALSE(DateTimeUtils::IsDuration(6, 5, 6));
  EXPECT_TRUE(DateTimeUtils::IsDuration(6, 5, -1));
  EXPECT_TRUE(DateTimeUtils::IsDuration(kNow, "2024/01/01 09:00:00", "2024-01-01 09:00:01"));
  EXPECT_FALSE(DateTimeUtils::IsDuration(kNow, "2024/01/01 09:00:01", "2024/01/02"));
  EXPECT_FALSE(DateTimeUtils::IsDuration(kNow, "2024/01/01", ""));
  EXPECT_FALSE(DateTimeUtils::IsDuration(kNow, std::nullopt, "2024/01/02"));

  LogCapture log;
  ClearCrashReports();
  EXPECT_THROW(DateTimeUtils::TryIsDuration(kNow, "2024/01/01", "soon"), FormatError);
  EXPECT_EQ(CrashReports().size(), 1);

  EXPECT_TRUE(DateTimeUtils::IsSoon(kNow, kNow + 5 * kMinute - 1, 5));
  EXPECT_FALSE(DateTimeUtils::IsSoon(kNow, kNow + 5 * kMinute, 5));
  EXPECT_FALSE(DateTimeUtils::IsSoon(kNow, -1, 5));
}

TEST(DateTimeUtils, KnowsTheDaysOfJapan) {
  EXPECT_EQ(DateTimeUtils::ToJapaneaseDateTime(kNow).Format("yyyy/MM/dd HH:mm"), "2024/01/01 09:00");
  EXPECT_EQ(DateTimeUtils::GetViaDaysByJapan(kNow, kNow + 15 * kHour - 1), 0);
  EXPECT_EQ(DateTimeUtils::GetViaDaysByJapan(kNow, kNow + 15 * kHour), 1);
  EXPECT_EQ(DateTimeUtils::FromUnixTime(1e300), DateTimeUtils::INVALID_DATETIME);
}

TEST(DateTimeUtils, ShowsTheLastSecondOfAPeriodInDeviceTime) {
  const char* zone = std::getenv("TZ");
  std::string before = zone ? zone : "";
  setenv("TZ", "XST-3", 1);
  tzset();
  EXPECT_EQ(DateTimeUtils::FromTo(kNow, kNow + kDay, DateTimeUtils::FORMAT_24_TIMES_LONG, " - "),
            "2024/01/01 03:00:00 - 2024/01/02 02:59:59");
  EXPECT_EQ(DateTimeUtils::CreateDurationText(kNow, "期間", "まで", -1000), "期間:2024/01/01 02:59:59まで");
  EXPECT_EQ(DateTimeUtils::CreateDurationText(-1, "期間", "まで"), "期間:無期限");
  EXPECT_FALSE(DateTimeUtils::IsSameLocalDate(kNow + 20 * kHour, kNow + 21 * kHour));
  EXPECT_TRUE(DateTimeUtils::IsSameHour(kNow, kNow + kHour - 1));
  zone ? setenv("TZ", before.c_str(), 1) : unsetenv("TZ");
  tzset();
}

TEST(NumberUtils, GroupsFourDigits) {
  EXPECT_EQ(NumberUtils::ExtractDigits(0), Groups{0});
  EXPECT_EQ(NumberUtils::ExtractDigits(-1200450000), (Groups{0, 45, -12}));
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
  EXPECT_NE(enciphered, AESUtils::ToZipAndEncode(text, key));
  EXPECT_EQ(AESUtils::ToDecodeAndUnzip(enciphered, key), text);
  EXPECT_EQ(AESUtils::ToDecodeAndUnzip(AESUtils::ToZipAndEncode("", key), key), "");
  EXPECT_EQ(AESUtils::ToDecodeAndUnzip(ToHex(AESUtils::ToEncodeMessagePack("not compressed", key)), key), "");

  std::string bytes(10240, '\0');
  EXPECT_EQ(AESUtils::ToDecodeMessagePack(AESUtils::ToEncodeMessagePack(bytes, key), key), bytes);
  EXPECT_THROW(AESUtils::ToEncodeMessagePack("", key), std::invalid_argument);
  EXPECT_THROW(AESUtils::ToDecodeMessagePack("short", key), CryptError);
}

}  // namespace
}  // namespace game

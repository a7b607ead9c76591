// Times as the game tells them. Moments are Unix times in milliseconds; the game's calendar is that of Japan.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/date_time.h"
#include "game/base/names.h"
#include "game/base/time/session_period.h"

namespace game::DateTimeUtils {

inline constexpr std::string_view FORMAT_DAY = "yyyy/MM/dd";
inline constexpr std::string_view FORMAT_MM_DD_HH_MM_SS = "MM/dd HH:mm:ss";
inline constexpr std::string_view FORMAT_24_TIMES_SHORT = "yyyy/MM/dd HH:mm";
inline constexpr std::string_view FORMAT_24_TIMES_LONG = "yyyy/MM/dd HH:mm:ss";

inline constexpr DateTime INVALID_DATETIME;  // what a failed conversion gives

DateTime FromUnixTime(double milliseconds);         // Utc
DateTime ToJapaneaseDateTime(double milliseconds);  // what clocks in Japan show
inline double ToUnixTime(DateTime time) {
  return time.UnixTime();
}  // whatever its kind
inline double ToUtcUnixTime(DateTime time) {
  return time.ToUtc().UnixTime();
}

// `offset` is one such as "+09:00". 0 for an unreadable text.
double ToUtcUnixTimeFromString(std::string_view text, std::string_view offset);
// An unreadable text is reported and raises a FormatError.
double TryToUtcUnixTimeFromString(std::string_view text, std::string_view offset);
DateTime FromString(std::string_view text, std::string_view format);
double UnixTimeFromString(std::string_view text, std::string_view format);  // read in the device's time zone

std::string FormatFromUnixTime(double milliseconds, bool toLocal, std::string_view format);
std::string Format24LongFromUnixTime(double milliseconds, bool toLocal);
std::string Format24ShortFromUnixTime(double milliseconds, bool toLocal);
// In device time; the end, itself outside the period, is shown one second earlier, and a negative one not at all.
std::string FromTo(double from, double to, std::string_view format, std::string_view delimiter);

// [from, to); a negative end never comes.
constexpr bool IsDuration(double now, double from, double to) {
  return now >= from && now < EndOf(to);
}
// The same for texts in Japan time: a missing one is never, an unreadable one 1970.
bool IsDuration(double now, std::optional<std::string_view> from, std::optional<std::string_view> to);
// The same, but an unreadable text is reported and raises a FormatError.
bool TryIsDuration(double now, std::string_view from, std::string_view to);

bool IsSoon(double now, double target, int minutes);
bool IsSameLocalDate(double a, double b);
bool IsSameHour(double a, double b);

// How many midnights of Japan lie between the two.
int GetViaDaysByJapan(double from, double current);

int GetRestDays(double from, double to);
std::string GetRestDaysString(double from, double to);  // two digits at least
TimeSpan GetRestTime(double from, double to);           // in whole seconds

// "あと3日以上", "あと2時間"; with details "あと2時間5分9秒". `lastMinute` stands for less than a minute without
// details.
std::string RestTime(double from, double to, bool isDetailed, std::string_view lastMinute, std::string_view ended);
std::optional<std::string> Span(double from, double to);  // "59:59", "26:03:04"; nothing when it is over
std::string ViaTime(double now, double from);             // "3日前", "直前"

// "期間:2024/01/01 23:59:59まで" in device time; `correction` shifts the end that is shown.
std::string CreateDurationText(double to, std::string_view title, std::string_view ending, double correction = 0);

// True until that much time has passed from now.
std::function<bool()> GetTimer(TimeSpan span, const Clock& clock = SystemClock());

}  // namespace game::DateTimeUtils

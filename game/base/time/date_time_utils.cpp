/*
 * Converts between Unix milliseconds, DateTime values and text, and answers questions about
 * periods, remaining time and elapsed time. Text comes in through ReadTime, with a zone offset
 * appended, or through FromString, and goes out through FormatFromUnixTime. The plain conversions
 * answer bad input with 0 or INVALID_DATETIME, while those whose names begin with Try report it
 * and throw. Callers hand in the current time; GetTimer alone reads a clock.
 */
#include "game/base/time/date_time_utils.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <cstdlib>

#include "engine/base/number_text.h"
#include "game/base/crash_report.h"

namespace game {
namespace DateTimeUtils {
namespace {

constexpr std::string_view JAPAN = "+09:00";

std::optional<double> ReadTime(std::string_view text, std::string_view offset) {
  auto time = DateTime::Parse(std::string(text).append(offset));
  return time ? std::optional(ToUtcUnixTime(*time)) : std::nullopt;
}

DateTime ToLocal(double milliseconds) {
  return FromUnixTime(milliseconds).ToLocal();
}

// To the nearest whole number, halves to the even one.
long long Nearest(double value) {
  // llrint follows the current rounding mode, which is this one by default: 2.5 becomes 2, where
  // std::round would give 3.
  return std::llrint(value);
}

}  // namespace

DateTime FromUnixTime(double milliseconds) {
  return DateTime::FromUnixTime(milliseconds).value_or(INVALID_DATETIME);
}

// Shifts the UTC time by nine hours, so the result is for reading date and clock fields; as a
// moment it would be nine hours late.
DateTime ToJapaneaseDateTime(double milliseconds) {
  return FromUnixTime(milliseconds) + TimeSpan::FromHours(9);
}

double ToUtcUnixTimeFromString(std::string_view text, std::string_view offset) {
  // An empty text is settled beforehand, since otherwise the offset alone would go to the parser.
  return text.empty() ? 0 : ReadTime(text, offset).value_or(0);
}

double TryToUtcUnixTimeFromString(std::string_view text, std::string_view offset) {
  if (auto time = ReadTime(text, offset)) return *time;
  FormatError error("not a date and time: \"" + std::string(text) + "\"");
  CrashReportHelper::LogException(error);
  throw error;
}

DateTime FromString(std::string_view text, std::string_view format) {
  return DateTime::Parse(text, format).value_or(INVALID_DATETIME);
}

double UnixTimeFromString(std::string_view text, std::string_view format) {
  return ToUtcUnixTime(FromString(text, format));
}

std::string FormatFromUnixTime(double milliseconds, bool toLocal, std::string_view format) {
  return (toLocal ? ToLocal(milliseconds) : FromUnixTime(milliseconds)).Format(format);
}

std::string Format24LongFromUnixTime(double milliseconds, bool toLocal) {
  return FormatFromUnixTime(milliseconds, toLocal, FORMAT_24_TIMES_LONG);
}

std::string Format24ShortFromUnixTime(double milliseconds, bool toLocal) {
  return FormatFromUnixTime(milliseconds, toLocal, FORMAT_24_TIMES_SHORT);
}

std::string FromTo(double from, double to, std::string_view format, std::string_view delimiter) {
  // An end at midnight reads as 23:59:59 of the day before. With a negative end the delimiter
  // still stands, with nothing after it.
  const std::string end = to < 0 ? "" : FormatFromUnixTime(to - 1000, true, format);
  return FormatFromUnixTime(from, true, format).append(delimiter) + end;
}

bool IsDuration(double now, std::optional<std::string_view> from, std::optional<std::string_view> to) {
  // Since an unreadable text counts as 0, a bad beginning means "long since begun" and a bad end
  // means "already over".
  return from && to && IsDuration(now, ToUtcUnixTimeFromString(*from, JAPAN), ToUtcUnixTimeFromString(*to, JAPAN));
}

bool TryIsDuration(double now, std::string_view from, std::string_view to) {
  // Both texts are read before anything is compared, so a bad end is reported even if the period
  // has not begun.
  double begin = TryToUtcUnixTimeFromString(from, JAPAN), end = TryToUtcUnixTimeFromString(to, JAPAN);
  return now >= begin && now < end;
}

bool IsSoon(double now, double target, int minutes) {
  // The product is kept to 32 bits, and unsigned arithmetic makes its wrap-around well defined. Up
  // to 35791 minutes fit; 35792 would already come out negative.
  auto milliseconds = static_cast<std::int32_t>(static_cast<std::uint32_t>(minutes) * 60000u);
  // A target that has passed also counts as soon; one exactly `minutes` ahead does not yet.
  return target >= 0 && target - milliseconds < now;
}

bool IsSameLocalDate(double a, double b) {
  // Both moments must be convertible first, or two invalid ones would both become INVALID_DATETIME
  // and pass for the same day.
  return DateTime::FromUnixTime(a) && DateTime::FromUnixTime(b) && ToLocal(a).Date() == ToLocal(b).Date();
}

bool IsSameHour(double a, double b) {
  return IsSameLocalDate(a, b) && ToLocal(a).Hour() == ToLocal(b).Hour();
}

int GetViaDaysByJapan(double from, double current) {
  // Only the start is cut back to midnight: from 23:00 to 01:00 the next day is 25 hours after
  // that midnight, hence 1, although two hours have passed.
  return (ToJapaneaseDateTime(current) - ToJapaneaseDateTime(from).Date()).Days();
}

TimeSpan GetRestTime(double from, double to) {
  // A negative span, or one too long for a TimeSpan, becomes zero. The remainder is then cut off,
  // so 1999 ms count as one second.
  TimeSpan span = TimeSpan::FromMilliseconds(std::max(to - from, 0.0)).value_or(TimeSpan());
  return {span.ticks - span.ticks % TimeSpan::ticksPerSecond};
}

int GetRestDays(double from, double to) {
  return GetRestTime(from, to).Days();
}

std::string GetRestDaysString(double from, double to) {
  return NumberText(GetRestDays(from, to), 2);
}

std::string RestTime(double from, double to, bool isDetailed, std::string_view lastMinute, std::string_view ended) {
  if (to < 0) return "";
  if (to - from <= 0) return std::string(ended);
  auto span = TimeSpan::FromMilliseconds(to - from);
  if (!span) return "エラー";
  std::string seconds = NumberText(span->Seconds()) + "秒";
  std::string minutes = NumberText(span->Minutes()) + "分";
  // The largest unit decides the form. Days are capped at 30 and never detailed; below a second,
  // the detailed form still says "あと0秒".
  if (span->Days() >= 1) return "あと" + NumberText(std::min(span->Days(), 30)) + "日以上";
  if (span->Hours() >= 1) return "あと" + NumberText(span->Hours()) + "時間" + (isDetailed ? minutes + seconds : "");
  if (span->Minutes() >= 1) return "あと" + minutes + (isDetailed ? seconds : "");
  return isDetailed ? "あと" + seconds : std::string(lastMinute);
}

std::optional<std::string> Span(double from, double to) {
  if (to - from <= 0) return std::nullopt;
  TimeSpan span = GetRestTime(from, to);
  // Days are folded into the hours: 93784 seconds are 1 day, 2:03:04 and give "26:03:04".
  int hours = span.Days() * 24 + span.Hours();
  std::string text = NumberText(span.Minutes(), 2) + ":" + NumberText(span.Seconds(), 2);
  return hours < 1 ? text : NumberText(hours, 2) + ":" + text;
}

std::string ViaTime(double now, double from) {
  double elapsed = now - from;
  if (elapsed <= 0) return "";
  // Days are used once they round to 2, so 35 hours stay "35時間前" while 36 hours, exactly 1.5 days,
  // become "2日前".
  if (long long days = Nearest(elapsed / 86400000); days > 1) return NumberText(days) + "日前";
  if (elapsed / 3600000 > 1) return NumberText(Nearest(elapsed / 3600000)) + "時間前";
  long long minutes = Nearest(elapsed / 60000);
  // Anything from 59.5 minutes to a full hour rounds to 60 and is worded as one hour; up to 30
  // seconds round to 0.
  return minutes == 60 ? "1時間前" : minutes > 0 ? NumberText(minutes) + "分前" : "直前";
}

std::string CreateDurationText(double to, std::string_view title, std::string_view ending, double correction) {
  std::string text(title);
  // Tested before the correction is added, so that a shift cannot turn "no end" into a date.
  if (to < 0) return text + ":無期限";
  if (!text.empty()) text += ":";
  return (text + Format24LongFromUnixTime(to + correction, true)).append(ending);
}

std::function<bool()> GetTimer(TimeSpan span, const Clock& clock) {
  // The end is fixed now, but the clock is held by reference and has to outlive the returned
  // function.
  return [&clock, end = clock.UnixTime() + span.TotalMilliseconds()] { return clock.UnixTime() < end; };
}

}  // namespace DateTimeUtils

}  // namespace game

// Calendar dates, spans of time and clocks. The currency between all of them, the server included, is the Unix time in
// milliseconds, held in a double.
#pragma once

#include <compare>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

enum class DayOfWeek { Sunday, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday };

// Counted in ticks of 100 ns.
struct TimeSpan {
  static constexpr std::int64_t ticksPerMillisecond = 10'000;
  static constexpr std::int64_t ticksPerSecond = 1000 * ticksPerMillisecond;
  static constexpr std::int64_t ticksPerDay = 86'400 * ticksPerSecond;

  std::int64_t ticks = 0;

  static std::optional<TimeSpan> FromMilliseconds(double milliseconds);  // nothing when out of range
  static constexpr TimeSpan FromHours(int hours) { return {ticksPerSecond * 3600 * hours}; }
  static constexpr TimeSpan FromDays(int days) { return {ticksPerDay * days}; }

  // The span split up: Days() days, Hours() hours (0 to 23) and so on; a negative span has negative parts.
  constexpr int Days() const { return static_cast<int>(ticks / ticksPerDay); }
  constexpr int Hours() const { return static_cast<int>(ticks / (3600 * ticksPerSecond) % 24); }
  constexpr int Minutes() const { return static_cast<int>(ticks / (60 * ticksPerSecond) % 60); }
  constexpr int Seconds() const { return static_cast<int>(ticks / ticksPerSecond % 60); }
  constexpr double TotalMilliseconds() const { return static_cast<double>(ticks) / ticksPerMillisecond; }

  constexpr auto operator<=>(const TimeSpan&) const = default;
};

// A date with a time of day, from 0001-01-01 to 9999-12-31: what a calendar and a clock on the wall show. Its kind says
// whose clock; comparisons, differences and UnixTime ignore it.
class DateTime {
 public:
  enum class Kind : std::uint8_t { Unspecified, Utc, Local };  // Local: the time zone of the device

  constexpr DateTime() = default;  // 0001-01-01 00:00:00
  // A date or time that does not exist raises std::out_of_range.
  DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0, Kind kind = Kind::Unspecified);

  static constexpr DateTime FromTicks(std::int64_t ticks, Kind kind) {
    DateTime time;
    time.ticks_ = ticks;
    time.kind_ = kind;
    return time;
  }
  static std::optional<DateTime> FromUnixTime(double milliseconds);  // Utc; nothing when out of range
  double UnixTime() const;

  // Unspecified counts as Local. At the ends of the calendar the time stops.
  DateTime ToUtc() const;
  DateTime ToLocal() const;  // Unspecified counts as Utc

  int Year() const;
  int Month() const;
  int Day() const;
  engine::DayOfWeek DayOfWeek() const;
  int Hour() const;
  int Minute() const;
  int Second() const;
  DateTime Date() const;  // at 00:00

  // Ticks of 100 ns since 0001-01-01 00:00:00.
  constexpr std::int64_t Ticks() const { return ticks_; }
  constexpr Kind GetKind() const { return kind_; }

  // Beyond the calendar: std::out_of_range.
  friend DateTime operator+(DateTime time, TimeSpan span);
  friend DateTime operator-(DateTime time, TimeSpan span) { return time + TimeSpan{-span.ticks}; }
  friend constexpr TimeSpan operator-(DateTime a, DateTime b) { return {a.ticks_ - b.ticks_}; }
  friend constexpr bool operator==(DateTime a, DateTime b) { return a.ticks_ == b.ticks_; }
  friend constexpr auto operator<=>(DateTime a, DateTime b) { return a.ticks_ <=> b.ticks_; }

  // A pattern is made of yyyy, MM, dd, HH, mm, ss, the same with one letter (no zero in front), and characters that
  // stand for themselves; letters do so between apostrophes.
  std::string Format(std::string_view pattern) const;

  // Exactly in that form. The pattern may also hold zzz, an offset from UTC such as "+09:00", and K, which is "Z", such
  // an offset or nothing. A text with an offset gives Utc, one without Unspecified.
  static std::optional<DateTime> Parse(std::string_view text, std::string_view pattern);

  // In any usual form: year, month, day or month, day, year, with "-" or "/" between them; then, if any, a blank or
  // "T", hours and minutes, seconds and their fraction; then, if any, "Z" or an offset.
  static std::optional<DateTime> Parse(std::string_view text);

 private:
  std::int64_t ticks_ = 0;
  Kind kind_ = Kind::Unspecified;
};

// How snapshots hold a date: "2026-01-31T12:00:00.5+09:00", ending in "Z" for Utc and in nothing for Unspecified.
std::string StoredText(DateTime time);
void ReadStoredText(std::string_view text, DateTime& time);  // raises a FormatError

class Clock {
 public:
  virtual ~Clock() = default;
  virtual double UnixTime() const = 0;
  DateTime LocalTime() const;
};

// That of the device.
const Clock& SystemClock();

// Stands still until it is told to move.
class ManualClock : public Clock {
 public:
  explicit ManualClock(double unixTime = 0) : unixTime_(unixTime) {}
  double UnixTime() const override { return unixTime_; }
  void Set(double unixTime) { unixTime_ = unixTime; }
  void Advance(double milliseconds) { unixTime_ += milliseconds; }

 private:
  double unixTime_;
};

}  // namespace engine

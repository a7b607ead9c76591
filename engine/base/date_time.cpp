/*
 * Keeps a date as ticks of 100 ns since 0001-01-01 and derives the rest from that number: calendar
 * fields, Unix time, the device's local time and text. Both forms of Parse and the constructor
 * fill a Reading and hand it to Make, which checks that the date exists and turns it into ticks.
 * Format and the Parse with a pattern share NextPart and PartOf, so they take patterns apart
 * alike. The time zone comes from the C library; StoredText and ReadStoredText rely on it to carry
 * a local time as an instant.
 */
#include "engine/base/date_time.h"

#include <time.h>

#include <algorithm>
#include <chrono>
#include <cmath>
#include <stdexcept>

#include "engine/base/number_text.h"

namespace engine {
namespace {

using Kind = DateTime::Kind;

// Links the two ways of counting: ticks begin at 0001-01-01, the days of <chrono> and the seconds
// of time_t at 1970-01-01.
constexpr std::int64_t DAYS_BEFORE1970 = 719'162;
constexpr std::int64_t EPOCH = DAYS_BEFORE1970 * TimeSpan::ticksPerDay;
constexpr std::int64_t END_OF_CALENDAR = 3'652'059 * TimeSpan::ticksPerDay;  // 10000-01-01

// Whole milliseconds and their fraction apart, so that nothing of today's times is lost.
std::optional<std::int64_t> TicksOf(double milliseconds) {
  // Written with "!" so that NaN is refused too. 9.2e14 ms are 9.2e18 ticks, just below the limit
  // of int64.
  if (!(std::fabs(milliseconds) < 9.2e14)) return std::nullopt;
  // floor keeps the fraction from being negative: -0.25 ms is -1 whole and 0.75, which gives
  // -10,000 + 7,500 = -2,500 ticks.
  double whole = std::floor(milliseconds);
  return static_cast<std::int64_t>(whole) * TimeSpan::ticksPerMillisecond +
         std::llround((milliseconds - whole) * TimeSpan::ticksPerMillisecond);
}

std::chrono::year_month_day DateOf(DateTime time) {
  return std::chrono::sys_days(std::chrono::days(time.Ticks() / TimeSpan::ticksPerDay - DAYS_BEFORE1970));
}

// --- The time zone of the device

std::int64_t LocalMinusUtc(std::int64_t utcTicks) {
  time_t seconds = (utcTicks - EPOCH) / TimeSpan::ticksPerSecond;
  tm local{};
  // The offset is the one in force at that moment, summer time included. If the library cannot
  // tell, local time equals UTC.
  return localtime_r(&seconds, &local) ? local.tm_gmtoff * TimeSpan::ticksPerSecond : 0;
}

std::int64_t UtcOfLocal(DateTime local) {
  tm reading{};
  reading.tm_year = local.Year() - 1900;
  reading.tm_mon = local.Month() - 1;
  reading.tm_mday = local.Day();
  reading.tm_hour = local.Hour();
  reading.tm_min = local.Minute();
  reading.tm_sec = local.Second();
  // -1 leaves it to mktime to find out whether summer time is in force at this reading.
  reading.tm_isdst = -1;
  // tm ends at whole seconds, so the ticks below a second are added again.
  return EPOCH + mktime(&reading) * TimeSpan::ticksPerSecond + local.Ticks() % TimeSpan::ticksPerSecond;
}

// Near either end of the calendar the shift between zones can lead out of it; the time is then
// held at the first or the last tick.
DateTime WithinCalendar(std::int64_t ticks, Kind kind) {
  return DateTime::FromTicks(std::clamp<std::int64_t>(ticks, 0, END_OF_CALENDAR - 1), kind);
}

// --- Reading

struct Reading {
  // These defaults stay for fields that a pattern does not name: "HH:mm" gives a time on
  // 0001-01-01.
  int year = 1, month = 1, day = 1, hour = 0, minute = 0, second = 0;
  std::int64_t fraction = 0;  // of the second, in ticks
  std::optional<int> offset;  // minutes east of UTC
};

// An offset outweighs `kind`: the time is then converted and the result is Utc.
std::optional<DateTime> Make(const Reading& r, Kind kind = Kind::Unspecified) {
  std::chrono::year_month_day date(std::chrono::year(r.year), std::chrono::month(static_cast<unsigned>(r.month)),
                                   std::chrono::day(static_cast<unsigned>(r.day)));
  auto isBelow = [](int value, int limit) { return value >= 0 && value < limit; };
  if (!date.ok() || r.year < 1 || r.year > 9999) return std::nullopt;
  // A leap second, written as 60, is refused as well.
  if (!isBelow(r.hour, 24) || !isBelow(r.minute, 60) || !isBelow(r.second, 60)) return std::nullopt;

  // 12:00 at +09:00 is 720 - 540 = 180 minutes, that is 03:00 UTC. The result may be negative or
  // more than a day; the ticks then fall on a neighbouring date.
  std::int64_t minutes = r.hour * 60 + r.minute - r.offset.value_or(0);
  std::int64_t ticks =
      (std::chrono::sys_days(date).time_since_epoch().count() + DAYS_BEFORE1970) * TimeSpan::ticksPerDay +
      (minutes * 60 + r.second) * TimeSpan::ticksPerSecond + r.fraction;
  // The check of the year is not enough: 0001-01-01 00:00 at +09:00 lies before the calendar.
  if (ticks < 0 || ticks >= END_OF_CALENDAR) return std::nullopt;
  return DateTime::FromTicks(ticks, r.offset ? Kind::Utc : kind);
}

// Takes a text apart from the front.
class DateScanner {
 public:
  explicit DateScanner(std::string_view text) : text_(text) {}

  bool IsAtEnd() const { return text_.empty(); }

  bool Skip(char c) {
    if (!text_.starts_with(c)) return false;
    text_.remove_prefix(1);
    return true;
  }

  // When nothing but blanks is left, find_first_not_of returns npos and min takes the whole rest.
  void SkipBlanks() { text_.remove_prefix(std::min(text_.find_first_not_of(' '), text_.size())); }

  // How many digits there were, at most `most`.
  int Digits(int most, int& number) {
    int count = 0;
    // `number` becomes 0 even if no digit follows, so callers must go by the count that is
    // returned.
    for (number = 0; count < most && !text_.empty() && text_[0] >= '0' && text_[0] <= '9'; ++count) {
      number = number * 10 + (text_[0] - '0');
      text_.remove_prefix(1);
    }
    return count;
  }

  bool Offset(std::optional<int>& minutesEast) {
    // The sign is read before Skip takes it away. "-3:30" gives -(3 * 60 + 30) = -210.
    int sign = text_.starts_with('-') ? -1 : 1, hours = 0, minutes = 0;
    if (!Skip('+') && !Skip('-')) return false;
    if (Digits(2, hours) == 0 || !Skip(':') || Digits(2, minutes) != 2 || hours > 14 || minutes > 59) return false;
    minutesEast = sign * (hours * 60 + minutes);
    return true;
  }

  // "Z", an offset or nothing.
  bool Zone(std::optional<int>& minutesEast) {
    if (Skip('Z')) minutesEast = 0;
    // Without a sign nothing is consumed, and whatever stands there is left to the caller to
    // refuse.
    return minutesEast || (!text_.starts_with('+') && !text_.starts_with('-')) || Offset(minutesEast);
  }

 private:
  std::string_view text_;
};

// --- Patterns

struct PatternPart {
  char letter;  // 0: `literal` stands for itself
  int count;
  char literal;
};

// Takes the next part off the pattern.
PatternPart NextPart(std::string_view& pattern, bool& isQuoted) {
  // An apostrophe switches quoting on or off and yields no part itself; two in a row cancel each
  // other.
  while (pattern.starts_with('\'')) {
    isQuoted = !isQuoted;
    pattern.remove_prefix(1);
  }
  // A count of 0 tells Format and Parse that the pattern is finished.
  if (pattern.empty()) return {0, 0, 0};
  char c = pattern[0];
  bool isLetter = (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z');
  // A run of one letter is a single part: "yyyy-MM" gives 'y' four times, the literal '-', then
  // 'M' twice. Quoted characters come one by one.
  std::size_t count = isQuoted || !isLetter ? 1 : std::min(pattern.find_first_not_of(c), pattern.size());
  pattern.remove_prefix(count);
  return isQuoted || !isLetter ? PatternPart{0, 1, c} : PatternPart{c, static_cast<int>(count), 0};
}

[[noreturn]] void RefusePattern(std::string_view pattern) {
  throw std::invalid_argument("Not a pattern for dates: " + std::string(pattern));
}

// The part of a date that a letter stands for.
int* PartOf(Reading& reading, char letter) {
  // Format reads through this pointer and Parse writes through it. 'z' and 'K' are missing: Parse
  // deals with them before it asks, and Format refuses them.
  switch (letter) {
    case 'y':
      return &reading.year;
    case 'M':
      return &reading.month;
    case 'd':
      return &reading.day;
    case 'H':
      return &reading.hour;
    case 'm':
      return &reading.minute;
    case 's':
      return &reading.second;
    default:
      return nullptr;
  }
}

}  // namespace

std::optional<TimeSpan> TimeSpan::FromMilliseconds(double milliseconds) {
  std::optional<std::int64_t> ticks = TicksOf(milliseconds);
  return ticks ? std::optional(TimeSpan{*ticks}) : std::nullopt;
}

DateTime::DateTime(int year, int month, int day, int hour, int minute, int second, Kind kind) {
  std::optional<DateTime> time = Make({year, month, day, hour, minute, second, 0, {}}, kind);
  if (!time) throw std::out_of_range("There is no such date or time.");
  *this = *time;
}

std::optional<DateTime> DateTime::FromUnixTime(double milliseconds) {
  std::optional<std::int64_t> ticks = TicksOf(milliseconds);
  // Has to be tested before EPOCH is added, since 9.2e18 ticks plus EPOCH would overflow int64.
  if (!ticks || *ticks < -EPOCH || *ticks >= END_OF_CALENDAR - EPOCH) return std::nullopt;
  return FromTicks(EPOCH + *ticks, Kind::Utc);
}

double DateTime::UnixTime() const {
  // Today's ticks since 1970 are above 2^53 and would be rounded if they became a double at once;
  // whole milliseconds and their rest are exact when converted apart.
  std::int64_t ticks = ticks_ - EPOCH;
  return static_cast<double>(ticks / TimeSpan::ticksPerMillisecond) +
         static_cast<double>(ticks % TimeSpan::ticksPerMillisecond) / TimeSpan::ticksPerMillisecond;
}

DateTime DateTime::ToUtc() const {
  return kind_ == Kind::Utc ? *this : WithinCalendar(UtcOfLocal(*this), Kind::Utc);
}

DateTime DateTime::ToLocal() const {
  return kind_ == Kind::Local ? *this : WithinCalendar(ticks_ + LocalMinusUtc(ticks_), Kind::Local);
}

int DateTime::Year() const {
  return static_cast<int>(DateOf(*this).year());
}
int DateTime::Month() const {
  return static_cast<int>(static_cast<unsigned>(DateOf(*this).month()));
}
int DateTime::Day() const {
  return static_cast<int>(static_cast<unsigned>(DateOf(*this).day()));
}
int DateTime::Hour() const {
  return static_cast<int>(ticks_ / (3600 * TimeSpan::ticksPerSecond) % 24);
}
int DateTime::Minute() const {
  return static_cast<int>(ticks_ / (60 * TimeSpan::ticksPerSecond) % 60);
}
int DateTime::Second() const {
  return static_cast<int>(ticks_ / TimeSpan::ticksPerSecond % 60);
}

engine::DayOfWeek DateTime::DayOfWeek() const {
  // 1970-01-01 is day 719,162, and 719,163 % 7 = 4, a Thursday.
  return static_cast<engine::DayOfWeek>((ticks_ / TimeSpan::ticksPerDay + 1) % 7);  // 0001-01-01 was a Monday
}

DateTime DateTime::Date() const {
  return FromTicks(ticks_ - ticks_ % TimeSpan::ticksPerDay, kind_);
}

DateTime operator+(DateTime time, TimeSpan span) {
  std::int64_t ticks = 0;
  // The overflow has to be caught by itself, because a sum that wrapped round could look like a
  // valid date. Subtracting a span ends up here too, with its ticks negated.
  if (__builtin_add_overflow(time.ticks_, span.ticks, &ticks) || ticks < 0 || ticks >= END_OF_CALENDAR)
    throw std::out_of_range("The calendar ends before that date.");
  return DateTime::FromTicks(ticks, time.kind_);
}

std::string DateTime::Format(std::string_view pattern) const {
  Reading reading{Year(), Month(), Day(), Hour(), Minute(), Second(), 0, {}};
  std::string text;
  bool isQuoted = false;
  for (std::string_view rest = pattern;;) {
    PatternPart part = NextPart(rest, isQuoted);
    if (part.count == 0) return text;
    if (part.letter == 0) {
      text += part.literal;
      continue;
    }
    const int* number = PartOf(reading, part.letter);
    // Up to four 'y' and two of the other letters are accepted; more raise the same exception as
    // an unknown letter.
    if (!number || part.count > (part.letter == 'y' ? 4 : 2)) RefusePattern(pattern);
    text += NumberText(*number, part.count);
  }
}

std::optional<DateTime> DateTime::Parse(std::string_view text, std::string_view pattern) {
  Reading reading;
  DateScanner scanner(text);
  bool isQuoted = false;
  for (std::string_view rest = pattern;;) {
    PatternPart part = NextPart(rest, isQuoted);
    // Text left over behind the pattern makes the whole reading fail.
    if (part.count == 0) return scanner.IsAtEnd() ? Make(reading) : std::nullopt;
    if (part.letter == 0) {
      if (!scanner.Skip(part.literal)) return std::nullopt;
    } else if (part.letter == 'z' || part.letter == 'K') {
      if (!(part.letter == 'z' ? scanner.Offset(reading.offset) : scanner.Zone(reading.offset))) return std::nullopt;
    } else {
      int* number = PartOf(reading, part.letter);
      if (!number) RefusePattern(pattern);
      // "d" takes one or two digits, "dd" exactly two. As many as possible are taken: "Hmm" cannot
      // read "930", since H takes 93 and one digit is left for mm.
      int digits = scanner.Digits(std::max(part.count, 2), *number);
      if (digits < part.count) return std::nullopt;
    }
  }
}

std::optional<DateTime> DateTime::Parse(std::string_view text) {
  Reading r;
  DateScanner scanner(text);
  scanner.SkipBlanks();
  int first = 0, second = 0, third = 0;
  int digits = scanner.Digits(4, first);
  // The same separator is required at the second place, so "2026-01/31" is refused.
  char separator = scanner.Skip('-') ? '-' : '/';
  if (separator == '/' && !scanner.Skip('/')) return std::nullopt;
  if (scanner.Digits(2, second) == 0 || !scanner.Skip(separator)) return std::nullopt;
  // Four digits in front are a year; one or two are the month, as in "1/31/2026", and then the
  // year needs four digits.
  if (digits == 4) {
    if (scanner.Digits(2, third) == 0) return std::nullopt;
    r.year = first, r.month = second, r.day = third;
  } else {
    if (digits == 0 || digits > 2 || scanner.Digits(4, third) != 4) return std::nullopt;
    r.year = third, r.month = first, r.day = second;
  }

  bool isApart = scanner.Skip('T') || scanner.Skip(' ');
  scanner.SkipBlanks();
  if (scanner.Digits(2, r.hour) > 0) {
    // Digits directly behind the date, as in "2026-01-3112:00", are no time, and neither is an
    // hour without minutes.
    if (!isApart || !scanner.Skip(':') || scanner.Digits(2, r.minute) == 0) return std::nullopt;
    if (scanner.Skip(':') && scanner.Digits(2, r.second) == 0) return std::nullopt;
    if (scanner.Skip('.')) {
      int fraction = 0, count = scanner.Digits(7, fraction);
      if (count == 0) return std::nullopt;
      r.fraction = fraction;
      // Scales the digits to ticks: ".5" has a count of 1, and six times ten makes 5,000,000. An
      // eighth digit would stay unread and fail at the end.
      for (; count < 7; ++count) r.fraction *= 10;
    }
  }
  scanner.SkipBlanks();
  if (!scanner.Zone(r.offset)) return std::nullopt;
  scanner.SkipBlanks();
  return scanner.IsAtEnd() ? Make(r) : std::nullopt;
}

std::string StoredText(DateTime time) {
  std::string text = time.Format("yyyy-MM-dd'T'HH:mm:ss");
  std::int64_t fraction = time.Ticks() % TimeSpan::ticksPerSecond;
  if (fraction != 0) text += "." + NumberText(fraction, 7);
  if (time.GetKind() == DateTime::Kind::Utc) text += "Z";
  if (time.GetKind() != DateTime::Kind::Local) return text;
  // Local reading less UTC reading is the offset in force at this very time, not the one of today.
  std::int64_t minutes = (time - time.ToUtc()).ticks / TimeSpan::ticksPerSecond / 60;
  // The sign is written apart because -30 / 60 is 0 and would lose it: -30 minutes become
  // "-00:30".
  text += minutes < 0 ? "-" : "+";
  return text + NumberText(std::abs(minutes) / 60, 2) + ":" + NumberText(std::abs(minutes) % 60, 2);
}

void ReadStoredText(std::string_view text, DateTime& time) {
  std::optional<DateTime> read = DateTime::Parse(text);
  // `time` keeps its old value when this throws.
  if (!read) throw FormatError("'" + std::string(text) + "' is no date.");
  // Parse turns a time with an offset into Utc, so Utc without a final "Z" stands for a stored
  // Local time. The instant is kept, while the reading follows the zone of the device that loads
  // it.
  bool isLocal = read->GetKind() == DateTime::Kind::Utc && !text.ends_with('Z');
  time = isLocal ? read->ToLocal() : *read;
}

DateTime Clock::LocalTime() const {
  // A clock outside the calendar counts as 0001-01-01 instead of raising an error.
  return DateTime::FromUnixTime(UnixTime()).value_or(DateTime()).ToLocal();
}

const Clock& SystemClock() {
  // Built at the first call; the language sees to it that this happens once, even when several
  // threads come together.
  static const struct final : Clock {
    double UnixTime() const override {
      timespec now{};
      clock_gettime(CLOCK_REALTIME, &now);
      return static_cast<double>(now.tv_sec) * 1000 + static_cast<double>(now.tv_nsec / 1'000'000);
    }
  } clock;
  return clock;
}

}  // namespace engine

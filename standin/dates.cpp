/*
 * Counts days by the date that the local clocks show and keeps notes under such day numbers.
 * Moments become days through DayOf, and Beginning goes the other way. Notes in older forms are
 * brought into one form by NotesIn and their keys read by NotedDay, so NoteOf, WithNote and
 * NotedBefore compare plain day numbers.
 */
#include "standin/dates.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <map>

#include "engine/base/number_text.h"

namespace standin {
namespace {

constexpr double DAY = 86'400'000;

// Once only the last day was known: as a number, or with its note as {"day": DAY, ...}.
JsonNode NotesIn(const JsonNode& notes) {
  if (notes.Has("day")) return JsonNode::Object({{notes["day"].Value(), notes}});
  return notes && !notes.IsContainer() ? JsonNode::Object({{notes.Value(), 1}}) : notes;
}

int ItsDay(const JsonMember& note) {
  return NotedDay(ReadNumber<double>(note.Key()));
}

int CountDays(DateTime date) {
  return (date.Date() - DateTime(1970, 1, 1)).Days();
}

}  // namespace

DateTime DateHere(double now) {
  return DateTime::FromUnixTime(now).value().ToLocal();
}

int DayOf(double now) {
  return CountDays(DateHere(now));
}

// Where clocks change at midnight, it comes twice or not at all.
double Beginning(int day) {
  constexpr double HALF_AN_HOUR = 1'800'000;
  const DateTime midnight = DateTime(1970, 1, 1, 0, 0, 0, DateTime::Kind::Local) + TimeSpan::FromDays(day);
  // Begins two hours late and steps back while half an hour earlier is still that day. Usually
  // that takes four steps to 00:00; where clocks jump from 00:00 to 01:00, it stops at 01:00.
  double first = midnight.ToUtc().UnixTime() + 4 * HALF_AN_HOUR;
  while (DayOf(first - HALF_AN_HOUR) >= day) first -= HALF_AN_HOUR;
  return first;
}
double Beginning(DateTime date) {
  return Beginning(CountDays(date));
}

int NotedDay(double noted) {
  constexpr double END_OF_CALENDAR = 2'932'897, FARTHEST_EAST = 13.75 * 3'600'000;  // the farthest west: 10 hours
  // Smaller values are day numbers already. For a moment, midnight ten hours west of UTC comes to
  // 10 + 13.75 = 23.75 hours, still within its day, and 13.75 hours east to exactly 0.
  return static_cast<int>(noted < END_OF_CALENDAR ? noted : std::floor((noted + FARTHEST_EAST) / DAY));
}

JsonNode NoteOf(const JsonNode& notes, int day) {
  const JsonNode known = NotesIn(notes);
  for (const JsonMember& member : known.Members())
    if (ItsDay(member) == day) return member.value;
  return {};
}

JsonNode WithNote(const JsonNode& notes, int day, const JsonNode& note) {
  constexpr std::ptrdiff_t MOST = 100;
  // A multimap, since an older note may stand under a moment: two keys can mean one day, and both
  // are kept unless it is the day being noted.
  std::multimap<int, JsonMember> days;
  const JsonNode known = NotesIn(notes);
  for (const JsonMember& member : known.Members())
    if (ItsDay(member) != day) days.emplace(ItsDay(member), member);
  days.emplace(day, JsonMember{NumberText(day), note});
  while (std::distance(days.begin(), days.upper_bound(day)) > MOST) days.erase(days.begin());
  JsonNode kept = JsonNode::Object();
  for (const auto& [each, its] : days) kept.Set(its.Key(), its.value);
  return kept;
}

std::optional<int> NotedBefore(const JsonNode& notes, int day) {
  std::optional<int> last;
  const JsonNode known = NotesIn(notes);
  for (const JsonMember& member : known.Members())
    if (ItsDay(member) < day) last = std::max(last.value_or(ItsDay(member)), ItsDay(member));
  return last;
}

JsonNode WithDates(const JsonNode& node, double now) {
  constexpr std::string_view TODAY = "today";
  if (node.Kind() == JsonKind::String && node.Value().starts_with(TODAY)) {
    const std::string_view text = node.Value().substr(TODAY.size());
    // Rounded down, so "today-0.5" is -1 whole day and half a day after it: noon yesterday. Whole
    // days go through the calendar, so a clock change does not shift midnight.
    const double days = text.empty() ? 0 : ReadNumber<double>(text), whole = std::floor(days);
    return std::llround(Beginning(DayOf(now) + static_cast<int>(whole)) + (days - whole) * DAY);
  }
  if (!node.IsContainer()) return node;
  JsonNode copy = node.Kind() == JsonKind::Array ? JsonNode::Array() : JsonNode::Object();
  for (const JsonNode& item : node.Items()) copy.Add(WithDates(item, now));
  for (const JsonMember& member : node.Members()) copy.Set(member.Key(), WithDates(member.value, now));
  return copy;
}

}  // namespace standin

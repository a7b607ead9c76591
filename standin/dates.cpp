#include "standin/dates.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <map>

#include "engine/base/number_text.h"

namespace standin {
namespace {

std::string KeyOf(double day) {
  return NumberText(static_cast<std::int64_t>(day));
}

// Once only the last day was known: as a number, or with its note as {"day": DAY, ...}.
JsonNode DaysIn(const JsonNode& notes) {
  if (notes.Has("day")) return JsonNode::Object({{notes["day"].Value(), notes}});
  return notes && !notes.IsContainer() ? JsonNode::Object({{notes.Value(), 1}}) : notes;
}

}  // namespace

DateTime DateHere(double now) {
  return DateTime::FromUnixTime(now).value().ToLocal();
}

double Beginning(DateTime date) {
  return date.Date().ToUtc().UnixTime();
}

double DayBefore(double day) {
  return Beginning(DateHere(day - 1));
}

JsonNode NoteOf(const JsonNode& notes, double day) {
  return DaysIn(notes)[KeyOf(day)];
}

JsonNode WithNote(const JsonNode& notes, double day, const JsonNode& note) {
  constexpr std::ptrdiff_t MOST = 100;
  std::map<double, JsonNode> days;
  const JsonNode known = DaysIn(notes);
  for (const JsonMember& member : known.Members()) days[ReadNumber<double>(member.Key())] = member.value;
  days[day] = note;
  while (std::distance(days.begin(), days.upper_bound(day)) > MOST) days.erase(days.begin());
  JsonNode kept = JsonNode::Object();
  for (const auto& [each, its] : days) kept.Set(KeyOf(each), its);
  return kept;
}

std::optional<double> NotedBefore(const JsonNode& notes, double day) {
  std::optional<double> last;
  const JsonNode known = DaysIn(notes);
  for (const JsonMember& member : known.Members())
    if (const auto each = ReadNumber<double>(member.Key()); each < day) last = std::max(last.value_or(each), each);
  return last;
}

JsonNode WithDates(const JsonNode& node, double now) {
  constexpr std::string_view TODAY = "today";
  constexpr double DAY = 86'400'000;
  if (node.Kind() == JsonKind::String && node.Value().starts_with(TODAY)) {
    const std::string_view text = node.Value().substr(TODAY.size());
    const double days = text.empty() ? 0 : ReadNumber<double>(text), whole = std::floor(days);
    const DateTime date = DateHere(now) + TimeSpan::FromDays(static_cast<int>(whole));  // not all days are as long
    return std::llround(Beginning(date) + (days - whole) * DAY);
  }
  if (!node.IsContainer()) return node;
  JsonNode copy = node.Kind() == JsonKind::Array ? JsonNode::Array() : JsonNode::Object();
  for (const JsonNode& item : node.Items()) copy.Add(WithDates(item, now));
  for (const JsonMember& member : node.Members()) copy.Set(member.Key(), WithDates(member.value, now));
  return copy;
}

}  // namespace standin

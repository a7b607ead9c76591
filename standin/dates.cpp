#include "standin/dates.h"

#include <algorithm>
#include <cmath>
#include <ranges>
#include <vector>

#include "engine/base/number_text.h"

namespace standin {

DateTime DateHere(double now) {
  return DateTime::FromUnixTime(now).value().ToLocal();
}

double Beginning(DateTime date) {
  return date.Date().ToUtc().UnixTime();
}

JsonNode PastDays(const JsonNode& notes, double today) {
  constexpr std::ptrdiff_t MOST = 100;
  std::vector<JsonMember> past;
  for (const JsonMember& note : notes.Members())
    if (ReadNumber<double>(note.Key()) <= today) past.push_back(note);
  JsonNode kept = JsonNode::Object();
  for (const JsonMember& note : past | std::views::drop(std::max(std::ssize(past) - MOST, std::ptrdiff_t{0})))
    kept.Set(note.Key(), note.value);
  return kept;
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

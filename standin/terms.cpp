/*
 * Divides the days since the world's first day into numbered terms, and puts times in place of the
 * "today" dates in JSON and web pages. Held does this on a copy, which IsOpen, DropClosed and
 * InEdition then read. The public functions build a Calendar for each call, so nothing is shared
 * between calls but the first day in the store.
 */
#include "standin/terms.h"

#include <optional>

#include "engine/base/number_text.h"
#include "engine/base/regex.h"
#include "engine/base/text.h"
#include "standin/call.h"
#include "standin/dates.h"

namespace standin {
namespace {

constexpr int USUAL_DAYS = 28;

// It never moves, also where a clock has been ahead on that day, or is behind now: the terms before it have numbers,
// too.
int FirstDay(Store& store, double now) {
  // The first call writes the day, so even a question about dates can write to the store.
  if (const std::optional<std::string> known = store.Get("world", "first day"))
    return NotedDay(ReadNumber<double>(*known));
  store.Put("world", "first day", NumberText(DayOf(now)));
  return DayOf(now);
}

bool IsDate(const JsonNode& node) {
  return node.Kind() == JsonKind::String && node.Value().starts_with("today");
}

class Calendar {
 public:
  Calendar(Store& store, double now) : now_(now), first_(FirstDay(store, now)) {}

  Edition Present(int days) const {
    const int passed = DayOf(now_) - first_;
    // Rounds down, also below zero, where plain division would round towards it. With 14 days, 30
    // passed gives term 2, from day 28 up to 42; -1 and -14 both give term -1, and -15 gives -2.
    // The days must be above 0.
    const int number = (passed - (passed < 0 ? days - 1 : 0)) / days;
    const int begin = first_ + number * days;
    return {number, Beginning(begin), Beginning(begin + days)};
  }

  // The term is passed by value: a container with its own "again" changes it for what lies inside,
  // not for its neighbours.
  JsonNode Held(const JsonNode& node, Edition term) const {
    if (IsDate(node)) return WithDates(node, term.begin);
    if (!node.IsContainer()) return node;
    JsonNode copy = node.Kind() == JsonKind::Array ? JsonNode::Array() : JsonNode::Object();
    bool hasTerm = node.Has("again");
    // Read before the members, as dates may stand ahead of "again" in the file.
    if (hasTerm) term = Present(ReadNumber<int>(node["again"].Value()));
    for (const JsonNode& item : node.Items()) copy.Add(Held(item, term));
    for (const JsonMember& member : node.Members()) {
      if (member.Key() == "again") continue;
      hasTerm = hasTerm || IsDate(member.value);
      copy.Set(member.Key(), Held(member.value, term));
    }
    // Only "again" or a date directly among its members earns an object the number; dates deeper
    // down mark their own object.
    return hasTerm ? copy.Set("edition", term.number) : copy;
  }
  JsonNode Held(const JsonNode& node) const { return Held(node, Present(USUAL_DAYS)); }

 private:
  double now_;
  int first_;
};

}  // namespace

Edition Edition::Now(Store& store, double now, int days) {
  return Calendar(store, now).Present(days);
}
Edition Edition::Now(const Records& records, int days) {
  return Now(records.store, records.now, days);
}

JsonNode Held(Store& store, double now, const JsonNode& node) {
  return Calendar(store, now).Held(node);
}
JsonNode Held(const Records& records, const JsonNode& node) {
  return Held(records.store, records.now, node);
}

// A missing from_time counts as long past. The end itself is already closed, so one term stops
// just as the next begins.
bool IsOpen(const JsonNode& held, double now) {
  const auto time = [&](std::string_view key) { return TryReadNumber<double>(held[key].Value()).value_or(-1); };
  return time("from_time") <= now && (time("to_time") < 0 || now < time("to_time"));
}

void DropClosed(JsonNode list, double now) {
  // From the back, so that a removal does not shift those still to be looked at.
  for (std::size_t i = list.Count(); i-- > 0;)
    if (!IsOpen(list[i], now)) list.Remove(i);
}

std::string PageNow(Store& store, double now, std::string_view html) {
  // The match ends at the first closing tag, so sections cannot be nested; Singleline lets one run
  // over several lines.
  static const Regex section(R"(<section (.*?)>(.*?)</section>\n?)", RegexFlags::Singleline),
      member(R"re((\w+)="(.*?)")re");
  return section.Replace(html, [&](const RegexMatch& found) -> std::string {
    JsonNode term = JsonNode::Object();
    // The attributes become members, so Held treats them like those of any JSON object.
    for (const RegexMatch& one : member.Matches(found[1])) term.Set(one[1], one[2]);
    const JsonNode held = Held(store, now, term);
    if (!IsOpen(held, now)) return "";
    // The end is outside the term: one at midnight as the 8th begins shows the 7th.
    const DateTime last = DateHere(ReadNumber<double>(held["to_time"].Value()) - 1);
    return Replace(found[2], "{to}", last.Format("M'月'd'日'"));
  });
}

// Takes what Held has returned; a node without an edition keeps the plain id for good. Term -1
// gives "12@-1", apart from the first term's "12".
std::string InEdition(const JsonNode& held, std::string_view id) {
  const std::string_view edition = held["edition"].Value();
  return std::string(id) + (edition.empty() || edition == "0" ? "" : "@" + std::string(edition));
}

}  // namespace standin

// What a player is given for coming back, as "login_bonuses" of world/welcome.json says: each bonus once a day, those
// of a time of day only then, that for coming every day when its cycle is full, and one with "away" only to who has not
// been here for so many days.
#include <algorithm>

#include "engine/base/number_text.h"
#include "standin/dates.h"
#include "standin/features/features.h"
#include "standin/features/missions.h"
#include "standin/gifts.h"
#include "standin/terms.h"

namespace standin {
namespace {

std::int64_t Number(const JsonNode& node, std::int64_t absent = 0) {
  return TryReadNumber<std::int64_t>(node.Value()).value_or(absent);
}

bool IsItsTime(std::string_view bonus, int hour) {
  if (bonus == "morning_login_bonus") return hour < 12;
  if (bonus == "afternoon_login_bonus") return hour >= 12 && hour < 18;
  if (bonus == "night_login_bonus") return hour >= 18;
  return true;
}

JsonNode RowsOf(const Call& call, const JsonNode& bonus) {
  JsonNode rows = JsonNode::Array();
  for (const JsonNode& row : bonus["reward"].Items()) rows.Add(Described(call, row));
  return rows;
}

// Hands out the next row, unless today's was. A bonus that "repeats" begins anew after its last one.
JsonNode NextRow(Call& call, std::string_view name, const JsonNode& bonus, JsonNode record, int today) {
  JsonNode state = record.Has(name) ? record[name] : JsonNode::Object();
  const JsonNode rows = RowsOf(call, bonus);
  const auto count = static_cast<std::int64_t>(rows.Count());
  std::int64_t progress = Number(state["progress"], -1);
  JsonNode answer = bonus.Clone().Set("reward", rows);
  const bool isDue = IsItsTime(name, DateHere(call.now).Hour()) && !NoteOf(state["day"], today);
  if (isDue && progress + 1 >= count && bonus.Has("repeats")) progress = -1;
  if (isDue && progress + 1 < count) {
    ++progress;
    Give(call, rows[static_cast<std::size_t>(progress)]);
    answer.Set("dist_reward", progress);
    state.Set("day", WithNote(state["day"], today)).Set("progress", progress).Set("times", Number(state["times"]) + 1);
    record.Set(name, state);
  }
  if (progress > 0) answer.Remove("message");  // it greets him on the first day
  return answer.Set("progress", progress).Set("increase_login_count", Number(state["times"]));
}

// How many days in a row he has come by now. "every day" of the record tells it of each day.
struct DaysInARow {
  DaysInARow(JsonNode record, int today) {
    JsonNode known = record["every day"];
    if (known.Has("day")) known = JsonNode::Object({{known["day"].Value(), known["count"]}});  // once the last
    const std::int64_t before = Number(NoteOf(known, today));
    if (before == 0) lastTime = NotedBefore(known, today);
    count = std::max(before, Number(NoteOf(known, today - 1)) + 1);
    isNew = count != before;
    record.Set("every day", WithNote(known, today, count));
  }

  std::int64_t count;
  bool isNew;
  std::optional<int> lastTime;  // the day on which he came before, at his first look on this one
};

JsonNode EveryDay(Call& call, const JsonNode& bonus, const DaysInARow& days) {
  const std::int64_t cycle = std::max<std::int64_t>(Number(bonus["continuous_login_cycle"]), 1);
  if (days.isNew && days.count % cycle == 0) Give(call, bonus["reward"][std::size_t{0}]);
  return bonus.Clone()
      .Set("reward", RowsOf(call, bonus))
      .Set("continuous_login_count", days.count)
      .Set("remain", (cycle - days.count % cycle) % cycle);
}

// The day on which he came back after so many days, to which the bonus is tied.
std::optional<int> ReturnOf(JsonNode record, const DaysInARow& days, std::int64_t away, int today) {
  const auto areApart = [away](int one, int next) { return next - one >= away; };
  if (days.lastTime && areApart(*days.lastTime, today)) record.Set("returned", WithNote(record["returned"], today));
  std::optional<int> found;
  const auto before = [&](int day) { return NotedBefore(record["returned"], day); };
  for (std::optional<int> day = before(today + 1); day; day = before(*day)) {
    // Who was here on both days before has not been away: a clock that was ahead has noted that day.
    if (Number(NoteOf(record["every day"], *day)) > 2) continue;
    if (found && areApart(*day, *found)) break;
    found = day;
  }
  return found;
}

JsonNode LoginBonus(Call& call) {
  const JsonNode told = call.catalog.Json("welcome.json")["login_bonuses"], bonuses = Held(call, told);
  JsonNode record = call.Document("login bonuses"), answer = JsonNode::Object();
  const int today = DayOf(call.now);
  CountLogin(call);  // he may have played on past midnight
  const auto countOnce = [&](const char* deed) {
    if (CountToday(call, deed) == 0) CountMission(call, deed);
  };
  const DaysInARow days(record, today);
  const int hour = DateHere(call.now).Hour();
  countOnce("login");
  if (hour >= 5 && hour < 12) countOnce("morning_login");
  if (hour >= 18 || hour < 5) countOnce("night_login");
  for (const JsonMember& member : bonuses.Members()) {
    const std::string name(member.Key());
    if (name == "continuous_login_bonus") {
      answer.Set(name, EveryDay(call, member.value, days));
    } else if (name == "sp_login_bonus") {
      JsonNode specials = JsonNode::Array();
      DropClosed(member.value, call.now);
      for (const JsonNode& special : member.value.Items())
        specials.Add(NextRow(call, "special " + InEdition(special, special["id"].Value()), special, record, today));
      answer.Set(name, specials);
    } else if (member.value.Has("away")) {
      const std::optional<int> returned = ReturnOf(record, days, Number(member.value["away"]), today);
      const JsonNode bonus = returned ? WithDates(told[name], Beginning(*returned)) : JsonNode();
      if (bonus && IsOpen(bonus, call.now))
        answer.Set(name, NextRow(call, name + " " + NumberText(*returned), bonus, record, today));
    } else {
      answer.Set(name, NextRow(call, name, member.value, record, today));
    }
  }
  const JsonNode changes = call.Changes();
  for (const JsonMember& change : changes.Members()) answer.Set(change.Key(), change.value);
  return answer;
}

}  // namespace

void CountLogin(Call& call) {
  Player& me = call.Me();
  JsonNode logins = call.Document("logins");
  if (!logins.Has("days")) logins.Set("days", WithNote({}, DayOf(me.lastLogin)));  // once only the last was known
  if (!NoteOf(logins["days"], DayOf(call.now))) ++me.loginCount;
  logins.Set("days", WithNote(logins["days"], DayOf(call.now)));
  me.lastLogin = call.now;
}

void AddLoginBonusRoutes(Routes& routes) {
  routes["/member/loginbonus"] = {LoginBonus};
}

}  // namespace standin

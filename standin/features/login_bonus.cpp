// What a player is given for coming back, as "login_bonuses" of world/welcome.json says: each bonus once a day, those
// of a time of day only then, that for coming every day when its cycle is full, and one with "away" only to who has not
// been here for so many days.
#include <algorithm>
#include <cmath>

#include "engine/base/number_text.h"
#include "standin/dates.h"
#include "standin/features/features.h"
#include "standin/features/missions.h"
#include "standin/gifts.h"
#include "standin/terms.h"

namespace standin {
namespace {

constexpr double DAY = 86'400'000;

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
JsonNode NextRow(Call& call, std::string_view name, const JsonNode& bonus, JsonNode record, double today) {
  JsonNode state = record.Has(name) ? record[name] : JsonNode::Object();
  const JsonNode rows = RowsOf(call, bonus);
  const auto count = static_cast<std::int64_t>(rows.Count());
  std::int64_t progress = Number(state["progress"], -1);
  JsonNode answer = bonus.Clone().Set("reward", rows);
  const bool isDue =
      IsItsTime(name, DateHere(call.now).Hour()) && Number(state["day"]) != static_cast<std::int64_t>(today);
  if (isDue && progress + 1 >= count && bonus.Has("repeats")) progress = -1;
  if (isDue && progress + 1 < count) {
    ++progress;
    Give(call, rows[static_cast<std::size_t>(progress)]);
    answer.Set("dist_reward", progress);
    state.Set("day", static_cast<std::int64_t>(today))
        .Set("progress", progress)
        .Set("times", Number(state["times"]) + 1);
    record.Set(name, state);
  }
  if (progress > 0) answer.Remove("message");  // it greets him on the first day
  return answer.Set("progress", progress).Set("increase_login_count", Number(state["times"]));
}

JsonNode EveryDay(Call& call, const JsonNode& bonus, JsonNode record, double today) {
  const std::int64_t cycle = std::max<std::int64_t>(Number(bonus["continuous_login_cycle"]), 1);
  JsonNode known = record["every day"];
  if (known.Has("day")) known = JsonNode::Object({{known["day"].Value(), known["count"]}});  // once the last
  JsonNode counts = PastDays(known, today);
  std::int64_t count = 0, passed = 0;  // days since he came last; where clocks change, not all are as long
  for (const JsonMember& last : counts.Members()) {
    count = Number(last.value);
    passed = std::llround((today - ReadNumber<double>(last.Key())) / DAY);
  }
  if (count == 0 || passed > 0) {
    count = passed == 1 ? count + 1 : 1;
    if (count % cycle == 0) Give(call, bonus["reward"][std::size_t{0}]);
    record.Set("every day", counts.Set(NumberText(static_cast<std::int64_t>(today)), count));
  }
  return bonus.Clone()
      .Set("reward", RowsOf(call, bonus))
      .Set("continuous_login_count", count)
      .Set("remain", (cycle - count % cycle) % cycle);
}

// Its dates are told from the day on which he came back. Null: he has not been away, or that is over.
JsonNode ForReturn(const Call& call, std::string_view name, const JsonNode& bonus, JsonNode record, double today) {
  const double last = TryReadNumber<double>(record["last day"].Value()).value_or(today);
  if (std::llround((today - last) / DAY) >= Number(bonus["away"])) {
    record.Remove(name);
    record.Set("returned", static_cast<std::int64_t>(today));
  }
  if (!record.Has("returned")) return {};
  JsonNode begun = WithDates(bonus, ReadNumber<double>(record["returned"].Value()));
  return IsOpen(begun, call.now) ? begun : JsonNode();
}

JsonNode LoginBonus(Call& call) {
  const JsonNode told = call.catalog.Json("welcome.json")["login_bonuses"], bonuses = Held(call, told);
  JsonNode record = call.Document("login bonuses"), answer = JsonNode::Object();
  const double today = Beginning(DateHere(call.now));
  call.Me().CountLogin(call.now);  // he may have played on past midnight
  const auto countOnce = [&](const char* deed) {
    if (CountOf(call, deed, static_cast<std::int64_t>(today)) == 0) CountMission(call, deed);
  };
  const int hour = DateHere(call.now).Hour();
  countOnce("login");
  if (hour >= 5 && hour < 12) countOnce("morning_login");
  if (hour >= 18 || hour < 5) countOnce("night_login");
  for (const JsonMember& member : bonuses.Members()) {
    const std::string name(member.Key());
    if (name == "continuous_login_bonus") {
      answer.Set(name, EveryDay(call, member.value, record, today));
    } else if (name == "sp_login_bonus") {
      JsonNode specials = JsonNode::Array();
      DropClosed(member.value, call.now);
      for (const JsonNode& special : member.value.Items())
        specials.Add(NextRow(call, "special " + InEdition(special, special["id"].Value()), special, record, today));
      answer.Set(name, specials);
    } else if (member.value.Has("away")) {
      const JsonNode bonus = ForReturn(call, name, told[name], record, today);
      if (bonus != nullptr) answer.Set(name, NextRow(call, name, bonus, record, today));
    } else {
      answer.Set(name, NextRow(call, name, member.value, record, today));
    }
  }
  record.Set("last day", static_cast<std::int64_t>(today));
  const JsonNode changes = call.Changes();
  for (const JsonMember& change : changes.Members()) answer.Set(change.Key(), change.value);
  return answer;
}

}  // namespace

void AddLoginBonusRoutes(Routes& routes) {
  routes["/member/loginbonus"] = {LoginBonus};
}

}  // namespace standin

/*
 * Keeps the terms of an event in the order received and finds the one that fits a time, a kind or
 * a round. Nearly all searches run through FirstOf, forwards for the first match and backwards for
 * the last. They return pointers into schedules_, which is filled only in the constructor, so a
 * result is good as long as its list lives and is not assigned anew. Such a result can be handed
 * back to GetNext, GetFromTime or GetToTime to learn what follows it or how far its round reaches.
 */
#include "game/models/selection/battle_schedule.h"

#include <algorithm>
#include <cmath>

#include "engine/base/number_text.h"
#include "game/base/time/date_time_utils.h"
#include "game/base/time/session_period.h"
#include "game/definitions/app/app_model.h"

namespace game {
namespace {

using enum BattleScheduleTerm;
using Found = BattleScheduleListModel::Found;

// Taking the address of the element, not the iterator, lets forward and reverse searches return
// the same kind of pointer.
template <class Iterator, class Test>
Found FirstOf(Iterator begin, Iterator end, Test test) {
  const auto found = std::find_if(begin, end, test);
  return found == end ? nullptr : &*found;
}

int MinutesBetween(double from, double to) {
  // 90000 ms are 1.5 minutes and give 2; 150000 ms are 2.5 and also give 2.
  const double minutes = std::nearbyint((to - from) / 60000);  // halves go to the even neighbour
  // Casting a double that does not fit into an int is undefined, so huge spans become 0, and so
  // does NaN, which fails the comparison.
  return std::abs(minutes) < 2e9 ? static_cast<int>(minutes) : 0;
}

}  // namespace

// DurationMin is computed from FromTime and ToTime, so both must stay declared before it: members
// are initialised in the order of declaration.
BattleScheduleModel::BattleScheduleModel(const JsonNode& node)
    : Term(AppModel::ParseEnum(node, "term", UNKNOWN)),
      FromTime(AppModel::ParseJSONValue(node, "from_time", 0.0)),
      ToTime(AppModel::ParseJSONValue(node, "to_time", 0.0)),
      DurationMin(MinutesBetween(FromTime, ToTime)),
      Round(AppModel::ParseJSONValue(node, "round", 0)),
      BattleTermName(node["battle_term_name"].Value()) {}

bool BattleScheduleModel::IsInSession(double now) const {
  // The prefix is needed because the member of the same name hides the free function.
  return game::IsInSession(FromTime, ToTime, now);
}

SkarvelTerm BattleScheduleModel::ToSkarvelTerm() const {
  switch (Term) {
    case PREPARATION:
    case BATTLE:
    case TRUCE:
      // Only these three terms depend on the round; a round outside 1 to 3 has no counterpart.
      if (Round == 1) return SkarvelTerm::ROUND1;
      if (Round == 2) return SkarvelTerm::ROUND2;
      return Round == 3 ? SkarvelTerm::ROUND3 : SkarvelTerm::UNKNOWN;
    case TOTALIZATION:
      return SkarvelTerm::TOTALIZATION;
    case RESULT:
      return SkarvelTerm::RESULT;
    case QUALIFYING:
      return SkarvelTerm::QUALIFYING;
    default:
      return SkarvelTerm::UNKNOWN;
  }
}

std::string BattleScheduleModel::ToString() const {
  const auto time = [](double at) { return DateTimeUtils::FormatFromUnixTime(at, true, "yyyy/MM/dd HH:mm"); };
  const std::string round = ExistsRound() ? " Round " + NumberText(Round) + " " : "";
  return std::string(EnumName(Term)) + round + "\n" + time(FromTime) + " - " + time(ToTime);
}

BattleScheduleListModel::BattleScheduleListModel(const JsonNode& array) {
  for (const JsonNode& term : array.Items()) schedules_.emplace_back(term);
}

Found BattleScheduleListModel::First(BattleScheduleTerm term) const {
  return FirstOf(schedules_.begin(), schedules_.end(), [term](const auto& each) { return each.Term == term; });
}

Found BattleScheduleListModel::Last(BattleScheduleTerm term) const {
  return FirstOf(schedules_.rbegin(), schedules_.rend(), [term](const auto& each) { return each.Term == term; });
}

Found BattleScheduleListModel::GetNow(double now, bool lastIfExpired) const {
  // This covers only the time after the end. Before the first term or in a gap the result is still
  // null.
  if (lastIfExpired && IsExpired(now)) return GetLastSchedule();
  return FirstOf(schedules_.begin(), schedules_.end(), [now](const auto& each) { return each.IsInSession(now); });
}

Found BattleScheduleListModel::GetNext(Found current) const {
  // Written as i + 1 because size() - 1 would wrap around on an empty list. The last term, null
  // and a pointer from another list all end in null.
  for (std::size_t i = 0; i + 1 < schedules_.size(); ++i) {
    if (&schedules_[i] == current) return &schedules_[i + 1];
  }
  return nullptr;
}

Found BattleScheduleListModel::GetNextDayFirstBattleTerm(double now) const {
  const Found current = GetNow(now), first = GetFirstBattleTerm();
  if (!current || !first) return nullptr;
  // Days before the first battle are clamped to 0, the same number as its own day. The -1 keeps
  // them apart, so that during an earlier preparation the first battle itself counts as the next
  // one. Otherwise the day is that on which the current term began, not that of `now`.
  const int today = first->FromTime > current->FromTime ? -1 : GetViaDaysFromFirstBattleTerm(current->FromTime);
  // With battles on May 1, May 1 and May 2 and the first one running, today is 0: the second also
  // gives 0 and is passed over, the third gives 1 and is returned. If the current term is the
  // last, the range is empty and the result null.
  return FirstOf(current + 1, GetLastSchedule() + 1, [&](const BattleScheduleModel& each) {
    return each.Term == BATTLE && GetViaDaysFromFirstBattleTerm(each.FromTime) > today;
  });
}

bool BattleScheduleListModel::IsExpired(double now) const {
  // Only the last entry is looked at, which relies on the list being in order of time. EndOf is
  // used because a raw negative end would count as long past.
  return HasSchedules() && now >= EndOf(schedules_.back().ToTime);
}

bool BattleScheduleListModel::IsInTerm(double now, std::initializer_list<BattleScheduleTerm> exceptTerms) const {
  const Found current = GetNow(now);
  // A term whose kind could not be read counts as no term.
  return current && current->Term != UNKNOWN && std::ranges::count(exceptTerms, current->Term) == 0;
}

std::string BattleScheduleListModel::GetTermName(double now) const {
  const Found current = GetNow(now);
  if (current && current->Term == TRUCE) return "準備中";
  return current && current->Term == BATTLE ? current->BattleTermName : "開催期間";
}

double BattleScheduleListModel::TimeUntilFirstBattle(double now) const {
  const Found first = GetFirstBattleTerm();
  // Negative once the first battle has begun.
  return first ? first->FromTime - now : 0;
}

int BattleScheduleListModel::GetViaDaysFromFirstBattleTerm(double target) const {
  const Found first = GetFirstBattleTerm();
  return first ? std::max(DateTimeUtils::GetViaDaysByJapan(first->FromTime, target), 0) : 0;
}

double BattleScheduleListModel::GetFromTime(Found schedule) const {
  if (!schedule) return 0;
  // A term without a round matches nothing here and falls back to its own start. For the battle of
  // round 2, the result is the start of the first term listed with round 2, such as its
  // preparation.
  const auto isOfRound = [&](const auto& each) { return schedule->ExistsRound() && each.Round == schedule->Round; };
  const Found first = FirstOf(schedules_.begin(), schedules_.end(), isOfRound);
  return (first ? first : schedule)->FromTime;
}

double BattleScheduleListModel::GetToTime(Found schedule) const {
  if (!schedule) return 0;
  const auto isOfRound = [&](const auto& each) { return schedule->ExistsRound() && each.Round == schedule->Round; };
  // Searching from the back gives the last term of the round, whose end closes it.
  const Found last = FirstOf(schedules_.rbegin(), schedules_.rend(), isOfRound);
  return (last ? last : schedule)->ToTime;
}

bool BattleScheduleListModel::Overlap(const BattleScheduleListModel& other, BattleScheduleTerm fromFirstTerm,
                                      BattleScheduleTerm toLastTerm) const {
  const Found start = First(fromFirstTerm), end = Last(toLastTerm);
  const Found otherStart = other.First(fromFirstTerm), otherEnd = other.Last(toLastTerm);
  if (!start || !end || !otherStart || !otherEnd) return false;
  // The comparisons include equality: a stretch that ends at 1000 and one that starts at 1000
  // overlap. Gaps between terms inside a stretch are not taken out.
  return start->FromTime <= EndOf(otherEnd->ToTime) && EndOf(end->ToTime) >= otherStart->FromTime;
}

std::string BattleScheduleListModel::ToString() const {
  std::string text = "BattleScheduleListModel\n";
  for (const BattleScheduleModel& each : schedules_) text += each.ToString() + "\n";
  return text;
}

}  // namespace game

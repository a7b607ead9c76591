// The terms through which an event runs. Times are the server's Unix milliseconds.
#pragma once

#include <initializer_list>
#include <string>
#include <vector>

#include "engine/base/json.h"
#include "game/definitions/battles/battle_selection.h"

namespace game {

// How the championship sees a term.
NAMED_ENUM(SkarvelTerm, UNKNOWN = 0, QUALIFYING = 1, ROUND1 = 2, ROUND2 = 3, ROUND3 = 4, TOTALIZATION = 5, RESULT = 6);

struct BattleScheduleModel {
  BattleScheduleTerm Term;
  double FromTime, ToTime;  // both inside; a negative end never comes
  int DurationMin;
  int Round;  // 0: the event has no rounds
  std::string BattleTermName;

  explicit BattleScheduleModel(const JsonNode& node);

  bool IsInSession(double now) const;
  bool ExistsRound() const { return Round > 0; }
  bool IsTotalization() const { return Term == BattleScheduleTerm::TOTALIZATION; }
  SkarvelTerm ToSkarvelTerm() const;
  std::string ToString() const;
};

// In the server's order. What is found points into the list, and is null when there is none.
class BattleScheduleListModel {
 public:
  using Found = const BattleScheduleModel*;

  explicit BattleScheduleListModel(const JsonNode& array = {});

  const std::vector<BattleScheduleModel>& Schedules() const { return schedules_; }
  bool HasSchedules() const { return !schedules_.empty(); }
  Found GetFirstSchedule() const { return HasSchedules() ? &schedules_.front() : nullptr; }
  Found GetLastSchedule() const { return HasSchedules() ? &schedules_.back() : nullptr; }
  Found First(BattleScheduleTerm term) const;
  Found Last(BattleScheduleTerm term) const;
  Found GetFirstBattleTerm() const { return First(BattleScheduleTerm::BATTLE); }
  Found GetLastBattleTerm() const { return Last(BattleScheduleTerm::BATTLE); }

  Found GetNow(double now, bool lastIfExpired = false) const;  // where two terms meet, the earlier one
  Found GetNext(Found current) const;
  Found GetNextDayFirstBattleTerm(double now) const;  // days are those of Japan
  bool IsExpired(double now) const;
  bool IsInTerm(double now, std::initializer_list<BattleScheduleTerm> exceptTerms = {}) const;
  std::string GetTermName(double now) const;

  double TimeUntilFirstBattle(double now) const;  // 0 without a battle term
  int GetViaDaysFromFirstBattleTerm(double target) const;
  // Of the term's whole round.
  double GetFromTime(Found schedule) const;
  double GetToTime(Found schedule) const;
  // Whether the stretches between these two terms touch; not where a list lacks one of them.
  bool Overlap(const BattleScheduleListModel& other, BattleScheduleTerm fromFirstTerm,
               BattleScheduleTerm toLastTerm) const;
  std::string ToString() const;

 private:
  std::vector<BattleScheduleModel> schedules_;
};

}  // namespace game

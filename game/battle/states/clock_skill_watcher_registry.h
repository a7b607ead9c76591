// How many turns each clock skill has left.
//
// Lives as long as the battle; copies and snapshots keep all of it. An entry stays when its clock has ended.
#pragma once

#include <string>

#include "game/battle/fwd.h"
#include "game/battle/states/ordered_map.h"

namespace game {

class ClockSkillWatcherRegistry {
 public:
  // What other skills can make of a count. It may start higher, and end lower.
  static constexpr int MAX_DURATION = 9;
  static constexpr int MIN_DURATION = 1;

  // `watcher` counts for `clockDef`; both have one uqid. Raises an error for a definition without a clock.
  void Register(const SkillDefPtr& clockDef, const SkillDefPtr& watcher);

  // Of a composite skill that has no clock itself the watcher of a child; null when there is none.
  SkillDefPtr GetWatcher(const ISkillDef& clockDef) const;
  void Reset();  // forgets who watches whom

  // Of a clock skill or its watcher; 0 for any other skill.
  int GetDuration(const ISkillDef& skill) const;
  int GetInitialDuration(const ISkillDef& skill) const;

  void DecrementDuration(const ISkillDef& watcher);
  void AddDuration(const ISkillDef& watcher, int add);

  void Describe(Members& m);

 private:
  struct Clock {
    SkillDefPtr watcher;
    int duration = 0;
    int initial = 0;

    void Describe(Members& m);
  };

  OrderedMap<std::string, Clock> clocks_;
};

}  // namespace game

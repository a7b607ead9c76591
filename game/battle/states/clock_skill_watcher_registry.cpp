/*
 * Keeps a watcher and two counts, remaining and initial, under the UqId of each registered clock
 * skill. Register starts both counts from the skill's parameters; DecrementDuration and
 * AddDuration change only the remaining one. GetWatcher finds the watcher of a skill or, for a
 * composite one, of its children, and GetDuration goes through it to reach the count. Reset drops
 * the watchers but leaves the counts.
 */
#include "game/battle/states/clock_skill_watcher_registry.h"

#include <algorithm>
#include <cstdint>
#include <limits>
#include <stdexcept>

#include "engine/base/describe.h"
#include "game/battle/skills/clock_skill_def.h"
#include "game/battle/skills/skill_type_extention.h"
#include "game/battle/skills/skill_utils.h"
#include "game/definitions/skills/skill_param.h"

namespace game {

static int ReadDuration(const ISkillDef& definition) {
  constexpr int unlimited = std::numeric_limits<int>::max();
  // A missing clock type is an error, while a missing number means unlimited, held as the largest
  // int.
  if (SkillParamParser::ExtractJsonNode("clock.type", definition.Param) == nullptr)
    throw std::invalid_argument("there's not clock parameter.:" + definition.Param.Write());
  if (definition.Type == SkillType::BOUNCE) return SkillParamParser::Parse("clock.bounce", definition.Param, unlimited);
  if (IsChildReversalSkill(definition) || IsChildRedraw(definition.Type)) return unlimited;
  return SkillParamParser::Parse("clock.turn", definition.Param, unlimited);
}

void ClockSkillWatcherRegistry::Register(const SkillDefPtr& clockDef, const SkillDefPtr& watcher) {
  // Read before the entry is touched, so a throw leaves an earlier one intact. Registering again
  // restarts both counts.
  const int duration = ReadDuration(*clockDef);
  clocks_[clockDef->UqId] = {watcher, duration, duration};
}

SkillDefPtr ClockSkillWatcherRegistry::GetWatcher(const ISkillDef& clockDef) const {
  const Clock* own = clocks_.Find(clockDef.UqId);
  if (own && own->watcher) return own->watcher;

  // Of several children one that lives by a clock of its own.
  SkillDefList ofChildren;
  for (const auto& [uqId, clock, place] : clocks_) {
    // The prefix is a quick first test that would also take "s10" for "s1"; the trimmed comparison
    // decides.
    if (clock.watcher && uqId.starts_with(clockDef.UqId) &&
        SkillUtils::TrimCompositeSkillUqIDPostfix(uqId) == clockDef.UqId) {
      ofChildren.push_back(clock.watcher);
    }
  }
  // A single child is taken whatever its type. Of several, watchers for bounce, child reversal and
  // child redraw drop out, and if none is left the result is null.
  if (ofChildren.size() > 1) {
    std::erase_if(ofChildren, [](const SkillDefPtr& watcher) {
      return watcher->Type == SkillType::BOUNCE || IsChildReversalSkill(*watcher) || IsChildRedraw(watcher->Type);
    });
  }
  return ofChildren.empty() ? nullptr : ofChildren.front();
}

void ClockSkillWatcherRegistry::Reset() {
  std::vector<std::string> uqIds;
  for (const auto& [uqId, clock, place] : clocks_) uqIds.push_back(uqId);
  for (const std::string& uqId : uqIds) clocks_[uqId].watcher = nullptr;
}

int ClockSkillWatcherRegistry::GetDuration(const ISkillDef& skill) const {
  if (!dynamic_cast<const AbstractClockSkillDef*>(&skill)) return 0;
  // A watcher is looked up under its own UqId. Another clock skill goes through its watcher, and
  // without one it has 0 turns.
  const SkillDefPtr watcher = SkillUtils::IsClockWatcher(skill) ? nullptr : GetWatcher(skill);
  if (!watcher && !SkillUtils::IsClockWatcher(skill)) return 0;
  const Clock* clock = clocks_.Find(watcher ? watcher->UqId : skill.UqId);
  return clock ? clock->duration : 0;
}

int ClockSkillWatcherRegistry::GetInitialDuration(const ISkillDef& skill) const {
  const Clock* clock = clocks_.Find(skill.UqId);
  // A skill without an entry of its own falls back to what GetDuration finds through its watcher.
  return clock ? clock->initial : GetDuration(skill);
}

void ClockSkillWatcherRegistry::DecrementDuration(const ISkillDef& watcher) {
  if (Clock* clock = clocks_.Change(watcher.UqId)) --clock->duration;
}

void ClockSkillWatcherRegistry::AddDuration(const ISkillDef& watcher, int add) {
  Clock* clock = clocks_.Change(watcher.UqId);
  if (!clock) return;
  // In 64 bits, 2147483647 + 2 is 2147483649; as an int it would overflow before the clamp could
  // act.
  const std::int64_t sum = std::int64_t{clock->duration} + add;  // an unlimited count is the largest int
  clock->duration = static_cast<int>(std::clamp<std::int64_t>(sum, MIN_DURATION, MAX_DURATION));
}

void ClockSkillWatcherRegistry::Clock::Describe(Members& m) {
  m("Watcher", watcher)("Duration", duration)("Initial", initial);
}

void ClockSkillWatcherRegistry::Describe(Members& m) {
  m("Clocks", clocks_);
}

}  // namespace game

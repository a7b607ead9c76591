/*
 * Builds and searches the records kept of an action: changed clocks, generated skills, ice and
 * wedges. The searches walk the caller's list from the front and change nothing.
 */
#include "game/battle/states/action_infos.h"

#include <algorithm>

#include "engine/base/describe.h"
#include "game/battle/skills/skill.h"

namespace game {

// Equal values count as HASTE: 3 to 5 is DELAY, while 5 to 3 and 4 to 4 are both HASTE.
ChangedClock::ChangedClock(const Skill& targetSkill, int before, int after, int priority,
                           std::optional<game::Location> location)
    : Before(before),
      After(after),
      Priotity(priority),
      Type(before < after ? SkillType::DELAY : SkillType::HASTE),
      Location(location),
      UqId(targetSkill.UqId()) {}

bool ContainsGeneratedPrimarySkillByUqId(const std::vector<GenerativeInfo>& infos, std::string_view uqId) {
  // An empty id matches nothing, not even a generated skill whose own id is empty.
  return !uqId.empty() && std::ranges::any_of(infos, [&](const GenerativeInfo& info) {
    return info.GeneratedSkill_Primary && info.GeneratedSkill_Primary->UqId() == uqId;
  });
}

bool ContainsGeneratedPrimarySkillById(const std::vector<GenerativeInfo>& infos, std::string_view skillId) {
  return !skillId.empty() && std::ranges::any_of(infos, [&](const GenerativeInfo& info) {
    return info.GeneratedSkill_Primary && info.GeneratedSkill_Primary->Id() == skillId;
  });
}

const GenerativeInfo* GetGenerativeOrGeneratedChildrenInfo(const std::vector<GenerativeInfo>& infos,
                                                           const ISkillDef& skill) {
  const auto found = std::ranges::find_if(infos, [&](const GenerativeInfo& info) {
    // Compares the parents of both skills, so siblings under one parent match too; the first in
    // the list wins.
    return info.OriginalSkill && info.OriginalSkill->ParentSkillId() == skill.ParentSkillId;
  });
  // Points into infos, so it holds only until that vector is changed or destroyed; null when
  // nothing matches.
  return found == infos.end() ? nullptr : &*found;
}

void IceInfo::Describe(Members& m) {
  m("Location", Location)("Region", Region)("Time", Time);
}
void WedgeInfo::Describe(Members& m) {
  m("Region", Region)("Location", Location)("Thunderbolt", Thunderbolt);
}

}  // namespace game

/*
 * Holds at most one wedge for a cell, and beside the wedges two records: how many each skill has
 * used up, and what presentations have to show. Registering and consuming both write the shown
 * locations first and then change the wedges. Consumption is counted by how much the list of
 * wedges shrinks.
 */
#include "game/battle/states/wedge_registry.h"

#include <algorithm>

#include "engine/base/describe.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/states/skill_activity_registry.h"

namespace game {

WedgePresentationInfo& WedgeRegistry::GetLastPresentationInfo(WedgePresentationType type) {
  std::vector<WedgePresentationInfo>& infos = presentationInfos_.Write();
  // Only neighbours of the same type are merged, which keeps the order of events: two GENERATE
  // calls, a CONSUME and a GENERATE give three entries.
  if (infos.empty() || infos.back().Type != type) infos.push_back({type, {}});
  return infos.back();
}

void WedgeRegistry::RegisterWedge(const std::vector<Location>& targets, Region side, int thunderbolt) {
  if (targets.empty()) return;
  std::vector<Location>& shown = GetLastPresentationInfo(WedgePresentationType::GENERATE).Locations;
  shown.insert(shown.end(), targets.begin(), targets.end());
  std::vector<WedgeInfo>& wedges = wedgeInfos_.Write();
  for (Location location : targets) {
    // The search runs anew for each target, so a location named twice still gets one wedge.
    const auto known = std::ranges::find(wedges, location, &WedgeInfo::Location);
    if (known == wedges.end())
      wedges.push_back({side, location, thunderbolt});
    else if (known->Region != side)
      *known = {side, location, thunderbolt};
  }
}

void WedgeRegistry::ConsumeWedge(const SkillPtr& skill, const std::vector<Location>& targets) {
  if (targets.empty()) return;
  std::vector<Location>& shown = GetLastPresentationInfo(WedgePresentationType::CONSUME).Locations;
  shown.insert(shown.end(), targets.begin(), targets.end());
  const std::size_t before = wedgeInfos_->size();
  for (Location location : targets) RemoveWedge(location);
  // Targets without a wedge do not count: if three targets take the list from 5 wedges to 3, the
  // skill has consumed 2.
  const int consumed = static_cast<int>(before - wedgeInfos_->size());
  if (consumed == 0) return;
  std::vector<ConsumeWedgeInfo>& infos = consumeInfos_.Write();
  const auto known = std::ranges::find_if(
      infos, [&](const ConsumeWedgeInfo& info) { return SkillUtils::IsSameSkill(*info.Skill, *skill); });
  if (known == infos.end())
    infos.push_back({skill, consumed});
  else
    known->Count += consumed;
}

void WedgeRegistry::RemoveWedge(Location location) {
  // Looks before asking for write access, so a cell without a wedge leaves the list untouched.
  if (std::ranges::find(*wedgeInfos_, location, &WedgeInfo::Location) != wedgeInfos_->end())
    std::erase_if(wedgeInfos_.Write(), [&](const WedgeInfo& wedge) { return wedge.Location == location; });
}

std::vector<WedgeInfo> WedgeRegistry::GetWedgeInfos(Region side) const {
  std::vector<WedgeInfo> wedges = *wedgeInfos_;
  if (side != Region::BOTH) std::erase_if(wedges, [&](const WedgeInfo& wedge) { return wedge.Region != side; });
  return wedges;
}

int WedgeRegistry::GetConsumeInfo(const Skill& skill) const {
  for (const ConsumeWedgeInfo& info : *consumeInfos_) {
    // The first match is enough, because ConsumeWedge adds to an existing entry of the same skill.
    if (SkillUtils::IsSameSkill(*info.Skill, skill)) return info.Count;
  }
  return 0;
}

int WedgeRegistry::GetTotalConsumptionCount() const {
  int sum = 0;
  for (const ConsumeWedgeInfo& info : *consumeInfos_) sum += info.Count;
  return sum;
}

void WedgeRegistry::ClearConsumeInfos(const SkillActivityRegistry& activity) {
  if (consumeInfos_->empty()) return;
  // Entries of living keep skills survive, so their counts go on growing and stay part of the
  // total.
  std::erase_if(consumeInfos_.Write(),
                [&](const ConsumeWedgeInfo& info) { return !info.Skill->IsKeep() || activity.IsDead(*info.Skill); });
}

void WedgeRegistry::ConsumeWedgeInfo::Describe(Members& m) {
  m("Skill", Skill)("Count", Count);
}
void WedgeRegistry::Describe(Members& m) {
  m("WedgeInfos", wedgeInfos_)("ConsumeInfos", consumeInfos_);
}

}  // namespace game

// Wedges in empty cells: they hurt the other side in each turn of their own, and skills use them up.
//
// A wedge lives until a piece covers it or a skill uses it; copies and snapshots keep them all. What presentations have
// yet to show is in no snapshot and in no copy for trial placements.
#pragma once

#include <vector>

#include "engine/base/copy_on_write.h"
#include "game/battle/fwd.h"
#include "game/battle/states/action_infos.h"

namespace game {

enum class WedgePresentationType : int { GENERATE = 0, CONSUME = 1 };

// Wedges that came or went together.
struct WedgePresentationInfo {
  WedgePresentationType Type;
  std::vector<Location> Locations;
};

class WedgeRegistry {
 public:
  // Another side's wedge is taken over, one of the same side stays as it is.
  void RegisterWedge(const std::vector<Location>& targets, Region side, int thunderbolt);
  void ConsumeWedge(const SkillPtr& skill, const std::vector<Location>& targets);
  void RemoveWedge(Location location);  // a piece covers it

  const std::vector<WedgeInfo>& WedgeInfos() const { return *wedgeInfos_; }
  std::vector<WedgeInfo> GetWedgeInfos(Region side) const;  // BOTH: all

  // How many wedges a skill has used up: in this action, a living keep skill in all.
  int GetConsumeInfo(const Skill& skill) const;
  int GetTotalConsumptionCount() const;
  void ClearConsumeInfos(const SkillActivityRegistry& activity);  // an action begins

  const std::vector<WedgePresentationInfo>& PresentationInfos() const { return *presentationInfos_; }
  void ClearPresentationInfos() { presentationInfos_.Clear(); }

  void Describe(Members& m);

 private:
  struct ConsumeWedgeInfo {
    SkillPtr Skill;  // one for each uqid and slot
    int Count = 0;

    void Describe(Members& m);
  };

  WedgePresentationInfo& GetLastPresentationInfo(WedgePresentationType type);

  CopyOnWrite<std::vector<WedgeInfo>> wedgeInfos_;
  CopyOnWrite<std::vector<ConsumeWedgeInfo>> consumeInfos_;
  CopyOnWrite<std::vector<WedgePresentationInfo>> presentationInfos_;
};

}  // namespace game

// Which half of a twin skill is in play. Of a plain twin the player chooses it; the halves of an alternating one take
// turns by themselves.
//
// Lives as long as the battle; copies and snapshots keep all of it.
#pragma once

#include <string>
#include <string_view>
#include <utility>

#include "game/battle/fwd.h"
#include "game/battle/states/ordered_map.h"

namespace game {

struct AlternaSkillModel;
struct TwinSkillModel;

class TwinSkillSelectionRegistry {
 public:
  // By the uqid of the twin and the id of its half; an empty id takes the choice back.
  void RegisterSelectedTwinChild(std::string_view uqId, std::string_view childId);
  void RegisterSelectedTwinChild(const TwinSkillModel& twin, int child);  // 0: the first half
  void UnregisterSelectedTwinChild(std::string_view uqId) { selected_.Remove(uqId); }
  void RegisterTheOtherTwinChild(const TwinSkillModel& twin);

  std::string GetCurrentTwinChild(std::string_view uqId) const;            // its id, or empty
  const ISkillDef& GetCurrentTwinChild(const TwinSkillModel& twin) const;  // the first half when nothing is chosen
  bool IsSelectedTwinSecond(const ISkillDef& definition) const;            // of plain twins alone

  // Both return the uqid of the card and the id of the half: empty for a card without a plain twin.
  using Choice = std::pair<std::string, std::string>;
  Choice SelectChild(const BattleCard& card, int child);
  Choice SelectChildAtRandom(const BattleCard& card, const RandomSeed* seed);  // null: nobody has to choose alike

  void Describe(Members& m);

 private:
  OrderedMap<std::string, std::string> selected_;
};

// The half in play of a plain twin; any other definition is itself.
SkillDefPtr ToSelectedTwinChild(const SkillDefPtr& definition, const ModelVisitor& mVisitor);

// Both halves, or the definition when it has none; of a card those of its skill and of its combo skill.
SkillDefList ToTwinOrAlternaSkillChildren(const SkillDefPtr& definition, bool includeSelf = false);
SkillDefList ToTwinOrAlternaSkillChildren(const BattleCard& card);

// --- alternating twins
// Of one that changes with the turns the half for that turn; any other definition is itself.
SkillDefPtr ToExpectedAlternTurnSkillChild(const SkillDefPtr& definition, int turnCount);

// The new live skill of the half in play, which takes the twin's place: the null skill when it cannot be made. Any
// other skill, and a twin that cannot start, is itself.
SkillPtr ToTwinOrAlternaChildWithInvocation(const SkillPtr& skill, RoutingVisitor& routing, ModelVisitor& mVisitor,
                                            TurnStateMachine& machine);

}  // namespace game

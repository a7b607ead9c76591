// Desire skills: once their side has lost enough HP, they bring a second skill into play, their wish.
//
// Lives as long as the battle; copies and snapshots keep all of it.
#pragma once

#include <string>
#include <string_view>

#include "engine/base/copy_on_write.h"
#include "game/battle/fwd.h"
#include "game/battle/states/ordered_map.h"
#include "game/definitions/battles/board_location.h"

namespace game {

// Of one side.
class DesireService {
 public:
  void AddInvokedDesireSkill(const Skill& skill, Location location);  // nothing for other skills

  // The wishes that come true at this draw. None in a simulation.
  SkillList CreateAndRegisterAdditionalSkills(ModelVisitor& mVisitor, TurnStateMachine& machine);

  // The definitions that wait, and those whose wish has come true.
  struct Skills {
    SkillDefList Invoked;
    SkillDefList Expired;
  };
  Skills GetAllSkill(Region region) const;

  void Describe(Members& m);

 private:
  struct Waiting {
    SkillDefPtr skill;
    Location location;

    void Describe(Members& m);
  };

  CopyOnWrite<std::vector<Waiting>> invoked_;
  CopyOnWrite<SkillDefList> expired_;
};

std::string TrimDesireChildSkillUqIDPostfix(std::string_view uqId);
bool IsDesireChild(std::string_view uqId);
bool IsDesireChild(const ISkillDef& definition);
bool IsDesireSkill(const ISkillDef& definition);

// A wish is described without the words that it shares with its desire skill.
std::string FixDescriptionForDesireSkill(std::string_view childDescription);

}  // namespace game

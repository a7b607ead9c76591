// Traps that are set, fired or avoided, and penetrating skills.
//
// Both registries live as long as the battle; copies and snapshots keep all of them.
#pragma once

#include <string>
#include <string_view>

#include "game/battle/fwd.h"
#include "game/battle/skills/skill_words.h"
#include "game/battle/states/ordered_map.h"

namespace game {

// The state of each trap, by uqid. While a card's trap is set, its combo skill sleeps.
class TrapComboStatusManager {
 public:
  void Register(const Skill& primary);  // a new trap is set; a known one stays as it is
  void InvokeTrap(const Skill& skill);
  void AvoidTrap(const Skill& skill);
  void RepairTrap(const Skill& skill);

  TrapComboStatus GetComboStatus(std::string_view uqId) const;
  TrapComboStatus GetComboStatus(const ISkillDef& skill) const;
  bool IsActiveTrap(std::string_view uqId) const { return GetComboStatus(uqId) == TrapComboStatus::TRAPPING; }
  bool IsActiveTrap(const ISkillDef& skill) const { return GetComboStatus(skill) == TrapComboStatus::TRAPPING; }
  bool IsComboActive(const ISkillDef& skill) const { return !IsActiveTrap(skill); }

  void Describe(Members& m);

 private:
  void Set(const Skill& skill, TrapComboStatus status);

  OrderedMap<std::string, TrapComboStatus> trapStatus_;
};

// Counts the traps that a side had on the board when the turn began, or those of them that this action has avoided.
class TrapCounter {
 public:
  explicit TrapCounter(const JsonNode& param);
  int Count(Region skillRegion, const ModelVisitor& mVisitor) const;

 private:
  SkillTarget target_;
  bool isAvoid_;
};

// The penetrating skills in force.
class PenetrateRegistory {
 public:
  void Register(const SkillPtr& skill);       // nothing for a skill of another type
  void Update(const ModelVisitor& mVisitor);  // only living keep skills stay

  bool IsPenetrating(const SkillActivityRegistry& activity, Region side, Tribe placedCardTribe) const;
  static bool IsValidPenetrate(const Skill& skill, Tribe placedCardTribe);

  void Describe(Members& m);

 private:
  CopyOnWrite<SkillList> penetrates_;
};

}  // namespace game

// Which guards (protections, counters, heal traps) fire against the damage of one action, and which have fired. A step
// first offers the skills that wait at it, which are asked whether they can fire, and then fires them. Lives for one
// action.
#pragma once

#include <optional>
#include <vector>

#include "game/battle/damage/dmg_type.h"
#include "game/battle/fwd.h"
#include "game/battle/skills/anti_damage_interest.h"
#include "game/definitions/battles/sides.h"

namespace game {

struct Location;

// The guards that answer one damage. Of sets of flags, one in common with the skill is enough.
struct GuardFilter {
  static constexpr SkillCategory NormalAndTrap = static_cast<SkillCategory>(5);

  Region Side = Region::BOTH;
  AntiDamageInterest Interest = AntiDamageInterest::Any;
  AntiDamageTriggerType Trigger = AntiDamageTriggerType::Any;
  AntiDamageType SkillType = AntiDamageType::ANY;
  SkillCategory Category = SkillCategory::ANY;
  DamageElement Element = DmgType::UNKNOWN;  // skills offered against one element fire only against that one
};

class ProtectionCounterHelper {
 public:
  // A guard that was found able to fire.
  struct THVO {
    SkillPtr Skill;
    AntiDamageTriggerType Trigger;
    SkillCategory Category;
    AntiDamageInterest Interest;
    AntiDamageType SkillType;
    game::DamageElement DamageElement;

    bool IsMatch(const GuardFilter& filter) const;  // and of its element
    bool IsMatchOfAnyElement(const GuardFilter& filter) const;
  };

  // Keeps those of the skills that match and can fire now; false when there are none. `overrideInterest`: what they
  // then count as answering, in place of their own interest.
  bool RegisterInvokable(const GuardFilter& filter, const SkillList& skills, const RoutingVisitor& rVisitor,
                         const ModelVisitor& mVisitor, AntiDamageInterest overrideInterest = AntiDamageInterest::None);

  // Fires what was kept under this filter; traps die of it.
  void Invoke(const GuardFilter& filter, ModelVisitor& mVisitor, TurnStateMachine& stateMachine);

  std::vector<THVO> GetInvoked(const GuardFilter& filter) const;
  SkillList GetInvokedSkills(const GuardFilter& filter) const;  // a skill that was kept twice is there twice
  SkillList GetAllInvokedTraps() const;

  // --- A guard against several kinds of damage waits as one skill for each kind. Where one has fired, these count its
  // siblings among `targetSkills` (those that wait for `targetInterest`) as fired, too, and return them.
  SkillList RegisterSeparatedTrap(Region region, AntiDamageInterest interest, AntiDamageInterest targetInterest,
                                  const SkillList& targetSkills, DamageElement element);
  SkillList ForceInvokeSeparatedSkill(Region region, AntiDamageInterest interest, AntiDamageTriggerType trigger,
                                      SkillCategory category, AntiDamageInterest targetInterest,
                                      const SkillList& targetSkills, DamageElement element);

  // --- guards that the flip of their own piece triggers. All of them die at the end of the action.
  void RegisterFailedPieceTrap(Region region, const SkillList& skills, const RoutingVisitor& rVisitor,
                               const ModelVisitor& mVisitor);
  void RemovePieceTriggerSkills(ModelVisitor& mVisitor);
  bool HasPieceCounter(Location location, const SkillLocationRegistry& locations) const;  // one there has fired
  SkillList FailedPieceCounterProtections;                                                // flipped, but did not fire

  // --- skills in general
  static bool IsCounter(const Skill& skill);  // or a heal trap
  // The member of a counter's method group that gives a fixed amount; null for other skills.
  static const CalcMethod* ExtractFixedDamageCounterCalcMethod(const Skill& skill);

 private:
  bool CanInvoke(const THVO& guard, const RoutingVisitor& rVisitor, const ModelVisitor& mVisitor) const;
  void AddPieceCounters(const SkillList& skills);
  void AddFailed(const SkillList& skills);

  std::vector<THVO> invoked_;
  SkillList pieceTriggerSkills_;
  SkillList pieceCounters_;
};

}  // namespace game

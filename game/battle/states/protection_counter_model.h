// The guards in force on both sides: protections, counters, heal traps and brakes, with their values. Lives for the
// battle; a copy of the battle gets a copy.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/copy_on_write.h"
#include "engine/base/decimal.h"
#include "engine/base/describe.h"
#include "game/battle/fwd.h"
#include "game/battle/skills/anti_damage_interest.h"
#include "game/definitions/battles/sides.h"

namespace game {

// One guard against one kind of damage.
struct PCDO {
  SkillPtr Skill;
  AntiDamageInterest Type = AntiDamageInterest::None;  // a single one
  game::AntiDamageType AntiDamageType = game::AntiDamageType::NONE;
  Decimal Value;  // protection: what is left of the damage. Counter: the share that returns. Heal trap: the heal

  AntiDamageInterest SkillInterest = AntiDamageInterest::None;  // all that the skill answered when it was registered
  bool IsExtra = false;                                         // the fixed part of a counter

  // Whether the entry comes from such a registration of the skill.
  bool IsOf(const game::Skill& skill, AntiDamageInterest skillInterest, bool isExtra) const;

  bool operator==(const PCDO&) const = default;
  void Describe(Members& m);
};

// A guard against several kinds of damage, and the skills that took its place, one for each kind.
struct MultipleAntiDamageSkillInfo {
  SkillPtr Origin;
  SkillList Children;

  void Describe(Members& m);
};

class ProtectionCounterModel {
 public:
  // --- totals of a side against one interest. Frozen and avoided skills do not count, dead ones do until they are
  // removed. Protections multiply, all else adds up.
  Decimal GetTotalProtectionValue(Region region, const SkillActivityRegistry& activity, AntiDamageInterest type) const;
  Decimal GetTotalCounterValue(Region region, const SkillActivityRegistry& activity, AntiDamageInterest type) const;
  Decimal GetTotalCounterExtraValue(Region region, const SkillActivityRegistry& activity,
                                    AntiDamageInterest type) const;
  bool HasBrake(Region region, AntiDamageInterest interest, const SkillActivityRegistry& activity) const;

  // --- registering. Skills of other types are passed over, and so are those that are registered already.
  void AddProtectionToOpponent(const SkillPtr& skill, const Decimal& value);
  void AddCounterValue(const SkillPtr& skill, const Decimal& counterValue);
  void AddCounterExtra(const SkillPtr& skill, const Decimal& extraValue);
  void AddCounterHealToOppenet(const SkillPtr& skill, const Decimal& healValue);
  void AddCurseProtection(const SkillPtr& skill, ModelVisitor& mVisitor);
  void AddDragonScale(const SkillPtr& skill, ModelVisitor& mVisitor);
  void AddBrake(const SkillPtr& skill);

  // --- removing
  void ResetPhysicalCounter(Region region);
  void ResetSkillCounter(Region region);
  void ResetPoisonCounter(Region region);
  void UpdateProtectionCounterValue(const SkillActivityRegistry& activity);  // removes dead skills that are not marked
  void RegistAsLazyRemoving(const SkillPtr& skill);                          // marks it for the next DoLazyRemoving
  void DoLazyRemoving();
  void ForgetMarks() { marked_.clear(); }  // as a trial copy does

  // --- what a skill was first registered with, also after it has gone; 0 when it never was
  Decimal GetProtectionOrCounterValue(const Skill& skill) const;
  Decimal GetCounterExtra(const Skill& skill) const;

  std::vector<PCDO> GetCurseProtectionSkills(Region region) const;
  std::vector<std::string> GetBrakeTargetSkillUqIds(Region region, AntiDamageInterest interest) const;

  // --- guards that were split by interest; null for others
  void RegisterMultipleInterest(const SkillPtr& origin, const SkillList& children);
  // Valid until another guard is split.
  const MultipleAntiDamageSkillInfo* GetMultipleInterest(const Skill& origin) const;
  const MultipleAntiDamageSkillInfo* GetMultipleInterestFromChild(const Skill& child) const;

  // The skill id of a composite skill's child: its own for guards of one interest each, `id` for other effects.
  static std::string ToCompositeChildProtectionCounterId(std::string_view id, const SkillEffect* effect);

  void Describe(Members& m);

 private:
  struct Mark {
    SkillPtr Skill;
    AntiDamageInterest Interest = AntiDamageInterest::None;

    void Describe(Members& m);
  };

  Decimal GetValueInternal(Region region, AntiDamageType antiDamageType, AntiDamageInterest type, bool isExtra,
                           const SkillActivityRegistry& activity) const;
  bool IsRegistered(const Skill& skill, bool isExtra) const;
  void Register(const SkillPtr& skill, AntiDamageInterest interests, AntiDamageType type, const Decimal& value,
                bool isExtra = false);
  void RegisterScale(const SkillPtr& skill, AntiDamageInterest interests, ModelVisitor& mVisitor);
  void ResetCounter(Region region, AntiDamageInterest interest, AntiDamageType types);
  bool IsMarked(const PCDO& entry) const;

  CopyOnWrite<std::vector<PCDO>> protectionCounters_;
  CopyOnWrite<std::vector<PCDO>> firstRegistered_;                           // never shrinks
  CopyOnWrite<std::vector<MultipleAntiDamageSkillInfo>> multipleInterests_;  // never shrinks
  std::vector<Mark> marked_;
};

}  // namespace game

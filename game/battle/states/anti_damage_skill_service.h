// What guards an action: writes the totals of all protections, counters and brakes into the action's damage registry
// when it begins and whenever one is added, and holds the services through which damage and heals pass. Lives for one
// action; the guards themselves live in the battle's ProtectionCounterModel.
#pragma once

#include "game/battle/damage/chakra_service.h"
#include "game/battle/damage/counter_service.h"
#include "game/battle/damage/damage_services.h"
#include "game/battle/damage/undead_service.h"
#include "game/battle/fwd.h"

namespace game {

class DamageVanishingRegistry;
class ProtectionCounterModel;
enum class CompareType;
enum class VanishType;
struct MultipleAntiDamageSkillInfo;
struct PCDO;

class AntiDamageSkillService {
 public:
  // The visitor's damage registry and its battle's registries must be there.
  explicit AntiDamageSkillService(ModelVisitor& mVisitor);

  game::PoisonService PoisonService;
  game::HealService HealService;
  game::UndeadService UndeadService;
  game::SkillDamageService SkillDamageService;
  game::CounterService CounterService;
  game::ChakraService ChakraService;

  // --- totals of a side (SELF is the acting one) against one interest. A card that penetrates guards meets neither
  // physical protection nor physical counters.
  Decimal GetTotalProtectionValue(SkillTarget side, AntiDamageInterest interest) const;
  Decimal GetTotalCounterValue(SkillTarget side, AntiDamageInterest interest) const;
  Decimal GetTotalCounterExtraValue(SkillTarget side, AntiDamageInterest interest) const;
  // What undoes the side's protection while the other side brakes it; else 1.
  Decimal GetBrakeProtectionValue(SkillTarget side, AntiDamageInterest interest) const;
  bool IsBraking(Region region, AntiDamageInterest interest) const;

  // --- guards that fire
  void AddProtectionToOpponent(const SkillPtr& skill, const Decimal& value);
  void AddCurseScale(const SkillPtr& skill);
  void AddDragonScale(const SkillPtr& skill);
  void AddBrake(const SkillPtr& skill);
  void AddCounterValue(const SkillPtr& skill, const Decimal& counterValue);
  void AddCounterExtra(const SkillPtr& skill, const Decimal& extraValue);
  void AddCounterHealValue(const SkillPtr& skill, const Decimal& healValue);       // a share of the damage
  void AddCounterHealExtra(const SkillPtr& skill, const Decimal& extraHealValue);  // a fixed heal

  // --- after skills have died, were frozen, avoided or changed
  void UpdateProtectionCounterValue();
  void UpdateTotalDragonScaleValue();
  void UpdateDamageVanishingValue();

  // Counters that no longer fire. The damage registry follows at the next update.
  void ResetPhysicalCounter(Region region);
  void ResetSkillCounter(Region region);
  void ResetPoisonCounter(Region region);

  // A skill that stays in force until the next draw, though it has fired or ended.
  void RegisterAsLazyRemoving(const SkillPtr& skill);

  // --- vanishing damage, by vanish keys (ToVanishType)
  void AddDamageVanishing(const SkillPtr& skill, VanishType type, const Decimal& value, CompareType compare);
  Decimal GetDamageVanishingValue(DamageElement vanishKey) const;  // 0: the damage vanishes; else 1
  SkillList GetDamageVanishingSkills(DamageElement vanishKey) const;
  void ResetAndRegisterForDamageVanishing(DamageElement vanishKey);

  // --- see ProtectionCounterModel
  Decimal GetProtectionOrCounterValue(const Skill& skill) const;
  Decimal GetCounterExtra(const Skill& skill) const;
  void RegisterMultipleInterest(const SkillPtr& origin, const SkillList& children);
  const MultipleAntiDamageSkillInfo* GetMultipleInterest(const Skill& origin) const;
  const MultipleAntiDamageSkillInfo* GetMultipleInterestFromChild(const Skill& child) const;
  std::vector<PCDO> GetCurseProtectionSkills() const;                                    // of the acting side
  std::vector<std::string> GetBrakeTargetSkillUqIds(AntiDamageInterest interest) const;  // of the other side

 private:
  struct Total;  // a line of the table of totals

  Region RegionOf(SkillTarget side) const;
  void Write(const Total& total);
  void Rewrite(auto isAffected);  // the totals that this walk uses
  void CounterHealProcess(const SkillPtr& skill, const Decimal& heal);

  ModelVisitor& mVisitor_;
  ProtectionCounterModel& model_;
  DamageVanishingRegistry& vanishings_;
};

}  // namespace game

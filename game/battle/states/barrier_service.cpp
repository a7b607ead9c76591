/*
 * Keeps one barrier per region: the amount left, the skills that raised it and how each of them
 * may burst. Adding a barrier fills the amount, damage consumes it, and what remains is turned
 * into clock bombs whose damage is computed from the rest when they go off. A bomb finds its way
 * back to the skill behind it through its id and primary flag. Simulations leave this state
 * unchanged.
 */
#include "game/battle/states/barrier_service.h"

#include <algorithm>

#include "engine/base/text.h"
#include "game/base/numbers/rounding.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/damage/damage_registry.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_factory.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/states/skill_location_registry.h"
#include "game/definitions/skills/skill_builder.h"

namespace game {

void BarrierService::AddBarrier(const ModelVisitor& mVisitor, const SkillPtr& skill, BurstType type, const Decimal& per,
                                const Decimal& absl) {
  if (mVisitor.IsSimulation()) return;
  BarrierInfo& barrier = Of(mVisitor.TurnRegion);
  // The location is taken now and kept, since the bomb is created later and has to be registered
  // at the same place.
  barrier.BurstInfos.push_back({skill, mVisitor.GetSkillLocation(*skill), type, per});
  const Decimal totalHp = mVisitor.DmgRegistry.Value(DmgType::SELF_INCLEASED_TOTAL_HP).Truncate();
  // Barriers add up but stop at the total HP without its fraction: 4500 + 1000 with 5000.7 HP
  // gives 5000.
  barrier.TotalBarrier = std::min(barrier.TotalBarrier + absl, totalHp);
  // The highest enum value wins, so the order of BurstType decides which burst is the final one.
  barrier.FinalBurstType = std::max(barrier.FinalBurstType, type);
}

void BarrierService::Consume(const ModelVisitor& mVisitor, Region region, DamageElement key) {
  BarrierInfo& barrier = Of(region);
  if (mVisitor.IsSimulation() || barrier.TotalBarrier == 0) return;
  const Decimal damage = mVisitor.DmgRegistry.Value(key);
  if (damage == 0) return;
  // Absorbs no more than is left: damage of 800 against a barrier of 500 absorbs 500 and leaves 0.
  const Decimal absorbed = std::min(damage, barrier.TotalBarrier);
  barrier.TotalBarrier -= absorbed;
  // The absorbed part is registered under a key of its own; the entry for the damage itself is not
  // changed here.
  mVisitor.DmgRegistry.Register(WithBarrier(key), absorbed);
}

// --- bursts

SkillList BarrierService::GenerateClockBombSkillByRestBarrier(const ModelVisitor& mVisitor) {
  if (mVisitor.IsSimulation()) return {};
  const BarrierInfo& barrier = Of(mVisitor.TurnRegion);
  SkillList bombs;
  if (barrier.TotalBarrier > 0) {
    for (const BurstInfo& burst : barrier.BurstInfos) {
      // UNKNOWN marks a barrier that does not burst, so it yields no bomb.
      if (burst.Type != BurstType::UNKNOWN) bombs.push_back(CreateClockBombSkill(mVisitor, burst));
    }
  } else {
    // A barrier that was used up has nothing to burst with, so its skills are forgotten as well.
    ClearBarrierInfo(mVisitor, mVisitor.TurnRegion);
  }
  return bombs;
}

SkillPtr BarrierService::CreateClockBombSkill(const ModelVisitor& mVisitor, const BurstInfo& burst) const {
  static constexpr struct {
    const char* id;
    const char* step;
  } Bombs[] = {{"", ""}, {"DMG_S1", "5F"}, {"TB_S1", "7F"}, {"PS_S1", "9A"}, {"FB_S1", "9G"}};
  // Indexed by the number of the burst type, so the rows must keep the order of the enum and a new
  // type needs a row.
  const auto& [id, step] = Bombs[static_cast<int>(burst.Type)];

  // The suffix ties the bomb to its barrier skill; FindBurst removes it again to get the original
  // id.
  GeneratedSkill bomb{.UqId = burst.Skill->UqId() + "_conv", .Id = id, .Name = burst.Skill->Name()};
  bomb.Keep = true;
  bomb.LifeTime_Begin = "3D";
  bomb.LifeTime_End = "2K";
  bomb.Exec = step;
  bomb.Method = "BurstValue";
  bomb.Condition = "HasBarrier";
  bomb.IsPrimary = true;
  // Keeps the parent's primary flag, because the bomb itself is marked primary in any case.
  bomb.Const = JsonNode::Object(
      {{"clock", JsonNode::Object({{"type", "clockbomb"}, {"isParentPrimary", burst.Skill->IsPrimary()}})}});
  const std::shared_ptr<ISkillDef> definition = CreateGeneratedSkill(std::move(bomb));
  definition->Region = mVisitor.TurnRegion;
  // Registered before the definition is converted below, which is handed the same location
  // registry.
  if (burst.Location) mVisitor.SkillLocationRegistry.Register(*definition, *burst.Location);
  return SkillFactory::Create(SkillUtils::ReplaceSkillDefForClockSkill(definition, mVisitor.SkillLocationRegistry));
}

const BarrierService::BurstInfo* BarrierService::FindBurst(const Skill& clockBombSkill) const {
  const std::string uqId = Replace(clockBombSkill.UqId(), "_conv", "");
  const JsonNode& isPrimary = clockBombSkill.SkillDef()->Param["const"]["clock"]["isParentPrimary"];
  for (const BurstInfo& burst : Of(clockBombSkill.Region()).BurstInfos) {
    // The id alone is not enough: a primary and a non-primary skill may share it, so the flag must
    // agree too.
    if (burst.Skill->UqId() == uqId && burst.Skill->IsPrimary() == EqualsIgnoreCase(isPrimary.Value(), "true"))
      return &burst;
  }
  return nullptr;
}

int BarrierService::GetBurstDamage(const Skill& clockBombSkill) const {
  const BurstInfo* burst = FindBurst(clockBombSkill);
  // Uses the barrier left at this moment: 500 with a coefficient of 1.5 gives 750. It must run
  // before the total is cleared, or the result is 0; an unknown bomb also gives 0.
  return burst ? KWMath::RoundDecimalToInt(Of(clockBombSkill.Region()).TotalBarrier * burst->Coefficient) : 0;
}

void BarrierService::ClearTotalBarrierIfFinalBurst(const ModelVisitor& mVisitor, BurstType type) {
  // Earlier bursts leave the total for those that follow. Only the amount is cleared, so the bombs
  // can still be traced to their skills.
  if (!mVisitor.IsSimulation() && IsFinalBurstType(mVisitor.TurnRegion, type)) Of(mVisitor.TurnRegion).TotalBarrier = 0;
}

void BarrierService::ClearBarrierInfo(const ModelVisitor& mVisitor, Region region) {
  if (!mVisitor.IsSimulation()) Of(region) = {};
}

// --- questions

int BarrierService::GetTotalBarrier(Region region) const {
  return KWMath::RoundDecimalToInt(Of(region).TotalBarrier);
}

SkillList BarrierService::GetBarrierSkillIfExist(Region region, BurstType type) const {
  SkillList skills;
  for (const BurstInfo& burst : Of(region).BurstInfos) {
    // UNKNOWN serves as a wildcard here and matches barriers of every burst type.
    if ((type == BurstType::UNKNOWN || burst.Type == type) && burst.Skill->Region() == region)
      skills.push_back(burst.Skill);
  }
  return skills;
}

SkillPtr BarrierService::GetBarrierSkillIfExist(const SkillPtr& clockBombSkill) const {
  const BurstInfo* burst = FindBurst(*clockBombSkill);
  // Falls back to the given skill, so callers can pass one that did not come from a barrier.
  return burst ? burst->Skill : clockBombSkill;
}

// --- snapshots

void BarrierService::BurstInfo::Describe(Members& m) {
  m("Skill", Skill)("Location", Location)("Type", Type)("Coefficient", Coefficient);
}

void BarrierService::BarrierInfo::Describe(Members& m) {
  m("BurstInfos", BurstInfos)("TotalBarrier", TotalBarrier)("FinalBurstType", FinalBurstType);
}

void BarrierService::Describe(Members& m) {
  m("BarrierInfos", barriers_);
}

}  // namespace game

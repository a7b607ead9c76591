/*
 * Collects factors as a flat list of records and multiplies the matching ones on request. Skills
 * are matched by key, UqId and slot, fire walls by side. Nothing is merged, so a factor registered
 * twice counts twice.
 */
#include "game/battle/states/enhanced_skill_registry.h"

#include <algorithm>

#include "game/definitions/skills/skill_def.h"

namespace game {

void EnhancedSkillRegistry::Register(SkillType key, const ISkillDef& skill, const Decimal& value) {
  values_.push_back({key, skill.UqId, value, skill.IsPrimary, skill.Region, skill.Id});
}

void EnhancedSkillRegistry::RegisterFireWallCellEnhance(Region side, const Decimal& value) {
  values_.push_back({SkillType::FIRE_WALL, "FIREWALL_CELL", value, false, side, ""});
}

bool EnhancedSkillRegistry::EnhanceValue::IsFor(SkillType key, const ISkillDef& skill) const {
  return Key == key && IsPrimarySkill == skill.IsPrimary && UqId == skill.UqId;
}

Decimal EnhancedSkillRegistry::GetEnhanceTotal(SkillType key, const ISkillDef& skill) const {
  const Parts parts = Calc(key, skill);
  return parts.Increase * parts.Decrease;
}

Decimal EnhancedSkillRegistry::GetFireWallEnhance(Region side) const {
  // The first fire wall record of the side decides whose factors count. With A 1.5, B 2 and A 2
  // the result is 1.5 * 2 = 3, and B is ignored.
  const EnhanceValue* first = nullptr;
  Decimal product = 1;
  for (const EnhanceValue& value : values_) {
    if (value.Key != SkillType::FIRE_WALL || value.Region != side) continue;
    if (!first) first = &value;
    if (value.Id == first->Id && value.UqId == first->UqId && value.IsPrimarySkill == first->IsPrimarySkill)
      product *= value.Value;
  }
  return product == 0 ? 1 : product;
}

EnhancedSkillRegistry::Parts EnhancedSkillRegistry::Calc(SkillType key, const ISkillDef& skill) const {
  Parts parts;
  for (const EnhanceValue& value : values_) {
    // Factors of 1.5, 2 and 0.5 give an Increase of 3 and a Decrease of 0.5, so GetEnhanceTotal
    // returns 1.5.
    if (value.IsFor(key, skill)) (value.Value >= 1 ? parts.Increase : parts.Decrease) *= value.Value;
  }
  return parts;
}

}  // namespace game

/*
 * Turns the parameters of a skill that acts on other skills into a fixed set of tests and picks
 * the skills of the board that pass them. The constructor reads everything once and raises an
 * error for a list it cannot read in one way; afterwards the filter does not change. Filter asks
 * Match about the candidates, and Match goes from simple flags over the skill type to the question
 * of flipped pieces. The answers depend on the state of the ModelVisitor, so a skill may match at
 * one moment and not at another.
 */
#include "game/battle/skills/skill_filter.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/text.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/damage/conversion_registry.h"
#include "game/battle/damage/dmg_type.h"
#include "game/battle/effects/skill_effect.h"
#include "game/battle/skills/clock_skill_def.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_type_extention.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/states/action_infos.h"
#include "game/battle/states/damage_field_service.h"
#include "game/battle/states/desire_service.h"
#include "game/battle/states/trap_combo_status.h"
#include "game/definitions/skills/skill_param.h"

namespace game {

using SkillParamParser::Parse;

SkillFilter::SkillFilter(const JsonNode& param) {
  // Once there was one code for both kinds of fire.
  const std::string text = Replace(Parse<std::string>("skill", param, ""), "FW", "fire_wall,bolide");
  // The replacement has to come before the split: "FW" becomes two entries, "fire_wall" and
  // "bolide".
  const std::vector<std::string> codes = Split(text, ",");
  clockBombWatcher_ = Parse("is_clockbomb", param, false);
  convert_ = Parse("convert_skill_option", param, ConvertSkillOption::NEVER);
  revenge_ = Parse("is_revenge", param, false);

  // The old form holds one effect code, the new one the names of skill types.
  if (IsOnlyConvertSkill()) {
    // With only conversions wanted the listed codes do not set the types, and this single known
    // type passes both checks below.
    types_ = {SkillType::CONVERT_DAMAGE};
  } else {
    for (const std::string& code : codes) types_.push_back(CommonDefinition::EffectStrToSkillType(code));
  }
  if (IsTargetSkillType(SkillType::UNKNOWN)) {
    types_.clear();
    for (const std::string& code : codes)
      types_.push_back(SkillParamParser::ConvertStringToType<SkillType>(code).value_or(SkillType::UNKNOWN));
    // A single unreadable entry stays UNKNOWN, which means any type. Within a longer list it would
    // open the filter to every type, so that is refused.
    if (IsTargetSkillType(SkillType::UNKNOWN) && types_.size() > 1)
      throw std::invalid_argument("It is a mixture of old and new parameters. : " + text);
  } else if (types_.size() > 1) {
    throw std::invalid_argument("The multiple parameters of the old specification are not allowed. : " + text);
  }

  // A missing key gives the fallback, a value read as false gives Never, and one read as true or
  // not readable as a bool gives Required.
  auto need = [&](std::string_view key, Need absent) {
    const JsonNode& node = SkillParamParser::ExtractJsonNode(key, param);
    return node == nullptr ? absent : TryReadNumber<bool>(node.Value()).value_or(true) ? Required : Never;
  };
  combo_ = need("is_combo", DoesntMatter);
  aura_ = need("is_aura", DoesntMatter);
  // Traps stay out unless asked for. "any" is tested first, because need takes a text it cannot
  // read for Required.
  trap_ = Parse<std::string>("is_trap", param, "") == "any" ? DoesntMatter : need("is_trap", Never);
  anyDragonScale_ = std::ranges::find(codes, "ANYDSCL") != codes.end();
}

bool SkillFilter::IsTargetSkillType(SkillType type) const {
  return std::ranges::find(types_, type) != types_.end();
}

SkillList SkillFilter::Filter(const SkillList& skills, const ModelVisitor& mVisitor) const {
  SkillList result;
  for (auto skill = skills.begin(); skill != skills.end(); ++skill) {
    // Of equal skills only the first is asked.
    const auto isEqual = [&](const SkillPtr& other) { return SkillComparer()(*other, **skill); };
    // The search covers the skills before this one in the input, not in the result: if the first
    // of two equal skills fails, the second is dropped even if it would match.
    if (Match(**skill, mVisitor) && std::none_of(skills.begin(), skill, isEqual)) result.push_back(*skill);
  }
  return result;
}

bool SkillFilter::Match(const Skill& skill, const ModelVisitor& mVisitor) const {
  // Required and never come as two answers because they need not be opposites: a secondary skill
  // without an active combo satisfies neither for combo_.
  auto meets = [](Need need, bool required, bool never) {
    return need == DoesntMatter || (need == Required ? required : never);
  };
  if (!meets(trap_, skill.IsTrap(), !skill.IsTrap()) || !meets(aura_, skill.IsAura(), !skill.IsAura()) ||
      !meets(combo_, !skill.IsPrimary() && mVisitor.TrapComboStatusManager.IsComboActive(skill), skill.IsPrimary()) ||
      !MatchAsSkillType(skill) || mVisitor.IsDead(skill) || mVisitor.IsPrevented(skill)) {
    return false;
  }
  if (!skill.IsAura() && !mVisitor.HasLocation(skill) && !IsGeneratedByDfAura(skill.UqId())) return false;

  // Timed skills count only where clock bombs go off, all others only elsewhere; those of summoned pieces do anywhere.
  const bool isBombWatcher = dynamic_cast<const ClockBombWatcherDef*>(skill.SkillDef().get()) != nullptr;
  if (clockBombWatcher_) {
    if (!isBombWatcher) return false;
  } else if (isBombWatcher || SkillUtils::IsLifeTimeWatcherSkill(skill) ||
             (SkillUtils::IsClockBombSkill(skill) != mVisitor.IsClockBombTraverse && !skill.IsSummonedSkill)) {
    return false;
  }
  return ValidateAboutFlip(skill, mVisitor);
}

bool SkillFilter::MatchAsSkillType(const Skill& skill) const {
  SkillType type = skill.Type();
  // A damage element of the effect overrides the skill's own type: an effect with Thunder is
  // matched as THUNDERBOLT.
  if (const DamageElement soul = skill.Effect()->DamageType(); soul != DamageElement::Unknown) {
    type = soul == DamageElement::SkillDmg  ? SkillType::DAMAGE
           : soul == DamageElement::Thunder ? SkillType::THUNDERBOLT
           : soul == DamageElement::Poison  ? SkillType::POISON
           : soul == DamageElement::Heal    ? SkillType::HEAL
                                            : SkillType::UNKNOWN;
  }
  if (IsOnlyConvertSkill()) return ConversionRegistry::IsConvertSkill(type);
  if (revenge_) return IsRevengeSkill(skill);
  if (skill.IsCompositeChild()) {
    const std::string_view parent = skill.ParentSkillId();
    if (anyDragonScale_) return Contains(parent, "DSCL") || Contains(parent, "CSCL");
    // A Contains here would also take "CRSDSCLBF_", which has "DSCLBF_" inside and belongs to the
    // next case.
    if (IsTargetSkillType(SkillType::DRAGON_SCALE_BUFF)) return parent.starts_with("DSCLBF_");
    if (IsTargetSkillType(SkillType::DRAGON_SCALE_CURSE_BUFF)) return parent.starts_with("CRSDSCLBF_");
    if (IsTargetSkillType(SkillType::CURSE_SCALE_BUFF)) return parent.starts_with("CSCLBF_");
    if (IsTargetSkillType(SkillType::DRAGON_SCALE) || IsTargetSkillType(SkillType::CURSE_SCALE)) return false;
    if (IsTargetSkillType(SkillType::FIRE_WALL_COERCION)) return parent.starts_with("FWCOER_");
  }
  if (IsTargetSkillType(SkillType::UNKNOWN) || IsTargetSkillType(type)) return true;
  return IsAlsoConvertSkill() && std::ranges::any_of(types_, [&](SkillType wanted) {
           return ConversionRegistry::GetSkillTypeToConvertSkillType(wanted) == type;
         });
}

// Exceptions are settled before the general rule that an unflipped skill passes. What is left is
// flipped, and passes only if it equals, composite endings aside, a primary skill in the visitor's
// lists of summons and revivals.
bool SkillFilter::ValidateAboutFlip(const Skill& skill, const ModelVisitor& mVisitor) const {
  if (IsTargetSkillType(SkillType::HEAL) && skill.IsTrap() && SkillUtils::IsPieceFlippedTrigger(skill)) return true;
  if (IsDesireChild(skill)) return true;
  if (IsChildHealOfReversalHeal(skill)) return mVisitor.IsFlipped(skill);
  if (trap_ == Required || !mVisitor.IsFlipped(skill)) return true;
  auto isSame = [&](const SkillPtr& other) { return other && SkillUtils::NearlyEquals(*other, skill); };
  return std::ranges::any_of(mVisitor.SummonInfos,
                             [&](const GenerativeInfo& info) { return isSame(info.GeneratedSkill_Primary); }) ||
         std::ranges::any_of(mVisitor.RevivalInfos,
                             [&](const RevivalInfo& info) { return isSame(info.RevivedSkill_Primary); });
}

}  // namespace game

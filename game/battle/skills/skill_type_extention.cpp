/*
 * Sorts skills into kinds by their type, their class, their ids, the text that names their value
 * method, or what the live effect and method say. The functions store nothing; those that take an
 * ISkillDef need no live skill, those that take a Skill may read its effect or method.
 * CanStartAsCombo hands the question on to the skill itself, and ToChildInvokingTimings turns an
 * interest into steps, with an error for pairs it does not know.
 */
#include "game/battle/skills/skill_type_extention.h"

#include <algorithm>
#include <array>
#include <stdexcept>
#include <string>

#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/board/special_cell.h"
#include "game/battle/effects/skill_effect.h"
#include "game/battle/skills/clock_skill_def.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_utils.h"
#include "game/definitions/skills/skill_param.h"

namespace game {
namespace {

template <class... Types>
constexpr bool IsAnyOf(SkillType type, Types... types) {
  return ((type == types) || ...);
}

// Method may join several names with operators, as in "A+B", so this looks for the name anywhere
// in the text. A name that is part of a longer one matches that too: "ByEffect" would be found in
// "ByEffectAtPreviousTurn".
bool NamesMethod(const ISkillDef& definition, std::string_view name) {
  return Contains(definition.Method, name);
}

// All three tests are needed: the ending marks a part of a composite, the parent tells which
// composite, and the type leaves out parts of another type under the same parent.
bool IsReversalChild(const ISkillDef& definition, SkillType type, std::string_view parent) {
  return definition.Type == type && SkillUtils::HasCompositeSkillUqIDPostfix(definition.UqId) &&
         Contains(definition.ParentSkillId, parent);
}

}  // namespace

bool IsSengeki(SkillType type) {
  return IsAnyOf(type, SkillType::SHUNKASHUTO, SkillType::SHIKIORIORI, SkillType::SAKURAHUBUKI, SkillType::SHISEN,
                 SkillType::SENKIKAIHOU);
}
bool IsSoulUser(SkillType type) {
  return IsAnyOf(type, SkillType::SOUL_USER, SkillType::SOUL_PROTECTION);
}
bool IsSoul(SkillType type) {
  return IsSoulUser(type) || IsAnyOf(type, SkillType::SOUL_CONSUMER, SkillType::SOUL_LIBERATOR);
}
bool IsDrain(SkillType type) {
  return IsAnyOf(type, SkillType::DRAIN, SkillType::CONVERT_DRAIN);
}
bool IsRedraw(SkillType type) {
  return IsAnyOf(type, SkillType::REDRAW_DAMAGE, SkillType::REDRAW_THUNDERBOLT, SkillType::REDRAW_HEAL,
                 SkillType::REDRAW_POISON, SkillType::REDRAW_BOLIDE);
}

// AsTwin gives null for other classes. IsAlternaSkill and IsTwinSkill split the rest between them,
// so exactly one of them is true when this is.
bool IsTwinOrAlternaSkill(const ISkillDef& definition) {
  return definition.AsTwin() != nullptr;
}
bool IsAlternaSkill(const ISkillDef& definition) {
  return definition.AsTwin() && definition.AsTwin()->IsAlterna();
}
bool IsTwinSkill(const ISkillDef& definition) {
  return definition.AsTwin() && !definition.AsTwin()->IsAlterna();
}

bool IsChildHealOfReversalHeal(const ISkillDef& definition) {
  return IsReversalChild(definition, SkillType::HEAL, "RH");
}
bool IsChildDamageOfReversalEnergy(const ISkillDef& definition) {
  return IsReversalChild(definition, SkillType::DAMAGE, "RE");
}
bool IsChildReversalSkill(const ISkillDef& definition) {
  return IsChildHealOfReversalHeal(definition) || IsChildDamageOfReversalEnergy(definition);
}

// Compares the whole name of the live method, not a part of the definition's text as NamesMethod
// does, so "ByEffectAtPreviousTurn" is no chakra.
bool IsChakra(const Skill& skill) {
  return skill.Type() == SkillType::HEAL && skill.Method()->Name() == "ByEffect";
}
bool IsHealTrap(const Skill& skill) {
  return skill.IsTrap() && skill.Type() == SkillType::HEAL;
}
bool IsRevengeSkill(const ISkillDef& definition) {
  return NamesMethod(definition, "ByEffectAtPreviousTurn") || NamesMethod(definition, "ByAccumulatedDmg");
}

// Each of the four verifications demands a primary skill, so a secondary one never counts, even if
// it is a keep skill. Clock bombs, watchers and skills that wait for their own flip are taken out
// afterwards.
bool IsKeepProtectionCounterSkill(const Skill& skill) {
  using enum SkillVerificationType;
  return skill.IsKeep() &&
         std::ranges::any_of(std::array{CTR_S, PR_S, DSCL_S, CSCL_S},
                             [&](auto type) { return SkillUtils::SkillVerification(skill, type); }) &&
         !SkillUtils::IsClockBombSkill(skill) && !SkillUtils::IsClockWatcher(skill) &&
         !SkillUtils::IsPieceFlippedTrigger(skill);
}

DamageElement GetSoulConsumerDmgType(const Skill& skill) {
  return skill.Type() == SkillType::SOUL_CONSUMER ? skill.Effect()->DamageType() : DamageElement{};
}
Senki GetShisenType(const Skill& skill) {
  return skill.Effect()->Senki();
}

bool CanStartAsCombo(const Skill& skill, const RoutingVisitor& visitor, const ModelVisitor& mVisitor) {
  // Compared with the beginning of the id: "BF_C" covers every id that goes on after it, but not
  // "BF_SC", which therefore has an entry of its own. Skills listed here are judged by CanInvoke,
  // the others by CanStart.
  static constexpr std::string_view ByCondition[] = {"BF_C",   "BF_SC", "CC_SC",  "DMG_SC", "DR_SC",  "HL_SC", "IHP_C",
                                                     "IHP_SC", "PEN_C", "PEN_SC", "PS_SC",  "SMN_SC", "WAV_SC"};
  if (IsAnyOf(skill.Type(), SkillType::BOUNCE, SkillType::STATUSUP)) return false;
  return std::ranges::any_of(ByCondition, [&](std::string_view begin) { return skill.Id().starts_with(begin); })
             ? skill.CanInvoke(mVisitor, visitor)
             : skill.CanStart(mVisitor, visitor);
}

// The first line that fits decides, so the order matters if an interest has several flags: a
// counter with Atk and Fire gets S5D alone. PROTECTION looks at the trigger and not at the
// interest. A brake without Atk or Skill, and a heal with only Drain, Poison or Wave, run through
// to the error.
std::vector<Step> ToChildInvokingTimings(const Skill& skill, AntiDamageInterest interest,
                                         AntiDamageTriggerType trigger) {
  const SkillType type = skill.Type();
  const bool isCounter = type == SkillType::COUNTER, isHeal = type == SkillType::HEAL;
  auto answers = [&](AntiDamageInterest kind) { return Flag(interest, kind); };
  if (type == SkillType::PROTECTION) return {Flag(trigger, AntiDamageTriggerType::Piece) ? Step::S5C : Step::S5K};
  if (type == SkillType::BRAKE && (answers(AntiDamageInterest::Atk) || answers(AntiDamageInterest::Skill)))
    return {Step::S5L};
  if (answers(AntiDamageInterest::Atk)) {
    if (isCounter) return {Step::S5D};
    if (isHeal) return {IsChakra(skill) ? Step::S5M : Step::S8B};
  }
  if (answers(AntiDamageInterest::Skill)) {
    if (isCounter) return {Step::S7D};
    if (isHeal) return {IsChakra(skill) ? Step::S5F : Step::S8A};
  }
  // An empty list is a valid answer here: the heal waits at no step for these interests, and no
  // error is raised.
  if (isHeal && (answers(AntiDamageInterest::Fire) || answers(AntiDamageInterest::Thunderbolt))) return {};
  if (isCounter) {
    // Fire is the one interest that yields two steps, so the skill has to be registered at both.
    if (answers(AntiDamageInterest::Fire)) return {Step::S9K, Step::S9L};
    if (answers(AntiDamageInterest::Thunderbolt)) return {Step::S7H};
    if (answers(AntiDamageInterest::Drain)) return {Step::S7I};
    if (answers(AntiDamageInterest::Poison)) return {Step::S9O};
    if (answers(AntiDamageInterest::Wave)) return {Step::S7K};
  }
  std::string names(EnumName(interest));
  if (names.empty()) names = NumberText(static_cast<int>(interest));
  throw std::invalid_argument("InvokingTiming への変換に失敗しました. SkillType: " + std::string(EnumName(type)) +
                              ", AntiDamageInterest: " + names);
}

namespace SkillUtils {

bool IsPenetrateSkill(SkillType type) {
  return IsAnyOf(type, SkillType::PENETRATE, SkillType::PENETRATE_PREDATOR);
}
bool IsPredatorSkill(SkillType type) {
  return IsAnyOf(type, SkillType::PREDATOR, SkillType::PENETRATE_PREDATOR);
}
bool IsCompositeBounce(SkillType type) {
  return IsAnyOf(type, SkillType::BOUNCE_THUNDERBOLT, SkillType::BOUNCE_POISON, SkillType::BOUNCE_BOLIDE);
}
bool IsPredatorHealSkill(const ISkillDef& definition) {
  return definition.Type == SkillType::HEAL &&
         (Contains(definition.ParentSkillId, "PRE_") || Contains(definition.ParentSkillId, "PENP_"));
}
bool IsDamageFieldSkill(const ISkillDef& definition) {
  return definition.Type == SkillType::DAMAGE_FIELD && !definition.IsAura;
}
bool IsSelfCursedSkill(const ISkillDef& definition) {
  return definition.Type == SkillType::CURSE &&
         SkillParamParser::Parse("target_fx", definition.Param, SkillTarget::UNKNOWN) == SkillTarget::SELF;
}
bool ShouldRemoveStatusIconAtCountZero(const ISkillDef& definition) {
  return !IsSelfCursedSkill(definition) && definition.Type != SkillType::BURST_BARRIER;
}

// A watcher is judged by the definition it watches, one level down. The static_cast relies on
// IsClockWatcher: both watcher classes must derive from AbstractSkillDef and have their OriginDef
// set.
bool IsPieceFlippedTrigger(const ISkillDef& definition) {
  const ISkillDef& watched =
      IsClockWatcher(definition) ? *static_cast<const AbstractSkillDef&>(definition).OriginDef : definition;
  return Contains(watched.Condition, "FlippedSelf");
}

// A missing or unreadable mlt counts as 0, so 1.5 gives WITH_BUFF, while 1, 0.8 or no mlt give
// NO_BUFF. UNKNOWN is left for definitions without a "param" section and for other types,
// PENETRATE_PREDATOR among them.
PenetrateType GetPenetrateType(const ISkillDef& definition) {
  const JsonNode& param = definition.Param["param"];
  if (definition.Type != SkillType::PENETRATE || param == nullptr) return PenetrateType::UNKNOWN;
  return TryReadNumber<float>(param["mlt"].Value()).value_or(0.0f) > 1 ? PenetrateType::WITH_BUFF
                                                                       : PenetrateType::NO_BUFF;
}

bool IsCompositeSkill(const Skill& skill) {
  return skill.Effect()->Type() == SkillType::COMPOSISION;
}

// A counter trap is decided by its interest alone, compared as a whole value, and need be neither
// primary nor keep. Other traps never pass.
bool IsInvokableSummonedTurn(const Skill& skill) {
  if (skill.IsTrap() && skill.Effect()->Type() == SkillType::COUNTER)
    return skill.Effect()->AntiDamageInterest() != AntiDamageInterest::Atk;
  return skill.Effect()->IsInvokableSummonedTurn() && skill.IsPrimary() && skill.IsKeep() && !skill.IsAura() &&
         !skill.IsTrap();
}

// From here to IsUseManaComsumeCount the kind comes from the Method text, so a joined method can
// be of several kinds: "GrowingByTurn+ByManaCount" answers yes here and in IsManaCountType.
bool IsCumulativeDamage(const ISkillDef& definition) {
  return NamesMethod(definition, "GrowingByTurn");
}
bool IsChargeType(const ISkillDef& definition) {
  return NamesMethod(definition, "ByChargedValue");
}
bool IsToggleType(const ISkillDef& definition) {
  return NamesMethod(definition, "ToggleValue");
}
bool IsRangeType(const ISkillDef& definition) {
  return NamesMethod(definition, "RangeValueByCursedPieces");
}
bool IsSkillOwnerSacrificeType(const ISkillDef& definition) {
  return NamesMethod(definition, "BySkillOwnerSacrifice");
}
bool IsAvoidedTrapCountType(const ISkillDef& definition) {
  return NamesMethod(definition, "ByAvoidedTrapCount");
}
bool IsRepairedTrapCountType(const ISkillDef& definition) {
  return NamesMethod(definition, "ByRepairedTrapCount");
}
bool IsManaCountType(const ISkillDef& definition) {
  return NamesMethod(definition, "ByManaCount");
}
bool IsBurstBarrierType(const ISkillDef& definition) {
  return NamesMethod(definition, "BurstValue");
}
bool IsUseManaComsumeCount(const ISkillDef& definition) {
  return NamesMethod(definition, "ByManaComsumeCount");
}

// The cases are not uniform. Those ending in _S all demand a primary skill, but of them only
// CTR_S, PR_S and DR_S shut out traps, and only HL_S and PS_S shut out auras. UNKNOWN and any
// value without a case give false, not an error.
bool SkillVerification(const Skill& skill, SkillVerificationType verification) {
  const SkillType type = skill.Type();
  switch (verification) {
    case SkillVerificationType::CTR_S:
      return type == SkillType::COUNTER && skill.IsPrimary() && !skill.IsTrap();
    case SkillVerificationType::CTR_T:
      return type == SkillType::COUNTER && skill.IsTrap();
    case SkillVerificationType::HL_S:
      return IsAnyOf(type, SkillType::HEAL, SkillType::REPAIRTRAP_HEAL) && skill.IsPrimary() && !skill.IsAura();
    case SkillVerificationType::PR_A:
      return type == SkillType::PROTECTION && skill.IsAura();
    case SkillVerificationType::PR_S:
      return type == SkillType::PROTECTION && skill.IsPrimary() && !skill.IsTrap();
    case SkillVerificationType::DSCL_S:
      return type == SkillType::DRAGON_SCALE && skill.IsPrimary();
    case SkillVerificationType::CSCL_S:
      return type == SkillType::CURSE_SCALE && skill.IsPrimary();
    case SkillVerificationType::PS_A:
      return type == SkillType::POISON && skill.IsAura();
    case SkillVerificationType::PS_S:
      return IsAnyOf(type, SkillType::POISON, SkillType::REPAIRTRAP_POISON) && skill.IsPrimary() && !skill.IsAura();
    case SkillVerificationType::UND_S:
      return type == SkillType::UNDEAD && skill.IsPrimary();
    case SkillVerificationType::DMG_S:
      return IsAnyOf(type, SkillType::DAMAGE, SkillType::CURSE_DAMAGE, SkillType::AVOIDTRAP_DAMAGE,
                     SkillType::REPAIRTRAP_DAMAGE) &&
             skill.IsPrimary();
    case SkillVerificationType::ESC_S:
      return type == SkillType::ESCAPE && skill.IsPrimary();
    case SkillVerificationType::SG_S:
      return type == SkillType::SCAPEGOAT && skill.IsPrimary();
    case SkillVerificationType::DR_S:
      return type == SkillType::DRAIN && skill.IsPrimary() && !skill.IsTrap();
    default:
      return false;
  }
}

bool IsAnySkillVerification(const SkillList& skills, SkillVerificationType type) {
  return std::ranges::any_of(skills, [&](const SkillPtr& skill) { return SkillVerification(*skill, type); });
}

bool IsPenetrateCell(const SpecialCell* cell) {
  return cell && cell->kind == SpecialCell::Kind::PENETRATE;
}
bool IsPredetorCell(const SpecialCell* cell) {
  return cell && cell->kind == SpecialCell::Kind::PREDATOR;
}
// True only if the cell adds an ability: a PENETRATE_PREDATOR skill has both and gets no text from
// either cell, while a PENETRATE skill gets one from a predator cell. A null cell fails both
// tests.
bool HasCellText(const Skill& skill, const SpecialCell* cell) {
  return (IsPenetrateCell(cell) && !IsPenetrateSkill(skill.Type())) ||
         (IsPredetorCell(cell) && !IsPredatorSkill(skill.Type()));
}

}  // namespace SkillUtils
}  // namespace game

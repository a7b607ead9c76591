/*
 * Decides which skills have a status icon, on whose side and under which id, and builds the
 * routines that add, flash and remove those icons. A table of rules by skill type gives the
 * answer, with RegionBySkill for the types that need the skill's own data. Adding runs from
 * IsRequiredStatusIcon through DetermineTargetRegion and IconsOf to the HUD; removal needs only
 * the ids, which GetUqId must form in the same way. The second half keeps the introduced auras of
 * each side in StageState, and can save them as ids and find them again.
 */
#include "game/stage/shows/status_presentation.h"

#include <algorithm>

#include "engine/base/text.h"
#include "game/battle/board/turn_state_machine.h"
#include "game/battle/effects/skill_effect.h"
#include "game/battle/skills/clock_skill_def.h"
#include "game/battle/skills/pickers.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_type_extention.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/skills/value_methods.h"
#include "game/battle/states/by_side.h"
#include "game/battle/states/dragon_blood.h"
#include "game/battle/states/elemental_zone.h"
#include "game/battle/states/horoscope_service.h"
#include "game/battle/states/order_registry.h"
#include "game/battle/states/senki.h"
#include "game/battle/states/stellar_stream_service.h"
#include "game/definitions/battles/sides.h"
#include "game/definitions/skills/skill_param.h"
#include "game/stage/hud/side_hud.h"
#include "game/stage/hud/status_icons.h"
#include "game/stage/hud/ui_view.h"
#include "game/stage/sequence/routines.h"
#include "game/stage/sequence/stage_state.h"
#include "game/stage/shows/props.h"
#include "game/stage/shows/side_counters.h"
#include "game/stage/shows/star_skills.h"

namespace game {
namespace {

using enum SkillType;

// WHEN_KEPT asks the skill's IsKeep. NEVER can still be overridden by isForced.
enum class Icon { NEVER, WHEN_KEPT, ALWAYS };
// Sides are relative to the skill's owner. The WHEN_KEPT forms give no side unless the skill is
// kept, which matters for forced icons, as these skip the test in IsRequiredStatusIcon.
enum class Side { NONE, OWNER, OTHER, OWNER_WHEN_KEPT, OTHER_WHEN_KEPT, BY_SKILL };
struct IconRule {
  Icon shown;
  Side side;
  std::vector<SkillType> types;
};

// A skill that never has an icon of its own accord can still be given one.
const IconRule& RuleOf(SkillType type) {
  // The first entry must stay first: it is the fallback for every type not listed. Its side is
  // NONE, so such a skill gets no icon even when forced. The first match wins, so list a type only
  // once.
  static const IconRule rules[] = {
      {Icon::NEVER, Side::NONE, {}},
      {Icon::NEVER, Side::OWNER, {HOROSCOPE}},
      {Icon::NEVER, Side::OTHER, {AVOID, REPAIRTRAP}},
      {Icon::ALWAYS,
       Side::OWNER,
       {PROTECTION, COUNTER, DRAGON_SCALE, CURSE_SCALE, DAMAGE_VANISHING, ESCAPE, SCAPEGOAT, HUKASETSUGETSU,
        BURST_BARRIER, SOUL_CONSUMER, ORDER, ELEMENTALZONE}},
      {Icon::ALWAYS, Side::OTHER, {DEBUFF, LOCK_BS, FIRE_WALL, ICE, COERCION, BRAKE}},
      {Icon::ALWAYS, Side::BY_SKILL, {UNDEAD, CONFUSION, CURSE}},
      {Icon::WHEN_KEPT, Side::OWNER, {BUFF, BOUNCE, DAMAGE_FIELD, REDRAW, CELL_MODIFY}},
      {Icon::WHEN_KEPT,
       Side::OTHER,
       {DAMAGE, POISON, BOLIDE, WAVE, MANACIDE, SHIKIORIORI, SAKURAHUBUKI, EXTRA_ATK, EXTRA_ATK_BOLIDE, REACT}},
      {Icon::WHEN_KEPT,
       Side::OWNER_WHEN_KEPT,
       {HEAL, DRAIN, PENETRATE, SUMMON, REVIVAL, WEDGE_GENERATOR, MANALIZE, SOUL_USER, SOUL_PROTECTION}},
      {Icon::WHEN_KEPT, Side::OTHER_WHEN_KEPT, {THUNDERBOLT}},
      {Icon::WHEN_KEPT, Side::BY_SKILL, {PARAM_CHANGE, SHIFT_CURSE, SHISEN}},
  };
  const auto found =
      std::ranges::find_if(rules, [&](const IconRule& rule) { return std::ranges::count(rule.types, type) > 0; });
  return found == std::end(rules) ? rules[0] : *found;
}

// Settles the BY_SKILL types. UNKNOWN means that the skill's data names no side, and then no icon
// is made.
Region RegionBySkill(const Skill& skill) {
  const Region owner = skill.Region(), other = BattleUtils::Invert(owner);
  switch (skill.Type()) {
    case PARAM_CHANGE:
      // PercentDown is tested first, so a skill that has both methods counts as a reduction and
      // goes to the other side.
      if (GetSkillCalcMethod(skill, "PercentDown")) return other;
      return GetSkillCalcMethod(skill, "PercentUp") || GetSkillCalcMethod<SkillTypeDictionary>(skill) ? owner
                                                                                                      : Region::UNKNOWN;
    case CONFUSION: {
      const auto* picker = GetSkillCalcMethod<BackStagePicker>(skill);
      const SkillTarget target = picker ? picker->GetTarget() : SkillTarget::UNKNOWN;
      return target == SkillTarget::SELF ? owner : target == SkillTarget::ENEMY ? other : Region::UNKNOWN;
    }
    case CURSE:
    case SHIFT_CURSE: {
      const auto* turn = GetSkillCondition<TargetTurn>(skill);
      const Region cursed = turn ? turn->GetTargetRegion(owner) : Region::UNKNOWN;
      // CURSE sits on the side whose turn its condition names, SHIFT_CURSE on the opposite one.
      // With WHITE named, CURSE gives WHITE and SHIFT_CURSE gives BLACK. UNKNOWN is returned as it
      // is, never inverted.
      return skill.Type() == CURSE || cursed == Region::UNKNOWN ? cursed : BattleUtils::Invert(cursed);
    }
    case SHISEN:
      if (!skill.IsKeep()) return Region::UNKNOWN;
      return GetShisenType(skill) == Senki::Wind ? owner : other;
    default:
      // Of the BY_SKILL types only UNDEAD has no case of its own; its side follows from the target
      // of its effect.
      return BattleUtils::GetUndeadRegion(owner, skill.Effect()->Parameters().Target);
  }
}

// Lazy, so the HUD is looked up when the routine runs. The captures are copies and keep the skill
// and the id alive until then.
Routine2Ptr AddEntry(const SkillPtr& skill, const std::string& uqId, bool isPlayers, bool withoutFlash, float delay) {
  return Routine2::Lazy([=] {
    SkillStatusIconListView& icons = Props::Hud(isPlayers).IconStatus();
    return Routine2::Parallel({SideCounters::UpdateAnchor(TokenLocation::STATUSICON, isPlayers, true),
                               icons.AddIcon(skill->SkillDef(), uqId, withoutFlash, delay),
                               skill->Type() == POISON ? icons.SetPrevent(false, uqId) : Routine2::Empty()});
  });
}

// Updates the anchors once for a whole batch, which is why its callers remove each icon with
// updateAnchor false.
Routine2Ptr ThenUpdateAnchor(const Routine2Ptr& removals) {
  return Routine2::Serial({removals->EndTime(0.1f), StatusIconPresentation::UpdateAnchor()});
}

struct Auras {
  BySide<SkillList> introduced;
};

// The skill's Id is added to the icon id to tell auras apart: uqid "c7", primary, with Id "s5"
// gives "c7[True]s5". Recovery compares these strings, so a change here breaks saved ones.
std::string AuraId(const Skill& aura) {
  return StatusIconPresentation::GetUqId(aura) + aura.Id();
}

}  // namespace

namespace StatusIconPresentation {

// Dropping "_conv" lets a converted skill share the icon of the original: "c7_conv" and "c7" both
// give "c7[True]" for a primary skill.
std::string GetUqId(std::string_view skillUqId, bool isPrimary) {
  return Replace(skillUqId, "_conv", "") + (isPrimary ? "[True]" : "[False]");
}

std::string GetUqId(const ISkillDef& skill) {
  return GetUqId(skill.UqId, skill.IsPrimary);
}

std::string GetDragonBloodUqId(const ISkillDef& skill) {
  // The "_db" suffix keeps this icon apart from the skill's usual one, as both can be on the same
  // side.
  return GetUqId(SkillUtils::TrimCompositeSkillUqIDPostfix(skill.UqId), skill.IsPrimary) + "_db";
}

int GetIconCount(bool isPlayer) {
  const IBattleUI* hud = UIView::GetUI(isPlayer);
  return hud ? hud->IconStatus().GetIconCount() : 0;
}

// Null never gets an icon, and force overrides every other test. The exclusions come before the
// table, so they also hold for types marked ALWAYS.
bool IsRequiredStatusIcon(const Skill* skill, Region playersRegion, bool isForced) {
  if (!skill || isForced) return skill != nullptr;
  if (SkillUtils::IsClockWatcher(*skill) || dynamic_cast<const ClockBombDef*>(skill->SkillDef().get())) return false;
  // The opponent's trap must not be given away by an icon.
  if (skill->IsTrap() && skill->Region() != playersRegion) return false;
  if (Contains(skill->ParentSkillId(), "ISPR")) return false;
  // A skill of the horoscope group is judged by whether it is kept, not by its own type, while its
  // side below comes from the child type.
  const Icon shown = IsHoroscopeGroup(*skill) ? Icon::WHEN_KEPT : RuleOf(skill->Type()).shown;
  return shown == Icon::ALWAYS || (shown == Icon::WHEN_KEPT && skill->IsKeep());
}

Region DetermineTargetRegion(const Skill& skill, Region playersRegion) {
  // Any region other than the player's is treated as the opponent's, so the owner is one of the
  // two sides here.
  const Region owner = skill.Region() == playersRegion ? playersRegion : BattleUtils::Invert(playersRegion);
  switch (RuleOf(HoroscopePresentation::ToHoroscopeGroupChildSkillType(skill)).side) {
    case Side::OWNER:
      return owner;
    case Side::OTHER:
      return BattleUtils::Invert(owner);
    case Side::OWNER_WHEN_KEPT:
      return skill.IsKeep() ? owner : Region::UNKNOWN;
    case Side::OTHER_WHEN_KEPT:
      return skill.IsKeep() ? BattleUtils::Invert(owner) : Region::UNKNOWN;
    case Side::BY_SKILL:
      return RegionBySkill(skill);
    default:
      return Region::UNKNOWN;
  }
}

// Children of streams and horoscopes outlast the flip of their piece. Curses go only if kept, and
// a CURSE stays if it is self-cursed. Other skills go unless they pass the CTR_T check and have a
// FlippedSelf condition.
bool ShouldBeRemoveByFlip(const Skill& skill) {
  if (IsStellarStreamChild(skill.UqId()) || IsHoroscopeGroupChild(skill.UqId()) || skill.Type() == BURST_BARRIER)
    return false;
  if (skill.Type() == SHIFT_CURSE) return skill.IsKeep();
  if (skill.Type() == CURSE) return skill.IsKeep() && !SkillUtils::IsSelfCursedSkill(skill);
  return !(SkillUtils::SkillVerification(skill, SkillVerificationType::CTR_T) && GetSkillCondition<FlippedSelf>(skill));
}

Vector3 GetStatusIconPosition(const Skill& skill, Region playersRegion, Region targetRegion) {
  return Props::Hud(targetRegion == playersRegion).IconStatus().GetIconPosition(GetUqId(skill));
}

std::vector<IconPlace> IconsOf(const SkillPtr& skill, Region playersRegion, bool isForced) {
  if (!IsRequiredStatusIcon(skill.get(), playersRegion, isForced)) return {};
  const Region target = DetermineTargetRegion(*skill, playersRegion);
  // Returns before the dragon blood step, so a skill without a side gets no second icon either.
  if (target == Region::UNKNOWN) return {};
  std::vector<IconPlace> icons;
  for (const bool isPlayers : {true, false}) {
    // BOTH adds an icon on each side, the player's first. Otherwise just one matches: with the
    // player BLACK and the target WHITE, only the turn with isPlayers false does.
    if (target == Region::BOTH || (target == playersRegion) == isPlayers) icons.push_back({GetUqId(*skill), isPlayers});
  }
  // The second icon goes to the owner's side, whatever the target of the first.
  if (IsDragonBlood(*skill)) icons.push_back({GetDragonBloodUqId(*skill), skill->Region() == playersRegion});
  return icons;
}

// The places are worked out at once, while the HUD is touched only when the routine runs.
Routine2Ptr AddStatusIcon(const SkillPtr& skill, Region playersRegion, bool isForced, bool withoutFlash, float delay) {
  return ParallelOver(IconsOf(skill, playersRegion, isForced), [&](const IconPlace& icon) {
    return AddEntry(skill, icon.uqId, icon.isPlayers, withoutFlash, delay);
  });
}

Routine2Ptr AddStatusIcons(const SkillList& skills, Region playersRegion) {
  return ParallelOver(skills, [&](const SkillPtr& skill) { return AddStatusIcon(skill, playersRegion); });
}

Routine2Ptr FlashStatusIcon(const SkillPtr& skill, bool isPlayers) {
  return skill ? Props::Hud(isPlayers).IconStatus().FlashIcon(GetUqId(*skill)) : Routine2::Empty();
}

// Removes everything the skill brought along: its own icon, the dragon blood icon and those of a
// stream's children. The children are looked up while the routine is built, so the service must
// still list them then.
Routine2Ptr RemoveStatusIcon(const SkillPtr& deadSkill, bool updateAnchor) {
  if (!deadSkill) return Routine2::Empty();
  const Routine2Ptr removals = Routine2::Parallel(RemoveStatusIcon(GetUqId(*deadSkill), updateAnchor));
  if (IsDragonBlood(*deadSkill)) removals->Add(RemoveStatusIcon(GetDragonBloodUqId(*deadSkill), updateAnchor));
  if (IsStellarStream(*deadSkill)) removals->Add(RemoveStatusIcons(StellarStreamPresentation::ChildrenOf(*deadSkill)));
  return removals;
}

// Asks both sides, so the caller need not know where the icon was placed.
Routine2Ptr RemoveStatusIcon(std::string statusIconUqId, bool updateAnchor) {
  return Routine2::Lazy([=] {
    return Routine2::Parallel({Props::Hud(true).IconStatus().RemoveIcon(statusIconUqId),
                               Props::Hud(false).IconStatus().RemoveIcon(statusIconUqId),
                               updateAnchor ? UpdateAnchor() : Routine2::Empty()});
  });
}

Routine2Ptr RemoveStatusIcons(const SkillList& deadSkills) {
  return ThenUpdateAnchor(
      ParallelOver(deadSkills, [](const SkillPtr& skill) { return RemoveStatusIcon(skill, false); }));
}

// The ids are marked as primary here, so the icon of a skill that is not primary will not be
// matched.
Routine2Ptr RemoveStatusIcons(const std::vector<std::string>& skillUqIds) {
  return ThenUpdateAnchor(
      ParallelOver(skillUqIds, [](const std::string& uqId) { return RemoveStatusIcon(GetUqId(uqId, true), false); }));
}

Routine2Ptr UpdateAnchor() {
  return Routine2::Lazy([] {
    return Routine2::Parallel(
        {Props::Hud(true).IconStatus().UpdateAnchor(true), Props::Hud(false).IconStatus().UpdateAnchor(false)});
  });
}

}  // namespace StatusIconPresentation

namespace AuraPresentation {

// Refers to the live list, in order of introduction. Copy it before adding or removing auras while
// going through it.
const SkillList& IntroducedAuras(Region region) {
  return StageState<Auras>().introduced(region);
}

SkillList IntroducedAuras_BothRegion() {
  SkillList all = IntroducedAuras(Region::BLACK);
  std::ranges::copy(IntroducedAuras(Region::WHITE), std::back_inserter(all));
  return all;
}

// Other skills are ignored, so callers may pass any skill but null. Duplicates are not filtered
// out.
void AddIntroducedAura(const SkillPtr& aura) {
  if (aura->IsAura()) StageState<Auras>().introduced(aura->Region()).push_back(aura);
}

void RemoveIntroducedAura(const SkillPtr& aura) {
  SkillList& auras = StageState<Auras>().introduced(aura->Region());
  // Compares the skills themselves, not the pointers, and erases only the first match.
  const auto found = std::ranges::find_if(auras, [&](const SkillPtr& other) { return *other == *aura; });
  if (found != auras.end()) auras.erase(found);
}

void Clear() {
  StageState<Auras>() = {};
}

std::vector<std::string> IntroducedAuraIds() {
  std::vector<std::string> ids;
  for (const SkillPtr& aura : IntroducedAuras_BothRegion()) ids.push_back(AuraId(*aura));
  return ids;
}

// Replaces the present lists. An id without a living aura is skipped, and the order within each
// side is kept, because the ids are taken in the order in which IntroducedAuraIds wrote them.
void Recovery(const std::vector<std::string>& ids, const TurnStateMachine& stateMachine) {
  Clear();
  for (const std::string& id : ids) {
    const auto found = std::ranges::find_if(
        stateMachine.AllSkills, [&](const SkillPtr& skill) { return skill->IsAura() && AuraId(*skill) == id; });
    if (found != stateMachine.AllSkills.end()) AddIntroducedAura(*found);
  }
}

}  // namespace AuraPresentation

}  // namespace game

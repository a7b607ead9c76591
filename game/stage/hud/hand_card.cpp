/*
 * Turns a battle card into HandCard, the plain data that a hand slot shows. HandCard::Of copies
 * the card's figures and runs the To...Info builders with one slot index. A builder looks at the
 * card's primary skill and answers nothing when its question does not apply, so an empty optional
 * tells the piece to offer no such choice. IconDataOf treats the null skill in the same way.
 */
#include "game/stage/hud/hand_card.h"

#include <algorithm>

#include "engine/base/text.h"
#include "game/battle/skills/skill_type_extention.h"
#include "game/battle/states/redraw_targets.h"
#include "game/definitions/cards/card.h"
#include "game/definitions/skills/skill_def.h"
#include "game/stage/shows/side_counters.h"

namespace game {
namespace {

bool IsOfType(const BattleCard& card, std::initializer_list<SkillType> types) {
  return std::ranges::find(types, card.Skill_Primary->Type) != types.end();
}

// The common start of the builders: an Info with its slot filled in and its other fields at their
// defaults, for the caller to complete.
template <class Info>
std::optional<Info> InfoIf(bool isAsked, int slot) {
  if (!isAsked) return std::nullopt;
  Info info;
  info.PieceSlotIndex = slot;
  return info;
}

}  // namespace

std::optional<SkillIconAssetData> IconDataOf(const ISkillDef& skill) {
  if (skill.IsNull()) return std::nullopt;
  return SkillPresentation::ToSkillIconAssetData(skill);
}

bool IsRealSkill(const std::optional<SkillIconAssetData>& skill) {
  return skill && !Contains(skill->SkillId, "NullSkillDef");
}

std::optional<ConsumeSoulSelectInfo> ToConsumeSoulSelectInfo(const BattleCard& card, int slot) {
  return InfoIf<ConsumeSoulSelectInfo>(IsOfType(card, {SkillType::SOUL_PROTECTION, SkillType::SOUL_USER}), slot);
}

std::optional<ElementSelectInfo> ToElementSelectInfo(const BattleCard& card, int slot) {
  // The question needs a transferring skill and also a player for whom ElementPresentation wants
  // the UI, so the answer depends on more than the card.
  const bool transfers =
      IsOfType(card, {SkillType::TRANS_HEAL, SkillType::TRANS_POISON_BOLIDE, SkillType::TRANS_DAMAGE});
  return InfoIf<ElementSelectInfo>(transfers && !ElementPresentation::PlayerNoNeedUI(), slot);
}

std::optional<HoroscopeStatusSelectInfo> ToHoroscopeStatusSelectInfo(const BattleCard& card, int slot) {
  auto info = InfoIf<HoroscopeStatusSelectInfo>(card.IsLeader && IsOfType(card, {SkillType::HOROSCOPE}), slot);
  if (info) info->UqId = card.Skill_Primary->UqId;
  return info;
}

std::optional<TwinChildSelectInfo> ToTwinChildSelectInfo(const BattleCard& card, int slot) {
  const TwinSkillModel* twin = card.Skill_Primary->AsTwin();
  // A twin skill that is an alterna gets no question. Once info holds a value, twin cannot be
  // null, so the lines after the early return use it without another test.
  auto info = InfoIf<TwinChildSelectInfo>(twin && !twin->IsAlterna(), slot);
  if (!info) return info;
  info->UqId = twin->UqId;
  info->Id_First = IconDataOf(*twin->TwinChild_First);
  info->Name_First = twin->TwinChild_First->Name;
  info->Id_Second = IconDataOf(*twin->TwinChild_Second);
  info->Name_Second = twin->TwinChild_Second->Name;
  return info;
}

std::optional<RedrawTargetSelectViewInfo> ToRedrawTargetSelectViewInfo(const BattleCard& card, int slot) {
  auto info = InfoIf<RedrawTargetSelectViewInfo>(IsRedraw(card.Skill_Primary->Type), slot);
  if (info) info->MaxCount = GetDrawOut(*card.Skill_Primary);
  return info;
}

// buffBonus and debuffBonus are not set here and stay 1. Designated initializers must follow the
// order in which HandCard declares its fields, so a field moved there has to move here too.
HandCard HandCard::Of(const BattleCard& card, Region region, int emptySlotIndex) {
  return {.region = region,
          .emptySlotIndex = emptySlotIndex,
          .uqid = card.UqId,
          .assetID = card.AssetId,
          .voiceID = card.CharacterVoice,
          .tribe = card.Tribe,
          .isLeader = card.IsLeader,
          .isHelper = card.IsHelper,
          .lv = card.IsMaxLevel() ? 0 : card.Level,
          .atk = card.ATK,
          .skillID_primary = IconDataOf(*card.Skill_Primary),
          .skillID_secondary = IconDataOf(*card.Skill_Secondary),
          .skillLv_primary = card.Skill_Primary->Level,
          .skillLv_secondary = card.Skill_Secondary->Level,
          .skillUqId_primary = card.Skill_Primary->UqId,
          .twinSkillInfo = ToTwinChildSelectInfo(card, emptySlotIndex),
          .consumeSoulInfo = ToConsumeSoulSelectInfo(card, emptySlotIndex),
          .redrawTargetSelectViewInfo = ToRedrawTargetSelectViewInfo(card, emptySlotIndex),
          .elementSelectInfo = ToElementSelectInfo(card, emptySlotIndex),
          .horoscopeStatusSelectInfo = ToHoroscopeStatusSelectInfo(card, emptySlotIndex)};
}

}  // namespace game

// What a hand slot is told about its card, and the questions that the card asks before it is placed.
#pragma once

#include <optional>
#include <string>

#include "game/battle/fwd.h"
#include "game/definitions/battles/sides.h"
#include "game/services/assets/skill_assets.h"

namespace game {

struct HandChoiceInfo {
  int PieceSlotIndex = 0;
  bool IsPlayBackEnemy = false;  // the balloon hangs below its piece
};
struct ConsumeSoulSelectInfo : HandChoiceInfo {};
struct ElementSelectInfo : HandChoiceInfo {};
struct HoroscopeStatusSelectInfo : HandChoiceInfo {
  std::string UqId;
};
struct TwinChildSelectInfo : HandChoiceInfo {
  std::string UqId;
  std::optional<SkillIconAssetData> Id_First, Id_Second;
  std::string Name_First, Name_Second;
};
struct RedrawTargetSelectViewInfo : HandChoiceInfo {
  int MaxCount = 0;
};

// Nothing for a card that does not ask this.
std::optional<ConsumeSoulSelectInfo> ToConsumeSoulSelectInfo(const BattleCard& card, int slot);
std::optional<ElementSelectInfo> ToElementSelectInfo(const BattleCard& card, int slot);
std::optional<HoroscopeStatusSelectInfo> ToHoroscopeStatusSelectInfo(const BattleCard& card, int slot);
std::optional<TwinChildSelectInfo> ToTwinChildSelectInfo(const BattleCard& card, int slot);
std::optional<RedrawTargetSelectViewInfo> ToRedrawTargetSelectViewInfo(const BattleCard& card, int slot);

struct HandCard {
  // All of it, as a card of this side enters that slot.
  static HandCard Of(const BattleCard& card, Region region, int emptySlotIndex);

  Region region = Region::UNKNOWN;
  int emptySlotIndex = 0;
  std::string uqid, assetID, voiceID;
  Tribe tribe = Tribe::UNKNOWN;
  bool isLeader = false, isHelper = false;
  int lv = 0;  // 0: the highest
  int atk = 0;
  float buffBonus = 1, debuffBonus = 1;
  std::optional<SkillIconAssetData> skillID_primary, skillID_secondary;  // nothing: no such skill
  int skillLv_primary = 0, skillLv_secondary = 0;
  std::string skillUqId_primary;

  std::optional<TwinChildSelectInfo> twinSkillInfo;
  std::optional<ConsumeSoulSelectInfo> consumeSoulInfo;
  std::optional<RedrawTargetSelectViewInfo> redrawTargetSelectViewInfo;
  std::optional<ElementSelectInfo> elementSelectInfo;
  std::optional<HoroscopeStatusSelectInfo> horoscopeStatusSelectInfo;
};

std::optional<SkillIconAssetData> IconDataOf(const ISkillDef& skill);  // nothing for the null skill
bool IsRealSkill(const std::optional<SkillIconAssetData>& skill);      // neither nothing nor the null skill

}  // namespace game

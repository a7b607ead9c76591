// What skills look like: for each skill group its icons, effects and colour.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/enum_names.h"
#include "engine/base/json.h"
#include "engine/run/routine.h"
#include "game/base/names.h"

namespace game {

class BattleDeck;
class Skill;
struct ISkillDef;

NAMED_ENUM(SkillAssetType, UNKNOWN = 0, ICON = 1, STATUS_ICON = 2, INVOKE_EFFECT = 3, BOARD_EFFECT = 4, TEXT = 5,
           UI_EFFECT = 6, COLOR = 7);

// The first twelve are plain; the next two move; from 5000 on there are several at once.
NAMED_ENUM(SkillColor, Unknown = -1, Blue = 0, Green = 1, LightBlue = 2, Purple = 3, Red = 4, Red_Orange = 5,
           Red_Purple = 6, Yellow = 7, IceBlue = 8, LightYellow = 9, BadgeGray = 10, SoulBlue = 11, Rainbow = 1000,
           Wave = 1001, Purple_Orange = 5000, Blue_Purple_Orange_Green = 5001, LightYellow_Green = 6000,
           LightYellow_LightBlue = 6001, Purple_Green = 6002, Purple_RedPurple = 6003, RedOrange_LightYellow = 6004,
           RedOrange_LightYellow_Blue = 6005);

namespace SkillColorExtention {
inline bool IsMultiSkillColor(SkillColor color) {
  return color >= SkillColor::Purple_Orange;
}
// Two of those with several colours are shown as red.
inline SkillColor Flatten(SkillColor color) {
  return color == SkillColor::Purple_Orange || color == SkillColor::Blue_Purple_Orange_Green ? SkillColor::Red : color;
}
}  // namespace SkillColorExtention

// Ids of assets for battle particles and vector screens.
struct SkillAssetPreset {
  std::string Invoke, BoardIcon, SkillIcon, StatusIcon, Text;
  SkillColor Color = SkillColor::Unknown;
  std::vector<std::string> UIEffects;
};

// The table, an asset of the battle particles: {"presets":{"strike":{"SkillIcon":"DMG","Color":"Purple"}},
// "groups":{"DMG_S1":"strike"}}. Groups that name the same preset share it.
class SkillAssetMap {
 public:
  explicit SkillAssetMap(const JsonNode& json);
  // In any letter case. "HL_T2" without an entry looks like "HL_T", or else like "HL". Without those it has no icon, no
  // effect and no colour, and is reported once: cards can be newer than this table.
  SkillAssetPreset& GetSkillAssetInfo(std::string_view skillGroupId);

 private:
  std::map<std::string, std::shared_ptr<SkillAssetPreset>, std::less<>> groups_;  // by the id in lower case
};
void RegisterSkillAssets();  // makes the table known to the bundles

namespace SkillAssetMapper {

Steps Initialize();  // loads the table, once
bool IsInitialized();

// These need the table.
SkillColor GetSkillColor(const ISkillDef& skill);  // of a clock skill: what it counts for
SkillColor GetSkillColor(const Skill& skill);
SkillColor GetSkillColor(std::string_view skillId);
SkillColor GetSkillColorByGroupId(std::string_view skillGroupId);
SkillColor RegisterForceSkillColor(std::string_view skillId, SkillColor color);  // the one before
const std::vector<std::string>& GetUIEffects(std::string_view skillId);
// ICON, STATUS_ICON, INVOKE_EFFECT, BOARD_EFFECT or TEXT; anything else raises std::invalid_argument.
std::string GetSkillAssetId(std::string_view skillId, SkillAssetType type);

}  // namespace SkillAssetMapper

// The colour of what an enhancing skill enhances; yellow for several kinds.
namespace SkillColorUtils {
SkillColor GetEnhanceSkillTargetColor(const Skill& skill);
SkillColor GetEnhanceSkillTargetColorWithHighCost(const Skill& skill);
}  // namespace SkillColorUtils

// The icon of a skill: the frame of "icon_skill" that shows it.
struct SkillIconAssetData {
  explicit SkillIconAssetData(std::string_view skillId);
  std::string SkillId, AssetId;
  SkillColor Color = SkillColor::Blue;
};

namespace SkillPresentation {
SkillIconAssetData ToSkillIconAssetData(const ISkillDef& definition);
SkillIconAssetData ToSkillIconAssetData(const ISkillDef& definition, std::string_view specificSkillId);
}  // namespace SkillPresentation

// A desire skill bears the icon and the effects of what it grants: "S_DSR_" becomes "S_DSR_HL".
namespace DesirePresentation {
std::string ToDesireAssetId(std::string_view assetId, const ISkillDef* definition);
}
// Those of a battle's decks, for the skills that only know their parent's id.
namespace DesireSkillIconPresentation {
void RegisterSkillIconId(const BattleDeck& playersDeck, const BattleDeck& enemysDeck);
}

}  // namespace game

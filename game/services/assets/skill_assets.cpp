/*
 * Answers how a skill looks by turning its id into a group id and looking that up in a
 * SkillAssetMap, which Initialize loads into the loop's state. SkillAssetMapper reads colours,
 * effects and asset ids from the preset found there, and SkillColorUtils uses the same table for
 * the colour of what a skill enhances. Icons take one more step: SkillIconAssetData picks the base
 * id, then DesirePresentation adds an ending that depends on the skill a desire grants. Those
 * endings are kept in the same state and start afresh with RegisterSkillIconId.
 */
#include "game/services/assets/skill_assets.h"

#include <stdexcept>
#include <utility>

#include "engine/base/text.h"
#include "engine/bundles/asset_bundle.h"
#include "engine/run/loop_state.h"
#include "game/base/crash_report.h"
#include "game/battle/setup/battle_deck.h"
#include "game/battle/skills/clock_skill_def.h"
#include "game/battle/skills/skill_factory.h"
#include "game/battle/skills/skill_filter.h"
#include "game/battle/skills/skill_utils.h"
#include "game/definitions/cards/card.h"
#include "game/definitions/skills/skill_codes.h"
#include "game/definitions/skills/skill_group_ids.h"
#include "game/definitions/skills/skill_param.h"
#include "game/models/cards/card_sort.h"
#include "game/services/assets/asset_bundle_utils.h"

namespace game {
namespace {

constexpr std::string_view NULL_SKILL = "NullSkillDef";

// The endings are filled from the decks by RegisterSkillIconId and on demand by ToDesireAssetId.
// They are needed because a granted skill names its parent's id but cannot reach the parent
// itself.
struct SkillAssetsState {
  std::shared_ptr<SkillAssetMap> map;
  std::map<std::string, std::string> desireEndings;  // by the id of a desire skill
};

// The part of the child's Id before the first underscore: "HL_T2" gives "HL", and an Id without an
// underscore is taken whole. A PROTECTION child also gets the name of what it protects from, in
// capitals. Without a child there is no ending, and the asset id stays as it is.
std::string EndingOf(const DesireSkillModel& desire) {
  if (!desire.DesireChild) return {};
  const ISkillDef& child = *desire.DesireChild;
  const std::string code = child.Id.substr(0, child.Id.find('_'));
  return child.Type == SkillType::PROTECTION ? code + ToUpper(EnumName(ToAntiDamageInterest(child.Method))) : code;
}

SkillAssetMap& Map() {
  const auto& map = LoopState<SkillAssetsState>().map;
  if (!map) throw std::logic_error("The looks of skills have not been loaded.");
  return *map;
}

// The result is the shared preset itself and not a copy, so a change to it shows in each group
// that names it.
SkillAssetPreset& PresetOf(std::string_view skillId) {
  return Map().GetSkillAssetInfo(SkillGroupIdRegistry::ToSkillGroupID(skillId));
}

// Takes off one clock at most. A clock without an origin stands for itself.
const ISkillDef& Unwrapped(const ISkillDef& definition) {
  const auto* clock = dynamic_cast<const AbstractClockSkillDef*>(&definition);
  return clock && clock->OriginDef ? *clock->OriginDef : definition;
}

SkillColor ColorOfType(SkillType type) {
  const std::string_view group = SkillUtils::SkillTypeToGroupId(type);
  return group.empty() ? SkillColor::Yellow : SkillAssetMapper::GetSkillColorByGroupId(group);
}

}  // namespace

// Presets are read first because the groups refer to them by name. A colour name that is not in
// the enum becomes Unknown, whereas a group naming a missing preset makes the whole table fail.
// Presets that no group names are dropped at the end.
SkillAssetMap::SkillAssetMap(const JsonNode& json) {
  std::map<std::string, std::shared_ptr<SkillAssetPreset>, std::less<>> presets;
  for (const JsonMember& member : json["presets"].Members()) {
    const JsonNode& node = member.value;
    auto preset = std::make_shared<SkillAssetPreset>();
    preset->Invoke = node["Invoke"].Value();
    preset->BoardIcon = node["BoardIcon"].Value();
    preset->SkillIcon = node["SkillIcon"].Value();
    preset->StatusIcon = node["StatusIcon"].Value();
    preset->Text = node["Text"].Value();
    preset->Color = EnumNamed<SkillColor>(node["Color"].Value()).value_or(SkillColor::Unknown);
    for (const JsonNode& effect : node["UIEffects"].Items()) preset->UIEffects.emplace_back(effect.Value());
    presets[std::string(member.Key())] = std::move(preset);
  }
  for (const JsonMember& member : json["groups"].Members()) {
    const auto preset = presets.find(member.value.Value());
    if (preset == presets.end()) {
      throw std::invalid_argument("there are no looks named " + std::string(member.value.Value()));
    }
    groups_[ToLower(member.Key())] = preset->second;
  }
}

// Tries three ids in turn, each cut from the one before: "HL_T2" is sought as "hl_t2", then
// without its last digits as "hl_t", then up to the underscore as "hl". For an id made of digits
// alone, find_last_not_of gives npos, and npos + 1 is 0, so the whole id is erased.
SkillAssetPreset& SkillAssetMap::GetSkillAssetInfo(std::string_view skillGroupId) {
  const std::string whole = ToLower(skillGroupId);
  std::string id = whole;
  auto found = groups_.find(id);
  if (found == groups_.end()) found = groups_.find(id.erase(id.find_last_not_of("0123456789") + 1));
  if (found == groups_.end()) found = groups_.find(id.substr(0, id.find('_')));
  if (found == groups_.end()) {
    CrashReportHelper::LogException(std::out_of_range("can't get information for " + std::string(skillGroupId)));
    // The empty preset is stored under the whole id, not the shortened one. The next request finds
    // it at once and reports nothing, while other ids of the same family are still looked up for
    // themselves.
    found = groups_.emplace(whole, std::make_shared<SkillAssetPreset>()).first;
  }
  return *found->second;
}

void RegisterSkillAssets() {
  RegisterAssetType<SkillAssetMap>({.kinds = {"data"}, .make = [](AssetSource& source) {
                                      return std::make_shared<SkillAssetMap>(JsonNode::Parse(source.bytes));
                                    }});
}

Steps SkillAssetMapper::Initialize() {
  if (IsInitialized()) co_return;
  const auto load = AssetBundleUtils::LoadBattleParticleMapper();
  co_yield load;
  // If the load brought no table, this stays null, IsInitialized() remains false and a later call
  // loads again.
  LoopState<SkillAssetsState>().map = load->GetAsset<SkillAssetMap>();
  CardSorter::SetSkillIconLookup([](const ISkillDef& skill) {
    // Sorting cards may ask before the table is there, and Map() would throw then, so the check is
    // made at each call.
    return IsInitialized() ? SkillPresentation::ToSkillIconAssetData(skill).AssetId : "";
  });
}

bool SkillAssetMapper::IsInitialized() {
  return LoopState<SkillAssetsState>().map != nullptr;
}

SkillColor SkillAssetMapper::GetSkillColor(const ISkillDef& skill) {
  return GetSkillColor(Unwrapped(skill).Id);
}
SkillColor SkillAssetMapper::GetSkillColor(const Skill& skill) {
  return GetSkillColor(*skill.SkillDef());
}
SkillColor SkillAssetMapper::GetSkillColor(std::string_view skillId) {
  return PresetOf(skillId).Color;
}
SkillColor SkillAssetMapper::GetSkillColorByGroupId(std::string_view skillGroupId) {
  return Map().GetSkillAssetInfo(skillGroupId).Color;
}

SkillColor SkillAssetMapper::RegisterForceSkillColor(std::string_view skillId, SkillColor color) {
  // Returns the colour until now, so that a caller can put it back with a second call. Groups
  // sharing the preset change along with this one.
  return std::exchange(PresetOf(skillId).Color, color);
}

const std::vector<std::string>& SkillAssetMapper::GetUIEffects(std::string_view skillId) {
  return PresetOf(skillId).UIEffects;
}

std::string SkillAssetMapper::GetSkillAssetId(std::string_view skillId, SkillAssetType type) {
  // Comes before the table is touched, so the null skill has an answer even when nothing is
  // loaded.
  if (skillId == NULL_SKILL) return "null";
  const SkillAssetPreset& preset = PresetOf(skillId);
  switch (type) {
    case SkillAssetType::ICON:
      return preset.SkillIcon;
    case SkillAssetType::STATUS_ICON:
      return preset.StatusIcon;
    case SkillAssetType::INVOKE_EFFECT:
      return preset.Invoke;
    case SkillAssetType::BOARD_EFFECT:
      return preset.BoardIcon;
    case SkillAssetType::TEXT:
      return preset.Text;
    case SkillAssetType::UI_EFFECT:
      throw std::invalid_argument("GetUIEffects()を使ってください");
    case SkillAssetType::COLOR:
      throw std::invalid_argument("GetSkillColor()を使ってください");
    default:
      throw std::invalid_argument("unknown SkillAssetType: " + std::string(EnumName(type)));
  }
}

SkillColor SkillColorUtils::GetEnhanceSkillTargetColor(const Skill& skill) {
  const SkillFilter* filter = FilterOfSkillsOnBoard(skill);
  // Without a filter the target has to be read from the skill's raw parameters.
  if (!filter) return GetEnhanceSkillTargetColorWithHighCost(skill);
  // One colour can stand for exactly one target type; none or several give yellow.
  if (filter->IsOnlyConvertSkill() || filter->IsRevenge() || filter->TargetSkillType().size() != 1) {
    return SkillColor::Yellow;
  }
  return ColorOfType(filter->TargetSkillType().front());
}

SkillColor SkillColorUtils::GetEnhanceSkillTargetColorWithHighCost(const Skill& skill) {
  const ISkillDef& definition = Unwrapped(*skill.SkillDef());
  const JsonNode param = SkillFactory::ConvertExtendParameter(definition.Param, definition.Condition);
  const auto option = SkillParamParser::Parse("convert_skill_option", param, ConvertSkillOption::NEVER);
  if (option == ConvertSkillOption::ONLY_CONVERT_SKILL || SkillParamParser::Parse("is_revenge", param, false)) {
    return SkillColor::Yellow;
  }
  const auto group = SkillParamParser::Parse<std::string>("skill", param, "");
  // A comma means a list of groups: "DMG" gives that group's colour, "DMG,HL" gives yellow, and so
  // does a missing parameter.
  return group.empty() || Contains(group, ",") ? SkillColor::Yellow : SkillAssetMapper::GetSkillColorByGroupId(group);
}

SkillIconAssetData::SkillIconAssetData(std::string_view skillId) : SkillId(skillId) {
  // The null skill keeps an empty AssetId and the default Blue, and needs no table.
  if (skillId == NULL_SKILL) return;
  const bool isOwnAsset = Contains(skillId, "CELL") || skillId == "AVOID";
  // Ids containing "CELL" and the id "AVOID" are themselves the names of their icons. A cell still
  // takes its colour from the table; AVOID is red without asking it.
  AssetId = isOwnAsset ? SkillId : SkillAssetMapper::GetSkillAssetId(skillId, SkillAssetType::ICON);
  Color = skillId == "AVOID" ? SkillColor::Red : SkillAssetMapper::GetSkillColor(skillId);
}

SkillIconAssetData SkillPresentation::ToSkillIconAssetData(const ISkillDef& definition) {
  return ToSkillIconAssetData(definition, definition.Id);
}

SkillIconAssetData SkillPresentation::ToSkillIconAssetData(const ISkillDef& definition,
                                                           std::string_view specificSkillId) {
  SkillIconAssetData data(specificSkillId);
  // The id shown may differ from the definition's own, but the ending follows the definition.
  if (specificSkillId != NULL_SKILL) data.AssetId = DesirePresentation::ToDesireAssetId(data.AssetId, &definition);
  return data;
}

// A desire skill adds its own ending, so "S_DSR_" with a child "HL_T2" becomes "S_DSR_HL". Another
// skill gets its parent's ending if the id starts with "S_DSR_" and the parent is known; otherwise
// the id comes back unchanged, as it does without a definition. An ending once stored is used
// until the next RegisterSkillIconId.
std::string DesirePresentation::ToDesireAssetId(std::string_view assetId, const ISkillDef* definition) {
  if (const auto* clock = dynamic_cast<const LifeTimeClockDef*>(definition)) definition = clock->OriginDef.get();
  std::string id(assetId);
  if (!definition) return id;
  auto& endings = LoopState<SkillAssetsState>().desireEndings;
  if (const DesireSkillModel* desire = definition->AsDesire()) {
    return id + endings.try_emplace(desire->Id, EndingOf(*desire)).first->second;
  }
  const auto parent = id.starts_with("S_DSR_") ? endings.find(definition->ParentSkillId) : endings.end();
  return parent == endings.end() ? id : id + parent->second;
}

void DesireSkillIconPresentation::RegisterSkillIconId(const BattleDeck& playersDeck, const BattleDeck& enemysDeck) {
  auto& endings = LoopState<SkillAssetsState>().desireEndings;
  // Endings of an earlier battle must go first, since try_emplace does not replace them. For the
  // same reason the player's deck, read first, wins over the enemy's when both hold one desire id.
  endings.clear();
  for (const BattleDeck* deck : {&playersDeck, &enemysDeck}) {
    for (const BattleCardPtr& card : deck->AllCards) {
      if (const DesireSkillModel* desire = card->Skill_Primary->AsDesire())
        endings.try_emplace(desire->Id, EndingOf(*desire));
    }
  }
}

}  // namespace game

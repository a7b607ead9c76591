/*
 * Keeps the fields of each side in an ordered map and turns a placement into skills. Register
 * stores the marked cells as bits together with the type read from the parent's parameters.
 * Process then walks the active fields of the acting side, builds a child definition for each from
 * the INSIDE or OUTSIDE table and registers the skill. GetDamageType goes through the same filter
 * and tables without making skills, so a change to either affects both. A child carries its origin
 * in its uqid, which CreateSkillDef writes and the uqid functions take apart, so these must change
 * together.
 */
#include "game/battle/states/damage_field_service.h"

#include <algorithm>
#include <stdexcept>

#include "engine/base/describe.h"
#include "engine/base/text.h"
#include "game/base/crash_report.h"
#include "game/battle/board/board.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/damage/dmg_type.h"
#include "game/battle/skills/board_area.h"
#include "game/battle/skills/skill_factory.h"
#include "game/battle/states/action_infos.h"
#include "game/battle/states/generated_skills.h"
#include "game/battle/states/skill_activity_registry.h"
#include "game/definitions/skills/skill_param.h"

namespace game {
namespace {

constexpr std::string_view FIELD_FAMILY = "DamageField_";

// One row of the tables: the element that GetDamageType reports, and the id, step and life-time
// end that CreateSkillDef gives to the child.
struct FieldSkill {
  DamageElement element;
  std::string_view id;
  std::string_view step;
  std::string_view end;
};
// The rows follow DamageFieldType without Unknown: TB_DMG = 1 reads row 0, FB_ATK = 3 reads row 2.
// IsDfStrong tells strong from weak by these ids, so no id in OUTSIDE may begin with one of them.
constexpr FieldSkill INSIDE[] = {{DamageElement::Thunder, "TB", "7F", "5B"},
                                 {DamageElement::Poison, "PS", "9A", "END"},
                                 {DamageElement::Fire, "FB", "9G", "5B"}};
// The first two types strike alike outside, but each needs its row because the type is the index.
constexpr FieldSkill OUTSIDE[] = {{DamageElement::SkillDmg, "DMG", "5F", "7E"},
                                  {DamageElement::SkillDmg, "DMG", "5F", "7E"},
                                  {DamageElement::AtkExtra, "EATK", "6M", "END"}};

// What a field strikes with when a piece is placed in it, or else.
const FieldSkill& FieldSkillOf(DamageFieldType type, bool isContains) {
  // Catches Unknown, the default that Register stores, which would otherwise become index -1.
  if (type < DamageFieldType::TB_DMG || type > DamageFieldType::FB_ATK) {
    throw std::invalid_argument(
        "ISkillEffect への変換に失敗しました. 範囲内かどうか: " + std::string(isContains ? "True" : "False") +
        ", DamageFieldType: " + std::string(EnumName(type)));
  }
  return (isContains ? INSIDE : OUTSIDE)[static_cast<int>(type) - 1];
}

bool ContainsCell(const DamageFieldInfo& field, Location location) {
  return (field.TargetCells & BitOf(location)) != 0;
}

SkillDefPtr CreateSkillDef(const DamageFieldInfo& field, Location location) {
  const ISkillDef& parent = *field.ParentSkill;
  // With no cell marked, no location is contained, so such a field strikes by the OUTSIDE table.
  if (field.TargetCells == 0) CrashReportHelper::LogException(std::invalid_argument("fieldCellsが空"));
  const bool isContains = ContainsCell(field, location);
  const FieldSkill& kind = FieldSkillOf(field.DamageFieldType, isContains);
  GeneratedSkill skill = ChildOf(parent);
  // An aura field of type TB_DMG gives an ending with "A_TB" inside and "A_DMG" outside.
  // IsGeneratedByDfAura and IsDfStrong rely on this order of family, "A_" and id.
  skill.UqId =
      parent.UqId + SlotEnding(parent.IsPrimary, FIELD_FAMILY) + (parent.IsAura ? "A_" : "") + std::string(kind.id);
  skill.Id = kind.id;
  skill.LifeTime_End = kind.end;
  skill.Exec = kind.step;
  // The child takes the blocks nested in the parent's built parameters, not the parent's own
  // Param.
  skill.Param = parent.BuiltParam["param"];
  skill.Var = parent.BuiltParam["var"];
  skill.Const = parent.BuiltParam["const"];
  if (isContains) {
    skill.Method = "ByOddEvenPieces>>amount>>Whisper";
    // Cloned so that the keys set below stay out of the parent's parameters, from which later
    // children are built too.
    skill.Param = skill.Param ? skill.Param.Clone() : JsonNode::Object();
    skill.Param.Set("cell_status", "odd_even");
    skill.Param.Set("count_phase", "after_flipped");
  }
  return ChildDefinition(std::move(skill), parent);
}

}  // namespace

// --- keys

DamageFieldInfoKey::DamageFieldInfoKey(std::string_view uqid, std::string_view id)
    : Uqid(TrimDfGeneratedPostfix(uqid)), Id(Replace(id, "_lifetime_watcher", "")) {}

DamageFieldInfoKey::DamageFieldInfoKey(const ISkillDef& skill) : DamageFieldInfoKey(skill.UqId, skill.Id) {}

std::string TrimDfGeneratedPostfix(std::string_view uqId) {
  // When there is no such ending, the position is npos and substr keeps the whole uqid.
  return std::string(uqId.substr(0, FindSlotEnding(uqId, FIELD_FAMILY)));
}
bool IsGeneratedByDf(std::string_view uqId) {
  return FindSlotEnding(uqId, FIELD_FAMILY) != uqId.npos;
}
bool IsGeneratedByDfAura(std::string_view uqId) {
  return FindSlotEnding(uqId, "DamageField_A_") != uqId.npos;
}
bool IsDfStrong(std::string_view uqId) {
  const std::size_t at = uqId.find(FIELD_FAMILY);
  if (at == uqId.npos || !IsGeneratedByDf(uqId)) return false;
  // What follows the family name is an optional "A_" and the id: "DamageField_A_PS" leaves "PS",
  // which is in INSIDE, and "DamageField_DMG" leaves "DMG", which is not. Text behind the id does
  // not matter.
  std::string_view id = uqId.substr(at + FIELD_FAMILY.size());
  if (id.starts_with("A_")) id.remove_prefix(2);
  return std::ranges::any_of(INSIDE, [&](const FieldSkill& skill) { return id.starts_with(skill.id); });
}

// --- fields

void DamageFieldService::Register(const SkillDefPtr& parent,
                                  const std::vector<const GameBoardCellModel*>& targetCells) {
  CellBits cells = 0;
  for (const GameBoardCellModel* cell : targetCells) cells |= BitOf(cell->Location());
  fields_(parent->Region)[DamageFieldInfoKey(*parent)] = {
      parent, cells, SkillParamParser::Parse("damage_field_type", parent->Param, DamageFieldType::Unknown),
      SkillParamParser::Parse("odd_even", parent->Param, CellPatternPair::NONE)};
}

void DamageFieldService::Remove(const ISkillDef& parent) {
  fields_(parent.Region).Remove(DamageFieldInfoKey(parent));
}

// The pointers lead into fields_ and hold only until the map of that side changes.
std::vector<const DamageFieldInfo*> DamageFieldService::GetActive(Region side,
                                                                  const std::vector<GenerativeInfo>& summons,
                                                                  const SkillActivityRegistry& activity) const {
  std::vector<const DamageFieldInfo*> active;
  for (const auto& [key, field, place] : fields_(side)) {
    const std::string& parent = field.ParentSkill->UqId;
    // A field whose parent is frozen or among the summoned primary skills is only passed over. It
    // stays registered and counts again once that no longer holds.
    if (!ContainsGeneratedPrimarySkillByUqId(summons, parent) && !activity.IsFrozen(parent)) active.push_back(&field);
  }
  return active;
}

void DamageFieldService::Process(ModelVisitor& mVisitor, Location location, TurnStateMachine& machine, bool isAura) {
  for (const DamageFieldInfo* field :
       GetActive(mVisitor.TurnRegion, mVisitor.SummonInfos, mVisitor.SkillActivityRegistry)) {
    if (field->ParentSkill->IsAura == isAura)
      RegisterChild(SkillFactory::Create(CreateSkillDef(*field, location)), mVisitor, machine);
  }
}

std::vector<DamageElement> DamageFieldService::GetDamageType(Region side, Location location,
                                                             const std::vector<GenerativeInfo>& summons,
                                                             const SkillActivityRegistry& activity) const {
  std::vector<DamageElement> types;
  // Takes the fields of auras and of other skills together, in map order, whereas Process handles
  // them in separate calls.
  for (const DamageFieldInfo* field : GetActive(side, summons, activity)) {
    types.push_back(FieldSkillOf(field->DamageFieldType, ContainsCell(*field, location)).element);
  }
  return types;
}

DamageFieldService::FieldOfTurn DamageFieldService::GetDamageField(Region side, const DamageFieldInfoKey& key,
                                                                   int turnCount) const {
  const DamageFieldInfo* field = fields_(side).Find(key);
  if (!field) throw std::out_of_range("no damage field of " + key.Uqid + "," + key.Id);
  // Turns 1 and 2 give part 1, which is odd; turns 3 and 4 give part 2, which is even.
  const bool isEven = (turnCount + 1) / 2 % 2 == 0;  // each part has two turns, one for each side
  return {field->DamageFieldType, SingleByOddEven(field->CellPatternPair, isEven)};
}

void DamageFieldInfoKey::Describe(Members& m) {
  m("Uqid", Uqid)("Id", Id);
}
void DamageFieldInfo::Describe(Members& m) {
  m("ParentSkill", ParentSkill)("TargetCells", TargetCells);
  m("DamageFieldType", DamageFieldType)("CellPatternPair", CellPatternPair);
}
void DamageFieldService::Describe(Members& m) {
  m("Registry", fields_);
}

}  // namespace game

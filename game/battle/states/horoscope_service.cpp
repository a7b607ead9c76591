/*
 * Turns a firing group skill into a child skill whose kind depends on whether its side has day or
 * night. Activate gives a side its leader and first status, and RegisterAndCreateSkill does
 * nothing before that. It picks type, id and parameters by the status, keeps the child in the
 * side's list and notes a kept parent as fired this turn. Reset, run when the acting side draws,
 * removes the children and moves the noted parents to the older list. Children are known by a
 * marker in their uqid, which the helpers at the end find and cut off.
 */
#include "game/battle/states/horoscope_service.h"

#include <algorithm>

#include "engine/base/describe.h"
#include "engine/base/text.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/skills/skill.h"
#include "game/battle/states/generated_skills.h"

namespace game {

// Stands between the parent's uqid and the child's own ending. RegisterAndCreateSkill writes it
// and the helpers below search for it, so both must use the same text.
constexpr std::string_view HOROSCOPE_FAMILY = "_HoroscopeGroupChild";

void HoroscopeService::Activate(const SkillPtr& skill) {
  Side& side = sides_(skill->Region());
  side.leaderSkill = skill;
  // A later leader replaces the skill but not the status: a side that has night stays NOCTURNAL.
  if (side.status == HoroscopeStatus::NONE) side.status = HoroscopeStatus::DIURNAL;
}

void HoroscopeService::SetHoroscopeStatus(Region side, HoroscopeStatus status) {
  if (sides_(side).leaderSkill) ForceSetHoroscopeStatus(side, status);
}

void HoroscopeService::ForceSetHoroscopeStatus(Region side, HoroscopeStatus status) {
  // NONE is passed over, so a side that once had a status does not fall back to having none.
  if (status != HoroscopeStatus::NONE) sides_(side).status = status;
}

// A side with status NONE is treated like day here. The default case serves HOROSCOPE_TBHL, but
// also takes a type outside the group.
SkillType HoroscopeService::GetChildSkillType(const ISkillDef& skill) const {
  const bool isNight = Status(skill.Region) == HoroscopeStatus::NOCTURNAL;
  switch (skill.Type) {
    case SkillType::HOROSCOPE_DMGHL:
      return isNight ? SkillType::HEAL : SkillType::DAMAGE;
    case SkillType::HOROSCOPE_DRPS:
      return isNight ? SkillType::POISON : SkillType::DRAIN;
    case SkillType::HOROSCOPE_DRDMG:
      return isNight ? SkillType::DAMAGE : SkillType::DRAIN;
    default:
      return isNight ? SkillType::HEAL : SkillType::THUNDERBOLT;
  }
}

static std::string ChildIdOf(SkillType type, std::string_view ending) {
  const std::string_view code = type == SkillType::HEAL     ? "HL_"
                                : type == SkillType::DAMAGE ? "DMG_"
                                : type == SkillType::POISON ? "PS_"
                                : type == SkillType::DRAIN  ? "DR_"
                                                            : "TB_";
  return std::string(code).append(ending);
}

std::string HoroscopeService::GetChildSkillID(const ISkillDef& skill) const {
  return ChildIdOf(GetChildSkillType(skill), skill.IsAura ? "A1" : "S1");
}

// Five kinds times three endings, the same ids that ChildIdOf can put together; a new kind or
// ending must be added in both places. The array is static, so the reference stays valid.
const std::array<std::string_view, 15>& HoroscopeService::GetChildIds() {
  static constexpr std::array<std::string_view, 15> ids = {"TB_S1",  "HL_S1",  "DMG_S1",  "DR_S1",  "PS_S1",
                                                           "TB_SC1", "HL_SC1", "DMG_SC1", "DR_SC1", "PS_SC1",
                                                           "TB_A1",  "HL_A1",  "DMG_A1",  "DR_A1",  "PS_A1"};
  return ids;
}

void HoroscopeService::RegisterAndCreateSkill(const SkillPtr& skill, const HoroscopeSkillGenData& genData,
                                              ModelVisitor& mVisitor, TurnStateMachine& machine) {
  Side& side = sides_(skill->Region());
  // Without a status there is no child, and the parent is not noted as fired either.
  if (side.status == HoroscopeStatus::NONE) return;
  const ISkillDef& parent = *skill->SkillDef();
  const SkillType type = GetChildSkillType(parent);
  const JsonNode& param = side.status == HoroscopeStatus::DIURNAL ? genData.Diurnal : genData.Nocturnal;

  GeneratedSkill child = ChildOf(parent);
  // A primary parent "X" that strikes as DAMAGE gives "X_HoroscopeGroupChildTrueDAMAGE". As the
  // type is part of it, the day child and the night child of one parent have different uqids.
  child.UqId =
      parent.UqId + std::string(HOROSCOPE_FAMILY) + (parent.IsPrimary ? "True" : "False") + std::string(EnumName(type));
  // The aura is asked first, so it gives A1 whether kept or not. A DRAIN child is DR_A1 for an
  // aura, DR_S1 for a kept parent and DR_SC1 for one that is not kept.
  child.Id = ChildIdOf(type, parent.IsAura ? "A1" : parent.Keep ? "S1" : "SC1");
  child.Keep = parent.Keep;
  child.LifeTime_End = "5B";
  child.Exec = type == SkillType::HEAL     ? "8F"
               : type == SkillType::DAMAGE ? "5F"
               : type == SkillType::POISON ? (parent.IsAura ? "9B" : "9A")
               : type == SkillType::DRAIN  ? "7B"
                                           : "7F";
  child.Method = genData.Method;
  child.IsAura = parent.IsAura;
  child.Param = param["param"];
  child.Var = param["var"];
  child.Const = param["const"];
  side.children.Write().push_back(CreateLastingChild(ChildDefinition(std::move(child), parent), mVisitor, machine));

  // Compares uqids and not pointers, so another object of the same skill counts as already listed.
  auto isIt = [&](const SkillPtr& other) { return other->UqId() == skill->UqId(); };
  if (parent.Keep && std::ranges::none_of(*side.invoked, isIt)) side.invokedThisTurn.Write().push_back(skill);
}

void HoroscopeService::Reset(ModelVisitor& mVisitor, TurnStateMachine& machine) {
  Side& side = sides_(mVisitor.TurnRegion);
  // The children must be removed before the list is cleared, since the list is what tells
  // RemoveChildren which skills to end.
  RemoveChildren(*side.children, mVisitor, machine);
  side.children.Clear();
  if (side.invoked->empty() && side.invokedThisTurn->empty()) return;
  SkillList& invoked = side.invoked.Write();
  invoked.insert(invoked.end(), side.invokedThisTurn->begin(), side.invokedThisTurn->end());
  // Runs after the two lists are joined, so parents that died in the turn they fired are dropped
  // as well.
  std::erase_if(invoked, [&](const SkillPtr& skill) { return mVisitor.IsDead(*skill); });
  side.invokedThisTurn.Clear();
}

// This turn's skills come first, BLACK before WHITE, then the earlier ones in the same order.
SkillList HoroscopeService::InvokedAllKeepSkills_BothRegion() const {
  SkillList all;
  for (auto list : {&Side::invokedThisTurn, &Side::invoked}) {
    for (Region region : {Region::BLACK, Region::WHITE}) {
      const SkillList& skills = *(sides_(region).*list);
      all.insert(all.end(), skills.begin(), skills.end());
    }
  }
  return all;
}

std::string_view ToSingleString(HoroscopeStatus status) {
  return status == HoroscopeStatus::DIURNAL ? "d" : status == HoroscopeStatus::NOCTURNAL ? "n" : "";
}
HoroscopeStatus ToHoroscopeStatus(std::string_view singleString) {
  return singleString == "d"   ? HoroscopeStatus::DIURNAL
         : singleString == "n" ? HoroscopeStatus::NOCTURNAL
                               : HoroscopeStatus::NONE;
}

bool IsHoroscope(const ISkillDef& skill) {
  return skill.Type == SkillType::HOROSCOPE;
}
// Relies on the order of the enum: the group types must stay together between these two. One added
// outside the range would not be recognised.
bool IsHoroscopeGroup(const ISkillDef& skill) {
  return skill.Type >= SkillType::HOROSCOPE_TBHL && skill.Type <= SkillType::HOROSCOPE_DRDMG;
}
bool IsHoroscopeGroupChild(std::string_view uqId) {
  return Contains(uqId, HOROSCOPE_FAMILY);
}
bool IsHoroscopeGroupChild(const ISkillDef& skill) {
  return IsHoroscopeGroupChild(skill.UqId);
}
// Without the marker, find gives npos and the whole uqid comes back unchanged;
// "X_HoroscopeGroupChildTrueHEAL" gives "X".
std::string TrimHoroscopeGroupChildUqIDPostfix(std::string_view uqId) {
  return std::string(uqId.substr(0, uqId.find(HOROSCOPE_FAMILY)));
}

void HoroscopeService::Side::Describe(Members& m) {
  m("LeaderSkill", leaderSkill)("Status", status)("InvokedSkills_currentTurn", invokedThisTurn);
  m("InvokedSkills", invoked)("InvokedChildSkills", children);
}
void HoroscopeService::Describe(Members& m) {
  m("Sides", sides_);
}

}  // namespace game

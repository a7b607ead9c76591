// Names of generated skills, texts of composite ones, clock skills, and what steps and effects do to all skills of a
// battle. See skill_type_extention.h for what kind of skill something is.
#pragma once

#include <cstdint>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/enum_names.h"
#include "engine/base/json.h"
#include "engine/base/number_text.h"
#include "engine/base/text.h"
#include "game/battle/fwd.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_words.h"
#include "game/definitions/battles/sides.h"
#include "game/definitions/skills/skill_codes.h"

namespace game {

struct Location;

namespace SkillUtils {

// --- Uqids. A generated skill has the uqid of its origin and an ending: "_comp2" for the third child of a composite
// skill, "_conv" for a life-time clock made of a clock bomb.
std::string AddCompositeSkillUqIDPostfix(std::string_view uqId, int index);
bool HasCompositeSkillUqIDPostfix(std::string_view uqId);
std::string TrimCompositeSkillUqIDPostfix(std::string_view uqId);

// Equal without these endings, and of the same slot: a composite child nearly equals its parent and siblings.
bool NearlyEquals(const ISkillDef& skill, const ISkillDef& other);
bool IsSameSkill(const ISkillDef& skill, const ISkillDef& other);
SkillList GetCompositeBrotherSkills(const TurnStateMachine& stateMachine, const Skill& skill);

// --- One definition for several effects. Of "DefaultCalcMethod#Damage,ByPhysicalDamaged#Protection" the effect DAMAGE
// gets "DefaultCalcMethod"; entries without a name are for all. Nothing is left: no value.
std::optional<std::string> ExtractMetaParam(char separator, std::string_view effectTypeName, std::string_view fullText);
// Of the keys "per@A" and "per@A.Burn", the class Burn gets the second one's value under the first one's name.
JsonNode TrimMetaParam(char separator, std::string_view effectClassName, const JsonNode& param);

// --- Members of enumerations, written in any letter case or, for ToEnum, in upper case or as a number. Another text
// raises an error: so the skill whose parameter it is cannot be built.
template <NamedEnum E>
E StringToEnum(std::string_view text) {
  for (const EnumTable::Member& member : EnumTableOf(E{}).Members()) {
    if (EqualsIgnoreCase(member.name, text)) return static_cast<E>(member.value);
  }
  throw std::invalid_argument("no member of the enumeration: " + std::string(text));
}
template <NamedEnum E>
E ToEnum(const JsonNode& node) {
  const std::string text = ToUpper(node.Value());
  if (std::optional<E> member = EnumNamed<E>(text)) return *member;
  if (std::optional<int> number = TryReadNumber<int>(text)) return static_cast<E>(*number);
  throw std::invalid_argument("no member of the enumeration: " + text);
}

// --- Elements by class. See also GetSkillCondition, which looks into OR groups as well, and GetSkillCalcMethod.
template <class T>
const T* GetCondition(const Skill& skill) {
  return dynamic_cast<const OrCondGroup*>(skill.Condition().get()) ? nullptr : GetSkillCondition<T>(skill);
}
template <class T>
const T* GetMethod(const Skill& skill) {
  return GetSkillCalcMethod<T>(skill);
}
inline const CalcMethod* GetMethod(const Skill& skill, std::string_view name) {
  return GetSkillCalcMethod(skill, name);
}

// --- Cards that a metamorphosis can bring: both skills of each; nothing for other skills.
std::vector<std::shared_ptr<ISkillDef>> GetAllGenerativeSkills(const ISkillDef& definition);
std::vector<std::shared_ptr<ISkillDef>> GetGenerativePrimarySkills(const ISkillDef& definition);

SkillTarget InvertSkillTarget(SkillTarget target);  // what is no side becomes UNKNOWN

// --- Clock skills
bool IsClockBombSkill(const ISkillDef& definition);
bool IsLifeTimeClockSkill(const ISkillDef& definition);
bool IsLifeTimeWatcherSkill(const ISkillDef& definition);
bool IsClockWatcher(const ISkillDef& definition);
ClockType GetClockSkillType(const ISkillDef& definition);  // LIFETIME or CLOCKBOMB, also for watchers

// The definition as it enters a battle: clock skills become a LifeTimeClockDef or ClockBombDef.
SkillDefPtr ReplaceSkillDefForClockSkill(const SkillDefPtr& definition, SkillLocationRegistry& locations);

// Makes of each clock bomb a skill that lives for one turn, and returns these.
SkillList ConvertClockbombToLifetime(const SkillList& clockBombs, TurnStateMachine& stateMachine,
                                     ModelVisitor& mVisitor, bool invokeAtOnce);

// --- All skills of a battle
void RemoveCurse(std::string_view cardUqId, TurnStateMachine& stateMachine);
void KillSeparatedCounter(const TurnStateMachine& stateMachine, ModelVisitor& mVisitor);
void UpdateDeadOrAliveAt(Location location, const TurnStateMachine& stateMachine, bool kill, ModelVisitor& mVisitor);
void ChangeStartedSkillCondition(const TurnStateMachine& stateMachine, Location target, ModelVisitor& mVisitor);

// The pieces of one side on cells that burn against `heatSide`.
CellList GetBurningCell(const ModelVisitor& mVisitor, Region heatSide, Region side, SkillInvokeContext context);

// Up to `amount` of them in an order drawn from the seed; -1 for all.
SkillList GetRandomElements(std::int32_t seed, const SkillList& targetList, int amount);

int GetHasteDelayPriority(const Skill& skill);  // the order in which clocks are turned; the lowest first

}  // namespace SkillUtils
}  // namespace game

/*
 * Turns the texts of a definition into the elements of a skill. Create goes through CreateSkill to
 * ElementsOf, which builds the elements at the first request and attaches them to the definition
 * for later ones. Build splits each text into names, and the conditions and value methods are
 * looked up by name in tables, with parameters adapted to the element. A text that can't be built
 * throws, so no half-made skill comes out.
 */
#include "game/battle/skills/skill_factory.h"

#include <algorithm>
#include <stdexcept>
#include <vector>

#include "engine/base/text.h"
#include "game/base/crash_report.h"
#include "game/battle/board/step.h"
#include "game/battle/effects/effect_table.h"
#include "game/battle/effects/skill_effect.h"
#include "game/battle/skills/clock_skill_def.h"
#include "game/battle/skills/element_table.h"
#include "game/battle/skills/method_groups.h"
#include "game/battle/skills/skill.h"

namespace game {

// A friend of SkillElement, so that it can set the private name and parameters once the table row
// has made the element. Callers get it as const. The tables are searched in the order given and
// the first match wins; an unknown name throws.
class SkillElementMaker {
 public:
  template <class Element>
  static std::shared_ptr<const Element> Make(std::initializer_list<std::span<const ElementClass<Element>>> tables,
                                             std::string_view name, const JsonNode& param) {
    for (const auto& table : tables) {
      auto row = std::ranges::find(table, name, &ElementClass<Element>::Name);
      if (row == table.end()) continue;
      std::shared_ptr<Element> element = row->Make(param);
      // name_ is only a view, so it must refer to the table's name: the argument may view a piece
      // of a split text that is soon gone.
      element->name_ = row->Name;
      element->param_ = param;
      return element;
    }
    throw std::invalid_argument("no element is called '" + std::string(name) + "'.");
  }
};

namespace SkillFactory {
namespace {

// Whether some key or value may be meant for one element alone.
bool HasMeta(const JsonNode& node) {
  return Contains(node.Value(), "@") || std::ranges::any_of(node.Items(), HasMeta) ||
         std::ranges::any_of(node.Members(), [](const JsonMember& member) {
           return Contains(member.Key(), "@") || HasMeta(member.value);
         });
}

// Writing and parsing again is done only if there is an "@" somewhere. Otherwise the same node is
// returned.
JsonNode Trimmed(const JsonNode& param, std::string_view elementName) {
  return HasMeta(param) ? JsonNode::Parse(TrimExtendMeta(param.Write(), elementName)) : param;
}

SkillConditionPtr OneCondition(std::string_view name, const JsonNode& param) {
  return SkillElementMaker::Make<SkillCondition>(
      {TurnConditions(), TribeConditions(), DamageConditions(), StatusConditions()}, name,
      ConvertExtendParameter(param, name));
}

std::vector<CalcMethodPtr> MethodsNamed(const std::vector<std::string>& names, const JsonNode& param) {
  std::vector<CalcMethodPtr> methods;
  for (auto name = names.begin(); name != names.end(); ++name) {
    // Searches only the names before this one, so "A,B,A" fails at its third name.
    if (std::find(names.begin(), name, *name) != name)
      throw std::invalid_argument("the value method '" + *name + "' stands twice in one group.");
    methods.push_back(Method(*name, param));
  }
  return methods;
}

// What a definition's text names; null where it wants no method.
CalcMethodPtr MethodOfText(std::string_view text, const JsonNode& param) {
  // The Skill constructor later puts a NullCalcMethod in place of this null.
  if (Contains(text, "#")) return nullptr;
  // The first of these signs that occurs splits the whole text, and its pieces are taken as plain
  // names, so signs can't be mixed: "A,B+C" asks for a method called "B+C". They are also tried
  // before ">>".
  for (char sign : {',', '+', '*', '^'}) {
    if (text.find(sign) != text.npos)
      return MakeMethodGroup(sign, MethodsNamed(Split(text, std::string_view(&sign, 1)), param));
  }
  if (!Contains(text, ">>")) return Method(text, param);
  std::vector<std::string> names, inputs;
  bool isMethod = true;
  // Methods and inputs alternate: "A>>x>>B" gives the names A, B and the input x. An empty piece
  // is skipped without changing the turn, so in "A>>>>B" B is an input.
  for (std::string& piece : Split(text, ">>")) {
    if (piece.empty()) continue;
    (isMethod ? names : inputs).push_back(std::move(piece));
    isMethod = !isMethod;
  }
  return MakePipe(MethodsNamed(names, param), std::move(inputs));
}

SkillEffectPtr EffectOfText(const ISkillDef& definition) {
  const std::string& text = definition.Effect;
  // The mark is the whole text: for "A&B" it is "@A&B", not "@A". Unlike ConvertExtendParameter,
  // this trims whether or not there is a "param" or "var".
  const JsonNode param = Trimmed(definition.Param, text);  // all parts of a composite effect see the same
  if (!Contains(text, "&")) return SkillEffectRegistry::Create(text, param);
  std::vector<SkillEffectPtr> children;
  for (const std::string& name : Split(text, "&")) children.push_back(SkillEffectRegistry::Create(name, param));
  return SkillEffectRegistry::CreateComposite(definition, std::move(children));
}

// "5F#Damage,8F#Heal" names two steps.
void CheckSteps(std::string_view codes) {
  // ToStep is called for its exception alone. "5F#Damage" is checked as "5F", and a code without
  // "#" as a whole. Empty pieces pass, so an empty text is valid.
  for (const std::string& code : Split(codes, ","))
    if (!code.empty()) ToStep(code.substr(0, code.find('#')));
}

// Runs one step of the build and names the part, the definition and the text if it fails. The
// cause is logged and also stays nested in the new exception, whose own message doesn't repeat it.
template <class Build>
auto BuildPart(std::string_view part, const ISkillDef& definition, const std::string& text, Build build) {
  try {
    return build();
  } catch (const std::exception& error) {
    CrashReportHelper::LogException(error);
    std::throw_with_nested(std::runtime_error("the " + std::string(part) + " of 【" + definition.Id + "/" + text +
                                              "】 can't instantiate."));
  }
}

SkillElements Build(const ISkillDef& definition) {
  const JsonNode& param = definition.Param;
  // What a definition has in common with the one that it was derived from is made once.
  auto derived = dynamic_cast<const AbstractSkillDef*>(&definition);
  const ISkillDef* origin = derived ? derived->OriginDef.get() : nullptr;
  // The parameters must be the same node, not just equal in content, and the text must match.
  // Without an origin this is false, and the part is built here.
  auto shares = [&](std::string ISkillDef::*text) {
    return origin && origin->Param.IsSameNode(param) && origin->*text == definition.*text;
  };
  // Cards can be newer than this program: a step that it lacks must fail here, not in the midst of a turn.
  for (const std::string& code : definition.InvokeTiming)
    BuildPart("timing", definition, code, [&] { CheckSteps(code); });
  BuildPart("end", definition, definition.LifeTime_End, [&] { CheckSteps(definition.LifeTime_End); });
  SkillElements elements;
  if (!definition.Condition_Start.empty()) {
    elements.Condition_Start = BuildPart("condition_start", definition, definition.Condition_Start,
                                         [&] { return Condition(definition.Condition_Start, param); });
  }
  elements.Condition =
      BuildPart("condition", definition, definition.Condition, [&] { return Condition(definition.Condition, param); });
  // Also reached when the start text contains "#", since Condition then gives null. Sharing the
  // object lets a later comparison by pointer see that both are one.
  if (!elements.Condition_Start) elements.Condition_Start = elements.Condition;
  elements.Effect = shares(&ISkillDef::Effect)
                        ? ElementsOf(*origin).Effect
                        : BuildPart("effect", definition, definition.Effect, [&] { return EffectOfText(definition); });
  // For these clocks the effect made above is replaced. It has still been built, so a wrong effect
  // name fails for them as well.
  if (auto clock = dynamic_cast<const AbstractClockSkillDef*>(&definition);
      clock && clock->ClockType != ClockType::CONTENT) {
    elements.Effect = SkillEffectRegistry::CreateClock(definition, clock->ClockType);
  }
  elements.Method = shares(&ISkillDef::Method) ? ElementsOf(*origin).Method
                                               : BuildPart("method", definition, definition.Method,
                                                           [&] { return MethodOfText(definition.Method, param); });
  return elements;
}

}  // namespace

// Skill::Describe relies on getting the same objects at each call, as it finds replaced elements
// by pointer. If Build throws, nothing is attached and the next call tries again.
const SkillElements& ElementsOf(const ISkillDef& definition) {
  if (auto elements = definition.Elements.Get<SkillElements>()) return *elements;
  return definition.Elements.Attach(std::make_shared<const SkillElements>(Build(definition)));
}

SkillPtr Create(const SkillDefPtr& definition, ModelVisitor& mVisitor) {
  SkillPtr skill = Create(definition);
  NoteHeatDamage(skill->Effect().get(), mVisitor);
  return skill;
}

// A null pointer is an error, but a null definition or one of level 0 gives the shared null skill.
// Skills made here are not marked as recorded; Create does that.
SkillPtr CreateSkill(const SkillDefPtr& definition) {
  if (!definition) throw std::invalid_argument("attempt to create Skill but def is null.");
  if (definition->IsNull() || definition->Level == 0) return CreateNullSkill();
  return std::make_shared<Skill>(definition, ElementsOf(*definition));
}

SkillPtr Create(const SkillDefPtr& definition) {
  SkillPtr skill = CreateSkill(definition);
  // The null skill is one object for all callers, so a flag set on it would show everywhere.
  if (!skill->IsNull()) skill->IsRecorded = true;
  return skill;
}

// The empty elements are filled by the Skill constructor, and the serial number stays 0. Changing
// the returned skill changes it for everyone who holds it.
const SkillPtr& CreateNullSkill() {
  static const SkillPtr skill = std::make_shared<Skill>(NullSkillDef::Instance(), SkillElements());
  return skill;
}

SkillConditionPtr Condition(std::string_view text, const JsonNode& param) {
  if (text.empty()) return OneCondition("DefaultCondition", param);
  if (Contains(text, "#")) return nullptr;
  // "&" is tried first and splits the whole text, so "A&B|C" asks for a condition called "B|C".
  // One text can't mix the two signs.
  for (std::string_view sign : {"&", "|"}) {
    if (!Contains(text, sign)) continue;
    std::vector<SkillConditionPtr> children;
    for (const std::string& name : Split(text, sign)) children.push_back(OneCondition(name, param));
    if (sign == "&") return std::make_shared<AndCondGroup>(std::move(children));
    return std::make_shared<OrCondGroup>(std::move(children));
  }
  return OneCondition(text, param);
}

CalcMethodPtr Method(std::string_view name, const JsonNode& param) {
  return SkillElementMaker::Make<CalcMethod>({ValueMethods(), CountingMethods(), BoardPickers(), HandPickers()}, name,
                                             ConvertExtendParameter(param, name));
}

// Only parameters with a "param" or "var" at the top level are trimmed; others are passed on as
// the same node, marks included.
JsonNode ConvertExtendParameter(const JsonNode& param, std::string_view elementName) {
  return param.Has("param") || param.Has("var") ? Trimmed(param, elementName) : param;
}

// For the element Heal, a key "num@Heal" becomes "num", while "num@Damage" stays as it is and so
// doesn't pass for "num".
std::string TrimExtendMeta(std::string_view text, std::string_view elementName) {
  return Replace(text, "@" + std::string(elementName), "");
}

}  // namespace SkillFactory
}  // namespace game

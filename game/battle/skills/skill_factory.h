// Makes live skills from definitions, and their elements from the texts in them.
//
// A text names one element class, or several joined by an operator:
//   conditions      A&B   A|B
//   value methods   A,B   A+B   A*B   A^B   A>>input>>B     (a pipe: what A answers becomes that input of B)
//   effects         A&B
// A "#" anywhere means: no element. Operators do not mix.
//
// A key of the parameters that ends in "@" and an element's name is that element's own: it stands for the key without
// that ending and replaces one that stands before it.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/base/json.h"
#include "game/battle/fwd.h"

namespace game {

struct SkillElements;

namespace SkillFactory {

// The live skill, or the null skill for NullSkillDef and level 0. A definition that cannot be turned into elements is
// reported and raises an error that names it.
SkillPtr Create(const SkillDefPtr& definition);

// The same for a skill that enters the battle in this action.
SkillPtr Create(const SkillDefPtr& definition, ModelVisitor& mVisitor);

// The same, but its effect writes nothing into the game record.
SkillPtr CreateSkill(const SkillDefPtr& definition);

const SkillPtr& CreateNullSkill();  // there is one

// Made when first asked for, then kept with the definition.
const SkillElements& ElementsOf(const ISkillDef& definition);

// Null where the text has a "#"; DefaultCondition for an empty one.
SkillConditionPtr Condition(std::string_view text, const JsonNode& param = {});

// One value method by its name.
CalcMethodPtr Method(std::string_view name, const JsonNode& param);

// The parameters as the element of this name sees them.
JsonNode ConvertExtendParameter(const JsonNode& param, std::string_view elementName);
std::string TrimExtendMeta(std::string_view text, std::string_view elementName);

}  // namespace SkillFactory
}  // namespace game

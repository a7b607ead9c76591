// The tables that map names in definitions to the classes of conditions and value methods. For skill_factory.cpp and
// the files that define those classes.
#pragma once

#include <memory>
#include <span>
#include <string_view>

#include "engine/base/json.h"
#include "game/battle/fwd.h"

namespace game {

template <class Element>
struct ElementClass {
  std::string_view Name;
  std::shared_ptr<Element> (*Make)(const JsonNode& param);
};

using ConditionClass = ElementClass<SkillCondition>;
using MethodClass = ElementClass<CalcMethod>;

// A row for class T, which is made from the parameters.
template <class T>
constexpr ConditionClass ConditionNamed(std::string_view name) {
  return {name, [](const JsonNode& param) -> std::shared_ptr<SkillCondition> { return std::make_shared<T>(param); }};
}
template <class T>
constexpr MethodClass MethodNamed(std::string_view name) {
  return {name, [](const JsonNode& param) -> std::shared_ptr<CalcMethod> { return std::make_shared<T>(param); }};
}

std::span<const ConditionClass> TurnConditions();
std::span<const ConditionClass> TribeConditions();
std::span<const ConditionClass> DamageConditions();
std::span<const ConditionClass> StatusConditions();

std::span<const MethodClass> ValueMethods();
std::span<const MethodClass> CountingMethods();
std::span<const MethodClass> BoardPickers();
std::span<const MethodClass> HandPickers();

}  // namespace game

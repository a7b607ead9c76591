/*
 * Supplies the defaults of calculation methods and the constant, mock and group methods. A method
 * overrides just the forms it supports; the others answer with zero, an empty list or null, except
 * Card() without arguments, which throws. A group throws in every one of these forms, since its
 * members are to be reached by index.
 */
#include "game/battle/skills/calc_method.h"

#include <stdexcept>

#include "game/battle/skills/method_kinds.h"
#include "game/battle/skills/param_values.h"

namespace game {

Decimal CalcMethod::Value() const {
  return 0;
}
Decimal CalcMethod::Value(ModelVisitor&) const {
  return 0;
}
Decimal CalcMethod::Value(ModelVisitor&, const Skill&) const {
  return 0;
}
BattleCardPtr CalcMethod::Card() const {
  throw std::logic_error("not support override.");
}
BattleCardPtr CalcMethod::Card(ModelVisitor&, const BattleCardList&) const {
  return nullptr;
}
BattleCardList CalcMethod::Cards(ModelVisitor&, const Skill&, const BattleCardList&) const {
  return {};
}
SkillList CalcMethod::Skills(ModelVisitor&, const Skill&, const SkillList&) const {
  return {};
}
CellList CalcMethod::Cells(ModelVisitor&, const Skill&, const CellList&) const {
  return {};
}
CellList CalcMethod::Cells(ModelVisitor&, const Skill&, const SkillList&, const CellList&) const {
  return {};
}
CellList CalcMethod::Cells(CellList, const RandomSeed*) const {
  return {};
}
// Null tells the caller that the method does not take this input.
CalcMethodPtr CalcMethod::With(std::string_view, const Decimal&) const {
  return nullptr;
}

// The settings are either one object or a list of them; from a list the first item that has the
// key is returned whole, not the key's value.
const JsonNode& FixedSetting(const JsonNode& param, std::string_view key) {
  const JsonNode& own = param["param"];
  if (own.Kind() != JsonKind::Array) return own;
  // Static because a reference is returned: a local node would be gone by then.
  static const JsonNode missing;
  for (const JsonNode& item : own.Items()) {
    if (item[key] != nullptr) return item;
  }
  return missing;
}

DefaultCalcMethod::DefaultCalcMethod(const JsonNode& param)
    : Mlt(BattleUtils::ResolveParam_ForCalcMethod(FixedSetting(param, "absl"))) {}

// Gives a changed copy, so that a method shared by several skills keeps its own value.
CalcMethodPtr DefaultCalcMethod::With(std::string_view input, const Decimal& value) const {
  if (input != "value" || Name() != "DefaultCalcMethod") return nullptr;  // under its short name it takes no input
  auto copy = std::make_shared<DefaultCalcMethod>(*this);
  copy->Mlt = value;
  return copy;
}

MockCalcMethod::MockCalcMethod(const JsonNode& param) : message_(FixedSetting(param, "message")["message"].Value()) {}

// Being noreturn, it lets the functions below end without a return value.
[[noreturn]] static void FailGroup() {
  throw std::logic_error("MultipleCalcMethod can't call Value() directly. use indexer to get composed ICalcMethod.");
}

Decimal CalcMethodGroup::Value() const {
  FailGroup();
}
Decimal CalcMethodGroup::Value(ModelVisitor&) const {
  FailGroup();
}
Decimal CalcMethodGroup::Value(ModelVisitor&, const Skill&) const {
  FailGroup();
}
BattleCardPtr CalcMethodGroup::Card() const {
  FailGroup();
}
BattleCardPtr CalcMethodGroup::Card(ModelVisitor&, const BattleCardList&) const {
  FailGroup();
}
BattleCardList CalcMethodGroup::Cards(ModelVisitor&, const Skill&, const BattleCardList&) const {
  FailGroup();
}
SkillList CalcMethodGroup::Skills(ModelVisitor&, const Skill&, const SkillList&) const {
  FailGroup();
}
CellList CalcMethodGroup::Cells(ModelVisitor&, const Skill&, const CellList&) const {
  FailGroup();
}
CellList CalcMethodGroup::Cells(ModelVisitor&, const Skill&, const SkillList&, const CellList&) const {
  FailGroup();
}

}  // namespace game

/*
 * Works out how far a charge skill has grown since the turn in which it was added. AddChargeSkill
 * reads base, step and limit once from the skill's parameters, and GetChargedValue computes from
 * them and the current turn, so nothing has to be updated as turns pass. Entries are stored under
 * the UqId as given, while value lookups, removal and fixing first trim the composite postfix.
 */
#include "game/battle/states/charged_value_registry.h"

#include <algorithm>
#include <exception>
#include <stdexcept>

#include "engine/base/describe.h"
#include "engine/base/number_text.h"
#include "game/base/crash_report.h"
#include "game/battle/skills/skill_type_extention.h"
#include "game/battle/skills/skill_utils.h"
#include "game/definitions/skills/skill_def.h"

namespace game {

static Decimal ReadGain(const JsonNode& param, std::string_view key) {
  // `param` goes before `var`. A key in neither gives 1, but one that is present and no number
  // throws.
  for (std::string_view section : {"param", "var"}) {
    const JsonNode& node = param[section][key];
    if (node == nullptr) continue;
    if (const std::optional<float> value = TryReadNumber<float>(node.Value())) return Decimal(*value);
    throw std::invalid_argument("no number: " + std::string(key) + " " + std::string(node.Value()));
  }
  return 1;
}

static ChargeDO CreateCharge(const ISkillDef& skill, int startTurnCount) {
  ChargeDO charge;
  charge.StartTurn = startTurnCount;
  try {
    // All three are read before one is stored, so a faulty one leaves the defaults of 1, and
    // min(1, 1 + n) stays 1.
    const Decimal base = ReadGain(skill.Param, "gain_base");
    const Decimal delta = ReadGain(skill.Param, "gain_delta");
    charge.Gain_max = ReadGain(skill.Param, "gain_max");
    charge.Gain_base = base;
    charge.Gain_delta = delta;
  } catch (const std::exception& error) {  // the skill does not grow
    CrashReportHelper::LogException(error);
  }
  return charge;
}

Decimal ChargeDO::GetChargedValue(int currentTurnCount) const {
  if (FixedValue) return *FixedValue;
  const int turns = currentTurnCount - StartTurn;
  if (turns < 0 || turns % 2 != 0) return 1;  // the other side's turn
  // With StartTurn 3, base 1, delta 0.5 and maximum 2, turn 3 gives 1, turn 5 gives 1.5, turn 7
  // gives 2, and turn 9 is held at 2. Turn 4 has already returned 1.
  return std::min(Gain_max, Gain_base + Gain_delta * (turns / 2));
}

void ChargedValueRegistry::AddChargeSkill(const ISkillDef& skill, int startTurnCount) {
  // A known entry keeps its StartTurn, so adding the skill again does not restart the growth.
  if (SkillUtils::IsChargeType(skill) && !charged_.Has(skill.UqId))
    charged_[skill.UqId] = CreateCharge(skill, startTurnCount);
}

bool ChargedValueRegistry::RemoveChargeSkill(std::string_view skillUqId) {
  // The shared entry goes, so other skills of the same composite fall back to 1 too.
  return charged_.Remove(SkillUtils::TrimCompositeSkillUqIDPostfix(skillUqId));
}

Decimal ChargedValueRegistry::GetChargedValue(std::string_view skillUqId, int currentTurnCount) const {
  const ChargeDO* charge = charged_.Find(SkillUtils::TrimCompositeSkillUqIDPostfix(skillUqId));
  return charge ? charge->GetChargedValue(currentTurnCount) : 1;
}

bool ChargedValueRegistry::IsMax(std::string_view skillUqId, const Decimal& value) const {
  const ChargeDO* charge = charged_.Find(SkillUtils::TrimCompositeSkillUqIDPostfix(skillUqId));
  return charge && value >= charge->Gain_max;
}

void ChargedValueRegistry::SetFixedValue(std::string_view skillUqId, const Decimal& chargeValue) {
  if (ChargeDO* charge = charged_.Change(SkillUtils::TrimCompositeSkillUqIDPostfix(skillUqId)))
    charge->FixedValue = chargeValue;
}

void ChargeDO::Describe(Members& m) {
  m("Gain_base", Gain_base)("Gain_delta", Gain_delta)("Gain_max", Gain_max);
  m("StartTurn", StartTurn)("FixedValue", FixedValue);
}

void ChargedValueRegistry::Describe(Members& m) {
  m("ChargedValues", charged_);
}

}  // namespace game

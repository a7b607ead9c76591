/*
 * Turns an effect's name and JSON parameters into an effect object, by way of one table merged
 * from the rows of the effect families. The table is built on the first lookup and shared by later
 * ones. Two effects are defined on the spot: one that does nothing, handed out by Null as a single
 * shared object, and one that appends what its calc method yields to the visitor's Debug text.
 */
#include <array>
#include <stdexcept>
#include <string>
#include <unordered_map>

#include "engine/base/number_text.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/board/turn_state_machine.h"
#include "game/battle/effects/effect_table.h"
#include "game/battle/skills/pickers.h"
#include "game/battle/skills/skill.h"
#include "game/definitions/skills/skill_codes.h"

namespace game {
namespace {

class NullSkillEffect final : public SkillEffect {
 public:
  SkillType Type() const override { return SkillType::UNKNOWN; }
  void Invoke(const SkillPtr&, ModelVisitor&, TurnStateMachine&, const CalcMethod&) const override {}
};

// Writes down what its value method answers, for tests of definitions.
class MockEffect final : public SkillEffect {
 public:
  SkillType Type() const override { return SkillType::MOCK; }
  std::optional<game::AntiDamageInterest> AntiDamageInterest() const override { return game::AntiDamageInterest::Atk; }

  void Invoke(const SkillPtr& skill, ModelVisitor& mVisitor, TurnStateMachine& stateMachine,
              const CalcMethod& method) const override {
    std::string& debug = mVisitor.Debug;
    // Asked before the names, so a picking method is written as ids: finding a and b appends
    // "::a::b", finding none appends nothing.
    if (const auto* fetch = dynamic_cast<const FetchSkills*>(&method)) {
      for (const SkillPtr& found : fetch->Skills(mVisitor, *skill, stateMachine.AllSkills)) debug += "::" + found->Id();
    } else if (method.Name() == "PercentUp" || method.Name() == "PercentDown") {
      debug += "::" + NumberText(method.Value(mVisitor));
    } else if (const auto* mock = dynamic_cast<const MockCalcMethod*>(&method)) {
      debug += "::" + mock->Value_ForMock();
    } else {
      debug += method.Name() == "NullCalcMethod" ? "::invoke mock effect" : "::";
    }
  }
};

using Makers = std::unordered_map<std::string_view, EffectClass>;

const Makers& AllMakers() {
  static const Makers makers = [] {
    Makers all;
    for (const auto& family :
         {DamageEffects(), GuardEffects(), TrapEffects(), CellEffects(), MovementEffects(), BuffEffects(),
          CurseEffects(), ClockEffects(), ResourceEffects(), SenkiEffects(), GeneratorEffects()}) {
      // emplace keeps an existing entry, so of two equal names the earlier family's wins. The key
      // only views the name's characters, which must live as long as the table.
      for (const EffectClass& effect : family) all.emplace(effect.Name, effect);
    }
    all.emplace("MockEffect", EffectNamed<MockEffect>("MockEffect"));
    return all;
  }();
  return makers;
}

}  // namespace

SkillEffectPtr SkillEffectRegistry::Create(std::string_view name, const JsonNode& param) {
  const auto found = AllMakers().find(name);
  // An unknown name throws here rather than falling back to the effect of Null.
  if (found == AllMakers().end()) throw std::invalid_argument("no effect is named " + std::string(name));
  return found->second.Make(found->first, param);
}

const SkillEffectPtr& SkillEffectRegistry::Null() {
  static const SkillEffectPtr null = std::make_shared<NullSkillEffect>();
  return null;
}

}  // namespace game

// How value methods read parameters, and which questions they answer alike. For the files that define value methods.
#pragma once

#include <memory>
#include <string_view>

#include "engine/base/decimal.h"
#include "engine/base/json.h"
#include "game/battle/board/model_visitor.h"
#include "game/battle/skills/calc_method.h"
#include "game/battle/skills/param_values.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_settings.h"

namespace game {

inline Decimal ReadPercent(std::string_view key, const JsonNode& param, Decimal fallback) {
  return Parse(key, param, fallback) * 0.01_d;
}

// "param" may be a list of settings; the first one with that key counts then.
const JsonNode& FixedSetting(const JsonNode& param, std::string_view key);

inline Decimal ReadFixed(const JsonNode& param) {
  return Decimal(BattleUtils::ResolveParam_ForCalcMethod(FixedSetting(param, "absl")));
}

// Answers for the action, with the skill or without.
class ActionValue : public CalcMethod {
 public:
  using CalcMethod::Value;
  Decimal Value(ModelVisitor& mVisitor) const override = 0;
  Decimal Value(ModelVisitor& mVisitor, const Skill&) const override { return Value(mVisitor); }
};

// Lets a pipe replace amounts. T::Input(name) is the amount of that name in a T, or null.
template <class T, class Base>
class Piped : public Base {
 public:
  using Base::Base;
  CalcMethodPtr With(std::string_view input, const Decimal& value) const override {
    auto copy = std::make_shared<T>(static_cast<const T&>(*this));
    Decimal* amount = copy->Input(input);
    if (!amount) return nullptr;
    *amount = value;
    return copy;
  }
};

}  // namespace game

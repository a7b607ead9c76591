// The table that maps names in definitions to the classes of effects. For the files that define those classes.
#pragma once

#include <memory>
#include <span>
#include <string_view>

#include "game/battle/effects/skill_effect.h"

namespace game {

struct EffectClass {
  std::string_view Name;
  SkillEffectPtr (*Make)(std::string_view name, const JsonNode& param);
};

class SkillEffectMaker {
 public:
  static SkillEffectPtr Named(std::string_view name, std::shared_ptr<SkillEffect> effect) {
    effect->name_ = name;
    return effect;
  }
};

// A row for class T, which is made from the parameters or from nothing.
template <class T>
constexpr EffectClass EffectNamed(std::string_view name) {
  return {name, [](std::string_view name, const JsonNode& param) {
            if constexpr (std::is_constructible_v<T, const JsonNode&>) {
              return SkillEffectMaker::Named(name, std::make_shared<T>(param));
            } else {
              return SkillEffectMaker::Named(name, std::make_shared<T>());
            }
          }};
}

// Burning cells deal the amounts of the fire wall that came to life last. Other effects change nothing.
void NoteHeatDamage(const SkillEffect* effect, ModelVisitor& mVisitor);

std::span<const EffectClass> DamageEffects();
std::span<const EffectClass> GuardEffects();
std::span<const EffectClass> TrapEffects();
std::span<const EffectClass> CellEffects();
std::span<const EffectClass> MovementEffects();
std::span<const EffectClass> BuffEffects();
std::span<const EffectClass> CurseEffects();
std::span<const EffectClass> ClockEffects();
std::span<const EffectClass> ResourceEffects();
std::span<const EffectClass> SenkiEffects();
std::span<const EffectClass> GeneratorEffects();

}  // namespace game

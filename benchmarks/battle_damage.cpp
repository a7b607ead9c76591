// An action reads its damage registry hundreds of times, and the computer opponent tries out hundreds of actions.
#include <benchmark/benchmark.h>

#include "game/battle/damage/damage_calculation_context.h"
#include "game/battle/damage/damage_registry.h"

namespace game {
namespace {

// A placement with some skills.
DamageRegistry Placement() {
  // The order of the list below is the order in which the entries are registered, and keys are not
  // repeated in it.
  DamageRegistry registry(3000, 2500);
  for (const auto& [key, value] :
       std::initializer_list<std::pair<DamageElement, Decimal>>{{DmgType::ATK_INIT, 420},
                                                                {DmgType::BUFF, 1.3_d},
                                                                {DmgType::FLIP_BONUS, 1.728_d},
                                                                {DmgType::PROTECTION_ATK, 0.8_d},
                                                                {DmgType::SKILL_DMG, 350},
                                                                {DmgType::PROTECTION_SKILL_WHOLE, 0.7_d},
                                                                {DmgType::HEAL, 200},
                                                                {DmgType::POISON, 120},
                                                                {DmgType::COUNTER_ATK_COEFFICIENT, 0}})
    registry.Register(key, value);
  // Built anew for each caller, so no benchmark sees entries that another one registered.
  return registry;
}

void FreshDamageRegistry(benchmark::State& state) {
  for (auto _ : state) {
    // Built inside the loop, so each iteration times construction together with destruction at the
    // end of the body.
    DamageRegistry registry(3000, 2500);
    // Nothing reads the registry, and without this the compiler could drop it and measure an empty
    // loop.
    benchmark::DoNotOptimize(registry);
  }
}
BENCHMARK(FreshDamageRegistry);

void DamageRegistryValueOfAttack(benchmark::State& state) {
  const DamageRegistry registry = Placement();
  // Placement() registers ATK_INIT, BUFF and other entries but none under ATK itself, so this asks
  // for a key that the list does not contain.
  for (auto _ : state) benchmark::DoNotOptimize(registry.Value(DmgType::ATK));
}
BENCHMARK(DamageRegistryValueOfAttack);

void DamageRegistryCalculateAll(benchmark::State& state) {
  const DamageRegistry registry = Placement();
  // 2500 repeats the second constructor argument of Placement(). The registry is const and built
  // before the loop, so only the calculation is timed.
  for (auto _ : state)
    benchmark::DoNotOptimize(registry.Calculate(2500, 0, SkillTarget::ENEMY, DamageCalculationContext::CALUCULATE_ALL));
}
BENCHMARK(DamageRegistryCalculateAll);

}  // namespace
}  // namespace game

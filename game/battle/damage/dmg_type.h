// The keys of the amounts that an action deals, heals and reckons with: one word of 64 flags for each.
//
// A kind of damage, say SkillDmg, has its raw amount under the bare flag; what is left of it after protection has the
// flag Protection in addition, what a counter returns Counter, the coefficients of both Coefficient, and so on. Every
// such combination is a key, and many have a name of their own. The registry (damage_registry.h) holds their amounts.
#pragma once

#include <cstdint>
#include <stdexcept>
#include <string>

#include "engine/base/enum_names.h"
#include "game/battle/fwd.h"

namespace game {

// "Self" is the acting side.
enum class DamageElement : std::uint64_t {
  Unknown = 0,

  // --- kinds and parts of them
  TotalHp = 1ull << 0,            // a side's total HP when the action began
  AdditionalTotalHp = 1ull << 1,  // and its increase by the action
  AtkInit = 1ull << 2,            // of the placed piece
  Coercion = 1ull << 3,           // taken off it
  FlipBonus = 1ull << 4,
  Convert = 1ull << 5,
  AtkExtra = 1ull << 6,
  Buff = 1ull << 7,
  BuffBonus = 1ull << 8,
  CellBuff = 1ull << 9,
  CellDamage = 1ull << 10,
  Sacrifice = 1ull << 11,
  Debuff = 1ull << 12,
  SkillDmg = 1ull << 13,
  Thunder = 1ull << 14,
  Wave = 1ull << 15,
  Curse = 1ull << 16,
  Fire = 1ull << 17,
  Poison = 1ull << 18,
  CellHeal = 1ull << 19,
  Heal = 1ull << 20,
  Predetors = 1ull << 21,
  DrainHeal = 1ull << 22,
  Drain = 1ull << 23,

  // --- forms of a kind
  Chakra = 1ull << 24,          // a heal for having taken the kind
  SkillAntiHeal = 1ull << 25,   // a heal turned into skill damage
  PoisonAntiHeal = 1ull << 26,  // a heal turned into poison; always with Undead
  Undead = 1ull << 27,          // heal and poison have changed places
  Protection = 1ull << 28,      // what protection leaves; with Coefficient: the protection itself
  Counter = 1ull << 29,
  CounterExtra = 1ull << 30,  // added to a counter
  Now = 1ull << 31,           // as it is while a counter answers it
  Total = 1ull << 32,
  HealTrap = 1ull << 33,
  ClockBomb = 1ull << 34,      // dealt by a clock bomb
  Vanish = 1ull << 35,         // with Coefficient: 0 when the kind vanishes
  WithoutVanish = 1ull << 36,  // as if nothing vanished
  Brake = 1ull << 37,
  Self = 1ull << 38,         // the acting side's own
  Coefficient = 1ull << 39,  // a factor
  Barrier = 1ull << 40,      // what a barrier took of it
  DragonBloodDmg = 1ull << 41,

  // --- total HP
  SELF_INITIAL_TOTAL_HP = TotalHp | Self,
  SELF_ADDITIONAL_TOTAL_HP = AdditionalTotalHp | Self,
  SELF_INCLEASED_TOTAL_HP = TotalHp | AdditionalTotalHp | Self,
  ENEMY_INITIAL_TOTAL_HP = TotalHp,
  ENEMY_ADDITIONAL_TOTAL_HP = AdditionalTotalHp,
  ENEMY_INCLEASED_TOTAL_HP = TotalHp | AdditionalTotalHp,

  // --- the attack
  ATK_INIT = AtkInit,
  COERCION = Coercion,
  ATK_WITH_COERCION = AtkInit | Coercion,
  BUFF = Buff | Coefficient,
  DEBUFF = Debuff | Coefficient,
  ATK_IN_BACKSTAGE = ATK_WITH_COERCION | Buff | Debuff,
  ATK_IN_BACKSTAGE_WITH_INSPIRATION = ATK_IN_BACKSTAGE | Brake,
  CELL_BUFF = CellBuff | Coefficient,
  BUFF_BONUS = BuffBonus | Coefficient,
  FLIP_BONUS = FlipBonus | Coefficient,
  EXTRA_ATK = AtkExtra,
  ATK_WITH_FLIPBONUS = ATK_IN_BACKSTAGE_WITH_INSPIRATION | FlipBonus | AtkExtra | BuffBonus | CellBuff,
  CONVERT = Convert | Coefficient,
  ATK_WITH_CONVERT = ATK_WITH_FLIPBONUS | Convert | WithoutVanish,
  PROTECTION_ATK = AtkInit | Protection | Coefficient,
  ATK = ATK_WITH_FLIPBONUS | Convert | Protection,
  ATK_WITHOUT_CNV_VNS = ATK_WITH_FLIPBONUS | Protection,
  COUNTER_ATK_COEFFICIENT = AtkInit | Counter | Coefficient,
  COUNTER_ATK_EXTRA = AtkInit | CounterExtra,
  COUNTER_ATK = ATK_WITH_FLIPBONUS | Convert | Counter,
  BRAKE_PROTECTION_ATK = AtkInit | Protection | Brake | Coefficient,
  BRAKE_DEBUFF = Debuff | Brake | Coefficient,
  BRAKE_COERCION = Coercion | Brake,
  PROTECTION_ATK_WITH_BRAKE = AtkInit | Protection | Brake,

  // --- skill damage
  PROTECTION_SKILL_DMG_SELF = SkillDmg | Protection | Self | Coefficient,
  PROTECTION_SKILL_WHOLE = SkillDmg | Protection | Coefficient,
  CLOCKBOMB_SKILL_DMG = SkillDmg | ClockBomb,
  CLOCKBOMB_SKILL_DMG_WITH_PROTECTION = SkillDmg | Protection | ClockBomb,
  COUNTER_CLOCKBOMB_SKILL_DMG_COEFFICIENT = SkillDmg | Counter | ClockBomb | Self | Coefficient,
  COUNTER_CLOCKBOMB_SKILL_DMG_EXTRA = SkillDmg | CounterExtra | ClockBomb | Self,
  COUNTER_CLOCKBOMB_SKILL_DMG = SkillDmg | Counter | ClockBomb | Self,
  SKILL_DMG_BY_REVERSAL = SkillDmg | Self,
  SKILL_DMG_BY_REVERSAL_WITH_PROTECTION = SkillDmg | Protection | Self,
  COUNTER_SKILL_DMG_BY_REVERSAL_COEFFICIENT = SkillDmg | Counter | Coefficient,
  COUNTER_SKILL_DMG_BY_REVERSAL_EXTRA = SkillDmg | CounterExtra,
  COUNTER_SKILL_DMG_BY_REVERSAL = SkillDmg | Counter,
  SKILL_DMG = SkillDmg,
  SKILL_DMG_WITH_PROTECTION = SkillDmg | Protection,
  COUNTER_SKILL_DMG_COEFFICIENT = SkillDmg | Counter | Self | Coefficient,
  COUNTER_SKILL_DMG_EXTRA = SkillDmg | CounterExtra | Self,
  COUNTER_SKILL_DMG = SkillDmg | Counter | Self,
  SKILL_DMG_NOW = SkillDmg | Now,
  SKILL_DMG_WITH_PROTECTION_NOW = SkillDmg | Protection | Now,
  SKILL_DMG_NOW_SELF = SkillDmg | Now | Self,
  SKILL_DMG_WITH_PROTECTION_NOW_SELF = SkillDmg | Protection | Now | Self,
  COUNTER_SKILL_DMG_TO_SELF_NOW = SkillDmg | Counter | Now | Self,
  COUNTER_SKILL_DMG_TO_SELF_COEFFICIENT_NOW = SkillDmg | Counter | Now | Self | Coefficient,
  COUNTER_SKILL_DMG_TO_SELF_EXTRA_NOW = SkillDmg | CounterExtra | Now | Self,
  COUNTER_SKILL_DMG_TO_ENEMY_NOW = SkillDmg | Counter | Now,
  COUNTER_SKILL_DMG_TO_ENEMY_COEFFICIENT_NOW = SkillDmg | Counter | Now | Coefficient,
  COUNTER_SKILL_DMG_TO_ENEMY_EXTRA_NOW = SkillDmg | CounterExtra | Now,
  BRAKE_PROTECTION_SKILL_DMG_SELF = SkillDmg | Protection | Brake | Self | Coefficient,
  BRAKE_PROTECTION_SKILL_DMG_ENEMY = SkillDmg | Protection | Brake | Coefficient,
  PROTECTION_SKILL_DMG_SELF_WITH_BRAKE = SkillDmg | Protection | Brake | Self,
  PROTECTION_SKILL_WHOLE_WITH_BRAKE = SkillDmg | Protection | Brake,

  // --- thunderbolt
  THUNDERBOLT = Thunder,
  PROTECTION_THUNDERBOLT = Thunder | Protection | Coefficient,
  THUNDERBOLT_WITH_PROTECTION = Thunder | Protection,
  COUNTER_THUNDERBOLT_COEFFICIENT = Thunder | Counter | Coefficient,
  COUNTER_THUNDERBOLT = Thunder | Counter,

  // --- wave
  WAVE = Wave,
  PROTECTION_WAVE = Wave | Protection | Coefficient,
  WAVE_WITH_PROTECTION = Wave | Protection,
  COUNTER_WAVE_COEFFICIENT = Wave | Counter | Coefficient,
  COUNTER_WAVE = Wave | Counter,

  // --- drain
  PROTECTION_DRAIN_SELF = Drain | Protection | Self | Coefficient,
  PROTECTION_DRAIN_ENEMY = Drain | Protection | Coefficient,
  DRAINS_HEAL = DrainHeal,
  DRAINS_HEAL_WITH_DRAGONSCALE = DrainHeal | Protection,
  DRAIN = Drain,
  DRAIN_WITH_DRAGONSCALE = Drain | Protection,
  COUNTER_DRAIN_COEFFICIENT = Drain | Counter | Coefficient,
  COUNTER_DRAIN = Drain | Counter,
  BRAKE_PROTECTION_DRAIN_SELF = Drain | Protection | Brake | Self | Coefficient,
  BRAKE_PROTECTION_DRAIN_ENEMY = Drain | Protection | Brake | Coefficient,
  PROTECTION_DRAIN_SELF_WITH_BRAKE = Drain | Protection | Brake | Self,
  PROTECTION_DRAIN_ENEMY_WITH_BRAKE = Drain | Protection | Brake,

  // --- poison
  PROTECTION_POISON_SELF = Poison | Protection | Self | Coefficient,
  PROTECTION_POISON_ENEMY = Poison | Protection | Coefficient,
  CLOCKBOMB_POISON = Poison | ClockBomb,
  CLOCKBOMB_POISON_WITH_DRAGONSCALE = Poison | Protection | ClockBomb,
  HEAL_BY_UNDEAD_CLOCKBOMB_POISON = Poison | Undead | ClockBomb,
  COUNTER_CLOCKBOMB_POISON_COEFFICIENT = Poison | Counter | ClockBomb | Coefficient,
  COUNTER_CLOCKBOMB_POISON_EXTRA = Poison | CounterExtra | ClockBomb,
  COUNTER_CLOCKBOMB_POISON = Poison | Counter | ClockBomb,
  POISON = Poison,
  POISON_WITH_DRAGONSCALE = Poison | Protection,
  HEAL_BY_UNDEAD_POISON = Poison | Undead,
  COUNTER_POISON_COEFFICIENT = Poison | Counter | Coefficient,
  COUNTER_POISON_EXTRA = Poison | CounterExtra,
  COUNTER_POISON = Poison | Counter,
  POISON_NOW = Poison | Now,
  POISON_WITH_DRAGONSCALE_NOW = Protection | Now,
  COUNTER_POISON_TO_SELF_NOW = Poison | Counter | Now | Self,
  COUNTER_POISON_TO_SELF_COEFFICIENT_NOW = Poison | Counter | Now | Self | Coefficient,
  COUNTER_POISON_TO_SELF_EXTRA_NOW = Poison | CounterExtra | Now | Self,
  COUNTER_POISON_TO_ENEMY_NOW = Poison | Counter | Now,
  COUNTER_POISON_TO_ENEMY_COEFFICIENT_NOW = Poison | Counter | Now | Coefficient,
  COUNTER_POISON_TO_ENEMY_EXTRA_NOW = Poison | CounterExtra | Now,
  BRAKE_PROTECTION_POISON_SELF = Poison | Protection | Brake | Self | Coefficient,
  BRAKE_PROTECTION_POISON_ENEMY = Poison | Protection | Brake | Coefficient,
  PROTECTION_POISON_SELF_WITH_BRAKE = Poison | Protection | Brake | Self,
  PROTECTION_POISON_ENEMY_WITH_BRAKE = Poison | Protection | Brake,

  // --- fire walls
  PROTECTION_FIRE_SELF = Fire | Protection | Self | Coefficient,
  PROTECTION_FIRE_ENEMY = Fire | Protection | Coefficient,
  FIRE_WALL_TO_SELF = Fire | Self,
  FIRE_WALL_TO_ENEMY = Fire,
  FIRE_WALL_TO_SELF_WITH_PROTECTION = Fire | Protection | Self,
  FIRE_WALL_TO_ENEMY_WITH_PROTECTION = Fire | Protection,
  COUNTER_FIRE_WALL_TO_SELF_COEFFICIENT = Fire | Counter | Self | Coefficient,
  COUNTER_FIRE_WALL_TO_SELF = Fire | Counter | Self,
  COUNTER_FIRE_WALL_TO_ENEMY_COEFFICIENT = Fire | Counter | Coefficient,
  COUNTER_FIRE_WALL_TO_ENEMY = Fire | Counter,

  // --- curse
  PROTECTION_CURSE_SELF = Curse | Protection | Self | Coefficient,
  PROTECTION_CURSE_ENEMY = Curse | Protection | Coefficient,
  CURSE = Curse,
  CURSE_WITH_PROTECTION = Curse | Protection,
  COUNTER_CURSE_TO_ENEMY_COEFFICIENT = Curse | Counter | Coefficient,
  COUNTER_CURSE_TO_ENEMY = Curse | Counter,
  BRAKE_PROTECTION_CURSE_SELF = Curse | Protection | Brake | Self | Coefficient,
  BRAKE_PROTECTION_CURSE_ENEMY = Curse | Protection | Brake | Coefficient,
  PROTECTION_CURSE_SELF_WITH_BRAKE = Curse | Protection | Brake | Self,
  PROTECTION_CURSE_ENEMY_WITH_BRAKE = Curse | Protection | Brake,

  // --- heals
  PROTECTION_POISON_BY_CELL_HEAL_SELF = CellHeal | PoisonAntiHeal | Undead | Protection | Self | Coefficient,
  CLOCKBOMB_HEAL = Heal | ClockBomb,
  CELL_HEAL = CellHeal,
  HEAL_BY_PREDATOR = Predetors,
  HEAL = Heal,
  BRAKE_PROTECTION_POISON_BY_CELL_HEAL_SELF =
      CellHeal | PoisonAntiHeal | Undead | Protection | Brake | Self | Coefficient,
  PROTECTION_POISON_BY_CELL_HEAL_SELF_WITH_BRAKE = CellHeal | PoisonAntiHeal | Undead | Protection | Brake | Self,

  // --- heal traps
  CLOCKBOMB_SKILL_HEAL_TRAP_TO_ENEMY = SkillDmg | HealTrap | ClockBomb,
  SKILL_HEAL_TRAP_SELF = SkillDmg | HealTrap | Self,
  PHYSICAL_HEAL_TRAP = AtkInit | HealTrap,
  SKILL_HEAL_TRAP_ENEMY = SkillDmg | HealTrap,

  // --- chakras
  SKILLDMG_CHAKRA_SELF = SkillDmg | Chakra | Self,
  ATK_CHAKRA = AtkInit | Chakra,
  CLOCKBOMB_SKILLDMG_CHAKRA = SkillDmg | Chakra | ClockBomb,
  SKILLDMG_CHAKRA = SkillDmg | Chakra,
  THUNDERBOLT_CHAKRA = Thunder | Chakra,
  FW_CHAKRA_ENEMY = Fire | Chakra,
  FW_CHAKRA_SELF = Fire | Chakra | Self,
  CURSE_CHAKRA = Curse | Chakra,

  // --- single amounts
  DRAGON_SCALE_ENEMY = Protection | Coefficient,
  DRAGONBLOOD_DMG = DragonBloodDmg,
  CELL_DMG = CellDamage,
  SACRIFICE = Sacrifice,

  // --- sums over all kinds
  COUNTER_TOTAL = Counter | Total | Self,
  COUNTER_TOTAL_TO_ENEMY = Counter | Total,
  UNKNOWN = 0,
};

// The names above in capitals, as skill parameters write them.
const EnumTable& EnumTableOf(DamageElement);

// The flags of a key for messages: "AtkInit, Coercion".
std::string FlagsText(DamageElement key);

constexpr DamageElement operator|(DamageElement a, DamageElement b) {
  return static_cast<DamageElement>(static_cast<std::uint64_t>(a) | static_cast<std::uint64_t>(b));
}
constexpr DamageElement operator&(DamageElement a, DamageElement b) {
  return static_cast<DamageElement>(static_cast<std::uint64_t>(a) & static_cast<std::uint64_t>(b));
}
constexpr DamageElement operator-(DamageElement a, DamageElement b) {  // without these flags
  return static_cast<DamageElement>(static_cast<std::uint64_t>(a) & ~static_cast<std::uint64_t>(b));
}

constexpr bool HasAny(DamageElement key, DamageElement flags) {
  return (key & flags) != DamageElement::Unknown;
}
constexpr bool HasAll(DamageElement key, DamageElement flags) {
  return (key & flags) == flags;
}

// --- forms of a key

constexpr DamageElement WithProtection(DamageElement key) {
  return key | DamageElement::Protection;
}
constexpr DamageElement WithSelfProtection(DamageElement key) {
  return key | DamageElement::Protection | DamageElement::Self;
}
constexpr DamageElement ToPoisonAntiHeal(DamageElement heal) {
  return heal | DamageElement::PoisonAntiHeal | DamageElement::Undead;
}
constexpr DamageElement ToSkillAntiHeal(DamageElement heal) {
  return heal | DamageElement::SkillAntiHeal;
}
constexpr DamageElement ToCoefficient(DamageElement key) {
  return key | DamageElement::Coefficient;
}
constexpr DamageElement WithBarrier(DamageElement key) {
  return key | DamageElement::Barrier;
}

// Only of thunderbolts and fire walls; the clock-bomb kinds of skill damage, poison and heals have names of their own.
constexpr DamageElement ToClockBomb(DamageElement key) {
  if (!HasAny(key, DamageElement::Thunder | DamageElement::Fire))
    throw std::invalid_argument(FlagsText(key) + "はまだ未対応");
  return key | DamageElement::ClockBomb;
}

// Self for what lands on the acting side, else no flag.
constexpr DamageElement ToSkillTarget(DamageElement key) {
  using enum DamageElement;
  if (HasAny(key, SkillDmg | Fire)) return key & Self;
  return HasAny(key, Curse | CellHeal | Heal | Predetors | DrainHeal) ? Self : Unknown;
}

// --- counters: the damage that one returns, and its share and fixed part

constexpr DamageElement ToCounterType(DamageElement key) {
  using enum DamageElement;
  if (HasAny(key, Self)) return (key | Counter) - Self;
  return HasAny(key, SkillDmg | Fire | HealTrap) ? key | Counter | Self : key | Counter;
}
constexpr DamageElement ToCounterCoefficientType(DamageElement key) {
  return (ToCounterType(key) - DamageElement::Vanish) | DamageElement::Coefficient;
}
constexpr DamageElement ToCounterExtraType(DamageElement key) {
  return (ToCounterType(key) - DamageElement::Vanish - DamageElement::Counter) | DamageElement::CounterExtra;
}

// --- vanishing: the factor that makes damage vanish, and back

constexpr DamageElement ToVanishType(DamageElement key) {
  return key | DamageElement::Vanish | DamageElement::Coefficient | ToSkillTarget(key);
}
constexpr DamageElement WithoutVanish(DamageElement key) {
  return key | DamageElement::WithoutVanish;
}

// Whether it stands for damage to the other side.
constexpr bool IsAntiEnemyVanish(DamageElement vanishKey) {
  return HasAll(vanishKey, DamageElement::Vanish | DamageElement::Coefficient) &&
         ToSkillTarget(vanishKey) == DamageElement::Unknown;
}

// The amount that decides whether the damage vanishes.
constexpr DamageElement ToVanishedDamageType(DamageElement vanishKey) {
  using enum DamageElement;
  if (vanishKey == ToVanishType(ATK)) return ATK_WITH_CONVERT;
  const DamageElement key = vanishKey - Vanish - Coefficient;
  return HasAny(key, SkillDmg | Fire) ? key : key - Self;
}

// --- what a key is about

// Dealt before the placement: no increase of the total HP counts yet.
constexpr bool IsBeforeAtk(DamageElement key) {
  using enum DamageElement;
  return HasAny(key, Curse | CellHeal | ClockBomb | CellDamage);
}

DamageElement ToBaseDamage(DamageElement key);   // the kind from which it came
DamageElement ToFinalDamage(DamageElement key);  // the kind as which it is dealt

}  // namespace game

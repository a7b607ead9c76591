// The slots of an action's damage registry: each amount's place in the order of calculation, the side whose HP it
// changes, and how it follows from other amounts.
#pragma once

#include <array>
#include <cstdint>
#include <span>

#include "game/battle/damage/dmg_type.h"
#include "game/definitions/battles/sides.h"

namespace game {
enum class DamageCalculationContext : int;
}

namespace game::DamageTable {

using Slot = std::uint16_t;

inline constexpr int RowCount = 403;      // in the order in which they change HP
inline constexpr int BarrierCount = 107;  // behind them: what barriers took of each damage
inline constexpr int SlotCount = RowCount + BarrierCount;
inline constexpr Slot NoSlot = SlotCount;

enum class Effect : std::uint8_t {
  PLUS,         // a heal
  MINUS,        // a damage
  COEFFICIENT,  // a factor for formulas: starts at 1, and what is registered multiplies it
  VALUE,        // an amount for formulas
};

struct Formula {
  enum class Kind : std::uint8_t {
    None,            // the amount is registered
    Product,         // of the terms, and then the addend
    Sum,             // of two terms
    Difference,      // of two terms, at least 0
    InspiredAttack,  // the attack in the hand, without the debuff or coercion that a brake undoes
    BrakedGuard,     // protection and its brake: their product, but 1 where both are 0
    CountersOnSelf,  // all that counters return to the acting side
    CountersOnEnemy,
  };

  Kind How = Kind::None;
  std::uint8_t Count = 0;
  std::array<Slot, 6> Terms{};
  Slot Addend = NoSlot;
};

struct Row {
  DamageElement Key{};
  SkillTarget Target{};
  DamageTable::Effect Effect{};
  Formula Is;
  Slot Barrier = NoSlot;  // of damage
};

extern const std::array<Row, SlotCount> Rows;
Slot SlotOf(DamageElement key);  // NoSlot for a key without one

// --- The slots that change HP: 64 for each side, so that one word tells some of them.
using HpSlotSet = std::uint64_t;

// In order, for the acting side (0) and the other one (1).
extern const std::array<std::array<Slot, 64>, 2> HpSlots;
// Those that can become other than 0 through an amount registered in this slot.
extern const std::array<std::array<HpSlotSet, 2>, SlotCount> AffectedHpSlots;
// Those that count at a stage. Raises an error for a stage that has no place in the table.
HpSlotSet HpSlotsAt(DamageCalculationContext stage, SkillTarget target);

// The counters that hit the side.
std::span<const Slot> CounterSlots(SkillTarget target);

constexpr int SideIndex(SkillTarget target) {
  return target == SkillTarget::SELF ? 0 : 1;
}

}  // namespace game::DamageTable

// What one action deals, heals and reckons with: an amount for each key. Steps and skills register amounts; the
// attack, what protection leaves of a damage, what counters return and all sums follow from them by fixed formulas
// (damage_table.h). Lives for one action; a copy of the battle starts without one.
#pragma once

#include <array>
#include <bitset>

#include "engine/base/decimal.h"
#include "game/battle/damage/damage_table.h"
#include "game/battle/damage/dmg_type.h"
#include "game/definitions/battles/sides.h"

namespace game {

enum class DamageCalculationContext : int;

class DamageRegistry {
 public:
  explicit DamageRegistry(int totalHpSelf = 0, int totalHpEnemy = 0);

  // --- amounts. What no key of the table names is 0.
  Decimal Value(DamageElement key) const;  // the frozen one, if there is one
  Decimal Pick(DamageElement key) const;   // what is registered by now, frozen or not
  bool HasValue(DamageElement key) const;  // something was registered
  bool HasVanish(DamageElement vanishKey) const { return Value(vanishKey) == 0; }
  bool HasConvert() const { return Value(DmgType::CONVERT) == 0; }
  int TotalDMG_ToOpponent_WithProtection() const;

  // --- registering. A coefficient starts at 1 and is multiplied, anything else starts at 0 and is added to. Raises an
  // error for a key that a formula works out or that is not in the table.
  void Register(DamageElement key, const Decimal& value);
  void ResetAndRegister(DamageElement key, const Decimal& value);  // replaces the amount; nothing while it is frozen
  void Reset(DamageElement key);                                   // also what is frozen

  // --- a frozen amount stays as it was dealt, whatever is registered later
  void Freeze(DamageElement key);  // the first one stays
  void UnFreeze(DamageElement key);
  bool IsFreezed(DamageElement key) const;

  // The side's HP together with what is left of its extra HP, after all that counts at the stage.
  Decimal Calculate(const Decimal& currentHp, const Decimal& extraHp, SkillTarget target,
                    DamageCalculationContext context) const;

 private:
  Decimal At(DamageTable::Slot slot) const { return frozen_[slot] ? snapshots_[slot] : Live(slot); }
  Decimal Live(DamageTable::Slot slot) const;
  Decimal Compute(const DamageTable::Formula& formula) const;
  void Set(DamageTable::Slot slot, const Decimal& amount);

  using Flags = std::bitset<DamageTable::SlotCount>;

  std::array<Decimal, DamageTable::SlotCount> amounts_;
  std::array<Decimal, DamageTable::SlotCount> snapshots_;
  Flags hasValue_;
  Flags frozen_;
  std::vector<DamageElement> frozenWithoutSlot_;       // their amount is 0 in any case
  std::array<DamageTable::HpSlotSet, 2> changesHp_{};  // all other slots are 0
};

}  // namespace game

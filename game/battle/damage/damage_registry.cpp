/*
 * Works out the amounts of an action on demand: a registered amount is read from its slot, and one
 * with a formula is computed from the slots its terms name, without a cache. Terms are read
 * through At, so a frozen term enters a formula with its snapshot while the others follow later
 * registrations. Set notes which HP rows of each side an amount can reach, and Calculate visits
 * just those, in the table's order, to bring an HP to a given stage.
 */
#include "game/battle/damage/damage_registry.h"

#include <algorithm>
#include <bit>
#include <stdexcept>

#include "game/base/numbers/rounding.h"

namespace game {

using DamageTable::Effect;
using DamageTable::Formula;
using DamageTable::NoSlot;
using DamageTable::Rows;
using DamageTable::Slot;
using DamageTable::SlotOf;
using How = Formula::Kind;

static Decimal NeutralValue(Slot slot) {
  return Rows[slot].Effect == Effect::COEFFICIENT ? 1 : 0;
}

// What a registry begins with.
static const auto NEUTRAL = [] {
  std::array<Decimal, DamageTable::SlotCount> amounts;
  for (Slot slot = 0; slot < amounts.size(); ++slot) amounts[slot] = NeutralValue(slot);
  return amounts;
}();

static constexpr char CANNOT_REGISTER[] = "は集計値なので登録できません.";
static constexpr char CANNOT_RESET[] = "は集計値なのでリセットできません.";

// Only amounts that no formula works out can be changed.
static Slot Changeable(Slot slot, DamageElement key, const char* problem) {
  if (slot == NoSlot) throw std::out_of_range("not in the damage registry: " + FlagsText(key));
  if (Rows[slot].Is.How != How::None) throw std::invalid_argument(FlagsText(key) + problem);
  return slot;
}

DamageRegistry::DamageRegistry(int totalHpSelf, int totalHpEnemy) : amounts_(NEUTRAL) {
  Register(DmgType::SELF_INITIAL_TOTAL_HP, totalHpSelf);
  Register(DmgType::ENEMY_INITIAL_TOTAL_HP, totalHpEnemy);
}

Decimal DamageRegistry::Value(DamageElement key) const {
  const Slot slot = SlotOf(key);
  return slot == NoSlot ? Decimal() : At(slot);
}

Decimal DamageRegistry::Pick(DamageElement key) const {
  const Slot slot = SlotOf(key);
  return slot == NoSlot ? Decimal() : Live(slot);
}

bool DamageRegistry::HasValue(DamageElement key) const {
  const Slot slot = SlotOf(key);
  return slot != NoSlot && hasValue_[slot];
}

int DamageRegistry::TotalDMG_ToOpponent_WithProtection() const {
  int total = 0;
  // Each amount becomes an int before it is added, so fractions of different kinds are not summed.
  // Wave and fire walls have no part in this total.
  for (DamageElement damage :
       {DmgType::ATK, DmgType::CLOCKBOMB_SKILL_DMG_WITH_PROTECTION, DmgType::SKILL_DMG_WITH_PROTECTION,
        DmgType::THUNDERBOLT_WITH_PROTECTION, ToClockBomb(DmgType::THUNDERBOLT_WITH_PROTECTION),
        DmgType::DRAIN_WITH_DRAGONSCALE, DmgType::POISON_WITH_DRAGONSCALE})
    total += Value(damage).ToInt();
  return total - Value(DmgType::HEAL_BY_UNDEAD_POISON).ToInt();
}

void DamageRegistry::Set(Slot slot, const Decimal& amount) {
  amounts_[slot] = amount;
  hasValue_[slot] = true;
  // Reset does not take these marks back; a row that is 0 again is skipped in Calculate.
  for (int side : {0, 1}) changesHp_[side] |= DamageTable::AffectedHpSlots[slot][side];
}

void DamageRegistry::Register(DamageElement key, const Decimal& value) {
  const Slot slot = Changeable(SlotOf(key), key, CANNOT_REGISTER);
  // A frozen slot still collects here: with a snapshot of 100, registering 50 more leaves Value at
  // 100 while Pick gives 150.
  Set(slot, Rows[slot].Effect == Effect::COEFFICIENT ? amounts_[slot] * value : amounts_[slot] + value);
}

void DamageRegistry::ResetAndRegister(DamageElement key, const Decimal& value) {
  const Slot slot = SlotOf(key);
  // The frozen test comes first, so a frozen key is passed over without an error even if a formula
  // works it out.
  if (slot == NoSlot || !frozen_[slot]) Set(Changeable(slot, key, CANNOT_REGISTER), value);
}

void DamageRegistry::Reset(DamageElement key) {
  UnFreeze(key);
  const Slot slot = Changeable(SlotOf(key), key, CANNOT_RESET);
  amounts_[slot] = NeutralValue(slot);
  hasValue_[slot] = false;
}

void DamageRegistry::Freeze(DamageElement key) {
  const Slot slot = SlotOf(key);
  if (IsFreezed(key)) return;
  if (slot == NoSlot) return frozenWithoutSlot_.push_back(key);
  snapshots_[slot] = Live(slot);
  frozen_[slot] = true;
}

void DamageRegistry::UnFreeze(DamageElement key) {
  if (const Slot slot = SlotOf(key); slot != NoSlot)
    frozen_[slot] = false;
  else
    std::erase(frozenWithoutSlot_, key);
}

bool DamageRegistry::IsFreezed(DamageElement key) const {
  const Slot slot = SlotOf(key);
  return slot != NoSlot ? frozen_[slot] : std::ranges::count(frozenWithoutSlot_, key) > 0;
}

Decimal DamageRegistry::Live(Slot slot) const {
  const Formula& formula = Rows[slot].Is;
  return formula.How == How::None ? amounts_[slot] : Compute(formula);
}

Decimal DamageRegistry::Compute(const Formula& formula) const {
  auto term = [&](int i) { return At(formula.Terms[i]); };
  auto sum = [&](std::span<const Slot> slots) {
    Decimal total;
    for (Slot slot : slots) total += At(slot);
    return total;
  };
  switch (formula.How) {
    case How::Product: {
      Decimal product = term(0);
      for (int i = 1; i < formula.Count; ++i) product *= term(i);
      return formula.Addend == NoSlot ? product : product + At(formula.Addend);
    }
    case How::Sum:
      return term(0) + term(1);
    case How::Difference:
      return std::max<Decimal>(0, term(0) - term(1));
    case How::InspiredAttack: {
      const Decimal attack = (term(0) - (term(1) + term(2))) * term(3);
      // BRAKE_DEBUFF starts at 1, so the debuff applies until another value is registered. Attack
      // 1000, coercion 200, buff 1.5 and debuff 0.5 give 800 * 1.5 * 0.5 = 600, or 1200 once the
      // debuff is braked.
      const bool hasDebuff = term(5) == 1;
      return std::max<Decimal>(0, hasDebuff ? attack * term(4) : attack);
    }
    case How::BrakedGuard: {
      const Decimal guard = term(0), brake = term(1);
      // Both at 0 count as no protection and leave the full damage. Otherwise a guard of 0.5 with
      // a brake of 1.5 lets 0.75 through, and a guard of 0 with an untouched brake of 1 lets
      // nothing through.
      return guard == 0 && brake == 0 ? 1 : guard * brake;
    }
    case How::CountersOnSelf:
      return sum(DamageTable::CounterSlots(SkillTarget::SELF));
    case How::CountersOnEnemy:
      return sum(DamageTable::CounterSlots(SkillTarget::ENEMY));
    case How::None:
      break;
  }
  return 0;
}

Decimal DamageRegistry::Calculate(const Decimal& currentHp, const Decimal& extraHp, SkillTarget target,
                                  DamageCalculationContext context) const {
  const bool isSelf = target == SkillTarget::SELF;
  const int side = DamageTable::SideIndex(target);
  Decimal hp = currentHp, extra = extraHp;

  if (const Decimal added = Value(isSelf ? DmgType::SELF_ADDITIONAL_TOTAL_HP : DmgType::ENEMY_ADDITIONAL_TOTAL_HP);
      added != 0) {
    // Added total HP turns extra HP into real HP, at most as much as there is: extra 300 with 200
    // added leaves 100 and raises hp by 200.
    const Decimal moved = std::min(extra, added);
    extra -= moved;
    hp += moved;
  }

  // Each round clears the lowest set bit, so the rows are applied in the order in which the
  // table's Fill lists them.
  for (DamageTable::HpSlotSet rest = DamageTable::HpSlotsAt(context, target) & changesHp_[side]; rest;
       rest &= rest - 1) {
    const Slot slot = DamageTable::HpSlots[side][std::countr_zero(rest)];
    const DamageTable::Row& row = Rows[slot];
    const Decimal value = At(slot);
    if (value == 0) continue;
    const Decimal total = IsBeforeAtk(row.Key)
                              ? Value(isSelf ? DmgType::SELF_INITIAL_TOTAL_HP : DmgType::ENEMY_INITIAL_TOTAL_HP)
                              : Value(isSelf ? DmgType::SELF_INCLEASED_TOTAL_HP : DmgType::ENEMY_INCLEASED_TOTAL_HP);
    // The barrier takes its part of a hit first, then the extra HP, then the HP: a hit of 500 with
    // barrier 100 and extra 300 makes left -100, so 1000 HP becomes 900.
    if (row.Effect == Effect::PLUS) {
      if (extra == 0) hp = KWMath::Clamp(hp + value, 0, total);  // while there is extra HP, nothing heals
    } else if (const Decimal left = extra - (value - At(row.Barrier)); left > 0) {
      extra = left;
    } else {
      hp = KWMath::Clamp(hp + left, 0, total);
      extra = 0;
    }
    // A side that has fallen to 0 stays there; later heals do not bring it back.
    if (hp == 0) break;
  }
  return hp + extra;
}

}  // namespace game

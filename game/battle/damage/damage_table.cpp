/*
 * Builds, at compile time, the table by which an action's amounts depend on one another. Fill
 * lists the rows with formulas written in keys; the constructor then indexes the keys, turns the
 * formulas into slots, gives each MINUS row a barrier row and notes which amounts can change which
 * side's HP. The order of the HP rows in Fill is the order in which DamageRegistry::Calculate
 * applies them, so moving a row can change who survives. The throws are met only in constant
 * evaluation, so a wrong row count, a doubled key or an unknown term stops the build.
 */
#include "game/battle/damage/damage_table.h"

namespace game::DamageTable {
namespace {

using enum DamageElement;
using enum Effect;
using How = Formula::Kind;

constexpr SkillTarget U = SkillTarget::UNKNOWN, S = SkillTarget::SELF, E = SkillTarget::ENEMY;

constexpr SkillTarget Other(SkillTarget side) {
  return side == S ? E : S;
}

// A formula in keys, as the table below writes it.
struct Expression {
  // Keys rather than slots, because a formula may name a row that Fill adds further down, whose
  // slot is not known yet.
  How how = How::None;
  int count = 0;
  std::array<DamageElement, 6> terms{};
  DamageElement addend{};

  constexpr Expression operator+(DamageElement key) const {
    Expression sum = *this;
    // Takes the place of an earlier addend, so one formula has at most one; Unknown stands for
    // none.
    sum.addend = key;
    return sum;
  }
};

template <class... Keys>
constexpr Expression Is(How how, Keys... keys) {
  return {how, sizeof...(keys), {keys...}, Unknown};
}
template <class... Keys>
constexpr Expression Mult(Keys... keys) {
  return Is(How::Product, keys...);
}

// Protections that have no name of their own: of the acting side against a cell's heal turned into skill damage.
constexpr DamageElement CELL_HEAL_PROTECTION = CellHeal | SkillAntiHeal | Protection | Self;
// This key names the finished protection. ToCoefficient of it names the brake alone, and
// ToCoefficient of the key above names the protection before the brake.
constexpr DamageElement CELL_HEAL_PROTECTION_WITH_BRAKE = CELL_HEAL_PROTECTION | Brake;

struct Protections {
  DamageElement poison;
  DamageElement skill;
};
constexpr Protections ProtectionsOf(SkillTarget side) {
  return side == S ? Protections{PROTECTION_POISON_SELF_WITH_BRAKE, PROTECTION_SKILL_DMG_SELF_WITH_BRAKE}
                   : Protections{PROTECTION_POISON_ENEMY_WITH_BRAKE, PROTECTION_SKILL_WHOLE_WITH_BRAKE};
}

class Table {
 public:
  constexpr Table() {
    // These steps depend on each other: formulas can be resolved only when all listed keys are
    // indexed, and MarkAffected follows formulas from row to row, so it needs all of them
    // resolved.
    Fill();
    for (int i = 0; i < RowCount; ++i) Index(static_cast<Slot>(i));
    int last = RowCount;
    for (int i = 0; i < RowCount; ++i) {
      rows[i].Is = Resolve(expressions_[i]);
      if (rows[i].Effect != MINUS) continue;
      // Barrier slots follow the listed rows: the first MINUS row gets RowCount, the second
      // RowCount + 1. Being VALUE rows they start at 0, and as they are not marked as affecting
      // HP, a barrier without damage changes nothing.
      rows[i].Barrier = static_cast<Slot>(last);
      rows[last] = {WithBarrier(rows[i].Key), rows[i].Target, VALUE, {}};
      Index(static_cast<Slot>(last++));
    }
    if (count_ != RowCount || last != SlotCount) throw "the table has another size";
    for (Slot i = 0; i < RowCount; ++i) {
      if (rows[i].Effect != PLUS && rows[i].Effect != MINUS) continue;
      const int side = SideIndex(rows[i].Target);
      // Bit n of a side's set stands for hpSlots[side][n], so the mark must be made before the
      // count goes up. There is room for 64 rows to a side.
      MarkAffected(i, side, HpSlotSet{1} << hpCounts_[side]);
      hpSlots[side][hpCounts_[side]++] = i;
      // Sorted by the side the counter hurts, not by the side that returns it.
      if (HasAny(rows[i].Key, Counter)) counters[side][counterCounts[side]++] = i;
    }
  }

  constexpr Slot Find(DamageElement key) const {
    for (std::size_t at = Hash(key);; at = (at + 1) % index_.size()) {
      // A free cell ends the search with NoSlot, so the index must never be full.
      if (index_[at] == NoSlot || rows[index_[at]].Key == key) return index_[at];
    }
  }

  std::array<Row, SlotCount> rows{};
  std::array<std::array<Slot, 64>, 2> hpSlots{};
  std::array<std::array<HpSlotSet, 2>, SlotCount> affected{};
  std::array<std::array<Slot, 64>, 2> counters{};
  std::array<std::size_t, 2> counterCounts{};

 private:
  constexpr void Fill();

  constexpr void Add(DamageElement key, SkillTarget target, Effect effect, Expression is = {}) {
    rows[count_] = {key, target, effect, {}};
    expressions_[count_++] = is;
  }
  template <class... Keys>
  constexpr void AddAll(SkillTarget target, Effect effect, Keys... keys) {
    (Add(keys, target, effect), ...);
  }

  // --- families: what becomes of one amount that lands on a side

  // What the counters of the side that is hit return of `dealt`.
  constexpr void AddCounter(DamageElement key, SkillTarget side, DamageElement dealt, bool hasExtra) {
    // The side given is the one that is hit, so the rows belong to the other one. A dealt 400 with
    // coefficient 0.5 and extra 30 returns 230; without an extra, Unknown leaves the formula
    // without an addend.
    const DamageElement coefficient = ToCounterCoefficientType(key), extra = ToCounterExtraType(key);
    Add(coefficient, Other(side), COEFFICIENT);
    if (hasExtra) Add(extra, Other(side), VALUE);
    Add(ToCounterType(key), Other(side), MINUS, Mult(dealt, coefficient) + (hasExtra ? extra : Unknown));
  }

  // A heal, and the poison or skill damage into which anti-heal turns it.
  constexpr void AddHeal(DamageElement key, SkillTarget side, Protections guard) {
    // A heal makes 11 rows here, four of them MINUS with a barrier each, and needs two vanish rows
    // that Fill must add itself. A new heal of this family thus raises RowCount by 13 and
    // SlotCount by 17.
    const DamageElement poison = ToPoisonAntiHeal(key), skill = ToSkillAntiHeal(key);
    Add(key, side, PLUS);
    Add(poison, side, VALUE);
    Add(WithProtection(poison), side, MINUS, Mult(poison, ToVanishType(poison), guard.poison));
    Add(skill, side, VALUE);
    Add(WithProtection(skill), side, MINUS, Mult(skill, ToVanishType(skill), guard.skill));
    AddCounter(poison, side, WithProtection(poison), true);
    AddCounter(skill, side, WithProtection(skill), true);
  }
  constexpr void AddHeal(DamageElement key, SkillTarget side) { AddHeal(key, side, ProtectionsOf(side)); }

  constexpr void AddSkillDamage(DamageElement key, SkillTarget side) {
    Add(key, side, VALUE);
    // 500 with a vanish factor of 1 and a protection of 0.8 takes 400 HP; a vanish factor of 0
    // leaves nothing.
    Add(WithProtection(key), side, MINUS, Mult(key, ToVanishType(key), ProtectionsOf(side).skill));
    AddCounter(key, side, WithProtection(key), true);
  }

  constexpr void AddPoison(DamageElement key, SkillTarget side) {
    Add(key, side, VALUE);
    Add(WithProtection(key), side, MINUS, Mult(key, ToVanishType(key), ProtectionsOf(side).poison));
    Add(key | Undead, side, PLUS);
    AddCounter(key, side, WithProtection(key), true);
  }

  // Damage that cannot vanish.
  constexpr void AddDamage(DamageElement key, SkillTarget side, DamageElement guard) {
    Add(key, side, VALUE);
    Add(WithProtection(key), side, MINUS, Mult(key, guard));
    AddCounter(key, side, WithProtection(key), false);
  }

  // The same with the protection in a slot beside it.
  constexpr void AddGuardedDamage(DamageElement key, SkillTarget side, DamageElement guard, DamageElement countered) {
    // The countered amount is what the counters start from, which need not be what hit: a wave of
    // 300 under protection 0.5 takes 150, while its counter reckons with 300. Use this for one
    // damage per guard, as a second row for the same guard stops the build.
    Add(key, side, VALUE);
    Add(guard, side, COEFFICIENT);
    Add(WithProtection(key), side, MINUS, Mult(key, guard));
    AddCounter(key, side, countered, false);
  }

  constexpr void AddCounterNow(DamageElement key, SkillTarget side, DamageElement dealt, DamageElement coefficient,
                               DamageElement extra) {
    // VALUE, not MINUS: these amounts touch no HP, get no barrier and stay out of the counter
    // totals.
    Add(key, side, VALUE, Mult(dealt, coefficient) + extra);
    Add(coefficient, side, COEFFICIENT);
    Add(extra, side, VALUE);
  }

  // --- keys to slots
  constexpr std::size_t Hash(DamageElement key) const {
    // The upper 10 bits of the product, 0 to 1023, match the 1024 cells of index_; change both
    // together.
    return (static_cast<std::uint64_t>(key) * 0x9E3779B97F4A7C15) >> 54;
  }
  constexpr void Index(Slot slot) {
    std::size_t at = Hash(rows[slot].Key);
    while (index_[at] != NoSlot) {
      if (rows[index_[at]].Key == rows[slot].Key) throw "two rows of one key";
      // Probing must step as it does in Find, or keys that collided would not be found again.
      at = (at + 1) % index_.size();
    }
    index_[at] = slot;
  }
  constexpr Formula Resolve(const Expression& expression) const {
    Formula formula{expression.how, static_cast<std::uint8_t>(expression.count)};
    for (int i = 0; i < expression.count; ++i) formula.Terms[i] = Existing(expression.terms[i]);
    if (expression.addend != Unknown) formula.Addend = Existing(expression.addend);
    return formula;
  }
  constexpr Slot Existing(DamageElement key) const {
    const Slot slot = Find(key);
    return slot != NoSlot ? slot : throw "a formula names a key that is not in the table";
  }

  // Factors alone make no amount, so only the others have a part in it.
  constexpr void MarkAffected(Slot by, int side, HpSlotSet hpSlot) {
    // Goes down the formulas to the registered amounts. ATK_INIT, for one, is reached from ATK and
    // from COUNTER_ATK, so registering it marks a row of ENEMY and one of SELF.
    const Row& row = rows[by];
    if (row.Is.How == How::None) {
      if (row.Effect != COEFFICIENT) affected[by][side] |= hpSlot;
      return;
    }
    for (int i = 0; i < row.Is.Count; ++i) MarkAffected(row.Is.Terms[i], side, hpSlot);
    if (row.Is.Addend != NoSlot) MarkAffected(row.Is.Addend, side, hpSlot);
  }

  std::array<Slot, 1024> index_ = [] {
    std::array<Slot, 1024> empty{};
    // 0 is a real slot, so free cells need NoSlot.
    empty.fill(NoSlot);
    return empty;
  }();
  std::array<Expression, RowCount> expressions_{};
  int count_ = 0;
  std::array<int, 2> hpCounts_{};
};

constexpr void Table::Fill() {
  // --- total HP, and amounts for formulas and displays
  Add(SELF_INITIAL_TOTAL_HP, U, VALUE);
  Add(SELF_ADDITIONAL_TOTAL_HP, U, VALUE);
  Add(SELF_INCLEASED_TOTAL_HP, U, VALUE, Is(How::Sum, SELF_INITIAL_TOTAL_HP, SELF_ADDITIONAL_TOTAL_HP));
  Add(ENEMY_INITIAL_TOTAL_HP, U, VALUE);
  Add(ENEMY_ADDITIONAL_TOTAL_HP, U, VALUE);
  Add(ENEMY_INCLEASED_TOTAL_HP, U, VALUE, Is(How::Sum, ENEMY_INITIAL_TOTAL_HP, ENEMY_ADDITIONAL_TOTAL_HP));
  // The attack as if neither CONVERT nor the vanish factor had a say: with ATK_WITH_FLIPBONUS 1850
  // and protection 0.5 this is 925, even when a CONVERT of 0 brings ATK to 0.
  Add(ATK_WITHOUT_CNV_VNS, U, VALUE, Mult(ATK_WITH_FLIPBONUS, PROTECTION_ATK_WITH_BRAKE));
  Add(game::WithoutVanish(WithProtection(ToPoisonAntiHeal(CELL_HEAL))), U, VALUE,
      Mult(ToPoisonAntiHeal(CELL_HEAL), PROTECTION_POISON_BY_CELL_HEAL_SELF_WITH_BRAKE));
  Add(game::WithoutVanish(WithProtection(ToSkillAntiHeal(CELL_HEAL))), U, VALUE,
      Mult(ToSkillAntiHeal(CELL_HEAL), CELL_HEAL_PROTECTION_WITH_BRAKE));
  Add(ATK_IN_BACKSTAGE, U, VALUE, Mult(ATK_WITH_COERCION, BUFF, DEBUFF));
  // Compute reads these six by position, so their order must not change.
  Add(ATK_IN_BACKSTAGE_WITH_INSPIRATION, U, VALUE,
      Is(How::InspiredAttack, ATK_INIT, COERCION, BRAKE_COERCION, BUFF, DEBUFF, BRAKE_DEBUFF));
  // EXTRA_ATK comes after the factors and so is not buffed: 1200 * 1 * 1 * 1.5 + 50 = 1850.
  // CONVERT, vanish and protection work on it together with the rest.
  Add(ATK_WITH_FLIPBONUS, U, VALUE,
      Mult(ATK_IN_BACKSTAGE_WITH_INSPIRATION, CELL_BUFF, BUFF_BONUS, FLIP_BONUS) + EXTRA_ATK);
  Add(ATK_WITH_CONVERT, U, VALUE, Mult(ATK_WITH_FLIPBONUS, CONVERT));
  // Has no terms, since Compute takes the slots from CounterSlots, whose lists are filled after
  // the formulas are resolved.
  Add(COUNTER_TOTAL, U, VALUE, Is(How::CountersOnSelf));
  Add(COUNTER_TOTAL_TO_ENEMY, U, VALUE, Is(How::CountersOnEnemy));
  AddAll(U, VALUE, SKILL_DMG_NOW, SKILL_DMG_WITH_PROTECTION_NOW, SKILL_DMG_NOW_SELF, SKILL_DMG_WITH_PROTECTION_NOW_SELF,
         POISON_NOW, POISON_WITH_DRAGONSCALE_NOW);

  // --- protection against skill damage, and what makes damage vanish
  Add(PROTECTION_SKILL_DMG_SELF, S, COEFFICIENT);
  Add(ToCoefficient(CELL_HEAL_PROTECTION), S, COEFFICIENT);
  Add(PROTECTION_SKILL_WHOLE, E, COEFFICIENT);
  // The families below name these vanish factors but do not add them; a missing one stops the
  // build.
  Add(ToVanishType(ATK), E, COEFFICIENT);
  for (DamageElement heal : {CLOCKBOMB_HEAL, CURSE_CHAKRA, CELL_HEAL, HEAL_BY_PREDATOR, DRAINS_HEAL, HEAL})
    Add(ToVanishType(ToSkillAntiHeal(heal)), S, COEFFICIENT);
  Add(ToVanishType(ToSkillAntiHeal(FW_CHAKRA_SELF)), E, COEFFICIENT);
  Add(ToVanishType(CLOCKBOMB_SKILL_DMG), E, COEFFICIENT);
  for (DamageElement heal :
       {CLOCKBOMB_SKILL_HEAL_TRAP_TO_ENEMY, CLOCKBOMB_SKILLDMG_CHAKRA, PHYSICAL_HEAL_TRAP, ATK_CHAKRA})
    Add(ToVanishType(ToSkillAntiHeal(heal)), E, COEFFICIENT);
  Add(ToVanishType(SKILL_DMG_BY_REVERSAL), S, COEFFICIENT);
  for (DamageElement heal : {SKILL_HEAL_TRAP_SELF, SKILLDMG_CHAKRA_SELF})
    Add(ToVanishType(ToSkillAntiHeal(heal)), S, COEFFICIENT);
  Add(ToVanishType(SKILL_DMG), E, COEFFICIENT);
  for (DamageElement heal : {SKILL_HEAL_TRAP_ENEMY, SKILLDMG_CHAKRA, THUNDERBOLT_CHAKRA,
                             ToClockBomb(THUNDERBOLT_CHAKRA), FW_CHAKRA_ENEMY, ToClockBomb(FW_CHAKRA_ENEMY)})
    Add(ToVanishType(ToSkillAntiHeal(heal)), E, COEFFICIENT);
  Add(ToVanishType(DRAIN), E, COEFFICIENT);
  for (DamageElement heal :
       {CLOCKBOMB_HEAL, CURSE_CHAKRA, CELL_HEAL, HEAL_BY_PREDATOR, DRAINS_HEAL, HEAL, FW_CHAKRA_SELF})
    Add(ToVanishType(ToPoisonAntiHeal(heal)), S, COEFFICIENT);
  for (DamageElement heal : {CLOCKBOMB_SKILL_HEAL_TRAP_TO_ENEMY, CLOCKBOMB_SKILLDMG_CHAKRA})
    Add(ToVanishType(ToPoisonAntiHeal(heal)), E, COEFFICIENT);
  Add(ToVanishType(CLOCKBOMB_POISON), E, COEFFICIENT);
  for (DamageElement heal : {PHYSICAL_HEAL_TRAP, ATK_CHAKRA}) Add(ToVanishType(ToPoisonAntiHeal(heal)), E, COEFFICIENT);
  for (DamageElement heal : {SKILL_HEAL_TRAP_SELF, SKILLDMG_CHAKRA_SELF})
    Add(ToVanishType(ToPoisonAntiHeal(heal)), S, COEFFICIENT);
  for (DamageElement heal :
       {SKILL_HEAL_TRAP_ENEMY, SKILLDMG_CHAKRA, THUNDERBOLT_CHAKRA, ToClockBomb(THUNDERBOLT_CHAKRA)})
    Add(ToVanishType(ToPoisonAntiHeal(heal)), E, COEFFICIENT);
  Add(ToVanishType(POISON), E, COEFFICIENT);
  for (DamageElement heal : {FW_CHAKRA_ENEMY, ToClockBomb(FW_CHAKRA_ENEMY)})
    Add(ToVanishType(ToPoisonAntiHeal(heal)), E, COEFFICIENT);

  // --- clock bombs, and the curse: before the placement
  AddSkillDamage(CLOCKBOMB_SKILL_DMG, E);
  AddHeal(CLOCKBOMB_SKILL_HEAL_TRAP_TO_ENEMY, E);
  AddHeal(CLOCKBOMB_SKILLDMG_CHAKRA, E);
  // Uses the protection that AddGuardedDamage adds for the placement's thunderbolt further down,
  // so one registered protection lessens both. The clock bomb fire wall below does the same.
  AddDamage(ToClockBomb(THUNDERBOLT), E, PROTECTION_THUNDERBOLT);
  AddHeal(ToClockBomb(THUNDERBOLT_CHAKRA), E);
  AddHeal(CLOCKBOMB_HEAL, S);
  AddPoison(CLOCKBOMB_POISON, E);
  AddDamage(ToClockBomb(FIRE_WALL_TO_ENEMY), E, PROTECTION_FIRE_ENEMY);
  AddHeal(ToClockBomb(FW_CHAKRA_ENEMY), E);
  AddDamage(CURSE, S, PROTECTION_CURSE_SELF_WITH_BRAKE);
  AddHeal(CURSE_CHAKRA, S);

  // --- the placement and its attack
  Add(DRAGONBLOOD_DMG, S, MINUS);
  // Cell damage comes before the cell's heal: at 100 HP, CELL_DMG 120 and CELL_HEAL 50 end at 0,
  // as Calculate stops there, while the other order could leave 30.
  Add(CELL_DMG, S, MINUS);
  AddHeal(CELL_HEAL, S, {PROTECTION_POISON_BY_CELL_HEAL_SELF_WITH_BRAKE, CELL_HEAL_PROTECTION_WITH_BRAKE});
  Add(SACRIFICE, S, MINUS);
  Add(ATK_INIT, E, VALUE);
  Add(COERCION, E, VALUE);
  Add(ATK_WITH_COERCION, E, VALUE, Is(How::Difference, ATK_INIT, COERCION));
  AddAll(E, COEFFICIENT, BUFF, DEBUFF, CELL_BUFF, BUFF_BONUS, FLIP_BONUS);
  Add(EXTRA_ATK, E, VALUE);
  Add(CONVERT, E, COEFFICIENT);
  Add(PROTECTION_ATK, E, COEFFICIENT);
  Add(ATK, E, MINUS, Mult(ATK_WITH_CONVERT, ToVanishType(ATK), PROTECTION_ATK_WITH_BRAKE));
  AddHeal(HEAL_BY_PREDATOR, S);
  Add(COUNTER_ATK_COEFFICIENT, S, COEFFICIENT);
  Add(COUNTER_ATK_EXTRA, S, VALUE);
  // Reckons with ATK after conversion, vanish and protection, so an attack brought to 0 returns
  // only the extra.
  Add(COUNTER_ATK, S, MINUS, Mult(ATK, COUNTER_ATK_COEFFICIENT) + COUNTER_ATK_EXTRA);
  AddHeal(PHYSICAL_HEAL_TRAP, E);
  AddHeal(ATK_CHAKRA, E);

  // --- skills
  AddSkillDamage(SKILL_DMG_BY_REVERSAL, S);
  AddHeal(SKILL_HEAL_TRAP_SELF, S);
  AddHeal(SKILLDMG_CHAKRA_SELF, S);
  AddSkillDamage(SKILL_DMG, E);
  AddHeal(SKILL_HEAL_TRAP_ENEMY, E);
  AddHeal(SKILLDMG_CHAKRA, E);
  AddGuardedDamage(WAVE, E, PROTECTION_WAVE, WAVE);  // counters return the wave as it was before protection
  AddGuardedDamage(THUNDERBOLT, E, PROTECTION_THUNDERBOLT, THUNDERBOLT_WITH_PROTECTION);
  AddHeal(THUNDERBOLT_CHAKRA, E);

  // --- a drain: what it takes from one side heals the other, so one protection lessens both
  Add(DRAIN, E, VALUE);
  Add(DRAIN_WITH_DRAGONSCALE, E, MINUS, Mult(DRAIN, ToVanishType(DRAIN), PROTECTION_DRAIN_ENEMY_WITH_BRAKE));
  Add(DRAINS_HEAL, S, VALUE);
  // Shares the vanish factor and the protection of DRAIN: with protection 0.75, a DRAIN of 200
  // takes 150 and a DRAINS_HEAL of 200 gives back 150.
  Add(DRAINS_HEAL_WITH_DRAGONSCALE, S, PLUS, Mult(DRAINS_HEAL, ToVanishType(DRAIN), PROTECTION_DRAIN_ENEMY_WITH_BRAKE));
  {
    // AddHeal does not fit, as DRAINS_HEAL itself is only a VALUE. A drain's heal turned into
    // damage is lessened twice, by the drained side's drain protection and by the healed side's
    // own protection: 200 * 0.75 * 0.5 = 75.
    constexpr DamageElement poison = ToPoisonAntiHeal(DRAINS_HEAL), skill = ToSkillAntiHeal(DRAINS_HEAL);
    constexpr DamageElement drainProtection = PROTECTION_DRAIN_ENEMY_WITH_BRAKE;
    Add(WithProtection(poison), S, MINUS,
        Mult(poison, ToVanishType(poison), drainProtection, PROTECTION_POISON_SELF_WITH_BRAKE));
    Add(poison, S, VALUE);
    Add(skill, S, VALUE);
    Add(WithProtection(skill), S, MINUS,
        Mult(skill, ToVanishType(skill), drainProtection, PROTECTION_SKILL_DMG_SELF_WITH_BRAKE));
    AddCounter(poison, S, WithProtection(poison), true);
    AddCounter(skill, S, WithProtection(skill), true);
  }
  Add(COUNTER_DRAIN_COEFFICIENT, S, COEFFICIENT);
  Add(COUNTER_DRAIN, S, MINUS, Mult(DRAIN_WITH_DRAGONSCALE, COUNTER_DRAIN_COEFFICIENT));

  AddHeal(HEAL, S);
  AddPoison(POISON, E);
  AddGuardedDamage(FIRE_WALL_TO_ENEMY, E, PROTECTION_FIRE_ENEMY, FIRE_WALL_TO_ENEMY_WITH_PROTECTION);
  AddHeal(FW_CHAKRA_ENEMY, E);
  AddGuardedDamage(FIRE_WALL_TO_SELF, S, PROTECTION_FIRE_SELF, FIRE_WALL_TO_SELF_WITH_PROTECTION);
  AddHeal(FW_CHAKRA_SELF, S);

  // --- counters of the moment
  AddCounterNow(COUNTER_SKILL_DMG_TO_SELF_NOW, S, SKILL_DMG_WITH_PROTECTION_NOW,
                COUNTER_SKILL_DMG_TO_SELF_COEFFICIENT_NOW, COUNTER_SKILL_DMG_TO_SELF_EXTRA_NOW);
  AddCounterNow(COUNTER_SKILL_DMG_TO_ENEMY_NOW, E, SKILL_DMG_WITH_PROTECTION_NOW,
                COUNTER_SKILL_DMG_TO_ENEMY_COEFFICIENT_NOW, COUNTER_SKILL_DMG_TO_ENEMY_EXTRA_NOW);
  AddCounterNow(COUNTER_POISON_TO_SELF_NOW, S, POISON_WITH_DRAGONSCALE_NOW, COUNTER_POISON_TO_SELF_COEFFICIENT_NOW,
                COUNTER_POISON_TO_SELF_EXTRA_NOW);
  AddCounterNow(COUNTER_POISON_TO_ENEMY_NOW, E, POISON_WITH_DRAGONSCALE_NOW, COUNTER_POISON_TO_ENEMY_COEFFICIENT_NOW,
                COUNTER_POISON_TO_ENEMY_EXTRA_NOW);

  // --- protections and their brakes
  Add(BRAKE_PROTECTION_ATK, E, COEFFICIENT);
  Add(BRAKE_PROTECTION_SKILL_DMG_SELF, S, COEFFICIENT);
  Add(ToCoefficient(CELL_HEAL_PROTECTION_WITH_BRAKE), S, COEFFICIENT);
  Add(BRAKE_PROTECTION_SKILL_DMG_ENEMY, E, COEFFICIENT);
  Add(BRAKE_PROTECTION_CURSE_SELF, S, COEFFICIENT);
  Add(BRAKE_PROTECTION_CURSE_ENEMY, E, COEFFICIENT);
  Add(BRAKE_PROTECTION_DRAIN_SELF, S, COEFFICIENT);
  Add(BRAKE_PROTECTION_DRAIN_ENEMY, E, COEFFICIENT);
  Add(BRAKE_PROTECTION_POISON_SELF, S, COEFFICIENT);
  Add(BRAKE_PROTECTION_POISON_ENEMY, E, COEFFICIENT);
  Add(BRAKE_PROTECTION_POISON_BY_CELL_HEAL_SELF, S, COEFFICIENT);
  // Compute applies the debuff only while this is exactly 1, so it works as a switch and not as a
  // factor.
  Add(BRAKE_DEBUFF, S, COEFFICIENT);
  // Added to COERCION: -200 cancels a coercion of 200, and a positive value would strengthen it.
  Add(BRAKE_COERCION, S, VALUE);

  // The result is a row with a formula, so only the guard and the brake can be registered, not the
  // braked protection itself.
  auto braked = [this](DamageElement key, SkillTarget side, DamageElement guard, DamageElement brake) {
    Add(key, side, VALUE, Is(How::BrakedGuard, guard, brake));
  };
  braked(PROTECTION_ATK_WITH_BRAKE, E, PROTECTION_ATK, BRAKE_PROTECTION_ATK);
  braked(PROTECTION_SKILL_DMG_SELF_WITH_BRAKE, S, PROTECTION_SKILL_DMG_SELF, BRAKE_PROTECTION_SKILL_DMG_SELF);
  braked(CELL_HEAL_PROTECTION_WITH_BRAKE, S, ToCoefficient(CELL_HEAL_PROTECTION),
         ToCoefficient(CELL_HEAL_PROTECTION_WITH_BRAKE));
  braked(PROTECTION_SKILL_WHOLE_WITH_BRAKE, E, PROTECTION_SKILL_WHOLE, BRAKE_PROTECTION_SKILL_DMG_ENEMY);
  Add(PROTECTION_CURSE_SELF, S, COEFFICIENT);
  Add(PROTECTION_CURSE_ENEMY, E, COEFFICIENT);
  Add(PROTECTION_DRAIN_SELF, S, COEFFICIENT);
  Add(PROTECTION_DRAIN_ENEMY, E, COEFFICIENT);
  Add(PROTECTION_POISON_SELF, S, COEFFICIENT);
  Add(PROTECTION_POISON_ENEMY, E, COEFFICIENT);
  braked(PROTECTION_CURSE_SELF_WITH_BRAKE, S, PROTECTION_CURSE_SELF, BRAKE_PROTECTION_CURSE_SELF);
  braked(PROTECTION_CURSE_ENEMY_WITH_BRAKE, E, PROTECTION_CURSE_ENEMY, BRAKE_PROTECTION_CURSE_ENEMY);
  braked(PROTECTION_DRAIN_SELF_WITH_BRAKE, S, PROTECTION_DRAIN_SELF, BRAKE_PROTECTION_DRAIN_SELF);
  braked(PROTECTION_DRAIN_ENEMY_WITH_BRAKE, E, PROTECTION_DRAIN_ENEMY, BRAKE_PROTECTION_DRAIN_ENEMY);
  braked(PROTECTION_POISON_SELF_WITH_BRAKE, S, PROTECTION_POISON_SELF, BRAKE_PROTECTION_POISON_SELF);
  braked(PROTECTION_POISON_ENEMY_WITH_BRAKE, E, PROTECTION_POISON_ENEMY, BRAKE_PROTECTION_POISON_ENEMY);
  Add(PROTECTION_POISON_BY_CELL_HEAL_SELF, S, COEFFICIENT);
  braked(PROTECTION_POISON_BY_CELL_HEAL_SELF_WITH_BRAKE, S, PROTECTION_POISON_BY_CELL_HEAL_SELF,
         BRAKE_PROTECTION_POISON_BY_CELL_HEAL_SELF);
}

// Stands after Fill, because constant evaluation needs its body.
constexpr Table TABLE;

}  // namespace

// constinit makes the rows ready before any dynamic initialization, on which NEUTRAL in
// damage_registry.cpp relies.
constinit const std::array<Row, SlotCount> Rows = TABLE.rows;
// Places past a side's count hold 0, which is a real slot, but no bit in AffectedHpSlots leads to
// them.
constinit const std::array<std::array<Slot, 64>, 2> HpSlots = TABLE.hpSlots;
constinit const std::array<std::array<HpSlotSet, 2>, SlotCount> AffectedHpSlots = TABLE.affected;

Slot SlotOf(DamageElement key) {
  return TABLE.Find(key);
}

std::span<const Slot> CounterSlots(SkillTarget target) {
  const int side = SideIndex(target);
  // Cut to the filled part, as the zeros behind it would count slot 0 as a counter.
  return {TABLE.counters[side].data(), TABLE.counterCounts[side]};
}

}  // namespace game::DamageTable

/*
 * Answers which HP changes count at a given stage of the damage calculation, and at which stage
 * and for which side a damage key must be checked. Each stage is a range of damage slots; for both
 * sides these ranges are turned once into bit sets, from which HpSlotsAt serves its callers. Two
 * further lookups map a key to a stage, one for skills that answer a damage and one for undead.
 * Stages among clock bombs share the rows of the ordinary ones and differ by a single added bit,
 * which ToClockBomb sets.
 */
#include "game/battle/damage/damage_calculation_context.h"

#include <stdexcept>

#include "game/battle/damage/damage_table.h"

namespace game {
namespace {

using enum DamageElement;
using enum DamageCalculationContext;

constexpr DamageElement FROM_DRAW = CLOCKBOMB_SKILL_DMG_WITH_PROTECTION;  // where the HP changes of a draw begin
constexpr DamageElement FROM_PLACEMENT = DRAGONBLOOD_DMG;

// The last slot of a heal with all that can become of it.
constexpr DamageElement EndOf(DamageElement heal) {
  return ToCounterType(ToSkillAntiHeal(heal));
}

// What counts at each stage: the first slot and the last one. Without them: see FindSlotsAt.
constexpr struct {
  DamageCalculationContext stage;
  // Unknown in both means that the stage is no plain range and needs a case of its own in
  // FindSlotsAt.
  DamageElement begin = Unknown;
  DamageElement end = Unknown;
} STAGES[] = {
    {NO_CALUCULATE},
    {CALUCULATE_ALL},
    {AFTER_PHYSICAL_COUNTER_IN_CLOCKBOMB_TRAVERSE},
    {AFTER_SKILL_DAMAGE_IN_CLOCKBOMB_TRAVERSE},
    {AFTER_SKILLDMG_CHAKRA_IN_CLOCKBOMB_TRAVERSE, FROM_DRAW, EndOf(CLOCKBOMB_SKILLDMG_CHAKRA)},
    {AFTER_BURST_BARRIER, FROM_DRAW, EndOf(ToClockBomb(FW_CHAKRA_ENEMY))},
    {AFTER_CURSE_COUNTER, FROM_DRAW, COUNTER_CURSE_TO_ENEMY},
    {DRAW, FROM_DRAW, EndOf(CURSE_CHAKRA)},
    {AFTER_DRAGONBLOOD, FROM_PLACEMENT, DRAGONBLOOD_DMG},
    {AFTER_CELL, FROM_PLACEMENT, EndOf(CELL_HEAL)},
    {AFTER_ATK, FROM_PLACEMENT, ATK},
    {AFTER_PREDATOR, FROM_PLACEMENT, EndOf(HEAL_BY_PREDATOR)},
    {AFTER_PHYSICAL_COUNTER, FROM_PLACEMENT, EndOf(PHYSICAL_HEAL_TRAP)},
    {AFTER_ATK_CHAKRA, FROM_PLACEMENT, EndOf(ATK_CHAKRA)},
    {AFTER_SKILL_DAMAGE_BY_REVERSAL, FROM_PLACEMENT, SKILL_DMG_BY_REVERSAL_WITH_PROTECTION},
    {AFTER_SKILL_COUNTER_BY_REVERSAL, FROM_PLACEMENT, EndOf(SKILL_HEAL_TRAP_SELF)},
    {AFTER_SKILLDMG_CHAKRA_BY_REVERSAL, FROM_PLACEMENT, EndOf(SKILLDMG_CHAKRA_SELF)},
    {AFTER_SKILL_DAMAGE, FROM_PLACEMENT, SKILL_DMG_WITH_PROTECTION},
    {AFTER_SKILL_COUNTER, FROM_PLACEMENT, EndOf(SKILL_HEAL_TRAP_ENEMY)},
    {AFTER_SKILLDMG_CHAKRA, FROM_PLACEMENT, EndOf(SKILLDMG_CHAKRA)},
    {AFTER_WAVE, FROM_PLACEMENT, WAVE_WITH_PROTECTION},
    {AFTER_THUNDERBOLT, FROM_PLACEMENT, THUNDERBOLT_WITH_PROTECTION},
    {AFTER_THUNDERBOLT_COUNTER, FROM_PLACEMENT, COUNTER_THUNDERBOLT},
    {AFTER_THUNDERBOLT_CHAKRA, FROM_PLACEMENT, EndOf(THUNDERBOLT_CHAKRA)},
    {AFTER_DRAIN, FROM_PLACEMENT, WithProtection(ToSkillAntiHeal(DRAINS_HEAL))},
    {AFTER_DRAIN_COUNTER, FROM_PLACEMENT, COUNTER_DRAIN},
    {AFTER_HEAL, FROM_PLACEMENT, EndOf(HEAL)},
    {AFTER_POISON, FROM_PLACEMENT, COUNTER_POISON},
    {AFTER_FW_ENEMY, FROM_PLACEMENT, FIRE_WALL_TO_ENEMY_WITH_PROTECTION},
    {AFTER_FW_COUNTER_ENEMY, FROM_PLACEMENT, COUNTER_FIRE_WALL_TO_SELF},
    {AFTER_FW_CHAKRA_ENEMY, FROM_PLACEMENT, EndOf(FW_CHAKRA_ENEMY)},
    {AFTER_FW_SELF, FROM_PLACEMENT, FIRE_WALL_TO_SELF_WITH_PROTECTION},
    {AFTER_FW_COUNTER_SELF, FROM_PLACEMENT, COUNTER_FIRE_WALL_TO_ENEMY},
};
// FindSlotsAt uses the number of a stage as index into the rows, so they must stand in the order
// of the enum, and a new stage goes to the same place in both. There may be at most 64 rows,
// because the next bit marks clock bombs.
constexpr int STAGE_COUNT = std::size(STAGES);

// The stages among clock bombs have the numbers of the ordinary ones, moved up.
constexpr int IN_CLOCK_BOMBS = 64;

// --- where the owner of a skill must be alive to answer a damage

struct StageOfKind {
  DamageElement kind;
  DamageCalculationContext stage;
};

// Exact keys. The chakras here stand for the heal itself and are checked at the stage before it;
// what anti-heal makes of them is looked up in the next table.
constexpr StageOfKind DIRECT[] = {
    {Unknown, AFTER_PREDATOR},
    {SKILL_DMG_BY_REVERSAL, AFTER_SKILL_DAMAGE_BY_REVERSAL},
    {SKILL_DMG, AFTER_SKILL_DAMAGE},
    {THUNDERBOLT, AFTER_THUNDERBOLT},
    {POISON, AFTER_POISON},
    {FIRE_WALL_TO_ENEMY, AFTER_FW_ENEMY},
    {FIRE_WALL_TO_SELF, AFTER_FW_SELF},
    {ATK, AFTER_ATK},
    {THUNDERBOLT_CHAKRA, AFTER_THUNDERBOLT_COUNTER},
    {FW_CHAKRA_ENEMY, AFTER_FW_COUNTER_ENEMY},
    {SKILLDMG_CHAKRA_SELF, AFTER_SKILL_COUNTER_BY_REVERSAL},
    {SKILLDMG_CHAKRA, AFTER_SKILL_COUNTER},
    {FW_CHAKRA_SELF, AFTER_FW_COUNTER_SELF},
};

// Of what anti-heal makes of these heals.
constexpr StageOfKind TURNED_HEALS[] = {
    {CURSE_CHAKRA, DRAW},
    {CELL_HEAL, AFTER_CELL},
    {HEAL_BY_PREDATOR, AFTER_PREDATOR},
    {PHYSICAL_HEAL_TRAP, AFTER_PHYSICAL_COUNTER},
    {ATK_CHAKRA, AFTER_ATK_CHAKRA},
    {SKILL_HEAL_TRAP_SELF, AFTER_SKILL_COUNTER_BY_REVERSAL},
    {SKILLDMG_CHAKRA_SELF, AFTER_SKILLDMG_CHAKRA_BY_REVERSAL},
    {SKILL_HEAL_TRAP_ENEMY, AFTER_SKILL_COUNTER},
    {SKILLDMG_CHAKRA, AFTER_SKILLDMG_CHAKRA},
    {THUNDERBOLT_CHAKRA, AFTER_THUNDERBOLT_CHAKRA},
    {DRAINS_HEAL, AFTER_DRAIN},
    {HEAL, AFTER_HEAL},
    {FW_CHAKRA_ENEMY, AFTER_FW_CHAKRA_ENEMY},
    {FW_CHAKRA_SELF, CALUCULATE_ALL},
};

// THUNDERBOLT_CHAKRA gives AFTER_THUNDERBOLT_COUNTER, but the same chakra turned into poison or
// skill damage gives AFTER_THUNDERBOLT_CHAKRA, where the turned damage has already been taken. An
// unlisted key gives nothing.
std::optional<DamageCalculationContext> StageOf(DamageElement key) {
  for (const StageOfKind& row : DIRECT) {
    if (key == row.kind) return row.stage;
  }
  for (const StageOfKind& row : TURNED_HEALS) {
    if (key == ToSkillAntiHeal(row.kind) || key == ToPoisonAntiHeal(row.kind)) return row.stage;
  }
  return std::nullopt;
}

// --- where undead is decided

constexpr SkillTarget S = SkillTarget::SELF, E = SkillTarget::ENEMY;

// For the chakras the side is the opposite of the one that is healed: SKILLDMG_CHAKRA heals the
// enemy and therefore asks S.
constexpr struct {
  DamageElement kind;
  StageOfSide at;
} UNDEAD_STAGES[] = {
    {SKILLDMG_CHAKRA_SELF, {AFTER_SKILL_COUNTER_BY_REVERSAL, E}},
    {SKILL_HEAL_TRAP_SELF, {AFTER_SKILL_COUNTER_BY_REVERSAL, E}},
    {FW_CHAKRA_SELF, {AFTER_FW_COUNTER_SELF, E}},
    {FW_CHAKRA_ENEMY, {AFTER_FW_COUNTER_ENEMY, S}},
    {PHYSICAL_HEAL_TRAP, {AFTER_PHYSICAL_COUNTER, S}},
    {ATK_CHAKRA, {AFTER_PHYSICAL_COUNTER, S}},
    {SKILL_HEAL_TRAP_ENEMY, {AFTER_SKILL_COUNTER, S}},
    {SKILLDMG_CHAKRA, {AFTER_SKILL_COUNTER, S}},
    {THUNDERBOLT_CHAKRA, {AFTER_THUNDERBOLT_COUNTER, S}},
    {CLOCKBOMB_HEAL, {AFTER_SKILLDMG_CHAKRA_IN_CLOCKBOMB_TRAVERSE, E}},
    {POISON, {AFTER_HEAL, E}},
    {HEAL, {AFTER_DRAIN_COUNTER, E}},
    {HEAL_BY_PREDATOR, {AFTER_ATK, E}},
    {CURSE_CHAKRA, {DRAW, E}},
    {DRAINS_HEAL, {AFTER_DRAIN, E}},
};

}  // namespace

// Three stages have rows of their own among clock bombs. The others get the bit added: AFTER_HEAL,
// in row 26, becomes 90. A stage that already has the bit stays as it is.
DamageCalculationContext ToClockBomb(DamageCalculationContext stage) {
  switch (stage) {
    case AFTER_PHYSICAL_COUNTER:
      return AFTER_PHYSICAL_COUNTER_IN_CLOCKBOMB_TRAVERSE;
    case AFTER_SKILL_DAMAGE:
      return AFTER_SKILL_DAMAGE_IN_CLOCKBOMB_TRAVERSE;
    case AFTER_SKILLDMG_CHAKRA:
      return AFTER_SKILLDMG_CHAKRA_IN_CLOCKBOMB_TRAVERSE;
    default:
      return static_cast<DamageCalculationContext>(static_cast<int>(stage) | IN_CLOCK_BOMBS);
  }
}

using DamageTable::HpSlotSet;

// From the first to the last one; nothing when there is no such slot.
static std::optional<HpSlotSet> Between(DamageElement first, DamageElement last, int side) {
  const DamageTable::Slot begin = DamageTable::SlotOf(first), end = DamageTable::SlotOf(last);
  // Keys without a slot give no set, which differs from an empty set: the caller can tell an
  // invalid stage from one at which nothing counts.
  if (begin == DamageTable::NoSlot || end == DamageTable::NoSlot) return std::nullopt;
  HpSlotSet slots = 0;
  for (int i = 0; i < 64; ++i) {
    const DamageTable::Slot slot = DamageTable::HpSlots[side][i];
    // Bit i stands for entry i of the side's list, not for the slot number. With a range from 10
    // to 14, an entry 3 that holds slot 12 sets bit 3. The 1 must have the type of the set, as i
    // goes up to 63 and a shift of a plain int cannot.
    if (slot >= begin && slot <= end) slots |= HpSlotSet{1} << i;
  }
  return slots;
}

static std::optional<HpSlotSet> FindSlotsAt(int stage, int side) {
  const auto& [ordinary, begin, end] = STAGES[stage & ~IN_CLOCK_BOMBS];
  // Switches on the row, without the clock bomb bit, so these stages mean the same with and
  // without it. NO_CALUCULATE counts no change, CALUCULATE_ALL every one.
  switch (ordinary) {
    case NO_CALUCULATE:
    case AFTER_PHYSICAL_COUNTER_IN_CLOCKBOMB_TRAVERSE:
      return 0;
    case CALUCULATE_ALL:
      return ~HpSlotSet{};
    case AFTER_SKILL_DAMAGE_IN_CLOCKBOMB_TRAVERSE:
      return Between(FROM_DRAW, FROM_DRAW, side);
    default:
      break;
  }
  // Not every end has a slot of its own for clock bombs. Such a stage stays without a set, and
  // HpSlotsAt throws if it is asked for.
  if (stage & IN_CLOCK_BOMBS) return Between(FROM_DRAW, end | ClockBomb, side);
  // A placement also feels the curse of the draw before it.
  const HpSlotSet curse = begin == FROM_PLACEMENT ? *Between(CURSE_WITH_PROTECTION, CURSE_WITH_PROTECTION, side) : 0;
  // The ranges of ordinary stages are dereferenced unchecked, so both ends of each row must have a
  // slot.
  return *Between(begin, end, side) | curse;
}

HpSlotSet DamageTable::HpSlotsAt(DamageCalculationContext stage, SkillTarget target) {
  using Sides = std::array<std::optional<HpSlotSet>, 2>;
  // Built on the first call and kept. With 33 rows it has 97 places: 0 to 32 for the ordinary
  // stages and 64 to 96 for clock bombs. The places between them stay empty.
  static const std::array<Sides, IN_CLOCK_BOMBS + STAGE_COUNT> stages = [] {
    std::array<Sides, IN_CLOCK_BOMBS + STAGE_COUNT> found;
    for (int ordinary = 0; ordinary < STAGE_COUNT; ++ordinary) {
      for (int stage : {ordinary, ordinary | IN_CLOCK_BOMBS})
        found[stage] = {FindSlotsAt(stage, 0), FindSlotsAt(stage, 1)};
    }
    return found;
  }();
  const int number = static_cast<int>(stage);
  // An empty place leads to the exception below; a number beyond the array makes `at` throw by
  // itself.
  if (const std::optional<HpSlotSet>& slots = stages.at(number)[SideIndex(target)]) return *slots;
  throw std::out_of_range("インデックスが存在しなくてはいけない : " +
                          FlagsText(STAGES[number & ~IN_CLOCK_BOMBS].end | ClockBomb));
}

std::optional<StageOfSide> ToDamageCalculationContext(DamageElement key, bool isTurnOwnerSkill) {
  const bool isClockBomb = HasAny(key, ClockBomb);
  // Damage that vanished cannot be answered, except that a clock bomb key is looked up in spite of
  // this flag.
  if (!isClockBomb && HasAny(key, Vanish)) return std::nullopt;
  // The tables hold ordinary keys only, so the flag is taken off for the lookup and put back
  // through the stage. SKILL_DMG with the ClockBomb flag finds AFTER_SKILL_DAMAGE and ends at
  // AFTER_SKILL_DAMAGE_IN_CLOCKBOMB_TRAVERSE.
  const std::optional<DamageCalculationContext> stage = StageOf(key - ClockBomb);
  if (!stage) return std::nullopt;
  return StageOfSide{isClockBomb ? ToClockBomb(*stage) : *stage, isTurnOwnerSkill ? S : E};
}

std::optional<StageOfSide> ToDamageCalculationContextForUndead(DamageElement key) {
  // These keys are settled here because the loop below takes the clock bomb flag off only for
  // thunder and fire.
  switch (key) {
    case CLOCKBOMB_SKILLDMG_CHAKRA:
    case CLOCKBOMB_SKILL_HEAL_TRAP_TO_ENEMY:
      return StageOfSide{ToClockBomb(AFTER_SKILL_COUNTER), S};
    case CLOCKBOMB_POISON:
      return StageOfSide{ToClockBomb(AFTER_HEAL), E};
    default:
      break;
  }
  // Other clock bomb keys keep their flag and match only a row that names them in full, such as
  // CLOCKBOMB_HEAL.
  const bool isClockBomb = HasAny(key, ClockBomb) && HasAny(key, Thunder | Fire);
  for (const auto& [kind, at] : UNDEAD_STAGES) {
    if (kind == (isClockBomb ? key - ClockBomb : key))
      return isClockBomb ? StageOfSide{ToClockBomb(at.Stage), at.Side} : at;
  }
  return std::nullopt;
}

}  // namespace game

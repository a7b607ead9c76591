/*
 * Checks the table of damage amounts and the registry that gathers them during an action. Amounts
 * are either registered, as sums or as factors, or worked out by formulas from other amounts.
 * Calculate then applies those that count up to a given stage to the HP of one side. The slots of
 * the table follow the order in which damage is dealt, so a stage can be tested as a range of
 * slots. Most registries here come from With, and their results are read through Value, Pick or
 * Calculate.
 */
#include "game/battle/damage/damage_registry.h"

#include <gtest/gtest.h>

#include <set>

#include "game/battle/damage/damage_calculation_context.h"

namespace game {

using enum DamageCalculationContext;

// For failure messages.
void PrintTo(DamageElement key, std::ostream* out) {
  // Stands outside the unnamed namespace because GoogleTest finds it by argument-dependent lookup,
  // which does not look in there. A key without a name is printed as its flags.
  const std::string_view name = EnumTableOf(key).NameOf(static_cast<std::int64_t>(key));
  *out << (name.empty() ? FlagsText(key) : name);
}

namespace {

constexpr SkillTarget SELF = SkillTarget::SELF, ENEMY = SkillTarget::ENEMY;

DamageRegistry With(std::initializer_list<std::pair<DamageElement, Decimal>> amounts) {
  // Total HP of SELF and ENEMY. They differ so that a mix-up of the sides shows.
  DamageRegistry registry(3000, 2500);
  for (const auto& [key, value] : amounts) registry.Register(key, value);
  return registry;
}

TEST(DamageTable, HoldsEachAmountOnceAndInOrder) {
  using namespace DamageTable;
  std::set<DamageElement> keys;
  int formulas = 0, heals = 0;
  for (Slot slot = 0; slot < SlotCount; ++slot) {
    const Row& row = Rows[slot];
    EXPECT_TRUE(keys.insert(row.Key).second) << FlagsText(row.Key);
    EXPECT_EQ(SlotOf(row.Key), slot);
    // The flag in the key and the effect in the row must agree on which amounts are factors.
    EXPECT_EQ(row.Effect == Effect::COEFFICIENT, HasAny(row.Key, DamageElement::Coefficient)) << slot;
    formulas += row.Is.How != Formula::Kind::None;
    heals += row.Effect == Effect::PLUS;
    if (row.Effect == Effect::MINUS) {
      // A row that takes HP knows the slot of the barrier against it. If rows are moved, this
      // index has to move along.
      EXPECT_EQ(Rows[row.Barrier].Key, WithBarrier(row.Key));
    }
  }
  // Pins the size of the table: whoever adds or removes a formula or a heal must change these
  // numbers too.
  EXPECT_EQ(formulas, 132);
  EXPECT_EQ(heals, 21);

  // Every named kind has its amount, but for the one that reads 0.
  for (const EnumTable::Member& member : EnumTableOf(DmgType::UNKNOWN).Members()) {
    const auto key = static_cast<DamageElement>(member.value);
    // A new member of DmgType without a row fails here under its name.
    EXPECT_EQ(SlotOf(key) == NoSlot, key == DmgType::UNKNOWN || key == DmgType::DRAGON_SCALE_ENEMY) << member.name;
  }
}

TEST(DamageTable, EachStageEndsWhereItsDamageIsDealt) {
  const struct {
    DamageCalculationContext stage;
    // The slots that count at this stage, both ends included.
    int first, last;
    // -1 differs from 0: the stage exists among clock bombs, but the range from 70 to -1 is empty,
    // so nothing counts yet.
    int lastInClockBombs;  // 0: has no place there
  } cases[] = {
      {AFTER_SKILLDMG_CHAKRA_IN_CLOCKBOMB_TRAVERSE, 70, 95, 95},
      {AFTER_BURST_BARRIER, 70, 142, 142},
      {AFTER_CURSE_COUNTER, 70, 146, 0},
      {DRAW, 70, 157, 0},
      {AFTER_DRAGONBLOOD, 158, 158, 0},
      {AFTER_CELL, 158, 170, 0},
      {AFTER_ATK, 158, 183, 0},
      {AFTER_PREDATOR, 158, 194, 0},
      {AFTER_PHYSICAL_COUNTER, 158, 208, -1},
      {AFTER_ATK_CHAKRA, 158, 219, 0},
      {AFTER_SKILL_DAMAGE_BY_REVERSAL, 158, 221, 0},
      {AFTER_SKILL_COUNTER_BY_REVERSAL, 158, 235, 0},
      {AFTER_SKILLDMG_CHAKRA_BY_REVERSAL, 158, 246, 0},
      {AFTER_SKILL_DAMAGE, 158, 248, 70},
      {AFTER_SKILL_COUNTER, 158, 262, 84},
      {AFTER_SKILLDMG_CHAKRA, 158, 273, 95},
      {AFTER_WAVE, 158, 276, 0},
      {AFTER_THUNDERBOLT, 158, 281, 97},
      {AFTER_THUNDERBOLT_COUNTER, 158, 283, 99},
      {AFTER_THUNDERBOLT_CHAKRA, 158, 294, 110},
      {AFTER_DRAIN, 158, 302, 0},
      {AFTER_DRAIN_COUNTER, 158, 310, 0},
      {AFTER_HEAL, 158, 321, 121},
      {AFTER_POISON, 158, 327, 127},
      {AFTER_FW_ENEMY, 158, 330, 129},
      {AFTER_FW_COUNTER_ENEMY, 158, 332, 131},
      {AFTER_FW_CHAKRA_ENEMY, 158, 343, 142},
      {AFTER_FW_SELF, 158, 346, 0},
      {AFTER_FW_COUNTER_SELF, 158, 348, 0},
  };
  auto expectSlots = [](DamageCalculationContext stage, int first, int last) {
    // Lies in the range of the draw, 70 to 157, and is the one slot from there that also counts in
    // the stages that begin at 158.
    constexpr int curse = 144;  // of the draw: also counts in a placement
    for (SkillTarget side : {SELF, ENEMY}) {
      const DamageTable::HpSlotSet slots = DamageTable::HpSlotsAt(stage, side);
      for (int i = 0; i < 64; ++i) {
        const int slot = DamageTable::HpSlots[DamageTable::SideIndex(side)][i];
        const bool counts = (slot >= first && slot <= last) || (slot == curse && first == 158);
        // Bit i stands for entry i in the side's own list of HP slots, not for slot number i.
        EXPECT_EQ(slots >> i & 1, counts) << slot;
      }
    }
  };
  for (const auto& [stage, first, last, lastInClockBombs] : cases) {
    SCOPED_TRACE(last);
    expectSlots(stage, first, last);
    if (lastInClockBombs == 0) {
      // A stage without a place among clock bombs must be refused, not answered with an empty set.
      EXPECT_ANY_THROW(DamageTable::HpSlotsAt(ToClockBomb(stage), SELF));
    } else {
      expectSlots(ToClockBomb(stage), 70, lastInClockBombs);
    }
  }
}

TEST(DamageRegistry, BeginsNeutral) {
  const DamageRegistry registry = With({});
  for (const DamageTable::Row& row : DamageTable::Rows) {
    // Neutral is 1 for what multiplies and 0 for what adds. A braked guard is a formula, but its
    // result is a factor too.
    const bool isFactor =
        row.Effect == DamageTable::Effect::COEFFICIENT || row.Is.How == DamageTable::Formula::Kind::BrakedGuard;
    // These start from the totals given to the constructor and are checked below.
    if (HasAny(row.Key, DamageElement::TotalHp)) continue;
    EXPECT_EQ(registry.Value(row.Key), isFactor ? 1 : 0) << FlagsText(row.Key);
  }
  EXPECT_EQ(registry.Value(DmgType::SELF_INCLEASED_TOTAL_HP), 3000);
  EXPECT_EQ(registry.Value(DmgType::ENEMY_INCLEASED_TOTAL_HP), 2500);
  EXPECT_FALSE(registry.HasConvert());
  EXPECT_FALSE(registry.HasVanish(ToVanishType(DmgType::ATK)));
  EXPECT_TRUE(registry.HasVanish(ToVanishType(DmgType::WAVE)));  // nothing makes waves vanish: no such amount
}

TEST(DamageRegistry, FormulasFollowWhatIsRegistered) {
  const std::initializer_list<std::pair<DamageElement, Decimal>> attack = {
      {DmgType::ATK_INIT, 1000}, {DmgType::COERCION, 100},     {DmgType::BUFF, 1.5_d},
      {DmgType::DEBUFF, 0.8_d},  {DmgType::FLIP_BONUS, 1.2_d}, {DmgType::EXTRA_ATK, 50},
  };
  DamageRegistry registry = With(attack);
  // (1000 - 100) * 1.5 * 0.8 = 1080. With the flip bonus it is 1080 * 1.2 = 1296, and the extra 50
  // comes on top unmultiplied: 1346.
  EXPECT_EQ(registry.Value(DmgType::ATK_IN_BACKSTAGE_WITH_INSPIRATION), 1080);
  EXPECT_EQ(registry.Value(DmgType::ATK_WITH_FLIPBONUS), 1346);
  EXPECT_EQ(registry.Value(DmgType::ATK), 1346);

  // A conversion is a factor of 0 on the finished attack. The amount before it stays readable
  // under a key of its own.
  registry.ResetAndRegister(DmgType::CONVERT, 0);
  EXPECT_EQ(registry.Value(DmgType::ATK), 0);
  EXPECT_EQ(registry.Value(DmgType::ATK_WITHOUT_CNV_VNS), 1346);

  registry.Register(DmgType::BRAKE_DEBUFF, 0);  // undoes the debuff
  // Without the 0.8 it is 900 * 1.5 * 1.2 + 50 = 1670.
  EXPECT_EQ(registry.Value(DmgType::ATK_WITH_FLIPBONUS), 1670);

  const DamageRegistry coerced = With({{DmgType::ATK_INIT, 100}, {DmgType::COERCION, 150}});
  // 100 - 150 stops at 0, so coercion cannot turn an attack into a heal.
  EXPECT_EQ(coerced.Value(DmgType::ATK_WITH_COERCION), 0);
  EXPECT_EQ(coerced.Value(DmgType::ATK_IN_BACKSTAGE_WITH_INSPIRATION), 0);
}

TEST(DamageRegistry, ProtectionAndCountersWorkOnEachKind) {
  // The first case gives 1000 * 0.5 * 0.3 + 20 = 170: the skill is countered after protection, and
  // the extra is added last. For the guards, only a brake of 0 lifts a protection of 0 back to 1;
  // a brake of 0.5 leaves it at 0. The last case shows that extras count even where there is no
  // damage to counter.
  const struct {
    std::initializer_list<std::pair<DamageElement, Decimal>> registered;
    DamageElement key;
    Decimal expected;
  } cases[] = {
      {{{DmgType::SKILL_DMG, 1000},
        {DmgType::PROTECTION_SKILL_WHOLE, 0.5_d},
        {DmgType::COUNTER_SKILL_DMG_COEFFICIENT, 0.3_d},
        {DmgType::COUNTER_SKILL_DMG_EXTRA, 20}},
       DmgType::COUNTER_SKILL_DMG,
       170},
      // Counters return the wave as it was before protection, but the thunderbolt that is left.
      {{{DmgType::WAVE, 100}, {DmgType::PROTECTION_WAVE, 0.5_d}, {DmgType::COUNTER_WAVE_COEFFICIENT, 0.3_d}},
       DmgType::COUNTER_WAVE,
       30},
      {{{DmgType::THUNDERBOLT, 100},
        {DmgType::PROTECTION_THUNDERBOLT, 0.5_d},
        {DmgType::COUNTER_THUNDERBOLT_COEFFICIENT, 0.3_d}},
       DmgType::COUNTER_THUNDERBOLT,
       15},
      {{{DmgType::DRAINS_HEAL, 100}, {ToVanishType(DmgType::DRAIN), 0}}, DmgType::DRAINS_HEAL_WITH_DRAGONSCALE, 0},
      {{{DmgType::PROTECTION_ATK, 0}, {DmgType::BRAKE_PROTECTION_ATK, 0}}, DmgType::PROTECTION_ATK_WITH_BRAKE, 1},
      {{{DmgType::PROTECTION_ATK, 0}, {DmgType::BRAKE_PROTECTION_ATK, 0.5_d}}, DmgType::PROTECTION_ATK_WITH_BRAKE, 0},
      {{{DmgType::PROTECTION_ATK, 0.5_d}}, DmgType::PROTECTION_ATK_WITH_BRAKE, 0.5_d},
      {{{ToCounterExtraType(ToSkillAntiHeal(DmgType::CELL_HEAL)), 7}}, DmgType::COUNTER_TOTAL_TO_ENEMY, 7},
      {{{DmgType::COUNTER_SKILL_DMG_EXTRA, 3}, {DmgType::COUNTER_ATK_EXTRA, 4}}, DmgType::COUNTER_TOTAL, 7},
  };
  for (const auto& [registered, key, expected] : cases)
    EXPECT_EQ(With(registered).Value(key), expected) << FlagsText(key);
}

TEST(DamageRegistry, FrozenAmountsStayAsTheyWereDealt) {
  DamageRegistry registry = With({{DmgType::ATK_INIT, 100}, {DmgType::BUFF, 1.5_d}});
  registry.Freeze(DmgType::BUFF);
  // Still multiplies the amount underneath, 1.5 * 2 = 3, which Pick reads while Value keeps to the
  // frozen 1.5.
  registry.Register(DmgType::BUFF, 2);
  registry.ResetAndRegister(DmgType::BUFF, 9);  // ignored
  EXPECT_EQ(registry.Value(DmgType::BUFF), 1.5_d);
  // Formulas work with the frozen factor: 100 * 1.5 = 150.
  EXPECT_EQ(registry.Value(DmgType::ATK), 150);
  EXPECT_EQ(registry.Pick(DmgType::BUFF), 3);

  registry.Freeze(DmgType::ATK);
  // The buff counts with its 3 again, but the attack was frozen at 150 in the meantime. Pick gives
  // what it would be now, 100 * 3 = 300.
  registry.UnFreeze(DmgType::BUFF);
  EXPECT_EQ(registry.Value(DmgType::BUFF), 3);
  EXPECT_EQ(registry.Value(DmgType::ATK), 150);
  EXPECT_EQ(registry.Pick(DmgType::ATK), 300);

  registry.Freeze(DmgType::BUFF);
  // Unlike ResetAndRegister, which is ignored for a frozen key, a plain Reset also ends the freeze
  // and brings back the neutral 1.
  registry.Reset(DmgType::BUFF);
  EXPECT_EQ(registry.Value(DmgType::BUFF), 1);
  EXPECT_FALSE(registry.HasValue(DmgType::BUFF));
}

TEST(DamageRegistry, FreezesAKeyThatHasNoAmount) {
  DamageRegistry damage;
  // There is no row to freeze, yet the registry must remember the request until UnFreeze.
  damage.Freeze(DamageElement::Unknown);
  EXPECT_TRUE(damage.IsFreezed(DamageElement::Unknown));
  EXPECT_EQ(damage.Value(DamageElement::Unknown), 0);
  damage.UnFreeze(DamageElement::Unknown);
  EXPECT_FALSE(damage.IsFreezed(DamageElement::Unknown));
}

TEST(DamageRegistry, RefusesWhatFormulasWorkOut) {
  DamageRegistry registry = With({});
  // Yields an empty text if nothing is thrown, which fails each of the three checks below.
  auto messageOf = [](auto action) -> std::string {
    try {
      action();
    } catch (const std::exception& error) {
      return error.what();
    }
    return "";
  };
  EXPECT_EQ(messageOf([&] { registry.Register(DmgType::ATK_WITH_COERCION, 1); }),
            "AtkInit, Coercionは集計値なので登録できません.");
  EXPECT_EQ(messageOf([&] { registry.Reset(DmgType::ATK_WITH_COERCION); }),
            "AtkInit, Coercionは集計値なのでリセットできません.");
  EXPECT_NE(messageOf([&] { registry.Register(DmgType::DRAGON_SCALE_ENEMY, 1); }), "");
}

TEST(DamageRegistry, CalculatesWhatIsLeftOfASide) {
  struct Case {
    const char* what;
    std::initializer_list<std::pair<DamageElement, Decimal>> amounts;
    SkillTarget side;
    DamageCalculationContext stage;
    // What is left is HP and extra HP together: 1000 and 300 less 500 leave 800, and less 250
    // leave 1000 + 50.
    Decimal hp, extraHp, left;
  };
  // The barrier is an amount of its own, set against the damage that protection has left: 500 -
  // 200 = 300 reaches the HP.
  const DamageElement barrier = WithBarrier(DmgType::SKILL_DMG_WITH_PROTECTION);
  // Order decides in several cases. A raised total first moves the extra 40 into the HP, 3000 + 40
  // = 3040, and only then can the heal add its 5; with extra HP remaining it would add nothing.
  // The cell heals before the total is raised, so 2800 + 500 stops at 3000, while the later heal
  // may go up to 3100.
  const Case cases[] = {
      {"extra HP goes first", {{DmgType::SKILL_DMG, 500}}, ENEMY, CALUCULATE_ALL, 1000, 300, 800},
      {"and may suffice", {{DmgType::SKILL_DMG, 250}}, ENEMY, CALUCULATE_ALL, 1000, 300, 1050},
      {"damage stops at 0", {{DmgType::SKILL_DMG, 5000}}, ENEMY, CALUCULATE_ALL, 1000, 300, 0},
      {"a later heal does not revive",
       {{DmgType::CELL_DMG, 900}, {DmgType::HEAL, 500}},
       SELF,
       CALUCULATE_ALL,
       900,
       0,
       0},
      {"heals stop at the total", {{DmgType::HEAL, 500}}, SELF, CALUCULATE_ALL, 2800, 0, 3000},
      {"and at the raised one",
       {{DmgType::HEAL, 500}, {DmgType::SELF_ADDITIONAL_TOTAL_HP, 100}},
       SELF,
       CALUCULATE_ALL,
       2800,
       0,
       3100},
      {"a cell heals to the old total",
       {{DmgType::CELL_HEAL, 500}, {DmgType::SELF_ADDITIONAL_TOTAL_HP, 100}},
       SELF,
       CALUCULATE_ALL,
       2800,
       0,
       3000},
      {"nothing heals while there is extra HP", {{DmgType::HEAL, 500}}, SELF, CALUCULATE_ALL, 2800, 0.01_d, 2800.01_d},
      {"a raised total takes in extra HP",
       {{DmgType::SELF_ADDITIONAL_TOTAL_HP, 100}, {DmgType::HEAL, 5}},
       SELF,
       CALUCULATE_ALL,
       3000,
       40,
       3045},
      {"a barrier takes its part", {{DmgType::SKILL_DMG, 500}, {barrier, 200}}, ENEMY, CALUCULATE_ALL, 1000, 0, 700},
      {"or all", {{DmgType::SKILL_DMG, 500}, {barrier, 500}}, ENEMY, CALUCULATE_ALL, 1000, 9, 1009},
      {"damage to one side is none of the other's", {{DmgType::CELL_DMG, 500}}, ENEMY, CALUCULATE_ALL, 1000, 0, 1000},
      {"what comes later does not count yet", {{DmgType::SKILL_DMG, 500}}, ENEMY, AFTER_ATK, 1000, 0, 1000},
      {"a curse of the draw counts at once", {{DmgType::CURSE, 100}}, SELF, AFTER_DRAGONBLOOD, 1000, 0, 900},
      {"but not among clock bombs", {{DmgType::CURSE, 100}}, SELF, AFTER_BURST_BARRIER, 1000, 0, 1000},
      {"before the action", {{DmgType::CURSE, 100}}, SELF, NO_CALUCULATE, 1000, 0, 1000},
      {"of a clock bomb alone",
       {{DmgType::CLOCKBOMB_SKILL_DMG, 100}, {DmgType::CLOCKBOMB_POISON, 50}},
       ENEMY,
       ToClockBomb(AFTER_SKILL_DAMAGE),
       1000,
       0,
       900},
  };
  for (const Case& c : cases) EXPECT_EQ(With(c.amounts).Calculate(c.hp, c.extraHp, c.side, c.stage), c.left) << c.what;
}

// A frozen formula counts with its frozen amount, also where a factor has become 0 since.
TEST(DamageRegistry, CalculatesWithFrozenAmounts) {
  DamageRegistry registry = With({{DmgType::SKILL_DMG, 500}});
  registry.Freeze(DmgType::SKILL_DMG_WITH_PROTECTION);
  registry.ResetAndRegister(DmgType::SKILL_DMG, 0);
  // The protected damage was frozen at 500, so 1000 - 500 is left although its source is now 0.
  EXPECT_EQ(registry.Calculate(1000, 0, ENEMY, CALUCULATE_ALL), 500);

  DamageRegistry reset = With({});
  // Frozen while still 0, so the 500 registered afterwards does not reach the HP.
  reset.Freeze(DmgType::SKILL_DMG);
  reset.Register(DmgType::SKILL_DMG, 500);
  EXPECT_EQ(reset.Calculate(1000, 0, ENEMY, CALUCULATE_ALL), 1000);
}

TEST(DamageRegistry, SumsDamageInWholePoints) {
  DamageRegistry registry = With({{DmgType::ATK_INIT, 10.9_d}, {DmgType::SKILL_DMG, 5.9_d}});
  // Each amount is cut to whole points before adding: 10 + 5 = 15, where cutting the sum of 16.8
  // would give 16.
  EXPECT_EQ(registry.TotalDMG_ToOpponent_WithProtection(), 15);
}

}  // namespace
}  // namespace game

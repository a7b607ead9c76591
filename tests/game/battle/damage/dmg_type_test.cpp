/*
 * Pins down how damage keys map to one another, with no battle running. A key is a set of flags,
 * so the tests feed keys to the conversion functions and compare the key, stage or truth value
 * that comes back. The tables cover the counter keys of a damage, the vanishing of a damage, the
 * stage at which a side must still be alive, and the turning of keys under an undead status. The
 * tests share no state, and a failing table row names its key through FlagsText.
 */
#include "game/battle/damage/dmg_type.h"

#include <gtest/gtest.h>

#include "game/battle/damage/damage_calculation_context.h"
#include "game/battle/damage/damage_vanishing_registry.h"
#include "game/battle/damage/undead_service.h"

namespace game {
namespace {

// The side flips for fire walls: damage to the enemy returns to self, and its extra key carries
// the Self flag, while damage to self returns to the enemy without it.
TEST(DamageKeys, NameWhatCountersReturn) {
  using enum DamageElement;
  const struct {
    DamageElement damage, counter, coefficient, extra;
  } cases[] = {
      {SKILL_DMG, COUNTER_SKILL_DMG, COUNTER_SKILL_DMG_COEFFICIENT, COUNTER_SKILL_DMG_EXTRA},
      {SKILL_DMG_BY_REVERSAL, COUNTER_SKILL_DMG_BY_REVERSAL, COUNTER_SKILL_DMG_BY_REVERSAL_COEFFICIENT,
       COUNTER_SKILL_DMG_BY_REVERSAL_EXTRA},
      {CURSE, COUNTER_CURSE_TO_ENEMY, COUNTER_CURSE_TO_ENEMY_COEFFICIENT, Curse | CounterExtra},
      {CLOCKBOMB_POISON, COUNTER_CLOCKBOMB_POISON, COUNTER_CLOCKBOMB_POISON_COEFFICIENT,
       COUNTER_CLOCKBOMB_POISON_EXTRA},
      {FIRE_WALL_TO_ENEMY, COUNTER_FIRE_WALL_TO_SELF, COUNTER_FIRE_WALL_TO_SELF_COEFFICIENT,
       Fire | CounterExtra | Self},
      {FIRE_WALL_TO_SELF, COUNTER_FIRE_WALL_TO_ENEMY, COUNTER_FIRE_WALL_TO_ENEMY_COEFFICIENT, Fire | CounterExtra},
  };
  for (const auto& [damage, counter, coefficient, extra] : cases) {
    SCOPED_TRACE(FlagsText(damage));
    EXPECT_EQ(ToCounterType(damage), counter);
    EXPECT_EQ(ToCounterCoefficientType(damage), coefficient);
    EXPECT_EQ(ToCounterExtraType(damage), extra);
  }
}

TEST(DamageKeys, NameWhatVanishes) {
  using enum DamageElement;
  // The round trip is not the identity for ATK, which comes back as ATK_WITH_CONVERT, while HEAL
  // and a key that already has protection come back unchanged.
  EXPECT_EQ(ToVanishedDamageType(ToVanishType(ATK)), ATK_WITH_CONVERT);
  EXPECT_EQ(ToVanishedDamageType(ToVanishType(HEAL)), HEAL);
  EXPECT_EQ(ToVanishedDamageType(ToVanishType(SKILL_DMG_BY_REVERSAL_WITH_PROTECTION)),
            SKILL_DMG_BY_REVERSAL_WITH_PROTECTION);
  EXPECT_TRUE(IsAntiEnemyVanish(ToVanishType(SKILL_DMG)));
  EXPECT_FALSE(IsAntiEnemyVanish(ToVanishType(SKILL_DMG_BY_REVERSAL)));
  EXPECT_FALSE(IsAntiEnemyVanish(ToVanishType(CURSE)));
  // A heal turned to poison vanishes as poison. WAVE has no vanish type, and a damage key that did
  // not go through ToVanishType first gives UNKNOWN too.
  EXPECT_EQ(ToNormalizedVanishType(ToVanishType(ToPoisonAntiHeal(HEAL))), VanishType::VANISH_POISON);
  EXPECT_EQ(ToNormalizedVanishType(ToVanishType(WAVE)), VanishType::UNKNOWN);
  EXPECT_EQ(ToNormalizedVanishType(SKILL_DMG), VanishType::UNKNOWN);
}

TEST(DamageKeys, TellWhereTheirSideMustBeAlive) {
  using enum DamageElement;
  using enum DamageCalculationContext;
  constexpr SkillTarget S = SkillTarget::SELF, E = SkillTarget::ENEMY;
  // An empty optional means that no stage is asked for. Where a stage is given, skills look at the
  // enemy and undead at the own side, and a clock bomb key yields the clock bomb form of the
  // stage.
  const struct {
    DamageElement key;
    std::optional<StageOfSide> forSkills, forUndead;
  } cases[] = {
      {Unknown, StageOfSide{AFTER_PREDATOR, E}, {}},
      {ToClockBomb(THUNDERBOLT), StageOfSide{ToClockBomb(AFTER_THUNDERBOLT), E}, {}},
      {CLOCKBOMB_SKILLDMG_CHAKRA, StageOfSide{ToClockBomb(AFTER_SKILL_COUNTER), E},
       StageOfSide{ToClockBomb(AFTER_SKILL_COUNTER), S}},
      {CLOCKBOMB_SKILL_DMG, StageOfSide{AFTER_SKILL_DAMAGE_IN_CLOCKBOMB_TRAVERSE, E}, {}},
      {SKILLDMG_CHAKRA, StageOfSide{AFTER_SKILL_COUNTER, E}, StageOfSide{AFTER_SKILL_COUNTER, S}},
      {ToSkillAntiHeal(SKILLDMG_CHAKRA), StageOfSide{AFTER_SKILLDMG_CHAKRA, E}, {}},
      {ToClockBomb(FW_CHAKRA_ENEMY), StageOfSide{ToClockBomb(AFTER_FW_COUNTER_ENEMY), E},
       StageOfSide{ToClockBomb(AFTER_FW_COUNTER_ENEMY), S}},
      {ToPoisonAntiHeal(CELL_HEAL), StageOfSide{AFTER_CELL, E}, {}},
      {CELL_HEAL, {}, {}},
      {ATK_CHAKRA, {}, StageOfSide{AFTER_PHYSICAL_COUNTER, S}},
      {ToVanishType(SKILL_DMG), {}, {}},
  };
  for (const auto& [key, forSkills, forUndead] : cases) {
    EXPECT_EQ(ToDamageCalculationContext(key, false), forSkills) << FlagsText(key);
    EXPECT_EQ(ToDamageCalculationContextForUndead(key), forUndead) << FlagsText(key);
  }
}

TEST(DamageKeys, TurnWithUndead) {
  using enum DamageElement;
  // The returned flag tells whether the key is of a kind that can turn, not whether it changed:
  // HEAL without a status stays HEAL and still gives true.
  const struct {
    DamageElement key;
    UndeadStatus status;
    DamageElement turned;
    bool canTurn;
  } cases[] = {
      {HEAL, UndeadStatus::None, HEAL, true},
      {HEAL, UndeadStatus::Undead, ToPoisonAntiHeal(HEAL), true},
      {HEAL, UndeadStatus::HealToSkillDamageByAntiHeal, ToSkillAntiHeal(HEAL), true},
      {POISON, UndeadStatus::Undead, HEAL_BY_UNDEAD_POISON, true},
      {POISON, UndeadStatus::HealToPoisonByUndead, POISON, true},
      {WithProtection(HEAL), UndeadStatus::Undead, WithProtection(HEAL), false},
      {ToVanishType(POISON), UndeadStatus::Undead, ToVanishType(POISON), false},
      {SKILL_DMG, UndeadStatus::Undead, SKILL_DMG, false},
  };
  for (const auto& [key, status, turned, canTurn] : cases) {
    // TurnUndead rewrites its argument, so it gets a copy and the row keeps the key it started
    // from.
    DamageElement result = key;
    EXPECT_EQ(TurnUndead(result, status), canTurn) << FlagsText(key);
    EXPECT_EQ(result, turned) << FlagsText(key);
  }
}

}  // namespace
}  // namespace game

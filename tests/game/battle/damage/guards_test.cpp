// Guards, counters, chakras, undead and barriers as steps and effects use them.
#include <gtest/gtest.h>

#include "engine/base/json.h"
#include "game/battle/board/battle_model.h"
#include "game/battle/damage/damage_calculation_context.h"
#include "game/battle/damage/damage_vanishing_registry.h"
#include "tests/game/battle/damage/action.h"

namespace game {
namespace {

using Interest = AntiDamageInterest;

// What the registry must hold.
void Expect(const Action& action, std::initializer_list<std::pair<DmgType, Decimal>> amounts) {
  // One call checks several keys from the same loop, so the message has to name the key that
  // differs.
  for (const auto& [key, value] : amounts) EXPECT_EQ(action.registry.Value(key), value) << FlagsText(key);
}

// Protections are factors on the damage, so a key without any reads 1, while counter shares are
// added and start from 0.
TEST(Guards, StandInTheRegistryWithTheirTotals) {
  Action action;
  Expect(action, {{DmgType::PROTECTION_ATK, 1}, {DmgType::COUNTER_ATK_COEFFICIENT, 0}, {DmgType::COUNTER_TOTAL, 0}});

  const SkillPtr both = TestSkill{SkillType::PROTECTION, Region::WHITE, Interest::Both};
  const SkillPtr attack = TestSkill{SkillType::PROTECTION, Region::WHITE, Interest::Atk};
  const SkillPtr own = TestSkill{SkillType::PROTECTION, Region::BLACK, Interest::Skill};
  action.guards.AddProtectionToOpponent(both, 0.5_d);
  action.guards.AddProtectionToOpponent(both, 0.1_d);  // it has its value already
  action.guards.AddProtectionToOpponent(attack, 0.8_d);
  action.guards.AddProtectionToOpponent(own, 0.3_d);
  // Factors multiply: 0.5 * 0.8 = 0.4 for attacks. The skill key sees just the 0.5, as the other
  // protection is for attacks, and what BLACK registers lands under the SELF key.
  Expect(action, {{DmgType::PROTECTION_ATK, 0.4_d},
                  {DmgType::PROTECTION_SKILL_WHOLE, 0.5_d},
                  {DmgType::PROTECTION_SKILL_DMG_SELF, 0.3_d},
                  {DmgType::PROTECTION_WAVE, 1}});

  // BLACK brakes what WHITE has.
  action.guards.AddBrake(TestSkill{SkillType::BRAKE, Region::BLACK, Interest::Atk});
  // The brake is the inverse of the protection it meets, 1 / 0.4 = 2.5, so that both together give
  // 0.4 * 2.5 = 1 and the attack passes in full.
  Expect(action, {{DmgType::BRAKE_PROTECTION_ATK, 2.5_d}, {DmgType::PROTECTION_ATK_WITH_BRAKE, 1}});

  // The iced protection drops out at the next update and takes its 0.8 with it. The killed one
  // still counts because it waits for lazy removing, so attacks are left with 0.5 and not 1.
  action.mVisitor.Ice(*attack);
  action.mVisitor.Kill(*both);
  action.guards.RegisterAsLazyRemoving(both);  // stays until the next draw
  action.guards.UpdateProtectionCounterValue();
  Expect(action, {{DmgType::PROTECTION_ATK, 0.5_d}, {DmgType::PROTECTION_SKILL_WHOLE, 0.5_d}});
  // Ends the grace of the lazily removed protection. The one killed next was never registered as
  // lazy, so the following update drops it at once.
  action.battle.Game.Model().Registries.DoLazyRemoving();
  action.mVisitor.Kill(*own);
  action.guards.UpdateProtectionCounterValue();
  Expect(action, {{DmgType::PROTECTION_ATK, 1}, {DmgType::PROTECTION_SKILL_DMG_SELF, 1}});
  // The value of a single skill can still be read after the skill has left the totals.
  EXPECT_EQ(action.guards.GetProtectionOrCounterValue(*both), 0.5_d);
}

// Skills that wait at the step of their kind, like the counters of a battle.
SkillPtr AddCounter(Action& action, Step step, Interest interest, const Decimal& share, Region region, bool isTrap) {
  // The share is captured by value because it arrives as a reference that may end with the call.
  // The action is captured by reference and must outlive the counter.
  const SkillPtr counter =
      TestSkill{SkillType::COUNTER, region, interest,
                [&action, share](const SkillPtr& self) { action.guards.AddCounterValue(self, share); }, isTrap};
  // Putting the skill into the list of its step is all that makes it known here, so a counter at
  // the wrong step would not answer the damage.
  action.routing.StateMachine.GetSkills(step).push_back(counter);
  return counter;
}

// The order matters: the damage is registered and snapshot before the counters are processed,
// since they return a share of damage that must already be there.
void Deal(Action& action, DmgType kind, int amount) {
  action.registry.Register(kind, amount);
  action.mVisitor.SnapshootDMG(kind);
  action.guards.CounterService.Process(kind);
}

TEST(Counters, ReturnAShareOfEachKindOfDamage) {
  // The owner is the side that takes the damage: WHITE for what BLACK deals to its enemy, BLACK
  // for reversal damage, curses and the fire wall to self.
  const struct {
    Step step;
    Interest interest;
    Region owner;
    DmgType damage, returned;
  } cases[] = {
      {Step::S7D, Interest::Skill, Region::WHITE, DmgType::SKILL_DMG, DmgType::COUNTER_SKILL_DMG},
      {Step::S7D, Interest::Skill, Region::BLACK, DmgType::SKILL_DMG_BY_REVERSAL,
       DmgType::COUNTER_SKILL_DMG_BY_REVERSAL},
      {Step::S7H, Interest::Thunderbolt, Region::WHITE, DmgType::THUNDERBOLT, DmgType::COUNTER_THUNDERBOLT},
      {Step::S7K, Interest::Wave, Region::WHITE, DmgType::WAVE, DmgType::COUNTER_WAVE},
      {Step::S2Y, Interest::Curse, Region::BLACK, DmgType::CURSE, DmgType::COUNTER_CURSE_TO_ENEMY},
      {Step::S9K, Interest::Fire, Region::WHITE, DmgType::FIRE_WALL_TO_ENEMY, DmgType::COUNTER_FIRE_WALL_TO_SELF},
      {Step::S9L, Interest::Fire, Region::BLACK, DmgType::FIRE_WALL_TO_SELF, DmgType::COUNTER_FIRE_WALL_TO_ENEMY},
  };
  for (const auto& [step, interest, owner, damage, returned] : cases) {
    SCOPED_TRACE(FlagsText(damage));
    // A new action for each row keeps the damage and counters of one kind out of the next. The
    // share is 1000 * 0.3 = 300.
    Action action;
    AddCounter(action, step, interest, 0.3_d, owner, false);
    Deal(action, damage, 1000);
    Expect(action, {{returned, 300}});

    // Whoever dies of the damage returns nothing.
    Action deadly;
    AddCounter(deadly, step, interest, 0.3_d, owner, false);
    // 8000 is the full HP of a side here, so the owner of the counter does not survive and the
    // 2400 that the share would give is not returned.
    Deal(deadly, damage, 8000);
    Expect(deadly, {{returned, 0}});
  }
}

TEST(Counters, TrapsSpringOnceAndPoisonAnswersOnlyToThem) {
  Action action;
  const SkillPtr trap = AddCounter(action, Step::S9O, Interest::Poison, 0.5_d, Region::WHITE, true);
  // Has the same share as the trap, so the result tells how many answered: 50 is the trap alone,
  // 100 would be both.
  AddCounter(action, Step::S9O, Interest::Poison, 0.5_d, Region::WHITE, false);
  Deal(action, DmgType::POISON, 100);
  Expect(action, {{DmgType::COUNTER_POISON, 50}});
  // Springing kills the trap, and the helper remembers it in its list of invoked traps.
  EXPECT_TRUE(action.mVisitor.IsDead(*trap));
  EXPECT_EQ(action.guards.CounterService.Helper.GetAllInvokedTraps(), SkillList{trap});
}

TEST(Chakras, HealTheirSideForTheDamageOfTheirKind) {
  Action action;
  // The method gives 50 percent of the skill damage in the registry, so its value depends on when
  // it is asked.
  const CalcMethodPtr bySkillDamage =
      SkillFactory::Method("ByEffect", JsonNode::Parse(R"({"param": {"per": 50}, "const": {"interest": "Skill"}})"));
  for (Region owner : {Region::WHITE, Region::BLACK}) {
    const SkillPtr chakra =
        TestSkill{.Type = SkillType::HEAL,
                  .Region = owner,
                  .Fire =
                      [&](const SkillPtr& self) {
                        // The value is worked out when the chakra fires and not when it is
                        // registered. The damage therefore has to be in the registry before
                        // Process runs.
                        action.mVisitor.RegisterSkillDmgChakra(self, self->Method()->Value(action.mVisitor, *self));
                      },
                  .Method = bySkillDamage};
    action.mVisitor.AntiDamageSkillRegistry.Register(chakra);
  }
  action.registry.Register(DmgType::SKILL_DMG, 400);
  action.guards.ChakraService.Process(DmgType::SKILLDMG_CHAKRA);
  // Both sides own the same chakra, but the skill damage hits WHITE alone: it heals 400 * 50% =
  // 200, and BLACK's SELF key stays at 0.
  Expect(action, {{DmgType::SKILLDMG_CHAKRA, 200}, {DmgType::SKILLDMG_CHAKRA_SELF, 0}});
  // Processing has settled the key, so a later amount is not added to it.
  action.registry.Register(DmgType::SKILLDMG_CHAKRA, 7);  // too late
  Expect(action, {{DmgType::SKILLDMG_CHAKRA, 200}});
}

TEST(Undead, TurnsHealsAndPoison) {
  Action action;
  const SkillPtr skill = TestSkill{.Type = SkillType::HEAL, .Region = Region::BLACK};
  const SkillPtr poison = TestSkill{.Type = SkillType::POISON, .Region = Region::BLACK};
  UndeadService& undead = action.guards.UndeadService;

  // The target is seen from the skill's owner: ENEMY of a BLACK skill puts the status on WHITE.
  // The rate of 0 plays no part in this direction, as the poison of 200 heals by the full 200.
  undead.Register(skill, SkillTarget::ENEMY, UndeadStatus::PoisonToHealByUndead, 0);
  action.mVisitor.PoisonToOpponent(poison, 200);
  Expect(action, {{DmgType::HEAL_BY_UNDEAD_POISON, 200}, {DmgType::POISON, 0}});

  undead.Register(skill, SkillTarget::SELF, UndeadStatus::HealToPoisonByAntiHeal, 0.5_d);
  undead.Register(skill, SkillTarget::SELF, UndeadStatus::HealToPoisonByAntiHeal, 1);  // adds up
  action.mVisitor.HealToSelf(skill, 300);
  // The rates of the same status add up to 1.5, which turns the heal of 300 into 450 of poison and
  // leaves nothing under HEAL.
  Expect(action, {{DmgType::HEAL, 0}, {ToPoisonAntiHeal(DmgType::HEAL), 450}});
  // Gives the amount before the rate is applied, 300 and not 450.
  EXPECT_EQ(undead.GetHealValueWithUndead(DmgType::HEAL), 300);

  undead.Register(skill, SkillTarget::BOTH, UndeadStatus::HealToSkillDamageByAntiHeal, 2);  // the latest one acts
  action.mVisitor.HealToSelf(skill, 300);
  // The new status brings its own rate, 300 * 2 = 600. The 1.5 of the earlier status is not added.
  Expect(action, {{ToSkillAntiHeal(DmgType::HEAL), 600}});

  // After the reset a heal counts as a heal again. The total of exactly 300 also shows that the
  // two turned heals left nothing behind under this key.
  undead.ResetUndeadStatus();
  action.mVisitor.HealToSelf(skill, 300);
  Expect(action, {{DmgType::HEAL, 300}});
}

TEST(Barriers, TakeDamageUpToTheirPointsAndBurst) {
  Action action;
  BarrierService& barrier = action.mVisitor.Registries.BarrierService;
  const SkillPtr skill = TestSkill{.Region = Region::BLACK, .UqId = "b"};
  barrier.AddBarrier(action.mVisitor, skill, BurstType::POISON, 0.5_d, 300);
  // A barrier without points adds nothing to the total but still yields a clock bomb later, which
  // is why two bombs are expected.
  barrier.AddBarrier(action.mVisitor, skill, BurstType::SKILL_DMG, 1, 0);

  action.registry.Register(DmgType::CELL_DMG, 120);
  barrier.Consume(action.mVisitor, Region::BLACK, DmgType::CELL_DMG);
  // The barrier takes the whole 120 and keeps 300 - 120 = 180, so the HP stays at 8000.
  EXPECT_EQ(barrier.GetTotalBarrier(Region::BLACK), 180);
  EXPECT_EQ(action.mVisitor.CalculateHP(SkillTarget::SELF, DamageCalculationContext::CALUCULATE_ALL), 8000);

  const SkillList bombs = barrier.GenerateClockBombSkillByRestBarrier(action.mVisitor);
  ASSERT_EQ(bombs.size(), 2u);
  EXPECT_EQ(bombs[0]->Type(), SkillType::POISON);
  // The burst is the rest times the barrier's rate, 180 * 0.5 = 90.
  EXPECT_EQ(barrier.GetBurstDamage(*bombs[0]), 90);
  EXPECT_EQ(barrier.GetBarrierSkillIfExist(bombs[1]), skill);
  barrier.ClearTotalBarrierIfFinalBurst(action.mVisitor, BurstType::SKILL_DMG);  // poison comes later
  EXPECT_EQ(barrier.GetTotalBarrier(Region::BLACK), 180);

  action.registry.Register(DmgType::SACRIFICE, 500);
  barrier.Consume(action.mVisitor, Region::BLACK, DmgType::SACRIFICE);
  // The barrier gives its last 180 and the other 500 - 180 = 320 goes through, leaving 8000 - 320
  // = 7680 HP. With no points left there are no bombs either.
  EXPECT_EQ(barrier.GetTotalBarrier(Region::BLACK), 0);
  EXPECT_EQ(action.mVisitor.CalculateHP(SkillTarget::SELF, DamageCalculationContext::CALUCULATE_ALL), 7680);
  EXPECT_TRUE(barrier.GenerateClockBombSkillByRestBarrier(action.mVisitor).empty());

  barrier.AddBarrier(action.mVisitor, skill, BurstType::POISON, 1, 9000);
  // The total is capped at 8000 although 9000 is added.
  EXPECT_EQ(barrier.GetTotalBarrier(Region::BLACK), 8000);
  Action simulation(TraverseContext::SIMULATION | TraverseContext::PUTTING);
  simulation.mVisitor.Registries.BarrierService = barrier;
  simulation.registry.Register(DmgType::SACRIFICE, 500);
  // A simulated placement must not use up the barrier, so the points stay at 8000 after 500 of
  // damage.
  simulation.mVisitor.Registries.BarrierService.Consume(simulation.mVisitor, Region::BLACK, DmgType::SACRIFICE);
  EXPECT_EQ(simulation.mVisitor.Registries.BarrierService.GetTotalBarrier(Region::BLACK), 8000);
}

TEST(Vanishing, TakesAwayDamageThatMeetsIt) {
  Action action;
  const SkillPtr atLeast = TestSkill{SkillType::DAMAGE_VANISHING, Region::WHITE};
  const SkillPtr exactly = TestSkill{SkillType::DAMAGE_VANISHING, Region::WHITE};
  action.guards.AddDamageVanishing(atLeast, VanishType::VANISH_SKILL, 1000, CompareType::GreaterThanOrEqualTo);
  action.guards.AddDamageVanishing(atLeast, VanishType::VANISH_SKILL, 1,
                                   CompareType::GreaterThanOrEqualTo);  // too late
  action.guards.AddDamageVanishing(exactly, VanishType::VANISH_SKILL, 100, CompareType::Equals);
  EXPECT_ANY_THROW(
      action.guards.AddDamageVanishing(TestSkill{SkillType::DAMAGE_VANISHING}, VanishType::UNKNOWN, 1, {}));

  // Each pair is the damage and what remains of it. 999 misses the lower bound and 1000 meets it.
  // 100 goes by the exact match, which 101 already escapes. Had the second, lower bound of 1
  // replaced the first, nothing here would remain.
  const std::pair<int, int> left[] = {{999, 999}, {1000, 0}, {1500, 0}, {100, 0}, {101, 101}};
  for (const auto& [damage, remains] : left) {
    // Replaces the amount of the last row, and the update below has to run again for the new
    // amount to be judged.
    action.registry.ResetAndRegister(DmgType::SKILL_DMG, damage);
    action.guards.UpdateDamageVanishingValue();
    Expect(action, {{DmgType::SKILL_DMG_WITH_PROTECTION, remains}});
  }
  // The acting side has none against its own damage.
  action.registry.Register(DmgType::SKILL_DMG_BY_REVERSAL, 1000);
  action.guards.UpdateDamageVanishingValue();
  Expect(action, {{DmgType::SKILL_DMG_BY_REVERSAL_WITH_PROTECTION, 1000}});

  action.registry.ResetAndRegister(DmgType::SKILL_DMG, 1000);
  // An iced skill stops taking damage away at the next update, and the exact match of 100 does not
  // apply to 1000.
  action.mVisitor.Ice(*atLeast);
  action.guards.UpdateDamageVanishingValue();
  Expect(action, {{DmgType::SKILL_DMG_WITH_PROTECTION, 1000}});
}

}  // namespace
}  // namespace game

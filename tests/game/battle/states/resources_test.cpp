// Buffs, curses, clocks and charges; blood, souls, mana, wedges and senki.
#include <gtest/gtest.h>

#include <limits>

#include "engine/base/number_text.h"
#include "game/battle/damage/damage_registry.h"
#include "game/battle/skills/clock_skill_def.h"
#include "game/battle/states/buff_registry.h"
#include "game/battle/states/charged_value_registry.h"
#include "game/battle/states/clock_skill_watcher_registry.h"
#include "game/battle/states/curse_registry.h"
#include "game/battle/states/dragon_blood.h"
#include "game/battle/states/enhanced_skill_registry.h"
#include "game/battle/states/mana_registry.h"
#include "game/battle/states/senki.h"
#include "game/battle/states/souls.h"
#include "game/battle/states/wedge_registry.h"
#include "tests/game/battle/states/action_fixture.h"

namespace game {
namespace {

TEST(BuffRegistry, FactorsCountByTheWalkInWhichTheyCame) {
  constexpr TraverseContext drawing = TraverseContext::DRAWING, putting = TraverseContext::PUTTING;
  BuffRegistry buffs;
  SkillList skills;
  for (int i = 0; i < 5; ++i) skills.push_back(SkillOf{.UqId = "u" + std::to_string(i), .Id = "BF_S1"}.Create());
  buffs.Register("card", skills[0], 1.5_d, drawing);
  buffs.Register("card", skills[1], 1.2_d, drawing);
  buffs.Register("card", skills[2], 0.8_d, drawing);
  buffs.Register("card", skills[0], 9, drawing);  // the first value stays
  // The dump shows the factors in the order of their slots and then the whole product, buffs and
  // debuffs together: 1.8 x 0.8 = 1.44.
  EXPECT_EQ(buffs.DumpBuff("card"), "1.5 x 1.2 x 0.8 = 1.440");
  EXPECT_EQ(NumberText(buffs.GetDrawingBuff("card")), "1.80");
  EXPECT_EQ(buffs.GetDrawingDebuff("card"), 0.8_d);
  EXPECT_EQ(buffs.GetPuttingBuff("card"), 1);

  // A passing factor stays out of the drawing buff. GetBuff with true counts it as well: 1.5 x 1.2
  // x 2 = 3.6.
  buffs.Register("card", skills[3], 2, TraverseContext::PASSING);
  EXPECT_EQ(buffs.GetBuff("card", true), 3.6_d);
  EXPECT_EQ(buffs.GetDrawingBuff("card"), 1.8_d);
  // The walk is kept by skill and not by card. Registering u1 for "other" while putting therefore
  // makes its 1.2 on "card" count in the putting walk, too.
  buffs.Register("other", skills[1], 3, putting);  // belongs to both walks now
  EXPECT_EQ(buffs.GetPuttingBuff("card"), 1.2_d);

  // A new factor takes the place of the one that left last.
  buffs.UnRegister(*skills[0]);
  // u0 and u2 leave gaps on both sides of u1. The gap of u2 is the newest, so u4 goes between u1
  // and u3, which gives 1.2 x 5 x 2; in the gap of u0 it would be 5 x 1.2 x 2.
  buffs.UnRegister(*skills[2]);
  // A copy must not share its factors with the original: the 5 registered afterwards does not show
  // up in it.
  const BuffRegistry before = buffs;
  buffs.Register("card", skills[4], 5, putting);
  EXPECT_EQ(buffs.DumpBuff("card"), "1.2 x 5 x 2 = 12.0");
  EXPECT_EQ(before.DumpBuff("card"), "1.2 x 2 = 2.4");
  EXPECT_EQ(before.DumpAllBuff(), "card: 1.2 x 2 = 2.4\nother: 3 = 3");

  // Coercion is a sum and not a product, and its fraction is dropped: 250.9 + 50 gives 300. It
  // stays out of the buff total, which is still 1.2 x 5 x 2 = 12.
  buffs.Register("card", SkillOf{.UqId = "c", .Id = "COER_S1"}.Create(), 250.9_d, drawing);
  buffs.Register("card", SkillOf{.UqId = "d", .Id = "COER_S1"}.Create(), 50, drawing);
  EXPECT_EQ(buffs.GetCoercion("card"), 300);
  EXPECT_EQ(buffs.GetBuffTotal("card"), 12);
}

// Unlike in BuffRegistry, repeated values for the same skill all count. Those above 1 multiply to
// 1.5 x 2 = 3, the 0.5 is kept apart as the decrease, and the total is 3 x 0.5 = 1.5.
TEST(EnhancedSkillRegistry, MultipliesForOneSkillOfACard) {
  EnhancedSkillRegistry registry;
  const auto skill = SkillOf().Define(), combo = SkillOf{.IsPrimary = false}.Define();
  for (Decimal value : {1.5_d, 0.5_d, 2_d}) registry.Register(SkillType::DAMAGE, *skill, value);
  const auto [increase, decrease] = registry.Calc(SkillType::DAMAGE, *skill);
  EXPECT_EQ(increase, 3);
  EXPECT_EQ(decrease, 0.5_d);
  EXPECT_EQ(registry.GetEnhanceTotal(SkillType::DAMAGE, *skill), 1.5_d);
  // Neither the other skill of the card nor another skill type sees these factors; both get the
  // neutral 1.
  EXPECT_EQ(registry.GetEnhanceTotal(SkillType::DAMAGE, *combo), 1);
  EXPECT_EQ(registry.GetEnhanceTotal(SkillType::HEAL, *skill), 1);

  registry.RegisterFireWallCellEnhance(Black, 2);
  registry.Register(SkillType::FIRE_WALL, *skill, 5);  // a second one does not count
  registry.RegisterFireWallCellEnhance(Black, 3);
  // The two cell factors make 2 x 3 = 6, without the 5 that was registered between them. White has
  // none and gets 1.
  EXPECT_EQ(registry.GetFireWallEnhance(Black), 6);
  EXPECT_EQ(registry.GetFireWallEnhance(White), 1);
}

// The registry is made with a scale of 0.5, which the plain total leaves out and the two reduced
// amounts apply: 600 becomes 300 for all cards, and 300 + 200 = 500 becomes 250 for card A.
TEST(CurseRegistry, AddsUpWhatStruckEachCard) {
  CurseRegistry curses(0.5_d);
  curses.Register("s1", "A", 300);
  curses.Register("s2_sft", "A", 200);
  curses.Register("s1", "B", 100);
  // A curse without an owner is ignored. Otherwise the total would be 1599 and not 300 + 200 + 100
  // = 600.
  curses.Register("", "A", 999);
  EXPECT_EQ(curses.GetTotalCurseDmg(), 600);
  EXPECT_EQ(curses.GetTotalCurseDmg_WithDragonScale(), 300);
  EXPECT_EQ(curses.GetCurseDmg_WithProtection("A"), 250);
  // Owners are listed by their base id, so "s2_sft" comes out as "s2".
  EXPECT_EQ(curses.GetCurseOwnerUqIds("A"), (std::vector<std::string>{"s1", "s2"}));
  // Removing an owner lifts its curses from every card it struck: A keeps only the one of s2, and
  // B has none left.
  curses.UnRegister("s1");
  EXPECT_EQ(curses.GetCurseAmount("A"), 1);
  EXPECT_FALSE(curses.HasCursed("B"));
}

// The text in clock is pasted in behind the type, so it must be empty or begin with a comma:
// `,"turn":3` makes {"type":"lifetime","turn":3}.
SkillDefPtr ClockOf(std::string_view uqId, std::string_view clock, std::string_view id = "DMG_S1") {
  const std::string param = R"({"const":{"clock":{"type":"lifetime")" + std::string(clock) + "}}}";
  return std::make_shared<LifeTimeClockDef>(
      SkillOf{.UqId = std::string(uqId), .Id = std::string(id), .Param = param, .Keep = true}.Define());
}

// Adding clamps the result to 1 through 9, while the starting count is taken as it is: 12 stays 12
// until something is added, even if that is 0. A clock without a turn starts at the largest int,
// and adding 1 to it must give 9 and not overflow.
TEST(ClockSkillWatcherRegistry, CountsStayWithinTheirBounds) {
  ClockSkillWatcherRegistry clocks;
  const struct {
    std::string_view clock;
    int start, add, result;
  } rows[] = {
      {R"(,"turn":3)", 3, 4, 7},  {R"(,"turn":12)", 12, 0, 9},
      {R"(,"turn":0)", 0, 0, 1},  {"", std::numeric_limits<int>::max(), 1, 9},
      {R"(,"turn":5)", 5, -8, 1},
  };
  for (const auto& row : rows) {
    const SkillDefPtr clock = ClockOf("X", row.clock);
    // Creating the watcher puts the count into the registry, after which clock and watcher read
    // the same one. Each row uses the id X again, so a new watcher also has to start the count
    // anew.
    const SkillDefPtr watcher = CreateWatcher(clock, clocks);
    EXPECT_EQ(clocks.GetDuration(*clock), row.start);
    // The copy is taken before the change and must keep the old count. The initial duration does
    // not move with the count either.
    const ClockSkillWatcherRegistry before = clocks;
    clocks.AddDuration(*watcher, row.add);
    EXPECT_EQ(clocks.GetDuration(*watcher), row.result) << row.clock;
    EXPECT_EQ(before.GetDuration(*watcher), row.start);
    EXPECT_EQ(clocks.GetInitialDuration(*watcher), row.start);
  }
  const SkillDefPtr clock = ClockOf("X", R"(,"turn":0)");
  const SkillDefPtr watcher = CreateWatcher(clock, clocks);
  // Counting down has no lower bound, unlike adding: 0 goes on to -1.
  clocks.DecrementDuration(*watcher);
  EXPECT_EQ(clocks.GetDuration(*clock), -1);
  clocks.Reset();
  // After the reset nothing is registered for X. The clock itself then reads 0, but its watcher
  // reads -1, so callers must not treat the two alike.
  EXPECT_EQ(clocks.GetDuration(*clock), 0);
  EXPECT_EQ(clocks.GetDuration(*watcher), -1);
  EXPECT_EQ(clocks.GetDuration(*SkillOf().Define()), 0);  // no clock
}

// The whole has the id X and its parts are X_comp0 and X_comp1. Only the parts are registered, so
// the 9 turns written in the whole never count.
TEST(ClockSkillWatcherRegistry, ACompositeSkillHasTheClockOfAPart) {
  ClockSkillWatcherRegistry clocks;
  const SkillDefPtr whole = ClockOf("X", R"(,"turn":9)");
  CreateWatcher(ClockOf("X_comp0", R"(,"bounce":2)", "BOC_S1"), clocks);
  EXPECT_EQ(clocks.GetDuration(*whole), 2);  // the only one
  // With two parts the answer is the 5 of this one, neither the earlier 2 nor the sum of 7.
  CreateWatcher(ClockOf("X_comp1", R"(,"turn":5)"), clocks);
  EXPECT_EQ(clocks.GetDuration(*whole), 5);
  // An id that merely begins with X is no part of it, so nothing is found and the count is 0.
  EXPECT_EQ(clocks.GetDuration(*ClockOf("XY", "")), 0);
}

// Charging starts in turn 3 with 10 and gains 5 in every second turn: turn 7 gives 10 + 2 x 5 =
// 20, and turn 13 would give 35 but stops at 30. Turns before the start and those of the other
// side give the neutral 1.
TEST(ChargedValueRegistry, GrowsInTheTurnsOfItsOwnSide) {
  ChargedValueRegistry charges;
  const auto skill =
      SkillOf{.Param = R"({"param":{"gain_base":10,"gain_delta":5},"var":{"gain_max":30}})", .Method = "ByChargedValue"}
          .Define();
  charges.AddChargeSkill(*skill, 3);
  charges.AddChargeSkill(*skill, 5);  // it has begun
  const std::pair<int, int> values[] = {{2, 1}, {3, 10}, {4, 1}, {5, 15}, {7, 20}, {11, 30}, {13, 30}};
  for (auto [turn, value] : values) EXPECT_EQ(charges.GetChargedValue("X_comp0", turn), value) << turn;
  EXPECT_FALSE(charges.HasChargedValue("X_comp0"));
  EXPECT_TRUE(charges.IsMax("X", 30));

  const ChargedValueRegistry before = charges;
  // A fixed value holds in the turns of the other side as well, where the charge alone would give
  // 1. The copy made before still does.
  charges.SetFixedValue("X", 12);
  EXPECT_EQ(charges.GetChargedValue("X", 4), 12);
  EXPECT_EQ(before.GetChargedValue("X", 4), 1);
  // Removal by the id of a part ends the charge of the whole and drops the fixed value: turn 5
  // gives 1, neither 15 nor 12.
  EXPECT_TRUE(charges.RemoveChargeSkill("X_comp1"));
  EXPECT_EQ(charges.GetChargedValue("X", 5), 1);
}

TEST(DragonBlood, MissingBloodHurts) {
  // Gain and consumption are part of the id, so that skills with different amounts count as
  // different ones. Each missing unit of blood costs db_damage, which is 2.
  auto blood = [](int gain, int consume, bool isKeep = false) {
    return SkillOf{.UqId = "blood" + std::to_string(gain) + "_" + std::to_string(consume),
                   .Param = R"({"param":{"db_gain":)" + std::to_string(gain) + R"(,"db_consume":)" +
                            std::to_string(consume) + R"(,"db_damage":2}})",
                   .Keep = isKeep}
        .Create();
  };
  Action action;
  DragonBloodRegistry& registry = action.Registries().DragonBloodRegistry(Black);
  // Settles one action and returns the blood before it, the blood after it and the damage. The
  // damage must also reach the visitor, whose registry starts anew with each action: the 6 of the
  // first call are gone in the second.
  auto settle = [&](const SkillPtr& placed) {
    action.Next(TraverseContext::PUTTING, 1);
    action.Visitor->PlacedSkill = placed;
    registry.Process(*action.Routing, *action.Visitor, action.Machine());
    EXPECT_EQ(action.Visitor->DmgRegistry.Value(DmgType::DRAGONBLOOD_DMG), registry.Damage());
    return std::array{registry.Last(), registry.Current(), registry.Damage()};
  };
  EXPECT_EQ(settle(blood(5, 3)), (std::array{0, 0, 6}));  // its leader lets it gain none

  registry.CheckLeader(MakeCard("leader", SkillOf{.Param = R"({"var":{"dbtype":"expansion"}})"}.Define()));
  EXPECT_EQ(settle(blood(998, 0)), (std::array{0, 998, 0}));
  // The gain is capped before the consumption is taken off: 998 + 5 stops at 999, and 999 - 10 =
  // 989.
  EXPECT_EQ(settle(blood(5, 10)), (std::array{998, 989, 0}));  // never above 999, but what comes in can be used
  // One unit is missing, 989 - 990 = -1, so the blood ends at 0 and the damage is 1 x 2.
  EXPECT_EQ(settle(blood(0, 990)), (std::array{989, 0, 2}));

  const SkillPtr keeper = blood(4, 1, true);
  EXPECT_EQ(settle(keeper), (std::array{0, 3, 0}));
  // Nothing is placed, but the keeper gains 4 and consumes 1 again: 3 + 4 - 1 = 6. Once it is
  // killed, the blood stays at 6.
  EXPECT_EQ(settle(nullptr), (std::array{3, 6, 0}));
  EXPECT_EQ(registry.RegisteredValue().size(), 2);
  action.Visitor->Kill(*keeper);
  EXPECT_EQ(settle(nullptr), (std::array{6, 6, 0}));
}

TEST(SoulRegistry, PlacementsTakeOneSoulOrThree) {
  const struct {
    int souls;
    bool wantsThree, isTaken;
    int left;
    bool stillWants;
  } rows[] = {{5, false, true, 4, false},
              {5, true, true, 2, false},
              {3, true, true, 0, false},
              {2, true, true, 1, false},
              {0, false, false, 0, false}};
  for (const auto& row : rows) {
    SoulRegistry souls;
    souls.Initialize(Black, "opener", 9, 0);
    souls.SetSoul(Black, 9, 9);
    // The wish for three is made while there are 9 souls, and only then is the count lowered to
    // that of the row. With 2 souls left the wish cannot be met and one soul is taken instead. A
    // wish does not outlast the placement.
    souls.UpdateConsume3(Black, "card", row.wantsThree);
    souls.SetSoul(Black, row.souls, 9);
    EXPECT_EQ(souls.ConsumeSoul(Black, "card"), row.isTaken) << row.souls;
    EXPECT_EQ(souls.CurrentSoul(Black), row.left) << row.souls;
    EXPECT_EQ(souls.IsConsume3(Black, "card"), row.stillWants) << row.souls;
  }

  SoulRegistry souls;
  EXPECT_FALSE(souls.ConsumeSoul(Black, "card"));  // not open
  souls.Initialize(Black, "opener", 2, 0);
  // Only the one who opened the souls can close them, so this call changes nothing and both souls
  // can still be liberated.
  souls.Quit(Black, "another");
  souls.LiberateSoul(Black);
  EXPECT_EQ(souls.LiberatedSoul(Black), 2);
  souls.ResetSoul(Black);
  EXPECT_EQ(souls.CurrentSoul(Black), 2);  // open souls fill up again
  souls.Quit(Black, "opener");
  souls.Initialize(Black, "next", 5, 0);
  EXPECT_EQ(souls.CurrentSoul(Black), 2);  // those that were left stay
  EXPECT_EQ(souls.MaxSoul(Black), 5);
}

TEST(Souls, ReservedDamageIsDealtWithThePowerOfItsSide) {
  Action action;
  const SkillPtr mine = SkillOf().Create(), theirs = SkillOf{.UqId = "Y", .Region = White}.Create();
  action.Visitor->EnhancedSkillRegistry.Register(SkillType::THUNDERBOLT, *mine, 1.5_d);
  SpiritualPower& power = action.Registries().SpiritualPower;
  power.AddPower(Black, 3);
  power.ReserveDamage(mine, DamageElement::Thunder, 100);
  power.ReserveDamage(theirs, DamageElement::Thunder, 7);
  power.RegisterDamageByReservation(*action.Visitor, DamageElement::Thunder);
  EXPECT_EQ(action.Visitor->DmgRegistry.Value(DmgType::THUNDERBOLT), 450);
  // Clearing concerns one side only, and the reservation of White has to survive it.
  power.ClearDamageInfoIfNotLiberated(Black);
  EXPECT_FALSE(power.HasDamageReservation(Black, DamageElement::Thunder));
  EXPECT_TRUE(power.HasDamageReservation(White, DamageElement::Thunder));
}

// A fixed price goes before a share, and one under "var" before one under "param"; a price under
// "const" is not read. The share of 10 percent of 12345 is 1234.5 and becomes 1235, whereas the
// fixed 500.9 is cut to 500.
TEST(Sacrifice, CostsAFixedPriceOrAShare) {
  BattleDeck deck;
  deck.TotalHP = 12345;
  const std::pair<std::string_view, int> rows[] = {
      {R"({"var":{"sacrifice_per":10}})", 1235},
      {R"({"var":{"sacrifice_per":10},"param":{"sacrifice_absl":500.9}})", 500},
      {R"({"var":{"sacrifice_absl":7},"param":{"sacrifice_absl":500}})", 7},
      {R"({"const":{"sacrifice_absl":7}})", 0},
  };
  for (auto& [param, price] : rows) {
    EXPECT_EQ(Sacrifice::Calc(*SkillOf{.Param = std::string(param)}.Define(), &deck), price) << param;
  }
  // A share needs a deck to be taken from; without one the price is 0.
  EXPECT_EQ(Sacrifice::Calc(*SkillOf{.Param = std::string(rows[0].first)}.Define(), nullptr), 0);
}

TEST(Mana, IsConsumedAsFarAsThereIsSome) {
  constexpr ManaColor both = ManaColor::Both, white = ManaColor::White;
  ManaRegistry mana;
  const SkillPtr skill = SkillOf{.UqId = "X_comp1"}.Create();
  mana.Resister(Black, {both, skill}, 2);
  mana.Resister(Black, {ManaColor::Black, skill}, 1);
  mana.InitializeTurnStartManaInfo();
  // Two of both colours count as two black and two white. With one more black and one white less
  // there are 3 + 1 = 4, while the count at the start of the turn keeps its two white.
  mana.UnResister(Black, white, 1);
  EXPECT_EQ(mana.Count(Black, both), 4);
  EXPECT_EQ(mana.Count(Region::BOTH, white), 4);
  EXPECT_EQ(mana.CountAtTurnStart(Black, white), 2);

  ManaConsumption consumption;
  // Two of each colour are wanted, but only one white is there, so 2 + 1 = 3 are consumed and
  // counted. The second call takes the last black one without adding to the count.
  consumption.Comsume(*skill, mana, Black, both, 2);
  consumption.Comsume(*skill, mana, Black, both, 2);  // only the first time counts
  // What the part X_comp1 consumed is found under the skill as a whole.
  const auto parent = SkillOf().Define();
  EXPECT_EQ(consumption.ComsumeCount(*parent, Black, white), 1);
  EXPECT_EQ(consumption.ComsumeCount(*parent, Black, both), 3);
  EXPECT_EQ(mana.Count(Black, both), 0);
}

// A side takes over a wedge of the other side together with the new thunderbolt, so b goes from
// 100 to 300. Registering on a wedge of one's own changes nothing: a stays at 100 despite the 500.
TEST(WedgeRegistry, SidesTakeOverAndUseUpWedges) {
  constexpr Location a{0, 0}, b{1, 0}, c{2, 0};
  WedgeRegistry wedges;
  wedges.RegisterWedge({a, b}, Black, 100);
  wedges.RegisterWedge({b}, White, 300);
  wedges.RegisterWedge({a}, Black, 500);
  std::string all;
  for (const WedgeInfo& wedge : wedges.GetWedgeInfos(Region::BOTH)) {
    all += std::string(EnumName(wedge.Region)) + wedge.Location.ToString() + std::to_string(wedge.Thunderbolt) + " ";
  }
  EXPECT_EQ(all, "BLACK[0,0]100 WHITE[1,0]300 ");
  EXPECT_EQ(wedges.GetWedgeInfos(White).size(), 1);

  const SkillPtr once = SkillOf().Create(), keeper = SkillOf{.IsPrimary = false, .Keep = true}.Create();
  // There is no wedge at c, so this counts as one. The location is still kept for the
  // presentation, which lists a, c and b for the two consumptions.
  wedges.ConsumeWedge(once, {a, c});
  wedges.ConsumeWedge(keeper, {b});
  EXPECT_EQ(wedges.GetConsumeInfo(*once), 1);
  EXPECT_EQ(wedges.GetTotalConsumptionCount(), 2);
  EXPECT_TRUE(wedges.WedgeInfos().empty());
  ASSERT_EQ(wedges.PresentationInfos().size(), 2);  // those of a kind in a row are one
  EXPECT_EQ(wedges.PresentationInfos()[1].Locations, (std::vector{a, c, b}));

  SkillActivityRegistry activity;
  // Clearing forgets skills that are not kept. A kept one holds its count until the activity
  // registry says it was killed.
  wedges.ClearConsumeInfos(activity);
  EXPECT_EQ(wedges.GetConsumeInfo(*once), 0);
  EXPECT_EQ(wedges.GetConsumeInfo(*keeper), 1);
  activity.Kill(*keeper);
  wedges.ClearConsumeInfos(activity);
  EXPECT_EQ(wedges.GetConsumeInfo(*keeper), 0);
}

// Kinds with the same highest count are all returned, in the order in which each was first placed:
// Flower and Moon both reach 2, and Flower came first. Before any placement the list is empty.
TEST(SenkiRegistry, CountsInTheOrderOfFirstPlacements) {
  using enum Senki;
  SenkiRegistry senki;
  EXPECT_TRUE(senki.GetMaxSenki(Black).empty());
  for (Senki placed : {Flower, Moon, Flower, Unknown}) senki.Register(Black, placed);
  EXPECT_EQ(senki.GetMaxSenki(Black), std::vector{Flower});
  EXPECT_EQ(senki.GetLastRegisteredSenki(Black), Unknown);
  senki.Register(Black, Moon);
  EXPECT_EQ(senki.GetMaxSenki(Black), (std::vector{Flower, Moon}));
  EXPECT_EQ(senki.GetSenki(White, Moon), 0);
}

}  // namespace
}  // namespace game

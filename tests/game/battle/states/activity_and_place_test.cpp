// Whether skills are alive, where they stand, and what ice does to them.
#include <gtest/gtest.h>

#include "engine/base/snapshot.h"
#include "game/battle/states/skill_activity_registry.h"
#include "game/battle/states/skill_location_registry.h"
#include "tests/game/battle/states/action_fixture.h"

namespace game {
namespace {

using enum SkillActivity;
using Change = void (SkillActivityRegistry::*)(const Skill&);

// Naming the methods as values lets the table below describe a way into an activity as a list of
// steps. They must all have the signature of Change to fit in.
constexpr Change DO_RESET = &SkillActivityRegistry::ForceResetActivity, DO_KILL = &SkillActivityRegistry::Kill,
                 DO_WAIT = &SkillActivityRegistry::Wait, DO_AVOID = &SkillActivityRegistry::Avoid,
                 DO_SCAPE_GOAT = &SkillActivityRegistry::ScapeGoat, DO_ICE = &SkillActivityRegistry::Ice,
                 DO_DE_ICE = &SkillActivityRegistry::DeIce, DO_REPAIR = &SkillActivityRegistry::Repair;

// Each row is one activity and each column one change, so the table is the whole transition rule.
// Repair leaves ice in place, for instance: FROZEN stays FROZEN, and FROZEN_AVOIDED loses only its
// avoidance.
TEST(SkillActivityRegistry, EveryChangeOfEveryActivity) {
  // How each activity comes about, and what each change makes of it.
  const struct {
    SkillActivity activity;
    // The way from an untouched registry: DO_RESET, DO_AVOID, DO_ICE passes through READY and
    // AVOIDED to FROZEN_AVOIDED. UNKNOWN needs no step, since it is the answer for a skill never
    // seen.
    std::vector<Change> from;
    // These stand in the order in which the changes are checked below. ForceResetActivity has no
    // column because it leads to READY from everywhere.
    SkillActivity killed, waited, avoided, scapeGoated, iced, deIced, repaired;
  } rows[] = {
      {UNKNOWN, {}, DEAD, WAIT, UNKNOWN, UNKNOWN, FROZEN, UNKNOWN, READY},
      {READY, {DO_RESET}, DEAD, READY, AVOIDED, READY, FROZEN, READY, READY},
      {WAIT, {DO_WAIT}, DEAD, WAIT, WAIT, WAIT, FROZEN, WAIT, WAIT},
      {FROZEN, {DO_RESET, DO_ICE}, DEAD, FROZEN, FROZEN_AVOIDED, READY, FROZEN, READY, FROZEN},
      {FROZEN_AVOIDED,
       {DO_RESET, DO_AVOID, DO_ICE},
       DEAD,
       FROZEN_AVOIDED,
       FROZEN_AVOIDED,
       AVOIDED,
       FROZEN_AVOIDED,
       AVOIDED,
       FROZEN},
      {AVOIDED, {DO_RESET, DO_AVOID}, DEAD_AVOIDED, AVOIDED, AVOIDED, AVOIDED, FROZEN_AVOIDED, AVOIDED, READY},
      {DEAD, {DO_KILL}, DEAD, DEAD, DEAD, READY, DEAD, DEAD, READY},
      {DEAD_AVOIDED,
       {DO_RESET, DO_AVOID, DO_KILL},
       DEAD_AVOIDED,
       DEAD_AVOIDED,
       DEAD_AVOIDED,
       AVOIDED,
       DEAD_AVOIDED,
       DEAD_AVOIDED,
       DEAD_AVOIDED},
  };
  for (const auto& row : rows) {
    // Every change starts from a fresh registry and skill, so the columns of a row can't influence
    // one another.
    auto after = [&](Change change) {
      SkillActivityRegistry registry;
      const SkillPtr skill = SkillOf().Create();
      for (Change step : row.from) (registry.*step)(*skill);
      // Makes sure that the listed steps really reach the activity; otherwise the row would test
      // the changes of another one.
      EXPECT_EQ(registry.GetActivity(*skill), row.activity);
      (registry.*change)(*skill);
      return registry.GetActivity(*skill);
    };
    SCOPED_TRACE(EnumName(row.activity));
    EXPECT_EQ(after(DO_KILL), row.killed);
    EXPECT_EQ(after(DO_WAIT), row.waited);
    EXPECT_EQ(after(DO_AVOID), row.avoided);
    EXPECT_EQ(after(DO_SCAPE_GOAT), row.scapeGoated);
    EXPECT_EQ(after(DO_ICE), row.iced);
    EXPECT_EQ(after(DO_DE_ICE), row.deIced);
    EXPECT_EQ(after(DO_REPAIR), row.repaired);
    EXPECT_EQ(after(DO_RESET), READY);
  }
}

TEST(SkillActivityRegistry, KeepsManySkillsApartAlsoInCopiesAndSnapshots) {
  SkillActivityRegistry registry;
  SkillList skills;
  for (int i = 0; i < 700; ++i) {
    // Neighbours share a uqid: skills 0 and 1 are "u0", 2 and 3 are "u1". Every third skill is
    // iced, so the two of a pair often differ.
    skills.push_back(SkillOf{.UqId = "u" + std::to_string(i / 2)}.Create());
    registry.ForceResetActivity(*skills.back());
    if (i % 3 == 0) registry.Ice(*skills.back());
  }
  SkillActivityRegistry copy = registry, restored;
  // Happens after the copy was made. Had the copy shared its storage with the registry, its skills
  // would now be dead.
  for (const SkillPtr& skill : skills) registry.Kill(*skill);
  ReadSnapshot(WriteSnapshot(copy, {}), restored, {});
  for (const SkillActivityRegistry* kept : {&copy, &restored}) {
    for (int i = 0; i < 700; ++i) {
      ASSERT_EQ(kept->GetActivity(*skills[i]), i % 3 == 0 ? FROZEN : READY) << i;
      // For "u0" skill 0 is frozen and skill 1 is not, so the answer is no; for "u1" skill 3 is
      // frozen, so it is yes for both indexes.
      ASSERT_EQ(kept->IsFrozen(skills[i]->UqId()), (i | 1) % 3 == 0) << i;  // the second skill of the uqid
    }
  }
  EXPECT_EQ(restored.GetActivity(*SkillOf().Create()), UNKNOWN);
  EXPECT_FALSE(restored.IsFrozen("never seen"));
}

TEST(SkillActivityRegistry, LocksTheOtherHandCards) {
  const BattleCardList hand{MakeCard("a"), MakeCard("b"), MakeCard("c")};
  Action action(TraverseContext::DRAWING, 1, hand);
  // Fills the hand from the deck; before that there would be nothing to lock.
  action.Self.InitializeBackStage();
  SkillActivityRegistry registry;
  // A card that isn't in the hand locks nothing, rather than locking all cards.
  registry.LockBackStage(action.Self, MakeCard("not in the hand"));
  EXPECT_FALSE(registry.IsLockedBackStage(Region::BLACK));
  // The card is recognised although it is a clone, so it is not compared by its address. It stays
  // free while the other two are locked.
  registry.LockBackStage(action.Self, hand[1]->Clone());
  EXPECT_EQ(registry.GetLockCards(Region::BLACK), (BattleCardList{hand[0], hand[2]}));
  EXPECT_FALSE(registry.IsLockedBackStage(Region::WHITE));
  // No card means that the lock is lifted.
  registry.LockBackStage(action.Self, nullptr);
  EXPECT_FALSE(registry.IsLockedBackStage(Region::BLACK));
}

TEST(SkillLocationRegistry, GeneratedSkillsStandWhereTheirOriginStands) {
  SkillLocationRegistry registry;
  const std::string card = "3fa0_03_1203", other = "3fa0_11_77";
  // Lookups use newly made definitions, so only the uqid connects them with what was registered.
  auto at = [&](const std::string& uqId) { return registry.GetLocation(*SkillOf{.UqId = uqId}.Define()); };
  auto has = [&](const std::string& uqId) { return registry.HasLocation(*SkillOf{.UqId = uqId}.Define()); };
  registry.Register(*SkillOf{.UqId = card}.Define(), {1, 2});
  registry.Register(*SkillOf{.UqId = other}.Define(), {4, 4});
  EXPECT_EQ(at(card + "_comp0"), (Location{1, 2}));
  // The registered uqid must begin the one asked for, not the other way round: the shortened
  // "3fa0_03_12" finds nothing.
  EXPECT_EQ(at(card.substr(0, 10)), std::nullopt);
  EXPECT_EQ(at("smn7_23_by_" + card), std::nullopt);
  // HasLocation is more generous than GetLocation: it also finds the registered uqid further
  // inside the text, as in the name of a summoned card.
  EXPECT_TRUE(has("smn7_23_by_" + card));
  EXPECT_FALSE(has("3fa0_04_1203"));

  // The first that fits; short names too. An entry that is made again is the last one.
  registry.Register(*SkillOf{.UqId = card + "_comp0"}.Define(), {3, 3});
  // Entries are tried in the order they were made, so the card's {1, 2} is met before the exact
  // entry at {3, 3}.
  EXPECT_EQ(at(card + "_comp0"), (Location{1, 2}));
  registry.Register(*SkillOf{.UqId = card}.Define(), {5, 5});
  // Registering the card again moved its entry behind that of "_comp0", which is now met first.
  EXPECT_EQ(at(card + "_comp0"), (Location{3, 3}));
  registry.Register(*SkillOf{.UqId = "Z"}.Define(), {0, 1});
  EXPECT_EQ(at("Z_skill_Senki_Moon"), (Location{0, 1}));

  SkillLocationRegistry copy = registry;
  copy.UnRegister(Location{3, 3});
  copy.UnRegister(*SkillOf{.UqId = other}.Define());
  EXPECT_FALSE(copy.HasLocation(*SkillOf{.UqId = other}.Define()));
  // With the entry at {3, 3} gone, the search goes on to the card's own entry at {5, 5}. The
  // original registry still has both.
  EXPECT_EQ(copy.GetLocation(*SkillOf{.UqId = card + "_comp0"}.Define()), (Location{5, 5}));
  EXPECT_EQ(at(card + "_comp0"), (Location{3, 3}));
}

TEST(SkillLocationRegistry, CompositeCardsMoveWithTheirParts) {
  const auto composite = SkillOf{.UqId = "3fa0_01_5"}.Define();
  composite->IsComposite = true;
  const BattleCardPtr card = MakeCard("3fa0_01_5", composite);
  SkillLocationRegistry registry;
  registry.Register(*SkillOf{.UqId = "3fa0_01_5_comp0"}.Define(), {1, 1});
  registry.Register(*SkillOf{.UqId = "3fa0_01_5_comp1"}.Define(), {1, 1});
  // Moving the card must take along the entries of its parts, although the composite itself has
  // none.
  registry.Move(*card, {2, 2});
  EXPECT_TRUE(registry.IsLocationAt({2, 2}, *SkillOf{.UqId = "3fa0_01_5_comp1"}.Define()));
  EXPECT_FALSE(registry.HasLocation(*composite));  // only its parts ever stood there
}

TEST(SkillLocationRegistry, IceHoldsSkillsUntilItHasMelted) {
  Action action;
  SkillLocationRegistry& registry = action.Model.SkillLocationRegistry;
  ModelVisitor& visitor = *action.Visitor;
  const SkillPtr inIce = SkillOf{.UqId = "in ice"}.Create(), free = SkillOf{.UqId = "free"}.Create();
  for (const SkillPtr& skill : {inIce, free}) {
    // Freezing goes through the skills of the state machine, so a skill missing from this list
    // could not be reached.
    action.Machine().AllSkills.push_back(skill);
    visitor.ForceResetActivity(*skill);
  }
  registry.Register(*inIce, {1, 1});
  registry.Register(*free, {2, 2});

  registry.SetIce(visitor, action.Machine(), {1, 1}, Region::WHITE, 12);
  EXPECT_EQ(registry.GetIceTime({1, 1}, Region::WHITE), 12);
  // Ice is recorded twice, in the activity of the skill and at its location, and both must agree.
  EXPECT_TRUE(visitor.IsFrozen(*inIce) && registry.IsFrozen(*inIce));
  EXPECT_FALSE(visitor.IsFrozen(*free) || registry.IsFrozen(*free));
  // Drops the 12 turns, so the count starts anew; otherwise the two calls below would bring it to
  // 14.
  registry.RemoveIce({1, 1});
  registry.SetIce(visitor, action.Machine(), {1, 1}, Region::WHITE, 1);
  registry.SetIce(visitor, action.Machine(), {1, 1}, Region::WHITE, 1);  // adds up

  // Only turns of the side the ice belongs to count. BLACK changes nothing, WHITE's first turn
  // takes the time from 2 to 1, and its second melts the ice and returns the freed skill.
  EXPECT_TRUE(registry.ProcessIce(visitor, action.Machine(), Region::BLACK).empty());
  EXPECT_TRUE(registry.ProcessIce(visitor, action.Machine(), Region::WHITE).empty());
  EXPECT_EQ(UqIdsOf(registry.ProcessIce(visitor, action.Machine(), Region::WHITE)), std::vector<std::string>{"in ice"});
  EXPECT_TRUE(visitor.IsStarted(*inIce));
  EXPECT_TRUE(registry.GetAllIcedPiece().empty());
}

}  // namespace
}  // namespace game

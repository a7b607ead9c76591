/*
 * Checks how ReadSkill turns JSON into skill definitions and what those definitions derive for
 * themselves. The id and the slot (primary or combo) settle timing, defaults and renamed
 * parameters, and twins, alternating skills and wishes carry child skills that follow changes to
 * their parent. Further tests cover cloning, equality, the shared null definition and objects
 * attached from several threads. The skill group registry is reached through static calls, so its
 * entries are shared between tests and the ids used for it are kept distinct.
 */
#include "game/definitions/skills/skill_def.h"

#include <gtest/gtest.h>

#include <thread>

#include "engine/base/text.h"
#include "game/definitions/cards/card.h"
#include "game/definitions/skills/skill_builder.h"
#include "game/definitions/skills/skill_extension.h"
#include "game/definitions/skills/skill_group_ids.h"

namespace game {
namespace {

// Every skill read here has the unique id "u1", so tests see a changed id only where they override
// it.
std::shared_ptr<ISkillDef> Read(std::string_view json, bool isPrimary = true) {
  return ReadSkill(JsonNode::Parse(json), "u1", isPrimary, {});
}

std::string Timing(const ISkillDef& skill) {
  return Join(skill.InvokeTiming, ",");
}

TEST(SkillDef, ReadsItsIdAndTexts) {
  // Flags and numbers may come as text: "Y", "False" and "5" are all understood. Level 2 of 5 is
  // not the maximum.
  const auto skill = Read(R"({"id":"DMG_SC1_2","group_id":"DMG_X","name":"Strike","level":2,"max_level":"5",
      "keep":"Y","icon":"False","birth":"3D","die":"END","exec":"3D,5B","method":"RangeByCursed",
      "value":{"absl":400,"empty":""},"const":{"list":["RangeByCursed"]},"max_value":{"absl":900}})");
  EXPECT_EQ(skill->Effect, "Burn");
  EXPECT_EQ(skill->Type, SkillType::DAMAGE);
  EXPECT_TRUE(skill->Comboable);
  EXPECT_FALSE(skill->IsAura || skill->IsTrap || skill->IsMaxLevel());
  EXPECT_TRUE(skill->Keep);
  EXPECT_FALSE(skill->Icon);
  EXPECT_EQ(Timing(*skill), "3D,5B");
  // The old method name is replaced by the current one, also inside lists in "const". The
  // parameter without a value is left out of ParamStr.
  EXPECT_EQ(skill->Method, "RangeValueByCursedPieces");
  EXPECT_EQ(skill->ParamStr(), R"({"param":{"absl":"400"},"const":{"list":["RangeValueByCursedPieces"]}})");
  EXPECT_EQ(skill->MaxParam["max_value"]["absl"].Value(), "900");
  EXPECT_EQ(SkillGroupIdRegistry::ToSkillGroupID("DMG_SC1_2"), "DMG_X");
  EXPECT_EQ(skill->ToString("UIN1"), "u1 DMG_SC1_2 （Strike）");
  EXPECT_EQ(skill->ToString("I0I1I2"), "DMG DMG_SC DMG_SC1");

  const auto nothing = Read("{}");
  EXPECT_EQ(nothing->Id, "");
  EXPECT_EQ(nothing->Effect, "NONE");
  // Without an "exec" there is still one timing entry, so code may look at the first without
  // checking for an empty list.
  EXPECT_EQ(nothing->InvokeTiming.size(), 1);
}

// Construction fills in what the rest of the engine reads uniformly.
TEST(SkillDef, DerivesTimingAndParameters) {
  // Follows the path through the parameters one key at a time. Keys that do not exist read as an
  // empty value, which is how the cases state that something was not added.
  const auto check = [](std::string_view json, bool isPrimary, std::string_view timing, std::string_view path,
                        std::string_view value) {
    const auto skill = Read(json, isPrimary);
    EXPECT_EQ(Timing(*skill), timing) << json;
    JsonNode node = skill->Param;
    // Reads from a temporary copy, which lives until the assignment is done; otherwise node would
    // be overwritten while its own child is being copied.
    for (const std::string& key : Split(path, "/")) node = JsonNode(node)[key];
    EXPECT_EQ(node.Value(), value) << json << path;
  };
  // The given "9A" is ignored: this effect runs at 4D in the primary slot and at 4F as a combo.
  check(R"({"id":"BF_SC1","exec":"9A"})", true, "4D", "param", "");
  check(R"({"id":"BF_SC1","exec":"9A"})", false, "4F", "param", "");
  check(R"({"id":"BF_SC1","desc":"チャクラ：x"})", true, "", "param", "");
  // A "Flip" bounce moves the skill to 6L, while "Combo" on the next line keeps 3D and adds a
  // second timing.
  check(R"({"id":"BOC_S1","exec":"3D","die":"END","var":{"bounce":"Flip"}})", true, "6L", "var/bounce", "Flip");
  check(R"({"id":"TBBOC_S1","exec":"3D","var":{"bounce":"Combo"}})", true, "3D,4E#Bounce", "var/bounce", "Combo");
  // This option is worked out and overwrites the "x" in the data. The defaults for clock and
  // interest further down give way to what the data says.
  check(R"({"id":"EH_S1","var":{"skill":"CNV"},"const":{"convert_skill_option":"x"}})", true, "",
        "const/convert_skill_option", "only_convert_skill");
  check(R"({"id":"EH_S1"})", true, "", "const/convert_skill_option", "also_convert_skill");
  check(R"({"id":"DF_A1"})", true, "", "const/clock/type", "lifetime");
  check(R"({"id":"DF_A1","var":{"clock":{"type":"x"}}})", true, "", "const/clock/type", "");
  check(R"({"id":"PR_S1","method":"ByTotalDamaged"})", true, "", "const/interest", "Both");
  check(R"({"id":"PR_S1","method":"ByTotalDamaged","const":{"interest":"Atk"}})", true, "", "const/interest", "Atk");
  // A "ByTotalDamaged" key in "value" is renamed to "BySkillDamaged". In the next case "value" has
  // no such key, and the one in "var" becomes "ByPhysicalDamaged".
  check(R"({"id":"DMGPR_S1","value":{"per@ByTotalDamaged":5},"var":{"x@ByTotalDamaged":6}})", true, "",
        "param/per@BySkillDamaged", "5");
  check(R"({"id":"DMGPR_S1","value":{"per":5},"var":{"x@ByTotalDamaged":6}})", true, "", "var/x@ByPhysicalDamaged",
        "6");
  check(R"({"id":"SMN_S1"})", true, "", "param/summon", "SMN_S1@自分の分身");

  // The opponent's turn is widened to both turns with HPLess, but stays as it is with FlipCount.
  EXPECT_EQ(Read(R"({"id":"PR_S1","cond":"OpponentTurn&HPLess"})")->Condition, "BothTurn&HPLess");
  EXPECT_EQ(Read(R"({"id":"PR_S1","cond":"OpponentTurn&FlipCount"})")->Condition, "OpponentTurn&FlipCount");
  EXPECT_TRUE(Read(R"({"id":"DMG_S1","var":{"sacrifice_per":5,"consume_wedge":true}})")->HasSacrifice);
  EXPECT_TRUE(Read(R"({"id":"DMG_S1","var":{"consume_wedge":true}})")->IsWedgeConsumer);
}

TEST(SkillDef, TwinsHaveHalvesOfTheSlot) {
  const auto skill =
      Read(R"({"id":"ALT_SC1","desc":"[ディザイア]","exec":"3D","die":"END","value":{"alterna_type":"turn"},
      "skill_id1":{"id":"DMG_S1"},"skill_id2":{"id":"HL_S1"}})",
           false);
  const TwinSkillModel* twin = skill->AsTwin();
  ASSERT_TRUE(twin && twin->IsAlterna());
  // The cast relies on the IsAlterna check above, which is an ASSERT so that the test stops before
  // it.
  EXPECT_EQ(static_cast<const AlternaSkillModel*>(twin)->AlternaviveType, AlternaviveType::TURN);
  EXPECT_FALSE(twin->IsPrimary || twin->TwinChild_First->IsPrimary);
  EXPECT_EQ(Timing(*twin), "4E");
  EXPECT_EQ(twin->LifeTime_End, "5B");

  // Cloning is deep: the new id and region reach the copy's halves, while the original's halves
  // keep theirs.
  const auto copy = skill->Clone();
  copy->Override_UqId("u2");
  copy->SetRegion(Region::WHITE);
  EXPECT_EQ(copy->AsTwin()->TwinChild_Second->UqId, "u2");
  EXPECT_EQ(copy->AsTwin()->TwinChild_Second->Region, Region::WHITE);
  EXPECT_EQ(twin->TwinChild_Second->UqId, "u1");
  EXPECT_EQ(twin->TwinChild_Second->Region, Region::UNKNOWN);
}

TEST(SkillDef, WishesFollowTheirSkill) {
  const auto skill =
      Read(R"({"id":"DMG_S1","name":"Hope","desc":"a [ディザイア]","wish":{"id":"HL_S1","name":"x"}})", false);
  ASSERT_TRUE(skill->AsDesire());
  // The wish takes the name of its skill over its own "x", and it is primary even though the outer
  // skill was read as a combo.
  EXPECT_EQ(skill->AsDesire()->DesireChild->Name, "Hope");
  EXPECT_TRUE(skill->AsDesire()->DesireChild->IsPrimary);
  skill->Override_UqId("u2");
  EXPECT_EQ(skill->AsDesire()->DesireChild->UqId, "u2_desirechild");
  EXPECT_FALSE(Read(R"({"id":"DMG_S1","desc":"a\n[ディザイア]"})")->AsDesire());
}

// One shared object stands for every missing skill. Clone therefore returns the same object and
// the setters do nothing, since a change would show up wherever it is used.
TEST(SkillDef, TheNullDefinitionNeverChanges) {
  const auto null = ReadSkill(nullptr, "u1", true, {});
  EXPECT_EQ(null, NullSkillDef::Instance());
  EXPECT_EQ(null->Clone(), null);
  null->Override_UqId("u2");
  null->SetRegion(Region::BLACK);
  EXPECT_EQ(null->UqId, "NullSkillDef");
  EXPECT_EQ(null->Region, Region::UNKNOWN);
  EXPECT_EQ(null->ToString("UIN"), "NullSkill");
}

TEST(SkillDef, EqualsCopiesOfTheSameSlot) {
  // The two differ in their slot alone, and that is enough to make them unequal.
  const auto skill = Read(R"({"id":"DMG_S1"})"), combo = Read(R"({"id":"DMG_S1"})", false);
  EXPECT_TRUE(*skill == *skill->Clone());
  EXPECT_FALSE(*skill == *combo);
}

TEST(SkillDef, GeneratedSkillsAreTheirOwnGroup) {
  const JsonNode param = JsonNode::Object({{"sacrifice_absl", 5}});
  const auto skill =
      CreateGeneratedSkill({.UqId = "u1_comp0", .Id = "BF_SC9_2", .Exec = "3D", .IsAura = true, .Param = param});
  // The given 3D does not survive: like other skills with this effect, the combo runs at 4F. The
  // sacrifice flag comes from the parameter name.
  EXPECT_EQ(Timing(*skill), "4F");
  EXPECT_TRUE(skill->IsAura && skill->HasSacrifice && skill->Comboable);
  EXPECT_FALSE(skill->Param.Has("var"));
  // Generated ids are not shortened; the whole id, including "_2", is the group.
  EXPECT_EQ(SkillGroupIdRegistry::ToSkillGroupID("BF_SC9_2"), "BF_SC9_2");
}

TEST(SkillDef, TellsWhatAnExtensionRaises) {
  using SkillExtendUtils::GetExtentionInfo;
  const auto skill = Read(R"({"id":"SLU_S1","value":{"per":25},"var":{"target_tribe":"god"}})");
  // Percent becomes a fraction, 25 to 0.25, which a float holds exactly.
  EXPECT_EQ(GetExtentionInfo(*skill).Value, 0.25f);
  EXPECT_EQ(GetExtentionInfo(*skill).Tribe, Tribe::GOD);
  EXPECT_EQ(GetExtentionInfo(*skill).Target, ExtentionTarget::SKILL);
  // Parameters without a tribe mean all tribes; with no "var" at all the tribe is unknown.
  EXPECT_EQ(GetExtentionInfo(*Read(R"({"id":"SLU_C1","var":{"x":1}})")).Tribe, Tribe::ALL);
  EXPECT_EQ(GetExtentionInfo(*Read(R"({"id":"SLU_C1"})")).Tribe, Tribe::UNKNOWN);
  EXPECT_FALSE(GetExtentionInfo(*Read(R"({"id":"DMG_S1"})")).IsAvarable);
}

// A restored battle has definitions that this run of the program has not built.
TEST(SkillGroupIds, AreRecoveredForAllThatCardsCanBringIntoPlay) {
  // Registers each id under a wrong group first, so the test passes only if Recovery overwrites
  // the entry.
  const auto named = [](std::string_view id) {
    auto skill = std::make_shared<ImmutableSkillModel>();
    skill->Id = id;
    SkillGroupIdRegistry::Register(id, "of the master");
    return skill;
  };
  const auto twin = std::make_shared<TwinSkillModel>();
  twin->Id = "TWN_S8_1";
  twin->TwinChild_First = named("DMG_S8_1");
  twin->TwinChild_Second = named("HL_S8_1");
  const auto summoned = std::make_shared<BattleCard>();
  summoned->Skill_Primary = named("PS_S8_1");
  const auto summon = named("SMN_S8_1");
  summon->Summon = summoned;
  // Marks the skill as one for which Recovery asks the callback; that is how TB_S8_1 is reached.
  summon->IsComposite = true;
  BattleCard card;
  card.Skill_Primary = twin;
  card.Skill_Secondary = summon;

  const ICard* cards[] = {&card};
  SkillGroupIdRegistry::Recovery(
      cards, [&](const ISkillDef&) { return std::vector<std::shared_ptr<const ISkillDef>>{named("TB_S8_1")}; });
  // Each id stands for one route: the twin itself, its halves, the summoned card's skill, the
  // summoning skill and the composite's part. The expected group is the id without its level.
  for (std::string id : {"TWN_S8", "DMG_S8", "HL_S8", "PS_S8", "SMN_S8", "TB_S8"})
    EXPECT_EQ(SkillGroupIdRegistry::ToSkillGroupID(id + "_1"), id);
}

TEST(SkillDef, KeepsTheFirstThingAttached) {
  const auto skill = Read("{}");
  EXPECT_EQ(skill->Elements.Get<int>(), nullptr);
  // One slot for each thread, so the threads write without sharing an element.
  std::vector<const int*> seen(4);
  {
    // The threads join when this vector is destroyed at the end of the block, which must happen
    // before "seen" is read.
    std::vector<std::jthread> threads;
    for (int i = 0; i < 4; ++i)
      threads.emplace_back([&, i] { seen[i] = &skill->Elements.Attach(std::make_shared<const int>(i)); });
  }
  // Whichever thread comes first wins, and the others get that same object back. A clone starts
  // with nothing attached.
  for (const int* value : seen) EXPECT_EQ(value, skill->Elements.Get<int>());
  EXPECT_EQ(skill->Clone()->Elements.Get<int>(), nullptr);
}

}  // namespace
}  // namespace game

/*
 * Turns textual skill definitions into skills and checks what comes out. Define fills a definition
 * from a few texts and a JSON parameter, SkillFactory::Create builds the skill from it, and Names
 * prints the condition or value method that resulted, so that parsing is compared as plain text.
 * Definitions that can't be built must throw a message naming the failing part and leave one crash
 * report, a list that outlives a single attempt and so is cleared before each one. The later tests
 * follow what skills of one definition share and what clock definitions derive from the definition
 * they wrap.
 */
#include "game/battle/skills/skill_factory.h"

#include <gtest/gtest.h>

#include "game/base/crash_report.h"
#include "game/battle/skills/clock_skill_def.h"
#include "game/battle/skills/pickers.h"
#include "game/battle/skills/skill.h"
#include "game/battle/skills/skill_utils.h"
#include "game/battle/skills/value_methods.h"
#include "game/definitions/skills/skill_builder.h"

namespace game {
namespace {

// The defaults form a definition that can be built, so a test names just the text it is about.
// Designated initializers must follow the order of these members, so moving one breaks the
// callers.
struct Texts {
  std::string Effect = "DMG_S1";
  std::string Method = "NullCalcMethod";
  std::string Condition = "DefaultCondition";
  std::string Condition_Start{};
};

// The JSON is split into its "param", "var" and "const" sections, so keys have to stand inside one
// of these and not at the top level. The uqid is "u1" for each definition made here.
std::shared_ptr<ISkillDef> Define(Texts texts, std::string_view param = "{}") {
  GeneratedSkill skill;
  skill.UqId = "u1";
  skill.Id = texts.Effect;
  skill.LifeTime_Begin = "3D";
  skill.LifeTime_End = "END";
  skill.Exec = "5F";
  skill.Method = texts.Method;
  skill.Condition = texts.Condition;
  skill.Condition_Start = texts.Condition_Start;
  skill.IsPrimary = true;
  const JsonNode sections = JsonNode::Parse(param);
  skill.Param = sections["param"];
  skill.Var = sections["var"];
  skill.Const = sections["const"];
  return CreateGeneratedSkill(std::move(skill));
}

// Prints one level only: a group inside a group would appear by its bare name. Each child is
// followed by a blank, the last one too, hence "AndCondGroup(OpponentTurn FlipCount )" in the
// expectations.
std::string Names(const SkillElement& element) {
  std::string text(element.Name());
  auto add = [&](const auto& children) {
    text += '(';
    for (const auto& child : children) text.append(child->Name()).append(1, ' ');
    text += ')';
  };
  if (auto group = dynamic_cast<const ConditionGroup*>(&element)) add(group->Children());
  if (auto group = dynamic_cast<const CalcMethodGroup*>(&element)) add(group->Children());
  return text;
}

TEST(SkillFactory, ReadsTheOperatorsOfTexts) {
  const std::pair<std::string_view, std::string_view> conditions[] = {
      {"", "DefaultCondition"},
      {"OpponentTurn", "OpponentTurn"},
      {"OpponentTurn&FlipCount", "AndCondGroup(OpponentTurn FlipCount )"},
      {"BothTurn|IsLeader", "OrCondGroup(BothTurn IsLeader )"},
      {"A#B", "NullCondition"},
  };
  for (auto& [text, names] : conditions) {
    const SkillPtr skill = SkillFactory::Create(Define({.Condition = std::string(text)}, R"({"var":{"flip":2}})"));
    EXPECT_EQ(Names(*skill->Condition()), names) << text;
    // Compares the objects, not their names: an empty Condition_Start reuses the very condition
    // built from Condition.
    EXPECT_EQ(skill->Condition_Start(), skill->Condition()) << text;
  }

  // Each operator makes its own kind of group. In a pipe, "amount" between the arrows does not
  // become a child. "AlwaysOne>>>>Percent" splits into AlwaysOne, an empty text and Percent, and
  // only AlwaysOne arrives in the group.
  const std::pair<std::string_view, std::string_view> methods[] = {
      {"Percent", "Percent"},
      {"Percent#Damage", "NullCalcMethod"},
      {"BackStagePicker,DefaultCalcMethod", "IndependentCalcMethodGroup(BackStagePicker DefaultCalcMethod )"},
      {"ByFlip+Percent", "PlusCalcMethodGroup(ByFlip Percent )"},
      {"ByFlip*Percent", "MultiCalcMethodGroup(ByFlip Percent )"},
      {"ByFlip^Percent", "PowerCalcMethodGroup(ByFlip Percent )"},
      {"ByOddEvenPieces>>amount>>Whisper", "PipeCalcMethodGroup(ByOddEvenPieces Whisper )"},
      {"AlwaysOne>>>>Percent", "PipeCalcMethodGroup(AlwaysOne )"},
  };
  for (auto& [text, names] : methods) {
    const SkillPtr skill = SkillFactory::Create(Define({.Method = std::string(text)}, R"({"param":{"absl":3}})"));
    EXPECT_EQ(Names(*skill->Method()), names) << text;
  }
}

TEST(SkillFactory, KnowsEveryElementByName) {
  const std::string conditions =
      "ATKByTribe ATKDMGGreater AlwaysFails AlwaysSuccess AroundTribe BackstageLink BoardLink BothTurn "
      "BurningChara ComboInvokeCount CountSkillOnBoard CountSkillOwnerOnBoard CountWedge DMGLesser "
      "DMGPerMaxHP DeckLink DeckSkillLink DefaultCondition EffectAtPreviousTurn EffectOnWave ExFlipCount "
      "ExactlyFlipCount FireWallDMGGreater FlipCount FlippedChara FlippedSelf FlippedSelfMock HPLess "
      "HasAura HasBarrier HasCursed HasMana HasSkillOnBoard HasTribe IcedSkillCount IsCursed IsLeader "
      "IsLeaderThenAlwaysSuccess IsNotFullHP LeaderSkill NullCondition OpponentTurn PiecesGreater "
      "PiecesLess PlacedCell PlacedCorner PlacedCornerCount PlacedCursedPiece PlacedSkill PlacedTribe "
      "PoisonDMGGreater SkillDMGGreater TargetTurn ThunderboltDMGGreater TotalPiecesCount TrapCount "
      "TribeCount TribeCountIgnoreRegion TribeMixCount ";
  const std::string methods =
      "AdvancedBoardPiecePicker AdvancedPiecePicker AlwaysOne BackStagePicker BurstValue ByAccumulatedDmg "
      "ByAvoidedTrapCount ByBurningChara ByChargedValue ByEffect ByEffectAtPreviousTurn ByFlip "
      "ByHPBeforeATK ByManaComsumeCount ByManaCount ByOddEvenPieces ByPhysicalDamaged ByPiecesOnBoard "
      "ByPoisonDamaged ByRepairedTrapCount BySacrifice BySkillDamaged BySkillOwnerSacrifice ByStandardATK "
      "ByTotalDamaged ByTotalHP ByTotalPieces ByTrapCount ByWedgeConsumption ByWedgeCount "
      "ByWedgeCountAtTurn ChooseByATK Clamp CursePicker CursedPieceCount CursedPiecePicker DCM "
      "DefaultCalcMethod EmptyCellPicker FetchSkills FetchTraps GrowingByTurn HPDiff MathFunction "
      "MockCalcMethod MultipleBackstagePicker Multiplier NullCalcMethod OddEvenCellPicker Percent "
      "PercentDown PercentUp PiecePicker RangeValueByCursedPieces RangeValueByHPDiff "
      "RangeValueByTotalPieces SengekiMethod ShiftCurseBackStagePicker SkillTypeDictionary SpecificPicker "
      "Subtraction ToggleBackStagePicker ToggleValue WedgeWhisper Whisper ";
  const JsonNode param = JsonNode::Parse(R"({"param":{"absl":3},"var":{"flip":2}})");
  // The list is pieced together from literals that end in a blank, so without Trim the blank at
  // the very end could yield an empty name. A new element has to be added to its list by hand to
  // be covered.
  for (const std::string& name : Split(Trim(conditions), " "))
    EXPECT_EQ(SkillFactory::Condition(name, param)->Name(), name);
  for (const std::string& name : Split(Trim(methods), " ")) EXPECT_EQ(SkillFactory::Method(name, param)->Name(), name);
}

TEST(SkillFactory, NamesTheDefinitionThatItCannotBuild) {
  // Blanks around an operator and a mixture of & and | are refused. DefaultCalcMethod fails here
  // because Define passes "{}", while the same name was built above with "absl" 3. The effect's
  // message shows Masochistic after the slash, where the others show the text that failed.
  const std::pair<Texts, std::string_view> broken[] = {
      {{.Condition = "OpponentTurn & BothTurn"},
       "the condition of 【DMG_S1/OpponentTurn & BothTurn】 can't instantiate."},
      {{.Condition = "OpponentTurn&IsLeader|BothTurn"},
       "the condition of 【DMG_S1/OpponentTurn&IsLeader|BothTurn】 can't instantiate."},
      {{.Condition_Start = "Nobody"}, "the condition_start of 【DMG_S1/Nobody】 can't instantiate."},
      {{.Method = ""}, "the method of 【DMG_S1/】 can't instantiate."},
      {{.Method = "Percent,Percent"}, "the method of 【DMG_S1/Percent,Percent】 can't instantiate."},
      {{.Method = "DefaultCalcMethod"}, "the method of 【DMG_S1/DefaultCalcMethod】 can't instantiate."},
      {{.Effect = "MZ_S1"}, "the effect of 【MZ_S1/Masochistic】 can't instantiate."},
  };
  for (auto& [texts, message] : broken) {
    // Without this the reports of earlier rows would add up, and the count of one below would fail
    // from the second row on.
    ClearCrashReports();
    try {
      SkillFactory::Create(Define(texts));
      ADD_FAILURE() << message;
    } catch (const std::exception& error) {
      // The message is a string_view, so the characters are compared and not the pointers.
      EXPECT_EQ(error.what(), message);
    }
    EXPECT_EQ(CrashReports().size(), 1) << message;
  }
}

TEST(SkillFactory, GivesNoSkillForNoDefinition) {
  auto sleeping = Define({.Method = "Nobody"});
  // Level 0 is enough to get the shared null skill, even with a method text that names no element
  // listed above. A null pointer, by contrast, is an error of the caller and throws.
  sleeping->Level = 0;
  EXPECT_EQ(SkillFactory::Create(sleeping), SkillFactory::CreateNullSkill());
  EXPECT_EQ(SkillFactory::Create(NullSkillDef::Instance()), SkillFactory::CreateNullSkill());
  EXPECT_THROW(SkillFactory::Create(nullptr), std::invalid_argument);
}

TEST(SkillFactory, SkillsOfOneDefinitionShareElementsButNotIdentity) {
  const auto definition = Define({.Method = "Percent"});
  const SkillPtr first = SkillFactory::Create(definition), second = SkillFactory::Create(definition);
  const SkillPtr clone = first->Clone();
  EXPECT_EQ(first->Method(), second->Method());
  // Equality of skills is identity, so neither a second skill of the definition nor a clone equals
  // the first. SkillComparer is the looser test that takes the two skills of one definition for
  // the same.
  EXPECT_FALSE(*first == *second || *first == *clone);
  EXPECT_TRUE(SkillComparer()(*first, *second));
  // The override must replace the clone's own pointer and not alter the condition, because that
  // object may be shared with the original.
  clone->OverrideCondition(SkillFactory::Condition("AlwaysFails"));
  EXPECT_EQ(first->Condition()->Name(), "DefaultCondition");
}

Decimal PercentOf(std::string_view param) {
  return SkillFactory::Method("ByTotalHP", JsonNode::Parse(param))->Value();
}

// "per@ByTotalHP" is that method's own "per", if it stands behind it.
TEST(SkillFactory, ParametersCanBeForOneElement) {
  // The later of two fitting keys wins: 10 and then 20 gives 1 + 20/100 = 1.2, the reverse order
  // gives 1.1. The JSON nodes therefore have to keep their keys in the order of the text. A key
  // for another element, as "per@Percent", is passed over.
  EXPECT_EQ(PercentOf(R"({"param":{"per":10,"per@ByTotalHP":20}})"), 1.2_d);
  EXPECT_EQ(PercentOf(R"({"param":{"per@ByTotalHP":20,"per":10}})"), 1.1_d);
  EXPECT_EQ(PercentOf(R"({"param":{"per":10,"per@Percent":20}})"), 1.1_d);
  EXPECT_EQ(PercentOf(R"({"const":{"per@ByTotalHP":20}})"), 2);
}

TEST(SkillFactory, WatchersFireClocksAndShareTheValueMethod) {
  // The two halves of this condition part ways: the watcher keeps OpponentTurn, and the wedge
  // consumer keeps PlacedCorner. The watcher wraps the bomb, which wraps the definition.
  const auto definition = Define({.Effect = "DBF_S1", .Method = "Percent", .Condition = "PlacedCorner&OpponentTurn"});
  const auto bomb = std::make_shared<const ClockBombDef>(definition);
  const auto watcher = std::make_shared<const ClockBombWatcherDef>(bomb);
  const auto consumer = std::make_shared<const WedgeConsumerDef>(definition);
  const SkillPtr bombSkill = SkillFactory::Create(bomb), watcherSkill = SkillFactory::Create(watcher);
  EXPECT_EQ(bombSkill->Effect(), SkillFactory::Create(definition)->Effect());
  // The watcher has an effect of its own but the bomb's value method, so both work with one and
  // the same object for the value.
  EXPECT_EQ(watcherSkill->Method(), bombSkill->Method());
  EXPECT_NE(watcherSkill->Effect(), bombSkill->Effect());
  EXPECT_EQ(watcher->Id, "DBF_S1_bomb_watcher");
  EXPECT_EQ(watcher->UqId, "u1");
  EXPECT_EQ(watcher->Condition, "OpponentTurn");
  EXPECT_EQ(consumer->Condition, "PlacedCorner");
  EXPECT_TRUE(SkillUtils::IsClockWatcher(*watcherSkill));
  EXPECT_EQ(SkillUtils::GetClockSkillType(*watcher), ClockType::CLOCKBOMB);

  // A renamed or changed copy is so down to its origin.
  const auto copy = bomb->Clone();
  // The override passes through the wrapper to OriginDef. Clone must copy that origin as well, or
  // the definition the bomb was made from would be renamed too.
  copy->Override_UqId("u2");
  EXPECT_EQ(static_cast<const ClockBombDef&>(*copy).OriginDef->UqId, "u2");
  EXPECT_EQ(definition->UqId, "u1");
}

}  // namespace
}  // namespace game

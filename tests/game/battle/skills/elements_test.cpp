// Conditions, value methods and pickers, asked in the middle of a placement (placement.h): the player has flipped one
// piece, both sides had three before, and both have lost 300 of 8000 HP.
#include <gtest/gtest.h>

#include "engine/base/crash_report.h"
#include "engine/base/snapshot.h"
#include "game/battle/damage/damage_registry.h"
#include "game/battle/damage/dmg_type.h"
#include "game/battle/effects/skill_effect.h"
#include "game/battle/skills/anti_damage_interest.h"
#include "game/battle/skills/pickers.h"
#include "game/battle/skills/seeded_order.h"
#include "tests/game/battle/skills/placement.h"

namespace game {
namespace {

// Each row is asked twice, for a skill of BLACK, who is placing, and for one of WHITE. All rows
// share one placement, so asking must not change it.
TEST(Conditions, AnswerForBothSides) {
  Placement placement;
  // The threshold is included: ATKDMGGreater holds for 300 and not for 301. No skill damage is
  // registered, so SkillDMGGreater fails even for 1.
  placement.mVisitor.RegisterATK(300);
  constexpr bool Yes = true, No = false;
  // The numbers follow from the placement. HP is 7700 of 8000, or 96.25 percent, so HPLess holds
  // for 97 and not for 96. The player has 3 + 1 placed + 1 flipped = 5 pieces and the other side 3
  // - 1 = 2, so a piece_cond of 3 holds for the player alone.
  const struct {
    // Parts joined by & must all hold, by | at least one. FlipCount alone fails for the other side
    // and needs BothTurn to hold there, while ExFlipCount answers for both sides by itself.
    std::string text;
    std::string_view param;
    bool own;    // for a skill of the side that places
    bool other;  // for a skill of the other side
  } cases[] = {
      {"DefaultCondition", "{}", Yes, No},
      {"OpponentTurn", "{}", No, Yes},
      {"BothTurn", "{}", Yes, Yes},
      {"TargetTurn", R"({"const":{"turn_cond":"ENEMY"}})", No, Yes},
      {"FlipCount", R"({"var":{"flip":1}})", Yes, No},
      {"BothTurn&FlipCount", R"({"var":{"flip":1}})", Yes, Yes},
      {"BothTurn&FlipCount", R"({"var":{"flip":2}})", No, No},
      {"OpponentTurn|ExactlyFlipCount", R"({"var":{"flip":2}})", No, Yes},
      {"ExFlipCount", R"({"var":{"flip_cond":1}})", Yes, Yes},
      {"BothTurn&PlacedCell", R"({"var":{"pic_pattern":"top"}})", Yes, Yes},
      {"BothTurn&PlacedCell", R"({"var":{"pic_pattern":"RIGHT"}})", No, No},
      {"TotalPiecesCount", R"({"var":{"target":"SELF","piece_cond":3}})", Yes, No},
      {"PiecesGreater", "{}", No, No},
      {"PlacedTribe", R"({"var":{"tribe":"god"}})", Yes, Yes},
      {"TribeCountIgnoreRegion", R"({"var":{"tribe_cond":"GOD","target_cond":"SELF","piece":1}})", No, Yes},
      {"TribeCountIgnoreRegion", R"({"var":{"tribe_cond":"GOD","target_cond":"BOTH","piece":1}})", Yes, Yes},
      {"BackstageLink", R"({"var":{"tribe_cond":"DEMON","target_cond":"SELF","piece":2,"ignore_region":true}})", Yes,
       No},
      {"DeckLink", R"({"var":{"target_cond":"SELF","piece":"deck_capacity","ignore_region":true}})", Yes, Yes},
      {"HPLess", R"({"param":{"per":97}})", Yes, No},
      {"BothTurn&HPLess", R"({"param":{"per":96}})", No, No},
      {"ATKDMGGreater", R"({"param":{"absl_cond":300}})", Yes, Yes},
      {"ATKDMGGreater", R"({"param":{"absl_cond":301}})", No, No},
      {"SkillDMGGreater", R"({"param":{"absl_cond":1}})", No, No},
      {"EffectAtPreviousTurn", R"({"var":{"previous_turn_dmg_type":"atk","previous_turn_dmg_value":300}})", Yes, Yes},
      {"EffectAtPreviousTurn", R"({"var":{"previous_turn_dmg_type":"poison"}})", No, No},
      {"CountSkillOwnerOnBoard", R"({"var":{"skill":"COUNTER","target":"SELF"}})", Yes, No},
      {"HasSkillOnBoard", R"({"var":{"skill":"CTR","target":"SELF"}})", Yes, No},
      {"HasMana", "{}", Yes, Yes},
      {"HasCursed", R"({"var":{"target_cond":"BOTH"}})", Yes, Yes},
      {"HasBarrier|CountWedge|TrapCount|IsCursed|IsLeader|ComboInvokeCount", "{}", No, No},
  };
  for (const auto& [text, param, own, other] : cases) {
    for (const Region region : {Region::BLACK, Region::WHITE}) {
      // Only the condition matters here; NullCalcMethod fills the place of the value.
      const SkillPtr skill = Placement::SkillOf(region, text, "NullCalcMethod", param);
      EXPECT_EQ(skill->CanInvoke(placement.mVisitor, placement.routing), region == Region::BLACK ? own : other)
          << text << param << EnumName(region);
    }
  }
}

TEST(ValueMethods, AnswerTheFormsThatTheyKnow) {
  Placement placement;
  ModelVisitor& mVisitor = placement.mVisitor;
  mVisitor.RegisterATK(300);
  // ByHPBeforeATK takes 25 percent of 7700 = 1925, HPDiff 500 * 300 / 8000 = 18.75, and
  // RangeValueByHPDiff 1 + (3 - 1) * 300 / 8000 = 1.075.
  const struct {
    // An operator combines two results, and >> hands the left one to the method on the right: 5
    // pieces times 50 give 250, and Clamp cuts 5 to 3. Whisper starts at its minimum: 50 + 100 * 5
    // = 550, while 200 + 500 is cut to 600.
    std::string text;
    std::string_view param;
    Decimal forAction;
    // Several methods answer 0 in this form, and the rest of the text still works with it: 2 * 0 =
    // 0, and Clamp lifts 0 to 1.
    Decimal forSkill;
  } cases[] = {
      {"DefaultCalcMethod", R"({"param":{"per":15}})", 0.15_d, 0.15_d},
      {"DCM", R"({"param":[{"mlt":2},{"absl":40}]})", 40, 40},
      {"ByTotalHP", R"({"param":{"per":10}})", 8800, 8800},
      {"ByHPBeforeATK", R"({"param":{"per":25}})", 1925, 0},
      {"HPDiff", R"({"param":{"absl":500},"var":{"target":"SELF"}})", 18.75_d, 18.75_d},
      {"ByPhysicalDamaged", R"({"param":{"per":50}})", 150, 150},
      {"ByEffect", R"({"param":{"per":50},"const":{"interest":"Atk"}})", 0, 150},
      {"ByEffectAtPreviousTurn", R"({"param":{"per":50},"var":{"previous_turn_dmg_type":"atk"}})", 150, 150},
      {"ByFlip", R"({"param":{"absl":50}})", 50, 50},
      {"ByPiecesOnBoard", "{}", 5, 0},
      {"ByPiecesOnBoard", R"({"var":{"target":"ENEMY","count_phase":"TURN_START"}})", 3, 0},
      {"ByPiecesOnBoard", R"({"var":{"tribe":"DRAGON","onlyCountChara":true}})", 1, 0},
      {"ByTotalPieces", R"({"var":{"target":"both"}})", 7, 0},
      {"Whisper", R"({"param":{"coefficient":100,"calc_min":50,"calc_max":600}})", 550, 550},
      {"Whisper", R"({"param":{"coefficient":100,"calc_min":200,"calc_max":600}})", 600, 600},
      {"RangeValueByTotalPieces", R"({"param":{"mlt_min":1,"mlt_max":2}})", 1.9375_d, 0},
      {"RangeValueByHPDiff", R"({"param":{"mlt_min":1,"mlt_max":3}})", 1.075_d, 1.075_d},
      {"ByWedgeConsumption", R"({"param":{"wedge_max":3,"per_min":100,"per_max":200}})", 0, 100},
      {"ByChargedValue", "{}", 1, 1},
      {"PercentUp", R"({"param":{"per":20}})", 1.2_d, 0},
      {"PercentDown", R"({"param":{"per":30}})", 0.7_d, 0.7_d},
      {"ToggleValue", R"({"param":{"mlt_toggle_on":2,"mlt_toggle_off":3},"var":{"toggle_by":"OpponentTurn"}})", 0, 3},
      {"ByFlip+AlwaysOne", R"({"param":{"absl":50}})", 51, 50},
      {"ByFlip*ByPiecesOnBoard", R"({"param":{"absl":2}})", 10, 0},
      {"ByPiecesOnBoard>>a>>Multiplier", R"({"param":{"b":50}})", 250, 0},
      {"ByPiecesOnBoard>>c>>Clamp", R"({"param":{"min":1,"max":3}})", 3, 1},
      {"ByPiecesOnBoard>>nothing>>AlwaysOne", "{}", 1, 0},
      // Turn 3 belongs to the left half: two pieces from before and the new one.
      {"ByOddEvenPieces>>amount>>Whisper", R"({"param":{"coefficient":10},"const":{"odd_even":"RIGHT_LEFT"}})", 0, 30},
  };
  for (const auto& [text, param, forAction, forSkill] : cases) {
    const SkillPtr skill = Placement::SkillOf(Region::BLACK, "", text, param);
    EXPECT_EQ(skill->Method()->Value(mVisitor), forAction) << text << param;
    EXPECT_EQ(skill->Method()->Value(mVisitor, *skill), forSkill) << text << param;
  }

  // 5 pieces to the power of 1 flip * 2 give 25. The form for a skill throws here, where + and *
  // give a number.
  const SkillPtr power = Placement::SkillOf(Region::BLACK, "", "ByPiecesOnBoard^ByFlip", R"({"param":{"absl":2}})");
  EXPECT_EQ(power->Method()->Value(mVisitor), 25);
  EXPECT_THROW(power->Method()->Value(mVisitor, *power), std::logic_error);
}

// All three forms, two for cells and one for cards, are called for each row and run together into
// one text. A form that does not apply must therefore give an empty list and not throw.
TEST(Pickers, ChooseCellsAndCards) {
  Placement placement;
  const SkillList& all = placement.battle.Game.TStateMachine().AllSkills;
  const struct {
    std::string text;
    // Fields narrow the choice together: bsindex_fx 3 gives p04, a DEMON, so adding the tribe GOD
    // leaves nothing.
    std::string_view param;
    // Order counts. Without target_fx, BackStagePicker takes the enemy's hand.
    std::string_view chosen;
  } cases[] = {
      {"PiecePicker", R"({"var":{"pick":"BOARD","piece_type":"CHARA","piece_long":-1}})", "[0,1][2,1]"},
      {"PiecePicker", R"({"var":{"pick":"FLIP","piece_type":"CHARA","piece_long":-1,"target":"ENEMY"}})", ""},
      {"PiecePicker",
       R"({"var":{"pick":"FLIP","piece_type":"CHARA","piece_long":-1,"target":"ENEMY","count_phase":"TURN_START"}})",
       "[1,1]"},
      {"PiecePicker", R"({"var":{"pick":"BOARD","piece_type":"ANY"}})", ""},
      {"AdvancedPiecePicker", R"({"var":{"pick2":"BLANK","is_reverse_target":true}})", "[3,2][2,3] [2,2][3,3]"},
      {"AdvancedPiecePicker", R"({"var":{"pick2":"CLOCK_SKILL_CHARA"}})", "[2,1] [2,1]"},
      {"AdvancedBoardPiecePicker", R"({"var":{"pick2":"CHARA"}})", "[2,1][0,1]"},
      {"BackStagePicker", "{}", "e02 e03 e04 "},
      {"BackStagePicker", R"({"var":{"target_fx":"SELF","tribe_fx":"DEMON"}})", "p02 p04 "},
      {"BackStagePicker", R"({"var":{"target_fx":"SELF","bsindex_fx":3}})", "p04 "},
      {"BackStagePicker", R"({"var":{"target_fx":"SELF","bsindex_fx":3,"tribe_fx":"GOD"}})", ""},
      {"BackStagePicker", R"({"var":{"atk_minmax_fx":"MAX"}})", "e02 "},
      {"MultipleBackstagePicker", R"({"var":{"bsindex_fx":0}})", "e02 e02 "},
      {"CursedPiecePicker", R"({"var":{"target_fx":"ENEMY","cursedPickMode":"UNCURSED","piece_long2":-1}})",
       "e02 e03 e04 "},
  };
  for (const auto& [text, param, chosen] : cases) {
    const SkillPtr skill = Placement::SkillOf(Region::BLACK, "", text, param);
    const CalcMethod& picker = *skill->Method();
    std::string result;  // of both forms for cells, with a blank between them
    for (auto* cell : picker.Cells(placement.mVisitor, *skill, {})) result += cell->Location().ToString();
    // The two cell forms give different cells for BLANK, so the text has to show where the second
    // begins.
    if (text == "AdvancedPiecePicker") result += ' ';
    for (auto* cell : picker.Cells(placement.mVisitor, *skill, all, {})) result += cell->Location().ToString();
    for (auto& card : picker.Cards(placement.mVisitor, *skill, {})) result += card->UqId + " ";
    EXPECT_EQ(result, chosen) << text << param;
  }

  const SkillPtr moved = Placement::SkillOf(Region::BLACK, "", "NullCalcMethod", "{}");
  // Five are wanted from a hand of three, so the picker starts over and the fourth card is the
  // first again. The cards are compared only with each other, which leaves their order open.
  const BattleCardList cards =
      MakeShiftCurseBackStagePicker(SkillTarget::ENEMY, 5, -1, MinOrMax::NONE)->Cards(placement.mVisitor, *moved, {});
  ASSERT_EQ(cards.size(), 5);
  EXPECT_TRUE(cards[0] == cards[3] && cards[1] == cards[4] && cards[0] != cards[1] && cards[1] != cards[2]);
}

// However few are wanted, every candidate draws a number.
TEST(Pickers, ChanceIsTheSameForEveryAmount) {
  const std::vector<int> candidates = {1, 2, 3, 4, 5, 6, 7, 8, 9};
  const std::vector<int> all = ChooseSeeded(7, candidates, 9);
  EXPECT_NE(all, candidates);
  // Choosing 3 gives the first 3 of the full order; asking for 99 of 9 just gives all.
  EXPECT_EQ(ChooseSeeded(7, candidates, 3), std::vector<int>(all.begin(), all.begin() + 3));
  EXPECT_EQ(ChooseSeeded(7, candidates, 99), all);
}

// A guard against one kind of damage has to fire in the turns in which that kind strikes: for Atk
// the opponent's, for Skill, Poison and Fire both. Condition and method are adapted by separate
// functions.
TEST(AntiDamageInterest, GuardsForOneKindOfDamageFireInItsTurns) {
  using enum AntiDamageInterest;
  const struct {
    std::string condition;
    std::string_view param;
    AntiDamageInterest interest;
    // The turns can also get wider, from OpponentTurn to BothTurn. FlipCount, or DMGLesser for
    // atk, keeps OpponentTurn in place.
    std::string_view narrowed;
  } cases[] = {
      {"OpponentTurn", "{}", Skill, "BothTurn"},
      {"BothTurn", "{}", Atk, "OpponentTurn"},
      {"BothTurn", "{}", Poison, "BothTurn"},
      {"OpponentTurn&HasBarrier", "{}", Fire, "BothTurn&HasBarrier"},
      {"OpponentTurn&FlipCount", R"({"var":{"flip":1}})", Skill, "OpponentTurn&FlipCount"},
      {"OpponentTurn&DMGLesser", R"({"var":{"type":"atk"}})", Skill, "OpponentTurn&DMGLesser"},
      {"OpponentTurn&DMGLesser", R"({"var":{"type":"skill"}})", Skill, "BothTurn&DMGLesser"},
  };
  for (const auto& [condition, param, interest, narrowed] : cases) {
    const SkillPtr guard = Placement::SkillOf(Region::BLACK, "", "ByTotalDamaged", R"({"param":{"per":50}})", "CTR_S1");
    // Set afterwards because the condition has a param of its own, apart from the method's.
    guard->OverrideCondition(SkillFactory::Condition(condition, JsonNode::Parse(param)));
    // Both hold the same object at first, so the comparison below can tell whether they were
    // parted.
    guard->OverrideCondition_Start(guard->Condition());
    OverrideChildConditionByInterest(*guard, interest);
    // Null for a lone condition, which has only its name and no list of parts.
    auto group = dynamic_cast<const AndCondGroup*>(guard->Condition().get());
    EXPECT_EQ(group ? group->CondsStr() : guard->Condition()->Name(), narrowed) << condition << param;
    // A lone condition that changed is no longer the one in Condition_Start. With a group both
    // stay the same object even when its turn part changed.
    EXPECT_EQ(guard->Condition_Start() == guard->Condition(), group || narrowed == condition) << condition;

    OverrideChildMethodByInterest(*guard, interest);
    EXPECT_EQ(guard->Method()->Name(), interest == Atk     ? "ByPhysicalDamaged"
                                       : interest == Skill ? "BySkillDamaged"
                                                           : "ByEffect");
  }
}

// Throws on every use, to reach the error path of the skill's Invoke.
struct Failing : SkillEffect {
  SkillType Type() const override { return SkillType::DAMAGE; }
  void Invoke(const SkillPtr&, ModelVisitor&, TurnStateMachine&, const CalcMethod&) const override {
    throw std::runtime_error("no luck");
  }
};

TEST(Skill, AFailingEffectIsReportedAndTheBattleGoesOn) {
  Placement placement;
  const SkillPtr skill = Placement::SkillOf(Region::BLACK, "", "NullCalcMethod", "{}");
  skill->OverrideEffect(std::make_shared<Failing>());
  ClearCrashReports();
  // The exception must not leave this call; it becomes a report with the skill and the turn added
  // to its text.
  skill->Invoke(placement.mVisitor, placement.battle.Game.TStateMachine());
  ASSERT_EQ(CrashReports().size(), 1);
  EXPECT_EQ(CrashReports()[0].message, "no luck [DMG_S1（） 1 / turn 3]");
}

// A snapshot keeps what was put in the place of a definition's own elements.
TEST(Skill, ComesBackFromASnapshotWithItsElements) {
  // Keeps curse and card in one snapshot, because the picker inside the curse points to the same
  // card.
  struct Stored {
    SkillPtr curse;
    BattleCardPtr card;
    void Describe(Members& m) { m("Curse", curse)("Card", card); }
  };
  Placement placement;
  Stored stored{Placement::SkillOf(Region::BLACK, "OpponentTurn", "Percent", R"({"param":{"absl":3}})"),
                placement.mVisitor.Card};
  // Only Condition is replaced; Condition_Start keeps the bare OpponentTurn, as checked after
  // reading.
  stored.curse->OverrideCondition(AndDamaged(stored.curse->Condition(), AntiDamageInterest::Skill));
  // Puts a picker beside the old method in a group, so the lookups below, by name and by type,
  // have to search inside it.
  stored.curse->OverrideMethod(std::make_shared<IndependentCalcMethodGroup>(
      std::vector<CalcMethodPtr>{std::make_shared<SpecificPicker>(stored.card), stored.curse->Method()}));

  Stored read;
  ReadSnapshot(WriteSnapshot(stored, GameMaster::StoredTypes()), read, GameMaster::StoredTypes());
  EXPECT_EQ(*read.curse, *stored.curse);
  EXPECT_EQ(read.curse->Condition_Start()->Name(), "OpponentTurn");
  // The cast to a reference throws if the condition did not come back as a group.
  EXPECT_EQ(dynamic_cast<const AndCondGroup&>(*read.curse->Condition()).CondsStr(), "OpponentTurn&SkillDMGGreater");
  ASSERT_TRUE(GetSkillCalcMethod(*read.curse, "Percent"));
  // The same object, not an equal copy: sharing survives the snapshot.
  EXPECT_EQ(GetSkillCalcMethod<SpecificPicker>(*read.curse)->Card(), read.card);
  // A clone made after reading must still get a higher number than the skill that was read.
  EXPECT_GT(read.curse->Clone()->SerialNo(), read.curse->SerialNo());
}

}  // namespace
}  // namespace game

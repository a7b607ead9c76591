// The floating numbers: what they come to show, and that nothing of them stays.
#include "game/stage/board/skill_display.h"
#include "game/stage/board/sub_total.h"
#include "game/stage/board/vanishing.h"
#include "game/stage/hud/hud_types.h"
#include "tests/game/stage/board_fixture.h"

namespace game {
namespace {

struct NumbersTest : BoardTest {
  const SkillDisplay::Look HEAL{.style = NumberStyle::GREEN84, .type = HP_ModifierType::HEAL};

  DamageDisplay::Setup OnCell(int value) const {
    return {.cell = &Cell(1, 1).Object(), .value = value, .forceDisplayATK = true};
  }
  // The same cell is repeated, as the results below depend on how many places there are and not on
  // where they lie.
  SkillDisplay_Count::Places Cells(int count) const { return SkillDisplay_Count::Places(count, &Cell(0, 0).Object()); }
};

TEST_F(NumbersTest, AnAttackTakesInItsRowsOneCalculationAfterAnother) {
  const auto attack = ATKDisplay::Create(ATKDisplayType::BUFF, 1001, nullptr);
  attack->AddLabel(ATKDisplayType::BUFF);
  // 1001 x 3/2 x 2 is 3003, and the extra 100 is added once without being multiplied, which makes
  // 3103. The half in 1501.5 must survive the first calculation: rounding there would lead to 3102
  // or 3104.
  Run(Routine2::Serial({attack->Show(), attack->AddMultiple(ExpressionType::BONUS, Decimal(3) / 2), attack->Calc(),
                        attack->AddExtraATK(100), attack->AddMultiple(ExpressionType::PENALTY, 2), attack->Calc()}));
  EXPECT_EQ(attack->Value_base(), 3103);
  EXPECT_EQ(attack->NumDisp->Num(), 3103);

  Run(attack->GoToHPBar(1));
  // The display has already gone to the bar, so a second trip is an empty routine and it isn't
  // given back twice.
  EXPECT_TRUE(attack->GoToHPBar(1)->IsEmpty());
  EXPECT_EQ(attack->parent(), nullptr);
  EXPECT_EQ(BattleObjectPool::ATKDispPool().InUse(), 0);

  // This one takes the display that is ahead in the pool, so that the next call gets the used one
  // back. The checks that follow then show that value, scale, label and expressions were reset.
  ATKDisplay::Create(ATKDisplayType::BUFF, 1, nullptr);
  ASSERT_EQ(ATKDisplay::Create(ATKDisplayType::BUFF, 7, nullptr), attack);
  Run(attack->Show());
  EXPECT_EQ(attack->NumDisp->Num(), 7);
  EXPECT_NEAR(attack->NumDisp->scaleX, 1, 0.01f);
  EXPECT_FALSE(attack->HasLabel() || attack->IsGone() || attack->HasExpression(ExpressionType::ANY));
}

TEST_F(NumbersTest, CellsAreCountedUpToEachLimit) {
  using CountType = SkillDisplay_Count::CountType;
  // Three places at 100 give 300, and the enhancement by 2 makes 600.
  const auto counted = SkillDisplay_Count::Create(CountType::BoardPieceCountHeal, HEAL, OnCell(100), Cells(3));
  Run(Routine2::Serial(counted->Show(), counted->FxOnBoard(counted->Calc())));
  counted->AddEnhance(2);
  Run(counted->EnhanceExpressions());
  EXPECT_EQ(counted->NumDisp->Num(), 600);

  // Each step has its own limit. Five places at 100 would be 500 but are cut to 300; enhanced by 2
  // that would be 600 but is cut to 450.
  const auto limited = SkillDisplay_LimitedCount::Create(
      CountType::BoardPieceCountHeal, HEAL, OnCell(100), [&] { return Cells(5); }, 450, 300);
  Run(limited->FxOnBoard(limited->Calc()));
  EXPECT_EQ(limited->NumDisp->Num(), 300);
  limited->AddEnhance(2);
  Run(limited->EnhanceExpressions());
  EXPECT_EQ(limited->NumDisp->Num(), 450);
}

TEST_F(NumbersTest, ADisplayThatIsDestroyedInMidAnimationEndsItsRoutinesAndIsFreed) {
  auto display = SkillDisplay::Create(HEAL, OnCell(100));
  // The weak pointer watches without keeping the display alive, so it shows whether anything still
  // holds on to it.
  const std::weak_ptr<SkillDisplay> watched = display;
  display->AddEnhance(2);
  // The display is destroyed at 0.35 seconds, when the wait begun at 0.3 has only just started.
  Routine2Ptr all = Routine2::Parallel({display->Show(), display->EnhanceExpressions(),
                                        Routine2::Then(0.3f, display->WaitCalcurating()),
                                        Routine2::Then(0.35f, Routine2::Func([display] { display->Destroy(); }))});
  display = nullptr;
  // The routines hold the display, one of them through its lambda, so our own pointer to them is
  // given away; otherwise it could not be freed.
  Run(std::exchange(all, nullptr));
  Frames(2);
  EXPECT_TRUE(watched.expired());
  EXPECT_EQ(Cell(1, 1).Object().GetComponent<SyncLocation2D>(), nullptr);
}

TEST_F(NumbersTest, AConversionChangesValueKindAndColourOfItsOwnKindOnly) {
  const auto heal = SkillDisplay::Create(HEAL, OnCell(200));
  // The display is a heal, so the conversion from poison and the one with factor 9 pass it by.
  // Only the last applies: 200 x 3/2 = 300.
  Run(Routine2::Serial({heal->Show(), heal->PoisonToHeal(), heal->Convert(HP_ModifierType::DRAIN, 9, 1),
                        heal->HealToPoison(Decimal(3) / 2)}));
  EXPECT_EQ(heal->Type(), HP_ModifierType::POISON);
  EXPECT_EQ(heal->NumDisp->Num(), 300);
  EXPECT_EQ(heal->NumDisp->Style(), NumberStyle::RED_PURPLE84);
  EXPECT_NEAR(heal->NumDisp->scaleY, 1, 0.01f);

  const auto attack = ATKDisplay::Create(ATKDisplayType::BUFF, 1000, nullptr);
  // An attack does take this conversion: 1000 x 1/2 x 3 = 1500, in the green of a heal.
  Run(Routine2::Serial({attack->Show(), attack->Convert(HP_ModifierType::HEAL, Decimal(1) / 2, 3)}));
  EXPECT_TRUE(attack->DmgVO.IsConvertDamage);
  EXPECT_EQ(attack->NumDisp->Num(), 1500);
  EXPECT_EQ(attack->NumDisp->Style(), NumberStyle::GREEN84);

  Run(DamageVanishingDisplay::DamageVanishing({}, attack));
  EXPECT_NEAR(attack->alpha, 0, 0.01f);
}

TEST_F(NumbersTest, SubTotalsAddUpWithinATurn) {
  const auto land = [](int amount, int turn) {
    const auto value = DamagePresentationVO::Create(HP_ModifierType::POISON, amount, PlayerType::OPPONENT, false, 1);
    return SubTotalDMGDisplayFactory::Create(value.Type, value, PlayerType::OPPONENT, turn, false);
  };
  const auto first = land(100, 1);
  StartStageRoutine(first->Show());
  Frames(30);
  // The same kind in the same turn gets the same display back. The amount counts without its sign,
  // so 100 and -50 make 150.
  ASSERT_EQ(land(-50, 1), first);
  EXPECT_EQ(first->NumDisp->Num(), 150);
  StartStageRoutine(first->Show());
  Frames(30);
  EXPECT_NE(first->parent(), nullptr) << "the end of the first showing must not take the second away";
  Frames(30);
  EXPECT_EQ(first->parent(), nullptr);
  // A new turn starts a new sum, so the 150 of turn 1 isn't carried over.
  EXPECT_EQ(land(50, 2)->NumDisp->Num(), 50);
}

TEST_F(NumbersTest, SubTotalsThatAreSeenTogetherStandBelowEachOther) {
  const auto land = [](HP_ModifierType type) {
    const auto value = DamagePresentationVO::Create(type, 100, PlayerType::OPPONENT, false, 1);
    const auto display = SubTotalDMGDisplayFactory::Create(type, value, PlayerType::OPPONENT, 1, false);
    display->SetLocation(PlayerType::OPPONENT);
    StartStageRoutine(display->Show());
    return display->InitialLocation.y;
  };
  const float attack = land(HP_ModifierType::STANDARD_ATK), wave = land(HP_ModifierType::WAVE);
  // A larger y lies further down, so the wave stands below the attack.
  EXPECT_GT(wave, attack);
  EXPECT_EQ(land(HP_ModifierType::STANDARD_ATK), attack) << "one that grows stays where it is";
  EXPECT_GT(land(HP_ModifierType::POISON), wave);
  Frames(120);
  // After 120 frames the earlier ones are gone and their places free, so the next kind starts at
  // the top again.
  EXPECT_EQ(land(HP_ModifierType::HEAL), attack);
}

}  // namespace
}  // namespace game

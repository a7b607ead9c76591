// The HUDs on their shipped art: what the bars, hands and counters show, and that their waits end.
#include <gtest/gtest.h>

#include "engine/base/crash_report.h"
#include "engine/draw/input.h"
#include "engine/run/time.h"
#include "game/battle/setup/battle_deck.h"
#include "game/stage/hud/count_view.h"
#include "game/stage/hud/detail_popup.h"
#include "game/stage/hud/enemy_hud.h"
#include "game/stage/hud/hp_bar_effects.h"
#include "game/stage/hud/impact.h"
#include "game/stage/hud/player_hud.h"
#include "game/stage/hud/versus_intro.h"
#include "game/stage/sequence/hand.h"
#include "game/stage/sequence/stage_scene.h"
#include "game/stage/sequence/world_scene.h"
#include "game/ui/widgets/canvas/template_parts.h"
#include "tests/game/stage/stage_harness.h"
#include "tests/support/sample_master.h"
#include "tools/gallery/sample_battle.h"

namespace game {
namespace {

struct HudTest : testing::Test {
  StageHarness stage;
  gallery::SampleBattle battle{SampleMaster(), {.player = "c34,c34"}};  // twins

  // Reports left by an earlier test are dropped first, so that only this test's own can fail it.
  void SetUp() override {
    ClearCrashReports();
    ASSERT_TRUE(stage.Build(battle.Game));
  }
  // The stage closes before the reports are read, so that those made while closing count too.
  void TearDown() override {
    stage.Close();
    for (const CrashReport& report : CrashReports()) ADD_FAILURE() << report.message;
  }

  static PlayerUIView& Player() { return *PlayerUIView::Instance(); }
  static void Deal(IBattleUI& hud, int slot, std::string uqid) {
    HandCard card;
    card.region = Region::BLACK;
    card.emptySlotIndex = slot;
    card.uqid = uqid;
    // The id is moved out here, so the copy into the card's own uqid has to come before it.
    card.skillUqId_primary = std::move(uqid);
    card.atk = 1000;
    hud.AddBackStagePiece(card);
  }
  static DamagePresentationVO Amount(int value) {
    // The sign only chooses the kind; the amount handed on is positive, so -100 becomes a heal of
    // 100.
    return DamagePresentationVO::Create(value < 0 ? HP_ModifierType::HEAL : HP_ModifierType::DAMAGE, std::abs(value),
                                        PlayerType::PLAYER, false, 1);
  }
};

TEST_F(HudTest, ABarEndsWhereItsValuesAreWhateverOverlaps) {
  // Each case starts at 800 of 1000 HP. A hit eats the barrier first, then the extra HP, then the
  // HP: 900 against 500 and 300 leaves 100 for the HP, which ends at 700. Heals go to the HP alone
  // and stop at 1000, and damage stops at 0. With 300 extra, a heal of 100 and a hit of 400 give
  // 900, then 800.
  const struct {
    int barrier, extra;
    std::vector<int> hits;  // negative: heals
    float apart;
    int barrierLeft, extraLeft, hpLeft;
  } CASES[] = {{500, 300, {200}, 0, 300, 300, 800},      {500, 300, {500}, 0, 0, 300, 800},
               {500, 300, {900}, 0, 0, 0, 700},          {500, 0, {600}, 0, 0, 0, 700},
               {0, 300, {100, 400}, 0, 0, 0, 600},       {0, 0, {-900}, 0, 0, 0, 1000},
               {500, 0, {-100, 200}, 0.3f, 300, 0, 900}, {0, 300, {-100, 400}, 0, 0, 0, 800},
               {0, 0, {300, -100, 5000}, 0.1f, 0, 0, 0}};
  HPBarView& bar = Player().Hpbar();
  // The total is 1000, so a bar's horizontal scale times 1000 reads directly as points.
  const auto length = [&](const char* path) { return bar.Object().Find(path)->transform.LocalScale().x * 1000; };
  // The long frames of a quarter second make the animations jump, and they must still land on the
  // same values.
  for (const float frame : {1 / 30.0f, 0.25f}) {
    stage.FrameSeconds = frame;
    for (int turn = 0; const auto& each : CASES) {
      SCOPED_TRACE(++turn);
      bar.Initialize(800, 1000, 1000, PlayerType::PLAYER, each.extra);
      bar.FillExtraHP();
      Player().SetBarrier(each.barrier);
      Player().ShowBarrier();
      // The extra HP and the barrier get time to finish filling before the first hit comes.
      stage.Wait(1.5f);
      const Routine2Ptr hits = Routine2::Parallel();
      // The exchange hands over the old start time and then moves it on, so hits 0.1 apart begin
      // at 0, 0.1 and 0.2 seconds. With apart at 0 they all begin together.
      for (float at = 0; const int hit : each.hits)
        hits->Add(Routine2::Then(std::exchange(at, at + each.apart), bar.Damaged(turn, Amount(hit))));
      ASSERT_TRUE(stage.Play(hits, 4));
      stage.Wait(1.5f);

      EXPECT_EQ(bar.Current(), each.hpLeft);
      EXPECT_NEAR(length("Barrier/Fill"), each.barrierLeft, 1);
      EXPECT_NEAR(length("Extra/Fill"), each.extraLeft, 1);
      EXPECT_NEAR(length("Fill"), each.hpLeft, 1);
      // The trail may be shorter than the fill but must not stick out beyond it once all has
      // settled.
      EXPECT_LE(length("DamageTrail"), each.hpLeft + 1);
      const std::string& text = bar.Object().Find("Text")->GetComponent<CanvasText>()->text;
      // The text shows HP and extra HP as one sum: 800 and 300 read 1100.
      EXPECT_EQ(std::stoi(text), each.hpLeft + each.extraLeft) << text;
    }
  }
}

TEST_F(HudTest, ARaisedTotalTakesInExtraHP) {
  HPBarView& bar = Player().Hpbar();
  bar.Initialize(1000, 1000, 1000, PlayerType::PLAYER, 300);
  // Of the 300 extra points, 200 turn into HP: 1000 becomes 1200 and 100 stay extra. The total
  // rises as well, so the bar is still full.
  ASSERT_TRUE(stage.Play(bar.ExpandTotalHP(200), 3));
  stage.Wait(1);
  EXPECT_EQ(bar.Current(), 1200);
  EXPECT_EQ(bar.CurrentExtra(), 100);
  EXPECT_NEAR(bar.Object().Find("Fill")->transform.LocalScale().x, 1, 0.001);
  // With a total of 0 the share must come out as 0 and not as the result of a division by zero.
  bar.Initialize(0, 0, 0, PlayerType::PLAYER, 0);
  EXPECT_EQ(bar.Per(), 0);
}

TEST_F(HudTest, ACardThatComesBackIsFoundInItsNewSlotAndNoSlotStaysLocked) {
  for (IBattleUI* hud : std::initializer_list<IBattleUI*>{&Player(), EnemyUIView::Instance()}) {
    Deal(*hud, 0, "a");
    Deal(*hud, 1, "b");
    // Card a is locked here and taken away before the unlocking, so it must not bring its lock
    // along when it returns.
    hud->LockPiecesExcept("b");
    hud->RemoveBackStagePiece("a");
    hud->UnLockPieces();
    Deal(*hud, 3, "a");
    // With b in slot 1 and a in slot 3, slots 0 and 2 are blank. GetIndex counts cards and not
    // slots, so a is at 1, right after b.
    EXPECT_EQ(hud->GetBlankIndices(), (std::vector{0, 2}));
    EXPECT_EQ(hud->GetBackStagePieceByUqID("a"), hud->BackStagePieces()[3]);
    EXPECT_EQ(hud->GetIndex("a"), 1);
    EXPECT_FALSE(hud->BackStagePieces()[3]->IsLock());
    // An unknown card gives an empty routine and not a null one, so callers can play it without
    // asking.
    EXPECT_TRUE(hud->CurseEffect("nobody", 1)->IsEmpty());
  }
}

TEST_F(HudTest, AFingerSelectsACardAnswersItsQuestionAndOpensItsDetail) {
  const auto touch = [&](SceneObject& node, float seconds) {
    const Vector2 at = ScreenPointOf(node);
    GameInput().Feed({WindowEvent::Kind::TOUCH_BEGAN, 0, at.x, at.y, ""});
    stage.Wait(seconds);
    // The detail is looked at while the finger is still down, because lifting the finger closes
    // it.
    const bool showedDetail = CharaDetailView::IsShow();
    GameInput().Feed({WindowEvent::Kind::TOUCH_ENDED, 0, at.x, at.y, ""});
    stage.Wait(0.3f);
    return showedDetail;
  };
  ASSERT_TRUE(stage.Play(battle.Game.Draw(battle.Game.CurrentRegion(), TraverseContext::NORMAL), 10));
  const BackstagePresentation& hand = BackstagePresentation::Of(true);
  PieceView &first = Player().GetPiece(0), &last = Player().GetPiece(3);
  // Selecting is not allowed yet, so this tap must change nothing.
  touch(last.Object(), 0.1f);
  EXPECT_FALSE(hand.HasSelectedFigure());

  PieceView::SetCanSelect(true);
  EXPECT_FALSE(touch(last.Object(), 0.1f));
  ASSERT_EQ(hand.SelectedCardUqId(), last.CardUqId());
  // The last card has a twin skill. The first tap selected it and opened the choice, this one
  // picks the second child, and the next tap on the card closes the choice.
  touch(*last.Object().Find("Twin/Body/Second"), 0.1f);
  EXPECT_EQ(last.SelectedTwinSkillId(), hand.SelectedCard()->Skill_Primary->AsTwin()->TwinChild_Second->Id);
  touch(last.Object(), 0.1f);
  EXPECT_FALSE(last.Object().Find("Twin")->ActiveSelf());

  // A finger that rests for 0.8 seconds opens the detail, where 0.1 seconds did not. The same
  // touch also moves the selection to this card.
  EXPECT_TRUE(touch(first.Object(), 0.8f));
  EXPECT_FALSE(CharaDetailView::IsShow());
  EXPECT_EQ(hand.SelectedCardUqId(), first.CardUqId());
}

TEST_F(HudTest, APanelShowsTheAttackAsItWillHit) {
  Deal(Player(), 0, "a");
  ASSERT_TRUE(stage.Play(Player().ShowAllPieces(false, false, false), 3));
  PieceStatusView& panel = *Player().GetPiece(0).Status;
  // The changes pile up on a base of 1000. The factors give 1500 and then 750. A fixed penalty
  // comes off the base before the factors, so 200 makes (1000 - 200) x 1.5 x 0.5 = 600, not 550.
  // The leading blank in the expected text keeps longer numbers such as 1600 from passing.
  const struct {
    Decimal value;
    ExpressionType type;
    const char* atk;
  } CHANGES[] = {{Decimal(1.5), ExpressionType::BONUS, "1500"},
                 {Decimal(0.5), ExpressionType::PENALTY, "750"},
                 {200, ExpressionType::FIXED_PENALTY, " 600"},
                 {20000, ExpressionType::FIXED_PENALTY, " 0"}};
  for (const auto& change : CHANGES) {
    ASSERT_TRUE(stage.Play(panel.SetATKBonus(change.value, change.type), 2));
    const std::string& text = panel.Object().Find("Face/Atk")->GetComponent<CanvasText>()->text;
    EXPECT_TRUE(text.ends_with(change.atk)) << text;
  }
  // The fixed penalties add up to 20200 but are held at 9999.
  EXPECT_EQ(panel.Coercion(), 9999);
}

TEST_F(HudTest, TriggersTakeTurnsAndAStoppedOneBlocksNobody) {
  bool hasSecondBegun = false;
  const Routine2Ptr first = Player().PlayTrigger(ExpressionType::BONUS);
  // The callback tells when the second trigger really starts, which has to wait for the first
  // although both are started together.
  const Routine2Ptr second = Player().PlayTrigger("effect_decrease", Routine2::Func([&] { hasSecondBegun = true; }));
  StartStageRoutine(Routine2::Parallel(first, second));
  stage.Wait(0.5f);
  EXPECT_FALSE(hasSecondBegun);
  // A stopped trigger doesn't reach its own end, so its turn has to be released in another way, or
  // the second would wait for ever.
  first->Stop();
  stage.Wait(0.1f);
  EXPECT_TRUE(hasSecondBegun);
  // A trigger name that the art doesn't have must still give a routine that ends.
  EXPECT_TRUE(stage.Play(Player().PlayTrigger("unknown to the art"), 3));
}

TEST_F(HudTest, SkillsWithOneIconShareIt) {
  SkillStatusIconListView& row = Player().IconStatus();
  const SkillDefPtr skill = battle.Game.PlayersDeck->Leader->Skill_Primary;
  const auto shown = [&] { return row.Object().GetComponentsInChildren<SkillStatusIconView>(); };
  // Both ids belong to one skill, so they share a single icon that counts 2.
  ASSERT_TRUE(stage.Play(Routine2::Serial(row.AddIcon(skill, "a", false, 0), row.AddIcon(skill, "b", true, 0))));
  ASSERT_EQ(shown().size(), 1u);
  EXPECT_EQ(shown().front()->Amount(), 2);
  // Id b still holds the icon, so nothing has to fade and the routine is empty.
  EXPECT_TRUE(row.RemoveIcon("a")->IsEmpty());

  // One that is lent again while it fades stays.
  StartStageRoutine(row.RemoveIcon("b"));
  row.Clear();
  ASSERT_TRUE(stage.Play(row.AddIcon(skill, "c", true, 0)));
  // Long enough for the fade begun for b to run out, had it gone on; it must not take away the
  // icon now lent to c.
  stage.Wait(1.5f);
  EXPECT_EQ(shown().size(), 1u);
  ASSERT_TRUE(stage.Play(row.RemoveIcon("c")));
  EXPECT_TRUE(shown().empty());
}

TEST_F(HudTest, ProtectionsTakeTheirPlacesTurnAndBreak) {
  using enum AntiDamageInterest;
  using Kinds = ProtectionFxController::Kinds;
  auto& strip = *Player().Hpbar().Object().GetComponentInChildren<ProtectionFxController>(true);
  strip.UpdateProtectionTypes({Atk, Fire});
  // The strip shows the kinds in an order of its own and not in that of the call.
  EXPECT_EQ(strip.Actives(), (Kinds{Fire, Atk}));
  // Only a protection that is active can break, so Poison is left out.
  ASSERT_TRUE(stage.Play(strip.UpdateBrakeTypes({Atk, Poison}), 1));
  EXPECT_EQ(strip.Brakes(), Kinds{Atk});
  stage.Wait(12);
  // After the wait the kinds have changed places. The same two are passed again in the order first
  // shown, and that must not set the turn back.
  strip.UpdateProtectionTypes({Fire, Atk});
  EXPECT_EQ(strip.Actives(), (Kinds{Atk, Fire}));
  strip.Clear();
  EXPECT_FALSE(strip.Object().ActiveSelf());
}

TEST_F(HudTest, CountersCountOneAfterTheOtherAndComeBackClean) {
  SceneObject& place = SceneObject::Create("Place");
  CountView& view = *CountView::GetView(place, {.clockType = ClockViewType::LIFETIME, .turn = 1});
  view.Show();
  view.SetIce(2);
  view.ChangeIceCount(1);
  view.ChangeIceCount(0);
  // The two changes are queued: after 0.4 seconds the ice stands at 1, and only after the whole
  // wait is it down to 0 and the clock back.
  stage.Wait(0.4f);
  EXPECT_EQ(view.IceCount(), 1);
  ASSERT_TRUE(stage.Play(view.WaitForAnimation(), 1));
  EXPECT_TRUE(!view.IsIce() && view.IsClock() && view.GetAnimator().GetBool("isShow"));

  CountView::HideAll();
  // The count reaches 0 while all views are hidden, so showing them again must leave this one
  // away.
  view.ChangeCount(0);
  ASSERT_TRUE(stage.Play(Routine2::Serial(view.WaitForAnimation(), CountView::ShowAll()), 1));
  EXPECT_FALSE(view.IsClock() || view.GetAnimator().GetBool("isShow"));

  // The view goes back with a change still waiting. Lent again as the first of the new ones, it
  // must have forgotten it, which the wait of at most 0.1 seconds below proves.
  view.ChangeIceCount(5);
  CountView::ReturnView(&view);
  std::vector<CountView*> lent;
  // This ends at InstanceCount + 1 views, one more than the constant.
  while (std::ssize(lent) <= CountView::InstanceCount)
    lent.push_back(CountView::GetView(place, {.clockType = ClockViewType::CLOCK_BOMB}));
  EXPECT_EQ(lent.front(), &view);
  EXPECT_TRUE(stage.Play(view.WaitForAnimation(), 0.1f));
  EXPECT_EQ(lent.back()->Count(), 1);
  const Routine2Ptr fire = view.Fire();
  // The place is switched off while the view fires, and the routine must end all the same.
  place.SetActive(false);
  EXPECT_TRUE(stage.Play(fire, 1));
  std::ranges::for_each(lent, CountView::ReturnView);
}

TEST_F(HudTest, AHeavyBlowStopsTimeForAMomentHoweverThatEnds) {
  // A blow of 0.25 leaves time running, while one of 0.5 brings it to a halt.
  StrikeStage(0.25f, true);
  EXPECT_EQ(GameTime().TimeScale(), 1);
  StrikeStage(0.5f, true);
  stage.Frame();
  EXPECT_EQ(GameTime().TimeScale(), 0);
  // The halt has to end by itself though the time scale is 0, so it can't be counted in scaled
  // time.
  for (int frame = 0; frame < 4; ++frame) stage.Frame();
  EXPECT_EQ(GameTime().TimeScale(), 1);
  stage.Wait(1);
  EXPECT_EQ(WorldScene::World()->transform.LocalPosition(), Vector3());

  StrikeStage(0.5f, false);
  stage.Frame();
  // The stage closes right after a blow, and time must run at full speed afterwards.
  stage.Close();
  EXPECT_EQ(GameTime().TimeScale(), 1);
}

TEST_F(HudTest, WaitsEndWhenTheirViewIsGoneOrHasNoArt) {
  const Routine2Ptr waits =
      Routine2::Parallel(Player().Hpbar().Damaged(1, Amount(10)), Player().PlayTrigger(ExpressionType::BONUS),
                         Player().Hpbar().ExpandTotalHP(10), Player().Hpbar().TransitionToZero());
  // The finalizer runs 0.2 seconds in, while the waits are under way, and they must all end within
  // the 2 seconds.
  EXPECT_TRUE(stage.Play(Routine2::Parallel(waits, Routine2::Then(0.2f, Routine2::Func(PlayerUIView::Finalizer))), 2));

  // This view sits on an empty object without any of the parts it would animate. Its routines must
  // still end and its values still count: 100 less 10 is 90.
  auto& bare = HudView::AddTo<PlayerUIView>(SceneObject::Create("Bare", CurrentScene().BattleUICanvas.Get()));
  bare.Hpbar().Initialize(100, 100, 100, PlayerType::PLAYER, 0);
  Deal(bare, 0, "a");
  EXPECT_TRUE(stage.Play(Routine2::Serial(bare.ShowAllPieces(true, false, false), bare.Hpbar().Damaged(1, Amount(10)),
                                          bare.ShowFx(), bare.PlayTrigger(ExpressionType::BONUS)),
                         6));
  EXPECT_EQ(bare.Hpbar().Current(), 90);

  // The callback has to come exactly once even when the intro has nothing to show.
  int worlds = 0;
  EXPECT_TRUE(stage.Play(HudView::AddTo<PvPVSView>(SceneObject::Create("Bare intro")).Show([&] { ++worlds; }), 10));
  EXPECT_EQ(worlds, 1);
}

TEST_F(HudTest, OnlyTheWishOfADesireStaysBright) {
  CharaDetailInfo detail;
  detail.skill.description = "前<color=#9cff00>5</color>[追加効果]後";
  CharaDetailView::HighlightSkillDescription(detail, "card", true);
  // All that stands before the mark in brackets is dimmed as one piece, and the colour tags inside
  // it are dropped, as they would shine through. The mark and what follows stay as they are. A
  // text without the mark isn't touched.
  EXPECT_EQ(detail.skill.description, "<color=#554444>前5</color>[追加効果]後");
  detail.skill.description = "印なし";
  CharaDetailView::HighlightSkillDescription(detail, "card", true);
  EXPECT_EQ(detail.skill.description, "印なし");
  // An unknown id throws, and the popup must not be left open by the attempt.
  EXPECT_THROW(CharaDetailView::Show("unknown", "", "", "", nullptr, false), std::out_of_range);
  EXPECT_FALSE(CharaDetailView::IsShow());
}

}  // namespace
}  // namespace game

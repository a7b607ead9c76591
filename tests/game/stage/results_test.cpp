// The screens at the end of a battle, on their shipped art and by real touches.
#include <gtest/gtest.h>

#include "engine/base/crash_report.h"
#include "engine/canvas/canvas_element.h"
#include "game/battle/setup/reward_registry.h"
#include "game/definitions/cards/meta_card.h"
#include "game/stage/hud/enemy_hud.h"
#include "game/stage/hud/notices.h"
#include "game/stage/hud/player_hud.h"
#include "game/stage/results/class_panels.h"
#include "game/stage/results/clear_view.h"
#include "game/stage/results/end_effect.h"
#include "game/stage/results/growth_panels.h"
#include "game/stage/results/reward_view.h"
#include "game/stage/results/series_panels.h"
#include "game/stage/results/versus_panels.h"
#include "game/stage/results/versus_view.h"
#include "game/stage/sequence/bundle_groups.h"
#include "game/stage/sequence/stage_scene.h"
#include "tests/game/stage/stage_harness.h"

namespace game {
namespace {

using enum BattleResult;
using Buttons = std::vector<BackButtonEventType>;

// Opens one result screen at a time and plays it by touches. registry and actions have to be
// filled before Open, which loads the panels and starts the routine.
struct ResultsTest : testing::Test {
  StageHarness stage;
  RewardRegistry registry;
  ResultActions actions;
  std::shared_ptr<ResultScreen> screen;
  bool hasEnded = false;

  void SetUp() override {
    ClearCrashReports();
    StageSetup::Open(GameMode::QUEST);
    ASSERT_TRUE(stage.Play(StageSetup::LoadScene(), 10));
  }
  // A report that is still there fails the test. A test that provokes reports on purpose has to
  // clear them before it returns, as the one with the broken table does.
  void TearDown() override {
    stage.Close();
    for (const CrashReport& report : CrashReports()) ADD_FAILURE() << report.message;
  }

  // hasEnded turns true when the screen's own routine has run out, because the closing step stands
  // behind it in the same serial routine.
  void Show(std::shared_ptr<ResultScreen> next) {
    screen = std::move(next);
    hasEnded = false;
    StartStageRoutine(Routine2::Serial(screen->Show(), Routine2::Func([this] { hasEnded = true; })));
  }
  // The screen before it is destroyed first, even if the test has already done so: Destroy has to
  // bear a second call.
  void Open(const BattleClearView::Situation& situation) {
    if (screen) screen->Destroy();
    ASSERT_TRUE(stage.Play(BattleWarmup::InitializeCanvasBundles_PvEBattleEnd(
                               situation.result == LOSE, situation.isRetryEnable, InitializeResultPanel),
                           10));
    Show(BattleClearView::Create(situation, registry, actions));
  }
  // The kind chooses which panels are loaded, while the values say what was played. The two may
  // disagree: a CUP win opened as PLAIN gets no point panel, and the screen has to pass over that
  // page.
  void Open(const VersusResult& values, BattleWarmup::VersusResultKind kind) {
    if (screen) screen->Destroy();
    for (const auto view : BattleWarmup::PvPBattleEndViews(kind, values.result))
      ASSERT_TRUE(stage.Play(InitializeResultPanel(view), 10));
    Show(ResultView::Create(values, registry, actions));
  }
  // A touch that begins and ends at one point, with 0.1 seconds of stage time after each half, so
  // a tap takes 0.2 seconds.
  void Tap(Vector2 at = {30, 700}) {
    for (const auto kind : {WindowEvent::Kind::TOUCH_BEGAN, WindowEvent::Kind::TOUCH_ENDED}) {
      GameInput().Feed({kind, 0, at.x, at.y, ""});
      stage.Wait(0.1f);
    }
  }
  // The path starts with a slash, or is empty for the body itself. The node must exist, since the
  // result of Find is dereferenced at once, but it may be inactive.
  template <class Panel>
  static SceneObject& Node(const std::string& path) {
    return *ThePanel<Panel>()->Object().Find("Content/Body" + path);
  }
  template <class Panel>
  static std::string Text(const std::string& path) {
    return Node<Panel>(path).template GetComponent<CanvasText>()->text;
  }

  // What a finger can reach.
  Buttons PressAll() {
    Buttons pressed;
    screen->OnButton([&](BackButtonEventType type) { pressed.push_back(type); });
    // The order of this list is the order of the result, so expected buttons have to be written in
    // it: GiveUp before Retry, Search before Video.
    for (const char* path : {"Back", "GiveUp", "Retry", "Continue", "Hint/Search", "Hint/Video"}) {
      SceneObject& button = *BackButtonView::Instance()->Object().Find(std::string("Bar/") + path);
      // A visible button is touched where it stands on the screen instead of being called
      // directly. One that does not react yet therefore adds nothing, even though it can be seen.
      if (button.ActiveInHierarchy()) Tap(ScreenPointOf(button));
    }
    screen->OnButton(nullptr);
    return pressed;
  }
};

Reward Card(const std::string& id, Rarity rarity, bool isNew = false) {
  return {RewardType::CARD, id, rarity, RarityType::A, isNew, "own-" + id};
}

TEST_F(ResultsTest, TheBarOffersTheButtonsThatLeadOn) {
  using enum BackButtonEventType;
  // Without a retry a loss leaves just Back; a loss in the tower adds the two hints to GiveUp and
  // Retry.
  const struct {
    BattleResult result;
    bool canRetry;
    BattleCategory category;
    Buttons buttons;
  } CASES[] = {{CLEAR, true, BattleCategory::TOWER, {Back}},
               {LOSE, true, BattleCategory::QUEST, {GiveUp, Retry}},
               {LOSE, false, BattleCategory::QUEST, {Back}},
               {LOSE, true, BattleCategory::TOWER, {GiveUp, Retry, Search, Video}},
               {GIVEUP, true, BattleCategory::TOWER, {GiveUp, Continue}}};
  for (const auto& each : CASES) {
    SCOPED_TRACE(EnumName(each.result));
    Open({.result = each.result, .isRetryEnable = each.canRetry, .category = each.category});
    // Right after the opening no button may answer; two seconds later the screen has ended without
    // a tap and they do.
    EXPECT_EQ(PressAll(), Buttons());
    stage.Wait(2);
    EXPECT_TRUE(hasEnded);
    EXPECT_EQ(PressAll(), each.buttons);
    EXPECT_EQ(Node<RewardView>("").ActiveInHierarchy(), each.canRetry);
  }
  screen->Destroy();
  EXPECT_TRUE(CurrentScene().ResultViewCanvas->Children().empty());
}

TEST_F(ResultsTest, AWinLeadsTapByTapThroughExperienceRankAndRewards) {
  // The gain is 9000 - 80 = 8920. The rank goes from 3 to 5, which is also the last number here,
  // the highest rank: nothing remains to the next one, and "top 5" is noted.
  registry.RankUpInfo = {80, 9000, 3, 5, 12, 14, 40, 40, 20, 20, 50, 55, {60, 150, 300}, 5};
  registry.Rewards = {Card("c21", Rarity::RATE_2),
                      {.Type = RewardType::GOLD, .AssetId = "1250", .Name = ""},
                      Card("c10", Rarity::RATE_9, true)};
  registry.RewardCards = {std::make_shared<MetaCardModel>()};
  registry.RewardCards[0]->UqId = "own-c21";
  std::vector<std::string> shown;
  // The routine writes its note when it runs, not when it is made, so shown holds the order in
  // which things really appear. The text is captured by value because the lambda's argument is
  // gone by then.
  const auto note = [&](std::string what) { return Routine2::Func([&shown, what] { shown.push_back(what); }); };
  actions.reachMaxRank = [&](int rank) { return note("top " + std::to_string(rank)); };
  actions.showEventPicture = [&](const std::string& picture, const std::string&) { return note(picture); };
  actions.showEventMovie = note;
  actions.showFirstGetRarityDisplay = [&](const Reward& card) { return note("new " + card.AssetId); };
  actions.showCardDetail = [&](const auto& card) { shown.push_back(card->UqId); };
  Open({.hasChanceFstTmReward = true, .category = BattleCategory::TOWER, .afterPicture = "end", .afterMovie = "film"});

  // After 1.2 seconds the number is still counting up, and the tap completes it instead of turning
  // the page. The 40 seconds show that the page then stays until the second tap.
  stage.Wait(1.2f);
  EXPECT_NE(Text<ExpUpView>("/Gained"), "8920");
  Tap();
  stage.Wait(40);  // no wait for the player gives up
  EXPECT_EQ(Text<ExpUpView>("/Gained"), "8920");
  EXPECT_EQ(Text<ExpUpView>("/Rank"), "5");
  EXPECT_EQ(Text<ExpUpView>("/Remaining"), "0");
  EXPECT_FALSE(Node<RankUpView>("").ActiveInHierarchy());
  Tap();
  stage.Wait(3);
  EXPECT_TRUE(Node<RankUpView>("/Limits/Stamina").ActiveInHierarchy());
  EXPECT_FALSE(Node<RankUpView>("/Limits/Cost").ActiveInHierarchy());
  Tap();
  stage.Wait(7);
  ASSERT_TRUE(hasEnded);
  EXPECT_EQ(Text<RewardView>("/Amounts/Gold/Value"), "1250");
  Tap(ScreenPointOf(Node<RewardView>("/Coins/Coin2")));
  EXPECT_EQ(shown, (std::vector<std::string>{"top 5", "end", "new c10", "own-c21"}));
}

TEST_F(ResultsTest, TapsHurryTheRevealAndLeaveEveryPieceInItsPlace) {
  registry.Rewards.assign(RewardView::SLOTS + 2, Card("c10", Rarity::RATE_4));
  Open({.hasChanceFstTmReward = true, .category = BattleCategory::TOWER});
  // Eighteen taps take 3.6 seconds of stage time, in which the whole reveal has to finish. A tap
  // that cuts a movement short must still leave its end state: the picture up, the scale at 1 and
  // the piece level with its coin.
  for (int taps = 0; taps < 18; ++taps) Tap();
  EXPECT_TRUE(hasEnded);
  for (SceneObject* coin : Node<RewardView>("/Coins").Children()) {
    EXPECT_TRUE(coin->Find("Piece/Picture")->ActiveInHierarchy());
    EXPECT_EQ(coin->Find("Piece")->transform.LocalScale().x, 1);
    EXPECT_NEAR(ScreenPointOf(*coin->Find("Piece")).y, ScreenPointOf(*coin).y, 0.1);
  }
  EXPECT_EQ(Node<RewardView>("/Bonus/StarDust").transform.LocalScale().x, 1);
}

TEST_F(ResultsTest, ABrokenTableOrADestroyedScreenHoldsNobodyUp) {
  // The table has the one entry 60 although the rank climbs from 3 to 9. That must leave a report
  // and still let the routine end, at whichever of the three moments the screen is destroyed.
  registry.RankUpInfo = {80, 900, 3, 9, 0, 0, 0, 0, 0, 0, 0, 0, {60}, 99};
  registry.Rewards = {Card("c10", Rarity::RATE_4)};
  for (const float seconds : {0.0f, 0.5f, 1.5f}) {
    Open({.category = BattleCategory::TOWER});
    stage.Wait(seconds);
    screen->Destroy();
    stage.Wait(3);
    EXPECT_TRUE(hasEnded) << seconds;
  }
  EXPECT_FALSE(CrashReports().empty());
  ClearCrashReports();
}

ClassProgress Progress(ClassMatchId before, ClassMatchId after, std::optional<PromotionStanding> promotion = {}) {
  return {{before, "", "", 430, 300, 420}, {after, "", "", 450, 420, 540}, std::move(promotion)};
}

TEST_F(ResultsTest, EachModeShowsItsPanelsWithATapBetween) {
  using enum BattleWarmup::VersusResultKind;
  using enum ClassMatchId;
  using Type = PvPType;
  using Ready = PvPReadyType;
  // panels lists the pages in the order in which they come. A promotion puts PromotionalMatchInfo
  // in the place of Point and ClassInfo; otherwise ClassInfo comes where the class changes, so for
  // DI_0 to DI_1 but not for DI_0 to DI_0.
  const struct {
    VersusResult values;
    BattleWarmup::VersusResultKind kind;
    std::string panels;
  } CASES[] = {{{WIN, Type::QUICK, Ready::QU}, PLAIN, "Opponent"},
               {{NOGAME, Type::CUP, Ready::CP}, POINTS, "Opponent"},
               {{WIN, Type::CUP, Ready::CP}, POINTS, "Opponent Point Rewards ExpUp"},
               {{LOSE, Type::CUP, Ready::CP}, POINTS, "Opponent Point ExpUp"},
               {{WIN, Type::CB, Ready::CB}, POINTS, "Opponent Point"},
               {{LOSE, Type::CB, Ready::L1}, SKARVEL, "Opponent Point ExpUp"},
               {{WIN, Type::COLOSSEUM, Ready::CS}, COLOSSEUM, "Opponent WinCount Rewards RewardTags ExpUp"},
               {{.result = LOSE, .type = Type::COLOSSEUM, .isPointColosseum = true},
                COLOSSEUM,
                "Opponent Point AccumulativePoint Rewards RewardTags ExpUp"},
               {{.result = WIN, .type = Type::CLASS_MATCH, .classProgress = Progress(SI_3, SI_2)},
                CLASS_MATCH,
                "Opponent Point ClassInfo ExpUp"},
               {{.result = WIN,
                 .type = Type::CLASS_MATCH,
                 .classProgress = Progress(SI_3, SI_2, PromotionStanding{{WIN, WIN, LOSE}, 1, 2, true, true})},
                CLASS_MATCH,
                "Opponent PromotionalMatchInfo ExpUp"},
               {{.result = WIN, .type = Type::CLASS_MATCH, .classProgress = Progress(DI_0, DI_0)},
                CLASS_MATCH,
                "Opponent Point ExpUp"},
               {{.result = LOSE, .type = Type::CLASS_MATCH, .classProgress = Progress(DI_0, DI_1)},
                CLASS_MATCH,
                "Opponent Point ClassInfo ExpUp"},
               {{WIN, Type::CUP, Ready::CP}, PLAIN, "Opponent Rewards ExpUp"}};  // its point panel was not loaded
  registry.RankUpInfo = {80, 90, 3, 3, 0, 0, 0, 0, 0, 0, 0, 0, {60, 150}, 99};
  stage.FrameSeconds = 0.1f;
  for (auto [values, kind, panels] : CASES) {
    // Each case gets a reward and a tag, whether it shows them or not. A missing Rewards page thus
    // comes from the mode and the result, not from an empty list.
    values.rewards = {{std::make_shared<IReward>(), RewardType::GOLD}};
    values.rewardTags = {TagModel(JsonNode())};
    Open(values, kind);
    std::string seen;
    // The first round looks without a tap, the later ones tap first. Active pages are added at
    // every stop, so one that failed to close would appear twice and spoil the comparison.
    for (int taps = 0; !hasEnded && taps < 9; ++taps) {
      if (taps > 0) Tap();
      stage.Wait(9);
      for (SceneObject* panel : CurrentScene().ResultViewCanvas->Children())
        if (SceneObject* body = panel->Find("Content/Body"); body && body->ActiveSelf())
          seen += (seen.empty() ? "" : " ") + panel->name.substr(0, panel->name.find("View"));
    }
    EXPECT_EQ(seen, panels);
    EXPECT_EQ(PressAll().front(), BackButtonEventType::Back);
  }
}

TEST_F(ResultsTest, AReportNeitherTurnsThePageNorComesTwiceAndPointsCountDown) {
  using Kind = BattlePoints::Kind;
  std::vector<std::function<void(bool)>> reports;
  actions.presentProblemReport = [&](auto closed) { reports.push_back(closed); };
  VersusResult values{LOSE, PvPType::CB, PvPReadyType::CB};
  values.points = {{{Kind::BATTLE, -32}, {Kind::CONTINUOUS_WIN, 0}, {Kind::RANK_DIFF, 7}}, 4, 12};
  Open(values, BattleWarmup::VersusResultKind::POINTS);
  stage.Wait(1);
  SceneObject& button = Node<OpponentView>("/Report");
  for (const bool wasSent : {false, true}) {
    Tap(ScreenPointOf(button));
    Tap(ScreenPointOf(button));
    ASSERT_EQ(reports.size(), 1u);
    // The list is emptied before the callback runs, ready for the next round. A dialog closed
    // without sending leaves the button for another try; a sent report removes it.
    std::exchange(reports, {})[0](wasSent);
    EXPECT_EQ(button.ActiveInHierarchy(), !wasSent);
  }
  Tap();
  stage.Wait(3);
  // The total is -32 + 0 + 7 = -25, and the zero for the streak gets no row.
  EXPECT_EQ(Text<PointView>("/Foot/Total"), "-25");
  EXPECT_EQ(Text<PointView>("/Rows/RankDiff/Label"), "対戦相手 12位");
  EXPECT_FALSE(Node<PointView>("/Rows/Streak").ActiveSelf());
}

TEST_F(ResultsTest, TheBarOfAClassNeverOutgrowsItsFrame) {
  const ClassStanding low{ClassMatchId::DI_1, "", "", 0, 300, 420}, top{ClassMatchId::DI_0, "", "", 0, 420, {}};
  const auto at = [](ClassStanding standing, int point) { return standing.point = point, standing; };
  // The fill is the place of the new points between the bounds of the new class: (360 - 300) / 120
  // = 0.5, and after the fall (405 - 300) / 120 = 0.875, with 420 - 405 = 15 remaining. The top
  // class has no upper bound, so its bar is full and the rest is a dash.
  const struct {
    ClassProgress progress;
    std::string gained, remaining;
    float fill;
  } CASES[] = {{{at(low, 330), at(low, 360)}, "+30", "60", 0.5f},
               {{at(top, 425), at(low, 405)}, "-20", "15", 0.875f},
               {{at(low, 400), {ClassMatchId::DI_0, "", "", 420, 420, 540}}, "+20", "120", 0},
               {{at(low, 400), at(top, 430)}, "+30", "-", 1}};
  for (const auto& [progress, gained, remaining, fill] : CASES) {
    ASSERT_TRUE(stage.Play(InitializeResultPanel(BattleWarmup::ResultCanvasView::ClassInfoView), 5));
    ASSERT_TRUE(stage.Play(ThePanel<ClassInfoView>()->Show(progress), 12));
    EXPECT_EQ(Text<ClassInfoView>("/Gained"), gained);
    EXPECT_EQ(Text<ClassInfoView>("/Remaining"), remaining);
    EXPECT_FLOAT_EQ(Node<ClassInfoView>("/Track/Fill").GetComponent<CanvasImage>()->fillAmount, fill);
    DestroyResultPanels();
  }
}

TEST_F(ResultsTest, ASeriesStampsTheGameThatAGiveUpSettles) {
  // Each digit is one game: 0 without a mark, 1 won, 2 lost. The game that was given up is missing
  // from the progress but still gets its mark: {WIN} with GIVEUP_OPPONENT gives 110, {WIN, LOSE}
  // with GIVEUP_PLAYER gives 122.
  const std::pair<BO3ResultView::Series, std::string> CASES[] = {{{WIN, UNKNOWN, WIN, {WIN}, true}, "100"},
                                                                 {{WIN, WIN, WIN, {WIN, WIN}}, "110"},
                                                                 {{WIN, WIN, GIVEUP_OPPONENT, {WIN}}, "110"},
                                                                 {{LOSE, LOSE, GIVEUP_PLAYER, {WIN, LOSE}}, "122"},
                                                                 {{NOGAME, NOGAME, NOGAME, {}}, "000"}};
  for (const auto& [series, marks] : CASES) {
    ASSERT_TRUE(stage.Play(InitializeResultPanel(BattleWarmup::ResultCanvasView::BO3ResultView), 5));
    ASSERT_TRUE(stage.Play(ThePanel<BO3ResultView>()->Show(series), 3));
    std::string shown;
    for (const char* game : {"Game1", "Game2", "Game3"})
      shown += std::to_string(ThePanel<BO3ResultView>()->GetAnimator().GetInteger(game));
    EXPECT_EQ(shown, marks);
    DestroyResultPanels();
  }
}

// Also when the last game was drawn, and nobody explains it.
TEST_F(ResultsTest, ASeriesEndsWithItsOwnResult) {
  VersusResult values{.result = NOGAME, .readyType = PvPReadyType::RB};
  // The last game is a draw while the series is won, so the header has to start with NOGAME and
  // change to WIN by the end.
  values.series = {.result = NOGAME, .finalResult = WIN, .last = NOGAME, .gameProgress = {WIN, NOGAME}};
  Open(values, BattleWarmup::VersusResultKind::ROYAL_BATTLE);
  const Animator& header = CanvasBackgroundDisplay::HeaderInstance()->GetAnimator();
  EXPECT_EQ(header.GetInteger("Frame"), static_cast<int>(CanvasHeaderDisplay::Frame::NOGAME));
  for (int taps = 0; !hasEnded && taps < 5; ++taps) {
    stage.Wait(4);
    Tap();
  }
  EXPECT_TRUE(hasEnded);
  EXPECT_EQ(header.GetInteger("Frame"), static_cast<int>(CanvasHeaderDisplay::Frame::WIN));
}

TEST_F(ResultsTest, BetweenTwoGamesOfASeriesNobodyIsWaitedFor) {
  VersusResult values{.result = WIN, .readyType = PvPReadyType::RB};
  // hasNextRound makes the difference: no tap follows, and yet the routine has to end within eight
  // seconds, with the challenges left on view.
  values.series = {.result = WIN, .last = WIN, .gameProgress = {WIN}, .hasNextRound = true};
  values.clearChallenges = {{JsonNode(), {SampleMaster().Generator(), 0}}};
  Open(values, BattleWarmup::VersusResultKind::ROYAL_BATTLE);
  stage.Wait(8);
  EXPECT_TRUE(hasEnded);
  EXPECT_TRUE(Node<ClearChallengesView>("").ActiveInHierarchy());
}

TEST_F(ResultsTest, TheEndEffectEndsAndLiftsItsShade) {
  for (const BattleResult result : {CLEAR, LOSE}) {
    stage.Close();
    gallery::SampleBattle battle(SampleMaster(), {});
    ASSERT_TRUE(stage.Build(battle.Game));
    const auto effect =
        BattleResultView::Create(result, Region::BLACK, PlayerUIView::Instance(), EnemyUIView::Instance());
    StartStageRoutine(effect.Show);
    stage.Wait(1);
    EXPECT_EQ(BGShadeView::Instance()->GetAnimator().GetBool("isShowDark"), result == CLEAR);
    stage.Wait(7);
    EXPECT_TRUE(effect.Show->IsEmpty());
    EXPECT_FALSE(BGShadeView::Instance()->GetAnimator().GetBool("isShowDark"));
    // The stage goes before the battle it shows, which is a local of this round.
    stage.Close();
  }
}

}  // namespace
}  // namespace game
